/*
 * Declares a star that is drawn in one of two colours. The flag of Fill is negative: true gives
 * the grey colour and false the yellow one.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/math/Colour.h"

namespace engine {
class SpriteWidget;
}

namespace GameUI {

// One star of an item's level.
class WeaponLevelItem : public engine::Component {
 public:
  void Fill(bool isInactive);

 private:
  engine::Colour _starColorActive{1, 0.92156863f, 0.015686275f, 1};
  engine::Colour _starColorInactive{0.5f, 0.5f, 0.5f, 1};
  engine::Ref<engine::SpriteWidget> _starSprite;

  COMPONENT(WeaponLevelItem, engine::Component)
  FIELDS(_starColorActive, _starColorInactive, _starSprite)
};

}  // namespace GameUI
