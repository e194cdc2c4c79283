#pragma once

#include "engine/ui/Grid.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UI.h"
#include "ui/framework/widgets/FillInOrder.h"
#include "ui/framework/widgets/GUIHelper.h"

namespace GameUI {

// A list of equal cells that scrolls, as a field of its window or popup.
struct CellList {
  engine::Ref<engine::Grid> Grid;
  engine::Ref<engine::ScrollView> View;
  engine::Ref<engine::Panel> Panel;
  FIELDS(Grid, View, Panel)

  // A cell of class V for each record, in their order.
  template <class V, class Records, class Filler>
  void Fill(const Records& records, const Filler& fill) const {
    FillInOrder<V>(Grid->Owner(), records, fill);
  }
  // Cells that fit lie in the middle; a longer list is at its beginning.
  void Reposition() const {
    Arrange();
    GUIHelper::CustomResetScrollViewPosition(View, Panel);
  }
  // Also a short list is at its beginning.
  void Rewind() const {
    Arrange();
    View->ResetPosition();
  }
  // In a row: brings a cell that isn't wholly seen to the middle, or as near to it as the ends of the list allow.
  void GlideTo(const engine::Ref<engine::Object>& cell) const {
    constexpr float STRENGTH = 5;
    const engine::Rectangle seen = View->Region();
    const engine::Box place = engine::UI::RelativeBounds(Panel->Owner(), cell);
    if (place.Lowest().x < seen.x || place.Highest().x > seen.Right()) {
      const engine::Box all = View->ContentBounds();
      const float way =
          std::min(std::max(seen.Centre().x - place.Centre.x, seen.Right() - all.Highest().x), seen.x - all.Lowest().x);
      engine::PanelSpring::Begin(View->Owner(), View->Owner().LocalPosition() + engine::Vec3(way, 0, 0), STRENGTH);
    }
  }

 private:
  void Arrange() const {
    // A screen that is just being shown hasn't given the list its room yet.
    ArrangeFromTop(*Panel->Owner().Parent());
    Panel->ResetAndUpdateAnchors();
    Grid->Reposition();
  }
  static void ArrangeFromTop(const engine::Object& object) {
    if (object.Parent()) {
      ArrangeFromTop(*object.Parent());
    }
    if (const auto arranger = object.Get<engine::Arranger>()) {
      arranger->Reposition();
    }
  }
};

}  // namespace GameUI
