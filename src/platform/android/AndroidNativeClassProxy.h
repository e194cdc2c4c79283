#pragma once

#include <memory>
#include <string>

#include "engine/services/NativeBridge.h"

namespace AndroidNativePlugins {

// One part of the game's own plugin on the device: an object that the activity hands out.
class BaseAndroidNativeClassProxy {
 public:
  // The activity's method that gives the object.
  explicit BaseAndroidNativeClassProxy(const char* getter) : _getter(getter) {}
  BaseAndroidNativeClassProxy(const BaseAndroidNativeClassProxy&) = delete;

  // Lets go of the plugin's object.
  void Dispose() { _plugin = nullptr; }

 protected:
  // None when the device has no such part; it is asked for again at the next use.
  const std::shared_ptr<engine::NativeObject>& Plugin();
  // Does nothing without the plugin.
  engine::NativeValue Call(const std::string& method, const engine::NativeArguments& arguments = {});
  // False without the plugin.
  bool Ask(const std::string& method, const engine::NativeArguments& arguments = {});
  static std::shared_ptr<engine::NativeObject> Text(const std::string& text);

 private:
  const char* _getter;
  std::shared_ptr<engine::NativeObject> _plugin;
};

}  // namespace AndroidNativePlugins
