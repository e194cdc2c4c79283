/*
 * Fills the bank's tabs from the offers in BankManager and keeps them current while they are
 * enabled. BaseShopTab sets the course: on enabling it subscribes and fills, and each Fill calls
 * the tab's own FillCells before it settles the empty note and the layout. A tab adds its own
 * events in Listen, which is called with true on enabling and with false on disabling, so both
 * calls must cover the same events.
 */
#include "ui/shop/bank/ShopTabs.h"

#include "economy/BankManager.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopManager.h"
#include "foundation/Listening.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/widgets/TimerPanel.h"
#include "ui/shop/bank/BankSetPopups.h"
#include "ui/shop/bank/ShopTabItemViews.h"

namespace GameUI::Shop {

REGISTER(BaseShopTab)
REGISTER(CreditsTab)
REGISTER(GoldTab)
REGISTER(PacksTab)
REGISTER(PremiumstTab)

using Bank::BankSetPack;

namespace {

// The list is taken by value, so filtering and sorting leave the caller's untouched. Offers of
// equal Order keep their places: orders 2, 1, 2 become 1 and then the two 2s as they stood.
template <class T>
BankManager::List<T> EnabledByOrder(BankManager::List<T> offers) {
  std::erase_if(offers, [](const auto& offer) { return !offer->Enabled(); });
  std::ranges::stable_sort(offers, {}, [](const auto& offer) { return offer->Order(); });
  return offers;
}

// Generic, so that one function fills each kind of cell with its kind of offer.
const auto FILL_CELL = [](auto& cell, const auto& offer) { cell.Fill(offer); };

}  // namespace

void BaseShopTab::OnEnabled() {
  SetListening(true, Inventory::OnLoad, this, &BaseShopTab::Fill);  // after a lost answer
  Listen(true);
  // Catches up with what changed while the tab was disabled and heard no events.
  Fill();
}

void BaseShopTab::OnDisabled() {
  SetListening(false, Inventory::OnLoad, this, &BaseShopTab::Fill);
  Listen(false);
}

void BaseShopTab::Fill() {
  FillCells();
  // Looks at the cells in the grid, not at the offers, so it has to follow FillCells.
  _emptyNote->SetActive(_list.Grid->Children().empty());
  _list.Reposition();
}

// ---- credits

bool CreditsTab::HaveAnyItemsToSell() const {
  // Credit packs are taken as BankManager gives them, without a test of Enabled; FillCells does
  // the same.
  return !BankManager::VCurPacks().empty();
}

void CreditsTab::FillCells() {
  _list.Fill<CreditsTabItemView>(BankManager::VCurPacks(), FILL_CELL);
}

// ---- gold

bool GoldTab::HaveAnyItemsToSell() const {
  return !EnabledByOrder(BankManager::RCurPacks()).empty();
}

void GoldTab::Listen(bool listens) {
  SetListening(listens, ShopManager::Instance().ChestsManager().OnFreeGoldChestOpenedEvent, this,
               &GoldTab::OnFreeGoldChestOpened);
  SetListening(listens, ShopManager::Instance().ChestsManager().OnIapPromoOpenedEvent, this,
               &GoldTab::OnFreeGoldChestOpened);  // they share their wait
}

void GoldTab::FillCells() {
  _list.Fill<GoldTabItemView>(EnabledByOrder(BankManager::RCurPacks()), FILL_CELL);
  // Moved after the list is filled, so that the free gold stands before the offers however their
  // cells were added.
  _freeGoldItemView->Owner().MoveToFirst();
  _freeGoldItemView->Fill();
}

void GoldTab::OnFreeGoldChestOpened(Chests::ChestType, const ShopChestsManager::Drops&, bool) {
  // The chest changes nothing in the packs for sale, so this one cell is enough.
  _freeGoldItemView->Fill();
}

// ---- set packs

std::vector<PacksTab::PackRef> PacksTab::PacksOnOffer() {
  std::vector<PackRef> packs = BankManager::UniqueSetPacks();
  std::erase_if(packs, [](const PackRef& pack) {
    // A temporary pack with a start still ahead is held back even if it counts as on sale. One
    // that starts at this very moment is let in.
    return !pack->IsOnSale() ||
           (pack->Type() == BankSetPack::PackType::Temporary && pack->StartDate() > engine::DateTime::Now());
  });
  std::ranges::stable_sort(packs, {}, &BankSetPack::Order);
  return packs;
}

bool PacksTab::HaveAnyItemsToSell() const {
  return std::ranges::any_of(BankManager::UniqueSetPacks(), &BankSetPack::IsOnSale);
}

void PacksTab::Listen(bool listens) {
  SetListening(listens, BankManager::Instance().OnUniqueSetPacksListChangedEvent, this, &PacksTab::Fill);
}

void PacksTab::FillCells() {
  const std::vector<PackRef> packs = PacksOnOffer();
  _list.Fill<PacksTabItemView>(packs, FILL_CELL);
  // A pack chosen beforehand opens its details as soon as it is on offer; until then it is kept
  // for a later filling. The exchange clears it before the popup is shown, so the next Fill does
  // not open it a second time.
  if (std::ranges::count(packs, _openBankSetPackOnShow) > 0) {
    ShowDetails(std::exchange(_openBankSetPackOnShow, nullptr));
  }
}

engine::Ref<PopupInfo> PacksTab::ShowDetails(const PackRef& pack) {
  using Popups::BankSetsPopup;
  const auto popup = PopupManager::Instance()->ShowPopup<BankSetsPopup>(PopupType::BankSetsPopup);
  popup->Fill(pack);
  // The listener holds the pack and not the tab, so the purchase does not depend on the tab still
  // being there. Any other result, such as a plain closing, buys nothing.
  popup->AddDestroyEventListener([pack](const std::string& result, const std::any&) {
    if (result == BankSetsPopup::BUY_BY_COINS || result == BankSetsPopup::BUY_BY_GEMS) {
      ShopManager::Instance().BuyPack(pack);
    }
  });
  return popup;
}

// ---- premium time

bool PremiumstTab::HaveAnyItemsToSell() const {
  return !EnabledByOrder(BankManager::Premiums()).empty();
}

void PremiumstTab::Listen(bool listens) {
  SetListening(listens, ShopManager::Instance().OnBuyPremiumRequestDone, this, &PremiumstTab::OnPremiumBought);
}

void PremiumstTab::FillCells() {
  // Done with each filling, so a reload of the inventory also corrects the premium panel.
  UpdatePremiumPanelState();
  _list.Fill<PremiumsTabItemView>(EnabledByOrder(BankManager::Premiums()), FILL_CELL);
}

void PremiumstTab::UpdatePremiumPanelState() {
  _premDisabledLocLabelObj->SetActive(!LocalUser::HavePremium());
  // When the time runs out, the method calls itself through the timer, and the note for players
  // without premium can appear without the whole tab being filled.
  ShowWhileRunning(*_premTimerPanel, LocalUser::PremiumData(), [this] { UpdatePremiumPanelState(); });
}

}  // namespace GameUI::Shop
