/*
 * The start button sends the mode selected in the grid to the fast joining of a room.
 */
#include "ui/menu/modes/BattleModesWindow.h"

#include "matchmaking/RoomConnectorsFactory.h"
#include "ui/menu/modes/GameModesGrid.h"

namespace GameUI {

REGISTER(BattleModesWindow)

void BattleModesWindow::OnStartBattleBtnClicked() {
  RoomConnectorsFactory::FastJoinRoom(_gameModesGrid->SelectedMode());
}

}  // namespace GameUI
