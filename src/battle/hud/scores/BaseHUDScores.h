#pragma once

#include <functional>
#include <memory>

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD {

// The clock and the score at the top of the HUD, in the form that suits the mode. Its owner tells it of the teams'
// points and steps its clock. Before Init it shows what its template does.
class BaseHUDScores : public BaseHUDObject {
 public:
  void Init(IBattleEventsManager& battleEventsMngr, std::shared_ptr<GameScore> gameScore,
            std::shared_ptr<RoomSettingsResponse> roomSettings, std::shared_ptr<BaseGameMode> gameMode,
            const engine::Ref<FirstLookBattlePlayer>& localPlayer);
  void SetOnClickHandler(std::function<void()> onClickHandler) { _onClickHandler = std::move(onClickHandler); }
  void OnPanelClick();

  void UpdateFully();
  virtual void UpdateTeamScore(BattleTeam, int) { UpdateScores(); }
  void UpdateScores();
  // Each physics step.
  void UpdateTimer();

 protected:
  // Once, for a panel that follows events by itself.
  virtual void Prepare(IBattleEventsManager&) {}
  virtual void DrawScores() = 0;
  virtual int SecondsLeft() const = 0;
  // Only when they changed.
  virtual void DrawClock(int seconds);
  // The next reading is drawn, whatever it is.
  void ForgetClock() { _shownSeconds = -1; }
  // Of the battle; once it is over, until the room closes after so many seconds.
  std::int64_t ClockMilliseconds(float secondsAfterEnd) const;

  engine::Ref<engine::Label> _timeLabel;
  float _timeOverDelay = 10.5f;

  std::shared_ptr<GameScore> _gameScore;
  std::shared_ptr<RoomSettingsResponse> _roomSettings;
  std::shared_ptr<BaseGameMode> _gameMode;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;

 private:
  std::function<void()> _onClickHandler;
  int _shownSeconds = -1;

  COMPONENT(BaseHUDScores, BaseHUDObject)
  FIELDS(_timeLabel, _timeOverDelay)
  METHODS(OnPanelClick)
};

}  // namespace GameUI::Battle::HUD
