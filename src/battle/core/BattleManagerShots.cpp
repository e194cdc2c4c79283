/*
 * Applies shots, impacts, health updates and knife launches to the players and battle units they
 * concern, with the effects and sounds that go with them. PlayerShot walks through the targets of
 * a shot and sends each by its kind to ShotBattleUnit, ShotMe or ShotEnemy, and afterwards shows
 * the shot itself for its shooter. Damage is taken from the target data and not worked out here.
 * Players are found by actor number, and an event for an unknown one has no effect on the battle.
 */
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/sounds/BattleSounds.h"
#include "battle/units/BattleUnitsManager.h"
#include "battle/weapons/Shot.h"
#include "data/OptionsManager.h"
#include "engine/core/Log.h"
#include "foundation/SoundManager.h"
#include "platform/android/VibrationControllerWrapper.h"

void BattleManager::PlayerShot(int actorID, const Shot& shot) {
  // Actor numbers are cut to one byte for the lookup, so they have to stay within 0 to 255: 259
  // would find actor 3.
  const BattlePlayerRef shooter = GetPlayer(static_cast<std::uint8_t>(actorID));
  if (!shooter) {
    return;
  }
  for (const ShotTarget& target : shot.GetTargets()) {
    // Unit ids and actor ids are separate numberings, so the kind has to be checked before
    // TargetID is used. A target of another kind is passed over.
    if (target.TargetType == ShotTargetType::BATTLE_UNIT) {
      ShotBattleUnit(shooter->CombatUnit(), target);
    } else if (target.TargetType == ShotTargetType::PLAYER && IsLocalActor(target.TargetID)) {
      ShotMe(shooter, target, shot.HitPoint, shot.WeaponType);
    } else if (target.TargetType == ShotTargetType::PLAYER) {
      ShotEnemy(shooter, target, shot.HitPoint, shot.WeaponType);
    }
  }
  // This runs once for the shot, however many targets it had, and also when it had none. The
  // effect is drawn here for other shooters; the local player handles his own in OnShot.
  if (shooter->IsLocalPlayer()) {
    _localPlayer->OnShot(shot.WeaponType);
  } else {
    BattleEffectManager::Instance().ShotEffect(shot, shooter.As<ThirdLookBattlePlayer>(),
                                               shooter->GetWeaponByType(shot.WeaponType));
  }
  OnPlayerMadeShot(shooter, shot.WeaponType);
}

void BattleManager::ShotMe(const BattlePlayerRef& shooter, const IShotTarget& target, const engine::Vec3& hitPoint,
                           WeaponType weaponType) {
  // Total damage of 0 ends it here, without event, effect, sound or vibration. HitThirdLookPlayer
  // keeps the same limit for other players.
  if (target.TotalDamage() < 1) {
    return;
  }
  OnLocalPlayerHitByEnemy(shooter, _localPlayer, shooter->Owner(), weaponType);
  ShowHitOnMe(target, hitPoint);
  _localPlayer->Hit(*shooter, target, weaponType);
  // Vibration is kept for the two explosive weapon types and comes after the hit has been applied.
  if (weaponType == WeaponType::GRENADE || weaponType == WeaponType::ROCKET_LAUNCHER) {
    VibrateOnBlast();
  }
}

void BattleManager::ShowHitOnMe(const IShotTarget& target, const engine::Vec3& hitPoint) const {
  SoundManager::Instance().PlayEffect(_localPlayer->Audio(),
                                      BattleEventSounds::GetSoundByType(BattleEventTypes::GetHit));
  BattleEffectManager::Instance().HitEffect(hitPoint, DamageSoundInfo(_localPlayer, target.TotalDamage()),
                                            _localPlayer);
}

void BattleManager::VibrateOnBlast() {
  if (OptionsManager::EnableVibration()) {
    VibrationControllerWrapper::Instance().Vibrate(250, 250);
  }
}

void BattleManager::ShotEnemy(const BattlePlayerRef& shooter, const IShotTarget& target, const engine::Vec3& hitPoint,
                              WeaponType) {
  // The hit is applied for any shooter, but the confirming sound and event are for the local one.
  // The order of the two conditions matters: HitThirdLookPlayer must run even when somebody else
  // fired.
  if (HitThirdLookPlayer(shooter, target, hitPoint, true) && shooter->IsLocalPlayer()) {
    SoundManager::Instance().PlayEventFromConfig(_localPlayer->Audio(), BattleSoundEventType::HitEnemy);
    OnLocalPlayerHitEnemy();
  }
}

bool BattleManager::HitThirdLookPlayer(const BattlePlayerRef& shooter, const IShotTarget& target,
                                       const engine::Vec3& hitPoint, bool playHitSound) {
  const ThirdLookRef player = FindThirdLookPlayer(target.TargetID);
  // False means that nothing was applied, either because the actor is not among the third look
  // players or because the damage is below 1. ShotEnemy depends on this to keep quiet about hits
  // without damage.
  if (!player || target.TotalDamage() < 1) {
    return false;
  }
  BattleEffectManager::Instance().HitThirdLookEffect(hitPoint, static_cast<PlayerHitZone>(target.HitZone),
                                                     DamageSoundInfo(player, target.TotalDamage()), shooter, player,
                                                     playHitSound);
  player->Hit(target);
  return true;
}

void BattleManager::ShotBattleUnit(const engine::Ref<Battle::BaseCombatUnit>& shooter, const IShotTarget& target) {
  const BattleUnitPtr unit = _battleUnitsManager->GetBattleUnit(target.TargetID);
  // The cast gives null both for a unit that no longer exists and for one that cannot take damage,
  // so both are ignored by the same test.
  if (auto* damageable = dynamic_cast<IDamageableBattleUnit*>(unit.get())) {
    // Both amounts are narrowed to 16 bits and must not exceed 32767.
    damageable->ApplyDamage(static_cast<std::int16_t>(target.HealthDamage),
                            static_cast<std::int16_t>(target.EnergyDamage), shooter);
  }
}

void BattleManager::PlayerImpact(std::uint8_t targetActorID, ImpactType type, std::int16_t healthDamage,
                                 std::int16_t energyDamage, std::uint8_t value) {
  if (const BattlePlayerRef player = GetPlayer(targetActorID)) {
    player->ImpactUpdate(type, healthDamage, energyDamage, value);
  }
}

void BattleManager::UpdatePlayerEnergy(std::uint8_t actorID, std::optional<int> health, std::optional<int> maxHealth,
                                       std::optional<int> armor, std::optional<int> maxArmor) {
  // Values that are absent are handed on as empty and not as zero, so UpdateHealth can tell the
  // two apart.
  if (const BattlePlayerRef player = GetPlayer(actorID)) {
    player->UpdateHealth(health, maxHealth, armor, maxArmor);
  }
}

void BattleManager::LaunchKnife(int launcherID) {
  if (const BattlePlayerRef player = GetPlayer(static_cast<std::uint8_t>(launcherID))) {
    player->LaunchKnife();
  } else {
    engine::Log::Error("BattleManager.LaunchKnife Unknown player");
  }
}
