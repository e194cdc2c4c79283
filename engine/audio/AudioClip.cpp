/*
 * Turns the bytes of a ".sound" file, or samples made by code, into a clip whose samples can be
 * shared but no longer change.
 */
#include "engine/audio/AudioClip.h"

#include "engine/assets/Assets.h"
#include "engine/audio/Synth.h"

namespace engine {

REGISTER(AudioClip)

struct AudioFiles {
  static std::unique_ptr<Managed> Read(const AssetFile& file) {
    auto clip = std::make_unique<AudioClip>();
    clip->_samples = std::make_shared<const std::vector<std::int16_t>>(Synthesise(file.Bytes, AudioClip::RATE));
    return clip;
  }
};

static const AssetLoader<AudioClip> LOADER(".sound", AudioFiles::Read);

// Samples that the caller moves in are taken over without a copy.
Ref<AudioClip> AudioClip::Create(std::vector<std::int16_t> samples, std::string name) {
  auto clip = std::make_unique<AudioClip>();
  clip->_samples = std::make_shared<const std::vector<std::int16_t>>(std::move(samples));
  clip->SetName(std::move(name));
  return Keep(std::move(clip));
}

}  // namespace engine
