/*
 * Shows where a team's flag is by switching on the one picture whose name matches the text for the
 * state.
 */
#include "battle/hud/modes/HUDFlagCapturePanel.h"

namespace GameUI::Battle::HUD {

REGISTER(HUDFlagCapturePanel)

std::string HUDFlagCapturePanel::GetTeamFlagStateDescription(FlagState state) {
  switch (state) {
    case FlagState::None:
      return "Home";
    case FlagState::Captured:
      return "Stolen";
    case FlagState::Droped:
      return "OnSpot";
  }
  return "Unkonwn state";
}

void HUDFlagCapturePanel::SetTeamFlagState(FlagState state, int team) {
  // Teams above 1 are red; 1 and anything lower are blue.
  for (const auto& picture : (team > 1 ? redTeam : blueTeam)->Children()) {
    picture->SetActive(picture->Name() == GetTeamFlagStateDescription(state));
  }
}

}  // namespace GameUI::Battle::HUD
