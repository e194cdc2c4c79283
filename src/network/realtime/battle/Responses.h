/*
 * Typed answers to battle and room operations. Each struct is filled once, by its explicit
 * constructor, from the engine's response or its parameters, and ToText gives a readable form of
 * it. Plain fields start at a default such as 0 or false, so such a value doesn't show whether the
 * server sent it. An optional field keeps that difference and has to be tested before it is read.
 * The answers that can report a refusal carry a success flag; those for rooms and squads have none
 * and stand for a success already established.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/catalogue/ItemTypes.h"
#include "engine/realtime/Messages.h"
#include "network/realtime/battle/Codes.h"
#include "network/realtime/battle/ShotTarget.h"
#include "network/realtime/battle/WireTypes.h"

// The battle server's answers. One that refuses an operation of a battle is logged, and has only what it needs to tell
// which operation it was. BotActorNr and BotActorID name the bot for which this client asked. Times are milliseconds of
// the battle server.
namespace Vexil::Network::Nexar::Battle::Operations {

struct ActivateBoosterResponse {
  explicit ActivateBoosterResponse(const engine::OperationResponse& response);

  // Look at this before the other fields: a BoosterId of 0 can be just the default.
  bool IsSuccessful = false;
  std::int16_t BoosterId = 0;
  // Empty means that no count came, which is not the same as a count of 0.
  std::optional<std::int16_t> BoosterUsedCount;
  std::optional<std::uint8_t> BotActorNr;

  std::string ToText() const;
};

struct ActivateKillstreakResponse {
  explicit ActivateKillstreakResponse(const engine::OperationResponse& response);

  bool IsSuccessful = false;
  std::uint8_t KillstreakSlotIndex = 0;
  std::optional<int> TimeOfFinishing;
  // Test whether it has a value, not whether it is nonzero: 0 fits in the byte as well.
  std::optional<std::uint8_t> BotActorID;
  std::optional<engine::Bytes> Rewards;  // of the player, as RewardType

  std::string ToText() const;
};

// Keeps why it was refused, and doesn't log it.
struct LaunchKillstreakResponse {
  explicit LaunchKillstreakResponse(const engine::OperationResponse& response);

  bool IsSuccessful = false;
  std::int16_t ResponseReturnCode = 0;
  std::string DebugMessage;
  std::uint8_t KillstreakSlotIndex = 0;
  std::optional<std::uint8_t> BotActorID;

  std::string ToText() const;
};

struct FinishKillstreakResponse {
  explicit FinishKillstreakResponse(const engine::OperationResponse& response);

  bool IsSuccessful = false;
  KillStreakType KillstreakType = KillStreakType::None;
  std::optional<std::uint8_t> BotActorID;

  std::string ToText() const;
};

struct LaunchGrenadeBattleUnitResponse {
  explicit LaunchGrenadeBattleUnitResponse(const engine::OperationResponse& response);

  bool IsSuccessful = false;
  // Add one to get the client's slot: 0 here is slot 1, and 2 is slot 3.
  std::uint8_t GrenadeSlotIndex = 0;  // the server counts from 0, the client's slots from 1
  std::optional<std::uint8_t> BotActorNr;

  std::string ToText() const;
};

struct ThrowGrenadeBattleUnitResponse {
  explicit ThrowGrenadeBattleUnitResponse(const engine::OperationResponse& response);

  bool IsSuccessful = false;
  std::int16_t GrenadeID = 0;
  std::uint8_t GrenadeSlotIndex = 0;
  std::int16_t GrenadeUsedCount = 0;  // of this kind, by the player
  std::optional<std::uint8_t> BotActorNr;

  std::string ToText() const;
};

struct SwitchWeaponResponse {
  explicit SwitchWeaponResponse(const engine::OperationResponse& response);

  bool IsSuccessful = false;
  std::uint8_t WpnSlotIndexToSelect = 0;
  std::optional<int> WpnIDToRevert;
  std::optional<int> WhenSwitchingWillFinish;
  std::optional<std::uint8_t> BotActorID;
  std::optional<WeaponAmmoData> InterruptedReloadingWpnData;

  std::string ToText() const;
};

struct ReloadWeaponResponse {
  explicit ReloadWeaponResponse(const engine::OperationResponse& response);

  bool IsSuccessful = false;
  int WeaponID = 0;
  // An int of milliseconds ends at 2,147,483,647, a little under 25 days on the server's clock.
  std::optional<int> TimeWhenReloadingWillBeFinished;
  // An empty optional is no news about the ammo, while 0 is an empty magazine. Reading it with a
  // fallback of 0 would mix up the two.
  std::optional<std::int16_t> LoadedAmmo;
  std::optional<std::int16_t> ReservedAmmo;
  std::optional<std::uint8_t> BotActorID;

  std::string ToText() const;
};

struct DropWeaponResponse {
  explicit DropWeaponResponse(const engine::OperationResponse& response);

  bool IsSuccessful = false;
  std::optional<std::uint8_t> BotActorID;
  // Left as raw parameters, so whoever uses it has to look up the keys and check the types.
  std::optional<engine::Parameters> DropData;

  std::string ToText() const;
};

struct PickDroppedWeaponResponse {
  explicit PickDroppedWeaponResponse(const engine::OperationResponse& response);

  bool IsSuccessful = false;
  std::optional<std::uint8_t> BotActorID;
  std::uint8_t DropID = 0;
  std::optional<engine::Parameters> PickedWeaponData;
  std::optional<std::int16_t> LoadedAmmo;
  std::optional<std::int16_t> ReservedAmmo;

  std::string ToText() const;
};

struct BattleUnitBlowResponse {
  explicit BattleUnitBlowResponse(const engine::OperationResponse& response);

  bool IsSuccessful = false;
  std::uint8_t UnitID = 0;
  engine::Vec3 HitPoint;  // the centre
  // No list and a list without hits are different states, so check the optional before going
  // through the targets.
  std::optional<std::vector<BattleUnitShotTarget>> ShotTargets;
  std::optional<int> NextTimeToBlow;
  std::optional<std::uint8_t> BotActorNr;

  std::string ToText() const;
};

struct JoinLobbyResponse {
  explicit JoinLobbyResponse(const engine::OperationResponse& response);

  bool Available = false;

  std::string ToText() const;
};

// To CreateRoom and JoinRoom, when they succeed.
struct JoinRoomResponse {
  // Takes bare parameters, which carry no return code here, so the caller must have checked for
  // success before building it.
  explicit JoinRoomResponse(const engine::Parameters& parameters);

  int ActorNr = 0;  // of this client
  std::optional<engine::Table> CurrentGameProperties;
  ::Vexil::Network::Nexar::Battle::RoomState RoomState = Battle::RoomState::None;

  std::string ToText() const;
};

// To MakeSquad and MakeCustomBattleSquad, when they succeed.
struct SquadOperationResponse {
  explicit SquadOperationResponse(const engine::OperationResponse& response);

  // Without a success flag beside it, 0 must not be taken as the sign of a refusal.
  int BattleSquadID = 0;
  std::optional<engine::Table> Data;

  std::string ToText() const;
};

// When it succeeds.
struct JoinSquadResponse {
  explicit JoinSquadResponse(const engine::OperationResponse& response);

  int SquadId = 0;
  // Both levels need a test: the outer optional is empty without a list, an inner one for an entry
  // without parameters. A list of three with a gap in the middle still has size 3.
  std::optional<std::vector<std::optional<engine::Parameters>>> Players;

  std::string ToText() const;
};

}  // namespace Vexil::Network::Nexar::Battle::Operations
