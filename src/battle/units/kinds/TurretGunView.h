#pragma once

#include <vector>

#include "engine/core/Component.h"

namespace engine {
class AudioSource;
}

// The gun of a turret or a helicopter: its barrels spin while shots follow each other.
class TurretGunView : public engine::Component {
 public:
  // The muzzle.
  engine::Vec3 ShotOriginPos() const { return _shotTarget->Position(); }
  // Flash, sound and spin of one shot.
  void SingleShotEffect();

 private:
  engine::Ref<engine::Object> _shotTarget;

  COMPONENT(TurretGunView, engine::Component)
  FIELDS(_shotTarget)
};
