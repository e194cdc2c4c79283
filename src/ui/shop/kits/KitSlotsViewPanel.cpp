/*
 * Shows the player's kits as a list of cells and the contents of one kit as a set of slots. Fill
 * runs the whole course: the list, the slots, the counts of new items and upgrades, then the
 * soldier in the 3D viewer. A click on a cell selects its kit and repeats just the parts that
 * depend on the choice. Panels derived from this one change single steps, and _kitViews, which
 * holds the cells by kit number, is shared by listing, hiding and clicking.
 */
#include "ui/shop/kits/KitSlotsViewPanel.h"

#include "battle/avatar/appearance/PlayerAppearance.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/UpgradesNotificationsManager.h"
#include "engine/core/Log.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "ui/framework/widgets/GUIHelper.h"
#include "ui/shop/viewer3d/CharacterView3DContainer.h"
#include "ui/shop/viewer3d/Viewer3DController.h"

using engine::Ref;
using SlotType = WeaponSlot::SlotType;

namespace GameUI {

REGISTER(KitSlotsViewPanel)

namespace {

// A template may leave out a slot, so a view that isn't there is passed over.
template <class View, class... Arguments>
void FillIfThere(const Ref<View>& view, const Arguments&... arguments) {
  if (view) {
    view->Fill(arguments...);
  }
}

// Counts new items whose wear type matches. An item that can't be cast to Wear isn't counted.
int NewWears(JexWearType type) {
  return static_cast<int>(
      std::ranges::count_if(NewlyAddedItemsManager::GetNewItemsOfType(JexItemType::WEAR), [type](const auto& item) {
        const auto wear = std::dynamic_pointer_cast<Wear>(item);
        return wear && wear->WearType() == type;
      }));
}

int NewGrenades(GrenadeSlotNumber slot) {
  return static_cast<int>(
      std::ranges::count_if(NewlyAddedItemsManager::GetNewItemsOfType(JexItemType::GRENADE), [slot](const auto& item) {
        const auto grenade = std::dynamic_pointer_cast<Grenade>(item);
        return grenade && grenade->Slot() == slot;
      }));
}

// The slot is compared as a number because Weapon::Slot is matched against an int here.
int NewWeaponUpgrades(SlotType slot) {
  return static_cast<int>(
      std::ranges::count(UpgradesNotificationsManager::GetWeaponUpgrade(), static_cast<int>(slot), &Weapon::Slot));
}

using Counts = std::initializer_list<std::pair<Ref<BaseSlotView>, int>>;

// The method is passed in so that news and upgrades can share one loop. The list lives only until
// the call ends and mustn't be kept.
void ShowCounts(void (BaseSlotView::*show)(int), Counts counts) {
  for (const auto& [view, count] : counts) {
    if (view) {
      (*view.*show)(count);
    }
  }
}

}  // namespace

// The steps from the list to the soldier include virtual ones, so a derived panel can empty or
// extend a step without changing this order.
void KitSlotsViewPanel::Fill(const KitRef& kit) {
  FillKitsScrollView();
  FillSlots(kit);
  FillNewItemNotificationsPanels();
  FillNewUpgradeItemNotification();
  UpdateCharacter3DModelView();
}

// ---- the list

void KitSlotsViewPanel::FillKitViews(SlotType slotToShow) {
  if (!_uiKitsGrid) {
    return;
  }
  const std::shared_ptr<UserKitsController> kits = LocalUser::KitsCtrl();
  if (!kits) {
    engine::Log::Error(Format("ERROR! [{0}.FillKitsScrollView] KitsCtrl is null!", Class().Name()));
    return;
  }
  // Emptied first, so that no cell of an earlier filling stays under a number that has no kit now.
  _kitViews.clear();
  const auto fillCell = [&](int index, const Ref<UIKitViewItem>& view) {
    // Cells count from 0 and kits from 1: with three kits, the indexes 0 to 2 read the kits 1 to
    // 3.
    const KitRef kit = (*kits)[index + 1];
    view->Owner().SetActive(kit != nullptr);
    if (kit) {
      view->InitCallbacks([this](UIKitViewItem& clicked) { OnKitItemClicked(clicked); });
      view->Fill(kit, slotToShow);
      view->Owner().MoveToLast();
      // Only cells with a kit get in, and HideKits relies on this when it reads the kit of a cell
      // without testing it.
      _kitViews[index + 1] = view;
    }
  };
  try {
    GUIHelper::FillComplicatedGUIList<UIKitViewItem>(_uiKitsGrid->Owner(), kits->KitsCount(), true, fillCell);
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException("[KSVP.FKSV] {0} KV={1}, UKG={2}", error.TypeName(), true, true);
  }
  // Runs after a caught error too, so the cells filled until then are still laid out.
  Reposition(false);
}

void KitSlotsViewPanel::HideEmptySlots() {
  HideKits(&UserKit::IsEmpty);
}

// Hides cells but leaves them in _kitViews, so it must follow FillKitViews, which sets the cells
// with a kit active again. The grid is laid out anew to close the gaps.
void KitSlotsViewPanel::HideKits(const std::function<bool(const UserKit&)>& isHidden) {
  for (const auto& [slot, view] : _kitViews) {
    if (isHidden(*view->KitModel())) {
      view->Owner().SetActive(false);
    }
  }
  Reposition(false);
}

void KitSlotsViewPanel::Reposition(bool force) {
  // A panel that isn't active in the hierarchy puts the layout off: the flag is set and nothing
  // else is done. OnEnabled then calls with force, which clears the flag and does the work.
  _needRepositionOnEnable = !force && !Owner().ActiveInHierarchy();
  if (_needRepositionOnEnable || !_uiKitsGrid) {
    return;
  }
  // The scroll panel gets its anchors before the grid is laid out, and the scroll position is
  // reset last, when the cells have their places.
  if (_uiKitScrollViewPanel) {
    _uiKitScrollViewPanel->ResetAndUpdateAnchors();
  }
  _uiKitsGrid->Reposition();
  if (_uiKitsScrollView) {
    _uiKitsScrollView->ResetPosition();
  }
}

void KitSlotsViewPanel::OnEnabled() {
  if (_needRepositionOnEnable) {
    Reposition(true);
  }
}

void KitSlotsViewPanel::OnKitItemClicked(UIKitViewItem& view) {
  // An empty kit is neither selected nor shown; it goes straight to the callback, where the owner
  // of the panel may offer to buy the slot.
  if (const KitRef kit = view.KitModel(); !kit->IsEmpty()) {
    LocalUser::KitsCtrl()->SelectKit(kit->Slot());
    FillSlots(kit);
    // The choice has moved from one cell to another, so the whole list is updated and not just the
    // clicked cell.
    for (const auto& [slot, cell] : _kitViews) {
      cell->UpdateView();
    }
    UpdateCharacter3DModelView();
  }
  // Comes last, so the callback finds the slots already filled with the new kit. It is optional.
  if (_onKitSelected) {
    _onKitSelected(view);
  }
}

// ---- the slots

void KitSlotsViewPanel::FillSlots(const KitRef& kit) {
  // Without a kit to show, the slots keep what they had.
  if (!kit || kit->IsEmpty()) {
    return;
  }
  FillIfThere(_mainWpnSlotView, kit->WeaponSlot()[SlotType::Main]);
  FillIfThere(_sidearmWpnSlotView, kit->WeaponSlot()[SlotType::Sidearm]);
  FillIfThere(_thirdWpnSlotView, kit->WeaponSlot()[SlotType::Third]);
  FillIfThere(_maskSlotView, kit->View()[JexWearType::Masks]);
  FillIfThere(_armorSlotView, kit->View()[JexWearType::Others]);
  FillSkinButton(*kit);
  FillConsumableSlots(*kit);
  FillIfThere(_killStreak_1, kit->KillStreakSlot()[KillStreakSlot::Slot::First]);
  FillIfThere(_killStreak_2, kit->KillStreakSlot()[KillStreakSlot::Slot::Second]);
}

void KitSlotsViewPanel::FillSkinButton(const UserKit& kit) {
  if (_skinSlotView) {
    // The side last used decides which wear the one skin button stands for, so it has to be filled
    // again when the side changes. The type goes along with the item, which tells the view what to
    // show even for an empty slot.
    const JexWearType type = PlayerAppearance::GetWearByTeam(PlayerAppearance::LastUsedTeam());
    _skinSlotView->Fill(kit.View()[type], type);
  }
}

void KitSlotsViewPanel::FillConsumableSlots(const UserKit& kit) {
  const auto fill = [this](const Ref<BoostSlotView>& view, const auto& item) {
    // CountOf reads the item, so an empty slot gets 0 without asking it. A derived panel can
    // override CountOf to take off what has been used.
    FillIfThere(view, item.get(), item ? CountOf(item) : 0);
  };
  fill(_explosiveGrenadeSlotView, kit.GrenadeSlot()[GrenadeSlotNumber::Explosive]);
  fill(_tacticalGrenadeSlotView, kit.GrenadeSlot()[GrenadeSlotNumber::Tactical]);
  fill(_boosterSlotView, kit.BoosterSlot()[BoosterSlot::Slot::First]);
}

int KitSlotsViewPanel::CountOf(const std::shared_ptr<Grenade>& grenade) const {
  return grenade->Count();
}

int KitSlotsViewPanel::CountOf(const std::shared_ptr<Booster>& booster) const {
  return booster->Count();
}

void KitSlotsViewPanel::FillNewItemNotificationsPanels() {
  using News = NewlyAddedItemsManager;
  int main = 0;
  int sidearm = 0;
  int third = 0;
  News::WeaponHelper::GetNewWeaponsCountByItsSlots(main, sidearm, third);
  // Parts are counted for the main weapon and the sidearm, and join the weapons in one number: 2
  // new main weapons and 1 new part show as 3. The third slot has weapons alone.
  int mainParts = 0;
  int sidearmParts = 0;
  News::WeaponHelper::GetNewWeaponsPartsCountByItsSlots(mainParts, sidearmParts);
  ShowCounts(&BaseSlotView::SetNewItemNotificationsCount,
             {{_mainWpnSlotView, main + mainParts},
              {_sidearmWpnSlotView, sidearm + sidearmParts},
              {_thirdWpnSlotView, third},
              {_maskSlotView, NewWears(JexWearType::Masks)},
              {_armorSlotView, NewWears(JexWearType::Others)},
              {_skinSlotView, NewWears(JexWearType::Shirts) + NewWears(JexWearType::Pants)},
              {_explosiveGrenadeSlotView, NewGrenades(GrenadeSlotNumber::Explosive)},
              {_tacticalGrenadeSlotView, NewGrenades(GrenadeSlotNumber::Tactical)},
              {_boosterSlotView, News::GetNewItemsCount(JexItemType::BOOSTER)},
              {_killStreak_1, News::GetNewItemsCount(JexItemType::KILLSTREAK)},
              {_killStreak_2, News::GetNewItemsCount(JexItemType::KILLSTREAK)}});
}

void KitSlotsViewPanel::FillNewUpgradeItemNotification() {
  // Kill streaks aren't told apart by slot, so both views get the same total.
  const auto killStreaks = static_cast<int>(UpgradesNotificationsManager::GetKillStreakUpgrades().size());
  ShowCounts(&BaseSlotView::SetNewUpgradeNotificationsCount,
             {{_armorSlotView, static_cast<int>(UpgradesNotificationsManager::GetWearUpgrade().size())},
              {_mainWpnSlotView, NewWeaponUpgrades(SlotType::Main)},
              {_sidearmWpnSlotView, NewWeaponUpgrades(SlotType::Sidearm)},
              {_thirdWpnSlotView, NewWeaponUpgrades(SlotType::Third)},
              {_killStreak_1, killStreaks},
              {_killStreak_2, killStreaks}});
}

void KitSlotsViewPanel::UpdateCharacter3DModelView() {
  // A missing kit is logged as an error, while a missing viewer or character is passed over
  // without a word.
  if (!LocalUser::KitsCtrl() || !LocalUser::KitsCtrl()->SelectedKit()) {
    engine::Log::Error("ERROR! [KitSlotsViewPanel.UpdateCharacter3DModelView] KitsCtrl or SelectedKit is null!");
  } else if (const Ref<Viewer3DController> viewer = Viewer3DController::Instance(); viewer && viewer->Character()) {
    viewer->Character()->SetPlayerView(LocalUser::KitsCtrl()->SelectedKit()->View());
  }
}

}  // namespace GameUI
