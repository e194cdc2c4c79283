/*
 * Mixes playing sources straight into a buffer and measures what comes out: the peak, the largest
 * step between neighbouring samples and the loudness. Each call of Hear carries the mixer on by
 * that many seconds, so the tests take turns between changing a source and hearing a stretch.
 * Sources go on from one call to the next. That is why some stretches are heard and thrown away:
 * they let a change pass before the next measurement.
 */
#include "engine/assets/Assets.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Synth.h"
#include "engine/audio/Voice.h"
#include "engine/math/Scalars.h"
#include "tests/support/Support.h"

using namespace engine;

namespace {

using Samples = std::vector<std::int16_t>;

// What would reach the ears, without a device.
class MixerTest : public test::EngineTest {
 protected:
  MixerTest() { Mixer::Test::Use(); }

  static Ref<AudioSource> Play(const Ref<AudioClip>& clip, bool loops = false) {
    const Ref<AudioSource> source = Object::Create("Speaker")->Add<AudioSource>();
    source->SetClip(clip);
    source->SetLoop(loops);
    source->Play();
    return source;
  }
  static Ref<AudioClip> Clip(const std::string& description) {
    return AudioClip::Create(Synthesise(description, AudioClip::RATE));
  }
  // The left ear.
  static Samples Hear(float seconds) {
    // Left and right samples alternate, so the buffer holds two for each moment, while Mix is
    // given the number of pairs.
    Samples both(static_cast<std::size_t>(seconds * AudioClip::RATE) * 2);
    Mixer::Mix(both.data(), static_cast<int>(both.size() / 2), AudioClip::RATE);
    Samples left;
    for (std::size_t i = 0; i < both.size(); i += 2) {
      left.push_back(both[i]);
    }
    return left;
  }
  static int Peak(const Samples& samples) {
    // The projection compares sizes without their sign, but what is found is the sample itself, so
    // a negative peak needs abs once more. There must be at least one sample.
    return std::abs(*std::ranges::max_element(samples, {}, [](int sample) { return std::abs(sample); }));
  }
  // A click is a jump between two neighbours, which the peak alone would not show. Fewer than two
  // samples give 0.
  static int LargestStep(const Samples& samples) {
    int largest = 0;
    for (std::size_t i = 1; i < samples.size(); ++i) {
      largest = std::max(largest, std::abs(samples[i] - samples[i - 1]));
    }
    return largest;
  }
  // The root of the mean square. The span must not be empty, as the sum is divided by its size.
  static float Loudness(std::span<const std::int16_t> samples) {
    double sum = 0;
    for (const double sample : samples) {
      sum += sample * sample;
    }
    return static_cast<float>(std::sqrt(sum / static_cast<double>(samples.size())));
  }
};

TEST_F(MixerTest, TurnsDownWhatIsTooLoudAndCutsNothingOff) {
  const Ref<AudioClip> tone = Clip("tone length=1 pitch=300 decay=0 gain=0.5");
  Play(tone);
  const int alone = Peak(*tone->Samples());
  EXPECT_NEAR(Peak(Hear(0.5f)), alone, 2) << "one sound stays as it is";

  // Together with what is left of the first tone, these add up to far more than 16 bits can hold,
  // so the mixer has to turn them down.
  for (const char* pitch : {"200", "310", "450", "520", "640", "710"}) {
    Play(Clip(std::string("tone length=3 decay=0 gain=0.9 pitch=") + pitch));
  }
  // The start of the six tones is heard but not judged.
  Hear(0.05f);
  const Samples loud = Hear(2);
  EXPECT_GT(Peak(loud), 25000);
  EXPECT_LT(Peak(loud), 32767);
  // What is cut off has flat tops.
  int longest = 0;
  // Counts how often in a row a sample above 20000 equals the one before. The round top of a wave
  // may repeat a value once or twice, which still passes; three repeats, that is four equal
  // samples, fail.
  for (std::size_t i = 0, run = 0; i < loud.size(); ++i) {
    run = i > 0 && std::abs(loud[i]) > 20000 && loud[i] == loud[i - 1] ? run + 1 : 0;
    longest = std::max(longest, static_cast<int>(run));
  }
  EXPECT_LT(longest, 3);
}

TEST_F(MixerTest, CopiesOfOneSoundDontAddUpWaveByWave) {
  const Ref<AudioClip> splinter = Clip("noise length=0.09 gain=0.1 decay=45 attack=0.001");
  Play(splinter);
  const int one = Peak(Hear(0.2f));
  // The first splinter of 0.09 s is over by now. Eight copies in step would reach 8 times its
  // peak, whereas unrelated noises add up to about the root of 8, or 2.8 times.
  for (int pellet = 0; pellet < 8; ++pellet) {
    Play(splinter);
  }
  EXPECT_LT(Peak(Hear(0.3f)), 3 * one);
}

TEST_F(MixerTest, NothingClicksWhenItStopsPausesOrGetsQuiet) {
  const Ref<AudioSource> source = Play(Clip("loop length=0.1\ntone pitch=200 gain=0.5"), true);
  // 0.2 s are two rounds of the loop, so its seam is part of this measure, and the later stretches
  // are compared with it.
  const int smooth = LargestStep(Hear(0.2f));
  EXPECT_LT(smooth, 1000) << "the loop has a seam";
  // A volume that changed at once would make the wave jump. It has to glide, so that no step grows
  // by more than 2.
  source->SetVolume(0.1f);
  EXPECT_LE(LargestStep(Hear(0.1f)), smooth + 2);
  source->SetVolume(1);
  // Lets the volume come back up first, so that the next stretch shows the pause alone.
  Hear(0.1f);
  source->Pause();
  // The sound may fade during the first 0.1 s after the pause, but the stretch after it must be
  // all zeros.
  EXPECT_LE(LargestStep(Hear(0.1f)), smooth + 2);
  EXPECT_EQ(Peak(Hear(0.1f)), 0);
  source->Play();
  EXPECT_LE(LargestStep(Hear(0.1f)), smooth + 2);
  source->Stop();
  EXPECT_LE(LargestStep(Hear(0.1f)), smooth + 2);
  EXPECT_EQ(Peak(Hear(0.1f)), 0);
}

// Each goes on for seconds, and must neither pulse nor show where its end meets its beginning.
TEST_F(MixerTest, WhatLastsIsLevelAndHasNoSeam) {
  Assets::SetRoots({"content"});
  for (const char* path : {"Sounds/Ringing", "Sounds/Units/Motor", "Sounds/Units/Rotor",
                           "Sounds/BattleEventSounds/Fire", "Sounds/BattleEventSounds/Gas"}) {
    const Ref<AudioClip> clip = Assets::Load<AudioClip>(path);
    const Samples& samples = *clip->Samples();
    // These two samples become neighbours when the clip starts over. Their step may be no larger
    // than the largest within the clip.
    const Samples seam{samples.back(), samples.front()};
    EXPECT_LE(LargestStep(seam), LargestStep(samples)) << path;

    const Ref<AudioSource> source = Play(clip, true);
    const Samples heard = Hear(4);
    source->Stop();
    // Lets the stopped sound fade out, or it would be mixed into the measurement of the next path.
    Hear(0.1f);
    constexpr std::size_t WINDOW = AudioClip::RATE / 6;
    // Least and most so far. They start the wrong way round, so that the first window replaces
    // both.
    std::pair range(1e9f, 0.0f);
    // Each window starts a quarter of its length after the last, so they overlap and a short dip
    // is not split between two of them.
    for (std::size_t i = 0; i + WINDOW <= heard.size(); i += WINDOW / 4) {
      const float loudness = Loudness(std::span(heard).subspan(i, WINDOW));
      range = {std::min(range.first, loudness), std::max(range.second, loudness)};
    }
    // If the quietest window measures 1000, the loudest must stay below 1500.
    EXPECT_LT(range.second, 1.5f * range.first) << path;
  }
}

// The speaker of a phone plays next to nothing below 500 Hz.
TEST_F(MixerTest, WarningsAreLouderThanPraiseAlsoOnAPhone) {
  Assets::SetRoots({"content"});
  const auto loudness = [](const std::string& name) {
    // A copy, since the filter below overwrites the samples.
    Samples samples = *Assets::Load<AudioClip>("Sounds/BattleEventSounds/" + name)->Samples();
    // Bass follows the slow part of the wave, and taking it away leaves the fast part. A second
    // pass over the result weakens the low tones further.
    for (int filter = 0; filter < 2; ++filter) {
      float bass = 0;
      for (std::int16_t& sample : samples) {
        // The factor is the limit of 500 Hz as an angle per sample: the larger it is, the faster
        // bass follows.
        bass += (sample - bass) * 500 * 2 * PI / AudioClip::RATE;
        // The difference can leave the range of 16 bits, so it is limited before the cast.
        sample = static_cast<std::int16_t>(std::clamp(sample - bass, -32767.0f, 32767.0f));
      }
    }
    constexpr std::size_t WINDOW = AudioClip::RATE / 10;
    float loudest = 0;
    // The loudest tenth of a second counts, so silence around a short sound does not lower its
    // result. Samples shorter than one window give 0.
    for (std::size_t i = 0; i + WINDOW <= samples.size(); i += WINDOW / 4) {
      loudest = std::max(loudest, Loudness(std::span(samples).subspan(i, WINDOW)));
    }
    return loudest;
  };
  for (const char* warning : {"Alarm", "BombPlanted", "Countdown", "HurtBadly"}) {
    for (const char* other : {"Medal", "Ready", "Radio", "Revival"}) {
      EXPECT_GT(loudness(warning), loudness(other)) << warning << ", " << other;
    }
  }
}

}  // namespace
