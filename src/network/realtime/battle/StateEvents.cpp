/*
 * Decodes the parameters of battle events into typed objects, with a RecordReader over each
 * dictionary. Some events keep their fields at the top level, others in a nested table under Data,
 * and several of those simply keep their defaults when that table is absent. Squad events first
 * let EventBase read the actor and then add their own field. Warmup and round events are made
 * through Deserialize, which picks the class by whether the parameters hold weapon data.
 */
#include "network/realtime/battle/StateEvents.h"

#include "engine/text/Format.h"
#include "foundation/Utils.h"
#include "network/realtime/battle/Codes.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

namespace Vexil::Network::Nexar::Battle::Event {

using engine::Parameters;
using engine::Table;
using ::Vexil::Network::Nexar::Battle::RecordReader;

EventBase::EventBase(const Parameters& parameters) {
  RecordReader(this, parameters).Required(TarskEventKey::ActorNr, ActorNr);
}
std::string EventBase::ToText() const {
  return Format("[EventBase: ActorNr={0}]", ActorNr);
}

// The base reads ActorNr first, from the same parameters; only then is SquadId read.
JoinSquadEvent::JoinSquadEvent(const Parameters& parameters) : EventBase(parameters) {
  RecordReader(this, parameters).Required(ParameterKey::SquadId, SquadId);
}
std::string JoinSquadEvent::ToText() const {
  return Format("[JoinSquadEvent: SquadID={0}, base:{1}]", SquadId, EventBase::ToText());
}

LeaveSquadEvent::LeaveSquadEvent(const Parameters& parameters) : EventBase(parameters) {
  RecordReader(this, parameters).Required(ParameterKey::SquadId, SquadId);
}
std::string LeaveSquadEvent::ToText() const {
  return Format("[LeaveSquadEvent: SquadID={0}, base:{1}]", SquadId, EventBase::ToText());
}

std::string ResetPlayersScoresEvent::ToText() const {
  return Format("[ResetPlayersScoresEvent: base:{0}]", EventBase::ToText());
}
std::string ResetTeamsScoresEvent::ToText() const {
  return Format("[ResetTeamsScoresEvent: base:{0}]", EventBase::ToText());
}

// The base is built straight from the Data table, so there is no path without one, unlike in
// GameStateRequestEvent.
GameStateEvent::GameStateEvent(const Parameters& parameters)
    : GameStateDataContract(RecordReader(this, parameters).Get<Table>(TarskEventKey::Data)) {}
std::string GameStateEvent::ToText() const {
  return "[GameStateEvent] base:" + GameStateDataContract::ToText();
}

GameStateRequestEvent::GameStateRequestEvent(const Parameters& parameters) {
  // Without the table FromHashtable isn't called, and the fields keep their defaults.
  if (const Table* data = RecordReader(this, parameters).Find<Table>(TarskEventKey::Data)) {
    FromHashtable(*data);
  }
}
std::string GameStateRequestEvent::ToText() const {
  return "[GameStateRequestEvent] base:" + GameStateRequestDataContract::ToText();
}

PlayerDataReadyEvent::PlayerDataReadyEvent(const Parameters& parameters) {
  const RecordReader from(this, parameters);
  if (const Table* data = from.Find<Table>(TarskEventKey::Data)) {
    // Required only once Data is there: an event without it leaves the actor at its default too.
    from.Required<int>(TarskEventKey::ActorNr, ActorNr);
    FromHashtable(*data);
  }
}
std::string PlayerDataReadyEvent::ToText() const {
  return Format("ActorNr={0} {1}", ActorNr, PlayerDataDataContract::ToText());
}

UpdateScoreEvent::UpdateScoreEvent(const Parameters& parameters) {
  if (const Table* data = RecordReader(this, parameters).Find<Table>(TarskEventKey::Data)) {
    // Assigns only the base part of this object, from a temporary record decoded out of the table.
    static_cast<ScoreDataDataContract&>(*this) = ScoreDataDataContract(*data);
  }
}

namespace {

using PhaseKey = Keys::GameModePhase;

// WithWeapons must derive from Plain for the pointer to convert, and Plain needs a virtual
// destructor because the object is deleted through it.
template <class Plain, class WithWeapons>
std::unique_ptr<Plain> MakePhase(const Parameters& parameters) {
  const engine::Value* weapons = parameters.Look(PhaseKey::PlacedWeaponsData);
  // Null is ruled out before the type is asked for. A value of another type selects the plain
  // event instead of failing.
  if (weapons != nullptr && weapons->Is<Parameters>()) {
    return std::make_unique<WithWeapons>(parameters);
  }
  return std::make_unique<Plain>(parameters);
}

}  // namespace

// Reads the finishing time shared by the phases; EndRoundEvent adds the winner after it.
PhaseEvent::PhaseEvent(const Parameters& parameters) {
  RecordReader(this, parameters).Required(PhaseKey::WhenStateWillFinish, WhenStateWillFinish);
}

EndRoundEvent::EndRoundEvent(const Parameters& parameters) : PhaseEvent(parameters) {
  RecordReader(this, parameters).Required(PhaseKey::RoundWinnerTeam, RoundWinnerTeam);
}
std::string EndRoundEvent::ToText() const {
  return Format("[EndRoundEvent] RoundWinnerTeam={0}, WhenStateWillFinish={1}", RoundWinnerTeam, WhenStateWillFinish);
}

// The caller gets a WarmupEvent pointer either way; with weapon data, it points to a
// PickWeaponModeWarmupEvent.
std::unique_ptr<WarmupEvent> WarmupEvent::Deserialize(const Parameters& parameters) {
  return MakePhase<WarmupEvent, PickWeaponModeWarmupEvent>(parameters);
}
std::unique_ptr<RoundEvent> RoundEvent::Deserialize(const Parameters& parameters) {
  return MakePhase<RoundEvent, PickWeaponModeRoundEvent>(parameters);
}

// Required fits here because MakePhase chooses this class only after finding the weapon data.
PickWeaponModeWarmupEvent::PickWeaponModeWarmupEvent(const Parameters& parameters) : WarmupEvent(parameters) {
  RecordReader(this, parameters).Required(PhaseKey::PlacedWeaponsData, PlacedWeaponsData);
}
PickWeaponModeRoundEvent::PickWeaponModeRoundEvent(const Parameters& parameters) : RoundEvent(parameters) {
  RecordReader(this, parameters).Required(PhaseKey::PlacedWeaponsData, PlacedWeaponsData);
}

MoveEvent::MoveEvent(const Parameters& parameters) {
  using Key = TarskTransformKeys;
  const RecordReader from(this, parameters);
  from.Required(TarskEventKey::ActorNr, ActorNr);
  from.Required(Key::Position, Position);
  from.Required(Key::TimestampInt, Timestamp);
  // Rotation comes either packed in one int or as separate x and y. The packed form wins if both
  // are there, and packed is read only when Optional has filled it.
  if (int packed; from.Optional(Key::Rotation, packed)) {
    Rotation = Utils::UnpackVector3(packed);
  } else {
    // Only x and y are sent in this form, so z keeps its initial value.
    from.Required(Key::RotationX, Rotation.x);
    from.Required(Key::RotationY, Rotation.y);
  }
  from.Optional(TarskParameterKeys::Ping, Ping);
}
std::string MoveEvent::ToText() const {
  return Format("[MoveEvent]: ActorNr:{0} Position:{1} Rotation:{2} Timestamp:{3} Ping:{4}", ActorNr, Position,
                Rotation, Timestamp, Ping);
}

UpdatePlayerHealthEvent::UpdatePlayerHealthEvent(const Parameters& parameters) {
  using Key = TarskGameKeys;
  const RecordReader from(this, parameters);
  from.Optional<int>(TarskEventKey::ActorNr, ActorNr);
  // The presence of the Data key picks the layout: without it the values lie at the top level,
  // with it they are looked for only in the nested table.
  if (!parameters.Has(TarskEventKey::Data)) {
    from.Optional(Key::Health, Health);
    from.Optional(Key::MaxHealth, MaxHealth);
    from.Optional(Key::Energy, Energy);
    from.Optional(Key::MaxEnergy, MaxEnergy);
  } else if (const Table* data = from.Find<Table>(TarskEventKey::Data)) {
    // The nested layout leaves both maximums untouched, so their defaults are no news about the
    // player's limits.
    const RecordReader fromData(this, *data);
    fromData.Optional(Key::Health, Health);
    fromData.Optional(Key::Energy, Energy);
    // Read after the outer actor number and replaces it: 3 outside and 5 inside gives 5. If the
    // table has none, the outer one stays.
    fromData.Optional<int>(Key::ActorNr, ActorNr);
  }
}
std::string UpdatePlayerHealthEvent::ToText() const {
  return Format("[UpdatePlayerHealthEvent] ActorNr={0}, Health={1}:{2}, Energy={3}:{4}", ActorNr, Health, MaxHealth,
                Energy, MaxEnergy);
}

KillPlayerEvent::KillPlayerEvent(const Parameters& parameters) {
  using Key = TarskParameterKeys;
  const RecordReader fromEvent(this, parameters);
  const Table* data = fromEvent.Find<Table>(TarskEventKey::Data);
  // Without the table nothing is read, not even the actor, and the event stays at its defaults.
  if (data == nullptr) {
    return;
  }
  const RecordReader from(this, *data);
  // The actor in the table comes first. Only when it is missing does the event's own number become
  // required, so a decoded kill doesn't pass without an actor.
  if (!from.Optional<int>(Key::ActorID, ActorNr)) {
    fromEvent.Required<int>(TarskEventKey::ActorNr, ActorNr);
  }
  // From here on each value is optional, and a missing one leaves the field's default.
  from.Optional(Key::KillAssist, AssistActorID);
  from.Optional(Key::KillType, KillType);
  from.Optional(Key::DeadType, DeadType);
  from.Optional(Key::AssistType, AssistType);
  from.Optional(Key::CharacterThrowingDir, CharacterThrowingDir);
  from.Optional(Key::HitZone, HitZone);
  from.Optional(Key::KillerHealth, KillerHealth);
  from.Optional(Key::KillerEnergy, KillerEnergy);
  from.Optional(Key::PlayerLevel, PlayerLevel);
  from.Optional(Key::TargetID, TargetID);
  from.Optional(Key::KillerType, KillerType);
  from.Optional(Key::KillerDamageSourceInnerType, KillerDamageSourceInnerType);
  from.Optional(Key::KillerDamageSourceDataBaseID, KillerDamageSourceDataBaseID);
}

// Builds a kill without any server parameters. The fields it doesn't take, such as the assist and
// the hit zone, keep their defaults.
KillPlayerEvent KillPlayerEvent::CreateForTutorial(std::uint8_t actorID, int killerHP, int killerAP, int targetActorID,
                                                   ::KillerType killerType, std::uint8_t killerDamageSourceInnerType,
                                                   int killerDamageSourceDataBaseID) {
  KillPlayerEvent event;
  event.ActorNr = actorID;
  event.KillerHealth = killerHP;
  event.KillerEnergy = killerAP;
  event.TargetID = targetActorID;
  event.KillerType = killerType;
  event.KillerDamageSourceInnerType = killerDamageSourceInnerType;
  event.KillerDamageSourceDataBaseID = killerDamageSourceDataBaseID;
  return event;
}

PassBotEvent::PassBotEvent(const Parameters& parameters) {
  using Key = Keys::PassBot;
  const RecordReader from(this, parameters);
  from.Required(Key::ActorID, ActorID);
  from.Required(Key::PassedBotActorID, PassedBotActorID);
}
std::string PassBotEvent::ToText() const {
  return Format("[PassBotEvent] PassedBotActorID={0}, ActorID={1}", PassedBotActorID, ActorID);
}

namespace Battle {

// Inside Event, a plain Battle now finds this nested namespace first, so the outer one has to be
// named by its full path.
SpawnEvent::SpawnEvent(const Parameters& parameters) {
  const RecordReader from(this, parameters);
  from.Optional(TarskEventKey::ActorNr, ActorNr);
  if (const Table* data = from.Find<Table>(TarskEventKey::Data)) {
    // Built in place only when the table came, so an empty Data means a spawn without details
    // rather than one full of zeros.
    Data.emplace(*data);
  }
}

}  // namespace Battle

}  // namespace Vexil::Network::Nexar::Battle::Event
