/*
 * Brings the player's volume options to audio sources in two ways. The listener reacts to the
 * event of a changed option, while AudioSourceVC sets the volume anew after each frame and also
 * heeds the mute option.
 */
#include "battle/presentation/sounds/SoundOptionListener.h"

REGISTER(SoundOptionListener)
REGISTER(AudioSourceVC)

void SoundOptionListener::OnAuthoring() {
  _audioSource = Get<engine::AudioSource>();
  _type = SoundType::Effect;
}
// Before the source is enabled, which may start it.
void SoundOptionListener::OnCreated() {
  OptionsManager::OnOptionChanged().Add(this, &SoundOptionListener::OnOptionChanged);
  // The event tells of changes, so the volume in force now has to be applied here.
  ApplyVolume();
}
void SoundOptionListener::OnOptionChanged(OptionsManager::OptionFieldType field, const engine::Argument&) {
  using enum OptionsManager::OptionFieldType;
  // A type other than Music follows the effect volume; None gets through here but is dropped in
  // ApplyVolume.
  if (field == (_type == SoundType::Music ? SoundVolumeMusic : SoundVolumeEffect)) {
    ApplyVolume();
  }
}
void SoundOptionListener::ApplyVolume() {
  if (_audioSource && _type != SoundType::None) {
    _audioSource->SetVolume(_type == SoundType::Music ? OptionsManager::SoundVolumeMusic()
                                                      : OptionsManager::SoundVolumeEffect());
  }
}

void AudioSourceVC::OnStarted() {
  _audioSource = Get<engine::AudioSource>();
}
void AudioSourceVC::OnAfterFrame() {
  if (OptionsManager::SoundIsMute() || OptionsManager::SoundVolumeEffect() <= 0) {
    _audioSource->SetVolume(0);
    // The exchange lets Pause run once per silence and not in each frame; the one below does the
    // same for Play.
    if (!std::exchange(_paused, true)) {
      _audioSource->Pause();
    }
    return;
  }
  if (std::exchange(_paused, false)) {
    _audioSource->Play();
  }
  if (_soundType == "effect") {
    _audioSource->SetVolume(OptionsManager::SoundVolumeEffect() * _volumePercent);
  } else if (_soundType == "music") {
    _audioSource->SetVolume(OptionsManager::SoundVolumeMusic() * _volumePercent);
  }
}
