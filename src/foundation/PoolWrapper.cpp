/*
 * Hands out copies of templates and takes them back, sorted by group and then by name. Templates
 * come from one ResourceGroup per key, while idle copies wait in queues below that group's root
 * object. A request takes from the front of the queue and clones the template only when no idle
 * copy is left; a returned copy goes to the back. Init has to run before the pool can hold
 * anything.
 */
#include "foundation/PoolWrapper.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"

REGISTER(PoolWrapper)

using ObjectRef = engine::Ref<engine::Object>;

namespace {

bool isAppQuiting = false;
// Recursive, so that HasInstance, called on the same thread during the creation, doesn't block on
// itself.
std::recursive_mutex creation;
engine::Ref<PoolWrapper> instance;

// Has a row for each GroupKey. AddObjectToPool uses the group's root without a test, so a new key
// needs a row here too.
constexpr std::pair<GroupKey, const char*> GROUPS[] = {
    {GroupKey::ThirdLookGrenade, ""},
    {GroupKey::FirstLookGrenade, ""},
    {GroupKey::ThirdLookKillstreak, "Killstreak"},
    {GroupKey::FirstLookKillstreak, "FirstLookKillstreak"},
    {GroupKey::ThirdLookBooster, ""},
    {GroupKey::FirstLookBooster, ""},
    {GroupKey::Characters, "Characters"},
    {GroupKey::MapItems, "MapItems"},
    {GroupKey::WeaponEffects, "WeaponEffects"},
    {GroupKey::Tutorials, "Tutorials"},
    {GroupKey::ThirdLookWeapon, "Weapons/Prefabs"},
    {GroupKey::FirstLookWeapon, "Weapons/FirstLookPrefabs"},
    {GroupKey::WeaponParts, "WeaponParts"},
};

}  // namespace

PoolWrapper& PoolWrapper::Instance() {
  const std::scoped_lock lock(creation);
  if (!instance) {
    const ObjectRef object = engine::Object::Create("PoolWrapper");
    instance = object->Add<PoolWrapper>();
    // Idle copies hang below this object, so they survive a scene load only if it does.
    object->KeepAcrossScenes();
  }
  return *instance;
}
bool PoolWrapper::HasInstance() {
  const std::scoped_lock lock(creation);
  // Unlike Instance, this creates nothing, and once OnQuit has run it stays false.
  return !isAppQuiting && instance;
}
void PoolWrapper::OnQuit() {
  isAppQuiting = true;
  instance = nullptr;
}

void PoolWrapper::Init() {
  if (!_resourcesGroup.empty()) {
    return;
  }
  for (const auto& [key, folder] : GROUPS) {
    const ObjectRef root = engine::Object::CreateChild(Owner(), NameOf(key));
    _resourcesGroup[key] = std::make_unique<ResourceGroup>(folder, root);
    // The index operator alone makes the empty entry. AddObjectToPool takes a filled _poolDict as
    // the sign that Init has run.
    _poolDict[key];
  }
}
ResourceGroup* PoolWrapper::operator[](GroupKey key) const {
  const auto found = _resourcesGroup.find(key);
  return found == _resourcesGroup.end() ? nullptr : found->second.get();
}
ObjectRef PoolWrapper::Template(GroupKey key, const std::string& name) const {
  ResourceGroup* group = (*this)[key];
  return group == nullptr ? nullptr : (*group)[name];
}

ObjectRef PoolWrapper::GetObjectInstance(GroupKey key, const std::string& name) {
  const ObjectRef idle = GetFromPool(key, name);
  return idle ? idle : GetObjectInstantiate(key, name);
}
ObjectRef PoolWrapper::GetObjectInstantiate(GroupKey key, const std::string& name) {
  // Loads the template on the spot if its group doesn't hold it yet.
  const ObjectRef resource = Template(key, name);
  if (!resource) {
    engine::Log::Error(
        Format("[PoolWrapper.GetObjectInstantiate(...)] Have no resource object. groupKey={0}, name={1}", key, name));
    return {};
  }
  const ObjectRef copy = engine::Clone(resource);
  copy->KeepAcrossScenes();
  // The short AddObjectToPool files a copy under its object name, which therefore has to be the
  // name that GetFromPool is asked for.
  copy->SetName(name);
  return copy;
}
ObjectRef PoolWrapper::GetFromPool(GroupKey key, const std::string& name) {
  const auto group = _poolDict.find(key);
  if (group == _poolDict.end()) {
    return {};
  }
  const auto found = group->second.find(name);
  if (found == group->second.end()) {
    return {};
  }
  std::deque<ObjectRef>& idle = found->second;
  // References that no longer hold an object are dropped on the way: from a queue of empty, A, B
  // the caller gets A, and B remains.
  while (!idle.empty()) {
    const ObjectRef object = idle.front();
    idle.pop_front();
    if (object) {
      // The parts hear of it while the object still hangs below the group's root.
      for (const engine::Ref<IPoolObject>& part : object->GetAllInDescendants<IPoolObject>()) {
        part->OnPop();
      }
      object->SetParent(nullptr);
      return object;
    }
  }
  return {};
}

void PoolWrapper::AddObjectToPool(GroupKey key, const ObjectRef& object) {
  if (object) {
    AddObjectToPool(key, object, object->Name());
  }
}
void PoolWrapper::AddObjectToPool(GroupKey key, const ObjectRef& object, const std::string& name) {
  if (_poolDict.empty() || !object) {
    return;
  }
  std::deque<ObjectRef>& idle = _poolDict[key][name];
  // An object that is queued twice would be handed to two takers.
  if (std::find(idle.begin(), idle.end(), object) != idle.end()) {
    engine::Log::Error(Format("[AddObjectToPool] Already exist. name={0}, go={1}", name, object));
    return;
  }
  idle.push_back(object);
  object->SetParent((*this)[key]->RootObject());
  for (const engine::Ref<IPoolObject>& part : object->GetAllInDescendants<IPoolObject>()) {
    part->OnSendToPool();
  }
}
void PoolWrapper::AddComplexObjectToPool(GroupKey key, const engine::Ref<IPoolObject>& view, const std::string& name) {
  if (view) {
    AddComplexObjectToPool(key, view, view.Cast<engine::Component>()->Owner(), name);
  }
}
void PoolWrapper::AddComplexObjectToPool(GroupKey key, const engine::Ref<IPoolObject>& view, const ObjectRef& object,
                                         const std::string& name) {
  if (!object) {
    return;
  }
  if (!view) {
    engine::Log::Error(Format("[PoolWrapper.AddComplexObjectToPool(...)] Have no view. groupKey={0}, go={1}, name={2}",
                              key, object, name));
    return;
  }
  // Must come before the object is queued, or the parts would go into the pool along with it.
  view->AddToPool();
  AddObjectToPool(key, object, name.empty() ? object->Name() : name);
}

int PoolWrapper::CountInPool(GroupKey key) const {
  int count = 0;
  if (const auto group = _poolDict.find(key); group != _poolDict.end()) {
    for (const auto& [name, idle] : group->second) {
      count += static_cast<int>(idle.size());
    }
  }
  return count;
}
int PoolWrapper::CountInPool(GroupKey key, const std::string& name) const {
  const auto group = _poolDict.find(key);
  if (group == _poolDict.end()) {
    return 0;
  }
  const auto found = group->second.find(name);
  return found == group->second.end() ? 0 : static_cast<int>(found->second.size());
}
void PoolWrapper::PreloadToPool(GroupKey key, const std::string& name, int objectCopiesCount) {
  // With 5 wanted and 2 idle, missing starts at 3 and three copies are made. With 5 or more idle,
  // nothing happens.
  for (int missing = objectCopiesCount - CountInPool(key, name); missing > 0; --missing) {
    const ObjectRef copy = GetObjectInstantiate(key, name);
    // Without a template, each further round would only repeat the error line.
    if (!copy) {
      return;
    }
    AddObjectToPool(key, copy);
  }
}
void PoolWrapper::CleanByGroup(GroupKey key) {
  if (const auto group = _poolDict.find(key); group != _poolDict.end()) {
    for (auto& [name, idle] : group->second) {
      // The queue is emptied before the first object is destroyed, so code that runs meanwhile
      // can't take a copy that is about to go. The templates stay loaded.
      for (const ObjectRef& object : std::exchange(idle, {})) {
        engine::Destroy(object);
      }
    }
  }
}
