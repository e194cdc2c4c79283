/*
 * Keeps a record of each weapon lying on the map together with the model that shows it. DropWeapon
 * checks the data, then Lay shows, records and tosses a model. RemoveDrop takes the record out,
 * and PutAway undoes the name and physics before the model goes to the pool. Update removes what
 * has expired and then reports the nearest weapon, for which InitLocalPlayer must have been
 * called.
 */
#include "battle/weapons/drops/DroppedWeaponController.h"

#include <algorithm>

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/presentation/weapon_views/WeaponSettings.h"
#include "battle/weapons/BaseWeapon.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/GameLayers.h"
#include "foundation/PoolWrapper.h"

using engine::Log;
using engine::Ref;

namespace {

// Added when a model is laid down and cut off on its way to the pool, so that the name of a reused
// one doesn't grow: gun, gun_dropped, gun.
constexpr std::string_view WEAPON_DROPPED_NAME_SUFIX = "_dropped";

// In the model's own axes: it falls forward and tumbles.
constexpr engine::Vec3 TOSS{0, -3, 3};
constexpr engine::Vec3 SPIN{3, 0, 0};

void ShowModel(const LoadedWeaponInfo& model, const DroppedWeaponData& data) {
  engine::Object& object = *model.WeaponObject;
  object.SetName(object.Name().append(WEAPON_DROPPED_NAME_SUFIX));
  object.SetActive(true);
  if (model.WeaponView) {
    // A reused model can still wear the skin of its last use.
    if (model.IsWeaponFromPool) {
      model.WeaponView->ResetSkinToDefault();
    }
    model.WeaponView->ShowWeapon(nullptr);
    for (const auto& [type, name] : data.WpnParts) {
      model.WeaponView->Attach(name, type, "");
    }
  }
  // Last, since showing it gives it the pose that it has in a hand.
  object.SetPose(data.DropTrajectoryData->Origin, engine::Quat::FromAngles(data.DropTrajectoryData->Rotation));
}

void Toss(const Ref<WeaponSettings>& settings) {
  // The body must stop being kinematic first, since a kinematic one doesn't answer to impulses.
  DroppedWeaponController::SetPhysicsState(settings, true);
  if (settings && settings->RigidBody()) {
    settings->RigidBody()->AddOwnImpulse(TOSS);
    settings->RigidBody()->AddOwnAngularImpulse(SPIN);
  }
}

}  // namespace

void DroppedWeaponController::InitDroppedWeaponsFromServerData(const std::optional<engine::Parameters>& drops) {
  if (!drops) {
    return;
  }
  for (const auto& [key, drop] : *drops) {
    DropWeapon(DroppedWeaponData(drop.Get<engine::Parameters>()));
  }
  Log::Info("[BATTLE LYFECIRCLE] Dropped weapons state processed");
}

void DroppedWeaponController::DropWeapon(const DroppedWeaponData& data) {
  // A drop is refused if the shop doesn't know the weapon, if it has no place, or if its DropID is
  // listed already. Only then is a model loaded, first by the weapon's own model name, then by the
  // name for its type.
  const std::shared_ptr<Weapon> weapon = ShopManager::Find(ShopManager::Instance().Weapons(), data.WpnID);
  if (!weapon) {
    Log::Error(Format("[DroppedWeaponController.DropWeapon] Can't find weapon with type={0} and id={1} in shop!",
                      data.WpnType, data.WpnID));
  } else if (!data.DropTrajectoryData) {
    Log::Error(Format("[DroppedWeaponController.DropWeapon] The drop has no place! {0}", data));
  } else if (std::ranges::find(_droppedWpns, data.DropID, &Drop::ID) != _droppedWpns.end()) {
    Log::Error(Format(
        "[DroppedWeaponController.DropWeapon] Dropped wpn with DropID {0} is already exist in list! WpnType={1}.",
        data.DropID, data.WpnType));
  } else if (!Lay(data, *weapon, weapon->ModelName()) && !Lay(data, *weapon, BaseWeapon::GetSystemName(data.WpnType))) {
    ExceptionAnalytic::Instance().AddException("[WeaponDropManager.DropWeapon(Hashtable)] Dropped weapon not found!");
  }
}

bool DroppedWeaponController::Lay(const DroppedWeaponData& data, const Weapon& weapon, const std::string& modelName) {
  const LoadedWeaponInfo model = PersonModelLoader::LoadWeapon(modelName, nullptr, GameLayers::DROPPED_WEAPON);
  if (!model.WeaponObject) {
    return false;
  }
  ShowModel(model, data);
  // A pooled model may still have the component from an earlier drop, which is then filled anew.
  Ref<DropWeaponBehaviour> behaviour = model.WeaponObject->Get<DropWeaponBehaviour>();
  if (!behaviour) {
    behaviour = model.WeaponObject->Add<DropWeaponBehaviour>();
  }
  behaviour->Init(data, weapon.SystemName());
  // Stores the name that did load, which may be the one for the type, so that the model is pooled
  // under that same name.
  _droppedWpns.push_back({data.DropID, data.TimeWhenDropWillDisappear, behaviour, modelName});
  Toss(model.WeaponObject->Get<WeaponSettings>());
  return true;
}

Ref<DropWeaponBehaviour> DroppedWeaponController::RemoveDrop(std::uint8_t dropID) {
  const auto found = std::ranges::find(_droppedWpns, dropID, &Drop::ID);
  if (found == _droppedWpns.end()) {
    return nullptr;
  }
  // A copy, because the erase ends the record and PutAway still needs it.
  const Drop drop = *found;
  _droppedWpns.erase(found);
  PutAway(drop);
  // The model is inactive and pooled by now, but its behaviour still holds the data of this drop.
  return drop.Behaviour;
}

void DroppedWeaponController::PutAway(const Drop& drop) {
  // The model can be gone before its record is; then there is nothing to pool.
  if (!drop.Behaviour) {
    return;
  }
  engine::Object& object = drop.Behaviour->Owner();
  if (const std::string name = object.Name(); name.ends_with(WEAPON_DROPPED_NAME_SUFIX)) {
    object.SetName(name.substr(0, name.size() - WEAPON_DROPPED_NAME_SUFIX.size()));
  }
  SetPhysicsState(object.Get<WeaponSettings>(), false);
  if (const auto view = object.GetInDescendants<BaseWeaponViewController>(true)) {
    view->AddToPool();
  }
  PoolWrapper::Instance().AddObjectToPool(GroupKey::ThirdLookWeapon, object, drop.PoolName);
  object.SetActive(false);
}

void DroppedWeaponController::Clean() {
  while (!_droppedWpns.empty()) {
    RemoveDrop(_droppedWpns.back().ID);
  }
}

void DroppedWeaponController::Update() {
  // The count falls only once a player is set. It starts at 15, so 14 calls return here and the
  // 15th does the work.
  if (!IsInited() || --_currentFrame > 0) {
    return;
  }
  _currentFrame = FRAME_TO_SKIP_BEFORE_UPDATE;
  // Backwards, because a removal shifts only the entries behind it: taking B out of A, B, C moves
  // C to index 1, and the loop goes on with 0.
  for (std::size_t i = _droppedWpns.size(); i-- > 0;) {
    if (BattleServerTimeManager::Since(_droppedWpns[i].DisappearsAt) > 0) {
      RemoveDrop(_droppedWpns[i].ID);
    }
  }
  OnFoundDroppedWeaponEvent(CheckIfPlayerHasNearbyDroppedWeapon(*_localPlayer));
}

Ref<DropWeaponBehaviour> DroppedWeaponController::CheckIfPlayerHasNearbyDroppedWeapon(
    Battle::IBattlePlayer& player) const {
  Ref<DropWeaponBehaviour> nearest;
  // The limit is a square: 4 means 2 units. A weapon 1.5 units away passes with 2.25, one at
  // exactly 2 doesn't, and of two equally near the earlier drop stays.
  float nearestSqrDistance = MAX_SQR_DIST_TO_PICK_WPN_IN_UNITS;
  for (const Ref<DropWeaponBehaviour>& drop : Drops()) {
    const float sqrDistance = (drop->Owner().Position() - player.Owner().Position()).SquaredLength();
    if (sqrDistance < nearestSqrDistance) {
      nearest = drop;
      nearestSqrDistance = sqrDistance;
    }
  }
  return nearest;
}

std::vector<Ref<DropWeaponBehaviour>> DroppedWeaponController::Drops() const {
  std::vector<Ref<DropWeaponBehaviour>> drops;
  for (const Drop& drop : _droppedWpns) {
    if (drop.Behaviour) {
      drops.push_back(drop.Behaviour);
    }
  }
  return drops;
}

void DroppedWeaponController::SetPhysicsState(const Ref<WeaponSettings>& settings, bool active) {
  if (!settings) {
    Log::Error(Format("[WeaponDropManager.SetPhysicsState(...)] Error! bwi is null! active={0}", active));
    return;
  }
  // Active means moved by physics, hence not kinematic, and able to collide. Body and collider may
  // each be absent.
  if (settings->RigidBody()) {
    settings->RigidBody()->SetIsKinematic(!active);
  }
  if (settings->Collider()) {
    settings->Collider()->SetEnabled(active);
  }
}
