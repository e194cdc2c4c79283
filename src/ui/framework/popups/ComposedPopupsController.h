#pragma once

#include <functional>
#include <mutex>
#include <string>

#include "engine/core/OrderedMap.h"
#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Additional {

// Remembers the popups that a view opened, one of each type, to close them when the view goes away.
class ComposedPopupsController : public engine::EventTarget {
 public:
  // The handler hears the result. A second popup of a type is ignored, and so is its handler.
  void Compose(const engine::Ref<PopupInfo>& popup, std::function<void(const std::string&)> onPopupDestroyHandler);
  void Decompose(const engine::Ref<PopupInfo>& popup);
  // Closes them all. Also before it is destroyed itself: handlers of popups that stay open never run then.
  void Dispose();

 private:
  std::recursive_mutex _lock;
  engine::OrderedMap<PopupType, engine::Ref<PopupInfo>> _dict;
};

}  // namespace GameUI::Additional
