#pragma once

#include "battle/avatar/kinematics/InverseKinematics.h"
#include "engine/assets/Asset.h"

namespace GameUI {

// How the soldier of the menu holds one weapon.
struct MenuWeaponConfiguration {
  MenuWeaponConfiguration() = default;
  // As it is held now. The right hand may be none.
  MenuWeaponConfiguration(const std::string& name, const engine::Object& weapon, const InverseKinematics& leftHand,
                          const InverseKinematics* rightHand);

  InverseKinematicsConfiguration leftHandConfiguration;
  InverseKinematicsConfiguration rightHandConfiguration;
  OrientationData WeaponTransformation;
  std::string weaponSystemName;  // the name of its model
  FIELDS(leftHandConfiguration, rightHandConfiguration, WeaponTransformation, weaponSystemName)

  void ApplyWeaponOrientation(engine::Object& weapon) const;
  void ApplyLeftHandData(InverseKinematics& hand) const { leftHandConfiguration.ApplyData(hand); }
  void AplyRightHandData(InverseKinematics& hand) const { rightHandConfiguration.ApplyData(hand); }
};

struct MenuConfiguration {
  std::vector<MenuWeaponConfiguration> weaponsMenuData;
  FIELDS(weaponsMenuData)

  bool IsEmpty() const { return weaponsMenuData.empty(); }
  // Null without one.
  const MenuWeaponConfiguration* GetConfiguration(std::string_view weaponSystemName) const;
  void SetConfiguration(std::string_view name, MenuWeaponConfiguration config);
};

// Reads the file of these poses.
class MenuPoseManager : public engine::Component {
 public:
  const MenuConfiguration& Configuration() const { return _configuration; }

 protected:
  void OnCreated() override;

 private:
  engine::Ref<engine::TextAsset> _dataSource;
  MenuConfiguration _configuration;

  COMPONENT(MenuPoseManager, engine::Component)
  FIELDS(FIELD_AS(_dataSource, "dataSource"))
};

}  // namespace GameUI
