/*
 * Gives testers switches for notifications, push topics and the FPS display, and lets them pin the
 * client to one battle or game-logic server. The server tab turns the configured servers into
 * lines of text, and a click on a line stores that server as the pin in ServerConfigManager. The
 * selected line is then read back from there, so the tab holds no copy of the choice. The reset
 * buttons take the same path with a null server.
 */
#include "ui/menu/admin/BattleModesDevWindow.h"

#include <algorithm>

#include "boot/CustomSceneManager.h"
#include "engine/text/Format.h"
#include "engine/ui/ScrollView.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/realtime/ServerConfigManager.h"
#include "platform/notifications/LocalNotificationWrapper.h"
#include "platform/notifications/PushNotificationsWrapper.h"
#include "ui/menu/tools/FPSDisplay.h"

namespace GameUI::BattleModes::Dev {

REGISTER(BattleModesDevWindow)
REGISTER(BattleModesOtherTab)
REGISTER(BattleModesSettingsTab)

using namespace Vexil::Network::Config;

std::string Describe(const ServerConfig& server) {
  return Format("ID={0}, Host={1}:[{2}/{3}], {4}, Ping={5}", server.ID(), server.Host(), server.TcpPort(),
                server.UdpPort(), server.Region(), server.NexarPing());
}

// ---- the phone's services

void BattleModesOtherTab::OnScheduleTestNotificationBtnClicked() {
  LocalNotificationWrapper::Instance().ScheduleTextNotification();
  // The string names the method below, so the two have to be renamed together.
  CallLater("CloseTheGame", 2);
}

void BattleModesOtherTab::CloseTheGame() {
  CustomSceneManager::Instance().CloseTheGame("ScheduleTextNotification");
}

void BattleModesOtherTab::ToggleAdditionalFPSCalculation() {
  FPSDisplay& display = FPSDisplay::Instance();
  display.SetNeedToCalculateAdditionalFPSData(!display.NeedToCalculateAdditionalFPSData());
}

void BattleModesOtherTab::SubscribeToTestPushNotificationsTopic() {
  PushNotificationsWrapper::Instance().SubscribeToTopic(PushNotificationsWrapper::TEST_TOPIC);
}

void BattleModesOtherTab::UnsubscribeFromTestPushNotificationsTopic() {
  PushNotificationsWrapper::Instance().UnsubscribeFromTopic(PushNotificationsWrapper::TEST_TOPIC);
}

// ---- servers

void BattleModesSettingsTab::OnEnabled() {
  TabView::OnEnabled();
  // Refilled at each enabling, so servers and pins changed in the meantime show up.
  Fill();
}

void BattleModesSettingsTab::Fill() {
  const auto fill = [this](const DevListItem::ListRef& list, ServerNetworkType type, auto pin) {
    // The list is copied here and again into the click handler, so an index keeps meaning the
    // server its line was made from, even if the manager's list changes later.
    const ServerConfigManager::Servers servers = ServerConfigManager::Instance().GetServers(type);
    std::vector<std::string> texts;
    for (const ServerPtr& server : servers) {
      texts.push_back(Describe(*server));
    }
    DevListItem::FillList(list, texts, [this, servers, pin](std::size_t index) { (this->*pin)(servers[index]); });
  };
  fill(_battleServersScrollView, ServerNetworkType::Battle, &BattleModesSettingsTab::PinBattleServer);
  fill(_gmScrollView, ServerNetworkType::GameLogic, &BattleModesSettingsTab::PinGMServer);
  ShowPinned();
}

void BattleModesSettingsTab::ShowPinned() {
  const ServerConfigManager& config = ServerConfigManager::Instance();
  const auto show = [&config](const DevListItem::ListRef& list, ServerNetworkType type, const ServerPtr& pinned) {
    const ServerConfigManager::Servers& servers = config.GetServers(type);
    // Servers are matched by ID, not by pointer. With no pin, or a pin that is not in the list,
    // the index equals the list's length: for three servers that is 3, which belongs to no line.
    const auto found =
        std::ranges::find_if(servers, [&](const ServerPtr& server) { return pinned && pinned->ID() == server->ID(); });
    DevListItem::SelectInList(list, found - servers.begin());
  };
  show(_battleServersScrollView, ServerNetworkType::Battle, config.BattleServerForTest());
  show(_gmScrollView, ServerNetworkType::GameLogic, config.GameLogicServerForTest());
}

void BattleModesSettingsTab::PinBattleServer(const ServerPtr& server) {
  ServerConfigManager::Instance().SetBattleServerForTest(server);
  ShowPinned();
}

// The pin is stored before the link is dropped, so that the next connection finds the new choice.
// A reset passes null through here and so disconnects too.
void BattleModesSettingsTab::PinGMServer(const ServerPtr& server) {
  ServerConfigManager::Instance().SetGameLogicServerForTest(server);
  ShowPinned();
  ConnectionManager::GMNetworkManager().Disconnect();  // it comes back on the server that now counts
}

}  // namespace GameUI::BattleModes::Dev
