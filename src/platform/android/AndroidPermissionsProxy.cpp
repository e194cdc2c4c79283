/*
 * Registers a listener with the plugin when the proxy is made, and turns each answer about a
 * permission into the proxy's event on the main thread.
 */
#include "platform/android/AndroidPermissionsProxy.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "platform/android/AndroidNativeController.h"
#include "platform/android/PluginListener.h"

namespace AndroidNativePlugins {

AndroidPermissionsProxy::AndroidPermissionsProxy() : BaseAndroidNativeClassProxy("getPermissionsManager") {
  // It has to be a std::function: Post deduces the argument types from it, which it couldn't do
  // from a bare lambda.
  const std::function onResponse = [](const std::string& permission, bool isGranted) {
    engine::Log::Info(Format("[AndroidPermissionsProxy] {0} is granted: {1}", permission, isGranted));
    // The answer runs in a later frame, when the controller may be gone, so the proxy is looked up
    // then and not captured.
    if (AndroidNativeController::HasInstance()) {
      AndroidNativeController::Instance().PermissionsProxy().OnPermissionRequestResponseReceivedEvent(permission,
                                                                                                      isGranted);
    }
  };
  Call("setPermissionRequestHandler", {PluginListener("com.sorvikgames.permissionsmanager.IPermissionRequestHandler")
                                           .Post("onPermissionRequestResponseReceived", onResponse)
                                           .Object()});
}

}  // namespace AndroidNativePlugins
