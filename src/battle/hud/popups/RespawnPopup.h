#pragma once

#include "battle/hud/popups/SpectatorPopup.h"
#include "battle/hud/popups/UIStartBattleButton.h"

namespace GameUI {
class KitSlotsInGameViewPanel;
}

namespace GameUI::Popups {

// Before each spawn: the choice of the kit, and the button that leads into the battle. Its opener sends the request.
class RespawnPopup : public SpectatorPopup {
 public:
  static constexpr const char* BATTLE_BTN_CLICKED = "BattleBtnClicked";
  enum class State { None, DeathWithoutAbilityToRespawn };

  void Init(BattleManager& battle) override;
  void Fill(State state);
  void OnBattleBtnClicked() { Destroy(BATTLE_BTN_CLICKED); }

 protected:
  void Refill() override;

 private:
  engine::Routine FollowTimers();
  void UpdateBattleButton() const;
  void UpdateRoundStartPanel() const;

  engine::Ref<UIStartBattleButton> _battleBtn;
  engine::Ref<KitSlotsInGameViewPanel> _kitSlotPanel;
  engine::Ref<engine::Object> _roundWillStartPanel;
  engine::Ref<engine::LocalisedParams> _roundWillStartParams;

  UIStartBattleButton::Mode _waitingMode = UIStartBattleButton::Mode::WaitingTimer;

  COMPONENT(RespawnPopup, SpectatorPopup)
  FIELDS(_battleBtn, _kitSlotPanel, _roundWillStartPanel, _roundWillStartParams)
  METHODS(OnBattleBtnClicked)
};

}  // namespace GameUI::Popups
