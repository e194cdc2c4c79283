#pragma once

#include <string>

#include "engine/core/Life.h"

namespace Battle {

// One kind of impact on one fighter. It is made once and used again whenever that kind starts.
class BaseImpactEffect : public engine::EventTarget {
 public:
  bool IsActive() const { return _isActive; }
  // Seconds since the last tick, counted from StartValue.
  float EffectUpdateTime() const { return StartValue() + _sinceTick; }
  // A negative one makes the effect last that much longer.
  virtual float StartValue() const { return 0; }

  virtual void OnRefresh();
  virtual void OnActivate();
  virtual void OnDisable();
  // Once a frame.
  void UpdateEffect();

 private:
  bool _isActive = false;
  float _sinceTick = 0;
};

// What hits on a player show while he carries one, in place of the ordinary effect.
struct BattlePlayerEffectImpactModification {
  std::string PooledEffectName;
  std::string HeadEffectName = "HealthHitHead";
  // Then they also ring for the shooter.
  bool IsArmour = true;
};

}  // namespace Battle
