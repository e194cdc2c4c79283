#pragma once

#include <optional>
#include <string>
#include <vector>

#include "network/realtime/AIDataContract.h"
#include "network/realtime/battle/BattleUnitType.h"
#include "network/realtime/battle/ScoreRecords.h"
#include "network/realtime/battle/ShotForceSettings.h"
#include "network/realtime/battle/WireTypes.h"

// How the battle server describes a battle. Each record is read from one table of a message; a key that must be there
// and isn't, or a value of another type, throws. The offline tutorial makes them empty and fills them itself.
namespace Vexil::Network::Nexar::Battle::DataContract {

namespace Config {

// How a player moves.
struct MotorSettingDataContract {
  MotorSettingDataContract() = default;
  explicit MotorSettingDataContract(const engine::Table& table);

  float Speed = 0;
  float CrouchSpeed = 0;
  float RunSpeed = 0;
  float StrafeCoefficient = 0;
  float Jump = 0;
  float JumpSpread = 0;
  int Stunning = 0;
  float Acceleration = 0;
  float Decceration = 0;
  float AirAccelerationCoefficient = 0;
  std::optional<float> SprintSpeed;

  std::string ToText() const;
};

struct ShotAssistConfigDataContract {
  ShotAssistConfigDataContract() = default;
  explicit ShotAssistConfigDataContract(const engine::Table& table);
  explicit ShotAssistConfigDataContract(const engine::Parameters& table);

  float MaxAngle = 0;
  float MinAngle = 0;
  float MinPower = 0;
  float MaxPower = 0;
  float MinDistance = 0;
  float LowAngle = 0;
  float ZoomPower = 0;

  std::string ToText() const;
};

}  // namespace Config

// Tables of items by their place in the kit.
using KitItems = engine::Dictionary<std::int32_t, engine::Table>;

// What a player carries. The speeds replace those of the movement settings.
struct CurrentKitDataContract {
  CurrentKitDataContract() = default;
  explicit CurrentKitDataContract(const engine::Table& table);

  std::optional<KitItems> Grenades;
  std::optional<KitItems> Weapons;
  std::optional<KitItems> Boosters;
  std::optional<engine::Parameters> UserKillstreaksData;
  std::optional<KitItems> Wears;
  std::optional<float> Speed;
  std::optional<float> CrouchSpeed;
  std::optional<float> RunSpeed;
  std::optional<float> SprintSpeed;

  std::string ToText() const;
};

// A player's battle profile.
struct PlayerInfoDataContract {
  PlayerInfoDataContract() = default;
  explicit PlayerInfoDataContract(const engine::Table& table);

  int Health = 0;
  int Energy = 0;  // armour
  std::int16_t Team = 0;
  int ClanId = 0;
  std::string ClanTag;
  int CardId = 0;
  int FlagId = 0;
  int Medal1 = 0;
  int Medal2 = 0;
  int LogoId = 0;
  int League = 0;
  int Level = 0;
  CurrentKitDataContract CurrentKit;
  std::optional<ShotForceSettings> ShotForce;
  std::optional<KitItems> UserKitsAll;
  std::optional<engine::Dictionary<std::uint8_t, engine::Table>> Enhancers;
  Config::MotorSettingDataContract MotorSettingDC;

  std::string ToText() const;
};

// One player in the room.
struct PlayerDataDataContract {
  PlayerDataDataContract() = default;
  explicit PlayerDataDataContract(const engine::Table& table) { FromHashtable(table); }
  void FromHashtable(const engine::Table& table);

  std::optional<PlayerInfoDataContract> ActorInfo;
  int AuthID = 0;  // the user id
  std::string UserName;
  int League = 0;
  int RewardLeague = 0;  // whose reward table applies in this battle
  std::optional<bool> BotData;
  std::optional<std::uint8_t> BotActorNr;

  std::string ToText() const;
};

// A player enters the battle, or comes back to life.
struct SpawnDataDataContract {
  SpawnDataDataContract() = default;
  explicit SpawnDataDataContract(const engine::Table& table);

  std::optional<std::int16_t> Team;
  std::optional<int> Health;
  std::optional<int> Energy;  // armour
  std::optional<engine::Table> Transform;
  std::optional<CurrentKitDataContract> UserKits;
  std::optional<int> BotActorNr;
  std::optional<std::string> ErrorData;  // any text, also an empty one, says that the spawn failed

  std::string ToText() const;
};

// A grenade, turret, helicopter, rocket or radio car.
struct BattleUnitDataContract {
  BattleUnitDataContract() = default;
  explicit BattleUnitDataContract(const engine::Parameters& table);
  // None for no or an empty array.
  static std::optional<std::vector<BattleUnitDataContract>> DeserializeBattleUnitsArray(
      const std::optional<std::vector<engine::Parameters>>& tables);

  std::uint8_t UnitID = 0;
  std::uint8_t OwnerActorID = 0;
  BattleUnitType Type = BattleUnitType::None;
  std::optional<engine::Vec3> Position;
  std::optional<engine::Vec3> Rotation;  // whole degrees
  std::optional<std::int16_t> Health;
  std::optional<std::int16_t> MaxHealth;
  std::optional<std::int16_t> Armor;
  std::optional<std::int16_t> MaxArmor;
  std::optional<engine::Parameters> WeaponData;
  std::optional<std::vector<TrajectoryPointData>> MoveTrajectoryPoints;
  std::optional<std::vector<TrajectoryTransformData>> MoveTrajectoryTransforms;
  std::optional<engine::Vec3> BlowNormal;
  std::optional<std::uint8_t> GrenadeSlotIndex;
  std::optional<std::int16_t> GrenadeID;
  std::optional<int> TimeToBlow;  // server milliseconds
  std::optional<float> MoveSpeed;
  std::optional<float> BlowRadius;

  std::string ToText() const;
};

// A change of the battle's state.
struct GameStateDataContract {
  GameStateDataContract() = default;
  explicit GameStateDataContract(const engine::Table& table);

  std::optional<std::int64_t> StartTime;  // server milliseconds
  std::optional<std::uint8_t> GameState;  // a GameStateType
  std::string GameMap;
  std::optional<engine::Table> PlayerScores;
  std::optional<engine::Table> TeamScores;

  std::string ToText() const;
};

// The whole battle, for a client that joins it.
struct GameStateRequestDataContract {
  GameStateRequestDataContract() = default;
  explicit GameStateRequestDataContract(const engine::Table& table) { FromHashtable(table); }
  void FromHashtable(const engine::Table& table);

  PlayerDataDataContract ActorData;
  std::optional<engine::Table> JoinRoomActors;  // the data of the other players by actor number (int)
  std::uint8_t ActorID = 0;                     // of this client
  std::int64_t StartTime = 0;                   // server milliseconds
  ScoreDataDataContract PlayerScores;
  std::optional<engine::Table> PlayerAnimationData;
  std::optional<engine::Parameters> PlayersActivatedKillstreaksData;
  std::optional<engine::Table> GameModeData;
  Config::ShotAssistConfigDataContract ShotAssistConfig;
  std::optional<engine::Parameters> CopterData;
  std::optional<std::vector<engine::Parameters>> BattleUnits;
  std::optional<AI::AIDataContract> AIData;

  std::string ToText() const;
};

}  // namespace Vexil::Network::Nexar::Battle::DataContract
