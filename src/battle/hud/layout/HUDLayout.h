#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"

namespace GameHUDLayoutConstruction {

class BaseDraggableItemWithBounds;

// Where the movable items of one HUD stand and how large they are, to and from a text:
// [{"name":"Fire","position":{"x":"-120.5","y":"80","z":"0"},"scale":{"x":"1","y":"1","z":"1"}}]
class HUDLayout {
 public:
  explicit HUDLayout(const engine::Ref<engine::Object>& hud);

  std::string FormCurrentLayoutJSON() const;
  // As the player's layout.
  void Store() const;

  // Items that the text doesn't name stay, or all but one. What a larger screen had room for returns to this one.
  // Throws for a text of another form.
  void Restore(const std::string& layoutJSON, std::string_view only = {}) const;
  // The stored ones; nothing happens without. Items that another screen kept apart, and this one doesn't, have their
  // default places.
  void Restore() const;
  void RestoreDefault() const;

  void DisableDragAbility() const;

 private:
  bool SendHomeWhatOverlaps() const;
  void SetViewData(const std::string& name, const engine::Vec3& position, const engine::Vec3& scale) const;

  std::vector<engine::Ref<BaseDraggableItemWithBounds>> _draggableItems;
};

}  // namespace GameHUDLayoutConstruction
