#pragma once

#include <string>
#include <string_view>

#include "engine/core/Event.h"

namespace engine {

// What was asked for by name and isn't there. The game goes on without it, so only who checks the content listens.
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
};

}  // namespace engine
