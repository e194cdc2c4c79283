#pragma once

#include "battle/hud/BaseHUDObject.h"

namespace engine {
class TouchArea;
}

namespace GameUI::Battle::HUD {

// Shows the stick that moves the player. What a finger on it means is the movement's business.
class HUDLeftJoystick : public BaseHUDObject {
 public:
  void Init();
  // The centre in pixels and the SQUARE of the radius, wherever the layout has put it; zeros before Init.
  engine::Vec2 GetScreenPos() const;
  float GetScreenRadius() const;

  // 1 is the ring; ignored while the marker follows the finger by itself.
  void SetInsideMarkerPos(const engine::Vec2& normalizedPos);
  engine::Vec2 NormalizedValue() const { return _normalizedValue; }

 protected:
  void OnStarted() override;

 private:
  float MaxRadius() const;
  void OnDrag(engine::Vec2 delta);
  void OnDragEnd();

  engine::Ref<engine::Object> _insideMarker;
  engine::Ref<engine::TouchArea> _collider;
  float _bigCircleRadius = 150;
  bool updateByDragInside = true;
  engine::Vec2 _insideMarkerStartPos;

  engine::Vec2 _normalizedValue;
  engine::Ref<engine::Camera> _currentUICamera;

  COMPONENT(HUDLeftJoystick, BaseHUDObject)
  FIELDS(_insideMarker, _collider, _bigCircleRadius, updateByDragInside, _insideMarkerStartPos)
};

}  // namespace GameUI::Battle::HUD
