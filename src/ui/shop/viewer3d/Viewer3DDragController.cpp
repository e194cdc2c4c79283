/*
 * Passes the touches on an area of a window to the handler of its model, and hides the window's
 * panels during a drag or a zoom. In return the handler gets two callbacks: one shows or hides the
 * panels, the other tells it the action widget. Moves and ends count only after a start that found
 * a handler, which _isDragging records.
 */
#include "ui/shop/viewer3d/Viewer3DDragController.h"

#include "engine/core/Log.h"
#include "engine/ui/Touch.h"
#include "engine/ui/Widget.h"
#include "foundation/Listening.h"
#include "ui/framework/widgets/UIAlphaScaleTweener.h"

namespace GameUI {

REGISTER(Viewer3DDragController)

void Viewer3DDragController::InitCallbacksInterface(const engine::Ref<IViewerHandler>& handler) {
  _viewerHandler = handler;
  const engine::Ref<Viewer3DDragController> self = this;
  handler->InitCallbacks([self](bool active) { self->SetObjectsState(active); },
                         [self] { return self->GetActionWidget(); });
}

void Viewer3DDragController::OnEnabled() {
  Listen(true);
  // Several windows show the same kind; the one in front is told.
  if (_viewerHandler) {
    InitCallbacksInterface(_viewerHandler);
  }
  // The window may have been left while its model was zoomed.
  SetObjectsState(true);
}

void Viewer3DDragController::OnDisabled() {
  Listen(false);
  // The listener is detached by now, so the end of a running drag would not arrive here. Without
  // the reset, moves after the next enabling could pass without a start.
  _isDragging = false;
  if (_viewerHandler) {
    _viewerHandler->OnAreaDisabled();
  }
}

void Viewer3DDragController::Listen(bool listens) {
  if (_eventListener) {
    SetListening(listens, _eventListener->OnDragStart, this, &Viewer3DDragController::StartDrag);
    SetListening(listens, _eventListener->OnDrag, this, &Viewer3DDragController::Drag);
    SetListening(listens, _eventListener->OnDragEnd, this, &Viewer3DDragController::EndDrag);
  } else if (listens) {
    engine::Log::Error("[Viewer3DDragController] _eventListener is null");
  }
}

void Viewer3DDragController::StartDrag() {
  if (_viewerHandler) {
    SetObjectsState(false);
    _isDragging = true;
    _viewerHandler->OnDragStartHandler();
  }
}

void Viewer3DDragController::Drag(engine::Vec2 delta) {
  if (_isDragging) {
    _viewerHandler->OnDragHandler(delta);
  }
}

void Viewer3DDragController::EndDrag() {
  if (std::exchange(_isDragging, false)) {
    SetObjectsState(true);
    _viewerHandler->OnDragEndHandler();
  }
}

void Viewer3DDragController::SetObjectsState(bool active) {
  // Zoom outweighs a request to show: when a drag ends on a zoomed model, active is true but shown
  // is false, and the panels stay hidden.
  const bool shown = active && !(_viewerHandler && _viewerHandler->IsZoomed());
  // The tweens play only when the state changes, so repeated calls don't restart them.
  if (std::exchange(_arePanelsShown, shown) != shown) {
    for (const engine::Ref<UIAlphaScaleTweenersGroup>& panels : _disableWhenWpnPreviewing) {
      panels->Play(shown, false);
    }
  }
}

}  // namespace GameUI
