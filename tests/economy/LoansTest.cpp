#include "data/catalogue/Assemblage.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopUpgradesManager.h"
#include "foundation/UnixTime.h"
#include "profile/DurationManager.h"
#include "tests/economy/ShopTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using enum Chests::ChestResult::DropType;

constexpr std::int64_t NOON = 1'700'049'600;
// A chain; the player begins with the first in his kit.
constexpr int FIRST = 41;
constexpr int BETTER = 1041;

class LoansTest : public test::ShopTest {
 protected:
  LoansTest() {
    Server.SetTime(NOON);
    const auto held = Server.Hold();
    Me()["info"]["lvl"] = 20;
    Me()["info"]["vcur"] = 50'000;
    for (server::Json& part : Me()["ukit"]) {
      part.push_back(part[0]);
      part[1]["sid"] = 2;
    }
  }

  void Lend(int weapon, int seconds) { Give("we", {{"id", weapon}, {"eD", NOON + seconds}}); }
  void Own(int weapon) { Give("we", {{"id", weapon}, {"eD", 0}}); }
  void Start() {
    DurationManager::Instance().Clean();
    LocalUser::Clean();
    FillShop();
    Load();
    DurationManager::Instance().Init();
  }
  static void PutIntoAllKits(int weapon) {
    for (const int kit : {1, 2}) {
      Kit(kit).WeaponSlot().Set(Weapon(weapon), true);
    }
    AwaitAnswers();
  }
  void ExpectInAllKits(int weapon) {
    AwaitQuiet();
    for (const int kit : {1, 2}) {
      EXPECT_EQ(Kit(kit).WeaponSlot()[1], Weapon(weapon)) << kit;
      EXPECT_EQ(InKit("we", "s1", kit), weapon) << kit;
    }
  }
  static void Drop(const Chests::ChestResult::Item& item) {
    const auto result =
        std::make_shared<Chests::ChestResult>(std::vector<GameLogic::JSON::JSON_ChestResult::JSON_Item>());
    result->Items = {item};
    Shop().ChestsManager().AddItemsFromResult(Chests::ChestType::COMMON, result);
    AwaitAnswers();
  }
};

TEST_F(LoansTest, ABetterOneLeavesThePlayerHisOwn) {
  Lend(BETTER, 30);
  Start();
  EXPECT_TRUE(Weapon(FIRST)->IsBuyed() && Weapon(FIRST)->IsEnabled());
  ExpectInAllKits(FIRST);
  EXPECT_THAT(Requests("ukit/swe/"), IsEmpty());

  PutIntoAllKits(BETTER);
  Start();
  ExpectInAllKits(BETTER);
  ASSERT_TRUE(Await([] { return !Weapon(BETTER)->IsBuyed(); }));
  ExpectInAllKits(FIRST);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LoansTest, HisOwnComesBackWhenOneEndsWhileTheGameIsClosed) {
  Lend(BETTER, 30);
  Start();
  PutIntoAllKits(BETTER);
  Server.SetTime(NOON + 60);
  Start();
  EXPECT_FALSE(Weapon(BETTER)->IsBuyed());
  ExpectInAllKits(FIRST);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// The local server fills all kits but the first by itself.
TEST_F(LoansTest, EachKitThatAServerLeavesWithAnEndedLoanIsFilled) {
  Lend(42, -1);
  LocalUser::Clean();
  FillShop();
  server::Json info = server::Json::parse(Fetch(WebUrls::USER_INFO_EXTENDED_URL()));
  for (server::Json& kit : info["ukit"]["we"]) {
    kit["s1"] = 42;
  }
  LocalUser::Init(info.dump());
  LoadInventory();
  ExpectInAllKits(FIRST);
}

TEST_F(LoansTest, ThePlayerOfABetterOneKeepsItWhateverIsLent) {
  {
    const auto held = Server.Hold();
    (*Me().Owned("we", FIRST))["id"] = BETTER;
    for (server::Json& kit : Me()["ukit"]["we"]) {
      kit["s1"] = BETTER;
    }
  }
  Lend(FIRST, 30);
  Lend(42, 30);
  Start();
  ExpectInAllKits(BETTER);
  PutIntoAllKits(42);
  ASSERT_TRUE(Await([] { return !Weapon(42)->IsBuyed(); }));
  ExpectInAllKits(BETTER);
  EXPECT_TRUE(Weapon(BETTER)->IsBuyed());
  EXPECT_FALSE(Weapon(FIRST)->IsBuyed());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LoansTest, TheStepToWhatIsLentCanBeBought) {
  Lend(BETTER, 30);
  Start();
  PutIntoAllKits(BETTER);
  Kit(2).WeaponSlot().Set(Weapon(FIRST), true);
  auto& upgrades = Shop().UpgradesManager();
  EXPECT_TRUE(upgrades.BuyWeaponUpgrade(ShopUpgradesManager::GetUpgrade(upgrades.WeaponUpgrades(), 1, 1)));
  ExpectAgreement();
  ExpectTheSameWeapons();
  ExpectInAllKits(BETTER);
  Server.SetTime(NOON + 60);
  Start();
  ExpectInAllKits(BETTER);
  EXPECT_FALSE(Weapon(FIRST)->IsBuyed());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LoansTest, TheStepAfterWhatIsLentReplacesHisOwnToo) {
  Lend(BETTER, 1000);
  Start();
  Kit(2).WeaponSlot().Set(Weapon(BETTER), true);
  auto& upgrades = Shop().UpgradesManager();
  EXPECT_TRUE(upgrades.BuyWeaponUpgrade(ShopUpgradesManager::GetUpgrade(upgrades.WeaponUpgrades(), 1, 2)));
  ExpectInAllKits(2041);
  EXPECT_FALSE(Weapon(FIRST)->IsBuyed());
  Start();
  ExpectInAllKits(2041);
}

TEST_F(LoansTest, WhatWasUpgradedMeanwhileComesBack) {
  Own(42);
  Lend(44, 30);
  Start();
  PutIntoAllKits(44);
  auto& upgrades = Shop().UpgradesManager();
  EXPECT_TRUE(upgrades.BuyWeaponUpgrade(ShopUpgradesManager::GetUpgrade(upgrades.WeaponUpgrades(), 1, 1)));
  AwaitQuiet();
  ASSERT_TRUE(Await([] { return !Weapon(44)->IsBuyed(); }));
  EXPECT_EQ(Kit().WeaponSlot()[1], Weapon(BETTER));
}

TEST_F(LoansTest, WhatIsLentIsStillGiven) {
  Own(42);
  Lend(1042, 1000);
  Lend(1044, 1000);
  Lend(1071, 1000);
  Start();
  Drop({WEAPON, 44, 0});
  EXPECT_TRUE(Weapon(44)->IsBuyed());
  EXPECT_TRUE(Shop().UpgradesManager().ApplyUpgradableItemFromSetPack(Weapon(71)));
  EXPECT_TRUE(Weapon(71)->IsBuyed());
  EXPECT_FALSE(ShopUpgradesManager::IsOwnedForGood(*Weapon(1071)));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LoansTest, ARefusedGiftEndsNone) {
  Own(1044);
  Start();
  Drop({WEAPON_TEMPORAL, 44, 100});
  EXPECT_TRUE(Weapon(44)->IsRentActive());
  Drop({WEAPON, 44, 0});
  EXPECT_TRUE(Weapon(44)->IsRentActive() && Weapon(44)->IsBuyed());
  AwaitQuiet();
  EXPECT_TRUE(Contains(TakeLog(), "Already has some level of its item"));
}

}  // namespace
