#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"

namespace engine {

// A sound: 16-bit samples of one channel. Loaded from a description of a few lines, "*.sound", which is played into
// memory (see Synth.h for its words), or made by code.
class AudioClip : public Asset {
 public:
  static constexpr int RATE = 22050;

  static Ref<AudioClip> Create(std::vector<std::int16_t> samples, std::string name = {});

  // Seconds.
  float Length() const { return static_cast<float>(_samples->size()) / RATE; }
  // Shared with what plays it: it plays on after the clip is unloaded.
  const std::shared_ptr<const std::vector<std::int16_t>>& Samples() const { return _samples; }

 private:
  friend struct AudioFiles;
  std::shared_ptr<const std::vector<std::int16_t>> _samples = std::make_shared<std::vector<std::int16_t>>();

  COMPONENT(AudioClip, Asset)
  FIELDS()
};

}  // namespace engine
