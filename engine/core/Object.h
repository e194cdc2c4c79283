#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Rotation.h"

namespace engine {

class Scene;

// A thing in a scene: a name, a pose, children and components. A transform and its object are the same.
class Object final : public Managed {
 public:
  // Active, at the origin of the active scene's top level, or of the parent.
  static Ref<Object> Create(std::string name = "New Object");
  static Ref<Object> CreateChild(const Ref<Object>& parent, std::string name = "New Object");
  ~Object() override;

  // It and all below it, now and later, survive every scene load.
  void KeepAcrossScenes();

  std::string Name() const override { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  const std::string& Tag() const { return _tag; }
  void SetTag(std::string tag);
  int Layer() const { return _layer; }
  void SetLayer(int layer);
  // "root/child", for logs.
  std::string ScenePath() const;
  bool IsAsset() const override { return _asset; }

  void SetActive(bool active);
  bool ActiveSelf() const { return _activeSelf; }
  bool ActiveInHierarchy() const { return _active; }

  // ---- components
  // OnCreated and OnEnabled run inside the call when the object is active, else at its first activation.
  template <class T>
  Ref<T> Add() {
    static_assert(std::is_same_v<typename T::Self, T>, "Each class has a COMPONENT line of its own");
    return Ref<T>(static_cast<T*>(Add(T::StaticClass()).Get()));
  }
  Ref<Component> Add(const ClassInfo& type);
  // None when absent. T may be a class, an abstract base or an interface. Disabled components are found.
  template <class T>
  Ref<T> Get() const {
    for (const std::unique_ptr<Component>& component : _components) {
      if (T* found = component->_ended ? nullptr : CastTo<T>(component.get())) {
        return Ref<T>(found);
      }
    }
    return {};
  }
  Ref<Component> Get(const ClassInfo& type) const;
  template <class T>
  std::vector<Ref<T>> GetAll() const {
    std::vector<Ref<T>> result;
    Collect<T>(result);
    return result;
  }
  // Own object first, then depth first in the order of the children.
  template <class T>
  Ref<T> GetInDescendants(bool inactive = false) const;
  template <class T>
  std::vector<Ref<T>> GetAllInDescendants(bool inactive = false) const;
  // Own object first, then upwards; inactive ones too.
  template <class T>
  Ref<T> GetInParents() const;

  // ---- look-ups in all loaded scenes and kept objects
  template <class T>
  static Ref<T> FindFirst();
  template <class T>
  static std::vector<Ref<T>> FindAll(bool inactive = false);
  static Ref<Object> FindByName(std::string_view name);
  static Ref<Object> FindWithTag(std::string_view tag);

  // ---- hierarchy; sibling order = display order
  Ref<Object> Parent() const { return Ref<Object>(_parent); }
  void SetParent(const Ref<Object>& parent, bool keepWorld = true);
  int ChildCount() const { return static_cast<int>(_children.size()); }
  // Throws OutOfRange.
  Ref<Object> Child(int index) const;
  // A direct child, or a deeper one by its path; none when absent.
  Ref<Object> Child(std::string_view path) const;
  // For a walk that changes nothing; those being destroyed are still among them.
  const std::vector<std::unique_ptr<Object>>& Children() const { return _children; }
  const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }
  Ref<Object> Root() const;
  // At any depth; an object counts as its own child.
  bool IsChildOf(const Ref<Object>& other) const;
  // Grows whenever any object gets another parent or another place among its siblings.
  static int HierarchyRevision();
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void MoveToFirst() { SetSiblingIndex(0); }
  void MoveToLast() { SetSiblingIndex(ChildLimit()); }
  Scene* InScene() const;

  // ---- pose
  Vec3 Position() const { return LocalToWorld().Origin; }
  void SetPosition(const Vec3& position);
  Quat Rotation() const;
  void SetRotation(const Quat& rotation);
  // Written angles read back the same, in [0, 360).
  Vec3 Angles() const;
  void SetAngles(const Vec3& degrees);
  Vec3 LocalPosition() const { return _position; }
  void SetLocalPosition(const Vec3& position);
  Quat LocalRotation() const { return _rotation; }
  void SetLocalRotation(const Quat& rotation);
  Vec3 LocalAngles() const;
  void SetLocalAngles(const Vec3& degrees);
  Vec3 LocalScale() const { return _scale; }
  void SetLocalScale(const Vec3& scale);
  // The lengths of the axes in the world.
  Vec3 WorldScale() const;
  void SetPose(const Vec3& position, const Quat& rotation);

  Vec3 Forward() const { return Rotation() * Vec3::Forward(); }
  Vec3 Right() const { return Rotation() * Vec3::Right(); }
  Vec3 Up() const { return Rotation() * Vec3::Up(); }
  const Matrix& LocalToWorld() const;
  Matrix WorldToLocal() const { return LocalToWorld().Inverse(); }

  // Points undo rotation and scale, vectors scale, directions only rotation.
  Vec3 PointToWorld(const Vec3& p) const { return LocalToWorld().Point(p); }
  Vec3 PointToLocal(const Vec3& p) const { return WorldToLocal().Point(p); }
  Vec3 VectorToWorld(const Vec3& v) const { return LocalToWorld().Vector(v); }
  Vec3 VectorToLocal(const Vec3& v) const { return WorldToLocal().Vector(v); }
  Vec3 DirectionToWorld(const Vec3& d) const { return Rotation() * d; }
  Vec3 DirectionToLocal(const Vec3& d) const { return Rotation().Inverse() * d; }

  // An up of zero is the world's.
  void LookAt(const Vec3& point, const Vec3& up = Vec3::Up());
  void LookAt(const Ref<Object>& target, const Vec3& up = Vec3::Up()) { LookAt(target->Position(), up); }
  void RotateLocal(const Vec3& degrees);
  void RotateAbout(const Vec3& point, const Vec3& axis, float degrees);
  void Move(const Vec3& worldOffset) { SetPosition(Position() + worldOffset); }

  // Set by every change of the pose, also of one above; cleared by whoever reads it.
  bool Changed() const { return _changed; }
  void ClearChanged();

  // Raised before anything below the object hears that it gets inactive or is destroyed.
  static Event<Object&>& OnDeactivating();

  using Self = Object;
  using Super = Managed;
  static const ClassInfo& StaticClass();
  const ClassInfo& Class() const override { return StaticClass(); }
  FIELDS()

 protected:
  void End(bool later) override;

 private:
  friend class Component;
  friend class Lifecycle;
  friend class Scene;
  friend class ObjectFactory;

  explicit Object(std::string name);
  int ChildLimit() const;
  void MarkMoved();

  // The components' cast is asked for again and again, so each class remembers where its bases lie.
  template <class T>
  static T* CastTo(Component* component);
  template <class T>
  void Collect(std::vector<Ref<T>>& result) const {
    for (const std::unique_ptr<Component>& component : _components) {
      if (T* found = component->_ended ? nullptr : CastTo<T>(component.get())) {
        result.push_back(Ref<T>(found));
      }
    }
  }
  template <class T>
  void CollectBelow(std::vector<Ref<T>>& result, bool inactive, bool onlyFirst) const;

  std::string _name;
  std::string _tag = "NoTag";
  int _layer = 0;
  bool _activeSelf = true;
  bool _active = false;  // in the hierarchy of a loaded scene
  bool _asset = false;
  bool _ending = false;  // Destroy is at work on it
  bool _ended = false;
  bool _changed = false;
  bool _watched = false;  // a component wants to hear of changes of the pose
  mutable bool _matrixValid = false;

  Object* _parent = nullptr;
  Scene* _scene = nullptr;  // only of roots
  std::vector<std::unique_ptr<Object>> _children;
  std::vector<std::unique_ptr<Component>> _components;

  Vec3 _position;
  Quat _rotation;
  Vec3 _scale{1, 1, 1};
  Vec3 _writtenAngles;
  mutable Matrix _matrix;
  mutable Quat _worldRotation;
};

using Transform = Object;

// ---- copies: templates, live objects and live components; the copy is of the same kind

struct Placement {
  Ref<Object> Parent;
  bool HasPose = false;
  Vec3 Position;
  Quat Rotation;
};
// Throws NullReference for none.
Managed& CloneAny(const Ref<Managed>& source, const Placement& placement);

template <class T>
Ref<T> Clone(const Ref<T>& source, const std::type_identity_t<Ref<Object>>& parent = nullptr) {
  return Ref<T>(dynamic_cast<T*>(&CloneAny(Ref<Managed>(dynamic_cast<Managed*>(&*source)), {parent})));
}
template <class T>
Ref<T> Clone(const Ref<T>& source, const Vec3& position, const Quat& rotation,
             const std::type_identity_t<Ref<Object>>& parent = nullptr) {
  return Ref<T>(
      dynamic_cast<T*>(&CloneAny(Ref<Managed>(dynamic_cast<Managed*>(&*source)), {parent, true, position, rotation})));
}

// Calls the method on every component of the object that has it. Answers whether there was one.
bool CallByName(const Ref<Object>& object, std::string_view method, const Argument& argument = {});

// ---- templates

namespace detail {
// Where T lies in a component of a class; each pair of classes is looked up once.
std::ptrdiff_t* CastPlace(const ClassInfo& from, std::size_t target);
std::size_t NewCastTarget();
constexpr std::ptrdiff_t CAST_UNKNOWN = PTRDIFF_MIN;
constexpr std::ptrdiff_t CAST_NONE = PTRDIFF_MAX;
}  // namespace detail

template <class T>
T* Object::CastTo(Component* component) {
  static const std::size_t target = detail::NewCastTarget();
  std::ptrdiff_t* place = detail::CastPlace(component->Class(), target);
  if (*place == detail::CAST_UNKNOWN) {
    T* found = dynamic_cast<T*>(component);
    *place = found == nullptr ? detail::CAST_NONE : reinterpret_cast<char*>(found) - reinterpret_cast<char*>(component);
  }
  return *place == detail::CAST_NONE ? nullptr : reinterpret_cast<T*>(reinterpret_cast<char*>(component) + *place);
}

template <class T>
void Object::CollectBelow(std::vector<Ref<T>>& result, bool inactive, bool onlyFirst) const {
  if (_ended) {
    return;
  }
  Collect<T>(result);
  for (std::size_t i = 0; i < _children.size() && !(onlyFirst && !result.empty()); ++i) {
    if (inactive || _children[i]->_active) {
      _children[i]->CollectBelow<T>(result, inactive, onlyFirst);
    }
  }
}

template <class T>
std::vector<Ref<T>> Object::GetAllInDescendants(bool inactive) const {
  std::vector<Ref<T>> result;
  CollectBelow<T>(result, inactive, false);
  return result;
}
template <class T>
Ref<T> Object::GetInDescendants(bool inactive) const {
  std::vector<Ref<T>> result;
  CollectBelow<T>(result, inactive, true);
  return result.empty() ? Ref<T>() : result.front();
}
template <class T>
Ref<T> Object::GetInParents() const {
  for (const Object* object = this; object != nullptr; object = object->_parent) {
    if (const Ref<T> found = object->Get<T>()) {
      return found;
    }
  }
  return {};
}

// All roots in their order, kept ones last.
std::vector<Object*> AllRoots();

template <class T>
std::vector<Ref<T>> Object::FindAll(bool inactive) {
  std::vector<Ref<T>> result;
  for (const Object* root : AllRoots()) {
    if (inactive || root->_active) {
      root->CollectBelow<T>(result, inactive, false);
    }
  }
  return result;
}
template <class T>
Ref<T> Object::FindFirst() {
  std::vector<Ref<T>> result;
  for (const Object* root : AllRoots()) {
    if (root->_active) {
      root->CollectBelow<T>(result, false, true);
    }
    if (!result.empty()) {
      return result.front();
    }
  }
  return {};
}

template <class T>
Ref<T> Component::Get() const {
  return Owner().Get<T>();
}
template <class T>
Ref<T> Component::GetInDescendants(bool inactive) const {
  return Owner().GetInDescendants<T>(inactive);
}
template <class T>
std::vector<Ref<T>> Component::GetAllInDescendants(bool inactive) const {
  return Owner().GetAllInDescendants<T>(inactive);
}
template <class T>
Ref<T> Component::GetInParents() const {
  return Owner().GetInParents<T>();
}

namespace detail {
// A template names an object where a component is wanted, and the other way round.
template <class T>
bool Describe<Ref<T>>::SetReference(Ref<T>& ref, Managed* target) {
  ref = nullptr;
  if (target == nullptr) {
    return true;
  }
  if (T* cast = dynamic_cast<T*>(target)) {
    ref = Ref<T>(cast);
  } else if (const Object* object = dynamic_cast<Object*>(target)) {
    if constexpr (!std::is_same_v<T, Object>) {
      ref = object->Get<T>();
    }
  } else if (const Component* component = dynamic_cast<Component*>(target)) {
    if constexpr (std::is_same_v<T, Object>) {
      ref = component->Owner();
    } else {
      ref = component->Owner().Get<T>();
    }
  }
  return static_cast<bool>(ref);
}
}  // namespace detail

}  // namespace engine
