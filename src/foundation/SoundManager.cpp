/*
 * Turns clip names and battle events into sound on an audio source. Requests to play find their
 * clip through a cache keyed by full path and end in Play, which checks mute, source and clip,
 * sets the source's volume from the player's options and then acts by play mode. Battle events
 * first pick a clip name from the loaded configuration, so Init must run before them; playing by
 * name on a caller's source works without it. A changed option reaches the two interface sources
 * through ApplyVolumes, other sources when they next play.
 */
#include "foundation/SoundManager.h"

#include "data/OptionsManager.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/text/Format.h"

REGISTER(GameSoundSettingsObject)
REGISTER(SoundManager)

using engine::AudioClip;
using engine::Log;

// The lock is held while the object is made, so two threads can't both find the instance empty and
// make one each. Init isn't called here; that is left to the caller.
SoundManager& SoundManager::Instance() {
  static std::recursive_mutex sync;
  static engine::Ref<SoundManager> instance;
  const std::scoped_lock lock(sync);
  if (!instance) {
    const engine::Ref<engine::Object> object = engine::Object::Create("SoundManager");
    instance = object->Add<SoundManager>();
    object->KeepAcrossScenes();
  }
  return *instance;
}

void SoundManager::OnCreated() {
  OptionsManager::OnOptionChanged().Add(this, "volumes", [this](auto, const auto&) { ApplyVolumes(); });
}
// An option can change before Init has run, so either source may still be empty.
void SoundManager::ApplyVolumes() {
  if (_uiMusicSource) {
    _uiMusicSource->SetVolume(OptionsManager::SoundVolumeMusic());
  }
  if (_uiEffectsSource) {
    _uiEffectsSource->SetVolume(OptionsManager::SoundVolumeEffect());
  }
}

// A source that was set beforehand is kept, and a second call makes no new ones but loads the
// configuration again.
void SoundManager::Init() {
  const auto make = [this](SourceRef& source, const char* name) {
    if (!source) {
      source = engine::Object::CreateChild(Owner(), name)->Add<engine::AudioSource>();
    }
  };
  make(_uiMusicSource, "UIMusicSource");
  make(_uiEffectsSource, "UIEffectsSource");
  ApplyVolumes();
  _gameSoundConfig = engine::Assets::Load<GameSoundSettingsObject>("Config/SoundConfiguration");
}

void SoundManager::PlayEffect(const SourceRef& source, const std::string& clipName, AudioPlayMode playMode,
                              float volumeScale) {
  Play(source, LoadByPathOrGetFromCache(clipName, DEFAULT_PATH), SoundType::Effect, playMode, volumeScale);
}
void SoundManager::PlayEffect(const SourceRef& source, const std::string& clipName, const std::string& path,
                              AudioPlayMode playMode) {
  Play(source, LoadByPathOrGetFromCache(clipName, path), SoundType::Effect, playMode, 1);
}
void SoundManager::PlayMusic(const SourceRef& source, const std::string& clipName, AudioPlayMode playMode) {
  Play(source, LoadByPathOrGetFromCache(clipName, DEFAULT_PATH), SoundType::Music, playMode, 1);
}
void SoundManager::PlayMusic(const SourceRef& source, const std::string& clipName, const std::string& path,
                             AudioPlayMode playMode) {
  Play(source, LoadByPathOrGetFromCache(clipName, path), SoundType::Music, playMode, 1);
}

// Path and name are joined with nothing between them: "Sounds/" and "Click" give the key
// "Sounds/Click". A failed load isn't stored, so the next request tries it again.
engine::Ref<AudioClip> SoundManager::LoadByPathOrGetFromCache(const std::string& clipName, std::string_view path) {
  const std::string key = std::string(path) + clipName;
  if (const auto known = _sounds.find(key); known != _sounds.end()) {
    return known->second;
  }
  const engine::Ref<AudioClip> clip = engine::Assets::Load<AudioClip>(key);
  if (clip) {
    _sounds[key] = clip;
  }
  return clip;
}

void SoundManager::Play(const SourceRef& source, const engine::Ref<AudioClip>& clip, SoundType type,
                        AudioPlayMode playMode, float volumeScale) {
  // Mute comes first, so a muted game logs no errors for missing sources or clips.
  if (OptionsManager::SoundIsMute()) {
    return;
  }
  if (!source) {
    Log::Error("[SoundManager.Play] The audio source is missing");
    return;
  }
  if (!clip) {
    Log::Error("[SoundManager.Play] The clip is missing");
    return;
  }
  // This is the volume of the source itself. volumeScale is handed to PlayOnce in addition, so a
  // loop doesn't use it.
  if (type != SoundType::None) {
    source->SetVolume(type == SoundType::Music ? OptionsManager::SoundVolumeMusic()
                                               : OptionsManager::SoundVolumeEffect());
  }
  if (!source->Owner().ActiveInHierarchy()) {
    return;
  }
  switch (playMode) {
    case AudioPlayMode::Play:
    case AudioPlayMode::PlayInEditor:
      source->PlayOnce(clip, volumeScale);
      break;
    case AudioPlayMode::PlayLoop:
      source->SetClip(clip);
      // A source that is playing already isn't started again, so repeated requests for a loop are
      // harmless to its loop setting.
      if (!source->IsPlaying()) {
        source->SetLoop(true);
        source->Play();
      }
      break;
    case AudioPlayMode::PlayStop:
      StopCurrentSound(source, true);
      source->PlayOnce(clip, volumeScale);
      break;
    case AudioPlayMode::Stop:
      StopCurrentSound(source, true);
      break;
  }
}

void SoundManager::PlayEventFromConfig(const SourceRef& source, BattleSoundEventType eventType, AudioPlayMode playMode,
                                       float volumeScale) {
  if (!_gameSoundConfig || !_gameSoundConfig->soundData.contains(eventType)) {
    Log::Error("sound type " + NameOf(eventType) + " does not exist");
    return;
  }
  const std::vector<std::string>& clips = _gameSoundConfig->soundData.at(eventType);
  // An event listed without clips stays silent on purpose of the data: no error, unlike an event
  // that isn't listed.
  if (clips.empty()) {
    return;
  }
  // The result is used as an index, so this relies on Range leaving out its upper end: three clips
  // give 0, 1 or 2.
  const int choice = clips.size() > 1 ? engine::Random::Range(0, static_cast<int>(clips.size())) : 0;
  PlayEffect(source, "BattleEventSounds/" + clips[static_cast<std::size_t>(choice)], playMode, volumeScale);
}
void SoundManager::StopCurrentSound(const SourceRef& source, bool currClipToNull) {
  if (source) {
    source->Stop();
    if (currClipToNull) {
      source->SetClip(nullptr);
    }
  }
}

BattleSoundEventType SoundManager::GetWalkSoundTypeByTag(std::string_view tag, bool leftLeg) {
  using Type = BattleSoundEventType;
  // An unknown tag falls back to the plain step. For "HitZoneWood" left is 15, and the right leg
  // gets 16, WalkRightWood; the enum must keep these pairs adjacent.
  const Type left = tag == "HitZoneMetal"   ? Type::WalkLeftMetal
                    : tag == "HitZoneWood"  ? Type::WalkLeftWood
                    : tag == "HitZoneGrass" ? Type::WalkLeftGrass
                                            : Type::WalkLeft;
  // Each right step follows its left one.
  return leftLeg ? left : static_cast<Type>(static_cast<int>(left) + 1);
}
