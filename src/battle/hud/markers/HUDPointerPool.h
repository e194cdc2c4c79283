#pragma once

#include <cstdint>

#include "battle/hud/markers/UIPointerToWorldObject.h"
#include "engine/core/OrderedMap.h"

namespace GameUI::Battle::HUD {

// Markers by a key. One that was freed serves the next key, and no longer answers to its own. Unknown keys are ignored.
class HUDPointerPool : public engine::Component {
 public:
  void Init(const engine::Ref<engine::UIRoot>& root, const engine::Ref<engine::Camera>& camera);
  void DisablePointer(std::int64_t id);
  // It stays shown until it is disabled.
  void FreePointer(std::int64_t id);
  void ResetView();
  // All markers that are taken from now on make room for what is shown below these.
  void KeepClearOf(std::vector<engine::Ref<engine::Object>> objects) { _keptClear = std::move(objects); }

 protected:
  using PointerRef = engine::Ref<HUDUIPointerToWorld>;

  // Busy, and aimed at the target.
  PointerRef Take(std::int64_t id, const engine::Ref<engine::Object>& target, float delayInSec);
  PointerRef Find(std::int64_t id) const;

  engine::OrderedMap<std::int64_t, PointerRef> _pointers;

 private:
  PointerRef CreatePointerOrGetFromPool();

  PointerRef _template;
  engine::Ref<engine::UIRoot> _root;
  engine::Ref<engine::Camera> _camera;
  std::vector<engine::Ref<engine::Object>> _keptClear;

  COMPONENT(HUDPointerPool, engine::Component)
  FIELDS(_template)
};

}  // namespace GameUI::Battle::HUD
