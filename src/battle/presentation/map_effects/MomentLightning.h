#pragma once

#include <vector>

#include "engine/render/Mesh.h"

// A bolt: the mesh on its object, stretched along its x axis to a target. Its ends stay, its middle wanders and jumps.
// No map of the game has it.
class MomentLightning : public engine::Component {
 public:
  void DoLightning(float dist);

 protected:
  void OnStarted() override;
  void OnAfterFrame() override;
  void OnDestroyed() override { engine::Destroy(_mesh); }

 private:
  engine::Vec3 Displaced(const engine::Vec3& vertex, float dist) const;

  engine::Ref<engine::Object> _target;
  float _scale = 1;
  float _speed = 1;
  bool _recalculateNormals = false;
  engine::Ref<engine::Mesh> _mesh;  // its own copy
  std::vector<engine::Vec3> _baseVertices;
  float _start = 0;
  float _length = 0;
  float _zxScale = 0.5f;

  COMPONENT(MomentLightning, engine::Component)
  FIELDS(FIELD_AS(_target, "target"), FIELD_AS(_scale, "scale"), FIELD_AS(_speed, "speed"),
         FIELD_AS(_recalculateNormals, "recalculateNormals"))
};
