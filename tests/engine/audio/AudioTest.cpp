/*
 * Drives audio sources with the engine's clock through Run and RunSeconds and checks when they
 * play, pause, loop and end, and which plays are reported to listeners. The fixture gives each
 * test one source on its own object, and the tests hand it clips and let time pass between checks.
 * One test lets SDL write its output to a file and reads that back. The last two turn descriptions
 * into samples and load the clips of the content folder.
 */
#include "engine/audio/Audio.h"

#include <SDL.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/assets/Assets.h"
#include "engine/audio/Synth.h"
#include "tests/support/Support.h"

using namespace engine;

namespace {

// No device is open: sounds must live just as long.
class AudioTest : public test::EngineTest {
 protected:
  static Ref<AudioClip> MakeClip(float seconds) {
    // With each sample at 1000 the clip has a length but no wave: half a second gives RATE / 2
    // samples.
    return AudioClip::Create(std::vector<std::int16_t>(static_cast<std::size_t>(seconds * AudioClip::RATE), 1000));
  }
  AudioTest() : _source(Object::Create("Speaker")->Add<AudioSource>()) {}

  Ref<AudioSource> _source;
};

TEST_F(AudioTest, PlaysAsLongAsItsClip) {
  _source->Play();
  EXPECT_FALSE(_source->IsPlaying()) << "there is no clip";
  _source->SetClip(MakeClip(0.5f));
  _source->Play();
  EXPECT_TRUE(_source->IsPlaying());
  // 0.48 s is just short of the clip's 0.5 s, and 0.48 + 0.06 = 0.54 s is just past it.
  RunSeconds(0.48f);
  EXPECT_TRUE(_source->IsPlaying());
  RunSeconds(0.06f);
  EXPECT_FALSE(_source->IsPlaying());

  // At double pitch the 0.5 s are over after 0.25 s, so 0.3 s must be enough.
  _source->SetPitch(2);
  _source->Play();
  RunSeconds(0.3f);
  EXPECT_FALSE(_source->IsPlaying());

  _source->Play();
  _source->SetClip(MakeClip(0.5f));
  EXPECT_FALSE(_source->IsPlaying()) << "the old one ends";
}

TEST_F(AudioTest, LoopEndsWithItsRound) {
  _source->SetClip(MakeClip(0.5f));
  _source->SetLoop(true);
  _source->Play();
  RunSeconds(1.2f);
  EXPECT_TRUE(_source->IsPlaying());
  // 1.2 s are two whole rounds of 0.5 s and 0.2 s of the third.
  EXPECT_NEAR(_source->Position(), 0.2f, 0.03f);
  // The round under way is still played to its end: the position goes from 0.2 to 0.4 s, then past
  // 0.5 s.
  _source->SetLoop(false);
  RunSeconds(0.2f);
  EXPECT_TRUE(_source->IsPlaying());
  RunSeconds(0.2f);
  EXPECT_FALSE(_source->IsPlaying());
}

TEST_F(AudioTest, PausesWithoutLosingAnything) {
  _source->SetClip(MakeClip(0.5f));
  _source->Play();
  RunSeconds(0.2f);
  _source->Pause();
  EXPECT_FALSE(_source->IsPlaying());
  // The second spent in pause must not count, so Play goes on at 0.2 s and not at the start.
  RunSeconds(1);
  _source->Play();
  EXPECT_NEAR(_source->Position(), 0.2f, 0.03f);

  Audio::PauseAll(true);
  RunSeconds(1);
  // Unlike Pause on the source, PauseAll leaves it counted as playing while its time stands still.
  // Afterwards 0.3 s are left, which the 0.4 s below use up.
  EXPECT_TRUE(_source->IsPlaying());
  Audio::PauseAll(false);
  RunSeconds(0.4f);
  EXPECT_FALSE(_source->IsPlaying());
}

TEST_F(AudioTest, TellsWhatPlaysAndHowLoud) {
  struct Ear : EventTarget {
    std::vector<std::pair<std::string, float>> Heard;
    void Hear(AudioSource&, AudioClip& clip, float volume) { Heard.emplace_back(clip.Name(), volume); }
  } ear;
  // As an EventTarget, ear takes its subscription with it when the test ends.
  Audio::OnPlayed().Add(&ear, &Ear::Hear);
  WriteAsset("Sounds/Step.sound", "noise length=0.1 low=900  # a soft one\n");
  Assets::SetRoots({Folder() + "content"});
  const Ref<AudioClip> step = Assets::Load<AudioClip>("Sounds/Step");
  ASSERT_TRUE(step);
  EXPECT_NEAR(step->Length(), 0.1f, 0.001f);
  _source->SetVolume(0.5f);
  // The volumes of source and call multiply: 0.5 * 0.5 = 0.25. The same clip again before the next
  // frame is not reported. After Run it is, with 0.5 * 1.
  _source->PlayOnce(step, 0.5f);
  _source->PlayOnce(step);  // the same once more
  Run();
  _source->PlayOnce(step);
  // A source on an inactive object plays nothing, so the last call adds no entry.
  _source->Owner().SetActive(false);
  _source->PlayOnce(step);
  EXPECT_THAT(ear.Heard, testing::ElementsAre(testing::Pair("Step", 0.25f), testing::Pair("Step", 0.5f)));
  EXPECT_FALSE(_source->IsPlaying());
}

TEST_F(AudioTest, IsHeardAgainAfterTheDeviceWasLost) {
  // This one writes down what would be heard.
  const std::string file = Folder() + "heard";
  // SDL looks at these variables when its audio starts, so they must be set before Audio::Open.
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
  // Waits until the file holds a byte other than zero. Silence is written too, as zeros, so the
  // size of the file would prove nothing.
  const auto awaitSound = [&file] {
    const auto isSound = [](char byte) { return byte != 0; };
    for (std::string heard; std::ranges::none_of(heard, isSound);) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      std::ifstream stream(file);
      heard.assign(std::istreambuf_iterator<char>(stream), {});
    }
  };
  ASSERT_TRUE(Audio::Open());
  _source->SetClip(MakeClip(1));
  _source->SetLoop(true);
  _source->Play();
  awaitSound();

  // Ends SDL's audio without telling the engine. With the old file gone, whatever is found
  // afterwards was written by a device opened anew. The loop keeps the source playing all the
  // while.
  SDL_AudioQuit();
  std::filesystem::remove(file);
  RunSeconds(5);
  awaitSound();
  Audio::Close();
}

TEST_F(AudioTest, SynthesisesNotesInTuneAndInTime) {
  // With beats of 0.5 s, A4 lasts one, the rest one and A5 two, together 2 s or 20000 samples.
  const std::vector<std::int16_t> samples = Synthesise("tune beat=0.5 decay=0 notes=A4 - A5:2", 10000);
  ASSERT_EQ(samples.size(), 20000u);
  // Counts the steps from below zero to zero or above, of which a plain wave has one in each
  // period.
  const auto crossings = [&](std::size_t from, std::size_t to) {
    int count = 0;
    for (std::size_t i = from + 1; i < to; ++i) {
      count += samples[i - 1] < 0 && samples[i] >= 0 ? 1 : 0;
    }
    return count;
  };
  // A4 is 440 Hz, so half a second has 220 periods. A5 is 880 Hz and sounds for a whole second.
  EXPECT_NEAR(crossings(0, 5000), 220, 1);
  EXPECT_EQ(crossings(5000, 10000), 0);
  EXPECT_NEAR(crossings(10000, 20000), 880, 1);

  // A misspelt key must fail like a bad value, or a typing error in a sound would go unnoticed.
  for (const char* bad : {"drum length=1", "noise length=x", "noise 5", "tune notes=H4", "noise length=1e9",
                          "tone length=1 wave=round", "noise length=-1", "noise lenght=1"}) {
    EXPECT_THROW(Synthesise(bad, 10000), ParseError) << bad;
  }
}

TEST_F(AudioTest, SoundsOfTheGameCanBeHeard) {
  Assets::SetRoots({"content"});
  for (const char* folder : {"Sounds", "Sounds/BattleEventSounds", "Sounds/UI Sounds"}) {
    const std::vector<std::string> paths = Assets::PathsIn(folder);
    EXPECT_FALSE(paths.empty()) << folder;
    for (const std::string& path : paths) {
      const Ref<AudioClip> clip = Assets::Load<AudioClip>(path);
      ASSERT_TRUE(clip) << path;
      // The distance between lowest and highest shows that there is a wave. A constant level,
      // however high, would give 0.
      const auto [lowest, highest] = std::minmax_element(clip->Samples()->begin(), clip->Samples()->end());
      EXPECT_GT(*highest - *lowest, 3000) << path;
    }
  }
}

}  // namespace
