#include <SDL.h>

#include "engine/audio/AudioClip.h"
#include "engine/audio/Voice.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/MutedErrorOutput.h"

namespace engine {

namespace {

constexpr float FULL_SCALE = 32767;
// Copies of a clip that start together would add up wave by wave: they follow each other by this many samples.
constexpr double APART = 0.007 * AudioClip::RATE;

// Turns everything down while it adds up to more than there is room for: cut off, it would crackle.
class Limiter {
 public:
  // For one moment of this loudness, 1 = full scale.
  float Gain(float loudness, int rate) {
    _loudest = std::max(loudness, _loudest * (1 - 1 / (RELEASE_SECONDS * static_cast<float>(rate))));
    const float excess = std::max(_loudest - FREE, 0.0f);
    // Approaches full scale, and never reaches it.
    return excess > 0 ? (FREE + excess * (1 - FREE) / (1 - FREE + excess)) / _loudest : 1;
  }

 private:
  static constexpr float FREE = 0.6f;
  static constexpr float RELEASE_SECONDS = 0.15f;

  float _loudest = 0;
};

struct Shared {
  std::mutex Lock;
  std::vector<std::shared_ptr<Voice>> Voices;
  std::vector<float> Sum;
  Limiter Limiter;
  std::atomic<float> Volume{1};
  std::atomic<bool> Paused{false};
  std::string Driver;  // empty unless the device was opened, even if it is lost now
  SDL_AudioDeviceID Device = 0;
  bool IsHeard = false;
  int Rate = 44100;
};
Shared& State() {
  // The device's thread may still run while the program ends.
  static auto& shared = *new Shared();
  return shared;
}

// Answers whether it goes on. Volumes glide from one call to the next, and what stops fades out in one: a jump clicks.
bool MixVoice(Voice& voice, std::vector<float>& sum, int frames, int rate) {
  const std::vector<std::int16_t>& samples = *voice.Samples;
  const bool isSilent = voice.Stopped || voice.Paused;
  if (isSilent && voice.HeardLeft == 0 && voice.HeardRight == 0) {
    return !voice.Stopped;
  }
  const double step = static_cast<double>(voice.Pitch) * AudioClip::RATE / rate;
  const float left = isSilent ? 0 : voice.Left.load();
  const float right = isSilent ? 0 : voice.Right.load();
  const float leftStep = (left - voice.HeardLeft) / static_cast<float>(frames);
  const float rightStep = (right - voice.HeardRight) / static_cast<float>(frames);
  const auto size = static_cast<double>(samples.size());
  for (int i = 0; i < frames; ++i, voice.Cursor += step) {
    if (voice.Cursor >= size) {
      if (!voice.Loop) {
        return false;
      }
      voice.Cursor = std::fmod(voice.Cursor, size);
    }
    if (voice.Cursor >= 0) {
      const auto place = static_cast<std::size_t>(voice.Cursor);
      const auto part = static_cast<float>(voice.Cursor - static_cast<double>(place));
      const float next = place + 1 < samples.size() ? samples[place + 1] : voice.Loop ? samples[0] : 0;
      const float value = static_cast<float>(samples[place]) * (1 - part) + next * part;
      sum[static_cast<std::size_t>(2 * i)] += value * (voice.HeardLeft + leftStep * static_cast<float>(i));
      sum[static_cast<std::size_t>(2 * i) + 1] += value * (voice.HeardRight + rightStep * static_cast<float>(i));
    }
  }
  voice.HeardLeft = left;
  voice.HeardRight = right;
  return true;
}

// 0 without one.
SDL_AudioDeviceID OpenDevice() {
  SDL_AudioSpec wanted{};
  wanted.freq = State().Rate;
  wanted.format = AUDIO_S16SYS;
  wanted.channels = 2;
  wanted.samples = 1024;
  wanted.callback = [](void*, Uint8* bytes, int length) {
    Mixer::Mix(reinterpret_cast<std::int16_t*>(bytes), length / 4, State().Rate);
  };
  const SDL_AudioDeviceID device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (device != 0) {
    SDL_PauseAudioDevice(device, 0);
  }
  return device;
}

// A sound server that ends takes the device with it, and may come back.
const FrameHook REOPEN(Frame::Stage::Effects, [] {
  constexpr int SECONDS_BETWEEN = 3;
  static float next = 0;
  Shared& state = State();
  if (state.Driver.empty() || Time::RealNow() < next) {
    return;
  }
  next = Time::RealNow() + SECONDS_BETWEEN;
  if (SDL_GetAudioDeviceStatus(state.Device) != SDL_AUDIO_STOPPED) {
    return;
  }
  // What nobody hears must end all the same.
  const int frames = state.Rate * SECONDS_BETWEEN;
  std::vector<std::int16_t> unheard(static_cast<std::size_t>(frames) * 2);
  Mixer::Mix(unheard.data(), frames, state.Rate);
  const MutedErrorOutput muted;
  // The driver has to begin anew as well: some versions keep their link to the server that has ended.
  state.Device = SDL_AudioInit(state.Driver.c_str()) == 0 ? OpenDevice() : 0;
});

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
  if (!state.IsHeard || voice->Samples->empty()) {
    return;
  }
  const std::lock_guard lock(state.Lock);
  for (const std::shared_ptr<Voice>& other : state.Voices) {
    if (other->Samples == voice->Samples) {
      voice->Cursor = std::min(voice->Cursor, other->Cursor - APART);
    }
  }
  voice->HeardLeft = voice->Left;
  voice->HeardRight = voice->Right;
  state.Voices.push_back(std::move(voice));
}

void Mixer::Mix(std::int16_t* out, int frames, int rate) {
  Shared& state = State();
  const std::lock_guard lock(state.Lock);
  state.Sum.assign(static_cast<std::size_t>(frames) * 2, 0);
  if (!state.Paused) {
    std::erase_if(state.Voices, [&](const auto& voice) { return !MixVoice(*voice, state.Sum, frames, rate); });
  }
  const float volume = state.Volume;
  for (std::size_t i = 0; i < state.Sum.size(); i += 2) {
    const float left = state.Sum[i] * volume;
    const float right = state.Sum[i + 1] * volume;
    const float gain = state.Limiter.Gain(std::max(std::abs(left), std::abs(right)) / FULL_SCALE, rate);
    out[i] = static_cast<std::int16_t>(left * gain);
    out[i + 1] = static_cast<std::int16_t>(right * gain);
  }
}

bool Mixer::Open() {
  Shared& state = State();
  if (state.IsHeard) {
    return true;
  }
  {
    const MutedErrorOutput muted;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
      state.Device = OpenDevice();
    }
  }
  if (state.Device == 0) {
    Log::Warning(std::string("Nothing is heard: ") + SDL_GetError());
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
  }
  state.Driver = SDL_GetCurrentAudioDriver();
  state.IsHeard = true;
  return true;
}

void Mixer::Close() {
  Shared& state = State();
  if (!state.Driver.empty()) {
    SDL_CloseAudioDevice(state.Device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    state.Driver.clear();
    state.Device = 0;
    state.IsHeard = false;
    state.Voices.clear();
  }
}

void Mixer::Test::Use() {
  State().IsHeard = true;
}

}  // namespace engine
