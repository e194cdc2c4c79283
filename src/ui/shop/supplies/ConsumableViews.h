#pragma once

#include <vector>

#include "ui/shop/items/EquipmentBaseInfoView.h"
#include "ui/shop/items/ItemCells.h"

// The cells and descriptions of grenades and boosters.
namespace GameUI {

class ImpactCharacteristicItem;
class ItemCharacteristicItem;

// With how many the player has.
class ConsumableItemView : public ShopJexItemViewItem {
 public:
  using ShopJexItemViewItem::Fill;
  void Fill(const ItemRef& item) override;

 private:
  engine::Ref<engine::Object> _countPanel;
  engine::Ref<engine::Label> _countLabel;

  COMPONENT(ConsumableItemView, ShopJexItemViewItem)
  FIELDS(_countPanel, _countLabel)
};

// More can be bought of what the player has already.
class ConsumableInfoView : public EquipmentBaseInfoView {
 protected:
  States DetermineStates() const override;
  void FillCharacteristics() override;

 private:
  engine::Ref<engine::Object> _cantEquipStateViewGO;

  COMPONENT(ConsumableInfoView, EquipmentBaseInfoView)
  FIELDS(_cantEquipStateViewGO)
};

class BoosterInfoView : public ConsumableInfoView {
 protected:
  void FillCharacteristics() override;

 private:
  engine::Ref<engine::LocalisedLabel> _healValueLoc;
  engine::Ref<engine::LocalisedLabel> _limitCountLoc;

  COMPONENT(BoosterInfoView, ConsumableInfoView)
  FIELDS(_healValueLoc, _limitCountLoc)
};

// Its damage, or else in words what it does.
class GrenadeInfoView : public ConsumableInfoView {
 protected:
  States DetermineStates() const override;
  void FillCharacteristics() override;

 private:
  engine::Ref<ItemCharacteristicItem> _damageValue;
  std::vector<engine::Ref<ImpactCharacteristicItem>> _impactItems;
  engine::Ref<engine::LocalisedLabel> _descLocLabel;

  COMPONENT(GrenadeInfoView, ConsumableInfoView)
  FIELDS(_damageValue, _impactItems, _descLocLabel)
};

}  // namespace GameUI
