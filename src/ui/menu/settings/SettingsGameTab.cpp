/*
 * Ties the controls of the game settings to OptionsManager, which holds the values; the tab keeps
 * no copy. Changes go straight to the setters, and Fill brings the values back into the controls
 * on start and after a reset.
 */
#include "ui/menu/settings/SettingsGameTab.h"

#include "battle/hud/layout/HUDLayoutConstructorPopup.h"
#include "boot/CustomSceneManager.h"
#include "data/OptionsManager.h"
#include "data/config/Configuration.h"
#include "engine/text/Format.h"
#include "engine/ui/Slider.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/widgets/UIToggle.h"
#include "ui/framework/windows/WindowsManager.h"

namespace GameUI {

REGISTER(SettingsGameTab)

namespace {

constexpr float SENS_SPAN = OptionsManager::SENSITY_MAX - OptionsManager::SENSITY_MIN;

// 0 to 1.
float SensShare() {
  // The inverse of OnSensChanged. Were the limits 1 and 5, a sensitivity of 2 would give 1 / 4 =
  // 0.25.
  return (OptionsManager::Sensivity() - OptionsManager::SENSITY_MIN) / SENS_SPAN;
}

}  // namespace

void SettingsGameTab::OnEnabled() {
  // The parent is switched rather than the toggle, so whatever else stands under it goes too. This
  // is asked at each opening.
  _autoShootingToggle->Owner().Parent()->SetActive(Configuration::CanUserChangeAutoShot());
  _autoWpnChangingToggle->Owner().Parent()->SetActive(Configuration::CanUserChangeWeaponAutoSwitch());
  SettingsTab::OnEnabled();
}

void SettingsGameTab::OnStarted() {
  SettingsTab::OnStarted();
  Listen(_autoAimingToggle, OptionsManager::SetEnableAutoaim);
  Listen(_autoShootingToggle, OptionsManager::SetEnableAutoshot);
  Listen(_vibrationToggle, OptionsManager::SetEnableVibration);
  Listen(_autoWpnChangingToggle, OptionsManager::SetAutoSwitchWeapon);
  Listen(_returnToZoomAfterReloading, OptionsManager::SetReturnZoomAfterReloading);
  // The index is cast to ZoomMode here and back in Fill, so the order of the choices must match
  // the values of the enum.
  Listen(_zoomModeToggle, [](int index) { OptionsManager::SetZoomMode(static_cast<ZoomMode>(index)); });
  Fill();
}

void SettingsGameTab::Fill() {
  // Set silently, so that filling isn't taken for a move of the slider by the player.
  _sensSlider->SetSilently(SensShare());
  ShowSens();
  _autoAimingToggle->SetState(OptionsManager::EnableAutoaim());
  _autoShootingToggle->SetState(OptionsManager::EnableAutoshot());
  _vibrationToggle->SetState(OptionsManager::EnableVibration());
  _autoWpnChangingToggle->SetState(OptionsManager::AutoSwitchWeapon());
  _returnToZoomAfterReloading->SetState(OptionsManager::ReturnZoomAfterReloading());
  _zoomModeToggle->EnableByIndex(static_cast<int>(OptionsManager::ZoomMode()));
}

void SettingsGameTab::OnSensChanged() {
  OptionsManager::SetSensivity(OptionsManager::SENSITY_MIN + _sensSlider->Value() * SENS_SPAN);
  ShowSens();
}

void SettingsGameTab::ShowSens() {
  // Worked out from the stored value, not from the slider, so it shows what the setter kept; a
  // share of 0.25 reads 25.
  _sensValue->SetText(Format("{0:0}", SensShare() * 100));
}

void SettingsGameTab::OnDefaultBtnClicked() {
  OptionsManager::ResetGameSettings();
  // The reset touches the options only; without this the controls would go on showing the old
  // values.
  Fill();
}

void SettingsGameTab::OnChangeHUDLayoutBtnClicked() {
  // Outside the menu scene the window shown before comes back first, and the editor opens after
  // that.
  if (!CustomSceneManager::IsCurrentSceneIsMenu()) {
    WindowsManager::Instance()->ShowPrevWindow();
  }
  if (const auto editor = PopupManager::Instance()
                              ->ShowPopup(PopupType::HUDLayoutConstructorPopup)
                              .As<GameHUDLayoutConstruction::HUDLayoutConstructorPopup>()) {
    editor->Init();
  }
}

}  // namespace GameUI
