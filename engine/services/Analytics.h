/*
 * Declares where events are sent, and a recorder that keeps them in the order of sending instead.
 */
#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/OrderedMap.h"
#include "engine/services/Service.h"

namespace engine {

using AnalyticsValue = std::variant<std::int64_t, double, bool, std::string>;
using AnalyticsValues = OrderedMap<std::string, AnalyticsValue>;

// Takes named events about what players do.
class Analytics : public Service<Analytics> {
 public:
  // The recorder returns whichever of these is set as its Answer and finds none of them out
  // itself.
  enum class Result { Ok, NotInitialised, Disabled, TooManyItems, SizeLimitReached, TooManyRequests, InvalidData };

  virtual ~Analytics() = default;
  virtual Result Send(const std::string& name, const AnalyticsValues& values) = 0;
  virtual void SetUser(const std::string& id) = 0;

  static std::shared_ptr<Analytics> StandIn();
};

// Sends nothing anywhere, and remembers the last events.
class AnalyticsRecorder : public Analytics {
 public:
  struct Entry {
    std::string Name;
    AnalyticsValues Values;
  };
  // Once this many are kept, each further event costs the oldest one.
  static constexpr std::size_t LIMIT = 1000;

  Result Send(const std::string& name, const AnalyticsValues& values) override;
  void SetUser(const std::string& id) override { User = id; }

  std::vector<Entry> Events;
  std::string User;
  // With any value but Ok, Send returns it and records nothing.
  Result Answer = Result::Ok;
};

}  // namespace engine
