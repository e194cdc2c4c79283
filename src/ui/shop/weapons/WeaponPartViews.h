#pragma once

#include "data/catalogue/Weapon.h"
#include "ui/shop/items/EquipmentBaseInfoView.h"
#include "ui/shop/items/FilterPanel.h"
#include "ui/shop/items/ItemCells.h"

// What the window of a weapon's parts is made of.
namespace GameUI {

class CharacteristicList;
class ItemEmptyStateView;

class WeaponPartItem : public ShopJexItemViewItem {
 public:
  using ShopJexItemViewItem::Fill;
  // A skin is pictured on the weapon of the window.
  void Fill(const ItemRef& item) override;

 protected:
  // A part without a translation goes by its system name.
  void FillNameLabel(const std::string& term) override;

  COMPONENT(WeaponPartItem, ShopJexItemViewItem)
  FIELDS()
};

class WeaponPartFilterButton : public BaseFilterButton {
 public:
  WeaponPart::Type PartType() const { return _partType; }

 private:
  WeaponPart::Type _partType = WeaponPart::Type::NONE;

  COMPONENT(WeaponPartFilterButton, BaseFilterButton)
  FIELDS(_partType)
};

class WeaponPartsFilterPanel : public BaseFilterPanel {
 public:
  // Shows the kinds that the weapon takes, with how many new parts each has, and marks one.
  void Fill(const Weapon& weapon, WeaponPart::Type selected);

  COMPONENT(WeaponPartsFilterPanel, BaseFilterPanel)
  FIELDS()
};

// Describes a part, or the place without one. A part counts as equipped here when it is on any weapon.
class WeaponPartInfoPanel : public EquipmentBaseInfoView {
 public:
  // Without a part, the action of equipping gets none.
  void InitCallbacks(const ItemActions& actions) override;
  void Init(std::shared_ptr<Weapon> weapon, WeaponPart::Type type);

 protected:
  std::string EmptyItemNameTerm() const override;
  void FillCharacteristics() override;

 private:
  engine::Ref<ItemEmptyStateView> _emptyStateView;
  engine::Ref<engine::LocalisedLabel> _equippedNote;
  engine::Ref<CharacteristicList> _characteristics;
  engine::Ref<engine::Object> _empty;  // says that nothing changes
  engine::Ref<engine::Object> _sniperEmptyNotification;
  std::shared_ptr<Weapon> _currentWeapon;
  WeaponPart::Type _currentWpnPartType = WeaponPart::Type::NONE;

  COMPONENT(WeaponPartInfoPanel, EquipmentBaseInfoView)
  FIELDS(_emptyStateView, _equippedNote, _characteristics, _empty, _sniperEmptyNotification)
};

}  // namespace GameUI
