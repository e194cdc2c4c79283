/*
 * Keeps a target's count of lives and ties its falling tween and its pointer to it: DamageTarget
 * takes one life at a time, the last one starts the fall, and RiseUpTarget restores the full
 * count. OnCreated must run before either, as it fetches the pointer.
 */
#include "tutorial/battle/TargetView.h"

#include "engine/ui/Tween.h"
#include "foundation/PoolWrapper.h"
#include "tutorial/TutorialConfiguration.h"

namespace Battle {

REGISTER(TargetView)

namespace {
constexpr float POINTER_HEIGHT = 8.6f;
}

void TargetView::OnCreated() {
  for (const ShootPoint& point : _shootPoints) {
    _targetPoints.emplace_back(point.collider->Owner());
  }
  _lifes = Tutorial::TutorialConfiguration::TARGET_LIFES;
  _pointer = PoolWrapper::Instance().GetObjectInstance(GroupKey::Tutorials, "tutorial_target_pointer");
  _pointer->SetPosition(Owner().Position() + engine::Vec3::Up() * POINTER_HEIGHT);
  _pointer->SetActive(true);
}

void TargetView::OnDestroyed() {
  engine::Destroy(_pointer);
}

void TargetView::DamageTarget() {
  // Of 5 lives, the fifth hit brings the count to 0 and starts the fall; further hits are ignored
  // until the target rises.
  if (_lifes > 0 && --_lifes == 0) {
    _tween->PlayForward();
    _pointer->SetActive(false);
  }
}

void TargetView::RiseUpTarget() {
  _tween->PlayReverse();
  _pointer->SetActive(true);
  _lifes = Tutorial::TutorialConfiguration::TARGET_LIFES;
}

const TargetView::ShootPoint* TargetView::GetNearTargetPoint(const engine::Vec3& hitPoint) const {
  const auto nearest = std::ranges::min_element(_shootPoints, {}, [&hitPoint](const ShootPoint& point) {
    return engine::Distance(point.collider->Owner().Position(), hitPoint);
  });
  // The result points into _shootPoints, so it holds only as long as that vector isn't changed.
  return nearest == _shootPoints.end() ? nullptr : &*nearest;
}

bool TargetView::isReachOneOfPart(const engine::Ref<engine::Collider>& collider) const {
  return std::ranges::find(_shootPoints, collider, &ShootPoint::collider) != _shootPoints.end();
}

}  // namespace Battle
