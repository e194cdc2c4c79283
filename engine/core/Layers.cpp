/*
 * Keeps the names of layers 0 to 31 in one array; setting a name outside that range throws, while
 * reading one gives an empty string.
 */
#include "engine/core/Layers.h"

#include <array>

#include "engine/core/Error.h"

namespace engine {

namespace {
std::array<std::string, 32>& Names() {
  static std::array<std::string, 32> names;
  return names;
}
}  // namespace

void Layers::SetName(int layer, std::string name) {
  if (layer < 0 || layer >= 32) {
    throw OutOfRange("There is no layer " + std::to_string(layer));
  }
  Names()[static_cast<std::size_t>(layer)] = std::move(name);
}

const std::string& Layers::NameOf(int layer) {
  static const std::string none;
  return layer < 0 || layer >= 32 ? none : Names()[static_cast<std::size_t>(layer)];
}

std::optional<int> Layers::Find(std::string_view name) {
  for (int layer = 0; layer < 32; ++layer) {
    // Without the first check an empty text would match the first unnamed layer.
    if (!name.empty() && NameOf(layer) == name) {
      return layer;
    }
  }
  return std::nullopt;
}

}  // namespace engine
