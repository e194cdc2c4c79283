/*
 * Turns the nested tables of battle messages into typed records and prints those records as text.
 * A constructor or FromHashtable wraps the table in a RecordReader, copies plain values key by key
 * and hands a nested table on to the record it describes. The longest path runs from the whole
 * battle state through a player's data and profile to the kit and the movement settings. Required
 * and Get are for keys a record can't do without, Optional and Find for those that may be missing.
 * Some parts of the whole state stay raw tables, and DeserializeBattleUnitsArray makes records of
 * the battle units when a caller asks for it.
 */
#include "network/realtime/battle/StateRecords.h"

#include "engine/text/Format.h"
#include "foundation/Utils.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

namespace Vexil::Network::Nexar::Battle::DataContract {

using engine::Parameters;
using engine::Table;

namespace Config {

MotorSettingDataContract::MotorSettingDataContract(const Table& table) {
  using Key = TarskGameKeys;
  const RecordReader from(this, table);
  // Only these three speeds must be there; a table without one of them throws.
  from.Required(Key::Speed, Speed);
  from.Required(Key::CrouchSpeed, CrouchSpeed);
  from.Required(Key::RunSpeed, RunSpeed);
  from.Optional(Key::StrafeCoefficient, StrafeCoefficient);
  from.Optional(Key::Jump, Jump);
  from.Optional(Key::JumpSpread, JumpSpread);
  from.Optional(Key::Stunning, Stunning);
  from.Optional(Key::Acceleration, Acceleration);
  from.Optional(Key::Decceration, Decceration);
  from.Optional(Key::AirAccelerationCoefficient, AirAccelerationCoefficient);
  // An optional field, unlike the others, so that a sprint speed that wasn't sent differs from one
  // of 0.
  from.Optional(Key::SprintSpeed, SprintSpeed);
}

// The numbers in braces are places in the argument list, so a new field must be added at the same
// place in both.
std::string MotorSettingDataContract::ToText() const {
  return Format(
      "[MotorSettingDataContract] Speed={0}, CrouchSpeed={1}, RunSpeed={2}, StrafeCoefficient={3}, Jump={4}, "
      "JumpSpread={5}, Stunning={6}, Acceleration={7}, Decceration={8}, AirAccelerationCoefficient={9}, "
      "SprintSpeed={10}",
      Speed, CrouchSpeed, RunSpeed, StrafeCoefficient, Jump, JumpSpread, Stunning, Acceleration, Decceration,
      AirAccelerationCoefficient, SprintSpeed);
}

namespace {

// One body for both kinds of table, so that the two constructors can't drift apart. All seven keys
// are required: a config is read whole or not at all.
template <class Source>
void Read(ShotAssistConfigDataContract& config, const Source& table) {
  using Key = TarskShotAssistKeys;
  const RecordReader from(&config, table);
  from.Required(Key::MinPower, config.MinPower);
  from.Required(Key::MaxPower, config.MaxPower);
  from.Required(Key::MinAngle, config.MinAngle);
  from.Required(Key::MaxAngle, config.MaxAngle);
  from.Required(Key::MinDistance, config.MinDistance);
  from.Required(Key::LowAngle, config.LowAngle);
  from.Required(Key::ZoomPower, config.ZoomPower);
}

}  // namespace

ShotAssistConfigDataContract::ShotAssistConfigDataContract(const Table& table) {
  Read(*this, table);
}
ShotAssistConfigDataContract::ShotAssistConfigDataContract(const Parameters& table) {
  Read(*this, table);
}

// The angles come first here, though they are read after the powers; the arguments follow the
// text, not the order of reading.
std::string ShotAssistConfigDataContract::ToText() const {
  return Format(
      "[ShotAssistConfigDataContract] MaxAngle={0}, MinAngle={1}, MinPower={2}, MaxPower={3}, MinDistance={4}, "
      "LowAngle={5}, ZoomPower={6}",
      MaxAngle, MinAngle, MinPower, MaxPower, MinDistance, LowAngle, ZoomPower);
}

}  // namespace Config

// No key is required, so a table without any of them gives an empty kit. That lets the same
// constructor read a table that holds just a kit, as in a spawn, and a profile in which the kit's
// keys lie among others.
CurrentKitDataContract::CurrentKitDataContract(const Table& table) {
  using Key = TarskGameKeys;
  const RecordReader from(this, table);
  from.Optional(Key::Grenades, Grenades);
  from.Optional(Key::Weapons, Weapons);
  from.Optional(Key::Boosters, Boosters);
  from.Optional(Key::UserKillstreaksData, UserKillstreaksData);
  from.Optional(Key::Wears, Wears);
  // The same keys as in MotorSettingDataContract. An empty speed says that the table had none,
  // which a 0 couldn't tell.
  from.Optional(Key::Speed, Speed);
  from.Optional(Key::CrouchSpeed, CrouchSpeed);
  from.Optional(Key::RunSpeed, RunSpeed);
  from.Optional(Key::SprintSpeed, SprintSpeed);
}

std::string CurrentKitDataContract::ToText() const {
  return Format(
      "[CurrentKitDataContract] Grenades={0}, Weapons={1}, Boosters={2}, UserKillstreaksData={3}, Wears={4}, "
      "Speed={5}, CrouchSpeed={6}, RunSpeed={7}, SprintSpeed={8}",
      CountOf(Grenades), CountOf(Weapons), CountOf(Boosters), CountOf(UserKillstreaksData), CountOf(Wears), Speed,
      CrouchSpeed, RunSpeed, SprintSpeed);
}

// The kit and the movement settings have no tables of their own here: both read the table of the
// profile. As the movement settings require Speed, CrouchSpeed and RunSpeed, a profile without
// them throws, although the kit treats them as optional. A Speed of 4.5 ends up in both
// CurrentKit.Speed and MotorSettingDC.Speed.
PlayerInfoDataContract::PlayerInfoDataContract(const Table& table) : CurrentKit(table), MotorSettingDC(table) {
  using Key = TarskGameKeys;
  const RecordReader from(this, table);
  from.Optional(Key::Health, Health);
  from.Optional(Key::Energy, Energy);
  from.Optional(Key::Team, Team);
  from.Optional(Key::ClanID, ClanId);
  from.Optional(Key::ClanTag, ClanTag);
  from.Optional(Key::CardId, CardId);
  from.Optional(Key::FlagId, FlagId);
  from.Optional(Key::Medal1, Medal1);
  from.Optional(Key::Medal2, Medal2);
  from.Optional(Key::LogoId, LogoId);
  from.Optional(Key::UserLeague, League);
  from.Optional(Key::Level, Level);
  // Unlike the kit, the shot forces lie in a nested table. Without it ShotForce stays empty.
  if (const Table* forces = from.Find<Table>(Key::ShotForce)) {
    ShotForce.emplace(*forces);
  }
  // These kits stay raw tables; just the current one becomes a record.
  from.Optional(Key::UserKitsAll, UserKitsAll);
  from.Optional(Key::Enhancers, Enhancers);
}

// Prints every field but ShotForce. The larger tables appear as counts.
std::string PlayerInfoDataContract::ToText() const {
  return Format(
      "[PlayerInfoDataContract] Health={0}, Energy={1}, Team={2}, ClanId={3}, ClanTag={4}, CardId={5}, FlagId={6}, "
      "Medal1={7}, Medal2={8}, LogoId={9}, League={10}, Level={11}, CurrentKit={12}, UserKitsAll={13}, "
      "Enhancers={14}, MotorSettingDC={15}",
      Health, Energy, Team, ClanId, ClanTag, CardId, FlagId, Medal1, Medal2, LogoId, League, Level, CurrentKit,
      CountOf(UserKitsAll), CountOf(Enhancers), MotorSettingDC);
}

// Can also fill a record that exists already, as GameStateRequestDataContract does with its
// ActorData. A table without ActorInfo leaves an earlier ActorInfo in place, so another player
// needs a fresh record.
void PlayerDataDataContract::FromHashtable(const Table& table) {
  using Key = TarskParameterKeys;
  const RecordReader from(this, table);
  if (const Table* info = from.Find<Table>(Key::ActorInfo)) {
    ActorInfo.emplace(*info);
  }
  from.Optional(Key::AuthID, AuthID);
  from.Optional(Key::AuthName, UserName);
  from.Optional(Key::League, League);
  from.Optional(Key::RewardLeague, RewardLeague);
  from.Optional(Key::BotData, BotData);
  // Read as an int, although the field keeps a byte.
  from.Optional<int>(Key::ActorID, BotActorNr);
}

std::string PlayerDataDataContract::ToText() const {
  return Format(
      "[PlayerDataDataContract] ActorInfo={0}, AuthID={1}, UserName={2}, League={3}, RewardLeague={4}, BotData={5}, "
      "BotActorNr={6}",
      ActorInfo, AuthID, UserName, League, RewardLeague, BotData, BotActorNr);
}

// All fields are optional and no key is required, so whoever uses the record must check which
// values came.
SpawnDataDataContract::SpawnDataDataContract(const Table& table) {
  using Key = TarskGameKeys;
  const RecordReader from(this, table);
  from.Optional(Key::Team, Team);
  from.Optional(Key::Health, Health);
  from.Optional(Key::Energy, Energy);
  from.Optional(Key::Transform, Transform);
  // Here the kit has a nested table of its own, while a profile holds the kit's keys directly.
  if (const Table* kit = from.Find<Table>(Key::UserKits)) {
    UserKits.emplace(*kit);
  }
  from.Optional(Key::ActorNr, BotActorNr);
  from.Optional(Key::ErrorData, ErrorData);
}

std::string SpawnDataDataContract::ToText() const {
  return Format(
      "[SpawnDataDataContract] Team={0}, Health={1}, Energy={2}, Transform={3}, UserKits={4}, BotActorNr={5}, "
      "ErrorData={6}",
      Team, Health, Energy, CountOf(Transform), UserKits, BotActorNr, ErrorData);
}

// The id, the owner and the type must be there for a unit of any kind. All other fields stay empty
// unless the server sends them.
BattleUnitDataContract::BattleUnitDataContract(const Parameters& table) {
  using Key = BattleUnitParametrKeys;
  const RecordReader from(this, table);
  from.Required(Key::UnitID, UnitID);
  from.Required(Key::OwnerActorID, OwnerActorID);
  from.Required(Key::UnitType, Type);
  from.Optional(Key::CurrentUnitPosition, Position);
  // The position comes as a vector, but the rotation is packed into one int. It has no initial
  // value, so it may be used only after Optional has returned true.
  if (int packed; from.Optional(Key::CurrentUnitRotation, packed)) {
    Rotation = Utils::UnpackVector3(packed);
  }
  from.Optional(Key::UnitHealth, Health);
  from.Optional(Key::UnitMaxHealth, MaxHealth);
  from.Optional(Key::UnitArmor, Armor);
  from.Optional(Key::UnitMaxArmor, MaxArmor);
  from.Optional(Key::UnitWeaponData, WeaponData);
  from.Optional(Key::MoveTrajectoryPoints, MoveTrajectoryPoints);
  from.Optional(Key::MoveTrajectoryTransforms, MoveTrajectoryTransforms);
  from.Optional(Key::BlowNormal, BlowNormal);
  from.Optional(Key::GrenadeSlotIndex, GrenadeSlotIndex);
  from.Optional(Key::GrenadeID, GrenadeID);
  from.Optional(Key::TimeToBlow, TimeToBlow);
  from.Optional(Key::MoveSpeed, MoveSpeed);
  from.Optional(Key::BlowRadius, BlowRadius);
}

std::optional<std::vector<BattleUnitDataContract>> BattleUnitDataContract::DeserializeBattleUnitsArray(
    const std::optional<std::vector<Parameters>>& tables) {
  // The optional must be tested before the vector in it is touched. Callers then have one case to
  // check, as a returned vector has at least one unit.
  if (!tables || tables->empty()) {
    return std::nullopt;
  }
  // Builds each record with the constructor above, in the order of the tables: three tables give
  // three units. If one of them throws, there is no result for the others either.
  return std::vector<BattleUnitDataContract>(tables->begin(), tables->end());
}

// Keeps to the three required fields, which each unit read from a message has.
std::string BattleUnitDataContract::ToText() const {
  return Format("[BattleUnitDataContract] UnitID={0}, Type={1}, OwnerActorID={2}", UnitID, Type, OwnerActorID);
}

GameStateDataContract::GameStateDataContract(const Table& table) {
  using Key = TarskParameterKeys;
  const RecordReader from(this, table);
  // Asks for the key first, so that StartTime stays empty when the change doesn't carry one. The
  // whole battle state reads the same key without asking, since it must be there.
  if (table.Has(Key::StartTime)) {
    StartTime = from.Number<int>(Key::StartTime);
  }
  from.Optional(Key::GameState, GameState);
  from.Optional(Key::GameMap, GameMap);
  from.Optional(Key::PlayerScores, PlayerScores);
  from.Optional(Key::TeamScores, TeamScores);
}

std::string GameStateDataContract::ToText() const {
  return Format("[GameStateDataContract] StartTime:{0} GameState:{1} GameMap:{2} PlayerScores:{3} TeamScores:{4}",
                StartTime, GameState, GameMap, CountOf(PlayerScores), CountOf(TeamScores));
}

// Stops at the first key that throws, which leaves the record partly filled. Whoever calls this
// directly and catches the error must drop the record; the constructor leaves none behind.
void GameStateRequestDataContract::FromHashtable(const Table& table) {
  using Key = TarskParameterKeys;
  const RecordReader from(this, table);
  ActorData.FromHashtable(from.Get<Table>(Key::ActorData));
  from.Optional(Key::JoinRoomActors, JoinRoomActors);
  from.Required<int>(Key::ActorID, ActorID);
  StartTime = from.Number<int>(Key::StartTime);
  PlayerScores = ScoreDataDataContract(from.Get<Table>(Key::PlayerScores));
  from.Optional(Key::PlayerAnimationData, PlayerAnimationData);
  from.Optional(Key::PlayersActivatedKillstreaksData, PlayersActivatedKillstreaksData);
  from.Optional(Key::GameModeData, GameModeData);
  // Needs all seven values of the config, so one missing value makes the reading of the whole
  // state fail.
  ShotAssistConfig = Config::ShotAssistConfigDataContract(from.Get<Table>(Key::ShotAssistConfig));
  from.Optional(Key::CopterData, CopterData);
  // Kept raw, so an error inside a unit shows up in DeserializeBattleUnitsArray and not here.
  from.Optional(Key::BattleUnits, BattleUnits);
  // The bots are described by Parameters and not by a Table, so Find has to ask for that type.
  if (const Parameters* bots = from.Find<Parameters>(Key::AIData)) {
    AIData.emplace(*bots);
  }
}

// Prints every field but AIData, with the raw tables as counts.
std::string GameStateRequestDataContract::ToText() const {
  return Format(
      "[GameStateRequestDataContract] ActorData={0}, JoinRoomActors={1}, ActorID={2}, StartTime={3}, "
      "PlayerScores={4}, PlayerAnimationData={5}, PlayersActivatedKillstreaksData={6}, GameModeData={7}, "
      "ShotAssistConfig={8}, CopterData={9}, BattleUnits={10}",
      ActorData, CountOf(JoinRoomActors), ActorID, StartTime, PlayerScores, CountOf(PlayerAnimationData),
      CountOf(PlayersActivatedKillstreaksData), CountOf(GameModeData), ShotAssistConfig, CountOf(CopterData),
      CountOf(BattleUnits));
}

}  // namespace Vexil::Network::Nexar::Battle::DataContract
