#pragma once

#include <fcntl.h>
#include <unistd.h>

namespace engine {

// While it lives, nothing reaches the error output: libraries print many lines of their own about a missing device,
// where one in the log is enough.
class MutedErrorOutput {
 public:
  MutedErrorOutput() : _stderr(dup(STDERR_FILENO)), _nothing(open("/dev/null", O_WRONLY | O_CLOEXEC)) {
    dup2(_nothing, STDERR_FILENO);
  }
  MutedErrorOutput(const MutedErrorOutput&) = delete;
  MutedErrorOutput& operator=(const MutedErrorOutput&) = delete;
  ~MutedErrorOutput() {
    dup2(_stderr, STDERR_FILENO);
    close(_stderr);
    close(_nothing);
  }

 private:
  int _stderr;
  int _nothing;
};

}  // namespace engine
