/*
 * Fills the description of one item and shows the state view that fits it. Fill stores the item
 * first, because DetermineStates reads it from there, and ends with the hook for what a derived
 * view adds.
 */
#include "ui/shop/items/EquipmentBaseInfoView.h"

#include "data/catalogue/JexItem.h"
#include "ui/framework/windows/UIUtils.h"

namespace GameUI {

REGISTER(EquipmentBaseInfoView)

void EquipmentBaseInfoView::InitCallbacks(const ItemActions& actions) {
  _notBuyedStateView->InitCallbacks(actions);
  _equippedStateView->InitCallbacks(actions);
  _unequippedStateView->InitCallbacks(actions);
}

void EquipmentBaseInfoView::Fill(const ItemRef& item) {
  _itemModel = item;
  _nameLoc->SetTerm(item ? item->Name() : EmptyItemNameTerm());
  _subTypeLocLabel->SetTerm(item ? UIUtils::GetLocalizationTerm(item->RarityType()) : "Gui/txtSubTypeByDefault");
  UIUtils::SetLabelColorByRarityType(_subTypeLabel, item.get());

  const States states = DetermineStates();
  _lockedStateView->SetState(states.Locked);
  _notBuyedStateView->SetState(states.NotBuyed);
  _equippedStateView->SetState(states.Equipped);
  _unequippedStateView->SetState(states.Unequipped);
  // The locked view takes the item by reference and needs one; the last two are filled with null
  // as well.
  if (item) {
    _lockedStateView->Fill(*item);
    _notBuyedStateView->Fill(item);
  }
  _equippedStateView->Fill(item);
  _unequippedStateView->Fill(item);
  FillCharacteristics();
}

// Exactly one flag comes out true. Being equipped wins over the rest, so an item in use that isn't
// bought is only Equipped.
EquipmentBaseInfoView::States EquipmentBaseInfoView::StatesOf(const JexItem& item, bool isEquipped) {
  const bool isMissing = !isEquipped && !item.IsBuyed();
  return {.Locked = isMissing && item.IsLocked(),
          .NotBuyed = isMissing && !item.IsLocked(),
          .Equipped = isEquipped,
          .Unequipped = !isEquipped && item.IsBuyed()};
}

EquipmentBaseInfoView::States EquipmentBaseInfoView::DetermineStates() const {
  return _itemModel ? StatesOf(*_itemModel, _itemModel->IsUsedByLocalUser()) : States();
}

}  // namespace GameUI
