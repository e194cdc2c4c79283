/*
 * Samples an object's local pose, or a mesh's blend shape weights, into one curve for each number.
 * The constructors lay out the curves in a fixed order, and each AddFrame adds one key to every
 * curve in that same order.
 */
#include "ui/menu/tools/AnimationRecording.h"

#include "engine/render/Mesh.h"
#include "engine/render/SkinnedRenderer.h"

using engine::Object;
using engine::Ref;

OrvelObjectAnimation::OrvelObjectAnimation(std::string hierarchyPath, const Ref<Object>& object)
    : _pathName(std::move(hierarchyPath)), _object(object) {
  // The order must match the list of values in AddFrame, which pairs them by position and not by
  // name.
  for (const char* name :
       {"localPosition.x", "localPosition.y", "localPosition.z", "localRotation.x", "localRotation.y",
        "localRotation.z", "localRotation.w", "localScale.x", "localScale.y", "localScale.z"}) {
    _curves.push_back({name, {}});
  }
}

void OrvelObjectAnimation::AddFrame(float time) {
  const engine::Vec3 position = _object->LocalPosition();
  const engine::Quat rotation = _object->LocalRotation();
  const engine::Vec3 scale = _object->LocalScale();
  auto curve = _curves.begin();
  // Ten values for ten curves: one more value than there are names in the constructor would step
  // past the end of _curves.
  for (const float value : {position.x, position.y, position.z, rotation.x, rotation.y, rotation.z, rotation.w, scale.x,
                            scale.y, scale.z}) {
    (curve++)->AddValue(time, value);
  }
}

OrvelBlendShapeAnimation::OrvelBlendShapeAnimation(std::string hierarchyPath,
                                                   const Ref<engine::SkinnedRenderer>& renderer)
    : _pathName(std::move(hierarchyPath)), _renderer(renderer) {
  // The curves follow the mesh's order, so a curve's place is also the shape's index in AddFrame.
  for (const engine::BlendShape& shape : renderer->SharedMesh()->BlendShapes()) {
    _curves.push_back({"blendShape." + shape.Name, {}});
  }
}

void OrvelBlendShapeAnimation::AddFrame(float time) {
  for (int shape = 0; OrvelCurveContainer & curve : _curves) {
    curve.AddValue(time, _renderer->BlendShapeWeight(shape++));
  }
}

std::string AnimationRecorderHelper::GetTransformPathName(const Ref<Object>& root, const Ref<Object>& target) {
  std::string path;
  // Climbs from the target, putting each name in front: "hand" first, then "arm/hand". The root's
  // own name is left out, so a target that is the root gives an empty path.
  for (Ref<Object> object = target; object && object != root; object = object->Parent()) {
    path = object->Name() + (path.empty() ? "" : "/") + path;
  }
  return path;
}
