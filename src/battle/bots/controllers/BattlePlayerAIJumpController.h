#pragma once

#include "engine/navigation/Agent.h"

namespace BattlePlayerAI {

// BotOffsetState is the last steps to the edge before a drop.
NAMED_ENUM(BotState, Empty = 0, IdleState = 1, JumpState = 2, JumpDownState = 3, JumpAcrossState = 4,
           BotOffsetState = 5)

// Takes the agent on its object over each link of the navigation mesh: up, down or across.
class BattlePlayerAIJumpController : public engine::Component {
 public:
  // From where, and to where.
  using JumpDelegate = engine::Event<const engine::Vec3&, const engine::Vec3&>;

  JumpDelegate OnCompleteJump;

  // Of a jump up, in metres and seconds.
  void SetBotJump(float height, float duration);

  BotState GetCurrentState() const { return _currentState; }
  // Begins it from where the agent stands.
  void SetCurrentState(BotState state);
  // Gives up a jump, without an event.
  void Abort();

 protected:
  void OnStarted() override;
  void OnFrame() override;

 private:
  void WatchForLink();
  void Begin(const engine::Vec3& groundAtEnd);
  void FlyArc(float height, float duration);
  // False when it was there already.
  bool MoveToEnd(float speed);
  void Approach();
  void CompleteJump();

  engine::Ref<engine::Agent> _bot;
  BotState _currentState = BotState::Empty;
  engine::Vec3 _startPos;
  engine::Vec3 _endPos;
  float _delta = 0;  // the share of an arc, or the seconds of an approach
  float _jumpHeight = 2;
  float _jumpDuration = 0.8f;

  COMPONENT(BattlePlayerAIJumpController, engine::Component)
  FIELDS()
};

}  // namespace BattlePlayerAI
