#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"

namespace GameUI::Popups {

// The player's name on his card.
struct PlayerPlate {
  engine::Ref<engine::Label> _localUserNameLabel;
  engine::Ref<engine::TextureWidget> _localUserCardSprite;
  FIELDS(_localUserNameLabel, _localUserCardSprite)

  void Fill() const;
};

}  // namespace GameUI::Popups
