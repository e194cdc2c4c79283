/*
 * Extends the battle's network manager in both directions for bots. Outgoing, each Send overload
 * takes the values of one action plus the bot's number and returns whether it could be handed to
 * the listener. Incoming, the overridden handlers split answers and events between the base class
 * and the bot manager. The using lines are needed because an overload declared here would
 * otherwise hide the base versions of the same name. A new bot request therefore needs its using
 * line, its overload and usually a handler for the answer.
 */
#pragma once

#include "battle/core/BattleNetworkManager.h"

namespace BattlePlayerAI {
// Only declared, since a pointer to it is enough here. The manager's header declares this class in
// the same way, which keeps the two from including each other.
class BattleManagerAI;
}

// The link of a room with bots. It also sends in the names of the bots that this client runs, and tells the answers for
// them from those for the local player.
class BattleNetworkManagerAI : public BattleNetworkManager {
 public:
  using BattleNetworkManager::BattleNetworkManager;

  // Returns the manager as its base type and also keeps it in _battleMngrAI.
  std::shared_ptr<BattleManager> CreateBattleManager(const std::shared_ptr<RoomSettingsResponse>& room) override;
  void Clean() override;

  // ---- as for the local player, with the bot's actor number last
  using BattleNetworkManager::SendActivateBooster;
  using BattleNetworkManager::SendActivateKillstreak;
  using BattleNetworkManager::SendAnimationState;
  using BattleNetworkManager::SendBattleUnitBlow;
  using BattleNetworkManager::SendBattleUnitSelfDestroying;
  using BattleNetworkManager::SendBattleUnitShot;
  using BattleNetworkManager::SendDropWeapon;
  using BattleNetworkManager::SendFinishKillstreak;
  using BattleNetworkManager::SendLaunchGrenadeBattleUnit;
  using BattleNetworkManager::SendLaunchKillstreak;
  using BattleNetworkManager::SendPickDroppedWeapon;
  using BattleNetworkManager::SendReloadWeapon;
  using BattleNetworkManager::SendShot;
  using BattleNetworkManager::SendSpawnRequest;
  using BattleNetworkManager::SendSpecialShot;
  using BattleNetworkManager::SendSwitchWeapon;
  using BattleNetworkManager::SendThrowGrenadeBattleUnit;

  // The bot's number is an int only here; it is narrowed to a byte for sending, so it must fit
  // one.
  bool SendSpawnRequest(std::int16_t team, std::int16_t kitID, int bot);
  bool SendAnimationState(std::uint8_t state, std::uint8_t bot);

  bool SendShot(const Shot& shot, std::uint8_t bot);
  bool SendSpecialShot(WeaponType weaponType, const OptionalVec3& shotOrigin, const OptionalVec3& rotation,
                       const OptionalVec3& normal, const std::optional<Trajectory>& trajectory, std::uint8_t bot);
  bool SendSwitchWeapon(std::uint8_t wpnSlotIndexToSelect, int whenSwitchingWasStarted, std::uint8_t bot);
  bool SendReloadWeapon(int wpnID, int whenReloadingWasStarted, std::uint8_t bot);
  bool SendDropWeapon(std::uint8_t slotIndex, const DirectionData& direction, int whenDropWasStarted, std::uint8_t bot);
  bool SendPickDroppedWeapon(std::uint8_t dropID, std::uint8_t bot);
  bool SendActivateBooster(std::int16_t boosterID, std::uint8_t bot);

  bool SendLaunchGrenadeBattleUnit(std::uint8_t grenadeSlotIndex, std::uint8_t bot);
  // The bot may be left empty here, unlike in the other overloads.
  bool SendThrowGrenadeBattleUnit(std::int16_t grenadeID, std::uint8_t grenadeSlotIndex,
                                  const BattleGrenadeUnitThrowingDataBase& data, std::optional<std::uint8_t> bot);
  bool SendLaunchKillstreak(std::uint8_t ksIndex, std::uint8_t bot);
  bool SendActivateKillstreak(std::uint8_t ksIndex, const OptionalVec3& position, const OptionalVec3& rotation,
                              std::uint8_t bot);
  bool SendFinishKillstreak(KillStreakType ksType, std::uint8_t bot);
  bool SendBattleUnitShot(std::uint8_t battleUnitID, const BattleUnitShotData& shotData, std::uint8_t bot);
  bool SendBattleUnitBlow(std::uint8_t battleUnitID, const engine::Vec3& blowPoint,
                          const std::vector<BattleUnitShotTarget>& blowTargets, std::uint8_t bot);
  bool SendBattleUnitSelfDestroying(std::uint8_t battleUnitID, std::uint8_t bot);

 protected:
  void Init() override;

  // In the answers the bot's number is optional, and its presence alone decides the path. A new
  // override has to test it before it reads it.
  void OnLaunchGrenadeBattleUnitResponse(const LaunchGrenadeBattleUnitResponse& response) override;
  void OnThrowGrenadeBattleUnitResponse(const ThrowGrenadeBattleUnitResponse& response) override;
  void OnLaunchKillstreakResponse(const LaunchKillstreakResponse& response) override;
  void OnActivateKillstreakResponse(const ActivateKillstreakResponse& response) override;
  void OnFinishKillstreakResponse(const FinishKillstreakResponse& response) override;
  void OnActivateBoosterResponse(const ActivateBoosterResponse& response) override;
  void OnSwitchWeaponResponse(const SwitchWeaponResponse& response) override;
  void OnReloadWeaponResponse(const ReloadWeaponResponse& response) override;
  void OnPickDroppedWeaponResponse(const PickDroppedWeaponResponse& response) override;
  // Events always carry an actor, so these two ask the manager whether it is a bot of this client.
  void OnActivateBoosterEvent(const ActivateBoosterEvent& event) override;
  void OnSwitchWeaponEvent(const SwitchWeaponEvent& event) override;

 private:
  // Not an override: Init hooks it to the listener by hand and Clean unhooks it.
  void OnPassBotEvent(const Vexil::Network::Nexar::Battle::Event::PassBotEvent& event);

  // The same object as the base's _battleMngr, kept in its own type to reach the overloads for
  // bots.
  std::shared_ptr<BattlePlayerAI::BattleManagerAI> _battleMngrAI;
};
