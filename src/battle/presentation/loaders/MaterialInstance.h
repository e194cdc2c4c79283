#pragma once

#include <string>

#include "engine/render/Material.h"

// A copy of a material that ends with its holder, or when another one takes its place.
class MaterialInstance {
 public:
  MaterialInstance() = default;
  // A copy of the holder starts without a material.
  MaterialInstance(const MaterialInstance&) {}
  MaterialInstance& operator=(const MaterialInstance&) { return *this; }
  ~MaterialInstance() { Release(); }

  const engine::Ref<engine::Material>& Get() const { return _material; }
  // None gives the default look.
  void CopyFrom(const engine::Ref<engine::Material>& source);
  void Release();

 private:
  engine::Ref<engine::Material> _material;
};
