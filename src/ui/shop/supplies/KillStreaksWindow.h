#pragma once

#include "profile/KillStreakSlot.h"
#include "ui/shop/items/ItemsListWindowBase.h"

namespace GameUI {

class BaseFilterButton;
class BaseFilterPanel;

// The killstreaks, for one of the kit's two slots at a time.
class KillStreaksWindow : public ItemsListWindowBase {
 public:
  // Before it is shown. Without an item it opens on the killstreak of the slot.
  void Init(KillStreakSlot::Slot slot, ItemRef itemToSelectOnShow);
  std::string WindowTitle() const override;

 protected:
  ItemActions Actions() override;
  void Listen(bool listens) override;
  void Fill() override;
  ContainedItemType StageType() const override { return ContainedItemType::KillStreak; }
  bool IsItemEquipped(const JexItem& item) const override;
  void OnCreated() override;

 private:
  void OnSlotTabBtnClicked(BaseFilterButton& tab);

  engine::Ref<BaseFilterPanel> _tabs;
  KillStreakSlot::Slot _killStreakSlot = KillStreakSlot::Slot::First;
  ItemRef _itemToSelectOnShow;

  COMPONENT(KillStreaksWindow, ItemsListWindowBase)
  FIELDS(_tabs)
};

}  // namespace GameUI
