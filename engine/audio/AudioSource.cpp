/*
 * Keeps the game's side of each sound: a source makes voices, hands them to the Mixer and holds on
 * to them, so that it can change or stop them later. Volume, pitch, loop and place reach a voice
 * only through Tell. Advance counts the time of each voice once a frame by itself, so a sound ends
 * even when no device plays it. The functions of Audio pass on to state that the Mixer shares
 * among all sources.
 */
#include "engine/audio/AudioSource.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/audio/Voice.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/render/Camera.h"
#include "engine/render/Live.h"

namespace engine {

REGISTER(AudioSource)
REGISTER(AudioListener)

namespace {

// Metres at which a sound in space is half as loud. From there on each doubling halves it again.
constexpr float HALVING = 20;

const FrameHook HOOK(Frame::Stage::Effects, [] {
  for (AudioSource* source : LiveOf<AudioSource>()) {
    source->Advance();
  }
});

// The ears: position and the axis to the right.
std::pair<Vec3, Vec3> Ears() {
  const Ref<Camera> camera = Camera::Main();
  // The listener enabled last counts; once it is disabled, the one before it takes over.
  if (!LiveOf<AudioListener>().empty()) {
    const Object& ears = LiveOf<AudioListener>().back()->Owner();
    return {ears.Position(), ears.Right()};
  }
  return camera ? std::make_pair(camera->Owner().Position(), camera->Owner().Right())
                : std::make_pair(Vec3(), Vec3::Right());
}

}  // namespace

void AudioListener::OnEnabled() {
  LiveOf<AudioListener>().push_back(this);
}
void AudioListener::OnDisabled() {
  std::erase(LiveOf<AudioListener>(), this);
}

void AudioSource::OnEnabled() {
  LiveOf<AudioSource>().push_back(this);
  if (_playsWhenActivated) {
    Play();
  }
}

void AudioSource::OnDisabled() {
  std::erase(LiveOf<AudioSource>(), this);
  Stop();
}

// Stops only the main voice; sounds begun by PlayOnce go on.
void AudioSource::SetClip(const Ref<AudioClip>& clip) {
  if (!(_clip == clip)) {
    Silence(_main);
    _clip = clip;
  }
}

void AudioSource::SetVolume(float volume) {
  _volume = Clamp01(volume);
  TellAll();
}

void AudioSource::SetPitch(float pitch) {
  _pitch = std::clamp(pitch, 0.0f, 8.0f);
  TellAll();
}

void AudioSource::SetLoop(bool loop) {
  _loop = loop;
  TellAll();
}

void AudioSource::Play() {
  if (!ActiveAndEnabled() || !_clip) {
    return;
  }
  if (_main != nullptr && _main->Paused) {
    _main->Paused = false;
    return;
  }
  Silence(_main);
  _main = Start(*_clip, 1, true);
}

// Once a frame, however often it is asked for: the pellets of a volley make one sound.
void AudioSource::PlayOnce(const Ref<AudioClip>& clip, float scale) {
  const auto startsNow = [&clip](const std::shared_ptr<Voice>& voice) {
    // Looks at this source alone: two sources may start the same clip in one frame.
    return voice->StartFrame == Time::FrameCount() && voice->Samples == clip->Samples();
  };
  if (ActiveAndEnabled() && clip && std::ranges::none_of(_others, startsNow)) {
    _others.push_back(Start(*clip, scale, false));
  }
}

std::shared_ptr<Voice> AudioSource::Start(AudioClip& clip, float scale, bool isMain) {
  auto voice = std::make_shared<Voice>();
  voice->Samples = clip.Samples();
  voice->Scale = scale;
  voice->IsMain = isMain;
  voice->StartFrame = Time::FrameCount();
  // Must come before Add, which takes Left and Right as the loudness at which the voice begins.
  Tell(*voice);
  Mixer::Add(voice);
  Audio::OnPlayed()(*this, clip, _volume * scale);
  return voice;
}

// Only marks the voice and lets go of it: the mixer's own reference keeps it alive until it has
// faded out.
void AudioSource::Silence(std::shared_ptr<Voice>& voice) {
  if (voice != nullptr) {
    voice->Stopped = true;
    voice = nullptr;
  }
}

void AudioSource::Stop() {
  Silence(_main);
  for (std::shared_ptr<Voice>& voice : _others) {
    Silence(voice);
  }
  _others.clear();
}

void AudioSource::Pause() {
  if (_main != nullptr) {
    _main->Paused = true;
  }
}

bool AudioSource::IsPlaying() const {
  return (_main != nullptr && !_main->Paused) || !_others.empty();
}

float AudioSource::Position() const {
  return _main != nullptr ? _main->Elapsed : 0;
}

void AudioSource::Advance() {
  // The mixer stands still as well while paused, so both counts stay together.
  if (Audio::IsPaused()) {
    return;
  }
  // What starts in this frame is heard from the next one on.
  const auto isOver = [this](Voice& voice, bool loops) {
    if (voice.Paused || voice.StartFrame == Time::FrameCount()) {
      return false;
    }
    // Counted in seconds of the clip: at pitch 2, a frame of 0.02 s moves it by 0.04 s.
    voice.Elapsed += Time::UnscaledFrame() * _pitch;
    const float length = voice.Length();
    if (voice.Elapsed < length) {
      return false;
    }
    // A loop of 2 s that has reached 2.1 goes on at 0.1. An empty clip ends even when looped, as
    // there is nothing to divide by.
    voice.Elapsed = loops && length > 0 ? std::fmod(voice.Elapsed, length) : voice.Elapsed;
    return !loops || length <= 0;
  };
  if (_main != nullptr && isOver(*_main, _loop)) {
    _main = nullptr;
  }
  std::erase_if(_others, [&](const auto& voice) { return isOver(*voice, false); });
  if (_spatial > 0) {
    TellAll();
  }
}

void AudioSource::TellAll() const {
  if (_main != nullptr) {
    Tell(*_main);
  }
  for (const std::shared_ptr<Voice>& voice : _others) {
    Tell(*voice);
  }
}

void AudioSource::Tell(Voice& voice) const {
  float left = _volume * voice.Scale;
  float right = left;
  if (_spatial > 0) {
    const auto [ears, rightwards] = Ears();
    const Vec3 way = Owner().Position() - ears;
    const float distance = way.Length();
    // A straight fall to 0 at the range, times the halving: with range 40, a distance of 20 gives
    // 0.5 * 0.5 = 0.25.
    const float near = Clamp01(1 - distance / std::max(_range, 0.1f)) * HALVING / (HALVING + distance);
    const float volume = Lerp(1, near, _spatial);
    // Fully to the right at spatial 1 it is 0.6: the left ear gets 0.4, the right stays at 1
    // instead of rising to 1.6.
    const float side = Dot(way.Normalised(), rightwards) * 0.6f * _spatial;
    left *= volume * std::min(1 - side, 1.0f);
    right *= volume * std::min(1 + side, 1.0f);
  }
  voice.Left = left;
  voice.Right = right;
  voice.Pitch = _pitch;
  // Advance ends the other voices after one round, so they must not loop in the mixer either.
  voice.Loop = _loop && voice.IsMain;
}

float Audio::Volume() {
  return Mixer::Volume();
}
void Audio::SetVolume(float volume) {
  Mixer::Volume() = Clamp01(volume);
}
void Audio::PauseAll(bool paused) {
  Mixer::Paused() = paused;
}
bool Audio::IsPaused() {
  return Mixer::Paused();
}
bool Audio::Open() {
  return Mixer::Open();
}
void Audio::Close() {
  Mixer::Close();
}
Event<AudioSource&, AudioClip&, float>& Audio::OnPlayed() {
  static auto& event = *new Event<AudioSource&, AudioClip&, float>();
  return event;
}

}  // namespace engine
