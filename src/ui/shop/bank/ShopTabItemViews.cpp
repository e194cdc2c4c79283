/*
 * Fills the cells of the bank's tabs and passes their clicks on, for the most part to ShopManager.
 * The parts that the offers have in common go through FillOffer, and each cell then adds its own.
 * The free gold cell has no offer object: it reads the owned chest, the pending request and the
 * supply of adverts for itself, and fills itself again after an advert and at the end of its wait.
 */
#include "ui/shop/bank/ShopTabItemViews.h"

#include "economy/ShopChestsManager.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/ui/Button.h"
#include "foundation/Utils.h"
#include "platform/ads/ADSManager.h"
#include "ui/shop/bank/ShopTabs.h"
#include "ui/shop/chests/ChestLooks.h"

namespace GameUI::Shop {

REGISTER(BaseShopTabItemView)
REGISTER(CreditsTabItemView)
REGISTER(GoldTabItemView)
REGISTER(FreeGoldItemView)
REGISTER(PacksTabItemView)
REGISTER(PremiumsTabItemView)

using engine::Log;
using Vexil::ADS::ADSType;
using Vexil::ADS::ShowResult;

void BaseShopTabItemView::FillOffer(const std::string& nameTerm, const engine::Ref<engine::Texture>& ico,
                                    const ShopCost* buyCost, const ShopCost* prevCost, int discount, PopularityType pt,
                                    bool isLocked) {
  if (_nameLocLabel) {
    _nameLocLabel->SetTerm(nameTerm);
  }
  if (_icoTex) {
    _icoTex->SetTexture(ico);
  }
  if (_buyBtnPriceView) {
    _buyBtnPriceView->FillWithInGameCurrency(buyCost, false, true);
  }
  if (_prevPriceView) {
    _prevPriceView->FillWithInGameCurrency(prevCost, true, false);
  }
  if (_discountOrHitView) {
    // The popularity is used twice: here only Hit counts, while the panel below gets the type
    // itself.
    _discountOrHitView->Fill(discount, pt == PopularityType::Hit, false, isLocked, false);
  }
  if (_popularityPanel) {
    _popularityPanel->Fill(pt);
  }
}

// ---- credits

void CreditsTabItemView::Fill(const std::shared_ptr<Bank::BankVCurPack>& pack) {
  _pack = pack;
  FillOffer(pack->BankPackNameTerm(), pack->Ico(), &pack->ShopCost(), &pack->PrevShopCost(), pack->BankPackDiscount(),
            pack->BankPackPopularity(), pack->IsLocked());
  _amountView->Fill(*pack, "");
}

void CreditsTabItemView::OnBuyBtnClicked() {
  ShopManager::Instance().BuyShopMoneyItem(_pack);
}

// ---- gold

void GoldTabItemView::Fill(const std::shared_ptr<BankRCurPack>& pack) {
  FillOffer(pack->BankPackNameTerm(), pack->Ico(), nullptr, nullptr, pack->Discount(), pack->Popularity(), false);
  _rewardLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(pack->ValueCost()));
  // An old amount of 0 means that there is no sale. With 1200 now and 1000 before, the three
  // labels get 1200, 1000 and +200. The two sale labels are written in either case.
  _rewardWithSalePanel->SetActive(pack->ValueOldCost() != 0);
  _rewardWithSaleLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(pack->ValueOldCost()));
  _prevRewardWithSaleLabel->SetText(
      Format("+{0}", Vexil::Utils::GetMoneyFormattedStr(pack->ValueCost() - pack->ValueOldCost())));
}

void FreeGoldItemView::Fill() {
  const std::shared_ptr<InventoryChest> chest = ChestLooks::FindOwned(Chests::ChestType::FREE_GOLD);
  // Without an owned chest there is no wait, and the gold can be had at once.
  const bool isInCooldown = chest && chest->IsUnlockingInProgress();
  const bool haveAds = ADSManager::HaveAds(ADSType::FreeGold);
  Log::Info(Format("Fill HaveAds(ADSType.FreeGold)={0}", haveAds));
  // Enabling and showing follow different rules. Without adverts, or while a request is pending,
  // the button stays in view but disabled; only the wait hides it.
  _buyBtn->SetIsEnabled(haveAds && !isInCooldown &&
                        !ShopManager::Instance().ChestsManager().IsFreeOneAsked(Chests::ChestType::FREE_GOLD));
  _buyBtn->Owner().SetActive(!isInCooldown);
  _freeGoldObject->SetActive(!isInCooldown);
  // When the wait ends, Fill runs again and brings back the button and the gold that were hidden
  // for it.
  ShowWhileRunning(*_timerPanel, chest, [this] { Fill(); });
}

void FreeGoldItemView::OnBuyBtnClicked() {
  // The chest is asked for even if the cell is gone by then. The request goes before Fill, so that
  // Fill reads the state after it. Fill follows any result, because showing an advert may have
  // changed the supply.
  const auto onShown = [view = engine::Ref(this)](ShowResult result, const std::string& srcType) {
    Log::Info(Format("GoldTab show free gold ads result:{0} srcType:{1}", result, srcType));
    if (result == ShowResult::Finished) {
      ShopManager::Instance().ChestsManager().OpenFreeGoldChest(srcType);
    }
    if (view) {
      view->Fill();
    }
  };
  if (ADSManager::Show(ADSType::FreeGold, onShown)) {
    Log::Info("[ADSManager] return true (free gold)");
  }
}

// ---- set packs

void PacksTabItemView::Fill(const std::shared_ptr<Bank::BankSetPack>& pack) {
  _pack = pack;
  FillOffer(pack->BankPackNameTerm(), pack->Ico(), nullptr, nullptr, pack->Discount(), pack->Popularity(),
            pack->IsLocked());
  // FillOffer leaves the marks alone for types outside Simple to Profitable, so a cell could keep
  // the mark of an earlier pack. ShowOnly sets them for every type. Unlike in the base, the panel
  // is required here.
  _popularityPanel->ShowOnly(pack->Popularity());
  _priceView->Fill(*pack);
  // No callback is given: at the end only the panel hides, and the cell stays until its tab is
  // filled again.
  ShowWhileRunning(*_timerPanel, pack);
}

void PacksTabItemView::OnItemClicked() {
  PacksTab::ShowDetails(_pack);
}

void PacksTabItemView::OnBuyByCoinsBtnClicked() {
  ShopManager::Instance().BuyPack(_pack);
}

// ---- premium time

void PremiumsTabItemView::Fill(const std::shared_ptr<Bank::BankPremium>& premium) {
  _premium = premium;
  FillOffer(premium->BankPackNameTerm(), premium->Ico(), &premium->Cost(), &premium->PrevCost(),
            premium->BankPackDiscount(), premium->BankPackPopularity(), false);
}

void PremiumsTabItemView::OnBuyBtnClicked() {
  // A click on premium time marked as IAP does nothing.
  if (!_premium->IAP()) {
    ShopManager::Instance().BuyPremium(_premium);
  }
}

}  // namespace GameUI::Shop
