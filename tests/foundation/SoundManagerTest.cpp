/*
 * Plays sounds through the manager and checks what is really heard, at which volume, and what
 * stays on the source. The fixture listens to the audio system and notes the clip and volume of
 * each sound played, which the tests then take and compare. Later tests read the shipped sound
 * configuration itself, so a missing clip or one shared by events that must differ fails here and
 * not in a battle.
 */
#include "foundation/SoundManager.h"

#include "data/OptionsManager.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/text/Format.h"
#include "tests/support/Support.h"

namespace {

using engine::AudioSource;
using testing::ElementsAre;
using testing::IsEmpty;

// It is an EventTarget so that Hear can be added to the event for played sounds. Two tones of five
// seconds are written before Init, long enough to be still playing when a test looks at them.
class SoundManagerTest : public test::EngineTest, public engine::EventTarget {
 public:
  void Hear(AudioSource&, engine::AudioClip& clip, float volume) {
    Heard.push_back(Format("{0} {1:0.0}", clip.Name(), volume));
  }

 protected:
  SoundManagerTest() : Source(engine::Object::Create("speaker")->Add<AudioSource>()), Sounds(SoundManager::Instance()) {
    engine::Audio::OnPlayed().Add(this, &SoundManagerTest::Hear);
    WriteAsset("Sounds/Long.sound", "tone length=5 pitch=100 wave=sine");
    WriteAsset("Sounds/Other.sound", "tone length=5 pitch=200 wave=sine");
    Sounds.Init();
  }
  // Returns what was heard and empties the list, so that the next check sees new sounds only.
  std::vector<std::string> TakeHeard() { return std::exchange(Heard, {}); }

  engine::Ref<AudioSource> Source;
  SoundManager& Sounds;
  std::vector<std::string> Heard;
};

TEST_F(SoundManagerTest, PlaysWithThePlayersVolumes) {
  OptionsManager::SetSoundVolumeEffect(0.8f);
  OptionsManager::SetSoundVolumeMusic(0.2f);
  // A changed option reaches the source of the UI music at once, without a new sound being played.
  EXPECT_EQ(Sounds.UIMusicSource()->Volume(), 0.2f);
  // The given volume is multiplied by the player's: 0.5 * 0.8 = 0.4. The music below has no volume
  // of its own and gets the plain 0.2.
  Sounds.PlayEffect(Source, "Long", AudioPlayMode::Play, 0.5f);
  // The same clip sounds once a frame, so without this frame the second call for Long would not be
  // heard.
  Run();
  Sounds.PlayMusic(Source, "Long", "Sounds/");
  EXPECT_THAT(TakeHeard(), ElementsAre("Long 0.4", "Long 0.2"));

  // Nothing is played on an inactive object, yet the source still takes the volume for effects.
  Source->Owner().SetActive(false);
  Sounds.PlayEffect(Source, "Long");
  EXPECT_THAT(TakeHeard(), IsEmpty());
  EXPECT_EQ(Source->Volume(), 0.8f);
}

TEST_F(SoundManagerTest, ALoopGoesOnUntilItIsStopped) {
  Sounds.PlayMusic(Source, "Long", AudioPlayMode::PlayLoop);
  // Asking for the loop that already plays doesn't start it again, so callers may repeat the call.
  Sounds.PlayMusic(Source, "Long", AudioPlayMode::PlayLoop);
  EXPECT_EQ(TakeHeard().size(), 1u);
  // Six seconds are more than the clip's five, so it can only still play because it loops.
  RunSeconds(6);
  EXPECT_TRUE(Source->IsPlaying());
  Sounds.PlayMusic(Source, "Other", AudioPlayMode::PlayLoop);
  EXPECT_EQ(Source->Clip()->Name(), "Other");
  EXPECT_TRUE(Source->IsPlaying());
  // PlayStop takes the clip off the source, even though the call names Long while Other is
  // playing.
  Sounds.PlayEffect(Source, "Long", AudioPlayMode::PlayStop);
  EXPECT_FALSE(Source->Clip());
  Sounds.PlayMusic(Source, "Long", AudioPlayMode::PlayLoop);

  // While muted nothing has any effect, not even the end.
  OptionsManager::SetSoundIsMute(true);
  Sounds.PlayMusic(Source, "Long", AudioPlayMode::Stop);
  EXPECT_TRUE(Source->Clip());
  OptionsManager::SetSoundIsMute(false);
  Sounds.PlayMusic(Source, "Long", AudioPlayMode::Stop);
  EXPECT_FALSE(Source->Clip());
  EXPECT_FALSE(Source->IsPlaying());
}

TEST_F(SoundManagerTest, MissingThingsAreLogged) {
  Sounds.PlayEffect(nullptr, "Long");
  Sounds.PlayEffect(Source, "Nothing");
  EXPECT_EQ(TakeErrors().size(), 2u);
  // Once the file exists, the same name plays without an error: the earlier failure isn't
  // remembered.
  WriteAsset("Sounds/Nothing.sound", "tone length=1 pitch=100 wave=sine");
  Sounds.PlayEffect(Source, "Nothing");
  EXPECT_THAT(TakeErrors(), IsEmpty());
  // The cast makes a value without a sound entry; it must end in a logged error and not in an
  // exception.
  Sounds.PlayEventFromConfig(Source, static_cast<BattleSoundEventType>(5));
  EXPECT_THAT(TakeErrors(), ElementsAre("sound type 5 does not exist"));
}

TEST_F(SoundManagerTest, EveryEventOfABattleHasItsSounds) {
  // Going through the enum's own description means that a newly added event is checked without
  // touching this test.
  for (const auto& event : DescribeEnum(BattleSoundEventType{}).Members()) {
    Run();  // some share a clip, which sounds once a frame
    TakeHeard();
    Sounds.PlayEventFromConfig(Source, static_cast<BattleSoundEventType>(event.Value));
    EXPECT_EQ(Heard.size(), 1u) << event.Name;
  }
  // Also those that chance didn't choose.
  const auto config = engine::Assets::Load<GameSoundSettingsObject>("Config/SoundConfiguration");
  // An event can list several clips, of which one call plays one, so the loop above can't reach
  // them all.
  for (const auto& [event, clips] : config->soundData) {
    for (const std::string& clip : clips) {
      EXPECT_TRUE(engine::Assets::Load<engine::AudioClip>("Sounds/BattleEventSounds/" + clip)) << clip;
    }
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(SoundManagerTest, WhatAPlayerMustTellApartSharesNoSound) {
  using enum BattleSoundEventType;
  const auto sounds = engine::Assets::Load<GameSoundSettingsObject>("Config/SoundConfiguration")->soundData;
  // Events in one group must be told apart by ear. Different groups may share clips.
  for (const auto& group : std::vector<std::vector<BattleSoundEventType>>{
           {KillstreakIsReady, KillstreakUsedByTeammate, KillstreakUsedByEnemy, ShowMedal, Revival},
           {HitHealth, HitHealthThirdLook, HitEnemy, JuggerOrHeadHit, Headshot},
           {HitHalfHealth, HitHalfHealthThirdLook},
           {FirstLookDeath, ThirdLookDeath},
           {PlantingStarted, DefusingStarted, BombHasBeenPlanted, BombHasBeenDefused},
           {Smoke, ToxicSmokeAction, FireGrenadeAction},
           {TerroristsWin, CounterTerroristsWin},
           {MissionComplete, MissionFailed, MissionDraw}}) {
    std::vector<std::string> clips;
    for (const BattleSoundEventType event : group) {
      clips.insert(clips.end(), sounds.at(event).begin(), sounds.at(event).end());
    }
    // The set drops duplicates, so the sizes differ as soon as a clip appears twice in a group,
    // even within one event's own list.
    EXPECT_EQ(std::set(clips.begin(), clips.end()).size(), clips.size()) << NameOf(group[0]);
  }
}

TEST_F(SoundManagerTest, StepsSoundLikeTheirGround) {
  EXPECT_EQ(SoundManager::GetWalkSoundTypeByTag("HitZoneGrass", false), BattleSoundEventType::WalkRigthGrass);
  EXPECT_EQ(SoundManager::GetWalkSoundTypeByTag("HitZoneMetal", true), BattleSoundEventType::WalkLeftMetal);
  // The flag chooses the left foot. An empty tag or a ground without own steps falls back to the
  // plain sounds.
  EXPECT_EQ(SoundManager::GetWalkSoundTypeByTag("", true), BattleSoundEventType::WalkLeft);
  EXPECT_EQ(SoundManager::GetWalkSoundTypeByTag("HitZoneStone", false), BattleSoundEventType::WalkRight);
}

}  // namespace
