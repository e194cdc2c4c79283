#pragma once

#include <string>

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD {

NAMED_ENUM(FlagState, None, Captured, Droped)

// Where each team's flag is. A team's object has a child for each state, named as the state's description.
// The game itself doesn't use it: no battle has flags.
class HUDFlagCapturePanel : public BaseHUDObject {
 public:
  static std::string GetTeamFlagStateDescription(FlagState state);
  void SetTeamFlagState(FlagState state, int team);

 private:
  engine::Ref<engine::Object> blueTeam;
  engine::Ref<engine::Object> redTeam;

  COMPONENT(HUDFlagCapturePanel, BaseHUDObject)
  FIELDS(blueTeam, redTeam)
};

}  // namespace GameUI::Battle::HUD
