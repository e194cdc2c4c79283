#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

// One sound that is heard. The game writes, the thread of the sound device reads.
struct Voice {
  std::shared_ptr<const std::vector<std::int16_t>> Samples;
  std::atomic<float> Left{0};
  std::atomic<float> Right{0};
  std::atomic<float> Pitch{1};
  std::atomic<bool> Loop{false};
  std::atomic<bool> Paused{false};
  std::atomic<bool> Stopped{false};

  // ---- of the game. The life of a sound goes by its clock, so that it is the same without a device.
  bool IsMain = false;  // or played over it
  float Scale = 1;
  float Elapsed = 0;  // seconds of the clip
  int StartFrame = 0;
  float Length() const;

  // ---- of the sound device
  double Cursor = 0;  // below 0 it still waits
  float HeardLeft = 0;
  float HeardRight = 0;
};

// Plays voices on the sound device.
class Mixer {
 public:
  static bool Open();
  static void Close();
  static void Add(std::shared_ptr<Voice> voice);
  static std::atomic<float>& Volume();
  static std::atomic<bool>& Paused();
  // Adds up what the voices play next: pairs of left and right.
  static void Mix(std::int16_t* out, int frames, int rate);

  // A test takes the place of the device, and calls Mix.
  class Test {
   public:
    static void Use();
  };
};

}  // namespace engine
