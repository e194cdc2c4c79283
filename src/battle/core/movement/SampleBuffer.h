#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "battle/core/BattleServerTimeManager.h"
#include "engine/math/Vectors.h"

// The last samples that the server has relayed for one thing, each with a Timestamp. They come in the order of time,
// and the clock may wrap among them.
template <class Sample>
class SampleBuffer {
 public:
  // The two samples around a time, and where between them it lies.
  struct Span {
    const Sample& Older;
    const Sample& Newer;
    float Share;
  };

  explicit SampleBuffer(std::size_t capacity) : _capacity(capacity) { _samples.reserve(capacity); }

  bool IsEmpty() const { return _samples.empty(); }
  int Count() const { return static_cast<int>(_samples.size()); }
  void Clear() { _samples.clear(); }
  // The oldest one makes room.
  void Push(const Sample& sample) {
    if (_samples.size() == _capacity) {
      _samples.erase(_samples.begin());
    }
    _samples.push_back(sample);
  }

  // Both need a sample.
  const Sample& Newest() const { return _samples.back(); }
  // No sample tells yet what came after this time.
  bool EndsBefore(std::int64_t time) const { return Since(Newest(), time) >= 0; }
  // Before the oldest sample the share is 0, and after the newest both are that one.
  Span Around(std::int64_t time) const {
    std::size_t older = _samples.size() - 1;
    while (older > 0 && Since(_samples[older], time) < 0) {
      --older;
    }
    const Sample& from = _samples[older];
    const Sample& to = _samples[std::min(older + 1, _samples.size() - 1)];
    const std::int64_t length = Since(from, to.Timestamp);
    const std::int64_t passed = std::max<std::int64_t>(Since(from, time), 0);
    return {from, to, length > 0 ? static_cast<float>(passed) / static_cast<float>(length) : 0};
  }

 private:
  static std::int64_t Since(const Sample& sample, std::int64_t time) {
    return BattleServerTimeManager::Since(sample.Timestamp, time);
  }

  std::size_t _capacity;
  std::vector<Sample> _samples;
};

// Each angle in degrees by itself, through 360 where that is shorter.
engine::Vec3 BlendAngles(const engine::Vec3& from, const engine::Vec3& to, float share);
