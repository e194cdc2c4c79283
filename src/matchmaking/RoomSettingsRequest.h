#pragma once

#include "data/config/MyRoomSettings.h"
#include "engine/realtime/Values.h"

class ResponseRoom;

// The room that the client asks a battle server for.
struct RoomSettingsRequest {
  RoomSettingsRequest() = default;
  explicit RoomSettingsRequest(const MyRoomSettings& settings);
  explicit RoomSettingsRequest(const ResponseRoom& room);

  BattleAIMode AIMode = BattleAIMode::None;
  GameModeType GameMode = GameModeType::NONE;
  std::int16_t FragLimit = 0;
  bool FriendlyFire = false;
  ::RoomConnectionMode RoomConnectionMode = ::RoomConnectionMode::None;
  std::int16_t MaxPlayers = 16;
  std::shared_ptr<::Map> Map;  // none for a listed room whose map the catalogue lacks
  std::optional<std::uint8_t> DBG_WorldType;
  std::optional<bool> DBG_HiddenRoom;
  std::optional<std::int16_t> DBG_TimeLimit;  // minutes

  RoomSettingsRequest Clone() const { return *this; }
  // The properties of a room to be made. Throws NullReference without a map.
  engine::Parameters Serialize() const;
  std::string ToText() const;
};
