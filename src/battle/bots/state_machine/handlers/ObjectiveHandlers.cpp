/*
 * Picks the goals of control point and bomb modes and does the work on the bomb. The picking
 * handlers write a zone and a place in it to a context that the running handlers read, so they
 * must be entered before those. Planting and defusing share BombWorkHandler and differ in the
 * events they send, the state they watch and the error event they listen to.
 */
#include "battle/bots/state_machine/handlers/ObjectiveHandlers.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/bots/controllers/BotSampleUtility.h"

namespace Vexil::Battle::AI::StateHandlers {

using namespace BattlePlayerAI::Utility;
using engine::Vec3;

namespace {

// The nearest ground to what was drawn may lie outside of the zone, or on another floor: then its middle will do.
Destination PlaceIn(const ControlPoint& zone, float radius) {
  constexpr float ANOTHER_FLOOR = 1;
  Vec3 middle = zone.Owner().Position();
  // Moves the middle onto the ground. If there is none near, the zone can't be walked to and there
  // is no place.
  if (!BotSampleUtility::ModifyPositionByNavMesh(middle, radius)) {
    return std::nullopt;
  }
  const Vec3 drawn = BotSampleUtility::RandomPositionOnNavMesh(zone.Owner().Position(), radius).value_or(middle);
  // Both tests are needed: with a radius of 5, a place 3 away but 2.8 higher is within the
  // distance and yet on another floor, so the middle is taken.
  const bool isInside =
      engine::Distance(drawn, zone.Owner().Position()) <= radius && std::abs(drawn.y - middle.y) < ANOTHER_FLOOR;
  return BattlePlayerAI::BattlePlayerAIPoint(isInside ? drawn : middle, zone.Owner().Forward(),
                                             BattlePlayerAI::BattlePlayerAIDestinationType::Simple,
                                             static_cast<std::uint8_t>(zone.GetTeam()));
}

}  // namespace

// ---- picking

void PickPointHandler::OnEnter(RuntimeAIController& mind) {
  constexpr int FIRMLY_HELD = 50;  // percent
  const auto distance = [this](const auto& point) { return engine::Distance(Position(), point->Owner().Position()); };
  engine::Ref<ControlPoint> nearest;
  for (int index = 0; index < _mode.PointsCount(); ++index) {
    const engine::Ref<ControlPoint> point = _mode.GetPoint(index);
    // Points not held by its team count at any progress, its own below 50: one at 40 is a goal,
    // one at 50 is not. Of two equally near, the lower index stays.
    if (point && (point->GetTeam() != Team() || point->Progress() < FIRMLY_HELD) &&
        (!nearest || distance(point) < distance(nearest))) {
      nearest = point;
    }
  }
  // If nothing is found, neither the context nor the flag is touched.
  if (const Destination place = nearest ? PlaceIn(*nearest, nearest->Radius()) : std::nullopt) {
    _context = {nearest, place};
    mind.SetBool("HasPoint", true);
  }
}

void PickAttackPointHandler::OnEnter(RuntimeAIController&) {
  const auto [index, site] = _mode.GetClosestPoint(Position());
  // A destination already chosen is kept, so the bot doesn't change sites on the way.
  // PlantCampDestinationHandler empties the context, and then a new one can be picked.
  if (_context.CurrentDestination || !site) {
    return;
  }
  // The circle is smaller by the threshold, so a bot that stops that far short of a drawn place
  // still stands inside the site.
  if (const Destination place = PlaceIn(*site, site->Radius() - BotStaticParams::DestinationCheckThreshold)) {
    _context = {index, site, place};
  }
}

// ---- planting and defusing

PlantHandler::PlantHandler(BattlePlayerAIController& bot, BombGameMode& mode)
    : BombWorkHandler(bot, mode,
                      {BombEventType::DeploymentStart, BombEventType::DeploymentInterupt, BombState::Deployment},
                      mode.OnDeployError) {}

DeffuseHandler::DeffuseHandler(BattlePlayerAIController& bot, BombGameMode& mode)
    : BombWorkHandler(bot, mode, {BombEventType::DefusionStart, BombEventType::DefusionInterupt, BombState::Defusion},
                      mode.OnDeffuseError) {}

BombWorkHandler::BombWorkHandler(BattlePlayerAIController& bot, BombGameMode& mode, const Work& work,
                                 BombGameMode::BombModeEventError& onError)
    : StateHandler(bot), _mode(mode), _work(work) {
  // The event belongs to the mode and tells of other players too, which is why OnError compares
  // the actor.
  onError.Add(this, &BombWorkHandler::OnError);
}

void BombWorkHandler::OnEnter(RuntimeAIController&) {
  StandStill();
  _sendLocker = false;
}

void BombWorkHandler::OnUpdate(RuntimeAIController&, float time) {
  constexpr float PAUSE = 1;
  // The server judges by the last place that it was told.
  _bot.SendState();
  // The pause is tested first, so the locker shuts only when a request goes out. It then holds
  // back repeats until OnError opens it, and as the pause is long over, the next update sends
  // again.
  if (time > PAUSE && !std::exchange(_sendLocker, true)) {
    StandStill();
    Send(_work.Start);
  }
}

void BombWorkHandler::OnError(int actorID, BombErrorCode code) {
  // Other errors leave the locker shut until the state is entered anew.
  if (code == BombErrorCode::IncorrectDistance && actorID == _bot.BotPlayer().ActorID()) {
    _sendLocker = false;
  }
}

void BombWorkHandler::OnExit(RuntimeAIController&) {
  // Interrupts just what this bot is doing now. Work that is finished, or that has another bearer,
  // is left alone.
  if (_mode.Bomb().State() == _work.State && _mode.Bomb().Bearer().Get() == &_bot.BotPlayer()) {
    Send(_work.Interrupt);
  }
}

void BombWorkHandler::StandStill() const {
  _bot.ResetSpeed();
  StopLegs();
}

void BombWorkHandler::Send(BombEventType event) const {
  _mode.SendPlayerUpdateMode(_bot.BotPlayer(), event, _bot.BotPlayer().ActorID());
}

}  // namespace Vexil::Battle::AI::StateHandlers
