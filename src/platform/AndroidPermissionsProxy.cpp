/*
 * Registers one listener for permission answers with the plugin as soon as the proxy is built.
 * Each answer is read and logged in the callback, then posted to the main thread, where it is
 * raised as an event of the controller's permissions proxy.
 */
#include "platform/AndroidPermissionsProxy.h"

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "platform/AndroidNativeController.h"

namespace AndroidNativePlugins {

AndroidPermissionsProxy::AndroidPermissionsProxy() : BaseAndroidNativeClassProxy("getPermissionsManager") {
  const auto listener =
      std::make_shared<engine::NativeMethods>("com.sorvikgames.permissionsmanager.IPermissionRequestHandler");
  listener->On("onPermissionRequestResponseReceived", [](const engine::NativeArguments& arguments) {
    const std::string permission = engine::TextOf(arguments.at(0));
    const bool isGranted = std::get<bool>(arguments.at(1));
    engine::Log::Info(Format("[AndroidPermissionsProxy] {0} is granted: {1}", permission, isGranted));
    engine::PostToMainThread([permission, isGranted] {
      // Looked up when the job runs instead of capturing this: the controller may be gone by then,
      // and the answer is dropped.
      if (AndroidNativeController::HasInstance()) {
        AndroidNativeController::Instance().PermissionsProxy().OnPermissionRequestResponseReceivedEvent(permission,
                                                                                                        isGranted);
      }
    });
    return engine::NativeValue();
  });
  Call("setPermissionRequestHandler", {std::shared_ptr<engine::NativeObject>(listener)});
}

}  // namespace AndroidNativePlugins
