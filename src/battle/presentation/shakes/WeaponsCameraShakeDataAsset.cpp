/*
 * Turns the asset's kicks into CameraShakeParameters, kept by weapon type. Load fills the map and
 * Find looks in it, so Find gives null before Load or when the asset is missing.
 */
#include "battle/presentation/shakes/WeaponsCameraShakeDataAsset.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace WeaponsData {

REGISTER(WeaponsCameraShakeDataAsset)

namespace {

CameraShakeParameters ToParameters(const DefaultWeaponCameraShotShakeData& data) {
  const WeaponCameraShakeSpot& spot = data.WeaponSpreadSpot;
  // The asset lists the box axis by axis, while Spot wants its two corners, so the numbers are
  // regrouped here.
  return {.Radius = {data.WeaponSpreadRadius.MinRadius, data.WeaponSpreadRadius.MaxRadius},
          .Spot = {{spot.MinX, spot.MinY, spot.MinZ}, {spot.MaxX, spot.MaxY, spot.MaxZ}},
          .ParametersType = data.ShakeType,
          .ShakeReturn = data.ShakeReturn,
          .LimitReturn = data.LimitReturn,
          .Random = data.Random,
          .Additive = data.Additive};
}

}  // namespace

engine::Ref<WeaponsCameraShakeDataAsset> WeaponsCameraShakeDataAsset::Instance() {
  const auto asset = engine::Assets::Load<WeaponsCameraShakeDataAsset>(ASSET_PATH);
  if (!asset) {
    engine::Log::Error(Format("[WeaponsCameraShakeDataAsset] Can't find weapon camera shake asset at {0}", ASSET_PATH));
  }
  return asset;
}

void DefaultShakes::Load() {
  if (const auto asset = WeaponsCameraShakeDataAsset::Instance()) {
    for (const WeaponCameraShakeData& entry : asset->DefaultWeaponsData) {
      // A type listed twice keeps its last entry.
      _shakes[entry.wt] = ToParameters(entry.defualtShotSpreadData);
    }
  }
}

CameraShakeParameters* DefaultShakes::Find(WeaponType type) {
  // A type without an entry gets the machine gun's own parameters and not a copy, so the two share
  // one alternating sign.
  const auto found = _shakes.find(_shakes.contains(type) ? type : WeaponType::MACHINE_GUN);
  return found == _shakes.end() ? nullptr : &found->second;
}

}  // namespace WeaponsData
