/*
 * Hides the cancel button when the popup is created and shows it once ten seconds have passed
 * since then; a click on it asks the connection controller to leave the waiting room.
 */
#include "battle/hud/popups/EnterBattlePopup.h"

#include "engine/core/Time.h"
#include "matchmaking/BattleServerConnectionController.h"

namespace GameUI::Popups {

REGISTER(EnterBattlePopup)

void EnterBattlePopup::OnCreated() {
  _openedAt = engine::Time::Now();
  _cancelBtnGO->SetActive(false);
}

// The time under another popup counts too.
void EnterBattlePopup::OnFrame() {
  _cancelBtnGO->SetActive(engine::Time::Now() - _openedAt >= DELAY_FOR_SHOW_CANCEL_BTN_SEC);
}

void EnterBattlePopup::OnCancelBtnClicked() {
  BattleServerConnectionController::Instance()->LeaveRoomFromWaitingForAnotherPlayersStucking();
}

}  // namespace GameUI::Popups
