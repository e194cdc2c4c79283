/*
 * Lists the weapons of one kit slot and plays the passage from one weapon to the next. Fill
 * settles on a tab, filters the shop's weapons and opens on the weapon described last or else the
 * equipped one. Selecting another cell starts ChangeWeapon, which fades the description out, swaps
 * the model and describes the new weapon. Until then _selectedWpnModel keeps the old one, so the
 * marked cell and the described weapon differ during a change.
 */
#include "ui/shop/weapons/WeaponsWindow.h"

#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Weapon.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/localisation/Localisation.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "ui/framework/widgets/UIAlphaScaleTweener.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/items/ItemCells.h"
#include "ui/shop/upgrades/OfferUpgrade.h"
#include "ui/shop/viewer3d/WeaponView3DContainer.h"
#include "ui/shop/weapons/WeaponsFilterPanel.h"

using SlotType = WeaponSlot::SlotType;

namespace GameUI {

REGISTER(WeaponsWindow)

namespace {

// For the next weapon to come in, when there is none to wait for that leaves.
constexpr float ARRIVAL_SECONDS = 0.4f;

std::shared_ptr<Weapon> AsWeapon(const std::shared_ptr<JexItem>& item) {
  return std::dynamic_pointer_cast<Weapon>(item);
}

void Craft(const std::shared_ptr<JexItem>& weapon) {
  if (const std::shared_ptr<Blueprint> blueprint = weapon->BlueprintRel()) {
    ShopManager::Instance().CraftBlueprint(blueprint);
  } else {
    ExceptionAnalytic::Instance().AddException("[WeaponsWindow.OnCraftBtnClicked(...)] Blueprint is null.");
  }
}

// The windows take no touches as long as it lives.
class TouchBlock {
 public:
  TouchBlock() { _windows->SetCameraLayerMask(0); }
  ~TouchBlock() {
    // The manager or its camera may be gone by the time the block is destroyed, so both are
    // checked.
    if (_windows && _windows->Cam()) {
      _windows->ResetCameraLayerMaskToDefault();
    }
  }
  // A copy would restore the mask when it dies, while the other block still lives.
  TouchBlock(const TouchBlock&) = delete;
  TouchBlock& operator=(const TouchBlock&) = delete;

 private:
  // Initialised before the constructor's body runs, which already uses it.
  engine::Ref<WindowsManager> _windows = WindowsManager::Instance();
};

}  // namespace

void WeaponsWindow::Init(SlotType slot) {
  _currentWpnSlotType = slot;
  // An empty filter makes Fill choose the tab by the equipped weapon, and an empty model makes it
  // open on that weapon.
  _currentFilter = nullptr;
  _selectedWpnModel = nullptr;
  _filterPanel->PrepareFilterPanel(slot);
}

std::string WeaponsWindow::WindowTitle() const {
  // Indexed by the number of the slot type, so the order must match the enum: 2 gives the term
  // GuiWindows/txtWindowName_Weapons_Sidearm.
  constexpr const char* SLOT_NAMES[] = {"", "Main", "Sidearm", "Third"};
  if (_currentWpnSlotType == SlotType::None) {
    return WindowBase::WindowTitle();
  }
  return engine::Localisation::Translate(
      Format("GuiWindows/txtWindowName_Weapons_{0}", SLOT_NAMES[static_cast<int>(_currentWpnSlotType)]));
}

void WeaponsWindow::OnCreated() {
  ItemsListWindowBase::OnCreated();
  _filterPanel->OnTabClicked.Add(this, &WeaponsWindow::FillWithFilterData);
}

void WeaponsWindow::OnDisabled() {
  // Stopped first, so that the change does not go on in a hidden window. If it had not yet
  // described the new weapon, the old one stays remembered.
  StopRoutine(_change);
  ItemsListWindowBase::OnDisabled();
}

ItemActions WeaponsWindow::Actions() {
  return {.Buy = [](const ItemRef& weapon) { ShopManager::Instance().BuyWeapon(AsWeapon(weapon)); },
          .Craft = Craft,
          .Upgrade = [](const ItemRef& item) { OfferUpgrade(item); },
          .Equip = Equip};
}

void WeaponsWindow::Listen(bool listens) {
  ItemsListWindowBase::Listen(listens);
  ShopManager& shop = ShopManager::Instance();
  Inventory& inventory = Inventory::Instance();
  RedrawOn(listens, shop.OnBuyWeaponRequestDone, shop.OnBlueprintCraftRequestDone,
           inventory.OnWeaponPartHasBeenSetEvent, inventory.OnWeaponPartHasBeenUnsetEvent);
  RefillOn(listens, shop.UpgradesManager().OnBuyWeaponUpgradeRequestDone, inventory.OnItemTimerEnd);
}

void WeaponsWindow::Fill() {
  // Chosen once after Init; later refills keep the player's tab. The type of the equipped weapon
  // decides, and the slot's default tab steps in if there is no such weapon or tab.
  if (!_currentFilter) {
    const std::shared_ptr<Weapon> equipped =
        LocalUser::SelectedKit()->WeaponSlot().GetSlotItemModel(static_cast<int>(_currentWpnSlotType));
    const WeaponsFilterPanel::TabRef tab =
        equipped ? _filterPanel->GetTabByWeaponType(equipped->WeaponType()) : nullptr;
    _currentFilter = tab ? tab : _filterPanel->GetDefaultTab(_currentWpnSlotType);
  }
  _filterPanel->SelectTypeTab(_currentFilter);

  ShopManager::List<Weapon> weapons = ShopManager::Instance().Weapons();
  // On the main slot a weapon must match both the tab's type and the slot; on the sidearm slot,
  // the slot alone decides.
  std::erase_if(weapons, [this](const std::shared_ptr<Weapon>& weapon) {
    // The other slots show no tabs, so their one list holds all their types.
    const bool isOnOtherTab =
        _currentWpnSlotType == SlotType::Main && weapon->WeaponType() != _currentFilter->WpnType();
    return isOnOtherTab || weapon->Slot() != static_cast<int>(_currentWpnSlotType);
  });
  const CellRef equipped = FillItemsList(weapons);
  // The described weapon wins over the equipped one if it is still in the filtered list, so a
  // refill does not lose the player's place.
  const CellRef selected = FindCell(_selectedWpnModel);
  OpenOn(selected ? selected : equipped);
  if (SelectedCell()) {
    SelectedCell()->OnItemInspected();
  } else {
    _selectedWpnModel = nullptr;
  }
}

void WeaponsWindow::FillWithFilterData(BaseFilterButton& tab) {
  if (!IsChangingWeapon()) {
    _currentFilter = dynamic_cast<WeaponsFilterButton&>(tab);
    Fill();
  }
}

void WeaponsWindow::OnItemClicked(ShopJexItemViewItem& cell) {
  if (!IsChangingWeapon()) {
    SelectItem(cell);
  }
  // Runs even for a tap that was ignored above because a change was under way.
  ShopManager::Instance().CheckDefaultWeaponParts(AsWeapon(cell.ItemModel()), false);
}

// ---- from one weapon to the next

bool WeaponsWindow::IsChangingWeapon() const {
  // The stage is asked as well, since its own movement can outlast the routine. Without a stage
  // only the routine counts.
  const auto stage = Stage().As<WeaponView3DContainer>();
  return _change.IsRunning() || (stage && stage->IsWeaponChangingActive());
}

void WeaponsWindow::SelectItem(const CellRef& cell) {
  // Say A is described and B is on its way. Choosing A stops the change and restores A at once,
  // choosing B again does nothing, and choosing C starts a new change to C.
  if (FindCell(_selectedWpnModel) == cell) {
    StopRoutine(_change);
    ItemsListWindowBase::SelectItem(cell);
    _selectedWpnModel = cell->ItemModel();
    _effects->ForceSetToTargetValues(true);
  } else if (cell != SelectedCell() || !_change.IsRunning()) {  // else it is coming already
    StopRoutine(_change);
    // Has to come before the routine starts, as that takes its weapon from the selected cell.
    MarkSelected(cell);
    _change = StartRoutine(ChangeWeapon());
  }
}

engine::Routine WeaponsWindow::ChangeWeapon() {
  // Being a local of the coroutine, it holds through all the waits below.
  const TouchBlock block;
  // Kept from the start, because the selected cell may be another one after a wait.
  const ItemRef weapon = SelectedCell()->ItemModel();
  // With nothing described there is nothing to fade out, so the effects jump to their start.
  if (!_selectedWpnModel) {
    _effects->ForceSetToStartValues(true);
  } else if (_effects->CanPlayReverse()) {
    co_await engine::Seconds(_effects->PlayReverse(false));
  }
  ShowModel(weapon);
  // Gives the stage a frame to begin hiding the old weapon before it is asked about that.
  co_await engine::NextFrame();
  if (const auto stage = Stage().As<WeaponView3DContainer>(); stage && stage->IsWeaponHidingActive()) {
    const auto isHiding = [stage] { return stage && stage->IsWeaponHidingActive(); };
    co_await engine::While(isHiding);
  } else {
    co_await engine::Seconds(ARRIVAL_SECONDS);
  }
  _selectedWpnModel = weapon;
  Describe(weapon);
  // Waits for only half of the fade: one of 0.6 seconds holds the routine for 0.3, and the rest
  // plays after the touch block has gone.
  co_await engine::Seconds(_effects->PlayForward(false) / 2);
}

}  // namespace GameUI
