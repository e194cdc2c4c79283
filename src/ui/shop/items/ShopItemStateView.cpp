/*
 * Fills the looks of a shop cell: owned, locked, or still to be had. SourceOf reduces an item's
 * state to one way of getting it, and the view for items not bought turns that answer into a price
 * or a marker. SetActiveState switches a look together with the objects that follow it.
 */
#include "ui/shop/items/ShopItemStateView.h"

#include "data/catalogue/JexItem.h"
#include "economy/BankManager.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/Utils.h"
#include "ui/shop/prices/PriceViews.h"

using Vexil::Utils;

namespace GameUI {

REGISTER(ShopItemStateView)
REGISTER(ShopItemOwnedStateView)
REGISTER(ShopItemLockStateView)
REGISTER(ShopItemNotBuyedStateView)

ItemSource SourceOf(const JexItem& item) {
  switch (item.State()) {
    case ItemStateType::OnlyInChest:
      return ItemSource::Chests;
    case ItemStateType::OnlyInSeason:
      return ItemSource::Season;
    case ItemStateType::OnlyInBank:
      // The bank state splits in two: an item whose ID is among BankManager::Weapons() is offered
      // by itself, otherwise it comes in packs.
      return std::ranges::count(BankManager::Weapons(), item.ItemID(), &BankWeapon::ID) > 0 ? ItemSource::BankOffer
                                                                                            : ItemSource::BankPacks;
    default:
      // The state goes first, so an item that has a blueprint but is OnlyInChest counts as Chests.
      return item.BlueprintRel() ? ItemSource::Blueprints : ItemSource::Purchase;
  }
}

void ShopItemStateView::SetActiveState(bool active) {
  // Followers are switched only when the call for the owner returns true.
  if (Utils::ChangeGameObjectActiveState(Owner(), active)) {
    for (const engine::Ref<engine::Object>& follower : _followers) {
      Utils::ChangeGameObjectActiveState(follower, active);
    }
  }
}

void ShopItemOwnedStateView::Fill(const JexItem& item) {
  const auto* rented = dynamic_cast<const JexRentableItem*>(&item);
  Get<engine::LocalisedLabel>()->SetTerm(rented && rented->IsRentActive() ? "Gui/txtLent" : "Gui/txtOwned");
}

void ShopItemLockStateView::Fill(const JexItem& item) {
  Fill(item.NeedLvl());
}

void ShopItemLockStateView::Fill(int needLvl) {
  _needLvlLabelParams->Set(_needLvlParamName, std::to_string(needLvl));
}

void ShopItemNotBuyedStateView::Fill(const JexItem& item) {
  const ItemSource source = SourceOf(item);
  if (_priceView) {
    // Sources other than Purchase pass no price; BankOffer lights none of the markers below
    // either.
    _priceView->Fill(source == ItemSource::Purchase ? item.ShopCost() : std::nullopt, false, false);
  }
  Utils::ChangeGameObjectActiveState(_craftMarker, source == ItemSource::Blueprints);
  Utils::ChangeGameObjectActiveState(_onlyInChestMarker, source == ItemSource::Chests);
  Utils::ChangeGameObjectActiveState(_onlyInBankMarker, source == ItemSource::BankPacks);
  Utils::ChangeGameObjectActiveState(_onlyInSeasonMarker, source == ItemSource::Season);
}

}  // namespace GameUI
