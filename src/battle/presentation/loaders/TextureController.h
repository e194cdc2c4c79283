#pragma once

#include <string>

#include "battle/presentation/loaders/MaterialInstance.h"
#include "engine/core/Routine.h"

// Fills its own copy of a material with textures, which load in the background.
class TextureController : public engine::EventTarget {
 public:
  // Also when textures were missing; at once when there is nothing to load.
  engine::Event<const engine::Ref<engine::Material>&> OnMaterialReady;

  // Empty for a texture that the model doesn't have.
  void InitPathes(std::string diffuse, std::string specular, std::string normal);
  // Nothing for none.
  void Init(const engine::Ref<engine::Material>& material);
  // A load that still runs is forgotten. Others' models get only the diffuse texture in a battle.
  void SetupAndLoadMaterial(bool isThirdLook);
  bool IsDone() const { return _isDone; }

 private:
  enum class Channel { Diffuse, Specular, Bump };

  static engine::Routine Load(engine::Ref<TextureController> controller, int load, Channel channel, std::string path,
                              float delay);
  void OnTextureLoaded(Channel channel, const engine::Ref<engine::Texture>& texture);
  void Finish();

  std::string _diffuseTexturePath;
  std::string _specularTexturePath;
  std::string _bumpTexturePath;
  MaterialInstance _activeMaterial;
  bool _isDiffuseOnly = false;
  bool _isDone = false;
  int _currentLoad = 0;
  int _loadingCounter = 0;

  FIELDS(FIELD_AS(_diffuseTexturePath, "DiffuseTexturePath"), FIELD_AS(_specularTexturePath, "SpecularTexturePath"),
         FIELD_AS(_bumpTexturePath, "BumpTexturePath"))
};
