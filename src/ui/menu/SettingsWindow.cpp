/*
 * Carries the sound and language settings from the controls to their managers. A moved volume
 * slider writes its value to OptionsManager right away, while Save waits until the window is
 * disabled, so one visit with many changes costs one save.
 */
#include "ui/menu/SettingsWindow.h"

#include "data/OptionsManager.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "ui/menu/CustomLanguageManager.h"

namespace GameUI {

REGISTER(SettingsWindow)
REGISTER(SettingsMediaTab)
REGISTER(SettingsLanguageTab)

void SettingsWindow::OnDisabled() {
  TabsWindowBase::OnDisabled();
  OptionsManager::Instance().Save();
}

void SettingsMediaTab::OnStarted() {
  TabView::OnStarted();
  // The sliders must be filled before ShowVolumes, which reads them and not OptionsManager.
  _musicVolumeSlider->SetSilently(OptionsManager::SoundVolumeMusic());
  _effectsVolumeSlider->SetSilently(OptionsManager::SoundVolumeEffect());
  ShowVolumes();
}

void SettingsMediaTab::OnMusicVolumeChanged() {
  OptionsManager::SetSoundVolumeMusic(_musicVolumeSlider->Value());
  ShowVolumes();
}
void SettingsMediaTab::OnEffectsVolumeChanged() {
  OptionsManager::SetSoundVolumeEffect(_effectsVolumeSlider->Value());
  ShowVolumes();
}

void SettingsMediaTab::ShowVolumes() {
  // The slider value is a fraction shown as a percentage: 0.5 appears as 50.
  _musicVolumeSliderValueLabel->SetText(Format("{0:0}", _musicVolumeSlider->Value() * 100));
  _effectsVolumeSliderValueLabel->SetText(Format("{0:0}", _effectsVolumeSlider->Value() * 100));
}

void SettingsLanguageTab::OnLanguageClicked(const std::string& language) {
  CustomLanguageManager::SetCurrentLanguage(language);
}

}  // namespace GameUI
