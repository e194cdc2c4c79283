/*
 * Fills a grid with all cards and shows those of one rarity at a time, while keeping a single
 * choice. Fill builds the cells and sets the choice from the player's current card; tabs then
 * change the filter and cells change the choice, both through callbacks bound to the window.
 * Filter and choice are independent, so the chosen card stays chosen while its rarity is hidden.
 * Fill has to come before the window is enabled, because enabling clears the marks of new cards
 * that the cells read.
 */
#include "ui/social/profile/ChangeCardWindow.h"

#include "engine/text/Format.h"
#include "engine/ui/Pictures.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "ui/progression/SelectableTab.h"
#include "ui/shop/items/EmptyItemCells.h"

using engine::Ref;

namespace GameUI {

// A tab for one rarity. It reports its rarity on a click and waits for the window's Fill to light
// it. InitCallbacks must come before the first click, as an empty std::function throws when
// called.
class ChangeCardTab : public engine::Component {
 public:
  ItemRarityType Rarity() const { return _rarity; }
  void InitCallbacks(std::function<void(ItemRarityType)> onClick) { _onClick = std::move(onClick); }
  void Fill(bool selected) { _look.SetSelectedState(selected); }
  void OnClickBtn() { _onClick(_rarity); }

 private:
  SelectableTab _look;
  ItemRarityType _rarity = ItemRarityType::Common;
  std::function<void(ItemRarityType)> _onClick;

  COMPONENT(ChangeCardTab, engine::Component)
  FIELDS(_look, _rarity)
  METHODS(OnClickBtn)
};

// The cell of one card. A card that cannot be selected stays visible but dimmed, and its click
// does not reach the window.
class CardItem : public engine::Component {
 public:
  void InitCallbacks(std::function<void(int)> handler) { _onItemClickedHandler = std::move(handler); }
  void Fill(const std::shared_ptr<Card>& item, bool canSelect) {
    _itemData = item;
    _canSelect = canSelect;
    Owner().SetName(Format("Card{0}", item->Order()));
    _tex->SetTexture(item->Ico());
    // An alpha of 64 out of 255 leaves about a quarter of the opacity.
    _tex->SetColour(engine::Colour::FromBytes(255, 255, 255, canSelect ? 255 : 64));
    _lockedState->SetActive(!canSelect);
    _newItemMarkerPanel->SetActive(item->IsNewlyAdded());
  }
  // None before the first fill.
  const std::shared_ptr<Card>& ItemModel() const { return _itemData; }
  // Before the first fill _canSelect is false, so the test stops there and the null card is not
  // touched.
  void ShowChoice(int cardID) { _selectedState->SetActive(_canSelect && _itemData->ItemID() == cardID); }

  void OnItemClicked() {
    if (_canSelect && !_itemData->IsLocked()) {
      _onItemClickedHandler(_itemData->ItemID());
    }
    // The mark goes on any click, even when the card cannot be chosen.
    _newItemMarkerPanel->SetActive(false);
  }

 private:
  Ref<engine::TextureWidget> _tex;
  Ref<engine::Object> _selectedState;
  Ref<engine::Object> _lockedState;
  Ref<engine::Object> _newItemMarkerPanel;
  std::function<void(int)> _onItemClickedHandler;
  std::shared_ptr<Card> _itemData;
  bool _canSelect = false;

  COMPONENT(CardItem, engine::Component)
  FIELDS(_tex, _selectedState, _lockedState, _newItemMarkerPanel)
  METHODS(OnItemClicked)
};

REGISTER(ChangeCardTab)
REGISTER(CardItem)
REGISTER(ChangeCardWindow)

void ChangeCardWindow::OnEnabled() {
  WindowBase::OnEnabled();
  // The cells filled earlier keep their marks for this visit, since they have copied the state
  // into their panels.
  for (const auto& card : NewlyAddedItemsManager::Items(NewlyAddedItemsManager::GetNewItemsOfType(JexItemType::CARD))) {
    NewlyAddedItemsManager::OnNewItemInspected(card);
  }
  ProcessFilter();
}

void ChangeCardWindow::Fill() {
  for (const Ref<ChangeCardTab>& tab : _tabs) {
    tab->InitCallbacks(std::bind_front(&ChangeCardWindow::OnChangeRarity, this));
  }
  _emptyItemView->InitCallbacks([this] { Select(0); });
  FillRows<CardItem>(*_cards.Rows, CardList::Instance().Cards(), [this](CardItem& cell, const auto& card) {
    cell.InitCallbacks(std::bind_front(&ChangeCardWindow::Select, this));
    cell.Fill(card, card->IsBuyed());
  });
  // Comes last, because it lights cells that must already exist and be filled.
  Select(LocalUser::CardID());
}

void ChangeCardWindow::ProcessFilter() {
  for (const Ref<ChangeCardTab>& tab : _tabs) {
    tab->Fill(tab->Rarity() == _currentRarity);
  }
  // The search has to include cells switched off by an earlier filter, or they could not come
  // back. Cells with no card are hidden under every rarity.
  for (const Ref<CardItem>& cell : GetAllInDescendants<CardItem>(true)) {
    cell->Owner().SetActive(cell->ItemModel() != nullptr && cell->ItemModel()->RarityType() == _currentRarity);
  }
  // The grid is laid out after the cells are switched, so that the hidden ones can be left out of
  // the layout.
  _cards.Rows->Reposition();
  _cards.View->ResetPosition();
}

void ChangeCardWindow::OnChangeRarity(ItemRarityType rarity) {
  _currentRarity = rarity;
  ProcessFilter();
}

// Stores the choice and redraws it everywhere, so one call moves the mark. With 7 the empty cell
// is deselected and the cell of card 7 lights up if it can be selected; with 0 the empty cell is
// selected.
void ChangeCardWindow::Select(int cardID) {
  _selectedCardID = cardID;
  cardID == 0 ? _emptyItemView->Select() : _emptyItemView->Deselect();
  for (const Ref<CardItem>& cell : GetAllInDescendants<CardItem>(true)) {
    cell->ShowChoice(cardID);
  }
}

}  // namespace GameUI
