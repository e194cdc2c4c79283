#pragma once

#include "battle/core/BattleNetworkManager.h"

namespace Tutorial::Battle {

// Plays the battle server of the training battle: what would be sent has at once the effect that the answer would have.
// Its clock begins with the battle: the device's own count may wrap at any moment, and what waits for a time beyond
// that would never end.
class TutorialBattleNetworkManager : public BattleNetworkManager {
 public:
  TutorialBattleNetworkManager(const engine::Ref<engine::Object>& gameRoot,
                               const engine::Ref<GameGlobalRoutineHost>& routineHost);

  // A TutorialBattleManager.
  std::shared_ptr<BattleManager> CreateBattleManager(const std::shared_ptr<RoomSettingsResponse>& room) override;
  // Afterwards the battle runs, with nobody spawned. Throws when the catalogue lacks a part of the kit.
  void RequestCurrentGameState() override;
  static Vexil::Network::Nexar::Battle::DataContract::CurrentKitDataContract GenerateCurrentKitDataContract();
  int GetServerTimestamp() const override;

  bool SendMove(const engine::Vec3& position, int packedRotation, int timeStamp,
                std::optional<std::uint8_t> botActorID) override;
  bool SendAnimationState(std::uint8_t state) override;

  bool SendShot(const Shot& shot) override;
  bool SendSpecialShot(WeaponType, const OptionalVec3&, const OptionalVec3&, const OptionalVec3&,
                       const std::optional<Trajectory>&) override {
    return false;
  }
  bool SendSwitchWeapon(std::uint8_t wpnSlotIndexToSelect, int whenSwitchingWasStarted) override;
  bool SendReloadWeapon(int wpnID, int whenReloadingWasStarted) override;

  bool SendLaunchGrenadeBattleUnit(std::uint8_t grenadeSlotIndex) override;
  bool SendThrowGrenadeBattleUnit(std::int16_t grenadeID, std::uint8_t grenadeSlotIndex,
                                  const BattleGrenadeUnitThrowingDataBase& data) override;
  bool SendBattleUnitBlow(std::uint8_t battleUnitID, const engine::Vec3& blowPoint,
                          const std::vector<BattleUnitShotTarget>& blowTargets) override;
  bool SendBattleUnitSelfDestroying(std::uint8_t battleUnitID) override;

  bool SendLaunchKillstreak(std::uint8_t ksIndex) override;
  bool SendActivateKillstreak(std::uint8_t ksIndex, const OptionalVec3&, const OptionalVec3&) override;
  bool SendFinishKillstreak(KillStreakType ksType) override;

 protected:
  void Init() override {}

 private:
  std::uint8_t LocalActor() const;

  std::int32_t _startTicks;
  int _battleUnitLastID = 0;
};

}  // namespace Tutorial::Battle
