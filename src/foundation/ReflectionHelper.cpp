/*
 * Works on components through their registered fields, without knowing their classes. Copying and
 * link translation go through ForShared, which pairs the fields of two components, and through
 * Place, which gives the address of a field's value. Merging builds on these and on the name
 * search of MonoHelper. Saved values sit in one static map, which SaveComponent fills and
 * LoadComponent drains.
 */
#include "foundation/ReflectionHelper.h"

#include <algorithm>
#include <map>
#include <memory>

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"
#include "foundation/MonoHelper.h"

namespace Tolvane::ReflectionExtensions {

using engine::ClassInfo;
using engine::Component;
using engine::FieldInfo;
using engine::Managed;
using engine::Ref;
using engine::TypeInfo;
using MonoExtensions::MonoHelper;

namespace {

// The address lies inside the instance and is good only as long as that lives.
void* Place(const FieldInfo& field, Managed& instance) {
  return field.Of(instance.Class().Memory(instance));
}

// None if the field is no reference, is empty, or refers to something other than a component, for
// which the dynamic_cast gives null.
Ref<Component> LinkIn(const FieldInfo& field, Managed& instance) {
  return field.Type->Is == TypeInfo::Kind::Reference
             ? Ref<Component>(dynamic_cast<Component*>(field.Type->GetTarget(Place(field, instance))))
             : nullptr;
}

// The fields of one component that another one has too, by name and type.
template <class Use>
void ForShared(Component& from, Component& to, Use&& use) {
  const std::vector<FieldInfo>& others = to.Class().Fields(to);
  for (const FieldInfo& field : from.Class().Fields(from)) {
    const auto other = std::find_if(others.begin(), others.end(), [&](const FieldInfo& candidate) {
      // Types are compared by their descriptors, without conversion: an int Value and a float
      // Value aren't shared.
      return candidate.Name == field.Name && candidate.Type == field.Type;
    });
    if (other != others.end()) {
      // The field of `from` comes first, then that of `to`. The same field can lie at different
      // places in two classes, so each has to be used with its own component.
      use(field, *other);
    }
  }
}

// The component's object as a child of the target with the same name, and there the same component.
Ref<Component> CopyBelow(const Ref<Component>& component, const Ref<engine::Object>& target) {
  const Ref<Component> copy = engine::Clone(component, target);
  // Later searches go by name, so the copy needs exactly this one to be found below the target.
  copy->Owner().SetName(component->Name());
  return copy;
}

// Goes into records field by field, since they may hold texts and references that can't be emptied
// by overwriting their bytes.
void Empty(const TypeInfo& type, void* value) {
  switch (type.Is) {
    case TypeInfo::Kind::Reference:
      type.SetTarget(value, nullptr);
      break;
    case TypeInfo::Kind::Integer:
    case TypeInfo::Kind::Enum:
      // An enum becomes 0 even if it has no name for that, as with GroupKey, which starts at 1.
      type.SetInteger(value, 0);
      break;
    case TypeInfo::Kind::Bool:
    case TypeInfo::Kind::Float:
      std::fill_n(static_cast<char*>(value), type.Size, '\0');
      break;
    case TypeInfo::Kind::Text:
      static_cast<std::string*>(value)->clear();
      break;
    case TypeInfo::Kind::Record:
      for (const FieldInfo& field : type.Fields(value)) {
        Empty(*field.Type, field.Of(value));
      }
      break;
    default:
      // Other kinds are emptied only if their type brings a function for it; else the value stays.
      if (type.Clear != nullptr) {
        type.Clear(value);
      }
  }
}

// One kept value, with the field telling where in the holder it lies. All entries of one
// SaveComponent call share a holder, which lives until the last of them is taken back or replaced.
struct Saved {
  std::shared_ptr<Managed> Holder;  // a component of its own that keeps the value
  FieldInfo Field;
};
// The key is the bare field name, without class or object, so saving a field of the same name
// again replaces the earlier entry.
std::map<std::string, Saved>& SavedConfiguration() {
  static std::map<std::string, Saved> saved;
  return saved;
}

// References show the text of their target instead of JSON. Empty references and call lists give
// an empty text.
std::string ValueText(const FieldInfo& field, Component& component) {
  if (field.Type->Is == TypeInfo::Kind::Reference) {
    const Managed* target = field.Type->GetTarget(Place(field, component));
    return target == nullptr ? std::string() : target->ToText();
  }
  return field.Type->Is == TypeInfo::Kind::CallList ? std::string()
                                                    : engine::Json::WriteValue(*field.Type, Place(field, component));
}

}  // namespace

Ref<Component> ReflectionHelper::CopyComponent(const ComponentRef& source, const ObjectRef& destination) {
  const ComponentRef copy = destination->Add(source->Class());
  CopyComponent(source, copy);
  return copy;
}

void ReflectionHelper::CopyComponent(const ComponentRef& from, const ComponentRef& to,
                                     const std::function<void(const ComponentRef&)>& callback) {
  ForShared(*from, *to, [&](const FieldInfo& field, const FieldInfo& other) {
    field.Type->Assign(Place(other, *to), Place(field, *from));
    // Read from `to` after the assignment, so the callback hears of the component that the copy
    // now refers to.
    if (const ComponentRef link = LinkIn(other, *to); callback && link) {
      callback(link);
    }
  });
}

void ReflectionHelper::CopyLinks(const ComponentRef& from, const ComponentRef& to,
                                 const std::function<ComponentRef(const ComponentRef&)>& translate) {
  ForShared(*from, *to, [&](const FieldInfo& field, const FieldInfo& other) {
    // Where the source has no link to a component, the field in `to` keeps what it had. If
    // translate returns none, the field is emptied.
    if (const ComponentRef link = LinkIn(field, *from)) {
      field.Type->SetTarget(Place(other, *to), translate(link).Get());
    }
  });
}

void ReflectionHelper::CopyComponentWithLinks(const ComponentRef& from, const ComponentRef& to) {
  // The first pass takes over all shared values, links included. The second goes through the links
  // again and redirects those whose name is missing below the target to a fresh copy there.
  CopyComponent(from, to);
  const ObjectRef target(to->Owner());
  CopyLinks(from, to, [&](const ComponentRef& link) {
    return MonoHelper::ContainInTransform(target, link->Name()) ? link : CopyBelow(link, target);
  });
}

Ref<Component> ReflectionHelper::ExchangeComponent(const ComponentRef& component, const ClassInfo& wanted) {
  const ComponentRef made = component->Owner().Add(wanted);
  CopyComponent(component, made);
  // Only after the copying, which still reads the old component. References that others hold to it
  // aren't moved to the new one.
  engine::Destroy(component);
  return made;
}

Ref<Component> ReflectionHelper::ConvertToBase(const ComponentRef& component) {
  const ClassInfo* base = component->Class().Super();
  // Tested before anything is changed, so the component is still intact when this throws.
  if (base == nullptr) {
    throw engine::InvalidOperation(component->Class().Name() + " has no base to convert to");
  }
  return ExchangeComponent(component, *base);
}

namespace {
// The target's component of the same class, made when it is missing.
Ref<Component> Counterpart(const Ref<Component>& component, const Ref<engine::Object>& target) {
  const Ref<Component> known = target->Get(component->Class());
  return known ? known : target->Add(component->Class());
}
}  // namespace

void ReflectionHelper::MergeObjectComponents(const ObjectRef& source, const ObjectRef& target) {
  for (const ComponentRef& component : MonoHelper::GetAllComponents(source)) {
    // Several components of one class share a counterpart, where the values of the last one
    // remain.
    CopyComponent(component, Counterpart(component, target));
  }
  target->SetName(target->Name() + "(clone components from " + source->ToText() + ")");
}

void ReflectionHelper::MergeObject(const ObjectRef& target, const ObjectRef& source) {
  // A link to a component of the source object itself stays. If the name exists below the target,
  // the link goes to the component of the same class there, or to none if that object has no such
  // component. Anything else is copied below the target.
  const auto relink = [&](const ComponentRef& link) -> ComponentRef {
    if (&link->Owner() == source.Get()) {
      return link;
    }
    if (const ObjectRef known = MonoHelper::FindInTransform(target, link->Name())) {
      engine::Log::Info(link->Name() + " already linked");
      return known->Get(link->Class());
    }
    return CopyBelow(link, target);
  };
  MonoHelper::Components components = MonoHelper::GetAllComponents(source);
  // The list starts with the colliders, so reversed they come last.
  std::reverse(components.begin(), components.end());
  // What is copied may bring the source more of them.
  for (std::size_t i = 0; i < components.size(); ++i) {
    CopyLinks(components[i], Counterpart(components[i], target), relink);
    // Appending may move the vector's elements, which would break an iterator but not the index.
    // The loop reads size() anew each round and so reaches the newcomers too.
    SyncWithGameObject(source, components);
  }
  target->SetName(target->Name() + "(merged from " + source->ToText() + ")");
}

void ReflectionHelper::SyncWithGameObject(const ObjectRef& object, std::vector<ComponentRef>& components) {
  for (const ComponentRef& component : MonoHelper::GetAllComponents(object)) {
    // Known entries keep their places, which MergeObject relies on while it walks the list by
    // index.
    if (std::ranges::find(components, component) == components.end()) {
      components.push_back(component);
    }
  }
}

void ReflectionHelper::SaveComponent(const ComponentRef& component) {
  // The holder belongs to no object, so the values outlast the component they came from.
  const std::shared_ptr<Managed> holder(component->Class().New());
  engine::ObjectFactory::CopyFields(*holder, *component);
  for (const FieldInfo& field : component->Class().Fields(*component)) {
    SavedConfiguration()[field.Name] = {holder, field};
  }
}

void ReflectionHelper::LoadComponent(const ComponentRef& component) {
  for (const FieldInfo& field : component->Class().Fields(*component)) {
    const auto saved = SavedConfiguration().find(field.Name);
    // An entry of another type is left in the map.
    if (saved != SavedConfiguration().end() && saved->second.Field.Type == field.Type) {
      field.Type->Assign(Place(field, *component), Place(saved->second.Field, *saved->second.Holder));
      // Erased only after the assignment, because this may free the holder that the value was read
      // from. Each saved value can thus be taken back once.
      SavedConfiguration().erase(saved);
    }
  }
}

void ReflectionHelper::ResetComponent(const ComponentRef& component,
                                      const std::function<bool(const FieldInfo&)>& wanted) {
  // Saves all fields, even those that the filter then spares, so a later LoadComponent sets these
  // back as well.
  SaveComponent(component);
  for (const FieldInfo& field : component->Class().Fields(*component)) {
    if (!wanted || wanted(field)) {
      Empty(*field.Type, Place(field, *component));
    }
  }
}

void ReflectionHelper::ResetComponents(const ObjectRef& object) {
  for (const ComponentRef& component : object->GetAllInDescendants<Component>()) {
    ResetComponent(component);
  }
}

std::string ReflectionHelper::GetInfoAboutComponent(const ComponentRef& component) {
  std::string text = "<color=green>fields:\n</color>";
  for (const FieldInfo& field : component->Class().Fields(*component)) {
    // Whether a field is public is judged by its name alone: _counter counts as private, SubType
    // as public.
    text += Format(
        "Name:<color=blue>{0}</color>, isPublic:<color=red>{1}</color>,type:<color=white>{2}</color>, {3} \n",
        field.Name, !field.Name.starts_with('_'), engine::DottedName(*field.Type->Type), ValueText(field, *component));
  }
  return text;
}

std::string ReflectionHelper::GetInfoAboutAllComponents(const ObjectRef& object) {
  std::string text;
  for (const ComponentRef& component : object->GetAllInDescendants<Component>()) {
    text += "<b><color=blue>+ " + component->Class().Name() + " +</color></b> \n" + GetInfoAboutComponent(component);
  }
  return text;
}

std::string ReflectionHelper::GetInfo(const ComponentRef& component) {
  // Names only the direct base; without one, nothing follows the colon.
  const ClassInfo* base = component->Class().Super();
  return "base type:" + (base == nullptr ? std::string() : base->Name());
}

std::vector<const ClassInfo*> ReflectionHelper::GetAllDerivedTypes(const ClassInfo& type) {
  std::vector<const ClassInfo*> derived;
  for (const ClassInfo* info : ClassInfo::All()) {
    // The type isn't its own heir, so it is left out by address.
    if (info != &type && info->IsA(type)) {
      derived.push_back(info);
    }
  }
  return derived;
}

}  // namespace Tolvane::ReflectionExtensions
