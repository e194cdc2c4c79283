/*
 * Runs a window around a list of items: it fills the cells, keeps one selected and carries that
 * choice to the info view, the fog and the 3D stage. The derived window's Fill is expected to
 * build the list with FillItemsList and then choose a cell, for instance through OpenOn. Events
 * lead either to Redraw, which keeps the cells and fills them anew, or to Refill, which builds the
 * list again and restores selection and scroll place. _selectedCell is shared by all these paths,
 * and FillCell reads it to decide how a cell looks.
 */
#include "ui/shop/items/ItemsListWindowBase.h"

#include "economy/ShopManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "ui/framework/widgets/GUIHelper.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/progression/seasons/SeasonPassWindow.h"
#include "ui/shop/CellList.h"
#include "ui/shop/items/ItemRarityFogTexture.h"
#include "ui/shop/viewer3d/Viewer3DController.h"

namespace GameUI {

REGISTER(ItemsListWindowBase)

namespace {

int ChainOf(const JexItem& item) {
  const auto* upgradable = dynamic_cast<const IUpgradableJexItem*>(&item);
  // 0 stands for an item without a chain, and FindCell relies on it.
  return upgradable != nullptr ? upgradable->UpgradeID() : 0;
}

}  // namespace

void ItemsListWindowBase::OnCreated() {
  _fogTexCtrl = engine::Object::FindFirst<ItemRarityFogTexture>();
  // The window's own actions come first, and the three below replace whatever it put in their
  // places.
  ItemActions actions = Actions();
  // These ways are the same from everywhere.
  actions.InChests = [](const ItemRef&) { WindowsManager::Instance()->Show(WindowType::BlackMarket); };
  actions.InBank = [](const ItemRef&) { WindowsManager::Instance()->Head()->OnShopButtonClicked(); };
  actions.InSeason = [](const ItemRef&) { Seasons::Passes::SeasonPassWindow::Open(); };
  _infoView->InitCallbacks(actions);
}

void ItemsListWindowBase::OnEnabled() {
  Listen(true);
  if (_fogTexCtrl) {
    _fogTexCtrl->SetVisibility(true);
  }
  Fill();
}

void ItemsListWindowBase::OnDisabled() {
  // Listen reaches through KitsCtrl(), so it can't be called once the kits are gone.
  if (LocalUser::KitsCtrl() && Inventory::IsCreated()) {
    Listen(false);
  }
  if (_fogTexCtrl) {
    _fogTexCtrl->SetVisibility(false);
  }
  if (const engine::Ref<View3DContainer> stage = Stage()) {
    stage->DisableCurrent();
  }
}

void ItemsListWindowBase::Listen(bool listens) {
  RefillOn(listens, LocalUser::KitsCtrl()->OnSelectedUserKitChangedEvent);
  RedrawOn(listens, UserKit::OnChanged);
}

// ---- the list

bool ItemsListWindowBase::IsItemEquipped(const JexItem& item) const {
  return item.IsUsedByLocalUser();
}

ItemsListWindowBase::CellRef ItemsListWindowBase::FillCells(std::vector<ItemRef> items) {
  items = ShopManager::SortAndRemoveDisabledItems(std::move(items));
  // Cleared before any cell is filled, since a cell that is used again would otherwise come up as
  // selected.
  _selectedCell = nullptr;
  _viewItems.clear();
  SetEmptyLook(false);
  CellRef equipped;
  const auto fillCell = [&](int index, const CellRef& cell) {
    const ItemRef& item = items[static_cast<std::size_t>(index)];
    // Must come before FillCell, which already asks whether the item is equipped.
    cell->Init([this](const JexItem& shown) { return IsItemEquipped(shown); });
    FillCell(*cell, item);
    // Moving each filled cell to the end leaves the cells in the order of the items.
    cell->Owner().MoveToLast();
    _viewItems.push_back(cell);
    if (IsItemEquipped(*item)) {
      equipped = cell;
    }
  };
  GUIHelper::FillComplicatedGUIList<ShopJexItemViewItem>(_scrollViewGrid->Owner(), static_cast<int>(items.size()), true,
                                                         fillCell);
  _scrollViewPanel->ResetAndUpdateAnchors();
  _scrollViewGrid->Reposition();
  _scrollView->ResetPosition();
  return equipped;
}

// The item is taken by value because callers pass the cell's own ItemModel(), and the fill assigns
// to that very member.
void ItemsListWindowBase::FillCell(ShopJexItemViewItem& cell, ItemRef item) {
  cell.Owner().SetName(item->SystemName());
  cell.Fill(item, _selectedCell == &cell, [this](ShopJexItemViewItem& clicked) { OnItemClicked(clicked); });
}

void ItemsListWindowBase::OpenOn(CellRef cell) {
  if (!cell && !_viewItems.empty()) {
    cell = _viewItems.front();
  }
  if (!cell) {
    return SetEmptyLook(true);
  }
  SelectItem(cell);
  StopRoutine(_scrolling);
  _scrolling = StartRoutine(ScrollToViewItem(cell));
}

void ItemsListWindowBase::SetEmptyLook(bool isEmpty) {
  _infoView->Owner().SetActive(!isEmpty);
  _emptyNote->SetActive(isEmpty);
  if (const engine::Ref<View3DContainer> stage = Stage(); stage && isEmpty) {
    // Without this the model of the last selected item would stay on the stage beside an empty
    // list.
    stage->DisableCurrent();
  }
}

engine::Routine ItemsListWindowBase::ScrollToViewItem(CellRef cell) {
  // A window that has just been shown is laid out at the end of the frame.
  co_await engine::Frames(2);
  // Another cell may have been selected during the wait, and the list shouldn't glide away from
  // it.
  if (cell == _selectedCell) {
    CellList{_scrollViewGrid, _scrollView, _scrollViewPanel}.GlideTo(cell->Owner());
  }
}

ItemsListWindowBase::CellRef ItemsListWindowBase::FindCell(const ItemRef& item) const {
  // The exact item is tried first. If level 2 was selected and the list now holds level 3 of the
  // same chain, this search fails and the one by chain finds the level 3 cell. A null item skips
  // the second search.
  auto found = std::ranges::find(_viewItems, item, [](const CellRef& cell) { return cell->ItemModel(); });
  // Only who is lent one more of a chain has a cell for each.
  if (found == _viewItems.end() && item && ChainOf(*item) > 0) {
    found =
        std::ranges::find(_viewItems, ChainOf(*item), [](const CellRef& cell) { return ChainOf(*cell->ItemModel()); });
  }
  return found == _viewItems.end() ? nullptr : *found;
}

void ItemsListWindowBase::MarkSelected(const CellRef& cell) {
  // The exchange stores the new cell before either is filled, so the old one is drawn unselected
  // and the new one selected. With none as the new cell, only the old one is drawn.
  for (const CellRef& changed : {std::exchange(_selectedCell, cell), cell}) {
    if (changed) {
      FillCell(*changed, changed->ItemModel());
    }
  }
}

void ItemsListWindowBase::Redraw() {
  for (const CellRef& cell : _viewItems) {
    FillCell(*cell, cell->ItemModel());
  }
  // Selecting the same cell again brings the model and the description up to date too.
  Reselect(_selectedCell);
}

void ItemsListWindowBase::Refill() {
  const ItemRef selected = _selectedCell ? _selectedCell->ItemModel() : nullptr;
  const engine::Object& list = _scrollView->Owner();
  // Filling the list resets its scroll place, so it is noted first. If the list stood at 300 and
  // is at 0 after the fill, it is scrolled by 300 at the end.
  const engine::Vec3 place = list.LocalPosition();
  Fill();
  const CellRef cell = FindCell(selected);
  if (selected && !cell) {
    return;  // it has gone, and the window has opened on another one
  }
  // Fill may have opened on another cell, such as the equipped one. If none was selected before,
  // this goes back to the cell beside the list.
  if (cell != _selectedCell) {
    Reselect(cell);
  }
  // A glide that Fill started through OpenOn would otherwise pull the list away from the restored
  // place.
  StopRoutine(_scrolling);
  _scrollView->ScrollBy(place - list.LocalPosition());
}

void ItemsListWindowBase::Reselect(CellRef cell) {
  cell ? SelectItem(cell) : SelectEmptyItem();
}

void ItemsListWindowBase::OnItemClicked(ShopJexItemViewItem& cell) {
  SelectItem(cell);
}

// ---- the selected item

void ItemsListWindowBase::SelectItem(const CellRef& cell) {
  // The cell must not be none here; Reselect sends that case to SelectEmptyItem.
  MarkSelected(cell);
  ShowModel(cell->ItemModel());
  Describe(cell->ItemModel());
}

void ItemsListWindowBase::Describe(const ItemRef& item) {
  _infoView->Fill(item);
  if (_fogTexCtrl) {
    // An empty place gets the colour of a common item.
    _fogTexCtrl->SetRarity(item ? item->RarityType() : ItemRarityType::Common);
  }
}

engine::Ref<View3DContainer> ItemsListWindowBase::Stage() const {
  const engine::Ref<Viewer3DController> viewer = Viewer3DController::Instance();
  // Gives none when the scene has no viewer, so callers check before they use it.
  return viewer ? (*viewer)[StageType()] : nullptr;
}

void ItemsListWindowBase::ShowModel(const ItemRef& item) {
  if (const engine::Ref<View3DContainer> stage = Stage()) {
    // With a stage present the item must not be null, as its model path is read next.
    stage->InitDataModel(item);
    stage->Instantiate3DModel(item->ResourceMenuModelPath(), item->SystemName());
    stage->EnableCurrent();
  }
}

void ItemsListWindowBase::Equip(const ItemRef& item) {
  item->EquipToLocalUser();
}

}  // namespace GameUI
