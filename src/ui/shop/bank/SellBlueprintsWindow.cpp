/*
 * Lists the blueprints that the player can spare and sells the copies of the one he selects. The
 * window holds the selection: a click on a cell calls back into Select, which opens the side menu
 * for that blueprint. The menu sends the sale to ShopManager, and after a success it closes and
 * tells the window, which fills its list again and informs whoever opened it. A reload of the
 * inventory takes the same way through OnSold. SellBlueprintsBtn is the entrance from an item
 * elsewhere.
 */
#include "ui/shop/bank/SellBlueprintsWindow.h"

#include "data/catalogue/Blueprint.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/Log.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Tween.h"
#include "foundation/Utils.h"
#include "profile/Inventory.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/RarityView.h"

namespace GameUI {

REGISTER(SellBlueprintItemView)
REGISTER(SellBlueprintsActionMenu)
REGISTER(SellBlueprintsWindow)
REGISTER(SellBlueprintsBtn)

using BlueprintRef = std::shared_ptr<Blueprint>;

namespace {

// Who is only lent the item may still want to craft it.
bool HasSpareCopies(const BlueprintRef& bp) {
  // The list and the button share this test; the list also drops blueprints that sell for 0.
  return bp && bp->ContainedItem() && ShopUpgradesManager::IsOwnedForGood(*bp->ContainedItem()) &&
         bp->CurrentCount() > 0;
}

}  // namespace

// ---- a cell

void SellBlueprintItemView::InitCallbacks(std::function<void(SellBlueprintItemView&)> onItemClickedHandler) {
  _onItemClickedHandler = std::move(onItemClickedHandler);
}

void SellBlueprintItemView::Fill(const BlueprintRef& bp) {
  _blueprint = bp;
  _bpCountLabel->SetText(std::to_string(bp->CurrentCount()));
  // This is the base's overload, which stays visible beside the one here through the using
  // declaration in the class.
  Fill(bp->ContainedItem(), bp->ContainedItemType() != JexItemType::WEAR);
}

void SellBlueprintItemView::OnItemClicked() {
  BaseJexItemViewItem::OnItemClicked();
  // InitCallbacks has to come before the first click, since calling an empty std::function throws.
  _onItemClickedHandler(*this);
}

// ---- the side menu

void SellBlueprintsActionMenu::InitCallback(std::function<void()> onCloseHandler, std::function<void()> onSoldHandler) {
  _onCloseHandler = std::move(onCloseHandler);
  _onSoldHandler = std::move(onSoldHandler);
}

void SellBlueprintsActionMenu::Show(const BlueprintRef& bp) {
  _blueprint = bp;
  // Kept so that a sale never takes more than the player was shown. With 5 shown and 7 owned by
  // then, 5 are sold; with only 3 left, 3.
  _shownCount = bp->CurrentCount();
  const std::int64_t rate = bp->SellCost().SelectedBCost();
  _blueprintCount->SetText(std::to_string(_shownCount));
  _rateReceiveLabel->SetText(std::to_string(rate));
  // The rate is 64 bits wide, so the product is formed in 64 bits too. A rate of 30 for 7 copies
  // gives 210.
  _fragmentBpCount->SetText(Vexil::Utils::GetMoneyFormattedStr(static_cast<int>(rate * _shownCount)));
  const JexItem& item = *bp->ContainedItem();
  _blueprintTex->SetTexture(item.ItemType() != JexItemType::WEAR && item.IcoBig() ? item.IcoBig() : item.Ico());
  BaseSideActionMenu::Show();
}

void SellBlueprintsActionMenu::OnSellBpBtnClicked() {
  // While it slides out, nothing is left.
  if (!IsShown()) {
    return;
  }
  // The answer may come when the menu is gone, hence the Ref. Closing goes first because it makes
  // the window drop its selection; otherwise the filling that _onSoldHandler starts could open the
  // menu again for a blueprint with copies left.
  const auto onAnswer = [self = engine::Ref(this)](const BlueprintRef& bp, int soldCount, bool success) {
    engine::Log::Info(
        Format("[SellBlueprintActionMenu] Sold blueprints {0} {1} result {2}", bp->ID(), soldCount, success));
    if (success && self) {
      self->OnCloseBtnClicked();
      self->_onSoldHandler();
    }
  };
  // What he is given meanwhile stays his.
  ShopManager::Instance().SellBlueprints(_blueprint, std::min(_shownCount, _blueprint->CurrentCount()), onAnswer);
}

void SellBlueprintsActionMenu::OnCloseBtnClicked() {
  Hide();
  _onCloseHandler();
}

// ---- the window

void SellBlueprintsWindow::Init(BlueprintRef selectBp, std::function<void()> onSoldHandler) {
  // The selection takes effect at the next Fill, which compares each blueprint with _selectBp.
  _selectBp = std::move(selectBp);
  _onSoldHandler = std::move(onSoldHandler);
}

void SellBlueprintsWindow::OnEnabled() {
  WindowBase::OnEnabled();
  // Set before Fill, which may open the menu at once for a blueprint selected beforehand.
  _sellBpActionMenu->InitCallback([this] { Deselect(); }, [this] { OnSold(); });
  // After a lost answer the server tells what the player has.
  Inventory::OnLoad.Add(this, &SellBlueprintsWindow::OnSold);
  Fill();
  // Fill rewinds the list, so the way to the selected cell can only be scrolled afterwards.
  if (_selectedItem) {
    GUIHelper::SpringToVertical(_selectedItem->Owner(), _list.View, _list.Panel, 5);
  }
}

void SellBlueprintsWindow::OnDisabled() {
  WindowBase::OnDisabled();
  Inventory::OnLoad.Remove(this, &SellBlueprintsWindow::OnSold);
  // This also runs Deselect, so the selection does not last into the next enabling.
  _sellBpActionMenu->OnCloseBtnClicked();
}

void SellBlueprintsWindow::Fill() {
  std::vector<BlueprintRef> blueprints = Inventory::Instance().Blueprint();
  std::erase_if(blueprints,
                [](const BlueprintRef& bp) { return !HasSpareCopies(bp) || bp->SellCost().SelectedBCost() == 0; });
  // Sorting reads ContainedItem without a test, so it must follow the filter, which has removed
  // blueprints without an item. Within one rarity the order of the inventory stays.
  std::ranges::stable_sort(blueprints, {}, [](const BlueprintRef& bp) { return bp->ContainedItem()->RarityType(); });

  // Cleared first, so that after the filling it is set only if _selectBp is still in the list. The
  // hiding of the menu below relies on that.
  _selectedItem = nullptr;
  _list.Fill<SellBlueprintItemView>(blueprints, [this](SellBlueprintItemView& cell, const BlueprintRef& bp) {
    cell.InitCallbacks([this](SellBlueprintItemView& clicked) { Select(clicked); });
    cell.Fill(bp);
    cell.SetSelectedState(false);
    if (bp == _selectBp) {
      Select(cell);
    }
  });
  _emptyNote->SetActive(blueprints.empty());
  _list.Rewind();
  if (!_selectedItem) {
    _sellBpActionMenu->Hide();
  }
}

void SellBlueprintsWindow::Select(SellBlueprintItemView& cell) {
  // Has to come before the new selection is stored, since it clears _selectBp. A second click on
  // the same cell simply selects it again.
  Deselect();
  _selectedItem = cell;
  _selectBp = cell.Blueprint();
  cell.SetSelectedState(true);
  _sellBpActionMenu->Show(_selectBp);
}

void SellBlueprintsWindow::Deselect() {
  _selectBp = nullptr;  // else the next filling opens its sale again
  if (_selectedItem) {
    _selectedItem->SetSelectedState(false);
  }
}

void SellBlueprintsWindow::OnSold() {
  const engine::Object& list = _list.View->Owner();
  // A copy, while list refers to the live object: after Fill has rewound the list, the difference
  // is how far it moved, and scrolling by that returns the player to his place. From 300 back to
  // 0, it scrolls by 300.
  const engine::Vec3 place = list.LocalPosition();
  Fill();
  _list.View->ScrollBy(place - list.LocalPosition());
  if (_onSoldHandler) {
    _onSoldHandler();
  }
}

// ---- the way there

void SellBlueprintsBtn::Fill(const std::shared_ptr<JexItem>& item) {
  // The blueprint makes the first item of a chain.
  const auto upgradable = std::dynamic_pointer_cast<IUpgradableJexItem>(item);
  const BaseUpgrade::Ref first =
      upgradable ? ShopManager::Instance().UpgradesManager().GetUpgrade(item->ItemType(), upgradable->UpgradeID(), 0)
                 : nullptr;
  // An item without upgrades, or without a first one on record, stands for itself.
  const std::shared_ptr<JexItem>& made = first ? first->RewardShopItem() : item;
  _bp = made ? made->BlueprintRel() : nullptr;
  Refresh();
}

void SellBlueprintsBtn::Refresh() {
  Owner().SetActive(HasSpareCopies(_bp));
  _bpCount->SetText(std::to_string(_bp ? _bp->CurrentCount() : 0));
}

void SellBlueprintsBtn::OnSellBpBtnClicked() {
  const auto window = WindowsManager::Instance()->Show(WindowType::SellBlueprints).Cast<SellBlueprintsWindow>();
  // The button may be gone while the window still sells, so the callback tests a Ref. Its count is
  // refreshed after each sale, and the button hides when no copies are left.
  window->Init(_bp, [self = engine::Ref(this)] {
    if (self) {
      self->Refresh();
    }
  });
}

}  // namespace GameUI
