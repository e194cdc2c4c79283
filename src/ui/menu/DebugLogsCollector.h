#pragma once

#include <deque>
#include <mutex>
#include <string>

#include "engine/core/Log.h"
#include "foundation/Singleton.h"

// Keeps the last lines of the log for the reports that players send. Warnings are left out.
class DebugLogsCollector : public Singleton<DebugLogsCollector>, public engine::EventTarget {
 public:
  static constexpr std::size_t MAX_CAPACITY = 150;

  // Begins anew.
  void Start();
  // Stops, and forgets all lines.
  void Dispose();
  // Oldest first.
  std::string GetAsOneString();

 private:
  struct Data {
    float Time;  // real seconds since the start
    engine::LogType Type;
    std::string Msg;
    std::string StackTrace;
  };
  // On the thread that logs.
  void OnMessage(const std::string& msg, const std::string& stackTrace, engine::LogType type);

  std::mutex _sync;
  std::deque<Data> _lines;
};
