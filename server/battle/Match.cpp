/*
 * Runs one battle: takes fighters in and out, keeps a millisecond clock with timers, and sends
 * events to the clients. Update moves the clock and runs the due timers, and Leave calls it before
 * acting so that nothing overdue is skipped. A battle starts as Loading, turns to Playing in
 * Begin, and is Over through End or when Publish counts no player; from then on no timer runs.
 * Events reach a client only once SendState has marked its fighter as knowing the battle. Bots
 * share the map with the players and are reached through the client of their owner.
 */
#include "server/battle/Match.h"

#include "server/battle/Armoury.h"
#include "server/battle/Bots.h"
#include "server/battle/Combat.h"
#include "server/battle/Killstreaks.h"
#include "server/battle/Payout.h"
#include "server/battle/Scores.h"
#include "server/battle/Units.h"
#include "server/battle/modes/Mode.h"

namespace server {
namespace {

using Key = TarskParameterKeys;

// Keeps times to 31 bits, so that they stay non-negative in an int and wrap from 2147483647 to 0.
constexpr int CLOCK_MASK = 0x7FFFFFFF;
constexpr int MINUTE = 60'000;

}  // namespace

// The order of the members counts: the lookouts need the copied room. The parts get a match that
// is still being built, so the mode comes last, when the others exist.
Match::Match(World& world, Rooms& rooms, int id)
    : _world(world),
      _rooms(rooms),
      _id(id),
      _room(rooms.All().at(id)),
      _lookouts(LookoutsOf(world.Goods, _room.Map)),
      _zero(world.BattleTime()),
      _scores(std::make_unique<server::Scores>(*this)),
      _combat(std::make_unique<server::Combat>(*this)),
      _armoury(std::make_unique<server::Armoury>(*this)),
      _units(std::make_unique<server::Units>(*this)),
      _killstreaks(std::make_unique<server::Killstreaks>(*this)),
      _bots(std::make_unique<Bots>(*this)),
      _mode(Mode::Make(*this)) {
  _room.StartTime = ServerTime();
}

// Stands here because the header only declares the parts, and unique_ptr needs their full types to
// delete them.
Match::~Match() = default;

// ---- who is there

ReturnCode Match::Check(const Player& player, const std::string& password) const {
  if (password != _room.Password) {
    return ReturnCode::InvalidPassword;
  }
  if (player.Level() < _room.LevelMin || player.Level() > _room.LevelMax) {
    return ReturnCode::IncorrectLevel;
  }
  if (std::ranges::any_of(_fighters, [&](const auto& entry) { return entry.second.UserId == player.Id; })) {
    return ReturnCode::UserAlreadyJoined;
  }
  // Users counts players without bots, so a room filled up with bots still lets people in.
  return _room.Users < _room.MaxUsers ? ReturnCode::Ok : ReturnCode::MaxPlayers;
}

int Match::Enter(const std::shared_ptr<Link>& link, BattleTeam team) {
  Player& player = *link->Me();
  // Where everybody is an enemy the wish for a team is ignored, and SmallerTeam then gives Swat to
  // all.
  const bool isTeamFree = team == BattleTeam::None || _mode->IsForAll();
  Fighter fighter{.UserId = player.Id,
                  .Name = player.Name(),
                  .Level = player.Level(),
                  .Looks = LooksOf(_world, player),
                  .Team = isTeamFree ? SmallerTeam() : team,
                  .Client = link};
  // Bots give way before the newcomer is added; Publish must follow Add, or its count would miss
  // him.
  _bots->MakeRoom(fighter.Team);
  const int actor = Add(std::move(fighter)).Actor;
  Publish();
  return actor;
}

void Match::OpenWhenReady() {
  if (_room.State != Room::WAITING) {
    return;
  }
  // The rule can't ask for more than the room holds: with 4 needed and a room for 2, 2 are enough.
  const int needed = _room.HasBots() ? 1 : std::min(static_cast<int>(Goods().Rule("players needed")), _room.MaxUsers);
  if (_room.Users >= needed) {
    _room.State = Room::PLAYING;
    _room.StartTime = ServerTime();
    Publish();
    // Sent straight to the links, since Tell would skip everybody: SendState refuses to mark
    // anyone while the room waits.
    for (const auto& [actor, fighter] : _fighters) {
      if (const std::shared_ptr<Link> client = fighter.Client.lock()) {
        client->Tell(Event::RoomStateUpdated, {{ParameterKey::RoomState, Byte(_room.State)}});
      }
    }
  }
}

void Match::Leave(int actor) {
  Update();
  // After the end the fighter stays in the map and merely hears nothing more; pay and room were
  // settled by then.
  if (IsOver()) {
    _fighters.at(actor).KnowsBattle = false;
    return;
  }
  // Only someone who has spawned at least once is paid for leaving.
  if (Fighter& leaver = _fighters.at(actor); leaver.FirstSpawn) {
    PayLeaver(_world, *this, leaver);
  }
  _fighters.at(actor).KnowsBattle = false;
  _units->RemoveBlown();
  // Must come before Remove: TellOwner looks up a bot's owner with at(), which throws once that
  // owner is erased.
  _bots->HandOver(actor);
  Remove(actor);
  Publish();
  if (_state == State::Playing) {
    // He may have been the last one still loading, in which case the rest needn't wait for the
    // timer.
    _bots->Fill();
  } else if (_room.Users > 0 && HaveAllLoaded()) {
    Begin();
  }
  Conclude();
}

Fighter& Match::Add(Fighter newcomer) {
  newcomer.Actor = NextId(_lastActor, _fighters);
  if (newcomer.Owner == 0) {
    // A player owns himself; a bot arrives with the number of the player whose client runs it.
    newcomer.Owner = newcomer.Actor;
  }
  constexpr int FIRST_KIT = 1;
  Pack(newcomer, FIRST_KIT);
  // NextId may hand out a number again after 255, and Serve would silently drop all operations of
  // a number still listed here.
  _departed.erase(newcomer.Actor);
  Fighter& fighter = _fighters[newcomer.Actor] = std::move(newcomer);
  // A client takes a bot for its own when it comes under the client's actor number.
  Tell(Event::PlayerDataReady,
       {{TarskEventKey::ActorNr, fighter.Owner}, {TarskEventKey::Data, fighter.Profile(Goods())}});
  return fighter;
}

void Match::Remove(int actor) {
  Fighter& leaver = _fighters.at(actor);
  leaver.Health = 0;
  // The parts clear up while his entry still exists. After the erase the reference is dead, so
  // only the number is used.
  _killstreaks->FinishAll(leaver);
  _units->RemoveAll(actor);
  _mode->OnGone(leaver);
  _fighters.erase(actor);
  _departed.insert(actor);
  Tell(Event::Leave, {{TarskEventKey::ActorNr, actor}});
}

Fighter* Match::Find(int actor) {
  const auto found = _fighters.find(actor);
  return found == _fighters.end() ? nullptr : &found->second;
}

bool Match::AreEnemies(const Fighter& one, const Fighter& other) const {
  // Teams can't decide where all fight all, as everybody entered on the same side there.
  return one.Actor != other.Actor && (_mode->IsForAll() || one.Team != other.Team);
}

BattleTeam Match::SmallerTeam() const {
  // Players first, bots second. Pairs compare in that order, so Terror with (2, 0) is smaller than
  // Swat with (2, 1); full equality gives Swat.
  std::map<BattleTeam, std::pair<int, int>> sizes;
  for (const auto& [actor, fighter] : _fighters) {
    ++(fighter.IsBot() ? sizes[fighter.Team].second : sizes[fighter.Team].first);
  }
  const bool isSecond = !_mode->IsForAll() && sizes[BattleTeam::Terror] < sizes[BattleTeam::Swat];
  return isSecond ? BattleTeam::Terror : BattleTeam::Swat;
}

bool Match::HasSpaceFor(std::size_t players) const {
  const bool isForAll = _mode->IsForAll();
  const auto takesPlace = [isForAll, team = SmallerTeam()](const auto& one) {
    return !one.second.IsBot() && (isForAll || one.second.Team == team);
  };
  const std::size_t taken = std::ranges::count_if(_fighters, takesPlace);
  // A team may fill half the room, rounded down: of 10 places 5, so 4 players taken leave no space
  // for 2 more.
  return taken + players <= static_cast<std::size_t>(isForAll ? _room.MaxUsers : _room.MaxUsers / 2);
}

// A room ends with its last player.
void Match::Publish() {
  _room.Users = static_cast<int>(std::ranges::count_if(_fighters, [](const auto& one) { return !one.second.IsBot(); }));
  // Bots alone don't keep a battle going. Setting Over also stops the loop in Update.
  if (_room.Users == 0) {
    _state = State::Over;
    _rooms.Remove(_id);
  } else {
    _rooms.Change(_id, _room);
  }
}

// ---- time

int Match::ServerTime(std::int64_t later) const {
  return static_cast<int>((_zero + _now + later) & CLOCK_MASK);
}

void Match::After(int delay, std::function<void()> step) {
  // Counted from _now, which during a step is that step's own moment, so chained delays don't
  // drift when Update comes late.
  _timers.emplace(_now + delay, std::move(step));
}

void Match::Every(int period, std::function<void()> step) {
  // A period of 0 would fall due again at the same moment and keep Update in its loop for ever.
  After(std::max(period, 1), [this, period, step] {
    // Set before the step runs, so a step that throws doesn't end the repetition.
    Every(period, step);
    step();
  });
}

int Match::Roll(std::size_t count) {
  // The count must be at least 1, since the distribution needs an upper bound not below 0.
  return std::uniform_int_distribution<int>(0, static_cast<int>(count) - 1)(_world.Dice);
}

// Each timer runs at its own moment, however far the clock has jumped.
void Match::Update() {
  // The mask makes the difference right across a wrap: from 2147483647 to 4 gives 5.
  int passed = (_world.BattleTime() - ServerTime()) & CLOCK_MASK;
  // A clock set back by 10 shows as a huge step forward, 2147483638. Moving _zero takes up the
  // change, so _now and the timers stay as they were.
  if (passed > CLOCK_MASK / 2) {  // it was set back
    _zero += std::exchange(passed, 0);
  }
  const std::int64_t until = _now + passed;
  while (!IsOver() && !_timers.empty() && _timers.begin()->first <= until) {
    // Taken out before it runs, so the step may add timers; those due by then still run in this
    // loop.
    const auto timer = _timers.extract(_timers.begin());
    _now = timer.key();
    Attempt("A step of a battle", [&] {
      timer.mapped()();
      // Checked after each timer, so a decided battle ends at that moment and later timers don't
      // run.
      Conclude();
    });
  }
  _now = until;
}

// ---- beginning and end

bool Match::HaveAllLoaded() const {
  // True for an empty battle too, which is why Leave asks for Users first.
  return std::ranges::all_of(_fighters, [](const auto& one) { return one.second.KnowsBattle; });
}

void Match::SendState(const Request& request) {
  Fighter& player = request.Actor;
  if (_room.State != Room::PLAYING || player.KnowsBattle) {
    throw Denied(player.KnowsBattle ? "The state has been sent" : "The room waits for players");
  }
  // Must be read before this player is marked. The first to load starts the countdown that begins
  // the battle without the slow ones.
  const bool isFirst = std::ranges::none_of(_fighters, [](const auto& one) { return one.second.KnowsBattle; });
  player.KnowsBattle = true;
  _mode->Prepare(player);
  if (_state == State::Loading && isFirst) {
    After(Goods().Milliseconds("loading"), [this] { Begin(); });
  }
  // Goes out after the marking, as TellOwner skips those who don't know the battle, and before the
  // events that build on it.
  TellOwner(player, Event::GameStateRequest, {{TarskEventKey::Data, StateFor(player)}});
  if (_state == State::Playing) {
    Greet(player);
    _bots->Fill();
  } else if (_state == State::Loading && HaveAllLoaded()) {
    Begin();
  }
}

Table Match::StateFor(const Fighter& player) {
  Table others;
  Table scores;
  for (const auto& [actor, fighter] : _fighters) {
    Table score = fighter.RunningScore();
    if (actor != player.Actor) {
      others[actor] = fighter.Profile(Goods());
    }
    // The living carry their spawn data within their score, so a latecomer sees them without a
    // Spawn event.
    if (fighter.IsAlive()) {
      score[TarskGameKeys::IsAlive] = true;
      for (const auto& [key, value] : fighter.SpawnData()) {
        score[key] = value;
      }
    }
    scores[actor] = score;
  }
  const Table mode{{Key::GameMode, Byte(_room.Mode)},
                   {Key::GameState, Byte(_state)},
                   {Key::StartTime, _room.StartTime},
                   {Key::GameModeData, _mode->Describe()}};
  Table state{{Key::ActorID, player.Actor},
              {Key::StartTime, _room.StartTime},
              {Key::ActorData, player.Profile(Goods())},
              {Key::JoinRoomActors, others},
              {Key::PlayerScores, Table{{Key::PlayerScores, scores}, {Key::TeamScores, _scores->DescribeTeams()}}},
              {Key::ShotAssistConfig, ToTable(RowOf(Goods(), "aim assist"))},
              {Key::GameModeData, mode},
              {Key::CopterData, FlightPaths(Goods(), _room.Map)},
              {Key::BattleUnits, _units->Describe()},
              {Key::PlayersActivatedKillstreaksData, _killstreaks->Describe()}};
  if (_room.HasBots()) {
    state[Key::AIData] = _bots->Settings();
  }
  return state;
}

// What the state has no place for.
void Match::Greet(const Fighter& player) {
  _armoury->Greet(player);
  _killstreaks->Greet(player);
  for (const auto& [actor, fighter] : _fighters) {
    if (fighter.IsAlive()) {
      TellOwner(player, Event::UpdatePlayerEnergy, HealthOf(fighter));
      TellOwner(player, Event::AnimationStateEvent, MotionOf(fighter, ServerTime()));
    }
  }
  _mode->Greet(player);
}

void Match::Begin() {
  // The countdown, the last one to load and a leaver can each lead here; only the first has an
  // effect.
  if (_state != State::Loading) {
    return;
  }
  _state = State::Playing;
  _room.StartTime = ServerTime();
  Publish();
  Tell(Event::GameState,
       {{TarskEventKey::Data, Table{{Key::GameState, Byte(_state)}, {Key::StartTime, _room.StartTime}}}});
  // The limit is in minutes: 10 become 600000 ms.
  After(_room.TimeLimit * MINUTE, [this] { End(); });
  _bots->Fill();
  _killstreaks->Begin();
  _mode->Begin();
}

void Match::Conclude() {
  if (_state == State::Playing) {
    // Told before the end, so that clients have the deciding score when the battle closes.
    _scores->TellChanges();
    if (_mode->IsDecided()) {
      End();
    }
  }
}

void Match::End() {
  // Set first, so that a Conclude after this does nothing and the battle can't end twice.
  _state = State::Over;
  RewardPlaces(_world, *this);
  Table results;
  for (Fighter* fighter : RankingOf(*this)) {
    results[fighter->UserId] = fighter->Results();
    if (!fighter->IsBot()) {
      PayFighter(_world, *this, *fighter);
    }
    // Bots appear in the results but aren't paid; everybody is left without health.
    fighter->Health = 0;
  }
  Tell(Event::GameState, {{TarskEventKey::Data, Table{{Key::GameState, Byte(_state)},
                                                      {Key::StartTime, ServerTime()},
                                                      {Key::PlayerScores, results},
                                                      {Key::TeamScores, _scores->DescribeTeams()}}}});
  _rooms.Remove(_id);
}

// ---- events

void Match::Tell(Event event, const Parameters& parameters) const {
  // A blank fighter has owner 0, a number NextId never gives, so nobody is left out.
  TellOthers(Fighter(), event, parameters);
}

void Match::TellOthers(const Fighter& actor, Event event, const Parameters& parameters, bool isReliable) const {
  for (const auto& [number, fighter] : _fighters) {
    const std::shared_ptr<Link> client = fighter.Client.lock();
    // For a bot this leaves out its owner's client, which plays it.
    if (client != nullptr && fighter.KnowsBattle && number != actor.Owner) {
      client->Tell(event, parameters, isReliable);
    }
  }
}

void Match::TellOwner(const Fighter& actor, Event event, const Parameters& parameters) const {
  const Fighter& owner = _fighters.at(actor.Owner);
  if (const std::shared_ptr<Link> client = owner.Client.lock(); client != nullptr && owner.KnowsBattle) {
    client->Tell(event, parameters);
  }
}

}  // namespace server
