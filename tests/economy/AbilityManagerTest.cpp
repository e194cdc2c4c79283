/*
 * Checks the abilities a player can buy: which levels are shown, how their values change a number,
 * and how buying works out against a test server. Base levels go in through InitBaseList, and Init
 * then takes the levels that the player has, so the calls come in that order. The buying tests
 * make the server refuse, garble or lose answers and then compare the client with the server's own
 * state.
 */
#include "economy/AbilityManager.h"

#include "data/json/BaseLists.h"
#include "engine/text/Format.h"
#include "tests/economy/ShopTest.h"

namespace {

using namespace GameLogic::JSON;
using GameLogic::Ability::AbilityValues;
using GameLogic::Ability::ValueType;
using server::Fault;
using testing::ElementsAre;
using testing::IsEmpty;

class AbilityManagerTest : public test::ShopTest {
 protected:
  static AbilityManager& Abilities() { return AbilityManager::Instance(); }
  // Id and level of all levels that exist.
  static void Offer(const std::vector<std::pair<int, int>>& levels, const std::string& values = "") {
    std::vector<JSON_AbilityBase> records;
    for (const auto& [id, level] : levels) {
      records.push_back({.i = static_cast<std::uint32_t>(id), .l = static_cast<std::int16_t>(level), .v = values});
    }
    Abilities().InitBaseList(records);
  }
  // "7.2" is level 2 of ability 7; the next level follows after a blank, and "!" means that the player has it.
  static std::vector<std::string> Shown() {
    std::vector<std::string> all;
    for (const auto& ability : Abilities().ShowedList()) {
      all.push_back(Format("{0}.{1}{2}", ability->AbilityID(), ability->Level(), ability->IsBuyed() ? "!" : ""));
      if (const auto next = ability->NextLevel()) {
        all.back() += Format(" {0}", next->Level());
      }
    }
    return all;
  }
};

TEST_F(AbilityManagerTest, ShowsTheOwnedLevelOrTheFirst) {
  // An empty base list is refused, not taken as a game without abilities.
  EXPECT_THROW(Abilities().InitBaseList({}), engine::InvalidOperation);
  Offer({{8, 1}, {7, 3}, {7, 1}, {7, 2}, {9, 5}, {9, 6}});
  Abilities().Init({});
  // One entry for each ability, sorted by id whatever the order given, with the lowest level that
  // exists: 9 starts at 5.
  EXPECT_THAT(Shown(), ElementsAre("7.1 2", "8.1", "9.5"));
  // Level 6 of ability 8 is not in the base list, so ability 8 is neither shown nor counted as
  // owned.
  Abilities().Init({{.i = 7, .l = 2}, {.i = 8, .l = 6}});
  EXPECT_THAT(Shown(), ElementsAre("7.2! 3", "9.5"));
  EXPECT_EQ(Abilities().LocalUserAbilities().size(), 1u);
}

TEST_F(AbilityManagerTest, ValuesApplyInTheirOrder) {
  // Type 1 adds its number and type 2 a percentage, whose gain is rounded to the even neighbour
  // before it is added. 50 percent of 5 is 2.5, taken as 2, which gives 7; of 3 it is 1.5, also
  // taken as 2, which gives 5. In the second row 100 + 5 = 105, and the gain of 10.5 becomes 10,
  // so 115. The entries in the sixth row don't count, among them a cheal that is a number and not
  // a text.
  const struct {
    const char* Values;
    int From;
    int To;
  } cases[] = {{R"([{"t":"2","cheal":"10"},{"t":"1","cheal":"5"}])", 100, 115},
               {R"([{"t":"1","cheal":"5"},{"t":"2","cheal":"10"}])", 100, 115},
               {R"([{"t":"2","cheal":"5"},{"t":"2","cheal":"5"}])", 100, 110},
               {R"([{"t":"2","cheal":"50"}])", 5, 7},
               {R"([{"t":"2","cheal":"50"}])", 3, 5},
               {R"([{"t":"2","cspd":"50"},{"t":"0","cheal":"7"},{"t":"1","other":"7"},{"t":"1","cheal":9}])", 3, 3},
               {"", 3, 3}};
  for (const auto& each : cases) {
    Offer({{7, 1}}, each.Values);
    Abilities().Init({{.i = 7, .l = 1}});
    EXPECT_EQ(Abilities().GetNewValue(ValueType::CharacterHealth, each.From), each.To) << each.Values;
  }
  // A broken entry is left out while the others stay, and broken text gives an empty list. Each is
  // reported once.
  EXPECT_EQ(AbilityValues(R"([{"t":"1","cheal":"5"},{"t":"x","cheal":"5"}])").ValuesList.size(), 1u);
  EXPECT_THAT(AbilityValues("no JSON").ValuesList, IsEmpty());
  EXPECT_EQ(TakeErrors().size(), 2u);
}

// Whatever becomes of the answer, the client ends with the level and the balance that the server knows.
TEST_F(AbilityManagerTest, ABoughtLevelIsThatOfTheServer) {
  // The levels come from the server's own goods, so both sides agree on what can be bought.
  std::vector<JSON_AbilityBase> records;
  for (const server::Json& row : Server.TheWorld().Goods.List("abilities")) {
    records.push_back(*engine::Json::Read<JSON_AbilityBase>(row.dump()));
  }
  Abilities().InitBaseList(records);
  int bought = 0;
  AbilityManager::OnBuyAbility.Add(&Abilities(), "test", [&](const auto& ability) {
    ++bought;
    EXPECT_TRUE(ability->IsBuyed());
  });
  const Fault faults[] = {{.What = Fault::Kind::Delay, .Milliseconds = 30},
                          {.What = Fault::Kind::Refuse},
                          {.What = Fault::Kind::Answer, .Text = "no JSON"},
                          {.What = Fault::Kind::Ignore},
                          {.What = Fault::Kind::Lose}};
  for (const Fault& fault : faults) {
    SCOPED_TRACE(static_cast<int>(fault.What));
    {
      // The inner scope ends the hold before Load, which needs the server to answer. Each round
      // starts with the same money and no abilities.
      const auto held = Server.Hold();
      Me()["info"]["vcur"] = 50'000;
      Me()["abilities"] = server::Json::array();
    }
    Load();
    Abilities().Init({});
    Server.Break("buy/babil/", fault);
    Abilities().Buy(Abilities().ShowedList()[0]);
    Abilities().Buy(Abilities().ShowedList()[0]);  // a second touch
    ExpectAgreement();
    const auto held = Server.Hold();
    const server::Json& levels = Me()["abilities"];
    // Must be an ASSERT, as the client's first ability is read next whenever the server has one.
    ASSERT_EQ(Abilities().LocalUserAbilities().size(), levels.size());
    if (!levels.empty()) {
      EXPECT_EQ(Abilities().LocalUserAbilities()[0]->Level(), levels[0]["l"]);
    }
  }
  EXPECT_EQ(bought, 3);

  // Booked, but no answer came at all.
  Server.Break("buy/babil/", {.What = Fault::Kind::Lose});
  Abilities().Buy(Abilities().ShowedList()[0]->NextLevel());
  const std::size_t before = Requests("buy/babil/").size();
  // Waits for a further request, which shows that the client tries again by itself after the lost
  // answer.
  ASSERT_TRUE(Await([&] { return Requests("buy/babil/").size() > before; }));
  // From here on no purchase request is answered, so the client has to learn of level 2 in another
  // way.
  Server.Break("buy/babil/", {.What = Fault::Kind::Ignore, .Times = -1});
  ExpectAgreement();
  EXPECT_EQ(Abilities().LocalUserAbilities()[0]->Level(), 2);
}

TEST_F(AbilityManagerTest, WhoLacksMoneyIsTold) {
  Load();
  Offer({{1, 1}});
  Abilities().Init({});
  const auto queue = [] { return Popups()->GetQueue(GameUI::PopupPriority::Low).size(); };
  // Only code 101 opens a popup. Popups stay in the queue from one case to the next, so that case
  // has to come last.
  for (const auto& [answer, popups] : std::vector<std::pair<const char*, std::size_t>>{
           {R"({"result":false})", 0}, {R"({"result":false,"code":100})", 0}, {R"({"result":false,"code":101})", 1}}) {
    Answer("buy/babil/", answer);
    Abilities().Buy(Abilities().ShowedList()[0]);
    ASSERT_TRUE(Await(&Ajax::Complete));
    EXPECT_EQ(queue(), popups) << answer;
  }
  EXPECT_TRUE(Contains(TakeErrors(), "[AbilityManager.OnBuy] Response"));
}

}  // namespace
