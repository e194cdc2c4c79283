/*
 * Takes a bot to where it should go and tells the state machine through "HasDestination" when to
 * stop. For a fixed goal, entering builds one point and hands it to the calculator, updates move
 * the bot and test for arrival, and leaving clears the route. The two handlers that follow the
 * bomb or its bearer keep no such point but aim anew as they update. Push progress links the runs:
 * arrival stores the weight of the point reached, and later picks and the decision to roam read
 * it.
 */
#include "battle/bots/state_machine/handlers/DestinationHandlers.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/bots/BattleAI.h"
#include "battle/bots/BattleManagerAI.h"
#include "battle/bots/controllers/BotSampleUtility.h"
#include "data/config/GameModeTraits.h"

namespace Vexil::Battle::AI::StateHandlers {

using BattlePlayerAI::BattlePlayerAIPoint;
using PointType = BattlePlayerAI::BattlePlayerAIDestinationType;
using BattlePlayerAI::Utility::BotStaticParams::MinTargetChaseDistance;
using engine::Vec3;

namespace {

// A mode without traits counts as having no front.
bool HasFront(const BaseGameMode& mode) {
  const GameModeTraits* traits = GameModeTraits::Of(mode.GameModeType());
  return traits != nullptr && traits->HasFront;
}

}  // namespace

void MovingDecisionHandler::OnEnter(RuntimeAIController& mind) {
  // It roams when the mode has a front and the lookup finds no more simple points ahead of its
  // progress. The two flags set below are opposites, so one way out of this state is open.
  const bool roams =
      HasFront(*_bot.BattleMngr().GameMode()) &&
      !_bot.BattleAI().IsContainForwardPoints(Calculator().PlayerPushProgress(), PointType::Simple, Team());
  mind.SetBool("Camping", false);
  mind.SetBool("HasDestination", !roams);
  mind.SetBool("Roam", roams);
}

// ---- to one point

void BaseDestinationHandler::OnEnter(RuntimeAIController& mind) {
  Calculator().TargetUpdate();
  _bot.ResetSpeed();
  _currentDestination = BuildDestinationPoint();
  // Without a point the flag is false from the start, and OnUpdate then does nothing.
  mind.SetBool("HasDestination", _currentDestination.has_value());
  if (_currentDestination) {
    Calculator().SetDestination(_currentDestination->Position);
    LookAlongPath(true);
  }
}

void BaseDestinationHandler::OnUpdate(RuntimeAIController& mind, float) {
  // Also true after arrival, so one entry gives at most one OnArrival.
  if (!_currentDestination) {
    return;
  }
  // In a jump it has no path yet.
  if (!Calculator().NavMeshAgent()->PathPending()) {
    _bot.UpdateSpeed();
    LookTowards(_currentDestination->Position);
    Calculator().TargetUpdate();
    if (HasArrived()) {
      mind.SetBool("HasDestination", false);
      // The exchange empties the field before the call, so the run is already over inside
      // OnArrival. The point passed is a temporary that lives until the call returns: an override
      // must copy what it wants to keep.
      OnArrival(*std::exchange(_currentDestination, std::nullopt));
    }
  }
  _bot.SendState();
}

void BaseDestinationHandler::OnArrival(const BattlePlayerAIPoint& point) {
  // The next weighted pick starts from this progress, which is how runs lead on from one another.
  Calculator().SetPlayerPushProgress(point.Weight);
}

void BaseDestinationHandler::OnExit(RuntimeAIController&) {
  Calculator().ResetDestination();
  LookAlongPath(false);
}

Destination RandomDestinationHandler::BuildDestinationPoint() {
  // An override goes before the weapon and the mode.
  if (_bot.ContainDestinationOverride()) {
    return BattlePlayerAIPoint(_bot.GetDestinationTriggerOverride());
  }
  const PointType type = Hands().Holds(WeaponType::SNIPER_RIFLE) ? PointType::Sniper : PointType::Simple;
  // Without a front neither team nor progress matters for the pick.
  if (!HasFront(*_bot.BattleMngr().GameMode())) {
    return _bot.BattleAI().GetRandomDMDestination(type);
  }
  // Snipers get a point by team and type, whatever their progress; the others get one weighted by
  // how far they have come.
  return type == PointType::Sniper
             ? _bot.BattleAI().GetTeamRandomDestinationByType(Team(), type)
             : _bot.BattleAI().GetRandomWeightedPoint(type, Calculator().PlayerPushProgress(), Team());
}

void RandomDestinationHandler::OnExit(RuntimeAIController& mind) {
  BaseDestinationHandler::OnExit(mind);
  // The override serves for one run, even if the bot leaves before it gets there.
  _bot.ResetOverrideDestination();
}

Destination CampingDestinationHandler::BuildDestinationPoint() {
  constexpr int ANY_TEAM = 0;
  return _bot.BattleAI().GetClosestDestinationPoint(Position(), PointType::CampingPoint, ANY_TEAM);
}

// Does not call the base, so camping leaves the push progress as it was.
void CampingDestinationHandler::OnArrival(const BattlePlayerAIPoint& point) {
  Calculator().SetDirection(point.Direction);
}

void MoveToPointHandler::OnEnter(RuntimeAIController& mind) {
  BaseDestinationHandler::OnEnter(mind);
  // The base has already cleared "HasDestination" in this case. Clearing "HasPoint" too tells the
  // machine that there is no control point to run to, until PickPointHandler sets it again.
  if (!_context.CurrentControlPointTarget) {
    mind.SetBool("HasPoint", false);
  }
}

// ---- the bomb

Destination PlantDeffenceDestinationHandler::BuildDestinationPoint() {
  const engine::Ref<ControlPoint> site = _mode.GetClosestPoint(Position()).second;
  return site ? Destination(std::in_place, site->Owner().Position(), site->Owner().Forward()) : std::nullopt;
}

Destination DeffuseDestinationHandler::BuildDestinationPoint() {
  constexpr float SEARCH_RADIUS = 4;
  const engine::Ref<engine::Object> bomb = _mode.Bomb().Transform();
  Vec3 place = bomb ? bomb->Position() : Vec3();
  // The bomb is tested first, so the default place is not searched from. If there is no ground
  // within the radius the bot gets no destination.
  return bomb && BattlePlayerAI::Utility::BotSampleUtility::ModifyPositionByNavMesh(place, SEARCH_RADIUS)
             ? Destination(std::in_place, place)
             : std::nullopt;
}

void MoveToBombHandler::OnEnter(RuntimeAIController& mind) {
  _bot.ResetSpeed();
  LookAlongPath(true);
  mind.SetBool("HasDestination", true);
}

void MoveToBombHandler::OnUpdate(RuntimeAIController& mind, float) {
  const engine::Ref<engine::Object> bomb = _mode.Bomb().Transform();
  // With no bomb object the bot's own place stands in: the distance is then 0, and the flag is
  // cleared below.
  const Vec3 place = bomb ? bomb->Position() : Position();
  // Also the last steps: to pick it up it must get closer still.
  Calculator().SetDestination(place);
  if (engine::Distance(Position(), place) > MinTargetChaseDistance) {
    LookTowards(place);
  } else {
    mind.SetBool("HasDestination", false);
  }
  _bot.SendState();
  Calculator().TargetUpdate();
}

void MoveToBombHandler::OnExit(RuntimeAIController&) {
  Calculator().ResetDestination();
}

void SupportRushHandler::OnEnter(RuntimeAIController& mind) {
  mind.SetBool("HasDestination", true);
  // The bearer's last place is kept but the count starts over, so one who hasn't moved since an
  // earlier visit is still given the full patience.
  _bearerStandsSince = 0;
  _bot.ResetSpeed();
  Calculator().ResetDestination();
  LookAlongPath(true);
}

void SupportRushHandler::OnUpdate(RuntimeAIController& mind, float time) {
  constexpr float PATIENCE = 10;
  // While nobody carries the bomb nothing is updated, and the flag keeps its last value.
  if (const BattlePlayerRef& bearer = _mode.Bomb().Bearer()) {
    // Measured from the last noted place, not from the last update, so slow steps add up: at 0.4
    // an update the third one, at 1.2, moves the mark and restarts the count.
    if (engine::Distance(_bearerPlace, bearer->Owner().Position()) > 1) {
      _bearerPlace = bearer->Owner().Position();
      _bearerStandsSince = time;
    }
    // If he was last seen moving at 12, the flag holds until 22. It comes back when he walks on.
    mind.SetBool("HasDestination", time < _bearerStandsSince + PATIENCE);
    _bot.UpdateSpeed();
    KeepNear(bearer->Owner().Position(), MinTargetChaseDistance);
    Calculator().UpdateCalculator();
    Calculator().TargetUpdate();
    _bot.SendState();
  }
}

void SupportRushHandler::OnExit(RuntimeAIController&) {
  LookAlongPath(false);
}

}  // namespace Vexil::Battle::AI::StateHandlers
