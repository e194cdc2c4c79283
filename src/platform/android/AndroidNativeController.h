#pragma once

#include <optional>

#include "foundation/ComponentSingleton.h"
#include "platform/android/AndroidLocalNotificationsProxy.h"
#include "platform/android/AndroidNativeUIProxy.h"
#include "platform/android/AndroidPackagesManagerProxy.h"
#include "platform/android/AndroidPermissionsProxy.h"
#include "platform/android/AndroidVibrationProxy.h"

namespace AndroidNativePlugins {

// The way to the game's own plugin on the device. Without it everything is refused or does nothing, and the log says
// why. The plugin's objects are released with it.
class AndroidNativeController : public ComponentSingleton<AndroidNativeController> {
 public:
  // Each is made at its first use.
  AndroidNativeUIProxy& NativeUIProxy() { return Made(_nativeUIProxy); }
  AndroidPackagesManagerProxy& PackagesManagerProxy() { return Made(_packagesManagerProxy); }
  AndroidPermissionsProxy& PermissionsProxy() { return Made(_permissionsProxy); }
  Vibration::AndroidVibrationProxy& VibrationProxy() { return Made(_vibrationProxy); }
  AndroidLocalNotificationsProxy& LocalNotificationsProxy() { return Made(_localNotificationsProxy); }

  // What a method of the activity gives; none when there is no activity.
  static std::shared_ptr<engine::NativeObject> GetAndroidJavaObjectOfActivity(const std::string& methodName);
  // False when the device can't do it: the caller ends the program by other means.
  static bool CloseApp();

 private:
  template <class T>
  static T& Made(std::optional<T>& proxy) {
    return proxy ? *proxy : proxy.emplace();
  }

  std::optional<AndroidNativeUIProxy> _nativeUIProxy;
  std::optional<AndroidPackagesManagerProxy> _packagesManagerProxy;
  std::optional<AndroidPermissionsProxy> _permissionsProxy;
  std::optional<Vibration::AndroidVibrationProxy> _vibrationProxy;
  std::optional<AndroidLocalNotificationsProxy> _localNotificationsProxy;

  COMPONENT(AndroidNativeController, engine::Component)
  FIELDS()
};

}  // namespace AndroidNativePlugins
