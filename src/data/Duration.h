#pragma once

#include <optional>
#include <string>

// A countdown in seconds of game time.
class Duration {
 public:
  // A delayed one starts at its first recalculation.
  explicit Duration(float secLeft, bool delayedInit = false);

  // As of the last recalculation; below 0 once it is over.
  float TotalSecLeft() const { return static_cast<float>(_secondsLeft); }
  bool IsFinished() const { return _secondsLeft <= 0; }
  void Calc();
  std::string ToText() const;

 private:
  double _secondsLeft;  // of a week and more a float would lose a part of each second
  float _calculatedAt = 0;
  bool _isDelayed;
};

// Something that runs out. DurationManager counts it down while it is registered there.
class IItemWithDuration {
 public:
  virtual ~IItemWithDuration() = default;

  // None for what lasts for good.
  std::optional<::Duration>& Duration() { return _duration; }
  const std::optional<::Duration>& Duration() const { return _duration; }
  void SetDuration(std::optional<::Duration> duration) { _duration = duration; }
  bool IsRunning() const { return _duration && !_duration->IsFinished(); }

  // Tells it from the others of its class.
  virtual int HashForDurationManager() const = 0;

 protected:
  // By so many seconds and one more, from now or from the end of what is still running.
  void Extend(int seconds);

 private:
  std::optional<::Duration> _duration;
};
