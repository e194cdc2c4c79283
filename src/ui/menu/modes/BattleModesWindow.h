#pragma once

#include "ui/framework/windows/WindowBase.h"

namespace GameUI {

class GameModesGrid;

// Where the player chooses the mode of his next battle.
class BattleModesWindow : public WindowBase {
 public:
  void OnStartBattleBtnClicked();

 private:
  engine::Ref<GameModesGrid> _gameModesGrid;

  COMPONENT(BattleModesWindow, WindowBase)
  FIELDS(_gameModesGrid)
  METHODS(OnStartBattleBtnClicked)
};

}  // namespace GameUI
