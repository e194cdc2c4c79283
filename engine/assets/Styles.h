#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/json/Node.h"
#include "engine/math/Colour.h"

namespace engine {

// The names that all templates share. They stand in the files "Styles/*.styles":
//
//   {"parts": ["Gui/Parts"], "colours": {"Accent": "F5A623"}, "styles": {"Title": {"Label.FontSize": 30}}}
class Styles {
 public:
  // Throws when a file of them is broken: each template would complain of each name in it.
  static void Check();
  // "RRGGBB", "RRGGBBAA" or a name; "Accent 40%" sets the alpha.
  static std::optional<Colour> FindColour(std::string_view text);
  // The keys that the style stands for; null for an unknown name.
  static JsonNode FindStyle(std::string_view name);
  // Those whose parts every template knows.
  static std::vector<std::string> PartFolders();
};

}  // namespace engine
