#pragma once

#include <cstdint>

#include "data/catalogue/ShopCost.h"

// How prices are shown and paid, always at their selected duration. A price may hold several currencies; which one
// counts differs between the amount and the rest.
class ShopCostHelper {
 public:
  static std::uint32_t GetSelectedShopPrice(const ShopCost& cost);
  // Keys when there is no amount at all.
  static ShopCost::Currency SelectedCurrency(const ShopCost& cost);

  // ---- names of sprites
  static const char* GetSelectedShopCostSprite(const ShopCost& cost);
  // For an old price that is struck out.
  static const char* GetPrevSelectedShopSprite(const ShopCost& cost);
  // Behind the price on a button.
  static const char* GetBuyBtnSelectedCostSprite(const ShopCost& cost);
};
