// The catalogue's lists. The client keeps them, and only asks whether its checksum still holds.
#include "engine/text/DateTime.h"
#include "server/web/Calendar.h"
#include "server/web/Web.h"

namespace server {
namespace {

// Clients read a date as one of their own zone, which is this machine's.
std::string DateText(std::int64_t time) {
  return engine::DateTime::FromUnixSeconds(time).ToLocal().ToText();
}

// Copies the steps whose "season" equals the owner's "i". That key is dropped from each copy, as
// the steps end up inside their owner; the catalogue's rows stay untouched. An owner without steps
// gets an empty array, not null.
Json Grouped(const Json& steps, const Json& owner) {
  Json own = Json::array();
  for (const Json& step : steps) {
    if (step["season"] == owner["i"]) {
      own.push_back(step);
      own.back().erase("season");
    }
  }
  return own;
}

Json BaseLists(const World& world) {
  const Catalogue& goods = world.Goods;
  Json answer = {{"ach", goods.List("achievements")}, {"abil", goods.List("abilities")},
                 {"dquest", goods.List("quests")},    {"maps", goods.List("maps")},
                 {"fl", goods.List("flags")},         {"cd", goods.List("cards")},
                 {"md", goods.List("medals")},        {"nlvlr", goods.List("level rewards")},
                 {"sea", goods.List("seasons")},      {"cnf", goods.List("settings")}};
  for (Json& season : answer["sea"]) {
    // Only a season without an end of its own gets the computed one, the end of the running 13
    // weeks. When that date moves on, the checksum in Cached changes too and clients get the list
    // anew.
    if (!season.contains("eD")) {
      season["eD"] = DateText(SeasonEnd(world.Now()));
    }
    season["il"] = Grouped(goods.List("season steps"), season);
  }
  for (const Json& league : goods.List("leagues")) {
    // Maps a league's "k" to the pair [from, to]. A "to" of 0 means no upper limit, as Leagues in
    // People.cpp reads it.
    answer["ls"][league["k"].get<std::string>()] = {league["from"], league["to"]};
  }
  return answer;
}

Json ShopItems(const World& world) {
  const Catalogue& goods = world.Goods;
  const auto items = [&](const char* list) { return Json{{"items", goods.List(list)}}; };
  return {{"weap", items("weapons")},
          {"part", {{"weap", goods.List("weapon parts")}}},
          {"wear", items("wears")},
          {"enh", items("enhancers")},
          {"bp", items("blueprints")},
          {"ch", items("chests")},
          {"gr", items("grenades")},
          {"bo", items("boosters")},
          {"ks", goods.List("killstreaks")},
          {"upg",
           {{"weap", goods.List("weapon upgrades")},
            {"wear", goods.List("wear upgrades")},
            {"ks", goods.List("killstreak upgrades")}}}};
}

Json Sets(const World& world) {
  const Catalogue& goods = world.Goods;
  return {{"week", goods.List("offers of the week")}, {"assemblage", goods.List("sets")}};
}

// Those of today. One that is marked "only today" ends with the day.
Json ItemPacks(const World& world) {
  constexpr int ONLY_TODAY = 6;
  constexpr int DAY = 86400;
  const int today = engine::DateTime::FromUnixSeconds(world.Now()).Day();
  // Rounds up to the next multiple of a day: at 100000 the division gives 1, and 2 * 86400 is
  // 172800. Exactly on a multiple it is the following one.
  const std::string end = DateText((world.Now() / DAY + 1) * DAY);
  Json packs = Json::array();
  for (const Json& pack : world.Goods.List("item packs")) {
    // "ord" counts from 1 and the notes from 0. A pack with an empty note is there every day; any
    // other note must be a number, or std::stoi throws.
    const std::string& day = world.Goods.Note("item packs", pack["ord"].get<std::size_t>() - 1, "day");
    if (day.empty() || std::stoi(day) == today) {
      packs.push_back(pack);
      if (pack["p"] == ONLY_TODAY) {
        packs.back()["eD"] = end;
      }
    }
  }
  return packs;
}

Json Bank(const World& world) {
  const Catalogue& goods = world.Goods;
  return {{"iap", goods.List("gold packs")},
          {"prem", goods.List("premium")},
          {"bmon", goods.List("currency packs")},
          {"bpack", ItemPacks(world)}};
}

// The list is built for every request, so a match saves only the sending, not the work.
Endpoint Cached(Json (*list)(const World&)) {
  return [list](Call& call) {
    Json answer = list(call.World);
    // Taken over the bare list, before "crc" joins it, so that an unchanged list gives the same
    // characters next time.
    const std::string checksum = Fingerprint(answer.dump()).substr(0, 8);
    if (call.Text("crc") == checksum) {
      answer = Json::object();
    }
    answer["crc"] = checksum;
    return answer;
  };
}

const Endpoints LISTS({{"shop/base/", Cached(&BaseLists)},
                       {"shop/items/", Cached(&ShopItems)},
                       {"shop/assemb/", Cached(&Sets)},
                       {"shop/bank/", Cached(&Bank)}});

}  // namespace
}  // namespace server
