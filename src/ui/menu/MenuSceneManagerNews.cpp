// What the player is told on his way to the lobby.

#include <algorithm>

#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/config/Configuration.h"
#include "economy/BankManager.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/settings/Settings.h"
#include "foundation/Lookup.h"
#include "foundation/UnixTime.h"
#include "foundation/Utils.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "progression/AchievementManager.h"
#include "progression/DailyBestUser.h"
#include "progression/DailyQuestsManager.h"
#include "progression/GameEventsManager.h"
#include "progression/GroupedSeasonPass.h"
#include "progression/LeagueManager.h"
#include "progression/SeasonsManager.h"
#include "progression/UserSeason.h"
#include "social/squads/SquadController.h"
#include "ui/framework/popups/GlobalUIFader.h"
#include "ui/framework/popups/MenuPopups.h"
#include "ui/framework/popups/PopupClosing.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/menu/MenuSceneManager.h"
#include "ui/menu/lobby/LobbyWindow.h"
#include "ui/menu/lobby/SpecialOfferPopup.h"
#include "ui/progression/achievements/CompleteAchievementsPopup.h"
#include "ui/progression/popups/NewLevelPopups.h"
#include "ui/progression/popups/NewMedalPopup.h"
#include "ui/progression/seasons/DailyRewardPopup.h"
#include "ui/progression/seasons/SeasonPopups.h"
#include "ui/shop/chests/ChestOpeningWindow.h"
#include "ui/social/squads/SquadWindow.h"

using namespace GameUI;
using engine::Ref;
using engine::Routine;

namespace {

// The pause between two rounds of checks once the lobby has been reached.
constexpr float CHECK_INTERVAL_SEC = 1;
constexpr int DAILY_BONUS_SEASON_ID = 1;
constexpr int SEASON_PASS_LEVEL = 3;
// Between two requests for a refresh while the day is over and no new end has arrived.
constexpr float NEW_DAY_PAUSE_SEC = 30;
// The pause after failed openings doubles between these bounds: 5, 10, 20, 40, 80, 160, then 300
// seconds each time.
constexpr float SHORTEST_CHEST_PAUSE_SEC = 5;
constexpr float LONGEST_CHEST_PAUSE_SEC = 300;

std::shared_ptr<Seasons::UserSeason> FindSeason(int id) {
  // Null when the player has no season with this id.
  return FindBy(LocalUser::Seasons(), id, &Seasons::UserSeason::ID);
}

// The server may offer no calendar, or a shorter one.
bool HasRewardForToday(const Seasons::UserSeason& calendar) {
  // Steps count from 1. With 7 rewards the steps 1 to 7 pass, while 0 and 8 don't. The data is
  // tested before its rewards are counted.
  return calendar.CanTakeReward() && calendar.Data() != nullptr && calendar.StepNum() >= 1 &&
         calendar.StepNum() <= std::ssize(calendar.Data()->RewardItems());
}

// Waits for an answer of the web server, but not for as long as a request can take.
class Answer : public engine::Wait {
 public:
  // To be called with the answer, also when nobody waits any more.
  std::function<void()> Handler() const {
    // The function holds the flag and not this object, so an answer that comes after the wait is
    // gone still writes to living memory.
    return [hasCome = _hasCome] { *hasCome = true; };
  }
  bool HasCome() const { return *_hasCome; }
  // Ends with the answer or at the deadline, whichever is first. HasCome tells the two apart.
  bool KeepWaiting() override { return !HasCome() && engine::Time::Now() < _end; }

 private:
  std::shared_ptr<bool> _hasCome = std::make_shared<bool>(false);
  // The time runs from the making of the object and not from the co_await, so it should be made
  // just before its request.
  float _end = engine::Time::Now() + MenuSceneManager::PATIENCE_SEC;
};

}  // namespace

Routine MenuSceneManager::ProcessPreHomeUISequence() {
  using Self = MenuSceneManager;
  // The order counts: popups that belong before the lobby come first, then
  // ProcessFirstWindowShowing opens it, and the last three steps lie over it.
  static constexpr Step FIRST_PASS[] = {
      &Self::ProcessDailyBonusesPopups,     &Self::ProcessNewLeaguePopup,           &Self::ProcessLevelUpdatePopups,
      &Self::ProcessDelayedUpgrades,        &Self::ProcessAchievementsRewardPopups, &Self::ProcessStuckChests,
      &Self::ProcessDoneSimpleAchievements, &Self::ProcessFirstWindowShowing,       &Self::ProcessLateRewards,
      &Self::ProcessSpecialOffers,          &Self::ProcessSeasonLevelUpPopup};
  ConfirmBattleChestAddition();
  // Remembers the day whose offers are already loaded. With a value kept from an earlier menu,
  // ProcessNewDay notices a day that changed in between.
  if (_dayEnd == 0) {
    _dayEnd = Quests::DailyQuestsManager::Instance().TimeWhenAllQuestsWillBeUpdated();
  }
  for (const Step step : FIRST_PASS) {
    co_await Attempt(step);
  }
  // Hidden since OnCreated, so that notifications don't mix with the first pass.
  Vexil::Utils::ChangeGameObjectActiveState(_topNotificationsGO, true);
  // Runs until OnDisabled stops the routines. The steps are awaited one by one, so an open popup
  // holds up the next check.
  for (;;) {
    co_await engine::Seconds(CHECK_INTERVAL_SEC);
    co_await Attempt(&Self::ProcessNewDay);
    co_await Attempt(&Self::ProcessLevelUpdatePopups);
    co_await Attempt(&Self::ProcessStuckChests);
  }
}

// A step that fails must not keep the player from the lobby.
Routine MenuSceneManager::Attempt(Step step) {
  try {
    // The wait lies inside the try block, so an exception thrown after the step has been suspended
    // is caught here as well.
    co_await (this->*step)();
  } catch (const std::exception& error) {
    engine::Log::Exception(error);
  }
}

template <class T>
Ref<T> MenuSceneManager::Open(PopupType type) {
  const Ref<T> popup = PopupManager::Instance()->ShowPopup<T>(type);
  // Before the lobby the screen is still covered, and the popup has to lift the cover itself. Once
  // _isFirstWindowShown is set, the fader is left alone.
  if (popup && !_isFirstWindowShown) {
    GlobalUIFader::Instance().Unfade();  // it would lie over the popup
  }
  return popup;
}

// Parameters and arguments are deduced apart, so an argument may have a type that merely converts
// to what the method takes. T comes from the method's class.
template <class T, class... Parameters, class... Arguments>
Ref<T> MenuSceneManager::Open(PopupType type, void (T::*fill)(Parameters...), const Arguments&... arguments) {
  const Ref<T> popup = Open<T>(type);
  if (popup) {
    ((*popup).*fill)(arguments...);
  }
  return popup;
}

void MenuSceneManager::ConfirmBattleChestAddition() {
  // Chests have a step of their own in the sequence, so this event is confirmed without a popup.
  GameEventsManager::Instance().Confirm(GameEventType::AddBattleChest);
}

Routine MenuSceneManager::ProcessDailyBonusesPopups() {
  using RewardItem = Seasons::SeasonData::RewardItem;
  const std::shared_ptr<Seasons::UserSeason> season = FindSeason(DAILY_BONUS_SEASON_ID);
  // Leaves when there is no such season, when its step is complete, or when today has no reward in
  // the calendar.
  if (season == nullptr || season->StepState() == Seasons::UserSeason::StepStateType::COMPLETE ||
      !HasRewardForToday(*season)) {
    co_return;
  }
  PopupClosing calendar(Open(PopupType::DailyRewardPopup, &Popups::DailyRewardPopup::Fill, season));
  co_await calendar;
  // A chest is opened with the others.
  if (const auto* reward = calendar.Data<RewardItem>();
      reward != nullptr && reward->RewardType != RewardItem::RewardItemType::CHEST) {
    // The reward is what the calendar handed over when it closed. With none there is no second
    // popup.
    co_await PopupClosing(Open(PopupType::SeasonPassRewardPopup, &Popups::SeasonPassRewardPopup::Fill, *reward));
  }
}

// What the new run shows is loaded on the way to it, also a new day's offers.
void MenuSceneManager::OnRestart() {
  // The end of the day lies in the past. The 0 of a run that never reached the news is kept out,
  // as it would look like a day long gone.
  if (_dayEnd != 0 && _dayEnd <= UnixTime::CurrentPHPTime()) {
    LobbyWindow::LobbyWndShowed = false;
  }
  // The next news sequence then takes the end of the day from the quests again.
  _dayEnd = 0;
}

// When the day has ended: the new one's quests, reward and offers, and the next season.
Routine MenuSceneManager::ProcessNewDay() {
  const Quests::DailyQuestsManager& quests = Quests::DailyQuestsManager::Instance();
  // The quests name another end than the remembered one, so the data of a new day has arrived.
  if (quests.TimeWhenAllQuestsWillBeUpdated() != _dayEnd) {
    // Stored before any wait, so that a step that fails further down doesn't repeat the whole
    // change a second later.
    _dayEnd = quests.TimeWhenAllQuestsWillBeUpdated();
    LobbyWindow::LobbyWndShowed = false;  // it tells of the day's offers when it opens with the next menu
    quests.OnTodayQuestDataUpdatedEvent();
    Ratings::DailyBestUser::Instance().Init();
    Answer offers;
    // Asked for before the calendar is shown, so that loading goes on while the player looks at
    // it.
    BankManager::Instance().Renew(offers.Handler());
    co_await ProcessDailyBonusesPopups();
    // The patience has been running since the object was made. If the calendar was open for longer
    // than that, there is nothing left to wait for.
    co_await offers;
    co_await ProcessSpecialOffers();
  } else if (quests.SecLeftToAllQuestsUpdating() < 0 && engine::Time::Now() >= _nextDayAttempt) {
    // At time 100 the next request is due at 130 at the earliest, although this step runs about
    // once a second.
    _nextDayAttempt = engine::Time::Now() + NEW_DAY_PAUSE_SEC;
    LocalUser::RequestRefreshLite();
  }
  // Asked on every check, whether the day has changed or not.
  Seasons::SeasonsManager::Instance().RenewWhenOver();
}

Routine MenuSceneManager::ProcessNewLeaguePopup() {
  // The key holds the user's id, so accounts on one device don't share their highest league.
  const std::string key = Format("MaxUserLeague{0}", LocalUser::UserID());
  const std::shared_ptr<League> league = LeagueManager::Instance().CalculateLeague(LocalUser::Trophies());
  const int index = league != nullptr ? league->Index() : 0;
  // The first time on this device the league is noted without a popup, or a player of long
  // standing would be congratulated on an old one.
  if (!engine::Settings::Has(key)) {
    engine::Settings::SetInt(key, index);
  } else if (league != nullptr && index > engine::Settings::GetInt(key)) {
    // Only a higher league is stored. With 4 stored, a fall to 3 and a return to 4 show nothing,
    // and 5 shows the popup. It is stored before the popup, so an interrupted one doesn't come
    // again.
    engine::Settings::SetInt(key, index);
    co_await PopupClosing(Open(PopupType::NewLeaguePopup));
  }
}

// ---- a new level

Routine MenuSceneManager::ProcessLevelUpdatePopups() {
  GameEventsManager& events = GameEventsManager::Instance();
  const auto event = std::dynamic_pointer_cast<GameNewLvlEvent>(events.Get(GameEventType::NewLevel, 0));
  // Inserting tells whether the id is new; an event that was already shown in this menu stops
  // here.
  if (event == nullptr || !_shownLevelEvents.insert(event->EventID()).second) {
    co_return;
  }
  co_await ShowOpenedChests();  // one of them may have brought the level
  // The level popups must not compete with a chest window that is still open.
  CloseChestWindow();
  PopupClosing video(Open(PopupType::NewLevelVideoPopup, &Popups::NewLevelVideoPopup::Show, event->Level()));
  co_await video;
  if (video.Result() == Popups::NewLevelVideoPopup::SHOWED_LEVEL_UP_ADS) {
    event->SetShowedAds(true);
  }

  // It confirms the event, and goes on with those that this brings.
  co_await PopupClosing(Open(PopupType::NewLevelPopup, &Popups::NewLevelPopup::ProcessNewLvlData, event));
  std::shared_ptr<GameNewLvlEvent> last = event;
  while (last->NextNewLvlEvent() != nullptr) {
    // A gain of several levels is a chain of events. Going from 4 to 6 gives 5 and then 6, and
    // last ends at 6.
    last = last->NextNewLvlEvent();
  }

  // Starts from the first new level, so equipment of the levels in between isn't passed over,
  // while the question below looks at the last one.
  co_await ProcessNewAvailableEquipmentPopup(event->Level());
  if (Configuration::EnabledRateUs() && last->Level() == Configuration::UserLvlToShowRateUs()) {
    co_await ProcessRateUsPopup();
  }
}

Routine MenuSceneManager::ProcessNewAvailableEquipmentPopup(int firstLevel) {
  co_await PopupClosing(
      Open(PopupType::NewAvailableEquipmentPopup, &Popups::NewAvailableEquipmentPopup::Fill, firstLevel));
}

Routine MenuSceneManager::ProcessRateUsPopup() {
  co_await PopupClosing(Open(PopupType::RateUsPopup));
}

// ---- upgrades and achievements

Routine MenuSceneManager::ProcessDelayedUpgrades() {
  // Goes by index and fetches the list anew each time, as the inventory may change while an answer
  // is awaited. An iterator would not survive that.
  for (std::size_t i = 0; i < Inventory::Instance().Killstreaks().size(); ++i) {
    const auto upgrade =
        std::dynamic_pointer_cast<KillStreakUpgrade>(Inventory::Instance().Killstreaks()[i]->Upgrade());
    if (upgrade == nullptr || !upgrade->IsDelayedUpgrade() || !upgrade->IsDelayPassed()) {
      continue;
    }
    Answer answer;
    // The answer is awaited only if the call returns true. Its handler fires for either result, so
    // a refusal also ends the wait.
    if (ShopManager::Instance().UpgradesManager().ApproveKillstreakUpgradingFinishing(
            upgrade, [done = answer.Handler()](bool) { done(); })) {
      co_await answer;
    }
  }
}

Routine MenuSceneManager::ProcessAchievementsRewardPopups() {
  AchievementManager& manager = AchievementManager::Instance();
  AchievementManager::List medals = manager.GetDoneAchievements();
  if (medals.empty()) {
    // Collecting is tried only when nothing is listed as done, and the list is then read a second
    // time.
    manager.CollectDoneButUnrewardedAchievements();
    medals = manager.GetDoneAchievements();
  }
  // Keeps the achievements that reward a medal the player doesn't own yet; the others are not for
  // this popup.
  std::erase_if(medals, [](const AchievementManager::AchievementRef& done) {
    return done->RType() != Achievement::RewardType::ACHIEVEMENT_REWARD_MEDAL ||
           Inventory::HaveItemWithID(Inventory::Instance().Medals(), done->Reward());
  });
  if (!medals.empty()) {
    co_await PopupClosing(Open(PopupType::NewMedalPopup, &Popups::NewMedalPopup::Init, medals));
  }
}

Routine MenuSceneManager::ProcessDoneSimpleAchievements() {
  if (AchievementManager::Instance().GetDoneSimpleAchievementsNotificationsCount() > 0) {
    co_await PopupClosing(Open(PopupType::CompleteAchievmentsPopup, &Popups::CompleteAchievementsPopup::Fill));
  }
}

// ---- chests

bool MenuSceneManager::ShouldIgnoreChest(Chests::ChestType ct) {
  using enum Chests::ChestType;
  // Both sets are built once, at the first call. A new chest type has to be put into one of them.
  static const std::set IGNORED = {VIDEO,           SUPPLY,           SUPPLY_VIDEO,
                                   FREE_GOLD,       SUBSCRIBE_CREDIT, SUBSCRIBE_BLUEPRINT,
                                   SUBSCRIBE_SKINS, SUBSCRIBE_LUCKY,  CHEST_TYPE_ADS_T10};
  static const std::set OPENED = {
      COMMON,   RARE,  LEGENDARY, ELITE,   RANG,         CONTRACT_1, CONTRACT_2,          CONTRACT_3,
      TUTORIAL, LEVEL, COMMON_X3, RARE_X3, LEGENDARY_X3, ELITE_X3,   CHEST_TYPE_HOLLIDAY, CHEST_TYPE_HOLLIDAY_X3};
  if (!IGNORED.contains(ct) && !OPENED.contains(ct)) {
    engine::Log::Error(Format("ERROR! [MenuSceneManager.ShouldIgnoreChest] Unknown chest type '{0}'", ct));
  }
  // A type in neither set is ignored as well, after being logged, so an unknown chest isn't opened
  // unasked.
  return !OPENED.contains(ct);
}

Routine MenuSceneManager::ProcessStuckChests() {
  co_await ShowOpenedChests();  // those whose answers came late
  // Each round looks anew and ends when no chest is left or a failure has set a pause.
  while (const std::shared_ptr<InventoryChest> chest = FindStuckChest()) {
    co_await OpenChest(chest);
    co_await ShowOpenedChests();
  }
  // One window serves all chests of the loop, so it is closed here and not after each.
  CloseChestWindow();
}

// None while the pause after a failure lasts. Looked for each time: while he looks at one, he may be read anew.
std::shared_ptr<InventoryChest> MenuSceneManager::FindStuckChest() const {
  const auto& chests = Inventory::Instance().Chests();
  const auto found = std::ranges::find_if(chests, [](const std::shared_ptr<InventoryChest>& chest) {
    return chest->Count() > 0 && !chest->IsUnlockingInProgress() && !ShouldIgnoreChest(chest->Type());
  });
  // During the pause the answer is null even if a chest was found, which ends the loop of
  // ProcessStuckChests.
  return found == chests.end() || engine::Time::Now() < _nextChestAttempt ? nullptr : *found;
}

// The chest is taken by value, so the coroutine keeps it alive even if the inventory drops it
// during the wait.
Routine MenuSceneManager::OpenChest(std::shared_ptr<InventoryChest> chest) {
  ShopChestsManager& chests = ShopManager::Instance().ChestsManager();
  Answer answer;
  if (chests.OpenChest(chest, [done = answer.Handler()](const auto&...) { done(); })) {
    co_await answer;
  }
  // Judged by what has arrived and not by the answer itself: no unseen chest counts as a failure,
  // also when the patience ran out. The first failure gives clamp(0, 5, 300) = 5, the next 10. A
  // success sets 0, so the next chest may follow at once.
  _chestPauseSec =
      chests.Unseen().empty() ? std::clamp(2 * _chestPauseSec, SHORTEST_CHEST_PAUSE_SEC, LONGEST_CHEST_PAUSE_SEC) : 0;
  _nextChestAttempt = engine::Time::Now() + _chestPauseSec;
}

// Those that no other window has shown, whenever and wherever their answers came. One after the other in the same
// window, each until the player takes it or leaves.
Routine MenuSceneManager::ShowOpenedChests() {
  const auto& unseen = ShopManager::Instance().ChestsManager().Unseen();
  // An empty list is due as well, so that the wait below ends and the loop can return. A window
  // already held by this object can be filled again without being free.
  const auto isNextDue = [this, &unseen] { return unseen.empty() || _chestWindow || IsChestWindowFree(); };
  for (;;) {
    co_await engine::Until(isNextDue);
    if (unseen.empty()) {
      co_return;
    }
    // A copy, as the list may change during the waits below.
    const ShopChestsManager::OpenedChest chest = unseen.front();
    std::weak_ptr<void> fading;  // the fader lets go of its handler, whether it has run it or not
    if (!_chestWindow) {
      const auto token = std::make_shared<bool>();
      // The handler given to Show holds the token, and this only watches it. Once the handler has
      // been let go, the change of windows is over.
      fading = token;
      _chestWindow =
          WindowsManager::Instance()
              ->Show(WindowType::ChestOpening, MainMenuHead::ViewState::None, [token](const Ref<WindowBase>&) {})
              .Cast<ChestOpeningWindow>();
    }
    // A new flag for each chest, so that a late press meant for the last one can't count for this
    // one.
    const auto isTaken = std::make_shared<bool>(false);
    _chestWindow->Fill(chest.Type, chest.Content, true, true);
    _chestWindow->OverrideOnGetSupplyChestRewardBtnClicked([isTaken] { *isTaken = true; });
    // Over when the player takes the content or the window is gone. While it is still fading in it
    // isn't active yet, and without the test of fading it would pass for closed. For a reused
    // window the pointer is empty and counts as expired.
    const auto isOver = [&] { return *isTaken || (fading.expired() && !IsChestWindowShown()); };
    co_await engine::Until(isOver);
    // A window that was left is forgotten, and the next chest waits until another may open. One
    // that still shows is filled again.
    if (!IsChestWindowShown()) {
      _chestWindow = nullptr;
    }
  }
}

// The player isn't looking at a chest that he has opened himself, nor at an offer, which ends with the lobby.
bool MenuSceneManager::IsChestWindowFree() {
  const Ref<WindowsManager> windows = WindowsManager::Instance();
  const Ref<LobbyWindow> lobby = windows->ActiveWindow().As<LobbyWindow>();
  // Also false in the middle of a change of windows, when the active one is about to be replaced.
  return !windows->IsChanging() && !(lobby && lobby->IsOffering()) &&
         (!windows->ActiveWindow() || windows->ActiveWindow()->Type() != WindowType::ChestOpening);
}

bool MenuSceneManager::IsChestWindowShown() const {
  return _chestWindow && _chestWindow->Owner().ActiveSelf();
}

void MenuSceneManager::CloseChestWindow() {
  if (IsChestWindowShown()) {
    // Takes the handler of ShowOpenedChests away first, so that the call below does the window's
    // own work.
    _chestWindow->OverrideOnGetSupplyChestRewardBtnClicked(nullptr);
    if (_isFirstWindowShown) {
      _chestWindow->OnGetSupplyChestRewardBtnClicked();
    } else {
      WindowsManager::Instance()->HideActiveWindow(false, nullptr, true);  // there is nothing to go back to
    }
  }
  _chestWindow = nullptr;
}

// ---- the lobby, and what comes over it

Routine MenuSceneManager::ProcessFirstWindowShowing() {
  // Set before the window is shown. From here on Open leaves the fader alone, and CloseChestWindow
  // goes back through the window's own button.
  _isFirstWindowShown = true;
  if (SquadController::Instance().CurrentSquad() != nullptr) {
    // The lobby has to stand before the squad window is put over it, so it is shown without a
    // transition.
    WindowsManager::Instance()->ShowInstantly(WindowType::Lobby);
    SquadWindow::ShowIfInSquad();
  } else {
    WindowsManager::Instance()->Show(WindowType::Lobby);
  }
  // Nothing is awaited here, but a Step has to be a coroutine, and this statement makes it one.
  co_return;
}

// What was answered during a battle.
Routine MenuSceneManager::ProcessLateRewards() {
  while (MenuPopups::IsAnyWaiting()) {
    // One popup after the other: the next is taken from the queue when the last has closed. More
    // may arrive meanwhile, so the queue is asked each time.
    co_await PopupClosing(MenuPopups::ShowNext());
  }
}

Routine MenuSceneManager::ProcessSpecialOffers() {
  for (const BankManager::SetPackRef& pack : BankManager::Instance().GetAndActivateSpecialOfferSetPack()) {
    pack->CleanTrigger();
    if (const Ref<Popups::SpecialOfferPopup> popup = Open<Popups::SpecialOfferPopup>(PopupType::SpecialOfferPopup)) {
      popup->Fill(pack);
      // The offers follow one another; without a popup there is nothing to wait for and the next
      // pack is tried.
      co_await PopupClosing(popup);
    }
  }
}

Routine MenuSceneManager::ProcessSeasonLevelUpPopup() {
  const std::shared_ptr<Seasons::GroupedSeasonPass> pass = LocalUser::CurrentSeasonPass();
  // Only at exactly this level, for a pass that still runs and whose season the player doesn't
  // have yet. The pass is tested for null before its data is read.
  if (LocalUser::Level() == SEASON_PASS_LEVEL && pass != nullptr && FindSeason(pass->Common().Data->ID()) == nullptr &&
      !pass->IsSeasonOver()) {
    co_await PopupClosing(Open(PopupType::SeasonLevelUpPopup, &Popups::SeasonLevelUpPopup::Fill));
  }
}
