#pragma once

#include "data/json/UserInfo.h"
#include "platform/ads/ADSSource.h"

namespace Vexil::ADS {

// The adverts of this period as the web server has counted them. A source starts from these, and counts on by itself.
class ADSSetting {
 public:
  using Record = GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_UserAds;

  static void UpdatePlayerSetting(const Record& json);
  // Begins a new period when this one has ended.
  static void RefreshTimer();

  // The end of the period, a second of the web server's clock.
  static std::int64_t AdsTimeout() { return _counts.t; }
  static int CountOrvel() { return _counts.u; }
  static int CountGoogle() { return _counts.g; }
  static int CountHuawei() { return _counts.h; }
  static int CountPlace(ADSType type);

 private:
  static Record _counts;
};

}  // namespace Vexil::ADS
