#pragma once

#include <memory>

#include "battle/hud/BattleTypes.h"
#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// The score table of a running battle.
class TabScorePopup : public PopupInfo {
 public:
  // The result of its own close button.
  static constexpr const char* CLOSED_BY_USER = "CLOSED_BY_USER";

  void Init(IBattleEventsManager& battleEventsMngr, std::shared_ptr<GameScore> gameScore,
            std::shared_ptr<RoomSettingsResponse> roomSettings, std::shared_ptr<BaseGameMode> gameMode,
            const engine::Ref<FirstLookBattlePlayer>& localPlayer);

  COMPONENT(TabScorePopup, PopupInfo)
  FIELDS()
};

}  // namespace GameUI::Popups
