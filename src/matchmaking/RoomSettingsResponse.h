#pragma once

#include <memory>

#include "data/catalogue/Map.h"
#include "data/config/Configuration.h"
#include "engine/realtime/Values.h"
#include "network/realtime/battle/Codes.h"

// The settings of the joined room.
class RoomSettingsResponse {
 public:
  using State = Vexil::Network::Nexar::Battle::RoomState;

  // Also puts the room's tunables into Configuration and NetworkDev, where they stay until the next room. Throws for a
  // property that is missing or of another type.
  explicit RoomSettingsResponse(const engine::Table& gameProperties);
  // Of a room that no server runs: without limits.
  RoomSettingsResponse(GameModeType gameMode, std::shared_ptr<::Map> map);
  // Also sets the tunables of the training battle.
  static std::shared_ptr<RoomSettingsResponse> CreateRoomSettingsForTutorial();

  int RoomID() const { return _roomID; }
  // None when the catalogue doesn't have it.
  const std::shared_ptr<::Map>& Map() const { return _map; }
  std::int16_t MaxPlayers() const { return _maxPlayers; }
  bool FriendlyFire() const { return _friendlyFire; }
  GameModeType GameMode() const { return _gameMode; }
  // Minutes.
  std::int16_t TimeLimit() const { return _timeLimit; }
  std::int16_t FragLimit() const { return _fragLimit; }
  std::int16_t UserLvlMin() const { return _userLvlMin; }
  std::int16_t UserLvlMax() const { return _userLvlMax; }
  BattleAIMode AIMode() const { return _aiMode; }
  // One of its clients runs bots.
  bool HasClientBots() const { return IsClientSimulated(_aiMode); }
  State RoomState() const { return _roomState; }
  void UpdateRoomState(State state) { _roomState = state; }

  static bool IsClientSimulated(BattleAIMode mode) {
    return mode == BattleAIMode::SinglePlayerAI || mode == BattleAIMode::MultiPlayerAI;
  }
  std::string ToText() const;

 private:
  void ApplyTunables(const engine::Table& tunables) const;

  int _roomID = 0;
  std::shared_ptr<::Map> _map;
  std::int16_t _maxPlayers = 0;
  bool _friendlyFire = false;
  GameModeType _gameMode = GameModeType::NONE;
  std::int16_t _timeLimit = INT16_MAX;
  std::int16_t _fragLimit = INT16_MAX;
  std::int16_t _userLvlMin = 0;
  std::int16_t _userLvlMax = 0;
  BattleAIMode _aiMode = BattleAIMode::None;
  State _roomState = State::None;
};
