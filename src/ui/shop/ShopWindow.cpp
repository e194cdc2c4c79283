#include "ui/shop/ShopWindow.h"

namespace GameUI {

REGISTER(ShopWindow)

namespace Shop {

REGISTER(BaseShopTab)
REGISTER(CreditsTab)
REGISTER(GoldTab)
REGISTER(PacksTab)

}  // namespace Shop

}  // namespace GameUI
