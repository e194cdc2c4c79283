#pragma once

#include "engine/core/Component.h"

namespace engine {
class AudioClip;
class AudioSource;
}  // namespace engine

// The beeps of a planted bomb, which come faster as its time runs out.
class BombBeepSoundPlayer : public engine::Component {
 public:
  // Starts anew.
  void Play(float durationSec);
  // A beep that sounds goes on to its end.
  void Stop();

 protected:
  void OnCreated() override;

 private:
  engine::Routine Beep(float durationSec);
  float DelayAt(float shareLeft) const;

  engine::Ref<engine::AudioSource> _audioSource;
  engine::Ref<engine::AudioClip> _beepClip;
  // From this share of the time that is left on, the delay of the same number holds.
  float _transition_1 = 0.5f;
  float _transition_2 = 0.15f;
  float _transition_3 = 0.05f;
  float _delaySec_0 = 0.5f;
  float _delaySec_1 = 0.3f;
  float _delaySec_2 = 0.15f;
  float _delaySec_3 = 0.05f;
  engine::RoutineHandle _beeping;

  COMPONENT(BombBeepSoundPlayer, engine::Component)
  FIELDS(_audioSource, _beepClip, _transition_1, _transition_2, _transition_3, _delaySec_0, _delaySec_1, _delaySec_2,
         _delaySec_3)
};
