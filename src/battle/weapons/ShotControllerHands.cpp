// What the player does with his hands besides firing: he reloads, changes, drops and picks weapons, and launches
// boosters and killstreaks.
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/killstreaks/BattleKillstreaksManager.h"
#include "battle/units/placement/MapWeaponController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/drops/DropWeaponBehaviour.h"
#include "battle/weapons/drops/LocalPlayerPickWeaponRequestController.h"
#include "data/OptionsManager.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"

using engine::Log;
using engine::Time;

namespace {

constexpr int MAIN_SLOT_NUMBER = 1;
constexpr int SIDEARM_SLOT_NUMBER = 2;

int SlotNumberOf(const BattleWeapon& weapon) {
  // Slot 0 is number 1. ChangeWeapon takes the one off again, so its callers must pass numbers and
  // not indices.
  return weapon.SlotIndex() + 1;
}

bool IsAutomatic(WeaponType type) {
  return type == WeaponType::MACHINE_GUN || type == WeaponType::GATLING_GUN || type == WeaponType::SUB_MACHINE_GUN;
}

}  // namespace

// ---- reloading

bool ShotController::TryToStartReloading() {
  if (!CanHandleWeapon()) {
    return false;
  }
  const WeaponPtr weapon = CurrentWeapon();
  if (!weapon) {
    Log::Error("Current Weapon Is Null. Weapon Is not Inited yet");
    return false;
  }
  if (!weapon->CanReload()) {
    return false;
  }
  // True means only that the reload has begun on this side. The server hears of it in Reload, once
  // the weapon leaves ReloadingStarting.
  _localPlayer.StartWeaponReloading();
  return true;
}

void ShotController::Reload(const BattleWeapon& weapon) {
  // Must come before ProcessZoom, which clears _zoom.
  _wasZoomedBeforeReload = _zoom;
  ProcessZoom(false);
  _battleNetMngr.SendReloadWeapon(weapon.WeaponID(), BattleServerTimeManager::ServerTimestamp());
}

void ShotController::ReloadOrChangeWhenEmpty(const BattleWeapon& weapon) {
  if (weapon.IsColdWeapon() || weapon.LoadedAmmo() > 0) {
    return;
  }
  if (weapon.AmmoReserve() > 0) {
    // With the option on, the sidearm is tried first, and a refused change falls back to the
    // reload. Without a reserve there is nothing to reload, so another weapon is sought; a
    // killstreak's weapon is then kept unless it is a drop.
    if (!OptionsManager::AutoSwitchWeapon() || !ProcessWeaponAutoChange(weapon)) {
      TryToStartReloading();
    }
  } else if (Weapons().HasWeaponWithAmmo(true) && (!weapon.IsKillStreak() || weapon.IsDrop())) {
    ProcessChangeToNextWeapon();
  }
}

// ---- changing

// Drawing the sidearm is quicker than reloading a rifle.
bool ShotController::ProcessWeaponAutoChange(const BattleWeapon& weapon) {
  if (!IsAutomatic(weapon.Type()) || SlotNumberOf(weapon) != MAIN_SLOT_NUMBER ||
      _lastWeaponAutoChangeTime + WeaponAutoChangePeriod > Time::Now() ||
      !Weapons().CanSetWeapon(SIDEARM_SLOT_NUMBER - 1, true)) {
    return false;
  }
  // Stamped before the attempt, so a refused change counts as well. After one at 20.0, an empty
  // weapon is reloaded instead until 21.0.
  _lastWeaponAutoChangeTime = Time::Now();
  return ChangeWeapon(SIDEARM_SLOT_NUMBER);
}

void ShotController::ProcessChangeToNextWeapon() {
  if (!AreHandsFree()) {
    return;
  }
  const auto changeTo = [this](const WeaponPtr& weapon) {
    return _gameMode.CanChangeWeapon(_localPlayer, weapon) && ChangeWeapon(SlotNumberOf(*weapon));
  };
  // Kept in a local because withAmmo points into it. The first weapon with ammo is tried before
  // any cold one; only if it is missing or refused does the loop take cold weapons too, in slot
  // order.
  const std::vector<WeaponPtr> weapons = Weapons().Weapons();
  const auto withAmmo = std::ranges::find_if(weapons, &BattleWeapon::HasAmmo);
  if (withAmmo != weapons.end() && changeTo(*withAmmo)) {
    return;
  }
  for (const WeaponPtr& weapon : weapons) {
    if ((weapon->HasAmmo() || weapon->IsColdWeapon()) && changeTo(weapon)) {
      return;
    }
  }
}

void ShotController::ChangeToFirstUsableWeapon() {
  for (const WeaponPtr& weapon : Weapons().Weapons()) {
    if (weapon->LoadedAmmo() > 0 || weapon->IsColdWeapon()) {
      ChangeWeapon(SlotNumberOf(*weapon), true);
      return;
    }
  }
  // Nothing is loaded and there is no blade, so he gets the first slot even with an empty weapon.
  ChangeWeapon(Weapons().GetFirstWeaponSlot() + 1, true);
}

bool ShotController::ChangeWeapon(int slotNumber, bool forceChange) {
  // Force passes over busy hands, a killstreak's weapon and missing ammo. A next weapon, a current
  // one and an accepted send are needed even then.
  if ((!forceChange && !AreHandsFree()) || !_localPlayer.WeaponController()) {
    return false;
  }
  const WeaponPtr next = Weapons()[slotNumber - 1];
  if (!next) {
    Log::Error(
        Format("[ShotController.ProcessChangeWeapon] Can't change weapon, newWeapon is null! index={0}", slotNumber));
    return false;
  }
  if (!CurrentWeapon()) {
    Log::Error(
        Format("[ShotController.ChangeWeapon] Can't change weapon to {0}. _weaponController.CurrentWeapon is null! "
               "newWeapon={1}",
               slotNumber, *next));
    return false;
  }
  if (!forceChange && CurrentWeapon()->IsKillStreak()) {
    return false;
  }
  if (!forceChange && !next->HasAmmo() && !next->IsCloseCombatWeapon()) {
    Log::Error(
        Format("[ShotController.ProcessChangeWeapon] Can't change weapon! newWeapon={0}, HasAmmo={1}, "
               "IsCloseCombatWeapon={2}, forceChange={3}",
               *next, false, false, false));
    return false;
  }
  // Lowered while the old weapon is still in hand; it stays down even if the send below fails.
  ProcessZoom(false);
  const auto slotIndex = static_cast<std::uint8_t>(slotNumber - 1);
  if (!_battleNetMngr.SendSwitchWeapon(slotIndex, BattleServerTimeManager::ServerTimestamp())) {
    return false;
  }
  // Begins as soon as the request is out, without waiting for the server's reply.
  SwitchTo(slotIndex, *next);
  return true;
}

void ShotController::SwitchTo(std::uint8_t slotIndex, const BattleWeapon& next) {
  const WeaponPtr current = CurrentWeapon();
  // At 50000, with 300 ms to hide the old weapon and 500 ms to show the new one, the switch ends
  // at 50800. The sum is a double because a float can't hold every whole millisecond above
  // 16777216.
  const double end = static_cast<double>(BattleServerTimeManager::ServerTimestamp()) +
                     (current ? current->HidingDurationMSec() : 0) + next.ShowingDurationMSec();
  _battleMngr.SwitchWeapon(slotIndex, engine::ToInt(end), std::nullopt);
}

void ShotController::OnWeaponHasBeenFullySwitched(const BattleWeapon& weapon) {
  _localPlayer.OnWeaponSwitchingHasBeenFinished();
  // A weapon that is no longer in hand asks for no check, but one that is already waiting stays.
  _needsLoadCheck |= CurrentWeapon().get() == &weapon;
}

// ---- dropping and picking

bool ShotController::DropCurrentWeapon() {
  const WeaponPtr weapon = CurrentWeapon();
  // The view is needed because the drop lies where the model is. Nothing is taken from him here:
  // CustomUpdate changes weapons once the slot is gone.
  if (!AreHandsFree() || !weapon || !weapon->CanDrop() || !weapon->WeaponView()) {
    return false;
  }
  const engine::Object& model = weapon->WeaponView()->Owner();
  return _battleNetMngr.SendDropWeapon(weapon->SlotIndex(), {model.Position(), model.Angles()},
                                       BattleServerTimeManager::ServerTimestamp());
}

bool ShotController::PickDroppedWeapon(const engine::Ref<DropWeaponBehaviour>& drop) {
  if (!AreHandsFree() || !drop) {
    return false;
  }
  const std::uint8_t dropID = drop->DropData().DropID;
  if (!_battleNetMngr.SendPickDroppedWeapon(dropID)) {
    return false;
  }
  LocalPlayerPickWeaponRequestController& requests = *_battleMngr.LocalPlayerPickWeaponRequestManager();
  // Comes after the send, so no model is requested for a pick that never went out.
  if (requests.IsNeedRequest(drop->ModelName())) {
    requests.RequestPick(dropID, drop->ModelName());
  }
  return true;
}

void ShotController::PickWeapon(const BattleWeapon& weapon) {
  if (_localPlayer.IsDead()) {
    Log::Error("[ShotController.PickWeapon] Can't change weapon to wpn " + weapon.SystemName() +
               " because local player is dead!");
    return;
  }
  ProcessZoom(false);
  // Sends no switch request, unlike ChangeWeapon: the slot changes on the server's word.
  SwitchTo(weapon.SlotIndex(), weapon);
}

// ---- boosters and killstreaks

void ShotController::LaunchBooster() {
  if (!AreHandsFree()) {
    return;
  }
  // Has to precede the stamp below, after which IsLaunch would make ProcessZoom refuse.
  ProcessZoom(false);
  const auto boosters = _localPlayer.BoosterController();
  if (boosters && boosters->CurrentBooster() && boosters->CurrentBooster()->CanLaunch()) {
    _battleNetMngr.SendActivateBooster(boosters->CurrentBooster()->ID());
    _lastLaunch = Time::Now();
  }
}

void ShotController::LaunchKillStreak(int index) {
  if (AreHandsFree() && _battleMngr.KillstreakMngr()->TryLaunch(static_cast<std::uint8_t>(index))) {
    _lastLaunch = Time::Now();
    // The stamp already keeps his hands busy, so ProcessZoom could be refused here; LetGo lowers
    // the sight regardless and drops the trigger.
    LetGo();
  }
}

void ShotController::ProcessPlaceKillStreak() {
  if (_mapWpnCtrl.IsPlaceInProgress() && _mapWpnCtrl.CanPlaceTurret()) {
    _mapWpnCtrl.EndPlaceTurret(true);
  }
}
