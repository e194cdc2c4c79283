/*
 * Fills the cells that show a catalogue item and works out how each stands to the player. A fill
 * stores the item and draws its common parts; a list cell then sets its selected look, derives one
 * ViewState and turns on the view for it. The later steps read the stored item, so they must
 * follow the common part. A click first marks the item as inspected and then runs the handler from
 * the last fill.
 */
#include "ui/shop/items/ItemCells.h"

#include "economy/ShopUpgradesManager.h"
#include "foundation/Utils.h"
#include "profile/NewlyAddedItemsManager.h"
#include "ui/framework/windows/UIUtils.h"

using Vexil::Utils;

namespace GameUI {

REGISTER(BaseJexItemViewItem)
REGISTER(ShopJexItemViewItem)
REGISTER(JexUpgradableItemView)

namespace {

using ViewState = ShopJexItemViewItem::ViewState;

constexpr engine::Colour LOCKED_TINT = engine::Colour::FromBytes(255, 255, 255, 80);

// Equipped comes before owned, and owned before locked. An owned item that still reports itself
// locked is therefore Unequipped, and an equipped one that isn't owned is still Equipped.
ViewState StateOf(const JexItem& item, bool isEquipped, bool isOwned) {
  if (isEquipped || isOwned) {
    return isEquipped ? ViewState::Equipped : ViewState::Unequipped;
  }
  return item.IsLocked() ? ViewState::Locked : ViewState::NotBuyed;
}

}  // namespace

// The blueprint popup gets the big picture, if there is one. Other callers of this overload get
// the small one at a fixed aspect.
void BaseJexItemViewItem::Fill(const ItemRef& item, bool isForBlueprintPurchasePopup) {
  Show(item, isForBlueprintPurchasePopup);
  if (!isForBlueprintPurchasePopup) {
    _tex->SetFixedAspect(true);
  }
}

void BaseJexItemViewItem::Show(const ItemRef& item, bool prefersBigIcon) {
  _itemData = item;
  if (_rarityView) {
    _rarityView->SetRarity(item->RarityType());
  }
  SetNewItemState(item->IsNewlyAdded());
  UIUtils::SetFrameAndBackgroundSpritesByRarityType(item.get(), _frameSprite, _backgroundSprite);
  _tex->SetTexture(prefersBigIcon && item->IcoBig() ? item->IcoBig() : item->Ico());
  FillNameLabel(item->Name());
}

void BaseJexItemViewItem::FillNameLabel(const std::string& term) {
  _nameLoc->SetTerm(term);
}

void BaseJexItemViewItem::SetNewItemState(bool isActive) {
  Utils::ChangeGameObjectActiveState(_newItemMarkerPanel, isActive);
}

void BaseJexItemViewItem::SetUpgradeItemState(bool isActive) {
  Utils::ChangeGameObjectActiveState(_upgradeItemMarkerPanel, isActive);
}

void BaseJexItemViewItem::OnItemInspected() {
  NewlyAddedItemsManager::OnNewItemInspected(_itemData);
  SetNewItemState(false);
}

// ---- in a list

void ShopJexItemViewItem::Fill(const ItemRef& item, bool isSelected, ClickHandler onClickHandler) {
  _onClickHandler = std::move(onClickHandler);
  Fill(item);
  _selectedState->SetActiveState(isSelected);
  _nameLabel->SetColour(isSelected ? _selectedTextColor : _unselectedTextColor);
  SetState(DetermineState(*item));
}

void ShopJexItemViewItem::FillRank(const BaseUpgrade* curUpg, const BaseUpgrade* lastUpg, bool showOnlyForBuyed) {
  if (_rankPanel) {
    _rankPanel->Fill(curUpg, lastUpg, true, showOnlyForBuyed);
  }
}

void ShopJexItemViewItem::FillLevel(IUpgradableJexItem& item) {
  const ChainPlace place(item);
  FillRank(place.Current, place.Last, true);
  if (_levelStars) {
    _levelStars->Fill(item);
  }
}

ViewState ShopJexItemViewItem::DetermineState(const JexItem& item) const {
  // This is asked during the fill, so a function given to Init counts from the next fill on.
  return StateOf(item, _isItemEquipped ? _isItemEquipped(item) : item.IsUsedByLocalUser(), item.IsBuyed());
}

void ShopJexItemViewItem::SetState(ViewState state) {
  // In the order of the states.
  const engine::Ref<ShopItemStateView> views[] = {_notBuyedState, _equippedState, _unequippedState, _lockedState};
  // The state's number is the index: Locked is 3 and picks _lockedState. A new state needs its
  // view at the same place in the array.
  const engine::Ref<ShopItemStateView>& shown = views[static_cast<std::size_t>(state)];
  for (const engine::Ref<ShopItemStateView>& view : views) {
    view->SetActiveState(view == shown);
  }
  shown->Fill(*ItemModel());
  _tex->SetColour(state == ViewState::Locked ? LOCKED_TINT : engine::Colour::White());
  // What the player wears can't be news to him, so its mark goes as soon as the cell is filled.
  if (state == ViewState::Equipped) {
    OnItemInspected();
  }
}

void ShopJexItemViewItem::OnItemClicked() {
  BaseJexItemViewItem::OnItemClicked();
  // A copy: the handler fills this cell anew.
  if (const ClickHandler handler = _onClickHandler) {
    // That fill assigns _onClickHandler, which would destroy the function while it still runs.
    handler(*this);
  }
}

ViewState JexUpgradableItemView::DetermineState(const JexItem& item) const {
  // An outgrown item comes out as Unequipped, not as NotBuyed or Locked.
  return StateOf(item, item.IsUsedByLocalUser(), item.IsBuyed() || ShopUpgradesManager::IsOutgrown(item));
}

}  // namespace GameUI
