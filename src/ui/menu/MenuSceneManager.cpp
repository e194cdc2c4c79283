#include "ui/menu/MenuSceneManager.h"

#include "boot/Auth.h"
#include "boot/CustomSceneManager.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "network/realtime/ConnectionManager.h"
#include "ui/framework/popups/GlobalUIFader.h"
#include "ui/framework/widgets/UISounds.h"
#include "ui/framework/windows/WindowsManager.h"

REGISTER(MenuSceneManager)

void MenuSceneManager::OnCreated() {
  engine::Component::OnCreated();
  CustomSceneManager::Instance();  // the back key, also when the game begins here
  GameUI::GlobalUIFader::Instance().SetForceValue(1);
}

void MenuSceneManager::OnEnabled() {
  engine::Component::OnEnabled();
  UISounds::PlayMusic();
}

void MenuSceneManager::OnStarted() {
  engine::Component::OnStarted();
  GameUI::WindowsManager::Instance()->Show(GameUI::WindowType::Lobby);
  // Only the log-in names the servers.
  if (Auth::UserID() != 0) {
    ConnectionManager::Instance().Restart();
  }
}

void MenuSceneManager::OnBattleBtnClicked() {
  RoomConnectorsFactory::FastJoinRoom(GameModeType::NONE);
}
