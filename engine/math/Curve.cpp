/*
 * Keeps keys sorted by time and draws a cubic between neighbours. Evaluate brings a time outside
 * the keys back into their range, then finds the two keys around it. Its search relies on the
 * order that Add maintains, so code that fills Keys directly must keep that order too.
 */
#include "engine/math/Curve.h"

#include <algorithm>

#include "engine/math/Scalars.h"

namespace engine {

namespace {

bool IsEarlier(const CurveKey& a, const CurveKey& b) {
  return a.Time < b.Time;
}

float WithinKeys(float time, float first, float last, CurveEnd end) {
  const float length = last - first;
  switch (end) {
    case CurveEnd::Loop:
      return first + Repeat(time - first, length);
    case CurveEnd::PingPong:
      return first + PingPong(time - first, length);
    case CurveEnd::Hold:
      break;
  }
  return std::clamp(time, first, last);
}

}  // namespace

Curve Curve::Straight(float fromTime, float fromValue, float toTime, float toValue) {
  const float slope = Div(toValue - fromValue, toTime - fromTime);
  Curve curve;
  curve.Add({fromTime, fromValue, slope, slope});
  curve.Add({toTime, toValue, slope, slope});
  return curve;
}

void Curve::Add(const CurveKey& key) {
  const auto place = std::lower_bound(Keys.begin(), Keys.end(), key, IsEarlier);
  if (place != Keys.end() && place->Time == key.Time) {
    *place = key;
  } else {
    Keys.insert(place, key);
  }
}

float Curve::Evaluate(float time) const {
  if (Keys.empty()) {
    return 0;
  }
  const float first = Keys.front().Time;
  const float last = Keys.back().Time;
  // A single key has no span to interpolate or repeat over.
  if (std::isnan(time) || !(last > first)) {
    return Keys.front().Value;
  }
  if (time < first) {
    time = WithinKeys(time, first, last, Before);
  } else if (time > last) {
    time = WithinKeys(time, first, last, After);
  }

  // Finds the first key strictly later, so a time equal to a key's starts the segment after that
  // key.
  const auto next = std::upper_bound(Keys.begin(), Keys.end(), CurveKey{time, 0, 0, 0}, IsEarlier);
  if (next == Keys.end()) {
    return Keys.back().Value;
  }
  const CurveKey& a = *std::prev(next);
  const CurveKey& b = *next;
  const float length = b.Time - a.Time;
  const float t = (time - a.Time) / length;
  const float rise = b.Value - a.Value;
  const float out = a.OutTangent * length;
  const float in = b.InTangent * length;
  // A cubic Hermite in nested form: t = 0 gives a.Value and t = 1 gives b.Value. From 0 to 10 with
  // flat tangents, t = 0.25 gives 1.5625.
  return a.Value + t * (out + t * (3 * rise - 2 * out - in + t * (out + in - 2 * rise)));
}

}  // namespace engine
