/*
 * Fills the panels for an item that is absent, locked, not bought or owned, and connects their
 * buttons to actions. The callbacks are set once and the item with each fill, so a button acts on
 * the item that was filled last. Which parts of a panel show follows mostly from SourceOf. Panels
 * that are checked for null may be left out of a template.
 */
#include "ui/shop/items/ItemStateViews.h"

#include "data/catalogue/JexItem.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/Utils.h"
#include "ui/framework/widgets/TimerPanel.h"
#include "ui/shop/BigPriceView.h"
#include "ui/shop/items/ShopItemStateView.h"
#include "ui/shop/prices/OfferBadges.h"
#include "ui/shop/upgrades/BlueprintPanels.h"
#include "ui/shop/upgrades/UpgradePanels.h"

using Vexil::Utils;

namespace GameUI {

REGISTER(ItemViewStateBase)
REGISTER(ItemEmptyStateView)
REGISTER(ItemLockedStateView)
REGISTER(ItemNotBuyedStateView)
REGISTER(ItemUnequippedStateView)
REGISTER(ItemEquippedStateView)

void ItemEmptyStateView::Fill(std::function<bool()> isAnyItemEquippedInSlot) {
  _isAnyItemEquippedInSlot = std::move(isAnyItemEquippedInSlot);
  // With no function, or one that answers false, the empty place itself counts as equipped and the
  // button hides. Refill asks the same function again later.
  Refill();
}

void ItemEmptyStateView::SetEquippedState(bool equipped) {
  _equippedPanel->SetActive(equipped);
  _equipBtn->SetActive(!equipped);
}

void ItemEmptyStateView::OnEquipBtnClicked() {
  if (_onEquipBtnClicked) {
    _onEquipBtnClicked();
  }
}

void ItemLockedStateView::Fill(const JexItem& item) {
  _needLvlLocParams->Set("VALUE", std::to_string(item.NeedLvl()));
  if (_bpPanel) {
    // Only an item that comes from blueprints shows their progress; for others the panel is hidden
    // and keeps its old content.
    const bool isCrafted = SourceOf(item) == ItemSource::Blueprints;
    _bpPanel->Owner().SetActive(isCrafted);
    if (isCrafted) {
      _bpPanel->Fill(item.BlueprintRel());
    }
  }
}

void ItemNotBuyedStateView::InitCallbacks(const ItemActions& actions) {
  _actions = actions;
  if (_craftPanel) {
    // The craft panel gets its two actions directly, so they don't pass through the handlers of
    // this view.
    _craftPanel->InitCallbacks(actions.Craft, actions.Buy);
  }
}

void ItemNotBuyedStateView::Fill(const std::shared_ptr<JexItem>& item) {
  _itemModel = item;
  const ItemSource source = SourceOf(*item);
  // One source turns on at most one of these panels: for Chests only _onlyInChestPanel shows, and
  // the craft panel below is switched off.
  Utils::ChangeGameObjectActiveState(_buyPanelGO, source == ItemSource::Purchase);
  Utils::ChangeGameObjectActiveState(_onlyInChestPanel, source == ItemSource::Chests);
  Utils::ChangeGameObjectActiveState(_onlyInBankPanel, source == ItemSource::BankPacks);
  Utils::ChangeGameObjectActiveState(_onlyInSeasonPanel, source == ItemSource::Season);
  if (source == ItemSource::Purchase) {
    _buyBtnPriceView->FillWithInGameCurrency(item->ShopCost(), false, false);
    // Behind the button it would shine through while both fade in.
    _noPriceNote->SetActive(!_buyBtnPriceView->Owner().ActiveSelf());
    _saleView->Fill(item->PrevShopCost());
  }
  if (_craftPanel) {
    _craftPanel->SetCraftPanelState(source == ItemSource::Blueprints);
    if (source == ItemSource::Blueprints) {
      _craftPanel->Fill(item);
    }
  }
}

void ItemUnequippedStateView::InitCallbacks(const ItemActions& actions) {
  _actions = actions;
  if (_upgPanel) {
    // The item is read at the tap, not now, so the panel needn't be connected again for each item.
    _upgPanel->InitCallbacks([this] { OnUpgradeBtnClicked(); });
  }
}

void ItemUnequippedStateView::Fill(const std::shared_ptr<JexItem>& item) {
  _itemModel = item;
  if (_timerPanel) {
    // Both casts in this method turn a null item into null, so an empty place hides the timer and
    // gives the upgrade panel nothing to show.
    const auto rented = std::dynamic_pointer_cast<JexRentableItem>(item);
    _timerPanel->Init(rented);
    _timerPanel->Owner().SetActive(rented && rented->IsRentActive());
    _timerPanel->UpdateTimer();
  }
  if (_upgPanel) {
    _upgPanel->Fill(dynamic_cast<IUpgradableJexItem*>(item.get()));
  }
}

}  // namespace GameUI
