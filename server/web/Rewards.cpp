// Chests, quests, achievements and levels: what a player gets for playing.
#include "server/GameLogic.h"
#include "server/Gifts.h"
#include "server/web/Calendar.h"
#include "server/web/Web.h"

namespace server {
namespace {

// ---- chests

const Json& ChestOf(const Call& call) {
  const Json* chest = call.World.Goods.Find("chests", "t", call.Number("cT"));
  if (chest == nullptr) {
    throw Refused{Error::ChestNotFound};
  }
  return *chest;
}

// An entry stays in the inventory when its count falls to 0, so a count below 1 is refused just
// like a missing entry.
Json& OwnedChest(Call& call) {
  Json* owned = call.Me().Owned("ch", call.Number("cT"), "cT");
  if (owned == nullptr || owned->value("cnt", 0) < 1) {
    throw Refused{Error::ChestNotFound};
  }
  return *owned;
}

// Checks neither price nor stock nor time: each caller has to settle these before it comes here.
Json Opened(Call& call) {
  Json answer = call.Signed(Change::OpenChest);
  answer["items"] = OpenChest(call.World, call.Me(), ChestOf(call));
  return answer;
}

Json BuyChest(Call& call) {
  const Json& chest = ChestOf(call);
  if (chest["iS"] != 1) {
    throw Refused{Error::ItemNotFound};
  }
  // Paid before anything is opened, so that an exception from Pay leaves the player without the
  // items.
  call.World.Pay(call.Me(), chest["sc"]);
  return Opened(call);
}

Json OpenOwnedChest(Call& call) {
  Json& owned = OwnedChest(call);
  const Json& chest = ChestOf(call);
  const bool takesTime = chest.value("free", false) && chest["oM"] > 0;
  const std::int64_t ready = owned.value("opTime", std::int64_t{0});
  // An "opTime" of 0 means that the unlocking hasn't begun. That stops only a free chest with
  // minutes to wait; others open at once. A time still ahead stops every chest.
  if (ready > call.World.Now() || (ready == 0 && takesTime)) {
    throw Refused{Error::ChestLocked};
  }
  owned["cnt"] = owned["cnt"].get<int>() - 1;
  // All chests of a type share one entry and one timer, so the next of them has to be unlocked
  // anew.
  owned["opTime"] = 0;
  return Opened(call);
}

Json UnlockChest(Call& call) {
  Json& owned = OwnedChest(call);
  // Asking again while the timer runs, or after it has run out, changes nothing and returns the
  // same time. With an "oM" of 180 the chest is ready 10800 seconds after the first request.
  if (owned.value("opTime", std::int64_t{0}) == 0) {
    owned["opTime"] = call.World.Now() + ChestOf(call)["oM"].get<int>() * 60;
  }
  return {{"opTime", owned["opTime"]}};
}

Json ForceChest(Call& call) {
  Json& owned = OwnedChest(call);
  const std::int64_t left = owned.value("opTime", std::int64_t{0}) - call.World.Now();
  // Below ten minutes the price is a flat 5. Above, it grows with the seconds left and is cut to a
  // whole number: an hour gives 3600 * 0.017 = 61.2, so 61.
  const int price = left < 600 ? 5 : static_cast<int>(static_cast<float>(left) * 0.017f);
  call.World.Pay(call.Me(), {{"tPr", price}});
  // Now and not 0, because OpenOwnedChest takes 0 for a chest whose unlocking hasn't begun.
  owned["opTime"] = call.World.Now();
  // The key is a Cyrillic letter.
  return {{"с", price}};
}

// A chest that is there again and again, some of them after an advert.
Json OpenFreeChest(Call& call) {
  const Json& chest = ChestOf(call);
  if (!chest.value("free", false)) {
    throw Refused{Error::ChestNotFound};
  }
  Json* owned = call.Me().Owned("ch", chest["t"], "cT");
  if (owned == nullptr) {
    // The entry is here to hold the timer. This method never lowers its count, so the chest comes
    // back after each pause.
    owned = &call.Me()["inventory"]["ch"].emplace_back(Json{{"cT", chest["t"]}, {"cnt", 1}});
  }
  if (owned->value("opTime", std::int64_t{0}) > call.World.Now()) {
    throw Refused{Error::ChestLocked};
  }
  const int minutes = chest["oM"];
  // A chest without minutes of its own waits for the common pause. The time is stored before
  // Opened gives the items, and the copy in "next" spares using the pointer after that.
  const std::int64_t next = call.World.Now() + (minutes > 0 ? minutes * 60 : FREE_CHEST_PAUSE);
  (*owned)["opTime"] = next;
  Json answer = Opened(call);
  answer["opTime"] = next;
  return answer;
}

// ---- quests

constexpr int TUTORIAL_QUEST = 250;
// Maps a quest's "rT" to a shelf. Achievements have their own table, in which 4 is "md" and not
// "pcur", so the two can't be merged.
const Kinds QUEST_REWARDS = {{1, "vcur"}, {2, "rcur"}, {3, "ch"}, {4, "pcur"}};
constexpr int KEYS_REWARD = 4;

// Amounts of money, or one chest of a type.
void GiveReward(Call& call, const Kinds& kinds, int kind, int value) {
  const std::string shelf = kinds.at(kind);
  const bool isMoney = shelf.ends_with("cur");
  // For money the value is the amount, for the rest it is the type: kind 1 with 500 gives 500 of
  // "vcur", kind 3 with 7 gives one chest of type 7. A kind that the table lacks makes at() throw.
  Give(call.World, call.Me(), shelf, isMoney ? 0 : value, isMoney ? value : 1);
}

// The keys of the asked place among today's quests, counted from 1.
struct QuestPlace {
  explicit QuestPlace(const Call& call) : Id("c" + call.Text("ind")), State("cs" + call.Text("ind")) {
    // For "ind" 2 the keys are "c2" and "cs2". The place must exist and its state be 0, which is
    // open. Asking contains() first keeps a made-up place from being added by operator[].
    if (!call.Me()["dcon"].contains(State) || call.Me()["dcon"][State] != 0) {
      throw Refused{};
    }
  }
  std::string Id;
  std::string State;
};

// The client counts the progress.
Json CompleteQuest(Call& call) {
  Json& today = call.Me()["dcon"];
  const QuestPlace place(call);
  const Json& quest = call.World.Goods.Get("quests", "i", today[place.Id]);
  GiveReward(call, QUEST_REWARDS, quest["rT"], quest["rV"]);
  if (quest["rT"] == KEYS_REWARD) {
    // The client doesn't add them by itself.
    call.World.Owe(call.Me(), SaveKey::MainStat_PVPcur, quest["rV"]);
  }
  // From here on QuestPlace refuses this place, so a repeated request can't bring the reward
  // twice.
  today[place.State] = 1;
  if (quest["i"] == TUTORIAL_QUEST) {
    call.Me()["isUntaught"] = false;  // and his first real quest doesn't wait
  } else {
    today["nT"] = call.World.Now() + QUEST_PAUSE;
  }
  SendSave(call.World, call.Me());
  return {{"nT", today["nT"]}, {"rT", quest["rT"]}, {"rV", quest["rV"]}};
}

Json ChangeQuest(Call& call) {
  Json& today = call.Me()["dcon"];
  const QuestPlace place(call);
  const Json& quests = call.World.Goods.List("quests");
  const auto isOpen = [&](const Json& quest) {
    return IsQuestFor(call.World.Goods, call.Me(), quest) && quest["i"] != today["c1"] && quest["i"] != today["c2"] &&
           quest["i"] != today["c3"];
  };
  // The next one in the list, from the beginning again after the last.
  const auto now = std::find_if(quests.begin(), quests.end(), [&](const Json& q) { return q["i"] == today[place.Id]; });
  // The current quest is itself in one of the three places, so isOpen passes over it. If it is no
  // longer in the catalogue, this range is empty and the search below starts from the beginning.
  auto next = std::find_if(now, quests.end(), isOpen);
  if (next == quests.end()) {
    next = std::find_if(quests.begin(), quests.end(), isOpen);
  }
  if (next == quests.end()) {
    throw Refused{};
  }
  today[place.Id] = (*next)["i"];
  return {{"id", (*next)["i"]}};
}

// ---- achievements and levels

Json TakeAchievementReward(Call& call) {
  static const Kinds REWARDS = {{1, "vcur"}, {2, "rcur"}, {3, "ch"}, {4, "md"}};
  const Json* achievement = call.World.Goods.Find("achievements", "id", call.Number("id"));
  for (Json& progress : call.Me()["achievements"]) {
    if (achievement != nullptr && progress["i"] == (*achievement)["id"] && progress["c"] == true) {
      // A reward already taken isn't refused: the client gets the same signed answer, but no
      // second gift.
      if (progress["r"] != true) {
        progress["r"] = true;
        GiveReward(call, REWARDS, (*achievement)["rT"], (*achievement)["r"]);
      }
      return call.Signed(Change::CompleteAchievement);
    }
  }
  throw Refused{};
}

Json ConfirmEvent(Call& call) {
  constexpr int CREDITS = 1;
  constexpr int LEVEL_ADVERT = 9;
  static const Kinds REWARDS = {{1, "vcur"}, {2, "rcur"}, {3, "pcur"}, {4, "bo"}, {5, "gr"}, {6, "ch"}};
  Json& events = call.Me()["events"];
  const auto isAsked = [&call](const Json& event) { return event["i"] == call.Number("ei"); };
  const auto event = std::find_if(events.begin(), events.end(), isAsked);
  if (event == events.end()) {
    throw Refused{};
  }
  // "d" is text that holds JSON, such as {"lvl":5}. The level has to be read before the erase,
  // which invalidates the iterator. Erasing ahead of the gifts lets each event pay only once.
  const int level = Json::parse((*event)["d"].get<std::string>())["lvl"];
  events.erase(event);
  // For an advert the game-logic server pays the credits once more.
  Json extra = Json::object();
  // A level without a row still counts as confirmed; it just brings nothing.
  if (const Json* row = call.World.Goods.Find("level rewards", "l", level)) {
    for (const Json& reward : Json::parse((*row)["i"].get<std::string>())) {
      const auto kind = REWARDS.find(reward["it"]);
      // Kinds that the table lacks are passed over here, whereas GiveReward would throw.
      if (kind != REWARDS.end()) {
        Give(call.World, call.Me(), kind->second, reward["id"], reward["v"]);
      }
      if (reward["it"] == CREDITS && call.Number("ads") == LEVEL_ADVERT) {
        extra["vcur"] = reward["v"];
      }
    }
  }
  return call.Signed(Change::ConfirmSEvent, std::move(extra));
}

// The game-logic server pays it, as it pays the battle.
Json DoubleBattleReward(Call& call) {
  // Takes the reward and empties its place in one go, so a second request finds nothing and is
  // refused.
  Json reward = std::exchange(call.Me()["lastBattle"], Json::object());
  if (reward.empty()) {
    throw Refused{};
  }
  return call.Signed(Change::BattleRewardX2, std::move(reward));
}

// Several paths share OpenFreeChest: "cT" chooses the chest, and the path makes no difference.
const Endpoints CHESTS({{"buy/bch/", &BuyChest},
                        {"ch/op/", &OpenOwnedChest},
                        {"ch/un/", &UnlockChest},
                        {"ch/fun/", &ForceChest},
                        {"ch/aop/", &OpenFreeChest},
                        {"ads/t10/", &OpenFreeChest},
                        {"ads/iapP/", &OpenFreeChest},
                        {"sub/cop/", &OpenFreeChest}});

const Endpoints PROGRESS({{"contract/cc/", &CompleteQuest},
                          {"contract/chc/", &ChangeQuest},
                          {"pl/ra/", &TakeAchievementReward},
                          {"pl/cev/", &ConfirmEvent},
                          {"ads/bx2/", &DoubleBattleReward}});

}  // namespace
}  // namespace server
