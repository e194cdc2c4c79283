/*
 * Declares the page for volumes, field of view, frame rate and picture quality, whose widgets
 * mirror values kept in OptionsManager.
 */
#pragma once

#include "ui/menu/settings/SettingsTab.h"

namespace engine {
class Button;
}

namespace GameUI {

// Sound and picture.
class SettingsMediaTab : public SettingsTab {
 public:
  void OnMusicVolumeChanged();
  void OnEffectsVolumeChanged();
  void OnFovChanged();
  void OnDefaultBtnClicked();

 protected:
  void OnStarted() override;
  void OnDisabled() override;

 private:
  void Fill();
  // Refreshes the labels and the info icon but no slider or toggle, so the change handlers can
  // call it freely.
  void ShowValues();
  // Takes about one second, 0.2 before the level is set and 0.8 after it.
  engine::Routine ChangeQuality(int level);

  Slider _musicVolumeSlider;
  Label _musicVolumeSliderValueLabel;
  Slider _effectsVolumeSlider;
  Label _effectsVolumeSliderValueLabel;
  Slider _fovSlider;
  Label _fovValue;
  Toggle _frameRateSelector;
  engine::Ref<engine::Button> _frameRateInfoBtn;
  Choice _qualityToggle;
  engine::Ref<engine::Object> _waitingPanelGO;

  COMPONENT(SettingsMediaTab, SettingsTab)
  FIELDS(_musicVolumeSlider, _musicVolumeSliderValueLabel, _effectsVolumeSlider, _effectsVolumeSliderValueLabel,
         _fovSlider, _fovValue, _frameRateSelector, _frameRateInfoBtn, _qualityToggle, _waitingPanelGO)
  METHODS(OnMusicVolumeChanged, OnEffectsVolumeChanged, OnFovChanged, OnDefaultBtnClicked)
};

}  // namespace GameUI
