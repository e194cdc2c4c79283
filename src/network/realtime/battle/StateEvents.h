#pragma once

#include "network/realtime/battle/BattleTeam.h"
#include "network/realtime/battle/KillerType.h"
#include "network/realtime/battle/StateRecords.h"

// What the battle server tells about the battle's state, its rounds, the score and the players. Each record is read
// from the parameters of its event. Times are milliseconds of the battle server.
namespace Vexil::Network::Nexar::Battle::Event {

struct EventBase {
  explicit EventBase(const engine::Parameters& parameters);

  int ActorNr = 0;

  std::string ToText() const;
};

struct JoinSquadEvent : EventBase {
  explicit JoinSquadEvent(const engine::Parameters& parameters);

  int SquadId = 0;

  std::string ToText() const;
};

struct LeaveSquadEvent : EventBase {
  explicit LeaveSquadEvent(const engine::Parameters& parameters);

  int SquadId = 0;

  std::string ToText() const;
};

struct ResetPlayersScoresEvent : EventBase {
  using EventBase::EventBase;

  std::string ToText() const;
};

struct ResetTeamsScoresEvent : EventBase {
  using EventBase::EventBase;

  std::string ToText() const;
};

struct GameStateEvent : DataContract::GameStateDataContract {
  explicit GameStateEvent(const engine::Parameters& parameters);

  std::string ToText() const;
};

struct GameStateRequestEvent : DataContract::GameStateRequestDataContract {
  GameStateRequestEvent() = default;
  explicit GameStateRequestEvent(const engine::Parameters& parameters);

  std::string ToText() const;
};

struct PlayerDataReadyEvent : DataContract::PlayerDataDataContract {
  explicit PlayerDataReadyEvent(const engine::Parameters& parameters);

  std::uint8_t ActorNr = 0;

  std::string ToText() const;
};

struct UpdateScoreEvent : DataContract::ScoreDataDataContract {
  explicit UpdateScoreEvent(const engine::Parameters& parameters);
};

// A phase of a round begins.
struct PhaseEvent {
  explicit PhaseEvent(const engine::Parameters& parameters);
  virtual ~PhaseEvent() = default;

  int WhenStateWillFinish = 0;
};

struct EquipmentChoosingEvent : PhaseEvent {
  using PhaseEvent::PhaseEvent;
};

struct TeamSwappingEvent : PhaseEvent {
  using PhaseEvent::PhaseEvent;
};

struct EndRoundEvent : PhaseEvent {
  explicit EndRoundEvent(const engine::Parameters& parameters);

  BattleTeam RoundWinnerTeam = BattleTeam::None;

  std::string ToText() const;
};

struct WarmupEvent : PhaseEvent {
  using PhaseEvent::PhaseEvent;
  // A PickWeaponModeWarmupEvent when the server has placed weapons.
  static std::unique_ptr<WarmupEvent> Deserialize(const engine::Parameters& parameters);
};

struct RoundEvent : PhaseEvent {
  using PhaseEvent::PhaseEvent;
  // A PickWeaponModeRoundEvent when the server has placed weapons.
  static std::unique_ptr<RoundEvent> Deserialize(const engine::Parameters& parameters);
};

struct PickWeaponModeWarmupEvent : WarmupEvent {
  explicit PickWeaponModeWarmupEvent(const engine::Parameters& parameters);

  engine::Parameters PlacedWeaponsData;
};

struct PickWeaponModeRoundEvent : RoundEvent {
  explicit PickWeaponModeRoundEvent(const engine::Parameters& parameters);

  engine::Parameters PlacedWeaponsData;
};

// Where a remote player stands.
struct MoveEvent {
  MoveEvent() = default;
  explicit MoveEvent(const engine::Parameters& parameters);

  std::uint8_t ActorNr = 0;
  engine::Vec3 Position;
  int Timestamp = 0;
  engine::Vec3 Rotation;  // degrees
  std::optional<std::int16_t> Ping;

  std::string ToText() const;
};

struct UpdatePlayerHealthEvent {
  explicit UpdatePlayerHealthEvent(const engine::Parameters& parameters);

  std::uint8_t ActorNr = 0;
  std::optional<int> Health;
  std::optional<int> MaxHealth;
  std::optional<int> Energy;  // armour
  std::optional<int> MaxEnergy;

  std::string ToText() const;
};

struct KillPlayerEvent {
  explicit KillPlayerEvent(const engine::Parameters& parameters);
  static KillPlayerEvent CreateForTutorial(std::uint8_t actorID, int killerHP, int killerAP, int targetActorID,
                                           ::KillerType killerType, std::uint8_t killerDamageSourceInnerType,
                                           int killerDamageSourceDataBaseID);

  std::uint8_t ActorNr = 0;  // the killer
  std::optional<int> AssistActorID;
  // The rewards of the killer, the victim and the assistant, as RewardType.
  std::optional<engine::Bytes> KillType;
  std::optional<engine::Bytes> DeadType;
  std::optional<engine::Bytes> AssistType;
  std::optional<engine::Vec3> CharacterThrowingDir;
  std::optional<std::uint8_t> HitZone;  // a PlayerHitZone
  std::optional<int> KillerHealth;
  std::optional<int> KillerEnergy;  // armour
  std::optional<std::int16_t> PlayerLevel;
  std::optional<int> TargetID;  // the victim's actor number
  ::KillerType KillerType = ::KillerType::None;
  std::optional<std::uint8_t> KillerDamageSourceInnerType;  // a WeaponType or a BattleUnitType
  std::optional<int> KillerDamageSourceDataBaseID;          // in the catalogue

 private:
  KillPlayerEvent() = default;
};

// Another client runs a bot from now on.
struct PassBotEvent {
  explicit PassBotEvent(const engine::Parameters& parameters);

  std::uint8_t ActorID = 0;  // who runs it
  std::uint8_t PassedBotActorID = 0;

  std::string ToText() const;
};

namespace Battle {

struct SpawnEvent {
  SpawnEvent() = default;
  explicit SpawnEvent(const engine::Parameters& parameters);

  int ActorNr = 0;
  std::optional<DataContract::SpawnDataDataContract> Data;
};

}  // namespace Battle

}  // namespace Vexil::Network::Nexar::Battle::Event
