#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "battle/presentation/unit_effects/BaseBattleUnitParticleEffect.h"

class FireGrenadeExplosionEffectView;
class GrenadeBattleUnitViewBase;
class RocketBattleUnitView;
class SmokeParticleEffect;
class ToxicSmokeParticleEffect;

// Plays the explosions of battle units, and lends out the models of flying grenades and rockets. All come from the
// group of weapon effects and go back there by themselves; a missing one is logged and gives none.
class WhizzbangManager {
  using EffectRef = engine::Ref<BaseBattleUnitParticleEffect>;
  using Normal = std::optional<engine::Vec3>;
  using Vec3 = engine::Vec3;

 public:
  // How many idle copies of each name are kept.
  struct PoolSizes {
    int RocketTracer = 3;
    int GrenadesForEach = 6;
    int GrenadesExploForEach = 6;
    int RocketExplo = 4;
    int TurretBlow = 4;
    int TurretHide = 4;
    int RadioCarBlow = 4;
    int RadioCarHide = 4;
  };

  WhizzbangManager(const std::shared_ptr<BaseGameMode>& gameMode, const PoolSizes& sizes)
      : _gameMode(gameMode), _sizes(sizes) {}

  EffectRef LaunchRadioCarHide(const Vec3& position);
  EffectRef LaunchRadioCarExplosion(const Vec3& position);
  EffectRef LaunchTurretHide(const Vec3& position);
  EffectRef LaunchTurretExplosion(const Vec3& position);
  EffectRef LaunchRocketExplosion(const Vec3& position, const Vec3& normal);
  EffectRef LaunchGrenadeExplosion(const Vec3& position, const Normal& normal, const std::string& grndSystemName);
  EffectRef LaunchFlashbangExplosion(const Vec3& position, const Normal& normal);
  engine::Ref<SmokeParticleEffect> LaunchSmokeExplosion(const Vec3& position, const Normal& normal);
  engine::Ref<ToxicSmokeParticleEffect> LaunchToxicSmokeExplosion(const Vec3& position, const Normal& normal);
  // Flames stand upright, whatever the normal.
  engine::Ref<FireGrenadeExplosionEffectView> LaunchFireGrenadeExplosion(const Vec3& position, const Normal& normal);

  engine::Ref<GrenadeBattleUnitViewBase> GetGrenadeBattleUnit(const std::string& grenadeSystemName);
  void ReturnGrenadeBattleUnit(const engine::Ref<engine::Object>& model, const std::string& grenadeSystemName);
  engine::Ref<RocketBattleUnitView> GetRocketBattleUnit();
  void ReturnRocketBattleUnit(const engine::Ref<engine::Object>& model);

 private:
  EffectRef Launch(std::string_view operation, const std::string& name, const Vec3& position, const Normal& direction,
                   int cap);

  std::weak_ptr<BaseGameMode> _gameMode;
  PoolSizes _sizes;
};
