#pragma once

#include <algorithm>

#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Touch.h"
#include "ui/framework/widgets/FillInOrder.h"

namespace GameUI {

// When rows come or go, another one may stand under the finger of somebody who taps twice, or who taps on while he
// waits for an answer. A button beside the list stays where it is.
template <class Change>
void ChangeRows(const engine::Arranger& list, const Change& change) {
  const std::size_t before = list.Children().size();
  change();
  const engine::Ref<engine::Object> pressed = engine::Touches::LastControl();
  const bool isBeside = pressed && !pressed->IsChildOf(engine::Ref(list.Owner()));
  if (!isBeside && list.Children().size() != before) {
    engine::Touches::IgnoreSecondTap();
  }
}

// A row of class V for each record, in their order.
template <class V, class Records, class Filler>
void FillRows(engine::Arranger& list, const Records& records, const Filler& fill) {
  FillInOrder<V>(list.Owner(), records, fill);
  list.Reposition();
}

// Rows that scroll, as a field of their window.
struct RowList {
  engine::Ref<engine::Arranger> Rows;
  engine::Ref<engine::ScrollView> View;
  FIELDS(Rows, View)

  // From its beginning.
  template <class V, class Records, class Filler>
  void Fill(const Records& records, const Filler& fill) const {
    FillRows<V>(*Rows, records, fill);
    View->ResetPosition();
  }
  // The reader keeps his place.
  template <class V, class Records, class Filler>
  void Update(const Records& records, const Filler& fill) const {
    ChangeRows(*Rows, [&] { FillRows<V>(*Rows, records, fill); });
    View->RestrictWithinBounds(true);
  }
};

// Brings a list of users up to date without shuffling it: who was there keeps his place, and newcomers stand last.
template <class UserPtr>
void KeepPlaces(std::vector<UserPtr>& shown, std::vector<UserPtr> present) {
  std::ranges::stable_sort(present, {}, [&shown](const UserPtr& user) {
    return std::ranges::find_if(shown, [&user](const UserPtr& old) { return old->UserID() == user->UserID(); });
  });
  shown = std::move(present);
}

}  // namespace GameUI
