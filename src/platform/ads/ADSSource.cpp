/*
 * Counts begun adverts against one limit for the whole source and against optional limits for
 * single placements. HaveAds and Show ask the same check first; Show then raises the counters, and
 * ClearCounter sets them back to zero but keeps the maxima.
 */
#include "platform/ads/ADSSource.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"

using engine::Log;

namespace Vexil::ADS {

std::string ADSLimit::ToText() const {
  return Format("CurrentCount:{0} MaxCount:{1}", CurrentCount, MaxCount);
}

bool ADSSource::IsWithinLimits(ADSType type) const {
  // The whole source comes first: at 3 of 3 it refuses even a placement that has some left.
  if (!_limit.Can()) {
    return false;
  }
  const auto zone = _zoneLimit.find(type);
  if (zone != _zoneLimit.end() && !zone->second.Can()) {
    Log::Info(Format("[ADS] ZoneLimit return false Type:{0} ZoneLimit[type]:{1}", type, zone->second));
    return false;
  }
  return true;
}

bool ADSSource::HaveAds(ADSType type) const {
  if (!IsWithinLimits(type)) {
    return false;
  }
  Log::Info(Format("[ADS] ZoneLimit return true Type:{0} ZoneLimit[type]:{1}", type,
                   _zoneLimit.contains(type) ? _zoneLimit.at(type).ToText() : "type is not exist"));
  return true;
}

bool ADSSource::Show(ADSType type) {
  if (!IsWithinLimits(type)) {
    return false;
  }
  // Kept because ExecuteOnShow later hands this text to the listeners together with the result.
  _srcZone = std::to_string(static_cast<int>(type));
  _limit.Use();
  if (const auto zone = _zoneLimit.find(type); zone != _zoneLimit.end()) {
    zone->second.Use();
  }
  return true;
}

void ADSSource::ClearCounter() {
  _limit.Clear();
  for (auto& [type, limit] : _zoneLimit) {
    limit.Clear();
  }
}

std::string ADSSource::ToText() const {
  return Format("[{0}] Limit:{1}", Name(), _limit);
}

}  // namespace Vexil::ADS
