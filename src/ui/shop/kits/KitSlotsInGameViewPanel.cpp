/*
 * Adapts the kit panel to a running battle. Choosing a kit, by Fill or by a click, ends in
 * SetSelectedKitSlot, which remembers the kit, tells the local player its slot and redraws
 * grenades, boosters and their buy buttons. The shared manager of consumables supplies what has
 * been used and takes the purchases, and its two request events bring the panel back to
 * UpdateConsumables.
 */
#include "ui/shop/kits/KitSlotsInGameViewPanel.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/InGameConsumableItemsManager.h"
#include "data/catalogue/Supplies.h"
#include "economy/ShopCostHelper.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "profile/UserKit.h"

namespace GameUI {

REGISTER(KitSlotsInGameViewPanel)
REGISTER(KitSlotsInGameViewPanel_DEATHMATCH_KNIVES)

namespace {

bool CanBuyOne(const JexItem& item) {
  // The duration is set on a local copy of the cost, and the check is made with the behaviour
  // None. An item without a cost goes to the check as it is.
  std::optional<ShopCost> cost = item.ShopCost();
  if (cost) {
    cost->SetSelectedDuration(DurationType::DAY);
  }
  return ShopCostHelper::CanBuyCheck(cost, ShopCostHelper::NotEnoughMoneyBehaviourType::None) && !item.IsLocked() &&
         item.State() != ItemStateType::Disable;
}

}  // namespace

void KitSlotsInGameViewPanel::Init(std::shared_ptr<Battle::InGameConsumableItemsManager> consumableItemsManager,
                                   const engine::Ref<FirstLookBattlePlayer>& localPlayer) {
  // Init comes before the first kit is filled: SetSelectedKitSlot calls the local player, and the
  // counts need the manager.
  _consumableItemsManager = std::move(consumableItemsManager);
  _localPlayer = localPlayer;
  if (_consumableItemsManager) {
    // Both the start and the end of a request redraw, since IsRequestActive() takes part in the
    // state of the buy buttons.
    _consumableItemsManager->OnRequestStartedEvent.Add(this, &KitSlotsInGameViewPanel::UpdateConsumables);
    _consumableItemsManager->OnRequestDoneEvent.Add(this, &KitSlotsInGameViewPanel::UpdateConsumables);
  }
}

void KitSlotsInGameViewPanel::Fill(const KitRef& kit) {
  // The base call comes back to this class: it lists the kits by FillKitsScrollView and counts the
  // supplies by CountOf.
  KitSlotsViewPanel::Fill(kit);
  if (!kit) {
    engine::Log::Error("[KitSlotsInGameViewPanel.Fill(...)] Error! kit is null");
  }
  // A null or empty kit is turned away there, so the earlier choice stays.
  SetSelectedKitSlot(kit);
}

void KitSlotsInGameViewPanel::FillKitsScrollView() {
  KitSlotsViewPanel::FillKitsScrollView();
  // A kit that lacks a weapon is hidden along with the empty ones; the base call must come first,
  // as it makes the cells that are hidden here.
  HideKits([](const UserKit& kit) { return kit.IsEmpty() || !kit.WeaponSlot().AreAllWeaponEquipped(); });
}

void KitSlotsInGameViewPanel::OnKitItemClicked(UIKitViewItem& view) {
  KitSlotsViewPanel::OnKitItemClicked(view);
  SetSelectedKitSlot(view.KitModel());
}

void KitSlotsInGameViewPanel::SetSelectedKitSlot(const KitRef& kit) {
  if (!kit || kit->IsEmpty()) {
    return;
  }
  // Kept because the manager's events carry no kit, and UpdateConsumables and the buy buttons need
  // one.
  _kitModel = kit;
  _localPlayer->SetSelectedKitSlot(static_cast<std::uint8_t>(kit->Slot()));
  UpdateConsumables();
}

// ---- grenades and boosters

bool KitSlotsInGameViewPanel::HasConsumables(const char* operation) const {
  if (!_consumableItemsManager) {
    engine::Log::Error(
        Format("[KitSlotsInGameViewPanel.{0}] ERROR! BattleManager or ConsumableItemsManager is null! Boosters and "
               "grenades count won't work properly!",
               operation));
  }
  return _consumableItemsManager != nullptr;
}

int KitSlotsInGameViewPanel::CountOf(const std::shared_ptr<Grenade>& grenade) const {
  // With a Count() of 5 and 2 used, 3 are shown. Without a manager it stays 5, and an error line
  // is written.
  return grenade->Count() -
         (HasConsumables("GetGrenadesCount") ? _consumableItemsManager->GetUsedGrenadesCount(grenade) : 0);
}

int KitSlotsInGameViewPanel::CountOf(const std::shared_ptr<Booster>& booster) const {
  return booster->Count() -
         (HasConsumables("GetBoostersCount") ? _consumableItemsManager->GetBoostersUsedCount(booster) : 0);
}

void KitSlotsInGameViewPanel::UpdateConsumables() {
  if (!_kitModel) {
    return;
  }
  FillConsumableSlots(*_kitModel);
  UpdateBuyBtnState(_buyExplosiveGrenadeBtn, _kitModel->GrenadeSlot()[GrenadeSlotNumber::Explosive].get());
  UpdateBuyBtnState(_buyTacticalGrenadeBtn, _kitModel->GrenadeSlot()[GrenadeSlotNumber::Tactical].get());
  UpdateBuyBtnState(_buyBoosterBtn, _kitModel->BoosterSlot()[BoosterSlot::Slot::First].get());
}

void KitSlotsInGameViewPanel::UpdateBuyBtnState(const engine::Ref<engine::Button>& button, const JexItem* item) const {
  if (button) {
    // The order of the tests matters: an empty slot stops at the first one and writes no error
    // line, and the manager is known to be there before it is asked about a request.
    button->SetIsEnabled(item != nullptr && HasConsumables("UpdateBuyBtnState") &&
                         !_consumableItemsManager->IsRequestActive() && CanBuyOne(*item));
  }
}

void KitSlotsInGameViewPanel::BuyGrenade(GrenadeSlotNumber slot) {
  // No chosen kit or an empty slot gives null, and the click then does nothing.
  const auto grenade = _kitModel ? _kitModel->GrenadeSlot()[slot] : nullptr;
  if (grenade && HasConsumables("BuyGrenade")) {
    _consumableItemsManager->BuyGrenadeBtnClicked(grenade);
  }
}

void KitSlotsInGameViewPanel::OnBuyBoosterBtnClicked() {
  const auto booster = _kitModel ? _kitModel->BoosterSlot()[BoosterSlot::Slot::First] : nullptr;
  if (booster && HasConsumables("OnBuyBoosterBtnClicked")) {
    _consumableItemsManager->BuyBoosterBtnClicked(booster);
  }
}

}  // namespace GameUI
