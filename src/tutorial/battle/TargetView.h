#pragma once

#include <vector>

#include "battle/units/combat/ITargetPointsContainer.h"
#include "engine/core/Object.h"
#include "engine/physics/Collider.h"

namespace engine {
class RotationTween;
}

namespace Battle {

// A target of a shooting range that is no player: it falls after some hits, and has a pointer above it while it stands.
class TargetView : public engine::Component, public ITargetPointsContainer {
 public:
  struct ShootPoint {
    engine::Vec3 position;
    engine::Vec3 scale;
    engine::Ref<engine::Collider> collider;
    FIELDS(position, scale, collider)
  };

  int Lifes() const { return _lifes; }
  void DamageTarget();
  void RiseUpTarget();
  // None without points.
  const ShootPoint* GetNearTargetPoint(const engine::Vec3& hitPoint) const;
  bool isReachOneOfPart(const engine::Ref<engine::Collider>& collider) const;
  bool isReachOneOfPart(const engine::Object& object) const { return object.IsChildOf(Owner()); }
  const std::vector<engine::Ref<engine::Object>>& GetTargetPoints() const override { return _targetPoints; }

 protected:
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  std::vector<ShootPoint> _shootPoints;
  engine::Ref<engine::RotationTween> _tween;

  std::vector<engine::Ref<engine::Object>> _targetPoints;
  engine::Ref<engine::Object> _pointer;
  int _lifes = 0;

  COMPONENT(TargetView, engine::Component, ITargetPointsContainer)
  FIELDS(_shootPoints, _tween)
};

}  // namespace Battle
