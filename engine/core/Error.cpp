#include "engine/core/Error.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdlib>
#include <memory>

namespace engine {

namespace {

constexpr int DEEPEST = 32;

std::vector<void*> Addresses(int skip) {
  void* frames[DEEPEST];
  const int count = backtrace(frames, DEEPEST);
  return count <= skip ? std::vector<void*>() : std::vector<void*>(frames + skip, frames + count);
}

std::string Lines(const std::vector<void*>& addresses) {
  std::string text;
  for (void* address : addresses) {
    Dl_info info{};
    if (dladdr(address, &info) == 0 || info.dli_sname == nullptr) {
      continue;
    }
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status),
                                                      std::free);
    text += status == 0 ? name.get() : info.dli_sname;
    text += '\n';
  }
  return text;
}

}  // namespace

Error::Error(std::string message) : _message(std::move(message)), _stack(Addresses(2)) {}
Error::~Error() = default;

std::string Error::StackTrace() const {
  return Lines(_stack);
}

std::string CurrentStack() {
  return Lines(Addresses(2));
}

}  // namespace engine
