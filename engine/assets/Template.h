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
//
//   {"name": "Yes", "active": false, "tag": "BattleUnit", "layer": "Popups",
//    "position": [0, 1, 0], "rotation": [0, 90, 0], "scale": [1, 1, 1],
//    "components": [{"type": "GameUI.Popups.PromptPopup", "enabled": false, "fill": true, "fields": {
//        "_count": 5, "_type": "Prompt", "_offset": [1, 2], "_colour": "FF8000", "_mask": ["Default", "UI"],
//        "_title": {"ref": "Body/Title"}, "_icon": {"asset": "Gui/Icons/errorIcon"},
//        "OnClick": [{"ref": "..", "method": "Show", "value": 1}]}}],
//    "children": [{"name": "Body"}, {"name": "No", "template": "Gui/Button"}]}
//
// A "ref" is a path from the object that holds the field; ".." is the parent, a path with "/" in front starts at the
// template's root, or among the roots of a scene. The field's type picks the component there; "component" names one of
// several. A value of a call may also be a "ref" or an "asset" in braces. An object without a layer has its parent's.
// "template" makes the object from another file; what else stands in the node overrides it: components by their type,
// children by their name. A scene is {"roots": [...]}.
class TemplateReader {
 public:
  // Errors name the file, the object and the field. What can't be read is logged and left at its default.
  static std::unique_ptr<Object> ReadTemplate(std::string_view json, const std::string& file);
  // The roots of a scene file, inactive until a scene adopts them.
  static std::vector<std::unique_ptr<Object>> ReadScene(std::string_view json, const std::string& file);

  // A data asset: {"type": "SoundConfiguration", "fields": {...}}. Throws when there is no such class.
  static std::unique_ptr<DataAsset> ReadData(std::string_view json, const std::string& file);

  // The reference fields below an object that nothing fills, as "Body/Title PromptPopup._icon": tests of the content
  // compare them with what may be empty.
  static std::vector<std::string> EmptyReferences(const Object& root);

  // A component that wants more from its node than registered fields (a mesh from a few lines, a graph from a rule).
  // Called after the fields are set, with the component's whole node.
  class Extra {
   public:
    virtual ~Extra() = default;
    virtual void ReadExtra(const JsonNode& node) = 0;
  };

  // "fill": true. Gives each empty reference field a child of the right kind; the ui module installs it.
  using Filler = void (*)(Component& component);
  static void SetFiller(Filler filler);
};

}  // namespace engine
