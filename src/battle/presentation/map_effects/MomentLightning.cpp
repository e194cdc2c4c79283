/*
 * Stretches a mesh along its x axis to reach a target and shakes its vertices with noise in each
 * frame, like a bolt of lightning. OnStarted stores the resting shape and its measures, from which
 * DoLightning works out each frame, so it has to run first. Without a target the bolt keeps its
 * own length.
 */
#include "battle/presentation/map_effects/MomentLightning.h"

#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/render/MeshRenderer.h"

REGISTER(MomentLightning)

using engine::Vec3;

void MomentLightning::OnStarted() {
  const engine::Ref<engine::MeshRenderer> renderer = Get<engine::MeshRenderer>();
  const engine::Ref<engine::Mesh> shared = renderer->SharedMesh();
  // The vertices are changed on a copy, since other renderers may use the shared mesh.
  _mesh = engine::Mesh::Create(shared->Name());
  *_mesh->Data() = *shared->Data();
  renderer->SetSharedMesh(_mesh);
  _baseVertices = shared->Vertices();
  _start = shared->Bounds().Lowest().x;
  _length = shared->Bounds().Size().x;
  _zxScale = Owner().LocalScale().y;
}

void MomentLightning::OnAfterFrame() {
  if (_target) {
    Owner().LookAt(_target);
    // The mesh is long in x, so a quarter turn brings that axis into the line to the target.
    Owner().RotateLocal({0, 90, 0});
  }
  DoLightning(_target ? Distance(Owner().Position(), _target->Position()) : _length);
}

void MomentLightning::DoLightning(float dist) {
  Get<engine::MeshRenderer>()->SetEnabled(true);
  Owner().SetLocalScale({engine::Div(dist, _length, 1), _zxScale, _zxScale});
  // Each frame starts from the resting vertices, or the displacements would add up.
  std::vector<Vec3> vertices = _baseVertices;
  for (Vec3& vertex : vertices) {
    vertex = Displaced(vertex, dist);
  }
  _mesh->SetVertices(std::move(vertices));
  if (_recalculateNormals) {
    _mesh->RecalculateNormals();
  }
  _mesh->RecalculateBounds();
}

Vec3 MomentLightning::Displaced(const Vec3& vertex, float dist) const {
  const float along = engine::Div(vertex.x - _start, _length);
  // This is zero at both ends, which stay in place, and greatest in the middle: with _scale 1 and
  // dist 20 it is 0.5 there, and 0.25 a quarter of the way along.
  const float reach = std::min(along, 1 - along) * _scale * dist / 20;
  const float time = engine::Time::Now() * _speed;
  const auto noise = [&](float phase) {
    const float fast = time + phase;
    // Cut to a whole number, the broad bends hold still and then jump, once in 2 / _speed seconds,
    // while the fast part flickers on top.
    const float slow = std::trunc(time * 0.5f + phase);
    return engine::PerlinNoise(fast + 0.5f * vertex.x, fast, fast) +
           5 * engine::PerlinNoise(vertex.x / 10 + slow, slow, slow);
  };
  // The two phases differ, so that y and z don't move alike.
  return vertex + Vec3(0, noise(1.21688f), noise(2.5564f)) * reach;
}
