/*
 * Moves one camera between a fixed overview pose, a followed player and a timed kill camera.
 * Following is left to a SmoothFollow on the camera, whose target also tells who is being watched.
 * UpdatePlayerCount fills the list that NextPlayer and PrevPlayer walk through, so it has to run
 * again when players die or change. The kill camera is a routine on an outside host and acts once
 * more after a delay, so it has to be stopped before something else takes the camera for good.
 */
#include "battle/presentation/cameras/BattleCameraManager.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/GameGlobalRoutineHost.h"
#include "battle/core/IBattlePlayersList.h"
#include "battle/presentation/cameras/SmoothFollow.h"
#include "data/config/Configuration.h"
#include "engine/render/Camera.h"

namespace {
constexpr engine::Vec3 FOLLOW_OFFSET{0, 4, 4};
}

BattleCameraManager::BattleCameraManager(const engine::Ref<engine::Camera>& camera, const engine::Vec3& areaPosition,
                                         const engine::Quat& areaRotation,
                                         const engine::Ref<FirstLookBattlePlayer>& localPlayer,
                                         GameModeType gameModeType, IBattlePlayersList& playersList,
                                         const engine::Ref<GameGlobalRoutineHost>& routineHost)
    : _activeCamera(camera),
      _follower(camera->Get<SmoothFollow>()),
      _areaPosition(areaPosition),
      _areaRotation(areaRotation),
      _localPlayer(localPlayer),
      _gameModeType(gameModeType),
      _playersList(playersList),
      _routineHost(routineHost) {
  // The other methods use the follower without a check, so one is added where the camera has none.
  if (!_follower) {
    _follower = camera->Owner().Add<SmoothFollow>();
  }
  _follower->SetEnabled(true);
}

// ---- watching the others

bool BattleCameraManager::IsSpectating() const {
  return _localPlayer->IsDead();
}
bool BattleCameraManager::IsSpectatingPlayer(const PlayerRef& player) const {
  return player && _follower->Target() == &player->Owner();
}
bool BattleCameraManager::IsLivingTeammate(const PlayerRef& player) const {
  return !player->IsLocalPlayer() && !player->IsDead() && player->Team() == _localPlayer->Team();
}

void BattleCameraManager::UpdatePlayerCount(const std::vector<PlayerRef>& players) {
  // Emptied before the check, so CanSpectate is false once this has run for a living local player.
  _playersForSpectate.clear();
  if (!IsSpectating()) {
    return;
  }
  for (const PlayerRef& player : players) {
    // A mode that is neither all against all nor a team mode leaves the list empty.
    if (GameModeTypeUtils::IsAllAgainstAllMode(_gameModeType)
            ? !player->IsDead()
            : GameModeTypeUtils::IsTeamMode(_gameModeType) && IsLivingTeammate(player)) {
      _playersForSpectate.push_back(player);
    }
  }
}

void BattleCameraManager::NextPlayer() {
  Watch(_currentSpectatorIndex + 1);
}
void BattleCameraManager::PrevPlayer() {
  Watch(_currentSpectatorIndex - 1);
}
void BattleCameraManager::LookAwayFrom(const PlayerRef& leaver) {
  if (IsSpectating() && IsSpectatingPlayer(leaver)) {
    // Without this, a kill camera still in its delay would turn back to the leaver after the
    // switch.
    Clean();
    NextPlayer();
  }
}
void BattleCameraManager::Watch(int index) {
  // Players may have gone since the list was filled; their empty references must not be counted or
  // followed.
  std::erase(_playersForSpectate, nullptr);
  const int count = static_cast<int>(_playersForSpectate.size());
  if (count == 0) {
    AdjustToArea();
    return;
  }
  // Adding count keeps a step back from 0 in range: with three players, -1 becomes 2 and 3 becomes
  // 0. The remainder also brings an index from a longer, older list back into range.
  _currentSpectatorIndex = (index + count) % count;
  AdjustToPlayer(_playersForSpectate[_currentSpectatorIndex]->Owner());
}

// ---- placing the camera

void BattleCameraManager::AdjustToArea() {
  // The follower lets go first, or it could pull the camera off the overview pose.
  _follower->Abort();
  _activeCamera->Owner().SetActive(true);
  _activeCamera->Owner().SetPose(_areaPosition, _areaRotation);
}
void BattleCameraManager::AdjustToPlayer(const ObjectRef& player) {
  _activeCamera->Owner().SetActive(true);
  _follower->SetTarget(player, FOLLOW_OFFSET);
}
void BattleCameraManager::AdjustToPlayerImmidiate(const ObjectRef& player) {
  _activeCamera->Owner().SetActive(true);
  _follower->SetTargetImmidiate(player, FOLLOW_OFFSET);
}
void BattleCameraManager::SetTroughTarget(const ObjectRef& target) {
  _follower->SetTroughTarget(target, FOLLOW_OFFSET);
}
void BattleCameraManager::Deactivate() {
  // A kill camera that still runs would switch it on again, over the living player's own view.
  Clean();
  _activeCamera->Owner().SetActive(false);
}

// ---- the kill camera

void BattleCameraManager::KillCamProcess(const ObjectRef& killer) {
  // Stops the previous run, so two kill cameras never compete for the camera.
  Clean();
  _killCam = _routineHost->StartRoutine(KillCam(killer, false));
}
void BattleCameraManager::BombKillCamProcess(const ObjectRef& killer) {
  Clean();
  _killCam = _routineHost->StartRoutine(KillCam(killer, true));
}

// The killer is taken by value because the routine outlives the call that started it; a reference
// parameter could dangle after the wait.
engine::Routine BattleCameraManager::KillCam(ObjectRef killer, bool thenToTeammate) {
  const ObjectRef victim = _localPlayer->Owner();
  AdjustToPlayerImmidiate(killer ? killer : victim);
  // Without a killer, or when the player killed himself, the camera is already on the victim and
  // there is nobody to look past.
  if (killer && killer != victim) {
    SetTroughTarget(victim);
  }
  co_await engine::Seconds(Configuration::SpecCamKillerSwitchDelay());
  // The killer is checked again, as he may have vanished during the wait. The mate is also chosen
  // only now, so he is alive at the switch.
  AdjustToPlayer(thenToTeammate ? TeammateOrSelf() : killer ? killer : victim);
}

BattleCameraManager::ObjectRef BattleCameraManager::TeammateOrSelf() const {
  for (const PlayerRef& player : _playersList.Players()) {
    if (IsLivingTeammate(player)) {
      return player->Owner();
    }
  }
  return _localPlayer->Owner();
}

void BattleCameraManager::Clean() {
  // The destructor comes here too: a routine left running would go on using a destroyed manager.
  if (_routineHost) {
    _routineHost->StopRoutine(_killCam);
  }
}
