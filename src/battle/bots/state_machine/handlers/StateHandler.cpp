/*
 * Gives the states of a bot the steps they share: turning, keeping a distance, stopping and
 * sidestepping. StateHandler keeps no state of its own here; it reads the bot's position and hands
 * destinations to the calculator, whose agent does the walking.
 */
#include "battle/bots/state_machine/handlers/StateHandler.h"

#include "battle/avatar/animation/ThirdLookPlayerAnimator.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"

namespace Vexil::Battle::AI::StateHandlers {

using engine::Vec3;
using namespace BattlePlayerAI::Utility::BotStaticParams;

int StateHandler::Team() const {
  return _bot.BotPlayer().Team();
}

void StateHandler::LookTowards(const Vec3& place) const {
  Calculator().SetDirection(place - Position(), Calculator().Behaviour().AISettings().LookRunDirection);
}

bool StateHandler::HasArrived() const {
  return Calculator().NavMeshAgent()->RemainingDistance() <= DestinationCheckThreshold;
}

// The destination is the place itself, not a point at the wanted distance, so this has to be
// called again on the way. With distance 10, a bot at 12 walks in and one at 8 steps back.
void StateHandler::KeepNear(const Vec3& place, float distance) const {
  const float current = engine::Distance(Position(), place);
  if (current > distance) {
    Calculator().SetDestination(place);
  } else if (current < distance) {
    StepBack();
  } else {
    Calculator().ResetDestination();
  }
}

void StateHandler::StepBack() const {
  Calculator().SetDestination(Position() - Calculator().Owner().Forward());
}

void StateHandler::StopLegs() const {
  _bot.BotPlayer().ThirdLookMainAnimator()->ResetCharacterSpeed();
}

// The exchange returns the old flag while flipping it, so the first step goes left, the second
// right.
void Sidestep::Next(const engine::Object& body) {
  constexpr float SHORTEST_STEP = 0.5f;
  const Vec3 side = std::exchange(_isLeftNext, !_isLeftNext) ? -body.Right() : body.Right();
  _place = body.Position() + side * engine::Random::Range(SHORTEST_STEP, _longestStep);
  _since = engine::Time::Now();
}

void Sidestep::NextAfter(float seconds, const engine::Object& body) {
  if (_since + seconds < engine::Time::Now()) {
    Next(body);
  }
}

}  // namespace Vexil::Battle::AI::StateHandlers
