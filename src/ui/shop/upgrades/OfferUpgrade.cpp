/*
 * Clears the item's upgrade notification according to its type, then opens the upgrade popup if
 * the next level is available. Callers must expect an empty reference otherwise.
 */
#include "ui/shop/upgrades/OfferUpgrade.h"

#include "economy/UpgradesNotificationsManager.h"
#include "ui/shop/upgrades/UpgradePopup.h"

namespace GameUI {

engine::Ref<PopupInfo> OfferUpgrade(const std::shared_ptr<JexItem>& item, KillStreakSlot::Slot slot) {
  if (item->ItemType() == JexItemType::WEAPON) {
    UpgradesNotificationsManager::RemoveInspectedWpnUpgrade(item);
  } else if (item->ItemType() == JexItemType::WEAR) {
    UpgradesNotificationsManager::RemoveInspectedWearUpgrade(item);
  } else {
    // Whatever is neither weapon nor wear is treated as a killstreak.
    UpgradesNotificationsManager::RemoveInspectedKillstreakUpgrade(item);
  }
  // A reference cast, so an item that can't be upgraded throws instead of giving null.
  auto& upgradable = dynamic_cast<IUpgradableJexItem&>(*item);
  return upgradable.CanBeUpgradedToNextLevel() ? Popups::UpgradePopup::Open(upgradable, slot) : nullptr;
}

}  // namespace GameUI
