#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/render/Material.h"

// Loads textures into a material of the renderer on its object.
// The game itself doesn't use it: TextureController does the job.
class RuntimeTextureLoader : public engine::Component {
 public:
  void ForceLoad();
  void LoadTexture(const std::string& textureID, const std::string& textureName);

 protected:
  void OnStarted() override { ForceLoad(); }
  const std::string& TextureID() const { return _textureID; }

 private:
  engine::Ref<engine::Material> _material;
  std::string _textureID;
  std::string _alphaID;
  std::string _normalID;
  std::string _folder;
  int _materialID = 0;  // counted from 1; 0 = the main one

  COMPONENT(RuntimeTextureLoader, engine::Component)
  FIELDS(FIELD_AS(_textureID, "TextureID"), FIELD_AS(_alphaID, "AlphaID"), FIELD_AS(_normalID, "NormalID"),
         FIELD_AS(_folder, "Folder"), FIELD_AS(_materialID, "materialID"))
};

// Changes between several main textures. The game itself doesn't use it.
class RuntimeTextureSwitch : public RuntimeTextureLoader {
 public:
  // 0 = the loader's own texture, n = the n-th of the list. An inactive object switches when it is enabled.
  void Switch(int id);
  int CurrentTextureID() const { return _currentTextureID; }

 protected:
  void OnEnabled() override { SwitchToNext(); }

 private:
  void SwitchToNext();

  std::string _textureIDList;  // with commas between
  int _currentTextureID = 0;
  int _nextTextureID = 0;

  COMPONENT(RuntimeTextureSwitch, RuntimeTextureLoader)
  FIELDS(FIELD_AS(_textureIDList, "textureIDList"))
};

// Loads only when told to. The game itself doesn't use it.
class HandTextureLoader : public RuntimeTextureLoader {
 protected:
  void OnStarted() override {}

  COMPONENT(HandTextureLoader, RuntimeTextureLoader)
  FIELDS()
};
