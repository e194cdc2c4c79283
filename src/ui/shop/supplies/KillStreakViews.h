/*
 * Declares the cell, slot tab, slot badge and description from which the killstreak window is
 * built. The window takes a slot from the tab and passes it to the info view through Init. The
 * cell and the info view each own a badge: the cell's shows whichever slot holds the item, the
 * info view's just a different slot from its own.
 */
#pragma once

#include "profile/KillStreakSlot.h"
#include "ui/shop/items/EquipmentBaseInfoView.h"
#include "ui/shop/items/FilterPanel.h"
#include "ui/shop/items/ItemCells.h"

namespace engine {
class LocalisedParams;
}

// What the window of killstreaks is made of.
namespace GameUI {

class CharacteristicList;

// Names a slot of the kit; hidden for None.
class KillStreakEquippedSlotPanel : public engine::Component {
 public:
  void Fill(KillStreakSlot::Slot usedSlot);

 private:
  engine::Ref<engine::LocalisedParams> _slotLabel;

  COMPONENT(KillStreakEquippedSlotPanel, engine::Component)
  FIELDS(_slotLabel)
};

class KillStreakItemView : public ShopJexItemViewItem {
 public:
  using ShopJexItemViewItem::Fill;
  // The using-declaration above keeps other overloads of Fill visible, which this override would
  // otherwise hide.
  void Fill(const ItemRef& item) override;
  void OnItemClicked() override;

 private:
  engine::Ref<KillStreakEquippedSlotPanel> _equippedSlotPanel;

  COMPONENT(KillStreakItemView, ShopJexItemViewItem)
  FIELDS(_equippedSlotPanel)
};

class KillstreaksSlotTabButton : public BaseFilterButton {
 public:
  KillStreakSlot::Slot SlotType() const { return _slotID; }

 private:
  // Listed in FIELDS, unlike the info view's slot, which code sets through Init.
  KillStreakSlot::Slot _slotID = KillStreakSlot::Slot::First;

  COMPONENT(KillstreaksSlotTabButton, BaseFilterButton)
  FIELDS(_slotID)
};

// Describes a killstreak for one slot. One that is in the other slot can't be equipped.
class KillStreakInfoView : public EquipmentBaseInfoView {
 public:
  // Call it before the view is filled: the states and the badge are both worked out against this
  // slot, which is First until then.
  void Init(KillStreakSlot::Slot slot) { _killStreakSlot = slot; }

 protected:
  States DetermineStates() const override;
  void FillCharacteristics() override;

 private:
  engine::Ref<KillStreakEquippedSlotPanel> _equippedInOtherSlotStateView;
  engine::Ref<engine::LocalisedLabel> _descLocLabel;
  engine::Ref<engine::Label> _executionCostLabel;
  engine::Ref<CharacteristicList> _characteristics;
  KillStreakSlot::Slot _killStreakSlot = KillStreakSlot::Slot::First;

  COMPONENT(KillStreakInfoView, EquipmentBaseInfoView)
  FIELDS(_equippedInOtherSlotStateView, _descLocLabel, _executionCostLabel, _characteristics)
};

}  // namespace GameUI
