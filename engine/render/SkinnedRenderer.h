#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

// Shows a mesh that follows bones: objects whose poses an animator writes. In a template:
//   {"type": "SkinnedRenderer", "fields": {"Mesh": {"asset": "Meshes/Soldier"}, "RootBone": {"ref": "../Hips"}}}
class SkinnedRenderer : public Renderer {
 public:
  Ref<Mesh> SharedMesh() const { return _mesh; }
  void SetSharedMesh(const Ref<Mesh>& mesh);

  // In the order of the mesh's bind poses. Without a list they are found by the mesh's bone names below the root bone,
  // or below the object that holds this one.
  const std::vector<Ref<Object>>& Bones() const;
  void SetBones(std::vector<Ref<Object>> bones);
  Ref<Object> RootBone() const { return _rootBone; }

  engine::Colour Colour() const { return _colour; }
  void SetColour(const engine::Colour& colour) { _colour = colour; }

  // 0 to 100; shapes beyond those of the mesh read 0.
  float BlendShapeWeight(int index) const;
  void SetBlendShapeWeight(int index, float weight);

  Box WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;
  // From the mesh to the world, one for each bone.
  std::vector<Matrix> Pose() const;

 private:
  float BoneReach() const;

  Ref<Mesh> _mesh;
  std::vector<Ref<Object>> _bones;
  mutable std::vector<Ref<Object>> _found;  // by the names of the mesh
  Ref<Object> _rootBone;
  engine::Colour _colour = engine::Colour::White();
  std::vector<float> _weights;
  std::shared_ptr<MeshData> _shaped;  // the mesh with its blend shapes applied

  COMPONENT(SkinnedRenderer, Renderer)
  FIELDS(FIELD_AS(_mesh, "Mesh"), FIELD_AS(_bones, "Bones"), FIELD_AS(_rootBone, "RootBone"),
         FIELD_AS(_colour, "Colour"))
};

}  // namespace engine
