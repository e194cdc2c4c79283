/*
 * Carries an agent over a link by setting its object's position frame by frame. In the idle state
 * it watches for a link, switches the agent's own traversal off and picks a state by the link's
 * type; the moving states then run until CompleteJump gives control back to the agent and raises
 * the event. A drop has two legs, a walk to the link's start and then an arc to its end, and each
 * leg sets _startPos, _endPos and _delta anew.
 */
#include "battle/bots/controllers/BattlePlayerAIJumpController.h"

#include "engine/core/Time.h"
#include "engine/math/Scalars.h"

namespace BattlePlayerAI {

REGISTER(BattlePlayerAIJumpController)

using engine::Time;
using engine::Vec3;

namespace {

// Of an approach, and the least of a jump across.
constexpr float WALKING_SPEED = 2.6f;
constexpr float LONGEST_APPROACH = 0.5f;
constexpr float DROP_ARC_HEIGHT = 0.5f;

// Long drops go faster.
float DropDuration(float length) {
  // A length of 2.6 takes 0.5 seconds, and one of 7.8 takes 1.
  return length / (length > 3 ? 7.8f : 5.2f);
}

}  // namespace

void BattlePlayerAIJumpController::OnStarted() {
  _bot = Get<engine::Agent>();
  _currentState = BotState::IdleState;
}

void BattlePlayerAIJumpController::SetBotJump(float height, float duration) {
  _jumpHeight = height;
  _jumpDuration = duration;
}

void BattlePlayerAIJumpController::SetCurrentState(BotState state) {
  // Asking for the current state again doesn't restart a jump that is under way.
  if (state == _currentState) {
    return;
  }
  _currentState = state;
  if (state == BotState::BotOffsetState) {
    Begin(_bot->LinkData().Start);
  } else if (state >= BotState::JumpState && state <= BotState::JumpAcrossState) {
    // The range test relies on the order of the enum: values 2 to 4 are the moves that finish at
    // the link's end.
    Begin(_bot->LinkData().End);
  } else if (state != BotState::IdleState) {
    _currentState = BotState::Empty;
  }
}

void BattlePlayerAIJumpController::Begin(const Vec3& groundAtEnd) {
  _startPos = Owner().Position();
  _endPos = groundAtEnd + Vec3::Up() * _bot->BaseOffset();
  _delta = 0;
}

void BattlePlayerAIJumpController::Abort() {
  // Before OnStarted there is no agent, and so nothing to give back.
  if (_bot) {
    _bot->SetAutoTraverse(true);
    _currentState = BotState::IdleState;
  }
}

void BattlePlayerAIJumpController::OnFrame() {
  switch (_currentState) {
    case BotState::Empty:
      return;
    case BotState::IdleState:
      return WatchForLink();
    case BotState::JumpState:
      return FlyArc(_jumpHeight, _jumpDuration);
    case BotState::JumpDownState:
      return FlyArc(DROP_ARC_HEIGHT, DropDuration(engine::Distance(_startPos, _endPos)));
    case BotState::JumpAcrossState:
      return MoveToEnd(std::max(_bot->Speed(), WALKING_SPEED)) ? void() : CompleteJump();
    case BotState::BotOffsetState:
      return Approach();
  }
}

void BattlePlayerAIJumpController::WatchForLink() {
  if (!_bot || !_bot->OnLink()) {
    return;
  }
  _bot->SetAutoTraverse(false);
  switch (_bot->LinkData().Type) {
    case engine::LinkType::Manual:
      return SetCurrentState(BotState::JumpState);
    case engine::LinkType::DropDown:
      return SetCurrentState(BotState::BotOffsetState);
    case engine::LinkType::JumpAcross:
      return SetCurrentState(BotState::JumpAcrossState);
  }
}

void BattlePlayerAIJumpController::FlyArc(float height, float duration) {
  if (_delta >= 1) {
    return CompleteJump();
  }
  // The added height is 0 at both ends and greatest halfway: with a height of 2, a share of 0.25
  // adds 1.5 and a share of 0.5 adds 2.
  Owner().SetPosition(engine::Lerp(_startPos, _endPos, _delta) +
                      Vec3::Up() * (4 * height * (_delta - _delta * _delta)));
  // A drop of no length has a duration of 0; the share then goes straight to 1 instead of being
  // divided by zero.
  _delta += duration > 0 ? Time::Frame() / duration : 1;
}

bool BattlePlayerAIJumpController::MoveToEnd(float speed) {
  if (Owner().Position() == _endPos) {
    return false;
  }
  Owner().SetPosition(engine::MoveTowards(Owner().Position(), _endPos, speed * Time::Frame()));
  return true;
}

void BattlePlayerAIJumpController::Approach() {
  _delta += Time::Frame();
  // Half a second at 2.6 covers 1.3 at most. From farther away the link is completed without the
  // drop.
  if (_delta > LONGEST_APPROACH) {
    CompleteJump();
  } else if (!MoveToEnd(WALKING_SPEED)) {
    SetCurrentState(BotState::JumpDownState);
  }
}

void BattlePlayerAIJumpController::CompleteJump() {
  _bot->CompleteLink();
  _bot->SetAutoTraverse(true);
  _currentState = BotState::IdleState;
  // The state is idle before the event goes out, so a listener that sets a new state isn't
  // overruled.
  OnCompleteJump(_startPos, _endPos);
}

}  // namespace BattlePlayerAI
