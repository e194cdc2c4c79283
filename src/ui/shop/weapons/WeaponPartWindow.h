#pragma once

#include <any>

#include "data/catalogue/Weapon.h"
#include "ui/shop/items/ItemsListWindowBase.h"

namespace GameUI {

class BaseFilterButton;
class EmptyJexItemView;
class WeaponPartsFilterPanel;

// The parts that fit one weapon, kind by kind. A selected part is only tried on the model. What is equipped is on the
// weapon at once; the server hears of it all when the player leaves.
class WeaponPartWindow : public ItemsListWindowBase {
 public:
  // Before it is shown.
  void Init(std::shared_ptr<Weapon> weapon, WeaponPart::Type partType);
  const std::shared_ptr<Weapon>& CurrentWeapon() const { return _currentWeapon; }
  void OnShowFadingIsDone() override;

 protected:
  ItemActions Actions() override;
  void Listen(bool listens) override;
  void Fill() override;
  ContainedItemType StageType() const override { return ContainedItemType::Weapon; }
  bool IsItemEquipped(const JexItem& item) const override;
  // The weapon with this part, or with none of its kind.
  void ShowModel(const ItemRef& item) override;
  void SelectItem(const CellRef& cell) override;
  void SelectEmptyItem() override;
  void Redraw() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void FillWithFilterData(BaseFilterButton& tab);
  // None takes off the one that is on.
  void EquipPart(const ItemRef& part);
  void OnRentEnd(const ItemRef& item);
  // In place of the head's way back.
  void ApplyChanges();
  void OnResponse() { _haveResponse = true; }
  void OnWaitOver(const std::string& result, const std::any& data);

  engine::Ref<EmptyJexItemView> _emptyItem;
  engine::Ref<WeaponPartsFilterPanel> _filterPanel;

  std::shared_ptr<Weapon> _currentWeapon;
  WeaponPart::Type _currentPartType = WeaponPart::Type::NONE;
  // Of the kind that it was opened on; they count as seen when it is hidden.
  std::vector<std::shared_ptr<WeaponPart>> _newParts;
  std::weak_ptr<void> _backHandlerLife;  // as long as the head holds that handler
  bool _haveResponse = false;

  COMPONENT(WeaponPartWindow, ItemsListWindowBase)
  FIELDS(_emptyItem, _filterPanel)
};

}  // namespace GameUI
