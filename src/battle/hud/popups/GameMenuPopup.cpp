/*
 * Shows the time left in the battle and leads from there to the settings or out of the room. Init
 * hands over the mode and the room settings, and a routine started on enabling refreshes the clock
 * five times a second from both. The exit button leaves at once in the pause state, and otherwise
 * asks through another popup whose answer may arrive after this menu is gone.
 */
#include "battle/hud/popups/GameMenuPopup.h"

#include "battle/core/bomb/BombGameMode.h"
#include "battle/hud/popups/LeaveBattlePopup.h"
#include "battle/hud/scores/BattleClock.h"
#include "engine/core/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/TimeUtils.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace GameUI::Popups {

REGISTER(GameMenuPopup)

void GameMenuPopup::Init(std::shared_ptr<BaseGameMode> gameMode, std::shared_ptr<RoomSettingsResponse> roomSettings) {
  _gameMode = std::move(gameMode);
  _roomSettings = std::move(roomSettings);
  FillTimeLeft();
}

void GameMenuPopup::OnEnabled() {
  StartRoutine(FollowClock());
}

engine::Routine GameMenuPopup::FollowClock() {
  while (true) {
    FillTimeLeft();
    co_await engine::Seconds(0.2f);
  }
}

void GameMenuPopup::FillTimeLeft() const {
  // The routine can run before Init has handed over the mode; until then there is nothing to show.
  if (!_gameMode) {
    return;
  }
  const bool isBomb = std::dynamic_pointer_cast<GameLogic::GameMods::Bomb::BombGameMode>(_gameMode) != nullptr;
  // Bomb battles get the notice and others the time panel; in the pause state both are hidden.
  _waitForEndOfBattleNotification_BOMB->SetActive(!_gameMode->IsPauseState() && isBomb);
  _battleLeftTimePanelGO->SetActive(!_gameMode->IsPauseState() && !isBomb);
  // An overrun clock reads as zero: -300 ms becomes 0, while 83500 ms is passed on as 83.5
  // seconds.
  const std::int64_t left = std::max<std::int64_t>(Battle::HUD::MillisecondsLeft(*_gameMode, *_roomSettings), 0);
  _battleTimeLeftParams->Set("LEFT_TIME", TimeUtils::GetStockTimeTranslationStr(static_cast<float>(left) * 0.001f));
}

void GameMenuPopup::OnSettingsBtnClicked() {
  Destroy();
  WindowsManager::Instance()->ShowInstantly(WindowType::Settings);
}

void GameMenuPopup::OnExitButton() {
  if (_gameMode->IsPauseState()) {
    Leave(engine::Ref(this));
    return;
  }
  // The player's death closes this menu, but not the question: the answer still counts.
  PopupManager::Instance()
      ->ShowPopup(PopupType::LeaveBattlePopup)
      ->AddDestroyEventListener(
          [menu = engine::Ref(this), mode = _gameMode](const std::string& result, const std::any&) {
            // The mode is asked again because it may have entered the pause state while the
            // question was open. The captured pointer keeps it alive without the menu.
            if (result == LeaveBattlePopup::LEAVE_BTN_CLICKED && !mode->IsPauseState()) {
              Leave(menu);
            } else if (result == LeaveBattlePopup::FIGHT_BTN_CLICKED && menu) {
              menu->Destroy();
            }
          });
}

void GameMenuPopup::Leave(const engine::Ref<GameMenuPopup>& menu) {
  if (menu) {
    // Disabled buttons keep a second click from sending another request while the first is under
    // way.
    for (const engine::Ref<engine::Button>& button : {menu->_settingsBtn, menu->_leaveBtn, menu->_backBtn}) {
      button->SetEnabled(false);
    }
  }
  if (const auto connection = BattleServerConnectionController::Instance()) {
    connection->LeaveRoomByUser();
  } else {
    engine::Log::Error("[GameMenuPopup] ERROR! BattleServerConnectionController.Instance is null!");
  }
}

}  // namespace GameUI::Popups
