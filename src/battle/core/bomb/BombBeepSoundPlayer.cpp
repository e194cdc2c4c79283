#include "battle/core/bomb/BombBeepSoundPlayer.h"

#include "data/OptionsManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"

REGISTER(BombBeepSoundPlayer)

void BombBeepSoundPlayer::OnCreated() {
  _audioSource->SetClip(_beepClip);
  _audioSource->SetPlaysWhenActivated(false);
  _audioSource->SetLoop(false);
  _audioSource->Stop();
}

void BombBeepSoundPlayer::Play(float durationSec) {
  Stop();
  _beeping = StartRoutine(Beep(durationSec));
}

void BombBeepSoundPlayer::Stop() {
  StopRoutine(_beeping);
}

float BombBeepSoundPlayer::DelayAt(float shareLeft) const {
  return shareLeft <= _transition_3   ? _delaySec_3
         : shareLeft <= _transition_2 ? _delaySec_2
         : shareLeft <= _transition_1 ? _delaySec_1
                                      : _delaySec_0;
}

// By the clock: each wait lasts until a frame, and where there are few of them the bomb would burst before the last
// beeps.
engine::Routine BombBeepSoundPlayer::Beep(float durationSec) {
  const float end = engine::Time::Now() + durationSec;
  for (float left = durationSec; left > 0;) {
    left -= DelayAt(left / durationSec);
    co_await engine::Seconds(end - left - engine::Time::Now());
    _audioSource->SetVolume(OptionsManager::SoundVolumeEffect());
    _audioSource->Play();
  }
}
