#pragma once

#include <cstdint>
#include <optional>

#include "data/catalogue/ShopCost.h"

// How prices are shown and paid, always at their selected duration. A price may hold several currencies; which one
// counts differs between the amount and the rest.
class ShopCostHelper {
 public:
  // What happens when the player has too little.
  enum class NotEnoughMoneyBehaviourType { None, ShowNoMoneyPopup, ShowAppropriateShopTab };

  // Only the currency that SelectedCurrency names counts. What has no price can be had.
  static bool CanBuyCheck(const std::optional<ShopCost>& cost, NotEnoughMoneyBehaviourType behaviour);

  static std::uint32_t GetSelectedShopPrice(const ShopCost& cost);
  // In credits, else in gold; 0 for a duration that doesn't exist.
  static std::uint32_t GetShopPriceByDurationType(const ShopCost& cost, DurationType duration, bool getCoins);
  // Keys when there is no amount at all.
  static ShopCost::Currency SelectedCurrency(const ShopCost& cost);
  // Frames a currency that is shown as a reward.
  static ItemRarityType GetCurrencyRarity(ShopCost::Currency currency);

  // ---- names of sprites
  static const char* GetSelectedShopCostSprite(const ShopCost& cost);
  // For an old price that is struck out.
  static const char* GetPrevSelectedShopSprite(const ShopCost& cost);
  // Behind the price on a button.
  static const char* GetBuyBtnSelectedCostSprite(const ShopCost& cost);
};
