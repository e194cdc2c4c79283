/*
 * Shows the local user's place and the leader's progress, redrawn on events of the score.
 * DrawScores is the common frame; the subclasses decide what counts as progress, kills or rungs,
 * through ProgressOf. The gun game also listens to its mode, as its rungs are kept there and not
 * in the score.
 */
#include "battle/hud/scores/HUDSoloScores.h"

#include "battle/core/modes/GunGameMode.h"
#include "battle/core/score/GameScore.h"
#include "battle/hud/HUDHelpers.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "profile/LocalUser.h"

namespace GameUI::Battle::HUD {

REGISTER(HUDSoloScores)
REGISTER(HUDScoresDeathmatch)
REGISTER(HUDScoresGunGame)

void HUDSoloScores::Prepare(IBattleEventsManager&) {
  _gameScore->OnPlayersScoresHasBeenResetedEvent.Add(this, &HUDSoloScores::UpdateScores);
  _gameScore->OnPlayerGameScoreUpdatedEvent.Add(this, &HUDSoloScores::OnPlayerScoreUpdated);
}

void HUDSoloScores::DrawScores() {
  if (const GameScore::Entry own = _gameScore->GetPlayer(LocalUser::UserID())) {
    _placeValueLabel->SetText(std::to_string(own->Position()));
    DrawOwnScore(*own);
  } else {
    engine::Log::Error(Format("[{0}.UpdateLocalUserScore] sp is null", Class().Name()));
  }
  // Takes the leader from the first team alone, so the score must hold at least one.
  const GameScore::Entry leader = _gameScore->Teams().front()->GetBestPlayer();
  const std::optional<int> progress = leader ? ProgressOf(*leader) : std::nullopt;
  _bestPlayerScoreLabel->Owner().SetActive(progress.has_value());
  _bestPlayerScoreLabel->SetText(Format(engine::Localisation::Translate("Battlescreens/txtLeaderScore"), progress));
}

// Only whole seconds count.
int HUDSoloScores::SecondsLeft() const {
  // Rounds down twice: a delay of 10.5 + 1 becomes 11 seconds, and 1999 ms left show as 1.
  return static_cast<int>(ClockMilliseconds(std::trunc(_timeOverDelay + 1)) / 1000);
}

// ---- deathmatch

void HUDScoresDeathmatch::DrawOwnScore(const ScorePlayer& player) {
  _scoreValueLabel->SetText(Format("[54bc08]{0}[-][c9c9c9]/{1}[-]", player.Kills(), _roomSettings->FragLimit()));
}

std::optional<int> HUDScoresDeathmatch::ProgressOf(const ScorePlayer& leader) const {
  return leader.Kills();
}

// ---- gun game

void HUDScoresGunGame::Prepare(IBattleEventsManager& battleEventsMngr) {
  HUDSoloScores::Prepare(battleEventsMngr);
  if (const auto mode = std::dynamic_pointer_cast<GunGameMode>(_gameMode)) {
    mode->OnPlayerKillsChanged.Add(this, &HUDScoresGunGame::OnPlayerKillsChanged);
    mode->OnPlayerWpnDataChanged.Add(this, &HUDScoresGunGame::OnPlayerWpnDataChanged);
  }
}

std::optional<int> HUDScoresGunGame::ProgressOf(const ScorePlayer& leader) const {
  const auto mode = std::dynamic_pointer_cast<GunGameMode>(_gameMode);
  // Asked first because at() throws for a missing key; a leader without a rung hides the label
  // instead.
  if (!mode || !mode->PlayersWpnIndices().contains(leader.ActorID())) {
    return std::nullopt;
  }
  // Indices start at 0, so index 3 is shown as 4.
  return mode->PlayersWpnIndices().at(leader.ActorID()).GunGameWeaponIndex + 1;
}

void HUDScoresGunGame::OnPlayerKillsChanged(int) {
  _firstKillAlphaTween->PlayForward();
}

void HUDScoresGunGame::OnPlayerWpnDataChanged(int currentStageIndex, int totalLevels) {
  // Of 20 levels index 19 is the last, and there the second mark is hidden.
  const bool isLastStage = currentStageIndex + 1 == totalLevels;
  _secondKill->SetActive(!isLastStage);
  // A lower index than before means a step back, which must not light the marks.
  if (isLastStage || currentStageIndex < _prevStageIndex) {
    Freeze(_firstKillAlphaTween, 0);
  } else {
    _firstKillAlphaTween->PlayForward();
    _secondKillAlphaTween->PlayForward();
  }
  // Stored after the comparison above, which would otherwise never see a step back.
  _prevStageIndex = currentStageIndex;
  UpdateScores();
}

void HUDScoresGunGame::HideTween() {
  Freeze(_firstKillAlphaTween, 0);
  Freeze(_secondKillAlphaTween, 0);
}

}  // namespace GameUI::Battle::HUD
