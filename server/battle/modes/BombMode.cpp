/*
 * Plays the bomb's part of a round as a state machine over _bomb. Judge moves it on by time and
 * position: it finds a bearer, watches the zones, ends or completes work, and then names a winner
 * if there is one. OnWish moves it by what clients ask, and OnGone by a fighter's going. _bearer,
 * _due and _position serve several states: _bearer is the carrier, the one at work or the last to
 * let go, and _due ends either the work or the wait before that last one may pick the bomb up
 * again.
 */
#include "server/battle/modes/BombMode.h"

#include "battle/core/bomb/BombCodes.h"
#include "network/realtime/battle/BattleUnitType.h"
#include "server/battle/Match.h"
#include "server/battle/Scores.h"
#include "server/battle/modes/ControlPointsMode.h"

namespace server {

namespace {

using Key = TarskBombKeys;

constexpr float PICKING_REACH = 1.5f;
constexpr float DEFUSING_REACH = 2.5f;
constexpr float LONGEST_THROW = 15;
constexpr int TIME_TO_GATHER = 2000;  // before the bomb is given to one of those who are there
constexpr int TIME_TO_LET_GO = 2000;

// The fuse and the side change each fill two keys from one rule, so the two can't differ.
Table Configuration(const Catalogue& goods, int rounds) {
  static const std::pair<Key, const char*> TIMES[] = {
      {Key::WaitPlayersTime, "warm-up"},    {Key::WeaponSetupTime, "choosing"},  {Key::BombPlacementTime, "round"},
      {Key::BombCountdownTime, "fuse"},     {Key::BombEndRound, "round end"},    {Key::BombChangeTeam, "side change"},
      {Key::BombChangeTime, "side change"}, {Key::BombDefusionTime, "defusing"}, {Key::BombDeploymentTime, "planting"},
      {Key::BombExplostionTime, "fuse"}};
  Table configuration{{Key::MinPlayers, static_cast<int>(goods.Rule("players needed"))}, {Key::BombRoundCount, rounds}};
  for (const auto& [key, rule] : TIMES) {
    configuration[key] = goods.Milliseconds(rule);
  }
  return configuration;
}

// Where it lands, and the flight that the clients show.
Table CheckedThrow(const Table& transform) {
  constexpr std::size_t MOST_POINTS = 100;
  // The flight is rebuilt point by point, so nothing but checked coordinates is passed on. One bad
  // point refuses the whole throw.
  const auto& points = transform.Get<std::vector<Table>>(TarskTransformKeys::Trajectory);
  if (points.empty() || points.size() > MOST_POINTS) {
    throw Denied("No such flight");
  }
  std::vector<Table> flight;
  for (const Table& point : points) {
    flight.push_back(TransformOf(PlaceIn(point)));
  }
  Table checked = TransformOf(PlaceIn(transform));
  checked[TarskTransformKeys::Trajectory] = flight;
  return checked;
}

}  // namespace

BombMode::BombMode(Match& match) : RoundsMode(match), _sites(PlacesOf(match.Goods(), match.Settings().Map, "bomb")) {}

// ---- what the clients hear

Table BombMode::DescribePhase() const {
  using enum BombModeState;
  // The countdown has no phase here, because IsArmed is asked first. A phase missing from this map
  // would make at() throw.
  static const std::map<Phase, BombModeState> STATES = {
      {Phase::Loading, Load},        {Phase::WarmUp, WaitForPlayers}, {Phase::Choosing, KillEverybodyWeaponSetup},
      {Phase::Round, BombPlacement}, {Phase::RoundEnd, EndRound},     {Phase::SideChange, ChangeTeam}};
  const Scores& scores = _match.Scores();
  return {{Key::BombEventType, Byte(News::UpdateMode)},
          {Key::BombState, Byte(IsArmed() ? BombCountDown : STATES.at(_phase))},
          {Key::BombTimeout, _match.ServerTime(TimeLeft())},
          {Key::BombRoundCount, _finishedRounds},
          {Key::BombTeamRoundWins,
           std::vector<int>{scores.PointsOf(BattleTeam::Swat), scores.PointsOf(BattleTeam::Terror)}},
          {Key::BombTeamRoundWinnerTeam, static_cast<int>(_winner)}};
}

Table BombMode::Describe() const {
  std::vector<Table> sites;
  for (const Place& site : _sites) {
    // The size is read before the push, so sites are numbered from 1.
    sites.push_back({{Key::BombPointIndex, Short(sites.size() + 1)},
                     {Key::BombPointPosition, TransformOf(site.Position)},
                     {Key::BombPointSize, site.Size}});
  }
  Table data = DescribePhase();
  data[Key::BombPoints] = sites;
  data[Key::BombConfiguration] = Configuration(_match.Goods(), _rounds);
  return data;
}

// Without an actor the bomb has done it by itself.
Table BombMode::Describe(News news, int actor) const {
  Table data{{Key::BombTransform, TransformOf(_position)}};
  if (actor != 0) {
    data[Key::BombBearer] = actor;
  }
  return {{Key::BombEventType, Byte(news)}, {Key::BombData, data}};
}

void BombMode::Greet(const Fighter& player) {
  if (_bomb == Bomb::Away) {
    return;
  }
  // A single event stands for the whole state: a bomb being planted is still told as captured, and
  // a lying one is told without a bearer.
  const Table news = _bomb == Bomb::Lying ? Describe(News::Droped, 0)
                                          : Describe(IsArmed() ? News::DeploymentFinish : News::Captured, _bearer);
  _match.TellOwner(player, Event::UpdateGameMode, {{TarskEventKey::Data, news}});
}

void BombMode::Announce() {
  if (_phase == Phase::RoundEnd) {
    // The order matters: StopWork acts only on a bomb being planted or defused, so it must come
    // before Away. WatchZones comes last, when nobody can work any more, and tells those still in
    // a zone that they are out.
    StopWork();
    _bomb = Bomb::Away;
    WatchZones();
  } else if (_phase == Phase::SideChange) {
    _match.Tell(Event::ChangeTeam, {});
  }
  TellUpdate(DescribePhase());
}

// ---- the round

bool BombMode::MaySpawn(const Fighter& fighter) const {
  return !IsArmed() && RoundsMode::MaySpawn(fighter);
}

std::optional<BattleTeam> BombMode::Judge() {
  // Comes before WatchZones, so that a fighter who gets the bomb while standing on a site hears of
  // the zone in the same call.
  FindBearer();
  WatchZones();
  if (_bomb == Bomb::Planting || _bomb == Bomb::Defusing) {
    // Counts on the worker still being in the match; OnGone ends the work of one who goes.
    Fighter& worker = *_match.Find(_bearer);
    if (!CanWork(worker)) {
      StopWork();
    } else if (_match.Now() >= _due && _bomb == Bomb::Planting) {
      Plant(worker);
    } else if (_match.Now() >= _due) {
      // Looked at before the fuse, so a defusal that is due in the same call as the explosion
      // wins.
      Defuse(worker);
      return BattleTeam::Swat;
    }
  }
  // A bomb planted just above comes through here too, by now with the fuse's time instead of the
  // round's.
  if (!IsArmed()) {
    return RoundsMode::Judge();
  }
  // An armed bomb outlives its team.
  if (TimeLeft() <= 0 || IsWipedOut(BattleTeam::Swat)) {
    Explode();
    return BattleTeam::Terror;
  }
  return std::nullopt;
}

bool BombMode::CanWork(const Fighter& fighter) const {
  if (IsArmed()) {
    return fighter.Team == BattleTeam::Swat && StandsIn(fighter, {.Position = _position, .Size = DEFUSING_REACH});
  }
  // Planting has to count as well as Carried, or Judge would break off the work at its next call.
  return (_bomb == Bomb::Carried || _bomb == Bomb::Planting) && fighter.Actor == _bearer &&
         std::ranges::any_of(_sites, [&fighter](const Place& site) { return StandsIn(fighter, site); });
}

void BombMode::WatchZones() {
  for (const auto& [actor, fighter] : _match.Fighters()) {
    // Insert and erase report only a change, so one who stays in a zone for three calls is told
    // once, on entering.
    if (CanWork(fighter) ? _inZone.insert(actor).second : _inZone.erase(actor) > 0) {
      Tell(_inZone.contains(actor) ? News::BombPlantIn : News::BombPlantOut, actor);
    }
  }
}

// ---- carrying

void BombMode::FindBearer() {
  // At the start everyone waits: with a phase begun at 10000, the bomb is given from 12000 on.
  // Once it lies, only the one who let it go waits until _due; others can take it at once.
  const auto canTake = [this](const Fighter& fighter) {
    if (_bomb == Bomb::Away) {
      return fighter.IsAlive() && _match.Now() >= _phaseBegin + TIME_TO_GATHER;
    }
    return _bomb == Bomb::Lying && (fighter.Actor != _bearer || _match.Now() >= _due) &&
           StandsIn(fighter, {.Position = _position, .Size = PICKING_REACH});
  };
  std::vector<const Fighter*> takers;
  for (const auto& [actor, fighter] : _match.Fighters()) {
    if (fighter.Team == BattleTeam::Terror && canTake(fighter)) {
      takers.push_back(&fighter);
    }
  }
  if (!takers.empty()) {
    Give(*takers[_match.Roll(takers.size())]);
  }
}

void BombMode::Give(const Fighter& bearer) {
  _bomb = Bomb::Carried;
  _bearer = bearer.Actor;
  Tell(News::Captured, _bearer);
}

void BombMode::LetGo(const Fighter& bearer, const Table& transform) {
  // _bearer is kept, since FindBearer needs it to hold off the one who has just let go.
  _bomb = Bomb::Lying;
  _position = PlaceIn(transform);
  _due = _match.Now() + TIME_TO_LET_GO;
  TellUpdate({{Key::BombEventType, Byte(News::Droped)},
              {Key::BombData, Table{{Key::BombBearer, bearer.Actor}, {Key::BombTransform, transform}}}});
}

void BombMode::OnGone(Fighter& fighter) {
  if (fighter.Actor == _bearer) {
    // StopWork turns Planting back into Carried, so a planter who goes drops the bomb below. After
    // a defuser it is Planted again and stays where it is.
    StopWork();
    if (_bomb == Bomb::Carried) {
      LetGo(fighter, TransformOf(fighter.Position));
    }
  }
  WatchZones();
}

// ---- planting and defusing

void BombMode::OnWish(Fighter& fighter, const Table& wish) {
  const auto news = static_cast<News>(wish.Get<std::uint8_t>(Key::BombEventType));
  switch (news) {
    case News::DeploymentStart:
    case News::DefusionStart:
      return BeginWork(fighter, news);
    case News::DeploymentInterupt:
    case News::DefusionInterupt:
      // StopWork does nothing unless work is going on, so an interruption that comes too late
      // changes nothing.
      return fighter.Actor == _bearer ? StopWork() : void();
    case News::DropRequest:
      if (_bomb == Bomb::Carried && fighter.Actor == _bearer) {
        const Table* thrown = wish.Get<Table>(Key::BombData).Find<Table>(Key::BombTransform);
        // A landing place that is missing or too far, say 16 away, drops the bomb at the fighter's
        // own place instead.
        const bool isThrown = thrown != nullptr && (PlaceIn(*thrown) - fighter.Position).Length() <= LONGEST_THROW;
        // CheckedThrow runs before LetGo changes anything, so after a refused flight the bomb is
        // still carried.
        LetGo(fighter, isThrown ? CheckedThrow(*thrown) : TransformOf(fighter.Position));
      }
      return;
    default:
      throw Denied("No such wish");
  }
}

void BombMode::BeginWork(const Fighter& worker, News news) {
  const bool isPlanting = news == News::DeploymentStart;
  // Defusing needs exactly Planted, so a second defuser is refused while the first is at work.
  const bool isItsTime = isPlanting ? _bomb == Bomb::Carried && worker.Actor == _bearer : _bomb == Bomb::Planted;
  if (!isItsTime || !CanWork(worker)) {
    Table refusal = Describe(news, worker.Actor);
    // State goes before distance: whoever fails on both hears IncorrectState.
    refusal[Key::ErrorCode] = Short(isItsTime ? BombErrorCode::IncorrectDistance : BombErrorCode::IncorrectState);
    return _match.TellOwner(worker, Event::UpdateGameMode, {{TarskEventKey::Data, refusal}});
  }
  _bomb = isPlanting ? Bomb::Planting : Bomb::Defusing;
  // A defuser takes over _bearer, which lets Judge, OnWish and OnGone treat both kinds of work
  // alike.
  _bearer = worker.Actor;
  _due = _match.Now() + _match.Goods().Milliseconds(isPlanting ? "planting" : "defusing");
  Tell(news, _bearer);
}

// Goes back to the state before the work. No progress is kept, as BeginWork sets a full _due each
// time.
void BombMode::StopWork() {
  if (_bomb == Bomb::Planting) {
    _bomb = Bomb::Carried;
    Tell(News::DeploymentInterupt, _bearer);
  } else if (_bomb == Bomb::Defusing) {
    _bomb = Bomb::Planted;
    Tell(News::DefusionInterupt, _bearer);
  }
}

void BombMode::Plant(Fighter& planter) {
  _bomb = Bomb::Planted;
  // Must be set before Tell, because Describe sends _position.
  _position = planter.Position;
  _match.Scores().GrantLate(planter, RewardType::BombDeployed);
  Tell(News::DeploymentFinish, planter.Actor);
  // Comes before the update, whose timeout is taken from the time left.
  LastFor("fuse");
  TellUpdate(DescribePhase());
}

void BombMode::Defuse(Fighter& defuser) {
  _bomb = Bomb::Away;
  _match.Scores().GrantLate(defuser, RewardType::BombDefused);
  Tell(News::DefusionFinish, defuser.Actor);
}

// It is nobody's kill: each victim is his own cause.
void BombMode::Explode() {
  // Lets a defuser hear that the work is broken off before the explosion is told.
  StopWork();
  _bomb = Bomb::Away;
  Tell(News::Exploded, 0);
  const float range = _match.Goods().Rule("bomb range");
  for (const auto& [actor, fighter] : _match.Fighters()) {
    // The cause names the victim, so each fighter needs a volley of his own. Both teams are hit,
    // and those at or beyond the range are passed over.
    Volley blast(_match, {actor, KillerType::BattleUnit, Byte(BattleUnitType::BombInBombGameMode), 0, _position, true});
    IShotTarget hit{Byte(actor), ShotTargetType::PLAYER};
    if (blast.DistanceTo(hit) < range) {
      blast.Blast(hit, _match.Goods().Rule("bomb damage"), range);
      blast.Settle();
    }
  }
}

}  // namespace server
