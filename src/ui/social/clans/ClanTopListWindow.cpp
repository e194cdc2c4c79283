/*
 * Shows a list of clans from the server, from which the player can look at one, ask to enter it,
 * go to the search or found his own. Each opening empties the list, starts waiting and fills the
 * rows when the answer comes. If he gets a clan while the window is open, the waiting ends and his
 * clan's window takes over.
 */
#include "ui/social/clans/ClanTopListWindow.h"

#include "engine/ui/Button.h"
#include "profile/LocalUser.h"
#include "progression/RecentlyUnlockedFunctionalityManager.h"
#include "social/clans/ClanManagerWrapper.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/social/clans/ClanInfoWindow.h"
#include "ui/social/clans/ClanSearchWindow.h"
#include "ui/social/clans/ClanWindow.h"

namespace GameUI::Clans {

REGISTER(ClanTopListWindow)

namespace {

void SendEnterRequest(ClanItemView& row) {
  using ClansLogic::ClanRequestState;
  ClanManagerWrapper::SendEntranceRequest(row.ClanModel(),
                                          [row = engine::Ref(&row), clan = row.ClanModel()](ClanRequestState state) {
                                            // The row may show another clan by the time the answer
                                            // comes. If he asked for clan A and the row now holds
                                            // B, the answer for A must not mark it.
                                            if (row && row->ClanModel() == clan) {
                                              row->Redraw();
                                              row->SetAlreadySentRequest(state == ClanRequestState::OK);
                                            }
                                          });
}

}  // namespace

void ClanTopListWindow::OnEnabled() {
  WindowBase::OnEnabled();
  RecentlyUnlockedFunctionalityManager::OnClansInspected();
  // Asked again when the list arrives, since the flag may have changed meanwhile.
  _createClanBtn->SetIsEnabled(!LocalUser::HaveUserCreatedClan());
  FillClans({});
  // Filling with an empty list has just switched the note on, but nothing is known to be missing
  // until the answer comes.
  _emptyNote->SetActive(false);
  LocalUser::OnClanHasBeenSetEvent.Add(this, &ClanTopListWindow::OnClanSet);

  // Each opening gets an answer of its own, and the callback keeps a copy, so it can end the
  // waiting even after the window is gone.
  _awaitedList = PendingAnswer();
  _awaitedList.Await();
  ClansAjaxManager::Instance().GetClansList([answer = _awaitedList, self = engine::Ref(this)](const auto& clans) {
    answer.Arrive();
    if (self && self->ActiveAndEnabled()) {
      self->_createClanBtn->SetIsEnabled(!LocalUser::HaveUserCreatedClan());
      // An answer without a list counts as an empty one, which clears the rows and shows the note.
      self->FillClans(clans.value_or(std::vector<AnyClan>()));
    }
  });
}

void ClanTopListWindow::OnDisabled() {
  WindowBase::OnDisabled();
  LocalUser::OnClanHasBeenSetEvent.Remove(this, &ClanTopListWindow::OnClanSet);
}

void ClanTopListWindow::FillClans(const std::vector<AnyClan>& clans) {
  const auto showInfo = [](ClanItemView& row) { ClanInfoWindow::Open(row.ClanModel()); };
  ClanItemView::FillList(_list, clans, _clanActionErrorHover, showInfo, SendEnterRequest);
  _emptyNote->SetActive(clans.empty());
}

void ClanTopListWindow::OnSearchBtnClicked() {
  // The search keeps its form and result while closed, so it is cleaned to start afresh from here.
  WindowsManager::Instance()->Show(WindowType::ClanSearch).Cast<ClanSearchWindow>()->Clean();
}

void ClanTopListWindow::OnCreateClanBtnClicked() {
  PopupManager::Instance()->ShowPopup(PopupType::ClanCreatePopup);
}

void ClanTopListWindow::OnClanSet() {
  _awaitedList.Arrive();  // he doesn't need it any more
  ClanWindow::OpenOverLobby();
}

}  // namespace GameUI::Clans
