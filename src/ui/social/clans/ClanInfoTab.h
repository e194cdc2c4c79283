/*
 * Declares the tab that shows the player's clan and leads to its requests, its settings and the
 * way out. There is no clan field: the panel in _clanInfo holds the clan.
 */
#pragma once

#include "ui/framework/windows/TabView.h"
#include "ui/social/clans/BaseClanInfoPanel.h"

class SmallNotificationView;

namespace GameUI::Clans {

// The members of the player's clan, and what his rank lets him do.
class ClanInfoTab : public TabView {
 public:
  void Fill(const ClanPtr& clan);
  // Answers clan events by refilling the panel, without being given a clan.
  void UpdateView();

  void OnOpenRequestsHandlingWindowBtnClicked();
  void OnOpenClanSettingsWindowBtnClicked();
  void OnLeaveClanBtnClicked();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);
  void UpdateButtonsStates();
  // Goes on after the click handler has returned, hence the member by value.
  engine::Routine OfferActionsOn(MemberPtr member);

  engine::Ref<Common::BaseClanInfoPanel> _clanInfo;
  engine::Ref<SmallNotificationView> _requestsNotification;
  engine::Ref<engine::Object> _requestsBtnGO;
  engine::Ref<engine::Object> _settingsBtnGO;

  COMPONENT(ClanInfoTab, TabView)
  FIELDS(_clanInfo, _requestsNotification, _requestsBtnGO, _settingsBtnGO)
  METHODS(OnOpenRequestsHandlingWindowBtnClicked, OnOpenClanSettingsWindowBtnClicked, OnLeaveClanBtnClicked)
};

}  // namespace GameUI::Clans
