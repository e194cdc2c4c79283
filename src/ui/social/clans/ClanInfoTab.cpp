/*
 * Shows the player's own clan and reacts to what he does there. Fill hands the clan to the panel
 * in _clanInfo, and the other methods read it back from there, so the tab has no second copy to
 * keep in step. While the tab is enabled, Listen ties clan events to UpdateView or
 * UpdateButtonsStates, and OnDisabled unties them. A click on a member starts OfferActionsOn, a
 * routine that waits for a popup and then sends the chosen action.
 */
#include "ui/social/clans/ClanInfoTab.h"

#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "social/clans/ClanManagerWrapper.h"
#include "social/links/ClanNetworkManager.h"
#include "social/links/SocialNetworkManager.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/popups/PopupClosing.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/widgets/SmallNotificationView.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/social/clans/ClanRequestsHandlingWindow.h"
#include "ui/social/clans/ClanSettingsWindow.h"
#include "ui/social/clans/ClanUserPopups.h"
#include "ui/social/profile/PlayerInfoWindow.h"

namespace GameUI::Clans {

REGISTER(ClanInfoTab)

using ClansLogic::ClanUtils;

void ClanInfoTab::Fill(const ClanPtr& clan) {
  // OfferActionsOn is a coroutine that waits for a popup, so the click starts it through
  // StartRoutine and returns at once.
  _clanInfo->InitCallbacks(
      [this](const Common::ClanMemberItemView& row) { StartRoutine(OfferActionsOn(row.MemberModel())); });
  _clanInfo->Fill(clan);
  UpdateButtonsStates();
}

void ClanInfoTab::UpdateView() {
  _clanInfo->Refill();
  UpdateButtonsStates();
}

void ClanInfoTab::UpdateButtonsStates() {
  // Read anew at each call, so a changed rank shows or hides the buttons at the next redraw.
  const MemberPtr self = LocalUser::ClanMember();
  _requestsBtnGO->SetActive(ClanUtils::CanMemberHandleRequests(self));
  // Either right is enough: a member who may change just the access rules still gets the button.
  // The test of self comes first, so without a member record the button is hidden.
  _settingsBtnGO->SetActive(
      self && (ClanUtils::CanMemberChangeClanNameOrTag(self) || ClanUtils::CanMemberChangeClanAccessRules(self)));
  _requestsNotification->SetCount(
      ConnectionManager::ClanNetworkManager().NotificationManager().NewClanEntranceRequestsCount());
}

void ClanInfoTab::OnEnabled() {
  TabView::OnEnabled();
  // The tab doesn't listen while it is hidden, so a clan that the panel already has is drawn
  // afresh. With no clan yet, the drawing is left to a later Fill.
  if (const ClanPtr clan = _clanInfo->Clan()) {
    Fill(clan);
  }
  Listen(true);
}

void ClanInfoTab::OnDisabled() {
  TabView::OnDisabled();
  // Listen reaches the events through ConnectionManager, so it is skipped when no instance is
  // left.
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

void ClanInfoTab::Listen(bool listens) {
  ClanNetworkManager& link = ConnectionManager::ClanNetworkManager();
  SetRedrawing(listens, this, &ClanInfoTab::UpdateView, link.OnClanMemberLeftEvent, link.OnClanMemberRemovedEvent,
               link.OnInviteAcceptedEvent, link.OnNewMemberJoinedEvent, link.OnMemberAccessLevelChangedEvent,
               link.OnMembersStatesUpdatedEvent, link.OnMemberStateChangedEvent, link.OnDescChangedEvent,
               link.OnClanAccessRulesChangedEvent, link.OnClanRefreshedEvent);
  // A change in the notifications concerns the buttons and the counter, so the member list isn't
  // refilled for it.
  SetRedrawing(listens, this, &ClanInfoTab::UpdateButtonsStates, link.NotificationManager().OnSomeChangesOccurred);
}

void ClanInfoTab::OnOpenRequestsHandlingWindowBtnClicked() {
  const auto window = WindowsManager::Instance()->Show(WindowType::ClanRequestsHandling);
  window.Cast<ClanRequestsHandlingWindow>()->Fill(_clanInfo->Clan());
}

void ClanInfoTab::OnOpenClanSettingsWindowBtnClicked() {
  WindowsManager::Instance()->Show(WindowType::ClanSettings).Cast<ClanSettingsWindow>()->Fill(_clanInfo->Clan());
}

void ClanInfoTab::OnLeaveClanBtnClicked() {
  ClanManagerWrapper::LeaveClan(_clanInfo->Clan(), [self = engine::Ref(this)](bool hasLeft) {
    // The answer comes later. If the tab is destroyed or hidden by then, the player isn't pulled
    // to the lobby.
    if (hasLeft && self && self->ActiveAndEnabled()) {
      WindowsManager::Instance()->Show(WindowType::Lobby);
    }
  });
}

// Takes the member by value, so that the coroutine holds its own pointer while it waits. A result
// that matches none of the options does nothing.
engine::Routine ClanInfoTab::OfferActionsOn(MemberPtr member) {
  using Options = Popups::ClanMemberOptionsPopup;
  const auto popup = PopupManager::Instance()->ShowPopup<Options>(PopupType::ClanMemberOptionsPopup);
  popup->Fill(member);
  // Of the rank that the buttons name; somebody else may change it meanwhile.
  const ClansLogic::MemberAccessLevel rank = member->MemberAccessLevel();
  PopupClosing closing(popup);
  co_await closing;

  // Read after the wait, so the action goes to the clan that the panel holds by then.
  const ClanPtr clan = _clanInfo->Clan();
  if (closing.Result() == Options::USER_PROFILE) {
    PlayerInfoWindow::Open(member->UserID());
  } else if (closing.Result() == Options::RAISE_USER_CLAN_LEVEL) {
    // Counted from the rank before the wait: if somebody else raises the member while the popup is
    // open, the target is still one step above the old rank, not two.
    ClanManagerWrapper::ChangeMemberAccessLvl(clan, member, ClanUtils::GetNextAccessLevel(rank), nullptr);
  } else if (closing.Result() == Options::DROP_USER_CLAN_LEVEL) {
    ClanManagerWrapper::ChangeMemberAccessLvl(clan, member, ClanUtils::GetPrevAccessLevel(rank), nullptr);
  } else if (closing.Result() == Options::REMOVE_FROM_CLAN) {
    ClanManagerWrapper::RemoveFromClan(clan, member, nullptr);
  } else if (closing.Result() == Options::ADD_TO_FRIEND) {
    ConnectionManager::SocialNetworkManager().SendOpAddFriendRequest(member->UserID());
  }
}

}  // namespace GameUI::Clans
