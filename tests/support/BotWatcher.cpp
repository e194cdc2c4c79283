/*
 * Tallies what the bots of a battle do. Handlers added in the constructor count shots, kills,
 * deaths and named events as they happen, while Watch samples each bot's place, state, weapon and
 * sighting. Watch adds one frame's time per call, so it has to be called once a frame for the
 * seconds to be right. A trail per bot remembers the last sample, which lets it count changes such
 * as a new life or a pick-up once. Sum, Least and ToText read the result.
 */
#include "tests/support/BotWatcher.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/bots/BattleAI.h"
#include "battle/bots/controllers/BattlePlayerAIController.h"
#include "battle/bots/state_machine/RuntimeAIController.h"
#include "battle/units/BattleUnitBase.h"
#include "battle/units/killstreaks/BattleKillstreaksManager.h"
#include "battle/weapons/BattleWeapon.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Physics.h"
#include "engine/text/Format.h"

namespace test {

using BattlePlayerAI::BattlePlayerAIController;
using engine::Time;
using engine::Vec3;

namespace {

bool HoldsAPlace(const std::string& state) {
  static const std::set<std::string> STATES{"Camping", "CampBomb", "Deffence", "Capture", "Plant", "Diffuse"};
  return STATES.contains(state);
}

// The map stands in the way, before the look has come within an arm's length of its point.
bool IsThroughWall(const BattlePlayerAI::BattleAIVisionItem& look) {
  constexpr int MAP = 1;
  // At 10 m only the first 9 are tested; within 1 m nothing is, and the look counts as clear.
  const float way = engine::Distance(look.Ray.Origin, look.Point->Position()) - 1;
  return way > 0 && engine::Physics::Raycast(look.Ray, way, MAP);
}

}  // namespace

BotWatcher::BotWatcher(BattlePlayerAI::BattleManagerAI& battle) : _battle(battle) {
  const auto count = [this](const BattlePlayerRef& player, int Deeds::* deed) {
    if (_battle.AI()->IsBotPlayer(player)) {
      ++(ByActor[player->ActorID()].*deed);
    }
  };
  const auto note = [this](const BattlePlayerRef& player, const std::string& event) {
    // The bool adds 1 or 0, so an event of a player who is no bot still leaves an entry, with 0.
    Events[event] += _battle.AI()->IsBotPlayer(player);
  };
  battle.OnPlayerMadeShot.Add(this, "", [count](const auto& shooter, auto) { count(shooter, &Deeds::Shots); });
  battle.OnPlayerKilled.Add(this, "", [count](const auto& killer, const auto& victim, KillerType type, auto) {
    if (type != KillerType::GameMode) {
      // For a suicide null goes in for the killer, so that no kill is credited to him, only the
      // death. Deaths by the game mode count for nobody.
      count(killer != victim ? killer : nullptr, &Deeds::Kills);
      count(victim, &Deeds::Deaths);
    }
  });
  battle.OnPlayerUsedBooster.Add(this, "", [note](const auto& player, const auto&, auto) { note(player, "Booster"); });
  battle.OnBattleUnitHasBeenAdded.Add(this, "", [note](const auto& owner, const auto& unit) {
    note(owner, unit ? Format("Unit {0}", unit->Type()) : "No unit");
  });
  battle.KillstreakMngr()->OnKillstreakHasBeenActivatedForThirdPersonEvent.Add(
      this, "",
      [note](const auto& owner, const auto& streak) { note(owner, Format("Killstreak {0}", streak->Type())); });
}

void BotWatcher::Watch() {
  for (const auto& [actor, bot] : _battle.AI()->Players()) {
    Watch(*bot, ByActor[actor], _trails[actor]);
  }
}

void BotWatcher::Watch(BattlePlayerAIController& bot, Deeds& deeds, Trail& trail) {
  const Vec3 place = bot.BotPlayer().Owner().Position();
  if (bot.IsDead()) {
    trail.WasAlive = false;
    return;
  }
  if (!trail.WasAlive) {
    ++deeds.Lives;
    // Starting the trail at the new place keeps the jump from the place of death out of Metres.
    // The flags not given here fall back to their defaults.
    trail = {place, place, Time::Now(), true};
  }
  const std::string state = bot.StateMachine()->GetLayerStateInfo(0).StateName;
  SecondsInState[state] += Time::Frame();
  deeds.Metres += engine::Distance(std::exchange(trail.Place, place), place);
  // Floored, not cut: -0.5 lies in square -1, not in the same one as 0.5.
  Squares.emplace(engine::FloorToInt(place.x / SQUARE), engine::FloorToInt(place.z / SQUARE));
  // The distance is from where the stand began, so slow steps add up: 0.2 and 0.4 m keep it going,
  // 0.6 restarts it. States that hold a place restart it too, and so never make the longest stand.
  if (engine::Distance(trail.StandPlace, place) > 0.5f || HoldsAPlace(state)) {
    trail.StandPlace = place;
    trail.StandsSince = Time::Now();
  } else if (Time::Now() - trail.StandsSince > LongestStand) {
    LongestStand = Time::Now() - trail.StandsSince;
    LongestStandWhere = Format("{0} at {1}", state, place);
  }

  const BattlePlayerAI::BattlePlayerAICalculator& body = bot.BotCalculator();
  // The exchange gives the value of the last sample, so a link counts once, on the sample where it
  // begins.
  if (!std::exchange(trail.WasOnLink, body.IsInAir()) && body.IsInAir()) {
    ++Events[Format("Link {0}", body.NavMeshAgent()->LinkData().Type)];
  }
  if (const bool holdsDrop = bot.BotShotController().CurrentWeapon()->IsDrop();
      !std::exchange(trail.HeldDrop, holdsDrop) && holdsDrop) {
    ++Events["Pick-up"];
  }
  if (const auto* look = _battle.AI()->VisionManager().HaveTarget(bot.BotPlayer().ActorID())) {
    // Counts samples, not meetings: a target held through 100 calls adds 100.
    ++deeds.Sightings;
    SightingsThroughWalls += IsThroughWall(*look);
    SightingsOfItself += look->MainContainer.Get() == &bot.BotPlayer().Owner();
  }
}

int BotWatcher::Sum(int Deeds::* deed) const {
  int sum = 0;
  for (const auto& [actor, deeds] : ByActor) {
    sum += deeds.*deed;
  }
  return sum;
}

int BotWatcher::Least(int Deeds::* deed) const {
  // Watch makes an entry for a bot as soon as it meets him, so one that never fired brings the
  // least number of shots to 0.
  int least = ByActor.empty() ? 0 : INT_MAX;
  for (const auto& [actor, deeds] : ByActor) {
    least = std::min(least, deeds.*deed);
  }
  return least;
}

std::string BotWatcher::ToText() const {
  std::string text;
  for (const auto& [actor, deeds] : ByActor) {
    text += Format("bot {0}: {1:0} m, {2} lives, {3} sightings, {4} shots, {5} kills, {6} deaths\n", actor,
                   deeds.Metres, deeds.Lives, deeds.Sightings, deeds.Shots, deeds.Kills, deeds.Deaths);
  }
  for (const auto& [event, count] : Events) {
    text += Format("{0}: {1}; ", event, count);
  }
  text += "\nseconds: ";
  for (const auto& [state, seconds] : SecondsInState) {
    text += Format("{0} {1:0}; ", state, seconds);
  }
  return text +
         Format(
             "\n{0} kills, {1} shots, {2} squares, {3} of {4} sightings through walls, longest stand {5:0.0} s in {6}",
             Sum(&Deeds::Kills), Sum(&Deeds::Shots), Squares.size(), SightingsThroughWalls, Sum(&Deeds::Sightings),
             LongestStand, LongestStandWhere);
}

}  // namespace test
