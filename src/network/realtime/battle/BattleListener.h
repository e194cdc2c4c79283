#pragma once

#include <optional>
#include <vector>

#include "engine/math/Vectors.h"
#include "network/realtime/Listener.h"
#include "network/realtime/battle/BattleEvents.h"

enum class KillStreakType : std::uint8_t;
enum class WeaponType : std::uint8_t;
class BattleGrenadeUnitThrowingDataBase;
struct BattleUnitShotData;
struct BattleUnitShotTarget;
namespace Vexil::Network::Nexar::Battle::DataContract {
struct DirectionData;
struct TrajectoryPointData;
}  // namespace Vexil::Network::Nexar::Battle::DataContract

// The link to a battle server. It can go to another one after each disconnect.
//
// The senders are true when the peer took the operation; one that is refused is gone. An operation on behalf of a bot
// names its actor number last. Times are milliseconds of the battle server, rotations are degrees.
class BattleListener : public Vexil::Network::Nexar::Listener, public Vexil::Network::Nexar::Battle::BattleEvents {
  using Position = std::optional<engine::Vec3>;
  using Rotation = std::optional<engine::Vec3>;

 public:
  using Bot = std::optional<std::uint8_t>;
  using OperationCode = Vexil::Network::Nexar::Battle::OperationCode;
  using EventCode = Vexil::Network::Nexar::Battle::EventCode;

  explicit BattleListener(engine::ConnectionProtocol protocol);

  // As the user that is logged in.
  bool Connect(const std::string& ipPort);
  // Only from the disconnected state.
  bool Connect(const std::string& host, const std::string& appName, const engine::Value& authData = {}) override;
  void Disconnect() override;
  // Once in each physics step.
  virtual void Update();

  // Milliseconds there and back.
  int Ping() const { return Peer().RoundTripTime(); }
  // As the last answer of a lobby said; a disconnect doesn't change it.
  bool IsJoinedToLobby() const { return _isJoinedToLobby; }
  void SetIsJoinedToLobby(bool value) { _isJoinedToLobby = value; }
  // The server's last answer to DebugStats.
  const engine::Parameters& DebugStats() const { return _debugStats; }
  // What a shot carries, line by line.
  static std::string DebugShotDictionary(const engine::Parameters& data);

  bool OperationRequest(OperationCode code, const engine::Parameters& parameters = {}, bool reliable = true);

  // ---- lobby, rooms and squads; room properties have the keys of ParameterKey
  bool SendJoinLobby();
  bool OperationServerConfig();
  bool SendCreateRoom(const std::string& user_auth_key, const std::string& serverGameLogicHost,
                      engine::Parameters roomProperties);
  bool SendJoinRoom(const std::string& user_auth_key, std::int16_t ulvl, const std::string& serverGameLogicId,
                    int roomId);
  bool SendLeaveRoom();
  bool SendMakeSquad(const std::string& serverGameLogicHost, int squadId, const std::string& signature,
                     engine::Parameters roomProperties);
  bool SendMakeCustomBattleSquad(const std::string& serverGameLogicHost, int squadId, const std::string& signature,
                                 engine::Parameters roomProperties);
  bool SendSquadJoin(const std::string& serverGameLogicHost, int squadId, std::int16_t ulvl);
  // 0 as team or target is everybody.
  bool SendChatMessage(const std::string& message, std::uint8_t team, std::uint8_t targetActorId);

  // ---- the battle
  bool SendGameState();
  bool SendMove(const engine::Parameters& data, bool reliable);
  bool SendShot(const engine::Parameters& data);
  bool SendAnimationState(std::uint8_t state, int time, Bot botActorId = {});
  bool SendClientCheat(std::uint8_t cheatType);
  // Raises an event at all clients in the room.
  bool SendRequest(EventCode code, const engine::Table& data);
  bool OpRaiseEvent(EventCode code, const engine::Table& data, bool sendReliable);
  bool SendDebugOperation(Vexil::Network::Nexar::Battle::DebugOperationType type,
                          const std::optional<engine::Parameters>& data);

  // ---- weapons and boosters
  bool SendSwitchWeapon(std::uint8_t wpnSlotIndexToSelect, int whenSwitchingWasStarted, Bot botActorID = {});
  bool SendReloadWeapon(int wpnID, int timeWhenReloadingWasStarted, Bot botActorID = {});
  bool SendSpecialShot(
      WeaponType wt, const Position& shotOrigin, const Rotation& rotation, const std::optional<engine::Vec3>& normal,
      const std::optional<std::vector<Vexil::Network::Nexar::Battle::DataContract::TrajectoryPointData>>& trajectory,
      Bot botActorID = {});
  bool SendDropWeapon(std::uint8_t slotIndex, const Vexil::Network::Nexar::Battle::DataContract::DirectionData& wdd,
                      int whenDropWasStarted, Bot botActorID = {});
  bool SendPickDroppedWeapon(std::uint8_t dropID, Bot botActorID = {});
  bool SendActivateBooster(std::int16_t id, Bot botActorId = {});

  // ---- killstreaks, grenades and battle units
  bool SendLaunchKillstreak(std::uint8_t ksIndex, Bot botActorID = {});
  bool SendActivateKillstreak(std::uint8_t ksIndex, const Position& position, const Rotation& rotation,
                              Bot botActorID = {});
  bool SendFinishKillstreak(KillStreakType ksType, Bot botActorID = {});
  // The server counts the slots of grenades from 0.
  bool SendLaunchGrenadeBattleUnit(std::uint8_t grenadeSlotIndex, Bot botActorId = {});
  bool SendThrowGrenadeBattleUnit(std::int16_t grenadeID, std::uint8_t grenadeSlotIndex,
                                  const BattleGrenadeUnitThrowingDataBase& throwingData, Bot botActorId = {});
  bool SendMoveBattleUnit(std::uint8_t battleUnitID, const Position& position, const Rotation& rotation, int timestamp,
                          Bot botActorNr = {});
  bool SendBattleUnitShot(std::uint8_t battleUnitID, const BattleUnitShotData& shotData, Bot botActorID = {});
  bool SendBattleUnitBlow(std::uint8_t battleUnitID, const engine::Vec3& blowPoint,
                          const std::vector<BattleUnitShotTarget>& blowTargets, Bot botActorID = {});
  bool SendBattleUnitSelfDestroying(std::uint8_t battleUnitID, Bot botActorID = {});

  void OnEvent(const engine::EventData& event) override;
  void OnOperationResponse(const engine::OperationResponse& response) override;
  void OnStatusChanged(engine::StatusCode statusCode) override;

 protected:
  // Who the player is.
  static engine::Parameters LogInData();

 private:
  void Answer(const engine::OperationResponse& response);
  void JoinLobby(const engine::OperationResponse& response);
  void CheckRoom(const engine::OperationResponse& response) const;
  void JoinRoom(const engine::OperationResponse& response);
  void MakeSquad(const engine::OperationResponse& response);
  void JoinSquad(const engine::OperationResponse& response);
  void ReportGameLogicError(const engine::OperationResponse& response);
  bool SendSquad(OperationCode code, const std::string& serverGameLogicHost, int squadId, const std::string& signature,
                 engine::Parameters roomProperties);

  std::string _ipPort;
  std::string _appName = "BATTTLE";
  bool _gameRuns = false;
  bool _isJoinedToLobby = false;
  engine::Parameters _debugStats;
};
