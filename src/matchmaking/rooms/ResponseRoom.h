#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/config/Configuration.h"
#include "data/config/GameModeType.h"
#include "data/config/RoomConnectionMode.h"
#include "engine/realtime/Values.h"
#include "network/realtime/ServerConfig.h"
#include "network/realtime/battle/Codes.h"

// Which room it is, who may enter, and where it plays.
class RoomInfo {
 public:
  RoomInfo() = default;
  RoomInfo(int roomID, std::string serverIP, std::int16_t userLvlMin, std::int16_t userLvlMax,
           const std::string& mapSystemName);

  int RoomID() const { return _roomID; }
  void SetRoomID(int id) { _roomID = id; }
  // Empty for listed rooms.
  const std::string& ServerIP() const { return _serverIP; }
  std::int16_t UserLvlMin() const { return _userLvlMin; }
  std::int16_t UserLvlMax() const { return _userLvlMax; }
  // A term.
  const std::string& MapName() const { return _mapName; }
  const std::string& MapSystemName() const { return _mapSystemName; }
  void SetMapSystemName(const std::string& systemName);

  std::string ToText() const;

 protected:
  int _roomID = 0;
  std::string _serverIP;
  std::int16_t _userLvlMin = 0;
  std::int16_t _userLvlMax = 0;
  std::string _mapName;
  std::string _mapSystemName;
};

// One room as a battle server lists it.
class ResponseRoom : public RoomInfo {
 public:
  using State = Vexil::Network::Nexar::Battle::RoomState;
  using ServerPtr = Vexil::Network::Config::ServerConfigPtr;
  using Data = std::vector<engine::Value>;
  // The places in Data; the last may be missing.
  enum class GameListProperties {
    MapSystemName,
    UserLevelMin,
    UserLevelMax,
    GameMode,
    TimeLimit,
    FragLimit,
    UserOnline,
    UserMax,
    FriendlyFire,
    IsPassword,
    StartTime,
    State,
    AIMode,
  };

  // Both throw for data that is too short or unreadable. The time is the server's, in milliseconds; 0 = unknown.
  ResponseRoom(ServerPtr server, int roomID, const Data& data, int serverTime);
  void UpdateRoomData(const Data& data, int serverTime);

  const ServerPtr& Server() const { return _server; }
  BattleAIMode AIMode() const { return _aiMode; }
  void SetAIMode(BattleAIMode mode) { _aiMode = mode; }
  GameModeType GameMode() const { return _gameMode; }
  void SetGameMode(GameModeType mode) { _gameMode = mode; }
  // Minutes.
  std::int16_t TimeLimit() const { return _timeLimit; }
  std::int16_t FragLimit() const { return _fragLimit; }
  bool FriendlyFire() const { return _friendlyFire; }
  void SetFriendlyFire(bool on) { _friendlyFire = on; }
  bool IsPassword() const { return _isPassword; }
  std::int16_t UserOnline() const { return _userOnline; }
  std::int16_t UserMax() const { return _userMax; }
  bool IsGuest() const { return _isGuest; }
  void SetIsGuest(bool isGuest) { _isGuest = isGuest; }
  ::RoomConnectionMode RoomConnectionMode() const { return _connectionMode; }
  void SetRoomConnectionMode(::RoomConnectionMode mode) { _connectionMode = mode; }
  State RoomState() const { return _roomState; }
  void UpdateRoomState(State state) { _roomState = state; }

  // On the server's clock; 0 = its battle hasn't begun.
  int StartTime() const { return _startTime; }
  int LastRoomUpdatingServerTimeInTicks() const { return _lastUpdateTime; }
  float LastCalculatedRoomDurationSec() const { return _lastDuration; }
  // On the device's real-time clock.
  float MaxTimeToJoinInLocalUnscaledTime() const { return _joinDeadline; }

  bool IsRoomFull() const { return _userMax == _userOnline; }
  // 1 = full.
  float CapacityPercent() const;
  bool IsRoomAvailByLevel() const;
  // A battle can be joined only during its first seconds.
  bool IsRoomAvailToJoinByTime() const;
  bool IsRoomMapAvailByLevel() const;
  // Fuller rooms come first.
  int CompareTo(const ResponseRoom& other) const;

  std::string ToText() const;
  std::string ToStringShort() const;

 private:
  ServerPtr _server;
  BattleAIMode _aiMode = BattleAIMode::None;
  GameModeType _gameMode = GameModeType::NONE;
  std::int16_t _timeLimit = 0;
  std::int16_t _fragLimit = 0;
  bool _friendlyFire = false;
  bool _isPassword = false;
  std::int16_t _userOnline = 0;
  std::int16_t _userMax = 0;
  bool _isGuest = false;
  ::RoomConnectionMode _connectionMode = ::RoomConnectionMode::None;
  int _startTime = 0;
  int _lastUpdateTime = 0;
  float _lastDuration = 0;
  float _joinDeadline = 0;
  State _roomState = State::None;
};

using ResponseRooms = std::vector<std::shared_ptr<ResponseRoom>>;
