#pragma once

#include "battle/hud/scores/BaseHUDScores.h"

class ScorePlayer;

namespace GameUI::Battle::HUD {

// Where all fight against all: the player's place, and how far the leader is. It follows the score by itself.
class HUDSoloScores : public BaseHUDScores {
 protected:
  void Prepare(IBattleEventsManager& battleEventsMngr) override;
  void DrawScores() override;
  int SecondsLeft() const override;
  virtual void DrawOwnScore(const ScorePlayer&) {}
  // None hides the leader.
  virtual std::optional<int> ProgressOf(const ScorePlayer& leader) const = 0;

 private:
  void OnPlayerScoreUpdated(const std::shared_ptr<ScorePlayer>&) { UpdateScores(); }

  engine::Ref<engine::Label> _placeValueLabel;
  engine::Ref<engine::Label> _bestPlayerScoreLabel;

  COMPONENT(HUDSoloScores, BaseHUDScores)
  FIELDS(_placeValueLabel, _bestPlayerScoreLabel)
};

// Counts kills.
class HUDScoresDeathmatch : public HUDSoloScores {
 protected:
  void DrawOwnScore(const ScorePlayer& player) override;
  std::optional<int> ProgressOf(const ScorePlayer& leader) const override;

 private:
  engine::Ref<engine::Label> _scoreValueLabel;

  COMPONENT(HUDScoresDeathmatch, HUDSoloScores)
  FIELDS(_scoreValueLabel)
};

// Counts the rungs of the ladder, with a mark for each of the two kills that lead to the next.
class HUDScoresGunGame : public HUDSoloScores {
 public:
  // The second mark has lit up: both go out.
  void HideTween();

 protected:
  void Prepare(IBattleEventsManager& battleEventsMngr) override;
  std::optional<int> ProgressOf(const ScorePlayer& leader) const override;

 private:
  void OnPlayerKillsChanged(int currentKills);
  void OnPlayerWpnDataChanged(int currentStageIndex, int totalLevels);

  engine::Ref<engine::Object> _secondKill;
  engine::Ref<engine::AlphaTween> _firstKillAlphaTween;
  engine::Ref<engine::AlphaTween> _secondKillAlphaTween;
  int _prevStageIndex = 0;

  COMPONENT(HUDScoresGunGame, HUDSoloScores)
  FIELDS(_secondKill, _firstKillAlphaTween, _secondKillAlphaTween)
  METHODS(HideTween)
};

}  // namespace GameUI::Battle::HUD
