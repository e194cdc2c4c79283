#include "engine/core/Event.h"

#include <dlfcn.h>

#include "engine/core/Component.h"

namespace engine {

HandlerInfo DescribeHandler(const void* target, const MethodBytes& method, const std::type_info& type) {
  HandlerInfo info{target, {}, DottedName(type)};
  for (const ClassInfo* known : ClassInfo::All()) {
    if (known->Type() == type) {
      for (const MethodInfo& candidate : known->OwnMethods()) {
        if (candidate.Method == method) {
          info.Method = candidate.Name;
        }
      }
    }
  }
  if (info.Method.empty()) {
    // A virtual method is known by its place in the table, all others by their symbol. The lowest bit tells which it
    // is: that of the first word, on ARM of the second.
    Dl_info symbol{};
    if (((method[0] | method[1]) & 1) != 0) {
      info.Method = "virtual " + std::to_string(method[0] / sizeof(void*));
    } else if (dladdr(reinterpret_cast<void*>(method[0]), &symbol) != 0 && symbol.dli_sname != nullptr) {
      info.Method = symbol.dli_sname;
    }
  }
  return info;
}

}  // namespace engine
