/*
 * Maps a game mode to the fixed record of what its battle HUD shows. The records live in a
 * constant table inside the lookup, so the caller gets a reference that stays valid for the whole
 * run and owns nothing. Each record carries a pointer to a function that builds the mode's popup
 * sequence; choosing a record builds none, the caller does that later with its own battle, owner
 * and HUD.
 */
#include "battle/hud/modes/ModeHUD.h"

#include <algorithm>

#include "battle/hud/flow/BattleUISequence.h"
#include "battle/hud/flow/UISequence_BOMB.h"
#include "battle/hud/flow/UISequence_PICK_WEAPON.h"

namespace GameUI::Battle::HUD {

namespace {

template <class Sequence>
std::shared_ptr<UISequences::BaseUISequence> Make(BattleManager& battle, const engine::Ref<engine::Component>& owner,
                                                  const std::shared_ptr<HUDManager>& hud) {
  return std::make_shared<Sequence>(battle, owner, hud);
}

}  // namespace

const ModeHUD& ModeHUD::Of(GameModeType mode) {
  using enum GameModeType;
  using enum PopupType;
  using namespace UISequences;
  // Members that an entry leaves out keep the defaults of the struct: TUTORIAL names no
  // ScoreTable, so its optional stays empty, and BOMB has to switch IsEndedByClock off because the
  // default is true.
  static constexpr ModeHUD modes[] = {
      {.Mode = DEATHMATCH, .Parts = Panels::Alone, .ScoreTable = DMTabScorePopup, .MakePopups = Make<BattleUISequence>},
      {.Mode = TEAM_DEATHMATCH,
       .Parts = Panels::Teams,
       .ScoreTable = TMTabScorePopup,
       .MakePopups = Make<BattleUISequence>},
      {.Mode = CAPTURE_THE_FLAG,
       .Parts = Panels::Teams,
       .ScoreTable = TMTabScorePopup,
       .MakePopups = Make<BattleUISequence>},
      {.Mode = CONTROL_POINTS,
       .Parts = Panels::ControlPoints,
       .ScoreTable = TMTabScorePopup,
       .MakePopups = Make<BattleUISequence>},
      {.Mode = DEATHMATCH_KNIVES,
       .Parts = Panels::Alone,
       .ScoreTable = DMTabScorePopup,
       .MakePopups = Make<UISequence_DEATHMATCH_KNIVES>,
       .HidesParts = true},
      {.Mode = BOMB,
       .Parts = Panels::Bomb,
       .ScoreTable = TMTabScorePopup,
       .MakePopups = Make<UISequence_BOMB>,
       .IsEndedByClock = false},
      {.Mode = GUN_GAME,
       .Parts = Panels::GunGame,
       .ScoreTable = GGTabScorePopup,
       .MakePopups = Make<UISequence_GUN_GAME>,
       .HidesParts = true},
      {.Mode = PICK_WEAPON,
       .Parts = Panels::PickWeapon,
       .ScoreTable = TMTabScorePopup,
       .MakePopups = Make<UISequence_PICK_WEAPON>,
       .IsEndedByClock = false},
      {.Mode = TUTORIAL, .Parts = Panels::Tutorial, .MakePopups = Make<BattleUISequence>, .HidesParts = true},
  };
  // Its Mode stays at the default value, so a caller can't read the requested mode back from it.
  // MakePopups is set, since the default is a null pointer.
  static constexpr ModeHUD unknown{.MakePopups = Make<BattleUISequence>};
  const ModeHUD* found = std::ranges::find(modes, mode, &ModeHUD::Mode);
  return found == std::end(modes) ? unknown : *found;
}

}  // namespace GameUI::Battle::HUD
