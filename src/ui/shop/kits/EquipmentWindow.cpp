/*
 * Runs the window where the player looks over his kits and goes on to change them. OnEnabled
 * subscribes Fill to the events that can alter what is shown, wakes the soldier in the 3D viewer
 * and draws both; OnDisabled ends the listening and disables the soldier. The kit panel draws the
 * slots and reports clicks back, while the slot buttons go through small helpers that log the
 * click, show another window and tell it what to select.
 */
#include "ui/shop/kits/EquipmentWindow.h"

#include "battle/avatar/appearance/PlayerAppearance.h"
#include "economy/ShopManager.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "platform/analytics/Analytic.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/kits/KitSlotsViewPanel.h"
#include "ui/shop/supplies/GrenadesAndBoostersWindow.h"
#include "ui/shop/supplies/KillStreaksWindow.h"
#include "ui/shop/viewer3d/CharacterView3DContainer.h"
#include "ui/shop/viewer3d/Viewer3DController.h"
#include "ui/shop/weapons/WeaponsWindow.h"
#include "ui/shop/wears/WearsWindow.h"

namespace GameUI {

REGISTER(EquipmentWindow)

namespace {

// None without a viewer.
engine::Ref<CharacterView3DContainer> Soldier() {
  return Viewer3DController::Instance() ? Viewer3DController::Instance()->Character() : nullptr;
}

// Window must be the class that belongs to the given type, since the helpers below call its
// methods straight on the result of the cast.
template <class Window>
engine::Ref<Window> Open(WindowType type, const char* clickCategory) {
  Vexil::Analytic::Analytic::ClickMap("E", clickCategory);
  return WindowsManager::Instance()->Show(type).Cast<Window>();
}

void OpenWeapons(const char* clickCategory, WeaponSlot::SlotType slot) {
  Open<WeaponsWindow>(WindowType::Weapons, clickCategory)->Init(slot);
}

void OpenWears(const char* clickCategory, JexWearType type) {
  Open<WearsWindow>(WindowType::WearsWindow, clickCategory)->InitWearTypeToSelect(type);
}

// None opens the boosters.
void OpenSupplies(const char* clickCategory, GrenadeSlotNumber slot) {
  // The slot becomes two arguments, a flag for grenades and the slot's number; None gives a false
  // flag.
  Open<GrenadesAndBoostersWindow>(WindowType::GrenadesAndBoostersWindow, clickCategory)
      ->Fill(slot != GrenadeSlotNumber::None, static_cast<int>(slot));
}

void OpenKillStreaks(const char* clickCategory, KillStreakSlot::Slot slot) {
  Open<KillStreaksWindow>(WindowType::KillStreaks, clickCategory)->Init(slot, nullptr);
}

}  // namespace

void EquipmentWindow::OnCreated() {
  _kitSlotPanel->InitCallbacks([this](UIKitViewItem& view) { OnKitItemClicked(view); });
}

void EquipmentWindow::OnEnabled() {
  // Without a selected kit there is nothing to draw, so no event is listened to and the soldier
  // isn't woken.
  if (!LocalUser::SelectedKit()) {
    return;
  }
  Listen(true);
  if (const engine::Ref<CharacterView3DContainer> soldier = Soldier()) {
    soldier->InstantiateCharacter3DModel();
    soldier->EnableCurrent();
  }
  // Fill also hands the soldier the kit's weapons, so it runs after the model has been asked for.
  Fill();
  SetChangeViewButtonsState(PlayerAppearance::LastUsedTeam());
}

void EquipmentWindow::OnDisabled() {
  Listen(false);
  if (const engine::Ref<CharacterView3DContainer> soldier = Soldier()) {
    soldier->DisableCurrent();
  }
}

// Both ways pass the same list of events, so an event added here is covered for on and off alike.
// The controller and the inventory are tested first because some of the events are reached through
// them.
void EquipmentWindow::Listen(bool on) {
  if (LocalUser::KitsCtrl() && Inventory::IsCreated()) {
    ShopManager& shop = ShopManager::Instance();
    Inventory& inventory = Inventory::Instance();
    // Another weapon takes the place of one whose rent ends. What was bought may be answered only here.
    SetRedrawing(on, this, &EquipmentWindow::Fill, LocalUser::KitsCtrl()->OnSelectedUserKitChangedEvent,
                 UserKit::OnChanged, shop.OnBuyGrenadeRequestDone, shop.OnBuyBoosterRequestDone,
                 inventory.OnItemTimerEnd, inventory.OnWeaponPartHasBeenSetEvent);
  }
}

// Serves for the first drawing and as the handler of the events above, so it reads the selected
// kit afresh instead of keeping one.
void EquipmentWindow::Fill() {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  _kitSlotPanel->Fill(kit);
  if (const engine::Ref<CharacterView3DContainer> soldier = Soldier(); soldier && kit) {
    soldier->OnChangeWeaponMainSlot(kit->WeaponSlot());
  }
}

void EquipmentWindow::OnKitItemClicked(UIKitViewItem& view) {
  // The panel's own OnKitItemClicked selects a kit that isn't empty, which leaves only the empty
  // slot, the one to be bought, for this window.
  if (view.KitModel()->IsEmpty()) {
    // The answer may come when the window is gone or disabled. It is then dropped, as OnEnabled
    // fills the window again.
    LocalUser::KitsCtrl()->BuyNewSlot(view.KitModel()->Slot(),
                                      [self = engine::Ref<EquipmentWindow>(this)](const auto&) {
                                        if (self && self->ActiveAndEnabled()) {
                                          self->Fill();
                                        }
                                      });
  }
}

void EquipmentWindow::ShowSide(BattleTeam team) {
  if (const engine::Ref<CharacterView3DContainer> soldier = Soldier()) {
    soldier->SetTeamSkin(team);
    // FillSkinButton is given no side and reads PlayerAppearance::LastUsedTeam() instead, so the
    // button depends on that value and not on team.
    _kitSlotPanel->FillSkinButton(*LocalUser::SelectedKit());
  }
  SetChangeViewButtonsState(team);
}

// A team that is neither of these two hides both panels.
void EquipmentWindow::SetChangeViewButtonsState(BattleTeam team) {
  _chageViewToCTPanel->SetActive(team == BattleTeam::Swat);
  _changeViewToTPanel->SetActive(team == BattleTeam::Terror);
}

void EquipmentWindow::OnBattleBtnClicked() {
  // With the threshold at 5, a player of level 4 joins a battle at once and one of level 5 gets
  // the window of modes.
  if (LocalUser::Level() < LevelToShowBattleModes) {
    RoomConnectorsFactory::FastJoinRoom(GameModeType::NONE);
  } else {
    WindowsManager::Instance()->Show(WindowType::BattleModes);
  }
}

// ---- the slots

void EquipmentWindow::OnFirstWpnSlotBtnClicked() {
  // In this and the handlers below, the text goes to the click analytics and the second argument
  // tells the opened window what to select.
  OpenWeapons("MAIN", WeaponSlot::SlotType::Main);
}
void EquipmentWindow::OnSecondWpnSlotBtnClicked() {
  OpenWeapons("SECD", WeaponSlot::SlotType::Sidearm);
}
void EquipmentWindow::OnThirdWpnSlotBtnClicked() {
  OpenWeapons("THIRD", WeaponSlot::SlotType::Third);
}
void EquipmentWindow::OnChangeMaskBtnClicked() {
  OpenWears("MASK", JexWearType::Masks);
}
// Armour goes by the type Others, the same one that the kit panel reads for its armour slot.
void EquipmentWindow::OnChangeArmorBtnClicked() {
  OpenWears("ARMO", JexWearType::Others);
}
// Opens at Shirts whichever side the soldier shows, though the panel's skin slot picks its type by
// the team.
void EquipmentWindow::OnChangeSkinBtnClicked() {
  OpenWears("SKIN", JexWearType::Shirts);
}
void EquipmentWindow::OnChangeExplosiveGrenadeBtnClicked() {
  OpenSupplies("GREN_1", GrenadeSlotNumber::Explosive);
}
void EquipmentWindow::OnChangeTacticalGrenadeBtnClicked() {
  OpenSupplies("GREN_2", GrenadeSlotNumber::Tactical);
}
void EquipmentWindow::OnChangeBoosterBtnClicked() {
  OpenSupplies("BOOS", GrenadeSlotNumber::None);
}
void EquipmentWindow::OnChangeKillStreak1SlotBtnClicked() {
  OpenKillStreaks("KS1", KillStreakSlot::Slot::First);
}
void EquipmentWindow::OnChangeKillStreak2SlotBtnClicked() {
  OpenKillStreaks("KS2", KillStreakSlot::Slot::Second);
}

}  // namespace GameUI
