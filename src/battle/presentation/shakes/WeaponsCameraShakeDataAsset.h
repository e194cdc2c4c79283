#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "battle/presentation/shakes/CameraShakeParameters.h"
#include "data/catalogue/WeaponType.h"
#include "engine/assets/Asset.h"

namespace WeaponsData {

struct WeaponCameraShakeSpot {
  float MinX = 0;
  float MaxX = 0;
  float MinY = 0;
  float MaxY = 0;
  float MinZ = 0;
  float MaxZ = 0;
  FIELDS(MinX, MaxX, MinY, MaxY, MinZ, MaxZ)
};

struct WeaponCameraShakeRadius {
  float MinRadius = 0;
  float MaxRadius = 0;
  FIELDS(MinRadius, MaxRadius)
};

struct DefaultWeaponCameraShotShakeData {
  float ShakeReturn = 0;
  bool LimitReturn = false;
  bool Random = false;
  bool Additive = false;
  ShakeSettingType ShakeType = ShakeSettingType::None;
  WeaponCameraShakeSpot WeaponSpreadSpot;
  WeaponCameraShakeRadius WeaponSpreadRadius;
  FIELDS(ShakeReturn, LimitReturn, Random, Additive, ShakeType, WeaponSpreadSpot, WeaponSpreadRadius)
};

struct WeaponCameraShakeData {
  WeaponType wt = WeaponType::NONE;
  DefaultWeaponCameraShotShakeData defualtShotSpreadData;
  FIELDS(wt, defualtShotSpreadData)
};

// The kick of each type of weapon, for models that have none of their own.
class WeaponsCameraShakeDataAsset : public engine::DataAsset {
 public:
  static constexpr std::string_view ASSET_PATH = "Weapons/DataAssets/WeaponsCameraShakeDataAsset";

  // None, with an error line, when it is missing.
  static engine::Ref<WeaponsCameraShakeDataAsset> Instance();
  // Loads it ahead of the first shot.
  static void Init() { Instance(); }

  std::vector<WeaponCameraShakeData> DefaultWeaponsData;

  COMPONENT(WeaponsCameraShakeDataAsset, engine::DataAsset)
  FIELDS(DefaultWeaponsData)
};

// One player's copy of the asset's kicks.
class DefaultShakes {
 public:
  void Load();
  // Those of the machine gun for a type without its own; none when the asset lacks these, too.
  CameraShakeParameters* Find(WeaponType type);

 private:
  std::map<WeaponType, CameraShakeParameters> _shakes;
};

}  // namespace WeaponsData
