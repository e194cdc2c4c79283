#pragma once

#include <functional>

namespace engine {

// The thread on which the stand-ins call back where a real service would use one of its own. In order.
void RunOnForeignThread(std::function<void()> function);
// Returns when everything handed over so far has run.
void AwaitForeignThread();

}  // namespace engine
