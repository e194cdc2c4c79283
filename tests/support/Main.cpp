#include <gmock/gmock.h>

#include <sanitizer/common_interface_defs.h>

#include "client/Program.h"
#include "engine/core/Error.h"

// Freed memory is overwritten, so that a library that isn't sanitized trips over it too. Touching fresh pages took
// half of a played test's time, so memory is used again sooner than usual: for a use long after the free, run with
// ASAN_OPTIONS=quarantine_size_mb=1024.
extern "C" const char* __asan_default_options() {
  return "max_free_fill_size=4096:quarantine_size_mb=16:allocator_release_to_os_interval_ms=-1:malloc_context_size=16";
}

// An IDE runs a whole suite in one process; ./test doesn't.
class Company : public testing::EmptyTestEventListener {
  void OnTestProgramStart(const testing::UnitTest& tests) override {
    if (tests.test_to_run_count() > 1) {
      std::puts("Singletons outlive a test, so some tests fail or hang in company. ./test NAME runs each by itself.");
    }
  }
};

// An error keeps its addresses to itself, since nobody but this program needs them.
template <auto Stack>
struct Opened {
  friend const std::vector<void*>& StackOf(const engine::Error& error) { return error.*Stack; }
};
template struct Opened<&engine::Error::_stack>;
const std::vector<void*>& StackOf(const engine::Error& error);

// GoogleTest knows no line of an exception. These are the test's own on the way to it.
class PlacesOfErrors : public testing::EmptyTestEventListener {
  void OnTestPartResult(const testing::TestPartResult& result) override {
    if (result.file_name() != nullptr || std::current_exception() == nullptr) {
      return;
    }
    try {
      throw;
    } catch (const engine::Error& error) {
      for (void* address : StackOf(error)) {
        PrintLineOfTest(static_cast<char*>(address) - 1);  // the call, not what follows it
      }
    } catch (...) {
    }
  }

  static void PrintLineOfTest([[maybe_unused]] void* address) {
#if __has_feature(address_sanitizer)
    char place[1000];
    __sanitizer_symbolize_pc(address, "thrown from %s:%l", place, sizeof place);
    if (const std::string_view path = place; path.find("/tests/") != path.npos && path.find("/support/") == path.npos) {
      std::puts(place);
    }
#endif
  }
};

int main(int argc, char** argv) {
  // The client with all that the tests bring: a second player, and the galleries.
  if (argc > 1 && std::string_view(argv[1]) == "--client") {
    return client::RunProgram(argc - 1, argv + 1);
  }
  testing::InitGoogleMock(&argc, argv);
  testing::UnitTest::GetInstance()->listeners().Append(new Company);
  testing::UnitTest::GetInstance()->listeners().Append(new PlacesOfErrors);
  return RUN_ALL_TESTS();
}
