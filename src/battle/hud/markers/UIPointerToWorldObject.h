#pragma once

#include <functional>
#include <vector>

#include "battle/hud/BattleTypes.h"
#include "engine/core/Object.h"
#include "engine/math/Rectangle.h"

namespace GameUI::Battle::HUD {

// A marker that lies over its target in the world; when that is off the screen, it waits at the edge with an arrow.
class UIPointerToWorldObject : public engine::Component {
 public:
  using ObjectRef = engine::Ref<engine::Object>;
  // Hears at each update whether the target is on the screen.
  using VisibilityHandler = std::function<void(bool)>;

  // The sizes are UI units, until the window gets another shape; positions count from the middle of the screen.
  void Init(const engine::Ref<engine::Camera>& camera, int screenWidth, int screenHeight,
            VisibilityHandler onVisibleStateChangedHandler = nullptr);
  // While it exists, it counts before the position.
  void SetTransformToPointAt(const ObjectRef& worldObjToPoint);
  void SetWorldPosToPointAt(const engine::Vec3& worldPosToPoint);

  // Only with a camera and a target.
  virtual void Enable();
  virtual void Disable();
  bool IsPointerActive() const { return _mainGO && _mainGO->ActiveSelf(); }
  bool IsVisible() const { return _isVisible; }

 protected:
  void OnAfterFrame() override;
  // UI units above the middle of the screen.
  float HighestPlace() const { return _viewportClampY._max * _screenSize.y; }
  const ObjectRef& Target() const { return _worldObjToPoint; }

 private:
  // 0 is the middle of the screen, 0.5 its edge.
  struct ViewportMinMax {
    float _min = -0.5f;
    float _max = 0.5f;
    FIELDS(_min, _max)
  };

  void OnScreenChanged();
  engine::Vec3 CentredViewportPoint(const engine::Vec3& world) const;
  float GetYViewportCoord(const engine::Vec3& target) const;
  void SetLook(bool visible);
  void TurnArrow(const engine::Vec2& direction);
  float ScaleFor(const engine::Vec3& target) const;

  ObjectRef _mainGO;
  ObjectRef _visibleState;
  ObjectRef _invisibleState;
  ObjectRef _uiArrowTr;
  float _scaleFactor = 10;  // the distance at which it has its own size
  float _minScale = 0.1f;
  float _maxScale = 1000;
  bool _rescaleVisible = false;
  bool _rescaleInvisible = false;
  bool _clampXIfTargetIsBehind = true;
  ViewportMinMax _viewportClampX;
  ViewportMinMax _viewportClampY;
  engine::Vec3 _worldTargetOffset;  // for the height only

  engine::Ref<engine::Camera> _camera;
  engine::Vec2 _screenSize;
  ObjectRef _worldObjToPoint;
  engine::Vec3 _worldPosToPoint;
  bool _isPositionToPointSet = false;
  bool _isVisible = false;
  VisibilityHandler _onVisibleStateChanged;

  COMPONENT(UIPointerToWorldObject, engine::Component)
  FIELDS(_mainGO, _visibleState, _invisibleState, _uiArrowTr, _scaleFactor, _minScale, _maxScale, _rescaleVisible,
         _rescaleInvisible, _clampXIfTargetIsBehind, _viewportClampX, _viewportClampY, _worldTargetOffset)
};

// A marker of the HUD: it appears after a delay, and can be used again.
class HUDUIPointerToWorld : public UIPointerToWorldObject {
 public:
  void Init(const engine::Ref<engine::Camera>& camera, const ObjectRef& worldObject, int screenWidth, int screenHeight,
            float enableDelay, VisibilityHandler onVisibleStateChangedHandler = nullptr);
  // On a screen as high as the root and as wide as the camera's picture.
  void Init(const engine::Ref<engine::Camera>& camera, const ObjectRef& worldObject, const engine::UIRoot& root,
            float enableDelay);

  bool CanEnableByDelay() const { return _delayLeft <= 0; }
  bool IsContainerActive() const { return _container->ActiveSelf(); }
  void SetContainerState(bool active) { _container->SetActive(active); }
  // It makes room for what is shown below these.
  void KeepClearOf(std::vector<ObjectRef> objects) { _keptClear = std::move(objects); }

  bool IsBusy() const { return _isBusy; }
  void Use() { _isBusy = true; }
  void Free() { _isBusy = false; }

 protected:
  void OnAfterFrame() override;
  // What it must not cover, in the space of its parent.
  virtual std::vector<engine::Rectangle> Covered() const;

 private:
  void MakeRoom();

  ObjectRef _container;
  std::vector<ObjectRef> _keptClear;
  float _delayLeft = 0;
  float _shift = 0;  // up from where the target is
  bool _isBusy = false;

  COMPONENT(HUDUIPointerToWorld, UIPointerToWorldObject)
  FIELDS(_container)
};

// Leads those who plant to the bomb that lies on the ground.
class HUDDroppedBombPointer : public HUDUIPointerToWorld {
  COMPONENT(HUDDroppedBombPointer, HUDUIPointerToWorld)
  FIELDS()
};

}  // namespace GameUI::Battle::HUD
