#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "progression/ActiveQuest.h"

namespace GameUI::QuestsUI {

using QuestRef = std::shared_ptr<Quests::ActiveQuest>;
NAMED_ENUM(QuestViewState, None, InProgress, Done, Rewarded, Delayed, Locked)

// What a quest gives: a chest as a rule, else money.
std::string RewardSpriteOf(const Quests::ActiveQuest& quest);
std::string RewardNameOf(const Quests::ActiveQuest& quest);

// How far a quest is, as a bar and in numbers.
struct QuestProgress {
  static constexpr engine::Colour DONE_QUEST_PROGRESS_BAR_COLOR = engine::Colour::FromBytes(0x7A, 0xD1, 0x26);

  engine::Ref<engine::SpriteWidget> _progressBar;
  engine::Ref<engine::Label> _textProgressLabel;
  FIELDS(_progressBar, _textProgressLabel)

  void Fill(const Quests::ActiveQuest& quest) const;
};

// One of the day's quests in the lobby. It is as wide as its state says.
class LobbyQuestItemView : public engine::Component {
 public:
  void Init(QuestRef q, std::function<void(LobbyQuestItemView&)> onTakeRewardBtnClicked);
  // A delayed one goes on by itself when its time has come.
  void Fill(QuestViewState vs);
  const QuestRef& QuestModel() const { return _quest; }
  void OnTakeRewardBtnClicked();

 private:
  struct State {
    engine::Ref<engine::Object> _mainGO;
    int _widget = 300;  // the view's width
    FIELDS(_mainGO, _widget)
  };
  engine::Routine CountDown();

  engine::Ref<engine::Widget> _mainWidget;
  engine::Ref<engine::SpriteWidget> _rewardSprite;
  State _inProgressState;
  State _doneState;
  State _rewardedState;
  State _delayedState;
  State _lockedState;
  QuestProgress _progress;
  engine::Ref<engine::Label> _descriptionLabel;
  engine::Ref<engine::Label> _timerLabel;
  QuestRef _quest;
  std::function<void(LobbyQuestItemView&)> _onTakeRewardBtnClicked;

  COMPONENT(LobbyQuestItemView, engine::Component)
  FIELDS(_mainWidget, _rewardSprite, _inProgressState, _doneState, _rewardedState, _delayedState, _lockedState,
         _progress, _descriptionLabel, _timerLabel)
  METHODS(OnTakeRewardBtnClicked)
};

}  // namespace GameUI::QuestsUI
