// The catalogue's lists. The client keeps them, and only asks whether its checksum still holds.
#include "server/web/Web.h"

namespace server {
namespace {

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

Json BaseLists(const Catalogue& goods) {
  Json answer = {{"ach", goods.List("achievements")}, {"abil", goods.List("abilities")},
                 {"dquest", goods.List("quests")},    {"maps", goods.List("maps")},
                 {"fl", goods.List("flags")},         {"cd", goods.List("cards")},
                 {"md", goods.List("medals")},        {"nlvlr", goods.List("level rewards")},
                 {"sea", goods.List("seasons")},      {"cnf", goods.List("settings")}};
  for (Json& season : answer["sea"]) {
    season["il"] = Grouped(goods.List("season steps"), season);
  }
  for (const Json& league : goods.List("leagues")) {
    answer["ls"][league["k"].get<std::string>()] = {league["from"], league["to"]};
  }
  return answer;
}

Json ShopItems(const Catalogue& goods) {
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

Json Sets(const Catalogue& goods) {
  return {{"week", goods.List("offers of the week")}, {"assemblage", goods.List("sets")}};
}

Json Bank(const Catalogue& goods) {
  return {{"iap", goods.List("gold packs")},
          {"prem", goods.List("premium")},
          {"bmon", goods.List("currency packs")},
          {"bpack", goods.List("item packs")}};
}

Endpoint Cached(Json (*list)(const Catalogue&)) {
  return [list](Call& call) {
    Json answer = list(call.World.Goods);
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
