/*
 * Shows where an item stands in its upgrade chain. The base panel reduces the item to one state, a
 * needed level and a last rank, and passes them to UpdatePanelView, which each variant draws with
 * its own widgets. The V2 variant also listens to the duration manager while enabled, to keep its
 * countdown and price current. The rank panel works separately, straight from the upgrades it is
 * given.
 */
#include "ui/shop/upgrades/UpgradePanels.h"

#include "economy/BaseUpgrade.h"
#include "engine/core/Log.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "foundation/TimeUtils.h"
#include "foundation/Utils.h"
#include "profile/DurationManager.h"
#include "ui/shop/BigPriceView.h"
#include "ui/shop/items/LevelStars.h"

namespace GameUI {

REGISTER(UpgradePanelBase)
REGISTER(UpgradePanelView)
REGISTER(UpgradeBigPanelView)
REGISTER(MaxUpgradeRankPanel)
REGISTER(UpgradeBigPanelViewV2)
REGISTER(UpgradeRankPanel)

std::string TimeLeftText(const BaseUpgrade& upgrade) {
  return TimeUtils::CountdownText(upgrade.UpgradeDelaySecLeft());
}

bool IsTickOf(const std::shared_ptr<BaseUpgrade>& upgrade, const std::shared_ptr<IItemWithDuration>& sender) {
  // The type check comes first because the manager ticks for other timed items too, and the hash
  // is compared just between upgrades. A null upgrade or sender gives false.
  return upgrade && std::dynamic_pointer_cast<BaseUpgrade>(sender) &&
         sender->HashForDurationManager() == upgrade->HashForDurationManager();
}

void UpgradePanelBase::Fill(IUpgradableJexItem* item) {
  // Stored before UpdatePanelView runs, since the V2 variant reads it there through NextLevel().
  _upg = item != nullptr ? item->Upgrade() : nullptr;
  if (!_upg) {
    // No next upgrade can mean a finished chain or no chain at all. The last link tells them
    // apart: with one, the panel shows Max; without one, it is hidden.
    const BaseUpgrade* last = item != nullptr ? ChainPlace(*item).Last : nullptr;
    Owner().SetActive(last != nullptr);
    UpdatePanelView(UpgradeState::Max, 0, last != nullptr ? last->Rank() : 0);
    return;
  }
  Owner().SetActive(item->Item().IsBuyed());
  const int maxRank = _upg->GetLastRankIndex(true);
  UpgradeState state = _upg->IsLocked() ? UpgradeState::Locked : UpgradeState::Unlocked;
  // The order sets the priority: the last rank is Max even if locked or in progress, and a running
  // delayed upgrade is InProgress even if locked.
  if (_upg->Rank() == maxRank) {
    state = UpgradeState::Max;
  } else if (_upg->IsDelayedUpgrade() && _upg->IsInProgress()) {
    state = UpgradeState::InProgress;
  }
  UpdatePanelView(state, _upg->NeedLvl(), maxRank);
}

void UpgradePanelBase::OnUpgradeBtnClicked() {
  // Calling an empty std::function would throw, and the panel may be used without InitCallbacks.
  if (_onUpgradeBtnClicked) {
    _onUpgradeBtnClicked();
  }
}

void UpgradePanelView::UpdatePanelView(UpgradeState state, int neededLvl, int /*maxRank*/) {
  // This variant has no widget for a running upgrade, so it logs and leaves its objects as they
  // were.
  if (state == UpgradeState::InProgress) {
    engine::Log::Error(Format("[UpgradePanelView.UpdatePanelView(...)] Unknown state={0}", state));
    return;
  }
  _upgradeBtnObj->SetActive(state == UpgradeState::Unlocked);
  _upgradeLockBtnObj->SetActive(state == UpgradeState::Locked);
  _maxRankBtnObj->SetActive(state == UpgradeState::Max);
  _upgNeedLvlLocParams->Set("LEVEL", std::to_string(neededLvl));
}

void UpgradeBigPanelView::UpdatePanelView(UpgradeState state, int neededLvl, int /*maxRank*/) {
  if (state == UpgradeState::InProgress) {
    engine::Log::Error(Format("UpgradeBigPanelView [UpdatePanelView(UpgradeState={0})] Unknown state!", state));
  }
  const bool isDimmed = state != UpgradeState::Unlocked;
  // With a separate locked button, the two swap places; without one, the same sprite goes to half
  // opacity.
  if (_lockedBtnGO) {
    _btnSprite->Owner().SetActive(!isDimmed);
    _lockedBtnGO->SetActive(isDimmed);
  } else {
    _btnSprite->SetAlpha(isDimmed ? 0.5f : 1);
  }
  _upgBtnLocLabel->SetTerm(state == UpgradeState::Max ? "Gui/txtMaxRank" : "Gui/btnUpdate");
  // At Max the button is dimmed too, but there is no level left to wait for, so the lock panel
  // stays hidden.
  _lockPanelGO->SetActive(isDimmed && state != UpgradeState::Max);
  _upgNeedLvlLocParams->Set("LEVEL", std::to_string(neededLvl));
}

void MaxUpgradeRankPanel::Fill(int maxRank) {
  _maxRankValueLabel->SetText(std::to_string(maxRank));
}

void UpgradeBigPanelViewV2::UpdatePanelView(UpgradeState state, int neededLvl, int maxRank) {
  _unlockPanelState->SetActive(state == UpgradeState::Unlocked);
  _lockPanelState->SetActive(state == UpgradeState::Locked);
  _inProgressState->SetActive(state == UpgradeState::InProgress);
  // The rank counts from 0, so a last rank of 4 is shown as 5.
  _maxRankPanel->Fill(maxRank + 1);
  _maxRankPanel->SetVisibility(state == UpgradeState::Max);
  _upgNeedLvlLocParams->Set("VALUE", std::to_string(neededLvl));
  // Draws the time at once rather than leaving the old text until the next tick.
  FillTimer();
}

void UpgradeBigPanelViewV2::OnEnabled() {
  DurationManager::Instance().OnTick.Add(this, &UpgradeBigPanelViewV2::OnTick);
}

void UpgradeBigPanelViewV2::OnDisabled() {
  if (DurationManager::HasInstance()) {
    DurationManager::Instance().OnTick.Remove(this, &UpgradeBigPanelViewV2::OnTick);
  }
}

void UpgradeBigPanelViewV2::OnTick(const std::shared_ptr<IItemWithDuration>& sender) {
  if (IsTickOf(NextLevel(), sender)) {
    FillTimer();
  }
}

void UpgradeBigPanelViewV2::FillTimer() {
  // Price and timer are each optional in the template, and at the end of the chain there is no
  // upgrade to read, so both checks are needed. The price is read again on each matching tick,
  // along with the time.
  if (NextLevel() && _forceUnlockPrice) {
    _forceUnlockPrice->FillWithInGameCurrency(NextLevel()->ForceFinishUpgradeCost(), false, true);
  }
  if (NextLevel() && _upgradeProgressTimerLabel) {
    _upgradeProgressTimerLabel->SetText(TimeLeftText(*NextLevel()));
  }
}

void UpgradeRankPanel::Fill(const BaseUpgrade* currUpg, const BaseUpgrade* lastUpg, bool doneIsBoughtCurrent,
                            bool showOnlyForBuyed) {
  // At the end of the chain there is no current upgrade, so the last one stands in. With rank 4 it
  // serves as both numbers and gives "5/5".
  const BaseUpgrade* level = currUpg != nullptr ? currUpg : lastUpg;
  const bool isBought = level != nullptr && level->IsAnyUpLevelAlreadyBought();
  const bool isShown = level != nullptr && (isBought || !showOnlyForBuyed);
  Owner().SetActive(isShown);
  if (isShown) {
    const int rank = level->Rank() + 1;
    const int maxRank = currUpg != nullptr ? currUpg->GetLastRankIndex(true) : rank;
    // The flag picks the meaning of a full star: something already bought, or the last rank
    // reached.
    _starSprite->SetSpriteName((doneIsBoughtCurrent ? isBought : rank == maxRank) ? "IconStar" : "IconStarEmpty");
    _rankLabel->SetText(Format("{0}/{1}", rank, maxRank));
  }
}

}  // namespace GameUI
