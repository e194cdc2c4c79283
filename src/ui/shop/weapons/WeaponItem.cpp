/*
 * Fills the shop cell of a weapon with its picture, level and two marks, one for news and one for
 * a waiting upgrade. Both marks are worked out on filling, from the profile and the upgrade
 * notifications. A tap takes the weapon off the upgrade notifications and clears that mark
 * directly, so the cell needs no refill.
 */
#include "ui/shop/weapons/WeaponItem.h"

#include "economy/UpgradesNotificationsManager.h"
#include "engine/ui/Pictures.h"
#include "platform/analytics/Analytic.h"
#include "profile/NewlyAddedItemsManager.h"
#include "ui/shop/upgrades/UpgradePanels.h"
#include "ui/shop/weapons/WeaponPicture.h"

namespace GameUI {

REGISTER(WeaponItem)

void WeaponItem::Fill(const ItemRef& item, bool isSelected, ClickHandler onClickHandler) {
  JexUpgradableItemView::Fill(item, isSelected, std::move(onClickHandler));
  // The cast is to a reference, so an item of another kind throws std::bad_cast.
  auto& weapon = dynamic_cast<Weapon&>(*item);
  _tex->SetTexture(PictureOf(weapon));
  FillLevel(weapon);
  // Only the owner of a weapon can fit a part to it.
  const bool hasNewParts = weapon.IsBuyed() && !weapon.IsLocked() &&
                           NewlyAddedItemsManager::WeaponHelper::GetNewWeaponPartsCountForWeapon(weapon.ItemID()) != 0;
  SetNewItemState(!isSelected && (hasNewParts || weapon.IsNewlyAdded()));
  SetUpgradeItemState(UpgradesNotificationsManager::ExistWeaponUpgrade(item));
}

void WeaponItem::FillRank(const BaseUpgrade* curUpg, const BaseUpgrade* lastUpg, bool showOnlyForBuyed) {
  if (_rankPanel) {
    _rankPanel->Fill(curUpg, lastUpg, false, showOnlyForBuyed);
  }
}

void WeaponItem::OnItemClicked() {
  JexUpgradableItemView::OnItemClicked();
  Vexil::Analytic::Analytic::ClickMap("W", ItemModel()->SystemName());
  UpgradesNotificationsManager::RemoveInspectedWpnUpgrade(ItemModel());
  SetUpgradeItemState(false);
}

}  // namespace GameUI
