#pragma once

#include "battle/avatar/appearance/SkinType.h"
#include "engine/assets/Asset.h"
#include "engine/render/Texture.h"

// How the local player's own arms look.
class FirstLookSkinAsset : public engine::DataAsset {
 public:
  const engine::Ref<engine::Texture>& DiffuseTexture() const { return _diffuseTexture; }

 private:
  engine::Ref<engine::Texture> _diffuseTexture;

  COMPONENT(FirstLookSkinAsset, engine::DataAsset)
  FIELDS(FIELD_AS(_diffuseTexture, "DiffuseTexture"))
};

// Owns models that show the local player's arms.
class IFirstLookSkinManager {
 public:
  virtual ~IFirstLookSkinManager() = default;

  virtual void SetActiveSkin(SkinType skinType) = 0;
  virtual void SetSkinAsset(SkinType skinType, const engine::Ref<FirstLookSkinAsset>& skinAsset) = 0;
};
