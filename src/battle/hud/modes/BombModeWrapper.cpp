/*
 * Sends a bomb request for a player through the game mode, as the code of a bomb event. Starting
 * and interrupting pick the planting or the defusing code by the player's team.
 */
#include "battle/hud/modes/BombModeWrapper.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/bomb/BombCodes.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/weapons/ShotController.h"
#include "network/realtime/battle/BattleTeam.h"

namespace GameUI::Battle::HUD {

namespace {

void Send(BaseGameMode& gm, FirstLookBattlePlayer& p, BombEventType request) {
  // The code travels as one byte, so the values of the enum must fit into 0 to 255.
  gm.SendPlayerUpdateMode(BattlePlayerRef(&p), std::nullopt, static_cast<std::uint8_t>(request));
}

bool Plants(const FirstLookBattlePlayer& p) {
  return static_cast<BattleTeam>(p.Team()) == BattleTeam::Terror;
}

}  // namespace

void BombModeWrapper::DropBomb(BaseGameMode& gm, FirstLookBattlePlayer& p) {
  Send(gm, p, BombEventType::DropRequest);
}

void BombModeWrapper::StartBombAction(BaseGameMode& gm, FirstLookBattlePlayer& p) {
  // The player leaves the zoom before the request goes out, for planting and defusing alike.
  p.ShotController()->SetZoom(false);
  Send(gm, p, Plants(p) ? BombEventType::DeploymentStart : BombEventType::DefusionStart);
}

void BombModeWrapper::InterruptBombAction(BaseGameMode& gm, FirstLookBattlePlayer& p) {
  Send(gm, p, Plants(p) ? BombEventType::DeploymentInterupt : BombEventType::DefusionInterupt);
}

}  // namespace GameUI::Battle::HUD
