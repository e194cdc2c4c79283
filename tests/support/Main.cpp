#include <gmock/gmock.h>

// Freed memory is overwritten, so that a library that isn't sanitized trips over it too.
extern "C" const char* __asan_default_options() {
  return "max_free_fill_size=65536";
}

int main(int argc, char** argv) {
  testing::InitGoogleMock(&argc, argv);
  return RUN_ALL_TESTS();
}
