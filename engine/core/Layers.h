#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/reflect/Fields.h"

namespace engine {

// The names of the 32 layers. The game sets them at its start; templates and masks use them.
class Layers {
 public:
  static void SetName(int layer, std::string name);
  // "" for a layer without one.
  static const std::string& NameOf(int layer);
  static std::optional<int> Find(std::string_view name);
};

// A set of layers: bit n = layer n. Templates write it as a name, a list of names, or the number.
struct LayerMask {
  std::uint32_t Bits = 0;
  FIELDS(Bits)

  constexpr LayerMask() = default;
  constexpr LayerMask(std::uint32_t bits) : Bits(bits) {}
  constexpr operator std::uint32_t() const { return Bits; }
  constexpr bool Has(int layer) const { return (Bits >> layer & 1) != 0; }
};

}  // namespace engine
