#pragma once

#include <map>
#include <string>
#include <vector>

#include "battle/presentation/effects/BasePoolObject.h"

namespace WeaponsEffectsPool {

// The short-lived effects of one battle, by the names of their templates in the group of weapon effects.
class WeaponEffectsPool {
  using EffectRef = engine::Ref<BasePoolObject>;

 public:
  // The one that came back last, else a new one; restored, it is active and plays. Throws without a template.
  EffectRef GetFromPool(const std::string& name, bool autoRestore = true);
  // Restored, at the origin of a holder.
  EffectRef GetAttached(const std::string& name, const engine::Ref<engine::Object>& holder);
  void ReturnToPool(const std::string& name, const EffectRef& effect);

  // Idle and handed out, as far as they exist.
  int Count() const;
  // Destroys all, also those that are handed out.
  void Clean();
  // These two destroy idle ones.
  void CleanAllCachedObject();
  void CleanCachedObjects(const std::string& key);

 private:
  static EffectRef FindInPool(std::vector<EffectRef>& idle);
  static EffectRef GetObjectInstance(const engine::Ref<engine::Object>& prefab, const std::string& name);
  static engine::Ref<engine::Object> GetObjectFromCache(const std::string& name);

  std::map<std::string, std::vector<EffectRef>> _instCache;
  std::vector<EffectRef> _instances;
};

}  // namespace WeaponsEffectsPool
