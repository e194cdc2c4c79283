#pragma once

#include <memory>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/core/Component.h"

namespace engine {

struct Voice;

// Plays sounds at its object's place. A sound lasts as long as its clip, with or without a device, since effects wait
// for its end.
class AudioSource : public Component {
 public:
  Ref<AudioClip> Clip() const { return _clip; }
  // What plays stops when it is another one.
  void SetClip(const Ref<AudioClip>& clip);
  float Volume() const { return _volume; }
  void SetVolume(float volume);
  float Pitch() const { return _pitch; }
  void SetPitch(float pitch);
  bool Loop() const { return _loop; }
  // Off: it ends with the present round.
  void SetLoop(bool loop);
  bool PlaysWhenActivated() const { return _playsWhenActivated; }
  void SetPlaysWhenActivated(bool plays) { _playsWhenActivated = plays; }
  bool BypassesEffects() const { return _bypassesEffects; }
  void SetBypassesEffects(bool bypasses) { _bypassesEffects = bypasses; }
  // 0 = the same everywhere, 1 = fades with the distance to the listener.
  float Spatial() const { return _spatial; }

  // From the start. On an inactive object or without a clip: nothing.
  void Play();
  void Stop();
  // Play goes on from there.
  void Pause();
  bool IsPlaying() const;
  // Over whatever plays.
  void PlayOnce(const Ref<AudioClip>& clip, float scale = 1);

  // Seconds since the start of the clip.
  float Position() const;
  // Once a frame: what has reached its end stops.
  void Advance();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  std::shared_ptr<Voice> Start(AudioClip& clip, float scale, bool isMain);
  static void Silence(std::shared_ptr<Voice>& voice);
  void Tell(Voice& voice) const;
  void TellAll() const;

  Ref<AudioClip> _clip;
  float _volume = 1;
  float _pitch = 1;
  bool _loop = false;
  bool _playsWhenActivated = true;
  bool _bypassesEffects = false;
  float _spatial = 0;
  float _range = 40;  // metres at which it has faded out
  std::shared_ptr<Voice> _main;
  std::vector<std::shared_ptr<Voice>> _others;

  COMPONENT(AudioSource, Component)
  FIELDS(FIELD_AS(_clip, "Clip"), FIELD_AS(_volume, "Volume"), FIELD_AS(_pitch, "Pitch"), FIELD_AS(_loop, "Loop"),
         FIELD_AS(_playsWhenActivated, "PlaysWhenActivated"), FIELD_AS(_bypassesEffects, "BypassesEffects"),
         FIELD_AS(_spatial, "Spatial"), FIELD_AS(_range, "Range"))
  METHODS(Play, Stop)
};

// Marks the ears of spatial sounds; without one, the main camera's.
class AudioListener : public Component {
 protected:
  void OnEnabled() override;
  void OnDisabled() override;

  COMPONENT(AudioListener, Component)
  FIELDS()
};

}  // namespace engine
