/*
 * Applies the server's messages about weapons to the players: switches, reloads, special shots,
 * drops, pick-ups and the weapons that the mode hands out. Many come in two forms, one for the
 * local player and one for a third look player found by actor ID. An unknown actor is passed over,
 * though a drop he picked up still leaves the map. New weapons are built by CreateWeapon, and
 * CreateBattleWeaponForPicking also marks them as drops. The local player's pick-up may be put off
 * until his pending pick request completes.
 */
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/WeaponServices.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/drops/DropWeaponBehaviour.h"
#include "battle/weapons/drops/DroppedWeaponController.h"
#include "battle/weapons/drops/DroppedWeaponData.h"
#include "battle/weapons/drops/LocalPlayerPickWeaponRequestController.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

using engine::Log;
using WeaponPtr = std::shared_ptr<BattleWeapon>;

// ---- switches, reloads and special shots

void BattleManager::SwitchWeapon(std::uint8_t wpnSlotIndex, std::optional<int> timeWhenSwitchingWillBeFinished,
                                 const InterruptedReload& interruptedReloadingWpnData) {
  _localPlayer->SwitchWeaponTo(wpnSlotIndex, timeWhenSwitchingWillBeFinished);
  InterruptReloading(interruptedReloadingWpnData);
}

void BattleManager::HardSwitchWeapon(std::uint8_t wpnSlotIndex, const InterruptedReload& interruptedReloadingWpnData) {
  _localPlayer->HardSwitchWeapon(wpnSlotIndex);
  // Only the hard switch raises an event, and it does so when the new slot is already selected.
  OnWeaponHardlySwitchedForLocalPlayerEvent();
  InterruptReloading(interruptedReloadingWpnData);
}

void BattleManager::InterruptReloading(const InterruptedReload& interruptedReloadingWpnData) {
  // No data means here that no reload was interrupted, so the player is left alone. ReloadWeapon,
  // by contrast, calls the player directly with an empty value to stop a reload.
  if (interruptedReloadingWpnData) {
    _localPlayer->InterruptReloading(interruptedReloadingWpnData);
  }
}

void BattleManager::ReloadWeapon(bool isSuccessful, int weaponID, std::optional<int> timeWhenReloadingWillBeFinished,
                                 Ammo loadedAmmo, Ammo reservedAmmo) {
  // The tests ask whether the numbers were given, not whether they are above zero: 0 loaded and 90
  // reserved is a valid answer.
  if (isSuccessful && timeWhenReloadingWillBeFinished && loadedAmmo && reservedAmmo) {
    _localPlayer->ProcessReloadingData(weaponID, *timeWhenReloadingWillBeFinished, *loadedAmmo, *reservedAmmo);
  } else {
    // A refusal and an incomplete answer are treated alike: the reload is broken off.
    _localPlayer->InterruptReloading({});
  }
}

void BattleManager::MakeSpecialShot(WeaponType weaponType) {
  // Checked first, so neither the shot nor its event happens for a weapon the player doesn't have.
  if (_localPlayer->GetWeaponByType(weaponType) == nullptr) {
    Log::Error(Format("[BattleManager.MakeSpecialShot] Can't find weapon for local player WpnType={0}", weaponType));
    return;
  }
  _localPlayer->OnShot(weaponType);
  OnPlayerMadeShot(_localPlayer, weaponType);
}

void BattleManager::SwitchingWeaponByThirdPerson(std::uint8_t actorID, std::uint8_t wpnSlotIndexToSelect,
                                                 std::optional<int> whenSwitchingWillFinish) {
  // An actor who isn't known is skipped without a log entry, as in the other third person handlers
  // for reloads and shots.
  if (const ThirdLookRef player = FindThirdLookPlayer(actorID)) {
    player->SwitchWeaponTo(wpnSlotIndexToSelect, whenSwitchingWillFinish);
  }
}

void BattleManager::ReloadWeaponByThirdPerson(std::uint8_t actorID) {
  if (const ThirdLookRef player = FindThirdLookPlayer(actorID)) {
    player->StartWeaponReloading();
  }
}

void BattleManager::MakeSpecialShotForThirdLook(std::uint8_t actorID, WeaponType weaponType) {
  const ThirdLookRef player = FindThirdLookPlayer(actorID);
  if (!player) {
    return;
  }
  if (player->GetWeaponByType(weaponType) == nullptr) {
    Log::Error(Format("[BattleManager.MakeSpecialShot] Can't find weapon for player {0}. WpnType={1}", player->UserID(),
                      weaponType));
    return;
  }
  player->OnPlayShotEffect();
  OnPlayerMadeShot(player, weaponType);
}

// ---- drops

WeaponPtr BattleManager::CreateWeapon(const engine::Parameters& wpnData, Ammo loadedAmmo, Ammo reservedAmmo) {
  const WeaponPtr weapon = BattleWeapon::CreateBattleWeapon(wpnData, {*this, *_gameMode, *this});
  // Ammo is set only as a pair: with 30 loaded and no reserve given, UpdateAmmo is not called and
  // the weapon stays as its data made it. The result may be null, so callers have to test it.
  if (weapon != nullptr && loadedAmmo && reservedAmmo) {
    weapon->UpdateAmmo(*loadedAmmo, *reservedAmmo);
  }
  return weapon;
}

WeaponPtr BattleManager::CreateBattleWeaponForPicking(const engine::Parameters& wpnData, Ammo loadedAmmo,
                                                      Ammo reservedAmmo) {
  // Fires when just one of the two is given. Both missing is normal, as for third look players.
  // The weapon is made either way, without the half-given ammo.
  if (loadedAmmo.has_value() != reservedAmmo.has_value()) {
    Log::Error(
        Format("[BattleManager.Create] Need both loadedAmmo and reservedAmmo to override ammo properly. "
               "loadedAmmo={0}, reservedAmmo={1}",
               loadedAmmo, reservedAmmo));
  }
  const WeaponPtr weapon = CreateWeapon(wpnData, loadedAmmo, reservedAmmo);
  if (weapon != nullptr) {
    weapon->SetIsDrop(true);
  }
  return weapon;
}

void BattleManager::DropWeapon(const engine::Parameters& wpnData) {
  const DroppedWeaponData drop(wpnData);
  // The drop is put on the map before the slot is removed. If the removal fails, that is only
  // logged and the drop stays.
  _droppedWpnCtrl->DropWeapon(drop);
  if (!_localPlayer->WeaponController()->RemoveSlot(drop.WpnSlotIndex)) {
    Log::Error(Format("[BattleManager.ProcessDropWeaponResponse] Can't remove slot '{0}' after weapon dropping!",
                      drop.WpnSlotIndex));
  }
}

void BattleManager::DropWeaponForThirdLook(std::uint8_t actorID, const engine::Parameters& wpnData) {
  if (ContainsThirdLookPlayer(actorID)) {
    _droppedWpnCtrl->DropWeapon(DroppedWeaponData(wpnData));
  }
}

void BattleManager::PickDroppedWeapon(std::uint8_t dropID, const std::optional<engine::Parameters>& wpnData,
                                      Ammo loadedAmmo, Ammo reservedAmmo) {
  // Everything is captured by value because the lambda may run after this method has returned. The
  // manager itself is held as a plain pointer and must still exist then.
  const auto pick = [=, this] {
    // He may have died while the model loaded.
    if (wpnData && !_localPlayer->IsDead()) {
      if (const WeaponPtr weapon = CreateBattleWeaponForPicking(*wpnData, loadedAmmo, reservedAmmo)) {
        _localPlayer->PickDroppedWeapon(weapon);
      }
    }
    // Outside the test, so the drop leaves the map even when the player is dead or no weapon could
    // be made.
    _droppedWpnCtrl->RemoveDrop(dropID);
  };
  // Waits only if this very drop was requested and that request is still running. A drop that was
  // never requested, or a message without weapon data, is handled at once.
  if (wpnData && _pickWeaponRequests->IsRequested(dropID) && !_pickWeaponRequests->IsDone()) {
    _pickWeaponRequests->OnCompletePickRequest = [pick](int, const engine::Ref<engine::Object>&) { pick(); };
  } else {
    pick();
  }
}

void BattleManager::PickDroppedWeaponForThirdLook(std::uint8_t actorID, std::uint8_t dropID,
                                                  const std::optional<engine::Parameters>& wpnData) {
  // What comes back tests as none once it is destroyed.
  const bool wasOnMap = _droppedWpnCtrl->RemoveDrop(dropID).Key() != 0;
  const ThirdLookRef player = FindThirdLookPlayer(actorID);
  // The drop has been removed by now whoever took it. Requiring that it was on the map keeps a
  // repeated message from giving the player the weapon twice.
  if (wasOnMap && player && wpnData) {
    if (const WeaponPtr weapon = CreateBattleWeaponForPicking(*wpnData, {}, {})) {
      player->PickDroppedWeapon(weapon);
    }
  }
}

void BattleManager::ProcessPlayersPickedWeapons(const std::optional<engine::Parameters>& data) {
  if (!data) {
    return;
  }
  for (const auto& [actorID, weapons] : *data) {
    const BattlePlayerRef player = GetPlayer(actorID);
    if (!player) {
      Log::Error(Format("[BattleManager.ProcessPlayersPickedWeapons] Can't find player A_ID={0}!", actorID));
      // One unknown or dead player costs only his own weapons; the loop goes on with the others.
      continue;
    }
    if (player->IsDead()) {
      Log::Info(
          Format("[BattleManager.ProcessPlayersPickedWeapons] Ignore player A_ID={0}, U_ID={1} because he is dead!",
                 actorID, player->UserID()));
      continue;
    }
    for (const auto& [slot, wpnData] : weapons.Get<engine::Parameters>()) {
      // Built without the drop mark, unlike a weapon picked up from the map, and with the ammo
      // that its data gives.
      if (const WeaponPtr weapon = CreateWeapon(wpnData.Get<engine::Parameters>())) {
        player->PickDroppedWeapon(weapon);
        // Runs for each weapon, so a player with several ends on the slot of the last one in the
        // table.
        player->SwitchWeaponTo(weapon->SlotIndex(), {});
      }
    }
  }
  Log::Info("[BATTLE LYFECIRCLE] Picked weapons state event has been received");
}

// ---- what the mode hands out

void BattleManager::PickWeapon(const engine::Parameters& wpnData, Ammo loadedAmmo, Ammo reservedAmmo,
                               std::optional<int> whenPickingWillFinish) {
  const WeaponPtr weapon = CreateWeapon(wpnData, loadedAmmo, reservedAmmo);
  if (weapon == nullptr) {
    return;
  }
  // A dead player gets no weapon, but the mode is still told of the pick-up below.
  if (!_localPlayer->IsDead()) {
    _localPlayer->PickWeapon(weapon);
    // The weapon has to be in its slot before the switch to it. The empty last argument leaves a
    // running reload alone.
    SwitchWeapon(weapon->SlotIndex(), whenPickingWillFinish, {});
  }
  _gameMode->ProcessWeaponPickingEvent(_localPlayer, *weapon);
}

void BattleManager::PickWeaponForThirdLook(std::uint8_t actorID, const engine::Parameters& wpnData, Ammo loadedAmmo,
                                           Ammo reservedAmmo, std::optional<int> whenPickingWillFinish) {
  const ThirdLookRef player = FindThirdLookPlayer(actorID);
  // A missing player gives a missing weapon, so the single test below covers both and player can
  // be used freely after it.
  const WeaponPtr weapon = player ? CreateWeapon(wpnData, loadedAmmo, reservedAmmo) : nullptr;
  if (weapon == nullptr) {
    return;
  }
  player->PickWeapon(weapon);
  player->SwitchWeaponTo(weapon->SlotIndex(), whenPickingWillFinish);
  _gameMode->ProcessWeaponPickingEvent(player, *weapon);
}
