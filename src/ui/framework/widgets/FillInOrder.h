#pragma once

#include "ui/framework/widgets/GUIHelper.h"

namespace GameUI {

// A view of class V for each record, in their order. Nothing is arranged yet.
template <class V, class Records, class Filler>
void FillInOrder(const engine::Ref<engine::Object>& list, const Records& records, const Filler& fill) {
  GUIHelper::FillComplicatedGUIList<V>(list, static_cast<int>(records.size()), true,
                                       [&](int index, const engine::Ref<V>& view) {
                                         view->Owner().MoveToLast();
                                         fill(*view, records[static_cast<std::size_t>(index)]);
                                       });
}

}  // namespace GameUI
