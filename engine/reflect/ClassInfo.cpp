/*
 * Holds the process-wide registry of classes and answers look-ups by name, ancestry and method.
 * The REGISTER macro's static objects fill it during start-up, each passing a ClassInfo that is
 * kept by address and so must outlive the registry's use. IsA and FindMethod then climb the chain
 * of bases from a class found there.
 */
#include "engine/reflect/ClassInfo.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <unordered_map>

#include "engine/core/Component.h"

namespace engine {

namespace {

struct Registry {
  std::vector<const ClassInfo*> All;
  std::unordered_map<std::string, const ClassInfo*> ByFullName;
  std::unordered_map<std::string, const ClassInfo*> ByName;  // null when two classes share it
};
// Built on first use, since registrations in other source files may run before this file's own
// statics are set up.
Registry& Classes() {
  static Registry registry;
  return registry;
}

}  // namespace

// "engine::UI::Button" loses its first 8 characters and becomes "UI.Button". If demangling fails,
// the raw type name is used instead.
std::string DottedName(const std::type_info& type) {
  int status = 0;
  // The demangler allocates the text with malloc, hence std::free as the deleter.
  const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                    std::free);
  std::string text = status == 0 ? name.get() : type.name();
  if (text.starts_with("engine::")) {
    text.erase(0, 8);
  }
  for (std::size_t at = text.find("::"); at != std::string::npos; at = text.find("::", at)) {
    text.replace(at, 2, ".");
  }
  return text;
}

Registration::Registration(const ClassInfo& info) {
  Registry& classes = Classes();
  classes.All.push_back(&info);
  classes.ByFullName[info.FullName()] = &info;
  const auto [place, isNew] = classes.ByName.emplace(info.Name(), &info);
  if (!isNew) {
    // The null entry stays as a mark, so a third class of that name can't claim it either.
    place->second = nullptr;
  }
}

const ClassInfo* ClassInfo::Find(std::string_view name) {
  const Registry& classes = Classes();
  const std::string key(name);
  // Full names win: "Popup" finds a class with that full name even if "UI.Popup" has made the
  // short name ambiguous.
  if (const auto full = classes.ByFullName.find(key); full != classes.ByFullName.end()) {
    return full->second;
  }
  const auto found = classes.ByName.find(key);
  return found == classes.ByName.end() ? nullptr : found->second;
}

const std::vector<const ClassInfo*>& ClassInfo::All() {
  return Classes().All;
}

bool ClassInfo::IsA(const ClassInfo& other) const {
  for (const ClassInfo* info = this; info != nullptr; info = info->_super) {
    // Comparing addresses is enough because StaticClass holds one ClassInfo per class. Interfaces
    // aren't on this chain.
    if (info == &other) {
      return true;
    }
  }
  return false;
}

const MethodInfo* ClassInfo::FindMethod(std::string_view name) const {
  for (const ClassInfo* info = this; info != nullptr; info = info->_super) {
    for (const MethodInfo& method : info->_methods) {
      if (method.Name == name) {
        return &method;
      }
    }
  }
  return nullptr;
}

}  // namespace engine
