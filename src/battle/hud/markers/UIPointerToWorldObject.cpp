/*
 * Places a marker over a point in the world, or at the edge of the screen when that point is out
 * of view. After a frame the base class projects the target, picks the look, turns the arrow and
 * sets position and scale. The HUD variant first waits until a delay has run out, then lets the
 * base do its work and shifts the marker up or down to clear other widgets. Camera and target have
 * to be set before Enable, which otherwise has no effect.
 */
#include "battle/hud/markers/UIPointerToWorldObject.h"

#include <algorithm>

#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/render/Camera.h"
#include "engine/ui/UI.h"
#include "engine/ui/UIRoot.h"
#include "foundation/Utils.h"

namespace GameUI::Battle::HUD {

using engine::Ref;
using engine::Vec3;

REGISTER(UIPointerToWorldObject)
REGISTER(HUDUIPointerToWorld)
REGISTER(HUDDroppedBombPointer)

void UIPointerToWorldObject::Init(const Ref<engine::Camera>& camera, int screenWidth, int screenHeight,
                                  VisibilityHandler onVisibleStateChangedHandler) {
  if (!camera) {
    engine::Log::Error("[UIPointerToWorldObject.Init(...)] camera is null");
    Disable();
    return;
  }
  if (!_mainGO) {
    engine::Log::Error("[UIPointerToWorldObject.Init(...)] _mainGO is null");
    return;
  }
  _camera = camera;
  _screenSize = {static_cast<float>(screenWidth), static_cast<float>(screenHeight)};
  _onVisibleStateChanged = std::move(onVisibleStateChangedHandler);
  // A pooled marker can go through Init many times; removing first keeps it from being registered
  // twice.
  engine::App::OnScreenChanged().Remove(this, &UIPointerToWorldObject::OnScreenChanged);
  engine::App::OnScreenChanged().Add(this, &UIPointerToWorldObject::OnScreenChanged);
}

void UIPointerToWorldObject::OnScreenChanged() {
  if (const Ref<engine::UIRoot> root = GetInParents<engine::UIRoot>()) {
    _screenSize = {root->ActiveWidth(), static_cast<float>(root->ActiveHeight())};
  }
}

void UIPointerToWorldObject::SetTransformToPointAt(const ObjectRef& worldObjToPoint) {
  _worldObjToPoint = worldObjToPoint;
  _isPositionToPointSet = true;
}

void UIPointerToWorldObject::SetWorldPosToPointAt(const Vec3& worldPosToPoint) {
  _worldPosToPoint = worldPosToPoint;
  _isPositionToPointSet = true;
}

void UIPointerToWorldObject::Enable() {
  if (_camera && _isPositionToPointSet) {
    _mainGO->SetActive(true);
  }
}

void UIPointerToWorldObject::Disable() {
  Vexil::Utils::ChangeGameObjectActiveState(_mainGO, false);
}

void UIPointerToWorldObject::OnAfterFrame() {
  if (!_camera || !_isPositionToPointSet) {
    return;
  }
  const Vec3 target = _worldObjToPoint ? _worldObjToPoint->Position() : _worldPosToPoint;
  const Vec3 seen = CentredViewportPoint(target);
  const float ahead = engine::Sign(seen.z);  // what lies behind is projected mirrored
  const bool inColumn = ahead > 0 && _viewportClampX._min < seen.x && seen.x < _viewportClampX._max;
  // Has to come before TurnArrow and ScaleFor, which read the _isVisible that it sets.
  SetLook(inColumn && _viewportClampY._min < seen.y && seen.y < _viewportClampY._max);
  TurnArrow(seen * ahead);

  float x = std::clamp(seen.x, _viewportClampX._min, _viewportClampX._max);
  if (!inColumn) {
    // A target behind on the left may be projected at x 0.3: its sign gives the edge 0.5, and
    // ahead, being -1, turns that into -0.5, the left edge. With the option off it would stand at
    // -0.3.
    x = ahead * (_clampXIfTargetIsBehind ? engine::Sign(x) * _viewportClampX._max : x);
  }
  _mainGO->SetLocalPosition({x * _screenSize.x, GetYViewportCoord(target) * _screenSize.y, 0});
  _mainGO->SetLocalScale(Vec3::One() * ScaleFor(target));
}

Vec3 UIPointerToWorldObject::CentredViewportPoint(const Vec3& world) const {
  return _camera->WorldToViewport(world) - Vec3(0.5f, 0.5f, 0);
}

// The height that the target would have if the camera turned to it.
float UIPointerToWorldObject::GetYViewportCoord(const Vec3& target) const {
  const Vec3 eye = _camera->Owner().Position();
  const Vec3 forward = _camera->Owner().Forward();
  const Vec3 way = target + _worldTargetOffset - eye;
  // Both vectors are laid flat, so the turn is about the upright axis alone and the way keeps its
  // length and rise. The target's own projection would be mirrored if it lay behind.
  const float turn = engine::SignedAngle({way.x, 0, way.z}, {forward.x, 0, forward.z}, Vec3::Up());
  const Vec3 straightAhead = eye + engine::Quat::AboutAxis(Vec3::Up(), turn) * way;
  return std::clamp(CentredViewportPoint(straightAhead).y, _viewportClampY._min, _viewportClampY._max);
}

void UIPointerToWorldObject::SetLook(bool visible) {
  _isVisible = visible;
  Vexil::Utils::ChangeGameObjectActiveState(_visibleState, visible);
  Vexil::Utils::ChangeGameObjectActiveState(_invisibleState, !visible);
  if (_onVisibleStateChanged) {
    _onVisibleStateChanged(visible);
  }
}

void UIPointerToWorldObject::TurnArrow(const engine::Vec2& direction) {
  if (_uiArrowTr && !_isVisible) {
    const Vec3 angles = _uiArrowTr->LocalAngles();
    // Zero stands for up: a direction of (0, 1) gives 0 degrees and (1, 0) gives -90.
    _uiArrowTr->SetLocalAngles({angles.x, angles.y, std::atan2(-direction.x, direction.y) * engine::DEGREES});
  }
}

float UIPointerToWorldObject::ScaleFor(const Vec3& target) const {
  if (!(_isVisible ? _rescaleVisible : _rescaleInvisible)) {
    return 1;
  }
  // The floor keeps the division from blowing up at the camera. By default 20 units give a scale
  // of 0.5, and from 100 units on it stays at 0.1.
  const float distance = std::max(engine::Distance(_camera->Owner().Position(), target), 0.1f);
  return std::clamp(_scaleFactor / distance, _minScale, _maxScale);
}

void HUDUIPointerToWorld::Init(const Ref<engine::Camera>& camera, const ObjectRef& worldObject, int screenWidth,
                               int screenHeight, float enableDelay, VisibilityHandler onVisibleStateChangedHandler) {
  // Set before CanEnableByDelay is asked below: a delay of 0 shows the container at once, a longer
  // one hides it again on a reused marker.
  _delayLeft = enableDelay;
  UIPointerToWorldObject::Init(camera, screenWidth, screenHeight, std::move(onVisibleStateChangedHandler));
  SetTransformToPointAt(worldObject);
  SetContainerState(CanEnableByDelay());
}

void HUDUIPointerToWorld::Init(const Ref<engine::Camera>& camera, const ObjectRef& worldObject,
                               const engine::UIRoot& root, float enableDelay) {
  const int height = root.ActiveHeight();
  // A null camera passes with width 0, so that the base Init can report it.
  const int width = camera ? engine::ToInt(camera->Aspect() * static_cast<float>(height)) : 0;
  Init(camera, worldObject, width, height, enableDelay);
}

void HUDUIPointerToWorld::OnAfterFrame() {
  if (!IsContainerActive()) {
    // With 0.05 left and frames of 0.02 seconds the container appears in the third frame.
    _delayLeft -= engine::Time::Frame();
    if (!CanEnableByDelay()) {
      return;
    }
    SetContainerState(true);
  }
  UIPointerToWorldObject::OnAfterFrame();
  MakeRoom();
}

std::vector<engine::Rectangle> HUDUIPointerToWorld::Covered() const {
  std::vector<engine::Rectangle> covered;
  for (const ObjectRef& object : _keptClear) {
    if (!object || !object->ActiveInHierarchy()) {
      continue;
    }
    // Measured in the parent's space, the one in which MakeRoom reads the marker's own local
    // position.
    const engine::Box box = engine::UI::RelativeBounds(Owner().Parent(), object);
    if (box.Extents.x > 0) {
      covered.push_back({box.Lowest().x, box.Lowest().y, box.Size().x, box.Size().y});
    }
  }
  return covered;
}

// To the nearest height at which it covers nothing. Of two that are equally near it takes the upper one, since below is
// the crosshair.
void HUDUIPointerToWorld::MakeRoom() {
  constexpr float HALF = 25;
  constexpr float SPEED = 800;  // UI units a second
  struct Range {
    float Low;
    float High;
  };
  const Vec3 place = Owner().LocalPosition();
  std::vector<Range> taken;
  std::vector<float> heights{place.y};
  for (const engine::Rectangle& one : Covered()) {
    if (one.x - HALF < place.x && place.x < one.Right() + HALF) {
      taken.push_back({one.y - HALF, one.Top() + HALF});
      // High goes in before Low, and min keeps the first of equals, which is how the upper one
      // wins a tie. A widget from 100 to 140 gives the heights 165 and 75; a marker at 110 goes to
      // 75, which is 35 away against 55.
      heights.insert(heights.end(), {taken.back().High, taken.back().Low});
    }
  }
  // The unit of slack lets a height on the very edge of a range count as free despite rounding.
  std::erase_if(heights, [this, &taken](float height) {
    return height > HighestPlace() || std::ranges::any_of(taken, [height](const Range& range) {
             return range.Low + 1 < height && height < range.High - 1;
           });
  });
  const auto way = [&place](float height) { return std::abs(height - place.y); };
  // With no free height left the marker glides back to its target.
  const float wanted = heights.empty() ? 0 : std::ranges::min(heights, {}, way) - place.y;
  _shift = engine::MoveTowards(_shift, wanted, SPEED * engine::Time::Frame());
  Owner().SetLocalPosition({place.x, place.y + _shift, place.z});
}

}  // namespace GameUI::Battle::HUD
