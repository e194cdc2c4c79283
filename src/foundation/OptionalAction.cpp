/*
 * Runs a slot's callbacks from a separate list, so that a handler can change the slot meanwhile.
 */
#include "foundation/OptionalAction.h"

#include "engine/core/Log.h"

void OptionalAction::Execute() {
  if (!CanExecute()) {
    engine::Log::Error("cant execute this handler");
    return;
  }
  // A handler may refill the slot.
  const std::vector<Handler> handlers = _isOneShot ? std::exchange(_handlers, {}) : _handlers;
  for (const Handler& handler : handlers) {
    handler();
  }
}
void OptionalAction::Modify(Handler handler) {
  // Empty functions are dropped, so CanExecute is true only with something to call.
  if (handler) {
    _handlers.push_back(std::move(handler));
  }
}
OptionalAction& OptionalAction::operator+(Handler handler) {
  Modify(std::move(handler));
  return *this;
}
