/*
 * Fills a scroll view with one line for each text and handles taps and highlights on the lines.
 * FillList ties each line to its index and clears its highlight; SelectInList then sets highlights
 * by position. A tap only runs the caller's handler, so selecting the line is up to the caller.
 */
#include "ui/menu/admin/DevListItem.h"

#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/ScrollView.h"
#include "ui/framework/widgets/GUIHelper.h"

namespace GameUI::BattleModes::Dev {

REGISTER(DevListItem)

using engine::Ref;

std::vector<Ref<DevListItem>> DevListItem::FillList(const ListRef& list, const std::vector<std::string>& texts,
                                                    const std::function<void(std::size_t)>& onClicked) {
  const Ref<engine::Arranger> grid = list->GetInDescendants<engine::Arranger>(true);
  std::vector<Ref<DevListItem>> lines;
  GUIHelper::FillComplicatedGUIList<DevListItem>(
      grid->Owner(), static_cast<int>(texts.size()), true, [&](int index, const Ref<DevListItem>& line) {
        line->_label->SetText(texts[index]);
        // Without a handler the line must get an empty function: a bound empty one would pass the
        // test in OnItemClicked and throw when called.
        line->_onItemClickedHandler = onClicked ? std::bind_front(onClicked, index) : std::function<void()>();
        line->SetSelected(false);
        line->Owner().MoveToLast();
        lines.push_back(line);
      });
  grid->Reposition();
  list->ResetPosition();
  return lines;
}

void DevListItem::SelectInList(const ListRef& list, std::size_t index) {
  for (std::size_t i = 0; const Ref<DevListItem>& line : list->GetAllInDescendants<DevListItem>()) {
    line->SetSelected(i++ == index);
  }
}

void DevListItem::SetSelected(bool isSelected) {
  _backgroundSprite->SetSpriteName(isSelected ? _selectedSpriteName : _notSelectedSpriteName);
}

void DevListItem::SetTextColour(const engine::Colour& colour) {
  _label->SetColour(colour);
}

void DevListItem::OnItemClicked() {
  // Calls a copy, because filling the list anew assigns _onItemClickedHandler while the handler is
  // still running.
  if (const std::function<void()> handler = _onItemClickedHandler) {
    handler();  // it may fill the list anew
  }
}

}  // namespace GameUI::BattleModes::Dev
