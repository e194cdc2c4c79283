#pragma once

#include <optional>

#include "battle/presentation/weapon_parts/LODGroupInfo.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/render/LodGroup.h"
#include "engine/render/Material.h"

// Something that a character wears, in its levels of detail. Without a group of levels it can't be shown, hidden or
// given a material.
class ClothModel : public engine::Component, public ILODManager {
 public:
  // That of its object; a copy's ends with "(Clone)".
  std::string SystemName() const { return Owner().Name(); }
  JexWearType WearType() const { return _wearType; }

  // On its own object, else the first one below it.
  engine::Ref<engine::LodGroup> ActiveLODGroup();
  // Null without a group.
  LODGroupInfo* ActiveLODGroupInfo();
  // Makes a group from the names of its renderers unless its object has one.
  void InitLODGroup() override;

  // Remembers the present material as the one to revert to, unless it knows one.
  void CacheMaterial();
  void ClearMaterialCache() { _cachedDefaultMaterial = nullptr; }
  virtual void Revert();
  virtual void SetMaterial(const engine::Ref<engine::Material>& material);
  // Only for the best level.
  void SetMenuMat(const engine::Ref<engine::Material>& material);
  void SetShader(const std::string& shader);
  void SetupMaterial(float rimPower, float rimShift);

  void Show() { SetVisualState(true); }
  void Hide() { SetVisualState(false); }
  virtual void SetVisualState(bool state);

 private:
  std::vector<engine::Ref<engine::Renderer>> Renderers();

  JexWearType _wearType = JexWearType::None;

  engine::Ref<engine::LodGroup> _activeLODGroup;
  std::optional<LODGroupInfo> _lodGroupInfo;
  engine::Ref<engine::Material> _cachedDefaultMaterial;

  COMPONENT(ClothModel, engine::Component, ILODManager)
  FIELDS(FIELD_AS(_wearType, "WearType"))
};

// Several cloth models that are switched together. The game itself doesn't use it: PlayerAppearance does the job.
class ClothModelController {
 public:
  ClothModelController(std::string systemName, JexWearType wearType)
      : _systemName(std::move(systemName)), _wearType(wearType) {}

  const std::string& SystemName() const { return _systemName; }
  JexWearType WearType() const { return _wearType; }
  void Add(const engine::Ref<ClothModel>& clothModel) { _clothModels.push_back(clothModel); }

  void Revert();
  void SetMaterial(const engine::Ref<engine::Material>& material);
  void SetShader(const std::string& shader);
  void SetActive(bool on);
  // The first model of the type.
  void ShowPart(JexWearType wearType) { SetPartState(wearType, true); }
  void HidePart(JexWearType wearType) { SetPartState(wearType, false); }

  // What stands between the second and the third "_"; it tells hair ("hair") and masks that hide the head ("H").
  static std::string GetSecondaryName(std::string_view name);
  void HideHair();
  bool IsMaskHidingHead() const;

 private:
  std::vector<engine::Ref<ClothModel>> Present() const;
  void SetPartState(JexWearType wearType, bool state);

  std::string _systemName;
  JexWearType _wearType;
  std::vector<engine::Ref<ClothModel>> _clothModels;
};
