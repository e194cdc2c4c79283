/*
 * Fills a room with bots that the players' clients play, and tells those clients how bots behave
 * and where they may go. Fill recruits bots one by one for whichever player has the fewest,
 * MakeRoom gives up a bot's place to a player, and HandOver passes a leaver's bots on. Nothing is
 * kept here but the match: each choice counts its fighters afresh, so a recruit has to be added
 * before the next is chosen.
 */
#include "server/battle/Bots.h"

#include <cmath>

#include "network/realtime/AIDataContract.h"
#include "server/battle/Killstreaks.h"
#include "server/battle/Match.h"
#include "server/battle/Scores.h"
#include "server/battle/modes/Mode.h"

namespace server {
namespace {

namespace AI = Vexil::Network::Nexar::Battle::DataContract::AI;

enum class PointType : std::uint8_t { Simple = 0, Sniper = 1, Camping = 6 };
constexpr int ANY_TEAM = 0;
constexpr int FARTHEST = 100;  // the weight of a point at the enemy's base

Parameters Point(const Place& place, int team, PointType type, int weight = FARTHEST) {
  using Key = AI::TarskAIPointKeys;
  return {{Key::Position, place.Position},
          {Key::Rotation, place.Turn},
          {Key::Team, Byte(team)},
          {Key::Type, Byte(type)},
          {Key::Weight, Byte(weight)}};
}

Vec3 MiddleOf(const std::vector<Place>& places, BattleTeam side) {
  Vec3 sum;
  float count = 0;
  for (const Place& place : places) {
    if (place.Side == side) {
      sum += place.Position;
      ++count;
    }
  }
  // A side without places gives the origin instead of a division by zero.
  return sum / std::max(count, 1.0f);
}

// How far a place is on the way from one base to the other.
int Progress(const Vec3& place, const Vec3& from, const Vec3& to) {
  // The share of the way is the projection onto the line between the bases, so distance to the
  // side doesn't count. With bases at x = 0 and x = 100, a place at x = 25 and z = 40 gives 2500 /
  // 10000, thus 25. Places behind either base are clamped to 0 or 100, and bases that coincide
  // give 0.
  const Vec3 shares = (place - from).Scaled(to - from) / std::max((to - from).SquaredLength(), 1.0f);
  return static_cast<int>(std::lround(FARTHEST * std::clamp(shares.x + shares.y + shares.z, 0.0f, 1.0f)));
}

}  // namespace

Parameters Bots::Settings() const {
  using Key = AI::TarskAIKeys;
  const Catalogue& goods = _match.Goods();
  Parameters settings = RowOf(goods, "bot settings");
  const Json& skills = goods.List("bot skills");
  for (std::size_t row = 0; row < skills.size(); ++row) {
    // Of several rows with one key the last that fits replaces the others, so the order of the
    // list matters.
    if (skills[row]["level"] <= LowestLevel()) {
      settings[skills[row]["key"].get<int>()] = RowOf(goods, "bot skills", row, skills[row]["width"]);
    }
  }
  settings[Key::BehaviourConfig] = Parameters{{AI::BehaviourKeys::Idle, RowOf(goods, "bot habits", 0)},
                                              {AI::BehaviourKeys::SniperIdle, RowOf(goods, "bot habits", 1)}};
  settings[Key::MotorConfig] = RowOf(goods, "bot jumps");
  settings[Key::AIPoints] = Points();
  return settings;
}

std::vector<Parameters> Bots::Points() const {
  const auto places = [this](const char* kind) { return PlacesOf(_match.Goods(), _match.Settings().Map, kind); };
  const std::vector<Place> bases = places("base");
  std::vector<Parameters> points;
  for (const BattleTeam team : {BattleTeam::Swat, BattleTeam::Terror}) {
    for (const Place& way : places("way")) {
      // Every way point goes in once for each team, weighted from that team's own base: what is 25
      // for one is 75 for the other.
      const int weight = Progress(way.Position, MiddleOf(bases, team), MiddleOf(bases, Opposite(team)));
      points.push_back(Point(way, Byte(team), PointType::Simple, weight));
    }
  }
  for (const Place& camp : places("camp")) {
    points.push_back(Point(camp, Byte(camp.Side), PointType::Sniper));
    points.push_back(Point(camp, ANY_TEAM, PointType::Camping));
  }
  return points;
}

Fighter* Bots::NextOwner() {
  std::map<int, int> played;
  for (const auto& [actor, fighter] : _match.Fighters()) {
    // The owner is used without a check, so whoever owns a fighter must still be in the match.
    if (_match.Find(fighter.Owner)->KnowsBattle) {
      ++played[fighter.Owner];
    }
  }
  // With equal numbers the lowest actor number wins, since the map is sorted and the first minimum
  // is taken.
  const auto least = std::ranges::min_element(played, {}, [](const auto& one) { return one.second; });
  return least == played.end() ? nullptr : _match.Find(least->first);
}

BattleTeam Bots::WeakerTeam() {
  int lead = 0;
  for (const auto& [actor, fighter] : _match.Fighters()) {
    lead += fighter.Team == BattleTeam::Swat ? 1 : -1;
  }
  // Swat gets the bot when both sides are equal, and also when everybody fights for himself.
  return lead > 0 && !_match.Rules().IsForAll() ? BattleTeam::Terror : BattleTeam::Swat;
}

Fighter Bots::Recruit(const Fighter& owner) {
  const Catalogue& goods = _match.Goods();
  std::vector<Json> names = goods.List("regulars");
  for (const auto& [actor, fighter] : _match.Fighters()) {
    // A regular who already plays here is struck from the copy, so none appears twice. Fill limits
    // the bots to the number of regulars, since an empty list would make the choice below throw.
    std::erase_if(names, [id = fighter.UserId](const Json& regular) { return regular["i"] == id; });
  }
  const BattleTeam team = WeakerTeam();
  const Json& regular = names.at(_match.Roll(names.size()));
  const auto anyOf = [&](const char* list) {
    const Json& all = goods.List(list);
    return all.empty() ? 0 : all[_match.Roll(all.size())]["i"].get<int>();
  };
  return {.Owner = owner.Actor,
          .UserId = regular["i"],
          .Name = regular["n"],
          .Level = regular["l"],
          .Looks = {{TarskGameKeys::CardId, anyOf("cards")},
                    {TarskGameKeys::FlagId, anyOf("flags")},
                    {TarskGameKeys::UserLeague, LeagueOf(goods, regular["tr"])}},
          .Team = team,
          .BotKit = KitFor(team)};
}

int Bots::LowestLevel() const {
  // Without any player this stays at the maximum, and then every kit and skill fits.
  int lowest = std::numeric_limits<int>::max();
  for (const auto& [actor, fighter] : _match.Fighters()) {
    lowest = fighter.IsBot() ? lowest : std::min(lowest, fighter.Level);
  }
  return lowest;
}

// Both sides carry the same: a bot gets what its own has least of.
Kit Bots::KitFor(BattleTeam team) const {
  constexpr std::ptrdiff_t AT_ONCE = 5;
  std::vector<Json> kits = _match.Goods().List("bot kits");
  std::erase_if(kits, [lowest = LowestLevel()](const Json& kit) { return kit["level"] > lowest; });
  if (kits.empty()) {
    throw std::runtime_error("No bot kit suits the players' level");
  }
  // Keeps the last five that fit, so the list has to run from weak to strong: of twelve, the first
  // seven go.
  kits.erase(kits.begin(), kits.end() - std::min(std::ssize(kits), AT_ONCE));
  const auto carriers = [&](const Json& kit) {
    const int weapon = kit["we"].at(0);
    return std::ranges::count_if(_match.Fighters(), [&](const auto& one) {
      const Fighter& mate = one.second;
      return mate.IsBot() && mate.Team == team && mate.BotKit.Weapons.front().Id == weapon;
    });
  };
  // A kit is recognised by its first weapon. When several are carried equally often, the earliest
  // in the list is taken.
  return Kit::OfBot(*std::ranges::min_element(kits, {}, carriers));
}

void Bots::Fill() {
  const Room& room = _match.Settings();
  if (!room.HasBots() || !_match.Rules().HasBots()) {
    return;
  }
  const int names = static_cast<int>(_match.Goods().List("regulars").size());
  const int bots = std::min(static_cast<int>(_match.Goods().Rule("bots")), names);
  // With 8 places, 3 players and 4 bots allowed, 7 fighters are wanted.
  const int wanted = std::min(room.MaxUsers, room.Users + bots);
  // The owner is chosen anew in each round, which spreads the bots over the players. It ends early
  // when nobody knows the battle.
  for (const Fighter* owner; std::ssize(_match.Fighters()) < wanted && (owner = NextOwner()) != nullptr;) {
    _match.Add(Recruit(*owner));
  }
}

void Bots::MakeRoom(BattleTeam team) {
  if (std::ssize(_match.Fighters()) < _match.Settings().MaxUsers) {
    return;
  }
  // One of his team who is missed least.
  const auto loss = [team](const auto& one) {
    const Fighter& fighter = one.second;
    // False sorts before true, so bots come first, then those of this team, then the dead, then
    // those with the fewest points. A bot of the other team goes only when this one has none.
    return std::tuple(!fighter.IsBot(), fighter.Team != team, fighter.IsAlive(), fighter.Score.Earned.Points);
  };
  const Fighter& least = std::ranges::min_element(_match.Fighters(), {}, loss)->second;
  // If even the least is a player, there is no bot to remove.
  if (least.IsBot()) {
    _match.Remove(least.Actor);
  }
}

void Bots::HandOver(int leaver) {
  // Collected first, because removing a bot while going through the fighters would upset the loop.
  std::vector<int> orphans;
  for (const auto& [actor, fighter] : _match.Fighters()) {
    if (fighter.IsBot() && fighter.Owner == leaver) {
      orphans.push_back(actor);
    }
  }
  for (const int actor : orphans) {
    // The leaver must still be found in the match here, as NextOwner looks up the owner of his
    // remaining bots. He must no longer count as knowing the battle, or he could inherit them
    // himself.
    const Fighter* heir = NextOwner();
    if (heir == nullptr) {
      _match.Remove(actor);
      continue;
    }
    Fighter& bot = *_match.Find(actor);
    bot.Owner = heir->Actor;
    bot.Primed.reset();
    bot.Carried.Refill();  // the heir hasn't counted what it has used
    _match.TellOwner(bot, Event::PassBot,
                     {{Keys::PassBot::ActorID, Byte(bot.Owner)}, {Keys::PassBot::PassedBotActorID, Byte(actor)}});
  }
}

}  // namespace server
