/*
 * Works out what deeds are worth in a mode, credits them to fighters and teams, and keeps the
 * ranking. Grant adds a reward to the fighter's score and his team's points and marks him as
 * changed; nothing is sent until TellChanges. That step also moves the ranking, which therefore
 * follows the points last told and not those just earned. Reset starts the scores anew within the
 * same match.
 */
#include "server/battle/Scores.h"

#include <cmath>

#include "data/config/GameModeType.h"
#include "server/battle/Match.h"
#include "server/battle/modes/Mode.h"

namespace server {

using Value = Vexil::Network::Nexar::Battle::RewardItemKey;

std::map<RewardType, Parameters> RewardsIn(const Catalogue& goods, int mode) {
  const Json& shares = goods.Get("modes", "mode", mode);
  const Json& rows = goods.List("battle rewards");
  // Where all fight all the points make the places, and these go by the kills alone.
  const bool isForAll = GameModeTypeUtils::IsAllAgainstAllMode(static_cast<GameModeType>(mode));
  std::map<RewardType, Parameters> rewards;
  for (std::size_t row = 0; row < rows.size(); ++row) {
    const auto type = static_cast<RewardType>(rows[row]["t"].get<int>());
    Parameters& worth = rewards[type] = RowOf(goods, "battle rewards", row, "float");
    // The comparison relies on the order of RewardType: the deeds lie between KoefPremium and
    // EndRoundDM, with UseKillstrike as an extra. Rewards outside, such as those for places, keep
    // their points as listed.
    if ((type > RewardType::KoefPremium && type < RewardType::EndRoundDM) || type == RewardType::UseKillstrike) {
      const float share = isForAll && type != RewardType::Kill ? 0 : shares["points"].get<float>();
      // Rounded here because Grant cuts off fractions: 25 points with a share of 0.5 are 12.5 and
      // become 13.
      worth[Value::Point] = std::round(worth.Get<float>(Value::Point) * share);
      worth[Value::TeamPoint] = std::round(worth.Get<float>(Value::TeamPoint) * shares["team"].get<float>());
    }
  }
  return rewards;
}

BattleTeam Opposite(BattleTeam team) {
  // None has no opposite of its own and gives Swat.
  return team == BattleTeam::Swat ? BattleTeam::Terror : BattleTeam::Swat;
}

Scores::Scores(Match& match) : _match(match), _rewards(RewardsIn(match.Goods(), match.Settings().Mode)) {}

float Scores::ValueOf(RewardType reward, Value key) const {
  return _rewards.contains(reward) ? _rewards.at(reward).Get<float>(key) : 0;
}

engine::Bytes Scores::Grant(Fighter& fighter, const std::vector<RewardType>& rewards) {
  engine::Bytes granted;
  for (const RewardType reward : rewards) {
    // An unknown reward leaves no trace: no value, no deed and no byte for the client.
    if (!_rewards.contains(reward)) {
      continue;
    }
    const auto value = [&](Value key) { return static_cast<int>(ValueOf(reward, key)); };
    Worth& earned = fighter.Score.Earned;
    earned.Experience += value(Value::Exp);
    earned.Points += value(Value::Point);
    earned.Trophies += value(Value::Trophie);
    earned.Credits += value(Value::VCurrency);
    earned.Gold += value(Value::RCurrency);
    earned.Keys += value(Value::PVPCurrency);
    earned.SeasonPoints += value(Value::SCurrency);
    fighter.Score.KillstreakPoints += value(Value::Killstreak);
    ++fighter.Score.Record.Deeds[NameOf(reward)];
    AddPoints(fighter.Team, value(Value::TeamPoint));
    granted.push_back(Byte(reward));
  }
  MarkChanged(fighter);
  return granted;
}

void Scores::GrantLate(Fighter& fighter, RewardType reward) {
  // Grant gives back one byte, or none for an unknown reward, which then doesn't appear in the
  // results either.
  for (const std::uint8_t granted : Grant(fighter, {reward})) {
    fighter.Score.LateRewards.push_back(granted);
  }
}

int Scores::PointsOf(BattleTeam team) const {
  // The map holds just Swat and Terror; at throws for None. The same goes for AddPoints, so
  // whoever is granted something needs one of these teams.
  return _points.at(team);
}

void Scores::AddPoints(BattleTeam team, int points) {
  _points.at(team) += points;
  _haveTeamsChanged |= points != 0;
}

void Scores::SwapTeams() {
  std::swap(_points.at(BattleTeam::Swat), _points.at(BattleTeam::Terror));
}

BattleTeam Scores::Leader() const {
  const int lead = PointsOf(BattleTeam::Swat) - PointsOf(BattleTeam::Terror);
  return lead == 0 ? BattleTeam::None : lead > 0 ? BattleTeam::Swat : BattleTeam::Terror;
}

void Scores::Reset() {
  for (auto& [actor, fighter] : _match.Fighters()) {
    BattleRecord& old = fighter.Score.Record;
    // The new score is complete before it replaces the old one, so the moved lists and the
    // killstreak points can still be read from it. The grenades and boosters used stay counted for
    // the whole battle.
    fighter.Score = {.Record = {.Grenades = std::move(old.Grenades), .Boosters = std::move(old.Boosters)},
                     // The clients reset those of their players, not those of their bots.
                     .KillstreakPoints = fighter.IsBot() ? fighter.Score.KillstreakPoints : 0};
    MarkChanged(fighter);
  }
  _points = {{BattleTeam::Swat, 0}, {BattleTeam::Terror, 0}};
  // The ranking itself isn't emptied. Without told points each counts as 0, so the old order
  // stands until new points change it.
  _toldPoints.clear();
  HasBloodFlown = false;
  for (const Event reset : {Event::ResetPlayersScores, Event::ResetTeamsScores}) {
    _match.Tell(reset, {{TarskEventKey::ActorNr, 0}});
  }
}

void Scores::TellChanges() {
  if (_changed.empty() && !_haveTeamsChanged) {
    return;
  }
  Table scores;
  // The marks are taken out before the loop. Who hasn't come to life yet loses his too, and has to
  // be marked again after his first spawn to be told and ranked. The set runs by actor number, and
  // Rank depends on that order.
  for (const int actor : std::exchange(_changed, {})) {
    // A client takes a newcomer into its table at his first spawn.
    if (const Fighter* fighter = _match.Find(actor); fighter != nullptr && fighter->FirstSpawn) {
      scores[actor] = fighter->RunningScore();
      Rank(*fighter);
    }
  }
  _haveTeamsChanged = false;
  _match.Tell(Event::UpdateScore, {{TarskEventKey::Data, Table{{TarskParameterKeys::PlayerScores, scores},
                                                               {TarskParameterKeys::TeamScores, DescribeTeams()}}}});
}

void Scores::Rank(const Fighter& fighter) {
  if (std::ranges::find(_ranking, fighter.Actor) == _ranking.end()) {
    _ranking.push_back(fighter.Actor);
  }
  _toldPoints[fighter.Actor] = fighter.Score.Earned.Points;
  // Sorted after each fighter and not once for all, since that can change the order. Say actor 2
  // leads with 10 points, actor 1 has 5, and both reach 20 in one step: actor 1 is read first and
  // passes, then actor 2 draws level and stays behind him.
  std::ranges::stable_sort(_ranking, std::greater(), [this](int actor) { return _toldPoints[actor]; });
}

Table Scores::DescribeTeams() const {
  Table teams;
  for (const auto& [team, points] : _points) {
    // Where all fight each other, one team's row is enough.
    if (team == BattleTeam::Swat || !_match.Rules().IsForAll()) {
      teams[team] = Table{{TarskGameKeys::ScorePoint, points}};
    }
  }
  return teams;
}

}  // namespace server
