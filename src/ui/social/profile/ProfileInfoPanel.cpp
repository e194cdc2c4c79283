/*
 * Draws a player's identity, league, experience, clan, pictures, medals and battle totals. Fill
 * stores the record and Refill draws from it, so the panel can redraw itself on enabling or after
 * a name change without a new record. For the local player the identity part comes from LocalUser
 * while the battle totals still come from the record. The change buttons open windows of choice
 * through Choose, and what was picked there goes to LocalUser when the window is hidden.
 */
#include "ui/social/profile/ProfileInfoPanel.h"

#include "data/catalogue/Cards.h"
#include "data/catalogue/Weapon.h"
#include "engine/core/App.h"
#include "engine/localisation/Localisation.h"
#include "foundation/Utils.h"
#include "platform/analytics/Analytic.h"
#include "profile/LocalUser.h"
#include "profile/MedalSlot.h"
#include "profile/NewlyAddedItemsManager.h"
#include "progression/League.h"
#include "progression/LeagueManager.h"
#include "social/clans/Clan.h"
#include "ui/framework/widgets/SmallNotificationView.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/progression/MedalTexture.h"
#include "ui/progression/medals/MedalsWindow.h"
#include "ui/social/profile/ChangeCardWindow.h"
#include "ui/social/profile/ChangeFlagWindow.h"

namespace GameUI {

REGISTER(ProfileInfoPanel)

namespace {

// 0 for an empty slot.
int OwnMedalID(MedalSlotNumber slot) {
  const auto medal = LocalUser::MedalSlot()[slot];
  return medal != nullptr ? medal->ItemID() : 0;
}

// A whole of zero or less gives 0 instead of a division by zero, as for a player without battles.
// The cast comes before the division, so 1 of 4 gives 0.25 and not 0.
float Share(std::int64_t part, std::int64_t whole) {
  return whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 0;
}

// The picture of a thing; hidden without one.
template <class Pointer>
void ShowIcon(engine::TextureWidget& picture, const Pointer& thing) {
  picture.SetEnabled(thing != nullptr);
  if (thing != nullptr) {
    picture.SetTexture(thing->Ico());
  }
}

// Shows a window of choice. The choice is taken when it is hidden, before the profile is filled again.
template <class Window>
engine::Ref<Window> Choose(WindowType type, void (*take)(const Window&)) {
  const engine::Ref<Window> window = WindowsManager::Instance()->Show(type).template Cast<Window>();
  // Should Show hand back a window used before, its old handler goes first; otherwise one hiding
  // would take the choice several times.
  window->OnWindowHidden.Remove(window.Get(), "choice");
  window->OnWindowHidden.Add(window.Get(), "choice", [window, take](const auto&...) { take(*window); });
  return window;
}

}  // namespace

void ProfileInfoPanel::OnEnabled() {
  engine::Component::OnEnabled();
  // Paired with the Remove in OnDisabled, so a hidden panel isn't redrawn. What changed in the
  // meantime is caught up by the Refill below.
  LocalUser::OnNameChangedEvent.Add(this, &ProfileInfoPanel::Refill);
  Refill();
}

void ProfileInfoPanel::OnDisabled() {
  engine::Component::OnDisabled();
  LocalUser::OnNameChangedEvent.Remove(this, &ProfileInfoPanel::Refill);
}

void ProfileInfoPanel::Fill(const std::shared_ptr<const Ratings::UserRatingAdvanced>& ur, bool isOwn) {
  _userInfo = ur;
  _isOwn = isOwn;
  Refill();
}

void ProfileInfoPanel::Refill() {
  // Done before the check for a record, so that the change buttons match _isOwn even while there
  // is nothing to draw.
  SetButtonsState(_isOwn);
  if (_userInfo == nullptr) {
    return;
  }
  const Ratings::UserRatingAdvanced& ur = *_userInfo;
  _idLabel->SetText(std::to_string(_isOwn ? LocalUser::UserID() : ur.UserID()));
  _nameLabel->SetText(_isOwn ? LocalUser::Name() : ur.Name());
  _levelLabel->SetText(std::to_string(_isOwn ? LocalUser::Level() : ur.Level()));
  if (_isOwn) {
    FillLeague(LocalUser::Trophies());
    FillExperience(LocalUser::Exp(), LocalUser::MinExp(), LocalUser::MaxExp());
    // The local player's clan may be null; the empty string makes FillClan show the text for no
    // clan.
    FillClan(LocalUser::Clan() != nullptr ? LocalUser::Clan()->ClanNameWithTag() : "");
    FillPictures(LocalUser::CardID(), LocalUser::FlagID());
    FillMedalsPanel(OwnMedalID(MedalSlotNumber::First), OwnMedalID(MedalSlotNumber::Second));
  } else {
    FillLeague(ur.Trophies());
    FillExperience(ur.Exp(), ur.MinExp(), ur.MaxExp());
    FillClan(ur.ClanNameWithTag());
    FillPictures(ur.CardID(), ur.FlagID());
    FillMedalsPanel(ur.MedalID_1(), ur.MedalID_2());
  }
  FillStatistics(ur);
}

void ProfileInfoPanel::SetButtonsState(bool active) {
  for (const Ref<engine::Button>& button : _changeBtns) {
    button->SetIsEnabled(active);
  }
  // What is new takes the place of the mark.
  const auto mark = [active](JexItemType type, engine::Object& editMark, SmallNotificationView& counter) {
    // Another player's profile counts as having nothing new and gets no mark either. With 3 new
    // cards in his own, the player sees the counter at 3 and no mark; with none, the mark and a
    // count of 0.
    const int count = active ? NewlyAddedItemsManager::GetNewItemsCount(type) : 0;
    editMark.SetActive(active && count < 1);
    counter.SetCount(count);
  };
  mark(JexItemType::CARD, *_changeCardBtnIconGO, *_cardNotificationsView);
  mark(JexItemType::MEDAL, *_changeMedalBtnIconGO, *_medalsNotificationView);
  _changeNameBtnIconGO->SetActive(active);
  _changeFlagBtnIconGO->SetActive(active);
}

void ProfileInfoPanel::FillLeague(int trophies) {
  // May be null for a player without a league; the icon is then hidden and the name falls back to
  // a general term.
  const std::shared_ptr<League> league = LeagueManager::Instance().CalculateLeague(trophies);
  ShowIcon(*_leagueTex, league);
  _leagueNameLoc->SetTerm(league != nullptr ? league->NameTerm() : "Leagues/withoutLeague");
  _tropiesIconSprite->SetColour(LeagueManager::GetLeagueColor(league));
  _tropiesCountLabel->SetColour(LeagueManager::GetLeagueColor(league));
  _tropiesCountLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(trophies));
}

void ProfileInfoPanel::FillExperience(std::int64_t exp, std::int64_t minExp, std::int64_t maxExp) {
  // Both ends are counted from the start of the level. With exp 150, minExp 100 and maxExp 200 the
  // bar stands at 0.5 and the label at 50 / 100. An exp below minExp becomes the start itself, so
  // the progress is 0 and not negative.
  const std::int64_t from = std::min(exp, minExp);
  // With exp 1100, minExp 900 and maxExp 1000 the end moves to 1110, which gives 200 / 210, about
  // 0.95. An exp equal to maxExp leaves the end alone and fills the bar.
  const std::int64_t to = exp > maxExp ? exp + 10 : maxExp;  // beyond the last level it is always nearly full
  _expSlider->SetValue(Share(exp - from, to - from));
  _expLabel->SetText(Format("{0} / {1}", Vexil::Utils::GetMoneyFormattedStr(static_cast<int>(exp - from)),
                            Vexil::Utils::GetMoneyFormattedStr(static_cast<int>(to - from))));
}

void ProfileInfoPanel::FillClan(const std::string& nameWithTag) {
  _clanLabel->SetText(nameWithTag.empty() ? engine::Localisation::Translate("Gui/txtNoClan") : nameWithTag);
}

void ProfileInfoPanel::FillPictures(int cardID, int flagID) {
  const auto& cards = CardList::Instance().Cards();
  // An id that isn't in the list, as with no card chosen, ends in the empty picture. The iterator
  // is dereferenced only when something was found.
  const auto card = std::ranges::find(cards, cardID, &Card::ItemID);
  ShowIcon(*_cardItem, card != cards.end() ? *card : nullptr);
  _emptyCard->SetActive(card == cards.end());

  const auto& flags = FlagList::Instance().AllFlags();
  const auto flag = std::ranges::find(flags, flagID, &Flag::ID);
  ShowIcon(*_flagTex, flag != flags.end() ? *flag : nullptr);
  _emptyFlag->SetActive(flag == flags.end());
}

void ProfileInfoPanel::FillMedalsPanel(int medal_1, int medal_2) {
  const auto fill = [](MedalTexture& picture, int id, MedalSlotNumber slot) {
    // The lookup takes the slot along with the id, so each picture asks for a medal of its own
    // slot.
    const std::shared_ptr<Medal> medal = MedalsList::Instance().GetMedal(id, slot);
    picture.SetEnabled(medal != nullptr);
    picture.Fill(medal);
  };
  fill(*_medal_1_Tex, medal_1, MedalSlotNumber::First);
  fill(*_medal_2_Tex, medal_2, MedalSlotNumber::Second);
}

void ProfileInfoPanel::FillStatistics(const Ratings::UserRatingAdvanced& ur) {
  // Either the favourite entry or the weapon inside it may be null; both cases show the sign for
  // no favourite.
  const std::shared_ptr<Weapon> favourite = ur.FavoriteWeapon() != nullptr ? ur.FavoriteWeapon()->Weapon : nullptr;
  if (favourite == nullptr) {
    engine::Log::Info("[ProfileTab] favoriteWeapon or favoriteWeapon.Weapon is null");  // as with every newcomer
  }
  ShowIcon(*_favoriteWeaponTex, favourite);
  _noFavoriteWeapon->SetActive(favourite == nullptr);

  // Deaths count as at least 1, so 5 kills without a death show 5.0 rather than the 0 Share gives
  // for an empty whole.
  const float killsPerDeath = Share(ur.Kill, std::max<std::int64_t>(ur.Death, 1));
  _KDLabel->SetText(Format("{0:0.0}", killsPerDeath));
  _KDProgressSprite->SetFillAmount(killsPerDeath);
  // The sum of wins and losses. With 3 wins and 1 loss the label shows 75% and the bar stands at
  // 0.75.
  const std::int64_t battles = ur.Win + ur.Lose;
  _winToLoseLabel->SetText(Format("{0:0}%", Share(ur.Win, battles) * 100));
  _winToLoseProgressSprite->SetFillAmount(Share(ur.Win, battles));
  // Multiplied before dividing, so whole numbers keep the percentage: 1 headshot in 3 kills gives
  // 100 / 3, shown as 33%.
  _headshotPercent->SetText(Format("{0}%", ur.Kill > 0 ? ur.HeadShot * 100 / ur.Kill : 0));
  _timeInGameLabel->SetText(ur.PlayedTimeString());
  // The first entry spells out std::pair and so sets the element type for the bare braces after
  // it; whichever entry comes first has to do so.
  for (const auto& [label, number] : {std::pair{_bestScore, ur.BestScore},
                                      {_maxKillsCountInOneBattle, ur.MaxKillsInOneBattle},
                                      {_totalBattlesCountLabel, battles},
                                      {_totalWinsCount, ur.Win},
                                      {_kills, ur.Kill},
                                      {_headshots, ur.HeadShot},
                                      {_assists, ur.KillAssist},
                                      {_domintion, ur.Domination},
                                      {_suicide, ur.Suicide}}) {
    label->SetText(Vexil::Utils::GetMoneyFormattedStr(static_cast<int>(number)));
  }
}

void ProfileInfoPanel::OnChangeCardBtnClicked() {
  Vexil::Analytic::Analytic::ClickMap("P", "CARD");
  const auto window = Choose<ChangeCardWindow>(WindowType::ChangeCard, [](const ChangeCardWindow& cards) {
    // An unchanged choice is not passed on to LocalUser.
    if (cards.SelectedCardID() != LocalUser::CardID()) {
      LocalUser::SetCardId(cards.SelectedCardID());
    }
  });
  window->Fill();
}

void ProfileInfoPanel::OnChangeFlagBtnClicked() {
  const auto window = Choose<ChangeFlagWindow>(WindowType::ChangeFlag, [](const ChangeFlagWindow& flags) {
    if (flags.SelectedId() != LocalUser::FlagID()) {
      LocalUser::SetFlagId(flags.SelectedId());
    }
  });
  window->Fill(LocalUser::FlagID());
}

void ProfileInfoPanel::OnChangeMedalsBtnClicked() {
  Choose<MedalsWindow>(WindowType::Medals, [](const MedalsWindow& medals) {
    LocalMedalSlot& own = LocalUser::MedalSlot();
    // SetMedals takes both slots at once, so a slot without a new choice is given the medal it
    // already holds; passing null there would lose it.
    own.SetMedals(medals.SelectedMedal_1() != nullptr ? medals.SelectedMedal_1() : own[MedalSlotNumber::First],
                  medals.SelectedMedal_2() != nullptr ? medals.SelectedMedal_2() : own[MedalSlotNumber::Second]);
  });
}

void ProfileInfoPanel::OnUserIDClicked() {
  // The label holds the id as Refill wrote it, so the copied text is what the player sees.
  if (!_idLabel->Text().empty()) {
    engine::App::CopyText(_idLabel->Text());
  }
}

}  // namespace GameUI
