/*
 * Hands a mesh to the draw list together with one matrix for each bone that bends it. Bones come
 * from a list that was set, or are looked up by name and kept in _found until the mesh changes;
 * Pose and WorldBounds get them through Bones. Blend shapes are mixed on the processor, into a
 * copy that Draw makes when it is missing and some weight isn't zero. A new mesh or a changed
 * weight drops that copy.
 */
#include "engine/render/SkinnedRenderer.h"

#include "engine/render/Device.h"

namespace engine {

REGISTER(SkinnedRenderer)

namespace {

// Each child is tested before what hangs below it, and its whole branch before the next child, so
// of two equal names the first in that order wins. The object itself isn't tested; Bones does that
// for the top.
Object* FindBelow(const Object& object, const std::string& name) {
  for (const std::unique_ptr<Object>& child : object.Children()) {
    if (child->Name() == name) {
      return child.get();
    }
    if (Object* found = FindBelow(*child, name)) {
      return found;
    }
  }
  return nullptr;
}

}  // namespace

void SkinnedRenderer::SetSharedMesh(const Ref<Mesh>& mesh) {
  _mesh = mesh;
  // The copy and the found bones belong to the old mesh. The weights stay and may outnumber the
  // new mesh's shapes, which is why Draw takes the smaller count.
  _shaped = nullptr;
  _found.clear();
}

void SkinnedRenderer::SetBones(std::vector<Ref<Object>> bones) {
  _bones = std::move(bones);
}

const std::vector<Ref<Object>>& SkinnedRenderer::Bones() const {
  if (!_bones.empty()) {
    return _bones;
  }
  if (_found.empty() && _mesh) {
    const Ref<Object> parent = Owner().Parent();
    const Object& top = _rootBone ? *_rootBone : parent ? *parent : Owner();
    for (const std::string& name : _mesh->BoneNames()) {
      // A name that isn't found still takes its place as an empty entry, else the bones after it
      // would slip to the wrong bind poses.
      _found.emplace_back(top.Name() == name ? const_cast<Object*>(&top) : FindBelow(top, name));
    }
  }
  return _found;
}

float SkinnedRenderer::BlendShapeWeight(int index) const {
  return index >= 0 && index < static_cast<int>(_weights.size()) ? _weights[static_cast<std::size_t>(index)] : 0;
}

void SkinnedRenderer::SetBlendShapeWeight(int index, float weight) {
  if (index < 0 || !_mesh || index >= static_cast<int>(_mesh->BlendShapes().size())) {
    throw OutOfRange("The mesh has no such blend shape");
  }
  _weights.resize(_mesh->BlendShapes().size());
  if (_weights[static_cast<std::size_t>(index)] != weight) {
    _weights[static_cast<std::size_t>(index)] = weight;
    _shaped = nullptr;
  }
}

std::vector<Matrix> SkinnedRenderer::Pose() const {
  std::vector<Matrix> pose;
  if (!_mesh) {
    return pose;
  }
  const std::vector<Ref<Object>>& bones = Bones();
  const std::vector<Matrix>& bindPoses = _mesh->BindPoses();
  for (std::size_t i = 0; i < bones.size(); ++i) {
    const Matrix& place = bones[i] ? bones[i]->LocalToWorld() : Owner().LocalToWorld();
    // The bind pose takes a point from the mesh into the bone's space, and the bone's place takes
    // it on to the world.
    pose.push_back(i < bindPoses.size() ? place * bindPoses[i] : place);
  }
  return pose;
}

Box SkinnedRenderer::WorldBounds() const {
  if (!_mesh) {
    return {Owner().Position(), {}};
  }
  const std::vector<Ref<Object>>& bones = Bones();
  if (bones.empty()) {
    return BoxInWorld(_mesh->Bounds(), Owner().LocalToWorld());
  }
  // Around all bones, wide enough for what hangs on the outermost ones.
  Box bounds{bones.front() ? bones.front()->Position() : Owner().Position(), {}};
  for (const Ref<Object>& bone : bones) {
    if (bone) {
      bounds.Grow(bone->Position());
    }
  }
  const float reach = _mesh->BoneNames().empty() ? _mesh->Bounds().Extents.Length() / 4 : BoneReach();
  bounds.Extents += Vec3::One() * reach;
  return bounds;
}

float SkinnedRenderer::BoneReach() const {
  const Box box = _mesh->Bounds();
  // By the triangle inequality no point of the box lies farther from the mesh's origin: lengths of
  // 1 and 2 give 3.
  return box.Centre.Length() + box.Extents.Length();
}

void SkinnedRenderer::Draw(const Camera&, DrawList& list) {
  if (!_mesh) {
    return;
  }
  const auto moved = [](float weight) { return weight != 0; };
  if (_shaped == nullptr && std::any_of(_weights.begin(), _weights.end(), moved)) {
    _shaped = std::make_shared<MeshData>(*_mesh->Data());
    for (std::size_t shape = 0; shape < std::min(_weights.size(), _mesh->BlendShapes().size()); ++shape) {
      const std::vector<Vec3>& offsets = _mesh->BlendShapes()[shape].Offsets;
      for (std::size_t i = 0; i < std::min(offsets.size(), _shaped->Vertices.size()); ++i) {
        // Shapes add up, and a weight of 50 adds half of the offset.
        _shaped->Vertices[i] += offsets[i] * (_weights[shape] / 100);
      }
    }
  }
  DrawItem& item = list.Items.emplace_back();
  item.Mesh = _shaped != nullptr ? _shaped : _mesh->Data();
  item.Place = Owner().LocalToWorld();
  // Read before the matrices are appended: with 20 in the list and 30 bones here, the item owns 20
  // to 49.
  item.FirstBone = static_cast<std::uint32_t>(list.Bones.size());
  const std::vector<Matrix> pose = Pose();
  item.BoneCount = static_cast<std::uint32_t>(pose.size());
  list.Bones.insert(list.Bones.end(), pose.begin(), pose.end());
  item.Tint = _colour;
  item.Paint = SharedMaterial().Get();
  item.CastsShadow = true;
  item.Transparent = IsTransparent(item.Paint, _colour);
}

}  // namespace engine
