/*
 * Keeps one static record of advert counts, which a server update replaces whole and RefreshTimer
 * resets once its end has passed.
 */
#include "platform/ads/ADSSetting.h"

#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "foundation/UnixTime.h"

namespace Vexil::ADS {

ADSSetting::Record ADSSetting::_counts;

void ADSSetting::UpdatePlayerSetting(const Record& json) {
  _counts = json;
  engine::Log::Info("[ADSSetting.UpdatePlayerSetting] " + engine::Json::Write(json));
}

void ADSSetting::RefreshTimer() {
  if (const std::int64_t now = UnixTime::CurrentPHPTime(); _counts.t < now) {
    // The setting is in minutes: 5 puts the end 300 seconds ahead. Fields not named here go back
    // to their initial values.
    _counts = {.t = now + Configuration::AdsTimeoutRefresh() * 60};
  }
}

int ADSSetting::CountPlace(ADSType type) {
  const Record& c = _counts;
  // None reads the leading 0, so the other types line up with t1 to t10; a number above 10 makes
  // at() throw.
  return std::array{0, c.t1, c.t2, c.t3, c.t4, c.t5, c.t6, c.t7, c.t8, c.t9, c.t10}.at(static_cast<std::size_t>(type));
}

}  // namespace Vexil::ADS
