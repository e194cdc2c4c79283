/*
 * Passes clicks on the empty cells to the handlers their owners set, and switches the objects that
 * mark a cell as selected or equipped.
 */
#include "ui/shop/items/EmptyItemCells.h"

#include "engine/ui/LocalisedLabel.h"
#include "ui/shop/items/ShopItemStateView.h"

namespace GameUI {

REGISTER(EmptyJexItemView)
REGISTER(EmptyJexItemScrollListItem)

void EmptyJexItemView::OnItemClicked() {
  // Calls a copy, so the handler may replace the stored one while it runs; an unset handler is
  // skipped.
  if (const auto handler = _onItemClickedHandler) {
    handler();
  }
}

void EmptyJexItemScrollListItem::Fill(const std::string& nameTerm, bool isEquipped, ClickHandler onItemClicked) {
  _onItemClicked = std::move(onItemClicked);
  _nameLoc->SetTerm(nameTerm);
  _equippedState->SetActiveState(isEquipped);
  _unequippedState->SetActiveState(!isEquipped);
}

void EmptyJexItemScrollListItem::Select() {
  _selectedState->SetActiveState(true);
}

void EmptyJexItemScrollListItem::Deselect() {
  _selectedState->SetActiveState(false);
}

void EmptyJexItemScrollListItem::OnItemClicked() {
  if (const ClickHandler handler = _onItemClicked) {
    handler(*this);
  }
}

}  // namespace GameUI
