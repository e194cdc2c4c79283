/*
 * Fills a grid with all flags and keeps one choice among them, where 0 stands for no flag. Clicks
 * on a flag or on the empty cell both go to Select, which stores the ID and redraws the marks.
 */
#include "ui/social/profile/ChangeFlagWindow.h"

#include "data/catalogue/Cards.h"
#include "engine/text/Format.h"
#include "engine/ui/Pictures.h"
#include "ui/shop/items/EmptyItemCells.h"
#include "ui/social/RowList.h"

namespace GameUI {

// The cell of one flag. It keeps the ID and not the flag, which is enough to report a click and to
// compare with the choice.
class FlagItem : public engine::Component {
 public:
  void InitCallbacks(std::function<void(int)> handler) { _onItemClickedHandler = std::move(handler); }
  void Fill(const Flag& item) {
    _flagID = item.ID();
    Owner().SetName(Format("Flag{0}", item.Order()));
    _tex->SetTexture(item.Ico());
  }
  void ShowChoice(int flagID) { _selectedState->SetActive(flagID == _flagID); }
  void OnItemClicked() { _onItemClickedHandler(_flagID); }

 private:
  engine::Ref<engine::TextureWidget> _tex;
  engine::Ref<engine::Object> _selectedState;
  std::function<void(int)> _onItemClickedHandler;
  int _flagID = 0;

  COMPONENT(FlagItem, engine::Component)
  FIELDS(_tex, _selectedState)
  METHODS(OnItemClicked)
};

REGISTER(FlagItem)
REGISTER(ChangeFlagWindow)

void ChangeFlagWindow::Fill(int selected_flag_id) {
  // The empty cell is a choice like the others, with the ID 0.
  _emptyItemView->InitCallbacks([this] { Select(0); });
  FillRows<FlagItem>(*_flagsGrid, FlagList::Instance().AllFlags(), [this](FlagItem& cell, const auto& flag) {
    cell.InitCallbacks(std::bind_front(&ChangeFlagWindow::Select, this));
    cell.Fill(*flag);
  });
  // After the rows, so that the cell of the given flag is there to be marked.
  Select(selected_flag_id);
}

void ChangeFlagWindow::Select(int flagID) {
  _selectedId = flagID;
  flagID == 0 ? _emptyItemView->Select() : _emptyItemView->Deselect();
  // Each cell compares the ID with its own, so the old mark goes out in the same pass that lights
  // the new one.
  for (const engine::Ref<FlagItem>& cell : GetAllInDescendants<FlagItem>(true)) {
    cell->ShowChoice(flagID);
  }
}

}  // namespace GameUI
