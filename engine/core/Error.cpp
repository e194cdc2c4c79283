/*
 * Records raw return addresses when an error is made and turns them into function names only when
 * somebody asks for the text. The names are kept in one table that all threads share under a lock.
 * Addresses without a name are left out of the text.
 */
#include "engine/core/Error.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdlib>
#include <memory>
#include <mutex>
#include <unordered_map>

namespace engine {

namespace {

constexpr int DEEPEST = 32;

std::vector<void*> Addresses(int skip) {
  void* frames[DEEPEST];
  const int count = backtrace(frames, DEEPEST);
  return count <= skip ? std::vector<void*>() : std::vector<void*>(frames + skip, frames + count);
}

// Finding a name walks through the whole symbol table, and most errors come from the same few places.
const std::string& NameOf(void* address) {
  static std::mutex mutex;
  // Never freed, and an entry doesn't change after its first lookup, so the returned reference
  // stays good after the lock is released, even when the map grows.
  static auto* known = new std::unordered_map<void*, std::string>;
  const std::scoped_lock lock(mutex);
  // A failed lookup leaves an empty string behind and isn't tried again.
  const auto [place, isNew] = known->try_emplace(address);
  Dl_info info{};
  if (isNew && dladdr(address, &info) != 0 && info.dli_sname != nullptr) {
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status),
                                                      std::free);
    place->second = status == 0 ? name.get() : info.dli_sname;
  }
  return place->second;
}

std::string Lines(const std::vector<void*>& addresses) {
  std::string text;
  for (void* address : addresses) {
    if (const std::string& name = NameOf(address); !name.empty()) {
      text += name + '\n';
    }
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
