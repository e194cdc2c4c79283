/*
 * Checks a component's owner and flags where a call depends on them, and leaves the work on
 * callbacks, delayed calls and routines to Lifecycle and Routines.
 */
#include "engine/core/Component.h"

#include "engine/core/Lifecycle.h"
#include "engine/core/Log.h"

namespace engine {

const ClassInfo& Component::StaticClass() {
  static const ClassInfo info = ClassInfo::Make<Component>("Component");
  return info;
}

Component::Component() = default;
// The derived part is already gone here, while the fields of Component still exist for StopAll.
Component::~Component() {
  Routines::StopAll(*this);
}

Object& Component::Owner() const {
  if (_owner == nullptr) {
    throw InvalidOperation(Class().Name() + " was made without an object");
  }
  return *_owner;
}

std::string Component::Name() const {
  // Works without an owner, where Owner would throw.
  return _owner == nullptr ? Class().Name() : _owner->Name();
}
bool Component::IsAsset() const {
  return _owner != nullptr && _owner->IsAsset();
}

// Before creation, or under an inactive object, enabling only records the flag.
void Component::SetEnabled(bool enabled) {
  _enabled = enabled;
  if (!enabled) {
    Lifecycle::Disable(*this);
  } else if (_created && _owner != nullptr && _owner->ActiveInHierarchy()) {
    Lifecycle::Enable(*this);
  }
}

RoutineHandle Component::StartRoutine(Routine routine) {
  // The owner is tested first, since the other checks and the message need it.
  if (_owner == nullptr || !_owner->ActiveInHierarchy() || _ended) {
    Log::Error("A routine can't start because the object is inactive: " +
               (_owner == nullptr ? Class().Name() : _owner->ScenePath()));
    return {};
  }
  return Routines::Start(*this, routine);
}
void Component::StopRoutine(const RoutineHandle& routine) {
  Routines::Stop(*this, routine);
}
void Component::StopAllRoutines() {
  Routines::StopAll(*this);
}

void Component::CallLater(std::string method, float seconds) {
  Lifecycle::CallLater(*this, std::move(method), seconds);
}
void Component::CancelCalls(std::string_view method) {
  Lifecycle::CancelCalls(*this, method);
}

void Component::WatchPose() {
  _watchesPose = true;
  Owner()._watched = true;
  // Read for its effect: OnPoseChanged comes once until the pose is read again.
  Owner().LocalToWorld();
}

void Component::End(bool later) {
  Lifecycle::End(*this, later);
}

}  // namespace engine
