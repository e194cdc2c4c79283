#pragma once

#include <vector>

#include "data/config/GameModeType.h"
#include "engine/core/Object.h"

namespace engine {
class Camera;
}
namespace Battle {
class IBattlePlayer;
}
class FirstLookBattlePlayer;
class GameGlobalRoutineHost;
class IBattlePlayersList;
class SmoothFollow;

// Steers the camera that shows the battle while the local player isn't alive: the overview, a watched player, the
// killer.
class BattleCameraManager {
  using ObjectRef = engine::Ref<engine::Object>;
  using PlayerRef = engine::Ref<Battle::IBattlePlayer>;

 public:
  // The list of players outlives it.
  BattleCameraManager(const engine::Ref<engine::Camera>& camera, const engine::Vec3& areaPosition,
                      const engine::Quat& areaRotation, const engine::Ref<FirstLookBattlePlayer>& localPlayer,
                      GameModeType gameModeType, IBattlePlayersList& playersList,
                      const engine::Ref<GameGlobalRoutineHost>& routineHost);
  BattleCameraManager(const BattleCameraManager&) = delete;
  ~BattleCameraManager() { Clean(); }

  const engine::Ref<engine::Camera>& ActiveCamera() const { return _activeCamera; }
  bool CanSpectate() const { return !_playersForSpectate.empty(); }
  bool IsSpectating() const;
  // Also when he can't be watched any more.
  bool IsSpectatingPlayer(const PlayerRef& player) const;
  // Who of them can be watched: the living ones, in a team mode only mates, and nobody while the local player lives.
  void UpdatePlayerCount(const std::vector<PlayerRef>& players);
  // With nobody to watch, the overview.
  void NextPlayer();
  void PrevPlayer();
  // He leaves the battle: whoever watches him, also as his killer, looks at the next one.
  void LookAwayFrom(const PlayerRef& leaver);

  void AdjustToArea();
  void AdjustToPlayer(const ObjectRef& player);
  void AdjustToPlayerImmidiate(const ObjectRef& player);
  void SetTroughTarget(const ObjectRef& target);
  // The local player's own cameras take over.
  void Deactivate();

  // Looks past the dead local player at the killer for a moment, then follows the killer.
  void KillCamProcess(const ObjectRef& killer);
  // The same, but then follows a living mate.
  void BombKillCamProcess(const ObjectRef& killer);
  // Stops the kill camera.
  void Clean();

 private:
  engine::Routine KillCam(ObjectRef killer, bool thenToTeammate);
  bool IsLivingTeammate(const PlayerRef& player) const;
  ObjectRef TeammateOrSelf() const;
  void Watch(int index);

  engine::Ref<engine::Camera> _activeCamera;
  engine::Ref<SmoothFollow> _follower;
  engine::Vec3 _areaPosition;
  engine::Quat _areaRotation;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  GameModeType _gameModeType;
  IBattlePlayersList& _playersList;
  engine::Ref<GameGlobalRoutineHost> _routineHost;
  std::vector<PlayerRef> _playersForSpectate;
  int _currentSpectatorIndex = 0;
  engine::RoutineHandle _killCam;
};
