#pragma once

#include <string_view>
#include <vector>

#include "battle/avatar/kinematics/PoseRecords.h"
#include "engine/core/Object.h"

// Poses of weapons by their system names. An unknown name has no offset and no turn.
// The game itself doesn't use it: the server says how a drop lies.
struct WeaponConfigData {
  WeaponConfigData() = default;
  // For authors: the poses that these objects have in the world, by their names.
  explicit WeaponConfigData(const std::vector<engine::Ref<engine::Object>>& objects);

  std::vector<OrientationData> data;
  FIELDS(data)

  engine::Quat GetOrientation(std::string_view name) const;
  engine::Vec3 GetPosition(std::string_view name) const;
};

// The poses of "WeaponConfig/config".
namespace WeaponTransformConfiguration {

engine::Quat GetWeaponDropOrientation(std::string_view systemName);
engine::Vec3 GetWeaponDropPositionOffset(std::string_view systemName);

}  // namespace WeaponTransformConfiguration
