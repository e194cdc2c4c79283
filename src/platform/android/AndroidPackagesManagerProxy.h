#pragma once

#include "platform/android/AndroidNativeClassProxy.h"

namespace AndroidNativePlugins {

// Other apps on the device, and their pages in the store. Without the plugin none is there.
class AndroidPackagesManagerProxy : public BaseAndroidNativeClassProxy {
 public:
  enum class GooglePlayAvailability {
    SUCCESS = 0,
    SERVICE_MISSING = 1,
    SERVICE_VERSION_UPDATE_REQUIRED = 2,
    SERVICE_DISABLED = 3,
    SERVICE_INVALID = 9,
    SERVICE_UPDATING = 18
  };

  AndroidPackagesManagerProxy();

  GooglePlayAvailability IsGooglePlayServicesAvailable();
  std::string GetGPSAvailabilityReadableErrorString(GooglePlayAvailability gpa);
  // Its outcome is only logged.
  void StartCheckingGPSWithMakeGPSAvailable() { Call("startCheckingGPSWithMakeGPSAvailable"); }
  bool CheckGPS() { return Ask("checkGPS"); }

  bool IsAppInstalled(const std::string& appPackageName) { return Ask("isAppInstalled", {appPackageName}); }
  void RedirectToPlayMarket(const std::string& appPackageName) { Call("redirectToPlayMarket", {appPackageName}); }
  void RedirectToHuaweiAppGallery(const std::string& appPackageName, const std::string& appID) {
    Call("redirectToHuaweiAppGallery", {appPackageName, appID});
  }
};

}  // namespace AndroidNativePlugins
