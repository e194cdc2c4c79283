#pragma once

#include "engine/ui/Grid.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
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
    GUIHelper::FillComplicatedGUIList<V>(Grid->Owner(), static_cast<int>(records.size()), true,
                                         [&](int index, const engine::Ref<V>& cell) {
                                           cell->Owner().MoveToLast();
                                           fill(*cell, records[static_cast<std::size_t>(index)]);
                                         });
  }
  // Cells that fit lie in the middle; a longer list is at its beginning.
  void Reposition() const {
    // A screen that is just being shown hasn't given the list its room yet.
    ArrangeFromTop(*Panel->Owner().Parent());
    Panel->ResetAndUpdateAnchors();
    Grid->Reposition();
    GUIHelper::CustomResetScrollViewPosition(View, Panel);
  }

 private:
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
