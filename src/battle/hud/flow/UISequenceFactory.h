#pragma once

#include <memory>

#include "battle/hud/flow/BaseUISequence.h"
#include "engine/core/Component.h"

namespace GameUI::Battle {
class HUDManager;
}

namespace GameUI::Battle::UISequences {

// The sequence that suits the battle's mode. The owner runs its waits.
std::shared_ptr<BaseUISequence> MakeUISequence(BattleManager& battleMngr, const engine::Ref<engine::Component>& owner,
                                               const std::shared_ptr<HUDManager>& hudManager);

}  // namespace GameUI::Battle::UISequences
