#pragma once

#include <string>
#include <string_view>

#include "engine/text/Format.h"

// Short notes about connections to battle servers that went oddly.
class BattleConnectionAnalytics {
 public:
  template <class... Arguments>
  static void SendDebugData(std::string_view format, const Arguments&... arguments) {
    SendDataToServer(Format(format, arguments...));
  }
  static void SendDataToServer(const std::string& data);
};
