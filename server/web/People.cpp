// Names, tables and other players.
#include "engine/text/Regex.h"
#include "engine/text/Unicode.h"
#include "server/web/Web.h"

namespace server {
namespace {

// Everybody that a player may meet in a table: those who are always there, and those who play here.
Json Everybody(const Call& call) {
  Json all = call.World.Goods.List("regulars");
  for (auto& [id, player] : call.World.Players()) {
    all.push_back(*call.World.PersonOf(id));
  }
  return all;
}

// Nothing but blanks of all kinds, marks without a letter, and what only joins or turns its neighbours. The last ones
// count as letters and symbols, and are empty all the same.
bool IsUnseen(const std::string& name) {
  static const engine::Regex UNSEEN(R"([\p{Z}\p{M}\p{Cc}\p{Cf}\x{115F}\x{1160}\x{2800}\x{3164}\x{FFA0}]*)");
  return UNSEEN.Fits(name);
}

void CheckName(const Call& call, const std::string& name) {
  if (LengthOf(name) < 3 || LengthOf(name) > 16) {
    throw Refused{Error::NameLength};
  }
  // One that breaks the line would look like another's wherever only its beginning has room.
  const bool breaksLine = std::ranges::any_of(name, [](unsigned char byte) { return byte < ' '; });
  if (breaksLine || IsUnseen(name)) {
    throw Refused{Error::NameInvalid};
  }
  const Json all = Everybody(call);
  if (std::any_of(all.begin(), all.end(), [&](const Json& player) { return player["n"] == name; })) {
    throw Refused{Error::NameExists};
  }
}

void PayForName(const Call& call, bool isPaid) {
  constexpr int PRICE = 20;  // the setting
  Json& free = call.Me()["info"]["fcn"];
  if (isPaid) {
    call.PaySetting(PRICE);
  } else if (free < 1) {
    throw Refused{Error::NameInvalid};
  } else {
    free = free.get<int>() - 1;
  }
}

// Alone among the answers, this one has the reason of a refusal in "err".
Endpoint Rename(bool isPaid) {
  return [isPaid](Call& call) {
    const std::string name = call.Text("name");
    try {
      CheckName(call, name);
      PayForName(call, isPaid);
    } catch (const Refused& refusal) {
      Json others = Json::array();
      if (refusal.Code == Error::NameExists) {
        others = {name + "1", "The" + name};
      }
      return Json{{"result", false}, {"err", {static_cast<int>(refusal.Code)}}, {"names", others}};
    }
    call.Me()["info"]["un"] = name;
    return call.Signed(Change::SetUserName);
  };
}

Json Leagues(Call& call) {
  Json answer = Json::object();
  Json all = Everybody(call);
  std::stable_sort(all.begin(), all.end(), [](const Json& a, const Json& b) { return a["tr"] > b["tr"]; });
  for (const Json& league : call.World.Goods.List("leagues")) {
    const std::string number = league["k"].get<std::string>().substr(1);
    Json players = Json::array();
    for (const Json& player : all) {
      if (player["tr"] >= league["from"] && (player["tr"] < league["to"] || league["to"] == 0)) {
        players.push_back(player);
      }
      if (player["i"] == call.Me().Id) {
        answer["u"] = player;
      }
    }
    answer["c" + number] = players.size();
    answer["l" + number] = std::move(players);
  }
  return answer;
}

// Each of the regulars has better days and worse ones.
Json BestOfYesterday(Call& call) {
  constexpr int DAY = 86400;
  std::mt19937 dice(static_cast<unsigned>(call.World.Now() / DAY));
  Json best = Json::array();
  for (const Json& player : call.World.Goods.List("regulars")) {
    Json entry = player;
    const int percent = std::uniform_int_distribution<int>(30, 170)(dice);
    for (const char* deeds : {"k", "h", "d", "a"}) {
      entry[deeds] = player[deeds].get<int>() * percent / 100;
    }
    entry.update({{"un", player["n"]}, {"ctag", ""}, {"e", entry["k"].get<int>() * 40}, {"cid", 1}});
    best.push_back(std::move(entry));
  }
  return {{"yb", best}};
}

Json ClearStatistics(Call& call) {
  constexpr int PRICE = 10;  // the setting
  const int type = call.Number("t");
  if (type != 1 && type != 2) {
    throw Refused{};
  }
  Json& kept = call.Me()[type == 1 ? "weaponStatistics" : "statistics"];
  // What is empty already costs nothing: the client may ask again when an answer got lost.
  if (!kept.empty()) {
    call.World.Pay(call.Me(), {{"tPr", std::stoi(call.World.Goods.Setting(PRICE))}});
    kept.clear();
  }
  return Json::object();
}

Json Search(Call& call) {
  Json found = Json::array();
  for (const Json& player : Everybody(call)) {
    if (engine::ToLower(player["n"].get<std::string>()).find(engine::ToLower(call.Text("v"))) != std::string::npos) {
      found.push_back({{"i", player["i"]}, {"n", player["n"]}, {"l", player["l"]}, {"t", player["tr"]}});
    }
  }
  return {{"names", found}};
}

// The achievements that a player has completed, for the medals that come with them.
Json Medals(Call& call) {
  Json done = Json::array();
  if (Player* player = call.World.Find(call.Number("id"))) {
    for (const Json& achievement : (*player)["achievements"]) {
      if (achievement["c"] == true) {
        done.push_back(achievement["i"]);
      }
    }
  }
  return {{"d", done}};
}

const Endpoints PEOPLE({{"pl/snamef/", Rename(false)},
                        {"pl/snamep/", Rename(true)},
                        {"stats/league/", &Leagues},
                        {"stats/ybest/", &BestOfYesterday},
                        {"stats/reset/", &ClearStatistics},
                        {"account/searcname/", &Search},
                        {"pvw/a/", &Medals}});

}  // namespace
}  // namespace server
