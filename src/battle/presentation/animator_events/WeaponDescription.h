/*
 * Holds the names by which code and weapon assets find each other: folders to load from, bones
 * that carry weapons, and marker objects inside the models. The constants are views of literals,
 * so they stay valid for the whole run and cost no allocation. An EffectPath comes out of
 * GetPathToEffect as a folder, is extended with operator+ and becomes a place on disk through
 * fullPath.
 */
#pragma once

#include <string>
#include <string_view>

#include "battle/presentation/animator_events/AnimationEventData.h"
#include "data/catalogue/Weapon.h"

// The folder of a kind of effects.
struct EffectPath {
  std::string path;  // below the root of the assets
  // Without the dot, as in "wav".
  std::string extension;

  std::string fullPath() const;
  // Joins without a separator and keeps the extension: "Sounds/SoundsMe/" plus "shot" gives
  // "Sounds/SoundsMe/shot", still with "wav". The left side itself doesn't change.
  EffectPath operator+(std::string_view more) const { return {path + std::string(more), extension}; }
};

namespace WeaponEditorDescription {

// Where the assets of weapons lie, and how the objects of their models are named.
class WeaponDescription {
  using Text = std::string_view;

 public:
  // This and the other loading folders end in a slash, so that the name of an asset can follow
  // directly.
  static constexpr Text WeaponPart_Texture_Loading_Path = "WeaponParts/Textures/";
  static constexpr Text Accessories_Texture_Loading_Path = "Accessories/Textures/";
  static constexpr Text Weapon_Texture_Loading_Path = "Weapons/Textures/";
  static constexpr Text DynamicLoadingWeaponPartPath = "WeaponParts/";
  static constexpr Text DynamicLoadingWeaponPath = "Weapons/Prefabs/";
  static constexpr Text DynamicLoadingGrenadePath = "Grenades/Prefabs/";
  static constexpr Text DynamicLoadingAccessoryPath = "Accessories/";
  static constexpr Text DynamicLoadingFirstLookWeaponPath = "Weapons/FirstLookPrefabs/";

  static constexpr Text Right_Container_Name = "CATRigRWeapons";
  static constexpr Text Left_Container_Name = "CATRigLWeapons";
  // A path from the pelvis down, whose last step is Right_Container_Name written out again. If the
  // bone is renamed, both must change; the left side is built the same way.
  static constexpr Text ThirdLook_Path_To_Right_Weapon_Container =
      "CATRigPelvis/CATRigSpine0/CATRigSpine1/CATRigSpine2/CATRigRibcage/CATRigRArmCollarbone/CATRigRArm1/CATRigRArm2/"
      "CATRigRArmPalm/CATRigRWeapons";
  static constexpr Text ThirdLook_Path_To_Left_Weapon_Container =
      "CATRigPelvis/CATRigSpine0/CATRigSpine1/CATRigSpine2/CATRigRibcage/CATRigLArmCollarbone/CATRigLArm1/CATRigLArm2/"
      "CATRigLArmPalm/CATRigLWeapons";

  // The marker names below repeat this prefix in full and aren't built from it, so changing it
  // here alone doesn't rename them.
  static constexpr Text Standart_Weapon_Helper_Prefix = "Dummy_";
  static constexpr Text Standart_Weapon_Target_Name = "Dummy_target";
  static constexpr Text Standart_Weapon_Bullet_dummy_Name = "Dummy_bullet";
  static constexpr Text Standart_Side_Target_Name = "Dummy_side";
  static constexpr Text Optic_dummy_name = "Dummy_optical";
  static constexpr Text FLLS_dummy_name = "Dummy_FLLS";
  static constexpr Text Suppressor_dummy_name = "Dummy_suppressor";
  // The place where a magazine is mounted, which FindSlotContainer looks up; magazinePartName is a
  // different name, without the prefix.
  static constexpr Text Magazine_dummy_name = "Dummy_magazine";
  static constexpr Text Butt_dummy_name = "Dummy_butt";
  static constexpr Text Trinket_dummy_name = "Dummy_trinket";
  static constexpr Text Aim_dummy_name = "Dummy_aim";
  static constexpr Text Empty_Dummy_Delete_Name = "delete";
  static constexpr Text triggerPartName = "trigger";
  static constexpr Text boltPartName = "bolt";
  static constexpr Text magazinePartName = "magazine";

  // The start folder needs its own closing slash, since the rest is appended as it stands. The
  // default extension matters only for an effect type outside the enum.
  static EffectPath GetPathToEffect(Text startFromDir, WeaponEffectType effectType, AnimationBindType bindType,
                                    Text defaultExtension);
  // Where a part hangs; none when the model has no such place, and logged for a type that is never mounted.
  static engine::Ref<engine::Object> FindSlotContainer(const engine::Ref<engine::Object>& weaponTransform,
                                                       WeaponPart::Type type);
};

}  // namespace WeaponEditorDescription
