#pragma once

#include "engine/core/Component.h"

// Spaces the loads of other players' textures in a battle, so that many weapons that come into view stall no frame.
class TextureLoadManager : public engine::Component {
 public:
  static constexpr float TextureLoadDelay = 0.1f;

  static TextureLoadManager& Instance();
  // True when only the diffuse texture is loaded.
  static bool GetTextureLoadMode(bool isThirdLook);

  // Seconds until the next load may begin; takes that turn.
  float GetTextureQueueDelay(bool isThirdLook);
  // How many have had to wait so far.
  int EnqueueTexture();

 private:
  int _currentTextureCount = 0;
  float _lastTextureQueue = 0;

  COMPONENT(TextureLoadManager, engine::Component)
  FIELDS()
};
