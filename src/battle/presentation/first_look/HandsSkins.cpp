/*
 * Sorts the hand renderers of a model by side, shows one side and swaps textures on request. Find
 * has to run first, as the other methods work on what it stored, and a new texture is set after
 * Enable, which takes it off.
 */
#include "battle/presentation/first_look/HandsSkins.h"

#include "engine/render/SkinnedRenderer.h"

void HandsSkins::Find(const engine::Object& model) {
  _skins.clear();
  for (const engine::Ref<engine::SkinnedRenderer>& renderer :
       model.GetAllInDescendants<engine::SkinnedRenderer>(true)) {
    for (const SkinType side : {SkinType::Swat, SkinType::Terror}) {
      if (renderer->Name().find(NameOf(side)) != std::string::npos) {
        _skins.try_emplace(side, renderer);
      }
    }
  }
}

void HandsSkins::Enable(SkinType type) {
  for (const auto& [side, renderer] : _skins) {
    renderer->SetEnabled(side == type);
    // Taking the saved texture out of the map lets the next change save the original afresh.
    if (const auto own = _ownTextures.extract(side)) {
      renderer->Material()->SetMainTexture(own.mapped());
    }
  }
}

void HandsSkins::SetDiffuseTexture(SkinType type, const engine::Ref<engine::Texture>& texture) {
  if (const auto skin = _skins.find(type); skin != _skins.end()) {
    // Saves at the first change only; a second one would store the replacement as the original.
    _ownTextures.try_emplace(type, skin->second->Material()->MainTexture());
    skin->second->Material()->SetMainTexture(texture);
  }
}
