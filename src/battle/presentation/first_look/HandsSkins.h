#pragma once

#include <map>

#include "battle/avatar/appearance/SkinType.h"
#include "engine/core/Object.h"

namespace engine {
class SkinnedRenderer;
class Texture;
}  // namespace engine

// The hands on a first-look model: a pair for each side, of which one shows.
class HandsSkins {
 public:
  // For each side the first skinned renderer with the side's name in its own.
  void Find(const engine::Object& model);
  // As the model has them: a texture that its last wearer gave them is taken off.
  void Enable(SkinType type);
  void SetDiffuseTexture(SkinType type, const engine::Ref<engine::Texture>& texture);
  void Clear() { _skins.clear(); }

 private:
  std::map<SkinType, engine::Ref<engine::SkinnedRenderer>> _skins;
  // Of the pairs that were given another one. They outlast Clear, as the model does in the pool.
  std::map<SkinType, engine::Ref<engine::Texture>> _ownTextures;
};
