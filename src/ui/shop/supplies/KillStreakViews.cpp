/*
 * Fills the killstreak cells of the shop and the panel that describes the chosen one. Cells and
 * info view both ask the selected kit which slot a killstreak occupies, through one helper, and
 * hand the answer to a small panel that shows its number or hides. The info view also compares
 * that answer with the slot it was set up for, which decides what it offers.
 */
#include "ui/shop/supplies/KillStreakViews.h"

#include "data/catalogue/Supplies.h"
#include "economy/UpgradesNotificationsManager.h"
#include "engine/ui/LocalisedLabel.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "ui/shop/items/CharacteristicList.h"

using Slot = KillStreakSlot::Slot;

namespace GameUI {

REGISTER(KillStreakEquippedSlotPanel)
REGISTER(KillStreakItemView)
REGISTER(KillstreaksSlotTabButton)
REGISTER(KillStreakInfoView)

namespace {

// Slot::None when the kit doesn't hold it. The reference cast throws for an item that isn't a
// killstreak.
Slot UsedSlotOf(const JexItem& killstreak) {
  return LocalUser::SelectedKit()->KillStreakSlot().IsSet(dynamic_cast<const KillStreak&>(killstreak));
}

}  // namespace

void KillStreakEquippedSlotPanel::Fill(Slot usedSlot) {
  Owner().SetActive(usedSlot != Slot::None);
  _slotLabel->Set("value", std::to_string(static_cast<int>(usedSlot)));
}

void KillStreakItemView::Fill(const ItemRef& item) {
  ShopJexItemViewItem::Fill(item);
  _equippedSlotPanel->Fill(UsedSlotOf(*item));
  FillLevel(dynamic_cast<KillStreak&>(*item));
  SetUpgradeItemState(UpgradesNotificationsManager::ExistKillstreakUpgrade(item));
}

void KillStreakItemView::OnItemClicked() {
  ShopJexItemViewItem::OnItemClicked();
  // Inspecting the item uses up its notification; the mark is then cleared by hand, so the cell
  // needn't be filled again.
  UpgradesNotificationsManager::RemoveInspectedKillstreakUpgrade(ItemModel());
  SetUpgradeItemState(false);
}

KillStreakInfoView::States KillStreakInfoView::DetermineStates() const {
  const Slot used = UsedSlotOf(*ItemModel());
  // For slot First, a killstreak in First or in none gets its usual states, while one in Second
  // gets an empty set.
  return used == Slot::None || used == _killStreakSlot ? StatesOf(*ItemModel(), used == _killStreakSlot) : States();
}

void KillStreakInfoView::FillCharacteristics() {
  const auto& killstreak = dynamic_cast<KillStreak&>(*ItemModel());
  const Slot used = UsedSlotOf(killstreak);
  // None hides the panel, so it appears just for a killstreak held by a slot other than this
  // view's.
  _equippedInOtherSlotStateView->Fill(used == _killStreakSlot ? Slot::None : used);
  _descLocLabel->SetTerm(killstreak.Desc());
  _executionCostLabel->SetText(std::to_string(killstreak.CostExecution()));
  _characteristics->Fill({{"Gui/txtStatRange", killstreak.Range()},
                          {"Gui/txtStatDamage", killstreak.Damage()},
                          {"Gui/txtStatMobility", killstreak.Mobility()},
                          {"Gui/txtStatAmmo", killstreak.Ammo()},
                          {"Gui/txtStatHealth", killstreak.Health()},
                          {"Gui/txtStatArmor", killstreak.Armor()},
                          {"Gui/txtStatStrength", killstreak.Strength()},
                          {"Gui/txtStatDuration", killstreak.DurationSec()}},
                         false);
}

}  // namespace GameUI
