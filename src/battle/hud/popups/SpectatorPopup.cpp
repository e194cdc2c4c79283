/*
 * Lets a waiting player step the battle camera from one fighter to another. Init subscribes to
 * kills, spawns and removals; a kill or a successful spawn also moves the camera on if it was
 * following that player. Handlers and arrow buttons share one weak pointer to the camera manager
 * and lock it for each use, so the arrows go dead once the manager is gone. Refill shifts the
 * small messages table while the popup is shown, and OnDisabled puts it back.
 */
#include "battle/hud/popups/SpectatorPopup.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/hud/popups/GameMenuPopup.h"
#include "battle/presentation/cameras/BattleCameraManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "ui/framework/popups/PopupManager.h"

namespace GameUI::Popups {

using Battle::BattleUIManager;

REGISTER(SpectatorPopup)

void SpectatorPopup::Init(BattleManager& battle) {
  InitScores(battle);
  // Must be set before the loop below, since LookAwayFrom cannot move the camera without it.
  _battleCamerasMngr = battle.BattleCameraController();
  battle.OnPlayerKilled.Add(this, "watch",
                            [this](const auto&, const BattlePlayerRef& victim, auto, auto) { LookAwayFrom(victim); });
  battle.OnSpawnPlayer.Add(this, "watch", [this](const BattlePlayerRef& player, bool success) {
    if (success) {
      LookAwayFrom(player);
    }
  });
  battle.OnPlayerRemoved.Add(this, "watch", [this](const BattlePlayerRef&) { UpdateArrows(); });
  // Whom the camera follows may have died behind the killer's card.
  for (const BattlePlayerRef& player : battle.Players()) {
    if (player->IsDead() && !player->IsLocalPlayer()) {
      LookAwayFrom(player);
    }
  }
}

void SpectatorPopup::Refill() {
  BattleScoresPopup::Refill();
  FillTeamPanel();
  UpdateArrows();
  // Behind a question it may never be shown, and then nobody would put the messages back.
  if (const auto ui = BattleUIManager::Instance(); ui && ui->HUD() && Owner().ActiveInHierarchy()) {
    ui->HUD()->SetSmallMessagesTablePosition(_smallMessagesTableLocalPos);
  }
}

void SpectatorPopup::OnDisabled() {
  // Before Init, or while the battle UI is not ready, the table is left alone.
  if (const auto ui = BattleUIManager::Instance(); IsInited() && ui && ui->IsReady()) {
    ui->HUD()->ResetSmallMessagesTablePositionToDefault();
  }
}

void SpectatorPopup::FillTeamPanel() const {
  const auto bomb = std::dynamic_pointer_cast<GameLogic::GameMods::Bomb::BombGameMode>(_gameMode);
  const bool changesSides = bomb != nullptr && bomb->DoPlayersChangeSides();
  // True when exactly one of the two holds. A Swat player in a bomb mode that changes sides gets
  // true != true, so he sees the T name and IconSnakeBig.
  const bool isSwat = (LocalPlayerTeam() == BattleTeam::Swat) != changesSides;
  _teamPanel->SetActive(bomb != nullptr);
  _teamNameLocLabel->SetTerm(isSwat ? "Battlescreens/txtYourTeamCT" : "Battlescreens/txtYourTeamT");
  _teamSprite->SetSpriteName(isSwat ? "IconVolfBig" : "IconSnakeBig");
}

// ---- watching

void SpectatorPopup::UpdateArrows() const {
  const auto camera = _battleCamerasMngr.lock();
  _leftArrowBtn->SetIsEnabled(camera && camera->CanSpectate());
  _rightArrowBtn->SetIsEnabled(camera && camera->CanSpectate());
}

void SpectatorPopup::LookAwayFrom(const BattlePlayerRef& player) const {
  UpdateArrows();
  // The death of anyone but the followed player leaves the view as it is.
  if (const auto camera = _battleCamerasMngr.lock();
      camera && camera->IsSpectatingPlayer(player) && camera->CanSpectate()) {
    camera->NextPlayer();
  }
}

void SpectatorPopup::OnLeftBtnClicked() {
  // CanSpectate is not asked here: UpdateArrows keeps the button disabled while it is false.
  if (const auto camera = _battleCamerasMngr.lock()) {
    camera->PrevPlayer();
  }
}

void SpectatorPopup::OnRightBtnClicked() {
  if (const auto camera = _battleCamerasMngr.lock()) {
    camera->NextPlayer();
  }
}

void SpectatorPopup::OnMenuBtnClicked() {
  PopupManager::Instance()->ShowPopup<GameMenuPopup>(PopupType::GameMenuPopup)->Init(_gameMode, _roomSettings);
}

}  // namespace GameUI::Popups
