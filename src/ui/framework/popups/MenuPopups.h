#pragma once

#include <deque>
#include <functional>

#include "ui/framework/popups/PopupInfo.h"

namespace GameUI {

// Popups that tell the player what he got. The answer may come wherever he is: in the menu they open at once, and those
// of a battle wait for its end.
class MenuPopups {
 public:
  // Opens and fills one; none when its template is missing.
  using Opener = std::function<engine::Ref<PopupInfo>()>;

  static void Show(Opener open);
  static bool IsAnyWaiting() { return !_waiting.empty(); }
  static engine::Ref<PopupInfo> ShowNext();
  static void Clean() { _waiting.clear(); }

 private:
  inline static std::deque<Opener> _waiting;
};

}  // namespace GameUI
