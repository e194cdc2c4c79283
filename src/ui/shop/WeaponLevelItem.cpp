/*
 * Colours the star with one of two fields, by the inactive flag.
 */
#include "ui/shop/WeaponLevelItem.h"

#include "engine/ui/Pictures.h"

namespace GameUI {

REGISTER(WeaponLevelItem)

void WeaponLevelItem::Fill(bool isInactive) {
  _starSprite->SetColour(isInactive ? _starColorInactive : _starColorActive);
}

}  // namespace GameUI
