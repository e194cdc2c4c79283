/*
 * Fills the two views that an upgrade popup switches between: the step itself, and the running
 * step that blocks it. Fill() stores the step first, because the helpers for ranks, price and
 * timer read it from _upg, then sets what stays fixed and calls UpdateTimer() once. From there
 * Follow() repeats UpdateTimer() every half second, so what changes with time belongs there and
 * the rest in Fill().
 */
#include "ui/shop/upgrades/UpgradeStateViews.h"

#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Weapon.h"
#include "data/config/Configuration.h"
#include "economy/BaseUpgrade.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Slider.h"
#include "foundation/TimeUtils.h"
#include "platform/ads/ADSManager.h"
#include "ui/shop/BigPriceView.h"
#include "ui/shop/items/ItemCells.h"
#include "ui/shop/weapons/WeaponPicture.h"

namespace GameUI::Popups {

REGISTER(UpgradeStateView)
REGISTER(NotBuyedOrInProgressStateView)
REGISTER(AnotherDelayedUpgradeIsActiveStateView)

namespace {

// The first step of a chain has no source.
const JexItem& ItemOf(const BaseUpgrade& step) {
  // Without a source the reward is dereferenced unchecked, so a step must have at least one of the
  // two.
  return step.SourceShopItem() ? *step.SourceShopItem() : *step.RewardShopItem();
}

}  // namespace

engine::Routine UpgradeStateView::Follow() {
  while (true) {
    // The popup makes a view visible before it fills it, so the routine may start while there is
    // no step yet.
    if (_upg) {
      UpdateTimer();
    }
    co_await engine::Seconds(0.5f);
  }
}

void NotBuyedOrInProgressStateView::Fill(const std::shared_ptr<BaseUpgrade>& upg) {
  _upg = upg;
  // Weapons get their picture from PictureOf(), other items their own icon.
  const auto* weapon = dynamic_cast<const Weapon*>(&ItemOf(*upg));
  _itemTex->SetTexture(weapon != nullptr ? PictureOf(*weapon) : ItemOf(*upg).Ico());
  _jexItemNameLocLabel->SetTerm(ItemOf(*upg).Name());
  FillRanks();

  // A step without a delay is presented as an offer whatever IsInProgress() says.
  const bool isInProgress = upg->IsDelayedUpgrade() && upg->IsInProgress();
  _notBuyedState._mainGO->SetActive(!isInProgress);
  _notBuyedState._upgradingDelayLocParams->Owner().SetActive(upg->IsDelayedUpgrade());
  _notBuyedState._upgradingDelayLocParams->Set(
      "time", TimeUtils::CountdownText(static_cast<float>(upg->DelaySecNeededToUpgrade())));
  FillPrice();

  _inProgressState._mainGO->SetActive(isInProgress);
  _inProgressState._reduceUpgradeDelayLocParams->Set("VALUE",
                                                     std::to_string(Configuration::ADSUpgradeTimeDecreaseMinutes()));
  // Asked once for each Fill() and reused by every tick, so a change in the supply of ads shows
  // with the next Fill().
  _haveAds = ADSManager::HaveAds(Vexil::ADS::ADSType::UpgradeKillstrike);
  // Draws the first figures at once instead of leaving them to the next tick.
  UpdateTimer();
}

void NotBuyedOrInProgressStateView::FillPrice() {
  const int needed = _upg->BlueprintCountToUpgrade();
  // A blueprint that can't be found counts as none collected, which keeps the button disabled.
  const auto blueprint = needed > 0 ? ShopManager::Instance().GetBlueprintByID(_upg->BlueprintID()) : nullptr;
  const int collected = blueprint ? blueprint->CurrentCount() : 0;
  _notBuyedState._blueprintsLocParams->Owner().SetActive(needed > 0);
  _notBuyedState._blueprintsLocParams->Set("VALUE", std::to_string(collected));
  _notBuyedState._blueprintsLocParams->Set("VALUE_2", std::to_string(needed));
  BigPriceView& price = *_notBuyedState._upgradePrice;
  // A step that is paid with blueprints alone still needs its button.
  _upg->Cost() ? price.FillWithInGameCurrency(_upg->Cost(), false, true) : price.FillWithRealCurrency("");
  // With 7 of 10 blueprints the button is off, with 10 it is on. A step that needs none compares 0
  // with 0 and stays enabled. Money isn't tested here.
  price.SetButtonEnabled(collected >= needed);
}

void NotBuyedOrInProgressStateView::FillRanks() {
  _currentRankLabel->SetText(std::to_string(_upg->Rank()));
  const std::vector<BaseUpgrade::Ref> chain = _upg->GetUpgradesList();
  _targetRankLocParams->Owner().SetActive(!chain.empty());
  if (chain.empty()) {
    engine::Log::Error(Format("[NotBuyedOrInProgressStateView.Fill<{0}>] Can't find last upgrade level! upgradeID={1}",
                              ItemOf(*_upg).ItemType(), _upg->UpgradeID()));
  } else {
    const BaseUpgrade::Ref next = _upg->NextLevel();
    // A step of rank 3 followed by one of rank 4 shows 4. The last step has no next one, so its
    // target is one above the end of the chain: 6 if that has rank 5.
    _targetRankLocParams->Set("LEVEL", std::to_string(next ? next->Rank() : chain.back()->Rank() + 1));
  }
}

// Runs for steps on offer too; their figures go to the panel that Fill() has switched off.
void NotBuyedOrInProgressStateView::UpdateTimer() {
  const float left = _upg->UpgradeDelaySecLeft();
  _inProgressState._upgradePrice->FillWithInGameCurrency(_upg->ForceFinishUpgradeCost(), false, true);
  // The slider fills up as the time runs out: 30 of 120 seconds left give 0.75.
  _inProgressState._progressSlider->SetValue(1 -
                                             engine::Div(left, static_cast<float>(_upg->DelaySecNeededToUpgrade())));
  _inProgressState._leftTimeToUpgrade->SetText(TimeUtils::CountdownText(left));
  // The request for a shorter wait is looked up on each tick, so the button goes off while one is
  // pending and comes back without a new Fill().
  _inProgressState._reduceTimeForADSBtn->SetIsEnabled(_haveAds &&
                                                      !ShopManager::Instance().UpgradesManager().IsShorterWaitAsked());
}

void AnotherDelayedUpgradeIsActiveStateView::Fill(const std::shared_ptr<BaseUpgrade>& active) {
  _upg = active;
  // The picture is of the item that the step leads to, while the title below names the one it
  // starts from, if there is one.
  _activeUpgradeView->Fill(active->RewardShopItem());
  _warningTitleLocParams->Set("NAME", ItemOf(*active).Name(), true);
  // The title speaks of the level being reached and the other label of the present one: a running
  // step of rank 2 gives 3 here and 2 below.
  _warningTitleLocParams->Set("LEVEL", std::to_string(active->Rank() + 1));
  _currentRankLocParams->Set("LEVEL", std::to_string(active->Rank()));
  UpdateTimer();
}

void AnotherDelayedUpgradeIsActiveStateView::UpdateTimer() {
  // The price is read again together with the time, so both labels belong to the same moment.
  _upgradePrice->FillWithInGameCurrency(_upg->ForceFinishUpgradeCost(), false, true);
  _leftTimeToUpgrade->SetText(TimeUtils::CountdownText(_upg->UpgradeDelaySecLeft()));
}

}  // namespace GameUI::Popups
