/*
 * Closes a battle on the client: item use and turret placement stop, the players are hidden, the
 * server's scores are put over the local ones, the camera is reset and the result is sounded.
 * EndGame drives these steps, and their order matters, because PlayResultSound chooses win, loss
 * or draw from the same _gameScore that SetEndGameScore has just corrected. Where the server's
 * scores are absent, an error is logged and the local values stand, so the result is then judged
 * from them.
 */
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/InGameConsumableItemsManager.h"
#include "battle/presentation/cameras/BattleCameraManager.h"
#include "battle/units/placement/MapWeaponController.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"
#include "foundation/SoundManager.h"

using engine::Log;

void BattleManager::EndGame(const std::optional<PlayersScores>& playerScores,
                            const std::optional<TeamScores>& teamScores) {
  _consumableItemsManager->Unsubscribe();
  if (_mapWeaponController->IsPlaceInProgress()) {
    _mapWeaponController->EndPlaceTurret(false);
  }
  Log::Info("[BattleManager] End Game! Kill All Players!");
  KillAllPlayers(true);
  SetEndGameScore(playerScores, teamScores);
  _battleCamera->Clean();  // whom the last shot killed would else look at his killer again
  _battleCamera->AdjustToArea();
  PlayResultSound();
  Log::Info("[BATTLE LYFECIRCLE] BATTLE IS FINISHED!");
}

void BattleManager::KillAllPlayers(bool endGame) {
  // The local player is passed over here because KillMe deals with him below. With endGame set,
  // both methods just hide the body and return, so no death sound is played and no killstreak
  // count is touched.
  for (const BattlePlayerRef& player : Players()) {
    if (!player->IsLocalPlayer()) {
      KillEnemy(endGame, player, nullptr, KillerType::None, engine::Vec3(), PlayerHitZone::BASE);
    }
  }
  KillMe(endGame, nullptr, KillerType::None, engine::Vec3(), PlayerHitZone::BASE);
}

void BattleManager::SetEndGameScore(const std::optional<PlayersScores>& playerScores,
                                    const std::optional<TeamScores>& teamScores) {
  if (playerScores) {
    for (const auto& [userID, results] : playerScores->Scores) {
      _gameScore->AddPlayerBattleResultsData(results);
    }
    // Sound, table and quests go by the places that the server pays.
    _gameScore->ApplyServerBattleResultsData();
  } else {
    Log::Error(
        "[BattleManager.SetEndGameScore] PlayersScoresDataContract= or PlayersScoresDataContract.Scores= is null!");
  }
  // The points of the bomb mode are the rounds that it has counted.
  if (!_gameMode->IsAllAgainstAllMode() && !IsBombRoom()) {
    ReplaceLocalTeamPointsWithPointsFromServer(BattleTeam::Swat, teamScores);
    ReplaceLocalTeamPointsWithPointsFromServer(BattleTeam::Terror, teamScores);
  }
}

void BattleManager::ReplaceLocalTeamPointsWithPointsFromServer(BattleTeam team,
                                                               const std::optional<TeamScores>& teamScores) {
  if (!teamScores) {
    Log::Error(
        Format("[ReplaceLocalTeamPointWithPointsFromServer] TeamScoresDataContract= or TeamScoresDataContract.Scores= "
               "is null. team={0}",
               team));
    return;
  }
  // The scores are keyed by the team's number as one byte, hence the cast. A team that is not
  // found keeps its local points.
  const auto points = teamScores->Scores.find(static_cast<std::uint8_t>(team));
  if (points == teamScores->Scores.end()) {
    Log::Error(Format(
        "[ReplaceLocalTeamPointWithPointsFromServer] Can't find team {0} in TeamScoresDataContract.Scores", team));
    return;
  }
  _gameScore->GetTeam(team).SetPoint(points->second);
}

void BattleManager::PlayResultSound() const {
  const auto play = [this](bool hasWon) {
    SoundManager::Instance().PlayEventFromConfig(
        AreaSource(), hasWon ? BattleSoundEventType::MissionComplete : BattleSoundEventType::MissionFailed);
  };
  if (_gameMode->IsAllAgainstAllMode()) {
    // Without teams, first place alone counts as a win: position 1 sounds MissionComplete,
    // position 2 MissionFailed. If the score has no entry for the local player, nothing is played.
    if (const ::GameScore::Entry me = _gameScore->GetPlayer(_localPlayer->UserID())) {
      play(me->Position() == 1);
    }
  } else if (const BattleTeam winner = _gameScore->GetTeamModeWinnerTeam(); winner != BattleTeam::None) {
    play(winner == static_cast<BattleTeam>(_localPlayer->Team()));
  } else {
    SoundManager::Instance().PlayEventFromConfig(AreaSource(), BattleSoundEventType::MissionDraw);
  }
}

// Looked up on the active camera at the moment of playing, so the result must not be kept across a
// change of camera. KillMe uses it as well.
engine::Ref<engine::AudioSource> BattleManager::AreaSource() const {
  return _battleCamera->ActiveCamera()->Get<engine::AudioSource>();
}
