#pragma once

#include "ui/shop/items/ItemCells.h"

namespace GameUI {

// The cell of a weapon, pictured in its skin.
class WeaponItem : public JexUpgradableItemView {
 public:
  using JexUpgradableItemView::Fill;
  void Fill(const ItemRef& item, bool isSelected, ClickHandler onClickHandler) override;
  void FillRank(const BaseUpgrade* curUpg, const BaseUpgrade* lastUpg, bool showOnlyForBuyed) override;
  void OnItemClicked() override;

  COMPONENT(WeaponItem, JexUpgradableItemView)
  FIELDS()
};

}  // namespace GameUI
