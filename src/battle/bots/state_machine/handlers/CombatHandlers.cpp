/*
 * Steers a bot through the states of a fight. CombatHandler sets the course of an update for the
 * states that fire: refresh the target, work the hands and grenades, let Move choose a place, send
 * the state. Its subclasses supply Move, and those that override OnEnter still call the base,
 * which drops the old destination. AttackChaseHandler stands outside this scheme, with an order of
 * its own.
 */
#include "battle/bots/state_machine/handlers/CombatHandlers.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "engine/core/Random.h"

namespace Vexil::Battle::AI::StateHandlers {

using BattlePlayerAI::Utility::BotStaticParams::MinTargetChaseDistance;
using engine::Random;
using engine::Vec3;

void AttackVariationHandler::OnEnter(RuntimeAIController& mind) {
  mind.SetInt("RandomAttack", Random::Range(0, 2));
}

// ---- all that fire

void CombatHandler::OnEnter(RuntimeAIController&) {
  LookAlongPath(false);
  Calculator().ResetDestination();
}

void CombatHandler::OnUpdate(RuntimeAIController&, float) {
  Calculator().TargetUpdate();
  Hands().Update(false);
  _bot.BotGrenadeController().Update();
  // Without a target Move is skipped, and the destination stays as it was.
  if (const auto target = Calculator().GetTargetUnit()) {
    Move(target->Owner().Position());
  }
  _bot.SendState();
}

void CombatHandler::OnExit(RuntimeAIController&) {
  Calculator().ResetDestination();
}

void CombatHandler::ZoomIfSniper() const {
  if (Hands().Holds(WeaponType::SNIPER_RIFLE)) {
    Hands().SetZoom(true);
  }
}

// ---- standing

void AttackHandler::OnEnter(RuntimeAIController& mind) {
  constexpr float CROUCH_CHANCE = 0.05f;
  CombatHandler::OnEnter(mind);
  ZoomIfSniper();
  // Drawn once per entry, not per frame: about one entry in twenty crouches, and stays so until
  // OnExit.
  if (Random::Value() <= CROUCH_CHANCE) {
    _bot.SetMotionState(MotionStateType::CROUCH, true);
  }
}

void AttackHandler::Move(const Vec3& target) {
  if (engine::Distance(Position(), target) < MinTargetChaseDistance) {
    StepBack();
  }
}

void AttackHandler::OnExit(RuntimeAIController& mind) {
  Hands().SetZoom(false);
  _bot.SetMotionState(MotionStateType::CROUCH, false);
  CombatHandler::OnExit(mind);
}

// ---- strafing

void AttackStrafeHandler::OnEnter(RuntimeAIController& mind) {
  CombatHandler::OnEnter(mind);
  ZoomIfSniper();
  _strafePeriod = Random::Range(0.5f, 2.5f);
  _sidestep.Next(Calculator().Owner());
}

void AttackStrafeHandler::OnUpdate(RuntimeAIController& mind, float time) {
  Calculator().UpdateCalculator();
  CombatHandler::OnUpdate(mind, time);
}

void AttackStrafeHandler::Move(const Vec3&) {
  // The period was drawn on entry and holds for the whole state. The target's position plays no
  // part here.
  _sidestep.NextAfter(_strafePeriod, Calculator().Owner());
  Calculator().SetDestination(_sidestep.Place());
}

void AttackStrafeHandler::OnExit(RuntimeAIController&) {
  Hands().SetZoom(false);
}

// ---- retreating

void AttackRetreatHandler::OnEnter(RuntimeAIController& mind) {
  CombatHandler::OnEnter(mind);
  _bot.ResetSpeed();
}

void AttackRetreatHandler::OnUpdate(RuntimeAIController& mind, float time) {
  _bot.UpdateSpeed();
  Calculator().UpdateCalculator();
  CombatHandler::OnUpdate(mind, time);
}

void AttackRetreatHandler::Move(const Vec3& target) {
  constexpr float RETREAT_DISTANCE = 5;
  // Aims 5 beyond the bot, straight away from the target: with the bot at x = 10 and the target at
  // x = 7, the destination is x = 15. It is computed anew each frame, so it recedes as the bot
  // walks.
  Calculator().SetDestination(Position() + (Position() - target).Normalised() * RETREAT_DISTANCE);
}

// ---- from near

void CloseCombatHandler::Move(const Vec3& target) {
  // A point on the line from target to bot. With a fighting distance of 2, the target at x = 0 and
  // the bot at x = 10, it is x = 2; a bot at x = 1 is sent back to 2.
  Calculator().SetDestination(target + (Position() - target).Normalised() * Calculator().FightingDistance());
}

// ---- chasing

void AttackChaseHandler::OnEnter(RuntimeAIController&) {
  LookAlongPath(true);
}

void AttackChaseHandler::OnUpdate(RuntimeAIController&, float) {
  Calculator().UpdateCalculator();
  Hands().Update(true);
  _bot.BotGrenadeController().Update();
  _bot.SendState();
  Hands().IsShooting() ? _bot.ResetSpeed() : _bot.UpdateSpeed();
  if (const auto target = Calculator().GetTargetUnit()) {
    KeepNear(target->Owner().Position(), Calculator().FightingDistance());
  }
  // Last here, whereas CombatHandler does it first: the pursuit above used the target from before
  // this refresh.
  Calculator().TargetUpdate();
}

void AttackChaseHandler::OnExit(RuntimeAIController&) {
  Calculator().ResetDestination();
}

}  // namespace Vexil::Battle::AI::StateHandlers
