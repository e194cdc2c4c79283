#pragma once

#include <string>
#include <string_view>

#include "engine/core/Event.h"

namespace engine {

// What was asked for by name and isn't there. The game goes on without it.
class Missing {
 public:
  // "term Gui/btnOk", "sprite IconGold", "asset Sounds/Shot", "animator parameter Speed".
  static Event<const std::string&>& OnMissing() {
    static Event<const std::string&> event;
    return event;
  }
  static void Report(std::string_view kind, std::string_view name) {
    if (OnMissing().HasHandlers()) {
      OnMissing()(std::string(kind) + " " + std::string(name));
    }
  }
  // From now on the log tells of each, once.
  static void TellLog();
};

}  // namespace engine
