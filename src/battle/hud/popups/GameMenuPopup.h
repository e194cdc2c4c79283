/*
 * Declares the in-battle menu, whose clock and exit both depend on the mode given to Init. Resume
 * and close simply destroy it, while leaving goes through a question first.
 */
#pragma once

#include "battle/hud/BattleTypes.h"
#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// The menu of a battle: back to it, to the settings, or out of it.
class GameMenuPopup : public PopupInfo {
 public:
  // Needed before the exit button can be used, since that reads the mode without a null check.
  void Init(std::shared_ptr<BaseGameMode> gameMode, std::shared_ptr<RoomSettingsResponse> roomSettings);

  void OnResumeClick() { Destroy(); }
  void OnCloseBtnClicked() override { Destroy(); }
  void OnSettingsBtnClicked();
  void OnExitButton();

 protected:
  void OnEnabled() override;

 private:
  engine::Routine FollowClock();
  void FillTimeLeft() const;
  // Static, so that an answer arriving after the menu's end can still leave the room; the
  // reference may then be empty.
  static void Leave(const engine::Ref<GameMenuPopup>& menu);

  engine::Ref<engine::Button> _settingsBtn;
  engine::Ref<engine::Button> _leaveBtn;
  engine::Ref<engine::Button> _backBtn;
  engine::Ref<engine::Object> _battleLeftTimePanelGO;
  engine::Ref<engine::LocalisedParams> _battleTimeLeftParams;
  engine::Ref<engine::Object> _waitForEndOfBattleNotification_BOMB;

  std::shared_ptr<BaseGameMode> _gameMode;
  std::shared_ptr<RoomSettingsResponse> _roomSettings;

  COMPONENT(GameMenuPopup, PopupInfo)
  FIELDS(_settingsBtn, _leaveBtn, _backBtn, _battleLeftTimePanelGO, _battleTimeLeftParams,
         _waitForEndOfBattleNotification_BOMB)
  METHODS(OnResumeClick, OnCloseBtnClicked, OnSettingsBtnClicked, OnExitButton)
};

}  // namespace GameUI::Popups
