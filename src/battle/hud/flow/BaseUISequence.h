#pragma once

#include <any>
#include <memory>
#include <optional>

#include "battle/core/BattleFwd.h"
#include "battle/core/GameStateType.h"
#include "battle/hud/popups/RespawnPopup.h"
#include "network/realtime/battle/KillerType.h"
#include "ui/framework/windows/WindowBase.h"

namespace GameUI {
class BaseBattleTimersManager;
}
namespace GameUI::Battle {
class HUDManager;
}

namespace GameUI::Battle::UISequences {

// Decides which popup a battle shows, and when its HUD. It holds one popup at a time, asks for the spawns, and leaves
// the battle when the result closes.
class BaseUISequence : public engine::EventTarget {
 public:
  // The owner runs the waits.
  BaseUISequence(BattleManager& battleMngr, const engine::Ref<engine::Component>& owner,
                 std::shared_ptr<HUDManager> hudManager);
  ~BaseUISequence() override;

  // Shows the state that the battle is in.
  void Init();
  // Its popup stays, and no longer leads anywhere.
  void Clean();

  virtual int GetSecondsTillCanSpawn() const = 0;
  virtual int GetSecondsTillAutoSpawn() const = 0;
  virtual bool CanSpawn() const = 0;

  // Since Init. While any is open the player has no control.
  int OpenedWindowsCount() const { return _openedWindowsCount; }
  int OpenedPopupsCount() const { return _openedPopupsCount; }

 protected:
  using RespawnState = Popups::RespawnPopup::State;

  virtual BaseBattleTimersManager& Timers() = 0;
  virtual void ProcessPlayState() = 0;
  virtual void OnLocalPlayerKilled(const engine::Ref<engine::Object>& killer, KillerType killerType) = 0;
  // The battle is over or left: no event of the mode may show anything from now on.
  virtual void ForgetGameMode() {}
  virtual void ShowRespawnPopup(RespawnState state);
  virtual PopupType RespawnPopupType() const { return PopupType::RespawnPopup; }
  virtual void SendSpawnRequest() = 0;

  // In place of the one that it holds.
  template <class T>
  engine::Ref<T> ShowComposedPopup(PopupType type) {
    return Compose(type).template Cast<T>();
  }
  void DestroyCurrentComposedPopupIfExist();
  void ShowKillerInfoPopup();
  // The request leaves once the screen is dark.
  void FadeAndSpawn();
  // Nothing that was about to happen does.
  void StopWaiting();
  static void Unfade();
  // All but the messages.
  void HideHUD();
  void TotalyHideHUD();
  void TotalyShowHUD();
  // For logs.
  std::string ClassName() const;

  BattleManager& _battleMngr;

 private:
  engine::Ref<PopupInfo> Compose(PopupType type);
  void ShowBattleResultPopup();
  void ProcessPauseState();
  void StopFollowingBattle();
  engine::Routine RequestSpawn();
  engine::Routine BeginMusic();
  void CountWindows(int change);
  static void CloseScoreTable();

  void OnChangeGameState(GameStateType state);
  void OnSpawn(const BattlePlayerRef& player, bool success);
  void OnKillPlayer(const BattlePlayerRef& killer, const BattlePlayerRef& victim, KillerType killerType,
                    std::optional<std::uint8_t> damageSource);
  void OnDeathFrag(const std::shared_ptr<FragKill>& frag);
  void OnRespawnPopupClosed(const std::string& result, const std::any& data);
  void OnResultPopupClosed(const std::string& result, const std::any& data);
  void OnWindowOpened(const engine::Ref<WindowBase>&) { CountWindows(1); }
  void OnWindowClosed(WindowType, const std::string&) { CountWindows(-1); }
  void OnPopupOpen(PopupInfo&) { ++_openedPopupsCount; }
  void OnPopupClose(PopupInfo&) { _openedPopupsCount = std::max(_openedPopupsCount - 1, 0); }

  engine::Ref<engine::Component> _owner;
  std::shared_ptr<HUDManager> _hudManager;
  engine::Ref<PopupInfo> _currentComposedPopup;
  engine::RoutineHandle _spawning;
  bool _hasFaded = false;
  // Of this life. The score tells of it before the kill, and keeps none by the bomb.
  std::shared_ptr<FragKill> _lastDeath;
  int _openedWindowsCount = 0;
  int _openedPopupsCount = 0;
};

}  // namespace GameUI::Battle::UISequences
