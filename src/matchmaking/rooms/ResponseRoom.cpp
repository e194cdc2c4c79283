/*
 * Turns the values by which a battle server lists a room into fields, and tells whether the local
 * player may enter. A new room and a later update take the same path through UpdateRoomData, which
 * also converts the battle's age into a deadline on the device's clock. The check by time can then
 * be repeated at any moment without a new server time.
 */
#include "matchmaking/rooms/ResponseRoom.h"

#include "battle/core/BattleServerTimeManager.h"
#include "data/catalogue/Map.h"
#include "data/config/AccessLimiter.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "profile/LocalUser.h"

RoomInfo::RoomInfo(int roomID, std::string serverIP, std::int16_t userLvlMin, std::int16_t userLvlMax,
                   const std::string& mapSystemName)
    : _roomID(roomID), _serverIP(std::move(serverIP)), _userLvlMin(userLvlMin), _userLvlMax(userLvlMax) {
  SetMapSystemName(mapSystemName);
}

// Sets both names together, so that the term can't belong to another map than the system name.
void RoomInfo::SetMapSystemName(const std::string& systemName) {
  _mapSystemName = systemName;
  _mapName = MapList::GetMapName(systemName);
}

std::string RoomInfo::ToText() const {
  return Format("[RoomInfo] RoomID={0}, ServerID={1}, UserLvlMin={2}, UserLvlMax={3}, MapSystemName={4}, MapName={5}",
                _roomID, _serverIP, _userLvlMin, _userLvlMax, _mapSystemName, _mapName);
}

ResponseRoom::ResponseRoom(ServerPtr server, int roomID, const Data& data, int serverTime)
    : _server(std::move(server)) {
  // Goes before the update, which names the room in its exception.
  SetRoomID(roomID);
  UpdateRoomData(data, serverTime);
}

void ResponseRoom::UpdateRoomData(const Data& data, int serverTime) {
  using Place = GameListProperties;
  const auto has = [&](Place place) { return static_cast<std::size_t>(place) < data.size(); };
  const auto at = [&](Place place) -> const engine::Value& { return data[static_cast<std::size_t>(place)]; };
  // State is the last place that must be there, so this one test covers those before it: 12 values
  // pass, 11 throw before a field has changed.
  if (!has(Place::State)) {
    throw engine::OutOfRange(Format("Room {0} is listed with only {1} values", _roomID, data.size()));
  }
  // A value that isn't a string gives an empty name here and no exception.
  const std::string* map = at(Place::MapSystemName).Find<std::string>();
  SetMapSystemName(map != nullptr ? *map : "");
  _userLvlMin = at(Place::UserLevelMin).Convert<std::int16_t>();
  _userLvlMax = at(Place::UserLevelMax).Convert<std::int16_t>();
  _gameMode = static_cast<GameModeType>(at(Place::GameMode).Convert<int>());
  _timeLimit = at(Place::TimeLimit).Convert<std::int16_t>();
  _fragLimit = at(Place::FragLimit).Convert<std::int16_t>();
  _userOnline = at(Place::UserOnline).Convert<std::int16_t>();
  _userMax = at(Place::UserMax).Convert<std::int16_t>();
  _friendlyFire = at(Place::FriendlyFire).Convert<bool>();
  _isPassword = at(Place::IsPassword).Convert<bool>();
  _startTime = at(Place::StartTime).Convert<int>();
  _roomState = static_cast<State>(at(Place::State).Convert<std::uint8_t>());
  // Without this value the mode stays as it was, which is None for a new room.
  if (has(Place::AIMode)) {
    _aiMode = static_cast<BattleAIMode>(at(Place::AIMode).Convert<std::uint8_t>());
  }
  // The listed values are taken over even so, but the deadline keeps its old value. For a new room
  // that is 0, and it can be joined only while it waits for players.
  if (serverTime < 1) {
    return;
  }
  _lastUpdateTime = serverTime;
  _lastDuration = static_cast<float>(BattleServerTimeManager::Since(_startTime, serverTime) / 1000);
  const int timeout = _gameMode == GameModeType::BOMB ? Configuration::JoinToPlayRoomTimeoutSecBombMode()
                                                      : Configuration::JoinToPlayRoomTimeoutSec();
  // Now less the duration is the battle's start on the local clock. At 500 s, with 20 s played and
  // a timeout of 60 s, the deadline is 540, so 40 s are left.
  _joinDeadline = engine::Time::RealNow() - _lastDuration + static_cast<float>(timeout);
}

// 6 of 8 players give 0.75. A maximum below 1 gives 0, which avoids a division by zero and makes
// the room count as empty.
float ResponseRoom::CapacityPercent() const {
  return _userMax >= 1 ? static_cast<float>(_userOnline) / static_cast<float>(_userMax) : 0;
}

// Both limits are included: a room for levels 5 to 10 takes 5 and 10.
bool ResponseRoom::IsRoomAvailByLevel() const {
  return LocalUser::Level() >= _userLvlMin && LocalUser::Level() <= _userLvlMax;
}

// UpdateRoomData sets a deadline even when no battle has begun, hence the test for a start time. A
// waiting room ignores the clock.
bool ResponseRoom::IsRoomAvailToJoinByTime() const {
  return _roomState == State::WaitingPlayer || (_startTime != 0 && engine::Time::RealNow() < _joinDeadline);
}

bool ResponseRoom::IsRoomMapAvailByLevel() const {
  const std::shared_ptr<Map> map = MapList::GetMap(_mapSystemName);
  return map != nullptr && map->IsEnabled() &&
         AccessLimiter::IsMapAccessible(*map, LocalUser::Level(), LocalUser::Permission().Admin);
}

// Negative when this room is the fuller one: 0.75 against 0.5 gives 0 - 1 = -1, which puts it
// first in an ascending sort.
int ResponseRoom::CompareTo(const ResponseRoom& other) const {
  return (other.CapacityPercent() > CapacityPercent()) - (other.CapacityPercent() < CapacityPercent());
}

std::string ResponseRoom::ToText() const {
  return Format(
      "[ResponseRoom] [base RoomInfo={0}] Host={1}, GameMode={2}, TimeLimit={3}, FragLimit={4}, UserOnline={5}, "
      "UserMax={6}, RoomMode={7}, MaxTimeToJoinInLocalUnscaledTime={8}, LastRoomUpdatingServerTimeInTicks={9}, "
      "LastCalculatedRoomDurationSec={10}, AIMode={11}",
      RoomInfo::ToText(), _server != nullptr ? _server->Host() : "null", _gameMode, _timeLimit, _fragLimit, _userOnline,
      _userMax, _connectionMode, _joinDeadline, _lastUpdateTime, _lastDuration, _aiMode);
}

// Shows what the check by time depends on; Deadline less Now is the time left to join.
std::string ResponseRoom::ToStringShort() const {
  return Format("[ResponseRoom] RoomID={0}, State={1}, StartTime={2}, Updated={3}, Duration={4}, Now={5}, Deadline={6}",
                _roomID, _roomState, _startTime, _lastUpdateTime, _lastDuration, engine::Time::RealNow(),
                _joinDeadline);
}
