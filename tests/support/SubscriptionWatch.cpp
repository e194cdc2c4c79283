#include "tests/support/SubscriptionWatch.h"

#include <sanitizer/allocator_interface.h>

#include <mutex>
#include <unordered_set>

#include "engine/core/Event.h"

extern "C" char __executable_start[], _end[];

namespace test {

namespace {

// What make_shared allocates for the list of an event's handlers.
struct ListBlock {
  const std::type_info* const* VirtualTable;
  int Counts[2];
  std::vector<char> List;
};

// The blocks of that size that are in use. The set's own blocks pass through the hooks too.
std::mutex guard;
std::unordered_set<const volatile void*>* blocks;
thread_local bool isInside = false;

template <class Use>
void WithBlocks(Use use) {
  if (!std::exchange(isInside, true)) {
    const std::lock_guard lock(guard);
    use(*blocks);
    isInside = false;
  }
}

bool IsInProgram(const void* pointer) {
  const auto address = reinterpret_cast<std::uintptr_t>(pointer);
  return pointer > __executable_start && pointer < _end && address % alignof(void*) == 0;
}

// The block may hold anything: each pointer is checked before it is followed.
[[clang::no_sanitize("address", "undefined")]] bool HoldsHandlers(const ListBlock& block) {
  struct Base {};
  struct Derived : Base {};
  const auto kindOf = [](const void* type) { return *static_cast<const void* const*>(type); };
  if (!IsInProgram(block.VirtualTable)) {
    return false;
  }
  const std::type_info* type = block.VirtualTable[-1];
  return IsInProgram(type) && *reinterpret_cast<const void* const*>(type) == kindOf(&typeid(Derived)) &&
         std::string_view(type->name()).starts_with("St23_Sp_counted_ptr_inplaceISt6vectorIN6engine5Event");
}

// Handlers look alike whatever the arguments, and an event begins with its list.
std::vector<engine::HandlerInfo> HandlersIn(ListBlock& block) {
  engine::Event<> reader;
  auto& list = reinterpret_cast<std::shared_ptr<void>&>(reader);
  list = std::shared_ptr<void>(std::shared_ptr<void>(), &block.List);
  return reader.Handlers();
}

}  // namespace

bool SubscriptionWatch::CanSee() {
  return __has_feature(address_sanitizer);
}

SubscriptionWatch::SubscriptionWatch() {
  blocks = new std::unordered_set<const volatile void*>;  // the hooks outlive every destructor
#if __has_feature(address_sanitizer)
  __sanitizer_install_malloc_and_free_hooks(
      [](const volatile void* block, std::size_t size) {
        if (size == sizeof(ListBlock)) {
          WithBlocks([block](auto& all) { all.insert(block); });
        }
      },
      [](const volatile void* block) {
        if (__sanitizer_get_allocated_size_fast(block) == sizeof(ListBlock)) {
          WithBlocks([block](auto& all) { all.erase(block); });
        }
      });
#endif
}

std::map<std::string, int> SubscriptionWatch::ByHandler() const {
  std::vector<ListBlock*> lists;
  WithBlocks([&lists](const auto& all) {
    for (const volatile void* address : all) {
      if (auto* block = static_cast<ListBlock*>(const_cast<void*>(address)); HoldsHandlers(*block)) {
        lists.push_back(block);
      }
    }
  });
  std::map<std::string, int> counts;
  for (ListBlock* list : lists) {
    for (const engine::HandlerInfo& handler : HandlersIn(*list)) {
      ++counts[handler.Class.empty() ? "lambda " + handler.Method : handler.Class];
    }
  }
  return counts;
}

int SubscriptionWatch::Count() const {
  int count = 0;
  for (const auto& [handler, times] : ByHandler()) {
    count += times;
  }
  return count;
}

}  // namespace test
