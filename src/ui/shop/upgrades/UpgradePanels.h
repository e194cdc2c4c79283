#pragma once

#include <functional>
#include <memory>

#include "engine/core/Component.h"
#include "engine/reflect/Enum.h"

class BaseUpgrade;
class IItemWithDuration;
class IUpgradableJexItem;
namespace engine {
class Label;
class LocalisedLabel;
class LocalisedParams;
class SpriteWidget;
}  // namespace engine

namespace GameUI {

class BigPriceView;

// Offers the next step of an item's chain, or tells why there is none. Its owner opens the popup.
class UpgradePanelBase : public engine::Component {
 public:
  NAMED_ENUM_IN_CLASS(UpgradeState, None, Unlocked, Locked, Max, InProgress)

  void InitCallbacks(std::function<void()> onUpgradeBtnClicked) {
    _onUpgradeBtnClicked = std::move(onUpgradeBtnClicked);
  }
  // Hidden for none, for an item without a chain, and for one that the player has still to buy.
  void Fill(IUpgradableJexItem* item);
  void OnUpgradeBtnClicked();

 protected:
  virtual void UpdatePanelView(UpgradeState state, int neededLvl, int maxRank) = 0;
  // None at the end of the chain.
  const std::shared_ptr<BaseUpgrade>& NextLevel() const { return _upg; }

 private:
  std::function<void()> _onUpgradeBtnClicked;
  std::shared_ptr<BaseUpgrade> _upg;

  COMPONENT(UpgradePanelBase, engine::Component)
  FIELDS()
  METHODS(OnUpgradeBtnClicked)
};

// One object for each state.
class UpgradePanelView : public UpgradePanelBase {
 protected:
  void UpdatePanelView(UpgradeState state, int neededLvl, int maxRank) override;

 private:
  engine::Ref<engine::Object> _upgradeBtnObj;
  engine::Ref<engine::Object> _upgradeLockBtnObj;
  engine::Ref<engine::Object> _maxRankBtnObj;
  engine::Ref<engine::LocalisedParams> _upgNeedLvlLocParams;

  COMPONENT(UpgradePanelView, UpgradePanelBase)
  FIELDS(_upgradeBtnObj, _upgradeLockBtnObj, _maxRankBtnObj, _upgNeedLvlLocParams)
};

// One button, which is dimmed while it has nothing to offer.
class UpgradeBigPanelView : public UpgradePanelBase {
 protected:
  void UpdatePanelView(UpgradeState state, int neededLvl, int maxRank) override;

 private:
  engine::Ref<engine::LocalisedLabel> _upgBtnLocLabel;
  engine::Ref<engine::SpriteWidget> _btnSprite;
  engine::Ref<engine::Object> _lockedBtnGO;  // if there is one, it stands in for the dimmed button
  engine::Ref<engine::Object> _lockPanelGO;
  engine::Ref<engine::LocalisedParams> _upgNeedLvlLocParams;

  COMPONENT(UpgradeBigPanelView, UpgradePanelBase)
  FIELDS(_upgBtnLocLabel, _btnSprite, _lockedBtnGO, _lockPanelGO, _upgNeedLvlLocParams)
};

class MaxUpgradeRankPanel : public engine::Component {
 public:
  void Fill(int maxRank);
  void SetVisibility(bool visible) { Owner().SetActive(visible); }

 private:
  engine::Ref<engine::Label> _maxRankValueLabel;

  COMPONENT(MaxUpgradeRankPanel, engine::Component)
  FIELDS(_maxRankValueLabel)
};

// Also counts down an upgrade that takes its time, with the price of finishing it now.
class UpgradeBigPanelViewV2 : public UpgradePanelBase {
 protected:
  void UpdatePanelView(UpgradeState state, int neededLvl, int maxRank) override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnTick(const std::shared_ptr<IItemWithDuration>& sender);
  void FillTimer();

  engine::Ref<engine::Object> _lockPanelState;
  engine::Ref<engine::Object> _unlockPanelState;
  engine::Ref<engine::Object> _inProgressState;
  engine::Ref<MaxUpgradeRankPanel> _maxRankPanel;
  engine::Ref<engine::LocalisedParams> _upgNeedLvlLocParams;
  engine::Ref<BigPriceView> _forceUnlockPrice;
  engine::Ref<engine::Label> _upgradeProgressTimerLabel;

  COMPONENT(UpgradeBigPanelViewV2, UpgradePanelBase)
  FIELDS(_lockPanelState, _unlockPanelState, _inProgressState, _maxRankPanel, _upgNeedLvlLocParams, _forceUnlockPrice,
         _upgradeProgressTimerLabel)
};

// "2/5" beside a star.
class UpgradeRankPanel : public engine::Component {
 public:
  // Hidden without either level. The star is full for a level that is bought, or else only for the last one.
  void Fill(const BaseUpgrade* currUpg, const BaseUpgrade* lastUpg, bool doneIsBoughtCurrent, bool showOnlyForBuyed);

 private:
  engine::Ref<engine::SpriteWidget> _starSprite;
  engine::Ref<engine::Label> _rankLabel;

  COMPONENT(UpgradeRankPanel, engine::Component)
  FIELDS(_starSprite, _rankLabel)
};

// "00:29:59" until the upgrade is done.
std::string TimeLeftText(const BaseUpgrade& upgrade);
// Whether a tick of the duration manager is that of this upgrade, which may be none.
bool IsTickOf(const std::shared_ptr<BaseUpgrade>& upgrade, const std::shared_ptr<IItemWithDuration>& sender);

}  // namespace GameUI
