#pragma once

#include <random>

#include "engine/realtime/Wire.h"

namespace engine {

// Damages messages in the ways that find faults in decoders. The same seed damages in the same way.
class Mutator {
 public:
  explicit Mutator(unsigned seed) : _random(seed) {}

  // From 0 up to, but not including, the limit.
  std::size_t Below(std::size_t limit) { return _random() % limit; }
  bool OneIn(std::size_t count) { return Below(count) == 0; }

  Bytes Noise(std::size_t longest) {
    Bytes bytes(Below(longest + 1));
    for (std::uint8_t& byte : bytes) {
      byte = static_cast<std::uint8_t>(_random());
    }
    return bytes;
  }

  // Leaves the first bytes as they are.
  Bytes Mutate(Bytes bytes, std::size_t kept = 0) {
    for (std::size_t changes = 1 + Below(4); changes > 0 && bytes.size() > kept; --changes) {
      const std::size_t at = kept + Below(bytes.size() - kept);
      const auto place = bytes.begin() + static_cast<std::ptrdiff_t>(at);
      const auto some = static_cast<std::ptrdiff_t>(1 + Below(std::min<std::size_t>(bytes.size() - at, 16)));
      switch (Below(7)) {
        case 0:
          *place ^= static_cast<std::uint8_t>(1u << Below(8));
          break;
        case 1: {  // the edges of numbers, lengths and type codes
          constexpr std::uint8_t EDGES[] = {0, 1, 2, 8, 9, 15, 16, 17, 0x7F, 0x80, 0xFE, 0xFF};
          *place = EDGES[Below(std::size(EDGES))];
          break;
        }
        case 2:
          *place = static_cast<std::uint8_t>(_random());
          break;
        case 3:
          bytes.erase(place, place + some);
          break;
        case 4: {
          const Bytes copy(place, place + some);
          bytes.insert(bytes.begin() + static_cast<std::ptrdiff_t>(kept + Below(bytes.size() - kept)), copy.begin(),
                       copy.end());
          break;
        }
        case 5: {
          const Bytes noise = Noise(8);
          bytes.insert(place, noise.begin(), noise.end());
          break;
        }
        default:
          bytes.resize(at);
      }
    }
    return bytes;
  }

 private:
  std::mt19937 _random;
};

}  // namespace engine
