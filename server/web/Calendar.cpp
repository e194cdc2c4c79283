#include "server/web/Calendar.h"

namespace server {

bool IsQuestFor(const Player& player, const Json& quest) {
  return quest.contains("lvl") && quest["lvl"] <= player.Level();
}

std::int64_t SeasonEnd(std::int64_t now) {
  constexpr int SEASON = 13 * 7 * 86400;
  return (now / SEASON + 1) * SEASON;
}

void EnterSeason(const World& world, Player& player) {
  const Json end = SeasonEnd(world.Now());
  const Json last = std::exchange(player["seasonEnd"], end);
  if (!last.is_null() && last != end) {
    Json& seasons = player["sea"];
    const auto isPass = [&world](const Json& own) {
      const Json* season = world.Goods.Find("seasons", "i", own["sid"]);
      return season == nullptr || season->at("gid") > 0;
    };
    seasons.erase(std::remove_if(seasons.begin(), seasons.end(), isPass), seasons.end());
    player["info"]["scur"] = 0;
  }
}

}  // namespace server
