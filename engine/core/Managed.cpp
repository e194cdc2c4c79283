/*
 * Gives managed things their numbers and turns a destroy request into a timed end through
 * Lifecycle or a call of the target's own End, where a target that is none is passed over.
 */
#include "engine/core/Managed.h"

#include "engine/core/Lifecycle.h"
#include "engine/core/Log.h"

namespace engine {

namespace {
int made = 0;
}

Managed::Managed() : _id(++made) {}
Managed::~Managed() = default;

void Destroy(const Ref<Managed>& target, float seconds) {
  Managed* live = target.Get();
  if (live == nullptr) {
    return;
  }
  if (seconds > 0) {
    Lifecycle::EndLater(target, seconds);
  } else if (live->IsAsset()) {
    Log::Error("A loaded asset can't be destroyed: " + live->Name());
  } else {
    live->End(true);
  }
}

void DestroyNow(const Ref<Managed>& target, bool allowAssets) {
  // Also one that only waits for the end of the frame.
  Managed* reached = nullptr;
  // Get() gives null for what has already ended, while dereferencing still reaches it, and throws
  // once there is nothing.
  try {
    reached = &*target;
  } catch (const NullReference&) {
    return;
  }
  if (reached->IsAsset() && !allowAssets) {
    Log::Error("A loaded asset can't be destroyed: " + reached->Name());
  } else {
    reached->End(false);
  }
}

}  // namespace engine
