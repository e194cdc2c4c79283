#pragma once

#include <memory>
#include <string>

#include "engine/core/Object.h"
#include "ui/shop/viewer3d/ContainedItemType.h"
#include "ui/shop/viewer3d/IViewerHandler.h"
#include "ui/shop/viewer3d/View3DRotator.h"
#include "ui/shop/viewer3d/View3DScaler.h"

class JexItem;
namespace engine {
class Camera;
class LodGroup;
}  // namespace engine

namespace GameUI {

// A pivot of the 3D stage with the one model on it. It is hidden until a window enables it, and keeps its model until
// another one is asked for.
class View3DContainer : public engine::Component, public IViewerHandler {
 public:
  using ObjectRef = engine::Ref<engine::Object>;

  ContainedItemType ItemType() const { return _itemType; }
  // The pivot.
  const ObjectRef& Container() const { return _container; }
  // None before the first one.
  const ObjectRef& CurrentModel() const { return _currentGOTransform; }

  virtual void InitContainer(const engine::Ref<engine::Camera>& camera);
  // The item that the next model is made for.
  virtual void InitDataModel(const std::shared_ptr<JexItem>& item);
  // A new model is inactive. None, and reported, without its template.
  virtual ObjectRef Instantiate3DModel(const std::string& fullPath, const std::string& systemName);
  virtual void ResetRotation();
  virtual void EnableCurrent();
  virtual void DisableCurrent();
  // Destroys all that hangs on the pivot.
  virtual void Clean();
  virtual void Dispose() {}

  void InitCallbacks(StateSetter setUIObjectsState, WidgetGetter getActionWidget) override;
  void OnDragStartHandler() override;
  void OnDragHandler(engine::Vec2 delta) override;
  void OnDragEndHandler() override;
  void OnAreaDisabled() override;
  bool IsZoomed() const override;

 protected:
  void OnCreated() override { SetControlsEnabled(false); }
  void OnPhysicsStep() override { UpdateUIObjectsState(); }

  ObjectRef _container;
  engine::Ref<View3DRotator> _rotator;
  engine::Ref<engine::Camera> _camera;
  engine::Vec3 _containerStartLocalRotation;
  engine::Vec3 _containerStartForwardDirInWorld = engine::Vec3::Forward();
  ObjectRef _currentGOTransform;

 private:
  void SetControlsEnabled(bool enabled);
  void UpdateUIObjectsState();

  ContainedItemType _itemType = ContainedItemType::None;
  engine::Ref<View3DScaler> _scaler;  // without one it can't zoom
  engine::Ref<engine::LodGroup> _currentLODGroup;
  StateSetter _setUIObjectsStateFunc;
  WidgetGetter _getActionWidgetFunc;
  bool _rotating = false;

  COMPONENT(View3DContainer, engine::Component, IViewerHandler)
  FIELDS(_itemType, _container, _rotator, _scaler)
};

}  // namespace GameUI
