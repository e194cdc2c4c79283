/*
 * Each Calc takes off the game time since the previous one, so the remainder stands still between
 * calls.
 */
#include "data/Duration.h"

#include "engine/core/Time.h"
#include "engine/text/Format.h"

Duration::Duration(float secLeft, bool delayedInit) : _secondsLeft(secLeft), _isDelayed(delayedInit) {
  if (!delayedInit) {
    _calculatedAt = engine::Time::Now();
  }
}

void Duration::Calc() {
  const float now = engine::Time::Now();
  // A delayed countdown loses nothing here; this call only sets its starting time.
  if (!_isDelayed) {
    _secondsLeft -= now - _calculatedAt;
  }
  _isDelayed = false;
  _calculatedAt = now;
}

std::string Duration::ToText() const {
  return Format("[Duration] TotalSec={0}, IsFinished={1}, _lastCalculateTime={2}", TotalSecLeft(), IsFinished(),
                _calculatedAt);
}

void IItemWithDuration::Extend(int seconds) {
  // With 10 seconds left Extend(60) gives 71, after the end 61.
  const float left = IsRunning() ? _duration->TotalSecLeft() : 0;
  _duration = ::Duration(left + static_cast<float>(seconds) + 1);
}
