/*
 * Brings the models of weapons, grenades, killstreaks, boosters and bombs into a container. Apart
 * from bombs, a model is taken from its pool group, or cloned from its prefab when the pool has
 * none. It is then freed from its wrapper where the kind needs that, and gets its parent, pose and
 * layer. A missing first look weapon or grenade throws; the other loaders give back an empty
 * object.
 */
#include "battle/presentation/loaders/PersonModelLoader.h"

#include "battle/core/bomb/ThirdLookBombViewController.h"
#include "battle/presentation/animator_events/WeaponDescription.h"
#include "battle/presentation/item_views/BaseGrenadeViewController.h"
#include "battle/presentation/item_views/BoosterViewControllers.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/presentation/weapon_views/WeaponSettings.h"
#include "battle/units/killstreaks/KillstreakSettings.h"
#include "engine/core/Log.h"
#include "foundation/PoolWrapper.h"
#include "foundation/Utils.h"

using ObjectRef = engine::Ref<engine::Object>;
using WeaponEditorDescription::WeaponDescription;

namespace {

// Remembers where the object came from, which the third look weapon and grenade loaders pass on to
// their caller.
struct Model {
  ObjectRef Object;
  bool FromPool = false;
};

// Empty when the prefab is missing; LoadPrefab has logged the path by then.
ObjectRef Instantiate(const std::string& systemName, std::string_view folder) {
  const ObjectRef prefab = PersonModelLoader::LoadPrefab(systemName, folder);
  return prefab ? engine::Clone(prefab) : nullptr;
}

// The prefab is loaded only when the pool gives nothing. If that fails too, the result has no
// object and FromPool is false.
Model Take(GroupKey group, const std::string& systemName, std::string_view folder) {
  const ObjectRef pooled = PoolWrapper::Instance().GetFromPool(group, systemName);
  return pooled ? Model{pooled, true} : Model{Instantiate(systemName, folder), false};
}

// A root without the mark is only a wrapper around the model.
template <class Mark>
ObjectRef PrepareMarked(const ObjectRef& object, const ObjectRef& container, int layer) {
  // A missing object counts as not wrapped and goes on to Prepare, which returns nothing for it.
  // The same happens when a wrapper has no model inside. No clone is made, as the object is
  // already an instance.
  const bool isWrapped = object && !object->Get<Mark>();
  return PersonModelLoader::Prepare(isWrapped ? PersonModelLoader::PrepareWeaponDummy(object) : object, container,
                                    layer, false);
}

// The model keeps its own scale.
ObjectRef PlaceInHands(const ObjectRef& object, const ObjectRef& container, int layer) {
  // The parent comes first, because the position and rotation set next are relative to it.
  object->SetParent(container, false);
  object->SetLocalPosition({});
  object->SetLocalRotation({});
  Vexil::Utils::SetLayerRecursively(object, layer);
  return object;
}

// PlaceInHands uses its object without a test, so a missing model has to stop here.
ObjectRef Required(const Model& model, const std::string& failure) {
  if (!model.Object) {
    throw engine::NullReference(failure);
  }
  return model.Object;
}

}  // namespace

// An empty object is allowed and gives an empty view, so a caller has to test before using either.
LoadedWeaponInfo::LoadedWeaponInfo(const ObjectRef& object, bool fromPool)
    : WeaponObject(object),
      WeaponView(object ? object->Get<BaseWeaponViewController>() : nullptr),
      IsWeaponFromPool(fromPool) {}
LoadedGrenadeInfo::LoadedGrenadeInfo(const ObjectRef& object, bool fromPool)
    : GrenadeObject(object),
      GrenadeView(object ? object->Get<BaseGrenadeViewController>() : nullptr),
      IsGrenadeFromPool(fromPool) {}

// A weapon that cannot be found gives an info without an object; nothing is thrown.
LoadedWeaponInfo PersonModelLoader::LoadWeapon(const std::string& systemName, const ObjectRef& container, int layer) {
  const Model model = Take(GroupKey::ThirdLookWeapon, systemName, WeaponDescription::DynamicLoadingWeaponPath);
  return {PrepareMarked<WeaponSettings>(model.Object, container, layer), model.FromPool};
}
LoadedWeaponInfo PersonModelLoader::LoadWeaponFirstLook(const std::string& systemName, const ObjectRef& container,
                                                        int layer) {
  const Model model = Take(GroupKey::FirstLookWeapon, systemName, WeaponDescription::DynamicLoadingFirstLookWeaponPath);
  // Marked as from the pool even when it was just cloned, unlike a third look weapon.
  return {PlaceInHands(Required(model, "Cant load prefab WeaponFirstLook Name:" + systemName), container, layer), true};
}

LoadedGrenadeInfo PersonModelLoader::LoadGrenade(const std::string& systemName, const ObjectRef& container, int layer) {
  const Model model = Take(GroupKey::ThirdLookGrenade, systemName, WeaponDescription::DynamicLoadingGrenadePath);
  return {PrepareMarked<WeaponSettings>(model.Object, container, layer), model.FromPool};
}
LoadedGrenadeInfo PersonModelLoader::LoadGrenadeFirstLook(const std::string& systemName, const ObjectRef& container,
                                                          int layer) {
  const Model model = Take(GroupKey::FirstLookGrenade, systemName, "Grenades/FirstLookPrefabs/");
  // As with the first look weapon, a fresh clone is marked as from the pool too.
  return {PlaceInHands(Required(model, "Cant load grenade firstlook prefab Name:" + systemName), container, layer),
          true};
}

// Returns the object alone, so the caller does not learn whether it came from the pool.
ObjectRef PersonModelLoader::LoadKillstreak(const std::string& systemName, const ObjectRef& container, int layer) {
  const Model model = Take(GroupKey::ThirdLookKillstreak, systemName, "Killstreaks/Prefabs/");
  return PrepareMarked<KillstreakSettings>(model.Object, container, layer);
}
ObjectRef PersonModelLoader::LoadKillstreakFirstLook(const std::string& systemName, const ObjectRef& container,
                                                     int layer) {
  const Model model = Take(GroupKey::FirstLookKillstreak, systemName, "Killstreaks/FirstLookPrefabs/");
  // Goes through Prepare, so unlike a first look weapon it gets a scale of one, and a missing
  // model gives an empty result.
  return Prepare(model.Object, container, layer, false);
}

ObjectRef PersonModelLoader::LoadBooster(const std::string& systemName, const ObjectRef& container, int layer) {
  const Model model = Take(GroupKey::ThirdLookBooster, systemName, "Boosters/Prefabs/");
  // Here the mark is the view itself: a root that carries it is used as it is.
  return PrepareMarked<ThirdLookViewBoosterController>(model.Object, container, layer);
}
ObjectRef PersonModelLoader::LoadBoosterFirstLook(const std::string& systemName, const ObjectRef& container,
                                                  int layer) {
  const Model model = Take(GroupKey::FirstLookBooster, systemName, "Boosters/FirstLookPrefabs/");
  return Prepare(model.Object, container, layer, false);
}

ObjectRef PersonModelLoader::LoadBomb(const std::string& systemName, const ObjectRef& container, int layer) {
  // No pool is asked: each call makes a new clone.
  return PrepareMarked<ThirdLookBombViewController>(Instantiate(systemName, "Misc/"), container, layer);
}
ObjectRef PersonModelLoader::LoadBombFirstLook(const std::string& systemName, const ObjectRef& container, int layer) {
  // LoadPrefab returns the prefab itself, which must not be moved into the container, so Prepare
  // is told to clone it.
  return Prepare(LoadPrefab(systemName, WeaponDescription::DynamicLoadingFirstLookWeaponPath), container, layer, true);
}

ObjectRef PersonModelLoader::LoadPrefab(const std::string& systemName, std::string_view path) {
  // Joined without a separator, so the path has to end in a slash: "Misc/" and "Name" give
  // "Misc/Name".
  const std::string fullPath = std::string(path) + systemName;
  const ObjectRef prefab = engine::Assets::Load<engine::Object>(fullPath);
  if (!prefab) {
    engine::Log::Error(Format("Cant find prefab at path {0}", fullPath));
  }
  return prefab;
}

ObjectRef PersonModelLoader::Prepare(const ObjectRef& item, const ObjectRef& container, int layer, bool instantiate) {
  if (!item) {
    return {};
  }
  const ObjectRef placed = PlaceInHands(instantiate ? engine::Clone(item) : item, container, layer);
  // Whatever scale the prefab or an earlier use left behind is replaced, relative to the
  // container.
  placed->SetLocalScale(engine::Vec3::One());
  return placed;
}

// Takes the model out of its wrapper and destroys the wrapper, which must not be used afterwards.
// Children without the prefix in their name go down with it. Without a fitting child the result is
// empty, and the wrapper is gone all the same.
ObjectRef PersonModelLoader::PrepareWeaponDummy(const ObjectRef& wrapper) {
  ObjectRef dummy;
  // Runs backwards because DestroyNow shortens the list at once: with three children, removing
  // number 2 leaves 0 and 1 where they were.
  for (int i = wrapper->ChildCount() - 1; i >= 0; --i) {
    const ObjectRef child = wrapper->Child(i);
    const std::string name = child->Name();
    if (name.find(WeaponSettings::DUMMY_PREFIX) == std::string::npos) {
      continue;
    }
    if (name.find(WeaponDescription::Empty_Dummy_Delete_Name) == std::string::npos) {
      // A later find replaces an earlier one, so with fitting children at 0 and 2 the one at 0 is
      // returned.
      dummy = child;
    } else {
      engine::DestroyNow(child);
    }
  }
  if (dummy) {
    // Taken out first, or it would be destroyed along with the wrapper.
    dummy->SetParent(nullptr);
  }
  engine::Destroy(wrapper);
  return dummy;
}
