#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/config/Configuration.h"
#include "data/config/GameModeTraits.h"
#include "data/config/RoomConnectionMode.h"

class Map;

// The settings of a room while a screen edits them. What depends on the mode or the map follows it.
class MyRoomSettings {
 public:
  using Options = GameModeTraits::Options;

  // Any mode on any map.
  explicit MyRoomSettings(::RoomConnectionMode connectionMode);

  GameModeType GameMode() const { return _gameMode; }
  // A map that doesn't offer the mode gives way to the default map.
  void SetGameMode(GameModeType mode);
  const std::shared_ptr<::Map>& Map() const { return _map; }
  // None is the default map. The number of players becomes the one that the map offers first.
  void SetMap(std::shared_ptr<::Map> map);
  const std::string& MapSystemName() const { return _mapSystemName; }
  void SetMapSystemName(const std::string& systemName);
  // A term.
  const std::string& MapName() const { return _mapName; }
  void SetMapName(std::string name) { _mapName = std::move(name); }

  // Places in the lists of options; one that isn't there is ignored.
  int SelectPlayerIndex() const { return _selectPlayerIndex; }
  void SetSelectPlayerIndex(int index);
  int SelectedFragIndex() const { return _selectedFragIndex; }
  void SetSelectedFragIndex(int index);
  int TimeLimitIndex() const { return _timeLimitIndex; }
  void SetTimeLimitIndex(int index);
  const Options& PossibleRoundDurations() const { return Traits().RoundDurations; }
  const Options& AvailFragLimit() const { return Traits().Limits; }

  std::int16_t MaxPlayers() const { return _maxPlayers; }
  void SetMaxPlayers(std::int16_t count) { _maxPlayers = count; }
  std::int16_t FragLimit() const { return _fragLimit; }
  void SetFragLimit(std::int16_t limit) { _fragLimit = limit; }
  bool FriendlyFire() const { return _friendlyFire; }
  void SetFriendlyFire(bool on) { _friendlyFire = on; }
  BattleAIMode AIMode() const { return _aiMode; }
  void SetAIMode(BattleAIMode mode) { _aiMode = mode; }
  ::RoomConnectionMode RoomConnectionMode() const { return _connectionMode; }
  void SetRoomConnectionMode(::RoomConnectionMode mode) { _connectionMode = mode; }

  // Only administrators set these.
  std::optional<std::uint8_t> DBG_WorldType() const { return _worldType; }
  void SetDBG_WorldType(std::optional<std::uint8_t> type) { _worldType = type; }
  std::optional<bool> DBG_HiddenRoom() const { return _hiddenRoom; }
  void SetDBG_HiddenRoom(std::optional<bool> hidden) { _hiddenRoom = hidden; }
  std::optional<std::int16_t> DBG_TimeLimit() const { return _timeLimit; }
  void SetDBG_TimeLimit(std::optional<std::int16_t> minutes) { _timeLimit = minutes; }

  std::string ToText() const;

 private:
  const GameModeTraits& Traits() const;

  bool _friendlyFire = false;
  BattleAIMode _aiMode = BattleAIMode::None;
  std::string _mapName;
  std::string _mapSystemName;
  std::int16_t _fragLimit = 0;
  int _selectPlayerIndex = 2;
  std::int16_t _maxPlayers = 0;
  GameModeType _gameMode = GameModeType::NONE;
  std::shared_ptr<::Map> _map;
  int _selectedFragIndex = 0;
  std::optional<std::uint8_t> _worldType;
  std::optional<bool> _hiddenRoom;
  std::optional<std::int16_t> _timeLimit;
  int _timeLimitIndex = 0;
  ::RoomConnectionMode _connectionMode;
};
