/*
 * Runs one battle, from those who enter to the pay at its end. What a client wants comes in as
 * parameters, is applied to his fighter here, and goes out through Tell to those whom it concerns;
 * nobody hears of events before KnowsBattle is set, which SendState does. A shot passes through
 * Shoot, Hurt and Kill. Either the kills after a shot or the time limit in Update lead to End,
 * which pays everybody, tells the results and takes the battle off the list of rooms.
 */
#include "server/Match.h"

#include <cmath>

#include "battle/core/KillerType.h"
#include "battle/units/ShotTarget.h"
#include "data/config/GameModeType.h"
#include "network/realtime/GMCodes.h"
#include "network/realtime/battle/Keys.h"
#include "server/Gifts.h"

namespace server {
namespace {

using engine::Parameters;
using engine::Table;
using engine::Vec3;
using GameLogic::Reward::RewardType;

using Vexil::Network::Nexar::Battle::ParameterKey;
using Vexil::Network::Nexar::Battle::ReturnCode;
using Vexil::Network::Nexar::GM::TarskUserSaveKeys;

constexpr int MINUTE = 60'000;
constexpr std::uint8_t PLAY = 3;  // states of a game
constexpr std::uint8_t PAUSE = 2;

auto Except(int actor) {
  return [actor](const Fighter& fighter) { return fighter.Actor != actor; };
}
auto Only(int actor) {
  return [actor](const Fighter& fighter) { return fighter.Actor == actor; };
}

}  // namespace

// The room must be in the list already, or at throws. The time limit counts from the start time
// set here.
Match::Match(World& world, Rooms& rooms, int id) : _world(world), _rooms(rooms), _id(id), _room(rooms.All().at(id)) {
  _room.StartTime = _world.BattleTime();
  _room.State = static_cast<int>(Vexil::Network::Nexar::Battle::RoomState::Play);
}

void Match::Tell(Event event, const Parameters& parameters, const Test& isMeant, bool isReliable) const {
  for (const auto& [actor, fighter] : _fighters) {
    const std::shared_ptr<Link> client = fighter.Client.lock();
    // Without a test the event is for everybody. Links that are gone are passed over. Raise is
    // called directly, not the link's Tell, so no save comes before each move or shot, and Tamper
    // isn't asked.
    if (client != nullptr && fighter.KnowsBattle && (!isMeant || isMeant(fighter))) {
      client->Raise({static_cast<std::uint8_t>(event), parameters}, isReliable);
    }
  }
}

// ---- who is there

ReturnCode Match::Check(int userId) const {
  const std::initializer_list<GameModeType> modes = {GameModeType::DEATHMATCH, GameModeType::TEAM_DEATHMATCH,
                                                     GameModeType::DEATHMATCH_KNIVES};
  // The first check that fails gives the code: mode, map, a user who is in already, then a full
  // room.
  if (std::ranges::count(modes, static_cast<GameModeType>(_room.Mode)) == 0) {
    return ReturnCode::CannotCreateRoom;  // the others have rules of their own
  }
  if (SpawnRows().empty()) {
    return ReturnCode::MapNotAllowed;
  }
  if (std::ranges::any_of(_fighters, [&](const auto& entry) { return entry.second.UserId == userId; })) {
    return ReturnCode::UserAlreadyJoined;
  }
  return _room.Users < _room.MaxUsers ? ReturnCode::Ok : ReturnCode::MaxPlayers;
}

int Match::Enter(const std::shared_ptr<Link>& link) {
  const auto count = [this](BattleTeam team) {
    return std::ranges::count_if(_fighters, [team](const auto& entry) { return entry.second.Team == team; });
  };
  // Terror gets the newcomer only when it has fewer: at 2 to 1 for Swat he joins Terror, at 2 to 2
  // Swat. When all fight all, everybody is Swat.
  const bool isSecond = !IsForAll() && count(BattleTeam::Terror) < count(BattleTeam::Swat);
  int actor = 1;  // messages hold it in a byte
  // Takes the lowest free number: when 2 leaves a battle of 1, 2 and 3, the next to come is 2
  // again.
  while (_fighters.contains(actor)) {
    ++actor;
  }
  const Fighter& fighter =
      _fighters.try_emplace(actor, _world, link, actor, isSecond ? BattleTeam::Terror : BattleTeam::Swat).first->second;
  Tell(Event::PlayerDataReady, {{TarskEventKey::ActorNr, actor}, {TarskEventKey::Data, fighter.Profile()}});
  CountUsers();
  return actor;
}

void Match::Leave(int actor) {
  // Erased before the others are told, so that he gets no event about himself and CountUsers no
  // longer finds him.
  _fighters.erase(actor);
  Tell(Event::Leave, {{TarskEventKey::ActorNr, actor}});
  CountUsers();
}

void Match::CountUsers() {
  _room.Users = static_cast<int>(_fighters.size());
  // End has already taken the room off the list, so those who leave afterwards mustn't change it
  // or remove it again.
  if (_isOver) {
    return;
  }
  if (_fighters.empty()) {
    _rooms.Remove(_id);
  } else {
    _rooms.Change(_id, _room);
  }
}

void Match::SendState(int actor) {
  using Key = TarskParameterKeys;
  Fighter& me = _fighters.at(actor);
  // Set before the reply below, because Tell passes over those without it, even when the event is
  // for them alone.
  me.KnowsBattle = true;
  Table others;
  Table scores;
  for (const auto& [number, fighter] : _fighters) {
    Table score = fighter.Tally();
    score[TarskGameKeys::Team] = static_cast<std::int16_t>(fighter.Team);
    // His own profile goes out apart, as ActorData; the scores list him along with the others.
    if (number != actor) {
      others[number] = fighter.Profile();
      // The living carry the same data as a Spawn event, since the newcomer missed theirs.
      if (fighter.IsAlive()) {
        score[TarskGameKeys::IsAlive] = true;
        for (const auto& [key, value] : fighter.SpawnData()) {
          score[key] = value;
        }
      }
    }
    scores[number] = score;
  }
  const Table mode{{Key::GameMode, static_cast<std::uint8_t>(_room.Mode)},
                   {Key::GameState, _isOver ? PAUSE : PLAY},
                   {Key::StartTime, _room.StartTime}};
  Tell(Event::GameStateRequest,
       {{TarskEventKey::Data,
         Table{{Key::ActorID, actor},
               {Key::StartTime, _room.StartTime},
               {Key::ActorData, me.Profile()},
               {Key::JoinRoomActors, others},
               {Key::PlayerScores, Table{{Key::PlayerScores, scores}, {Key::TeamScores, TeamScores()}}},
               {Key::ShotAssistConfig, NumbersOf(_world.Goods.List("aim assist").at(0))},
               {Key::GameModeData, mode}}}},
       Only(actor));
}

// ---- what they do

std::vector<const Json*> Match::SpawnRows() const {
  // The pointers lead into the world's catalogue, which LocalServer::Set replaces as a whole. Use
  // them within the call and don't keep them.
  std::vector<const Json*> rows;
  for (const Json& row : _world.Goods.List("spawn places")) {
    if (row["map"] == _room.Map) {
      rows.push_back(&row);
    }
  }
  return rows;
}

void Match::Spawn(int actor, const Parameters& wish) {
  Fighter& fighter = _fighters.at(actor);
  if (_isOver || fighter.IsAlive()) {
    // The refusal goes out as a Spawn event, too, but to him alone and with an error in place of
    // the spawn data.
    const Table refusal{{TarskGameKeys::ErrorData, _isOver ? "The battle is over" : "Already alive"}};
    return Tell(Event::Spawn, {{TarskEventKey::ActorNr, actor}, {TarskEventKey::Data, refusal}}, Only(actor));
  }
  std::vector<const Json*> rows = SpawnRows();
  if (!IsForAll()) {
    std::erase_if(rows, [&](const Json* row) { return (*row)["team"] != static_cast<int>(fighter.Team); });
  }
  constexpr int PLACES = 8;  // in a row
  // One counter for all fighters walks through the rows and through the places in a row, so that
  // those who spawn one after another stand apart. From left 0 to right 14 the places are 2 apart:
  // at a count of 3 it is 0 + 14 * 3 / 7 = 6, and at 8 it starts from the left again.
  const Json& row = *rows.at(_spawns % rows.size());
  const float left = row["left"];
  const float right = row["right"];
  const Vec3 place(left + (right - left) * static_cast<float>(_spawns % PLACES) / (PLACES - 1), row["y"], row["z"]);
  ++_spawns;
  fighter.Spawn(wish.Get<std::uint8_t>(ParameterKey::KitId), place, row["turn"]);
  Tell(Event::Spawn, {{TarskEventKey::ActorNr, actor}, {TarskEventKey::Data, fighter.SpawnData()}});
}

void Match::Move(int actor, const Parameters& move) {
  using Key = TarskTransformKeys;
  Fighter& fighter = _fighters.at(actor);
  const Vec3 position = move.Get<Vec3>(Key::Position);
  // One test for three numbers: a coordinate that is infinite or not a number makes the sum so as
  // well. Such a move is dropped, and the last good position stays.
  if (!fighter.IsAlive() || !std::isfinite(position.x + position.y + position.z)) {
    return;
  }
  fighter.Position = position;
  Parameters event{{TarskEventKey::ActorNr, static_cast<std::uint8_t>(actor)},
                   {Key::Position, position},
                   {Key::TimestampInt, move.Get<int>(Key::TimestampInt)},
                   {Key::Rotation, move.Get<int>(Key::Rotation)}};
  // Passed on only when the client sent it.
  if (const std::int16_t* ping = move.Find<std::int16_t>(TarskParameterKeys::Ping)) {
    event[TarskParameterKeys::Ping] = *ping;
  }
  // A lost position is soon replaced by the next one, so it needn't be sent again.
  constexpr bool IS_RELIABLE = false;
  Tell(Event::Move, event, Except(actor), IS_RELIABLE);
}

void Match::Animate(int actor, const Parameters& state) {
  Tell(Event::AnimationStateEvent,
       {{TarskEventKey::ActorNr, static_cast<std::uint8_t>(actor)},
        {1, state.Get<std::uint8_t>(1)},
        {2, state.Get<int>(2)}},
       Except(actor));
}

Parameters Match::SwitchWeapon(int actor, const Parameters& wish) {
  constexpr int DURATION = 550;  // hiding one and showing the other
  const auto slot = wish.Get<std::uint8_t>(NetworkWeaponKey::WeaponSlotIndex);
  // The moment when it is done, on the battle clock: at 10000 both the event and the answer say
  // 10550.
  const int end = _world.BattleTime(DURATION);
  Tell(Event::SwitchWeapon,
       {{NetworkWeaponKey::ActorID, static_cast<std::uint8_t>(actor)},
        {NetworkWeaponKey::WeaponSlotIndex, slot},
        {3, end}},
       Except(actor));
  return {{NetworkWeaponKey::WeaponSlotIndex, slot}, {NetworkWeaponKey::TimeWhenSwitchingWillBeFinished, end}};
}

Parameters Match::Reload(int actor, const Parameters& wish) {
  const int id = wish.Get<int>(1);
  Parameters answer{{1, id}};
  // For a weapon that he doesn't carry, the answer holds the id alone and the others hear nothing.
  if (Fighter::Weapon* weapon = _fighters.at(actor).Find(id)) {
    // What fits in, or what is left if that is less: with 12 of 30 loaded and 10 in reserve, 10
    // move over, leaving 22 and 0. The numbers change at once, while the client is told when the
    // reloading ends.
    const int rounds = std::min(weapon->Magazine - weapon->Loaded, weapon->Reserve);
    weapon->Loaded += rounds;
    weapon->Reserve -= rounds;
    answer[2] = _world.BattleTime(weapon->ReloadTime);
    answer[3] = static_cast<std::int16_t>(weapon->Loaded);
    answer[4] = static_cast<std::int16_t>(weapon->Reserve);
    Tell(Event::ReloadWeapon, {{0, static_cast<std::uint8_t>(actor)}, {1, id}}, Except(actor));
  }
  return answer;
}

void Match::Say(int actor, const Parameters& message) {
  using Key = ParameterKey;
  std::uint8_t team = 0;
  std::uint8_t target = 0;
  message.Read(Key::Team, team);
  message.Read(Key::TargetActorNr, target);
  // 0 sets no limit. When both are given, both must fit: target 4 with team 0 reaches fighter 4
  // alone. The sender gets his own message in any case.
  const Test isMeant = [&](const Fighter& fighter) {
    return fighter.Actor == actor ||
           ((target == 0 || fighter.Actor == target) && (team == 0 || fighter.Team == static_cast<BattleTeam>(team)));
  };
  Tell(Event::Chat,
       {{Key::ActorNr, actor},
        {Key::Data, message.Get<std::string>(Key::Data)},
        {Key::Team, team},
        {Key::TargetActorNr, target}},
       isMeant);
}

// ---- shots

bool Match::IsForAll() const {
  return GameModeTypeUtils::IsAllAgainstAllMode(static_cast<GameModeType>(_room.Mode));
}

bool Match::AreEnemies(const Fighter& one, const Fighter& other) const {
  // The mode must be asked before the teams: when all fight all, Enter puts everybody into the
  // same one. Nobody is his own enemy.
  return one.Actor != other.Actor && (IsForAll() || one.Team != other.Team);
}

void Match::Shoot(int actor, const Parameters& shot) {
  using Key = TarskTransformKeys;
  Fighter& shooter = _fighters.at(actor);
  const auto type = shot.Get<std::uint8_t>(TarskParameterKeys::WeaponType);
  // The message names only the type. The weapon, and with it the damage, is the one that the
  // fighter carries here.
  Fighter::Weapon* weapon = shooter.Find(static_cast<WeaponType>(type));
  if (_isOver || !shooter.IsAlive() || weapon == nullptr) {
    return;
  }
  // Stops at 0, or Reload would move more than a magazine: with -2 of 30 loaded it would take 32
  // from the reserve.
  weapon->Loaded = std::max(weapon->Loaded - 1, 0);
  Parameters event{{TarskEventKey::ActorNr, static_cast<std::uint8_t>(actor)},
                   {Key::Position, shot.Get<Vec3>(Key::Position)},
                   {Key::Rotation, shot.Get<int>(Key::Rotation)},
                   {TarskParameterKeys::WeaponType, type}};
  if (const std::uint8_t* launch = shot.Find<std::uint8_t>(Key::Launch)) {
    event[Key::Launch] = *launch;
  }
  // Who was hit, and where at last.
  std::map<int, std::uint8_t> zones;
  if (const auto* targets = shot.Find<std::vector<ShotTarget>>(TarskParameterKeys::Targets)) {
    // A copy, as the request is constant. Hurt writes the damage into it, and with that it goes
    // out to everybody.
    std::vector<ShotTarget> hits = *targets;
    for (ShotTarget& hit : hits) {
      Hurt(shooter, *weapon, hit);
      // A hit that took nothing leaves its target out of the reports below, so he isn't counted as
      // killed either.
      if (hit.HealthDamage + hit.EnergyDamage > 0) {
        zones[hit.TargetID] = hit.HitZone;
      }
    }
    event[TarskParameterKeys::Targets] = hits;
  }
  // The shot goes out first, then each victim's health, then his death, so that clients hear the
  // cause before the effect.
  Tell(Event::Shot, event);
  // One entry for each victim, however many hits of this shot he took: three that strike one
  // fighter make one report and at most one death.
  for (const auto& [target, zone] : zones) {
    Fighter& victim = _fighters.at(target);
    Tell(Event::UpdatePlayerEnergy, {{TarskEventKey::ActorNr, target},
                                     {TarskGameKeys::Health, victim.Health},
                                     {TarskGameKeys::Energy, victim.Armour}});
    if (!victim.IsAlive()) {
      Kill(shooter, victim, *weapon, zone);
    }
  }
  // Asked only when all victims are dealt with, so that each kill of the last shot counts before
  // End sets every health to 0.
  if (IsDecided()) {
    End();
  }
}

void Match::Hurt(const Fighter& shooter, const Fighter::Weapon& weapon, ShotTarget& hit) {
  // Cleared before any way out, so that numbers sent by the client don't reach the others when the
  // hit doesn't count.
  hit.HealthDamage = 0;
  hit.EnergyDamage = 0;
  const auto victim = _fighters.find(hit.TargetID);
  // The search's result is tested before it is used. Friendly fire lets team mates be hurt, but
  // never the shooter himself.
  if (hit.TargetType != ShotTargetType::PLAYER || victim == _fighters.end() || victim->first == shooter.Actor ||
      !(_room.FriendlyFire || AreEnemies(shooter, victim->second))) {
    return;
  }
  const bool isHead = hit.HitZone == static_cast<std::uint8_t>(PlayerHitZone::HEAD);
  // The head counts twice: a weapon of 40 deals 80 there. What comes back is what was taken from
  // health and armour, and this is what the others are told.
  const Fighter::Loss loss = victim->second.Hurt(isHead ? 2 * weapon.Damage : weapon.Damage);
  hit.HealthDamage = loss.Health;
  hit.EnergyDamage = loss.Armour;
}

void Match::Kill(Fighter& killer, Fighter& victim, const Fighter::Weapon& weapon, std::uint8_t hitZone) {
  using Key = TarskParameterKeys;
  // A death counts whoever caused it. The kill, the team's point and the reward are for enemies
  // only, so after friendly fire the list of rewards goes out empty.
  ++victim.Deaths;
  engine::Bytes rewards;
  if (AreEnemies(killer, victim)) {
    ++killer.Kills;
    ++_kills[killer.Team];
    killer.Earn(RewardType::Kill);
    rewards.push_back(static_cast<std::uint8_t>(RewardType::Kill));
  }
  Tell(Event::KillPlayer,
       {{TarskEventKey::Data, Table{{Key::ActorID, killer.Actor},
                                    {Key::TargetID, victim.Actor},
                                    {Key::KillerType, static_cast<int>(KillerType::Weapon)},
                                    {Key::KillerDamageSourceInnerType, static_cast<std::uint8_t>(weapon.Type)},
                                    {Key::KillerDamageSourceDataBaseID, weapon.Id},
                                    {Key::KillType, rewards},
                                    {Key::DeadType, engine::Bytes()},
                                    {Key::KillerHealth, killer.Health},
                                    {Key::KillerEnergy, killer.Armour},
                                    {Key::PlayerLevel, static_cast<std::int16_t>(killer.Level())},
                                    {Key::HitZone, hitZone}}}});
  // Only these two tallies have changed. They belong to different actors, as Hurt spares the
  // shooter, so neither takes the other's place in the table.
  Tell(Event::UpdateScore,
       {{TarskEventKey::Data,
         Table{{Key::PlayerScores, Table{{killer.Actor, killer.Tally()}, {victim.Actor, victim.Tally()}}},
               {Key::TeamScores, TeamScores()}}}});
}

// ---- the end

Table Match::TeamScores() const {
  Table scores;
  for (const BattleTeam team : {BattleTeam::Swat, BattleTeam::Terror}) {
    const auto kills = _kills.find(team);
    // When all fight all, everybody is Swat, so that team's line holds the kills of all and Terror
    // has none. A team without a kill so far stands at 0.
    if (team == BattleTeam::Swat || !IsForAll()) {
      scores[team] = Table{{TarskGameKeys::ScorePoint, kills == _kills.end() ? 0 : kills->second}};
    }
  }
  return scores;
}

bool Match::IsDecided() const {
  // Here one fighter must reach the limit himself; between teams the sum counts. With a limit of
  // 20, two Swat with 12 and 8 kills decide a team battle, but not one of all against all. The sum
  // keeps the kills of those who have left.
  if (IsForAll()) {
    return std::ranges::any_of(_fighters, [&](const auto& entry) { return entry.second.Kills >= _room.FragLimit; });
  }
  return std::ranges::any_of(_kills, [&](const auto& entry) { return entry.second >= _room.FragLimit; });
}

void Match::Update() {
  // The battle clock less the start time. The limit is in minutes: 5 of them are over at 300000.
  const int elapsed = _world.BattleTime(-_room.StartTime);
  if (elapsed >= _room.TimeLimit * MINUTE) {
    End();
  }
}

void Match::End() {
  using Key = TarskParameterKeys;
  // From here on Spawn and Shoot refuse, and CountUsers leaves the list of rooms alone.
  _isOver = true;
  Table results;
  for (auto& [actor, fighter] : _fighters) {
    const BattleTeam others = fighter.Team == BattleTeam::Swat ? BattleTeam::Terror : BattleTeam::Swat;
    // Only more kills than the others make a win: at 10 to 10 both teams get what the losers get.
    fighter.Earn(IsForAll()                              ? RewardType::EndRoundDM
                 : _kills[fighter.Team] > _kills[others] ? RewardType::EndRoundWinTeam
                                                         : RewardType::EndRoundTeam);
    fighter.Health = 0;
    // Taken after the reward for the end, so that it is in the results and in the pay. They go by
    // user here, while the scores during the battle go by actor.
    results[fighter.UserId] = fighter.Results();
    Pay(fighter);
  }
  Tell(Event::GameState, {{TarskEventKey::Data, Table{{Key::GameState, PAUSE},
                                                      {Key::StartTime, _world.BattleTime()},
                                                      {Key::PlayerScores, results},
                                                      {Key::TeamScores, TeamScores()}}}});
  _rooms.Remove(_id);
}

// The client hears of it from the game-logic server.
void Match::Pay(const Fighter& fighter) {
  Player& player = *_world.Find(fighter.UserId);
  // Each amount is booked twice: Give adds it to what the player has, and Owe notes it under the
  // counter by which the client knows it.
  const auto pay = [&](TarskUserSaveKeys counter, const char* purse, int amount) {
    constexpr int NO_ID = 0;
    Give(_world, player, purse, NO_ID, amount);
    _world.Owe(player, static_cast<int>(counter), amount);
  };
  pay(TarskUserSaveKeys::MainStat_Exp, "experience", fighter.Earned.Experience);
  pay(TarskUserSaveKeys::MainStat_Vcur, "vcur", fighter.Earned.Credits);
  pay(TarskUserSaveKeys::MainStat_Trop, "trop", fighter.Earned.Trophies);
  // Once, after all three amounts, so that they go out together.
  _world.SendSave(player.Id);
}

}  // namespace server
