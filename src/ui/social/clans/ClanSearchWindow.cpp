/*
 * Lets the player look for a clan by name or tag, trophies and access type, or create one. Search
 * sends the query, its answer replaces _clans, and FillClansList draws what the toggle lets
 * through. At creation the window gives the tab two callbacks, one that opens a clicked clan and
 * one that updates the create button after an answer, so this comes before any search. When the
 * player gets a clan, the window leaves for the lobby.
 */
#include "ui/social/clans/ClanSearchWindow.h"

#include "engine/localisation/Localisation.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "foundation/Utils.h"
#include "profile/LocalUser.h"
#include "progression/RecentlyUnlockedFunctionalityManager.h"
#include "social/clans/ClansAjaxManager.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/social/clans/ClanInfoWindow.h"

namespace GameUI::Clans {

REGISTER(ClanSearchingTab)
REGISTER(ClanEnterRequestsTab)
REGISTER(ClanSearchWindow)

using namespace ClansLogic;

void ClanSearchingTab::OnEnabled() {
  TabView::OnEnabled();
  _input->SetPlaceholder(engine::Localisation::Translate("Clans/txtNameOrTag"));
  // The flag is read and cleared in one step, so the setup runs at the first opening, and later
  // ones keep what the player has chosen.
  if (std::exchange(_firstOpening, false)) {
    _minTropiesCountSelector->Init(_minTropiesDefaulValue, 0, _minTropiesSelectorMaxValue, _minTropiesSelectorStep,
                                   Vexil::Utils::GetMoneyFormattedStr);
    _accessTypeChooser->InitCallbacks([this](ClanAccessType at) { OnAccessTypeHasBeenChanged(at); });
    OnAccessTypeHasBeenChanged(_accessType);
    Clean();
  }
  // Results of an earlier showing are kept. After the setup above the list is empty, so the first
  // opening searches at once.
  if (_clans.empty()) {  // there may be one by now
    OnSearchBtnClicked();
  }
}

void ClanSearchingTab::OnAccessTypeHasBeenChanged(ClanAccessType at) {
  _accessType = at;
  _accessTypeView.Show(at);
}

void ClanSearchingTab::OnSearchBtnClicked() {
  Search(std::string(_input->Value()), _minTropiesCountSelector->CurrentIndex(), _accessType);
}

void ClanSearchingTab::OnClearInputBtnClicked() {
  _input->SetValue("");
}

void ClanSearchingTab::Search(const std::string& query, int minTropies, ClanAccessType at) {
  const PendingAnswer answer;
  const auto onAnswer = [answer, self = engine::Ref(this)](const std::optional<std::vector<ClanPtr>>& clans) {
    answer.Arrive();
    // The tab may be gone when the answer comes. The wait has been ended above in either case.
    if (self) {
      // An answer without a value becomes an empty list and looks like a search that found
      // nothing.
      self->_clans = clans ? std::vector<AnyClan>(clans->begin(), clans->end()) : std::vector<AnyClan>();
      self->FillClansList();
      self->_onAnswer();
    }
  };
  // When this returns false, no wait is shown, and the input and the old results are cleared.
  if (ClansAjaxManager::Instance().SearchClan(query, minTropies, at, onAnswer)) {
    // A new search starts with the toggle off, so its results come unfiltered.
    _canJoinToggle->SetState(false);
    answer.Await();
  } else {
    Clean();
  }
}

void ClanSearchingTab::Clean() {
  OnClearInputBtnClicked();
  _clans.clear();
  FillClansList();
  // Has to follow FillClansList, which shows the note for an empty list. Here the list was emptied
  // on purpose, so the note is hidden again.
  _emptyNote->SetActive(false);
}

void ClanSearchingTab::FillClansList() {
  // Filters a copy, so turning the toggle off can bring the hidden clans back without a new
  // search.
  std::vector<AnyClan> clans = _clans;
  if (_canJoinToggle->State()) {
    std::erase_if(
        clans, [](const AnyClan& clan) { return ClanUtils::CanLocalUserEnterTheClan(clan) != ClanRequestState::OK; });
  }
  // These rows get neither a hover nor a handler for entering: a click on the row opens the clan
  // instead.
  ClanItemView::FillList(_list, clans, nullptr, _onItemClicked, nullptr);
  _emptyNote->SetActive(clans.empty());
}

// ---- the window

void ClanSearchWindow::OnCreated() {
  TabsWindowBase::OnCreated();
  _searchingTab->Init([](ClanItemView& row) { ClanInfoWindow::Open(row.ClanModel()); },
                      [this] { UpdateCreateButton(); });
}

void ClanSearchWindow::UpdateCreateButton() {
  // Asked again at each enabling and after each search answer, as the player may have created a
  // clan since.
  _createClanBtn->SetIsEnabled(!LocalUser::HaveUserCreatedClan());
}

void ClanSearchWindow::OnEnabled() {
  TabsWindowBase::OnEnabled();
  RecentlyUnlockedFunctionalityManager::OnClansInspected();
  UpdateCreateButton();
  // Paired with the Remove in OnDisabled, so that a hidden window doesn't send the player to the
  // lobby.
  LocalUser::OnClanHasBeenSetEvent.Add(this, &ClanSearchWindow::OnClanSet);
}

void ClanSearchWindow::OnDisabled() {
  TabsWindowBase::OnDisabled();
  LocalUser::OnClanHasBeenSetEvent.Remove(this, &ClanSearchWindow::OnClanSet);
}

void ClanSearchWindow::OnClanSet() {
  WindowsManager::Instance()->Show(WindowType::Lobby);
}

void ClanSearchWindow::OnCreateClanBtnClicked() {
  PopupManager::Instance()->ShowPopup(PopupType::ClanCreatePopup);
}

}  // namespace GameUI::Clans
