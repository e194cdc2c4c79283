#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "battle/core/BattleFwd.h"
#include "network/realtime/battle/BattleEvents.h"
#include "network/realtime/battle/CombatEvents.h"
#include "network/realtime/battle/Responses.h"
#include "network/realtime/battle/StateEvents.h"

class BattleGrenadeUnitThrowingDataBase;
struct BattleUnitShotData;
namespace engine {
class Object;
}

// The bridge between the link to the battle server and the battle: it hands on what the server says, and is the one way
// out for what the battle asks. The senders are true when the link took the operation. Times are milliseconds of the
// battle server.
//
// Until the battle's state has come, changes of the state, new players and the weapons on the map are held back. Nearly
// all else is dropped outside Play.
class BattleNetworkManager : public engine::EventTarget, public std::enable_shared_from_this<BattleNetworkManager> {
 public:
  using OptionalVec3 = std::optional<engine::Vec3>;
  using Trajectory = std::vector<Vexil::Network::Nexar::Battle::DataContract::TrajectoryPointData>;
  using DirectionData = Vexil::Network::Nexar::Battle::DataContract::DirectionData;

  static constexpr int PING_SEND_PERIOD_MSEC = 2000;
  static constexpr int LAG_SEND_PERIOD_MSEC = 5000;

  // Only stores what it is given: Create makes one that listens. An offline battle has no listener.
  BattleNetworkManager(std::shared_ptr<BattleListener> battleListener, const engine::Ref<engine::Object>& gameRoot,
                       const engine::Ref<GameGlobalRoutineHost>& globalRoutineHost);
  template <class T = BattleNetworkManager, class... Args>
  static std::shared_ptr<T> Create(Args&&... args) {
    const std::shared_ptr<T> manager = std::make_shared<T>(std::forward<Args>(args)...);
    static_cast<BattleNetworkManager&>(*manager).Init();
    return manager;
  }

  virtual std::shared_ptr<BattleManager> CreateBattleManager(const std::shared_ptr<RoomSettingsResponse>& room);
  virtual void RequestCurrentGameState();
  // Lets go of the listener; nothing is sent afterwards.
  virtual void Clean();

  // 31 bits; 0 without a listener.
  virtual int GetServerTimestamp() const;
  bool IsLocalPlayer(std::uint8_t actorID) const;
  // The player has asked for something that will take his hands, and has heard neither yes nor no. Switches, reloads
  // and drops don't wait. What is never answered is refused in the end.
  bool AwaitsAnswer() const;

  // ---- the player
  bool SendSpawnRequest(std::int16_t team, std::int16_t kitID);
  // Only in Play. From time to time a move carries the ping or the lag.
  virtual bool SendMove(const engine::Vec3& position, int packedRotation, int timeStamp,
                        std::optional<std::uint8_t> botActorID = {});
  virtual bool SendAnimationState(std::uint8_t state);
  bool SendEnterBaseRequest(int cheatType);
  bool SendPlayerUpdateMode(const engine::Table& modeData, std::optional<int> botActorID = {});

  // ---- weapons and boosters
  // Every eleventh shot carries where the shooter stands.
  virtual bool SendShot(const Shot& shot);
  virtual bool SendSpecialShot(WeaponType weaponType, const OptionalVec3& shotOrigin, const OptionalVec3& rotation,
                               const OptionalVec3& normal, const std::optional<Trajectory>& trajectory);
  bool SendLaunchKnife();
  virtual bool SendSwitchWeapon(std::uint8_t wpnSlotIndexToSelect, int whenSwitchingWasStarted);
  virtual bool SendReloadWeapon(int wpnID, int whenReloadingWasStarted);
  bool SendDropWeapon(std::uint8_t slotIndex, const DirectionData& direction, int whenDropWasStarted);
  bool SendPickDroppedWeapon(std::uint8_t dropID);
  bool SendActivateBooster(std::int16_t boosterID);

  // ---- grenades, killstreaks and battle units. The server counts the slots of grenades from 0.
  virtual bool SendLaunchGrenadeBattleUnit(std::uint8_t grenadeSlotIndex);
  virtual bool SendThrowGrenadeBattleUnit(std::int16_t grenadeID, std::uint8_t grenadeSlotIndex,
                                          const BattleGrenadeUnitThrowingDataBase& data);
  virtual bool SendLaunchKillstreak(std::uint8_t ksIndex);
  virtual bool SendActivateKillstreak(std::uint8_t ksIndex, const OptionalVec3& position, const OptionalVec3& rotation);
  virtual bool SendFinishKillstreak(KillStreakType ksType);
  bool SendBattleUnitMove(std::uint8_t battleUnitID, const OptionalVec3& position, const OptionalVec3& rotation);
  bool SendBattleUnitShot(std::uint8_t battleUnitID, const BattleUnitShotData& shotData);
  virtual bool SendBattleUnitBlow(std::uint8_t battleUnitID, const engine::Vec3& blowPoint,
                                  const std::vector<BattleUnitShotTarget>& blowTargets);
  virtual bool SendBattleUnitSelfDestroying(std::uint8_t battleUnitID);

 protected:
  using LaunchGrenadeBattleUnitResponse = Vexil::Network::Nexar::Battle::Operations::LaunchGrenadeBattleUnitResponse;
  using ThrowGrenadeBattleUnitResponse = Vexil::Network::Nexar::Battle::Operations::ThrowGrenadeBattleUnitResponse;
  using LaunchKillstreakResponse = Vexil::Network::Nexar::Battle::Operations::LaunchKillstreakResponse;
  using ActivateKillstreakResponse = Vexil::Network::Nexar::Battle::Operations::ActivateKillstreakResponse;
  using FinishKillstreakResponse = Vexil::Network::Nexar::Battle::Operations::FinishKillstreakResponse;
  using ActivateBoosterResponse = Vexil::Network::Nexar::Battle::Operations::ActivateBoosterResponse;
  using SwitchWeaponResponse = Vexil::Network::Nexar::Battle::Operations::SwitchWeaponResponse;
  using ReloadWeaponResponse = Vexil::Network::Nexar::Battle::Operations::ReloadWeaponResponse;
  using PickDroppedWeaponResponse = Vexil::Network::Nexar::Battle::Operations::PickDroppedWeaponResponse;
  using ActivateBoosterEvent = Vexil::Network::Nexar::Battle::Event::ActivateBoosterEvent;
  using SwitchWeaponEvent = Vexil::Network::Nexar::Battle::Event::SwitchWeaponEvent;

  // Subscribes to the listener.
  virtual void Init();
  bool IsPlaying() const;

  // What may also concern a bot. They are called in Play only.
  virtual void OnLaunchGrenadeBattleUnitResponse(const LaunchGrenadeBattleUnitResponse& response);
  virtual void OnThrowGrenadeBattleUnitResponse(const ThrowGrenadeBattleUnitResponse& response);
  virtual void OnLaunchKillstreakResponse(const LaunchKillstreakResponse& response);
  virtual void OnActivateKillstreakResponse(const ActivateKillstreakResponse& response);
  virtual void OnFinishKillstreakResponse(const FinishKillstreakResponse& response);
  virtual void OnActivateBoosterResponse(const ActivateBoosterResponse& response);
  virtual void OnSwitchWeaponResponse(const SwitchWeaponResponse& response);
  virtual void OnReloadWeaponResponse(const ReloadWeaponResponse& response);
  virtual void OnPickDroppedWeaponResponse(const PickDroppedWeaponResponse& response);
  virtual void OnActivateBoosterEvent(const ActivateBoosterEvent& event);
  virtual void OnSwitchWeaponEvent(const SwitchWeaponEvent& event);

  engine::Ref<engine::Object> _gameRoot;
  engine::Ref<GameGlobalRoutineHost> _globalRoutineHost;
  std::shared_ptr<BattleManager> _battleMngr;       // none before CreateBattleManager
  std::shared_ptr<BattleListener> _battleListener;  // none after Clean

 private:
  using GameStateEvent = Vexil::Network::Nexar::Battle::Event::GameStateEvent;
  using GameStateRequestEvent = Vexil::Network::Nexar::Battle::Event::GameStateRequestEvent;
  using PlayerDataReadyEvent = Vexil::Network::Nexar::Battle::Event::PlayerDataReadyEvent;
  using DroppedPickedWeaponsStateEvent = Vexil::Network::Nexar::Battle::Event::DroppedPickedWeaponsStateEvent;

  // Both last until Clean. The handler is a lambda or a method of this class.
  template <class... Args, class Handler>
  void Listen(engine::Event<Args...>& event, Handler handler);
  template <class... Args, class Handler>
  void ListenInPlay(engine::Event<Args...>& event, Handler handler);
  void ListenToState(BattleListener& listener);
  void ListenToPlayers(BattleListener& listener);
  void ListenToShots(BattleListener& listener);
  void ListenToWeapons(BattleListener& listener);
  void ListenToEquipment(BattleListener& listener);
  void ListenToAnswers(BattleListener& listener);
  void ListenToBattleUnits(BattleListener& listener);
  void ListenToRounds(BattleListener& listener);

  // Gives back whether it was sent.
  bool Await(bool isSent);
  bool IsEarly() const;
  void OnGameStateRequestEvent(const GameStateRequestEvent& event);
  void OnChangeGameStateEvent(const GameStateEvent& event);
  void OnPlayerDataReadyEvent(const PlayerDataReadyEvent& event);
  void OnActorLeaveRoomEvent(std::uint8_t actorID);
  void LetHeldLeaversGo();
  void OnDroppedPickedWeaponsStateEvent(const DroppedPickedWeaponsStateEvent& event);
  void OnDebugEvent(const Vexil::Network::Nexar::Battle::Event::DebugEvent& event);

  std::vector<std::function<void()>> _unsubscriptions;
  std::vector<GameStateEvent> _heldGameStates;
  std::vector<PlayerDataReadyEvent> _heldPlayers;
  std::vector<std::uint8_t> _heldLeavers;
  std::optional<DroppedPickedWeaponsStateEvent> _heldWeaponsState;

  std::optional<float> _askedAt;  // game time
  // The player changes his weapon before the server has answered, and a refusal names no slot to go back to.
  int _unansweredSwitches = 0;
  std::uint8_t _confirmedSlot = 0;
  int _shotsWithoutPosition = 0;
  int _lastPingSend = 0;
  int _lastLagSend = 0;
};
