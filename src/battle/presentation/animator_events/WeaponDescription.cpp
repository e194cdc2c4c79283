/*
 * Builds the folders of weapon effects and finds the places on a weapon's model where parts hang.
 * Both are plain mappings from an enum to the names of folders or objects, so they hold only as
 * long as the assets keep those names.
 */
#include "battle/presentation/animator_events/WeaponDescription.h"

#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/text/Texts.h"
#include "foundation/Utils.h"

std::string EffectPath::fullPath() const {
  // The path takes the place of "Assets" in the data folder: "D:/Game/Assets" with
  // "Assets/Sounds/" gives "D:/Game/Assets/Sounds/". Every "Assets" in the folder is replaced, and
  // the extension isn't added.
  return engine::ReplaceAll(engine::App::DataFolder(), "Assets", path);
}

namespace WeaponEditorDescription {

EffectPath WeaponDescription::GetPathToEffect(Text startFromDir, WeaponEffectType effectType,
                                              AnimationBindType bindType, Text defaultExtension) {
  const std::string start(startFromDir);
  // A number outside the enum, which loaded data could hold, adds no folder.
  const std::string look = bindType == AnimationBindType::ThirdLook   ? "Enemy/"
                           : bindType == AnimationBindType::FirtsLook ? "Me/"
                                                                      : "";
  switch (effectType) {
    case WeaponEffectType::BulletEffect:
      // Bullets are the same for both looks, so the bind type plays no part.
      return {start + "WeaponEffects/Bulets/", "prefab"};
    case WeaponEffectType::MuzzleEffect:
      // No slash stands before the look because it completes the folder's name: from "Assets/",
      // the third look gives "Assets/WeaponEffects/EffectsEnemy/".
      return {start + "WeaponEffects/Effects" + look, "prefab"};
    case WeaponEffectType::SoundEffect:
      return {start + "Sounds/Sounds" + look, "wav"};
  }
  // Reached only by a value outside the enum, and the one place where the caller's extension
  // counts.
  return {start + look, std::string(defaultExtension)};
}

engine::Ref<engine::Object> WeaponDescription::FindSlotContainer(const engine::Ref<engine::Object>& weaponTransform,
                                                                 WeaponPart::Type type) {
  // The search goes through the whole model below the weapon, so a dummy may sit at any depth.
  switch (type) {
    case WeaponPart::Type::OPTIC:
      return Vexil::Utils::FindTransformRecursively(weaponTransform, Optic_dummy_name);
    case WeaponPart::Type::MUZZLE:
      return Vexil::Utils::FindTransformRecursively(weaponTransform, Suppressor_dummy_name);
    case WeaponPart::Type::UNDERBARREL:
      return Vexil::Utils::FindTransformRecursively(weaponTransform, FLLS_dummy_name);
    case WeaponPart::Type::MAGAZINE:
      return Vexil::Utils::FindTransformRecursively(weaponTransform, Magazine_dummy_name);
    case WeaponPart::Type::BUTT:
      return Vexil::Utils::FindTransformRecursively(weaponTransform, Butt_dummy_name);
    case WeaponPart::Type::TRINKET:
      return Vexil::Utils::FindTransformRecursively(weaponTransform, Trinket_dummy_name);
    default:
      engine::Log::Error("cant find transform for slot type: " + NameOf(type));
      return {};
  }
}

}  // namespace WeaponEditorDescription
