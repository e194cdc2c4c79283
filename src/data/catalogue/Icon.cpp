/*
 * Loads a picture on first use and keeps it in a mutable field, so that const getters can fill it.
 */
#include "data/catalogue/Icon.h"

#include "data/config/StaticAndConstItems.h"
#include "engine/assets/Assets.h"

engine::Ref<engine::Texture> Icon::Get() const {
  if (!_texture && !_path.empty()) {
    _texture = engine::Assets::Load<engine::Texture>(_path);
  }
  return _texture;
}

engine::Ref<engine::Texture> Icon::GetOrErrorIcon() const {
  // Once the error icon is stored here, Get returns it too.
  if (!Get()) {
    _texture = engine::Assets::Load<engine::Texture>(StaticAndConstItems::ERROR_ICON_PATH);
  }
  return _texture;
}

bool Icon::Exists() const {
  return engine::Assets::Has(_path);
}

void Icon::Unload() {
  if (_texture) {
    engine::Assets::Unload(_texture);
  }
}
