/*
 * Filters the quests that can be offered to a player by the day, and cuts short stored waits that
 * reach too far ahead. The log-in ends such waits before it opens the session; the quests are
 * filtered when the day's choice is drawn anew. Both work on the player's own record and take
 * their limits from the catalogue or from fixed numbers.
 */
#include "server/web/Calendar.h"

namespace server {

bool IsQuestFor(const Catalogue& goods, const Player& player, const Json& quest) {
  // A quest without a level is never drawn.
  if (!quest.contains("lvl") || quest["lvl"] > player.Level()) {
    return false;
  }
  const std::string& code = quest["c"].get_ref<const std::string&>();
  // Only a code that starts with 1 asks for a weapon; the next two characters are its type, so
  // "103" gives 3. Type 0 needs none.
  const int type = code.starts_with('1') ? std::stoi(code.substr(1, 2)) : 0;  // of the weapon to kill with
  return type == 0 || std::ranges::any_of(player.Parts.at("inventory").at("we"), [&](const Json& weapon) {
           const Json* item = goods.Find("weapons", "w_id", weapon["id"]);
           return item != nullptr && weapon.value("eD", std::int64_t{0}) == 0 && item->at("wt") == type;
         });
}

void EndImpossibleWaits(World& world, Player& player) {
  constexpr int DAY = 86400;
  constexpr int ADVERT_PERIOD = 80;   // the setting, in minutes
  constexpr int REQUEST_PAUSE = 114;  // the setting, in seconds
  const Catalogue& goods = world.Goods;
  const std::int64_t now = world.Now();
  // Moves a moment to now when it lies beyond the longest wait: with 3600 seconds allowed, one
  // 5000 ahead becomes now, one 3000 ahead stays. A missing moment isn't created.
  const auto check = [now](Json& record, const char* moment, int longest) {
    if (record.contains(moment) && record[moment] > now + longest) {
      record[moment] = now;
    }
  };
  if (Json& today = player["dcon"]; today.is_object()) {
    check(today, "eT", DAY);
    check(today, "nT", QUEST_PAUSE);
  }
  for (Json& season : player["sea"]) {
    // The daily reward keeps its moment as a text; the passes have none.
    if (const std::string next = season["d"]; !next.empty() && std::stoll(next) > now + DAY) {
      season["d"] = "0";
    }
  }
  for (Json& chest : player["inventory"]["ch"]) {
    const Json* kind = goods.Find("chests", "t", chest["cT"]);
    // The longer of the chest's own minutes and the free chest's pause: 10 minutes still allow
    // 1800 seconds, 60 allow 3600.
    check(chest, "opTime", std::max(kind == nullptr ? 0 : kind->at("oM").get<int>() * 60, FREE_CHEST_PAUSE));
  }
  for (Json& killstreak : player["inventory"]["ks"]) {
    const Json* step = goods.Find("killstreak upgrades", "sid", killstreak["id"]);
    // Without a step in the catalogue no wait is possible, so an end in the future becomes now.
    check(killstreak, "u_eD", step == nullptr ? 0 : step->value("tm", 0) * 60);
  }
  check(player["ads"], "t", std::stoi(goods.Setting(ADVERT_PERIOD)) * 60);
  if (Json& next = player["nextBlueprintRequest"]; next > now + std::stoi(goods.Setting(REQUEST_PAUSE))) {
    next = 0;
  }
}

}  // namespace server
