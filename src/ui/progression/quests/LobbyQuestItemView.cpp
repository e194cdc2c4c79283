/*
 * Draws a quest of the day in one of five states, and supplies the reward's sprite and name and
 * the progress bar to other quest views as well. Init has to come before Fill, which reads the
 * quest it stored. Fill turns on the object of the wanted state and then sets the parts that the
 * states share. For a delayed quest it also starts CountDown, which calls Fill again once the time
 * is up.
 */
#include "ui/progression/quests/LobbyQuestItemView.h"

#include "economy/Chests.h"
#include "engine/localisation/Localisation.h"
#include "foundation/TimeUtils.h"
#include "progression/DailyQuestsManager.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/progression/RewardLook.h"

using Chests::BaseChest;
using Chests::ChestType;
using Quests::ActiveQuest;
using enum Quests::QuestRewardType;

namespace GameUI::QuestsUI {

REGISTER(LobbyQuestItemView)

std::string RewardSpriteOf(const ActiveQuest& quest) {
  switch (quest.RewardType()) {
    case VCUR:
      return "IconMoneyContracts";
    case RCUR:
      return "IconGoldColorContracts";
    case PCUR:
      return "IconKeysContracts";
    default:
      // Any other type is taken for a chest, whose ChestType is the reward value.
      return BaseChest::GetSpriteName(static_cast<ChestType>(quest.RewardValue())) + "_Lobby";
  }
}

std::string RewardNameOf(const ActiveQuest& quest) {
  const auto type = quest.RewardType();
  return type == VCUR || type == RCUR || type == PCUR
             ? RewardLook::Amount(quest.RewardValue(), type == VCUR   ? "VCur"
                                                       : type == RCUR ? "RCur"
                                                                      : "PVPCur")
             : engine::Localisation::Translate(BaseChest::GetNameTerm(static_cast<ChestType>(quest.RewardValue())));
}

void QuestProgress::Fill(const ActiveQuest& quest) const {
  const engine::Colour colour =
      quest.IsCompleted() ? DONE_QUEST_PROGRESS_BAR_COLOR : UIUtils::GetQuestRarityColor(&quest);
  _textProgressLabel->SetText(Format("{0}[{1}] / {2}[-]", quest.CurrentValue(), colour.HexRgba(), quest.TargetValue()));
  // The divisor is at least 1, so a target of 0 doesn't divide by zero: 3 of 4 fills 0.75 of the
  // bar, 0 of 0 nothing.
  _progressBar->SetFillAmount(static_cast<float>(quest.CurrentValue()) / std::max<float>(quest.TargetValue(), 1));
  _progressBar->SetColour(colour);
}

void LobbyQuestItemView::Init(QuestRef q, std::function<void(LobbyQuestItemView&)> onTakeRewardBtnClicked) {
  _quest = std::move(q);
  _onTakeRewardBtnClicked = std::move(onTakeRewardBtnClicked);
}

void LobbyQuestItemView::Fill(QuestViewState vs) {
  using enum QuestViewState;
  // A countdown left from an earlier Fill would later switch the view to InProgress.
  StopAllRoutines();
  const std::map<QuestViewState, const State*> states = {{InProgress, &_inProgressState},
                                                         {Done, &_doneState},
                                                         {Rewarded, &_rewardedState},
                                                         {Delayed, &_delayedState},
                                                         {Locked, &_lockedState}};
  // Done ahead of the checks below, so that a missing quest or an unknown state leaves all five
  // objects hidden.
  for (const auto& [key, state] : states) {
    state->_mainGO->SetActive(key == vs && _quest != nullptr);
  }
  if (_quest == nullptr) {
    return engine::Log::Error(Format("[LobbyQuestItemView.Fill(QuestViewState={0})] QuestModel is null!", vs));
  }
  // QuestViewState::None has no entry in the map and ends here.
  if (!states.contains(vs)) {
    return engine::Log::Error(
        Format("[LobbyQuestItemView.Fill] QuestID={0}. Unknown QuestViewState '{1}!", _quest->ID(), vs));
  }
  _mainWidget->SetWidth(states.at(vs)->_widget);
  _rewardSprite->SetSpriteName(RewardSpriteOf(*_quest));
  _rewardSprite->SetAlpha(vs == Rewarded || vs == Locked ? 0.35f : 1);
  _descriptionLabel->SetText(engine::Localisation::Translate(_quest->Title()));
  _progress.Fill(*_quest);
  if (vs == Delayed) {
    StartRoutine(CountDown());
  }
}

engine::Routine LobbyQuestItemView::CountDown() {
  // 0 is still shown; a negative value ends the loop.
  for (std::int64_t left; (left = Quests::DailyQuestsManager::Instance().SecLeftToNextQuest()) >= 0;) {
    _timerLabel->SetText(TimeUtils::CountdownText(static_cast<double>(left)));
    co_await engine::Seconds(1);
  }
  // Has to be the last step, as Fill stops the view's routines, this one included.
  Fill(QuestViewState::InProgress);
}

void LobbyQuestItemView::OnTakeRewardBtnClicked() {
  if (_onTakeRewardBtnClicked) {
    _onTakeRewardBtnClicked(*this);
  }
}

}  // namespace GameUI::QuestsUI
