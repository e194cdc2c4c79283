#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/ui/LocalisedLabel.h"
#include "ui/shop/items/ItemActions.h"
#include "ui/shop/items/ItemStateViews.h"

namespace GameUI {

// Describes the item that is selected in a list, and offers what can be done with it.
class EquipmentBaseInfoView : public engine::Component {
 public:
  using ItemRef = std::shared_ptr<JexItem>;

  virtual void InitCallbacks(const ItemActions& actions);
  // None stands for an empty place.
  void Fill(const ItemRef& item);
  const ItemRef& ItemModel() const { return _itemModel; }

 protected:
  // Which of the state views are shown.
  struct States {
    bool Locked = false;
    bool NotBuyed = false;
    bool Equipped = false;
    bool Unequipped = false;
  };
  // What the player owns or uses is never locked.
  static States StatesOf(const JexItem& item, bool isEquipped);

  virtual std::string EmptyItemNameTerm() const { return "Gui/txtWithoutItem_Others"; }
  virtual States DetermineStates() const;
  // All that is particular to its kind of item.
  virtual void FillCharacteristics() {}

 private:
  engine::Ref<engine::LocalisedLabel> _nameLoc;
  engine::Ref<engine::LocalisedLabel> _subTypeLocLabel;
  engine::Ref<engine::Label> _subTypeLabel;
  engine::Ref<ItemLockedStateView> _lockedStateView;
  engine::Ref<ItemNotBuyedStateView> _notBuyedStateView;
  engine::Ref<ItemEquippedStateView> _equippedStateView;
  engine::Ref<ItemUnequippedStateView> _unequippedStateView;
  ItemRef _itemModel;

  COMPONENT(EquipmentBaseInfoView, engine::Component)
  FIELDS(_nameLoc, _subTypeLocLabel, _subTypeLabel, _lockedStateView, _notBuyedStateView, _equippedStateView,
         _unequippedStateView)
};

}  // namespace GameUI
