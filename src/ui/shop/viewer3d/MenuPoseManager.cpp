/*
 * Keeps a table of menu poses, one per weapon model name, and applies them. The table is filled
 * from a text asset when the component is created; a pose looked up by name is then put on the
 * weapon object and on each hand separately.
 */
#include "ui/shop/viewer3d/MenuPoseManager.h"

#include "engine/json/Json.h"

namespace GameUI {

REGISTER(MenuPoseManager)

MenuWeaponConfiguration::MenuWeaponConfiguration(const std::string& name, const engine::Object& weapon,
                                                 const InverseKinematics& leftHand, const InverseKinematics* rightHand)
    : leftHandConfiguration(name, leftHand),
      WeaponTransformation(name, weapon.LocalPosition(), weapon.LocalRotation()),
      weaponSystemName(name) {
  if (rightHand != nullptr) {
    rightHandConfiguration = {name, *rightHand};
  }
}

void MenuWeaponConfiguration::ApplyWeaponOrientation(engine::Object& weapon) const {
  weapon.SetLocalPosition(WeaponTransformation.CreatePosition());
  weapon.SetLocalRotation(WeaponTransformation.CreateOrientation());
}

// The result points into the vector, so it holds only until SetConfiguration adds an entry.
const MenuWeaponConfiguration* MenuConfiguration::GetConfiguration(std::string_view weaponSystemName) const {
  const auto found = std::ranges::find(weaponsMenuData, weaponSystemName, &MenuWeaponConfiguration::weaponSystemName);
  return found == weaponsMenuData.end() ? nullptr : &*found;
}

// The search goes by the given name, but the entry is stored with the name inside config. The two
// must agree, or the next lookup misses it.
void MenuConfiguration::SetConfiguration(std::string_view name, MenuWeaponConfiguration config) {
  const auto found = std::ranges::find(weaponsMenuData, name, &MenuWeaponConfiguration::weaponSystemName);
  (found == weaponsMenuData.end() ? weaponsMenuData.emplace_back() : *found) = std::move(config);
}

void MenuPoseManager::OnCreated() {
  _configuration =
      engine::Json::Read<MenuConfiguration>(std::string_view(_dataSource->Text())).value_or(_configuration);
}

}  // namespace GameUI
