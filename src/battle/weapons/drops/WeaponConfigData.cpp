/*
 * Looks up how a weapon lies, by its system name, in a list of pose records. The list is either
 * built from placed objects or read from the config asset, which the two free functions share
 * through Poses.
 */
#include "battle/weapons/drops/WeaponConfigData.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/json/Json.h"

WeaponConfigData::WeaponConfigData(const std::vector<engine::Ref<engine::Object>>& objects) {
  for (const engine::Ref<engine::Object>& object : objects) {
    data.emplace_back(object->Name(), object->Position(), object->Rotation());
  }
}

engine::Quat WeaponConfigData::GetOrientation(std::string_view name) const {
  // The first record with the name wins; a later duplicate is not reached.
  const auto found = std::ranges::find(data, name, &OrientationData::name);
  return found == data.end() ? engine::Quat() : found->CreateOrientation();
}

engine::Vec3 WeaponConfigData::GetPosition(std::string_view name) const {
  const auto found = std::ranges::find(data, name, &OrientationData::name);
  return found == data.end() ? engine::Vec3() : found->CreatePosition();
}

namespace WeaponTransformConfiguration {

namespace {

const WeaponConfigData& Poses() {
  // Loaded at the first lookup and kept for the whole run. A failed read gives an empty list, so
  // each name then gets the default pose.
  static const WeaponConfigData poses = [] {
    const auto file = engine::Assets::Load<engine::TextAsset>("WeaponConfig/config");
    return engine::Json::Read<WeaponConfigData>(file ? file->Text() : "").value_or(WeaponConfigData());
  }();
  return poses;
}

}  // namespace

engine::Quat GetWeaponDropOrientation(std::string_view systemName) {
  return Poses().GetOrientation(systemName);
}

engine::Vec3 GetWeaponDropPositionOffset(std::string_view systemName) {
  return Poses().GetPosition(systemName);
}

}  // namespace WeaponTransformConfiguration
