#pragma once

#include "ui/framework/windows/TabsWindowBase.h"
#include "ui/social/clans/ClanScreens.h"

class SmallNotificationView;

namespace GameUI::Clans {

class ClanChatTab;
class ClanInfoTab;

// The home of the player's clan: its chat and its members.
class ClanWindow : public TabsWindowBase {
 public:
  static void Open();
  // The way back leads to the lobby, not to the window that is shown now.
  static void OpenOverLobby();

  void Init(const ClanPtr& clan) { _clan = clan; }
  std::string WindowTitle() const override;
  void OnShowFadingIsDone() override { LeaveUnlessOwnClan(_clan); }
  using TabsWindowBase::ShowTabByType;
  void ShowTab(const engine::Ref<TabViewBase>& tab) override;
  engine::Ref<TabViewBase> ShowTabByType(const engine::ClassInfo& type) override;

  void OnMakeSquadBtnClicked();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);
  void UpdateConnectedState();
  void UpdateNotificationsCounts();
  void UpdateHead();
  void OnClanRemoved();

  engine::Ref<ClanChatTab> _chatTab;
  engine::Ref<ClanInfoTab> _infoTab;
  engine::Ref<engine::Object> _connectedState;
  engine::Ref<engine::Object> _disconnectedState;
  engine::Ref<SmallNotificationView> _chatNotification;
  engine::Ref<SmallNotificationView> _infoTabNotification;
  ClanPtr _clan;
  std::weak_ptr<ClansLogic::ClanExtended> _clanInChat;  // a clan that is lost and entered again is another object

  COMPONENT(ClanWindow, TabsWindowBase)
  FIELDS(_chatTab, _infoTab, _connectedState, _disconnectedState, _chatNotification, _infoTabNotification)
  METHODS(ShowTab, OnMakeSquadBtnClicked)
};

}  // namespace GameUI::Clans
