#pragma once

#include <memory>

#include "economy/Chests.h"
#include "engine/render/Texture.h"

// What the screens of chests and of the bank share.
namespace GameUI::ChestLooks {

// The player's first one of this type, or none.
std::shared_ptr<InventoryChest> FindOwned(Chests::ChestType type);
// The one of this type that the shop sells, or none.
std::shared_ptr<ShopChest> FindOnSale(Chests::ChestType type);
// By the currency of its price.
const char* BuyButtonSprite(const ShopChest& chest);
// "VCUR", "RCUR", "PCUR" or "EXP"; the error icon for others.
engine::Ref<engine::Texture> CurrencyPicture(const std::string& name);

}  // namespace GameUI::ChestLooks
