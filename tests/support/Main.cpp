#include <gmock/gmock.h>

#include "client/Program.h"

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

int main(int argc, char** argv) {
  // The client with all that the tests bring: a second player, and the galleries.
  if (argc > 1 && std::string_view(argv[1]) == "--client") {
    return client::RunProgram(argc - 1, argv + 1);
  }
  testing::InitGoogleMock(&argc, argv);
  testing::UnitTest::GetInstance()->listeners().Append(new Company);
  return RUN_ALL_TESTS();
}
