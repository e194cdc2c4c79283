/*
 * Declares the two views of an upgrade popup and the base that keeps their figures up to date. The
 * popup shows one of them, which starts the base's routine, and gives it a step through Fill().
 * The base holds that step and calls UpdateTimer() regularly, and each view decides there what to
 * redraw.
 */
#pragma once

#include <memory>

#include "engine/core/Object.h"

class BaseUpgrade;
namespace engine {
class Button;
class Label;
class LocalisedLabel;
class LocalisedParams;
class Slider;
class TextureWidget;
}  // namespace engine

namespace GameUI {
class BaseJexItemViewItem;
class BigPriceView;
}  // namespace GameUI

// The two faces of an upgrade's popup.
namespace GameUI::Popups {

// Follows the wait of a step twice a second while it is shown.
class UpgradeStateView : public engine::Component {
 public:
  // Switching the view on is also what leads to OnEnabled() and so starts the routine.
  void SetVisibility(bool visible) { Owner().SetActive(visible); }

 protected:
  void OnEnabled() override { StartRoutine(Follow()); }
  // Reads _upg unchecked: Follow() tests it first, and each Fill() sets it before calling this.
  virtual void UpdateTimer() = 0;

  // Null until the first Fill() of the derived view.
  std::shared_ptr<BaseUpgrade> _upg;

 private:
  engine::Routine Follow();

  COMPONENT(UpgradeStateView, engine::Component)
  FIELDS()
};

// The step itself: on offer, or bought and counting down.
class NotBuyedOrInProgressStateView : public UpgradeStateView {
 public:
  // The step must not be null, as it is dereferenced right away.
  void Fill(const std::shared_ptr<BaseUpgrade>& upg);

 private:
  // Exactly one of the two states is active after Fill(), which gives their main objects opposite
  // values.
  struct NotBuyedState {
    engine::Ref<engine::Object> _mainGO;
    // Its object is hidden for a step without a delay.
    engine::Ref<engine::LocalisedParams> _upgradingDelayLocParams;
    // Its object is hidden for a step that needs no blueprints.
    engine::Ref<engine::LocalisedParams> _blueprintsLocParams;
    // The cost of buying the step; the field of the same name below holds the cost of ending the
    // wait.
    engine::Ref<BigPriceView> _upgradePrice;
    FIELDS(_mainGO, _upgradingDelayLocParams, _blueprintsLocParams, _upgradePrice)
  };
  struct InProgressState {
    engine::Ref<engine::Object> _mainGO;
    engine::Ref<engine::Slider> _progressSlider;
    engine::Ref<engine::Label> _leftTimeToUpgrade;
    engine::Ref<engine::LocalisedParams> _reduceUpgradeDelayLocParams;
    engine::Ref<BigPriceView> _upgradePrice;
    engine::Ref<engine::Button> _reduceTimeForADSBtn;
    FIELDS(_mainGO, _progressSlider, _leftTimeToUpgrade, _reduceUpgradeDelayLocParams, _upgradePrice,
           _reduceTimeForADSBtn)
  };

  void FillRanks();
  void FillPrice();
  void UpdateTimer() override;

  engine::Ref<engine::TextureWidget> _itemTex;
  engine::Ref<engine::LocalisedLabel> _jexItemNameLocLabel;
  engine::Ref<engine::Label> _currentRankLabel;
  engine::Ref<engine::LocalisedParams> _targetRankLocParams;
  NotBuyedState _notBuyedState;
  InProgressState _inProgressState;
  // Kept between ticks, so that UpdateTimer() needn't ask for ads each time.
  bool _haveAds = false;

  COMPONENT(NotBuyedOrInProgressStateView, UpgradeStateView)
  FIELDS(_itemTex, _jexItemNameLocLabel, _currentRankLabel, _targetRankLocParams, _notBuyedState, _inProgressState)
};

// The step must wait for another one.
class AnotherDelayedUpgradeIsActiveStateView : public UpgradeStateView {
 public:
  // Takes the step that is running, not the one that was asked for; it must not be null.
  void Fill(const std::shared_ptr<BaseUpgrade>& active);

 private:
  void UpdateTimer() override;

  engine::Ref<engine::LocalisedParams> _warningTitleLocParams;
  engine::Ref<BaseJexItemViewItem> _activeUpgradeView;
  engine::Ref<engine::LocalisedParams> _currentRankLocParams;
  engine::Ref<engine::Label> _leftTimeToUpgrade;
  engine::Ref<BigPriceView> _upgradePrice;

  COMPONENT(AnotherDelayedUpgradeIsActiveStateView, UpgradeStateView)
  FIELDS(_warningTitleLocParams, _activeUpgradeView, _currentRankLocParams, _leftTimeToUpgrade, _upgradePrice)
};

}  // namespace GameUI::Popups
