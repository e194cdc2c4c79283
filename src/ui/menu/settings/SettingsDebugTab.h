/*
 * Declares a settings tab with sliders, their value labels and toggles for tuning the running
 * game. The slider handlers are public and listed in METHODS, while the toggles are tied to their
 * setters in OnStarted.
 */
#pragma once

#include "ui/menu/settings/SettingsTab.h"

namespace GameUI {

// Switches for administrators. None of them outlasts the run.
class SettingsDebugTab : public SettingsTab {
 public:
  void OnRadarScaleChanged();
  void OnFrameRateChanged();
  void OnRadiusChanged();
  void OnPowerChanged();
  void OnShowAdsLog();

 protected:
  void OnStarted() override;

 private:
  // Called on start only, so a toggle doesn't follow a later change made elsewhere.
  void Fill();
  void ShowValues();

  Slider _radarScaleSlider;
  Label _radarScaleValue;
  Slider _frameRateSlider;
  Label _frameRateValue;
  Slider _radiusSlider;
  Label _radiusValue;
  Slider _powerSlider;
  Label _powerValue;
  Toggle _fpsToggle;
  Toggle _sensityToggle;
  Toggle _fpsDebugToogle;
  Toggle _showListenersState;
  Toggle _enableMapEffects;
  Toggle _botModeToggle;
  Toggle _battleUIDebugMode;
  Toggle _logEnabled;
  // The value of a full slider. Fill divides by it, so it must not be zero; the same holds for
  // _maxRadiusValue.
  float _maxPowerValue = 1;
  float _maxRadiusValue = 2;
  // The two radar limits must differ, since Fill divides by their difference.
  float _radarMinScale = 300;
  float _radarMaxScale = 3000;

  COMPONENT(SettingsDebugTab, SettingsTab)
  FIELDS(_radarScaleSlider, _radarScaleValue, _frameRateSlider, _frameRateValue, _radiusSlider, _radiusValue,
         _powerSlider, _powerValue, _fpsToggle, _sensityToggle, _fpsDebugToogle, _showListenersState, _enableMapEffects,
         _botModeToggle, _battleUIDebugMode, _logEnabled, _maxPowerValue, _maxRadiusValue, _radarMinScale,
         _radarMaxScale)
  METHODS(OnRadarScaleChanged, OnFrameRateChanged, OnRadiusChanged, OnPowerChanged, OnShowAdsLog)
};

}  // namespace GameUI
