/*
 * Runs the killstreak window for one kit slot at a time. The current slot steers the title, the
 * selected tab, the info view, the equipped mark and the target of buying, upgrading and
 * equipping. Clicking a tab changes the slot and fills the window again; finished shop requests
 * redraw or refill it.
 */
#include "ui/shop/supplies/KillStreaksWindow.h"

#include "data/catalogue/Supplies.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/text/Texts.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/supplies/KillStreakViews.h"
#include "ui/shop/upgrades/OfferUpgrade.h"

namespace GameUI {

REGISTER(KillStreaksWindow)

namespace {

// Gives null, not an exception, for an item of another type.
std::shared_ptr<KillStreak> AsKillStreak(const std::shared_ptr<JexItem>& item) {
  return std::dynamic_pointer_cast<KillStreak>(item);
}

LocalKillStreakSlot& KitSlots() {
  return LocalUser::SelectedKit()->KillStreakSlot();
}

}  // namespace

void KillStreaksWindow::Init(KillStreakSlot::Slot slot, ItemRef itemToSelectOnShow) {
  _killStreakSlot = slot;
  _itemToSelectOnShow = std::move(itemToSelectOnShow);
}

std::string KillStreaksWindow::WindowTitle() const {
  // The base title carries the placeholder, which gives way to the number of the current slot.
  return engine::ReplaceAll(WindowBase::WindowTitle(), "{[value]}", std::to_string(static_cast<int>(_killStreakSlot)));
}

void KillStreaksWindow::OnCreated() {
  ItemsListWindowBase::OnCreated();
  _tabs->OnTabClicked.Add(this, &KillStreaksWindow::OnSlotTabBtnClicked);
}

ItemActions KillStreaksWindow::Actions() {
  // The lambdas capture the window, not the slot, so after a tab change the same actions work on
  // the new slot.
  return {
      .Buy =
          [this](const ItemRef& item) { ShopManager::Instance().BuyKillStreak(AsKillStreak(item), _killStreakSlot); },
      .Upgrade = [this](const ItemRef& item) { OfferUpgrade(item, _killStreakSlot); },
      .Equip = [this](const ItemRef& item) { KitSlots().Set(AsKillStreak(item), _killStreakSlot); }};
}

void KillStreaksWindow::Listen(bool listens) {
  ItemsListWindowBase::Listen(listens);
  ShopManager& shop = ShopManager::Instance();
  ShopUpgradesManager& upgrades = shop.UpgradesManager();
  RedrawOn(listens, shop.OnBuyKillStreakRequestDone, upgrades.OnUpgradeTimeReductionDone);
  // A bought upgrade fills the list anew, whereas a purchase or a shortened wait just redraws.
  RefillOn(listens, upgrades.OnBuyKillStreakUpgradeRequestDone);
}

void KillStreaksWindow::Fill() {
  _tabs->SelectTypeTab(_tabs->FindTab(&KillstreaksSlotTabButton::SlotType, _killStreakSlot));
  // The info view judges killstreaks against this slot, so it has to learn it before a cell is
  // opened.
  InfoView<KillStreakInfoView>().Init(_killStreakSlot);
  const CellRef equipped = FillItemsList(ShopManager::Instance().KillStreaks());
  // The exchange makes the request good for one filling. Later ones, such as after a tab click,
  // open on the equipped killstreak instead of jumping back to the requested item.
  const CellRef wanted = FindCell(std::exchange(_itemToSelectOnShow, nullptr));
  OpenOn(wanted ? wanted : equipped);
}

bool KillStreaksWindow::IsItemEquipped(const JexItem& item) const {
  return KitSlots().IsSet(dynamic_cast<const KillStreak&>(item), _killStreakSlot);
}

void KillStreaksWindow::OnSlotTabBtnClicked(BaseFilterButton& tab) {
  _killStreakSlot = dynamic_cast<KillstreaksSlotTabButton&>(tab).SlotType();
  // The slot must be stored first, since both the filling and the title read it.
  Fill();
  WindowsManager::Instance()->Head()->UpdateWindowsTitles();
}

}  // namespace GameUI
