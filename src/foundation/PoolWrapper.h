#pragma once

#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "foundation/IPoolObject.h"
#include "foundation/ResourceGroup.h"

NAMED_ENUM(GroupKey, Characters = 1, WeaponEffects = 2, MapItems = 4, Tutorials = 8, ThirdLookWeapon = 16,
           FirstLookWeapon, ThirdLookGrenade, FirstLookGrenade, ThirdLookKillstreak, FirstLookKillstreak,
           ThirdLookBooster, FirstLookBooster, WeaponParts = 32)

// Keeps objects that are costly to make: battles take copies of templates and give them back. Idle copies survive every
// scene load. Activating a copy is the taker's business.
class PoolWrapper : public engine::Component {
  using ObjectRef = engine::Ref<engine::Object>;

 public:
  static PoolWrapper& Instance();
  static bool HasInstance();

  // Makes the groups; a second call changes nothing. Before it everything is empty.
  void Init();
  // None before Init.
  ResourceGroup* operator[](GroupKey key) const;

  // An idle copy, else a new one named like its template; none, with an error line, without a template.
  ObjectRef GetObjectInstance(GroupKey key, const std::string& name);
  ObjectRef GetObjectInstantiate(GroupKey key, const std::string& name);
  // The idle copy that waits longest; none when there is none.
  ObjectRef GetFromPool(GroupKey key, const std::string& name);
  // The template itself, or a component of it.
  template <class T>
  engine::Ref<T> GetObject(GroupKey key, const std::string& name) const {
    const ObjectRef found = Template(key, name);
    if constexpr (std::is_same_v<T, engine::Object>) {
      return found;
    } else {
      return found ? found->Get<T>() : nullptr;
    }
  }

  // Under the object's own name, or under another one.
  void AddObjectToPool(GroupKey key, const ObjectRef& object);
  void AddObjectToPool(GroupKey key, const ObjectRef& object, const std::string& name);
  // First takes the weapon view's parts off, which go back to their own group.
  void AddComplexObjectToPool(GroupKey key, const engine::Ref<IPoolObject>& view, const std::string& name);
  void AddComplexObjectToPool(GroupKey key, const engine::Ref<IPoolObject>& view, const ObjectRef& object,
                              const std::string& name);

  int CountInPool(GroupKey key) const;
  int CountInPool(GroupKey key, const std::string& name) const;
  // Makes copies until so many are idle.
  void PreloadToPool(GroupKey key, const std::string& name, int objectCopiesCount);
  // Destroys all idle copies of the group.
  void CleanByGroup(GroupKey key);

 protected:
  void OnQuit() override;

 private:
  using Idle = std::map<std::string, std::deque<ObjectRef>>;
  ObjectRef Template(GroupKey key, const std::string& name) const;

  std::map<GroupKey, std::unique_ptr<ResourceGroup>> _resourcesGroup;
  std::map<GroupKey, Idle> _poolDict;

  COMPONENT(PoolWrapper, engine::Component)
  FIELDS()
};
