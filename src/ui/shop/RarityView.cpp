/*
 * Shows a rarity by the sprite whose name UIUtils gives for it.
 */
#include "ui/shop/RarityView.h"

#include "engine/ui/Pictures.h"
#include "ui/framework/windows/UIUtils.h"

namespace GameUI {

REGISTER(RarityView)

void RarityView::SetRarity(ItemRarityType rarity) {
  _rarityIconSprite->SetSpriteName(UIUtils::GetRarityIconSpriteName(rarity));
}

}  // namespace GameUI
