/*
 * Lists grenades and boosters and sells them in packs through a popup. The outer window keeps the
 * chosen tab in _tabType, and ShowTab turns that into one visible list, hiding the other. Fill can
 * come before the window is shown, since OnEnabled calls ShowTab too. A purchase runs from
 * OfferPack to ShopManager, whose done events make the matching list redraw.
 */
#include "ui/shop/supplies/GrenadesAndBoostersWindow.h"

#include "data/catalogue/Supplies.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/BuyConsumableJexItemPopup.h"

namespace GameUI {

using Popups::BuyConsumableJexItemPopup;

REGISTER(ConsumablesWindow)
REGISTER(GrenadesWindow)
REGISTER(BoostersWindow)
REGISTER(GrenadesAndBoostersTabButton)
REGISTER(GrenadesAndBoostersWindow)

ItemActions ConsumablesWindow::Actions() {
  return {.Buy = [this](const ItemRef& item) { OfferPack(item); }, .Equip = Equip};
}

void ConsumablesWindow::OfferPack(const ItemRef& item) {
  // One offer at a time: further clicks are ignored until the popup is destroyed.
  if (_offer && !_offer->IsDestroyed()) {
    return;
  }
  // The item must be a grenade or a booster. One of the two casts gives null, and that choice
  // steers both the popup and the purchase.
  const auto grenade = std::dynamic_pointer_cast<Grenade>(item);
  const auto booster = std::dynamic_pointer_cast<Booster>(item);
  const auto popup =
      PopupManager::Instance()->ShowPopup<BuyConsumableJexItemPopup>(PopupType::BuyConsumableJexItemPopup);
  _offer = popup;
  grenade ? popup->Fill(*grenade) : popup->Fill(*booster);
  // The listener holds shared pointers to the item and not the window, so it still works if the
  // window goes first. Any result other than the buy button buys nothing.
  popup->AddDestroyEventListener([grenade, booster](const std::string& result, const std::any&) {
    if (result == BuyConsumableJexItemPopup::ON_BUY_BTN_CLICKED) {
      ShopManager& shop = ShopManager::Instance();
      grenade ? shop.BuyGrenade(grenade, DurationType::DAY) : shop.BuyBooster(booster, DurationType::DAY);
    }
  });
}

// ---- grenades

void GrenadesWindow::ShowSlot(GrenadeSlotNumber slot) {
  // Stored before anything is drawn, because Fill filters by it.
  _selectedGrenadeSlot = slot;
  if (ActiveAndEnabled()) {
    Fill();
  }
  Owner().SetActive(true);
}

void GrenadesWindow::Listen(bool listens) {
  ItemsListWindowBase::Listen(listens);
  // The flag is passed on both ways, so the subscription ends when the list stops listening.
  RedrawOn(listens, ShopManager::Instance().OnBuyGrenadeRequestDone);
}

void GrenadesWindow::Fill() {
  ShopManager::List<Grenade> grenades = ShopManager::Instance().Grenades();
  std::erase_if(grenades, [this](const std::shared_ptr<Grenade>& grenade) {
    // One that is no longer sold stays while the player has any.
    const bool isGone = grenade->State() == ItemStateType::Disable && grenade->Count() <= 0;
    // With None the slot test is skipped. A disabled grenade with a count of 2 stays if its slot
    // fits; with 0 it goes, whatever its slot.
    return isGone || (_selectedGrenadeSlot != GrenadeSlotNumber::None && grenade->Slot() != _selectedGrenadeSlot);
  });
  OpenOn(FillItemsList(grenades));
}

// ---- boosters

void BoostersWindow::Listen(bool listens) {
  ItemsListWindowBase::Listen(listens);
  RedrawOn(listens, ShopManager::Instance().OnBuyBoosterRequestDone);
}

void BoostersWindow::Fill() {
  OpenOn(FillItemsList(ShopManager::Instance().Boosters()));
}

// ---- both

void GrenadesAndBoostersWindow::Fill(bool showGrenade, int slotIndex) {
  const bool isTactical = slotIndex == static_cast<int>(GrenadeSlotNumber::Tactical);
  // The slot matters only for grenades, and any index other than Tactical opens the explosive
  // ones.
  _tabType = !showGrenade ? TabType::Boosters : isTactical ? TabType::TacticalGrenade : TabType::ExplosiveGrenade;
  _grenadesWin->Hide(nullptr);
  _boostersWin->Hide(nullptr);
  // A hidden window only remembers the tab; OnEnabled shows it later.
  if (ActiveAndEnabled()) {
    ShowTab();
  }
}

std::string GrenadesAndBoostersWindow::WindowTitle() const {
  return _tabType == TabType::Boosters ? _boostersWin->WindowTitle() : _grenadesWin->WindowTitle();
}

void GrenadesAndBoostersWindow::OnCreated() {
  _tabs->OnTabClicked.Add(this, &GrenadesAndBoostersWindow::OnTabBtnClicked);
}

void GrenadesAndBoostersWindow::OnTabBtnClicked(BaseFilterButton& tab) {
  // Each tab in this panel must be a GrenadesAndBoostersTabButton, or the cast throws.
  _tabType = dynamic_cast<GrenadesAndBoostersTabButton&>(tab).TabType();
  ShowTab();
  // Comes after the new tab is stored, as WindowTitle picks the title by _tabType.
  WindowsManager::Instance()->Head()->UpdateWindowsTitles();
}

void GrenadesAndBoostersWindow::ShowTab() {
  if (_tabType == TabType::TacticalGrenade &&
      std::ranges::count(ShopManager::Instance().Grenades(), GrenadeSlotNumber::Tactical, &Grenade::Slot) == 0) {
    engine::Log::Error(
        "[GrenadesAndBoostersWindow.ShowGrenades] There is no any grenade with type Tactical. Explosive tab will be "
        "shown!");
    // Changing the field itself, before the tab is looked up, keeps the highlighted tab, the list
    // and the title in step.
    _tabType = TabType::ExplosiveGrenade;
  }
  _tabs->SelectTypeTab(_tabs->FindTab(&GrenadesAndBoostersTabButton::TabType, _tabType));
  if (_tabType == TabType::Boosters) {
    _grenadesWin->Hide(_boostersWin);
    _boostersWin->Owner().SetActive(true);
  } else {
    _boostersWin->Hide(_grenadesWin);
    // ShowSlot also refills a list that is already active, which is what a switch between the two
    // grenade tabs needs.
    _grenadesWin->ShowSlot(_tabType == TabType::TacticalGrenade ? GrenadeSlotNumber::Tactical
                                                                : GrenadeSlotNumber::Explosive);
  }
}

}  // namespace GameUI
