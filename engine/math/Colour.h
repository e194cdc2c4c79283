#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/reflect/Fields.h"

namespace engine {

// Parts of 0 to 1; brighter ones are allowed until the colour is packed.
struct Colour {
  float r = 0;
  float g = 0;
  float b = 0;
  float a = 0;
  FIELDS(r, g, b, a)

  constexpr Colour() = default;
  constexpr Colour(float pr, float pg, float pb, float pa = 1) : r(pr), g(pg), b(pb), a(pa) {}

  static constexpr Colour White() { return {1, 1, 1}; }
  static constexpr Colour Black() { return {0, 0, 0}; }
  static constexpr Colour Clear() { return {}; }
  static constexpr Colour FromBytes(int r, int g, int b, int a = 255) {
    return {static_cast<float>(r) / 255, static_cast<float>(g) / 255, static_cast<float>(b) / 255,
            static_cast<float>(a) / 255};
  }
  // "RRGGBB" or "RRGGBBAA", in either case; nothing for any other text.
  static std::optional<Colour> FromHex(std::string_view text);

  // A byte for each part, as vertices and pictures hold them: 0xAABBGGRR.
  std::uint32_t Packed() const;
  static Colour FromPacked(std::uint32_t packed);
  // "RRGGBB" and "RRGGBBAA".
  std::string HexRgb() const;
  std::string HexRgba() const;

  constexpr Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  constexpr Colour operator+(const Colour& o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
  constexpr Colour operator-(const Colour& o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
  constexpr Colour operator*(const Colour& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  constexpr Colour operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
  constexpr bool operator==(const Colour& o) const {
    const Colour d = *this - o;
    return d.r * d.r + d.g * d.g + d.b * d.b + d.a * d.a < 1e-10f;
  }
};

// The factor is clamped to 0..1.
Colour Lerp(const Colour& a, const Colour& b, float factor);

}  // namespace engine
