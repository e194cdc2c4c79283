/*
 * Fetches the plugin object from the activity on first use and passes calls to it, giving an empty
 * answer when there is none.
 */
#include "platform/android/AndroidNativeClassProxy.h"

#include "platform/android/AndroidNativeController.h"

namespace AndroidNativePlugins {

const std::shared_ptr<engine::NativeObject>& BaseAndroidNativeClassProxy::Plugin() {
  // A failed fetch isn't remembered, so the next call tries again.
  if (_plugin == nullptr) {
    _plugin = AndroidNativeController::GetAndroidJavaObjectOfActivity(_getter);
  }
  return _plugin;
}

engine::NativeValue BaseAndroidNativeClassProxy::Call(const std::string& method,
                                                      const engine::NativeArguments& arguments) {
  // Plugin() must run first, because it fills _plugin.
  return Plugin() == nullptr ? engine::NativeValue() : _plugin->Call(method, arguments);
}

bool BaseAndroidNativeClassProxy::Ask(const std::string& method, const engine::NativeArguments& arguments) {
  const engine::NativeValue answer = Call(method, arguments);
  // A missing plugin or an answer of another type counts as false.
  const bool* isTrue = std::get_if<bool>(&answer);
  return isTrue != nullptr && *isTrue;
}

std::shared_ptr<engine::NativeObject> BaseAndroidNativeClassProxy::Text(const std::string& text) {
  return engine::NativeBridge::Instance().NewText(text);
}

}  // namespace AndroidNativePlugins
