#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

namespace engine {
class Camera;
class Renderer;
}  // namespace engine

namespace Tolvane::MonoExtensions {

// For development tools: the components of an object, and its place in the hierarchy. The game itself doesn't use it.
class MonoHelper {
 public:
  using ObjectRef = engine::Ref<engine::Object>;
  using Components = std::vector<engine::Ref<engine::Component>>;

  // The colliders, then all others; everywhere: also those below, colliders only of active objects.
  static Components GetAllComponents(const ObjectRef& object, bool everywhere = false);
  static void ComponentsState(const ObjectRef& object, bool enable, bool inHierarchy);
  static bool IsObjectContainComponent(const ObjectRef& object, const engine::Ref<engine::Component>& component);
  static bool IsVisibleFrom(const engine::Ref<engine::Renderer>& renderer, const engine::Ref<engine::Camera>& camera);

  // Whether something below the transform has the name.
  static bool ContainInTransform(const ObjectRef& transform, std::string_view name);
  // A direct child wins over a deeper one before it; none when absent.
  static ObjectRef FindInTransform(const ObjectRef& transform, std::string_view name);
  // "A/B/C"
  static std::string GetFullPathInHierarchy(const ObjectRef& transform) { return transform->ScenePath(); }
};

}  // namespace Tolvane::MonoExtensions
