/*
 * Connects the battle units with the network in both directions. What this client's units do goes
 * to the server through the four callbacks that UnitsCreationData hands to the units factory, and
 * what the server reports is applied to _battleUnitsManager. Hits from shots and blows both pass
 * through BattleUnitHitTarget, which sorts them by target: another unit, the local player or a
 * third player. UpdateTargets follows when a unit is added, destroyed, removed or blows up, but
 * not when it moves or shoots.
 */
#include <functional>

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/units/BattleUnitShotData.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/units/BattleUnitsManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace {

// None for a unit that is no grenade.
std::optional<GrenadeType> GrenadeTypeOf(const BattleUnitBase& unit) {
  // The pointer form of the cast gives null for other units instead of throwing. Returning none,
  // not GrenadeType::None, lets each caller choose its own default: MarksHits takes None,
  // ProcessBattleUnitBlowTargets takes Explosive.
  const auto* grenade = dynamic_cast<const IGrenadeBattleUnit*>(&unit);
  return grenade != nullptr ? std::optional(grenade->GrenadeType()) : std::nullopt;
}

// Whether the crosshair tells its owner of a hit.
bool MarksHits(const BattleUnitBase& unit) {
  // A rocket marks hits by its unit type, and a grenade does unless it is smoke. A unit that is
  // neither falls back to None and marks nothing.
  const GrenadeType grenade = GrenadeTypeOf(unit).value_or(GrenadeType::None);
  return unit.Type() == BattleUnitType::Rocket || (grenade != GrenadeType::None && grenade != GrenadeType::Smoke);
}

}  // namespace

// InitCopterData and InitLocalPlayer have to run first, since their splines and player are passed
// on here. Each call starts a new manager, and units held by an earlier one are not carried over.
void BattleManager::CreateBattleUnitsManager() {
  _battleUnitsManager = std::make_shared<::BattleUnitsManager>(
      std::make_shared<BattleUnitsFactory>(UnitsCreationData()), _gameMode, *this, _gameRoot, _localPlayer, *this);
}

BattleUnitsCreationData BattleManager::UnitsCreationData() {
  // The values are matched by position, so their order has to follow the fields of
  // BattleUnitsCreationData. The callbacks hold a plain pointer to this manager, which must
  // outlive whatever may still call them.
  return {_helicopterWay,
          _helicopterLoop,
          std::bind_front(&BattleManager::OnBattleUnitChangedPositionOrRotation, this),
          std::bind_front(&BattleManager::OnBattleUnitMadeShot, this),
          std::bind_front(&BattleManager::OnBattleUnitMadeBlow, this),
          std::bind_front(&BattleManager::OnBattleUnitSelfDestroying, this)};
}

// ---- what the units of this client report

void BattleManager::OnBattleUnitChangedPositionOrRotation(BattleUnitBase& unit,
                                                          const std::optional<engine::Vec3>& position,
                                                          const std::optional<engine::Vec3>& rotation) {
  // Whether the message went out is not looked at, here or in the three handlers below, so a
  // report that can't be sent is not repeated from here.
  _battleNetMngr->SendBattleUnitMove(unit.UnitID(), position, rotation);
}

void BattleManager::OnBattleUnitMadeShot(BattleUnitBase& unit, const BattleUnitShotData& shotData) {
  _battleNetMngr->SendBattleUnitShot(unit.UnitID(), shotData);
}

void BattleManager::OnBattleUnitMadeBlow(BattleUnitBase& unit, const engine::Vec3& blowPoint,
                                         const std::vector<BattleUnitShotTarget>& blowTargets) {
  _battleNetMngr->SendBattleUnitBlow(unit.UnitID(), blowPoint, blowTargets);
}

void BattleManager::OnBattleUnitSelfDestroying(BattleUnitBase& unit) {
  _battleNetMngr->SendBattleUnitSelfDestroying(unit.UnitID());
}

// ---- what the server says about any unit

void BattleManager::AddBattleUnit(std::uint8_t ownerActorID, const BattleUnitData& buData) {
  const BattlePlayerRef owner = GetPlayer(ownerActorID);
  // The unit is null when the owner is unknown or when Add returns none; then neither the targets
  // nor the listeners hear of it.
  if (const BattleUnitPtr unit = owner ? _battleUnitsManager->Add(owner, buData) : nullptr) {
    UpdateTargets();
    OnBattleUnitHasBeenAdded(owner, unit);
  }
}

void BattleManager::DestroyBattleUnit(std::uint8_t unitID, DestroyReason reason) {
  // Listeners are told while the unit can still be looked up. Destroy is called even for an
  // unknown ID, only without the event.
  if (const BattleUnitPtr unit = _battleUnitsManager->GetBattleUnit(unitID)) {
    OnBattleUnitHasBeenDestroyed(unit);
  }
  _battleUnitsManager->Destroy(unitID, reason);
  UpdateTargets();
}

void BattleManager::RemoveBattleUnit(std::uint8_t unitID) {
  // The same order as in DestroyBattleUnit: the event first, while the unit is still registered,
  // then the removal.
  if (const BattleUnitPtr unit = _battleUnitsManager->GetBattleUnit(unitID)) {
    OnBattleUnitHasBeenRemoved(unit);
  }
  _battleUnitsManager->Remove(unitID);
  UpdateTargets();
}

void BattleManager::ProcessBattleUnitMovement(std::uint8_t unitID, const NetworkTransformData& transform) {
  _battleUnitsManager->ProcessNewPositionAndRotation(unitID, transform);
}

void BattleManager::ProcessBattleUnitShotTarget(std::uint8_t unitID,
                                                const std::optional<BattleUnitShotTarget>& shotTarget,
                                                const BattleUnitShotData& shotData) {
  const BattleUnitPtr unit = _battleUnitsManager->GetBattleUnit(unitID);
  // The cast of a null pointer gives null, so this one test covers both an unknown unit and an
  // unarmed one. An owner that is found therefore proves that unit is not null, which the
  // dereference below relies on.
  const BattlePlayerRef owner =
      dynamic_cast<IWeaponBattleUnit*>(unit.get()) != nullptr ? GetPlayer(unit->OwnerActorID()) : nullptr;
  if (!owner) {
    return;
  }
  _battleUnitsManager->ProcessShootingData(unitID, shotData);
  if (shotTarget) {
    // A direct shot always asks for the hit sound; only blows make it depend on the kind of
    // grenade.
    BattleUnitHitTarget(*unit, owner, *shotTarget, shotData.HitPoint, true);
  }
}

void BattleManager::ProcessBattleUnitBlowTargets(std::uint8_t unitID,
                                                 const std::optional<std::vector<BattleUnitShotTarget>>& targets,
                                                 const engine::Vec3& blowPos, std::optional<int> nextTimeToBlow) {
  const BattleUnitPtr unit = _battleUnitsManager->GetBattleUnit(unitID);
  if (unit == nullptr) {
    engine::Log::Error(
        Format("[BattleManager.ProcessBattleUnitMadeBlowEvent] Can't find battle unit. unitID={0}.", unitID));
    return;
  }
  const BattlePlayerRef owner = GetPlayer(unit->OwnerActorID());
  // Only the hits need a list of targets, an owner and a blowable unit. The blow itself is
  // processed below in any case.
  if (targets && owner && dynamic_cast<IBlowableBattleUnit*>(unit.get()) != nullptr) {
    // A unit that is no grenade counts as explosive here, so a rocket's blow sounds on its targets
    // while that of a smoke grenade does not.
    const bool playHitSound = GrenadeTypeOf(*unit).value_or(GrenadeType::Explosive) == GrenadeType::Explosive;
    for (const BattleUnitShotTarget& target : *targets) {
      BattleUnitHitTarget(*unit, owner, target, blowPos, playHitSound);
    }
  }
  _battleUnitsManager->ProcessBlowingData(unitID, blowPos, nextTimeToBlow);
  UpdateTargets();
}

// ---- hits

void BattleManager::BattleUnitHitTarget(BattleUnitBase& unit, const BattlePlayerRef& unitOwner,
                                        const BattleUnitShotTarget& target, const engine::Vec3& hitPoint,
                                        bool playHitSound) {
  // A target of any type other than these two is ignored.
  if (target.TargetType == ShotTargetType::BATTLE_UNIT) {
    ShotBattleUnit(unit.BattleUnitView(), target);
  } else if (target.TargetType == ShotTargetType::PLAYER && IsLocalActor(target.TargetID)) {
    BattleUnitHitLocalPlayer(unit, unitOwner, target, hitPoint);
  } else if (target.TargetType == ShotTargetType::PLAYER) {
    BattleUnitHitThirdPlayer(unit, unitOwner, target, hitPoint, playHitSound);
  }
}

void BattleManager::BattleUnitHitLocalPlayer(BattleUnitBase& unit, const BattlePlayerRef& unitOwner,
                                             const BattleUnitShotTarget& target, const engine::Vec3& hitPoint) {
  // A hit without damage leaves no trace at all: no effect, no event and no call of Hit.
  if (target.TotalDamage() < 1) {
    return;
  }
  const auto* armed = dynamic_cast<const IWeaponBattleUnit*>(&unit);
  const std::optional<GrenadeType> grenade = GrenadeTypeOf(unit);
  // An armed unit's own weapon type comes first, then GRENADE for any grenade, and NONE for the
  // rest.
  const WeaponType weaponType = armed != nullptr ? armed->WpnType() : grenade ? WeaponType::GRENADE : WeaponType::NONE;
  // An empty optional equals no grenade type, so a unit that is no grenade gets no camera effect
  // here, yet it passes the next test and counts as a blow.
  if (grenade == GrenadeType::Explosive) {
    BattleEffectManager::Instance().ExplosionCameraEffect(weaponType, unit.CurrentPosition());
  }
  // Fire, gas and the like hurt without a blow.
  if (!grenade || grenade == GrenadeType::Explosive) {
    // The hit is traced to the unit's own object only if the unit is armed, lets its victim track
    // it and has a view. Otherwise it is traced to the unit's owner.
    const bool isTracked = armed != nullptr && armed->CanVictimTrackThisUnitPosition() && unit.BattleUnitView();
    OnLocalPlayerHitByEnemy(unitOwner, _localPlayer, isTracked ? unit.BattleUnitView()->Owner() : unitOwner->Owner(),
                            weaponType);
    ShowHitOnMe(target, hitPoint);
  }
  // Tests whether there is a grenade type, not which one, so gas or fire vibrates too although it
  // raised no hit event above.
  if (grenade || weaponType == WeaponType::ROCKET_LAUNCHER) {
    VibrateOnBlast();
  }
  // Comes last, so the events and effects above run before this hit is applied to the player.
  _localPlayer->Hit(*unitOwner, target, weaponType);
}

void BattleManager::BattleUnitHitThirdPlayer(BattleUnitBase& unit, const BattlePlayerRef& unitOwner,
                                             const BattleUnitShotTarget& target, const engine::Vec3& hitPoint,
                                             bool playHitSound) {
  // HitThirdLookPlayer carries out the hit and so has to stay first: placed behind the other
  // tests, it would be skipped for hits by other players' units.
  if (HitThirdLookPlayer(unitOwner, target, hitPoint, playHitSound) && unitOwner->IsLocalPlayer() && MarksHits(unit)) {
    OnLocalPlayerHitEnemy();
  }
}
