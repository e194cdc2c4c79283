/*
 * Guards the calls of the Huawei proxies. SetListener opens the gate once the plugin is there, Run
 * passes calls through it, and the two checks log why something was refused.
 */
#include "platform/android/huawei/HuaweiProxy.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"

using engine::Log;

namespace AndroidNativePlugins::Huawei {

std::string HuaweiProxy::Tag(std::string_view operation) const {
  // The name "HuaweiAuthManager" with "Init" gives "[HuaweiAuthManagerProxy.Init]".
  return Format("[{0}Proxy.{1}]", _name, operation);
}

void HuaweiProxy::SetListener(const std::string& method, const PluginListener& listener) {
  // Without the plugin the flag stays false, so SetListeners must be called again before anything
  // else works.
  if (HasPlugin("SetListeners")) {
    Call(method, {listener.Object()});
    _isListenersInited = true;
    Log::Info(Tag("SetListeners"));
  }
}

bool HuaweiProxy::HasListener(std::string_view operation) const {
  if (!_isListenersInited) {
    Log::Error(Tag(operation) + " Listeners are not inited yet!");
  }
  return _isListenersInited;
}

bool HuaweiProxy::HasPlugin(std::string_view operation) {
  if (Plugin() == nullptr) {
    Log::Error(Format("{0} _Java{1} is null!", Tag(operation), _name));
    return false;
  }
  return true;
}

void HuaweiProxy::Run(std::string_view operation, const std::string& method, const engine::NativeArguments& arguments,
                      const std::string& details) {
  if (HasListener(operation)) {
    Log::Info(Tag(operation) + (details.empty() ? "" : " ") + details);
    // Run doesn't test the plugin: if it is missing, the line is logged but the call does nothing.
    Call(method, arguments);
  }
}

}  // namespace AndroidNativePlugins::Huawei
