/*
 * Holds the bodies of the menu steps that open windows, upgrade the main weapon, press the battle
 * button or show a popup. Begin sets up what the player sees, listeners or click handlers set a
 * flag, and ConditionalUpdate returns true for as long as the step still has to wait. The upgrade
 * steps share one check of the weapon, which skips the step itself when it fails.
 */
#include "tutorial/menu/MenuTutorialSteps.h"

#include "data/catalogue/Weapon.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "tutorial/menu/TutorialMessagePopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/upgrades/UpgradePopup.h"

namespace Tutorial::Menu {

using namespace GameUI;

namespace {

ShopUpgradesManager& Upgrades() {
  return ShopManager::Instance().UpgradesManager();
}

// The upgrade and its reward may each be null, and their values then appear as empty text, so that
// building the message can't fail on the very data it reports.
std::string WhyNoUpgrade(const Weapon& weapon) {
  const BaseUpgrade* upgrade = weapon.Upgrade().get();
  const JexItem* reward = upgrade != nullptr ? upgrade->RewardShopItem().get() : nullptr;
  const auto of = [upgrade](auto value) { return upgrade != nullptr ? Format("{0}", (upgrade->*value)()) : ""; };
  return Format(
      "[OnStartHandler()] Can't update weapon!! UserID={0}, Exp={1}, Lvl={2}, WeaponID={3}, UpgradeID={4}, "
      "Upgrade.Rank={5},Upgrade.IsEnabled={6}, Upgrade.RewardShopItem.ItemID={7}, Upgrade.IsLocked={8}",
      LocalUser::UserID(), LocalUser::Exp(), LocalUser::Level(), weapon.WeaponID(), weapon.UpgradeID(),
      of(&BaseUpgrade::Rank), of(&BaseUpgrade::IsEnabled), reward != nullptr ? Format("{0}", reward->ItemID()) : "",
      of(&BaseUpgrade::IsLocked));
}

}  // namespace

// ---- windows

bool OpenSomeWindowStep::ConditionalUpdate() {
  // Having no active window counts as still waiting, just like having one of another type.
  const engine::Ref<WindowBase>& window = WindowsManager::Instance()->ActiveWindow();
  return !window || window->Type() != _winType;
}

void OpenSomeWindowStep::OnBeforeForceSkipWillBeActivated() {
  // A skipped step opens the window itself, so the steps after it start from the same place as
  // after a click.
  WindowsManager::Instance()->Show(_winType);
}

// ---- the upgrade

std::shared_ptr<Weapon> BaseWeaponUpgradeStep::WeaponToUpgrade(bool mustBeOwned) {
  // Looks at the main slot of the selected kit, and a missing kit ends like an empty slot. The
  // tests go from null to owned to upgradable, since the later ones need the weapon. Whenever null
  // is returned, ForceSkip has already been called, so callers only have to return.
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  const std::shared_ptr<Weapon> weapon = kit ? kit->WeaponSlot()[WeaponSlot::SlotType::Main] : nullptr;
  if (weapon == nullptr) {
    ForceSkip("[OnStartHandler()] equippedWpn is null!");
  } else if (mustBeOwned && !weapon->IsBuyed()) {
    ForceSkip("[OnStartHandler()] equippedWpn.IsBuyed is false!");
  } else if (!weapon->CanBeUpgradedToNextLevel()) {
    ForceSkip(WhyNoUpgrade(*weapon));
  } else {
    return weapon;
  }
  return nullptr;
}

void OpenWeaponUpgradePopupStep::Begin() {
  // The button's other handlers are cleared because OpenPopup opens the popup itself: the step
  // needs the reference and its close listener.
  LeadTo(TutorGOType::OpenUpgradeWeaponPopupButton, TutorialArrow::TOP, [this] { OpenPopup(); }, true);
}

void OpenWeaponUpgradePopupStep::OpenPopup() {
  // The weapon is checked at the click and not at the start, so the popup is filled from the kit
  // selected at that moment.
  if (const std::shared_ptr<Weapon> weapon = WeaponToUpgrade(false)) {
    const auto popup = PopupManager::Instance()->ShowPopup<Popups::UpgradePopup_Weapon>(PopupType::UpgradePopup_Weapon);
    _upgradePopup = popup;
    popup->AddDestroyEventListener(this, &OpenWeaponUpgradePopupStep::OnPopupClosed);
    popup->HideCloseButton();
    popup->Fill(weapon->Upgrade());
  }
}

void OpenWeaponUpgradePopupStep::OnBeforeForceSkipWillBeActivated() {
  if (_upgradePopup) {
    _upgradePopup->Destroy();
  }
}

void UpgradeWeaponStep::Begin() {
  const std::shared_ptr<Weapon> weapon = WeaponToUpgrade(true);
  if (weapon == nullptr) {
    return;
  }
  _tutorUI->ShowDescription(TitleTerm(), DescTerm());
  // Listens before sending, so an answer that comes at once isn't missed.
  Upgrades().OnBuyWeaponUpgradeRequestDone.Add(this, &UpgradeWeaponStep::OnAnswer);
  if (_sendUpgradeRequest) {
    Upgrades().TryToSendWeaponUpgradeBuying(std::dynamic_pointer_cast<WeaponUpgrade>(weapon->Upgrade()));
    _tutorUI->SetViewState(false);
  } else {
    _tutorUI->SetArrowActiveState(true);
  }
}

// Stops listening before the usual clean-up, so later purchases don't reach a finished step.
void UpgradeWeaponStep::OnCompleteHandler() {
  Upgrades().OnBuyWeaponUpgradeRequestDone.Remove(this, &UpgradeWeaponStep::OnAnswer);
  BaseMenuTutorialStep::OnCompleteHandler();
}

// ---- the rest

void PressInBattleBtnStep::Begin() {
  // The lobby is shown at once because LeadTo looks up its button straight away.
  WindowsManager::Instance()->ShowInstantly(WindowType::Lobby);
  LeadTo(TutorGOType::FastBattleBtn, TutorialArrow::TOP, [this] { _fastBattleBtnHasBeenClicked = true; });
}

void ShowMessagePopupStep::Begin() {
  const auto popup = PopupManager::Instance()->ShowPopup<Popups::TutorialMessagePopup>(PopupType::TutorialMessagePopup);
  popup->Fill(_titleLocTerm, _descLocTerm, _okBtnLocTerm);
  popup->AddDestroyEventListener(this, &ShowMessagePopupStep::OnPopupClosed);
}

}  // namespace Tutorial::Menu
