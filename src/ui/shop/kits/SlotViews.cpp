/*
 * Turns a catalogue item, or the lack of one, into the look of a tile. Each Fill goes through
 * FillItem, which sets the tint, switches between the filled and the empty look and sets the
 * picture; the subclasses then add a count, a name or a level. The tiles keep no item, so a change
 * in the data shows only after another Fill. Optional widgets are checked one by one, so a
 * template without one still gets the rest.
 */
#include "ui/shop/kits/SlotViews.h"

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/BaseUpgrade.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"
#include "ui/framework/widgets/SmallNotificationView.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/shop/RarityView.h"
#include "ui/shop/items/LevelStars.h"
#include "ui/shop/weapons/WeaponPicture.h"

using engine::Ref;
using Vexil::Utils;

namespace GameUI {

REGISTER(BaseSlotView)
REGISTER(BoostSlotView)
REGISTER(SkinWearSlotView)
REGISTER(UpgradableSlotView)
REGISTER(WeaponSlotView)
REGISTER(WearSlotView)
REGISTER(KillStreakSlotView)

void BaseSlotView::FillItem(const JexItem* item) {
  // No item gives the tint of Common, so a reused tile doesn't keep the tint of the item before.
  FillRaritySprite(item != nullptr ? item->RarityType() : ItemRarityType::Common);
  SetSlotActive(item != nullptr);
  if (item != nullptr && _texture) {
    FillTexture(item->Ico());
  }
}

void BaseSlotView::FillRarity(ItemRarityType rarity) {
  UIUtils::SetFrameAndBackgroundSpritesByRarityType(rarity, _frameSprite, _backgroundSprite);
}

void BaseSlotView::FillRaritySprite(ItemRarityType rarity) {
  if (_raritySprite) {
    _raritySprite->SetColour(UIUtils::GetColorByRarityType(rarity));
  }
}

void BaseSlotView::FillTexture(const Ref<engine::Texture>& texture) {
  if (_texture) {
    _texture->SetTexture(texture);
  }
}

void BaseSlotView::SetSlotActive(bool active) {
  Utils::ChangeGameObjectActiveState(_activeSlot, active);
  Utils::ChangeGameObjectActiveState(_emptySlot, !active);
}

void BaseSlotView::SetNewItemNotificationsCount(int count) {
  if (_newItemNotification) {
    _newItemNotification->SetCount(count);
  }
}

void BaseSlotView::SetNewUpgradeNotificationsCount(int count) {
  if (_newUpgradeItemNotification) {
    _newUpgradeItemNotification->SetCount(count);
  }
}

void BoostSlotView::Fill(const JexItem* item, int count) {
  FillItem(item);
  FillCountLabel(count);
}

void BoostSlotView::FillCountLabel(int count) {
  if (_countLabel) {
    _countLabel->SetText(std::to_string(count));
  }
}

void SkinWearSlotView::Fill(const std::shared_ptr<Wear>& wear, JexWearType type) {
  FillItem(wear.get());
  if (_nameLocLabel) {
    _nameLocLabel->SetTerm(wear ? wear->Name() : Format("Gui/defaultWear_{0}", type));
  }
}

// ---- items with levels

void UpgradableSlotView::FillLevel(IUpgradableJexItem& item) {
  if (_levelStars) {
    _levelStars->Fill(item);
  }
}

// FillItem has to come first: it sets the picture from Ico, which FillTexture then replaces with
// PictureOf. Rarity and level are set before the early return, so an empty slot gets rarity None
// and no level, while the name and the stars keep their last values.
void WeaponSlotView::Fill(const std::shared_ptr<Weapon>& weapon) {
  FillItem(weapon.get());
  FillRarity(weapon ? weapon->RarityType() : ItemRarityType::None);
  FillLevelLabel(weapon && weapon->Upgrade() ? weapon->Upgrade()->Rank() : 0);
  if (!weapon) {
    return;
  }
  FillName(weapon->Name());
  FillTexture(PictureOf(*weapon));
  FillLevel(*weapon);
}

void WeaponSlotView::FillName(const std::string& nameTerm) {
  if (_nameLocLabel) {
    _nameLocLabel->SetTerm(nameTerm);
  }
}

void WeaponSlotView::FillLevelLabel(int level) {
  if (_levelValueLabel) {
    // A rank of 3 shows "3"; 0, which also stands for no weapon or no upgrade, hides the label's
    // whole object.
    _levelValueLabel->Owner().SetActive(level > 0);
    _levelValueLabel->SetText(std::to_string(level));
  }
}

void WeaponSlotView::FillRarity(ItemRarityType rarity) {
  // The base call sets the frame and background, which this override would otherwise lose.
  UpgradableSlotView::FillRarity(rarity);
  if (_rarityView) {
    _rarityView->SetRarity(rarity);
  }
}

void WearSlotView::Fill(const std::shared_ptr<Wear>& wear) {
  FillItem(wear.get());
  // FillLevel needs an item to refer to, so an empty slot skips it and the stars stay as they
  // were.
  if (wear) {
    FillLevel(*wear);
  }
}

void KillStreakSlotView::Fill(const std::shared_ptr<KillStreak>& killStreak) {
  FillItem(killStreak.get());
  if (killStreak) {
    FillLevel(*killStreak);
  }
}

}  // namespace GameUI
