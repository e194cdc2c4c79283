#pragma once

#include <cstdint>
#include <functional>

#include "engine/core/Time.h"
#include "engine/text/DateTime.h"

// Whatever can own the local player's hands: his weapons, a booster, the planting or defusing of the bomb.
class IControllerProcessor {
 public:
  virtual ~IControllerProcessor() = default;

  // The clock of both times below, in ticks of 100 ns. Nobody sets it, as the device's own: with that set back, the
  // hands would stay busy.
  static std::int64_t Now() { return engine::TimeSpan::FromSeconds(engine::Time::RealNow()).Ticks(); }

  // It has the hands from now on.
  virtual void OnSetProcessor() = 0;
  // It is asked to give them up, and calls back once it has.
  virtual void OnChangeProcessor(std::function<void()> completeChangeProcessor) = 0;
  // The length is in milliseconds.
  virtual void Launch(std::int64_t launchTime, std::int64_t processTime, std::function<void()> onComplete) = 0;
  virtual void Abort() = 0;
  // Once a frame. True while the hands are busy.
  virtual bool Process(std::int64_t timeNow) = 0;
};
