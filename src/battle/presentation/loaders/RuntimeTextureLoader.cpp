/*
 * Loads textures from a folder in the background and puts them into one material of the object's
 * renderer. ForceLoad picks that material, and until it has run LoadTexture returns without a
 * request. RuntimeTextureSwitch uses LoadTexture to change the main texture.
 */
#include "battle/presentation/loaders/RuntimeTextureLoader.h"

#include "data/config/Configuration.h"
#include "engine/assets/Assets.h"
#include "engine/render/Renderer.h"
#include "engine/text/Texts.h"

REGISTER(RuntimeTextureLoader)
REGISTER(RuntimeTextureSwitch)
REGISTER(HandTextureLoader)

void RuntimeTextureLoader::ForceLoad() {
  // The field counts from 1 and the renderer from 0: 3 becomes 2, while 1 and 0 both become 0.
  _material = Get<engine::Renderer>()->Material(std::max(_materialID - 1, 0));
  LoadTexture(_textureID, "_MainTex");
  LoadTexture(_alphaID, "_AlphaTex");
  LoadTexture(_normalID, "_BumpTex");
}

void RuntimeTextureLoader::LoadTexture(const std::string& textureID, const std::string& textureName) {
  if (!_material || textureID.empty() || !Configuration::EnableRuntimeTextures()) {
    return;
  }
  const auto request = engine::Assets::LoadAsync<engine::Texture>(_folder + textureID);
  request->OnDone.Add(this, textureName,
                      [this, done = request.get(), textureName] { _material->SetTexture(textureName, done->Asset()); });
}

void RuntimeTextureSwitch::Switch(int id) {
  _nextTextureID = id;
  if (Owner().ActiveInHierarchy()) {
    SwitchToNext();
  }
}

void RuntimeTextureSwitch::SwitchToNext() {
  if (_currentTextureID == _nextTextureID) {
    return;
  }
  _currentTextureID = _nextTextureID;
  std::vector<std::string> ids = engine::Split(_textureIDList, ",");
  // With the loader's own texture in front, the id is a plain index: own "a" and list "b,c" give
  // "c" for 2.
  ids.insert(ids.begin(), TextureID());
  // An id outside the list still counts as the current one, but loads nothing.
  if (_currentTextureID >= 0 && _currentTextureID < std::ssize(ids)) {
    LoadTexture(ids[_currentTextureID], "_MainTex");
  }
}
