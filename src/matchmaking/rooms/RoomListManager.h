#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "engine/core/OrderedMap.h"
#include "foundation/Singleton.h"
#include "matchmaking/rooms/ResponseRoom.h"

// The rooms that the battle servers list. Servers stand by their ping, the rooms of each with the fullest first.
class RoomListManager : public Singleton<RoomListManager> {
 public:
  using ServerPtr = ResponseRoom::ServerPtr;
  struct ServerRooms {
    ServerPtr Server;
    ResponseRooms Rooms;
  };
  using RoomTable = std::vector<ServerRooms>;
  // By room id. None says that the room is gone.
  using RoomData = engine::OrderedMap<int, std::optional<ResponseRoom::Data>>;

  NAMED_ENUM_IN_CLASS(RoomAccessibilityType, None, InaccessibleByJoiningTime, MapIsNotMatched, GameModeIsNotMatched,
                      RoomIsFull, InaccessibleByRoomLevel, InaccessibleByGameModeLevel, MapIsDisabled,
                      InaccessibleByMapLevel, MapIsNotFound, Accessible = 100)

  // As a filter: any map.
  static constexpr const char* DEFAULT_SYSTEM_MAP_NAME = "Default";
  static constexpr const char* DEFAULT_MAP_NAME = "map_Default_name";

  // After every Add and UpdateRoomInfo.
  engine::Event<> OnRoomsListChanged;

  const RoomTable& Rooms() const { return _roomsList; }
  void Clear() { _roomsList.clear(); }

  // Both leave the table alone. Times are the server's milliseconds. A room that can't be read, as a newer server may
  // have among others, is left out of the list; alone it throws.
  static ResponseRooms ParseRooms(const ServerPtr& server, const RoomData& data, int serverTime);
  static std::shared_ptr<ResponseRoom> CreateRoom(const ServerPtr& server, int roomID, const ResponseRoom::Data& data,
                                                  int serverTime);
  // A server's full list; a room that is known already stays as it is. Both report their errors instead of throwing.
  void Add(const ServerPtr& server, const ResponseRooms& rooms);
  void UpdateRoomInfo(const ServerPtr& server, const RoomData& data, int serverTime);

  // What the player may join now. A server whose rooms all fail is there with an empty list.
  RoomTable GetAvailToJoinRooms(GameModeType mode, const std::string& mapSystemName,
                                int maxPing = Configuration::GAME_SRV_MAX_PING()) const;
  // NONE is any mode but knives and gun game.
  static RoomAccessibilityType IsRoomAccessible(const ResponseRoom& room, GameModeType mode,
                                                const std::string& mapSystemName);

  bool ContainsThisRoomID(const ServerPtr& server, int roomID) const;
  // -1 for a server that isn't listed.
  int GetRoomsCountForServer(const ServerPtr& server) const;
  int GetTotalRoomsCount() const;
  static std::string GetAvailableServersDebugString(const RoomTable& servers);

 private:
  const ResponseRooms* Find(const ServerPtr& server) const;
  ResponseRooms& FindOrEnter(const ServerPtr& server);

  RoomTable _roomsList;
};
