// What the clients ask of a battle, and who serves it.
#include "foundation/Utils.h"
#include "server/battle/Armoury.h"
#include "server/battle/Combat.h"
#include "server/battle/Killstreaks.h"
#include "server/battle/Match.h"
#include "server/battle/RoomSettings.h"
#include "server/battle/Scores.h"
#include "server/battle/Units.h"
#include "server/battle/modes/Mode.h"

namespace server {
namespace {

// So long after a death an operation may have been sent before it: the event of that death is its answer.
constexpr int OVERTAKEN = 5000;

// Each level includes the one before: Play wants a running battle that the sender knows, Life also
// a living actor. Nothing lets an operation through even while loading or after the end.
enum class Needs { Nothing, Play, Life };

// One row of the table in ServiceOf: the operation, how its bot is named, what must hold first,
// and the function that does it.
struct Service {
  Operation Code;
  // Under which key the operation and its answer name the bot that acts.
  std::optional<engine::ByteKey> BotKey;
  server::Needs Needs;
  void (*Serve)(Match&, const Request&);
  // Takes BotKey unless a row gives its own, as BattleUnitBlow does. It must stay below BotKey,
  // since members are initialised in order.
  std::optional<engine::ByteKey> BotKeyInAnswer = BotKey;
};

// Turns a method of Match into a plain function, so that all rows can hold the same kind of
// pointer.
template <void (Match::*SERVE)(const Request&)>
void Own(Match& match, const Request& request) {
  (match.*SERVE)(request);
}
// The same for a method of a part: PART is the accessor on Match that yields the part, SERVE the
// method called on it.
template <auto PART, auto SERVE>
void By(Match& match, const Request& request) {
  ((match.*PART)().*SERVE)(request);
}

const Service* ServiceOf(Operation code) {
  using enum Operation;
  using enum Needs;
  // Static, so the pointer handed out stays valid after the return. Operations without a bot key
  // are always taken as the sender's own, save RaiseEvent, whose key BotOf reads from the payload.
  static constexpr Service ALL[] = {
      {GameStateRequest, {}, Nothing, Own<&Match::SendState>},
      {ChatMessage, {}, Nothing, Own<&Match::Say>},
      {RaiseEvent, {}, Play, Own<&Match::PassOn>},
      {DebugOperation, {}, Play, Own<&Match::Debug>},
      {ClientCheat, {}, Nothing, [](Match&, const Request&) {}},  // a report that nobody here acts on
      {Spawn, ParameterKey::ActorNr, Nothing, Own<&Match::Spawn>},
      {Move, TarskTransformKeys::BotActorID, Play, Own<&Match::Move>},
      {AnimateState, Keys::AnimateState::BotActorID, Play, Own<&Match::Animate>},
      {Shot, TarskTransformKeys::BotActorID, Life, By<&Match::Combat, &Combat::Shoot>},
      {ActivateBooster, TarskBoosterKeys::ActorID, Life, By<&Match::Combat, &Combat::UseBooster>},
      {SwitchWeapon, NetworkWeaponKey::ActorID, Life, By<&Match::Armoury, &Armoury::Switch>},
      {ReloadWeapon, Keys::ReloadWeapon::ActorID, Life, By<&Match::Armoury, &Armoury::Reload>},
      {DropWeapon, Keys::DropWeapon::ActorID, Life, By<&Match::Armoury, &Armoury::Drop>},
      {PickDroppedWeapon, Keys::PickDroppedWeapon::ActorID, Life, By<&Match::Armoury, &Armoury::Pick>},
      {SpecialShot, Keys::SpecialShot::ActorID, Life, By<&Match::Units, &Units::FireRocket>},
      {LaunchGrenadeBattleUnit, Keys::LaunchGrenadeBattleUnit::ActorID, Life, By<&Match::Units, &Units::PrimeGrenade>},
      {ThrowGrenadeBattleUnit, Keys::ThrowGrenadeBattleUnit::ActorID, Play, By<&Match::Units, &Units::ThrowGrenade>},
      {BattleUnitMove, BattleUnitParametrKeys::BotActorID, Play, By<&Match::Units, &Units::Move>},
      {BattleUnitShot, BattleUnitParametrKeys::BotActorID, Play, By<&Match::Units, &Units::Shoot>},
      {BattleUnitBlow, BattleUnitParametrKeys::BotActorID, Play, By<&Match::Units, &Units::Blow>,
       Keys::BattleUnitBlow::ActorID},
      {BattleUnitSelfDestroying, Keys::BattleUnitSelfDestroying::ActorID, Play, By<&Match::Units, &Units::GiveUp>},
      {LaunchKillstreak, NetworkKillstrikeKey::ActorID, Life, By<&Match::Killstreaks, &Killstreaks::Launch>},
      {ActivateKillstreak, NetworkKillstrikeKey::ActorID, Life, By<&Match::Killstreaks, &Killstreaks::Activate>},
      {FinishKillstreak, NetworkKillstrikeKey::ActorID, Play, By<&Match::Killstreaks, &Killstreaks::GiveUp>}};
  const Service* found = std::ranges::find(ALL, code, &Service::Code);
  return found == std::end(ALL) ? nullptr : found;
}

// An event that a client raises names its bot inside the payload.
std::optional<int> BotOf(const Service& service, const Parameters& parameters) {
  // Stays empty when no bot is named, and Serve then takes the sender himself as the actor.
  std::optional<int> bot;
  if (service.Code == Operation::RaiseEvent) {
    parameters.Get<Table>(ParameterKey::Data).Read(TarskParameterKeys::ActorID, bot);
  } else if (service.BotKey) {
    parameters.Read<std::uint8_t>(*service.BotKey, bot);
  }
  return bot;
}

}  // namespace

// What an event has overtaken gets no further answer: a death, a bot's leaving, the end of the battle.
void Match::Serve(int sender, Operation operation, const Parameters& parameters) {
  const Service* service = ServiceOf(operation);
  if (service == nullptr) {
    throw Denied("No such operation");
  }
  // Due timers run first, so the operation is judged by the state at its arrival: a battle whose
  // time ran out is already over here.
  Update();
  const int number = BotOf(*service, parameters).value_or(sender);
  // Dropped without an error, since the client couldn't yet know. After the end only operations
  // that need nothing go on.
  if (_departed.contains(number) || (IsOver() && service->Needs != Needs::Nothing)) {
    return;
  }
  Fighter* actor = Find(number);
  // A client acts for itself and its own bots: sender 3 naming bot 7 of owner 4 is refused.
  // Passing this also means that the sender is in the map, which the at() below relies on.
  if (actor == nullptr || actor->Owner != sender) {
    throw Denied("Not this client's bot");
  }
  if (service->Needs != Needs::Nothing && (_state != State::Playing || !_fighters.at(sender).KnowsBattle)) {
    throw Denied("The battle hasn't begun");
  }
  if (service->Needs == Needs::Life && !actor->IsAlive()) {
    // With a death at 20000, an operation at 24999 is ignored and one at 25000 is refused. Lives
    // is 0 for someone who has never spawned, and he gets the refusal at once.
    if (actor->Lives > 0 && _now < actor->DiedAt + OVERTAKEN) {
      return;
    }
    throw Denied("Not alive");
  }
  service->Serve(*this, {parameters, *actor});
  // The operation may have decided the battle, so this is checked before the next one is served.
  Conclude();
}

void Match::Answer(const Fighter& actor, Operation operation, Parameters answer) const {
  if (actor.IsBot()) {
    // One client may run several bots, so the answer must say which is meant. value() throws for
    // an operation without such a key, so a bot may only be answered on those that have one.
    answer[ServiceOf(operation)->BotKeyInAnswer.value()] = Byte(actor.Actor);
  }
  const Fighter& owner = _fighters.at(actor.Owner);
  if (const std::shared_ptr<Link> client = owner.Client.lock(); client != nullptr && owner.KnowsBattle) {
    client->Answer(operation, std::move(answer), static_cast<int>(ReturnCode::Ok));
  }
}

// ---- coming to life

void Match::Pack(Fighter& fighter, int number) {
  // The kit is put together anew at each spawn and knows nothing of what was used in this battle,
  // so that has to be taken off every time.
  Kit kit = fighter.IsBot() ? fighter.BotKit : Kit::OfPlayer(_world, *_world.Find(fighter.UserId), number);
  const auto deduct = [](std::vector<Kit::Stock>& stocks, const std::map<int, int>& used) {
    for (Kit::Stock& stock : stocks) {
      // With 3 of a grenade in stock and 1 on record as used, 2 are left to carry.
      stock.Count -= used.contains(stock.Id) ? used.at(stock.Id) : 0;
    }
  };
  deduct(kit.Grenades, fighter.Score.Record.Grenades);
  deduct(kit.Boosters, fighter.Score.Record.Boosters);
  fighter.Carried = Loadout(Goods(), kit);
  // The mode cuts the loadout before it is described, so that SpawnedKit shows what he really
  // carries.
  _mode->Restrict(fighter);
  fighter.SpawnedKit = fighter.Carried.Describe(Goods());
}

// Those in the sight of nobody who is alive, as a rule; else of as few as can be.
std::vector<Place> Match::HiddenSpawns() const {
  const std::vector<Place> spawns = PlacesOf(Goods(), _room.Map, "spawn");
  // One sum per spawn, in the order of the map's list; the lookouts' digits follow the same order.
  std::vector<int> exposures(spawns.size());
  for (const auto& [actor, other] : _fighters) {
    const auto distance = [&other](const Lookout& lookout) { return (lookout.Position - other.Position).Length(); };
    // Sight is not computed but looked up: each living fighter counts as standing at the lookout
    // nearest to him. A map without lookouts leaves all sums at 0, so every spawn is hidden.
    const auto nearest = std::ranges::min_element(_lookouts, {}, distance);
    if (!other.IsAlive() || nearest == _lookouts.end()) {
      continue;
    }
    // A spawn that is newer than the list counts as hidden.
    for (std::size_t i = 0; i < std::min(spawns.size(), nearest->Spawns.size()); ++i) {
      // Each character is a digit. Fighters near lookouts with "101" and "100" give the sums 2, 0
      // and 1, so only the second spawn is offered.
      exposures[i] += nearest->Spawns[i] - '0';
    }
  }
  std::vector<Place> hidden;
  for (std::size_t i = 0; i < spawns.size(); ++i) {
    // Comparing with the lowest sum instead of 0 keeps at least one spawn even when all are in
    // sight.
    if (exposures[i] == std::ranges::min(exposures)) {
      hidden.push_back(spawns[i]);
    }
  }
  return hidden;
}

// Of a few that are drawn, the one that is farthest from everybody else.
Place Match::SpawnPlace(const Fighter& fighter) {
  constexpr int DRAWN = 6;
  std::vector<Place> places = _mode->IsForAll() ? HiddenSpawns() : PlacesOf(Goods(), _room.Map, "base");
  if (!_mode->IsForAll()) {
    // In team play only the places of his own side remain.
    std::erase_if(places, [&fighter](const Place& place) { return place.Side != fighter.Team; });
  }
  // Shuffled before the list is cut to six, which makes the cut a random draw.
  std::ranges::shuffle(places, _world.Dice);
  const auto space = [this](const Place& place) {
    // With nobody alive every place keeps this value; the first of equal places wins, so the
    // shuffle decides. Teammates count as well as enemies.
    float nearest = std::numeric_limits<float>::max();
    for (const auto& [actor, other] : _fighters) {
      nearest = other.IsAlive() ? std::min(nearest, (other.Position - place.Position).Length()) : nearest;
    }
    return nearest;
  };
  // A base has no more places than its team needs.
  places.resize(
      std::max<std::size_t>(_mode->IsForAll() ? std::min<std::size_t>(places.size(), DRAWN) : places.size(), 1));
  // The list has at least one entry here, a default place if the map offered none, because the
  // largest of an empty range is undefined.
  return std::ranges::max(places, {}, space);
}

void Match::Spawn(const Request& request) {
  Fighter& fighter = request.Actor;
  const int kit = request.Data.Get<std::uint8_t>(ParameterKey::KitId);
  // No refusal is sent after the end.
  if (IsOver()) {
    return;
  }
  // The table lets Spawn through without conditions, so they are checked here and answered with a
  // Spawn event that carries the reason, instead of an exception.
  if (_state != State::Playing || !_fighters.at(fighter.Owner).KnowsBattle || fighter.IsAlive() ||
      !_mode->MaySpawn(fighter)) {
    Table refusal{{TarskGameKeys::ErrorData, fighter.IsAlive() ? "Already alive" : "Not now"}};
    if (fighter.IsBot()) {
      refusal[TarskGameKeys::ActorNr] = fighter.Actor;
    }
    return TellOwner(fighter, Event::Spawn, {{TarskEventKey::ActorNr, fighter.Owner}, {TarskEventKey::Data, refusal}});
  }
  // Comes before the fields below, which take health, armour and first weapon from the new
  // loadout.
  Pack(fighter, kit);
  const Place place = SpawnPlace(fighter);
  fighter.Position = place.Position;
  fighter.Turn = place.Turn;
  fighter.Motion = 0;
  fighter.Health = fighter.MaxHealth = fighter.Carried.Health;
  fighter.Armour = fighter.Carried.Armour;
  fighter.Slot = fighter.Carried.Weapons.empty() ? 0 : fighter.Carried.Weapons.begin()->first;
  fighter.ShieldedUntil = _now + Goods().Milliseconds("spawn shield");
  // Nothing of the last life may carry over: no running reload, no primed grenade, no wounds.
  fighter.Reload = {};
  fighter.Primed.reset();
  fighter.Wounds.clear();
  // Keeps the first moment through all later spawns; Leave asks for it before paying a leaver.
  fighter.FirstSpawn = fighter.FirstSpawn.value_or(_now);
  // From the first spawn on, Serve forgives operations that cross with a death.
  ++fighter.Lives;
  _scores->MarkChanged(fighter);
  // Told only when all fields are set, since the event is built from them.
  Tell(Event::Spawn, {{TarskEventKey::ActorNr, fighter.Owner}, {TarskEventKey::Data, fighter.SpawnData()}});
  _mode->OnSpawn(fighter);
}

// ---- what the others only see or hear

void Match::Move(const Request& request) {
  using Key = TarskTransformKeys;
  constexpr bool IS_RELIABLE = false;
  constexpr int BOTS_MOVE_BY_NETWORK = 153;  // the setting
  Fighter& fighter = request.Actor;
  const Vec3 position = CheckedPlace(request.Data.Get<Vec3>(Key::Position));
  const int rotation = request.Data.Get<int>(Key::Rotation);
  Parameters event{{TarskEventKey::ActorNr, Byte(fighter.Actor)},
                   {Key::Position, position},
                   {Key::TimestampInt, request.Data.Get<int>(Key::TimestampInt)},
                   {Key::Rotation, rotation}};
  // The ping is optional and is passed on only if the client sent it.
  if (const std::int16_t* ping = request.Data.Find<std::int16_t>(TarskParameterKeys::Ping)) {
    event[TarskParameterKeys::Ping] = *ping;
  }
  // A move that arrives after the death is dropped, so the dead stay where they fell for
  // everybody.
  if (fighter.IsAlive()) {
    fighter.Position = position;
    // The server keeps only the turn about the upright axis; the others get the packed rotation
    // unchanged.
    fighter.Turn = Vexil::Utils::UnpackVector3(rotation).y;
    TellOthers(fighter, Event::Move, event, IS_RELIABLE);
    // TellOthers leaves out the bot's own client, so under this setting it gets the move
    // separately.
    if (fighter.IsBot() && Goods().Setting(BOTS_MOVE_BY_NETWORK) == "1") {
      TellOwner(fighter, Event::Move, event);
    }
  }
}

// The time is the caller's: Animate passes on the client's stamp, while Greet gives the server's
// time for a motion that began earlier.
Parameters Match::MotionOf(const Fighter& fighter, int time) {
  return {{TarskEventKey::ActorNr, Byte(fighter.Actor)},
          {Keys::AnimateState::State, fighter.Motion},
          {Keys::AnimateState::TimeStamp, time}};
}

void Match::Animate(const Request& request) {
  const int time = request.Data.Get<int>(Keys::AnimateState::TimeStamp);
  // Kept for Greet, which shows it to players who come later.
  request.Actor.Motion = request.Data.Get<std::uint8_t>(Keys::AnimateState::State);
  TellOthers(request.Actor, Event::AnimationStateEvent, MotionOf(request.Actor, time));
}

void Match::Say(const Request& request) {
  using Key = ParameterKey;
  constexpr std::size_t LONGEST = 200;
  const std::string& text = request.Data.Get<std::string>(Key::Data);
  if (!IsText(text) || LengthOf(text) > LONGEST) {
    throw Denied("No such text");
  }
  // 0 stands for no limit, and stays so if the client leaves the key out.
  std::uint8_t team = 0;
  std::uint8_t target = 0;
  request.Data.Read(Key::Team, team);
  request.Data.Read(Key::TargetActorNr, target);
  for (const auto& [actor, hearer] : _fighters) {
    // Any team other than 0 means the speaker's own, whatever its value. If a target is given too,
    // both must fit.
    const bool isMeant = (target == 0 || actor == target) && (team == 0 || hearer.Team == request.Actor.Team);
    // The speaker hears himself in any case: if 3 writes to 5, then 5 and 3 get the text. Bots are
    // passed over, or their owners would get it twice.
    if (!hearer.IsBot() && (isMeant || actor == request.Actor.Actor)) {
      TellOwner(
          hearer, Event::Chat,
          {{Key::ActorNr, request.Actor.Actor}, {Key::Data, text}, {Key::Team, team}, {Key::TargetActorNr, target}});
    }
  }
}

// The two events that a client may raise.
void Match::PassOn(const Request& request) {
  const auto event = static_cast<Event>(request.Data.Get<std::uint8_t>(ParameterKey::Code));
  // A wish to the mode doesn't need a living actor; that is left to the mode.
  if (event == Event::PlayerUpdateGameMode) {
    const Table& payload = request.Data.Get<Table>(ParameterKey::Data);
    _mode->OnWish(request.Actor, payload.Get<Table>(TarskParameterKeys::GameModeData));
  } else if (event != Event::LaunchKnife) {
    // Other events are refused, so a client can't pass off events of its own as the server's.
    throw Denied("No such event");
  } else if (request.Actor.IsAlive()) {
    // A stab by the dead falls through without an error, as it may have crossed with the death.
    Combat().Stab(request);
  }
}

void Match::Debug(const Request& request) {
  using Vexil::Network::Nexar::Battle::DebugOperationType;
  using Key = TarskDebugOperationKeys;
  using Points = Keys::AddedKillstreakScoresForAll;
  const auto type = request.Data.Get<std::uint8_t>(Key::DebugOperationType);
  // This operation has no bot key, so the actor is the sender and his own account decides. Only
  // the one type is served.
  if (!MayDebug(*_world.Find(request.Actor.UserId)) || type != Byte(DebugOperationType::AddedKillstreakScoresForAll)) {
    throw Denied("Not allowed");
  }
  const std::int16_t points =
      request.Data.Get<Parameters>(Key::DebugOperationData).Get<std::int16_t>(Points::ScoresToAdd);
  _killstreaks->AddPoints(points);
  // Goes to everybody, the sender included, so he needs no separate answer.
  Tell(Event::DebugEvent,
       {{Key::DebugOperationType, type}, {Key::DebugOperationData, Parameters{{Points::ScoresToAdd, points}}}});
}

}  // namespace server
