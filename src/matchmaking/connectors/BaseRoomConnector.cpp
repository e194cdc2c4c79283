/*
 * Takes a player from the start of a search through the loading screen into a battle, or back to
 * the menu. LoadMatchmakingScreen makes the connector the working one, loads the scene and waits
 * for the game-logic server before it calls the connector's next step. WatchRoom then follows the
 * state of the joined room, and LoadBattle ends the search. Dispose is the common way out: it
 * stops the waits, removes the listeners and gives up the working place. Waits run on the
 * connection manager, so they have to be stopped by hand.
 */
#include "matchmaking/connectors/BaseRoomConnector.h"

#include "boot/CustomSceneManager.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "foundation/Listening.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "matchmaking/ServersErrorsHandler.h"
#include "matchmaking/rooms/ResponseRoom.h"
#include "matchmaking/servers/BattleServersManager.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/realtime/ServerConfigManager.h"
#include "platform/analytics/Analytic.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/menu/LoadingBattleWindow.h"

using engine::Localisation;
using GameUI::LoadingBattleWindow;
using GameUI::PopupManager;
using Vexil::Analytic::Analytic;

namespace RoomConnectionTactics {

namespace {

// Owns the connector in charge, at most one at a time, and keeps it alive between events. Null
// when nobody searches.
std::shared_ptr<BaseRoomConnector> working;

// Looks once a second, so the action may come up to a second after the connection. If it is there
// already, the action runs without a wait.
engine::Routine AfterGameLogicConnects(std::function<void()> action) {
  while (!ConnectionManager::GMNetworkManager().Connected()) {
    co_await engine::Seconds(1);
  }
  action();
}

engine::Routine After(float seconds, std::function<void()> action) {
  co_await engine::Seconds(seconds);
  action();
}

// Only a log-in names them, and it may have named no server of a kind.
bool AreServersKnown() {
  const auto& lists = Vexil::Network::Config::ServerConfigManager::Instance();
  // An open connection counts as a known game-logic server even with an empty list. The battle
  // servers have no such exception: at least one must be listed.
  const bool hasGameLogic =
      ConnectionManager::GMNetworkManager().Connected() || !lists.GetAllGameLogicServers().empty();
  return hasGameLogic && !lists.GetAllBattleServers().empty();
}

void Stop(const engine::RoutineHandle& routine) {
  // Without the manager there is no routine left to stop.
  if (ConnectionManager::HasInstance()) {
    ConnectionManager::Instance().StopRoutine(routine);
  }
}

}  // namespace

BattleServerConnectionController& Connection() {
  return ConnectionManager::BattleServerConnectionController();
}

void BaseRoomConnector::Dispose() {
  Stop(_waitForRoomSearchingRoutine);
  Stop(_waitConnectionToGameLogicServerRoutine);
  StopWorkingTimeCalculation();
  // A connector that isn't in charge stops its own waits and timing, but must not touch the
  // listeners and servers of the one that is. A second Dispose also ends here, since the first has
  // cleared the working place, so nested calls do no harm.
  if (working.get() != this) {
    return;
  }
  // Its own code may still be running: it goes with the next frame.
  engine::PostToMainThread([self = std::exchange(working, nullptr)] {});
  CustomSceneManager::Instance().OnSceneChange.Remove(this, &BaseRoomConnector::OnSceneChange);
  ConnectionManager::BattleServersManager().Dispose();
  StopWatchingRoom();
}

// ---- kits

bool BaseRoomConnector::CheckEquippedWeapons() {
  // The result is ignored on purpose: a kit without wear doesn't keep anybody from a battle, one
  // without weapons does.
  CheckEquippedWear();
  const UserKitsController& kits = *LocalUser::KitsCtrl();
  // Slots count from 1, and the first null kit ends the check. Empty kits are passed over: with
  // slot 1 complete, slot 2 empty and slot 3 short of a weapon, the message names slot 3.
  for (int slot = 1; slot <= kits.KitsCount() && kits[slot] != nullptr; ++slot) {
    if (!kits[slot]->IsEmpty() && !kits[slot]->WeaponSlot().AreAllWeaponEquipped()) {
      const std::string text = Localisation::Translate("Popups/txtHaveNoEquippedWpnMsgDesc");
      PopupManager::Instance()->ShowErrorPopup()->FilltWithText(
          Localisation::Translate("Popups/txtHaveNoEquippedWpnMsgTitle"),
          engine::ReplaceAll(text, "{[SLOT]}", std::to_string(slot)), false);
      return false;
    }
  }
  return true;
}

// Gives kits without an item of type Others the first one found in another kit. Collecting comes
// before dressing, because a bare kit may stand before the first dressed one: if slots 1 and 4 are
// bare, 2 has A and 3 has B, then 1 and 4 get A and 3 keeps B. False means that no kit had one to
// share.
bool BaseRoomConnector::CheckEquippedWear() {
  const UserKitsController& kits = *LocalUser::KitsCtrl();
  std::shared_ptr<Wear> shared;
  std::vector<std::shared_ptr<UserKit>> without;
  for (int slot = 1; slot <= kits.KitsCount(); ++slot) {
    if (const std::shared_ptr<UserKit> kit = kits[slot]; kit != nullptr && !kit->IsEmpty()) {
      const std::shared_ptr<Wear> wear = kit->View()[JexWearType::Others];
      if (wear == nullptr) {
        without.push_back(kit);
      } else if (shared == nullptr) {
        shared = wear;
      }
    }
  }
  if (shared == nullptr) {
    return false;
  }
  for (const std::shared_ptr<UserKit>& kit : without) {
    kit->View().Dress(shared);
  }
  return true;
}

// ---- the screen

void BaseRoomConnector::LoadMatchmakingScreen(RoomConnectionMode mode, std::shared_ptr<Map> map, GameModeType gameMode,
                                              Action onReady) {
  // The old connector must go before the new one takes its place: Dispose compares itself with the
  // working one, and afterwards it would leave its listeners behind.
  if (working != nullptr && working.get() != this) {
    working->Dispose();
  }
  working = shared_from_this();
  CustomSceneManager& scenes = CustomSceneManager::Instance();
  SetListening(true, scenes.OnSceneChange, this, &BaseRoomConnector::OnSceneChange);
  scenes.LoadScene(SceneNames::LoadingBattle, [=, this, self = weak_from_this()](engine::Scene& scene) {
    // The search may have been cancelled or replaced while the scene loaded. The weak pointer
    // shows that before anything of this object is used.
    if (working != nullptr && working == self.lock()) {
      InitFirstLoadingWindow(scene, mode);
      if (map != nullptr) {
        ShowRoom(map, gameMode);
      }
      _ui->OnSearchingForRoom();
      OnLoadingBattleSceneLoaded();
      // Without known servers the wait below could go on for ever, so the search ends instead.
      if (AreServersKnown()) {
        return WaitConnectionToGameLogicServer(onReady);
      }
      EndWithoutServers();
    }
  });
}

void BaseRoomConnector::EndWithoutServers() {
  // Before the popup, because the errors handler may hold its popups back while a connector works.
  Dispose();
  ConnectionManager::ErrorsHandler().ShowOnAllServersRefreshingFailedPopup();
}

void BaseRoomConnector::InitFirstLoadingWindow(engine::Scene& scene, RoomConnectionMode mode) {
  _ui = nullptr;
  for (const engine::Ref<engine::Object>& root : scene.Roots()) {
    // The first window found under the roots wins. The scene must contain one, as it is used right
    // after the loop without a check.
    _ui = _ui ? _ui : root->GetInDescendants<LoadingBattleWindow>();
  }
  // The buttons hold the connector: they are the way out also after it has given up.
  _ui->Init(mode, std::bind_front(&BaseRoomConnector::OnCancelSearchingBtnClickedHandler, shared_from_this()),
            std::bind_front(&BaseRoomConnector::OnCancelWaitingPlayersBtnClickedHandler, shared_from_this()));
}

void BaseRoomConnector::OnSceneChange(const std::string& scene) {
  // The arrival at the loading scene is part of the search; another scene means that the search is
  // over.
  if (scene != SceneNames::LoadingBattle) {
    Dispose();
  }
}

void BaseRoomConnector::ShowRoom(const std::shared_ptr<Map>& map, GameModeType mode) const {
  // A room's map may be missing from the catalogue, so a null pointer can be passed on here.
  _ui->FillMapInfo(map.get(), mode);
}

void BaseRoomConnector::ShowRoom(const ResponseRoom& room) const {
  ShowRoom(MapList::GetMap(room.MapSystemName()), room.GameMode());
}

void BaseRoomConnector::OnCancelSearchingBtnClickedHandler() {
  ReturnToMenu();
}

void BaseRoomConnector::OnCancelWaitingPlayersBtnClickedHandler() {
  // The listeners go first, so the events of leaving the room don't come back to this connector.
  Dispose();
  Connection().LeaveRoomBySearchingOrCreatingTimeout();
}

void BaseRoomConnector::ReturnToMenu() {
  Dispose();
  Connection().Abandon();
  CustomSceneManager::Instance().LoadScene(SceneNames::Menu);
}

void BaseRoomConnector::ShowErrorTerm(const std::string& term) {
  ShowErrorPopup(Localisation::Translate(term), Localisation::Translate("Errors/defaultTitle"));
}

void BaseRoomConnector::ShowErrorPopup(const std::string& msg, const std::string& title) {
  const auto popup = PopupManager::Instance()->ShowErrorPopup();
  popup->FilltWithText(title, msg, false);
  popup->DisableForceUpperCaseModifying();
  // The listener shares ownership, so the connector lives until the popup closes even if it has
  // been disposed of meanwhile.
  popup->AddDestroyEventListener([self = shared_from_this()](const std::string&, const std::any&) {
    if (self->_ui) {  // else the scene has changed already, and that closed the popup
      self->ReturnToMenu();
    }
  });
}

// ---- in the room

void BaseRoomConnector::WatchRoom() {
  // Lets this be called again without adding the listeners twice.
  StopWatchingRoom();
  Connection().OnRoomStateChangedEvent.Add(this, &BaseRoomConnector::ProcessRoomState);
  Connection().OnDisconnectedFromServerEvent.Add(this, &BaseRoomConnector::OnDisconnectedFromServerEvent);
  Connection().OnConnectionErrorEvent.Add(this, &BaseRoomConnector::OnConnectionErrorEvent);
  // The lambda can't be compared like a method, so it is registered under an empty name;
  // StopWatchingRoom removes it by the same name.
  Connection().OnGameLogicServerErrorEvent.Add(this, "", [this](auto...) { Dispose(); });
  // It has to hear of an error after this connector, which keeps it silent until then.
  ConnectionManager::ErrorsHandler().SubscribeToBattleServerConnectionCtrlEvents();
  // The room may have reached its state before the listeners were added, and that event won't come
  // again.
  ProcessRoomState(Connection().CurrentRoomState());
}

void BaseRoomConnector::StopWatchingRoom() {
  Connection().OnRoomStateChangedEvent.Remove(this, &BaseRoomConnector::ProcessRoomState);
  Connection().OnDisconnectedFromServerEvent.Remove(this, &BaseRoomConnector::OnDisconnectedFromServerEvent);
  Connection().OnConnectionErrorEvent.Remove(this, &BaseRoomConnector::OnConnectionErrorEvent);
  Connection().OnGameLogicServerErrorEvent.Remove(this, "");
}

void BaseRoomConnector::ProcessRoomState(RoomState state) {
  const std::shared_ptr<RoomSettingsResponse> room = Connection().CurrentResponsedRoom();
  // A state without room settings has nothing to show or to start yet.
  if (room == nullptr) {
    return;
  }
  ShowRoom(room->Map(), room->GameMode());
  if (state == RoomState::Play) {
    OnRoomPlays();
  } else if (state == RoomState::WaitingPlayer) {
    OnRoomWaitsForPlayers();
  }
}

void BaseRoomConnector::OnRoomWaitsForPlayers() {
  _ui->OnWaitingForPlayers();
}

// Both kinds of disconnection end the search without a message from here; the errors handler,
// which hears of them next, decides what to tell.
void BaseRoomConnector::OnDisconnectedFromServerEvent(const std::string&, bool) {
  Dispose();
}

void BaseRoomConnector::OnConnectionErrorEvent(const std::string& reason) {
  OnDisconnectedFromServerEvent(reason, false);
}

void BaseRoomConnector::LoadBattle() {
  // Has to come before Dispose, which stops the time calculation. The object itself stays usable
  // after Dispose until the next frame, so the window can still be told.
  ReportWorkingTimeToAnalytic();
  Dispose();
  _ui->OnBattleMapLoading();
  Connection().LoadRoomAppropriateScene();
}

// ---- waits. They run on an object that outlives the scenes.

void BaseRoomConnector::Run(engine::RoutineHandle& slot, engine::Routine routine) {
  // A slot holds one wait: a new one cancels the old, whose action then doesn't run.
  Stop(slot);
  const engine::RoutineHandle started = ConnectionManager::Instance().StartRoutine(std::move(routine));
  if (started) {  // one that ended at once may have started its successor
    slot = started;
  }
}

void BaseRoomConnector::WaitConnectionToGameLogicServer(Action onConnected) {
  Run(_waitConnectionToGameLogicServerRoutine, AfterGameLogicConnects(std::move(onConnected)));
}

// The errors handler asks this to learn whether a player is stuck in a search that needs the
// game-logic server.
bool BaseRoomConnector::IsWaitingForGameLogic() {
  return working != nullptr && working->_waitConnectionToGameLogicServerRoutine;
}

void BaseRoomConnector::WaitForRoomSearching(float seconds, Action onDone) {
  Run(_waitForRoomSearchingRoutine, After(seconds, std::move(onDone)));
}

void BaseRoomConnector::StopWaitForRoomSearching() {
  Stop(_waitForRoomSearchingRoutine);
}

void BaseRoomConnector::StartWorkingTimeCalculation() {
  _workingSince = engine::Time::Now();
}

void BaseRoomConnector::ReportWorkingTimeToAnalytic() {
  // Taking the start time out makes a second report do nothing until the calculation is started
  // again.
  if (const std::optional<float> since = std::exchange(_workingSince, std::nullopt)) {
    // The time is cut to whole seconds, so 0.9 becomes 0, falls into None and isn't sent.
    if (const WorkingTime bucket = BucketOf(std::floor(engine::Time::Now() - *since)); bucket != WorkingTime::None) {
      Analytic::MatchMakingWorkingTime(bucket);
    }
  }
}

WorkingTime BaseRoomConnector::BucketOf(float seconds) {
  using enum ::WorkingTime;
  if (seconds <= 0) {
    return None;
  }
  // The numeric value of a bucket is its upper bound in seconds, so the list must stay in rising
  // order. A time equal to a bound belongs to the next bucket.
  for (const WorkingTime bucket : {Less15Sec, Less30Sec, Less45Sec, Less60Sec}) {
    if (seconds < static_cast<float>(bucket)) {
      return bucket;
    }
  }
  return More60Sec;
}

}  // namespace RoomConnectionTactics
