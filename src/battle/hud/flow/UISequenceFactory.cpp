/*
 * Chooses the sequence class by the battle's mode type; a mode without a class of its own gets the
 * plain BattleUISequence.
 */
#include "battle/hud/flow/UISequenceFactory.h"

#include "battle/core/BattleManager.h"
#include "battle/hud/flow/BattleUISequence.h"
#include "battle/hud/flow/UISequence_BOMB.h"
#include "battle/hud/flow/UISequence_PICK_WEAPON.h"

namespace GameUI::Battle::UISequences {

std::shared_ptr<BaseUISequence> MakeUISequence(BattleManager& battleMngr, const engine::Ref<engine::Component>& owner,
                                               const std::shared_ptr<HUDManager>& hudManager) {
  switch (battleMngr.GameMode()->GameModeType()) {
    case GameModeType::DEATHMATCH_KNIVES:
      return std::make_shared<UISequence_DEATHMATCH_KNIVES>(battleMngr, owner, hudManager);
    case GameModeType::GUN_GAME:
      return std::make_shared<UISequence_GUN_GAME>(battleMngr, owner, hudManager);
    // This and the pick-weapon sequence cast the mode object to its own class later, in
    // ProcessPlayState, and throw if that fails. The type reported here and the class of the
    // object have to agree.
    case GameModeType::BOMB:
      return std::make_shared<UISequence_BOMB>(battleMngr, owner, hudManager);
    case GameModeType::PICK_WEAPON:
      return std::make_shared<UISequence_PICK_WEAPON>(battleMngr, owner, hudManager);
    default:
      return std::make_shared<BattleUISequence>(battleMngr, owner, hudManager);
  }
}

}  // namespace GameUI::Battle::UISequences
