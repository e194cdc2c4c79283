/*
 * Implements script-made objects as two maps, functions and field values by name, which calls and
 * field reads look up. A text can cross the bridge as a plain string or wrapped in an object, and
 * the reading helper accepts both.
 */
#include "engine/services/NativeBridge.h"

#include "engine/core/Error.h"
#include "engine/services/DesktopDevice.h"

namespace engine {
namespace {

class NativeText : public NativeMethods {
 public:
  explicit NativeText(std::string text) : NativeMethods("java.lang.String"), Text(std::move(text)) {
    // The function holds this very object's address, so a copy of the object would go on answering
    // from the first one.
    On("toString", [this](const NativeArguments&) { return Text; });
  }
  const std::string Text;
};

}  // namespace

std::string TextOf(const NativeValue& value) {
  if (const auto* text = std::get_if<std::string>(&value)) {
    return *text;
  }
  // The cast also yields null for a null object, so numbers, empty values and objects that aren't
  // a NativeText end as "".
  const auto object = std::dynamic_pointer_cast<NativeText>(ObjectOf(value));
  return object != nullptr ? object->Text : std::string();
}

std::shared_ptr<NativeObject> ObjectOf(const NativeValue& value) {
  const auto* object = std::get_if<std::shared_ptr<NativeObject>>(&value);
  return object != nullptr ? *object : nullptr;
}

// A second function under the same name replaces the first. The map has no lock, so register
// before handing the object over.
NativeMethods& NativeMethods::On(const std::string& name, Method method) {
  _methods[name] = std::move(method);
  return *this;
}

NativeMethods& NativeMethods::Set(const std::string& field, NativeValue value) {
  _fields[field] = std::move(value);
  return *this;
}

NativeValue NativeMethods::Call(const std::string& method, const NativeArguments& arguments) {
  const auto found = _methods.find(method);
  if (found == _methods.end()) {
    throw KeyMissing(_type + " has no method " + method);
  }
  return found->second(arguments);
}

NativeValue NativeMethods::Field(const std::string& name) {
  const auto found = _fields.find(name);
  if (found == _fields.end()) {
    throw KeyMissing(_type + " has no field " + name);
  }
  return found->second;
}

std::shared_ptr<NativeObject> NativeBridge::NewText(const std::string& text) {
  return std::make_shared<NativeText>(text);
}

std::shared_ptr<NativeBridge> NativeBridge::StandIn() {
  return std::make_shared<DesktopDevice>();
}

}  // namespace engine
