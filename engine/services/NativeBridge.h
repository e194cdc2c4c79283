#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/services/Service.h"

namespace engine {

class NativeObject;
using NativeValue =
    std::variant<std::monostate, bool, std::int32_t, std::int64_t, std::string, std::shared_ptr<NativeObject>>;
using NativeArguments = std::vector<NativeValue>;

// An object on the other side of the bridge to the device's system. It is released with its last holder.
class NativeObject {
 public:
  virtual ~NativeObject() = default;
  // Throws KeyMissing for a method or field that it doesn't have.
  virtual NativeValue Call(const std::string& method, const NativeArguments& arguments = {}) = 0;
  virtual NativeValue Field(const std::string& name) = 0;
};

// A text, plain or as an object; empty for anything else.
std::string TextOf(const NativeValue& value);
// None for anything else.
std::shared_ptr<NativeObject> ObjectOf(const NativeValue& value);

// An object made of functions: what the game hands over to be called back, and what the stand-ins consist of. The
// other side may call from any thread.
class NativeMethods : public NativeObject {
 public:
  using Method = std::function<NativeValue(const NativeArguments&)>;

  // The class or interface that the other side knows it by.
  explicit NativeMethods(std::string type = {}) : _type(std::move(type)) {}
  const std::string& Type() const { return _type; }
  NativeMethods& On(const std::string& name, Method method);
  NativeMethods& Set(const std::string& field, NativeValue value);

  NativeValue Call(const std::string& method, const NativeArguments& arguments = {}) override;
  NativeValue Field(const std::string& name) override;

 private:
  std::string _type;
  std::map<std::string, Method> _methods;
  std::map<std::string, NativeValue> _fields;
};

// Classes of the device's system by name.
class NativeBridge : public Service<NativeBridge> {
 public:
  // Its static field "currentActivity" is the activity that the game runs in.
  static constexpr const char* PLAYER_CLASS = "engine.Player";
  // Its static field "SDK_INT" is the system's API level.
  static constexpr const char* VERSION_CLASS = "android.os.Build$VERSION";
  // Its static method "getString" takes the activity's content resolver and a name such as "android_id".
  static constexpr const char* SECURE_SETTINGS_CLASS = "android.provider.Settings$Secure";

  virtual ~NativeBridge() = default;
  // Gives the static fields and methods. None when the system has no such class.
  virtual std::shared_ptr<NativeObject> Class(const std::string& name) = 0;
  virtual std::shared_ptr<NativeObject> NewText(const std::string& text);
  // The one vibration that every device has.
  virtual void Vibrate() = 0;

  static std::shared_ptr<NativeBridge> StandIn();
};

}  // namespace engine
