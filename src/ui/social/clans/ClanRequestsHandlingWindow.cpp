/*
 * Lists the requests to enter the player's clan and sends the answers, one by one or all in a run.
 * Rows pass their clicks up to the window, which calls ClansAjaxManager and shows the wait through
 * PendingAnswer. The answers themselves don't remove rows: clan events call OnClanChanged, which
 * checks the player's rank and redraws from _clan->Requests(). Whatever has to wait for a popup
 * runs as a routine.
 */
#include "ui/social/clans/ClanRequestsHandlingWindow.h"

#include "engine/ui/Label.h"
#include "foundation/Listening.h"
#include "foundation/Utils.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "social/clans/ClanManagerWrapper.h"
#include "social/links/ClanNetworkManager.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupClosing.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/PromptPopup.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/social/clans/ClanUserPopups.h"
#include "ui/social/clans/ClanWindow.h"
#include "ui/social/profile/PlayerInfoWindow.h"

namespace GameUI::Clans {

using namespace ClansLogic;

namespace Common {

REGISTER(ClanRequestItemView)

void ClanRequestItemView::Fill(const ClanRequest& request) {
  // Kept for the click handlers, which run long after this call.
  _request = request;
  _nameLabel->SetText(request.UserName);
  _tropiesCountLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(request.UserTropies));
  _userLevelLabel->SetText(PlainNumber(request.UserLevel));
}

void ClanRequestItemView::FillPlaceLabel(int pos) {
  _positionLabel->SetText(PlainNumber(pos));
}

void ClanRequestItemView::OnAcceptBtnClicked() {
  // The window is looked up at each click, so the row needs no handlers, but it has to sit under a
  // ClanRequestsHandlingWindow.
  GetInParents<ClanRequestsHandlingWindow>()->OnAcceptBtnClicked(_request);
}

void ClanRequestItemView::OnRejectBtnClicked() {
  GetInParents<ClanRequestsHandlingWindow>()->OnRejectBtnClicked(_request);
}

void ClanRequestItemView::OnItemClicked() {
  GetInParents<ClanRequestsHandlingWindow>()->OnScrollItemOptionBtnClicked(_request);
}

}  // namespace Common

REGISTER(ClanRequestsHandlingWindow)

void ClanRequestsHandlingWindow::OnEnabled() {
  WindowBase::OnEnabled();
  Listen(true);
  UpdateView();
}

// He may have lost his clan, or his rank in it, while another window was shown.
void ClanRequestsHandlingWindow::OnShowFadingIsDone() {
  // With the clan still his, OnClanChanged checks the rank and draws the list again, which also
  // covers a clan that was set after OnEnabled had drawn.
  if (_clan && _clan == LocalUser::Clan()) {
    OnClanChanged();
  } else {
    LeaveUnlessOwnClan(_clan);
  }
}

void ClanRequestsHandlingWindow::OnDisabled() {
  WindowBase::OnDisabled();
  Listen(false);
}

void ClanRequestsHandlingWindow::Listen(bool listens) {
  SetListening(listens, LocalUser::OnClanHasBeenRemovedEvent, this, &ClanRequestsHandlingWindow::OnClanRemoved);
  // When listening ends, the connection may be gone already, and asking it for its events is
  // skipped then. The LocalUser event above doesn't depend on it.
  if (listens || ConnectionManager::HasInstance()) {
    ClanNetworkManager& link = ConnectionManager::ClanNetworkManager();
    // Called both when listening starts and when it ends, so requests that came in while the
    // window was shown are covered too.
    link.NotificationManager().OnClanEntranceRequestsHaveBeenSeen();
    SetRedrawing(listens, this, &ClanRequestsHandlingWindow::OnClanChanged, link.OnInviteAddedEvent,
                 link.OnInviteAcceptedEvent, link.OnInviteRejectedEvent, link.OnMemberAccessLevelChangedEvent,
                 link.OnClanRefreshedEvent);
  }
}

void ClanRequestsHandlingWindow::OnClanChanged() {
  // The rank is checked before each redraw that an event causes, so a player who loses the right
  // is taken away from the list at once.
  if (ClanUtils::CanMemberHandleRequests(LocalUser::ClanMember())) {
    UpdateView();
  } else {
    ClanWindow::OpenOverLobby();
  }
}

void ClanRequestsHandlingWindow::UpdateView() {
  // Without a clan the list is empty and the window shows its inactive state.
  std::vector<RequestPtr> requests = _clan ? _clan->Requests() : std::vector<RequestPtr>();
  // Sorts the local copy, so the clan keeps its own order. Times 100, 300, 200 come out as 300,
  // 200, 100 and get places 1, 2 and 3; equal times keep their order.
  std::ranges::stable_sort(requests, std::greater(), &ClanRequest::RequestTime);
  _activeStateGO->SetActive(!requests.empty());
  _inactiveStateGO->SetActive(requests.empty());
  int place = 0;
  _list.Update<Common::ClanRequestItemView>(requests, [&](Common::ClanRequestItemView& row, const RequestPtr& request) {
    row.Fill(*request);
    row.FillPlaceLabel(++place);
  });
}

// ---- answers

void ClanRequestsHandlingWindow::OnAcceptBtnClicked(const ClanRequest& request) {
  const PendingAnswer answer;
  // Captures the request by value: the reference leads into a row, and a redraw can give that row
  // another request before the answer comes.
  const auto onAnswer = [answer, request, self = engine::Ref(this)](ClanRequestState state) {
    answer.Arrive();
    // Somebody who has a clan by now is a case of its own: the player is told, and the request is
    // then rejected. That needs the window to be active, while the other refusals are shown even
    // after it has closed.
    if (state == ClanRequestState::UserIsInClanNow) {
      if (self && self->ActiveAndEnabled()) {
        self->StartRoutine(self->RejectMemberOfOtherClan(request));
      }
    } else if (state != ClanRequestState::OK) {
      ClanManagerWrapper::ShowRequestState(state);
    }
  };
  ClansAjaxManager::Instance().ApproveRequest(_clan, request, onAnswer);
  // If the answer came during the call above, this shows nothing.
  answer.Await();
}

void ClanRequestsHandlingWindow::OnRejectBtnClicked(const ClanRequest& request) {
  const PendingAnswer answer;
  // The result is ignored: either way the answer just ends the wait, and the row stays until a
  // clan event redraws the list.
  ClansAjaxManager::Instance().RejectRequest(_clan, request, [answer](bool) { answer.Arrive(); });
  answer.Await();
}

engine::Routine ClanRequestsHandlingWindow::RejectMemberOfOtherClan(ClanRequest request) {
  const auto popup = PopupManager::Instance()->ShowErrorPopup();
  popup->FillWithLocalization("Clans/txtUserAlreadyInOtherClanRequestResponseTitle",
                              "Clans/txtUserAlreadyInOtherClanRequestResponseText", "Gui/btnOk", false);
  // The result isn't read: the popup is a notice, and the rejection follows whichever way it
  // closes.
  co_await PopupClosing(popup);
  OnRejectBtnClicked(request);
}

engine::Routine ClanRequestsHandlingWindow::OfferActionsOn(ClanRequest request) {
  using Options = Popups::ClanEnterRequestPopup;
  const auto popup = PopupManager::Instance()->ShowPopup<Options>(PopupType::ClanEnterRequestPopup);
  popup->Fill(request.UserName, request.InvitedUserID);
  PopupClosing closing(popup);
  co_await closing;
  if (closing.Result() == Options::USER_PROFILE) {
    PlayerInfoWindow::Open(request.InvitedUserID);
  }
}

// Sends the answers in turn, each one after the server has answered the one before.
engine::Routine ClanRequestsHandlingWindow::AnswerAll(bool approves) {
  const auto prompt = PopupManager::Instance()->ShowPopup<Popups::PromptPopup>(PopupType::PromptPopup);
  prompt->FillWithLocalization("Clans/titleDeleteClanRequests", approves ? "Clans/txtAproveClanRequestsNotification"
                                                                         : "Clans/txtDeleteClanRequestsNotification");
  prompt->SetMainBtn(false);
  PopupClosing closing(prompt);
  co_await closing;
  // Anything but an explicit yes leaves the requests as they are.
  if (closing.Result() != Popups::PromptPopup::YES_BTN_CLICKED) {
    co_return;
  }

  // The wait ends with this routine, and the routine with the wait.
  const auto requests = std::make_shared<std::vector<RequestPtr>>(_clan->Requests());
  // The popup's test holds a weak pointer, so it doesn't keep the list alive itself. The time
  // limit covers the whole run: 10 requests share the 300 seconds.
  const auto waiting = Popups::WaitingPopup::ShowPopupWhile(
      [left = std::weak_ptr(requests)] { return !left.expired(); }, PendingAnswer::LONGEST_WAIT_SEC);
  for (const RequestPtr& request : *requests) {
    // The loop walks a snapshot, so the clan's present list is asked before each step: if the
    // second of three has gone, the first and the third are sent.
    if (std::ranges::count(_clan->Requests(), request) == 0) {
      continue;  // somebody else has answered it meanwhile
    }
    const PendingAnswer answer;
    // Takes auto because one handler serves both calls: approving yields a ClanRequestState,
    // rejecting a bool. A refusal isn't shown and doesn't stop the run.
    const auto onAnswer = [answer](auto) { answer.Arrive(); };
    if (approves) {
      ClansAjaxManager::Instance().ApproveRequest(_clan, *request, onAnswer);
    } else {
      ClansAjaxManager::Instance().RejectRequest(_clan, *request, onAnswer);
    }
    while (!answer.HasArrived()) {
      // Once the popup is gone, the run stops, and the requests not yet reached stay unanswered.
      if (!waiting) {
        co_return;
      }
      co_await engine::NextFrame();
    }
  }
}

}  // namespace GameUI::Clans
