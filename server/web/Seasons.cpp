// The daily rewards, and the passes that begin anew with each season.
#include "server/Gifts.h"
#include "server/web/Calendar.h"
#include "server/web/Web.h"

namespace server {
namespace {

constexpr int DAY = 86400;
constexpr int DAILY_REWARD = 1;

void GiveStep(World& world, Player& player, const Json& step) {
  static const Kinds REWARDS = {{1, "vcur"}, {2, "rcur"}, {3, "pcur"}, {12, "wep"}, {19, "cd"},      {20, "bo"},
                                {21, "md"},  {22, "we"},  {23, "wr"},  {24, "ch"},  {25, "premium"}, {26, "ks"}};
  const std::string shelf = REWARDS.at(step["vT"]);
  const int value = step["v"];
  if (shelf.ends_with("cur")) {
    Give(world, player, shelf, 0, value);
  } else if (shelf == "premium") {
    Give(world, player, shelf, 0, value * 3600);
  } else if (shelf == "bo") {
    Give(world, player, shelf, value, step["vC"]);
  } else if (shelf == "ch") {
    Give(world, player, shelf, value, 1);
  } else if (OwnsForGood(world, player, shelf, value)) {
    Credit(world, player, {{"vcur", step.value("vO", 0)}});
  } else {
    Give(world, player, shelf, value, 0);
  }
}

// The one that comes next on a track that the player has; null after the last.
const Json* NextStep(const World& world, const Json& own) {
  const Json& steps = world.Goods.List("season steps");
  const auto isNext = [&own](const Json& step) { return step["season"] == own["sid"] && step["ind"] == own["s"]; };
  const auto next = std::find_if(steps.begin(), steps.end(), isNext);
  return next == steps.end() ? nullptr : &*next;
}

// The player's season, with the step that comes next; both are there, or the request is refused.
std::pair<Json*, const Json*> Asked(Call& call, int season) {
  for (Json& own : call.Me()["sea"]) {
    if (own["sid"] == season) {
      if (const Json* step = NextStep(call.World, own)) {
        return {&own, step};
      }
    }
  }
  throw Refused{};
}

// Whether he can take the next step; he then has it.
bool TakeStep(World& world, Player& player, Json& own) {
  const Json* step = NextStep(world, own);
  if (step == nullptr || player["info"]["scur"] < (*step)["cV"]) {
    return false;
  }
  GiveStep(world, player, *step);
  own["s"] = own["s"].get<int>() + 1;
  return true;
}

Json TakeDailyReward(Call& call) {
  const auto [own, step] = Asked(call, DAILY_REWARD);
  if (std::stoll((*own)["d"].get<std::string>()) >= call.World.Now()) {
    throw Refused{};
  }
  GiveStep(call.World, call.Me(), *step);
  const Json& steps = call.World.Goods.List("season steps");
  const auto days =
      std::count_if(steps.begin(), steps.end(), [](const Json& s) { return s["season"] == DAILY_REWARD; });
  (*own)["s"] = (*own)["s"].get<int>() % days + 1;
  (*own)["d"] = std::to_string((call.World.Now() / DAY + 1) * DAY);
  return call.Signed(Change::CompleteSeasonItem);
}

// One without a price isn't sold.
bool IsFree(const Json& season) {
  return season.contains("sc") && std::ranges::all_of(season["sc"], [](const Json& sum) { return sum == 0; });
}

// A pass at its first step.
Json Begun(int season) {
  return {{"sid", season}, {"st", 0}, {"s", 1}, {"d", ""}};
}

Json ActivateSeason(Call& call) {
  const int id = call.Number("id");
  const Json* season = call.World.Goods.Find("seasons", "i", id);
  if (season == nullptr || season->value("gid", 0) < 1 || !season->contains("sc")) {
    throw Refused{};
  }
  // A client that has stayed open still shows the last season. He pays for the one that goes on.
  EnterSeason(call.World, call.Me());
  Json& own = call.Me()["sea"];
  if (std::none_of(own.begin(), own.end(), [id](const Json& s) { return s["sid"] == id; })) {
    call.World.Pay(call.Me(), (*season)["sc"]);
    own.push_back(Begun(id));
  }
  return {{"d", call.Me()["info"]}};
}

Json TakeSeasonStep(Call& call) {
  Json& own = *Asked(call, call.Number("sid")).first;
  if (own["s"] != call.Number("st") || !TakeStep(call.World, call.Me(), own)) {
    throw Refused{};
  }
  return call.Signed(Change::CompleteSeasonItem);
}

const Endpoints SEASONS({{"sea/dbc/", &TakeDailyReward}, {"sea/a/", &ActivateSeason}, {"sea/c/", &TakeSeasonStep}});

}  // namespace

std::int64_t SeasonEnd(std::int64_t now) {
  constexpr int SEASON = 13 * 7 * DAY;
  return (now / SEASON + 1) * SEASON;
}

void EnterSeason(World& world, Player& player) {
  for (Json& own : player["sea"]) {
    // Its days may be fewer than they were.
    if (own["sid"] == DAILY_REWARD && NextStep(world, own) == nullptr) {
      own["s"] = 1;
    }
  }
  const std::int64_t end = SeasonEnd(world.Now());
  const std::int64_t known = player["seasonEnd"].is_null() ? end : player["seasonEnd"].get<std::int64_t>();
  // One beyond the next season's comes from a clock that was ahead. The next one's stays: its pass may be paid for.
  const bool isDoubtful = known > SeasonEnd(end);
  player["seasonEnd"] = isDoubtful ? end : std::max(known, end);
  if (known >= end) {
    return;
  }
  Json kept = Json::array();
  for (Json& own : player["sea"]) {
    const Json* season = world.Goods.Find("seasons", "i", own["sid"]);
    const bool isPass = season == nullptr || season->at("gid") > 0;
    while (isPass && TakeStep(world, player, own)) {
    }
    if (!isPass) {
      kept.push_back(own);
    } else if (season != nullptr && IsFree(*season)) {
      kept.push_back(Begun(own["sid"]));
    }
  }
  player["sea"] = std::move(kept);
  player["info"]["scur"] = 0;
}

}  // namespace server
