/*
 * Keeps a rung on a ladder of weapons for each player and counts the kills made on it. The
 * constructor reads the ladder from the server's config and subscribes to three events of the
 * battle manager, which Clean takes off again. Being added, spawning, picking a weapon and killing
 * all go through RungOf, which puts a player without a rung on the first one. Kills only raise a
 * counter; the rung itself changes when ProcessWeaponPickingEvent brings a weapon.
 */
#include "battle/core/modes/GunGameMode.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/preloading/PreloadingControllersManager.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/catalogue/Weapon.h"
#include "data/config/BattleServerConfigsController.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

using GameLogic::Config::BattleServerConfigsController;
using GameLogic::Config::GameModeConfigs;

using engine::Log;

std::string GunGameMode::CurrentWeaponData::ToText() const {
  return Format("[CurrentWeaponData] GunGameWeaponIndex={0}, CurrentKillsCount={1}, KillsToChangeWpn={2}",
                GunGameWeaponIndex, CurrentKillsCount, KillsToChangeWpn);
}

GunGameMode::GunGameMode(const engine::Ref<BattleManager>& battleMngr,
                         const engine::Ref<BattleNetworkManager>& battleNetMngr)
    : DeathmatchMode(battleMngr, battleNetMngr) {
  // Without a config both lists stay empty. CreateWeaponData then gives none for any index and
  // RungOf gives null, which the handlers take as nothing to do.
  if (const auto& config =
          BattleServerConfigsController::GameModeConfigs().GetConfig<GameModeConfigs::GunGameModeConfig>()) {
    _weaponIDs = config->WeaponsIDs.value_or(std::vector<std::int16_t>());
    _killsToChangeWpn = config->KillsToChangeWeapon.value_or(std::vector<std::uint8_t>());
  } else {
    Log::Error("[GunGameMode.ctor] The server has sent no ladder of weapons");
  }
  if (_weaponIDs.size() != _killsToChangeWpn.size()) {
    Log::Error(
        Format("[GunGameMode.InitializationData] WeaponsArray and KillsToChangeWeapon array lengths are different, but "
               "must has the same size! WeaponsArray.Length={0}, KillsToChangeWeapon.Length={1}",
               _weaponIDs.size(), _killsToChangeWpn.size()));
    // Both lists are read with the same index, so they must be equally long. With 5 weapons and 3
    // counts the last two weapons get 0; with 3 weapons and 5 counts the last two counts are cut
    // off.
    _killsToChangeWpn.resize(_weaponIDs.size());
  }
  // Each Add here needs its Remove in Clean, with the same handler.
  battleMngr->OnPlayerInited.Add(this, &GunGameMode::OnPlayerHasBeenAdded);
  battleMngr->OnSpawnPlayer.Add(this, &GunGameMode::OnPlayerHasBeenSpawned);
  battleMngr->OnPlayerKilled.Add(this, &GunGameMode::OnPlayerHasBeenKilled);
}

void GunGameMode::Clean() {
  _battleMngr->OnPlayerInited.Remove(this, &GunGameMode::OnPlayerHasBeenAdded);
  _battleMngr->OnSpawnPlayer.Remove(this, &GunGameMode::OnPlayerHasBeenSpawned);
  _battleMngr->OnPlayerKilled.Remove(this, &GunGameMode::OnPlayerHasBeenKilled);
}

// ---- the ladder

std::optional<GunGameMode::CurrentWeaponData> GunGameMode::CreateWeaponData(int wpnIndex) const {
  // With 3 weapons the indices 0 to 2 pass; on an empty ladder even 0 fails. std::ssize is signed,
  // so the index is compared without turning unsigned.
  if (wpnIndex < 0 || wpnIndex >= std::ssize(_weaponIDs)) {
    return {};
  }
  return CurrentWeaponData{static_cast<std::uint8_t>(wpnIndex), _weaponIDs[wpnIndex], 0, _killsToChangeWpn[wpnIndex]};
}

// try_emplace leaves an existing rung alone, so repeated calls never reset a player's progress.
// The pointer leads into the map and stays valid when others are added, but not once this player's
// entry is erased.
GunGameMode::CurrentWeaponData* GunGameMode::RungOf(const BattlePlayerRef& player) {
  const std::optional<CurrentWeaponData> first = CreateFirstWeaponData();
  return first ? &_rungs.try_emplace(player->ActorID(), *first).first->second : nullptr;
}

void GunGameMode::OnPlayerHasBeenAdded(const BattlePlayerRef& player) {
  // A newcomer may get the actor number of one who has left.
  _rungs.erase(player->ActorID());
  // Called for its side effect: the entry just erased is made anew on the first rung, with 0
  // kills.
  RungOf(player);
}

void GunGameMode::OnPlayerHasBeenSpawned(const BattlePlayerRef& player, bool success) {
  // Fills in a rung only if the player has none; a respawn keeps rung and kills.
  if (success) {
    RungOf(player);
  }
}

void GunGameMode::ProcessWeaponPickingEvent(const BattlePlayerRef& player, const BattleWeapon& weapon) {
  CurrentWeaponData* rung = RungOf(player);
  // Null means that the ladder is empty. Past this check the first rung exists, so the result of
  // CreateFirstWeaponData can be dereferenced below.
  if (rung == nullptr) {
    return;
  }
  // The rung follows from the weapon's id, not from counting up by one. On a ladder of 7, 12, 30 a
  // picked 30 leads to index 2 from any rung, and a picked 7 back to index 0.
  const auto found = std::ranges::find(_weaponIDs, weapon.WeaponID());
  if (found == _weaponIDs.end()) {
    Log::Error(Format("[GunGameMode.PickupWeapon] Can't find weapon with id '{0}'! First weapon will be used!",
                      weapon.WeaponID()));
    *rung = *CreateFirstWeaponData();
  } else {
    // Must come before the rung is overwritten, since the rung still holds the id of the old
    // weapon.
    TakeAwayWeapon(player, rung->WeaponID, weapon);
    *rung = *CreateWeaponData(static_cast<int>(found - _weaponIDs.begin()));
  }
  // The new rung starts with 0 kills, but OnPlayerKillsChanged isn't raised for that; a display of
  // the count has to reset on this event.
  if (player->IsLocalPlayer()) {
    OnPlayerWpnDataChanged(rung->GunGameWeaponIndex, static_cast<int>(_weaponIDs.size()));
  }
}

void GunGameMode::TakeAwayWeapon(const BattlePlayerRef& player, std::int16_t weaponID,
                                 const BattleWeapon& successor) const {
  const std::shared_ptr<Weapon> weapon = ShopManager::Find(ShopManager::Instance().Weapons(), weaponID);
  if (weapon == nullptr || !player->WeaponController()) {
    return;
  }
  // The catalogue counts slots from 1. A successor in the same slot has replaced it already, and a blade stays.
  const int slot = weapon->Slot() - 1;
  // An old weapon with catalogue slot 2 has index 1 and is removed when the successor sits at
  // index 0, unless index 1 is the knife's.
  if (slot != successor.SlotIndex() && slot != BaseWeaponController::KNIFE_SLOT) {
    player->WeaponController()->RemoveSlot(slot);
  }
}

void GunGameMode::OnPlayerHasBeenKilled(const BattlePlayerRef& killer, const BattlePlayerRef& victim,
                                        KillerType killerType, std::optional<std::uint8_t>) {
  if (killerType != KillerType::Weapon || !killer) {
    return;
  }
  if (killer == victim) {
    Log::Error("[OnPlayerHasBeenKilled] SUICIDE!");
    return;
  }
  // What counts is the weapon in hand now, not the one that fired. A living killer who has
  // switched away from his rung's weapon, or who has no weapon controller, gets nothing.
  CurrentWeaponData* rung = RungOf(killer);
  const engine::Ref<BaseWeaponController> weapons = killer->WeaponController();
  const std::shared_ptr<BattleWeapon> inHand = weapons ? weapons->CurrentWeapon() : nullptr;
  // A killer who has died meanwhile holds nothing, and is believed.
  if (rung == nullptr || !(inHand != nullptr ? inHand->WeaponID() == rung->WeaponID : killer->IsDead())) {
    return;
  }
  // Not compared with KillsToChangeWpn, so the count can pass it until the next weapon is picked.
  ++rung->CurrentKillsCount;
  if (killer->IsLocalPlayer()) {
    OnPlayerKillsChanged(rung->CurrentKillsCount);
  }
}

// ---- the rules

bool GunGameMode::CanChangeWeapon(const BattlePlayerRef& player,
                                  const std::shared_ptr<BattleWeapon>& wpnToChange) const {
  const auto refuse = [&player](const char* reason) {
    Log::Error(
        Format("[GunGameMode.CanChangeWeapon] Can't change weapon for '{0}', because {1}!", player->UserID(), reason));
    return false;
  };
  if (!player->WeaponController()) {
    return refuse("its WeaponController is null");
  }
  if (wpnToChange == nullptr) {
    return refuse("wpnToChange is null");
  }
  // Asked before the rung is looked up, so a knife is allowed even to a player who has no entry.
  if (wpnToChange->IsColdWeapon()) {
    return true;
  }
  if (!_rungs.contains(player->ActorID())) {
    return refuse("can't find his data");
  }
  // Compares slots and not weapon ids: the wanted weapon passes if it belongs to the slot that the
  // controller names as current.
  return wpnToChange->SlotIndex() == player->WeaponController()->CurrentWeaponIndex();
}

bool GunGameMode::CanSendSpawnRequest() const {
  const bool isLoaded = PreloadingControllersManager::Instance().GunGamePreloadingCtrl().IsAllNecessaryItemsIsLoaded();
  if (!isLoaded) {
    Log::Error("[GunGameMode.CanSendSpawnRequest] Need resources is not ready yet for gun game mode, skip spawn");
  }
  return isLoaded;
}

bool GunGameMode::CanUseGrenades(const BattleGrenade& grenade) const {
  return grenade.Slot() == GrenadeSlotNumber::Tactical;
}
