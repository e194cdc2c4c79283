#pragma once

#include "platform/ads/ADSSource.h"

namespace engine {
enum class AdvertResult;
}

namespace Vexil::ADS {

// Plays the adverts of the engine's service.
class ADSOrvel : public ADSSource {
 public:
  // With the server's counts and the configuration's limits, also for each placement.
  ADSOrvel();
  ADSOrvel(int count, int maxCount);

  // Does nothing a second time, or in a deployment without adverts.
  static void Initialize();
  // As the service knows it; empty when it doesn't.
  static std::string PlacementID(ADSType type);

  bool HaveAds(ADSType type) const override;
  bool Show(ADSType type) override;
  const char* SrcType() const override { return "un"; }

 private:
  const char* Name() const override { return "ADSOrvel"; }
  void OnOrvelAdsReady(const std::string& placementId);
  void OnOrvelAdsDidError(const std::string& message);
  void OnOrvelAdsDidStart(const std::string& placementId);
  void OnOrvelAdsDidFinish(const std::string& placementId, engine::AdvertResult result);
};

}  // namespace Vexil::ADS
