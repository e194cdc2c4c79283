/*
 * Asks the plugin about Google Play services and other apps. The constructor registers a handler
 * that does no more than log the outcome of the checks, while the direct questions return their
 * answers at once.
 */
#include "platform/android/AndroidPackagesManagerProxy.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace AndroidNativePlugins {

AndroidPackagesManagerProxy::AndroidPackagesManagerProxy() : BaseAndroidNativeClassProxy("getPackagesManager") {
  const auto handler =
      std::make_shared<engine::NativeMethods>("com.sorvikgames.packagesmanager.IPackagesManagerRequestHandler");
  for (const char* report : {"onCheckGPSWithMakeGPSAvailableSuccess", "onCheckGPSWithMakeGPSAvailableFailure",
                             "onCheckGPSDialogSuccess", "onCheckGPSDialogFailure", "onCheckGPSDialogCanceled"}) {
    // The reports are logged on the thread that brings them, without PluginListener. Its handlers
    // need their arguments to be present, while a report may come here with none.
    handler->On(report, [report](const engine::NativeArguments& error) {
      engine::Log::Error(
          Format("[AndroidPackagesManagerProxy] {0} {1}", report, error.empty() ? "" : engine::TextOf(error[0])));
      return engine::NativeValue();
    });
  }
  Call("setRequestsHandler", {std::shared_ptr<engine::NativeObject>(handler)});
}

auto AndroidPackagesManagerProxy::IsGooglePlayServicesAvailable() -> GooglePlayAvailability {
  const engine::NativeValue answer = Call("isGPSAvailable");
  const auto* code = std::get_if<std::int32_t>(&answer);
  // An answer that isn't a 32-bit number, as without the plugin, counts as SERVICE_MISSING. Any
  // number is cast unchecked: 9 gives SERVICE_INVALID, but 5 gives a value without a name.
  return code == nullptr ? GooglePlayAvailability::SERVICE_MISSING : static_cast<GooglePlayAvailability>(*code);
}

std::string AndroidPackagesManagerProxy::GetGPSAvailabilityReadableErrorString(GooglePlayAvailability gpa) {
  return engine::TextOf(Call("getErrorString", {static_cast<std::int32_t>(gpa)}));
}

}  // namespace AndroidNativePlugins
