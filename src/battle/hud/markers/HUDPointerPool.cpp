/*
 * Keeps markers in a map by id and reuses them instead of destroying them. Init has to supply the
 * root and camera before Take can aim a marker. Take marks one busy, FreePointer gives it up, and
 * a freed one stays in the map until an unknown id claims it.
 */
#include "battle/hud/markers/HUDPointerPool.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/text/Format.h"
#include "engine/ui/UIRoot.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Lookup.h"

namespace GameUI::Battle::HUD {

using engine::Ref;

REGISTER(HUDPointerPool)

void HUDPointerPool::Init(const Ref<engine::UIRoot>& root, const Ref<engine::Camera>& camera) {
  if (!root || !camera) {
    ExceptionAnalytic::Instance().AddException("[{0}.Init(...)] Argument is null - {1}", Class().Name(),
                                               root ? "Camera" : "UIRoot");
    return;
  }
  _root = root;
  _camera = camera;
}

void HUDPointerPool::DisablePointer(std::int64_t id) {
  if (const PointerRef pointer = Find(id)) {
    pointer->Disable();
  }
}

void HUDPointerPool::FreePointer(std::int64_t id) {
  if (const PointerRef pointer = Find(id)) {
    pointer->Free();
  }
}

void HUDPointerPool::ResetView() {
  for (const auto& [id, pointer] : _pointers) {
    pointer->Disable();
    pointer->Free();
  }
}

HUDPointerPool::PointerRef HUDPointerPool::Take(std::int64_t id, const Ref<engine::Object>& target, float delayInSec) {
  // A known id gets its own marker back, freed or not.
  PointerRef pointer = Find(id);
  if (!pointer) {
    pointer = CreatePointerOrGetFromPool();
    _pointers[id] = pointer;
  }
  // _root and _camera are set together, so this test stands for both.
  if (_root) {
    pointer->Init(_camera, target, *_root, delayInSec);
  }
  // The marker gets the list as it is now; a later KeepClearOf on the pool reaches it only when it
  // is taken again.
  pointer->KeepClearOf(_keptClear);
  pointer->Use();
  return pointer;
}

HUDPointerPool::PointerRef HUDPointerPool::Find(std::int64_t id) const {
  return ValueOr(_pointers, id);
}

HUDPointerPool::PointerRef HUDPointerPool::CreatePointerOrGetFromPool() {
  const auto free = std::ranges::find_if(_pointers, [](const auto& entry) { return !entry.second->IsBusy(); });
  if (free == _pointers.end()) {
    return engine::Clone(_template, Owner());
  }
  // Units' numbers begin anew after 255: under its old one it would be found while it serves another.
  const PointerRef pointer = free->second;
  // The Ref has to be copied out before this, since erasing ends the entry that free points to.
  _pointers.erase(free);
  return pointer;
}

}  // namespace GameUI::Battle::HUD
