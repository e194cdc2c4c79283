#pragma once

#include "network/realtime/ServerConfig.h"
#include "ui/framework/windows/TabsWindowBase.h"
#include "ui/menu/admin/DevListItem.h"

namespace GameUI::BattleModes::Dev {

// Where administrators work matchmaking and the social services by hand. Only the lobby's button asks for the right.
class BattleModesDevWindow : public TabsWindowBase {
  COMPONENT(BattleModesDevWindow, TabsWindowBase)
  FIELDS()
};

// "ID=1, Host=..."
std::string Describe(const Vexil::Network::Config::ServerConfig& server);

// Switches for trying out the phone's services.
class BattleModesOtherTab : public TabView {
 public:
  // Closes the game, so that the notification comes from outside.
  void OnScheduleTestNotificationBtnClicked();
  void CloseTheGame();
  void ToggleAdditionalFPSCalculation();
  void SubscribeToTestPushNotificationsTopic();
  void UnsubscribeFromTestPushNotificationsTopic();

  COMPONENT(BattleModesOtherTab, TabView)
  FIELDS()
  METHODS(OnScheduleTestNotificationBtnClicked, CloseTheGame, ToggleAdditionalFPSCalculation,
          SubscribeToTestPushNotificationsTopic, UnsubscribeFromTestPushNotificationsTopic)
};

// Pins the client to one battle server, or to one game-logic server.
class BattleModesSettingsTab : public TabView {
 public:
  void Fill();
  void ResetSelectedBattleServerBtnClicked() { PinBattleServer(nullptr); }
  void ResetSelectedGMServerBtnClicked() { PinGMServer(nullptr); }

 protected:
  void OnEnabled() override;

 private:
  using ServerPtr = Vexil::Network::Config::ServerConfigPtr;

  void PinBattleServer(const ServerPtr& server);
  void PinGMServer(const ServerPtr& server);
  void ShowPinned();

  DevListItem::ListRef _battleServersScrollView;
  DevListItem::ListRef _gmScrollView;

  COMPONENT(BattleModesSettingsTab, TabView)
  FIELDS(_battleServersScrollView, _gmScrollView)
  METHODS(ResetSelectedBattleServerBtnClicked, ResetSelectedGMServerBtnClicked)
};

}  // namespace GameUI::BattleModes::Dev
