#pragma once

#include <string>
#include <string_view>

#include "engine/core/Error.h"
#include "engine/text/Format.h"

// The sink for inconsistencies that must reach the crash reports without stopping the game. A report waits in a queue
// and is thrown on the main thread at the end of a frame, one in each.
class ExceptionAnalytic {
 public:
  static ExceptionAnalytic& Instance();

  // From any thread.
  void AddException(const engine::Error& error);
  void AddException(const std::string& message);
  // Throws FormatError at the caller for a bad format.
  template <class... Arguments>
    requires(sizeof...(Arguments) > 0)
  void AddException(std::string_view format, const Arguments&... arguments) {
    AddException(Format(format, arguments...));
  }
};
