/*
 * Shows and sounds a battle's shots, hits and explosions. A shot or hit is turned into an effect
 * key; Show takes that object from the pool, poses it and starts it, while decals and sounds go
 * through their own managers. The single instance is made on demand and lives until Clean. Init
 * has to come before the first shot that leaves a mark, since it makes the decal manager; without
 * its local player, explosions neither push nor shake.
 */
#include "battle/presentation/effects/BattleEffectManager.h"

#include "battle/avatar/control/MoveController.h"
#include "battle/avatar/control/SoldierController.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/GameGlobalRoutineHost.h"
#include "battle/presentation/effects/DecalManager.h"
#include "battle/presentation/effects/Tracers.h"
#include "battle/presentation/unit_effects/WhizzbangManager.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/BattleUnitShotData.h"
#include "battle/units/combat/BaseImpactEffect.h"
#include "battle/units/kinds/TurretGunView.h"
#include "battle/weapons/BattleWeapon.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "foundation/PoolWrapper.h"
#include "foundation/SoundManager.h"

using engine::Vec3;

namespace {

constexpr float DECAL_VISIBLE_TIME = 5;
constexpr int MAX_DECAL_COUNT = 10;
constexpr int PELLETS = 8;
constexpr float PELLET_SPREAD = 0.1f;  // of the distance
constexpr float SHAKE_RADIUS = 16;
constexpr float SHAKE_POWER = 8;
constexpr float SECONDS_BETWEEN_GROANS = 0.5f;

std::unique_ptr<BattleEffectManager> instance;

// Empty for a player: he bleeds when the server has counted the hit.
std::string GetSparkKey(const IShotTarget* target) {
  // The values are keys of the effect pool. A surface that isn't listed gets MachineGunSpark.
  static const std::map<WallHitZone, std::string> sparks = {{WallHitZone::METAL, "Metall_hit_2.0"},
                                                            {WallHitZone::WOOD, "Wood_hit_2.0"},
                                                            {WallHitZone::STONE, "Shtooco_hit_2.0"},
                                                            {WallHitZone::GRASS, "Grass_hit_2.0"},
                                                            {WallHitZone::GLASS, "Glass_hit_2.0"}};
  // A shot that hit nothing known has a null target and is treated as NONE, which ends in
  // MachineGunSpark.
  const ShotTargetType type = target ? target->TargetType : ShotTargetType::NONE;
  if (type == ShotTargetType::PLAYER) {
    return "";
  }
  // Only for these two kinds is HitZone read as a WallHitZone; for others the number may mean
  // something else.
  const bool hasSurface = type == ShotTargetType::WALLS || type == ShotTargetType::PLAYER_ITEM;
  const auto spark = hasSurface ? sparks.find(static_cast<WallHitZone>(target->HitZone)) : sparks.end();
  return spark == sparks.end() ? "MachineGunSpark" : spark->second;
}

void LogMissingEffect(const Shot& shot) {
  engine::Log::Info(Format("No Effect implementation for {0} launchMode: {1}", shot.WeaponType, shot.LaunchMode));
}

void KnifeEffect(const Shot& shot, Battle::IBattlePlayer& player) {
  // Other modes show nothing here and aren't logged as missing.
  if (shot.LaunchMode == LaunchModes::LAUNCH) {
    player.ColdArmWeaponLaunch();
  }
}

}  // namespace

// Armour and health count as one sum, and a missing value as 0. The target must not be null.
DamageSoundInfo::DamageSoundInfo(const engine::Ref<Battle::IBattlePlayer>& target, int overralDamageDeal)
    : DamageSoundInfo(target->Armor().value_or(0) + target->Health().value_or(0),
                      target->MaxArmor().value_or(0) + target->MaxHealth().value_or(0), overralDamageDeal) {}

// The current points are those before the damage. With 150 of 200 and a damage of 100 it goes from
// 75 to 25 percent, so the half mark is set; a further hit starts below 50 and doesn't set it
// again. overallPlayerDamagedPercent holds what is left, not what was lost.
DamageSoundInfo::DamageSoundInfo(int current, int maximum, int damage) : isfirstHit(current == maximum) {
  const auto percent = [maximum](int points) { return engine::ToInt(engine::Div<float>(points, maximum) * 100); };
  overallPlayerDamagedPercent = percent(current - damage);
  isHalfIndicatorMark = percent(current) >= 50 && overallPlayerDamagedPercent < 50;
}

// ---- life

BattleEffectManager::BattleEffectManager()
    : _randomGenerator(engine::Random::Range(0, std::numeric_limits<int>::max())) {}
// Defined here, where the managers are complete types, as unique_ptr needs for deleting them.
BattleEffectManager::~BattleEffectManager() = default;

BattleEffectManager& BattleEffectManager::Instance() {
  // After Clean this makes a new one, which has no decals, whizzbangs or local player until the
  // next Init.
  if (!instance) {
    instance = std::make_unique<BattleEffectManager>();
  }
  return *instance;
}
// Asks without creating one, as Instance would.
bool BattleEffectManager::HasInstance() {
  return instance != nullptr;
}

void BattleEffectManager::Init(const engine::Ref<GameGlobalRoutineHost>& routineHost,
                               const std::shared_ptr<BaseGameMode>& gameMode,
                               const engine::Ref<FirstLookBattlePlayer>& localPlayer) {
  _decalManager = std::make_unique<DecalManager>(routineHost, DECAL_VISIBLE_TIME, MAX_DECAL_COUNT);
  _whizzbangManager = std::make_unique<::WhizzbangManager>(gameMode, ::WhizzbangManager::PoolSizes());
  _localPlayer = localPlayer;
}

void BattleEffectManager::Clean() {
  // The decal manager exists only after Init, while Clean may also be called on an instance that
  // was merely asked for.
  if (_decalManager) {
    _decalManager->ClearDecals();
  }
  _weaponEffectsPool.Clean();
  // Destroys this very object, so no member may be touched after it, and references from Instance
  // are dead.
  instance.reset();
}

WhizzbangManager& BattleEffectManager::WhizzbangManager() const {
  if (!_whizzbangManager) {
    // An exception, since a reference can't say that there is none before Init.
    throw engine::NullReference("The effects of battle units exist only in a battle");
  }
  return *_whizzbangManager;
}

// The object still belongs to the pool and may go back by itself, so callers should use the
// reference at once and not keep it.
engine::Object& BattleEffectManager::Show(const std::string& key, const Vec3& position, const Vec3& direction) {
  const engine::Ref<WeaponsEffectsPool::BasePoolObject> effect = _weaponEffectsPool.GetFromPool(key, false);
  effect->Owner().SetPosition(position);
  // A zero vector has no direction to look along; the object then keeps the rotation it has.
  if (direction != Vec3::Zero()) {
    effect->Owner().SetRotation(engine::Quat::LookAlong(direction));
  }
  // Only after the posing, so that particles start at the new place and not where the effect was
  // last used.
  effect->Restore();
  return effect->Owner();
}

// ---- shots

void BattleEffectManager::ShotEffect(const Shot& shot, const engine::Ref<FirstLookBattlePlayer>& player,
                                     const std::shared_ptr<BattleWeapon>& weapon) {
  if (shot.WeaponType == WeaponType::ONE_HANDED_COLD_ARMS) {
    KnifeEffect(shot, *player);
  } else if (!BulletsEffect(shot, player, weapon)) {
    LogMissingEffect(shot);
  }
}

void BattleEffectManager::ShotEffect(const Shot& shot, const engine::Ref<ThirdLookBattlePlayer>& player,
                                     const std::shared_ptr<BattleWeapon>& weapon) {
  // Here the shooter is also told to play his own effect. The flamer is let through before
  // BulletsEffect is asked, as that knows no flamer and would have it logged as missing.
  if (shot.WeaponType == WeaponType::ONE_HANDED_COLD_ARMS) {
    KnifeEffect(shot, *player);
  } else if (shot.WeaponType == WeaponType::FLAMER || BulletsEffect(shot, player, weapon)) {
    player->OnPlayShotEffect();
  } else {
    LogMissingEffect(shot);
  }
}

// The result says whether the weapon type is one that fires bullets, not whether something was
// drawn: it is true even if the effect gave up for want of a weapon or view.
bool BattleEffectManager::BulletsEffect(const Shot& shot, const PlayerRef& shooter,
                                        const std::shared_ptr<BattleWeapon>& weapon) {
  switch (shot.WeaponType) {
    case WeaponType::HAND_GUN:
    case WeaponType::MACHINE_GUN:
    case WeaponType::GATLING_GUN:
    case WeaponType::SNIPER_RIFLE:
    case WeaponType::SUB_MACHINE_GUN:
    case WeaponType::HAND_GUN_SHIELD:
      MachineGunEffect(shot, shooter, weapon);
      return true;
    case WeaponType::SHOT_GUN:
      ShotGunEffect(shot, shooter, weapon);
      return true;
    default:
      return false;
  }
}

void BattleEffectManager::MachineGunEffect(const Shot& shot, const PlayerRef& shooter,
                                           const std::shared_ptr<BattleWeapon>& weapon) {
  // The shooter is used without a check, even for this message, so he must not be null.
  if (!weapon) {
    engine::Log::Error(
        Format("MachineGunEffect weapon is null player:{0}, userID={1}", shooter->Owner().Name(), shooter->UserID()));
    return;
  }
  if (!weapon->WeaponView()) {
    engine::Log::Error("MachineGunEffect weaponView is null");
    return;
  }
  const engine::Ref<engine::Object> muzzle = weapon->WeaponView()->ShotTarget();
  // Logged, but not the end: the tracer then starts at the shooter's own position.
  if (!muzzle) {
    engine::Log::Error(Format("MachineGunEffect weaponView.ShotTarget is null weapon:{0} weaponView:{1} actorID:{2}",
                              weapon->SystemName(), weapon->WeaponView(), shooter->ActorID()));
  }
  ShowBulletImpact(shot, shot.HitPoint);
  TracerEffect(muzzle ? muzzle->Position() : shooter->Owner().Position(), shot.HitPoint);
}

void BattleEffectManager::ShotGunEffect(const Shot& shot, const PlayerRef& shooter,
                                        const std::shared_ptr<BattleWeapon>& weapon) {
  // Unlike MachineGunEffect, this gives up without a message.
  if (!shooter || !weapon || !weapon->WeaponView()) {
    return;
  }
  const engine::Ref<engine::Object> muzzle = weapon->WeaponView()->ShotTarget();
  if (!muzzle) {
    engine::Log::Error(
        Format("ShotGunEffect weaponView.ShotTarget is null weapon:{0} weaponView:{1} actorID:{2} isMe:{3}",
               weapon->SystemName(), weapon->WeaponView(), shooter->ActorID(), shooter->IsLocalPlayer()));
  }
  const Vec3 origin = muzzle ? muzzle->Position() : shooter->Owner().Position();
  // The scatter grows with the distance, so the cone keeps its shape. At 20 units side is 2, and
  // with a random number from 0 to 1, less the half that centres it, a pellet strays by at most 1
  // on each axis.
  const float side = PELLET_SPREAD * Distance(origin, shot.HitPoint);
  const auto scatter = [&] { return side * (static_cast<float>(_randomGenerator.Double()) - 0.5f); };
  for (int pellet = 0; pellet < PELLETS; ++pellet) {
    // The shot's direction is the normal of what it hit: the holes lie on that surface, not before or in it.
    const Vec3 point = shot.HitPoint + ProjectOnPlane(Vec3{scatter(), scatter(), scatter()}, shot.Direction);
    // Each pellet leaves its own spark and hole, and its tracer ends at the same point.
    ShowBulletImpact(shot, point);
    TracerEffect(origin, point);
  }
}

void BattleEffectManager::BattleUnitTurretGunShot(const engine::Ref<TurretGunView>& gun,
                                                  const BattleUnitShotData& shot) {
  gun->SingleShotEffect();
  // Goes by the same rule as a soldier's shot: no spark, no hole. The tracer is drawn in either
  // case.
  if (SparkEffect(&shot.ShotTarget, shot.HitPoint, -shot.HitNormal)) {
    _decalManager->CreateDecal(shot.ShotTarget, shot.HitPoint, shot.HitNormal);
  }
  TracerEffect(shot.ShotOrigin, shot.HitPoint);
}

void BattleEffectManager::ShowBulletImpact(const Shot& shot, const Vec3& position) {
  if (SparkEffect(shot.GetTarget(), position, shot.Direction)) {
    _decalManager->CreateDecal(shot, position);
  }
}

// False only for a player, whose key is empty. Callers take it as the sign to leave out the decal
// too, so that no hole sticks to a body.
bool BattleEffectManager::SparkEffect(const IShotTarget* target, const Vec3& position, const Vec3& direction) {
  const std::string key = GetSparkKey(target);
  if (!key.empty()) {
    Show(key, position, direction);
  }
  return !key.empty();
}

void BattleEffectManager::TracerEffect(const Vec3& origin, const Vec3& target) {
  // Doesn't go through Show, because Play takes both ends itself. The template under this key must
  // have a BulletTracer, as the cast isn't checked.
  _weaponEffectsPool.GetFromPool("MachineGun_fire", false).Cast<BulletTracer>()->Play(origin, target);
}

// ---- hits

bool BattleEffectManager::HitEffect(const Vec3& position, const DamageSoundInfo& info, const PlayerRef& target) {
  using enum BattleSoundEventType;
  // Comes first because it throws for a null target, which the lines below use unchecked.
  HitHandle(position, target, PlayerHitZone::BASE);
  // He has no breath to groan at each bullet. The one that warns him is always heard.
  if (info.isHalfIndicatorMark || engine::Time::Now() >= _nextGroan) {
    // The warning also restarts the wait: after a groan at 10.0 the next is due at 10.5, but a
    // warning at 10.2 moves that to 10.7. The first hit outranks the half mark, so a blow from
    // full to a quarter sounds as HitFullHealth.
    _nextGroan = engine::Time::Now() + SECONDS_BETWEEN_GROANS;
    SoundManager::Instance().PlayEventFromConfig(target->Audio(), info.isfirstHit            ? HitFullHealth
                                                                  : info.isHalfIndicatorMark ? HitHalfHealth
                                                                                             : HitHealth);
  }
  return true;
}

bool BattleEffectManager::HitThirdLookEffect(const Vec3& position, PlayerHitZone hitZone, const DamageSoundInfo& info,
                                             const PlayerRef& shooter, const PlayerRef& target, bool playHitSound) {
  using enum BattleSoundEventType;
  HitHandle(position, target, hitZone);
  // The blood or spark above is shown even when the sound isn't wanted.
  if (!playHitSound) {
    return true;
  }
  SoundManager& sounds = SoundManager::Instance();
  const auto& modification = target->ImpactEffectModification();
  // Only the local player, as the shooter, hears that he struck armour; for anyone else's shot the
  // sound goes by the target's health.
  if (shooter && shooter->IsLocalPlayer() && modification && modification->IsArmour) {
    sounds.PlayEventFromConfig(target->Audio(), JuggerOrHeadHit, AudioPlayMode::Play, 0.3f);
  } else {
    sounds.PlayEventFromConfig(target->Audio(), info.isfirstHit            ? HitFullHealthThirdLook
                                                : info.isHalfIndicatorMark ? HitHalfHealthThirdLook
                                                                           : HitHealthThirdLook);
  }
  return true;
}

void BattleEffectManager::HitHandle(const Vec3& position, const PlayerRef& target, PlayerHitZone hitZone) {
  if (!target) {
    throw engine::NullReference("Effect manager Hiteffect targetPlayer == null");
  }
  // For a target without a modification of his own. Being static, it is built once and can be
  // referred to below.
  static const Battle::BattlePlayerEffectImpactModification BLOOD{"HealthHit"};
  const auto& modification = target->ImpactEffectModification();
  const auto& shown = modification ? *modification : BLOOD;
  // The empty direction leaves the rotation alone. The effect becomes a child of the target, so it
  // moves along with him.
  Show(hitZone == PlayerHitZone::HEAD ? shown.HeadEffectName : shown.PooledEffectName, position, {})
      .SetParent(target->Owner());
}

void BattleEffectManager::BloodEffect(const Vec3& position) {
  // Comes from PoolWrapper, not from the pool of weapon effects; if that gives nothing, nothing is
  // shown.
  if (const engine::Ref<engine::Object> blood =
          PoolWrapper::Instance().GetObjectInstance(GroupKey::MapItems, "Blood")) {
    blood->SetPosition(position);
  }
}

// ---- explosions

void BattleEffectManager::ExplosionEffect(WeaponType weaponType, const Vec3& hitPoint, const Vec3& hitNormal,
                                          const PlayerRef& shooter) {
  // Null when there is no shooter or he has no weapon of this type. The explosion is still shown,
  // but without a push, whose reach comes from the weapon.
  const std::shared_ptr<BattleWeapon> weapon = shooter ? shooter->GetWeaponByType(weaponType) : nullptr;
  const std::string weaponName = weapon ? weapon->SystemName() : "";
  // Bombs and rockets have fixed keys; others add the weapon's name, so M84 gives "ExploM84", and
  // an unknown weapon just "Explo".
  Show(weaponType == WeaponType::GAME_MODE_BOMB    ? "BombExplo"
       : weaponType == WeaponType::ROCKET_LAUNCHER ? "RocketExplo"
                                                   : "Explo" + weaponName,
       hitPoint, hitNormal);
  if (weapon && Configuration::MoveShotForce()) {
    ExplosionPushEffect(*weapon, hitPoint);
  }
  // Smoke and flashes shake nothing.
  if (weaponName != "M18" && weaponName != "M84") {
    // An unknown weapon has an empty name and passes the test, so its grenade still shakes the
    // camera.
    ExplosionCameraEffect(weaponType, hitPoint);
  }
}

void BattleEffectManager::ExplosionPushEffect(const BattleWeapon& weapon, const Vec3& position) {
  if (!_localPlayer || _localPlayer->IsDead()) {
    return;
  }
  // The push reaches half as far again as the weapon's distance and fades evenly to nothing there.
  // For a distance of 10 the limit is 15; a player 5 away has a reach of 10 and gets a force of 2.
  const float reach = 1.5f * weapon.Distance() - Distance(_localPlayer->Owner().Position(), position);
  if (reach > 0) {
    _localPlayer->Get<MoveController>()->ShotForce(position, reach / 5);
  }
}

void BattleEffectManager::ExplosionCameraEffect(WeaponType weaponType, const Vec3& position) {
  if (!_localPlayer || (weaponType != WeaponType::GRENADE && weaponType != WeaponType::ROCKET_LAUNCHER)) {
    return;
  }
  const float distance = Distance(_localPlayer->Owner().Position(), position);
  if (distance < SHAKE_RADIUS) {
    // Falls evenly from 8 at the centre to 0 at 16 units: at a distance of 4 it is 12 * 8 / 16 =
    // 6.
    _localPlayer->SoldierController()->ExplosionShake((SHAKE_RADIUS - distance) * SHAKE_POWER / SHAKE_RADIUS);
  }
}

// Uses the rocket's effect directly, so it neither pushes the local player nor shakes his camera.
void BattleEffectManager::HelicopterExplosionEffect(const Vec3& hitPoint, const Vec3& hitNormal) {
  engine::Object& explosion = Show("RocketExplo", hitPoint, hitNormal);
  explosion.SetLocalScale(explosion.LocalScale() * 3);
}
