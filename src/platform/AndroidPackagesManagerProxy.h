#pragma once

#include "platform/AndroidNativeClassProxy.h"

namespace AndroidNativePlugins {

// Other apps on the device, and their pages in the store.
class AndroidPackagesManagerProxy : public BaseAndroidNativeClassProxy {
 public:
  AndroidPackagesManagerProxy() : BaseAndroidNativeClassProxy("getPackagesManager") {}

  // False without the plugin.
  bool IsAppInstalled(const std::string& appPackageName) { return Ask("isAppInstalled", {appPackageName}); }
  void RedirectToPlayMarket(const std::string& appPackageName) { Call("redirectToPlayMarket", {appPackageName}); }
};

}  // namespace AndroidNativePlugins
