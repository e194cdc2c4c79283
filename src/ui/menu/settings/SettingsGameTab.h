/*
 * Declares the settings page for sensitivity, automatic aiming and shooting, vibration, weapon
 * changing and zoom; its widgets are registered in FIELDS, and the handlers for the slider and the
 * buttons in METHODS.
 */
#pragma once

#include "ui/menu/settings/SettingsTab.h"

namespace GameUI {

// How the soldier is steered.
class SettingsGameTab : public SettingsTab {
 public:
  void OnSensChanged();
  void OnDefaultBtnClicked();
  void OnChangeHUDLayoutBtnClicked();

 protected:
  void OnEnabled() override;
  void OnStarted() override;

 private:
  void Fill();
  void ShowSens();

  Slider _sensSlider;
  Label _sensValue;
  Toggle _autoAimingToggle;
  Toggle _autoShootingToggle;
  Toggle _vibrationToggle;
  Toggle _autoWpnChangingToggle;
  Toggle _returnToZoomAfterReloading;
  Choice _zoomModeToggle;

  COMPONENT(SettingsGameTab, SettingsTab)
  FIELDS(_sensSlider, _sensValue, _autoAimingToggle, _autoShootingToggle, _vibrationToggle, _autoWpnChangingToggle,
         _returnToZoomAfterReloading, _zoomModeToggle)
  METHODS(OnSensChanged, OnDefaultBtnClicked, OnChangeHUDLayoutBtnClicked)
};

}  // namespace GameUI
