#pragma once

// Has a view drawn anew after each of these events, whatever they tell, or no longer. One list serves for both.
template <class View, class... Events>
void SetRedrawing(bool listens, View* view, void (View::*draw)(), Events&... events) {
  (events.Remove(view, "redraw"), ...);
  if (listens) {
    (events.Add(view, "redraw", [view, draw](const auto&...) { (view->*draw)(); }), ...);
  }
}
