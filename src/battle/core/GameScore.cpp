/*
 * Keeps the points of players and teams and works out places and the winner from them. Players are
 * stored in the order of AddPlayer, and that order also settles ties in GetLocalPlayerPlaceInTeam.
 * Team points are set separately and are not summed from those of the players.
 */
#include "battle/core/GameScore.h"

#include <algorithm>

#include "profile/LocalUser.h"

void ScorePlayer::SetPoints(int points) {
  // A repeated value must not wipe out the previous one: after 10, 15 and 15 again, PrevPointValue
  // is still 10.
  if (points != _points) {
    _prevPointValue = _points;
    _points = points;
  }
}

std::shared_ptr<ScorePlayer> GameScore::AddPlayer(int userID, BattleTeam team) {
  // The list and the caller share the new player, so later changes to his points show in both.
  return GetPlayer(userID) != nullptr ? nullptr : _players.emplace_back(std::make_shared<ScorePlayer>(userID, team));
}

std::shared_ptr<ScorePlayer> GameScore::GetPlayer(int userID) const {
  const auto found = std::ranges::find(_players, userID, &ScorePlayer::UserID);
  return found == _players.end() ? nullptr : *found;
}

void GameScore::UpdatePlayerGameScore(int userID, int points) {
  if (const std::shared_ptr<ScorePlayer> player = GetPlayer(userID)) {
    player->SetPoints(points);
    // Raised after the points are stored, and also when they haven't changed.
    OnPlayerGameScoreUpdatedEvent(*player);
  }
}

std::int16_t GameScore::GetLocalPlayerPlaceInTeam(BattleTeam team) const {
  const auto isInTeam = [this, team](const std::shared_ptr<ScorePlayer>& player) {
    return GameModeTypeUtils::IsAllAgainstAllMode(_gameMode) || player->Team() == team;
  };
  const auto me = std::ranges::find(_players, LocalUser::UserID(), &ScorePlayer::UserID);
  // The end must be ruled out first, since isInTeam looks into the player.
  if (me == _players.end() || !isInTeam(*me)) {
    return -1;
  }
  // With equal points, who was there first is ahead.
  std::int16_t place = 1;
  for (auto other = _players.begin(); other != _players.end(); ++other) {
    const int lead = (*other)->Points() - (*me)->Points();
    // Counts those ahead of him; he never counts himself, as his lead is 0 and he doesn't stand
    // before himself. With 10 points as the second in the list, against 10, 12 and 10 for the
    // first, third and fourth, he is placed third.
    place += isInTeam(*other) && (lead > 0 || (lead == 0 && other < me)) ? 1 : 0;
  }
  return place;
}

BattleTeam GameScore::GetTeamModeWinnerTeam() const {
  const auto points = [this](BattleTeam team) {
    // A team without points yet counts as 0, and the lookup adds no entry for it.
    const auto found = _teamPoints.find(team);
    return found == _teamPoints.end() ? 0 : found->second;
  };
  const int lead = points(BattleTeam::Swat) - points(BattleTeam::Terror);
  return lead == 0 ? BattleTeam::None : lead > 0 ? BattleTeam::Swat : BattleTeam::Terror;
}
