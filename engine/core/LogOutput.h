#pragma once

#include <string>

namespace engine {

// Where the lines of the log go. At first the terminal gets them all.
class LogOutput {
 public:
  // Every line goes to this file; the one before is kept with ".old" added: that of the last run, or what this run has
  // written until it got too long. The terminal then gets warnings and errors only, unless it is verbose.
  static void UseFile(const std::string& path, bool verbose);
};

}  // namespace engine
