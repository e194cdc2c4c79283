#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "data/config/GameModeType.h"
#include "data/config/RoomConnectionMode.h"
#include "engine/core/Routine.h"
#include "network/realtime/battle/Codes.h"
#include "platform/analytics/WorkingTime.h"

class BattleServerConnectionController;
class Map;
class ResponseRoom;
namespace engine {
class Scene;
}
namespace GameUI {
class LoadingBattleWindow;
}

namespace RoomConnectionTactics {

// The connection to a battle server, through which all connectors and their helpers work.
BattleServerConnectionController& Connection();

// Carries one request for a battle from the menu into a room that plays, and shows it on the matchmaking screen.
//
// Nobody else holds a connector: from LoadMatchmakingScreen on it keeps itself, until it is disposed of. That also
// happens when another one begins, and when the game goes on to any other scene, so that no late answer finds a
// connector without its screen.
class BaseRoomConnector : public engine::EventTarget, public std::enable_shared_from_this<BaseRoomConnector> {
 public:
  using RoomState = Vexil::Network::Nexar::Battle::RoomState;
  using WorkingTime = ::WorkingTime;

  virtual ~BaseRoomConnector() = default;
  // Ends all its waits and subscriptions. Harmless at any time, also twice.
  virtual void Dispose();

  // False, with a popup, when a kit lacks a weapon.
  static bool CheckEquippedWeapons();
  // All kits share the wear of the type Others. False when none has one.
  static bool CheckEquippedWear();
  static WorkingTime BucketOf(float seconds);
  // Whether the player searches for a battle, which can't go on without that server.
  static bool IsWaitingForGameLogic();

 protected:
  using Action = std::function<void()>;

  // Back to the menu.
  virtual void OnCancelSearchingBtnClickedHandler();
  // Leaves the room first.
  virtual void OnCancelWaitingPlayersBtnClickedHandler();

  // The screen shows its searching view, with the map and the mode when a map is given. The action follows as soon as
  // the link to the game-logic server stands.
  void LoadMatchmakingScreen(RoomConnectionMode mode, std::shared_ptr<Map> map, GameModeType gameMode, Action onReady);
  virtual void OnLoadingBattleSceneLoaded() {}
  // No battle server can be used. The game begins anew, since another log-in may name others.
  void EndWithoutServers();
  const engine::Ref<GameUI::LoadingBattleWindow>& UI() const { return _ui; }
  void ShowRoom(const std::shared_ptr<Map>& map, GameModeType mode) const;
  void ShowRoom(const ResponseRoom& room) const;

  // Follows the state of the joined room, beginning with the present one.
  void WatchRoom();
  void StopWatchingRoom();
  virtual void OnRoomWaitsForPlayers();
  virtual void OnRoomPlays() { LoadBattle(); }
  // Ends the connector, and leaves the message to the handler of server errors.
  virtual void OnDisconnectedFromServerEvent(const std::string& reason, bool isManagedDisconnection);
  // The last step of a connector.
  void LoadBattle();

  // One of each kind runs at a time. The first has no time limit.
  void WaitConnectionToGameLogicServer(Action onConnected);
  void WaitForRoomSearching(float seconds, Action onDone);
  void StopWaitForRoomSearching();
  void StartWorkingTimeCalculation();
  void StopWorkingTimeCalculation() { _workingSince.reset(); }
  void ReportWorkingTimeToAnalytic();

  // Closing it leads to the menu.
  void ShowErrorPopup(const std::string& msg, const std::string& title = "Error!");
  void ShowErrorTerm(const std::string& term);

 private:
  void InitFirstLoadingWindow(engine::Scene& scene, RoomConnectionMode mode);
  void OnSceneChange(const std::string& scene);
  void ProcessRoomState(RoomState state);
  // Comes before the news of the disconnect, and with it the message.
  void OnConnectionErrorEvent(const std::string& reason);
  void ReturnToMenu();
  void Run(engine::RoutineHandle& slot, engine::Routine routine);

  engine::Ref<GameUI::LoadingBattleWindow> _ui;
  engine::RoutineHandle _waitConnectionToGameLogicServerRoutine;
  engine::RoutineHandle _waitForRoomSearchingRoutine;
  std::optional<float> _workingSince;
};

}  // namespace RoomConnectionTactics
