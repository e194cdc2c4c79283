/*
 * Turns a press of Android's back key into one step back, starting with what lies on top: popups,
 * then windows, then the question whether to leave. CheckAndroidBackButton runs each frame and
 * hands a press to GoBack, which takes exactly one of these steps or ignores the press. The
 * questions don't wait for their answer; it arrives in a listener when the popup is destroyed.
 */
#include "battle/hud/popups/LeaveBattlePopup.h"
#include "boot/CustomSceneManager.h"
#include "engine/core/App.h"
#include "engine/input/Input.h"
#include "foundation/ExceptionAnalytic.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "social/squads/SquadController.h"
#include "tutorial/MainTutorialController.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/PromptPopup.h"
#include "ui/framework/windows/WindowsManager.h"

using GameUI::PopupManager;
using GameUI::PopupType;
using GameUI::WindowsManager;
using GameUI::WindowType;
using GameUI::Popups::LeaveBattlePopup;
using GameUI::Popups::PromptPopup;

namespace {

void LeaveBattle() {
  engine::Log::Info("[CustomSceneManager.ForceBattleLeaveByPlayer]");
  if (const auto battle = BattleServerConnectionController::Instance()) {
    battle->LeaveRoomByUser();
  }
}

bool IsBattleRunning() {
  const auto battle = BattleServerConnectionController::Instance();
  return battle && battle->CurrentRoomState() == BattleServerConnectionController::RoomState::Play;
}

void AskToLeaveBattle() {
  const auto popup = PopupManager::Instance()->ShowPopup(PopupType::LeaveBattlePopup);
  // Without a popup there is nobody to ask, so the battle is left right away.
  if (!popup) {
    LeaveBattle();
    return;
  }
  popup->AddDestroyEventListener([](const std::string& result, const std::any&) {
    // The battle may have ended while the popup was open, so the room's state is read again when
    // the answer comes.
    if (result == LeaveBattlePopup::LEAVE_BTN_CLICKED && IsBattleRunning()) {
      LeaveBattle();
    }
  });
}

}  // namespace

void CustomSceneManager::CheckAndroidBackButton() {
  if (!engine::Input::KeyDown(engine::Key::Escape) || engine::App::Platform() != engine::DeviceSystem::Android ||
      Tutorial::MainTutorialController::Instance().IsTutorialActive()) {
    return;
  }
  try {
    // An engine error is reported here instead of leaving OnFrame; the press is then used up.
    GoBack();
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(
        "[CustomSceneManager.CheckAndroidBackButton] CurrentScene={0}, Message={1}, StackTrace={2}",
        CurrentScene().Name(), error.Message(), error.StackTrace());
  }
}

void CustomSceneManager::GoBack() {
  const engine::Ref<WindowsManager> windows = WindowsManager::Instance();
  // A battle's windows lie over its popups.
  const bool isAbovePopups = IsCurrentSceneIsGame() && windows && windows->ActiveWindow();
  // Null when a battle window lies above the popups, which makes both popup checks below pass over
  // them.
  const engine::Ref<PopupManager> popups =
      PopupManager::HasInstance() && !isAbovePopups ? PopupManager::Instance() : nullptr;
  if (popups && !popups->GetPopups().empty()) {
    return;  // a report, an error or the score table lies over all that the key could change
  }
  const engine::Ref<GameUI::PopupInfo> popup = popups ? popups->GetCurrentPopup(GameUI::PopupPriority::Low) : nullptr;
  // The key doesn't close the respawn popup. The press goes on to the windows and, if none is
  // active, to AskToLeave.
  if (popup && popup->CurrentType() != PopupType::RespawnPopup) {
    popup->OnCloseBtnClicked();
    return;
  }
  if (!windows || windows->IsChanging()) {
    return;  // touches wait for the next window, too: the way back would lead beyond it
  }
  const engine::Ref<GameUI::WindowBase>& window = windows->ActiveWindow();
  if (!window || window->Type() == WindowType::Lobby) {
    AskToLeave();
  } else if (window->Type() == WindowType::SquadWindow && SquadController::Instance().CurrentSquad() != nullptr) {
    // Only for a player who is in a squad; without one, the squad window goes back like the
    // others.
    SquadController::Instance().LeaveForLobby();
  } else if (windows->Head()) {
    windows->Head()->OnBackBtnClicked();
  } else {
    windows->ShowPrevWindow();
  }
}

void CustomSceneManager::AskToLeave() {
  // Taken when the question is asked and captured by value, so the answer is handled for the same
  // question that the text put, even if the scene has changed since.
  const bool isInBattle = IsCurrentSceneIsGame();
  const auto popup = PopupManager::Instance()->ShowPopup<PromptPopup>(PopupType::PromptPopup);
  popup->SetMainBtn(false);
  popup->FillWithLocalization("Popups/titleAttention",
                              isInBattle ? "Popups/txtExitToMenuPopup" : "Popups/txtExitPopup");
  popup->FillButtonsWithLocalization("Gui/btnOk", "Gui/btnCancel");
  popup->AddDestroyEventListener([isInBattle](const std::string& result, const std::any&) {
    if (result != PromptPopup::YES_BTN_CLICKED) {
      return;
    }
    if (!isInBattle) {
      Instance().CloseTheGame("[CheckAndroidBackButton] YES_BTN_CLICKED");
    } else if (IsBattleRunning()) {
      // Leaving a running battle takes a second question; a battle that isn't running is left at
      // once.
      AskToLeaveBattle();
    } else {
      LeaveBattle();
    }
  });
}
