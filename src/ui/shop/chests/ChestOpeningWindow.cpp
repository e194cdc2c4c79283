/*
 * Shows what a chest held, card by card, and then offers the next chest or takes the player back.
 * Fill stores the drops and gives each card its time to turn; the Reveal routine waits for the
 * last of them before it fades in the panels. A tap or the back button can cut this short through
 * TurnAllCards, if the caller of Fill allowed it. Both ways pass through EndReveal, which notes
 * the drops as seen and frees the back button. Buying the next chest leads back into Fill in the
 * same window.
 */
#include "ui/shop/chests/ChestOpeningWindow.h"

#include <algorithm>

#include "economy/ShopManager.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Touch.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/BigPriceView.h"
#include "ui/shop/chests/ChestLooks.h"
#include "ui/shop/chests/ChestOpeningWindowDropItemView.h"

namespace GameUI {

REGISTER(ChestOpeningWindow)

using Chests::ChestResult;
using enum Chests::ChestType;

namespace {

// The first card turns after so many seconds, and each of the others a second later.
constexpr float FIRST_CARD_SECONDS = 1.5f;

// Gifts get the supply panel, and no further chest is offered after them.
bool IsGift(Chests::ChestType type) {
  return type == TUTORIAL || type == SUPPLY || type == SUPPLY_VIDEO || ShopChestsManager::IsSubscriptionChest(type);
}

// The advert's chest is followed by a COMMON one, the others by their own type. Null if that type
// isn't among those to buy or isn't on sale now, which hides the offer.
std::shared_ptr<ShopChest> NextAfter(Chests::ChestType type) {
  const Chests::ChestType next = type == VIDEO ? COMMON : type;
  return std::ranges::count(ShopManager::ChestsToBuy(), next) > 0 ? ChestLooks::FindOnSale(next) : nullptr;
}

// A null handler takes the former one away. The manager and its head are tested because this also
// runs while the window is being disabled, when they may be gone.
void SetBackButton(std::function<void()> handler) {
  if (const auto windows = WindowsManager::Instance(); windows && windows->Head()) {
    windows->Head()->SetBackBtnClickHandler(std::move(handler));
  }
}

}  // namespace

void ChestOpeningWindow::OnCreated() {
  WindowBase::OnCreated();
  OnWindowHidden.Add(this, &ChestOpeningWindow::OnHidden);
}

void ChestOpeningWindow::OnEnabled() {
  WindowBase::OnEnabled();
  ShopManager::Instance().ChestsManager().OnChestBoughtEvent.Add(this, &ChestOpeningWindow::OnChestBought);
  RestartReveal();
}

void ChestOpeningWindow::OnDisabled() {
  WindowBase::OnDisabled();
  SetBackButton(nullptr);
  ShopManager::Instance().ChestsManager().OnChestBoughtEvent.Remove(this, &ChestOpeningWindow::OnChestBought);
}

void ChestOpeningWindow::OnHidden(const std::string&, const engine::Ref<WindowBase>& next) {
  // When this window follows itself, the handler is kept; any other window means that the player
  // has left, and it is dropped.
  if (next != this) {
    _onRewardTaken = nullptr;
  }
}

void ChestOpeningWindow::Fill(Chests::ChestType ct, const ShopChestsManager::Drops& chestResult,
                              bool forceShowAutoOpened, bool allowToCancelOpeningAnim) {
  _chestType = ct;
  _drops = chestResult;
  _isNextAsked = false;
  // Whoever wants a handler for this chest therefore has to set it after Fill.
  _onRewardTaken = nullptr;  // it belongs to the chest that was to be shown before
  _allowToCancelOpeningAnim = allowToCancelOpeningAnim;
  // For example, SUPPLY without the forced flag gets the supply title and panel and no next chest,
  // while VIDEO gets its own name, the other panel and an offer of COMMON. A forced chest uses the
  // supply panel but keeps its own name.
  const bool isAutoOpened = forceShowAutoOpened || IsGift(ct);
  SetHeadViewState(isAutoOpened ? MainMenuHead::ViewState::None : MainMenuHead::ViewState::Chests);
  _nameLocLabel->SetTerm(IsGift(ct) && !forceShowAutoOpened ? "Gui/txtSupplyChestOpeningWindowTitle"
                                                            : Chests::BaseChest::GetNameTerm(ct));
  _supplyPanelWidget->Owner().SetActive(isAutoOpened);
  _othersPanelWidget->Owner().SetActive(!isAutoOpened);
  _nextChest = isAutoOpened ? nullptr : NextAfter(ct);
  FillOffer();
  FillCards(chestResult ? chestResult->Items : std::vector<ChestResult::Item>());
  // If the window isn't active yet, OnEnabled starts the reveal later. An active one isn't enabled
  // anew, so its head and its reveal have to be renewed here.
  if (ActiveAndEnabled()) {
    WindowsManager::Instance()->PrepareHeadForNewWindow(engine::Ref<WindowBase>(this),
                                                        MainMenuHead::ViewState::NotInited);
    RestartReveal();
  }
}

void ChestOpeningWindow::FillOffer() {
  _openNextChestPanelGO->SetActive(_nextChest != nullptr);
  if (_nextChest) {
    _openNextChestBtnPrice->FillWithInGameCurrency(&_nextChest->Cost(), false, true);
    _nextBtnSprite->SetSpriteName(ChestLooks::BuyButtonSprite(*_nextChest));
  }
}

void ChestOpeningWindow::FillCards(std::vector<ChestResult::Item> drops) {
  // Groups the cards by type; being stable, the sort keeps drops of one type in the order they
  // came.
  std::ranges::stable_sort(drops, {}, &ChestResult::Item::DType);
  std::vector<DropItemData> cards;
  for (const ChestResult::Item& drop : drops) {
    // A drop without card data is left out and takes up no time in the sequence.
    if (const std::optional<DropItemData> card = GetDropItemData(drop)) {
      cards.push_back(*card);
    }
  }
  _animationTime = FIRST_CARD_SECONDS;
  _list.Fill<ChestOpeningWindowDropItemView>(cards, [this](auto& card, const DropItemData& data) {
    // Each card takes the present value, which then grows by one. Three cards turn at 1.5, 2.5 and
    // 3.5 seconds and leave 4.5, which is how long Reveal waits; without cards it waits 1.5.
    card.Fill(data, _allowToCancelOpeningAnim, _animationTime++);
  });
}

void ChestOpeningWindow::RestartReveal() {
  _list.Reposition();
  // An earlier reveal must not run on, or both would set the panels and the back button.
  StopRoutine(_reveal);
  _reveal = StartRoutine(Reveal());
}

engine::Routine ChestOpeningWindow::Reveal() {
  constexpr int FADING_FRAMES = 10;
  constexpr float PAUSE_SECONDS = 0.4f;
  ShowPanels(false, 0);
  SetBackButton([this] {  // whoever leaves now would never see what he got
    if (_allowToCancelOpeningAnim) {
      TurnAllCards();
    }
  });
  co_await engine::Seconds(_animationTime);
  EndReveal();
  for (int frame = 1; frame <= FADING_FRAMES; ++frame) {
    // Alpha rises from 0.1 to 1 in ten frames, with the buttons still disabled.
    ShowPanels(false, static_cast<float>(frame) / FADING_FRAMES);
    co_await engine::NextFrame();
  }
  co_await engine::Seconds(PAUSE_SECONDS);  // a tap that was still meant for the cards would buy the next chest
  ShowPanels(true, 1);
}

// Runs once for each reveal: TurnAllCards stops the routine before calling this, and after the
// routine's own call the panels are no longer hidden.
void ChestOpeningWindow::EndReveal() {
  SetBackButton(nullptr);
  ShopManager::Instance().ChestsManager().NoteSeen(_drops);
}

void ChestOpeningWindow::ShowPanels(bool areButtonsEnabled, float alpha) {
  _supplyBtn->SetIsEnabled(areButtonsEnabled);
  _othersBtn->SetIsEnabled(areButtonsEnabled);
  for (const engine::Ref<engine::Widget>& panel : {_supplyPanelWidget, _othersPanelWidget, _headWidget}) {
    panel->SetAlpha(alpha);
  }
}

void ChestOpeningWindow::OnFrame() {
  // The head's alpha serves as the sign that cards are still turning. It leaves 0 with the first
  // frame of fading or in TurnAllCards, so later taps don't come in here again.
  const bool areSomeHidden = _reveal && _headWidget->Alpha() == 0;
  // A tap on a popup above the window is meant for that popup and doesn't turn the cards.
  if (areSomeHidden && _allowToCancelOpeningAnim && engine::Input::PointerDown() &&
      !PopupManager::Instance()->IsAnyPopupShown()) {
    for (const engine::Touch& touch : engine::Input::Touches()) {  // it means no more than that, wherever it is
      engine::Touches::Cancel(touch.FingerId);
    }
    TurnAllCards();
  }
}

void ChestOpeningWindow::TurnAllCards() {
  constexpr float TAPPING_SECONDS = 0.8f;  // people tap on and on here
  engine::Touches::IgnoreSecondTap(TAPPING_SECONDS);
  // The routine has to stop first; otherwise it would wake later, hide the panels that OfferNext
  // shows and disable their buttons again.
  StopRoutine(_reveal);
  EndReveal();
  _reveal = StartRoutine(OfferNext());
  for (const auto& card : _list.Grid->GetAllInDescendants<ChestOpeningWindowDropItemView>()) {
    card->EndCoroutinePosition();
  }
}

// The supply button works at once, as it just takes the player on. The button that buys follows
// after a second.
engine::Routine ChestOpeningWindow::OfferNext() {
  ShowPanels(true, 1);
  _othersBtn->SetIsEnabled(false);  // the other thumb, which taps on as well, would buy the next chest
  co_await engine::Seconds(1);
  _othersBtn->SetIsEnabled(true);
}

void ChestOpeningWindow::OnOpenNextChestBtnClicked() {
  if (_nextChest) {
    // Set before the purchase, so that OnChestBought finds it even if the event comes during the
    // call.
    _isNextAsked = true;
    ShopManager::Instance().ChestsManager().BuyChest(_nextChest);
  }
}

void ChestOpeningWindow::OnChestBought(const std::shared_ptr<ShopChest>& chest, const ShopChestsManager::Drops& drops,
                                       bool success) {
  // One that was bought elsewhere comes when he has left: he would never see what this one held.
  if (success && _isNextAsked) {
    // The window is already open, so this starts the next reveal right here and clears
    // _isNextAsked.
    Fill(chest->Type(), drops, false, true);
  }
}

void ChestOpeningWindow::OnGetSupplyChestRewardBtnClicked() {
  // Works on a copy, because assigning to a std::function while it runs would destroy the callable
  // in use. Without a handler the player returns to the previous window.
  if (const std::function<void()> handler = _onRewardTaken) {
    handler();  // it may be replaced in its own call
  } else {
    WindowsManager::Instance()->ShowPrevWindow();
  }
}

std::string ChestEventSounds::GetSoundByType(ChestEventTypes type) {
  // Indexed by the value of the enum, so names and enumerators must keep the same order and
  // number. Value 0 gives "ChestSounds/chest_open_firstPart"; there is no check for a value beyond
  // the last name.
  constexpr const char* NAMES[] = {"chest_open_firstPart", "chest_open_secondPart", "chest_loot"};
  return std::string("ChestSounds/") + NAMES[static_cast<std::size_t>(type)];
}

}  // namespace GameUI
