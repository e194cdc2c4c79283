/*
 * Empties a listener's events, though not its bound call lists, and gives an object's listener,
 * adding one where there is none.
 */
#include "engine/core/Object.h"
#include "engine/ui/Touch.h"

namespace engine {

REGISTER(TouchListener)

void TouchListener::Clear() {
  OnPress.Clear();
  OnClick.Clear();
  OnDoubleClick.Clear();
  OnDragStart.Clear();
  OnDrag.Clear();
  OnDragEnd.Clear();
}

TouchListener& Listener(const Ref<Object>& object) {
  const Ref<TouchListener> listener = object->Get<TouchListener>();
  return listener ? *listener : *object->Add<TouchListener>();
}

}  // namespace engine
