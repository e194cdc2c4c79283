/*
 * Keeps a player's line of the score up to date: final results and the round's reset both pass
 * through UpdateStats, so the previous points follow one rule.
 */
#include "battle/core/score/ScorePlayer.h"

#include <algorithm>

#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/ScoreRecords.h"

float ScorePlayer::KD() const {
  // The casts keep the fraction: 3 kills and 2 deaths give 1.5, while 5 kills without a death give
  // 5.0.
  return static_cast<float>(Kills()) / static_cast<float>(std::max(Deaths(), 1));
}

void ScorePlayer::UpdateStats(const ScoreTallies& tallies) {
  // Equal points leave the older value alone: after 100, 150, 150 it is still 100.
  if (tallies.Points != Points()) {
    _prevPointValue = Points();
  }
  _tallies = tallies;
}

bool ScorePlayer::UpdateWithBattleResultsServerData(const PlayerBattleResultsData& results) {
  if (results.UserID != UserID()) {
    return false;
  }
  UpdateStats({.Kills = results.Kill,
               .Deaths = results.Death,
               .Points = engine::ToInt(results.Point),
               .Dominations = results.Domination,
               .Exp = engine::ToInt(results.Expirience),
               .Assists = results.KillAssist,
               .Trophies = engine::ToInt(results.Trophies)});
  return true;
}

void ScorePlayer::Reset() {
  // Tallies left out here become zero.
  UpdateStats({.Assists = Assists(), .Trophies = Trophies()});
  _position = 0;
  _isDead = true;
  _victim = false;
  _nemesis = false;
}

std::string ScorePlayer::ToText() const {
  return Format("[ScorePlayer] ActorID={0}, UserID={1}, UserName={2}, TeamNum={3}", ActorID(), UserID(), UserName(),
                Team());
}
