#pragma once

#include "data/catalogue/ItemTypes.h"
#include "ui/shop/items/EquipmentBaseInfoView.h"
#include "ui/shop/items/FilterPanel.h"
#include "ui/shop/items/ItemCells.h"

// What the window of wears is made of. Shirts are the skins of Swat, and Pants those of Terror.
namespace GameUI {

class CharacteristicList;
class SellBlueprintsBtn;

// A skin bears the emblem of its side in place of the flag of its rarity.
class WearScrollListItem : public ShopJexItemViewItem {
 public:
  using ShopJexItemViewItem::Fill;
  void Fill(const ItemRef& item) override;
  void OnItemClicked() override;

 private:
  engine::Ref<engine::Object> _swatIcon;
  engine::Ref<engine::Object> _terrorIcon;

  COMPONENT(WearScrollListItem, ShopJexItemViewItem)
  FIELDS(_swatIcon, _terrorIcon)
};

class WearsTabButton : public BaseFilterButton {
 public:
  // That of Shirts holds the skins of both sides.
  JexWearType WearType() const { return _wt; }
  bool Holds(JexWearType type) const;
  void CountNews();

 private:
  JexWearType _wt = JexWearType::None;

  COMPONENT(WearsTabButton, BaseFilterButton)
  FIELDS(_wt)
};

// Describes a wear. Without one, it describes the default skin of the side that the soldier shows.
class WearInfoView : public EquipmentBaseInfoView {
 protected:
  std::string EmptyItemNameTerm() const override;
  States DetermineStates() const override;
  void FillCharacteristics() override;

 private:
  engine::Ref<CharacteristicList> _characteristics;
  engine::Ref<engine::LocalisedLabel> _skinTypeWarningLocLabel;
  engine::Ref<SellBlueprintsBtn> _sellBlueprintBtn;

  COMPONENT(WearInfoView, EquipmentBaseInfoView)
  FIELDS(_characteristics, _skinTypeWarningLocLabel, _sellBlueprintBtn)
};

// The type of the skins of the side that the soldier shows.
JexWearType ShownSkinType();
std::string DefaultSkinNameTerm(JexWearType type);

}  // namespace GameUI
