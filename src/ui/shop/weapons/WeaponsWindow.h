#pragma once

#include "profile/WeaponSlot.h"
#include "ui/shop/items/ItemsListWindowBase.h"

namespace GameUI {

class BaseFilterButton;
class UIAlphaScaleTweenersGroup;
class WeaponsFilterButton;
class WeaponsFilterPanel;

// The weapons of one slot of the kit, type by type.
class WeaponsWindow : public ItemsListWindowBase {
 public:
  // Before it is shown. It then opens on the weapon of the kit; without this call, where it was left.
  void Init(WeaponSlot::SlotType slot);
  std::string WindowTitle() const override;
  // One weapon gives way to another; cells and tabs wait until that is over.
  bool IsChangingWeapon() const;

 protected:
  ItemActions Actions() override;
  void Listen(bool listens) override;
  void Fill() override;
  ContainedItemType StageType() const override { return ContainedItemType::Weapon; }
  void SelectItem(const CellRef& cell) override;
  void OnItemClicked(ShopJexItemViewItem& cell) override;
  void OnCreated() override;
  void OnDisabled() override;

 private:
  void FillWithFilterData(BaseFilterButton& tab);
  engine::Routine ChangeWeapon();

  engine::Ref<WeaponsFilterPanel> _filterPanel;
  engine::Ref<UIAlphaScaleTweenersGroup> _effects;  // hides the description meanwhile

  WeaponSlot::SlotType _currentWpnSlotType = WeaponSlot::SlotType::None;
  engine::Ref<WeaponsFilterButton> _currentFilter;
  ItemRef _selectedWpnModel;  // the one that is described
  engine::RoutineHandle _change;

  COMPONENT(WeaponsWindow, ItemsListWindowBase)
  FIELDS(_filterPanel, _effects)
};

}  // namespace GameUI
