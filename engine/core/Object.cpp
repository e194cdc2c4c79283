/*
 * Keeps the tree of objects with their activity and poses. An object is owned by its parent's list
 * of children or, as a root, by its scene's list; a move hands the owning pointer from one list to
 * the other. Changes of activity go to Lifecycle, which runs the callbacks, and since these can
 * change the tree, steps that follow them test the state again. Poses are stored relative to the
 * parent: setters only mark the world matrix out of date, down through the children, and the next
 * read computes it.
 */
#include "engine/core/Object.h"

#include <algorithm>

#include "engine/core/Lifecycle.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"

namespace engine {

const ClassInfo& Object::StaticClass() {
  // Not among the registered ones: templates name components only.
  static const ClassInfo info = ClassInfo::Make<Object>("Object");
  return info;
}

Event<Object&>& Object::OnDeactivating() {
  static auto& event = *new Event<Object&>;  // the last objects of the program still raise it
  return event;
}

Object::Object(std::string name) : _name(std::move(name)) {}
Object::~Object() = default;

Ref<Object> Object::Create(std::string name) {
  std::vector<std::unique_ptr<Object>> roots;
  roots.push_back(ObjectFactory::NewRoot(std::move(name), false));
  // Moving the owning pointer doesn't move the object, so a reference taken here still fits after
  // the scene has adopted it.
  const Ref<Object> object(*roots.front());
  Scene::Active().Adopt(std::move(roots));
  return object;
}

Ref<Object> Object::CreateChild(const Ref<Object>& parent, std::string name) {
  Object& child = ObjectFactory::NewChild(*parent, std::move(name));
  // Set before Activate, so that the first callbacks already see the parent's layer.
  child._layer = parent->_layer;
  Lifecycle::Activate({&child});
  return Ref<Object>(child);
}

void Object::KeepAcrossScenes() {
  if (_asset || _ended) {
    return;
  }
  SetParent(nullptr);
  // This may have enabled it, and what its components then did counts.
  Scene& kept = Scene::Kept();
  if (_parent == nullptr && !_ended && _scene != &kept) {
    auto& roots = _scene->_roots;
    const auto place =
        std::find_if(roots.begin(), roots.end(), [this](const auto& root) { return root.get() == this; });
    // A new owner takes the object before its emptied slot is erased; the other order would delete
    // it.
    kept._roots.push_back(std::move(*place));
    roots.erase(place);
    _scene = &kept;
  }
}

void Object::SetTag(std::string tag) {
  _tag = tag.empty() ? "NoTag" : std::move(tag);
}
void Object::SetLayer(int layer) {
  _layer = layer;
}

std::string Object::ScenePath() const {
  // A "Hand" below "Arm" below the root "Body" gives "Body/Arm/Hand".
  return _parent == nullptr ? _name : _parent->ScenePath() + "/" + _name;
}

void Object::SetActive(bool active) {
  if (_activeSelf == active) {
    return;
  }
  // The wish is stored even for a template, where no callbacks run.
  _activeSelf = active;
  if (_asset || _ended) {
    return;
  }
  if (active) {
    Lifecycle::Activate({this});
  } else {
    Lifecycle::Deactivate({this});
  }
}

Ref<Component> Object::Add(const ClassInfo& type) {
  Component& component = ObjectFactory::AddComponent(*this, type);
  component.OnFieldsSet();
  if (_active) {
    // Set before the call, so that the component counts as created even when OnCreated throws. On
    // an inactive object it stays unset, and OnCreated is left to the activation.
    component._created = true;
    Guarded([&] { component.OnCreated(); });
    // OnCreated may have switched the object off, and then enabling waits until it is active
    // again.
    if (_active) {
      Lifecycle::Enable(component);
    }
  }
  return Ref<Component>(component);
}

Ref<Component> Object::Get(const ClassInfo& type) const {
  for (const std::unique_ptr<Component>& component : _components) {
    if (!component->_ended && component->Class().IsA(type)) {
      return Ref<Component>(*component);
    }
  }
  return {};
}

void Object::End(bool later) {
  Lifecycle::End(*this, later);
}

// ---- look-ups

std::vector<Object*> AllRoots() {
  // Loaded scenes come first and the kept one last, which also decides which of several equal
  // names a look-up finds.
  std::vector<Object*> roots;
  std::vector<Scene*> scenes = Scene::Loaded();
  scenes.push_back(&Scene::Kept());
  for (const Scene* scene : scenes) {
    for (const std::unique_ptr<Object>& root : scene->_roots) {
      roots.push_back(root.get());
    }
  }
  return roots;
}

namespace {
template <class Test>
Ref<Object> FindActive(Object& object, const Test& test) {
  // An inactive object hides its whole branch. Otherwise the object itself is tested before its
  // children, and the first match ends the search.
  if (!object.ActiveInHierarchy()) {
    return {};
  }
  if (test(object)) {
    return Ref<Object>(object);
  }
  for (const std::unique_ptr<Object>& child : object.Children()) {
    if (const Ref<Object> found = FindActive(*child, test)) {
      return found;
    }
  }
  return {};
}
template <class Test>
Ref<Object> FindActive(const Test& test) {
  for (Object* root : AllRoots()) {
    if (const Ref<Object> found = FindActive(*root, test)) {
      return found;
    }
  }
  return {};
}
}  // namespace

Ref<Object> Object::FindByName(std::string_view name) {
  return FindActive([name](const Object& object) { return object._name == name; });
}
Ref<Object> Object::FindWithTag(std::string_view tag) {
  return FindActive([tag](const Object& object) { return object._tag == tag; });
}

// ---- hierarchy

namespace {
// Goes up when SetParent or SetSiblingIndex works on the tree, so that a caller can compare
// numbers to learn whether an order it remembers may be stale.
int hierarchyRevision = 0;
}

int Object::HierarchyRevision() {
  return hierarchyRevision;
}

void Object::SetParent(const Ref<Object>& parent, bool keepWorld) {
  Object* next = parent.Get();
  // What is destroyed goes with the parent that it has.
  if (next == _parent || _ended) {
    return;
  }
  // A template has no scene that a part of it could move to.
  if (next == nullptr ? _asset : _scene == nullptr && _parent == nullptr) {
    Log::Error("A part of a template can't move out of it: " + ScenePath());
    return;
  }
  // Going below itself or one of its own descendants would cut a ring loose from the tree.
  // Templates and live objects don't mix either.
  if (next != nullptr && (next->IsChildOf(this) || next->_asset != _asset)) {
    Log::Error("The object can't move there: " + ScenePath() + " below " + next->ScenePath());
    return;
  }
  // Read while the old parent still counts; after the move the same calls would give the pose
  // below the new one.
  const Vec3 position = Position();
  const Quat rotation = Rotation();
  const Vec3 scale = WorldScale();

  ++hierarchyRevision;
  // Asked before _parent changes, since the answer comes from the root above.
  Scene* scene = InScene();
  auto& from = _parent != nullptr ? _parent->_children : _scene->_roots;
  const auto place = std::find_if(from.begin(), from.end(), [this](const auto& item) { return item.get() == this; });
  std::unique_ptr<Object> self = std::move(*place);
  from.erase(place);
  _parent = next;
  // Only a root stores its scene; the others find it through their parents, so a move of the root
  // needs no update below.
  _scene = next != nullptr ? nullptr : scene;
  (next != nullptr ? next->_children : scene->_roots).push_back(std::move(self));

  if (keepWorld) {
    // A world scale of 6 below a parent of 2 is stored as 3. Below a parent flattened to 0 no
    // value could restore it, and 0 avoids the division.
    const auto part = [](float whole, float by) { return by == 0 ? 0 : whole / by; };
    const Vec3 outer = next != nullptr ? next->WorldScale() : Vec3::One();
    _scale = Vec3(part(scale.x, outer.x), part(scale.y, outer.y), part(scale.z, outer.z));
    MarkMoved();
    SetPose(position, rotation);
  } else {
    MarkMoved();
  }
  // Callbacks run last, when list, parent and pose are all in place, and only if the activity
  // really changes: a move between two active parents runs none.
  const bool active = _activeSelf && (next == nullptr || next->_active);
  if (active && !_active) {
    Lifecycle::Activate({this});
  } else if (!active && _active) {
    Lifecycle::Deactivate({this});
  }
}

Ref<Object> Object::Child(int index) const {
  if (index < 0 || index >= ChildCount()) {
    // A wrong index throws, while the look-up by path answers with an empty reference.
    throw OutOfRange("There is no child " + std::to_string(index) + " below " + ScenePath());
  }
  return Ref<Object>(*_children[static_cast<std::size_t>(index)]);
}

Ref<Object> Object::Child(std::string_view path) const {
  const std::size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  for (const std::unique_ptr<Object>& child : _children) {
    if (!child->_ended && child->_name == name) {
      // For "Arm/Hand" this level finds "Arm" and passes "Hand" on to it. Only the first live
      // child of that name is asked, even if a later namesake has the rest of the path. Inactive
      // children are found too, unlike in FindByName.
      return slash == std::string_view::npos ? Ref<Object>(*child) : child->Child(path.substr(slash + 1));
    }
  }
  return {};
}

Ref<Object> Object::Root() const {
  const Object* object = this;
  while (object->_parent != nullptr) {
    object = object->_parent;
  }
  return Ref<Object>(const_cast<Object*>(object));
}

bool Object::IsChildOf(const Ref<Object>& other) const {
  const Object* wanted = other.Get();
  // The walk starts at the object itself, so it counts as its own child. For an empty reference
  // the answer is false, as the loop ends before null is compared.
  for (const Object* object = this; object != nullptr; object = object->_parent) {
    if (object == wanted) {
      return true;
    }
  }
  return false;
}

Scene* Object::InScene() const {
  return _parent == nullptr ? _scene : _parent->InScene();
}

int Object::ChildLimit() const {
  const auto* siblings = _parent != nullptr ? &_parent->_children : _scene != nullptr ? &_scene->_roots : nullptr;
  // The highest index among the siblings: 4 for five of them, and 0 for an object that is in no
  // list.
  return siblings == nullptr ? 0 : static_cast<int>(siblings->size()) - 1;
}

int Object::SiblingIndex() const {
  const auto* siblings = _parent != nullptr ? &_parent->_children : _scene != nullptr ? &_scene->_roots : nullptr;
  if (siblings == nullptr) {
    return 0;
  }
  const auto place =
      std::find_if(siblings->begin(), siblings->end(), [this](const auto& item) { return item.get() == this; });
  return static_cast<int>(place - siblings->begin());
}

void Object::SetSiblingIndex(int index) {
  auto* siblings = _parent != nullptr ? &_parent->_children : _scene != nullptr ? &_scene->_roots : nullptr;
  if (siblings == nullptr) {
    return;
  }
  ++hierarchyRevision;
  const auto from = siblings->begin() + SiblingIndex();
  const auto to = siblings->begin() + std::clamp(index, 0, ChildLimit());
  // The siblings in between close the gap and keep their order. In A B C D, moving A to 2 gives B
  // C A D, and moving D to 1 gives A D B C.
  if (from < to) {
    std::rotate(from, from + 1, to + 1);
  } else {
    std::rotate(to, from, from + 1);
  }
}

// ---- pose

// An object whose matrix is out of date has told everything below it already: whoever reads a pose, or clears the
// mark, brings the matrix up to date first.
void Object::MarkMoved() {
  _changed = true;
  if (!_matrixValid) {
    return;
  }
  // Cleared before the callbacks, so that a component reading this pose in OnPoseChanged gets the
  // new one.
  _matrixValid = false;
  if (_watched) {
    for (const std::unique_ptr<Component>& component : _components) {
      if (component->_watchesPose && !component->_ended) {
        component->OnPoseChanged();
      }
    }
  }
  for (const std::unique_ptr<Object>& child : _children) {
    child->MarkMoved();
  }
}

void Object::ClearChanged() {
  // Brings the parents' matrices up to date as well. If one stayed out of date, the next move
  // above would stop there and never set the mark here again.
  LocalToWorld();
  _changed = false;
}

const Matrix& Object::LocalToWorld() const {
  if (!_matrixValid) {
    _matrix = Matrix::Pose(_position, _rotation, _scale);
    _worldRotation = _rotation;
    if (_parent != nullptr) {
      // This call also refreshes the parent's _worldRotation, which the next line reads directly,
      // so the order matters.
      _matrix = _parent->LocalToWorld() * _matrix;
      _worldRotation = _parent->_worldRotation * _rotation;
    }
    _matrixValid = true;
  }
  return _matrix;
}

Quat Object::Rotation() const {
  LocalToWorld();
  return _worldRotation;
}

Vec3 Object::WorldScale() const {
  const Matrix& matrix = LocalToWorld();
  // Lengths carry no sign: a root scaled by -2 reads as 2.
  return {matrix.AxisX.Length(), matrix.AxisY.Length(), matrix.AxisZ.Length()};
}

void Object::SetLocalPosition(const Vec3& position) {
  _position = position;
  MarkMoved();
}
void Object::SetLocalRotation(const Quat& rotation) {
  _rotation = rotation.Normalised();
  MarkMoved();
}
void Object::SetLocalScale(const Vec3& scale) {
  _scale = scale;
  MarkMoved();
}
void Object::SetPosition(const Vec3& position) {
  SetLocalPosition(_parent == nullptr ? position : _parent->PointToLocal(position));
}
void Object::SetRotation(const Quat& rotation) {
  // The world rotation is the parent's times the local one, so the parent's is taken off on the
  // left: with the parent at 90 degrees and 120 wanted about the same axis, 30 is stored.
  SetLocalRotation(_parent == nullptr ? rotation : _parent->Rotation().Inverse() * rotation);
}
void Object::SetPose(const Vec3& position, const Quat& rotation) {
  SetPosition(position);
  SetRotation(rotation);
}

Vec3 Object::Angles() const {
  // One rotation can be written as many sets of angles, so the last written ones go along to
  // choose by. World and local angles share that one memory.
  return Rotation().AnglesNear(_writtenAngles);
}
Vec3 Object::LocalAngles() const {
  return _rotation.AnglesNear(_writtenAngles);
}
void Object::SetAngles(const Vec3& degrees) {
  _writtenAngles = degrees;
  SetRotation(Quat::FromAngles(degrees));
}
void Object::SetLocalAngles(const Vec3& degrees) {
  _writtenAngles = degrees;
  SetLocalRotation(Quat::FromAngles(degrees));
}

void Object::LookAt(const Vec3& point, const Vec3& up) {
  // A zero vector gives no direction, so it selects the usual up.
  SetRotation(Quat::LookAlong(point - Position(), up == Vec3::Zero() ? Vec3::Up() : up));
}
void Object::RotateLocal(const Vec3& degrees) {
  // Multiplied on the right, the turn goes about the object's own axes; on the left it would go
  // about the parent's.
  SetLocalRotation(_rotation * Quat::FromAngles(degrees));
}
void Object::RotateAbout(const Vec3& point, const Vec3& axis, float degrees) {
  const Quat turn = Quat::AboutAxis(axis, degrees);
  // The offset from the point and the object's own rotation get the same turn, so distance and
  // facing towards the point stay. Half a turn about the Y axis through (1, 0, 0) takes (3, 0, 0)
  // to (-1, 0, 0).
  SetPose(point + turn * (Position() - point), turn * Rotation());
}

// ---- calls by name and casts

bool CallByName(const Ref<Object>& object, std::string_view method, const Argument& argument) {
  // The pointers are copied first, because a called method may add components and so change the
  // list during the loop.
  std::vector<Component*> components;
  for (const std::unique_ptr<Component>& component : object->Components()) {
    components.push_back(component.get());
  }
  bool found = false;
  for (Component* component : components) {
    // Tested just before its turn, since an earlier call may have ended this component.
    const MethodInfo* info = component->IsAlive() ? component->Class().FindMethod(method) : nullptr;
    if (info != nullptr) {
      // Counts as found even if the method throws: Guarded logs that, and the remaining components
      // still get their call.
      found = true;
      Guarded([&] { info->Call(*component, argument); });
    }
  }
  return found;
}

namespace detail {

std::size_t NewCastTarget() {
  // The numbers run from 0 without gaps, as they serve as indices into the Casts table of a class.
  static std::size_t count = 0;
  return count++;
}

std::ptrdiff_t* CastPlace(const ClassInfo& from, std::size_t target) {
  if (from.Casts.size() <= target) {
    // Grows with some room to spare: target 5 in an empty table makes 21 places, enough up to
    // target 20. Growing may move the table, so a place returned earlier must not be kept across
    // calls.
    from.Casts.resize(target + 16, CAST_UNKNOWN);
  }
  return &from.Casts[target];
}

}  // namespace detail

}  // namespace engine
