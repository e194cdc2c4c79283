/*
 * Keeps the loaded scenes and the kept one in one record for the whole program, and builds trees
 * of objects that stand in no scene yet. A clone is built detached, gets its values, is told by
 * Finish that its fields are set, and only then is hung under a parent or into the active scene
 * and activated. Copying takes two passes, since a reference inside the tree must lead to the copy
 * of its target, which has to exist by then.
 */
#include "engine/core/Scene.h"

#include <algorithm>
#include <unordered_map>

#include "engine/core/Lifecycle.h"
#include "engine/core/Log.h"
#include "engine/reflect/CallList.h"

namespace engine {

// ---- scenes

namespace {
struct Open {
  Scene Kept{"Kept"};
  std::vector<std::unique_ptr<Scene>> Loaded;
  Scene* Active = nullptr;
};
Open& All() {
  static Open& open = *new Open;  // when the program ends in the middle of a frame, its objects don't
  return open;
}
}  // namespace

std::vector<Ref<Object>> Scene::Roots() const {
  std::vector<Ref<Object>> roots;
  for (const std::unique_ptr<Object>& root : _roots) {
    roots.emplace_back(*root);
  }
  return roots;
}

// When no scene is active, as after the active one was closed, a nameless one is opened and stays
// active. Open is the static method here, not the record above.
Scene& Scene::Active() {
  if (All().Active == nullptr) {
    All().Active = &Open("");
  }
  return *All().Active;
}

Scene& Scene::Kept() {
  return All().Kept;
}

std::vector<Scene*> Scene::Loaded() {
  std::vector<Scene*> loaded;
  for (const std::unique_ptr<Scene>& scene : All().Loaded) {
    loaded.push_back(scene.get());
  }
  return loaded;
}

Scene& Scene::Open(std::string name) {
  return *All().Loaded.emplace_back(std::make_unique<Scene>(std::move(name)));
}

void Scene::MakeActive(Scene& scene) {
  All().Active = &scene;
}

// The loop relies on End to take the front root out of the list, and so also ends roots that join
// while it runs. The active scene is cleared before this one is destroyed, so that no pointer to
// it is left there.
void Scene::Close(Scene& scene) {
  std::vector<Object*> roots;
  for (const std::unique_ptr<Object>& root : scene._roots) {
    roots.push_back(root.get());
  }
  Lifecycle::Deactivate(roots);
  while (!scene._roots.empty()) {
    Lifecycle::End(*scene._roots.front(), false);
  }
  if (All().Active == &scene) {
    All().Active = nullptr;
  }
  std::erase_if(All().Loaded, [&](const std::unique_ptr<Scene>& loaded) { return loaded.get() == &scene; });
}

// All roots join the list before the first is activated, so that code run by the activation finds
// its neighbours in place. The plain pointers are taken before the ownership moves on.
void Scene::Adopt(std::vector<std::unique_ptr<Object>> roots) {
  std::vector<Object*> added;
  for (std::unique_ptr<Object>& root : roots) {
    root->_scene = this;
    added.push_back(root.get());
    _roots.push_back(std::move(root));
  }
  Lifecycle::Activate(added);
}

// ---- trees outside of a scene

std::unique_ptr<Object> ObjectFactory::NewRoot(std::string name, bool asset) {
  std::unique_ptr<Object> root(new Object(std::move(name)));
  root->_asset = asset;
  return root;
}

// The mark as an asset comes from the parent, so a tree grown this way is a template throughout or
// not at all.
Object& ObjectFactory::NewChild(Object& parent, std::string name) {
  Object& child = *parent._children.emplace_back(new Object(std::move(name)));
  child._parent = &parent;
  child._asset = parent._asset;
  return child;
}

Component& ObjectFactory::AddComponent(Object& object, const ClassInfo& type) {
  // A null from New and an object of another kind both fail this cast, and end in the same error.
  std::unique_ptr<Component> component(dynamic_cast<Component*>(type.New()));
  if (component == nullptr) {
    throw InvalidOperation(type.FullName() + " can't be added: it is abstract or no component");
  }
  component->_owner = &object;
  return *object._components.emplace_back(std::move(component));
}

void ObjectFactory::SetEnabled(Component& component, bool enabled) {
  component._enabled = enabled;
}

// Parents come before their children. Both loops go by index and ask for the size each time, so a
// callback may append components or children: iterators would break, and what was appended gets
// its turn too.
void ObjectFactory::Finish(Object& root) {
  for (std::size_t i = 0; i < root._components.size(); ++i) {
    Component& component = *root._components[i];
    Guarded([&] { component.OnFieldsSet(); });
  }
  for (std::size_t i = 0; i < root._children.size(); ++i) {
    Finish(*root._children[i]);
  }
}

// ---- copies

namespace {

using Pairs = std::unordered_map<const Managed*, Managed*>;

// A target outside of the copied tree has no pair and stays as it is, so the copy shares it with
// its source. Null stays null.
Managed* Translate(const Pairs& pairs, Managed* target) {
  const auto found = pairs.find(target);
  return found == pairs.end() ? target : found->second;
}

void CopyValue(const TypeInfo& type, void* to, const void* from, const Pairs& pairs) {
  using Kind = TypeInfo::Kind;
  switch (type.Is) {
    case Kind::Reference:
      // The plain assignment already takes over null and outside targets; only a target that was
      // itself copied is then replaced.
      type.Assign(to, from);
      if (Managed* target = type.GetTarget(from)) {
        if (Managed* copy = Translate(pairs, target); copy != target) {
          type.SetTarget(to, copy);
        }
      }
      return;
    case Kind::CallList: {
      CallList& list = *static_cast<CallList*>(to);
      // Both the target of a call and a reference passed as its argument move to the copies: a
      // button that calls its own panel then calls the panel's copy.
      list.Clear();
      for (const CallList::Bound& call : static_cast<const CallList*>(from)->BoundCalls()) {
        Argument value = call.Value;
        if (const auto* target = std::get_if<Ref<Managed>>(&value.Value())) {
          value = Ref<Managed>(Translate(pairs, target->Get()));
        }
        list.Add(Ref<Managed>(Translate(pairs, call.Target.Get())), call.Method, std::move(value));
      }
      return;
    }
    case Kind::Record:
      for (const FieldInfo& field : type.Fields(from)) {
        CopyValue(*field.Type, field.Of(to), field.Of(from), pairs);
      }
      return;
    case Kind::Optional:
    case Kind::List: {
      type.Clear(to);
      for (std::size_t i = 0; i < type.Count(from); ++i) {
        // Append may give no address. The element is then reached by its index, which fits because
        // the list was cleared and grows by one each round.
        void* place = type.Append(to);
        CopyValue(*type.Element(), place != nullptr ? place : type.At(to, i), type.At(const_cast<void*>(from), i),
                  pairs);
      }
      return;
    }
    case Kind::Map:
      type.Clear(to);
      for (std::size_t i = 0; i < type.Count(from); ++i) {
        // Only the values are translated; a key is inserted as it stands in the source.
        CopyValue(*type.Element(), type.Insert(to, type.KeyAt(from, i)), type.At(const_cast<void*>(from), i), pairs);
      }
      return;
    default:
      type.Assign(to, from);
  }
}

// The layout is taken from the source's class alone, so the target must be of that class too.
void CopyAllFields(Managed& to, const Managed& from, const Pairs& pairs) {
  const ClassInfo& info = from.Class();
  void* target = info.Memory(to);
  const void* source = info.Memory(const_cast<Managed&>(from));
  for (const FieldInfo& field : info.Fields(from)) {
    CopyValue(*field.Type, field.Of(target), field.Of(source), pairs);
  }
}

}  // namespace

// Without pairs each reference keeps its target, even one into the source's own tree.
void ObjectFactory::CopyFields(Managed& to, const Managed& from) {
  CopyAllFields(to, from, {});
}

// First the tree is built and each pair noted, then the fields are copied, because a component may
// refer to one that is built later. Ended objects and components are left out, and a reference to
// one still leads to the original.
std::unique_ptr<Object> ObjectFactory::Copy(const Object& source, bool asset) {
  Pairs pairs;
  std::vector<std::pair<const Component*, Component*>> components;
  const auto build = [&](const auto& self, const Object& from, Object& to) -> void {
    to._tag = from._tag;
    to._layer = from._layer;
    to._activeSelf = from._activeSelf;
    to._position = from._position;
    to._rotation = from._rotation;
    to._scale = from._scale;
    to._writtenAngles = from._writtenAngles;
    pairs.emplace(&from, &to);
    for (const std::unique_ptr<Component>& component : from._components) {
      if (!component->_ended) {
        Component& copy = AddComponent(to, component->Class());
        copy._enabled = component->_enabled;
        pairs.emplace(component.get(), &copy);
        components.emplace_back(component.get(), &copy);
      }
    }
    for (const std::unique_ptr<Object>& child : from._children) {
      if (!child->_ended) {
        self(self, *child, NewChild(to, child->_name));
      }
    }
  };
  std::unique_ptr<Object> root = NewRoot(source._name, asset);
  build(build, source, *root);
  for (const auto& [from, to] : components) {
    CopyAllFields(*to, *from, pairs);
  }
  Finish(*root);
  return root;
}

Managed& ObjectFactory::Clone(const Managed& source, const Placement& placement) {
  const auto* component = dynamic_cast<const Component*>(&source);
  const Object& from = component != nullptr ? component->Owner() : dynamic_cast<const Object&>(source);

  // The copy of a component stands at the same place among those that were copied.
  std::size_t place = 0;
  // Ended components have no copy and don't count. With A, an ended B and C, a clone of C gets
  // place 1, right after the copy of A. For an object the count isn't used.
  for (const std::unique_ptr<Component>& other : from._components) {
    if (other.get() == component) {
      break;
    }
    place += other->_ended ? 0 : 1;
  }

  Object* parent = placement.Parent.Get();
  std::unique_ptr<Object> copy = Copy(from, parent != nullptr && parent->_asset);
  Object& object = *copy;
  object._name = from._name + "(Clone)";
  if (parent != nullptr) {
    // The parent is set before the pose, so SetPose already finds it. Moving the pointer passes on
    // the ownership only; the reference to the object stays valid.
    object._parent = parent;
    parent->_children.push_back(std::move(copy));
  }
  if (placement.HasPose) {
    object.SetPose(placement.Position, placement.Rotation);
  }
  if (parent != nullptr) {
    Lifecycle::Activate({&object});
  } else {
    std::vector<std::unique_ptr<Object>> roots;
    roots.push_back(std::move(copy));
    Scene::Active().Adopt(std::move(roots));
  }
  return component == nullptr ? static_cast<Managed&>(object) : *object._components[place];
}

Managed& CloneAny(const Ref<Managed>& source, const Placement& placement) {
  return ObjectFactory::Clone(*source, placement);
}

}  // namespace engine
