#pragma once

#include "engine/audio/AudioSource.h"

namespace engine {

// What holds for all sounds.
class Audio {
 public:
  // 0 to 1, of everything.
  static float Volume();
  static void SetVolume(float volume);
  // Nothing is lost: all sounds go on from where they were.
  static void PauseAll(bool paused);
  static bool IsPaused();

  // Opens the sound device. Without one, one line in the log, and sounds live on unheard.
  static bool Open();
  static void Close();

  // Every start of a sound, with the volume at which it begins.
  static Event<AudioSource&, AudioClip&, float>& OnPlayed();
};

}  // namespace engine
