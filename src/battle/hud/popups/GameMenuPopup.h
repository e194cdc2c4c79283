#pragma once

#include <memory>

#include "battle/hud/BattleTypes.h"
#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// The menu of a running battle.
class GameMenuPopup : public PopupInfo {
 public:
  void Init(std::shared_ptr<BaseGameMode> gameMode, std::shared_ptr<RoomSettingsResponse> roomSettings);

  COMPONENT(GameMenuPopup, PopupInfo)
  FIELDS()
};

}  // namespace GameUI::Popups
