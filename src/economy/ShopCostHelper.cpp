/*
 * Decides which currency of a price counts, checks the player's balance against it and names the
 * matching sprites. FirstOf does the choosing: it walks a given order and stops at the first
 * currency with an amount. SelectedCurrency fixes the order for CanBuyCheck and two of the sprite
 * methods; GetSelectedShopPrice and GetPrevSelectedShopSprite bring orders of their own. If the
 * balance is too small, CanBuyCheck can also show a popup or lead to the window that sells the
 * currency.
 */
#include "economy/ShopCostHelper.h"

#include <initializer_list>

#include "boot/CustomSceneManager.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/bank/ShopWindow.h"

namespace {

using Currency = ShopCost::Currency;

// The first currency in this order that the price has an amount in, else the last one.
Currency FirstOf(const ShopCost& cost, std::initializer_list<Currency> order) {
  // The order must not be empty, since its last entry is the fallback. For VCur, RCur, PVPCur with
  // amounts 0, 50 and 3 the answer is RCur; with three zeros it is PVPCur.
  for (const Currency currency : order) {
    if (cost.SelectedCost(currency) != 0) {
      return currency;
    }
  }
  return *(order.end() - 1);
}

int BalanceOf(Currency currency) {
  switch (currency) {
    case Currency::VCur:
      return LocalUser::VCur();
    case Currency::RCur:
      return LocalUser::RCur();
    case Currency::PVPCur:
      return LocalUser::PVPCur();
    case Currency::SCur:
      return LocalUser::SeasonPoints();
    default:
      return LocalUser::BCur();
  }
}

void ShowNoMoneyPopup(Currency currency) {
  if (const auto popups = GameUI::PopupManager::Instance()) {
    popups->ShowNoMoneyPopup(currency, false);
  }
}

void ShowWhereItIsSold(Currency currency) {
  using namespace GameUI;
  // No window sells keys, and only the menu has those that sell.
  const engine::Ref<WindowsManager> windows = WindowsManager::Instance();
  if (currency == Currency::PVPCur || !windows || !CustomSceneManager::IsCurrentSceneIsMenu()) {
    ShowNoMoneyPopup(currency);
    return;
  }
  if (currency == Currency::BCur) {
    windows->Show(WindowType::SellBlueprints);
    return;
  }
  engine::Ref<WindowBase> window = windows->ActiveWindow();
  // An active shop window is used again and only changes its tab. The cast below relies on this:
  // the window is either known to be the shop or has just been opened as one.
  if (!window || window->Type() != WindowType::Shop) {
    window = currency == Currency::VCur ? windows->ShowInstantly(WindowType::Shop) : windows->Show(WindowType::Shop);
  }
  window.Cast<ShopWindow>()->ShowTabByCurrencyType(currency, currency == Currency::VCur);
}

}  // namespace

bool ShopCostHelper::CanBuyCheck(const std::optional<ShopCost>& cost, NotEnoughMoneyBehaviourType behaviour) {
  if (!cost) {
    return true;
  }
  const Currency currency = SelectedCurrency(*cost);
  // The balance is signed and the price unsigned, so both are widened to 64 bits. Compared in 32
  // unsigned bits, a balance of -1 would count as 4294967295 and pass. An exact match is enough:
  // 100 pays for 100.
  if (std::int64_t{BalanceOf(currency)} >= std::int64_t{cost->SelectedCost(currency)}) {
    return true;
  }
  if (behaviour == NotEnoughMoneyBehaviourType::ShowNoMoneyPopup) {
    ShowNoMoneyPopup(currency);
  } else if (behaviour == NotEnoughMoneyBehaviourType::ShowAppropriateShopTab) {
    ShowWhereItIsSold(currency);
  }
  return false;
}

std::uint32_t ShopCostHelper::GetShopPriceByDurationType(const ShopCost& cost, DurationType duration, bool getCoins) {
  return cost.Cost(duration, getCoins ? Currency::VCur : Currency::RCur);
}

ItemRarityType ShopCostHelper::GetCurrencyRarity(Currency currency) {
  switch (currency) {
    case Currency::PVPCur:
      return ItemRarityType::Rare;
    case Currency::RCur:
      return ItemRarityType::Legendary;
    default:
      return ItemRarityType::Common;
  }
}

std::uint32_t ShopCostHelper::GetSelectedShopPrice(const ShopCost& cost) {
  // A price of 100 VCur and 5 RCur gives 5 here, while SelectedCurrency names VCur for it. With
  // one currency both agree, and without an amount the result is 0.
  return cost.SelectedCost(
      FirstOf(cost, {Currency::BCur, Currency::SCur, Currency::PVPCur, Currency::RCur, Currency::VCur}));
}

ShopCost::Currency ShopCostHelper::SelectedCurrency(const ShopCost& cost) {
  // The order decides which balance CanBuyCheck compares, so changing it changes what can be
  // bought, not just the icons. PVPCur stands last and so is also the fallback.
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
  // BCur comes before SCur here, the reverse of SelectedCurrency, which shows only for a price
  // that holds both and neither VCur nor RCur.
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
