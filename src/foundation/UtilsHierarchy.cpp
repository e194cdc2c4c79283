/*
 * Walks object trees to find, delete, relabel and describe objects, and builds levels of detail
 * from renderer names. The searches take a name test, and the forms with a part of a name wrap it
 * in one through HoldsPart. Paths are built upwards from the object, everything else downwards
 * from a root by recursion or a search of the descendants. CreateLODGroup rests on a chain:
 * IdentifyLODName cuts the name, ParseNameIntoLODIndex reads the number, and GetLODsMapping groups
 * the renderers by it.
 */
#include "engine/core/App.h"
#include "engine/render/LodGroup.h"
#include "engine/text/Numbers.h"
#include "engine/text/Regex.h"
#include "engine/text/Texts.h"
#include "engine/text/Unicode.h"
#include "foundation/Utils.h"

namespace Vexil {

using ObjectRef = engine::Ref<engine::Object>;
using RendererRef = engine::Ref<engine::Renderer>;

bool Utils::ChangeGameObjectActiveState(const ObjectRef& object, bool state) {
  // The test for none comes first, since the state is read from the object.
  if (!object || object->ActiveSelf() == state) {
    return false;
  }
  object->SetActive(state);
  return true;
}
bool Utils::ChangeComponentEnableState(const engine::Ref<engine::Component>& component, bool state) {
  if (!component || component->Enabled() == state) {
    return false;
  }
  component->SetEnabled(state);
  return true;
}
bool Utils::IsComponentAlive(const engine::Ref<engine::Component>& component) {
  return component && component->HasOwner();
}

namespace {
std::function<bool(const std::string&)> HoldsPart(std::string_view part) {
  // The part is copied into the function object, which therefore doesn't depend on the caller's
  // text staying alive.
  return [part = std::string(part)](const std::string& name) { return engine::Contains(name, part); };
}
}  // namespace

ObjectRef Utils::FindTransformRecursively(const ObjectRef& root, const NameTest& fits) {
  // The root must exist. A fit here ends the search, so an object wins over its descendants, and
  // an earlier branch over a later one.
  if (fits(root->Name())) {
    return root;
  }
  for (int i = 0; i < root->ChildCount(); ++i) {
    if (const ObjectRef found = FindTransformRecursively(root->Child(i), fits)) {
      return found;
    }
  }
  return {};
}
ObjectRef Utils::FindTransformRecursively(const ObjectRef& root, std::string_view namePart) {
  return FindTransformRecursively(root, HoldsPart(namePart));
}
Utils::Objects Utils::FindTransformChilds(const ObjectRef& root, const NameTest& fits) {
  Objects found;
  for (int i = 0; i < root->ChildCount(); ++i) {
    const ObjectRef child = root->Child(i);
    if (fits(child->Name())) {
      found.push_back(child);
    }
    // The search goes on below a child whether or not it fits, so fitting objects inside fitting
    // ones are found too.
    const Objects below = FindTransformChilds(child, fits);
    found.insert(found.end(), below.begin(), below.end());
  }
  return found;
}
std::vector<RendererRef> Utils::FindRenderers(const ObjectRef& root, std::string_view namePart) {
  std::vector<RendererRef> found = root->GetAllInDescendants<engine::Renderer>(true);
  std::erase_if(found, [&](const RendererRef& renderer) { return !engine::Contains(renderer->Name(), namePart); });
  return found;
}
bool Utils::isTransformContainChildWithName(const ObjectRef& object, std::string_view name) {
  for (int i = 0; i < object->ChildCount(); ++i) {
    if (object->Child(i)->Name() == name) {
      return true;
    }
  }
  return false;
}
ObjectRef Utils::MoveUpWhile(const ObjectRef& object, std::string_view parentName) {
  ObjectRef found = object;
  // Going past the topmost object leaves none, which ends the loop and is the answer when no name
  // matches.
  while (found && found->Name() != parentName) {
    found = found->Parent();
  }
  return found;
}

void Utils::DeleteChildsWithNameContainRecursive(const ObjectRef& root, std::string_view namePart) {
  if (!root) {
    return;
  }
  if (engine::Contains(root->Name(), namePart)) {
    // Everything below goes with it, so the walk must not continue into its children.
    engine::DestroyNow(root, true);
    return;
  }
  // Backwards, because a deleted child shifts the indices of those after it, which have been
  // visited already. Counting upwards would skip the next sibling.
  for (int i = root->ChildCount(); i-- > 0;) {
    DeleteChildsWithNameContainRecursive(root->Child(i), namePart);
  }
}
void Utils::DeleteChildsWithNameContainRecursive(const ObjectRef& root, const std::function<bool(ObjectRef)>& fits) {
  if (!root) {
    return;
  }
  if (fits(root)) {
    engine::DestroyNow(root);
    return;
  }
  // Backwards for the same reason as in the form that takes a name.
  for (int i = root->ChildCount(); i-- > 0;) {
    DeleteChildsWithNameContainRecursive(root->Child(i), fits);
  }
}
void Utils::SetLayerRecursively(const ObjectRef& root, int layer) {
  root->SetLayer(layer);
  for (int i = 0; i < root->ChildCount(); ++i) {
    SetLayerRecursively(root->Child(i), layer);
  }
}

std::string Utils::GetTransformPath(const ObjectRef& object) {
  return BuildTransformPath(object, [](const std::string&) { return true; });
}
std::string Utils::BuildTransformPath(const ObjectRef& object, const NameTest& fits) {
  std::string path;
  // Stops at the first name that doesn't fit, without adding it; if that is the object itself, the
  // path is empty.
  for (ObjectRef at = object; at && fits(at->Name()); at = at->Parent()) {
    // Each parent goes in front: "c/", then "b/c/", then "a/b/c/".
    path = at->Name() + "/" + path;
  }
  return path;
}
std::string Utils::GetFullPath(const ObjectRef& object) {
  std::string path = GetTransformPath(object);
  // Without an object the path is empty, and pop_back on an empty string is undefined.
  if (!path.empty()) {
    path.pop_back();
  }
  return path;
}
std::vector<std::string> Utils::getInvalidNames(const ObjectRef& root) {
  std::vector<std::string> names;
  const auto isInvalid = [](const std::string& name) { return !LatinStringValidation(name); };
  // The root is tested apart, since FindTransformChilds begins with its children.
  if (isInvalid(root->Name())) {
    names.push_back(root->Name());
  }
  for (const ObjectRef& below : FindTransformChilds(root, isInvalid)) {
    names.push_back(below->Name());
  }
  return names;
}
bool Utils::LatinStringValidation(std::string_view text) {
  // An empty text passes. The bytes of UTF-8 characters beyond ASCII are all above 127 and so are
  // refused.
  return std::all_of(text.begin(), text.end(), [](unsigned char letter) { return letter >= '/' && letter <= 127; });
}

void Utils::CopyScaleRotationPosition(const ObjectRef& target, const ObjectRef& source, Space space) {
  // As only the local scale is copied, the two can still differ in size under differently scaled
  // parents, even with Space::World.
  target->SetLocalScale(source->LocalScale());
  if (space == Space::Self) {
    target->SetLocalRotation(source->LocalRotation());
    target->SetLocalPosition(source->LocalPosition());
  } else {
    target->SetRotation(source->Rotation());
    target->SetPosition(source->Position());
  }
}

std::string Utils::IdentifyLODName(std::string_view name) {
  // Only these three letters matter, so the places in the lower-case text are those in the name.
  std::string lower(name);
  // Changes single ASCII letters only, so the length stays the same and a place found here can be
  // used to cut the original name.
  std::transform(lower.begin(), lower.end(), lower.begin(),
                 [](char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; });
  const std::size_t place = lower.find("lod");
  return place == std::string::npos ? "" : std::string(name.substr(place));
}
int Utils::ParseNameIntoLODIndex(std::string_view name) {
  static const engine::Regex digits("[0-9]+");
  // Searches only from "lod" on, so digits before it don't count: "Body2_LOD1_03" is cut to
  // "LOD1_03", and its first number gives 1.
  const auto found = digits.Find(IdentifyLODName(name));
  // Digits that can't be parsed as an int count as level 0, unlike a name without digits, which
  // gives -1.
  return found ? engine::Parse<int>(found->Text()).value_or(0) : -1;
}
std::map<int, std::vector<RendererRef>> Utils::GetLODsMapping(const ObjectRef& root) {
  std::map<int, std::vector<RendererRef>> levels;
  for (const RendererRef& renderer : root->GetAllInDescendants<engine::Renderer>()) {
    if (const int level = ParseNameIntoLODIndex(renderer->Name()); level >= 0) {
      levels[level].push_back(renderer);
    }
  }
  return levels;
}
engine::Ref<engine::LodGroup> Utils::CreateLODGroup(const ObjectRef& root, const std::vector<float>& screenHeights) {
  const auto mapping = GetLODsMapping(root);
  if (mapping.empty()) {
    return {};
  }
  const engine::Ref<engine::LodGroup> group = root->Add<engine::LodGroup>();
  std::vector<engine::LodLevel> levels;
  for (const auto& [level, renderers] : mapping) {
    // The map runs in ascending order, so each level must equal the number of those already added.
    // Levels 0 and 2 fail at 2, with 1 reported as missing. Heights beyond the last level are
    // ignored.
    if (level != static_cast<int>(levels.size()) || levels.size() >= screenHeights.size()) {
      throw engine::OutOfRange(
          Format("{0} has no renderers or no height for level of detail {1}", root->ScenePath(), levels.size()));
    }
    levels.push_back({screenHeights[levels.size()], 0, renderers});
  }
  group->SetLevels(std::move(levels));
  return group;
}

}  // namespace Vexil
