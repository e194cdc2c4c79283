/*
 * Drops the lines whose value is 0, fills one child view for each line that is left, and hides the
 * whole list when there are none.
 */
#include "ui/shop/items/CharacteristicList.h"

#include "ui/framework/widgets/GUIHelper.h"

namespace GameUI {

REGISTER(CharacteristicList)

bool CharacteristicList::Fill(std::vector<Line> lines, bool areSigned) {
  std::erase_if(lines, [](const Line& line) { return line.Value == 0; });
  const auto fillLine = [&](int index, const engine::Ref<ItemCharacteristicItem>& view) {
    const Line& line = lines[static_cast<std::size_t>(index)];
    view->SetCaption(line.Term);
    if (line.Format && areSigned) {
      view->Fill(line.Value, *line.Format, true);
    } else {
      // Without a format the pattern is empty, so the value's text is empty too and the caption
      // stands alone.
      view->Fill(line.Value, line.Format ? PatternOf(*line.Format) : "", false);
    }
    view->Owner().MoveToLast();
  };
  GUIHelper::FillComplicatedGUIList<ItemCharacteristicItem>(Owner(), static_cast<int>(lines.size()), true, fillLine);
  Owner().SetActive(!lines.empty());
  return !lines.empty();
}

}  // namespace GameUI
