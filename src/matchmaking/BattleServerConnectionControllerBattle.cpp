/*
 * Takes a joined room into a running battle and back out of it. LoadRoomAppropriateScene starts
 * the map's scene, OnBattleSceneLoaded builds the network manager and then the battle manager on
 * it, and the ticks drive them until one of the leave methods is called. Those all end in
 * CleanBattleData, which empties _battleManager, _battleNetworkManager and both room pointers. So
 * whatever reads the battle or the room has to run before it, and whatever needs the connection
 * before Disconnect.
 */
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/bots/BattleNetworkManagerAI.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/LastFinishedBattleDataContainer.h"
#include "battle/core/preloading/PreloadingControllersManager.h"
#include "battle/core/score/GameScore.h"
#include "boot/CustomSceneManager.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "foundation/PoolWrapper.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomSettingsRequest.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "matchmaking/ServersErrorsHandler.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/realtime/battle/BattleListener.h"
#include "platform/analytics/Analytic.h"
#include "progression/AchievementManager.h"
#include "social/friends/FriendsTempDateManager.h"

using engine::Log;
using Vexil::Analytic::Analytic;
using LastBattle = LastFinishedBattleDataContainer;

namespace {

std::string NameOf(const std::shared_ptr<Map>& map) {
  // A missing map gives an empty name, so logs and analytics need no null test of their own.
  return map != nullptr ? map->SystemName() : "";
}

}  // namespace

// ---- the start

void BattleServerConnectionController::LoadRoomAppropriateScene() {
  const std::shared_ptr<RoomSettingsResponse> room = _currentResponsedRoom;
  const std::string map = room != nullptr ? NameOf(room->Map()) : "";
  Log::Info("[BATTLE LYFECIRCLE] Load room appropriate scene. " + map);
  // A missing room and a loader that returns false take the same way out. The callback holds a
  // plain this, so the controller has to outlive the loading.
  if (room == nullptr ||
      !_battleSceneLoader.LoadScene(map, room->GameMode(), room->AIMode(),
                                    std::bind_front(&BattleServerConnectionController::OnBattleSceneLoaded, this))) {
    LeaveRoomByError("The room's map is unknown");
  }
}

void BattleServerConnectionController::OnBattleSceneLoaded(const engine::Ref<engine::Object>& gameRoot,
                                                           const engine::Ref<GameGlobalRoutineHost>& host) {
  // Needs _currentResponsedRoom to be still set. That is why CleanBattleData cancels the loader
  // before it drops the room.
  Log::Info("[BATTLE LYFECIRCLE] Battle scene has been loaded. Map=" + NameOf(_currentResponsedRoom->Map()));
  _battleNetworkManager = _currentResponsedRoom->HasClientBots()
                              ? BattleNetworkManager::Create<BattleNetworkManagerAI>(_battleListener, gameRoot, host)
                              : BattleNetworkManager::Create(_battleListener, gameRoot, host);
  // The battle manager is built before the game state is requested, so _battleManager is already
  // set when that request goes out.
  _battleManager = _battleNetworkManager->CreateBattleManager(_currentResponsedRoom);
  _battleNetworkManager->RequestCurrentGameState();
  // The time manager gets a plain pointer that owns nothing. CleanBattleData therefore stops it
  // before it lets go of the network manager.
  BattleServerTimeManager::Instance().StartWork(_battleNetworkManager.get());
  if (IsConnected()) {
    TellBattlePlace(_currentResponsedRoom->RoomID(), _currentServerInfo->HostIPV4Integer());
  } else {  // the message that told it went with the last scene
    ConnectionManager::ErrorsHandler().ShowConnectionLostPopup("The connection was lost while the map loaded");
  }
}

// ---- the ticks. Each holds the battle, which may be left from inside.

void BattleServerConnectionController::OnFrame() {
  if (const std::shared_ptr<BattleManager> battle = _battleManager) {
    battle->CustomUpdate();
  }
}

void BattleServerConnectionController::OnPhysicsStep() {
  // The listener comes first. If its update ends the battle, _battleManager is null by the time it
  // is copied below, and the physics step is skipped.
  if (_battleListener != nullptr) {
    _battleListener->Update();
  }
  if (const std::shared_ptr<BattleManager> battle = _battleManager) {
    battle->CustomFixedUpdate();
  }
}

void BattleServerConnectionController::OnAfterFrame() {
  if (const std::shared_ptr<BattleManager> battle = _battleManager) {
    battle->CustomLateUpdate();
  }
}

void BattleServerConnectionController::PrepareEndOfBattleByTimeoutData() {
  // The score is tested as well as the battle, for either may be missing; then nothing is applied.
  if (_battleManager != nullptr && _battleManager->GameScore() != nullptr) {
    _battleManager->GameScore()->ApplyServerBattleResultsData();
  }
}

void BattleServerConnectionController::ProcessEnterBaseRequest(int cheatType) {
  if (_battleManager != nullptr) {
    _battleManager->ProcessEnterBaseRequest(cheatType);
  }
}

// ---- leaving

void BattleServerConnectionController::LeaveRoomByTimeout() {
  Log::Error("[BattleServerConnectionController.LeaveRoomByTimeout]");
  // The results are read here because LeaveBattle drops _battleManager. Without a local player
  // there is no team to store, so that case counts as no battle.
  if (const BattleManager* battle = _battleManager.get(); battle != nullptr && battle->LocalPlayer()) {
    LastBattle::UpdateData(battle->GameMode(), battle->GameScore(), battle->AllReceivedRewards(),
                           static_cast<BattleTeam>(battle->LocalPlayer()->Team()), battle->RoomSettings());
  } else {
    LastBattle::UpdateData(nullptr, nullptr, {}, BattleTeam::None, nullptr);  // or an older battle would be shown
  }
  // With this reason LeaveBattle reports the map as ended and not as left.
  LeaveBattle(BattleLeaveReasonType::EndOfBattle);
}

void BattleServerConnectionController::LeaveRoomByUser() {
  Log::Error("[BattleServerConnectionController.LeaveRoomByUser]");
  LeaveBattle(BattleLeaveReasonType::LeaveByUser);
  // Raised last, so whoever listens finds the battle and the rooms already dropped and the
  // disconnection already requested.
  OnBattleLeftByUserEvent();
}

void BattleServerConnectionController::LeaveRoomFromWaitingForAnotherPlayersStucking() {
  Log::Error("[BattleServerConnectionController.LeaveRoomFromWaitingForAnotherPlayersStucking]");
  if (Configuration::AllowSwitchGameLogicServerOnStucking()) {
    ConnectionManager::GMNetworkManager().SwitchServer();
  }
  LeaveBattle(BattleLeaveReasonType::WaitingForAnotherPlayersStucking);
}

// Unlike LeaveBattle it sends no leave message and reports nothing to analytics. It has to work
// without any room, since LoadRoomAppropriateScene also calls it when there is none.
void BattleServerConnectionController::LeaveRoomByError(const std::string& reason) {
  Log::Error(Format("[BattleServerConnectionController.LeaveRoomByError] reason={0}", reason));
  LastBattle::SetLastBattleLeaveReason(BattleLeaveReasonType::Error);
  AchievementManager::Instance().CollectDoneButUnrewardedAchievements();
  Abandon();
  CustomSceneManager::Instance().LoadScene(SceneNames::UnloadBattle);
}

void BattleServerConnectionController::LeaveRoomBySearchingOrCreatingTimeout() {
  Log::Error("[BattleServerConnectionController.LeaveRoomBySearchingOrCreatingTimeout]");
  LastBattle::SetLastBattleLeaveReason(BattleLeaveReasonType::RoomSearchingOrCreatingTimeout);
  // Sent before Abandon, because that disconnects and the message needs the connection.
  SendLeaveToBattleServer();
  Abandon();
  CustomSceneManager::Instance().LoadScene(SceneNames::UnloadBattle);
}

// Keeps the connection and loads no scene, so the caller decides what comes next.
void BattleServerConnectionController::LeaveRoomWithoutDisconnecting() {
  LastBattle::SetLastBattleLeaveReason(BattleLeaveReasonType::LeaveRoomWithoutDisconnecting);
  CleanBattleData();
  SendLeaveToBattleServer();
}

void BattleServerConnectionController::Abandon() {
  CleanBattleData();
  Disconnect();
}

// The order matters: analytics reads the rooms and the battle manager, so it comes before
// CleanBattleData, and the leave message needs the connection, so it comes before Disconnect.
void BattleServerConnectionController::LeaveBattle(BattleLeaveReasonType reason) {
  LastBattle::SetLastBattleLeaveReason(reason);
  ReportRoomDataToAnalytic(reason != BattleLeaveReasonType::EndOfBattle);
  AchievementManager::Instance().CollectDoneButUnrewardedAchievements();
  FriendsTempDateManager::Instance().LastBattle.Store();
  CleanBattleData();
  CustomSceneManager::Instance().LoadScene(SceneNames::UnloadBattle);
  SendLeaveToBattleServer();
  Disconnect();
}

void BattleServerConnectionController::ReportRoomDataToAnalytic(bool hasUserLeft) const {
  const auto report = [&](const std::shared_ptr<Map>& map, GameModeType mode) {
    // Minus one means there was no battle manager, as when the player leaves while the scene is
    // loading. Zero would mean a battle without others.
    const int others = _battleManager != nullptr ? _battleManager->ThirdLookPlayersCount() : -1;
    hasUserLeft ? Analytic::MapLeaved(NameOf(map), mode, others) : Analytic::MapEnded(NameOf(map), mode);
  };
  // The request is preferred. JoinSquad stores none, so a squad member is reported by the server's
  // answer. With neither, nothing is reported.
  if (_currentRequestedRoom != nullptr) {
    report(_currentRequestedRoom->Map, _currentRequestedRoom->GameMode);
  } else if (_currentResponsedRoom != nullptr) {
    report(_currentResponsedRoom->Map(), _currentResponsedRoom->GameMode());
  }
}

// A part that fails to clean itself must not keep the player in the battle.
void BattleServerConnectionController::CleanBattleData() {
  _battleSceneLoader.Cancel();
  if (BattleServerTimeManager::HasInstance()) {
    BattleServerTimeManager::Instance().StopWork();
  }
  // The member is emptied before Clean runs, so a second call from inside Clean finds null and
  // doesn't clean twice. The local pointer lasts to the end of the method, which keeps the network
  // manager alive while the battle cleans itself.
  const std::shared_ptr<BattleNetworkManager> network = std::exchange(_battleNetworkManager, nullptr);
  if (network != nullptr) {
    engine::Guarded([&] { network->Clean(); });
  }
  if (const std::shared_ptr<BattleManager> battle = std::exchange(_battleManager, nullptr)) {
    engine::Guarded([&] { battle->Clean(); });
  }
  if (!engine::App::IsQuitting()) {
    PreloadingControllersManager::Instance().CleanUp();
  }
  if (PoolWrapper::HasInstance()) {
    PoolWrapper::Instance().CleanByGroup(GroupKey::ThirdLookWeapon);
  }
  // From here on CurrentRoomState gives None.
  _currentRequestedRoom = nullptr;
  _currentResponsedRoom = nullptr;
  // What the battle has counted for the quests is kept on this device alone.
  engine::Settings::Save();
  // Comes after the pointers above have been let go, so that what they held can be reclaimed too.
  engine::App::ReclaimMemory();
  Log::Info("[BATTLE LYFECIRCLE] (BattleServerConnectionController) All battle data has been cleaned!");
}

void BattleServerConnectionController::SendLeaveToBattleServer() {
  Log::Info("[BattleServerConnectionController.SendLeaveToBattleServer()]");
  _battleListener->SendLeaveRoom();
}
