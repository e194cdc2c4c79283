#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Colour.h"

namespace engine {
class Label;
class ScrollView;
class SpriteWidget;
}  // namespace engine

namespace GameUI::BattleModes::Dev {

// A line of plain text in one of the administrators' lists: a server, a friend, a message.
class DevListItem : public engine::Component {
 public:
  using ListRef = engine::Ref<engine::ScrollView>;

  // Shows these texts, from the top, and gives their lines. The handler hears the index of a line that is tapped.
  static std::vector<engine::Ref<DevListItem>> FillList(const ListRef& list, const std::vector<std::string>& texts,
                                                        const std::function<void(std::size_t)>& onClicked = nullptr);
  // Only this line of the list; none for an index that it doesn't have.
  static void SelectInList(const ListRef& list, std::size_t index);

  void SetTextColour(const engine::Colour& colour);
  void OnItemClicked();

 private:
  void SetSelected(bool isSelected);

  engine::Ref<engine::Label> _label;
  engine::Ref<engine::SpriteWidget> _backgroundSprite;
  std::string _selectedSpriteName = "BtnBlueMoodModes";
  std::string _notSelectedSpriteName = "BtnGreyMoodModesInactive";

  std::function<void()> _onItemClickedHandler;

  COMPONENT(DevListItem, engine::Component)
  FIELDS(_label, _backgroundSprite, _selectedSpriteName, _notSelectedSpriteName)
  METHODS(OnItemClicked)
};

}  // namespace GameUI::BattleModes::Dev
