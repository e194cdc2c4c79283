#pragma once

#include "engine/core/Object.h"
#include "engine/physics/Collider.h"

namespace test {

// A box of this size around a place.
inline engine::Ref<engine::BoxCollider> Block(const engine::Vec3& centre, const engine::Vec3& size,
                                              const engine::Quat& rotation = {}) {
  const engine::Ref<engine::Object> object = engine::Object::Create("Block");
  object->SetPose(centre, rotation);
  const engine::Ref<engine::BoxCollider> box = object->Add<engine::BoxCollider>();
  box->SetSize(size);
  return box;
}

// The top lies at this height.
inline engine::Ref<engine::BoxCollider> Floor(float height = 0, float size = 100) {
  return Block({0, height - 0.5f, 0}, {size, 1, size});
}

}  // namespace test
