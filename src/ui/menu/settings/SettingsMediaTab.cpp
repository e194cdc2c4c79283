/*
 * Ties the widgets for sound, field of view, frame rate and quality to OptionsManager, which holds
 * the values. Fill copies the options into the widgets; the slider handlers write back and then
 * call ShowValues, whose labels are read from the options and not from the sliders. A change of
 * quality runs as a routine under a waiting panel.
 */
#include "ui/menu/settings/SettingsMediaTab.h"

#include "data/OptionsManager.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "ui/framework/widgets/UIToggle.h"

namespace GameUI {

REGISTER(SettingsMediaTab)

namespace {
// Turns the field of view into a share of its range and back. With limits of 60 and 90, for
// example, 75 gives (75 - 60) / 30 = 0.5, and 60 + 0.5 * 30 is 75 again.
constexpr float FOV_SPAN = OptionsManager::FOV_MAX - OptionsManager::FOV_MIN;
}

void SettingsMediaTab::OnStarted() {
  SettingsTab::OnStarted();
  Listen(_frameRateSelector, [this](bool on) {
    OptionsManager::SetAllowFrameRate(on);
    ShowValues();
  });
  Listen(_qualityToggle, [this](int level) { StartRoutine(ChangeQuality(level)); });
  Fill();
}

void SettingsMediaTab::OnDisabled() {
  SettingsTab::OnDisabled();
  _waitingPanelGO->SetActive(false);  // its routine has ended
}

void SettingsMediaTab::Fill() {
  _musicVolumeSlider->SetSilently(OptionsManager::SoundVolumeMusic());
  _effectsVolumeSlider->SetSilently(OptionsManager::SoundVolumeEffect());
  _fovSlider->SetSilently((OptionsManager::Fov() - OptionsManager::FOV_MIN) / FOV_SPAN);
  _frameRateSelector->SetState(OptionsManager::AllowFrameRate());
  _qualityToggle->EnableByIndex(OptionsManager::QualityLevelIndex());
  ShowValues();
}

void SettingsMediaTab::ShowValues() {
  _musicVolumeSliderValueLabel->SetText(Format("{0:0}", OptionsManager::SoundVolumeMusic() * 100));
  _effectsVolumeSliderValueLabel->SetText(Format("{0:0}", OptionsManager::SoundVolumeEffect() * 100));
  _fovValue->SetText(Format("{0:0}°", OptionsManager::Fov()));
  _frameRateInfoBtn->SetNormalSprite(OptionsManager::AllowFrameRate() ? "IconInfoRed" : "IconInfo");
}

void SettingsMediaTab::OnMusicVolumeChanged() {
  OptionsManager::SetSoundVolumeMusic(_musicVolumeSlider->Value());
  ShowValues();
}

void SettingsMediaTab::OnEffectsVolumeChanged() {
  OptionsManager::SetSoundVolumeEffect(_effectsVolumeSlider->Value());
  ShowValues();
}

void SettingsMediaTab::OnFovChanged() {
  OptionsManager::SetFov(OptionsManager::FOV_MIN + _fovSlider->Value() * FOV_SPAN);
  ShowValues();
}

// The change may stall the game, so the player is told to wait first.
engine::Routine SettingsMediaTab::ChangeQuality(int level) {
  _waitingPanelGO->SetActive(true);
  // Shows the level still in force during the wait, since the new one is set only after it.
  _qualityToggle->EnableByIndex(OptionsManager::QualityLevelIndex());
  // Leaves time for the panel to be drawn before the call that may stall.
  co_await engine::Seconds(0.2f);
  OptionsManager::SetQualityLevelIndex(level);
  // Reads the level back instead of using the argument, so the choice shows what the options hold.
  _qualityToggle->EnableByIndex(OptionsManager::QualityLevelIndex());
  co_await engine::Seconds(0.8f);
  _waitingPanelGO->SetActive(false);
}

void SettingsMediaTab::OnDefaultBtnClicked() {
  OptionsManager::ResetMediaSettings();
  // The reset touches only the options, so the widgets and labels have to be filled again.
  Fill();
}

}  // namespace GameUI
