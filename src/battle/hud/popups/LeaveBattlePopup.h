#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// Asks whether to leave a running battle.
class LeaveBattlePopup : public PopupInfo {
 public:
  // Its results. The back key stays in the battle.
  static constexpr const char* LEAVE_BTN_CLICKED = "LeaveBtnClicked";
  static constexpr const char* FIGHT_BTN_CLICKED = "FightBtnClicked";

  void OnLeaveBtnClicked() { Destroy(LEAVE_BTN_CLICKED); }
  void OnFightBtnClicked() { Destroy(FIGHT_BTN_CLICKED); }
  void OnCloseBtnClicked() override { Destroy(FIGHT_BTN_CLICKED); }

  COMPONENT(LeaveBattlePopup, PopupInfo)
  FIELDS()
  METHODS(OnLeaveBtnClicked, OnFightBtnClicked, OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
