/*
 * Converts colours between float parts, packed numbers and hex text, and blends them. Hex output
 * goes through Packed, so its clamping and rounding apply there too.
 */
#include "engine/math/Colour.h"

#include "engine/math/Scalars.h"
#include "engine/text/Encoding.h"

namespace engine {

std::optional<Colour> Colour::FromHex(std::string_view text) {
  // Without the engine:: the name would find this member function instead.
  const std::optional<std::string> bytes = engine::FromHex(text);
  if (!bytes || (bytes->size() != 3 && bytes->size() != 4)) {
    return std::nullopt;
  }
  const auto part = [&](std::size_t i) { return static_cast<unsigned char>((*bytes)[i]); };
  return FromBytes(part(0), part(1), part(2), bytes->size() == 4 ? part(3) : 255);
}

std::uint32_t Colour::Packed() const {
  const auto part = [](float value, int shift) {
    // Clamping keeps a part within its 8 bits, so it can't spill into the next one: 1.5 gives 255.
    return static_cast<std::uint32_t>(RoundToInt(Clamp01(value) * 255)) << shift;
  };
  return part(r, 0) | part(g, 8) | part(b, 16) | part(a, 24);
}

Colour Colour::FromPacked(std::uint32_t packed) {
  // Shifts first, then masks: 0x80FF40 with shift 8 gives 0x80FF, then 255.
  const auto part = [packed](int shift) { return static_cast<int>(packed >> shift & 255); };
  return FromBytes(part(0), part(8), part(16), part(24));
}

std::string Colour::HexRgba() const {
  const std::uint32_t packed = Packed();
  std::string bytes;
  for (const int shift : {0, 8, 16, 24}) {
    bytes += static_cast<char>(packed >> shift & 255);
  }
  return ToHex(bytes);
}

std::string Colour::HexRgb() const {
  return HexRgba().substr(0, 6);
}

Colour Lerp(const Colour& a, const Colour& b, float factor) {
  return a + (b - a) * Clamp01(factor);
}

}  // namespace engine
