#pragma once

#include "engine/core/Component.h"

namespace engine {
class TextureWidget;
}

// Lets a background cover wide screens. The game itself doesn't use it: engine::Dock does the job.
class UIBackgroundStretch : public engine::Component {
 protected:
  void OnEnabled() override;

 private:
  engine::Ref<engine::TextureWidget> _mainBackgroundTex;

  COMPONENT(UIBackgroundStretch, engine::Component)
  FIELDS(_mainBackgroundTex)
};
