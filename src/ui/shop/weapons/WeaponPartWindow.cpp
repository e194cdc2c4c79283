/*
 * Lets the player try and fit parts on one weapon, one part type at a time. Init comes first, as
 * the rest uses the weapon unchecked. Fill rebuilds the tabs, the panel and the list for the
 * current type, while Redraw only refreshes what is there. Fitting goes through Inventory, whose
 * events bring the redraw. The back button runs ApplyChanges, which sends the changes and waits
 * for the response before leaving; OnDisabled sends them for the other ways out.
 */
#include "ui/shop/weapons/WeaponPartWindow.h"

#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/App.h"
#include "foundation/Listening.h"
#include "profile/Inventory.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/WeaponPartSlot.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/items/EmptyItemCells.h"
#include "ui/shop/viewer3d/WeaponView3DContainer.h"
#include "ui/shop/weapons/WeaponPartViews.h"

namespace GameUI {

REGISTER(WeaponPartWindow)

namespace {

// Limits the wait for the response on the way back; once it has passed, the window stays open.
constexpr float MAX_WAIT_SECONDS = 20;

std::shared_ptr<WeaponPart> AsPart(const std::shared_ptr<JexItem>& item) {
  return std::dynamic_pointer_cast<WeaponPart>(item);
}

}  // namespace

void WeaponPartWindow::Init(std::shared_ptr<Weapon> weapon, WeaponPart::Type partType) {
  // Has to precede the move below, which leaves the parameter empty.
  _newParts = NewlyAddedItemsManager::WeaponHelper::GetNewWeaponPartsForWeapon(partType, weapon->ItemID());
  _currentWeapon = std::move(weapon);
  _currentPartType = partType;
}

void WeaponPartWindow::OnCreated() {
  ItemsListWindowBase::OnCreated();
  _filterPanel->OnTabClicked.Add(this, &WeaponPartWindow::FillWithFilterData);
  _emptyItem->InitCallbacks([this] { SelectEmptyItem(); });
}

void WeaponPartWindow::OnEnabled() {
  ItemsListWindowBase::OnEnabled();
  // The handler's lambda keeps this token alive, so the weak pointer expires once the head drops
  // that handler for another.
  const auto life = std::make_shared<bool>();
  _backHandlerLife = life;
  WindowsManager::Instance()->Head()->SetBackBtnClickHandler([this, life] { ApplyChanges(); });
}

void WeaponPartWindow::OnShowFadingIsDone() {
  if (!_currentWeapon->IsBuyed()) {  // its loan has ended while he was in the bank
    WindowsManager::Instance()->ShowPrevWindow();
  }
}

void WeaponPartWindow::OnDisabled() {
  ItemsListWindowBase::OnDisabled();
  const engine::Ref<WindowsManager> windows = WindowsManager::Instance();
  // Takes the handler away only if it is still the one set here. Otherwise the handler that
  // another window has set meanwhile would be lost.
  if (!_backHandlerLife.expired() && windows && windows->Head()) {
    windows->Head()->SetBackBtnClickHandler(nullptr);
  }
  // The list is emptied before the loop, so a second hiding without a new Init reports nothing
  // twice.
  for (const std::shared_ptr<WeaponPart>& part : std::exchange(_newParts, {})) {
    NewlyAddedItemsManager::OnNewItemInspected(part);
  }
  if (!engine::App::IsQuitting()) {
    // The player may have left by another way than back.
    _currentWeapon->PartSlot().SendChangesToAjax();
  }
}

ItemActions WeaponPartWindow::Actions() {
  return {.Buy = [this](const ItemRef& part) { ShopManager::Instance().BuyWeaponPart(AsPart(part), _currentWeapon); },
          .Equip = [this](const ItemRef& part) { EquipPart(part); }};
}

void WeaponPartWindow::Listen(bool listens) {
  ItemsListWindowBase::Listen(listens);
  ShopManager& shop = ShopManager::Instance();
  Inventory& inventory = Inventory::Instance();
  RedrawOn(listens, shop.OnBuyWeaponPartRequestDone, inventory.OnWeaponPartHasBeenSetEvent,
           inventory.OnWeaponPartHasBeenUnsetEvent);
  // An upgrade needs a refill and not a redraw, since only Fill exchanges the weapon for its
  // present state.
  RefillOn(listens, shop.UpgradesManager().OnBuyWeaponUpgradeRequestDone);
  SetListening(listens, inventory.OnItemTimerEnd, this, &WeaponPartWindow::OnRentEnd);
}

void WeaponPartWindow::OnRentEnd(const ItemRef& item) {
  if (item == _currentWeapon) {  // a part on it would be on no weapon of his
    WindowsManager::Instance()->ShowPrevWindow();
  }
}

// ---- the list

void WeaponPartWindow::Fill() {
  // He may have upgraded it, and be told of that only now.
  _currentWeapon = std::dynamic_pointer_cast<Weapon>(ShopUpgradesManager::PresentOf(_currentWeapon));
  _filterPanel->Fill(*_currentWeapon, _currentPartType);
  // Must come before anything is selected below, because describing reads this weapon and type.
  InfoView<WeaponPartInfoPanel>().Init(_currentWeapon, _currentPartType);
  std::vector<std::shared_ptr<WeaponPart>> parts = _currentWeapon->PossibleParts();
  std::erase_if(parts, [this](const auto& part) { return part->PartType() != _currentPartType; });
  const CellRef fitted = FillItemsList(parts);
  // Without a fitted part of this type, the empty cell counts as the equipped one and is selected.
  _emptyItem->SetEquippedState(!fitted);
  fitted ? OpenOn(fitted) : SelectEmptyItem();
}

void WeaponPartWindow::Redraw() {
  _emptyItem->SetEquippedState(!_currentWeapon->PartSlot().IsSet(_currentPartType));
  ItemsListWindowBase::Redraw();
}

void WeaponPartWindow::FillWithFilterData(BaseFilterButton& tab) {
  // Stored before Fill, which reads it for the tabs, the panel and the list alike.
  _currentPartType = dynamic_cast<WeaponPartFilterButton&>(tab).PartType();
  Fill();
}

bool WeaponPartWindow::IsItemEquipped(const JexItem& item) const {
  // Compares addresses within this weapon's own slot, so a part fitted to another weapon does not
  // count.
  return _currentWeapon->PartSlot()[_currentPartType].get() == &item;
}

void WeaponPartWindow::SelectItem(const CellRef& cell) {
  // The empty cell is no part of the list's selection, so it is deselected by hand.
  // SelectEmptyItem does the reverse and clears the list's mark.
  _emptyItem->Deselect();
  ItemsListWindowBase::SelectItem(cell);
}

void WeaponPartWindow::SelectEmptyItem() {
  _emptyItem->Select();
  MarkSelected(nullptr);
  ShowModel(nullptr);
  Describe(nullptr);
}

// Starts again from the whole weapon on each call and then changes one type of part. With A fitted
// and B selected, A is detached and B attached; with A selected the model stays as it is; with
// nothing selected A is only detached.
void WeaponPartWindow::ShowModel(const ItemRef& item) {
  // It comes with the parts that it really has.
  ItemsListWindowBase::ShowModel(_currentWeapon);
  const engine::Ref<engine::Object> model = Stage() ? Stage()->CurrentModel() : nullptr;
  const auto view = model ? model->GetInDescendants<BaseWeaponViewController>(true) : nullptr;
  if (view && !(item && IsItemEquipped(*item))) {
    view->Dettach(_currentPartType);
    if (item) {
      view->Attach(item->SystemName(), _currentPartType, "WeaponCamera");
    }
  }
}

void WeaponPartWindow::EquipPart(const ItemRef& part) {
  if (part) {
    Inventory::Instance().SetWeaponPart(_currentWeapon, AsPart(part));
  } else {
    Inventory::Instance().UnsetWeaponPart(_currentWeapon, _currentWeapon->PartSlot()[_currentPartType]);
  }
}

// ---- the way back

void WeaponPartWindow::ApplyChanges() {
  LocalWeaponPartSlot& parts = _currentWeapon->PartSlot();
  // Reset before sending, or the response to an earlier attempt would end the new wait at once.
  _haveResponse = false;
  // False means that there is nothing to wait for, so the window is left directly.
  if (!parts.SendChangesToAjax()) {
    WindowsManager::Instance()->ShowPrevWindow();
    return;
  }
  parts.OnResponse.Add(this, &WeaponPartWindow::OnResponse);
  // The wait also ends when the window itself is gone, which the reference shows by testing false.
  const auto isWaiting = [self = engine::Ref<WeaponPartWindow>(this)] { return self && !self->_haveResponse; };
  Popups::WaitingPopup::ShowPopupWhile(isWaiting, MAX_WAIT_SECONDS)
      ->AddDestroyEventListener(this, &WeaponPartWindow::OnWaitOver);
}

void WeaponPartWindow::OnWaitOver(const std::string& /*result*/, const std::any& /*data*/) {
  // Removed however the wait ended, so that another attempt does not add the listener a second
  // time.
  _currentWeapon->PartSlot().OnResponse.Remove(this, &WeaponPartWindow::OnResponse);
  // The window was already left in another way, for instance at the end of the rent; going back
  // again would skip a window.
  if (!ActiveAndEnabled()) {
    return;
  }
  if (_haveResponse) {
    WindowsManager::Instance()->ShowPrevWindow();
  } else {
    // The next tap leaves without another wait.
    WindowsManager::Instance()->Head()->SetBackBtnClickHandler(nullptr);
  }
}

}  // namespace GameUI
