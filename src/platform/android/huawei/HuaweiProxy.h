#pragma once

#include <string_view>

#include "platform/android/AndroidNativeClassProxy.h"
#include "platform/android/PluginListener.h"

namespace AndroidNativePlugins::Huawei {

// A part of the plugin that answers through a listener, and so refuses everything until it has one. All callbacks come
// on the main thread, in the plugin's order, and may be empty.
// The game itself doesn't use it: engine::GamePlatform does the job.
class HuaweiProxy : public BaseAndroidNativeClassProxy {
 protected:
  // The name is the class's, without "Proxy".
  HuaweiProxy(const char* name, const char* getter) : BaseAndroidNativeClassProxy(getter), _name(name) {}

  void SetListener(const std::string& method, const PluginListener& listener);
  // These two log the operation's name with the reason when they answer false.
  bool HasListener(std::string_view operation) const;
  bool HasPlugin(std::string_view operation);
  // With a listener, it logs the operation with the details, and calls.
  void Run(std::string_view operation, const std::string& method, const engine::NativeArguments& arguments = {},
           const std::string& details = {});
  std::string Tag(std::string_view operation) const;

 private:
  const char* _name;
  bool _isListenersInited = false;
};

}  // namespace AndroidNativePlugins::Huawei
