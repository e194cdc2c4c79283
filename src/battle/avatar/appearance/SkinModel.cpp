/*
 * Swaps the three level meshes and the material of a character's body, and reverts them. CacheSkin
 * remembers the present look, AttachSkin overwrites the meshes in the active level group, and
 * Revert sends the remembered meshes down the same path.
 */
#include "battle/avatar/appearance/SkinModel.h"

#include "engine/render/SkinnedRenderer.h"

REGISTER(PlayerSkinAsset)
REGISTER(SkinModel)

namespace {

engine::SkinnedRenderer& RendererOf(const engine::LodGroup& group, std::size_t level) {
  return *group.Levels().at(level).Renderers.at(0).Cast<engine::SkinnedRenderer>();
}

}  // namespace

SkinInfo::SkinInfo(const engine::LodGroup& group)
    : lod0(RendererOf(group, 0).SharedMesh()),
      lod1(RendererOf(group, 1).SharedMesh()),
      lod2(RendererOf(group, 2).SharedMesh()) {}

void SkinInfo::AttachToLODGroup(const engine::LodGroup& group) const {
  RendererOf(group, 0).SetSharedMesh(lod0);
  RendererOf(group, 1).SetSharedMesh(lod1);
  RendererOf(group, 2).SetSharedMesh(lod2);
}

void SkinModel::SetAdditionVisualState(bool state) {
  if (_skinAdditionParent) {
    _skinAdditionParent->SetActive(state);
  }
}

void SkinModel::CacheSkin() {
  CacheSkinMesh();
  CacheMaterial();
}

void SkinModel::CacheSkinMesh() {
  // Until the cache is cleared only the first successful call stores anything, since a later one
  // would take an attached skin for the default. It has to run before the first AttachSkin, which
  // doesn't do it itself.
  if (!_cachedDefaultSkinInfo && ActiveLODGroup()) {
    _cachedDefaultSkinInfo.emplace(*ActiveLODGroup());
  }
}

void SkinModel::ClearCache() {
  ClearSkinCache();
  ClearMaterialCache();
}

void SkinModel::AttachSkin(const SkinInfo& skinInfo) {
  if (ActiveLODGroup()) {
    skinInfo.AttachToLODGroup(*ActiveLODGroup());
  }
}

void SkinModel::AttachSkin(const PlayerSkinAsset& skinAsset) {
  AttachSkin(skinAsset.Skin());
  SetMaterial(skinAsset.BattleSkinMaterial());
}

void SkinModel::Revert() {
  RevertToCacheSkin();
  ClothModel::Revert();
}

void SkinModel::RevertToCacheSkin() {
  if (_cachedDefaultSkinInfo) {
    AttachSkin(*_cachedDefaultSkinInfo);
  }
}
