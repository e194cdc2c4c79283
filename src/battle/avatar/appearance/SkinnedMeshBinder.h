#pragma once

#include <span>
#include <string_view>

#include "engine/render/SkinnedRenderer.h"

// For whoever makes skins: fits a skinned mesh to the order of the character's bones. It changes the shared mesh.
// The game itself doesn't use it.
class SkinnedMeshBinder : public engine::Component {
 public:
  static std::span<const std::string_view> CharacterSkinBonesOrder();

  // Gives its mesh to the renderer of its object.
  void Bind();
  // Moves the named bones to the places of their names; the mesh deforms as before.
  static void Process(engine::SkinnedRenderer& renderer, std::span<const std::string_view> newOrder);
  // One after the other: an index counts in what the ones before it have left.
  static void RemoveBoneFromSkinning(engine::SkinnedRenderer& renderer, std::span<const int> boneIndices);
  // Whatever its weight.
  static bool IsVertexUseBone(const engine::BoneWeight& boneWeight, int boneIndex);

 private:
  engine::Ref<engine::Mesh> _meshForBind;

  COMPONENT(SkinnedMeshBinder, engine::Component)
  FIELDS(FIELD_AS(_meshForBind, "meshforBind"))
};
