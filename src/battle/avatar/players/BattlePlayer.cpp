/*
 * Holds a player's state in a battle and works the controllers for weapons, grenades, boosters,
 * killstreaks and impacts. InitIdentity fills in who the player is and leaves it dead;
 * InitEquipment hands the kit to the controllers, which have to be set by then, except that for
 * grenades. ReadSpawnPoint, Arm and StartLife are parts of a spawn, EndLife hides what a life has
 * shown, and ReleaseEquipment cleans up. New health and energy values go through ChangeHealth and
 * ChangeEnergy, which tell the listeners.
 */
#include "battle/avatar/players/BattlePlayer.h"

#include "battle/avatar/appearance/RimSettings.h"
#include "battle/core/BattleManager.h"
#include "battle/core/movement/NetworkTransform.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/combat/BaseThirdLookCombatUnit.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/units/killstreaks/WeaponKillstreaks.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/WeaponServices.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/config/Configuration.h"
#include "engine/text/Format.h"

namespace Battle {

// Without actor info the health, team and profile fields keep their old values, but the player
// still becomes dead and gets its actor number.
template <class Unit>
void BattlePlayer<Unit>::InitIdentity(std::uint8_t actorNr, const PlayerData& playerData) {
  _userID = playerData.AuthID;
  _userName = playerData.UserName;
  if (const auto& info = playerData.ActorInfo) {
    ChangeHealth(info->Health, true, false);
    ChangeEnergy(info->Energy, true, false);
    this->SetTeam(info->Team);
    _clanId = info->ClanId;
    _clanTag = info->ClanTag;
    _cardId = info->CardId;
    _flagId = info->FlagId;
    _medal1 = info->Medal1;
    _medal2 = info->Medal2;
    _league = info->League;
    _level = info->Level;
  }
  this->SetIsDead(true);
  _actorID = actorNr;
  _isDominator = false;
  _motionState.ResetState();
}

// The maximum is set before the event goes out, so a listener reads a matching pair. The value is
// stored as given, without a clamp.
template <class Unit>
void BattlePlayer<Unit>::ChangeHealth(int hp, bool useAsMaxValue, bool changedByDamage) {
  _health = hp;
  if (useAsMaxValue) {
    _maxHealth = hp;
  }
  this->DispatchOnHealthHasBeenChanged(changedByDamage);
}

template <class Unit>
void BattlePlayer<Unit>::ChangeEnergy(int energy, bool useAsMaxValue, bool changedByDamage) {
  _armor = energy;
  if (useAsMaxValue) {
    _maxArmor = energy;
  }
  this->DispatchOnEnergyHasBeenChanged(changedByDamage);
}

template <class Unit>
void BattlePlayer<Unit>::UpdateHealth(std::optional<int> health, std::optional<int> maxHealth, std::optional<int> armor,
                                      std::optional<int> maxArmor) {
  // Maxima go first, so that the events raised below already see them. A new maximum alone raises
  // no event.
  _maxHealth = maxHealth.value_or(_maxHealth);
  _maxArmor = maxArmor.value_or(_maxArmor);
  if (health) {
    ChangeHealth(*health, false, false);
  }
  if (armor) {
    ChangeEnergy(*armor, false, false);
  }
}

template <class Unit>
void BattlePlayer<Unit>::TakeDamage(int healthDamage, int energyDamage) {
  ChangeHealth(_health - healthDamage, false, true);
  ChangeEnergy(_armor - energyDamage, false, true);
}

template <class Unit>
void BattlePlayer<Unit>::ImpactUpdate(ImpactType type, std::int16_t healthDamage, std::int16_t energyDamage,
                                      std::uint8_t value) {
  if (_impactController) {
    _impactController->UpdateEffect(type, value);
  }
  TakeDamage(healthDamage, energyDamage);
}

// ---- equipment

template <class Unit>
IBattlePlayer::WeaponRef BattlePlayer<Unit>::CurrentWeapon() const {
  return _weaponCtrl ? _weaponCtrl->CurrentWeapon() : nullptr;
}

template <class Unit>
engine::Ref<BaseWeaponViewController> BattlePlayer<Unit>::CurrentWeaponView() const {
  const WeaponRef weapon = CurrentWeapon();
  return weapon ? weapon->WeaponView() : nullptr;
}

// The weapon is looked up when the returned function runs, not when it is made, so a switch in
// between counts. The function holds a bare pointer to this player, which has to outlive it; the
// callback may get null.
template <class Unit>
std::function<void()> BattlePlayer<Unit>::WithCurrentWeapon(WeaponCallback onDone) const {
  return [this, onDone = std::move(onDone)] {
    if (onDone) {
      onDone(CurrentWeapon());
    }
  };
}

template <class Unit>
IBattlePlayer::WeaponRef BattlePlayer<Unit>::GetOwnOrKillstreakWeapon(WeaponType weaponType,
                                                                      KillStreakType killstreak) const {
  // The player's own weapon of that type wins; a killstreak's is the fallback, and null means
  // neither.
  if (WeaponRef own = _weaponCtrl->GetWeaponByType(weaponType)) {
    return own;
  }
  const auto running = _killstreakCtrl ? _killstreakCtrl->GetWeaponKillstreak(killstreak, true) : nullptr;
  return running ? running->KillstreakWeapon() : nullptr;
}

template <class Unit>
void BattlePlayer<Unit>::InitEquipment(const KitData& kit) {
  const engine::Ref<IBattlePlayer> self(this);
  _weaponCtrl->InitWeaponInstances(self, kit.Weapons, {*_battleMngr, *_relationships, *_battleMngr});
  if (_grenadesCtrl) {
    _grenadesCtrl->InitGrenadesData(self, kit.Grenades, *_battleMngr);
  }
  _boosterCtrl->Init(self, kit.Boosters);
  _killstreakCtrl->InitUserKillstreaksData(kit.UserKillstreaksData, self);
}

// Each controller is checked, as ReleaseEquipment may have dropped some of them before.
template <class Unit>
void BattlePlayer<Unit>::EndLife() {
  _hasBomb = false;
  this->SetIsDead(true);
  if (_weaponCtrl) {
    _weaponCtrl->Hide();
  }
  if (_boosterCtrl) {
    _boosterCtrl->Hide();
  }
  if (_killstreakCtrl) {
    _killstreakCtrl->ProcessOwnerHiding();
  }
  // No frame of a battle that is over would end them.
  if (_impactController) {
    _impactController->DisableController();
  }
}

template <class Unit>
void BattlePlayer<Unit>::ReleaseEquipment() {
  // The member is emptied before the cleaning, so code called from there finds no grenades
  // controller here.
  if (const auto grenades = std::exchange(_grenadesCtrl, nullptr)) {
    grenades->CleanGrenades();
  }
  if (_killstreakCtrl) {
    _killstreakCtrl->ResetController();
    _killstreakCtrl = nullptr;
  }
  _impactController = nullptr;
  if (_boosterCtrl) {
    _boosterCtrl->Clean();
  }
  _impactEffectModification = nullptr;
}

// ---- the steps of a spawn

template <class Unit>
NetworkTransform BattlePlayer<Unit>::ReadSpawnPoint(const SpawnData& spawnData) {
  // A spawn without a transform and one whose transform can't be read both end in the throw below.
  const auto point = spawnData.Transform ? NetworkTransform::FromHashtable(*spawnData.Transform) : std::nullopt;
  if (!point) {
    throw engine::InvalidOperation("The spawn names no place");
  }
  return *point;
}

template <class Unit>
void BattlePlayer<Unit>::Arm() {
  try {
    // Weapons come first: the grenade views take their target, container and layer from the weapon
    // controller.
    _weaponCtrl->Spawn(_audio);
    if (_grenadesCtrl) {
      _grenadesCtrl->Init(*_battleMngr, *_battleNetMngr);
      _grenadesCtrl->InitGrenadesViews(_weaponCtrl->GrenadeTarget(), _weaponCtrl->RightWeaponContainer(),
                                       _weaponCtrl->GetWeaponLayer(), _audio);
    }
    if (!_weaponCtrl->IsValid()) {
      throw engine::InvalidOperation(Format("JXR-1212 invalid weapon restoration AuthID: {0}", _userID));
    }
  } catch (...) {
    // A failed arming leaves the player dead, and the caller still gets the original exception.
    this->SetIsDead(true);
    throw;
  }
}

template <class Unit>
void BattlePlayer<Unit>::StartLife(const SpawnData& spawnData) {
  _boosterCtrl->Spawn();
  _killstreakCtrl->InitKillstreakViews();
  _impactEffectModification = nullptr;

  engine::Object& body = Owner();
  // The animator stays on the body between lives, so it is added once and then only started anew.
  const engine::Ref<RespawnShaderAnimator> blink = body.Get<RespawnShaderAnimator>();
  (blink ? blink : body.Add<RespawnShaderAnimator>())->Init(static_cast<float>(Configuration::RespawnDelay()));

  // The value becomes the new maximum: a spawn with 80 makes it 80, and a later one without health
  // gives 80 again unless the maximum has changed in between.
  ChangeHealth(spawnData.Health.value_or(_maxHealth), true, false);
  ChangeEnergy(spawnData.Energy.value_or(_maxArmor), true, false);
}

// Falls back to the first weapon slot if the wanted one isn't there. The result is narrowed to a
// byte, so slots have to stay within 0 to 255.
template <class Unit>
std::uint8_t BattlePlayer<Unit>::SlotToSpawnWith(int defaultWpnIndex) const {
  return static_cast<std::uint8_t>(_weaponCtrl->HasSlot(defaultWpnIndex) ? defaultWpnIndex
                                                                         : _weaponCtrl->GetFirstWeaponSlot());
}

// The template bodies live in this source file, so a further kind of unit needs its own line here
// to link.
template class BattlePlayer<BaseCombatUnit>;
template class BattlePlayer<BaseThirdLookCombatUnit>;

}  // namespace Battle
