/*
 * Keeps a single material of its own. The copy is made before the old one is destroyed, so the
 * held material may itself be the source.
 */
#include "battle/presentation/loaders/MaterialInstance.h"

void MaterialInstance::CopyFrom(const engine::Ref<engine::Material>& source) {
  const engine::Ref<engine::Material> copy = source ? source->Copy() : engine::Material::Create();
  Release();
  _material = copy;
}

void MaterialInstance::Release() {
  if (_material) {
    engine::Destroy(_material);
  }
  _material = nullptr;
}
