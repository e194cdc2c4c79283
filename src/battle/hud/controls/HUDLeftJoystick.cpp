/*
 * Draws a joystick marker inside its ring and reports the ring's place on the screen. The marker
 * has two drivers, chosen by updateByDragInside: the drag handlers hooked up in OnStarted, or a
 * caller of SetInsideMarkerPos. Both write _normalizedValue, where length 1 means the marker is at
 * its limit.
 */
#include "battle/hud/controls/HUDLeftJoystick.h"

#include "battle/hud/BattleUIManager.h"
#include "engine/render/Camera.h"
#include "engine/ui/Touch.h"
#include "engine/ui/TouchArea.h"

namespace GameUI::Battle::HUD {

using engine::Vec2;
using engine::Vec3;

REGISTER(HUDLeftJoystick)

void HUDLeftJoystick::Init() {
  // Without a manager the camera stays as it was; while it is null, the screen getters return
  // zeros.
  if (BattleUIManager::Instance()) {
    _currentUICamera = BattleUIManager::Instance()->CurrentUICamera();
  }
}

void HUDLeftJoystick::OnStarted() {
  Init();
  engine::Listener(Owner()).OnDrag.Add(this, &HUDLeftJoystick::OnDrag);
  engine::Listener(Owner()).OnDragEnd.Add(this, &HUDLeftJoystick::OnDragEnd);
}

Vec2 HUDLeftJoystick::GetScreenPos() const {
  return _currentUICamera ? Vec2(_currentUICamera->WorldToScreen(Owner().Position())) : Vec2();
}

float HUDLeftJoystick::GetScreenRadius() const {
  if (!_currentUICamera) {
    return 0;
  }
  const engine::Box circle = _collider->WorldBounds();
  const Vec3 rim = circle.Centre + Vec3::Right() * circle.Extents.x;
  // A rim 50 pixels from the centre gives 2500.
  return (_currentUICamera->WorldToScreen(rim) - _currentUICamera->WorldToScreen(circle.Centre)).SquaredLength();
}

void HUDLeftJoystick::SetInsideMarkerPos(const Vec2& normalizedPos) {
  if (!updateByDragInside) {
    _insideMarker->SetLocalPosition(normalizedPos * MaxRadius());
    _normalizedValue = normalizedPos;
  }
}

float HUDLeftJoystick::MaxRadius() const {
  // Leaves room for the collider's radius: a ring of 150 and a collider of 50 let the centre
  // travel 100.
  return _bigCircleRadius - _collider->Radius();
}

void HUDLeftJoystick::OnDrag(Vec2 /*delta*/) {
  if (updateByDragInside) {
    const engine::Object& ring = *_insideMarker->Parent();
    const Vec2 finger = ring.PointToLocal(engine::Touches::WorldPosition(ring));
    // A finger beyond the ring keeps its direction but not its distance, so the value's length
    // stays within 1.
    const Vec2 offset = engine::ClampLength(finger, MaxRadius());
    _insideMarker->SetLocalPosition(offset);
    _normalizedValue = offset / MaxRadius();
  }
}

void HUDLeftJoystick::OnDragEnd() {
  if (updateByDragInside) {
    _insideMarker->SetLocalPosition(_insideMarkerStartPos);
    _normalizedValue = {};
  }
}

}  // namespace GameUI::Battle::HUD
