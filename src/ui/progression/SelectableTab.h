/*
 * Draws a tab as selected or not, by a sprite and the colour of its name. It doesn't remember the
 * state, so the window must set both tabs at each switch.
 */
#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"

namespace GameUI {

// The look of one of a window's two tabs.
struct SelectableTab {
  engine::Ref<engine::SpriteWidget> _selectedSprite;
  engine::Ref<engine::Label> _nameLabel;
  engine::Colour _textSelectedColor{1, 1, 1, 1};
  engine::Colour _textUnselectedColor = engine::Colour::FromBytes(198, 199, 204);
  FIELDS(_selectedSprite, _nameLabel, _textSelectedColor, _textUnselectedColor)

  void SetSelectedState(bool selected) const {
    _selectedSprite->SetEnabled(selected);
    _nameLabel->SetColour(selected ? _textSelectedColor : _textUnselectedColor);
  }
};

}  // namespace GameUI
