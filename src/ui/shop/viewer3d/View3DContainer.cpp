/*
 * Holds one model on a pivot and links it with dragging, zooming and the window's panels.
 * InitContainer comes first, as it records the angles and scale that later resets return to; then
 * InitDataModel, Instantiate3DModel and EnableCurrent prepare and show a model. Drags feed the
 * rotator, while the scaler reads pinches by itself. The panels' state is worked out anew at each
 * physics step and when a drag starts or ends.
 */
#include "ui/shop/viewer3d/View3DContainer.h"

#include "battle/presentation/weapon_views/WeaponSettings.h"
#include "engine/assets/Assets.h"
#include "engine/render/Camera.h"
#include "engine/render/LodGroup.h"
#include "engine/ui/Widget.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Utils.h"

namespace GameUI {

REGISTER(View3DContainer)

using engine::Vec3;
using Vexil::Utils;

void View3DContainer::InitContainer(const engine::Ref<engine::Camera>& camera) {
  _containerStartLocalRotation = _container->LocalAngles();
  _containerStartForwardDirInWorld = _container->Forward();
  _camera = camera;
  if (_scaler) {
    _scaler->InitStartAndMaxScale();
  }
}

void View3DContainer::InitDataModel(const std::shared_ptr<JexItem>&) {
  if (_scaler) {
    // Without a getter, or when it returns none, the scaler keeps the rectangle it had.
    _scaler->InitActionBoundsWidget(_getActionWidgetFunc ? _getActionWidgetFunc() : nullptr);
    _scaler->ZoomOut(false);
  }
}

View3DContainer::ObjectRef View3DContainer::Instantiate3DModel(const std::string& fullPath,
                                                               const std::string& systemName) {
  // The name alone decides: the same name with another path still returns the current model.
  if (_currentGOTransform && _currentGOTransform->Name() == systemName) {
    return _currentGOTransform;
  }
  const ObjectRef source = engine::Assets::Load<engine::Object>(fullPath);
  // Tested before Clean, so a template that can't be loaded leaves the old model on the pivot.
  if (!source) {
    ExceptionAnalytic::Instance().AddException(
        "[ViewerController.InstantiateOtherKindOfModel(JexItem)] resObj is null. fullPath={0}, systemName={1}",
        fullPath, systemName);
    return {};
  }
  Clean();
  const ObjectRef model = _currentGOTransform = engine::Clone(source, _container);
  model->SetActive(false);
  model->SetLocalPosition({});
  // Only the x scale of the template counts: (2, 1, 1) becomes (2, 2, 2).
  model->SetLocalScale(Vec3::One() * source->LocalScale().x);
  const auto item = model->Get<IInventoryItem>();
  model->SetLocalAngles(item ? item->DummyLocalRotation() : Vec3());
  Utils::SetLayerRecursively(model, _container->Layer());
  model->SetName(systemName);
  _currentLODGroup = model->GetInDescendants<engine::LodGroup>(true);
  ResetRotation();
  return model;
}

void View3DContainer::ResetRotation() {
  // The angles go first, because the rotator takes its goal from the angle its target has at that
  // moment. The other way round it would turn the pivot back towards the old angle.
  _container->SetLocalAngles(_containerStartLocalRotation);
  _rotator->ResetVelocity();
}

void View3DContainer::EnableCurrent() {
  if (Utils::ChangeGameObjectActiveState(_currentGOTransform, true) && _currentLODGroup) {
    _currentLODGroup->ForceLevel(0);
  }
  SetControlsEnabled(true);
}

void View3DContainer::DisableCurrent() {
  Utils::ChangeGameObjectActiveState(_currentGOTransform, false);
  SetControlsEnabled(false);
}

void View3DContainer::SetControlsEnabled(bool enabled) {
  Utils::ChangeComponentEnableState(_rotator, enabled);
  Utils::ChangeComponentEnableState(_scaler, enabled);
}

void View3DContainer::Clean() {
  for (int i = 0; i < _container->ChildCount(); ++i) {
    engine::Destroy(_container->Child(i));
  }
}

// ---- the finger

void View3DContainer::InitCallbacks(StateSetter setUIObjectsState, WidgetGetter getActionWidget) {
  _setUIObjectsStateFunc = std::move(setUIObjectsState);
  _getActionWidgetFunc = std::move(getActionWidget);
}

void View3DContainer::OnDragStartHandler() {
  // Touching the model stops it from coasting on.
  _rotator->ResetVelocity();
  _rotating = true;
  UpdateUIObjectsState();
}

void View3DContainer::OnDragHandler(engine::Vec2 delta) {
  // While the scale is still moving, drags are dropped, so a pinch doesn't turn the model as well.
  if (!_scaler || !_scaler->IsZoomingActive()) {
    // The sign is turned round: a drag of 10 pixels to positive x lowers the angle.
    _rotator->AddVelocity(-delta.x);
  }
}

void View3DContainer::OnDragEndHandler() {
  _rotating = false;
  UpdateUIObjectsState();
}

void View3DContainer::OnAreaDisabled() {
  _rotating = false;
  if (_scaler) {
    _scaler->ZoomOut(true);
  }
}

bool View3DContainer::IsZoomed() const {
  return _scaler && _scaler->IsZoomed();
}

void View3DContainer::UpdateUIObjectsState() {
  // Not only while the scale moves: that of an area that is left is back at once.
  if (_setUIObjectsStateFunc) {
    // The panels show only when the model is neither zoomed nor being dragged.
    _setUIObjectsStateFunc(!IsZoomed() && !_rotating);
  }
}

}  // namespace GameUI
