#pragma once

#include <vector>

namespace engine {

class UIRect;

// Anchored rectangles whose targets moved. They are placed when somebody reads a measure, at the latest before the
// frame is drawn.
class Layout {
 public:
  static void Mark(UIRect& rect);
  static void Forget(UIRect& rect);
  static void Settle() {
    if (!_stale.empty() && !_running) {
      Run();
    }
  }
  // Targets that are no rectangles tell nobody when they move: those anchored to them are placed each frame.
  static void Poll(UIRect& rect, bool poll);
  static void MarkPolled();

 private:
  static void Run();

  static inline std::vector<UIRect*> _stale;
  static inline std::vector<UIRect*> _polled;
  static inline bool _running = false;
};

}  // namespace engine
