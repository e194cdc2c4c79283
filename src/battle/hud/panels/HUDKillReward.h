#pragma once

#include <deque>

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD {

// A medal: the picture of a reward, and its name.
class BaseHUDKillRewardItem : public BaseHUDObject {
 public:
  using RewardType = GameLogic::Reward::RewardType;

  void ActivateImmidate();
  void DeactivateImmidiate();
  // Hidden, at its resting place.
  virtual void SetDefaultState();
  void SaveCurrentPositionAsOrigin() { _savedOriginPosition = Owner().LocalPosition(); }

  void ImmidiateFill(RewardType type);
  // Types the name.
  engine::Routine Fill(RewardType type);
  // The picture grows and fades in meanwhile.
  engine::Routine FillWithActivation(RewardType type);
  engine::Routine SimpleDeactivate(float duration);
  // Slides to the left as it fades, and returns unseen.
  engine::Routine ComplicateDeactivate(float duration);

 protected:
  engine::Routine MoveTo(engine::Vec3 localPosition, float duration);

  engine::Ref<engine::SpriteWidget> _graphic;
  engine::Vec3 _savedOriginPosition;

 private:
  void ShowPicture(RewardType type);
  void StopTweens();

  engine::Ref<engine::Label> _text;
  engine::Ref<engine::Widget> _mainWidget;

  COMPONENT(BaseHUDKillRewardItem, BaseHUDObject)
  FIELDS(_graphic, _text, _mainWidget, _savedOriginPosition)
};

// The medal that comes in from the side.
class HUDKillRewardRollingItem : public BaseHUDKillRewardItem {
 public:
  engine::Routine Roll(engine::Vec3 destination, float rollDuration);

  COMPONENT(HUDKillRewardRollingItem, BaseHUDKillRewardItem)
  FIELDS()
};

// The medal in the middle.
class HUDKillRewardItem : public BaseHUDKillRewardItem {
 public:
  // The new medal pushes this one out, and takes its place.
  engine::Routine RollFill(RewardType type);
  void SetDefaultState() override;

 private:
  engine::Ref<HUDKillRewardRollingItem> rollingItem;

  COMPONENT(HUDKillRewardItem, BaseHUDKillRewardItem)
  FIELDS(rollingItem)
};

// Shows the rewards that the player earns, one after the other. Hiding the HUD drops those that wait; what he earns
// while it is hidden comes with it.
class HUDKillReward : public BaseHUDObject {
 public:
  void Add(GameLogic::Reward::RewardType type);
  // Seconds for which each medal stays.
  float AnimationInterval() const { return _interval; }
  void SetAnimationInterval(float seconds) { _interval = seconds; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Routine MedalsQueueRoutine();

  float _interval = 0.8f;
  engine::Ref<HUDKillRewardItem> rewardItem;

  std::deque<GameLogic::Reward::RewardType> _medalsQueue;
  engine::RoutineHandle _medalsQueueRoutine;

  COMPONENT(HUDKillReward, BaseHUDObject)
  FIELDS(_interval, rewardItem)
};

}  // namespace GameUI::Battle::HUD
