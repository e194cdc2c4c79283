#pragma once

#include <optional>

#include "battle/avatar/appearance/ClothModel.h"
#include "battle/avatar/appearance/SkinType.h"
#include "engine/render/Mesh.h"

// The meshes of a skin, from the finest to the coarsest.
struct SkinInfo {
  engine::Ref<engine::Mesh> lod0;
  engine::Ref<engine::Mesh> lod1;
  engine::Ref<engine::Mesh> lod2;
  FIELDS(lod0, lod1, lod2)

  SkinInfo() = default;
  // The group has three levels, and each begins with a skinned renderer.
  explicit SkinInfo(const engine::LodGroup& group);
  void AttachToLODGroup(const engine::LodGroup& group) const;
};

// A skin that players buy, below "CharacterSkins/".
class PlayerSkinAsset : public engine::DataAsset {
 public:
  const SkinInfo& Skin() const { return _skin; }
  const engine::Ref<engine::Material>& BattleSkinMaterial() const { return _battleSkinMaterial; }

 private:
  SkinInfo _skin;
  engine::Ref<engine::Material> _battleSkinMaterial;

  COMPONENT(PlayerSkinAsset, engine::DataAsset)
  FIELDS(FIELD_AS(_skin, "skin"), FIELD_AS(_battleSkinMaterial, "BattleSkinMaterial"))
};

// The body of a character on one side. Another skin only swaps its meshes and its material.
class SkinModel : public ClothModel {
 public:
  SkinType Skin() const { return _skin; }
  // What only the default skin has, and a hat may replace; may be none.
  const engine::Ref<engine::Object>& Addition() const { return _skinAdditionParent; }
  void SetAdditionVisualState(bool state);

  // They remember the present look as the default one, unless it is known already.
  void CacheSkin();
  void CacheSkinMesh();
  void ClearCache();
  void ClearSkinCache() { _cachedDefaultSkinInfo.reset(); }

  void AttachSkin(const SkinInfo& skinInfo);
  void AttachSkin(const PlayerSkinAsset& skinAsset);
  void Revert() override;
  // Only the meshes.
  void RevertToCacheSkin();

 private:
  SkinType _skin = SkinType::none;
  engine::Ref<engine::Object> _skinAdditionParent;

  std::optional<SkinInfo> _cachedDefaultSkinInfo;

  COMPONENT(SkinModel, ClothModel)
  FIELDS(FIELD_AS(_skin, "Skin"), FIELD_AS(_skinAdditionParent, "skinAdditionParent"))
};
