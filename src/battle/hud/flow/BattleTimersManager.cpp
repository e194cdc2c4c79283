/*
 * Runs the local player's waits as one routine on the owner and reports each step through a
 * callback. The two derived managers choose the steps: one waits for the delays that the player
 * object gives, the other just shows the killer. Starting a wait replaces the one before.
 */
#include "battle/hud/flow/BattleTimersManager.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/hud/BattleUIManager.h"

using engine::Routine;

namespace GameUI {

namespace {

constexpr float KILLER_INFO_SEC = 4;
constexpr float AFTER_CHAT_SEC = 0.25f;

// Rounds up, so 1 ms gives 1, 1000 gives 1 and 1001 gives 2. It reaches 0 just when no time is
// left, which the waits below rely on.
int WholeSeconds(std::int64_t milliseconds) {
  return static_cast<int>((milliseconds + 999) / 1000);
}

// A missing interface or HUD counts as a closed chat, so the wait can't hang on it.
bool IsChatOpened() {
  const auto ui = Battle::BattleUIManager::Instance();
  return ui && ui->HUD() && ui->HUD()->IsChatOpened();
}

}  // namespace

BaseBattleTimersManager::BaseBattleTimersManager(const engine::Ref<engine::Component>& owner,
                                                 std::shared_ptr<BaseGameMode> gameMode,
                                                 const engine::Ref<FirstLookBattlePlayer>& localPlayer)
    : _owner(owner), _gameMode(std::move(gameMode)), _localPlayer(localPlayer) {}

// Needs a living owner, while Clean also works after the owner is gone.
void BaseBattleTimersManager::Start(Routine routine) {
  Clean();
  _currentRoutine = _owner->StartRoutine(std::move(routine));
}

void BaseBattleTimersManager::Clean() {
  if (_owner) {
    _owner->StopRoutine(_currentRoutine);
  }
}

void BaseBattleTimersManager::ReportState() const {
  if (_onStateChanged) {
    _onStateChanged();
  }
}

bool BaseBattleTimersManager::CanSpawn() const {
  return _gameMode->IsPlayState() && _localPlayer->CanSpawn();
}

int BaseBattleTimersManager::GetSecondsTillCanSpawn() const {
  return WholeSeconds(_localPlayer->TimeTillCanSpawn());
}

int BaseBattleTimersManager::GetSecondsTillAutoSpawn() const {
  return WholeSeconds(_localPlayer->TimeTillAutoSpawn());
}

// Takes at least 4.25 s. A chat still open after the first 4 holds it until the chat closes, and
// the last quarter second follows in either case.
Routine BaseBattleTimersManager::WaitForKillerInfoPopup() {
  co_await engine::Seconds(KILLER_INFO_SEC);
  co_await engine::While(IsChatOpened);
  co_await engine::Seconds(AFTER_CHAT_SEC);
}

namespace Battle {

// The state is stored before the report, because the callback gets no argument and has to read it
// from here.
void BattleTimersManager::SetCurrentState(State state) {
  _currentState = state;
  ReportState();
}

Routine BattleTimersManager::FirstSpawn() {
  SetCurrentState(State::FirstSpawn);
  co_await WaitForSpawn(State::WaitingForSpawnAbilityAfterFirstSpawn, State::WaitingForAutospawnAfterFirstSpawn);
}

Routine BattleTimersManager::Death() {
  SetCurrentState(State::KillerInfoPopup);
  co_await WaitForKillerInfoPopup();
  co_await WaitForSpawn(State::WaitingForSpawnAbilityAfterDeath, State::WaitingForAutospawnAfterDeath);
}

// Both waits ask the player object again and again, so a changed delay takes effect at once. With
// 3 s until he may and 8 until he must, the second state comes after 3 s and Done after 8. Delays
// already over still report every state in order.
Routine BattleTimersManager::WaitForSpawn(State untilHeMay, State untilHeMust) {
  SetCurrentState(untilHeMay);
  co_await engine::Until([this] { return GetSecondsTillCanSpawn() <= 0; });
  SetCurrentState(untilHeMust);
  co_await engine::Until([this] { return GetSecondsTillAutoSpawn() <= 0; });
  SetCurrentState(State::Done);
}

void RoundTimersManager::SetCurrentState(State state) {
  _currentState = state;
  ReportState();
}

Routine RoundTimersManager::Death() {
  SetCurrentState(State::KillerInfoPopup);
  co_await WaitForKillerInfoPopup();
  // No wait lies between these two, so the listener has to act on the first within its callback;
  // afterwards it finds just Done.
  SetCurrentState(State::RespawnPopupAfterDeath);
  SetCurrentState(State::Done);
}

}  // namespace Battle
}  // namespace GameUI
