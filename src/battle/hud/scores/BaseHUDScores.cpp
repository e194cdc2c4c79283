/*
 * Keeps the battle's shared objects for a score panel and decides when it redraws; subclasses
 * supply the seconds and the drawing. Init must come first, since scores and clock stay untouched
 * without a game score and a mode.
 */
#include "battle/hud/scores/BaseHUDScores.h"

#include <algorithm>

#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/hud/scores/BattleClock.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"

namespace GameUI::Battle::HUD {

REGISTER(BaseHUDScores)

void BaseHUDScores::Init(IBattleEventsManager& battleEventsMngr, std::shared_ptr<GameScore> gameScore,
                         std::shared_ptr<RoomSettingsResponse> roomSettings, std::shared_ptr<BaseGameMode> gameMode,
                         const engine::Ref<FirstLookBattlePlayer>& localPlayer) {
  // Compared before the move replaces the member: another Init with the same score must not run
  // Prepare, and its subscriptions, twice.
  const bool isNewBattle = gameScore != _gameScore;
  _gameScore = std::move(gameScore);
  _roomSettings = std::move(roomSettings);
  _gameMode = std::move(gameMode);
  _localPlayer = localPlayer;
  if (isNewBattle) {
    Prepare(battleEventsMngr);
  }
}

void BaseHUDScores::OnPanelClick() {
  if (_onClickHandler) {
    _onClickHandler();
  }
}

void BaseHUDScores::UpdateFully() {
  UpdateTimer();
  UpdateScores();
}

void BaseHUDScores::UpdateScores() {
  if (_gameScore) {
    DrawScores();
  }
}

void BaseHUDScores::UpdateTimer() {
  if (!_gameMode) {
    return;
  }
  const int seconds = std::max(SecondsLeft(), 0);
  // The physics steps within one second draw once. The -1 of ForgetClock never equals a value
  // clamped to 0, so it forces a drawing.
  if (std::exchange(_shownSeconds, seconds) != seconds) {
    DrawClock(seconds);
  }
}

void BaseHUDScores::DrawClock(int seconds) {
  // 125 seconds give "02 : 05".
  _timeLabel->SetText(Format("{0:00} : {1:00}", seconds / 60, seconds % 60));
}

std::int64_t BaseHUDScores::ClockMilliseconds(float secondsAfterEnd) const {
  if (_gameMode->GameState() == GameStateType::Load) {
    return 0;
  }
  if (_gameMode->IsPauseState()) {
    return engine::ToLong(secondsAfterEnd * 1000) -
           BattleServerTimeManager::Since(_gameMode->StartTime(), BattleServerTimeManager::NetworkTime());
  }
  return MillisecondsLeft(*_gameMode, *_roomSettings);
}

}  // namespace GameUI::Battle::HUD
