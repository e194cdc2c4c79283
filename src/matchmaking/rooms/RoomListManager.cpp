/*
 * Keeps the rooms of each battle server and picks out those that the local player can join.
 * ParseRooms makes rooms from raw data in the form that Add takes, and UpdateRoomInfo applies
 * changes to single rooms; both Add and UpdateRoomInfo then sort the table and report the change.
 * Searches filter a copy of the table, but the room objects in it are shared with the kept one.
 */
#include "matchmaking/rooms/RoomListManager.h"

#include "data/catalogue/Map.h"
#include "data/config/AccessLimiter.h"
#include "data/config/GameModeTraits.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/LocalUser.h"

namespace {

// Puts the lowest ping first, and within a server the fullest room. The sorts are stable, so
// equals keep their order and don't jump about after an update.
void Sort(RoomListManager::RoomTable& table) {
  std::ranges::stable_sort(table, {},
                           [](const RoomListManager::ServerRooms& entry) { return entry.Server->NexarPing(); });
  for (RoomListManager::ServerRooms& entry : table) {
    std::ranges::stable_sort(entry.Rooms, [](const auto& a, const auto& b) { return a->CompareTo(*b) < 0; });
  }
}

// A template so that const and changeable lists both work. RoomID is called through the stored
// pointers, so a list must not hold null.
template <class Rooms>
auto FindRoom(Rooms& rooms, int roomID) {
  return std::ranges::find(rooms, roomID, &RoomInfo::RoomID);
}

// NONE wishes for no special mode: it takes any but those marked IsOnlyByChoice, and a mode
// without traits passes. Otherwise the modes must be equal.
bool MatchesMode(GameModeType offered, GameModeType wanted) {
  const GameModeTraits* traits = GameModeTraits::Of(offered);
  return wanted == GameModeType::NONE ? traits == nullptr || !traits->IsOnlyByChoice : offered == wanted;
}

}  // namespace

ResponseRooms RoomListManager::ParseRooms(const ServerPtr& server, const RoomData& data, int serverTime) {
  ResponseRooms rooms;
  for (const auto& [id, values] : data) {
    // Missing values become empty data, which the room's constructor refuses by throwing, so
    // nothing is pushed for them. Each room has its own Guarded call, to keep such a throw away
    // from the rest of the list.
    engine::Guarded(
        [&] { rooms.push_back(CreateRoom(server, id, values.value_or(ResponseRoom::Data()), serverTime)); });
  }
  return rooms;
}

std::shared_ptr<ResponseRoom> RoomListManager::CreateRoom(const ServerPtr& server, int roomID,
                                                          const ResponseRoom::Data& data, int serverTime) {
  return std::make_shared<ResponseRoom>(server, roomID, data, serverTime);
}

// Only adds: a room whose ID is already listed stays as it is, and its newer data is dropped. A
// server without rooms gets an entry too.
void RoomListManager::Add(const ServerPtr& server, const ResponseRooms& rooms) {
  try {
    ResponseRooms& listed = FindOrEnter(server);
    for (const std::shared_ptr<ResponseRoom>& room : rooms) {
      if (FindRoom(listed, room->RoomID()) == listed.end()) {
        listed.push_back(room);
      }
    }
    // Sorting moves the entries, so the reference in listed must not be used from here on.
    Sort(_roomsList);
    OnRoomsListChanged();
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(
        "[RoomListManager.Add(...)] Exception={0}, Stacktrace={1}, roomsList={2}", error.Message(), error.StackTrace(),
        rooms.size());
  }
}

// Values for an unknown ID add a room, values for a known one refresh it in place, and an ID
// without values removes it. Whoever holds a refreshed room sees the new data as well.
void RoomListManager::UpdateRoomInfo(const ServerPtr& server, const RoomData& data, int serverTime) {
  try {
    for (const auto& [id, values] : data) {
      // Looked up inside the loop, so an update without any rooms doesn't enter the server.
      ResponseRooms& listed = FindOrEnter(server);
      const auto known = FindRoom(listed, id);
      if (known == listed.end()) {
        if (values) {
          listed.push_back(CreateRoom(server, id, *values, serverTime));
        }
      } else if (values) {
        (*known)->UpdateRoomData(*values, serverTime);
      } else {
        // Drops only the list's share; a holder of the pointer keeps the room.
        listed.erase(known);
      }
    }
    Sort(_roomsList);
    OnRoomsListChanged();
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(
        "[RoomListManager.UpdateRoomInfo(...)] Exception={0}, Stacktrace={1}, host={2}, data={3}", error.Message(),
        error.StackTrace(), server, data.size());
  }
}

// The ping must be below the limit: with 100, a server at 100 is left out, and so is one with no
// rooms listed. A server whose rooms all fail the check stays in the result with an empty list.
RoomListManager::RoomTable RoomListManager::GetAvailToJoinRooms(GameModeType mode, const std::string& mapSystemName,
                                                                int maxPing) const {
  RoomTable result;
  for (const ServerRooms& entry : _roomsList) {
    if (entry.Server->NexarPing() < maxPing && !entry.Rooms.empty()) {
      // emplace_back copies the entry, so the erasing leaves the kept table whole.
      std::erase_if(result.emplace_back(entry).Rooms, [&](const std::shared_ptr<ResponseRoom>& room) {
        return IsRoomAccessible(*room, mode, mapSystemName) != RoomAccessibilityType::Accessible;
      });
    }
  }
  // Pings may have changed since the kept table was last sorted.
  Sort(result);
  return result;
}

// Returns the first obstacle found, so the order decides what is reported: a full room on the
// wrong map gives MapIsNotMatched.
RoomListManager::RoomAccessibilityType RoomListManager::IsRoomAccessible(const ResponseRoom& room, GameModeType mode,
                                                                         const std::string& mapSystemName) {
  using enum RoomAccessibilityType;
  if (!room.IsRoomAvailToJoinByTime()) {
    return InaccessibleByJoiningTime;
  }
  // The default name and an empty one both stand for any map.
  if (mapSystemName != DEFAULT_SYSTEM_MAP_NAME && !mapSystemName.empty() && mapSystemName != room.MapSystemName()) {
    return MapIsNotMatched;
  }
  if (!MatchesMode(room.GameMode(), mode)) {
    return GameModeIsNotMatched;
  }
  if (room.CapacityPercent() >= 1) {
    return RoomIsFull;
  }
  if (!room.IsRoomAvailByLevel()) {
    return InaccessibleByRoomLevel;
  }
  // Takes the room's own mode, since the wanted one may be NONE.
  if (!AccessLimiter::IsGameModeAccessible(room.GameMode(), LocalUser::Level())) {
    return InaccessibleByGameModeLevel;
  }
  const std::shared_ptr<Map> map = MapList::GetMap(room.MapSystemName());
  if (map == nullptr) {
    return MapIsNotFound;
  }
  if (!map->IsEnabled()) {
    return MapIsDisabled;
  }
  // A missing or disabled map has been ruled out above, so a refusal here comes from the access
  // rules for the map.
  return room.IsRoomMapAvailByLevel() ? Accessible : InaccessibleByMapLevel;
}

bool RoomListManager::ContainsThisRoomID(const ServerPtr& server, int roomID) const {
  const ResponseRooms* rooms = Find(server);
  return rooms != nullptr && FindRoom(*rooms, roomID) != rooms->end();
}

// -1 means that the server isn't listed, 0 that it is but has no rooms.
int RoomListManager::GetRoomsCountForServer(const ServerPtr& server) const {
  const ResponseRooms* rooms = Find(server);
  return rooms != nullptr ? static_cast<int>(rooms->size()) : -1;
}

int RoomListManager::GetTotalRoomsCount() const {
  int count = 0;
  for (const ServerRooms& entry : _roomsList) {
    count += static_cast<int>(entry.Rooms.size());
  }
  return count;
}

std::string RoomListManager::GetAvailableServersDebugString(const RoomTable& servers) {
  std::string text = "Rooms:";
  for (const auto& [server, rooms] : servers) {
    text += Format("\n\nServer {0}, Ping={1}, RoomsCount={2}:", server->Host(), server->NexarPing(), rooms.size());
    for (const std::shared_ptr<ResponseRoom>& room : rooms) {
      text += Format("\n\tRoom Capacity={0}, Map={1}, RoomID={2}, GameMode={3}", room->CapacityPercent(),
                     room->MapSystemName(), room->RoomID(), room->GameMode());
    }
  }
  return text + "\nEND!";
}

// Compares the servers themselves and not the pointers, so another object equal to the listed one
// finds the entry. Null finds nothing.
const ResponseRooms* RoomListManager::Find(const ServerPtr& server) const {
  const auto found = std::ranges::find_if(
      _roomsList, [&](const ServerRooms& entry) { return server != nullptr && *entry.Server == *server; });
  return found != _roomsList.end() ? &found->Rooms : nullptr;
}

// The cast is allowed because the table isn't const in this method. The server must not be null,
// as sorting reads its ping. The reference holds only until the table grows or is sorted.
ResponseRooms& RoomListManager::FindOrEnter(const ServerPtr& server) {
  const ResponseRooms* known = Find(server);
  return known != nullptr ? const_cast<ResponseRooms&>(*known) : _roomsList.emplace_back(ServerRooms{server}).Rooms;
}
