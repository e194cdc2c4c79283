/*
 * Passes the local player's hands between his weapons, a booster and the bomb, and shows a knife,
 * grenade or tablet in place of the weapon. The processor in _controllerProcessor has the hands;
 * ChangeProcessorHandler asks it to let go and completes the change from its callback. As that may
 * take a while, code that runs later asks HoldsWeapon again before it shows anything. Weapon calls
 * go to the weapon or shot controller first and raise the player's events afterwards.
 */
#include "battle/avatar/appearance/FirstLookPlayerAppearance.h"
#include "battle/avatar/control/SoldierController.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/bomb/BombProcessors.h"
#include "battle/core/bomb/FirstLookBombController.h"
#include "battle/presentation/item_views/BaseGrenadeViewController.h"
#include "battle/presentation/item_views/BaseItemViewController.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/units/placement/MapWeaponController.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/FirstLookWeaponController.h"
#include "battle/weapons/kinds/ColdWeapon.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"

// What the callbacks here are handed to belongs to the player's own object, and never outlives it.

using ViewRef = engine::Ref<BaseWeaponViewController>;

// ---- weapons

FirstLookBattlePlayer::WeaponRef FirstLookBattlePlayer::GetWeaponByType(WeaponType weaponType) const {
  // The two game mode types yield no weapon, and a knife is whichever is current, not one looked
  // up by type.
  switch (weaponType) {
    case WeaponType::GAME_MODE_SILENT:
    case WeaponType::GAME_MODE_BOMB:
      return nullptr;
    case WeaponType::ONE_HANDED_COLD_ARMS:
      return _weaponCtrl->CurrentKnife();
    case WeaponType::ROCKET_LAUNCHER:
      return GetOwnOrKillstreakWeapon(weaponType, KillStreakType::RocketLauncher);
    default:
      return _weaponCtrl->GetWeaponByType(weaponType);
  }
}

bool FirstLookBattlePlayer::HoldsWeapon() const {
  // ChangeProcessorHandler replaces _controllerProcessor only once the old owner has let go, so
  // until then the weapons still count as owner. The second test covers that gap, in which no
  // weapon may come up again.
  return _controllerProcessor == _weaponsProcessor && !_firstLookWpnCtrl->IsLettingGo();
}

// Not at the bomb: then it comes back after that.
bool FirstLookBattlePlayer::ShowWeapon(WeaponCallback onDone) {
  if (const ViewRef view = CurrentWeaponView(); view && HoldsWeapon()) {
    view->ShowWeapon(WithCurrentWeapon(std::move(onDone)));
  }
  // Also true when nothing was shown, and then onDone isn't called.
  return true;
}

// Who has only touched the bomb waits for the same moment, and draws his weapon again.
bool FirstLookBattlePlayer::HideWeapon(WeaponCallback onDone) {
  // Goes straight to the weapons processor and leaves _controllerProcessor and _handOver alone:
  // the weapons remain the owner, and no pending hand-over is outdated.
  _weaponsProcessor->OnChangeProcessor([this, onHidden = WithCurrentWeapon(std::move(onDone))] {
    PutWeaponAside();
    onHidden();
  });
  return true;
}

void FirstLookBattlePlayer::SwitchWeaponTo(std::uint8_t slotIndex, std::optional<int> timeWhenSwitchingWillBeFinished) {
  // The index comes first, so that CurrentWeapon is already the new weapon when the event goes
  // out. An absent time is sent as 0.
  _weaponCtrl->SetCurrentWeaponIndex(slotIndex);
  if (const WeaponRef weapon = CurrentWeapon()) {
    OnWeaponSwitchingHasBeenStartedEvent(weapon, timeWhenSwitchingWillBeFinished.value_or(0));
  }
}

void FirstLookBattlePlayer::OnWeaponSwitchingHasBeenFinished() {
  const WeaponRef weapon = CurrentWeapon();
  if (!weapon) {
    return;
  }
  if (weapon->IsKillStreak()) {
    OnKillStreakWeaponChange(weapon);
  }
  OnWeaponSwitchingHasBeenFinishedEvent(weapon);
}

void FirstLookBattlePlayer::HardSwitchWeapon(std::uint8_t slotIndex) {
  // Remembered before the switch: choosing the slot he already holds must not be reported as
  // another weapon.
  const WeaponRef held = CurrentWeapon();
  _firstLookWpnCtrl->HardSwitchWeapon(slotIndex);
  if (CurrentWeapon() != held) {
    _shotController->OnOtherWeaponInHand(CurrentWeapon());
  }
}

void FirstLookBattlePlayer::StartWeaponReloading() {
  if (const WeaponRef weapon = CurrentWeapon()) {
    weapon->StartReloading();
    OnWeaponReloadingStartedEvent(weapon);
  }
}

void FirstLookBattlePlayer::ProcessReloadingData(int weaponID, int timeWhenReloadingWillBeFinished,
                                                 std::int16_t loadedAmmo, std::int16_t reservedAmmo) {
  if (const WeaponRef weapon = _firstLookWpnCtrl->ProcessReloadingData(weaponID, timeWhenReloadingWillBeFinished,
                                                                       loadedAmmo, reservedAmmo)) {
    OnWeaponReloadingDataProcessedEvent(weapon);
  }
}

bool FirstLookBattlePlayer::InterruptReloading(const std::optional<WeaponAmmoData>& interruptedReloadingWpnData) {
  const WeaponRef weapon = _firstLookWpnCtrl->InterruptReloading(interruptedReloadingWpnData);
  if (weapon) {
    OnWeaponReloadingInterruptedEvent(weapon);
  }
  return weapon != nullptr;
}

void FirstLookBattlePlayer::OnWeaponReloadingHasFinishedCallback(const WeaponRef& weapon) {
  OnWeaponReloadingFinishedEvent(weapon);
}

void FirstLookBattlePlayer::OnShot(WeaponType weaponType) {
  if (const WeaponRef weapon = _shotController->OnShot(weaponType)) {
    OnWeaponShot(weapon);
  } else {
    engine::Log::Error(Format("JXR-512 No weapon found. WeaponType: {0} playerIsDead: {1}", weaponType, IsDead()));
  }
}

void FirstLookBattlePlayer::PickWeapon(const WeaponRef& weapon) {
  _weaponCtrl->PickupWeapon(weapon, _audio);
  _shotController->PickWeapon(*weapon);
  ApplyCurrentSkin(*weapon);
}

void FirstLookBattlePlayer::PickWeapon_OLD(const WeaponRef& weapon, bool forceChange) {
  _weaponCtrl->PickupWeapon(weapon, _audio);
  // SlotIndex counts from 0, but this call gets one more: slot 2 is passed as 3.
  _shotController->ChangeWeapon(weapon->SlotIndex() + 1, forceChange);
  ApplyCurrentSkin(*weapon);
}

FirstLookBattlePlayer::WeaponRef FirstLookBattlePlayer::PickDroppedWeapon(const WeaponRef& weapon) {
  PickWeapon_OLD(weapon, true);
  OnPickedDroppedWeaponEvent(*weapon);
  return weapon;
}

void FirstLookBattlePlayer::ApplyCurrentSkin(const BattleWeapon& weapon) {
  const SkinType skin = _appearance->CurrentSkinType();
  weapon.WeaponView()->EnableSkin(skin);
  if (const engine::Ref<FirstLookSkinAsset> asset = _appearance->CurrentSkinAsset();
      asset && _appearance->IsCurrentSkinCustom()) {
    weapon.WeaponView()->SetSkinDiffuseTexture(skin, asset->DiffuseTexture());
  }
}

void FirstLookBattlePlayer::ColdArmWeaponLaunch() {
  const ViewRef view = CurrentWeaponView();
  if (view && CurrentWeapon()->Type() == WeaponType::ONE_HANDED_COLD_ARMS) {
    view->Shot();
  }
}

// ---- other things in his hands

void FirstLookBattlePlayer::PutWeaponAside() {
  if (const ViewRef view = _firstLookWpnCtrl->ViewInHand()) {
    view->Owner().SetActive(false);
  }
}

// Whichever he holds by now; none if he has died or begun to plant meanwhile.
void FirstLookBattlePlayer::TakeWeaponBack() {
  if (const ViewRef view = CurrentWeaponView(); view && HoldsWeapon()) {
    // PutWeaponAside switched this object off, so it must be on again before its view can show
    // anything.
    view->Owner().SetActive(true);
    view->ShowWeapon([this] { OnReturnWeapon(); });
  }
}

void FirstLookBattlePlayer::LaunchKnife() {
  if (!HoldsWeapon()) {
    return;  // he has begun to plant meanwhile
  }
  const std::shared_ptr<ColdWeapon> knife = _weaponCtrl->CurrentKnife();
  // Without a knife or a current weapon no swing is shown, but the shot controller is still told
  // below.
  if (knife && CurrentWeapon()) {
    PutWeaponAside();
    knife->QuickShotHandle([this] { TakeWeaponBack(); });
  }
  _shotController->OnLaunchKnife();
}

void FirstLookBattlePlayer::LaunchGrenade(const std::shared_ptr<BattleGrenade>& grenade) {
  if (const engine::Ref<BaseGrenadeViewController> view = grenade->GrenadeView()) {
    // If the weapons don't have the hands, as during planting, the grenade is launched without
    // being shown in them first.
    if (CurrentWeaponView() && HoldsWeapon()) {
      // Set before ShowGrenade, so that it is there whenever the view calls it. TakeWeaponBack
      // checks the hands anew, so a plant begun in between keeps the weapon hidden.
      view->OnWeaponHide = [this] { TakeWeaponBack(); };
      PutWeaponAside();
      view->ShowGrenade(nullptr);
    }
    _soldierController->LaunchGrenade(view);
  }
  _grenadesCtrl->OnLaunchGrenadeResponseReceived(grenade);
}

void FirstLookBattlePlayer::LaunchBooster() {
  const Processor booster = Borrow(_boosterCtrl.As<IControllerProcessor>().Get());
  if (!booster) {
    return;
  }
  _boosterCtrl->LaunchBooster();
  // Only the animation depends on the hands. While he plants, the booster is launched and the
  // event raised all the same.
  if (HoldsWeapon()) {
    ChangeProcessorHandler(booster, [this, booster] {
      booster->Launch(0, 0, [this] { ChangeProcessorHandler(_weaponsProcessor, [this] { OnReturnWeapon(); }); });
    });
  }
  OnLaunchBooster(_boosterCtrl->CurrentBooster());
}

void FirstLookBattlePlayer::ShowLaunchKillstreakTabletAnimation(const engine::Ref<BaseItemViewController>& ksViewCtrl,
                                                                KillStreakType, std::function<void(bool)> onDone) {
  // Runs whether or not the tablet was shown: the weapon is asked back first, then the caller
  // hears true.
  const auto finish = [this, onDone] {
    ShowWeapon(nullptr);
    if (onDone) {
      onDone(true);
    }
  };
  HideWeapon([this, ksViewCtrl, finish](const WeaponRef&) {
    // HideWeapon may have waited, so the hands are checked again; if the bomb has them by now, the
    // tablet is skipped.
    if (ksViewCtrl && HoldsWeapon()) {
      ksViewCtrl->Launch(finish);
    } else {
      finish();
    }
  });
}

void FirstLookBattlePlayer::StartTurretPlacingProcess(TurretCallback onDone) {
  _mapWpnCtrl->StartPlaceTurret(Owner(), std::move(onDone));
}

void FirstLookBattlePlayer::ChangeProcessorHandler(const Processor& newProcessor, std::function<void()> callback) {
  // Each request takes a number, and only the newest may complete. With _handOver at 4,
  // LaunchPlant gets 5; an AbortPlant before the weapons have let go gets 6, so the first change
  // finds 5 != 6 and returns, and the planting never starts.
  const auto change = [this, wish = ++_handOver, newProcessor, callback] {
    if (wish != _handOver) {
      return;
    }
    // Uses the number up, so a processor that calls back twice can't repeat the change.
    ++_handOver;
    // Set before the calls below, so that they see the new owner; LaunchBombProcessor relies on it
    // when its callback launches _controllerProcessor.
    _controllerProcessor = newProcessor;
    newProcessor->OnSetProcessor();
    if (_mapWpnCtrl->IsPlaceInProgress() || GetInDescendants<BaseItemViewController>()) {
      PutWeaponAside();  // until he has placed his turret, or is done with the tablet
    }
    OnChangeProcessor();
    if (callback) {
      callback();
    }
  };
  if (const Processor current = _controllerProcessor) {
    current->OnChangeProcessor(change);
  } else {
    change();
  }
}

// ---- the bomb

void FirstLookBattlePlayer::InitModeView() {
  InitModeView(static_cast<BattleTeam>(Team()));
}

void FirstLookBattlePlayer::InitModeView(BattleTeam team) {
  if (team == BattleTeam::Terror) {
    _bombCtrl = Get<FirstLookBombController>();
    _bombCtrl->InitView();
  }
}

void FirstLookBattlePlayer::InitModeProcessor() {
  InitModeProcessor(static_cast<BattleTeam>(Team()));
}

void FirstLookBattlePlayer::InitModeProcessor(BattleTeam team) {
  // Defusing needs no view, but planting works on the one that InitModeView made, so that must
  // have run before. Another team leaves _bombModeProcessor as it was.
  if (team == BattleTeam::Swat) {
    _bombModeProcessor = std::make_shared<BasefirstLookDefuseProcessor>();
  } else if (team == BattleTeam::Terror) {
    if (!_bombCtrl || !_bombCtrl->BombView()) {
      throw engine::InvalidOperation(
          "you cant create mode processor for this team without view! Please call InitModeView first");
    }
    _bombModeProcessor = std::make_shared<BaseFirstLookDeployProcessor>(_bombCtrl->BombView());
  }
}

void FirstLookBattlePlayer::PickBomb(const engine::Ref<ThirdLookBombViewController>&) {
  _hasBomb = true;
}

void FirstLookBattlePlayer::LaunchBombProcessor(std::int64_t period, std::function<void()> onComplete) {
  // Without a mode processor nothing happens, and onComplete is never called.
  if (_bombModeProcessor) {
    ChangeProcessorHandler(_bombModeProcessor, [this, period, onComplete] {
      EmptyHands();
      // The start is in ticks of 100 ns but the period in milliseconds: 3000 stands for 30,000,000
      // ticks.
      _controllerProcessor->Launch(IControllerProcessor::Now(), period, onComplete);
    });
  }
}

// The bomb comes first: a tablet does its work at once, and a grenade flies unseen.
void FirstLookBattlePlayer::EmptyHands() {
  // The bomb already has the hands here, so if a finishing tablet asks for the weapon, ShowWeapon
  // shows nothing.
  for (const auto& item : GetAllInDescendants<BaseItemViewController>()) {
    item->Finish();
  }
  for (const auto& grenade : GetAllInDescendants<BaseGrenadeViewController>()) {
    grenade->Owner().SetActive(false);
  }
}

void FirstLookBattlePlayer::LaunchPlant(std::int64_t period) {
  LaunchBombProcessor(period, [this] {
    engine::Log::Info("plant complete wp: " + _firstLookWpnCtrl->ToText());
    ChangeProcessorHandler(_weaponsProcessor);
  });
}

void FirstLookBattlePlayer::LaunchDefuse(std::int64_t period) {
  LaunchBombProcessor(period, [this] { ChangeProcessorHandler(_weaponsProcessor); });
}

void FirstLookBattlePlayer::AbortPlant() {
  // Abort isn't called: the hand-over itself asks the current processor to let go.
  ChangeProcessorHandler(_weaponsProcessor);
}

void FirstLookBattlePlayer::AbortDefuse() {
  ChangeProcessorHandler(_weaponsProcessor);
}
