/*
 * While the trigger is enabled, a collider entering on the Default layer runs the calls; then the
 * trigger stays, is switched off, or is destroyed with this object.
 */
#include "foundation/TriggerListener.h"

#include "engine/core/Layers.h"

REGISTER(TriggerListener)

bool TriggerListener::EnabledListener() const {
  return _activeTrigger && _activeTrigger->IsTrigger() && _activeTrigger->Enabled();
}
void TriggerListener::SetEnabledListener(bool enabled) {
  if (_activeTrigger && _activeTrigger->IsTrigger()) {
    _activeTrigger->SetEnabled(enabled);
  }
}
void TriggerListener::OnTriggerEnter(engine::Collider& other) {
  if (!EnabledListener() || engine::Layers::NameOf(other.Owner().Layer()) != "Default") {
    return;
  }
  // The calls come first, since the steps below may destroy this object.
  _onEnter();
  if (_afterFireDecision == EventFiredDecision::destroy) {
    engine::DestroyNow(_activeTrigger);
    engine::DestroyNow(Owner());
  } else if (_afterFireDecision == EventFiredDecision::disable) {
    SetEnabledListener(false);
  }
}
