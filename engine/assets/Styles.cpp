/*
 * Looks up colours and styles by name in the sheets of the folder "Styles", which load as assets
 * through the loader registered here. Each lookup goes through the sheets anew. Check throws for a
 * sheet that exists but won't load, so it belongs before the first lookup.
 */
#include "engine/assets/Styles.h"

#include "engine/assets/Assets.h"
#include "engine/assets/KnownKeys.h"

namespace engine {

namespace {

class StyleSheet : public Asset {
 public:
  explicit StyleSheet(JsonNode content) : Content(std::move(content)) {}
  JsonNode Content;
};

const AssetLoader<StyleSheet> LOADER(".styles", [](const AssetFile& file) -> std::unique_ptr<Managed> {
  const JsonNode sheet = JsonNode::Parse(file.Bytes);
  ExpectOnly({"parts", "colours", "styles"}, sheet);
  return std::make_unique<StyleSheet>(sheet);
});

// The first sheet that has the name wins; without one the answer is a null node.
JsonNode Find(std::string_view kind, std::string_view name) {
  for (const Ref<StyleSheet>& sheet : Assets::LoadAll<StyleSheet>("Styles")) {
    if (sheet->Content[kind].Has(name)) {
      return sheet->Content[kind][name];
    }
  }
  return {};
}

}  // namespace

void Styles::Check() {
  for (const std::string& path : Assets::PathsIn("Styles")) {
    if (Assets::Read(path, ".styles") != nullptr && !Assets::Load<StyleSheet>(path)) {
      throw InvalidOperation("Nothing can be shown without " + path);
    }
  }
}

std::optional<Colour> Styles::FindColour(std::string_view text) {
  if (const std::size_t blank = text.find(' '); blank != std::string_view::npos && text.ends_with('%')) {
    // "Accent 40%" splits into "Accent" and " 40%". strtof skips the blank and stops at the
    // percent sign, so 40 / 100 gives an alpha of 0.4.
    const std::optional<Colour> colour = FindColour(text.substr(0, blank));
    const float alpha = std::strtof(std::string(text.substr(blank)).c_str(), nullptr) / 100;
    return colour ? std::optional(colour->WithAlpha(alpha)) : std::nullopt;
  }
  if (const std::optional<Colour> colour = Colour::FromHex(text)) {
    return colour;
  }
  // Hex was tried first, so a name that reads as hex never gets here. The value must be hex too:
  // one name can't stand for another.
  const JsonNode named = Find("colours", text);
  return named.IsText() ? Colour::FromHex(named.ToText()) : std::nullopt;
}

JsonNode Styles::FindStyle(std::string_view name) {
  return Find("styles", name);
}

std::vector<std::string> Styles::PartFolders() {
  std::vector<std::string> folders;
  for (const Ref<StyleSheet>& sheet : Assets::LoadAll<StyleSheet>("Styles")) {
    for (const JsonNode& folder : sheet->Content["parts"].Items()) {
      folders.push_back(folder.ToText());
    }
  }
  return folders;
}

}  // namespace engine
