/*
 * Runs the notices at the top of the screen: their slides, their timing and who may use the place.
 * An invitation counts down in its own routine and reports its end once through a handler,
 * whichever way it ends. News waits in a routine until no invitation and no other news holds the
 * place, then claims it through a static reference. The two kinds share that static state, so
 * clearing an invitation is also what lets waiting news through.
 */
#include "ui/social/notifications/TopHoverViews.h"

#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "engine/ui/UI.h"
#include "social/squads/SquadController.h"
#include "ui/social/squads/SquadWindow.h"

namespace GameUI::TopHoverNotifications {

REGISTER(BaseView)
REGISTER(SquadInviteView)
REGISTER(NewsView)
REGISTER(ClanNotificationView)
REGISTER(InboxFriendRequestAcceptedView)
REGISTER(PrivateMessageView)

void BaseView::Slide(bool in, bool force) {
  // Factor 1 is fully in and 0 fully out. A running tween is stopped first, or it would move the
  // notice away from the sampled end.
  if (force) {
    _tweenPos->Stop();
    _tweenPos->SetFactor(in ? 1 : 0);
    _tweenPos->Sample(in ? 1 : 0);
  } else {
    _tweenPos->Play(in);
  }
}

void BaseView::TakeDown() {
  // The routines go first, so that no waiting countdown or news can touch the container after it
  // is switched off.
  StopAllRoutines();
  StartHideTween(true);
  SetContainerActiveState(false);
}

// ---- squads

void SquadInviteView::Show(const Squad::ReceivedInvitation& invite, std::function<void()> onDoneHandler) {
  // Call ResetView before this if an invitation may be up: Show neither stops the running
  // countdown nor calls the handler it replaces.
  _onDoneHandler = std::move(onDoneHandler);
  _invite = invite;
  _shown = engine::Ref(this);
  // A missing name falls back to the ID. A given name is escaped, since it is text of another
  // player and could contain markup.
  _inviterNameLocParams->Set("INVITER_NAME", invite.InviterName.empty() ? std::to_string(invite.InviterID)
                                                                        : engine::UI::EscapeMarkup(invite.InviterName));
  StartRoutine(CountDown());
}

engine::Routine SquadInviteView::CountDown() {
  // The slide in is added to the lifetime. With a tween of 0.5 s and a lifetime of 30 s it is 30.5
  // s, and with 7.625 s left the slider stands at 0.75.
  const float duration = TweenDuration() + static_cast<float>(Configuration::SquadSentInvitationLifeTime());
  SetContainerActiveState(true);
  SetButtonsEnableStates(true);
  StartShowTween(false);
  for (float left = duration; left > 0; left -= engine::Time::Frame()) {
    _slider->SetValue(1 - left / duration);
    co_await engine::NextFrame();
  }
  HideAndClean();
  // The container stays on until the slide out has been seen.
  co_await engine::Seconds(TweenDuration());
  SetContainerActiveState(false);
}

void SquadInviteView::ResetView() {
  TakeDown();
  _invite.reset();
  ReportDone();
}

void SquadInviteView::HideAndClean() {
  SetButtonsEnableStates(false);
  StartHideTween(false);
  // From here IsAnyShown is false, so waiting news may come in while this one still slides out.
  _invite.reset();
  _slider->SetValue(0);
  ReportDone();
}

void SquadInviteView::SetButtonsEnableStates(bool enable) {
  _applyBtn->SetIsEnabled(enable);
  _cancelBtn->SetIsEnabled(enable);
}

void SquadInviteView::OnApplyBtnClicked() {
  if (_invite) {
    // The ID has to be read before the invitation is cleared below. The callback captures nothing
    // of this view, so it may come after the view is gone.
    SquadController::Instance().JoinSquad(_invite->SquadID, [](bool hasJoined) {
      if (hasJoined) {
        SquadWindow::ShowIfInSquad();
      }
    });
  }
  OnCancelBtnClicked();
}

void SquadInviteView::OnCancelBtnClicked() {
  // Otherwise the countdown would run on and hide the view a second time.
  StopAllRoutines();
  HideAndClean();
}

void SquadInviteView::OnDisabled() {
  BaseView::OnDisabled();
  // A view disabled in the middle of an invitation still gives the windows their mask back.
  ReportDone();
}

void SquadInviteView::ReportDone() {
  // The handler is emptied before it is called, so later reports do nothing, even one made from
  // within the handler.
  if (const std::function<void()> handler = std::exchange(_onDoneHandler, nullptr)) {
    handler();
  }
}

// ---- news

void NewsView::Announce(bool positive) {
  _colorSprite->SetColour(positive ? _positiveColor : _negativeColor);
  // Ends this view's own earlier news, so a newer notice replaces it. Other views keep theirs, and
  // Linger waits for them.
  TakeDown();
  _lingering = StartRoutine(Linger());
}

engine::Routine NewsView::Linger() {
  // Free means no invitation, and the last view to claim the place is none, this one, or one whose
  // routine has ended.
  const auto isPlaceFree = [this] {
    return !SquadInviteView::IsAnyShown() && (!_shown || _shown == this || !_shown->_lingering);
  };
  do {
    co_await engine::Until(isPlaceFree);
    // Claimed right after the wait with no pause between, so two waiting views cannot both take
    // the place.
    _shown = engine::Ref(this);
    SetContainerActiveState(true);
    StartShowTween(false);
    // With a tween of 0.3 s and the default second, the notice starts to leave after 1.3 s and its
    // container goes off 0.3 s later.
    co_await engine::Seconds(TweenDuration() + _showingDurationSec);
    StartHideTween(false);
    co_await engine::Seconds(TweenDuration());
    SetContainerActiveState(false);
  } while (SquadInviteView::IsAnyShown());  // it has come over this one
}

void ClanNotificationView::Show(const std::string& clanTag, const std::string& clanName,
                                ClanNotificationsManager::EventType et, bool positive) {
  using enum ClanNotificationsManager::EventType;
  Owner().SetActive(true);
  // The tag's own brackets are escaped too, or they would be read as markup. Tag ABC and name
  // Wolves give a grey [ABC], then Wolves in the label's own colour.
  _clanName->SetText(
      Format("[CCCCCC]{0}[-] {1}", engine::UI::EscapeMarkup("[" + clanTag + "]"), engine::UI::EscapeMarkup(clanName)));
  if (et == LocalUserEntranceRequestAccepted) {
    _msg->SetTerm("Clans/eventNotificationMsg_LocalUserEntranceRequestAccepted");
  } else if (et == LocalUserHasBeenExcludedFromClan) {
    _msg->SetTerm("Clans/eventNotificationMsg_LocalUserHasBeenExcludedFromClan");
  } else if (et == LocalUserHasBeenJoinedOpenedClan) {
    _msg->SetTerm("Clans/eventNotificationMsg_LocalUserHasBeenJoinedOpenedClan");
  } else {
    engine::Log::Error(Format("[ClanNotificationView.Show(...)] Unknown event type={0}. clanTag={1}, clanName={2}",
                              static_cast<int>(et), clanTag, clanName));
  }
  Announce(positive);
}

void InboxFriendRequestAcceptedView::Show(const std::string& userName, bool positive) {
  _friendNameLabel->SetText(userName);
  _descLocLabel->SetTerm(positive ? "Gui/txtUserAcceptedYourRequest" : "Gui/txtUserRejectedYourRequest");
  Announce(positive);
}

void InboxFriendRequestAcceptedView::OnOKBtnClicked() {
  // Stopping the routine also drops the repeat that would follow an invitation.
  StopAllRoutines();
  StartHideTween(false);
}

// ---- messages

void PrivateMessageView::Show(const Friends::Friend& f) {
  // Puts the view out at once and its button on, so that each message slides in from the start.
  ResetView();
  _senderNameLabel->SetText(f.Name());
  SetContainerActiveState(true);
  StartShowTween(false);
}

void PrivateMessageView::ResetView() {
  SetButtonsEnableStates(true);
  TakeDown();
}

void PrivateMessageView::HideAndClean() {
  SetButtonsEnableStates(false);
  StartHideTween(false);
}

}  // namespace GameUI::TopHoverNotifications
