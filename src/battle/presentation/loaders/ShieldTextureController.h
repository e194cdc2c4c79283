#pragma once

#include "battle/presentation/loaders/ModelSkin.h"

// Dresses the parts of a shield. The game itself doesn't use it.
class ShieldTextureController : public engine::Component {
 protected:
  void OnCreated() override;
  void OnStarted() override;

 private:
  void ShowSkin();

  Renderers _baseParts;
  TextureController _textureController;
  ModelSkin _skin;

  COMPONENT(ShieldTextureController, engine::Component)
  FIELDS(FIELD_AS(_baseParts, "BaseParts"), FIELD_AS(_textureController, "textureController"))
};
