/*
 * Walks objects and their children to list, switch and find components or named children. The
 * listing puts colliders first, and ComponentsState switches in that order.
 */
#include "foundation/MonoHelper.h"

#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

namespace Tolvane::MonoExtensions {

using engine::Collider;
using engine::Component;
using engine::Ref;

MonoHelper::Components MonoHelper::GetAllComponents(const ObjectRef& object, bool everywhere) {
  const std::vector<Ref<Collider>> colliders =
      everywhere ? object->GetAllInDescendants<Collider>() : object->GetAll<Collider>();
  const Components all = everywhere ? object->GetAllInDescendants<Component>(true) : object->GetAll<Component>();
  Components found(colliders.begin(), colliders.end());
  for (const Ref<Component>& component : all) {
    // Colliders from the first list would otherwise appear twice. One that the first list lacks,
    // being on an inactive object below, is dropped here too.
    if (!component.As<Collider>()) {
      found.push_back(component);
    }
  }
  return found;
}

void MonoHelper::ComponentsState(const ObjectRef& object, bool enable, bool inHierarchy) {
  for (const Ref<Component>& component : GetAllComponents(object, inHierarchy)) {
    if (component) {  // an earlier one may have ended it
      component->SetEnabled(enable);
    }
  }
}

bool MonoHelper::IsObjectContainComponent(const ObjectRef& object, const Ref<Component>& component) {
  // Asks by class, so another instance of the same class counts as well.
  return static_cast<bool>(object->Get(component->Class()));
}

bool MonoHelper::IsVisibleFrom(const Ref<engine::Renderer>& renderer, const Ref<engine::Camera>& camera) {
  return camera->Sees(renderer->WorldBounds());
}

bool MonoHelper::ContainInTransform(const ObjectRef& transform, std::string_view name) {
  return static_cast<bool>(FindInTransform(transform, name));
}

MonoHelper::ObjectRef MonoHelper::FindInTransform(const ObjectRef& transform, std::string_view name) {
  ObjectRef found;
  for (int i = 0; i < transform->ChildCount(); ++i) {
    const ObjectRef child = transform->Child(i);
    if (child->Name() == name) {
      return child;
    }
    // A hit further down is only remembered, as a later direct child may still win. Later hits
    // replace earlier ones: with A/X and B/X below the transform, B's X is the result.
    if (const ObjectRef deeper = FindInTransform(child, name)) {
      found = deeper;
    }
  }
  return found;
}

}  // namespace Tolvane::MonoExtensions
