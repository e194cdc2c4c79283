#pragma once

#include <functional>
#include <memory>

#include "ui/framework/windows/BaseSideActionMenu.h"
#include "ui/framework/windows/WindowBase.h"
#include "ui/shop/CellList.h"
#include "ui/shop/items/ItemCells.h"

class Blueprint;

namespace GameUI {

// The copies of one blueprint.
class SellBlueprintItemView : public BaseJexItemViewItem {
 public:
  void InitCallbacks(std::function<void(SellBlueprintItemView&)> onItemClickedHandler);
  using BaseJexItemViewItem::Fill;
  void Fill(const std::shared_ptr<::Blueprint>& bp);
  const std::shared_ptr<::Blueprint>& Blueprint() const { return _blueprint; }
  void SetSelectedState(bool selected) { _selection->SetActive(selected); }
  void OnItemClicked() override;

 private:
  engine::Ref<engine::Label> _bpCountLabel;
  engine::Ref<engine::Object> _selection;
  std::shared_ptr<::Blueprint> _blueprint;
  std::function<void(SellBlueprintItemView&)> _onItemClickedHandler;

  COMPONENT(SellBlueprintItemView, BaseJexItemViewItem)
  FIELDS(_bpCountLabel, _selection)
};

// Tells what the copies of a blueprint pay, and sells all of them.
class SellBlueprintsActionMenu : public Additional::BaseSideActionMenu {
 public:
  void InitCallback(std::function<void()> onCloseHandler, std::function<void()> onSoldHandler);
  void Show(const std::shared_ptr<Blueprint>& bp);

  void OnSellBpBtnClicked();
  void OnCloseBtnClicked() override;
  void OnFullScreenCloseWidgetClicked() override { OnCloseBtnClicked(); }

 private:
  engine::Ref<engine::TextureWidget> _blueprintTex;
  engine::Ref<engine::Label> _blueprintCount;
  engine::Ref<engine::Label> _rateReceiveLabel;
  engine::Ref<engine::Label> _fragmentBpCount;
  std::shared_ptr<Blueprint> _blueprint;
  int _shownCount = 0;
  std::function<void()> _onCloseHandler;
  std::function<void()> _onSoldHandler;

  COMPONENT(SellBlueprintsActionMenu, Additional::BaseSideActionMenu)
  FIELDS(_blueprintTex, _blueprintCount, _rateReceiveLabel, _fragmentBpCount)
  METHODS(OnSellBpBtnClicked)
};

// Where the player sells the blueprints of what he has already.
class SellBlueprintsWindow : public WindowBase {
 public:
  // The blueprint that is selected at first, and who hears of each sale; both may be none.
  void Init(std::shared_ptr<Blueprint> selectBp, std::function<void()> onSoldHandler);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Fill();
  void Select(SellBlueprintItemView& cell);
  void Deselect();
  void OnSold();

  CellList _list;
  engine::Ref<engine::Object> _emptyNote;
  engine::Ref<SellBlueprintsActionMenu> _sellBpActionMenu;

  engine::Ref<SellBlueprintItemView> _selectedItem;
  std::shared_ptr<Blueprint> _selectBp;
  std::function<void()> _onSoldHandler;

  COMPONENT(SellBlueprintsWindow, WindowBase)
  FIELDS(_list, _emptyNote, _sellBpActionMenu)
};

// Leads from an item to the sale of its blueprints; hidden when there are none to sell.
class SellBlueprintsBtn : public engine::Component {
 public:
  // The item may be none.
  void Fill(const std::shared_ptr<JexItem>& item);
  void OnSellBpBtnClicked();

 private:
  void Refresh();

  engine::Ref<engine::Label> _bpCount;
  std::shared_ptr<Blueprint> _bp;

  COMPONENT(SellBlueprintsBtn, engine::Component)
  FIELDS(_bpCount)
  METHODS(OnSellBpBtnClicked)
};

}  // namespace GameUI
