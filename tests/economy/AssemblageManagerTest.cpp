/*
 * Loads the assemblages and the shop, then buys a set while the test server misbehaves in various
 * ways. The sets are initialized before the shop's LoadComplete, and the same answer also supplies
 * the items of WeekItemsManager. The purchase test checks the event, the ownership of the set and
 * the kit after each fault.
 */
#include "economy/AssemblageManager.h"

#include "economy/WeekItemsManager.h"
#include "tests/economy/ShopTest.h"

namespace {

using server::Fault;
using testing::ElementsAre;

class AssemblageManagerTest : public test::ShopTest {
 protected:
  static AssemblageManager& Sets() { return AssemblageManager::Instance(); }
  // As the first loading does it: the sets, then the shop.
  void LoadSets() {
    Sets().Init(Fetch(WebUrls::ASSEMBLAGE_URL()));
    ShopManager::Instance().LoadComplete();
  }
};

TEST_F(AssemblageManagerTest, FindsItsItemsInTheShop) {
  LoadSets();
  ASSERT_EQ(Sets().Assemblages().size(), 4u);
  EXPECT_EQ(Sets().GetAssemblage(Wear(12)), Sets().Assemblages()[0]);
  EXPECT_EQ(Sets().GetAssemblage(Weapon(71)), Sets().Assemblages()[1]);
  EXPECT_EQ(Sets().GetAssemblage(Wear(11)), nullptr);
  EXPECT_EQ(Sets().Assemblages()[0]->Items().back(), Weapon(42));

  const WeekItemsManager& week = WeekItemsManager::Instance();
  ASSERT_NE(week.GetWeekItem(*Weapon(44)), nullptr);
  EXPECT_EQ(week.GetWeekItem(*Weapon(44))->Description(), "This week the Lynx prowls.");
  EXPECT_EQ(week.GetWeekItem(*Weapon(45)), nullptr);  // that is a wear's id
}

TEST_F(AssemblageManagerTest, ReadsWhatItCan) {
  EXPECT_THROW(Sets().Init(R"({"result":false})"), engine::InvalidOperation);
  EXPECT_THROW(Sets().Init("{}"), engine::InvalidOperation);
  Sets().Init(R"({"result":true,"assemblage":[{"id":70000,"items":"[]"},{"id":2,"items":"[]"}],
                  "week":"[{\"id\":1,\"it\":1,\"ii\":41},{\"id\":2},{\"id\":3,\"it\":1,\"ii\":42}]"})");
  // Only one of the two sets gets through. In the week's list, the entry without an item doesn't
  // stop the reading of the one after it.
  EXPECT_EQ(Sets().Assemblages().size(), 1u);
  EXPECT_EQ(WeekItemsManager::Instance().GetWeekItem(*Weapon(41)), nullptr);
  EXPECT_EQ(WeekItemsManager::Instance().GetWeekItem(*Weapon(42))->ID(), 3);
  // An answer without a week leaves the week's item from the call before in place.
  Sets().Init(R"({"result":true,"assemblage":[]})");
  EXPECT_NE(WeekItemsManager::Instance().GetWeekItem(*Weapon(42)), nullptr);
}

// What the player has isn't paid again, and both servers know what he wears now.
TEST_F(AssemblageManagerTest, ABoughtSetIsOwnedAndPutOn) {
  LoadSets();
  const std::shared_ptr<Assemblage> set = Sets().Assemblages()[0];
  std::vector<bool> answers;
  ShopManager::Instance().OnBuyAssemblageRequestDone.Add(
      &Sets(), "test", [&](const auto&, bool isBought) { answers.push_back(isBought); });
  const std::pair<Fault, bool> faults[] = {{{.What = Fault::Kind::Refuse}, false},
                                           {{.What = Fault::Kind::Answer, .Text = "no JSON"}, false},
                                           {{.What = Fault::Kind::Delay, .Milliseconds = 30}, true},
                                           {{.What = Fault::Kind::Ignore}, true},
                                           {{.What = Fault::Kind::Lose}, true}};
  // A copy, taken before the first purchase, so that each fault starts from the original kit and
  // not from what the last round put on.
  const auto parts = Me().Parts;
  for (const auto& [fault, isBought] : faults) {
    SCOPED_TRACE(static_cast<int>(fault.What));
    {
      const auto held = Server.Hold();
      Me().Parts = parts;
      Me()["info"]["vcur"] = 100'000;
      Me()["info"]["rcur"] = 5'000;
      // Wear 12 belongs to the first set, so the player already owns a part of what he buys.
      Me()["inventory"]["wr"].push_back({{"id", 12}});
    }
    LocalUser::Clean();
    FillShop();
    ShopManager::Instance().LoadComplete();
    Load();
    answers.clear();
    Server.Break("buy/bassem/", fault);
    ShopManager::Instance().BuyAssemblage(set);
    ShopManager::Instance().BuyAssemblage(set);  // a second touch
    ExpectAgreement();
    // In spite of two calls, a failed purchase is told once. One that succeeds raises the event
    // eight times, always with the same verdict.
    EXPECT_THAT(answers, testing::AllOf(testing::SizeIs(isBought ? 8 : 1), testing::Each(isBought)));
    EXPECT_EQ(set->IsBuyed(), isBought);
    EXPECT_EQ(InKit("wr", "ha") == 12 && InKit("we", "s1") == 42, isBought);
    if (isBought) {
      ShopManager::Instance().BuyAssemblage(set);
      // Checked without waiting: buying an owned set must leave no request open.
      EXPECT_TRUE(Ajax::Complete());
    }
  }
}

}  // namespace
