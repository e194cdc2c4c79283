#pragma once

#include <functional>
#include <vector>

#include "engine/ui/Grid.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "ui/framework/windows/WindowBase.h"
#include "ui/shop/items/EquipmentBaseInfoView.h"
#include "ui/shop/items/ItemActions.h"
#include "ui/shop/items/ItemCells.h"
#include "ui/shop/viewer3d/ContainedItemType.h"

class BaseUpgrade;

namespace GameUI {

class ItemRarityFogTexture;
class View3DContainer;

// A window with a list of items, one of which is selected: that one is described beside the list, and its model stands
// on the stage behind the window. It fills itself whenever it is shown, and when the player's record was loaded anew.
class ItemsListWindowBase : public WindowBase {
 protected:
  using ItemRef = std::shared_ptr<JexItem>;
  using CellRef = engine::Ref<ShopJexItemViewItem>;

  // ---- what the windows differ in
  virtual ItemActions Actions() = 0;
  // With Listen, each time it is shown.
  virtual void Subscribe() = 0;
  // Fills the list and selects a cell.
  virtual void Fill() = 0;
  // The stage that it uses now.
  virtual ContainedItemType StageType() const = 0;
  virtual bool IsItemEquipped(const JexItem& item) const;
  // Marks the cell, describes its item and shows it.
  virtual void SelectItem(const CellRef& cell);
  virtual void ShowModel(const ItemRef& item);
  virtual void OnItemClicked(ShopJexItemViewItem& cell);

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
  // After the item has changed. Nothing happens when it has no cell.
  void FindItemAndRefill(const ItemRef& item, bool select);
  void UpdateItems();
  // Fills it anew, with the same item selected.
  void Refill();

  // ---- beside and behind it. None is an empty place.
  void Describe(const ItemRef& item);
  template <class View>
  View& InfoView() const {
    return dynamic_cast<View&>(*_infoView);
  }
  engine::Ref<View3DContainer> Stage() const;

  // ---- events, until the window is hidden
  template <class... Args, class Handler>
  void Listen(engine::EventTarget& source, engine::Event<Args...>& event, Handler handler) {
    event.Add(this, "shown", std::move(handler));
    _unsubscribers.push_back([this, &event, source = engine::Ref<engine::EventTarget>(source)] {
      if (source) {
        event.Remove(this, "shown");
      }
    });
  }
  // The item of a purchase or a change of the kit is selected.
  void OnItemBought(const ItemRef& item, bool success);
  void OnItemReplaced(const ItemRef& item, const ItemRef& previous);
  // The cell of the level's source shows its reward, unless that has still to be waited for.
  void OnUpgradeBought(bool success, const BaseUpgrade* level);

  // An action that several have.
  static void Equip(const ItemRef& item);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  CellRef FillCells(std::vector<ItemRef> items);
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
  std::vector<std::function<void()>> _unsubscribers;

  COMPONENT(ItemsListWindowBase, WindowBase)
  FIELDS(_scrollViewGrid, _scrollView, _scrollViewPanel, _infoView, _emptyNote)
};

}  // namespace GameUI
