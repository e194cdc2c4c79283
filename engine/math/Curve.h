#pragma once

#include <vector>

#include "engine/reflect/Enum.h"
#include "engine/reflect/Fields.h"

namespace engine {

struct CurveKey {
  float Time = 0;
  float Value = 0;
  float InTangent = 0;
  float OutTangent = 0;
  FIELDS(Time, Value, InTangent, OutTangent)
};

// What a curve does before its first and after its last key.
NAMED_ENUM(CurveEnd, Hold, Loop, PingPong)

// A smooth line through keys, which stand in the order of time. Without keys it is 0 everywhere.
struct Curve {
  std::vector<CurveKey> Keys;
  CurveEnd Before = CurveEnd::Hold;
  CurveEnd After = CurveEnd::Hold;
  FIELDS(Keys, Before, After)

  static Curve Straight(float fromTime, float fromValue, float toTime, float toValue);

  // Puts the key in its place; one of the same time is replaced.
  void Add(const CurveKey& key);
  float LastTime() const { return Keys.empty() ? 0 : Keys.back().Time; }
  float Evaluate(float time) const;
};

}  // namespace engine
