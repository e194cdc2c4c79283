#pragma once

#include <vector>

#include "engine/ui/Grid.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/windows/WindowBase.h"
#include "ui/shop/items/EquipmentBaseInfoView.h"
#include "ui/shop/items/ItemActions.h"
#include "ui/shop/items/ItemCells.h"
#include "ui/shop/viewer3d/ContainedItemType.h"

namespace GameUI {

class ItemRarityFogTexture;
class View3DContainer;

// A window with a list of items, one of which is selected: that one is described beside the list, and its model stands
// on the stage behind the window. It fills itself whenever it is shown, and when the player's record was loaded anew.
// An answer that comes late never selects another item: his next tap is meant for the one that he looks at.
class ItemsListWindowBase : public WindowBase {
 protected:
  using ItemRef = std::shared_ptr<JexItem>;
  using CellRef = engine::Ref<ShopJexItemViewItem>;

  // ---- what the windows differ in
  virtual ItemActions Actions() = 0;
  // With RedrawOn and RefillOn, to all that changes what it shows. The base hears of the kits.
  virtual void Listen(bool listens);
  // Fills the list and selects a cell.
  virtual void Fill() = 0;
  // The stage that it uses now.
  virtual ContainedItemType StageType() const = 0;
  virtual bool IsItemEquipped(const JexItem& item) const;
  // Marks the cell, describes its item and shows it.
  virtual void SelectItem(const CellRef& cell);
  virtual void ShowModel(const ItemRef& item);
  virtual void OnItemClicked(ShopJexItemViewItem& cell);
  // Where a cell beside the list stands for none of its items.
  virtual void SelectEmptyItem() {}

  // ---- the list
  // Those on offer, by their order, and none selected. Gives the last cell whose item is equipped, or none.
  template <class Item>
  CellRef FillItemsList(const std::vector<std::shared_ptr<Item>>& items) {
    return FillCells({items.begin(), items.end()});
  }
  // Selects it and scrolls to it; for none the first cell. An empty list says that there are no offers.
  void OpenOn(CellRef cell);
  // The one with this item or with another level of its chain; else none.
  CellRef FindCell(const ItemRef& item) const;
  // Both may be none.
  const CellRef& SelectedCell() const { return _selectedCell; }
  void MarkSelected(const CellRef& cell);
  // After something about the items has changed.
  virtual void Redraw();
  // After others are on offer: with the same item selected, or what became of it, and in the same place.
  void Refill();

  // ---- beside and behind it. None is an empty place.
  void Describe(const ItemRef& item);
  template <class View>
  View& InfoView() const {
    return dynamic_cast<View&>(*_infoView);
  }
  engine::Ref<View3DContainer> Stage() const;

  template <class... Events>
  void RedrawOn(bool listens, Events&... events) {
    SetRedrawing(listens, this, &ItemsListWindowBase::Redraw, events...);
  }
  template <class... Events>
  void RefillOn(bool listens, Events&... events) {
    SetRedrawing(listens, this, &ItemsListWindowBase::Refill, events...);
  }

  // An action that several have.
  static void Equip(const ItemRef& item);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  CellRef FillCells(std::vector<ItemRef> items);
  // None is the cell beside the list.
  void Reselect(CellRef cell);
  void SetEmptyLook(bool isEmpty);
  void FillCell(ShopJexItemViewItem& cell, ItemRef item);
  engine::Routine ScrollToViewItem(CellRef cell);

  engine::Ref<engine::Grid> _scrollViewGrid;
  engine::Ref<engine::ScrollView> _scrollView;
  engine::Ref<engine::Panel> _scrollViewPanel;
  engine::Ref<EquipmentBaseInfoView> _infoView;
  engine::Ref<engine::Object> _emptyNote;

  engine::Ref<ItemRarityFogTexture> _fogTexCtrl;  // the scene's, if it has one
  std::vector<CellRef> _viewItems;
  CellRef _selectedCell;
  engine::RoutineHandle _scrolling;

  COMPONENT(ItemsListWindowBase, WindowBase)
  FIELDS(_scrollViewGrid, _scrollView, _scrollViewPanel, _infoView, _emptyNote)
};

}  // namespace GameUI
