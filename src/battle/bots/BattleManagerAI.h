#pragma once

#include "battle/bots/controllers/BotMotion.h"
#include "battle/core/BattleManager.h"

class BattleNetworkManagerAI;

namespace Battle::Killstreaks {
class BattleKillstreaksManagerAI;
}

namespace BattlePlayerAI {

class BattleAI;

// The battle of a room with bots. To every client a bot is a remote player; the one that owns it also runs it, and
// tells it here what happens.
class BattleManagerAI : public BattleManager {
 public:
  // While it is off the bots stand.
  bool BotUpdateEnabled = true;

  BattleManagerAI(const engine::Ref<engine::Object>& gameRoot, BattleNetworkManagerAI& battleNetMngr,
                  std::shared_ptr<RoomSettingsResponse> roomSettings,
                  const engine::Ref<GameGlobalRoutineHost>& routineHost);
  ~BattleManagerAI() override;

  // None until the game's state has come.
  BattleAI* AI() const { return _battleAI.get(); }
  bool IsMyBot(int actorID) const;
  Battle::Killstreaks::BattleKillstreaksManagerAI& KillstreakMngrAI() const;

  int GetLayerMask(const BattlePlayerRef& player) const override;
  int GetGrenadeLayerMask(const BattlePlayerRef& player) const override;
  // The bots come first, and in every state of the game.
  void CustomUpdate() override;
  void UpdateTargets() override;
  void SetGameState(const GameStateData& gameStateData) override;
  // For a bot the actor is its owner.
  ThirdLookRef InitEnemy(int actorID, const PlayerData& playerData) override;
  void Clean() override;

  void MovePlayer(const MoveEvent& moveData) override;
  void PlayerShot(int actorID, const Shot& shot) override;
  void MakeSpecialShotForThirdLook(std::uint8_t actorID, WeaponType weaponType) override;
  void ProcessIncreaseKillstreakScoresByTimeEvent(std::int16_t scoresToAdd) override;

  // This client has become the bot's owner.
  void PassBot(std::uint8_t actorID, std::uint8_t passedBotActorID);

  // ---- the server's answers for a bot of this client, whose actor number comes last; an unknown one is ignored
  using BattleManager::ActivateBooster;
  using BattleManager::ActivateKillstreak;
  using BattleManager::CancelKillstreakLaunches;
  using BattleManager::FinishKillstreak;
  using BattleManager::HardSwitchWeapon;
  using BattleManager::InterruptReloading;
  using BattleManager::LaunchGrenadeBattleUnit;
  using BattleManager::LaunchKillstreak;
  using BattleManager::PickDroppedWeapon;
  using BattleManager::ReloadWeapon;
  using BattleManager::SwitchWeapon;
  using BattleManager::ThrowGrenadeBattleUnit;

  void ReloadWeapon(bool isSuccessful, int weaponID, std::optional<int> timeWhenReloadingWillBeFinished,
                    Ammo loadedAmmo, Ammo reservedAmmo, std::uint8_t botActorID);
  void SwitchWeapon(std::uint8_t wpnSlotIndex, std::optional<int> timeWhenSwitchingWillBeFinished,
                    const InterruptedReload& interrupted, std::uint8_t botActorID);
  void HardSwitchWeapon(std::uint8_t wpnSlotIndex, const InterruptedReload& interrupted, std::uint8_t botActorID);
  void InterruptReloading(const InterruptedReload& interrupted, std::uint8_t botActorID);
  void PickDroppedWeapon(std::uint8_t dropID, const std::optional<engine::Parameters>& wpnData, Ammo loadedAmmo,
                         Ammo reservedAmmo, std::uint8_t botActorID);
  void ActivateBooster(std::int16_t boosterID, std::uint8_t botActorID);
  void LaunchGrenadeBattleUnit(bool success, std::uint8_t grenadeSlotIndex, std::uint8_t botActorID);
  void ThrowGrenadeBattleUnit(bool success, std::uint8_t grenadeSlotIndex, std::int16_t grenadeUsedCount,
                              std::uint8_t botActorID);
  void LaunchKillstreak(std::uint8_t ksIndex, std::uint8_t botActorID);
  void ActivateKillstreak(std::uint8_t ksIndex, std::optional<int> timeOfFinishingMSec,
                          const std::optional<engine::Bytes>& rewards, std::uint8_t botActorID);
  void CancelKillstreakLaunches(std::uint8_t botActorID);
  void FinishKillstreak(KillStreakType ksType, std::uint8_t botActorID);

 protected:
  void CreateKillstreaksManager() override;
  void PreparePlayerModelsPools(int count) override;
  void CreateBattleUnitsManager() override;

  void SpawnMe(int actorID, const std::optional<SpawnData>& spawnData, bool resurrect) override;
  ThirdLookRef SpawnEnemy(int actorID, const std::optional<SpawnData>& spawnData) override;
  void ShotEnemy(const BattlePlayerRef& shooter, const IShotTarget& target, const engine::Vec3& hitPoint,
                 WeaponType weaponType) override;
  void KillEnemy(bool endGame, const BattlePlayerRef& player, const BattlePlayerRef& killerPlayer,
                 KillerType killerType, const std::optional<engine::Vec3>& shotImpulse, PlayerHitZone hitZone) override;
  void KillMe(bool endGame, const BattlePlayerRef& killerPlayer, KillerType killerType,
              const std::optional<engine::Vec3>& shotImpulse, PlayerHitZone hitZone) override;
  std::shared_ptr<FragKill> KillFrag(const BattlePlayerRef& killer, const BattlePlayerRef& victim,
                                     const KillPlayerEvent& kill) override;
  void AddGotReward(const BattlePlayerRef& player, RewardType rewardType) override;

  void OnBattleUnitMadeBlow(BattleUnitBase& unit, const engine::Vec3& blowPoint,
                            const std::vector<BattleUnitShotTarget>& blowTargets) override;
  void OnBattleUnitSelfDestroying(BattleUnitBase& unit) override;
  void BattleUnitHitThirdPlayer(BattleUnitBase& unit, const BattlePlayerRef& unitOwner,
                                const BattleUnitShotTarget& target, const engine::Vec3& hitPoint,
                                bool playHitSound) override;

 private:
  void InitAI(const GameStateData& gameStateData);
  void OnMotionParametersUpdate(int actorID, const BotMotionParameters& parameters);
  void ForgetPlayer(const BattlePlayerRef& player);
  void UpdateLocalPlayerShield();

  BattleNetworkManagerAI& _battleNetMngrAI;
  std::unique_ptr<BattleAI> _battleAI;
  // Of the remote players: any of them may be a bot that is passed to this client.
  std::map<int, BotMotionParameters> _possibleBotMotionParameters;
};

}  // namespace BattlePlayerAI
