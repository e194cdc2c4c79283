#pragma once

#include "data/OptionsManager.h"
#include "foundation/SoundManager.h"

// Sets the volume of a source whenever the player changes that of its kind.
class SoundOptionListener : public engine::Component {
 protected:
  void OnCreated() override;
  void OnAuthoring() override;

 private:
  void OnOptionChanged(OptionsManager::OptionFieldType field, const engine::Argument& oldValue);
  void ApplyVolume();

  SoundType _type = SoundType::None;
  engine::Ref<engine::AudioSource> _audioSource;

  COMPONENT(SoundOptionListener, engine::Component)
  FIELDS(_type, _audioSource)
};

// Holds the source on its object at a part of the player's volume, and pauses it while effects are silent.
// The game itself doesn't use it: SoundOptionListener does the job.
class AudioSourceVC : public engine::Component {
 protected:
  void OnStarted() override;
  void OnAfterFrame() override;

 private:
  float _volumePercent = 1;
  std::string _soundType = "effect";  // or "music"
  engine::Ref<engine::AudioSource> _audioSource;
  bool _paused = false;

  COMPONENT(AudioSourceVC, engine::Component)
  FIELDS(_volumePercent, FIELD_AS(_soundType, "SoundType"))
};
