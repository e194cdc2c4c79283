/*
 * Listens to the log and keeps the latest messages in a bounded queue, which can be turned into
 * one text. The mutex guards the queue, since messages arrive on whichever thread logs.
 */
#include "ui/menu/DebugLogsCollector.h"

#include "engine/core/Time.h"
#include "engine/text/Format.h"

void DebugLogsCollector::Start() {
  // Removes an earlier subscription first, so a second Start doesn't record each message twice.
  Dispose();
  engine::Log::OnMessage().Add(this, &DebugLogsCollector::OnMessage);
}

void DebugLogsCollector::Dispose() {
  engine::Log::OnMessage().Remove(this, &DebugLogsCollector::OnMessage);
  const std::scoped_lock lock(_sync);
  _lines.clear();
}

void DebugLogsCollector::OnMessage(const std::string& msg, const std::string& stackTrace, engine::LogType type) {
  if (type == engine::LogType::Warning) {
    return;
  }
  const std::scoped_lock lock(_sync);
  // At 150 lines the oldest makes room for the new one.
  if (_lines.size() == MAX_CAPACITY) {
    _lines.pop_front();
  }
  _lines.push_back({engine::Time::RealNow(), type, msg, stackTrace});
}

std::string DebugLogsCollector::GetAsOneString() {
  static constexpr const char* NAMES[] = {"Error", "Assert", "Warning", "Log", "Exception"};
  // Held while the text is built, so nothing in the loop may log: OnMessage would lock the same
  // mutex again.
  const std::scoped_lock lock(_sync);
  std::string all;
  for (const Data& line : _lines) {
    all += Format("\n[Log {0}]\nT: {1}\nM:\n{2}\nS:\n{3}[___]\n", line.Time, NAMES[static_cast<int>(line.Type)],
                  line.Msg, line.StackTrace);
  }
  return all;
}
