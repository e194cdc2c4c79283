/*
 * Hands out effects by name and takes them back for reuse. An effect in use is listed in
 * _instances, an idle one under its name in _instCache; GetFromPool moves it from idle to in use,
 * or clones the prefab when none is idle, and ReturnToPool moves it back. A listed effect may be
 * destroyed along with the object it hangs on, so searches, counts and clean-up skip dead
 * references.
 */
#include "battle/presentation/effects/WeaponEffectsPool.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/PoolWrapper.h"

namespace WeaponsEffectsPool {

namespace {

using Effects = std::vector<engine::Ref<BasePoolObject>>;

// The list is emptied before the first object is destroyed, so code that runs during the
// destruction can't disturb the loop.
void DestroyAll(Effects& effects) {
  for (const engine::Ref<BasePoolObject>& effect : std::exchange(effects, {})) {
    if (effect) {
      engine::DestroyNow(effect->Owner());
    }
  }
}
int CountLive(const Effects& effects) {
  return static_cast<int>(std::ranges::count_if(effects, [](const auto& effect) { return static_cast<bool>(effect); }));
}

}  // namespace

WeaponEffectsPool::EffectRef WeaponEffectsPool::GetFromPool(const std::string& name, bool autoRestore) {
  // This throws for a name that isn't loaded before _instCache[name] can create an entry, so
  // ReturnToPool knows only names that were found here.
  const engine::Ref<engine::Object> prefab = GetObjectFromCache(name);
  EffectRef effect = FindInPool(_instCache[name]);
  if (effect) {
    // Nothing stays of its last use.
    effect->Owner().SetParent(nullptr, false);
    effect->Owner().SetLocalScale(prefab->LocalScale());
  } else {
    effect = GetObjectInstance(prefab, name);
  }
  _instances.push_back(effect);
  if (autoRestore) {
    effect->Restore();
  }
  return effect;
}

WeaponEffectsPool::EffectRef WeaponEffectsPool::GetAttached(const std::string& name,
                                                            const engine::Ref<engine::Object>& holder) {
  // Restore is put off until the effect hangs in its place, so that it doesn't start at the old
  // one.
  const EffectRef effect = GetFromPool(name, false);
  effect->Owner().SetParent(holder, false);
  effect->Owner().SetLocalPosition({});
  effect->Owner().SetLocalRotation({});
  effect->Restore();
  return effect;
}

WeaponEffectsPool::EffectRef WeaponEffectsPool::FindInPool(std::vector<EffectRef>& idle) {
  EffectRef effect;
  // The last one returned goes out first; dead references met on the way are dropped for good.
  while (!effect && !idle.empty()) {
    effect = idle.back();
    idle.pop_back();
  }
  return effect;
}

WeaponEffectsPool::EffectRef WeaponEffectsPool::GetObjectInstance(const engine::Ref<engine::Object>& prefab,
                                                                  const std::string& name) {
  const engine::Ref<engine::Object> object = engine::Clone(prefab);
  object->SetName(name);
  const EffectRef effect = object->Get<BasePoolObject>();
  // A prefab without a BasePoolObject gets a MockPoolObject, so that a plain object can be pooled
  // like the others.
  return effect ? effect : EffectRef(object->Add<MockPoolObject>());
}

engine::Ref<engine::Object> WeaponEffectsPool::GetObjectFromCache(const std::string& name) {
  const auto prefab = PoolWrapper::Instance().GetObject<engine::Object>(GroupKey::WeaponEffects, name);
  if (!prefab) {
    throw engine::KeyMissing(
        Format("[EffectObjectManager.GetObjectInstance(string)] Object with name {0}, have not loaded yet", name));
  }
  return prefab;
}

void WeaponEffectsPool::ReturnToPool(const std::string& name, const EffectRef& effect) {
  const auto idle = _instCache.find(name);
  if (idle == _instCache.end()) {
    engine::Log::Error(
        Format("[WeaponsEffectsPool.ReturnToPool(string, BasePoolObject)]KeyNotFoundException. name={0}, bpo={1}", name,
               effect));
    return;
  }
  // Those that went with the model that they hung on are dropped on the way.
  std::erase_if(_instances, [&](const EffectRef& known) { return known == effect || !known; });
  // An effect returned twice is kept once, or two later callers would be given the same object.
  if (std::ranges::count(idle->second, effect) == 0) {
    idle->second.push_back(effect);
  }
}

int WeaponEffectsPool::Count() const {
  int count = CountLive(_instances);
  for (const auto& [name, idle] : _instCache) {
    count += CountLive(idle);
  }
  return count;
}

// Effects still in use are destroyed too. The names stay in _instCache with empty lists.
void WeaponEffectsPool::Clean() {
  CleanAllCachedObject();
  DestroyAll(_instances);
}
// Only idle effects go; those in use still find their entry when they return.
void WeaponEffectsPool::CleanAllCachedObject() {
  for (auto& [name, idle] : _instCache) {
    DestroyAll(idle);
  }
}
void WeaponEffectsPool::CleanCachedObjects(const std::string& key) {
  if (const auto idle = _instCache.find(key); idle != _instCache.end()) {
    DestroyAll(idle->second);
  }
}

}  // namespace WeaponsEffectsPool
