#pragma once

#include <string>
#include <string_view>

#include "engine/core/Object.h"

class BaseGrenadeViewController;
class BaseWeaponViewController;

struct LoadedWeaponInfo {
  LoadedWeaponInfo() = default;
  LoadedWeaponInfo(const engine::Ref<engine::Object>& object, bool fromPool);

  engine::Ref<engine::Object> WeaponObject;
  engine::Ref<BaseWeaponViewController> WeaponView;
  bool IsWeaponFromPool = false;
};

struct LoadedGrenadeInfo {
  LoadedGrenadeInfo() = default;
  LoadedGrenadeInfo(const engine::Ref<engine::Object>& object, bool fromPool);

  engine::Ref<engine::Object> GrenadeObject;
  engine::Ref<BaseGrenadeViewController> GrenadeView;
  bool IsGrenadeFromPool = false;
};

// Brings the model of an item into a container, on a layer: a pooled one where there is one, else a new copy.
// A missing template is logged and gives none; that of a first-look weapon or grenade throws.
class PersonModelLoader {
  using ObjectRef = engine::Ref<engine::Object>;

 public:
  static LoadedWeaponInfo LoadWeapon(const std::string& systemName, const ObjectRef& container, int layer);
  static LoadedWeaponInfo LoadWeaponFirstLook(const std::string& systemName, const ObjectRef& container, int layer);
  static LoadedGrenadeInfo LoadGrenade(const std::string& systemName, const ObjectRef& container, int layer);
  static LoadedGrenadeInfo LoadGrenadeFirstLook(const std::string& systemName, const ObjectRef& container, int layer);
  static ObjectRef LoadKillstreak(const std::string& systemName, const ObjectRef& container, int layer);
  static ObjectRef LoadKillstreakFirstLook(const std::string& systemName, const ObjectRef& container, int layer);
  static ObjectRef LoadBooster(const std::string& systemName, const ObjectRef& container, int layer);
  static ObjectRef LoadBoosterFirstLook(const std::string& systemName, const ObjectRef& container, int layer);
  static ObjectRef LoadBomb(const std::string& systemName, const ObjectRef& container, int layer);
  static ObjectRef LoadBombFirstLook(const std::string& systemName, const ObjectRef& container, int layer);

  // The path is a folder that ends with a slash.
  static ObjectRef LoadPrefab(const std::string& systemName, std::string_view path);
  // The item, or a copy of it, at the container's origin.
  static ObjectRef Prepare(const ObjectRef& item, const ObjectRef& container, int layer, bool instantiate);
  // Takes the model out of a wrapper, which is destroyed; none when no child is named as a dummy.
  static ObjectRef PrepareWeaponDummy(const ObjectRef& wrapper);
};
