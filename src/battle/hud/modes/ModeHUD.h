#pragma once

#include <memory>
#include <optional>

#include "battle/hud/BattleTypes.h"
#include "data/config/GameModeType.h"
#include "engine/core/Object.h"
#include "ui/framework/popups/PopupType.h"

namespace GameUI::Battle {
class HUDManager;
namespace UISequences {
class BaseUISequence;
}
}  // namespace GameUI::Battle

namespace GameUI::Battle::HUD {

// What a battle shows of its mode.
struct ModeHUD {
  // The panel of the scores, and what belongs to it: BattleUIManager has their templates.
  enum class Panels { None, Alone, Teams, ControlPoints, Bomb, GunGame, PickWeapon, Tutorial };
  // Decides which popup is shown when. The owner runs its waits.
  using PopupsMaker = std::shared_ptr<UISequences::BaseUISequence> (*)(BattleManager& battle,
                                                                       const engine::Ref<engine::Component>& owner,
                                                                       const std::shared_ptr<HUDManager>& hud);

  GameModeType Mode{};
  Panels Parts = Panels::None;
  std::optional<PopupType> ScoreTable;
  PopupsMaker MakePopups = nullptr;
  bool HidesParts = false;     // from the start those that HUD.template lists for it
  bool IsEndedByClock = true;  // the last seconds are counted

  // A mode that isn't known has no panels and no table.
  static const ModeHUD& Of(GameModeType mode);
};

}  // namespace GameUI::Battle::HUD
