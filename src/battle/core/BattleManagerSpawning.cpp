/*
 * Brings players into the battle and keeps them moving: it asks the server for a spawn, carries
 * out the spawns that arrive, resets scores and passes moves and animation states to the
 * interpolators of the other players. SendSpawnRequest only asks; the local player appears when
 * SpawnPlayer is called with his data. Each spawn ends in OnSpawnPlayer, with false if it failed.
 * Moves for an unknown actor are ignored.
 */
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/core/movement/Lagometer.h"
#include "battle/core/movement/NetworkPlayerInterpolator.h"
#include "battle/core/preloading/PreloadingControllersManager.h"
#include "battle/presentation/cameras/BattleCameraManager.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/weapons/aim/PlayerVisibilityManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/SoundManager.h"

using engine::Log;

bool BattleManager::SendSpawnRequest() {
  if (!PreloadingControllersManager::Instance().LocalPlayerPreloadingCtrl().IsAllNecessaryItemsIsLoaded()) {
    Log::Info("Need resources is not ready yet, skip spawn");
    return false;
  }
  // The game mode is asked first, and if it refuses nothing is sent. True therefore needs loaded
  // items, the mode's consent and a successful send.
  return _gameMode->CanSendSpawnRequest() &&
         _battleNetMngr->SendSpawnRequest(_localPlayer->Team(), _localPlayer->SelectedKitSlot());
}

void BattleManager::SpawnPlayer(int actorID, const std::optional<SpawnData>& spawnData) {
  if (IsLocalActor(actorID)) {
    SpawnMe(actorID, spawnData, false);
  } else {
    SpawnEnemy(actorID, spawnData);
  }
  // Runs after failed spawns as well.
  UpdateTargets();
}

void BattleManager::SpawnMe(int, const std::optional<SpawnData>& spawnData, bool) {
  if (!spawnData || spawnData->ErrorData) {
    Log::Error(spawnData ? Format("Spawn Me Data contains ErrorData: {0}", spawnData->ErrorData)
                         : "[BattleManager] SpawnMe() Server Spawn Rejected!");
    OnSpawnPlayer(_localPlayer, false);
    return;
  }
  // If Guarded reports failure, the method stops here: the score and the colliders stay as they
  // were, and the battle camera is not deactivated.
  if (!engine::Guarded([&] { _localPlayer->Spawn(*spawnData, _gameMode->GetDefaultWeaponIndex()); })) {
    OnSpawnPlayer(_localPlayer, false);
    return;
  }
  MarkSpawnedInScore(*_localPlayer);
  // Colliders depend on who is an enemy of the local player, so they are set up after his own
  // spawn has settled his team.
  for (const auto& [actor, player] : _thirdLookPlayers) {  // he may have changed sides since they spawned
    player->SetupCollider(_gameMode->IsEnemyForLocalPlayer(player));
  }
  _visibilityManager->Reset();
  OnSpawnPlayer(_localPlayer, true);
  _battleCamera->Deactivate();
  SoundManager::Instance().PlayEventFromConfig(_localPlayer->Audio(), BattleSoundEventType::Revival);
}

BattleManager::ThirdLookRef BattleManager::SpawnEnemy(int actorID, const std::optional<SpawnData>& spawnData) {
  const ThirdLookRef player = FindThirdLookPlayer(actorID);
  if (!spawnData) {
    Log::Error(Format("[BattleManager] SpawnEnemy() No spawn data for actorID: {0}", actorID));
  } else if (spawnData->ErrorData) {
    Log::Error(Format("Spawn Data contains ErrorData: {0}", spawnData->ErrorData));
  } else if (!player) {
    Log::Error("Cant find player to spawn! ErrorData: ");
  } else {
    player->Spawn(*spawnData, _gameMode->GetDefaultWeaponIndex());
    MarkSpawnedInScore(*player);
    UpdateSpectatedPlayers();
    OnSpawnPlayer(player, true);
    return player;
  }
  // The three failures above end here and report a null player. Listeners have to test the flag
  // before using him, whereas a failed local spawn does pass the local player.
  OnSpawnPlayer(nullptr, false);
  return nullptr;
}

void BattleManager::MarkSpawnedInScore(const Battle::IBattlePlayer& player) {
  // A player whose team is not scored spawns normally but is not entered in the score.
  if (IsScoredTeam(player.Team())) {
    _gameScore->OnPlayerSpawned(IdentityOf(player));
  }
}

// ---- between rounds

void BattleManager::ResetPlayersScores() {
  _localPlayer->BattleKillstreakCtrl()->ResetKillstreakScores();
  _gameScore->ResetPlayersScores();
  // AddGotReward only appends to this list, so without clearing it the rewards would run on past
  // the reset.
  _allReceivedRewards.clear();
}

void BattleManager::ResetTeamsScores() {
  _gameScore->ResetTeamsScores();
}

void BattleManager::SwapLocalPlayerTeamForBombMode() {
  if (IsBombRoom()) {
    // His team itself changes with his next spawn.
    const BattleTeam team = ScoreTeam::GetOpositeTeamColor(_localPlayer->Team());
    // View and processor must get the same team. As the player's own team is not changed here, a
    // second call before his spawn gives the same side again and does not swap back.
    _localPlayer->InitModeView(team);
    _localPlayer->InitModeProcessor(team);
  }
}

// ---- moves

void BattleManager::ProcessEnterBaseRequest(int cheatType) {
  // Nothing is sent while there is no local player yet or he is dead.
  if (_localPlayer && !_localPlayer->IsDead()) {
    _battleNetMngr->SendEnterBaseRequest(cheatType);
  }
}

void BattleManager::MovePlayer(const MoveEvent& moveData) {
  const ThirdLookRef player = FindThirdLookPlayer(moveData.ActorNr);
  if (!player) {
    return;
  }
  const int sinceLastMove = player->Interpolator()->PushMoveData(moveData);
  // The ping is optional. It is stored before the report below, which thus gets the new value, or
  // the last known one if this move brought none.
  if (moveData.Ping) {
    _gameScore->UpdatePlayerPing(player->UserID(), *moveData.Ping);
    player->SetPing(*moveData.Ping);
  }
  Lagometer::Report(sinceLastMove, player->Ping());
}

void BattleManager::ProcessAnimationEvent(std::uint8_t actorID, std::uint8_t animationState, int timeStamp) {
  if (const ThirdLookRef player = FindThirdLookPlayer(actorID)) {
    // The state goes in with its time stamp to the same interpolator that receives the moves.
    player->Interpolator()->ReceiveAnimationState(animationState, timeStamp);
  }
}
