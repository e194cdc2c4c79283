#pragma once

#include <memory>
#include <optional>

#include "matchmaking/RoomSettingsRequest.h"
#include "network/realtime/ServerConfig.h"

class Squad;

// Every way from the menu into a battle begins here. True = it has begun, and the menu waits for its end; after false
// the menu is as it was, and a popup tells what the player has to know.
class RoomConnectorsFactory {
 public:
  // NONE is any mode. A beginner gets a room of his own with bots.
  static bool FastJoinRoom(GameModeType gameMode);
  static bool FastJoinRoom(std::optional<RoomSettingsRequest> rs);
  static bool CreateRoom(std::optional<RoomSettingsRequest> rs);
  static bool JoinRoom(const std::shared_ptr<ResponseRoom>& r);
  // For the owner of a squad of two or more, none of whom is known to be in a battle.
  static bool FindSquadRoom(const std::shared_ptr<Squad>& squad);
  // For the others, when he has called them.
  static bool JoinSquadRoom(const Vexil::Network::Config::ServerConfigPtr& battleServer, int battleSquadID);

  // On any map.
  static MyRoomSettings CreateDefaultMyRoomSettings(RoomConnectionMode roomConnectingMode, GameModeType gm);
};
