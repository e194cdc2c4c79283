/*
 * Rearranges or removes the bones of a skinned mesh. A bone's index ties three things together:
 * the renderer's bone list, the mesh's bind poses and the bone numbers in the vertex weights.
 * Process and RemoveBoneFromSkinning therefore change copies of all three in step and write them
 * back together at the end.
 */
#include "battle/avatar/appearance/SkinnedMeshBinder.h"

#include <algorithm>

#include "engine/core/Log.h"

REGISTER(SkinnedMeshBinder)

using ObjectRef = engine::Ref<engine::Object>;

std::span<const std::string_view> SkinnedMeshBinder::CharacterSkinBonesOrder() {
  // The position in the list is the index the bone shall get: CATRigSpine1 has 0, CATRigPelvis 5,
  // CATRigHead 8.
  static constexpr std::string_view ORDER[] = {
      "CATRigSpine1",         "CATRigSpine2",      "CATRigRLeg1",          "CATRigRibcage",
      "CATRigLLeg1",          "CATRigPelvis",      "CATRigLArmCollarbone", "CATRigLArm1",
      "CATRigHead",           "CATRigRArmDigit11", "CATRigRArmDigit12",    "CATRigRArmDigit13",
      "CATRigRArmPalm",       "CATRigRArmDigit31", "CATRigRArmDigit41",    "CATRigRArmDigit51",
      "CATRigRArmDigit52",    "CATRigRArmDigit53", "CATRigRArmDigit21",    "CATRigRArmDigit23",
      "CATRigRArmDigit22",    "CATRigRArmDigit43", "CATRigRArmDigit42",    "CATRigRArmDigit33",
      "CATRigRArmDigit32",    "CATRigRArm2",       "CATRigLArmDigit11",    "CATRigLArmDigit12",
      "CATRigLArmDigit13",    "CATRigLArmPalm",    "CATRigLArmDigit31",    "CATRigLArmDigit41",
      "CATRigLArmDigit51",    "CATRigLArmDigit52", "CATRigLArmDigit53",    "CATRigLArmDigit21",
      "CATRigLArmDigit23",    "CATRigLArmDigit22", "CATRigLArmDigit43",    "CATRigLArmDigit42",
      "CATRigLArmDigit33",    "CATRigLArmDigit32", "CATRigLArm2",          "CATRigRArm1",
      "CATRigRArmCollarbone", "CATRigLLeg2",       "CATRigRLeg2",          "CATRigRLegAnkle",
      "CATRigRLegDigit11",    "CATRigLLegAnkle",   "CATRigLLegDigit11",    "CATRigNeck"};
  return ORDER;
}

void SkinnedMeshBinder::Bind() {
  Get<engine::SkinnedRenderer>()->SetSharedMesh(_meshForBind);
  _meshForBind->RecalculateBounds();
  _meshForBind->RecalculateNormals();
  _meshForBind->RecalculateTangents();
}

void SkinnedMeshBinder::Process(engine::SkinnedRenderer& renderer, std::span<const std::string_view> newOrder) {
  const std::vector<ObjectRef> before = renderer.Bones();
  std::vector<ObjectRef> bones = before;
  for (std::size_t place = 0; place < newOrder.size(); ++place) {
    const auto found =
        std::ranges::find_if(bones, [&](const ObjectRef& bone) { return bone && bone->Name() == newOrder[place]; });
    if (found != bones.end() && place < bones.size()) {
      // A swap loses no bone; one without a name in the order just ends up elsewhere. With bones
      // A, B, C and the order C, A, the first swap gives C, B, A and the second C, A, B.
      std::swap(*found, bones[place]);
    } else if (found != bones.end()) {
      engine::Log::Error("something wrong skin {" + renderer.Name() +
                         "} templateOrder name:" + std::string(newOrder[place]));
    }
  }

  engine::Mesh& mesh = *renderer.SharedMesh();
  std::vector<int> newIndex;
  std::vector<engine::Matrix> bindPoses(mesh.BindPoses().size());
  for (std::size_t old = 0; old < before.size(); ++old) {
    // Maps each old index to the new one. In the example of A, B, C turned into C, A, B it holds
    // 1, 2, 0, so a weight on bone 0 (A) now names bone 1.
    newIndex.push_back(static_cast<int>(std::find(bones.begin(), bones.end(), before[old]) - bones.begin()));
    // A bind pose belongs to its bone and has to move with it, or the mesh would be deformed.
    bindPoses.at(newIndex.back()) = mesh.BindPoses().at(old);
  }
  std::vector<engine::BoneWeight> weights = mesh.BoneWeights();
  for (engine::BoneWeight& vertex : weights) {
    for (int& bone : vertex.Bones) {
      bone = newIndex.at(bone);
    }
  }
  renderer.SetBones(std::move(bones));
  mesh.SetBoneWeights(std::move(weights));
  mesh.SetBindPoses(std::move(bindPoses));
}

void SkinnedMeshBinder::RemoveBoneFromSkinning(engine::SkinnedRenderer& renderer, std::span<const int> boneIndices) {
  engine::Mesh& mesh = *renderer.SharedMesh();
  std::vector<ObjectRef> bones = renderer.Bones();
  std::vector<engine::BoneWeight> weights = mesh.BoneWeights();
  std::vector<engine::Matrix> bindPoses = mesh.BindPoses();
  // With bones A, B, C, D the indices 1, 1 remove B and then C, and a weight on D goes from 3 to 2
  // to 1.
  for (const int removed : boneIndices) {
    // An index outside the bones that are left is passed over.
    if (removed < 0 || removed >= std::ssize(bones)) {
      continue;
    }
    bones.erase(bones.begin() + removed);
    if (removed < std::ssize(bindPoses)) {
      bindPoses.erase(bindPoses.begin() + removed);
    }
    for (engine::BoneWeight& vertex : weights) {
      for (std::size_t slot = 0; slot < vertex.Bones.size(); ++slot) {
        if (vertex.Bones[slot] == removed) {
          // The slot needs an index that still exists, so it names bone 0, and the weight 0 keeps
          // that bone from pulling the vertex.
          vertex.Bones[slot] = 0;
          vertex.Weights[slot] = 0;
        } else if (vertex.Bones[slot] > removed) {
          // The bones behind the removed one have moved down by one place.
          --vertex.Bones[slot];
        }
      }
    }
  }
  renderer.SetBones(std::move(bones));
  mesh.SetBoneWeights(std::move(weights));
  mesh.SetBindPoses(std::move(bindPoses));
}

// A slot emptied by RemoveBoneFromSkinning names bone 0, so it counts as a use of bone 0.
bool SkinnedMeshBinder::IsVertexUseBone(const engine::BoneWeight& boneWeight, int boneIndex) {
  return std::ranges::count(boneWeight.Bones, boneIndex) > 0;
}
