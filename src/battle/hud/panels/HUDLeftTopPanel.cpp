/*
 * Ties the corner's widgets to one battle and passes calls on to them. Init hands the player to
 * the health bars and the radar, and keeps the room settings and game mode for the menu, which is
 * built on a click. Popups opened from here are held by one controller, so a reset or the hiding
 * of the menu button can close them.
 */
#include "battle/hud/panels/HUDLeftTopPanel.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/hud/chat/HUDChatWindows.h"
#include "battle/hud/panels/HUDHealthBars.h"
#include "battle/hud/panels/HUDImpactsPanel.h"
#include "battle/hud/popups/GameMenuPopup.h"
#include "battle/hud/radar/HUDRadarPanel.h"
#include "data/catalogue/Map.h"
#include "foundation/GameLayers.h"
#include "foundation/Utils.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "ui/framework/popups/PopupManager.h"

namespace GameUI::Battle::HUD {

using engine::Ref;

REGISTER(HUDLeftTopPanel)

void HUDLeftTopPanel::Init(const Ref<FirstLookBattlePlayer>& localPlayer,
                           std::shared_ptr<RoomSettingsResponse> roomSettings, std::shared_ptr<BaseGameMode> gameMode) {
  _roomSettings = std::move(roomSettings);
  _gameMode = std::move(gameMode);
  _healthBars->Init(localPlayer);
  // Reads the members, as the parameters were moved from above. The room settings must not be
  // null, while a missing map gives the radar an empty name.
  _radarPanel->Init(localPlayer->Owner(), static_cast<BattleTeam>(localPlayer->Team()),
                    _roomSettings->Map() ? _roomSettings->Map()->SystemName() : "", _gameMode);
}

void HUDLeftTopPanel::Fill() {
  _healthBars->UpdateFully();
}

void HUDLeftTopPanel::ResetView() {
  _composedPopupCtrl.Dispose();
  _chatPanel->ResetView();
  _chatSamplesPanel->ResetView();
  _impactsPanel->ResetView();
}

void HUDLeftTopPanel::SetMenuBtnGOState(bool active) {
  // Disposes only when the call returns true and the button is being hidden; showing the button
  // leaves the popups alone.
  if (Vexil::Utils::ChangeGameObjectActiveState(_menuBtnGO, active) && !active) {
    _composedPopupCtrl.Dispose();
  }
}

void HUDLeftTopPanel::SetUsePopupsLayer(bool use) {
  Vexil::Utils::SetLayerRecursively(Owner(), use ? GameLayers::POPUPS : GameLayers::UI);
}

void HUDLeftTopPanel::ShowImpact(ImpactType it) {
  _impactsPanel->ShowImpact(it);
}

void HUDLeftTopPanel::HideImpact(ImpactType it) {
  _impactsPanel->HideImpact(it);
}

void HUDLeftTopPanel::OnMenuButtonClick() {
  // If no popup comes back, or one of another type, nothing is initialised or tracked.
  if (const auto menu = PopupManager::Instance()->ShowPopup(PopupType::GameMenuPopup).As<Popups::GameMenuPopup>()) {
    menu->Init(_gameMode, _roomSettings);
    _composedPopupCtrl.Compose(menu, nullptr);
  }
}

void HUDLeftTopPanel::OnPhysicsStep() {
  _radarPanel->UpdatePoints();
}

}  // namespace GameUI::Battle::HUD
