/*
 * Finds chests and picks the pictures that go with them. Both searches may come back empty, so
 * callers have to allow for null.
 */
#include "ui/shop/chests/ChestLooks.h"

#include "economy/ChestInfoParser.h"
#include "economy/ShopCostHelper.h"
#include "economy/ShopManager.h"
#include "profile/Inventory.h"

namespace GameUI::ChestLooks {

std::shared_ptr<InventoryChest> FindOwned(Chests::ChestType type) {
  return Inventory::Instance().FindChest(type);
}

std::shared_ptr<ShopChest> FindOnSale(Chests::ChestType type) {
  const auto& chests = ShopManager::Instance().Chests();
  // The type alone isn't enough: a chest that is disabled or not meant for the shop is passed
  // over. If several fit, the first in the shop's order is taken.
  const auto found = std::ranges::find_if(
      chests, [type](const auto& chest) { return chest->Type() == type && chest->Enabled() && chest->IsShop(); });
  return found == chests.end() ? nullptr : *found;
}

// Every currency but these two, credits included, gets the yellow button.
const char* BuyButtonSprite(const ShopChest& chest) {
  switch (ShopCostHelper::SelectedCurrency(chest.Cost())) {
    case ShopCost::Currency::PVPCur:
      return "BtnPurpleBMarket";
    case ShopCost::Currency::RCur:
      return "BtnOrangeBMarket";
    default:
      return "BtnYellowCraft";
  }
}

engine::Ref<engine::Texture> CurrencyPicture(const std::string& name) {
  return Icon(ChestInfoParser::RES_ICONS_PATH + name).GetOrErrorIcon();
}

}  // namespace GameUI::ChestLooks
