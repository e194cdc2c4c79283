/*
 * Decides which weapon type tabs are shown for a slot, which tab it starts on, and what counts
 * they carry. Selecting a tab recounts the news on all of them, not just on the selected one.
 */
#include "ui/shop/weapons/WeaponsFilterPanel.h"

#include "economy/UpgradesNotificationsManager.h"
#include "profile/NewlyAddedItemsManager.h"

using SlotType = WeaponSlot::SlotType;

namespace GameUI {

REGISTER(WeaponsFilterButton)
REGISTER(WeaponsFilterPanel)

void WeaponsFilterButton::UpdateNewItemsNotifications() {
  SetNewItemNotificationsCount(NewlyAddedItemsManager::WeaponHelper::GetCountWeaponsAndWeaponParts(_wpnType));
  SetNewUpgradeItemNotification(UpgradesNotificationsManager::GetCountWeaponUpgrade(_wpnType));
}

void WeaponsFilterPanel::PrepareFilterPanel(SlotType slot) {
  Owner().SetActive(slot == SlotType::Main);
  for (const TabRef& tab : Tabs<WeaponsFilterButton>()) {
    // For any other slot every tab is switched off, even one that belongs to that slot.
    tab->SetState(slot == SlotType::Main && tab->SlotType() == slot);
  }
}

WeaponsFilterPanel::TabRef WeaponsFilterPanel::GetDefaultTab(SlotType slot) const {
  const TabRef tab = FindTab(&WeaponsFilterButton::SlotType, slot);
  // A slot without a tab of its own borrows the first of the main slot.
  return tab ? tab : FindTab(&WeaponsFilterButton::SlotType, SlotType::Main);
}

void WeaponsFilterPanel::SelectTypeTab(const engine::Ref<BaseFilterButton>& selected) {
  BaseFilterPanel::SelectTypeTab(selected);
  for (const TabRef& tab : Tabs<WeaponsFilterButton>()) {
    tab->UpdateNewItemsNotifications();
  }
}

}  // namespace GameUI
