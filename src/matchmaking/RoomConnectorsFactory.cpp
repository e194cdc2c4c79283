#include "matchmaking/RoomConnectorsFactory.h"

#include "matchmaking/connectors/RoomConnector.h"
#include "matchmaking/connectors/RoomCreator.h"
#include "matchmaking/connectors/RoomFastConnector.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/PopupManager.h"

using namespace RoomConnectionTactics;

namespace {

// The popup goes with the menu's scene.
bool WaitIf(bool hasBegun) {
  if (hasBegun) {
    GameUI::PopupManager::Instance()->ShowPopup(GameUI::PopupType::WaitingPopup);
  }
  return hasBegun;
}

RoomSettingsRequest DefaultRequest(RoomConnectionMode mode, GameModeType gameMode = GameModeType::NONE) {
  return RoomSettingsRequest(RoomConnectorsFactory::CreateDefaultMyRoomSettings(mode, gameMode));
}

}  // namespace

MyRoomSettings RoomConnectorsFactory::CreateDefaultMyRoomSettings(RoomConnectionMode roomConnectingMode,
                                                                  GameModeType gm) {
  MyRoomSettings settings(roomConnectingMode);
  settings.SetGameMode(gm);
  return settings;
}

bool RoomConnectorsFactory::FastJoinRoom(GameModeType gameMode) {
  return FastJoinRoom(DefaultRequest(RoomConnectionMode::Fast, gameMode));
}

bool RoomConnectorsFactory::FastJoinRoom(std::optional<RoomSettingsRequest> rs) {
  RoomSettingsRequest room = rs ? *rs : DefaultRequest(RoomConnectionMode::Fast);
  const int lastBeginnerLevel = Configuration::AIEnableUserLevel();
  if (lastBeginnerLevel > 0 && LocalUser::Level() <= lastBeginnerLevel) {
    room.AIMode = Configuration::DefaultAIModeForFirstBattles();
    return WaitIf(std::make_shared<RoomCreator>()->Create(room, true));
  }
  room.AIMode = BattleAIMode::None;
  return WaitIf(std::make_shared<RoomFastConnector>()->Connect(room));
}

bool RoomConnectorsFactory::CreateRoom(std::optional<RoomSettingsRequest> rs) {
  return WaitIf(std::make_shared<RoomCreator>()->Create(rs ? *rs : DefaultRequest(RoomConnectionMode::Create), false));
}

bool RoomConnectorsFactory::JoinRoom(const std::shared_ptr<ResponseRoom>& r) {
  return WaitIf(std::make_shared<RoomConnector>()->Connect(r));
}
