/*
 * Keeps a room's choices consistent while they are edited. A change of mode can replace the map
 * and picks the frag limit again; a change of map renews the player count and the names. Each
 * index setter stores the index together with its value, and leaves both alone when the index is
 * out of range.
 */
#include "data/config/MyRoomSettings.h"

#include "data/catalogue/Map.h"
#include "engine/text/Format.h"

MyRoomSettings::MyRoomSettings(::RoomConnectionMode connectionMode) : _connectionMode(connectionMode) {
  // No map is set yet, so this only picks the first frag limit; SetMap then fills in the default
  // map, which the other methods rely on.
  SetGameMode(GameModeType::NONE);
  SetMap(nullptr);
}

void MyRoomSettings::SetGameMode(GameModeType mode) {
  _gameMode = mode;
  // The default map stays whatever the mode; replacing it by itself would only reset the player
  // count.
  if (_map != nullptr && !_map->IsDefault() && !_map->HaveMode(mode)) {
    SetMap(nullptr);
  }
  // The index is kept, not the limit: place 2 means 50 in DEATHMATCH but 20 in CAPTURE_THE_FLAG,
  // and DEATHMATCH_KNIVES, with one limit, falls back to place 0. The mode must be stored before
  // this, since the list depends on it.
  const bool keepsChoice = mode != GameModeType::NONE && _selectedFragIndex < std::ssize(AvailFragLimit());
  SetSelectedFragIndex(keepsChoice ? _selectedFragIndex : 0);
}

void MyRoomSettings::SetMap(std::shared_ptr<::Map> map) {
  _map = map != nullptr ? std::move(map) : ::Map::GetDefaultMap();
  SetSelectPlayerIndex(_map->DefaultPlayerIndex());
  SetMapSystemName(_map->SystemName());
}

void MyRoomSettings::SetMapSystemName(const std::string& systemName) {
  _mapSystemName = systemName;
  _mapName = MapList::GetMapName(systemName);
}

void MyRoomSettings::SetSelectPlayerIndex(int index) {
  if (const std::optional<std::int16_t> count = _map->PlayerCount(index)) {
    _selectPlayerIndex = index;
    _maxPlayers = *count;
  }
}

void MyRoomSettings::SetSelectedFragIndex(int index) {
  if (index >= 0 && index < std::ssize(AvailFragLimit())) {
    _selectedFragIndex = index;
    _fragLimit = AvailFragLimit()[index];
  }
}

void MyRoomSettings::SetTimeLimitIndex(int index) {
  if (index >= 0 && index < std::ssize(PossibleRoundDurations())) {
    _timeLimitIndex = index;
    _timeLimit = PossibleRoundDurations()[index];
  }
}

const GameModeTraits& MyRoomSettings::Traits() const {
  const GameModeTraits* traits = GameModeTraits::Of(_gameMode);
  // Modes without a row borrow that of NONE, which must therefore stay in the table.
  return traits != nullptr ? *traits : *GameModeTraits::Of(GameModeType::NONE);
}

std::string MyRoomSettings::ToText() const {
  return Format(
      "[MyRoomSettings]\n  Map={0},\n  FriendlyFire={1},\n  AIMode={2},\n  MapName={3},\n  MapSystemName={4},\n  "
      "FragLimit={5},\n  MaxPlayers={6},\n  GameMode={7},\n  RoomConnectionMode={8},\n  DBG_WorldType={9},\n  "
      "DBG_HiddenRoom={10},\n  DBG_TimeLimit={11},\n  Map={0}",
      _map, _friendlyFire, _aiMode, _mapName, _mapSystemName, _fragLimit, _maxPlayers, _gameMode, _connectionMode,
      _worldType, _hiddenRoom, _timeLimit);
}
