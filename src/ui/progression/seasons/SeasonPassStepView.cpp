/*
 * Draws one step of the season pass: its number and the reward of the common and the legendary
 * track. A reward view keeps the track and step index given to Fill and works out its state from
 * them, the pass and the player's season points, so it has to be filled again when any of these
 * change. Presses leave through the handler set by InitCallbacks, with the track and index that
 * were filled last.
 */
#include "ui/progression/seasons/SeasonPassStepView.h"

#include "profile/LocalUser.h"
#include "progression/UserSeason.h"

namespace GameUI::Seasons::Passes {

REGISTER(SeasonPassStepRankView)
REGISTER(SeasonPassStepRewardView)
REGISTER(SeasonPassStepView)

void SeasonPassStepRankView::Fill(int stepNumber, bool isCurrentStep) {
  _rankCountLabel->SetText(std::to_string(stepNumber));
  _rankCountLabel->SetColour(isCurrentStep ? _activeTextColor : _inactiveTextColor);
  _backgroundSpriteName->SetEnabled(!isCurrentStep);
}

void SeasonPassStepRewardView::Fill(const GroupedSeasonPass::DataToPassBinder& data, int stepIndexToFill) {
  _data = data;
  _stepIndexToFill = stepIndexToFill;
  const engine::Ref<engine::Object>& proper = ProperState();
  // A done step shows the reward as it is defined, the other states show what RewardLook::Due
  // makes of it. Without an item the look stays empty.
  const RewardLook look = Item() == nullptr      ? RewardLook()
                          : proper == _doneState ? RewardLook::Of(*Item())
                                                 : RewardLook::Of(RewardLook::Due(*Item()));
  _picture.Show(look);
  _rewardLabel->SetText(look.Label);
  _rewardNameBackground->SetSpriteName(look.NameBackground());
  RewardLook::LightName(*_rewardNameBackground, *_rewardLabel, proper == _openState || proper == _readyState);
  // The four fields must be different objects. If two shared one, a later round could switch off
  // what an earlier one switched on.
  for (const auto& state : {_lockedState, _openState, _readyState, _doneState}) {
    state->SetActive(state == proper);
  }
}

const RewardLook::SeasonReward* SeasonPassStepRewardView::Item() const {
  const auto& items = _data.Data->RewardItems();
  // Only the upper end is checked, so the index must not be negative.
  return _stepIndexToFill < std::ssize(items) ? &items[_stepIndexToFill] : nullptr;
}

bool SeasonPassStepRewardView::IsReached() const {
  return Item() != nullptr && LocalUser::SeasonPoints() >= Item()->NeededSeasonPointsCount;
}

const engine::Ref<engine::Object>& SeasonPassStepRewardView::ProperState() const {
  using enum ::Seasons::UserSeason::StepStateType;
  if (_data.Pass == nullptr || !IsReached()) {
    return _lockedState;
  }
  // StepNum() counts from one. With StepNum() 4, due is 3: steps 0 to 2 are done, a reached step 4
  // is ready, and step 3 itself depends on the state of the pass.
  if (const int due = _data.Pass->StepNum() - 1; _stepIndexToFill != due) {
    return _stepIndexToFill < due ? _doneState : _readyState;
  }
  switch (_data.Pass->StepState()) {
    case PROGRESS:
      return _openState;
    case STEP_COMPLETE:
    case COMPLETE:
      return _doneState;
  }
  engine::Log::Error(
      Format("[SeasonPassStepRewardView.SetProperState] Unknown step state '{0}'!", _data.Pass->StepState()));
  return _lockedState;
}

void SeasonPassStepRewardView::OnItemClicked() {
  // The points decide here, not the shown state, so a reached step on a track without a pass is
  // reported too. SeasonPassWindow drops that press.
  if (IsReached() && _onItemClickedHandler) {
    _onItemClickedHandler(_data, _stepIndexToFill);
  }
}

void SeasonPassStepView::Fill(const GroupedSeasonPass& sp, int stepIndex,
                              const StepHandler& onSeasonItemClickedHandler) {
  _rank->Fill(stepIndex + 1, sp.CurrenStepIndex() == stepIndex);
  for (const auto& [view, track] : {std::pair(_common, sp.Common()), {_legendary, sp.Legendary()}}) {
    view->InitCallbacks(onSeasonItemClickedHandler);
    view->Fill(track, stepIndex);
  }
}

}  // namespace GameUI::Seasons::Passes
