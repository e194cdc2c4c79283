/*
 * Keeps the state of a battle's scoreboard: team points, the players in their teams, the kill feed
 * and the final results. Changes come in through the public methods, which update the teams or the
 * feed first and then raise an event, so that listeners read the new state. Players are shared
 * entries that are looked up by user id across the teams. The feed has no timer of its own; lines
 * that have run out are dropped when a kill is added or the feed is read.
 */
#include "battle/core/score/GameScore.h"

#include <algorithm>

#include "battle/core/score/BattleChat.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

std::string PlayerBattleStartData::ToText() const {
  return Format("user start with data: level:{0}, exp:{1},minExp:{2}, maxExp:{3}", Level, CurrentExp, MinExp, MaxExp);
}

// One team when all fight against all, otherwise two. The order matters: GetTeam takes Swat from
// the front and Terror from the back.
GameScore::GameScore(GameModeType gameMode, int localUserID, BattleTeam localPlayerTeam)
    : _gameMode(gameMode), _localUserID(localUserID) {
  if (GameModeTypeUtils::IsAllAgainstAllMode(gameMode)) {
    _teams = {std::make_shared<ScoreTeam>(localPlayerTeam, gameMode)};
  } else if (GameModeTypeUtils::IsTeamMode(gameMode) || gameMode == GameModeType::TUTORIAL) {
    _teams = {std::make_shared<ScoreTeam>(BattleTeam::Swat, gameMode),
              std::make_shared<ScoreTeam>(BattleTeam::Terror, gameMode)};
  } else {
    throw engine::InvalidOperation("Unkown game type. GameScore Exception");
  }
}

// ---- teams

bool GameScore::HasTeam(BattleTeam team) const {
  // With a single team every value is accepted, since all players are in it. With two, None is
  // refused.
  return HasOneTeam() || team == BattleTeam::Swat || team == BattleTeam::Terror;
}

ScoreTeam& GameScore::GetTeam(BattleTeam team) const {
  if (!HasTeam(team)) {
    throw engine::OutOfRange(Format("The score has no team {0}", team));
  }
  // With one team the front and the back are the same, so Terror finds it too.
  return team == BattleTeam::Terror ? *_teams.back() : *_teams.front();
}

void GameScore::SetTeamPoints(BattleTeam team, int points) {
  GetTeam(team).SetPoint(points);
  OnUpdateTeamScoreEvent(team, points);
}

// Only in the bomb mode; elsewhere it returns false and changes nothing. Swat's points are kept
// aside, as the first SetPoint overwrites them: 3 to 5 becomes 5 to 3.
bool GameScore::SwapTeamPoints() {
  if (_gameMode != GameModeType::BOMB) {
    return false;
  }
  const int swat = GetTeamPoints(BattleTeam::Swat);
  GetTeam(BattleTeam::Swat).SetPoint(GetTeamPoints(BattleTeam::Terror));
  GetTeam(BattleTeam::Terror).SetPoint(swat);
  return true;
}

// Equal points give None, which means a draw. Throws when there is just one team, as there is
// nothing to compare.
BattleTeam GameScore::GetTeamModeWinnerTeam() const {
  if (HasOneTeam()) {
    throw engine::InvalidOperation(
        "[BattleResults] GetWinnerTeam(). Some of teams object is null. Maybe GameMode is DM.");
  }
  const int swat = GetTeamPoints(BattleTeam::Swat);
  const int terror = GetTeamPoints(BattleTeam::Terror);
  return swat == terror ? BattleTeam::None : swat > terror ? BattleTeam::Swat : BattleTeam::Terror;
}

std::int16_t GameScore::GetLocalPlayerPlaceInTeam(BattleTeam team) const {
  // Asks first, because GetTeam would throw where a place of -1 is wanted.
  return HasTeam(team) ? GetTeam(team).GetLocalPlayerPlaceInTeam() : -1;
}

void GameScore::ResetTeamsScores() {
  for (const std::shared_ptr<ScoreTeam>& team : _teams) {
    team->SetPoint(0);
  }
  OnTeamsScoresHasBeenResetedEvent();
}

// ---- players

GameScore::Entry GameScore::GetPlayer(int userID) const {
  // The teams are searched one after the other, so the caller needn't know the player's team. Null
  // when nobody has this id.
  for (const std::shared_ptr<ScoreTeam>& team : _teams) {
    if (Entry entry = team->GetPlayer(userID)) {
      return entry;
    }
  }
  return nullptr;
}

BattleTeam GameScore::GetPlayerTeam(int userID) const {
  const Entry entry = GetPlayer(userID);
  return entry != nullptr ? entry->Team() : BattleTeam{};
}

// Null when the player is already in that team, and then neither the chat nor the listeners hear
// of it. Throws for a team that the score doesn't have.
GameScore::Entry GameScore::AddPlayer(const PlayerIdentity& player) {
  ScoreTeam& team = GetTeam(player.Team);
  if (team.Exists(player.UserID)) {
    return nullptr;
  }
  const Entry entry = std::make_shared<ScorePlayer>(player);
  team.AddPlayer(entry);
  BattleChat::UserJoined(entry);
  OnAddPlayerEvent(player.UserID, entry);
  return entry;
}

void GameScore::OnPlayerSpawned(const PlayerIdentity& player) {
  // The entry can't be null here: a known player is found by UpdatePlayerTeam, and AddPlayer
  // refuses only one who is already there.
  const Entry entry = ContainsPlayer(player.UserID) ? UpdatePlayerTeam(player.UserID, player.Team) : AddPlayer(player);
  entry->ResetDeadState();
  OnPlayerDeathStateUpdatedEvent(entry);
}

GameScore::Entry GameScore::UpdatePlayerTeam(int userID, BattleTeam team) {
  const Entry entry = GetPlayer(userID);
  BattleChat::UserJoined(entry);
  if (entry == nullptr || entry->Team() == team) {
    return entry;
  }
  // Fetched before the removal, so that an unknown team throws while the player is still in his
  // old one.
  ScoreTeam& target = GetTeam(team);
  // The true tells listeners that he changes sides and isn't gone. The entry lives on through the
  // pointer held here, and gets its new team only afterwards, because TakeOut finds the old team
  // by it.
  RemovePlayer(userID, true);
  if (!target.Exists(userID)) {
    entry->SetTeam(team);
    target.AddPlayer(entry);
  }
  return entry;
}

// Marks the entry as dead until OnPlayerSpawned resets it. An unknown id is ignored.
void GameScore::OnPlayerKilled(int userID) {
  if (const Entry entry = GetPlayer(userID)) {
    entry->SetIsDead(true);
    OnPlayerDeathStateUpdatedEvent(entry);
  }
}

void GameScore::UpdatePlayerPing(int userID, std::int16_t ping) {
  if (const Entry entry = GetPlayer(userID)) {
    entry->SetPing(ping);
  }
}

void GameScore::UpdatePlayerGameScore(int userID, const ScoreTallies& tallies) {
  const Entry entry = GetPlayer(userID);
  if (entry == nullptr) {
    engine::Log::Error(Format(
        "[GameScore] UpdatePlayerGameScore. Can not update user game score. Player with authID = {0} does not exists.",
        userID));
    return;
  }
  entry->UpdateStats(tallies);
  // Sorted before the event, so that listeners find the new order.
  GetTeam(entry->Team()).SortPlayersList();
  OnPlayerGameScoreUpdatedEvent(entry);
}

// Gives the entry only if its team really let go of it, so the two callers below raise no event
// for a player who wasn't there.
GameScore::Entry GameScore::TakeOut(int userID) {
  const Entry entry = GetPlayer(userID);
  return entry != nullptr && GetTeam(entry->Team()).RemovePlayer(userID) ? entry : nullptr;
}

void GameScore::RemovePlayer(int userID, bool teamHasBeenChanged) {
  if (const Entry entry = TakeOut(userID)) {
    OnRemovePlayerEvent(userID, entry, teamHasBeenChanged);
  }
}

// Unlike RemovePlayer, this writes a line to the chat and raises an event of its own.
void GameScore::OnPlayerHasLeftTheBattle(int userID) {
  if (const Entry entry = TakeOut(userID)) {
    BattleChat::UserLeave(entry);
    OnPlayerLeftTheBattleEvent(userID, entry);
  }
}

void GameScore::ResetPlayersScores() {
  for (const std::shared_ptr<ScoreTeam>& team : _teams) {
    team->ResetPlayersScores();
  }
  OnPlayersScoresHasBeenResetedEvent();
}

// ---- the kill feed

void GameScore::AddFrag(const Frag& frag) {
  // Lines that have run out go first, so they don't take up places when room is made below.
  ClearFrags();
  // Such a kill ends here: it gets no line in the feed and doesn't reach the personal scores.
  if (frag->IsByBomb(KillerType::BattleUnit)) {
    OnLocalPlayerDeathFragAddedEvent(frag);
    return;
  }
  UpdateLastDeathFrag(frag);
  std::vector<Frag> lines;
  // An assisted kill makes two lines: a plain one for the killer, without the assistant, and then
  // the assist itself. An assisted suicide keeps only the plain one.
  if (frag->FType() == FragType::Assist) {
    lines.push_back(std::make_shared<FragKill>(*frag, FragType::None, _localUserID));
  }
  if (lines.empty() || !frag->IsSuicide()) {
    lines.push_back(frag);
  }
  // Has to come before the insertion, or the new lines could be thrown out themselves.
  RemoveLowPriorityFrags(lines.size());
  _frags.insert(_frags.end(), lines.begin(), lines.end());
  _personalScores.OnFrag(lines);
  OnAddFragEvent(lines);
}

// Raises the events for the local player's own death and own kill. A suicide counts as neither.
void GameScore::UpdateLastDeathFrag(const Frag& frag) const {
  if (frag->IsSuicide()) {
    return;
  }
  if (frag->VictimUserID() == _localUserID && ContainsPlayer(_localUserID)) {
    OnLocalPlayerDeathFragAddedEvent(frag);
  }
  if (frag->IsKillerALocalPlayer()) {
    OnLocalPlayerKillFragAddedEvent(frag);
  }
}

// Does nothing while the feed is below its limit; otherwise it frees one place for each new line.
void GameScore::RemoveLowPriorityFrags(std::size_t count) {
  if (_frags.size() < MAX_KILLTABLE_ITEMS_COUNT) {
    return;
  }
  for (; count > 0 && !_frags.empty(); --count) {
    // The line that would end first goes. A local kill at second 100 stays until 112 and another's
    // at 101 until 111, so the later one is dropped. Among equals it is the one nearest the front.
    const auto first = std::ranges::min_element(_frags, {}, &FragKill::TimeToDelete);
    // Copied, because the erase destroys the element and the handler still needs the kill.
    const Frag frag = *first;
    _frags.erase(first);
    OnDeleteFragEvent(frag);
  }
}

// Reading may raise delete events. The result refers to the feed itself, so it changes with later
// kills.
const std::vector<GameScore::Frag>& GameScore::Frags() {
  ClearFrags();
  return _frags;
}

void GameScore::ClearFrags() {
  // A handler may read the feed, so it is whole before the first one hears.
  std::vector<Frag> expired;
  // Collected from the back, so listeners hear of the latest added line first.
  std::copy_if(_frags.rbegin(), _frags.rend(), std::back_inserter(expired), std::mem_fn(&FragKill::CanBeDeleted));
  for (const Frag& frag : expired) {
    std::erase(_frags, frag);
  }
  for (const Frag& frag : expired) {
    OnDeleteFragEvent(frag);
  }
}

// ---- the end

void GameScore::AddPlayerBattleResultsData(const PlayerBattleResultsData& data) {
  // Keeps one record per user: data for a known id replaces the old record in its place.
  const auto known = std::ranges::find(_playersBattleResultsData, data.UserID, &PlayerBattleResultsData::UserID);
  if (known != _playersBattleResultsData.end()) {
    *known = data;
  } else {
    _playersBattleResultsData.push_back(data);
  }
}

bool GameScore::HaveBattleResultsData(int userID) const {
  return std::ranges::count(_playersBattleResultsData, userID, &PlayerBattleResultsData::UserID) > 0;
}

// A missing record is logged as an error, so ask HaveBattleResultsData first when it may be
// absent. The pointer leads into the vector and may dangle once another record is added.
const PlayerBattleResultsData* GameScore::GetBattleResultsData(int userID) const {
  const auto found = std::ranges::find(_playersBattleResultsData, userID, &PlayerBattleResultsData::UserID);
  if (found == _playersBattleResultsData.end()) {
    engine::Log::Error(Format("ERROR! [GameScore.GetBattleResultsData] Have no battle results data for {0}", userID));
    return nullptr;
  }
  return &*found;
}

void GameScore::ApplyServerBattleResultsData() {
  // Without results from the server the teams keep the scores counted so far.
  if (_playersBattleResultsData.empty()) {
    return;
  }
  for (const std::shared_ptr<ScoreTeam>& team : _teams) {
    // Each team gets the whole list, not just the records of its own players.
    team->ApplyServerBattleResultsData(_playersBattleResultsData);
  }
}
