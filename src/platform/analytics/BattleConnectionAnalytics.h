#pragma once

#include <string>
#include <string_view>

#include "engine/text/Format.h"

// Sends short notes about connections to battle servers that went oddly to the web server.
class BattleConnectionAnalytics {
 public:
  template <class... Arguments>
  static void SendDebugData(std::string_view format, const Arguments&... arguments) {
    SendDataToServer(Format(format, arguments...));
  }
  static void SendDataToServer(const std::string& data);
};
