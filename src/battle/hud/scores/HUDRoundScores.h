#pragma once

#include "battle/core/BattleFwd.h"
#include "battle/hud/scores/HUDScores.h"

class ScorePlayer;

namespace GameUI::Battle::HUD {

// One player of a team: lit while he lives.
class HUDBombScoresAlivePlayerItem : public engine::Component {
 public:
  void Fill(bool alive) { _activeSprite->SetActive(alive); }

 private:
  engine::Ref<engine::Object> _activeSprite;

  COMPONENT(HUDBombScoresAlivePlayerItem, engine::Component)
  FIELDS(_activeSprite)
};

// A battle in rounds: the rounds that each team has won, who of it lives, and the time of the phase or the count of the
// rounds.
class HUDRoundScores : public HUDScores {
 public:
  // Of the mode's present phase.
  int SecondsLeft() const override = 0;

 protected:
  enum class ViewState { Timer, Bomb, RoundsProgress };

  void Prepare(IBattleEventsManager& battleEventsMngr) override;
  void DrawScores() override;
  virtual void SetViewState(ViewState state);
  void ShowRounds(int current, int total);

 private:
  void UpdateAlivePlayers();
  void FillAlivePlayers(engine::Grid& grid, BattleTeam team) const;
  void OnSpawnPlayer(const BattlePlayerRef& player, bool success);

  engine::Ref<engine::Object> _timerPanel;
  engine::Ref<engine::Object> _roundsProgressPanel;
  engine::Ref<engine::Label> _roundsProgress;
  engine::Ref<engine::Grid> _blueTeamAlivePlayers;
  engine::Ref<engine::Grid> _redTeamAlivePlayers;

  COMPONENT(HUDRoundScores, HUDScores)
  FIELDS(_timerPanel, _roundsProgressPanel, _roundsProgress, _blueTeamAlivePlayers, _redTeamAlivePlayers)
};

// The planted bomb ticks in place of the clock.
class HUDBombScores : public HUDRoundScores {
 public:
  int SecondsLeft() const override;

 protected:
  void Prepare(IBattleEventsManager& battleEventsMngr) override;
  void DrawClock(int seconds) override;
  void SetViewState(ViewState state) override;
  bool IsDefender(BattleTeam team) const override;

 private:
  void ShowPhase();

  engine::Ref<engine::Object> _bombPanel;
  engine::Ref<engine::Label> _bombCountdown;
  engine::Ref<engine::AlphaTween> _bombTweenAlpha;

  COMPONENT(HUDBombScores, HUDRoundScores)
  FIELDS(_bombPanel, _bombCountdown, _bombTweenAlpha)
};

class HUDPickWeaponScores : public HUDRoundScores {
 public:
  int SecondsLeft() const override;

 protected:
  void Prepare(IBattleEventsManager& battleEventsMngr) override;

 private:
  void ShowPhase();

  COMPONENT(HUDPickWeaponScores, HUDRoundScores)
  FIELDS()
};

}  // namespace GameUI::Battle::HUD
