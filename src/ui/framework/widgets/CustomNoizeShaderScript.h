#pragma once

#include <string>

#include "engine/core/Component.h"

namespace engine {
class TextureWidget;
}

// Gives the noise shader of a texture the time and its factors. The game itself doesn't use it.
class CustomNoizeShaderScript : public engine::Component {
 public:
  // Of this widget's own material. Dropped while the widget isn't drawn.
  void SetFloatToTexMaterial(const std::string& paramName, float value);

 protected:
  void OnEnabled() override;

 private:
  engine::Routine UpdateTime();

  engine::Ref<engine::TextureWidget> _tex;
  int _updateEveryFrameCount = 5;
  float _factor_1 = 0.1618f;
  float _factor_2 = 0.3141f;
  float _factor_3 = 14140;

  COMPONENT(CustomNoizeShaderScript, engine::Component)
  FIELDS(_tex, _updateEveryFrameCount, _factor_1, _factor_2, _factor_3)
};
