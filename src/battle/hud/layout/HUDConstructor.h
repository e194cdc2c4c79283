#pragma once

#include <optional>
#include <vector>

#include "battle/hud/layout/DraggableItemWithBounds.h"
#include "battle/hud/layout/HUDLayout.h"
#include "battle/hud/layout/WexaBoundsDrawer.h"

namespace GameHUDLayoutConstruction {

class HUDLayoutConstructorPopup;

// The rules of the layout editor, on a copy of the HUD that does nothing: items stay whole on the screen, and none is
// dropped on another or on what can't be moved, or grows into it.
class HUDConstructor : public IDraggableItemWithBoundsEventsListener {
 public:
  HUDConstructor(HUDLayoutConstructorPopup& constructorWin, float maxScaleMultiplayer,
                 const engine::Ref<ObjectHighlighter>& highlighterTemplate,
                 std::vector<engine::Ref<engine::Object>> fixed);

  // The items can be touched from the next frame on.
  void Init(const engine::Ref<engine::Object>& hudTemplate, const engine::Ref<engine::Object>& hudContainer,
            const engine::Ref<engine::Panel>& mainPanel);
  void Store();
  void RestoreDefault();
  // Nothing is selected.
  void Clean();

  void OnPress(BaseDraggableItemWithBounds& item, bool isPressed) override;
  void OnDrag(BaseDraggableItemWithBounds& item, engine::Vec2 delta) override;
  void OnDragEnd(BaseDraggableItemWithBounds& item) override;

 private:
  using ItemRef = engine::Ref<BaseDraggableItemWithBounds>;

  engine::Routine PrepareItems(engine::Ref<engine::Object> hud);
  void DropHeldItem();
  std::vector<engine::Box> GetIntersections() const;
  float GetCurrentScaleValueForItem(const BaseDraggableItemWithBounds& item) const;
  void ShowScaleSlider();
  void OnScaleSliderProgressChanged(float progress);
  void Redraw();

  HUDLayoutConstructorPopup* _constructorPopup;
  float _maxScaleMultiplayer;
  WexaBoundsDrawer _boundsDrawer;
  std::optional<HUDLayout> _hudLayout;
  std::vector<engine::Ref<engine::Object>> _fixed;
  std::vector<ItemRef> _draggableItems;
  ItemRef _selectedItem;
  // Only one moves at a time, so that none takes the place to which another may have to return.
  ItemRef _heldItem;
};

}  // namespace GameHUDLayoutConstruction
