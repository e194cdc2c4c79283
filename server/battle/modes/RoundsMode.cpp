/*
 * Drives a battle through its phases: warm-up, then choosing, round and round end over and over,
 * with a side change after half of the rounds. One timer calls Step, which ends a round as soon as
 * Judge names a winner and otherwise waits for the phase's time to run out. GoOn then picks the
 * next phase, and Enter sets its clock and has the mode announce it.
 */
#include "server/battle/modes/RoundsMode.h"

#include "server/battle/Armoury.h"
#include "server/battle/Killstreaks.h"
#include "server/battle/Match.h"
#include "server/battle/Scores.h"
#include "server/battle/Units.h"

namespace server {
namespace {

constexpr int STEP = 100;
// The clients ask for their spawn when a round begins; who hasn't by then isn't waited for.
constexpr int TIME_TO_SPAWN = 5000;

}  // namespace

// Rounded up to an even number, so that both halves are equally long: 5 becomes 6, and 4 stays 4.
RoundsMode::RoundsMode(Match& match)
    : Mode(match), _rounds((static_cast<int>(match.Goods().Rule("rounds")) + 1) / 2 * 2) {}

bool RoundsMode::MaySpawn(const Fighter& fighter) const {
  return _phase == Phase::WarmUp || (_phase == Phase::Round && !_spawned.contains(fighter.Actor));
}

void RoundsMode::OnSpawn(Fighter& fighter) {
  _spawned.insert(fighter.Actor);
}

void RoundsMode::Begin() {
  Enter(Phase::WarmUp, "warm-up");
  _match.Every(STEP, [this] { Step(); });
}

void RoundsMode::Enter(Phase phase, const std::string& rule) {
  _phase = phase;
  _phaseBegin = _match.Now();
  // The clock has to be set before Announce, which may tell the clients the time left.
  LastFor(rule);
  Announce();
}

void RoundsMode::LastFor(const std::string& rule) {
  _phaseEnd = _match.Now() + _match.Goods().Milliseconds(rule);
}

int RoundsMode::TimeLeft() const {
  return static_cast<int>(_phaseEnd - _match.Now());
}

void RoundsMode::Step() {
  if (_phase == Phase::Round) {
    // Judged before the clock is looked at, so a team wiped out in the last moment loses whatever
    // WinnerByTime would say.
    if (const std::optional<BattleTeam> winner = Judge()) {
      return EndRound(*winner);
    }
  }
  if (TimeLeft() <= 0) {
    GoOn();
  }
}

void RoundsMode::GoOn() {
  Scores& scores = _match.Scores();
  const int half = _rounds / 2;
  // Out of reach for the other team: of 6 rounds, 4 won are enough.
  const bool isWon = std::max(scores.PointsOf(BattleTeam::Swat), scores.PointsOf(BattleTeam::Terror)) > half;
  if (_phase == Phase::Choosing) {
    // Has to be done before the round is entered, or who spawned in the warm-up or the last round
    // would be refused.
    _spawned.clear();
    if (_finishedRounds == half) {
      scores.MarkTeamsChanged();
    }
    Enter(Phase::Round, "round");
  } else if (_phase == Phase::Round) {
    EndRound(WinnerByTime());
  } else if (_phase == Phase::RoundEnd && (isWon || _finishedRounds == _rounds)) {
    _isDecided = true;
  } else if (IsHalfTime()) {
    // The living go first, since a new team reaches the clients only with a spawn.
    ClearMap();
    ChangeSides();
    Enter(Phase::SideChange, "side change");
  } else {
    ClearMap();
    // Points from the warm-up don't count towards the rounds.
    if (_phase == Phase::WarmUp) {
      scores.Reset();
    }
    Enter(Phase::Choosing, "choosing");
  }
}

void RoundsMode::EndRound(BattleTeam winner) {
  _winner = winner;
  // A draw uses up a round too, though nobody gets a point. It is counted before Enter, since the
  // half time and the end are told by this number.
  ++_finishedRounds;
  if (winner != BattleTeam::None) {
    _match.Scores().AddPoints(winner, 1);
    _match.Scores().TellChanges();
  }
  Enter(Phase::RoundEnd, "round end");
}

void RoundsMode::ClearMap() {
  for (auto& [actor, fighter] : _match.Fighters()) {
    if (fighter.IsAlive()) {
      _match.Combat().Withdraw(fighter);
    }
    _match.Killstreaks().FinishAll(fighter);
    _match.Units().RemoveAll(actor);
  }
}

// The clients hear of a fighter's new team with his next spawn, and so of the points that follow him only then.
void RoundsMode::ChangeSides() {
  _match.Scores().TellChanges();
  for (auto& [actor, fighter] : _match.Fighters()) {
    fighter.Team = Opposite(fighter.Team);
  }
  _match.Scores().SwapTeams();
}

std::optional<BattleTeam> RoundsMode::Judge() {
  // Terror is looked at first, so if both teams are gone in the same step, Swat wins.
  for (const BattleTeam team : {BattleTeam::Terror, BattleTeam::Swat}) {
    if (IsWipedOut(team)) {
      return Opposite(team);
    }
  }
  return std::nullopt;
}

int RoundsMode::Living(BattleTeam team) const {
  return static_cast<int>(std::ranges::count_if(
      _match.Fighters(), [team](const auto& one) { return one.second.Team == team && one.second.IsAlive(); }));
}

// A team without members isn't: a player who is alone has his whole round.
bool RoundsMode::IsWipedOut(BattleTeam team) const {
  const bool isLate = _match.Now() >= _phaseBegin + TIME_TO_SPAWN;
  bool hasMembers = false;
  for (const auto& [actor, fighter] : _match.Fighters()) {
    // Who is dead but hasn't spawned yet keeps his team in the round for its first 5 seconds. For
    // a round begun at 10000 he counts as lost from 15000 on.
    if (fighter.Team == team && (fighter.IsAlive() || !(isLate || _spawned.contains(actor)))) {
      return false;
    }
    hasMembers |= fighter.Team == team;
  }
  return hasMembers;
}

}  // namespace server
