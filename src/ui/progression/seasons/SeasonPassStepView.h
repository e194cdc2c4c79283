#pragma once

#include "engine/ui/Label.h"
#include "progression/GroupedSeasonPass.h"
#include "ui/progression/RewardLook.h"

namespace GameUI::Seasons::Passes {

using ::Seasons::GroupedSeasonPass;
// A reached step was pressed, on this track.
using StepHandler = std::function<void(const GroupedSeasonPass::DataToPassBinder& data, int stepIndex)>;

// The number of a step.
class SeasonPassStepRankView : public engine::Component {
 public:
  void Fill(int stepNumber, bool isCurrentStep);

 private:
  engine::Ref<engine::SpriteWidget> _backgroundSpriteName;
  engine::Ref<engine::Label> _rankCountLabel;
  engine::Colour _activeTextColor{0, 1, 0, 1};
  engine::Colour _inactiveTextColor{1, 1, 1, 1};

  COMPONENT(SeasonPassStepRankView, engine::Component)
  FIELDS(_backgroundSpriteName, _rankCountLabel, _activeTextColor, _inactiveTextColor)
};

// What one track gives at a step, and whether it can be taken.
class SeasonPassStepRewardView : public engine::Component {
 public:
  void InitCallbacks(StepHandler handler) { _onItemClickedHandler = std::move(handler); }
  void Fill(const GroupedSeasonPass::DataToPassBinder& data, int stepIndexToFill);
  void OnItemClicked();

 private:
  // None beyond the end of a shorter track.
  const RewardLook::SeasonReward* Item() const;
  bool IsReached() const;
  const engine::Ref<engine::Object>& ProperState() const;

  RewardPicture _picture;
  engine::Ref<engine::Label> _rewardLabel;
  engine::Ref<engine::SpriteWidget> _rewardNameBackground;
  engine::Ref<engine::Object> _lockedState;
  engine::Ref<engine::Object> _openState;   // it can be taken now
  engine::Ref<engine::Object> _readyState;  // after those before it
  engine::Ref<engine::Object> _doneState;
  StepHandler _onItemClickedHandler;
  GroupedSeasonPass::DataToPassBinder _data;
  int _stepIndexToFill = 0;

  COMPONENT(SeasonPassStepRewardView, engine::Component)
  FIELDS(_picture, _rewardLabel, _rewardNameBackground, _lockedState, _openState, _readyState, _doneState)
  METHODS(OnItemClicked)
};

class SeasonPassStepView : public engine::Component {
 public:
  void Fill(const GroupedSeasonPass& sp, int stepIndex, const StepHandler& onSeasonItemClickedHandler);

 private:
  engine::Ref<SeasonPassStepRankView> _rank;
  engine::Ref<SeasonPassStepRewardView> _common;
  engine::Ref<SeasonPassStepRewardView> _legendary;

  COMPONENT(SeasonPassStepView, engine::Component)
  FIELDS(_rank, _common, _legendary)
};

}  // namespace GameUI::Seasons::Passes
