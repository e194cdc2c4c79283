#pragma once

#include "data/catalogue/WeaponType.h"
#include "profile/WeaponSlot.h"
#include "ui/shop/items/FilterPanel.h"

namespace GameUI {

class WeaponsFilterButton : public BaseFilterButton {
 public:
  WeaponSlot::SlotType SlotType() const { return _slotType; }
  WeaponType WpnType() const { return _wpnType; }
  void UpdateNewItemsNotifications();

 private:
  WeaponSlot::SlotType _slotType = WeaponSlot::SlotType::Main;
  WeaponType _wpnType = WeaponType::NONE;

  COMPONENT(WeaponsFilterButton, BaseFilterButton)
  FIELDS(_slotType, _wpnType)
};

// A tab for each type of weapon. Only those of the main slot are ever shown: the other slots list one type.
class WeaponsFilterPanel : public BaseFilterPanel {
 public:
  using TabRef = engine::Ref<WeaponsFilterButton>;

  void PrepareFilterPanel(WeaponSlot::SlotType slot);
  // The first one of the slot.
  TabRef GetDefaultTab(WeaponSlot::SlotType slot) const;
  TabRef GetTabByWeaponType(WeaponType type) const { return FindTab(&WeaponsFilterButton::WpnType, type); }
  // What was looked at meanwhile no longer counts as new.
  void SelectTypeTab(const engine::Ref<BaseFilterButton>& selected) override;

  COMPONENT(WeaponsFilterPanel, BaseFilterPanel)
  FIELDS()
};

}  // namespace GameUI
