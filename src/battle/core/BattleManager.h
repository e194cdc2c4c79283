#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "battle/core/IBattleEventsManager.h"
#include "battle/core/IBattlePlayersLayersManager.h"
#include "battle/core/IBattlePlayersList.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/core/score/GameScore.h"
#include "battle/units/CopterWaypoint.h"
#include "engine/core/OrderedMap.h"
#include "network/realtime/battle/BattleUnitType.h"
#include "network/realtime/battle/ShotTarget.h"
#include "network/realtime/battle/StateEvents.h"

class Spline;
struct BattleUnitsCreationData;
struct BattleUnitShotData;
struct NetworkTransformData;
namespace engine {
class AudioSource;
}
namespace GameLogic::Reward {
struct RewardData;
}
namespace GameUI::Battle {
class InGameConsumableItemsManager;
}

// The client's side of one battle: it mirrors what the battle server runs. The network manager tells it what the server
// says, and its owner ticks it. Times are milliseconds of the battle server.
//
// Made, given the game's state, ready to play; it runs while the state is Play, ends with Pause, and is cleaned.
class BattleManager : public engine::EventTarget,
                      public IBattlePlayersList,
                      public IBattlePlayersLayersManager,
                      public IBattleEventsManager {
 public:
  using ThirdLookRef = engine::Ref<ThirdLookBattlePlayer>;
  using ThirdLookPlayerMap = engine::OrderedMap<int, ThirdLookRef>;
  using RewardType = GameLogic::Reward::RewardType;
  using GameStateData = Vexil::Network::Nexar::Battle::DataContract::GameStateRequestDataContract;
  using PlayerData = Vexil::Network::Nexar::Battle::DataContract::PlayerDataDataContract;
  using SpawnData = Vexil::Network::Nexar::Battle::DataContract::SpawnDataDataContract;
  using ScoreData = Vexil::Network::Nexar::Battle::DataContract::ScoreDataDataContract;
  using PlayersScores = Vexil::Network::Nexar::Battle::DataContract::PlayersScoresDataContract;
  using TeamScores = Vexil::Network::Nexar::Battle::DataContract::TeamScoresDataContract;
  using BattleUnitData = Vexil::Network::Nexar::Battle::DataContract::BattleUnitDataContract;
  using KillPlayerEvent = Vexil::Network::Nexar::Battle::Event::KillPlayerEvent;
  using MoveEvent = Vexil::Network::Nexar::Battle::Event::MoveEvent;
  using Ammo = std::optional<std::int16_t>;
  using InterruptedReload = std::optional<WeaponAmmoData>;

  engine::Event<> OnBattleIsReadyToPlayEvent;

  // Only stores what it is given: Create makes one that works.
  BattleManager(const engine::Ref<engine::Object>& gameRoot, const engine::Ref<BattleNetworkManager>& battleNetMngr,
                std::shared_ptr<RoomSettingsResponse> roomSettings,
                const engine::Ref<GameGlobalRoutineHost>& routineHost);
  template <class T = BattleManager, class... Args>
  static std::shared_ptr<T> Create(Args&&... args) {
    const std::shared_ptr<T> battle = std::make_shared<T>(std::forward<Args>(args)...);
    static_cast<BattleManager&>(*battle).Initialize();
    return battle;
  }

  // ---- what it is made of
  const std::shared_ptr<RoomSettingsResponse>& RoomSettings() const { return _roomSettings; }
  const engine::Ref<engine::Object>& GameRoot() const { return _gameRoot; }
  const std::shared_ptr<BaseGameMode>& GameMode() const { return _gameMode; }
  const std::shared_ptr<GameUI::Battle::InGameConsumableItemsManager>& ConsumableItemsManager() const {
    return _consumableItemsManager;
  }
  const std::shared_ptr<LocalPlayerPickWeaponRequestController>& LocalPlayerPickWeaponRequestManager() const {
    return _pickWeaponRequests;
  }
  const std::shared_ptr<Battle::Killstreaks::BattleKillstreaksManager>& KillstreakMngr() const {
    return _killstreakMngr;
  }
  const std::shared_ptr<DroppedWeaponController>& DroppedWpnCtrl() const { return _droppedWpnCtrl; }
  const std::shared_ptr<Battle::PlayerVisibilityManager>& PlayerVisibilityManager() const { return _visibilityManager; }
  const std::shared_ptr<::MapWeaponController>& MapWeaponController() const { return _mapWeaponController; }

  // These are none until the game's state has come.
  const engine::Ref<FirstLookBattlePlayer>& LocalPlayer() const { return _localPlayer; }
  const std::shared_ptr<::GameScore>& GameScore() const { return _gameScore; }
  const std::shared_ptr<::BattleUnitsManager>& BattleUnitsManager() const { return _battleUnitsManager; }
  const std::shared_ptr<BattleCameraManager>& BattleCameraController() const { return _battleCamera; }

  // Everybody is in his place, and the HUD stands.
  bool IsInit() const { return _isInit; }
  GameStateType GameState() const { return _gameMode != nullptr ? _gameMode->GameState() : GameStateType::None; }
  // Those of the local user, in their order.
  const std::vector<RewardType>& AllReceivedRewards() const { return _allReceivedRewards; }

  // ---- players
  const ThirdLookPlayerMap& ThirdLookPlayers() const { return _thirdLookPlayers; }
  // None for an unknown number, and for the local player's.
  ThirdLookRef FindThirdLookPlayer(int actorID) const;
  bool IsLocalActor(int actorID) const;
  std::vector<BattlePlayerRef> Players() const override;
  BattlePlayerRef GetPlayer(std::uint8_t actorID) const override;
  bool ContainsThirdLookPlayer(std::uint8_t actorID) const override { return _thirdLookPlayers.contains(actorID); }
  int ThirdLookPlayersCount() const override { return static_cast<int>(_thirdLookPlayers.size()); }
  int GetLayerMask(const BattlePlayerRef& player) const override;
  int GetGrenadeLayerMask(const BattlePlayerRef& player) const override;
  // Tells the aim assist anew who the enemies are.
  virtual void UpdateTargets();

  // ---- the owner's ticks: each frame, each physics step, after each frame. They rest outside Play.
  virtual void CustomUpdate();
  void CustomFixedUpdate();
  void CustomLateUpdate();

  // ---- from the first state to the end
  // Builds the battle that a joining client finds.
  virtual void SetGameState(const GameStateData& gameStateData);
  // None, and logged, when he can't be made.
  virtual ThirdLookRef InitEnemy(int actorID, const PlayerData& playerData);
  virtual void OnBattleIsReadyToPlay();
  // The scores are the final ones, and come with Pause.
  void ProcessChangeGameState(GameStateType gameState, std::int64_t startTime,
                              const std::optional<PlayersScores>& playerScores = {},
                              const std::optional<TeamScores>& teamScores = {});
  // With isInit the players are also added to the score.
  void UpdateScore(const ScoreData& scoreData, bool isInit);
  void LeaveEnemy(int actorID);
  // Gives back all that it took. It isn't used afterwards.
  virtual void Clean();

  // ---- spawns
  // False when it wasn't sent, as while the models are still loading.
  bool SendSpawnRequest();
  void SpawnPlayer(int actorID, const std::optional<SpawnData>& spawnData);
  void ResetPlayersScores();
  void ResetTeamsScores();
  void SwapLocalPlayerTeamForBombMode();
  // Tells the server that the living player walked into a base.
  void ProcessEnterBaseRequest(int cheatType);

  // ---- moves, shots and kills
  virtual void MovePlayer(const MoveEvent& moveData);
  void ProcessAnimationEvent(std::uint8_t actorID, std::uint8_t animationState, int timeStamp);
  virtual void UpdatePlayerEnergy(std::uint8_t actorID, std::optional<int> health, std::optional<int> maxHealth,
                                  std::optional<int> armor, std::optional<int> maxArmor);
  // A shot that the server has confirmed, also one of the local player.
  virtual void PlayerShot(int actorID, const Shot& shot);
  void PlayerImpact(std::uint8_t targetActorID, ImpactType type, std::int16_t healthDamage, std::int16_t energyDamage,
                    std::uint8_t value);
  void LaunchKnife(int launcherID);
  void KillPlayer(const KillPlayerEvent& kill);
  virtual void ProcessIncreaseKillstreakScoresByTimeEvent(std::int16_t scoresToAdd);
  // The last domination or revenge among a killer's rewards decides.
  static FragKill::FragType DefineFragType(const std::optional<engine::Bytes>& killTypes);

  // ---- the local player's weapons
  virtual void SwitchWeapon(std::uint8_t wpnSlotIndex, std::optional<int> timeWhenSwitchingWillBeFinished,
                            const InterruptedReload& interruptedReloadingWpnData);
  // At once, without an animation.
  virtual void HardSwitchWeapon(std::uint8_t wpnSlotIndex, const InterruptedReload& interruptedReloadingWpnData);
  void InterruptReloading(const InterruptedReload& interruptedReloadingWpnData);
  void ReloadWeapon(bool isSuccessful, int weaponID, std::optional<int> timeWhenReloadingWillBeFinished,
                    Ammo loadedAmmo, Ammo reservedAmmo);
  void MakeSpecialShot(WeaponType weaponType);
  void DropWeapon(const engine::Parameters& wpnData);
  // Without the weapon's data the drop only leaves the map.
  void PickDroppedWeapon(std::uint8_t dropID, const std::optional<engine::Parameters>& wpnData, Ammo loadedAmmo,
                         Ammo reservedAmmo);
  // A weapon that the mode hands out.
  void PickWeapon(const engine::Parameters& wpnData, Ammo loadedAmmo, Ammo reservedAmmo,
                  std::optional<int> whenPickingWillFinish);

  // ---- the weapons of remote players; an unknown one is ignored
  void SwitchingWeaponByThirdPerson(std::uint8_t actorID, std::uint8_t wpnSlotIndexToSelect,
                                    std::optional<int> whenSwitchingWillFinish);
  void ReloadWeaponByThirdPerson(std::uint8_t actorID);
  virtual void MakeSpecialShotForThirdLook(std::uint8_t actorID, WeaponType weaponType);
  void DropWeaponForThirdLook(std::uint8_t actorID, const engine::Parameters& wpnData);
  void PickDroppedWeaponForThirdLook(std::uint8_t actorID, std::uint8_t dropID,
                                     const std::optional<engine::Parameters>& wpnData);
  void PickWeaponForThirdLook(std::uint8_t actorID, const engine::Parameters& wpnData, Ammo loadedAmmo,
                              Ammo reservedAmmo, std::optional<int> whenPickingWillFinish);
  // What everybody had picked up before this client joined: for each actor number, the tables of his weapons.
  void ProcessPlayersPickedWeapons(const std::optional<engine::Parameters>& data);

  // ---- boosters, grenades and killstreaks. The server counts the slots of grenades from 0.
  void ActivateBooster(std::int16_t boosterID, std::int16_t boosterUsedCount);
  bool ActivateBoosterForThirdLook(std::uint8_t actorID);
  void LaunchGrenadeBattleUnit(bool success, std::uint8_t grenadeSlotIndex);
  void ThrowGrenadeBattleUnit(bool success, std::uint8_t grenadeSlotIndex, std::int16_t grenadeUsedCount);
  void LaunchGrenadeBattleUnitByThirdPerson(std::uint8_t actorID, std::uint8_t grenadeSlotIndex);
  void LaunchKillstreak(std::uint8_t ksIndex);
  void ActivateKillstreak(std::uint8_t ksIndex, std::optional<int> timeOfFinishingMSec,
                          const std::optional<engine::Bytes>& rewards);
  // The server has refused the activation.
  void CancelKillstreakLaunches();
  void FinishKillstreak(KillStreakType ksType);
  void LaunchKillstreakByThirdPerson(std::uint8_t actorID, std::uint8_t ksIndex);
  void ActivateKillstreakByThirdPerson(std::uint8_t actorID, std::uint8_t ksIndex,
                                       std::optional<int> timeOfFinishingMSec);
  void FinishKillstreakByThirdPerson(std::uint8_t actorID, KillStreakType ksType);

  // ---- battle units
  void AddBattleUnit(std::uint8_t ownerActorID, const BattleUnitData& buData);
  void DestroyBattleUnit(std::uint8_t unitID, DestroyReason reason);
  void RemoveBattleUnit(std::uint8_t unitID);
  void ProcessBattleUnitMovement(std::uint8_t unitID, const NetworkTransformData& transform);
  void ProcessBattleUnitShotTarget(std::uint8_t unitID, const std::optional<BattleUnitShotTarget>& shotTarget,
                                   const BattleUnitShotData& shotData);
  virtual void ProcessBattleUnitBlowTargets(std::uint8_t unitID,
                                            const std::optional<std::vector<BattleUnitShotTarget>>& targets,
                                            const engine::Vec3& blowPos, std::optional<int> nextTimeToBlow);

  // ---- nothing in the game calls these
  const engine::Ref<GameGlobalRoutineHost>& RoutineHost() const { return _routineHost; }
  const engine::Ref<Spline>& CurrentHelicopterWaypoints() const { return _helicopterWay; }
  const engine::Ref<Spline>& CurrentHelicopterLoopedWaypoints() const { return _helicopterLoop; }
  const std::vector<CopterWaypoint>& CopterWaypoints() const { return _copterWaypoints; }
  const std::vector<CopterWaypoint>& CopterLoopedWaypoints() const { return _copterLoopedWaypoints; }
  void DispatchOnLocalPlayerHitEnemy() const { OnLocalPlayerHitEnemy(); }

 protected:
  // ---- steps of making it, which a constructor couldn't leave to a subclass
  virtual void Initialize();
  virtual void CreateKillstreaksManager();
  virtual void Prepare();
  void CreateGameMode(::GameModeType mode);
  virtual void PreparePlayerModelsPools(int count);

  virtual void InitPlayers(const GameStateData& gameStateData);
  // The body for a new remote player.
  virtual ThirdLookRef GetThirdLookPlayer(int actorID);
  virtual void MoveAllPlayerObjectsToPool();

  // No data is a refusal.
  virtual void SpawnMe(int actorID, const std::optional<SpawnData>& spawnData, bool resurrect);
  // None when it failed.
  virtual ThirdLookRef SpawnEnemy(int actorID, const std::optional<SpawnData>& spawnData);

  virtual void ShotEnemy(const BattlePlayerRef& shooter, const IShotTarget& target, const engine::Vec3& hitPoint,
                         WeaponType weaponType);
  // With endGame the player is only hidden. There may be no killer.
  virtual void KillEnemy(bool endGame, const BattlePlayerRef& player, const BattlePlayerRef& killerPlayer,
                         KillerType killerType, const std::optional<engine::Vec3>& shotImpulse, PlayerHitZone hitZone);
  virtual void KillMe(bool endGame, const BattlePlayerRef& killerPlayer, KillerType killerType,
                      const std::optional<engine::Vec3>& shotImpulse, PlayerHitZone hitZone);
  // Makes the frag of a kill, credits its rewards and puts it into the feed.
  virtual std::shared_ptr<FragKill> KillFrag(const BattlePlayerRef& killer, const BattlePlayerRef& victim,
                                             const KillPlayerEvent& kill);
  virtual void AddGotReward(const BattlePlayerRef& player, RewardType rewardType);
  void AddGotRewardArray(const BattlePlayerRef& player, const std::optional<engine::Bytes>& rewards);
  // What each code is worth; those that the server doesn't reward are left out.
  static std::vector<GameLogic::Reward::RewardData> ParseToRewards(const std::optional<engine::Bytes>& killTypes);

  std::shared_ptr<BattleWeapon> CreateBattleWeaponForPicking(const engine::Parameters& wpnData, Ammo loadedAmmo,
                                                             Ammo reservedAmmo);
  void InvokeOnPlayerUsedBooster(const BattlePlayerRef& player, const std::shared_ptr<BattleBooster>& booster,
                                 std::optional<std::int16_t> boosterUsedCount) const {
    OnPlayerUsedBooster(player, booster, boosterUsedCount);
  }
  // Only the local player and his friends are heard.
  void PlayLaunchGrenadeSoundEffect(const BattlePlayerRef& player, const BattleGrenade& grenade) const;

  // ---- battle units; the four that begin with On are called by those that this client drives
  virtual void CreateBattleUnitsManager();
  // The helicopters' ways and those four, for a factory of units.
  BattleUnitsCreationData UnitsCreationData();
  void OnBattleUnitChangedPositionOrRotation(BattleUnitBase& unit, const std::optional<engine::Vec3>& position,
                                             const std::optional<engine::Vec3>& rotation);
  void OnBattleUnitMadeShot(BattleUnitBase& unit, const BattleUnitShotData& shotData);
  virtual void OnBattleUnitMadeBlow(BattleUnitBase& unit, const engine::Vec3& blowPoint,
                                    const std::vector<BattleUnitShotTarget>& blowTargets);
  virtual void OnBattleUnitSelfDestroying(BattleUnitBase& unit);
  virtual void BattleUnitHitThirdPlayer(BattleUnitBase& unit, const BattlePlayerRef& unitOwner,
                                        const BattleUnitShotTarget& target, const engine::Vec3& hitPoint,
                                        bool playHitSound);

  engine::Ref<BattleNetworkManager> _battleNetMngr;
  std::shared_ptr<BaseGameMode> _gameMode;
  std::shared_ptr<::GameScore> _gameScore;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  std::shared_ptr<Battle::Killstreaks::BattleKillstreaksManager> _killstreakMngr;
  std::shared_ptr<::BattleUnitsManager> _battleUnitsManager;
  bool _isInit = false;

 private:
  bool IsRunning() const { return _isInit && GameState() == GameStateType::Play; }
  bool IsBombRoom() const;

  void InitCopterData(const std::optional<engine::Parameters>& copterData);
  void InitLocalPlayer(const GameStateData& gameStateData);
  engine::Ref<FirstLookBattlePlayer> GetFirstLookPlayer() const;
  void InitScore(const ScoreData& scoreData);
  void InitCamera();
  void InitSpawnedPlayers(const ScoreData& scoreData);
  void InitBattleUnits(const std::optional<std::vector<engine::Parameters>>& battleUnitsData);
  void UpdatePlayerScore(int actorID, const engine::Table& row, bool isInit);
  static PlayerIdentity IdentityOf(const Battle::IBattlePlayer& player);
  // False, and logged, when the score has no such team.
  bool IsScoredTeam(int team) const;
  void MarkSpawnedInScore(const Battle::IBattlePlayer& player);
  // The camera of a dead player learns whom it can follow.
  void UpdateSpectatedPlayers();
  // That of the camera which shows the map.
  engine::Ref<engine::AudioSource> AreaSource() const;

  void EndGame(const std::optional<PlayersScores>& playerScores, const std::optional<TeamScores>& teamScores);
  void KillAllPlayers(bool endGame);
  void SetEndGameScore(const std::optional<PlayersScores>& playerScores, const std::optional<TeamScores>& teamScores);
  void ReplaceLocalTeamPointsWithPointsFromServer(BattleTeam team, const std::optional<TeamScores>& teamScores);
  void PlayResultSound() const;

  void ShotMe(const BattlePlayerRef& shooter, const IShotTarget& target, const engine::Vec3& hitPoint,
              WeaponType weaponType);
  void ShotBattleUnit(const engine::Ref<Battle::BaseCombatUnit>& shooter, const IShotTarget& target);
  // The sound and the effect of a hit on the local player.
  void ShowHitOnMe(const IShotTarget& target, const engine::Vec3& hitPoint) const;
  // Shows the hit on a remote player and takes it off his health. False when there is nobody, or no damage.
  bool HitThirdLookPlayer(const BattlePlayerRef& shooter, const IShotTarget& target, const engine::Vec3& hitPoint,
                          bool playHitSound);
  static void VibrateOnBlast();
  // The marks of who dominates whom, between the local player and the others.
  void KillGameScore(const BattlePlayerRef& killer, const BattlePlayerRef& victim, FragKill::FragType fragType);
  static std::optional<engine::Bytes> RewardsOfLocalUser(const FragKill& frag, const KillPlayerEvent& kill,
                                                         bool assistantIsLocal);

  // With its own ammunition unless both counts are given. None, and logged, for a type that can't be made.
  std::shared_ptr<BattleWeapon> CreateWeapon(const engine::Parameters& wpnData, Ammo loadedAmmo = {},
                                             Ammo reservedAmmo = {});

  void BattleUnitHitTarget(BattleUnitBase& unit, const BattlePlayerRef& unitOwner, const BattleUnitShotTarget& target,
                           const engine::Vec3& hitPoint, bool playHitSound);
  void BattleUnitHitLocalPlayer(BattleUnitBase& unit, const BattlePlayerRef& unitOwner,
                                const BattleUnitShotTarget& target, const engine::Vec3& hitPoint);

  engine::Ref<engine::Object> _gameRoot;
  engine::Ref<GameGlobalRoutineHost> _routineHost;
  std::shared_ptr<RoomSettingsResponse> _roomSettings;
  ThirdLookPlayerMap _thirdLookPlayers;
  std::vector<RewardType> _allReceivedRewards;

  std::vector<CopterWaypoint> _copterWaypoints;
  std::vector<CopterWaypoint> _copterLoopedWaypoints;
  engine::Ref<Spline> _helicopterWay;
  engine::Ref<Spline> _helicopterLoop;

  std::shared_ptr<GameUI::Battle::InGameConsumableItemsManager> _consumableItemsManager;
  std::shared_ptr<LocalPlayerPickWeaponRequestController> _pickWeaponRequests;
  std::shared_ptr<DroppedWeaponController> _droppedWpnCtrl;
  std::shared_ptr<Battle::PlayerVisibilityManager> _visibilityManager;
  std::shared_ptr<::MapWeaponController> _mapWeaponController;
  std::shared_ptr<BattleCameraManager> _battleCamera;
  std::shared_ptr<Battle::CombatUnitsInfoView::CombatUnitsInfoPanelsManager> _infoPanelsMngr;
};
