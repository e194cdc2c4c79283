/*
 * Adds the kit, the battle button and the round countdown to the spectator popup. Fill chooses how
 * the button looks while waiting, and Refill restarts a routine that updates button and countdown
 * ten times a second. Whether a spawn is possible is read from the current UI sequence.
 */
#include "battle/hud/popups/RespawnPopup.h"

#include "battle/core/BattleManager.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/hud/flow/BaseUISequence.h"
#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "profile/LocalUser.h"
#include "profile/UserKitsController.h"
#include "ui/shop/kits/KitSlotsInGameViewPanel.h"

using namespace GameLogic::GameMods::Bomb;

namespace GameUI::Popups {

using Mode = UIStartBattleButton::Mode;

REGISTER(RespawnPopup)

void RespawnPopup::Init(BattleManager& battle) {
  SpectatorPopup::Init(battle);
  _kitSlotPanel->Init(battle.ConsumableItemsManager(), battle.LocalPlayer());
}

void RespawnPopup::Fill(State state) {
  // Without the ability to respawn a timer would promise a spawn, so a text is chosen.
  _waitingMode = state == State::DeathWithoutAbilityToRespawn ? Mode::WaitingText : Mode::WaitingTimer;
  Refill();
}

void RespawnPopup::Refill() {
  SpectatorPopup::Refill();
  _kitSlotPanel->Fill(LocalUser::KitsCtrl() ? LocalUser::KitsCtrl()->SelectedKit() : nullptr);
  _kitSlotPanel->HideEmptySlots();
  // Refill can run repeatedly; without the stop, each run would add another loop beside the old
  // one.
  StopAllRoutines();
  if (Owner().ActiveInHierarchy()) {
    StartRoutine(FollowTimers());
  }
}

engine::Routine RespawnPopup::FollowTimers() {
  while (true) {
    UpdateBattleButton();
    UpdateRoundStartPanel();
    co_await engine::Seconds(0.1f);
  }
}

void RespawnPopup::UpdateBattleButton() const {
  const auto ui = Battle::BattleUIManager::Instance();
  // Without a sequence there are no times to read, and the button keeps its last state.
  if (!ui || !ui->UISequence()) {
    return;
  }
  const Battle::UISequences::BaseUISequence& sequence = *ui->UISequence();
  // The time must be over and the sequence must agree. With 3 seconds to go the button waits and
  // gets 3; once spawning is possible it turns active and gets the seconds until the automatic
  // spawn instead.
  const bool canSpawn = sequence.GetSecondsTillCanSpawn() <= 0 && sequence.CanSpawn();
  _battleBtn->SetButtonViewState(canSpawn ? Mode::Active : _waitingMode);
  _battleBtn->Fill(canSpawn ? sequence.GetSecondsTillAutoSpawn() : sequence.GetSecondsTillCanSpawn());
}

void RespawnPopup::UpdateRoundStartPanel() const {
  const auto mode = std::dynamic_pointer_cast<BombGameMode>(_gameMode);
  const bool isBeforeRound = mode && mode->CurrentBombModeState() == BombModeState::KillEverybodyWeaponSetup;
  _roundWillStartPanel->SetActive(isBeforeRound);
  if (isBeforeRound) {
    _roundWillStartParams->Set("TIME", std::to_string(std::max(mode->LeftSecToCurrentStateFinishing(), 0)));
  }
}

}  // namespace GameUI::Popups
