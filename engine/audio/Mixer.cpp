#include <SDL.h>

#include "engine/audio/AudioClip.h"
#include "engine/audio/Voice.h"
#include "engine/core/Log.h"
#include "engine/render/MutedErrorOutput.h"

namespace engine {

namespace {

struct Shared {
  std::mutex Lock;
  std::vector<std::shared_ptr<Voice>> Voices;
  std::vector<float> Sum;
  std::atomic<float> Volume{1};
  std::atomic<bool> Paused{false};
  SDL_AudioDeviceID Device = 0;
  int Rate = 44100;
};
Shared& State() {
  // The device's thread may still run while the program ends.
  static auto& shared = *new Shared();
  return shared;
}

// Answers whether it goes on.
bool MixVoice(Voice& voice, std::vector<float>& sum, int frames, int rate) {
  const std::vector<std::int16_t>& samples = *voice.Samples;
  if (voice.Stopped || samples.empty()) {
    return false;
  }
  if (voice.Paused) {
    return true;
  }
  const double step = static_cast<double>(voice.Pitch) * AudioClip::RATE / rate;
  const float left = voice.Left;
  const float right = voice.Right;
  const auto size = static_cast<double>(samples.size());
  for (int i = 0; i < frames; ++i) {
    if (voice.Cursor >= size) {
      if (!voice.Loop) {
        return false;
      }
      voice.Cursor = std::fmod(voice.Cursor, size);
    }
    const auto place = static_cast<std::size_t>(voice.Cursor);
    const auto part = static_cast<float>(voice.Cursor - static_cast<double>(place));
    const float next = samples[place + 1 < samples.size() ? place + 1 : place];
    const float value = static_cast<float>(samples[place]) * (1 - part) + next * part;
    sum[static_cast<std::size_t>(2 * i)] += value * left;
    sum[static_cast<std::size_t>(2 * i) + 1] += value * right;
    voice.Cursor += step;
  }
  return true;
}

}  // namespace

float Voice::Length() const {
  return static_cast<float>(Samples->size()) / AudioClip::RATE;
}

std::atomic<float>& Mixer::Volume() {
  return State().Volume;
}
std::atomic<bool>& Mixer::Paused() {
  return State().Paused;
}

void Mixer::Add(std::shared_ptr<Voice> voice) {
  Shared& state = State();
  if (state.Device != 0) {
    const std::lock_guard lock(state.Lock);
    state.Voices.push_back(std::move(voice));
  }
}

void Mixer::Mix(std::int16_t* out, int frames, int rate) {
  Shared& state = State();
  const std::lock_guard lock(state.Lock);
  state.Sum.assign(static_cast<std::size_t>(frames) * 2, 0);
  if (!state.Paused) {
    std::erase_if(state.Voices, [&](const auto& voice) { return !MixVoice(*voice, state.Sum, frames, rate); });
  }
  const float volume = state.Volume;
  for (std::size_t i = 0; i < state.Sum.size(); ++i) {
    out[i] = static_cast<std::int16_t>(std::clamp(state.Sum[i] * volume, -32767.0f, 32767.0f));
  }
}

bool Mixer::Open() {
  Shared& state = State();
  if (state.Device != 0) {
    return true;
  }
  SDL_AudioSpec wanted{};
  wanted.freq = state.Rate;
  wanted.format = AUDIO_S16SYS;
  wanted.channels = 2;
  wanted.samples = 1024;
  wanted.callback = [](void*, Uint8* bytes, int length) {
    Mix(reinterpret_cast<std::int16_t*>(bytes), length / 4, State().Rate);
  };
  {
    const MutedErrorOutput muted;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
      state.Device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    }
  }
  if (state.Device == 0) {
    Log::Warning(std::string("Nothing is heard: ") + SDL_GetError());
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
  }
  SDL_PauseAudioDevice(state.Device, 0);
  return true;
}

void Mixer::Close() {
  Shared& state = State();
  if (state.Device != 0) {
    SDL_CloseAudioDevice(state.Device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    state.Device = 0;
    state.Voices.clear();
  }
}

}  // namespace engine
