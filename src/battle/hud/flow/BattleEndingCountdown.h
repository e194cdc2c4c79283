#pragma once

#include <memory>

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD {

// Counts the last seconds of a battle.
class BattleEndingCountdown : public BaseHUDObject {
 public:
  void Init(std::shared_ptr<BaseGameMode> gameModeCtrl, std::shared_ptr<RoomSettingsResponse> roomSettings);
  void ResetView();

  COMPONENT(BattleEndingCountdown, BaseHUDObject)
  FIELDS()
};

}  // namespace GameUI::Battle::HUD
