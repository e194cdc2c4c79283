#pragma once

#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Slider.h"
#include "ui/framework/windows/BaseSideActionMenu.h"
#include "ui/framework/windows/WindowBase.h"
#include "ui/progression/seasons/SeasonPassStepView.h"
#include "ui/shop/CellList.h"

namespace GameUI::Seasons::Passes {

// Tells what a season pass is.
class SeasonPassInfoSideMenu : public Additional::BaseSideActionMenu {
 public:
  void ShowPanel() { Show(); }
  void HidePanel() { Hide(); }

  COMPONENT(SeasonPassInfoSideMenu, BaseSideActionMenu)
  FIELDS()
};

// The steps of the current season with the rewards of both tracks, which are taken here one after the other.
class SeasonPassWindow : public WindowBase {
 public:
  // The only way in: who doesn't take part yet is signed up first. False when there is no season.
  static bool Open();
  // Whether the player has this track.
  static bool IsActivated(const ::Seasons::SeasonData& season);
  // Behind the waiting popup. The handler hears the outcome, also when nothing could be sent.
  static void Activate(const std::shared_ptr<::Seasons::SeasonData>& season, std::function<void(bool)> onDone);
  // A chest is opened in a window of its own.
  static bool NeedToShowRewardPopup(RewardLook::SeasonReward::RewardItemType rt);

  void Fill(const std::shared_ptr<GroupedSeasonPass>& sp, bool isFillingOnEnable);
  void OnSeasonItemClicked(const GroupedSeasonPass::DataToPassBinder& data, int stepIndex);
  void OnAboutBtnClicked() { _battlePassInfoPanel->ShowPanel(); }
  void OnBuyBtnClicked();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refill();
  void FillRankPanel();
  void SetLegendaryPassViewState(bool activated);
  engine::Routine OpenOnDueStep();
  void ScrollToDueStep() const;
  engine::Routine UpdateTimeToEnd();

  engine::Ref<engine::LocalisedLabel> _daysLeftLocalize;
  engine::Ref<engine::LocalisedParams> _daysLeftLocLabel;
  engine::Ref<engine::Label> _userRankLabel;
  engine::Ref<engine::Label> _nextRankLabel;
  engine::Ref<engine::Label> _userPoints;
  engine::Ref<engine::Slider> _pointsScollBar;
  CellList _steps;
  std::vector<engine::Ref<engine::Object>> _lockPremiumMarkers;
  engine::Ref<engine::Object> _buyLegendaryBtnPanel;
  engine::Ref<SeasonPassInfoSideMenu> _battlePassInfoPanel;
  engine::Ref<engine::LocalisedLabel> _descriptionLabelLoc;
  std::shared_ptr<GroupedSeasonPass> _gsp;
  engine::Ref<engine::Object> _currentStepTr;

  COMPONENT(SeasonPassWindow, WindowBase)
  FIELDS(_daysLeftLocalize, _daysLeftLocLabel, _userRankLabel, _nextRankLabel, _userPoints, _pointsScollBar, _steps,
         _lockPremiumMarkers, _buyLegendaryBtnPanel, _battlePassInfoPanel, _descriptionLabelLoc)
  METHODS(OnAboutBtnClicked, OnBuyBtnClicked)
};

}  // namespace GameUI::Seasons::Passes
