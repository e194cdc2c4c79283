/*
 * Shows the last five seconds of a battle as animated numbers with one sound. OnPhysicsStep
 * watches the battle's clock and calls Show once; CountDown then works from _zeroTime alone. That
 * field also tells the other methods whether a count is running, so it is set before the routine
 * starts and cleared when it ends.
 */
#include "battle/hud/flow/BattleEndingCountdown.h"

#include "battle/core/modes/BaseGameMode.h"
#include "battle/hud/HUDHelpers.h"
#include "battle/hud/modes/ModeHUD.h"
#include "battle/hud/scores/BattleClock.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/ui/Label.h"

namespace GameUI::Battle::HUD {

REGISTER(BattleEndingCountdown)

namespace {

constexpr std::int64_t COUNTDOWN_MSEC = 5000;

}  // namespace

void BattleEndingCountdown::Init(std::shared_ptr<BaseGameMode> gameModeCtrl,
                                 std::shared_ptr<RoomSettingsResponse> roomSettings) {
  _gameMode = std::move(gameModeCtrl);
  _roomSettings = std::move(roomSettings);
  _isWatchingClock = ModeHUD::Of(_gameMode->GameModeType()).IsEndedByClock;
}

void BattleEndingCountdown::OnPhysicsStep() {
  // A start time below 1 means that the battle's clock isn't running yet.
  if (!_isWatchingClock || _gameMode->StartTime() < 1) {
    return;
  }
  if (const std::int64_t left = MillisecondsLeft(*_gameMode, *_roomSettings); left <= COUNTDOWN_MSEC) {
    // Cleared before Show, so later steps don't start the count again; just Init can set it anew.
    _isWatchingClock = false;
    Show(static_cast<float>(left) * 0.001f);
  }
}

void BattleEndingCountdown::Show(float durationSec) {
  ResetView();
  _zeroTime = engine::Time::Now() + durationSec;
  _label->SetEnabled(true);
  PlayUISound(BattleSoundEventType::BattleEndingCountdown);
  StartRoutine(CountDown());
}

void BattleEndingCountdown::OnEnabled() {
  // The count picks up from the clock and not from the last number: hidden at 4 and back two
  // seconds later, it goes on at 2.
  if (_zeroTime) {
    StopAllRoutines();
    StartRoutine(CountDown());
  }
}

void BattleEndingCountdown::OnDisabled() {
  StopTicking();
}

// One sound holds all ticks. It is heard as long as the numbers are seen.
void BattleEndingCountdown::StopTicking() {
  if (_zeroTime) {
    SoundManager::Instance().StopCurrentSound(SoundManager::Instance().UIEffectsSource(), false);
  }
}

engine::Routine BattleEndingCountdown::CountDown() {
  for (int number = 1; number > 0;) {
    // Rounded up, so 4.98 s left shows 5 and 3.98 s shows 4. A time already past gives 0, which is
    // shown for a second before the loop ends.
    number = std::max(engine::CeilToInt(*_zeroTime - engine::Time::Now()), 0);
    StartAnimation(std::to_string(number));
    co_await engine::Seconds(1);
  }
  // Cleared first, so that StopTicking within ResetView lets the sound ring out. ResetView also
  // stops this very routine, so nothing may follow it.
  _zeroTime.reset();
  ResetView();
}

void BattleEndingCountdown::StartAnimation(const std::string& text) {
  _label->SetText(text);
  Replay(_alpha);
  Replay(_scale);
}

void BattleEndingCountdown::ResetView() {
  StopAllRoutines();
  StopTicking();
  _zeroTime.reset();
  if (_label) {
    _label->SetEnabled(false);
  }
}

}  // namespace GameUI::Battle::HUD
