/*
 * Passes requests for rewarded adverts to the plugin and queues its callbacks for the main thread.
 * Each request that returns a bool needs both the listeners and the plugin, and gives false with a
 * logged reason if either is missing.
 */
#include "platform/android/huawei/HuaweiRewardAdsManagerProxy.h"

#include "engine/core/Log.h"

namespace AndroidNativePlugins::Huawei {

void HuaweiRewardAdsManagerProxy::SetListeners(const Listeners& on) {
  // The placement and the error arrive as 32-bit numbers, and PluginListener casts them to the
  // handlers' enums without a range check.
  SetListener("setListeners", PluginListener("com.sorvikgames.huawei.ads.IRewardAdsListener")
                                  .Queue("onRewardAdsLoaded", on.RewardAdsLoaded)
                                  .Queue("onRewardAdsFailedToLoad", on.RewardAdsFailedToLoad)
                                  .Queue("onRewardAdsOpened", on.RewardAdsOpened)
                                  .Queue("onRewardAdsFailedToShow", on.RewardAdsFailedToShow)
                                  .Queue("onRewardAdsClosed", on.RewardAdsClosed)
                                  .Queue("onRewardAdsRewarded", on.RewardAdsRewarded));
}

bool HuaweiRewardAdsManagerProxy::CreateRewardAd(ADSType type, const std::string& adSlotID) {
  if (!HasListener("CreateRewardAd") || !HasPlugin("CreateRewardAd")) {
    return false;
  }
  if (adSlotID.empty()) {
    engine::Log::Error("[HuaweiRewardAdsManagerProxy.CreateRewardAd] adSlotID is null or empty!");
    return false;
  }
  // The placement goes out as its number and comes back in the callbacks the same way, so both
  // sides must number placements alike.
  return Ask("createRewardAd", {static_cast<std::int32_t>(type), Text(adSlotID)});
}

bool HuaweiRewardAdsManagerProxy::AskFor(ADSType type, std::string_view operation, const std::string& method) {
  return HasListener(operation) && HasPlugin(operation) && Ask(method, {static_cast<std::int32_t>(type)});
}

}  // namespace AndroidNativePlugins::Huawei
