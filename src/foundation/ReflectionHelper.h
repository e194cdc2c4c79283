#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

namespace Tolvane::ReflectionExtensions {

// For development tools: copies, keeps, empties, merges and describes components by their registered fields.
// The game itself doesn't use it.
class ReflectionHelper {
 public:
  using ObjectRef = engine::Ref<engine::Object>;
  using ComponentRef = engine::Ref<engine::Component>;

  // A new component of the same class, with the same values.
  static ComponentRef CopyComponent(const ComponentRef& source, const ObjectRef& destination);
  // The callback hears each component that a field refers to.
  static void CopyComponent(const ComponentRef& from, const ComponentRef& to,
                            const std::function<void(const ComponentRef&)>& callback = {});
  // Only the fields that refer to components, each as the function translates it.
  static void CopyLinks(const ComponentRef& from, const ComponentRef& to,
                        const std::function<ComponentRef(const ComponentRef&)>& translate);
  // Components that the target has nothing like by name are copied below it, with their objects.
  static void CopyComponentWithLinks(const ComponentRef& from, const ComponentRef& to);
  // A component of another class in place of this one, with the values of the fields that both have.
  static ComponentRef ExchangeComponent(const ComponentRef& component, const engine::ClassInfo& wanted);
  template <class T>
  static engine::Ref<T> ExchangeHeirComponent(const ComponentRef& component) {
    return ExchangeComponent(component, T::StaticClass()).template Cast<T>();
  }
  static ComponentRef ConvertToBase(const ComponentRef& component);

  static void MergeObjectComponents(const ObjectRef& source, const ObjectRef& target);
  // The same, and what the copied components refer to is found below the target by its name, or copied there.
  static void MergeObject(const ObjectRef& target, const ObjectRef& source);
  // Appends those of the object's components that the list doesn't hold yet.
  static void SyncWithGameObject(const ObjectRef& object, std::vector<ComponentRef>& components);

  // Keeps the values by field name until LoadComponent takes them back.
  static void SaveComponent(const ComponentRef& component);
  static void LoadComponent(const ComponentRef& component);
  // Saves, then empties: no object, zero, false.
  static void ResetComponent(const ComponentRef& component,
                             const std::function<bool(const engine::FieldInfo&)>& wanted = {});
  static void ResetComponents(const ObjectRef& object);

  static std::string GetInfoAboutComponent(const ComponentRef& component);
  static std::string GetInfoAboutAllComponents(const ObjectRef& object);
  static std::string GetInfo(const ComponentRef& component);
  static std::vector<const engine::ClassInfo*> GetAllDerivedTypes(const engine::ClassInfo& type);
};

}  // namespace Tolvane::ReflectionExtensions
