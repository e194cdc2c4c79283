#pragma once

#include "engine/core/Component.h"
#include "ui/shop/viewer3d/ContainedItemType.h"
#include "ui/shop/viewer3d/IViewerHandler.h"

namespace engine {
class TouchListener;
}

namespace GameUI {

class UIAlphaScaleTweenersGroup;

// The area of a window in which the finger turns the model of one kind. Panels get out of the way meanwhile, and while
// the model is zoomed.
class Viewer3DDragController : public engine::Component {
 public:
  ContainedItemType ItemType() const { return _itemType; }
  void InitCallbacksInterface(const engine::Ref<IViewerHandler>& handler);
  const engine::Ref<engine::Widget>& GetActionWidget() const { return _actionWidget; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);
  void StartDrag();
  void Drag(engine::Vec2 delta);
  void EndDrag();
  void SetObjectsState(bool active);

  engine::Ref<engine::Widget> _actionWidget;
  engine::Ref<engine::TouchListener> _eventListener;
  ContainedItemType _itemType = ContainedItemType::None;
  std::vector<engine::Ref<UIAlphaScaleTweenersGroup>> _disableWhenWpnPreviewing;

  engine::Ref<IViewerHandler> _viewerHandler;
  bool _isDragging = false;
  bool _arePanelsShown = true;

  COMPONENT(Viewer3DDragController, engine::Component)
  FIELDS(_actionWidget, _eventListener, _itemType, _disableWhenWpnPreviewing)
};

}  // namespace GameUI
