#pragma once

#include "engine/core/Event.h"
#include "platform/android/AndroidNativeClassProxy.h"

namespace AndroidNativePlugins {

// Those that the game asks for.
struct AndroidPermissions {
  static constexpr const char* READ_EXTERNAL_STORAGE = "android.permission.READ_EXTERNAL_STORAGE";
};

// What the player allows the game to use of the device.
class AndroidPermissionsProxy : public BaseAndroidNativeClassProxy {
 public:
  AndroidPermissionsProxy();

  // The permission, and whether it is granted now. On the main thread.
  engine::Event<const std::string&, bool> OnPermissionRequestResponseReceivedEvent;

  // False without the plugin.
  bool IsPermissionGranted(const std::string& permission) { return Ask("isPermissionGranted", {Text(permission)}); }
  bool ShouldShowRequestPermissionRationale(const std::string& permission) {
    return Ask("shouldShowRequestPermissionRationale", {Text(permission)});
  }
  // The system asks the player.
  void RequestPermission(const std::string& permission) { Call("requestPermission", {Text(permission)}); }
};

}  // namespace AndroidNativePlugins
