#pragma once

#include <memory>

#include "data/catalogue/Map.h"

// The settings of the joined room.
class RoomSettingsResponse {
 public:
  RoomSettingsResponse(GameModeType gameMode, std::shared_ptr<::Map> map) : _gameMode(gameMode), _map(std::move(map)) {}

  GameModeType GameMode() const { return _gameMode; }
  std::int16_t MaxPlayers() const { return 16; }
  // None when the catalogue doesn't have it.
  const std::shared_ptr<::Map>& Map() const { return _map; }

 private:
  GameModeType _gameMode;
  std::shared_ptr<::Map> _map;
};
