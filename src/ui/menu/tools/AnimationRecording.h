#pragma once

// Writes down how objects move, a curve for each number. The game itself doesn't use it.

#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/math/Curve.h"

namespace engine {
class SkinnedRenderer;
}

struct OrvelCurveContainer {
  std::string PropertyName;
  engine::Curve Curve;

  void AddValue(float time, float value) { Curve.Add({time, value, 0, 0}); }
};

// The local pose of an object.
class OrvelObjectAnimation {
 public:
  OrvelObjectAnimation(std::string hierarchyPath, const engine::Ref<engine::Object>& object);

  void AddFrame(float time);
  const std::string& PathName() const { return _pathName; }
  const std::vector<OrvelCurveContainer>& Curves() const { return _curves; }

 private:
  std::string _pathName;
  engine::Ref<engine::Object> _object;
  std::vector<OrvelCurveContainer> _curves;
};

// The weights of a mesh's blend shapes.
class OrvelBlendShapeAnimation {
 public:
  OrvelBlendShapeAnimation(std::string hierarchyPath, const engine::Ref<engine::SkinnedRenderer>& renderer);

  void AddFrame(float time);
  const std::string& PathName() const { return _pathName; }
  const std::vector<OrvelCurveContainer>& Curves() const { return _curves; }

 private:
  std::string _pathName;
  engine::Ref<engine::SkinnedRenderer> _renderer;
  std::vector<OrvelCurveContainer> _curves;
};

class AnimationRecorderHelper {
 public:
  // "child/grandchild"; for a target that isn't below the root, with all that is above it.
  static std::string GetTransformPathName(const engine::Ref<engine::Object>& root,
                                          const engine::Ref<engine::Object>& target);
};
