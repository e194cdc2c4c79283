/*
 * Turns a text description into 16-bit samples. Synthesise parses each line that is neither blank
 * nor a comment into a Line and hands it to one Player, which renders the voice into _voice,
 * filters it, adds echoes and mixes it into _sum; Finish then squeezes _sum into the range of the
 * samples. A "loop" line has to come before the voices, because it fixes the length of _sum, and
 * later voices wrap round inside it. A ParseError from a line gets that line's number on its way
 * out.
 */
#include "engine/audio/Synth.h"

#include <charconv>
#include <string>

#include "engine/core/Error.h"
#include "engine/core/Random.h"
#include "engine/math/Scalars.h"

namespace engine {

namespace {

constexpr float LONGEST = 60;
// One list serves all kinds, so a setting that the kind doesn't read, such as beat on a noise,
// passes without an error.
constexpr std::string_view SETTINGS[] = {"length", "pitch",  "to",    "wave", "beat", "notes", "at",
                                         "gain",   "attack", "decay", "low",  "high", "echo"};

// One line: its kind, and its settings by name.
struct Line {
  std::string Kind;
  std::map<std::string, std::string> Settings;

  explicit Line(std::string_view text) {
    std::istringstream words{std::string(text)};
    words >> Kind;
    // The key outlives the single word, so a word without "=" joins the setting before it:
    // "notes=C4 E4" is stored as "C4 E4". A setting given twice keeps its last value.
    for (std::string word, key; words >> word;) {
      const std::size_t sign = word.find('=');
      if (sign != std::string::npos) {
        key = word.substr(0, sign);
        if (std::ranges::find(SETTINGS, key) == std::end(SETTINGS)) {
          throw ParseError("there is no setting " + key);
        }
        Settings[key] = word.substr(sign + 1);
      } else if (!key.empty()) {
        Settings[key] += ' ' + word;  // notes are several words
      } else {
        throw ParseError("a setting lacks its name");
      }
    }
  }

  bool Has(const char* key) const { return Settings.contains(key); }
  // The fallback stands in for an absent setting only; "gain=" with nothing behind it throws.
  float Get(const char* key, float fallback) const {
    const auto found = Settings.find(key);
    return found == Settings.end() ? fallback : Number(found->second);
  }
  std::string Text(const char* key, std::string fallback) const {
    const auto found = Settings.find(key);
    return found == Settings.end() ? fallback : found->second;
  }

  // The whole text has to be a number: "0.3s" stops at the "s" and throws.
  static float Number(std::string_view text) {
    float value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) {
      throw ParseError("a setting is no number");
    }
    return value;
  }
};

using Wave = float (*)(float phase);

// A wave takes a phase from 0 up to 1 for one full turn; the triangle climbs from -1 at 0 to 1 at
// 0.5 and falls back.
Wave FindWave(const std::string& name) {
  static const std::map<std::string, Wave> waves{
      {"sine", [](float phase) { return std::sin(2 * PI * phase); }},
      {"square", [](float phase) { return phase < 0.5f ? 0.6f : -0.6f; }},
      {"triangle", [](float phase) { return 1 - 4 * std::abs(phase - 0.5f); }},
      {"saw", [](float phase) { return 1.2f * phase - 0.6f; }},
  };
  const auto found = waves.find(name);
  if (found == waves.end()) {
    throw ParseError("a wave is none of sine, square, triangle and saw");
  }
  return found->second;
}

// How loud a sound is along its length.
struct Envelope {
  float Length;
  float Attack;
  float Decay;

  // The lower bound keeps attack=0 from dividing 0 by 0 at the first sample.
  Envelope(const Line& line, float length)
      : Length(length), Attack(std::max(line.Get("attack", 0.004f), 1e-4f)), Decay(line.Get("decay", 4)) {}
  // The smallest of three wins: the rise, the fade over the last 10 ms, and 1. With Length 0.3 and
  // Decay 4, time 0.295 gives 0.5 * exp(-1.18), about 0.15.
  float At(float time) const {
    return std::min({time / Attack, (Length - time) / 0.01f, 1.0f}) * std::exp(-Decay * time);
  }
};

// "C4", "F#3", "Bb5": hertz.
float Pitch(std::string_view note) {
  static constexpr std::array<int, 7> STEPS{9, 11, 0, 2, 4, 5, 7};  // A to G above C
  if (note.size() < 2 || note[0] < 'A' || note[0] > 'G') {
    throw ParseError("a note is unknown");
  }
  int key = STEPS[static_cast<std::size_t>(note[0] - 'A')];
  note.remove_prefix(1);
  // The size check left at least one character behind the letter. For "C#" nothing remains after
  // the sign, and Number throws.
  if (note[0] == '#' || note[0] == 'b') {
    key += note[0] == '#' ? 1 : -1;
    note.remove_prefix(1);
  }
  const float octave = Line::Number(note);
  // A4 has key 9 and octave 4, which gives 440. C4 has key 0: 440 * 2^-0.75, about 261.6.
  return 440 * std::exp2((static_cast<float>(key) - 9) / 12 + octave - 4);
}

class Player {
 public:
  // Noise is the same each time, but each sound has its own: the same one in two sounds would add up.
  Player(int rate, std::size_t seed) : _rate(static_cast<float>(rate)), _random(seed) {}

  void Play(const Line& line) {
    _voice.clear();
    if (line.Kind == "loop") {
      // Voices mixed before would not have been wrapped, so a loop is refused once _sum holds
      // samples.
      if (!_sum.empty()) {
        throw ParseError("a loop is not the first line");
      }
      _round = Count(line.Get("length", 1));
      _sum.resize(_round);
      return;
    }
    // A steady voice reads neither attack, decay nor "to"; a tune is never steady.
    const bool isSteady = _round > 0 && (line.Kind == "noise" || line.Kind == "tone") && !line.Has("length");
    if (isSteady) {
      PlaySteadily(line);
    } else if (line.Kind == "noise") {
      PlayNoise(line);
    } else if (line.Kind == "tone") {
      const float pitch = line.Get("pitch", 440);
      PlayTone(line, 0, line.Get("length", 0.2f), pitch, line.Get("to", pitch));
    } else if (line.Kind == "tune") {
      PlayTune(line);
    } else {
      throw ParseError("a voice is none of noise, tone and tune");
    }
    Filter(line.Get("low", 0), line.Get("high", 0));
    if (isSteady) {
      // The filters had settled by the second round.
      _voice.erase(_voice.begin(), _voice.begin() + static_cast<std::ptrdiff_t>(_round));
    }
    Echo(line.Get("echo", 0));
    const std::size_t start = Count(line.Get("at", 0));
    if (_round == 0) {
      _sum.resize(std::max(_sum.size(), start + _voice.size()));
    }
    const float gain = line.Get("gain", 0.5f);
    for (std::size_t i = 0; i < _voice.size(); ++i) {
      // In a loop of 88200 samples, a voice that starts at 66150 puts its sample 22050 at 0.
      // Without a loop _sum is long enough, and the remainder changes nothing.
      _sum[(start + i) % _sum.size()] += _voice[i] * gain;
    }
  }

  std::vector<std::int16_t> Finish() const {
    std::vector<std::int16_t> samples;
    samples.reserve(_sum.size());
    for (const float value : _sum) {
      // tanh stays within -1 and 1, so loud sums bend instead of overflowing: 0.5 becomes 14787,
      // and 3 becomes 31841.
      samples.push_back(static_cast<std::int16_t>(std::tanh(value) * 32000));
    }
    return samples;
  }

 private:
  std::size_t Count(float seconds) const {
    // Written as a negation so that NaN, which fails the comparisons, is refused too.
    if (!(seconds >= 0 && seconds <= LONGEST)) {
      throw ParseError("a time lies outside of 0 to 60 seconds");
    }
    return static_cast<std::size_t>(seconds * _rate);
  }

  float Noise() { return static_cast<float>(_random.Double()) * 2 - 1; }

  // Two equal rounds, which join without a seam: a tone makes whole waves.
  void PlaySteadily(const Line& line) {
    const Wave wave = line.Kind == "tone" ? FindWave(line.Text("wave", "sine")) : nullptr;
    // Cut to whole waves: pitch=100.7 in a round of 2 seconds makes 201 waves, so 100.5 Hz is
    // heard.
    const auto waves = static_cast<std::size_t>(line.Get("pitch", 440) * static_cast<float>(_round) / _rate);
    for (std::size_t i = 0; i < _round; ++i) {
      const std::size_t phase = i * waves % _round;
      _voice.push_back(wave != nullptr ? wave(static_cast<float>(phase) / static_cast<float>(_round)) : Noise());
    }
    // The second round is a copy and not new noise, so the filters meet the same samples twice.
    _voice.resize(2 * _round);
    std::copy_n(_voice.begin(), _round, _voice.begin() + static_cast<std::ptrdiff_t>(_round));
  }

  void PlayNoise(const Line& line) {
    const float length = line.Get("length", 0.3f);
    const Envelope envelope(line, length);
    _voice.resize(Count(length));
    for (std::size_t i = 0; i < _voice.size(); ++i) {
      _voice[i] = Noise() * envelope.At(static_cast<float>(i) / _rate);
    }
  }

  // Adds to what _voice already holds, so the notes of a chord lie over each other. A length of 0
  // never reaches the division by it.
  void PlayTone(const Line& line, float start, float length, float from, float to) {
    const Wave wave = FindWave(line.Text("wave", "sine"));
    const Envelope envelope(line, length);
    const std::size_t first = Count(start);
    const std::size_t count = Count(length);
    _voice.resize(std::max(_voice.size(), first + count));
    float phase = 0;
    for (std::size_t i = 0; i < count; ++i) {
      const float time = static_cast<float>(i) / _rate;
      _voice[first + i] += wave(phase) * envelope.At(time);
      // Summing up the phase keeps the wave unbroken while the pitch moves. From 900 to 300, half
      // the length is at 900 * (1/3)^0.5, about 520 Hz.
      phase += from * std::pow(to / from, time / length) / _rate;
      phase -= std::floor(phase);
    }
  }

  void PlayTune(const Line& line) {
    const float beat = line.Get("beat", 0.25f);
    float time = 0;
    std::istringstream notes(line.Text("notes", ""));
    for (std::string word; notes >> word;) {
      const std::size_t colon = word.find(':');
      // "G4:2" with beat=0.25 lasts 0.5 seconds; without a colon a word lasts one beat.
      const float length = beat * (colon == std::string::npos ? 1 : Line::Number(word.substr(colon + 1)));
      std::istringstream chord(word.substr(0, colon));
      for (std::string note; std::getline(chord, note, '+');) {
        if (note != "-") {
          PlayTone(line, time, length, Pitch(note), Pitch(note));
        }
      }
      // Moves on once per word, so the notes of a chord start together and "-" leaves silence.
      time += length;
    }
    // Rests at the end count, so that a tune can loop.
    _voice.resize(Count(time));
  }

  // One pole each: keeps what lies between both pitches.
  void Filter(float low, float high) {
    const auto share = [this](float pitch) { return 1 - std::exp(-2 * PI * pitch / _rate); };
    float kept = 0;
    float removed = 0;
    for (float& value : _voice) {
      // Here low is the upper bound: kept follows the slow part of the signal and replaces it.
      // Below, removed follows what lies under high and is taken away. At 44100 samples a second,
      // low=2500 gives a share of about 0.3; 0 skips a filter.
      if (low > 0) {
        value = kept += (value - kept) * share(low);
      }
      if (high > 0) {
        removed += (value - removed) * share(high);
        value -= removed;
      }
    }
  }

  void Echo(float seconds) {
    const std::size_t delay = Count(seconds);
    // With no delay each sample would be added to itself.
    if (delay == 0) {
      return;
    }
    _voice.resize(_voice.size() + 3 * delay);
    // Going forward, each sample reads one that already has its echo, so the repeats fade by 0.35,
    // 0.12 and 0.04 before the added room ends.
    for (std::size_t i = delay; i < _voice.size(); ++i) {
      _voice[i] += _voice[i - delay] * 0.35f;
    }
  }

  float _rate;
  Random::Generator _random;
  std::size_t _round = 0;  // samples of a sound that goes round
  std::vector<float> _voice;
  std::vector<float> _sum;
};

}  // namespace

std::vector<std::int16_t> Synthesise(std::string_view description, int rate) {
  // The seed comes from the whole text, so even an edited comment changes the noise.
  Player player(rate, std::hash<std::string_view>()(description));
  std::istringstream lines{std::string(description)};
  int number = 0;
  for (std::string text; std::getline(lines, text);) {
    ++number;
    // The space is part of the search, so that the sharp in "F#3" survives. A "#" at the very
    // start needs none.
    const std::size_t comment = text.find("# ");
    text.resize(std::min(comment, text.size()));
    if (text.find_first_not_of(" \t\r") == std::string::npos || text.starts_with('#')) {
      continue;
    }
    try {
      player.Play(Line(text));
    } catch (const ParseError& error) {
      throw ParseError("Line " + std::to_string(number) + ": " + error.Message());
    }
  }
  return player.Finish();
}

}  // namespace engine
