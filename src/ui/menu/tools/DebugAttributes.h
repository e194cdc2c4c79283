#pragma once

#include <string>

// The titles under which a debug window would list a component or a method. The game itself doesn't use them.
struct DebugComponentAttribute {
  std::string Title;
};

namespace Runtime::Debug {
struct DebugMethodAttribute {
  std::string TitleInDebugWindow;
};
}  // namespace Runtime::Debug
