#pragma once

#include <memory>

#include "battle/core/modes/BaseGameMode.h"

namespace engine {
class Object;
}

class GameModeFactory {
 public:
  // A mode without rules of its own is logged, and played as team deathmatch. What a mode places on the map hangs below
  // the root.
  static std::shared_ptr<BaseGameMode> Create(GameModeType mode, const engine::Ref<engine::Object>& gameRoot,
                                              const engine::Ref<BattleManager>& battleMngr,
                                              const engine::Ref<BattleNetworkManager>& battleNetMngr);
};
