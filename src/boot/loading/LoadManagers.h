#pragma once

#include <deque>
#include <memory>

namespace Vexil::FirstLoading::LoadManager {

class BaseLoadManager;

// All steps from the start of the game to the menu, in the order in which they run.
std::deque<std::shared_ptr<BaseLoadManager>> MakeLoadManagers();

}  // namespace Vexil::FirstLoading::LoadManager
