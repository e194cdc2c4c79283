#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/audio/AudioSource.h"

NAMED_ENUM(SoundType, None, Effect, Music)

// How a sound is played: once over what plays, as the source's looping clip, once in place of what plays, or not at
// all.
NAMED_ENUM(AudioPlayMode, Play, PlayInEditor, PlayLoop, PlayStop, Stop)

NAMED_ENUM(BattleSoundEventType, MissionComplete = 1, MissionFailed, MissionDraw, HitFullHealth = 6, HitHalfHealth,
           WalkLeft = 11, WalkRight, WalkLeftMetal, WalkRightMetal, WalkLeftWood, WalkRightWood, WalkLeftGrass,
           WalkRigthGrass, JumpLanding, BulletFlyBy = 26, HitHealth, HitEnemy, HitHealthThirdLook,
           HitFullHealthThirdLook, HitHalfHealthThirdLook, FirstLookDeath, ThirdLookDeath, UseSyringe,
           UseWalkieTalkie_1, UseWalkieTalkie_2, Revival, KillstreakUsedByTeammate, KillstreakUsedByEnemy,
           KillstreakIsReady, ShowMedal, BattleEndingCountdown, BombHasBeenDefused, BombHasBeenPlanted,
           CounterTerroristsWin, TerroristsWin, Headshot, FirstBlood, ThrowingExplosiveGrenade, Smoke = 52,
           PlantingStarted, DefusingStarted, JuggerOrHeadHit, FireGrenadeSuppressedBySmoke, ThrowingFireGrenade,
           ThrowingFlashbangGrenade, ThrowingSmokeGrenade, FireGrenadeAction, FireGrenadeFinishing, ToxicSmokeStarting,
           ToxicSmokeAction, ThrowingToxicGrenade)

// Which clips, below "Sounds/BattleEventSounds/", an event of a battle chooses from.
class GameSoundSettingsObject : public engine::DataAsset {
 public:
  engine::OrderedMap<BattleSoundEventType, std::vector<std::string>> soundData;

  COMPONENT(GameSoundSettingsObject, engine::DataAsset)
  FIELDS(soundData)
};

// Plays all sounds of the game, with the player's volumes: on the sources of the interface, or on that of a caller.
class SoundManager : public engine::Component {
  using SourceRef = engine::Ref<engine::AudioSource>;

 public:
  static constexpr std::string_view DEFAULT_PATH = "Sounds/";

  static SoundManager& Instance();

  // Makes the interface's sources and loads the sounds of battle events.
  void Init();
  const SourceRef& UIMusicSource() const { return _uiMusicSource; }
  void SetUIMusicSource(const SourceRef& source) { _uiMusicSource = source; }
  const SourceRef& UIEffectsSource() const { return _uiEffectsSource; }
  void SetUIEffectsSource(const SourceRef& source) { _uiEffectsSource = source; }

  // From "Sounds/", or from another folder whose name ends with a slash.
  void PlayEffect(const SourceRef& source, const std::string& clipName, AudioPlayMode playMode = AudioPlayMode::Play,
                  float volumeScale = 1);
  void PlayEffect(const SourceRef& source, const std::string& clipName, const std::string& path,
                  AudioPlayMode playMode = AudioPlayMode::Play);
  void PlayMusic(const SourceRef& source, const std::string& clipName, AudioPlayMode playMode = AudioPlayMode::Play);
  void PlayMusic(const SourceRef& source, const std::string& clipName, const std::string& path,
                 AudioPlayMode playMode = AudioPlayMode::Play);
  // One of the event's clips, by chance.
  void PlayEventFromConfig(const SourceRef& source, BattleSoundEventType eventType,
                           AudioPlayMode playMode = AudioPlayMode::Play, float volumeScale = 1);
  void StopCurrentSound(const SourceRef& source, bool currClipToNull = false);

  // The footstep on a surface with this tag.
  static BattleSoundEventType GetWalkSoundTypeByTag(std::string_view tag, bool leftLeg);

 protected:
  void OnCreated() override;

 private:
  void Play(const SourceRef& source, const engine::Ref<engine::AudioClip>& clip, SoundType type, AudioPlayMode playMode,
            float volumeScale);
  engine::Ref<engine::AudioClip> LoadByPathOrGetFromCache(const std::string& clipName, std::string_view path);
  void ApplyVolumes();

  std::unordered_map<std::string, engine::Ref<engine::AudioClip>> _sounds;
  SourceRef _uiMusicSource;
  SourceRef _uiEffectsSource;
  engine::Ref<GameSoundSettingsObject> _gameSoundConfig;

  COMPONENT(SoundManager, engine::Component)
  FIELDS()
};
