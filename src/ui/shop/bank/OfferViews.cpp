/*
 * Fills the small views that tell the state of an offer: its countdown, its popularity, its
 * credits and its price. The components keep no pointer to the pack they are given, so they have
 * to be filled again when it changes. For a set pack the price is first reduced to two cost
 * pointers, either of which may be null, and the currency then decides which button gets them.
 */
#include "ui/shop/bank/OfferViews.h"

#include "economy/BankPacks.h"
#include "economy/BankSetPack.h"
#include "economy/ShopCostHelper.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/Utils.h"
#include "profile/LocalUser.h"
#include "ui/framework/widgets/TimerPanel.h"
#include "ui/shop/BigPriceView.h"

namespace GameUI {

REGISTER(PopularityTypePanel)
REGISTER(CreditsAmountView)
REGISTER(BankSetPriceView)

void ShowWhileRunning(Additional::TimerPanel& panel, const std::shared_ptr<IItemWithDuration>& item,
                      std::function<void()> onEnd) {
  panel.InitCallbacks([&panel, onEnd = std::move(onEnd)] {
    // The panel is hidden before onEnd runs, because onEnd may fill the view again and show the
    // panel for a new wait. The other way round, that new countdown would be hidden.
    panel.Owner().SetActive(false);
    if (onEnd) {
      onEnd();
    }
  });
  panel.Init(item);
  panel.Owner().SetActive(item && item->IsRunning());
  panel.UpdateTimer();
}

void PopularityTypePanel::Fill(PopularityType pt) {
  // This range rests on the order of the values in PopularityType.
  if (pt >= PopularityType::Simple && pt <= PopularityType::Profitable) {
    ShowOnly(pt);
  }
}

void PopularityTypePanel::ShowOnly(PopularityType pt) {
  for (const auto& [type, mark] : _marks) {
    // A type without an entry in _marks hides all of them.
    mark->SetActive(type == pt);
  }
}

void CreditsAmountView::Fill(const Bank::BankVCurPack& pack, const std::string& sign) {
  const auto text = [&sign](const ShopCost& credits) {
    return sign + Vexil::Utils::GetMoneyFormattedStr(static_cast<int>(ShopCostHelper::GetSelectedShopPrice(credits)));
  };
  // A previous amount other than 0 makes it a sale. With 500 now and 400 before, the sale label
  // gets 500 and the previous one 400; with 0 before, the plain label gets the 500.
  const bool isSale = ShopCostHelper::GetSelectedShopPrice(pack.PrevRewardShopCost()) != 0;
  _addRewardLabel->Owner().Parent()->SetActive(!isSale);
  _addSaleRewardLabel->Owner().Parent()->SetActive(isSale);
  (isSale ? _addSaleRewardLabel : _addRewardLabel)->SetText(text(pack.RewardCost()));
  _prevAddSaleRewardLabel->SetText(text(pack.PrevRewardShopCost()));
}

void BankSetPriceView::Fill(const Bank::BankSetPack& pack) {
  const bool hasPrice = !pack.IsLocked() && !pack.IAP() && pack.ShopCost();
  FillAsInGameCurrencyPurchase(hasPrice ? &*pack.ShopCost() : nullptr,
                               pack.PrevShopCost() ? &*pack.PrevShopCost() : nullptr);
  _inactiveStateObj->SetActive(pack.IsLocked());
  // Below the range the level to reach is named, otherwise its upper end. For levels 5 to 10, a
  // player at 3 reads 5 and one at 12 reads 10.
  _needLvlParams->Set("VALUE",
                      std::to_string(LocalUser::Level() < pack.LevelMin() ? pack.LevelMin() : pack.LevelMax()));
}

void BankSetPriceView::FillAsInGameCurrencyPurchase(const ShopCost* cost, const ShopCost* prevCost) {
  // Gold has a button of its own; on the other stand credits, and whatever else a server asks for.
  const bool isInGold = cost != nullptr && ShopCostHelper::SelectedCurrency(*cost) == ShopCost::Currency::RCur;
  // Both pairs are filled on each call, and the one not in use is passed null, so no cost from an
  // earlier filling stays with it.
  const auto fill = [cost, prevCost](BigPriceView& price, BigPriceView& previous, bool isShown) {
    price.FillWithInGameCurrency(isShown ? cost : nullptr, false, true);
    previous.FillWithInGameCurrency(isShown && cost != nullptr ? prevCost : nullptr, true, false);
  };
  fill(*_buyBtnPriceView, *_prevPriceView, !isInGold);
  fill(*_buyByGemsPriceView, *_buyByGemsPrevPriceView, isInGold);
}

}  // namespace GameUI
