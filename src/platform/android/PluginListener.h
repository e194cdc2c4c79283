#pragma once

#include <functional>

#include "engine/core/Frame.h"
#include "engine/services/NativeBridge.h"
#include "platform/AsyncTasksManager.h"

namespace AndroidNativePlugins {

// What the plugin calls back, on a thread of its own: each method has a handler with plain arguments.
class PluginListener {
 public:
  template <class... A>
  using Handler = std::function<void(A...)>;

  // The plugin's name of the interface.
  explicit PluginListener(std::string type) : _methods(std::make_shared<engine::NativeMethods>(std::move(type))) {}

  // The handler runs on the main thread, in the next frame. It may be empty.
  template <class... A>
  PluginListener& Post(const std::string& method, Handler<A...> handler) {
    return On(method, std::move(handler), &engine::PostToMainThread);
  }
  // The same through the queue that runs one job in a frame.
  template <class... A>
  PluginListener& Queue(const std::string& method, Handler<A...> handler) {
    return On(method, std::move(handler), &AsyncTasksManager::ExecuteOnOrvelThread);
  }

  std::shared_ptr<engine::NativeObject> Object() const { return _methods; }

 private:
  template <class T>
  static T Read(const engine::NativeValue& value) {
    if constexpr (std::is_same_v<T, std::string>) {
      return engine::TextOf(value);
    } else if constexpr (std::is_enum_v<T>) {
      return static_cast<T>(std::get<std::int32_t>(value));
    } else {
      return std::get<T>(value);
    }
  }

  template <class... A>
  PluginListener& On(const std::string& method, Handler<A...> handler, void (*handOver)(std::function<void()>)) {
    _methods->On(method, [handler, handOver](const engine::NativeArguments& arguments) {
      [[maybe_unused]] std::size_t place = 0;
      handOver([handler, values = std::tuple{Read<std::decay_t<A>>(arguments.at(place++))...}] {
        if (handler) {
          std::apply(handler, values);
        }
      });
      return engine::NativeValue();
    });
    return *this;
  }

  std::shared_ptr<engine::NativeMethods> _methods;
};

}  // namespace AndroidNativePlugins
