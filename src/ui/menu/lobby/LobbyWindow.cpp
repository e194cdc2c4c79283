/*
 * Runs the lobby: its badges, locked buttons, side panels, offers and the ways to other windows.
 * OnEnabled subscribes, paints everything and starts the offers; OnDisabled unsubscribes and turns
 * the character off. Fill reads the present state from the managers and the local user, so an
 * event needs to carry no data: broad events call Fill, narrow ones repaint just their badges. The
 * offers are a routine that shows one pack after another and stops when a purchase begins or a
 * popup is interrupted. OnPopupClosed starts it again for the packs that are left.
 */
#include "ui/menu/lobby/LobbyWindow.h"

#include <algorithm>

#include "boot/Auth.h"
#include "data/catalogue/Wear.h"
#include "data/config/AccessLimiter.h"
#include "data/config/Configuration.h"
#include "economy/BankManager.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "economy/UpgradesNotificationsManager.h"
#include "engine/core/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Tween.h"
#include "foundation/Listening.h"
#include "foundation/Utils.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "network/realtime/ConnectionManager.h"
#include "platform/analytics/Analytic.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "progression/AchievementManager.h"
#include "progression/GameEventsManager.h"
#include "progression/GroupedSeasonPass.h"
#include "progression/RecentlyUnlockedFunctionalityManager.h"
#include "progression/SeasonsManager.h"
#include "progression/UserSeason.h"
#include "social/friends/FriendsManager.h"
#include "social/links/ClanNetworkManager.h"
#include "social/links/SocialNetworkManager.h"
#include "tutorial/MainTutorialController.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/popups/PopupClosing.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/widgets/SmallNotificationView.h"
#include "ui/framework/windows/ButtonWithLimitedAccess.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/progression/seasons/SeasonPassWindow.h"
#include "ui/shop/bank/BankSetPopups.h"
#include "ui/shop/bank/BannersManager.h"
#include "ui/shop/bank/OnlyTodayBankSetPopup.h"
#include "ui/shop/bank/ShopTabs.h"
#include "ui/shop/bank/ShopWindow.h"
#include "ui/shop/upgrades/LobbyUpgradePanels.h"
#include "ui/shop/viewer3d/CharacterView3DContainer.h"
#include "ui/shop/viewer3d/Viewer3DController.h"
#include "ui/social/clans/ClanWindow.h"
#include "ui/social/squads/SquadWindow.h"

namespace GameUI {

REGISTER(LobbyWindow)

using engine::Ref;
using Vexil::Utils;
using Vexil::Analytic::Analytic;
using Unlocked = RecentlyUnlockedFunctionalityManager;

void LobbyWindow::OnCreated() {
  WindowBase::OnCreated();
  _bannersManager->InitCallbacks([this] { _salePanelGO->SetActive(false); });
  // The exchange gives the old value and raises the flag in one step, so the packs are collected
  // only by a window that finds it down.
  if (!std::exchange(LobbyWndShowed, true)) {
    CollectShowOnLobbyBankSet();
  }
}

void LobbyWindow::OnEnabled() {
  WindowBase::OnEnabled();
  Listen(true);
  Fill();
  if (LocalUser::SelectedKit()) {
    Viewer3DController::Instance()->Character()->EnableCurrent();
  }
  // Called at each showing; StartOffers itself refuses when a routine is already there.
  StartOffers();
}

void LobbyWindow::OnDisabled() {
  WindowBase::OnDisabled();
  Listen(false);
  // The viewer or its character may be gone before the lobby is disabled, as when the game shuts
  // down.
  if (const Ref<Viewer3DController> viewer = Viewer3DController::Instance(); viewer && viewer->Character()) {
    viewer->Character()->DisableCurrent();
  }
}

// Repaints from current state and takes no hint of what has changed, so any event may call it. A
// part of the window that depends on the level, the kit or premium belongs here, or it stays old
// after such an event.
void LobbyWindow::Fill() {
  UpdateNotifications();
  FillUpgradeRecommandationPanel();
  UpdateLimitedAccessButtonsStates();
  UpdateBattleModesBtnState();
  PrepareRightPanelView();
  _seasonPassBtnView.Fill();
  UpdateVIPMainActiveState();
  UpdateVipTimer();
  ShowMainWeapon();
  _saveProgressBtnGO->SetActive(Auth::IsGuest());
  FillKillstreakUpgradePanel();
}

// The panels and the 3D character both depend on the kit; a repaint of the window alone would
// leave the old view of the character.
void LobbyWindow::OnKitChanged() {
  Fill();
  if (const Ref<Viewer3DController> viewer = Viewer3DController::Instance(); viewer && viewer->Character()) {
    viewer->Character()->ResetViewToSelectedKit();
  }
}

// Adds and removes the same handlers, so a new subscription put here is undone by OnDisabled too.
void LobbyWindow::Listen(bool on) {
  SetListening(on, LocalUser::OnLevelChangedEvent, this, &LobbyWindow::OnLevelChanged);
  SetListening(on, LocalUser::OnSeasonPointsAmountChangedEvent, this, &LobbyWindow::OnSeasonPointsChanged);
  SetListening(on, Unlocked::OnRatingsHasBeenUnlocked, this, &LobbyWindow::OnRatingsUnlocked);
  SetListening(on, Unlocked::OnClansHasBeenUnlocked, this, &LobbyWindow::OnClansUnlocked);
  // Turning on may ask for the instance freely. Turning off goes there only if there still is one,
  // as managers may be destroyed before this window.
  if (on || PopupManager::HasInstance()) {
    SetListening(on, PopupManager::Instance()->OnPopupClose, this, &LobbyWindow::OnPopupClosed);
  }
  // What was bought in another window may be answered only here.
  SetRedrawing(on, this, &LobbyWindow::OnKitChanged, UserKit::OnChanged);
  // The controller can be null, and its event can't be reached then.
  if (LocalUser::KitsCtrl()) {
    SetRedrawing(on, this, &LobbyWindow::Fill, LocalUser::KitsCtrl()->OnSelectedUserKitChangedEvent);
  }
  SetRedrawing(on, this, &LobbyWindow::Fill, ShopManager::Instance().OnBuyPremiumRequestDone,
               ShopManager::Instance().UpgradesManager().OnBuyWearUpgradeRequestDone,
               ShopManager::Instance().UpgradesManager().OnBuyKillStreakUpgradeRequestDone);
  // A slow server's rewards for a level come after its popup.
  if (on || GameEventsManager::HasInstance()) {
    SetRedrawing(on, this, &LobbyWindow::Fill, GameEventsManager::Instance().OnEventProcessingDoneEvent);
  }
  // Friends and clans are both reached under this test, since ConnectionManager may be gone when
  // the lobby unsubscribes.
  if (on || ConnectionManager::HasInstance()) {
    SetRedrawing(on, this, &LobbyWindow::UpdateFriendsNotifications,
                 FriendsManager::Instance().NotificationsManager().OnSomeChangesOccurred,
                 ConnectionManager::SocialNetworkManager().OnFriendsListInitedOpDone);
    SetRedrawing(on, this, &LobbyWindow::UpdateClansNotifications,
                 ConnectionManager::ClanNetworkManager().NotificationManager().OnSomeChangesOccurred);
  }
}

// Repaints only some of what depends on the level; a whole Fill follows when the NewLevelPopup
// closes.
void LobbyWindow::OnLevelChanged() {
  UpdateEquipmentNewItemsNotifications();
  UpdateLimitedAccessButtonsStates();
  UpdateVIPMainActiveState();
}

// ---- badges

namespace {
int CountClanNews() {
  const ClanNotificationsManager& news = ConnectionManager::ClanNetworkManager().NotificationManager();
  return news.NewClanChatEventsCount() + news.NewClanEntranceRequestsCount();
}
}  // namespace

void LobbyWindow::UpdateNotifications() {
  AchievementManager& achievements = AchievementManager::Instance();
  UpdateEquipmentNewItemsNotifications();
  UpdateUpgradeItemsNotifications();
  // Cards and medals count for the profile; wear, grenades, boosters, killstreaks and weapons
  // count for the equipment badge.
  _profileNotifications->SetCount(NewlyAddedItemsManager::GetNewItemsCount({JexItemType::CARD, JexItemType::MEDAL}));
  _ratingNotifications->SetCount(Unlocked::IsRatingsRecentlyUnlocked() ? 1 : 0);
  _questsNotifications->SetCount(achievements.GetDoneSimpleAchievementsNotificationsCount() +
                                 achievements.GetNewSimpleAchievementsCount());
  _clansNotifications->SetCount(CountClanNews() + (Unlocked::IsClansRecentlyUnlocked() ? 1 : 0));
  UpdateFriendsNotifications();
}

void LobbyWindow::UpdateClansNotifications() {
  _clansNotifications->SetCount(CountClanNews());
}

void LobbyWindow::UpdateFriendsNotifications() {
  FriendsManager& friends = FriendsManager::Instance();
  // Requests and messages share a badge: 2 requests and 3 new messages show 5.
  _friendsNotifications->SetCount(friends.InboxFriendRequestsCount() +
                                  friends.NotificationsManager().GetNewMessagesCount());
}

void LobbyWindow::UpdateEquipmentNewItemsNotifications() {
  using enum JexItemType;
  int main = 0;
  int sidearm = 0;
  int third = 0;
  // Gives its three counts through the arguments. The badge adds them to the other items: 1 main,
  // 0 sidearm and 2 third with 3 other items make 6.
  NewlyAddedItemsManager::WeaponHelper::GetNewWeaponsCountByItsSlots(main, sidearm, third);
  _equipmentNotifications->SetCount(NewlyAddedItemsManager::GetNewItemsCount({WEAR, GRENADE, BOOSTER, KILLSTREAK}) +
                                    main + sidearm + third);
}

void LobbyWindow::UpdateUpgradeItemsNotifications() {
  using Upgrades = UpgradesNotificationsManager;
  _upgradeEquipmentNotifications->SetCount(static_cast<int>(Upgrades::GetWearUpgrade().size() +
                                                            Upgrades::GetKillStreakUpgrades().size() +
                                                            Upgrades::GetWeaponUpgrade().size()));
}

void LobbyWindow::OnRatingsUnlocked() {
  _ratingNotifications->SetCount(1);
}
void LobbyWindow::OnClansUnlocked() {
  _clansNotifications->SetCount(1);
}

// ---- buttons and panels

void LobbyWindow::UpdateLimitedAccessButtonsStates() {
  // The first pair is written out to fix the type of the list; the braced ones after it take that
  // type.
  for (const auto& [gate, window] : {std::pair(_clansBtn, WindowType::ClanMenu),
                                     {_blackMarketBtn, WindowType::BlackMarket},
                                     {_squadBtn, WindowType::SquadWindow},
                                     {_friendsBtn, WindowType::Friends},
                                     {_ratingsBtn, WindowType::RatingSelection}}) {
    // Starts at zero for each button, so that a level needed for one window can't be shown on the
    // next.
    int neededLvl = 0;
    gate->SetLockState(!AccessLimiter::IsWindowAccessible(window, LocalUser::Level(), neededLvl));
    gate->FillAccessMinLevel(neededLvl);
  }
}

void LobbyWindow::UpdateBattleModesBtnState() {
  Utils::ChangeGameObjectActiveState(_battleModesBtnGO, LocalUser::Permission().Admin);
}

void LobbyWindow::PrepareRightPanelView() {
  // Judged anew at each Fill; between fills the callback given in OnCreated can hide the panel
  // too.
  _salePanelGO->SetActive(_bannersManager->HaveAnyBannersToShow());
}

void LobbyWindow::FillUpgradeRecommandationPanel() {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  if (kit == nullptr) {
    // Without a kit the panel keeps what it showed before.
    return engine::Log::Error("[LobbyWindow.FillUpgradeRecommandationPanel] Something is null!");
  }
  const std::shared_ptr<Wear> armour = kit->View()[JexWearType::Others];
  // Null tells the panel that there is nothing to recommend: either the slot is empty or its piece
  // can't go a level higher.
  _upgRecomPanel->FillAsUpgrade(armour != nullptr && armour->CanBeUpgradedToNextLevel() ? armour : nullptr,
                                [lobby = Ref(this)](bool isAgreed) {
                                  // The answer may come after the lobby is gone, hence the tested
                                  // reference. On consent the panel is emptied at once, without
                                  // waiting for the upgrade to be done;
                                  // OnBuyWearUpgradeRequestDone brings a whole Fill later.
                                  if (lobby && isAgreed) {
                                    lobby->_upgRecomPanel->FillAsUpgrade(nullptr, nullptr);
                                    lobby->UpdateUpgradeItemsNotifications();
                                  }
                                });
}

void LobbyWindow::FillKillstreakUpgradePanel() {
  if (const std::shared_ptr<BaseUpgrade> upgrade =
          ShopManager::Instance().UpgradesManager().CurrentActiveDelayedUpgrade()) {
    _killstrakUpgradePanel->Show(upgrade);
  } else {
    _killstrakUpgradePanel->Hide();
  }
}

void LobbyWindow::ShowMainWeapon() {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  // Without a kit or a main weapon the button keeps its former picture.
  if (const std::shared_ptr<Weapon> weapon = kit ? kit->WeaponSlot()[WeaponSlot::SlotType::Main] : nullptr) {
    _equipmentBtnWpnSprite->SetSpriteName(weapon->ModelName());
  }
}

void LobbyWindow::UpdateVIPMainActiveState() {
  // Premium alone is enough. If the needed level were 5, a player of level 3 would see it with
  // premium and not without.
  _vipView.SetMainActiveState(LocalUser::Level() >= Configuration::MinLevelToUseBlackMarket() ||
                              LocalUser::HavePremium());
}

void LobbyWindow::UpdateVipTimer() {
  // Premium data is read only while there is premium; otherwise the timer gets 0.
  _vipView.UpdateTimer(LocalUser::HavePremium() ? LocalUser::PremiumData()->RentTotalSecLeft() : 0);
}

void LobbyWindow::VIPView::SetMainActiveState(bool active) const {
  Utils::ChangeGameObjectActiveState(_mainGO, active);
}

void LobbyWindow::VIPView::SetVipActiveState(bool active) const {
  Utils::ChangeGameObjectActiveState(_activeStateGO, active);
  Utils::ChangeGameObjectActiveState(_inactiveStateGO, !active);
}

void LobbyWindow::SeasonsPassesBtnView::Fill() const {
  const std::shared_ptr<::Seasons::GroupedSeasonPass> pass = LocalUser::CurrentSeasonPass();
  // The null test must stay in front of everything that reads the pass. The tween is stopped as
  // well, so that it doesn't run on behind a hidden button.
  if (pass == nullptr || LocalUser::Level() < _levelToSeaonPass) {
    SetVisibility(false);
    _notificationTween->SetEnabled(false);
    return;
  }
  const ::Seasons::SeasonData& season = *pass->Common().Data;
  const bool takesPart = std::ranges::count(LocalUser::Seasons(), season.ID(), &::Seasons::UserSeason::ID) > 0;
  // Who takes part keeps the button after the season is over; others lose it then. A season that
  // isn't enabled is hidden from both.
  SetVisibility(season.IsEnabled() && (takesPart || !pass->IsSeasonOver()));
  // Goes back to the start first, so the tween begins afresh if there are steps to take and
  // otherwise rests in its first state.
  _notificationTween->ResetToStart();
  _notificationTween->SetEnabled(pass->UntakenStepsCount() > 0);

  const bool hasPass = pass->Common().Pass != nullptr;
  const int step = hasPass ? pass->CurrenStepIndex() : 0;
  // The legendary look needs both passes; a legendary one without the common one isn't enough.
  SetPassState(hasPass && pass->Legendary().Pass != nullptr);
  // The index counts from 0 and the label from 1: index 4 shows 5, and a player without a pass
  // sees 1. An index of -1 shows MAX.
  _seasonCurrentStepLabel->SetText(step == -1 ? "MAX" : std::to_string(step + 1));
}

void LobbyWindow::SeasonsPassesBtnView::SetPassState(bool isLegendary) const {
  _backgroundSprite->SetSpriteName(isLegendary ? "BtnBattlePassLobbyLegendary" : "BtnBattlePassLobbyCommon");
}

void LobbyWindow::SeasonsPassesBtnView::SetVisibility(bool visible) const {
  Utils::ChangeGameObjectActiveState(_mainGO, visible);
}

// ---- the offers of the day

void LobbyWindow::CollectShowOnLobbyBankSet() {
  using Pack = Bank::BankSetPack;
  std::ranges::copy_if(BankManager::UniqueSetPacks(), std::back_inserter(_showOnLobbyPacks), [](const PackRef& pack) {
    // A start date matters only for temporary packs; for others it is ignored, even if it lies
    // ahead.
    const bool isToCome = pack->Type() == Pack::PackType::Temporary && pack->StartDate() > engine::DateTime::Now();
    return pack->BankPackShowType() == Pack::ShowType::LobbyPopup && pack->IsOnSale() && !isToCome;
  });
}

void LobbyWindow::StartOffers() {
  // The tutorial has the screen to itself.
  if (!_offers && Owner().ActiveInHierarchy() && !Tutorial::MainTutorialController::Instance().IsTutorialActive()) {
    _offers = StartRoutine(ProcessOnlyTodayBankSetPopups());
  }
}

engine::Routine LobbyWindow::ProcessOnlyTodayBankSetPopups() {
  using namespace Popups;
  co_await engine::Seconds(0.5f);
  // Who leaves gets them when he is back: over another window nobody would hear what he answers.
  const auto stays = [] { return !WindowsManager::Instance()->IsChanging(); };
  // Waits until the change of windows is over, so that an offer doesn't open in the middle of it.
  co_await engine::Until(stays);
  while (!_showOnLobbyPacks.empty()) {
    const PackRef pack = _showOnLobbyPacks.back();
    // Taken out before it is shown, so each pack is offered once, even if the routine stops during
    // it. Packs are taken from the back, the last collected first, and those left wait for the
    // next start.
    _showOnLobbyPacks.pop_back();
    // The packs were collected when the window was created and may be out of date by now, so each
    // is checked again just before its turn.
    if (std::ranges::count(BankManager::UniqueSetPacks(), pack) == 0 || !pack->IsOnSale()) {
      continue;  // bought in the shop meanwhile, or over
    }
    const auto popup = PopupManager::Instance()->ShowPopup<OnlyTodayBankSetPopup>(PopupType::OnlyTodayBankSetPopup);
    popup->Fill(pack);
    PopupClosing offer(popup);
    co_await offer;
    // Data in the closed offer means that the player asked for details; without it the loop goes
    // on to the next pack, unless the offer was interrupted.
    if (offer.Data<PackRef>() != nullptr) {
      PopupClosing details(Shop::PacksTab::ShowDetails(pack));
      co_await details;
      if (details.Result() != PopupInfo::DEFAULT_CLOSING_RESULT) {
        // Looked up only now, because the question comes up after the details have closed with
        // something other than the default result.
        PopupClosing question(PopupManager::Instance()->GetCurrentPopup(PopupPriority::Low));
        co_await question;
        if (question.Result() != PopupInfo::DEFAULT_CLOSING_RESULT) {
          // Leaves the remaining packs in place; OnPopupClosed resumes them after
          // BankSetPurchasedPopup has closed.
          break;  // he buys it
        }
      }
    }
    // An interrupted offer ends the round too, so that no further pack opens over whatever broke
    // in.
    if (offer.Result() == PopupInfo::INTERRUPTION_CLOSING_RESULT) {
      break;
    }
  }
}

void LobbyWindow::OnPopupClosed(PopupInfo& popup) {
  if (popup.CurrentType() == PopupType::NewLevelPopup) {
    Fill();  // a level that comes late opens things here, and brings some
  }
  if (popup.CurrentType() == PopupType::BankSetPurchasedPopup) {
    StartOffers();  // the purchase has interrupted them
  }
}

// ---- the ways out

namespace {
Ref<WindowBase> ShowWindow(WindowType type) {
  return WindowsManager::Instance()->Show(type);
}
}  // namespace

void LobbyWindow::OnBattleBtnClicked() {
  RoomConnectorsFactory::FastJoinRoom(GameModeType::NONE);
}
void LobbyWindow::OnOpenBattleModesWindow() {
  ShowWindow(WindowType::BattleModes);
}
void LobbyWindow::OnBattleModesBtnClicked() {
  ShowWindow(WindowType::BattleModes_DEV);
}
void LobbyWindow::OnEquipmentBtnClicked() {
  Analytic::ClickMap("L", "EQUP");
  ShowWindow(WindowType::Equipment);
}
void LobbyWindow::OnContactsBtnClicked() {
  Analytic::ClickMap("L", "CONT");
  ShowWindow(WindowType::Quests);
}
void LobbyWindow::OnSettingsBtnClicked() {
  ShowWindow(WindowType::Settings);
}
void LobbyWindow::OnRatingBtnClicked() {
  ShowWindow(WindowType::RatingSelection);
}
void LobbyWindow::OnClanListBtnClicked() {
  // Without a clan there is none to open, so the search comes instead.
  if (LocalUser::Clan() == nullptr) {
    ShowWindow(WindowType::ClanSearch);
  } else {
    Clans::ClanWindow::Open();
  }
}
void LobbyWindow::OnFriendsWindowClicked() {
  ShowWindow(WindowType::Friends);
}
void LobbyWindow::OnBlackMarketBtnClicked() {
  Analytic::ClickMap("L", "BMAR");
  ShowWindow(WindowType::BlackMarket);
}
void LobbyWindow::OnVIPBtnClicked() {
  ShowWindow(WindowType::Shop).Cast<ShopWindow>()->ShowTabByType<Shop::PremiumstTab>();
}
void LobbyWindow::OnGiftsBtnClicked() {
  WindowsManager::Instance()->Show(WindowType::Shop, [](const Ref<WindowBase>& window) {
    window.Cast<ShopWindow>()->ShowTabByType<Shop::GoldTab>();
  });
}
void LobbyWindow::OnSubscriptionBtnClicked() {
  ShowWindow(WindowType::Subscription);
}
void LobbyWindow::OnSeasonsPassesBtnClicked() {
  Seasons::Passes::SeasonPassWindow::Open();
}
void LobbyWindow::OnSquadBtnClicked() {
  // Tested at the tap as well, so below the needed level nothing happens, whatever state the
  // button is in.
  if (LocalUser::Level() >= Configuration::MinLevelToUseSquads()) {
    _squadUiBtn->SetIsEnabled(false);  // until its gate is looked at again
    // The button is turned off before this call, so a second tap can't open the squad again and a
    // prompt callback still has the last word. The callback holds the button and not the lobby,
    // and tests it, since both may be gone by then.
    SquadWindow::Open([button = _squadUiBtn] {
      if (button) {
        button->SetIsEnabled(true);
      }
    });
  }
}

}  // namespace GameUI
