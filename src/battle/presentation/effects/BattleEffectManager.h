#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "battle/presentation/effects/WeaponEffectsPool.h"
#include "data/catalogue/WeaponType.h"
#include "network/realtime/battle/ShotTarget.h"

#include "engine/core/Random.h"

namespace Battle {
class IBattlePlayer;
}
class BaseGameMode;
class BattleWeapon;
class DecalManager;
class FirstLookBattlePlayer;
class GameGlobalRoutineHost;
class Shot;
class ThirdLookBattlePlayer;
class TurretGunView;
class WhizzbangManager;
struct BattleUnitShotData;

// What decides the sound of a hit. Made before the damage is dealt.
struct DamageSoundInfo {
  DamageSoundInfo() = default;
  DamageSoundInfo(const engine::Ref<Battle::IBattlePlayer>& target, int overralDamageDeal);
  // Both count health and armour together.
  DamageSoundInfo(int current, int maximum, int damage);

  int overallPlayerDamagedPercent = 0;  // what is left
  bool isfirstHit = false;
  bool isHalfIndicatorMark = false;  // this hit leaves less than half
};

// Turns what happens in a battle into tracers, sparks, holes, blood, explosions and their sounds.
class BattleEffectManager {
  using PlayerRef = engine::Ref<Battle::IBattlePlayer>;
  using Vec3 = engine::Vec3;

 public:
  static BattleEffectManager& Instance();
  static bool HasInstance();
  BattleEffectManager();
  ~BattleEffectManager();

  void Init(const engine::Ref<GameGlobalRoutineHost>& routineHost, const std::shared_ptr<BaseGameMode>& gameMode,
            const engine::Ref<FirstLookBattlePlayer>& localPlayer);
  // Destroys all effects, and this instance: the next battle gets a new one.
  void Clean();

  WeaponsEffectsPool::WeaponEffectsPool& WeaponEffectsPool() { return _weaponEffectsPool; }
  engine::Random::Generator& RandomGenerator() { return _randomGenerator; }
  // Throws NullReference before Init.
  ::WhizzbangManager& WhizzbangManager() const;

  void ShotEffect(const Shot& shot, const engine::Ref<FirstLookBattlePlayer>& player,
                  const std::shared_ptr<BattleWeapon>& weapon);
  void ShotEffect(const Shot& shot, const engine::Ref<ThirdLookBattlePlayer>& player,
                  const std::shared_ptr<BattleWeapon>& weapon);
  void BattleUnitTurretGunShot(const engine::Ref<TurretGunView>& gun, const BattleUnitShotData& shot);

  // The local player, or a remote one, was hit. Both throw without a target.
  bool HitEffect(const Vec3& position, const DamageSoundInfo& info, const PlayerRef& target);
  bool HitThirdLookEffect(const Vec3& position, PlayerHitZone hitZone, const DamageSoundInfo& info,
                          const PlayerRef& shooter, const PlayerRef& target, bool playHitSound);
  void BloodEffect(const Vec3& position);

  // A normal of zero leaves the effect as it is turned.
  void ExplosionEffect(WeaponType weaponType, const Vec3& hitPoint, const Vec3& hitNormal,
                       const PlayerRef& shooter = nullptr);
  // Shakes the view of the local player near a grenade or a rocket.
  void ExplosionCameraEffect(WeaponType weaponType, const Vec3& position);
  void HelicopterExplosionEffect(const Vec3& hitPoint, const Vec3& hitNormal);

 private:
  // False for a weapon that fires no bullets.
  bool BulletsEffect(const Shot& shot, const PlayerRef& shooter, const std::shared_ptr<BattleWeapon>& weapon);
  void MachineGunEffect(const Shot& shot, const PlayerRef& shooter, const std::shared_ptr<BattleWeapon>& weapon);
  void ShotGunEffect(const Shot& shot, const PlayerRef& shooter, const std::shared_ptr<BattleWeapon>& weapon);
  void ShowBulletImpact(const Shot& shot, const Vec3& position);
  // False where no spark flies.
  bool SparkEffect(const IShotTarget* target, const Vec3& position, const Vec3& direction);
  void TracerEffect(const Vec3& origin, const Vec3& target);
  void HitHandle(const Vec3& position, const PlayerRef& target, PlayerHitZone hitZone);
  void ExplosionPushEffect(const BattleWeapon& weapon, const Vec3& position);
  engine::Object& Show(const std::string& key, const Vec3& position, const Vec3& direction);

  WeaponsEffectsPool::WeaponEffectsPool _weaponEffectsPool;
  engine::Random::Generator _randomGenerator;
  std::unique_ptr<DecalManager> _decalManager;
  std::unique_ptr<::WhizzbangManager> _whizzbangManager;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  float _nextGroan = 0;
};
