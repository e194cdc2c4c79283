#pragma once

#include <functional>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"

namespace engine {

class Managed;

enum class LogType { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };

// The one log. Safe from any thread; one exact text per call.
class Log {
 public:
  // The file and the line of the call, for the log's file.
  using Place = std::source_location;
  // Switches Info, Warning and Error off and on.
  static bool Enabled;
  // (text, stack, type), after masking. Raised on the thread that logs.
  static Event<const std::string&, const std::string&, LogType>& OnMessage();

  static void Info(std::string_view text, const Managed* context = nullptr, std::string_view tag = {},
                   const Place& place = Place::current());
  static void Warning(std::string_view text, const Managed* context = nullptr, std::string_view tag = {},
                      const Place& place = Place::current());
  static void Error(std::string_view text, const Managed* context = nullptr, std::string_view tag = {},
                    const Place& place = Place::current());
  // Logs a caught exception with its type, message and stack, and offers it to the crash reporter.
  static void Exception(const std::exception& error);
  // The same for the exception that is being handled, whatever it is. Call inside a catch block.
  static void CurrentException();

  // Hides the values of the secret keys in "key=value", "key: value" and JSON texts, and the device id.
  // The log applies it to every line by itself.
  static std::string Mask(std::string_view text);
  static void HideValuesOf(std::vector<std::string> keys);
  static void HideText(std::string secret);

  // Gets every caught exception: type name, message, stack.
  using Reporter = std::function<void(const std::string&, const std::string&, const std::string&)>;
  static void SetReporter(Reporter reporter);
};

// Runs one callback of the game; whatever it throws is logged and stays inside.
template <class F>
bool Guarded(F&& callback) {
  try {
    callback();
    return true;
  } catch (...) {
    Log::CurrentException();
    return false;
  }
}

}  // namespace engine
