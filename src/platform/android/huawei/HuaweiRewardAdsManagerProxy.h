/*
 * Declares the rewarded adverts of the plugin, with one handler for each stage of an advert's
 * life. Requests name a placement, and the callbacks name it again, so adverts of several
 * placements can be handled side by side.
 */
#pragma once

#include "platform/ads/ADSSource.h"
#include "platform/android/huawei/HuaweiProxy.h"

namespace AndroidNativePlugins::Huawei {

// The plugin's number is cast straight to this, so the order is fixed: 2 means
// NetworkConnectionError. Inserting a value in the middle would shift the meaning of those after
// it.
enum class AdsError {
  InternalError,
  InvalidAdSlotIDOrBannerAdSizeOrAdIsntLoaded,
  NetworkConnectionError,
  ServerDoesNotReturnAnyAvailableAdMaterial,
  AdIsBeingRequested,
  APIVersionNotSupported,
  BannerAdHasExpired,
  BannerAdTaskIsRemoved
};

// One rewarded advert for each placement. The plugin expects the calls in this order.
// The game itself doesn't use it: ADSOrvel does the job.
class HuaweiRewardAdsManagerProxy : public HuaweiProxy {
 public:
  using ADSType = Vexil::ADS::ADSType;
  struct Listeners {
    std::function<void(ADSType)> RewardAdsLoaded;
    std::function<void(ADSType, AdsError)> RewardAdsFailedToLoad;
    std::function<void(ADSType)> RewardAdsOpened;
    std::function<void(ADSType, AdsError)> RewardAdsFailedToShow;
    std::function<void(ADSType)> RewardAdsClosed;
    std::function<void(ADSType, const std::string& rewardName, int rewardAmount)> RewardAdsRewarded;
  };

  HuaweiRewardAdsManagerProxy() : HuaweiProxy("HuaweiRewardAdsManager", "getHuaweiRewardAdsManager") {}

  void SetListeners(const Listeners& on);
  void Init() { Run("Init", "init"); }
  bool CreateRewardAd(ADSType type, const std::string& adSlotID);
  bool LoadRewardAd(ADSType type) { return AskFor(type, "LoadRewardAd", "loadRewardAd"); }
  // False may also mean that the listeners or the plugin are missing.
  bool IsAdReadyToShow(ADSType type) { return AskFor(type, "IsAdReadyToShow", "isAdReadyToShow"); }
  bool ShowRewardAd(ADSType type) { return AskFor(type, "ShowRewardAd", "showRewardAd"); }
  // This calls the plugin's own dispose. Unlike the base's Dispose, it keeps the object, and the
  // listeners still count as set.
  void DisposeRewardAdsManager() { Run("DisposeRewardAdsManager", "dispose"); }

 private:
  bool AskFor(ADSType type, std::string_view operation, const std::string& method);
};

}  // namespace AndroidNativePlugins::Huawei
