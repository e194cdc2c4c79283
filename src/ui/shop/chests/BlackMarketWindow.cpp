/*
 * Lists the chests on sale and connects each cell's buttons to the free functions that buy, show
 * an advert or open the details. A purchase isn't finished here: the chests manager reports it
 * through its events, and the handlers then pass the drops to the ChestOpening window. The cell
 * filled first also carries the offer of the advert's chest, which is worked out again after each
 * fill, on duration ticks and after each opening.
 */
#include "ui/shop/chests/BlackMarketWindow.h"

#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/Listening.h"
#include "foundation/TimeUtils.h"
#include "platform/ads/ADSManager.h"
#include "profile/DurationManager.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/BigPriceView.h"
#include "ui/shop/chests/ChestInfoPopup.h"
#include "ui/shop/chests/ChestLooks.h"
#include "ui/shop/chests/ChestOpeningWindow.h"
#include "ui/shop/prices/OfferBadges.h"

namespace GameUI {

REGISTER(BlackMarketChestItemView)
REGISTER(BlackMarketWindow)

using Chests::ChestType;
using engine::Log;
using Vexil::ADS::ADSType;
using Vexil::ADS::ShowResult;

namespace {

// The colours are written as 0xRRGGBBAA. The holiday chest's 0x54E19AFF holds 84, 225 and 154, the
// same bytes that ChestInfoPopup uses for its name.
std::uint32_t NameColourOf(ChestType type) {
  switch (type) {
    case ChestType::VIDEO:
    case ChestType::COMMON:
    case ChestType::SUPPLY:
    case ChestType::SUPPLY_VIDEO:
      return 0x6DADDEFF;
    case ChestType::RARE:
      return 0xCF57FFFF;
    case ChestType::LEGENDARY:
      return 0xFBC900FF;
    case ChestType::ELITE:
      return 0xEB421FFF;
    case ChestType::CHEST_TYPE_HOLLIDAY:
      return 0x54E19AFF;
    default:
      return 0xFFFFFFFF;
  }
}

ShopChestsManager& ChestsManager() {
  return ShopManager::Instance().ChestsManager();
}

void Buy(BlackMarketChestItemView& cell) {
  ChestsManager().BuyChest(cell.ChestModel());
}

// Just a finished advert opens the chest, but the cell's offer is worked out again after every
// result, because the supply of adverts may have changed. The callback tests its reference to the
// cell before using it, since an advert can outlast the window.
void OpenByVideo(BlackMarketChestItemView& cell) {
  const auto onShown = [cell = engine::Ref(cell)](ShowResult result, const std::string& srcType) {
    Log::Info(Format("BlackMarket show ads result:{0} srcType:{1}", result, srcType));
    if (result == ShowResult::Finished) {
      ChestsManager().OpenVideoChest(ChestType::VIDEO, srcType);
    }
    if (cell) {
      cell->SetOpenWithVideoChest(ChestLooks::FindOwned(ChestType::VIDEO).get());
    }
  };
  if (ADSManager::Show(ADSType::VideoChest, onShown)) {
    Log::Info("[ADSManager] return true");
  }
}

// The listener has its own pointer to the chest, so refilling the cell meanwhile doesn't change
// what is bought. It buys for OPEN_CHEST_BTN_CLICKED alone: the popup's own buy button closes it
// without that result, and so the chest isn't bought twice.
void ShowInfo(BlackMarketChestItemView& cell) {
  const auto popup = PopupManager::Instance()->ShowPopup<Popups::ChestInfoPopup>(PopupType::ChestInfoPopup);
  popup->Fill(cell.ChestModel());
  popup->AddDestroyEventListener([chest = cell.ChestModel()](const std::string& result, const std::any&) {
    if (result == Popups::ChestInfoPopup::OPEN_CHEST_BTN_CLICKED) {
      ChestsManager().BuyChest(chest);
    }
  });
}

}  // namespace

// ---- a cell

void BlackMarketChestItemView::InitCallbacks(Handler onBuy, Handler onOpenByVideo, Handler onInfo) {
  _onBuyBtnClickedHandler = std::move(onBuy);
  _onOpenByVideoBtnClicked = std::move(onOpenByVideo);
  _onBtnInfoClicked = std::move(onInfo);
}

// Hides both parts of the advert's offer, so SetOpenWithVideoChest has to come after this call, as
// it does in the window's Fill.
void BlackMarketChestItemView::Fill(const std::shared_ptr<ShopChest>& chest) {
  _chest = chest;
  _nameLocLabel->SetTerm(chest->NameTerm());
  _nameText->SetColour(UIUtils::ParseColorFromHEX(NameColourOf(chest->Type())));
  GUIHelper::SetAndFitSprite(_chestSprite, chest->SpriteName(), _chestSpriteRectSize);
  _priceView->FillWithInGameCurrency(&chest->Cost(), false, true);
  _salePanelView->Fill(chest->Discount(), chest->IsHit(), false, false, false);
  _openByVideoBtnGO->SetActive(false);
  _openByVideoTimerGO->SetActive(false);
}

void BlackMarketChestItemView::SetOpenWithVideoChest(const InventoryChest* videoChest) {
  // Without an owned chest the offer stands even if no advert is ready; with one, an advert must
  // be available. A request that is still pending withdraws the offer in both cases.
  const bool isOffered = (videoChest == nullptr || ADSManager::HaveAds(ADSType::VideoChest)) &&
                         !ChestsManager().IsFreeOneAsked(ChestType::VIDEO);
  // Button and timer exclude each other. With an advert ready and the chest still unlocking, the
  // button is off and the timer on; with no advert, both are off.
  const bool isWaiting = videoChest != nullptr && videoChest->IsUnlockingInProgress();
  _openByVideoBtnGO->SetActive(isOffered && !isWaiting);
  _openByVideoTimerGO->SetActive(isOffered && isWaiting);
  if (isWaiting) {
    _openByVideoTimer->SetText(TimeUtils::GetStockTimeTranslationStr(videoChest->UnlockingTotalSecLeft()));
  }
}

// ---- the window

void BlackMarketWindow::OnEnabled() {
  WindowBase::OnEnabled();
  Listen(true);
  Fill();
}

void BlackMarketWindow::OnDisabled() {
  WindowBase::OnDisabled();
  Listen(false);
}

// Adding and removing go through the same lines, so the two can't drift apart. The duration
// manager is asked for first, because the window may be disabled when it has no instance.
void BlackMarketWindow::Listen(bool listens) {
  SetListening(listens, ChestsManager().OnChestBoughtEvent, this, &BlackMarketWindow::OnChestBought);
  SetListening(listens, ChestsManager().OnVideoChestOpenedEvent, this, &BlackMarketWindow::OnChestOpened);
  if (DurationManager::HasInstance()) {
    SetListening(listens, DurationManager::Instance().OnTick, this, &BlackMarketWindow::OnDurationChanged);
    SetListening(listens, DurationManager::Instance().OnEnd, this, &BlackMarketWindow::OnDurationChanged);
  }
}

void BlackMarketWindow::Fill() {
  std::vector<std::shared_ptr<ShopChest>> chests;
  for (const ChestType type : ShopManager::ChestsToBuy()) {
    if (const std::shared_ptr<ShopChest> chest = ChestLooks::FindOnSale(type)) {
      chests.push_back(chest);
    } else {
      // A chest missing from the shop costs just its own cell; the others are still listed.
      Log::Error(Format("[BlackMarketWindow.Fill()] Cant find chest with chestType {0} in shop.", type));
    }
  }
  std::ranges::sort(chests, {}, &ShopChest::Type);
  // Without this the test below would keep the cell of an earlier fill, and the offer would stay
  // there.
  _firstChest = nullptr;
  _list.Fill<BlackMarketChestItemView>(chests, [this](BlackMarketChestItemView& cell, const auto& chest) {
    cell.InitCallbacks(Buy, OpenByVideo, ShowInfo);
    cell.Fill(chest);
    // The holiday chest moves to the front of the list, but _firstChest goes by the order of
    // filling, which is by the value of the type. Moving a cell therefore doesn't hand the
    // advert's offer over to it.
    if (chest->Type() == ChestType::CHEST_TYPE_HOLLIDAY) {
      cell.Owner().MoveToFirst();
    }
    if (!_firstChest) {
      _firstChest = cell;
    }
  });
  UpdateVideoChest();
  // Comes last, so that the layout takes in the moved cell.
  _list.Reposition();
}

void BlackMarketWindow::UpdateVideoChest() {
  if (_firstChest) {
    _firstChest->SetOpenWithVideoChest(ChestLooks::FindOwned(ChestType::VIDEO).get());
  }
}

// Ticks and ends of every item with a duration arrive here; those of other items are ignored.
void BlackMarketWindow::OnDurationChanged(const std::shared_ptr<IItemWithDuration>& item) {
  if (item == ChestLooks::FindOwned(ChestType::VIDEO)) {
    UpdateVideoChest();
  }
}

void BlackMarketWindow::OnChestBought(const std::shared_ptr<ShopChest>& chest, const ShopChestsManager::Drops& drops,
                                      bool success) {
  OnChestOpened(chest->Type(), drops, success);
}

// The window is shown first and filled afterwards, so Fill finds it there to work on. After a
// failure nothing is shown, yet the advert's offer is still brought up to date.
void BlackMarketWindow::OnChestOpened(ChestType type, const ShopChestsManager::Drops& drops, bool success) {
  if (success) {
    WindowsManager::Instance()
        ->Show(WindowType::ChestOpening)
        .Cast<ChestOpeningWindow>()
        ->Fill(type, drops, false, true);
  }
  UpdateVideoChest();
}

}  // namespace GameUI
