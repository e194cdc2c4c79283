// Log-in, and what the client loads of the player.
#include "server/Career.h"
#include "server/GameLogic.h"
#include "server/Gifts.h"
#include "server/community/ClanLink.h"
#include "server/web/Calendar.h"
#include "server/web/Web.h"

namespace server {
namespace {

constexpr int DAY = 86400;
constexpr int QUESTS_A_DAY = 3;
constexpr int TUTORIAL_QUEST = 250;

enum class Claim { Wrong, Dropped, Valid };

// Of the devices to which an account was handed over, the last ones play it.
Claim Judge(Player& player, const std::string& token) {
  constexpr std::ptrdiff_t MOST_DEVICES = 8;
  const Json& others = player["boundTokens"];
  const auto known = std::find(others.begin(), others.end(), Fingerprint(token));
  if (player["token"] == Fingerprint(token) || (known != others.end() && others.end() - known <= MOST_DEVICES)) {
    return Claim::Valid;
  }
  return known == others.end() ? Claim::Wrong : Claim::Dropped;
}

Json LogIn(Call& call) {
  const std::string device = call.Text("data[did]");
  Player* player = call.World.FindRegistered(call.Text("data[reguid]"));
  Json answer = {{"st", call.World.Now()}, {"ipv6", false}, {"srvs", call.Servers}};
  // The client's own version counts as current.
  answer["v"] = call.Text("v");
  const Claim claim = player == nullptr ? Claim::Dropped : Judge(*player, call.Text("data[regtoken]"));
  if (claim != Claim::Valid) {
    // His own device gets in without the token: its settings may be an older copy. One whose token was dropped has lost
    // the account to others, and gets its own.
    if (claim == Claim::Wrong && (device.empty() || (*player)["device"] != device)) {
      answer.update({{"user_id", 0}, {"key", ""}, {"error", static_cast<int>(Error::System)}});
      return answer;
    }
    const World::Registration made = call.World.Register(device);
    player = made.Player;
    answer["reguid"] = made.Id;
    answer["regtoken"] = made.Token;
  }
  EndImpossibleWaits(call.World, *player);
  answer["ig"] = (*player)["bindings"].empty();
  answer["user_id"] = player->Id;
  TellOfAnotherClient(call.World, *player);
  answer["key"] = call.World.OpenSession(*player);
  return answer;
}

// What lets one more device play his account.
Json HandOver(Player& owner) {
  const std::string token = NewSecret();
  owner["boundTokens"].push_back(Fingerprint(token));
  return {{"reg", {{"reguid", owner["registration"]}, {"regtoken", token}}},
          {"uinfo", {{"u_id", owner.Id}, {"un", owner.Name()}, {"lvl", owner.Level()}}}};
}

// Binds the account to the player's id on a platform, or offers the one that is bound to it. There is no platform here
// that could be asked whether the id is his.
Json Bind(Call& call) {
  const std::string identity = call.Text("data[playerId]");
  if (identity.empty()) {
    throw Refused{};
  }
  for (auto& [id, player] : call.World.Players()) {
    if (player["bindings"].value(call.Path, "") == Fingerprint(identity)) {
      return HandOver(player);
    }
  }
  call.Me()["bindings"][call.Path] = Fingerprint(identity);
  return Json::object();
}

// Experience within the present level.
Json Experience(const Call& call, std::size_t level, int now) {
  const Json& levels = call.World.Goods.List("levels");
  level = std::clamp<std::size_t>(level, 1, levels.size());
  const int begin = levels[level - 1]["e"];
  const int end = levels[std::min(level, levels.size() - 1)]["e"];
  return {{"cur", now}, {"min", begin}, {"max", end}};
}

// Three quests a day, others each day. Until he has done the tutorial, the first is that one's. New ones come only when
// the client asks for them: until then it can take the reward of an old one.
const Json& TodaysQuests(Call& call, Player& player) {
  Json& today = player["dcon"];
  const std::int64_t now = call.World.Now();
  if (!today.is_object() || today.value("eT", std::int64_t{0}) <= now) {
    std::vector<Json> quests;
    std::ranges::copy_if(call.World.Goods.List("quests"), std::back_inserter(quests),
                         [&](const Json& quest) { return IsQuestFor(call.World.Goods, player, quest); });
    today = {{"nT", 0}, {"eT", (now / DAY + 1) * DAY}};
    std::size_t next = static_cast<std::size_t>(now / DAY) * QUESTS_A_DAY;
    for (int place = 1; place <= QUESTS_A_DAY; ++place) {
      today["c" + std::to_string(place)] = quests.empty() ? Json(0) : quests[next++ % quests.size()]["i"];
      today["cs" + std::to_string(place)] = 0;
    }
    if (player["isUntaught"] == true) {
      today["c1"] = TUTORIAL_QUEST;
    }
  }
  return today;
}

// No battle begins while a kit lacks a weapon. After a rent the client remembers what stood there before, and it fills
// an empty place of the first kit; but not the place of a weapon that is gone from the catalogue, or belongs elsewhere
// now.
void FillKits(World& world, Player& player) {
  const auto isLeftToClient = [&](const Json& kit, int place, int id) {
    if (id == 0) {
      return kit["sid"] == 1;
    }
    const Json* own = player.Owned("we", id);
    const Json* item = world.Goods.Find("weapons", "w_id", id);
    return own != nullptr && IsRentOver(world, *own) && item != nullptr && item->at("ws") == place;
  };
  for (Json& kit : player["ukit"]["we"]) {
    for (int place = 1; place <= 3; ++place) {
      const std::string key = "s" + std::to_string(place);
      Json& id = kit[key];
      if (id != 0 && WeaponAt(world, player, place, id) == nullptr) {
        Give(world, player, "we", world.Goods.NewPlayer().at("ukit")["we"][0][key], 0);
      }
      if (const Json* weapon = WeaponAt(world, player, place, id);
          weapon != nullptr && !isLeftToClient(kit, place, id)) {
        id = (*weapon)["id"];
      }
    }
  }
}

// The profile of somebody who is only there for the tables.
Json RegularInfo(const Call& call, int id) {
  const Json* regular = call.World.Goods.Find("regulars", "i", id);
  if (regular == nullptr) {
    throw Refused{};
  }
  const Json& row = *regular;
  const int level = row["l"];
  const int ratio = std::max(row["kd"].get<int>(), 1);
  const int dailyKills = std::max(row["k"].get<int>(), 1);
  // As many battles as lead to his level, each with as many kills, and the rest as on his ordinary day.
  constexpr int BATTLE_EXPERIENCE = 1150;
  constexpr int BATTLE_KILLS = 9;
  const int battles = Experience(call, level, 0)["min"].get<int>() / BATTLE_EXPERIENCE;
  const int kills = battles * BATTLE_KILLS;
  const auto total = [&](const char* key) { return row[key].get<int>() * kills / dailyKills; };
  const int wins = battles * ratio / (ratio + 1000);
  const Json statistics = {{"k", kills},
                           {"d", kills * 1000 / ratio},
                           {"hs", total("h")},
                           {"dom", total("d")},
                           {"ka", total("a")},
                           {"w", wins},
                           {"l", battles - wins},
                           {"pt", battles * 5},
                           {"mki", 10 + level / 2},
                           {"mpo", 1000 + level * 65}};
  constexpr int FIRST_RIFLE = 41;
  const Json rifle = {{"wid", FIRST_RIFLE + id % 6},
                      {"k", kills},
                      {"hs", total("h")},
                      {"hi", kills * 6},
                      {"sh", kills * (14 + id % 9)}};
  Json experience = Experience(call, level, 0);
  experience["cur"] = experience["min"].get<int>() + level * level * 10;
  return {{"info", {{"u_id", id}, {"un", row["n"]}, {"lvl", level}, {"trop", row["tr"]}, {"exp", experience}}},
          {"pr", {{"cid", 1 + id % 6}, {"fid", 1 + id % 13}}},
          {"sA", {{"wd", Json::array({rifle}).dump()}, {"ud", statistics.dump()}}}};
}

// Also of other players, who show less of themselves.
Json UserInfo(Call& call) {
  const int asked = call.Number("ui");
  Player* player = asked == 0 ? call.Player : call.World.Find(asked);
  if (player == nullptr) {
    return RegularInfo(call, asked);
  }
  if (asked == 0) {
    EnterSeason(call.World, *player);
    FillKits(call.World, *player);
    // The levels may have asked for less when he reached his.
    const int begin = Experience(call, player->Level(), 0)["min"];
    (*player)["experience"] = std::max((*player)["experience"].get<int>(), begin);
  }
  Json answer = {{"info", (*player)["info"]}, {"pr", (*player)["pr"]}, {"cl", (*player)["cl"]}};
  answer["info"]["exp"] = Experience(call, (*player)["info"].value("lvl", 1), (*player)["experience"]);
  answer["sA"] = {{"wd", (*player)["weaponStatistics"].dump()}, {"ud", (*player)["statistics"].dump()}};
  if (player == call.Player) {
    server::Player& me = *player;
    // What an answer tells, no save has to: the client asks by its own id for the statistics alone.
    if (asked == 0) {
      me["owed"].clear();
      me["hasNews"] = false;
      answer["dcon"] = TodaysQuests(call, me);
      if (const Json& lost = me[ClanLink::LOST]; !lost.is_null()) {
        answer["cl"] = lost;
      }
    } else {
      me["untold"].erase("statistics");
      me["untold"].erase("weapons");
    }
    answer.update({{"ukit", me["ukit"]},
                   {"d", {{"scur", me["info"]["scur"]}, {"bcur", me["info"]["bcur"]}}},
                   {"evs", me["events"]},
                   {"conf", {{"mdr", me["rights"]}}},
                   {"ads", me["ads"]},
                   {"sea", me["sea"]}});
  }
  return answer;
}

Json Inventory(Call& call) {
  call.Me()["untold"].erase("gr");
  call.Me()["untold"].erase("bo");
  return {{"st", call.World.Now()}, {"data", call.Me()["inventory"]}};
}

Json BaseData(Call& call) {
  std::string packs;
  for (const Json& pack : call.Me()["packs"]) {
    packs += (packs.empty() ? "" : ",") + pack.dump();
  }
  AdvanceAchievements(call.World.Goods, call.Me());  // what he begins with counts before his first save, too
  return {{"bpa", packs}, {"uach", call.Me()["achievements"]}, {"abi", call.Me()["abilities"]}};
}

const Endpoints FOR_ANYBODY({{"region/", [](Call&) { return Json{{"region", "EU"}}; }},
                             {"auth/reg/", &LogIn},
                             {"auth/au/", &LogIn}},
                            Access::Anybody);

const Endpoints FOR_PLAYERS({{"pl/i/", &UserInfo},
                             {"pl/inv/", &Inventory},
                             {"pl/bd/", &BaseData},
                             {"account/cg/", &Bind},
                             {"account/cfb/", &Bind},
                             {"account/cgc/", &Bind},
                             {"account/chw/", &Bind},
                             {"dbg/battle/", [](Call&) { return Json::object(); }}});

}  // namespace
}  // namespace server
