#include "economy/ShopCostHelper.h"

#include <initializer_list>

#include "profile/LocalUser.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/PromptPopup.h"

namespace {

using Currency = ShopCost::Currency;

// The first currency in this order that the price has an amount in, else the last one.
Currency FirstOf(const ShopCost& cost, std::initializer_list<Currency> order) {
  for (const Currency currency : order) {
    if (cost.SelectedCost(currency) != 0) {
      return currency;
    }
  }
  return *(order.end() - 1);
}

std::int64_t BalanceOf(Currency currency) {
  switch (currency) {
    case Currency::VCur:
      return LocalUser::VCur();
    case Currency::RCur:
      return LocalUser::RCur();
    case Currency::SCur:
      return LocalUser::SeasonPoints();
    case Currency::BCur:
      return LocalUser::BCur();
    default:
      return LocalUser::PVPCur();
  }
}

}  // namespace

bool ShopCostHelper::CanBuyCheck(const std::optional<ShopCost>& cost, NotEnoughMoneyBehaviourType behaviour) {
  if (!cost) {
    return true;
  }
  const Currency currency = SelectedCurrency(*cost);
  if (BalanceOf(currency) >= cost->SelectedCost(currency)) {
    return true;
  }
  if (behaviour != NotEnoughMoneyBehaviourType::None) {
    if (const engine::Ref<GameUI::PopupManager> popups = GameUI::PopupManager::Instance()) {
      popups->ShowNoMoneyPopup(currency, false, {});
    }
  }
  return false;
}

std::uint32_t ShopCostHelper::GetSelectedShopPrice(const ShopCost& cost) {
  return cost.SelectedCost(
      FirstOf(cost, {Currency::BCur, Currency::SCur, Currency::PVPCur, Currency::RCur, Currency::VCur}));
}

ShopCost::Currency ShopCostHelper::SelectedCurrency(const ShopCost& cost) {
  return FirstOf(cost, {Currency::VCur, Currency::RCur, Currency::SCur, Currency::BCur, Currency::PVPCur});
}

const char* ShopCostHelper::GetSelectedShopCostSprite(const ShopCost& cost) {
  switch (SelectedCurrency(cost)) {
    case Currency::VCur:
      return "IconMoney";
    case Currency::RCur:
      return "IconGold";
    case Currency::SCur:
      return "IconSPoints";
    case Currency::BCur:
      return "IconFragment";
    default:
      return "IconKeyPupr";
  }
}

const char* ShopCostHelper::GetPrevSelectedShopSprite(const ShopCost& cost) {
  switch (FirstOf(cost, {Currency::VCur, Currency::RCur, Currency::BCur, Currency::SCur, Currency::PVPCur})) {
    case Currency::VCur:
      return "IconGoldWhiteMood";
    case Currency::RCur:
      return "IconGemWhiteMood";
    case Currency::BCur:
      return "IconFragment";
    case Currency::SCur:
      return "IconSPoints";
    default:
      return "IconKeyPupr";
  }
}

const char* ShopCostHelper::GetBuyBtnSelectedCostSprite(const ShopCost& cost) {
  switch (SelectedCurrency(cost)) {
    case Currency::VCur:
    case Currency::SCur:
      return "BgAzureInfoTable";
    case Currency::RCur:
      return "BgYellowInfoTable";
    case Currency::BCur:
      return "BgGreenInfoTableFragments";
    default:
      return "BgBlackMood";
  }
}
