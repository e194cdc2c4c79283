#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Scene.h"
#include "engine/json/Node.h"

namespace engine {

// Reads templates and scenes: object trees with their components, fields and references, written in JSON.
// content/README.md tells the notation.
class TemplateReader {
 public:
  // Errors name the file, the object and the field. What can't be read is logged and left at its default.
  static std::unique_ptr<Object> ReadTemplate(std::string_view json, const std::string& file,
                                              const std::string& path = {});
  // The roots of a scene file, inactive until a scene adopts them.
  static std::vector<std::unique_ptr<Object>> ReadScene(std::string_view json, const std::string& file);

  // A data asset: {"type": "SoundConfiguration", "fields": {...}}. Throws when there is no such class.
  static std::unique_ptr<DataAsset> ReadData(std::string_view json, const std::string& file);

  // A reference that nothing fills; inside of records its field is "_rows.icon".
  struct EmptyReference {
    const Component* Holder;
    std::string Field;
  };
  // Those on and below an object: tests of the content compare them with what may be empty.
  static std::vector<EmptyReference> EmptyReferences(const Object& root);

  // A component that wants more from its node than registered fields (a mesh from a few lines, a graph from a rule).
  // Called after the fields are set, with the component's whole node.
  class Extra {
   public:
    virtual ~Extra() = default;
    virtual void ReadExtra(const JsonNode& node) = 0;
  };
};

}  // namespace engine
