#pragma once

#include "engine/ui/Grid.h"

namespace engine {

// A row or a column: puts the widgets of its children one after the other into its own, anew in each frame. Hidden and
// anchored ones take no place. The pivot says where they gather when there is room left; a Dock lets one stretch.
class Stack : public Arranger {
 public:
  Stack() { SetPivot(WidgetPivot::Center); }
  void Reposition() override;

  GridDirection Direction = GridDirection::Horizontal;
  float Gap = 0;
  // Kept free inside: left and bottom, right and top.
  Vec2 LowPadding;
  Vec2 HighPadding;
  // Its widget is as wide, or as high, as the children need.
  bool FitsWidth = false;
  bool FitsHeight = false;

 protected:
  void OnEnabled() override;
  void OnAfterFrame() override;

 private:
  struct Item;
  std::vector<Item> Items() const;
  void Arrange();
  bool Fits(const Widget& widget, int axis) const;
  void PlaceItems(const std::vector<Item>& items, const Rectangle& inside) const;
  float LengthOf(const std::vector<Item>& items) const;
  int Along() const { return Direction == GridDirection::Horizontal ? 0 : 1; }

  COMPONENT(Stack, Arranger)
  FIELDS(Direction, Gap, LowPadding, HighPadding, FitsWidth, FitsHeight)
};

}  // namespace engine
