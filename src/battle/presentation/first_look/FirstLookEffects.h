#pragma once

#include <string_view>

#include "battle/presentation/animator_events/AnimationEventData.h"

namespace engine {
class AudioSource;
}

// Plays what the clips of a first-look model ask for: flashes at its muzzle, sounds on its owner's source.
struct FirstLookEffects {
  std::string_view ItemKind;  // for the log
  engine::Ref<engine::Object> Muzzle;
  engine::Ref<engine::AudioSource> Source;

  void Play(const AnimationEffectData& effect) const;

 private:
  void PlaySound(const std::string& name) const;
};
