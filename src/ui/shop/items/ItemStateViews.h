#pragma once

#include "engine/core/Component.h"
#include "ui/shop/items/ItemActions.h"

namespace engine {
class LocalisedParams;
}

// The panels beside a list that tell what can be done with the selected item.
namespace GameUI {

class BigPriceView;
class BlueprintSmallPanel;
class CraftItemPanel;
class SaleOldPriceView;
class UpgradePanelBase;
namespace Additional {
class TimerPanel;
}

class ItemViewStateBase : public engine::Component {
 public:
  bool IsStateActive() const { return Owner().ActiveSelf(); }
  void SetState(bool newState) { Owner().SetActive(newState); }

  COMPONENT(ItemViewStateBase, engine::Component)
  FIELDS()
};

// No item is selected; its button empties the place.
class ItemEmptyStateView : public ItemViewStateBase {
 public:
  void InitCallbacks(std::function<void()> onEquipBtnClicked) { _onEquipBtnClicked = std::move(onEquipBtnClicked); }
  void Fill(std::function<bool()> isAnyItemEquippedInSlot);
  void Refill() { SetEquippedState(!_isAnyItemEquippedInSlot || !_isAnyItemEquippedInSlot()); }
  void SetEquippedState(bool equipped);
  void OnEquipBtnClicked();

 private:
  engine::Ref<engine::Object> _equippedPanel;
  engine::Ref<engine::Object> _equipBtn;
  std::function<void()> _onEquipBtnClicked;
  std::function<bool()> _isAnyItemEquippedInSlot;

  COMPONENT(ItemEmptyStateView, ItemViewStateBase)
  FIELDS(_equippedPanel, _equipBtn)
  METHODS(OnEquipBtnClicked)
};

// The level that the item needs, and the blueprints that were collected for it.
class ItemLockedStateView : public ItemViewStateBase {
 public:
  void Fill(const JexItem& item);

 private:
  engine::Ref<engine::LocalisedParams> _needLvlLocParams;
  engine::Ref<BlueprintSmallPanel> _bpPanel;

  COMPONENT(ItemLockedStateView, ItemViewStateBase)
  FIELDS(_needLvlLocParams, _bpPanel)
};

// The one way in which the item can be had.
class ItemNotBuyedStateView : public ItemViewStateBase {
 public:
  void InitCallbacks(const ItemActions& actions);
  void Fill(const std::shared_ptr<JexItem>& item);
  const std::shared_ptr<JexItem>& ItemModel() const { return _itemModel; }

  void OnBuyBtnClicked() { ItemActions::Run(_actions.Buy, _itemModel); }
  void OnInChestsBtnClicked() { ItemActions::Run(_actions.InChests, _itemModel); }
  void OnInBankBtnClicked() { ItemActions::Run(_actions.InBank, _itemModel); }
  void OnInSeasonBtnClicked() { ItemActions::Run(_actions.InSeason, _itemModel); }

 private:
  engine::Ref<engine::Object> _buyPanelGO;
  engine::Ref<BigPriceView> _buyBtnPriceView;
  engine::Ref<engine::Object> _noPriceNote;
  engine::Ref<SaleOldPriceView> _saleView;
  engine::Ref<engine::Object> _onlyInChestPanel;
  engine::Ref<engine::Object> _onlyInBankPanel;
  engine::Ref<engine::Object> _onlyInSeasonPanel;
  engine::Ref<CraftItemPanel> _craftPanel;
  ItemActions _actions;
  std::shared_ptr<JexItem> _itemModel;

  COMPONENT(ItemNotBuyedStateView, ItemViewStateBase)
  FIELDS(_buyPanelGO, _buyBtnPriceView, _noPriceNote, _saleView, _onlyInChestPanel, _onlyInBankPanel,
         _onlyInSeasonPanel, _craftPanel)
  METHODS(OnBuyBtnClicked, OnInChestsBtnClicked, OnInBankBtnClicked, OnInSeasonBtnClicked)
};

// The player owns it: it can be equipped and upgraded, and may be rented.
class ItemUnequippedStateView : public ItemViewStateBase {
 public:
  void InitCallbacks(const ItemActions& actions);
  // None stands for what is there without any item.
  void Fill(const std::shared_ptr<JexItem>& item);

  virtual void OnEquipBtnClicked() { ItemActions::Run(_actions.Equip, _itemModel); }
  void OnUpgradeBtnClicked() { ItemActions::Run(_actions.Upgrade, _itemModel); }

 private:
  engine::Ref<Additional::TimerPanel> _timerPanel;
  engine::Ref<UpgradePanelBase> _upgPanel;
  ItemActions _actions;
  std::shared_ptr<JexItem> _itemModel;

  COMPONENT(ItemUnequippedStateView, ItemViewStateBase)
  FIELDS(_timerPanel, _upgPanel)
  METHODS(OnEquipBtnClicked)
};

class ItemEquippedStateView : public ItemUnequippedStateView {
 public:
  void OnEquipBtnClicked() override {}

  COMPONENT(ItemEquippedStateView, ItemUnequippedStateView)
  FIELDS()
};

}  // namespace GameUI
