#pragma once

#include <string>

#include "ui/framework/windows/TabsWindowBase.h"

namespace engine {
class Slider;
}

namespace GameUI {

// The player's options. They count at once, and are stored when the window closes.
class SettingsWindow : public TabsWindowBase {
 protected:
  void OnDisabled() override;

  COMPONENT(SettingsWindow, TabsWindowBase)
  FIELDS()
};

class SettingsMediaTab : public TabView {
 public:
  void OnMusicVolumeChanged();
  void OnEffectsVolumeChanged();

 protected:
  void OnStarted() override;

 private:
  void ShowVolumes();

  engine::Ref<engine::Slider> _musicVolumeSlider;
  engine::Ref<engine::Label> _musicVolumeSliderValueLabel;
  engine::Ref<engine::Slider> _effectsVolumeSlider;
  engine::Ref<engine::Label> _effectsVolumeSliderValueLabel;

  COMPONENT(SettingsMediaTab, TabView)
  FIELDS(_musicVolumeSlider, _musicVolumeSliderValueLabel, _effectsVolumeSlider, _effectsVolumeSliderValueLabel)
  METHODS(OnMusicVolumeChanged, OnEffectsVolumeChanged)
};

class SettingsLanguageTab : public TabView {
 public:
  // The name of the language is the button's argument.
  void OnLanguageClicked(const std::string& language);

  COMPONENT(SettingsLanguageTab, TabView)
  FIELDS()
  METHODS(OnLanguageClicked)
};

}  // namespace GameUI
