/*
 * Shows the leagues as buttons and the players of the chosen one as a table, with the local player
 * in a row of his own. Opening the window asks LeagueManager for fresh data, and FillLeagues runs
 * when OnLoad reports it. That makes the buttons and picks a league, and SelectLeague then draws
 * all that depends on the choice. A click on a button leads to the same SelectLeague. The choice
 * is remembered as an index, so it holds when the data is loaded again.
 */
#include "ui/social/leaderboards/LeadersboardWindow.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Utils.h"
#include "progression/League.h"
#include "progression/LeagueManager.h"
#include "progression/UserRating.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/social/leaderboards/LeagueUserActionPopup.h"
#include "ui/social/profile/PlayerInfoWindow.h"

using engine::Ref;

namespace GameUI {

using LeaguePtr = std::shared_ptr<League>;

// The button of a league.
class LeaguesListItem : public engine::Component {
 public:
  void Fill(const LeaguePtr& league) {
    _leagueModel = league;
    _tex->SetTexture(league->Ico());
  }
  // Compares pointers, not indexes, so the chosen league must be the very object the button was
  // filled with. FillLeagues keeps to this by filling the buttons before it selects.
  void ShowChoice(const LeaguePtr& chosen) {
    _selectedSprite->SetEnabled(chosen == _leagueModel);
    _tex->SetAlpha(chosen == _leagueModel ? 1 : _deselectedAlphaValue);
  }
  // The button finds its window by going up through its parents, so it has to sit somewhere inside
  // a LeadersboardWindow.
  void OnClicked() { GetInParents<LeadersboardWindow>()->SelectLeague(_leagueModel); }

 private:
  Ref<engine::SpriteWidget> _selectedSprite;
  Ref<engine::TextureWidget> _tex;
  // How far the buttons that aren't chosen fade. The chosen one has an alpha of 1.
  float _deselectedAlphaValue = 0.3f;
  LeaguePtr _leagueModel;

  COMPONENT(LeaguesListItem, engine::Component)
  FIELDS(_selectedSprite, _tex, _deselectedAlphaValue)
  METHODS(OnClicked)
};

class LeaguesTabPlayerItem : public engine::Component {
 public:
  // The league may be none.
  virtual void Fill(const std::shared_ptr<UserRating>& u, const LeaguePtr& league) {
    _userRating = u;
    _placeLabel->SetText(u->PlaceStr());
    _nameLabel->SetText(u->FilteredUserNameWithClanTag());
    _levelLabel->SetText(std::to_string(u->Level()));
    // Called without a check for none, as GetLeagueColor is relied on to give a colour for a
    // player without a league too.
    _tropiesIconSprite->SetColour(LeagueManager::GetLeagueColor(league));
    _trophiesLabel->SetColour(LeagueManager::GetLeagueColor(league));
    _trophiesLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(u->Trophies()));
  }

  void OnInspectUserBtnCicked() { PlayerInfoWindow::Open(_userRating->UserID()); }

  void OnGearBtnClicked() {
    using Popup = Popups::LeagueUserActionPopup;
    const auto popup = PopupManager::Instance()->ShowPopup<Popup>(PopupType::LeagueUserActionPopup);
    popup->Fill(_userRating->FilteredName(), _userRating->UserID());
    // Takes the ID by value, because the row may be filled with another player while the popup is
    // open. Results other than INSPECT_USER are not acted on here.
    popup->AddDestroyEventListener([userID = _userRating->UserID()](const std::string& result, const std::any&) {
      if (result == Popup::INSPECT_USER) {
        PlayerInfoWindow::Open(userID);
      }
    });
  }

 private:
  Ref<engine::SpriteWidget> _tropiesIconSprite;
  Ref<engine::Label> _placeLabel, _nameLabel, _levelLabel, _trophiesLabel;
  std::shared_ptr<UserRating> _userRating;  // it is hidden without one

  COMPONENT(LeaguesTabPlayerItem, engine::Component)
  FIELDS(_tropiesIconSprite, _placeLabel, _nameLabel, _levelLabel, _trophiesLabel)
  METHODS(OnInspectUserBtnCicked, OnGearBtnClicked)
};

// Also tells his league, whichever table is shown.
class LeaguesTabLocalPlayerItem : public LeaguesTabPlayerItem {
 public:
  void Fill(const std::shared_ptr<UserRating>& u, const LeaguePtr& league) override {
    LeaguesTabPlayerItem::Fill(u, league);
    // Without a league the row still names that state, through a term of its own.
    _myCurrentLeagueNameLoc->SetTerm(league != nullptr ? league->NameTerm() : "Leagues/withoutLeague");
    _myCurrentLeagueNameLabel->SetColour(LeagueManager::GetLeagueColor(league));
    // The picture is hidden without a league, so one from an earlier fill doesn't stay visible.
    _leagueTex->Owner().SetActive(league != nullptr);
    if (league != nullptr) {
      _leagueTex->SetTexture(league->Ico());
    }
  }

 private:
  Ref<engine::TextureWidget> _leagueTex;
  Ref<engine::Label> _myCurrentLeagueNameLabel;
  Ref<engine::LocalisedLabel> _myCurrentLeagueNameLoc;

  COMPONENT(LeaguesTabLocalPlayerItem, LeaguesTabPlayerItem)
  FIELDS(_leagueTex, _myCurrentLeagueNameLabel, _myCurrentLeagueNameLoc)
};

REGISTER(LeaguesListItem)
REGISTER(LeaguesTabPlayerItem)
REGISTER(LeaguesTabLocalPlayerItem)
REGISTER(LeadersboardWindow)

void LeadersboardWindow::OnEnabled() {
  WindowBase::OnEnabled();
  // Raised before the refresh, since OnLoad may come during that very call. FillLeagues has then
  // lowered it again, and no popup is needed.
  _isLoading = true;
  // Added before the refresh for the same reason: a load that ends at once would otherwise go
  // unheard.
  LeagueManager::Instance().OnLoad.Add(this, &LeadersboardWindow::FillLeagues);
  LeagueManager::Instance().RefreshLeaguesUsersInfo();
  if (_isLoading) {
    Popups::WaitingPopup::ShowPopupWhile([self = Ref<Self>(this)] { return self && self->_isLoading; }, 300);
  }
}

void LeadersboardWindow::OnDisabled() {
  WindowBase::OnDisabled();
  // Lets the waiting popup go when the window is closed before the data has come.
  _isLoading = false;
  LeagueManager::Instance().OnLoad.Remove(this, &LeadersboardWindow::FillLeagues);
}

void LeadersboardWindow::FillLeagues() {
  _isLoading = false;
  const LeagueManager& manager = LeagueManager::Instance();
  std::vector<LeaguePtr> leagues;
  // The indexes of leagues start at 1 and include the count: three leagues are 1, 2 and 3. This
  // leaves 0 free to mean that nothing was chosen.
  for (int index = 1; index <= manager.GetLeagueCount(); ++index) {
    leagues.push_back(manager.GetLeagueByItsIndex(index));
  }
  // The buttons must exist before a league is selected, because SelectLeague marks the chosen one
  // among them.
  FillRows<LeaguesListItem>(*_leaguesGrid, leagues, [](auto& button, const auto& league) { button.Fill(league); });
  // An earlier choice comes first, then the player's own league, then the first of the list. With
  // no leagues at all nothing is selected. The earlier one is fetched by its index, which gives
  // the object that the new buttons hold.
  if (_selectedIndex > 0) {
    SelectLeague(manager.GetLeagueByItsIndex(_selectedIndex));
  } else if (manager.CurrentUser() != nullptr && manager.CurrentUser()->League() != nullptr) {
    SelectLeague(manager.CurrentUser()->League());
  } else if (!leagues.empty()) {
    SelectLeague(leagues.front());
  }
}

void LeadersboardWindow::SelectLeague(const LeaguePtr& league) {
  if (league == nullptr) {
    return engine::Log::Error("ERROR! [LeaderboardsWindow.SelectLeague] leagueView.LeagueModel is null!");
  }
  _selectedIndex = league->Index();
  // Every button is told, so the one chosen before fades as the new one lights up.
  for (const Ref<LeaguesListItem>& button : GetAllInDescendants<LeaguesListItem>(true)) {
    button->ShowChoice(league);
  }
  _players.Fill<LeaguesTabPlayerItem>(league->Users(), [&](auto& row, const auto& user) { row.Fill(user, league); });
  _emptyState->SetActive(league->Users().empty());

  const LeagueManager& manager = LeagueManager::Instance();
  _selectedLeagueBigTex->SetTexture(league->Ico());
  _selectedLeagueLocName->SetTerm(league->NameTerm());
  _selectedLeagueSpanIcon->SetColour(LeagueManager::GetLeagueColor(league));
  _selectedLeagueSpanLabel->SetColour(LeagueManager::GetLeagueColor(league));
  const std::string least = Vexil::Utils::GetMoneyFormattedStr(league->MinTrophies());
  // The last league has no upper bound to show. Of five leagues, the fourth shows its least and
  // most trophies with a dash between, and the fifth its least with a plus.
  _selectedLeagueSpanLabel->SetText(
      league->Index() < manager.GetLeagueCount()
          ? Format("{0}-{1}", least, Vexil::Utils::GetMoneyFormattedStr(league->MaxTrophies()))
          : least + "+");

  // The row is hidden before the check below returns, so it is never seen without a player.
  _localPlayerItem->Owner().SetActive(manager.CurrentUser() != nullptr);
  if (manager.CurrentUser() == nullptr) {
    return engine::Log::Error("ERROR! [LeaderboardsWindow.SelectLeague] LeagueManager.Instance.CurrentUser is null!");
  }
  // Gets the player's own league, not the chosen one, so his colours and league name stay the same
  // while he looks through the tables.
  _localPlayerItem->Fill(manager.CurrentUser(), manager.CurrentUser()->League());
}

}  // namespace GameUI
