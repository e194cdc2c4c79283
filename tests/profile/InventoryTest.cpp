/*
 * Checks what the inventory and the kits hold once the client has read the player from the test
 * server, and what becomes of them when rents end, grenades run out or the game starts again. The
 * server's record has to be altered before Load, since Load is what brings it to the client. The
 * inventory, the shop and LocalUser are shared, so a restart is played by LocalUser::Clean,
 * FillShop and Load, in that order. What the client changes by itself goes back as requests, and
 * Taken waits for them before InKit reads the server's kit.
 */
#include "profile/Inventory.h"

#include "foundation/UnixTime.h"
#include "profile/DefaultUserKitReserveInitializer.h"
#include "profile/DurationManager.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/WeaponPartSlot.h"
#include "tests/profile/EquipmentTest.h"

namespace {

using server::Json;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Unix time of a noon in UTC: 19676 whole days and 43200 seconds. The ends of rents are given
// relative to it.
constexpr std::int64_t NOON = 1'700'049'600;

class InventoryTest : public test::EquipmentTest {
 protected:
  // The base class has logged in and filled the shop by now; the clock has to be set before a test
  // calls Load.
  InventoryTest() { Server.SetTime(NOON); }
  static Inventory& Mine() { return Inventory::Instance(); }
  // Keeps the order of the list, so ElementsAre also checks in which order items are held.
  template <class T>
  static std::vector<int> IDs(const std::vector<std::shared_ptr<T>>& items) {
    std::vector<int> ids;
    for (const std::shared_ptr<T>& item : items) {
      ids.push_back(item->ItemID());
    }
    return ids;
  }
};

TEST_F(InventoryTest, HoldsWhatTheServerTellsAndFillsTheKits) {
  Load();
  EXPECT_THAT(IDs(Mine().Weapons()), ElementsAre(41, 31, 11));
  // Compares pointers: the inventory holds the shop's own object, so a change to one is seen in
  // the other.
  EXPECT_EQ(Mine().Weapons()[0], Weapon(41));
  EXPECT_TRUE(Weapon(41)->IsBuyed());
  EXPECT_TRUE(Weapon(41)->PartSlot().IsSet(WeaponPart::Type::SKIN));
  EXPECT_EQ(Mine().Wears().size(), 6u);
  EXPECT_EQ(Grenade(10)->Count(), 10);
  EXPECT_EQ(Mine().Chests().size(), 2u);
  EXPECT_EQ(Mine().Blueprint().size(), 2u);
  EXPECT_EQ(Mine().Cards().size(), 1u);

  const UserKit& kit = Kit();
  EXPECT_TRUE(kit.WeaponSlot().AreAllWeaponEquipped());
  EXPECT_EQ(kit.View()[JexWearType::Heads], Wear(91));
  EXPECT_TRUE(kit.GrenadeSlot().IsSet(*Grenade(3)));
  EXPECT_TRUE(kit.BoosterSlot().IsSet(1));
  EXPECT_EQ(kit.KillStreakSlot().IsSet(*KillStreak(1)), KillStreakSlot::Slot::First);
  EXPECT_TRUE(Kit(2).IsEmpty());
  Run(20);
  EXPECT_THAT(TakeErrors(), IsEmpty());
  EXPECT_THAT(Requests("ukit/"), IsEmpty());

  // Told twice, it is the same.
  LoadInventory();
  // A second answer replaces the first. Were it added, there would be six weapons, and the first
  // chest would count 2.
  EXPECT_EQ(Mine().Weapons().size(), 3u);
  EXPECT_EQ(Mine().Chests()[0]->Count(), 1u);
}

TEST_F(InventoryTest, ARefusalLeavesItEmpty) {
  Load();
  bool isLoaded = false;
  Inventory::OnLoad.Add(&Mine(), "test", [&] { isLoaded = true; });
  // An empty answer lacks the result flag. Init throws, and what the earlier Load brought is gone
  // too.
  EXPECT_THROW(Mine().Init({}), engine::InvalidOperation);
  EXPECT_FALSE(Mine().Initialized());
  EXPECT_THAT(Mine().Weapons(), IsEmpty());
  GameLogic::JSON::JSON_Inventory nothing;
  nothing.result = true;
  // Any value that stands out will do: an answer that tells no time must leave the difference as
  // it was.
  UnixTime::TimeDifferenceWithPHP = 77;
  Mine().Init(nothing);
  EXPECT_TRUE(Mine().Initialized() && isLoaded);
  EXPECT_EQ(UnixTime::TimeDifferenceWithPHP, 77);
  // The handler writes to a local variable, but OnLoad is static and outlives the test, so it has
  // to go before the variable does.
  Inventory::OnLoad.Remove(&Mine(), "test");
}

TEST_F(InventoryTest, UnknownItemsAreReportedAndSkipped) {
  for (const char* shelf : {"bp", "en", "wr", "we", "wep", "gr", "bo", "ks", "cd", "md"}) {
    Give(shelf, {{"id", 9999}, {"eD", 0}, {"cnt", 1}});
  }
  Give("ch", {{"cT", 29}, {"cnt", 1}, {"opTime", 0}});
  Load();
  EXPECT_EQ(Mine().Weapons().size(), 3u);
  Run(50);
  // One line for each unknown item: ten shelves with id 9999 and the chest of type 29 make 11.
  EXPECT_EQ(std::ranges::count_if(TakeErrors(),
                                  [](const std::string& line) {
                                    return line.find("id=9999") != line.npos || line.find("id=29") != line.npos;
                                  }),
            11);
}

TEST_F(InventoryTest, ARentCountsToItsLastSecond) {
  // Weapon 42 has five seconds left, so it is owned and rented. The rents of 43 and 44 ended a
  // second ago: 43 is gone, while 44 stays owned because of its upgrade, though no longer as a
  // rent.
  const struct {
    int Weapon;
    std::int64_t End;
    int Upgrade;
    bool IsOwned;
    bool IsRented;
  } cases[] = {{42, NOON + 5, 0, true, true}, {43, NOON - 1, 0, false, false}, {44, NOON - 1, 5, true, false}};
  for (const auto& each : cases) {
    Give("we", {{"id", each.Weapon}, {"eD", each.End}, {"u_id", each.Upgrade}});
  }
  // An end of 0 means no enhancer at all, whereas a weapon with 0 is owned for good.
  Give("en", {{"id", 1}, {"eD", 0}});
  Give("en", {{"id", 2}, {"eD", NOON + 100}});
  Load();
  for (const auto& each : cases) {
    EXPECT_EQ(Weapon(each.Weapon)->IsBuyed(), each.IsOwned) << each.Weapon;
    EXPECT_EQ(Weapon(each.Weapon)->IsRentActive(), each.IsRented) << each.Weapon;
  }
  EXPECT_THAT(IDs(Mine().Enhancers()), ElementsAre(2));
}

TEST_F(InventoryTest, WhatRunsOutDoesSoAlsoAfterItWasReadAnew) {
  Give("we", {{"id", 42}, {"eD", NOON + 30}});
  Give("en", {{"id", 2}, {"eD", NOON + 30}});
  {
    const auto held = Server.Hold();
    Me()["info"]["pE"] = NOON + 30;
    // Replaces the whole shelf, so that Chests()[0] is surely the one being unlocked.
    Me()["inventory"]["ch"] = {{{"cT", Chests::ChestType::SUPPLY}, {"cnt", 1}, {"opTime", NOON + 30}}};
  }
  Load();
  // Called once, between the two loads, so what the second Load brings must be counted down
  // without another Init.
  DurationManager::Instance().Init();
  RunSeconds(2);
  Server.SetTime(NOON + 2);
  Load();
  const auto isRunning = [this] {
    return std::array{Weapon(42)->IsBuyed(), !Mine().Enhancers().empty(), LocalUser::HavePremium(),
                      Mine().Chests()[0]->IsUnlockingInProgress()};
  };
  EXPECT_THAT(isRunning(), testing::Each(true));
  // With the two seconds before, 32 have passed, and all four ends lay at 30.
  RunSeconds(30);
  EXPECT_THAT(isRunning(), testing::Each(false));
}

TEST_F(InventoryTest, AfterARentTheWeaponBeforeComesBack) {
  Give("we", {{"id", 42}, {"eD", NOON + 30}});
  Load();
  DurationManager::Instance().Init();
  std::vector<int> ended;
  Mine().OnItemTimerEnd.Add(&Mine(), "test",
                            [&](const std::shared_ptr<JexItem>& item) { ended.push_back(item->ItemID()); });
  Weapon(42)->EquipToLocalUser();
  // The place remembers the weapon it held before the rented one, and goes back to it when the
  // rent ends.
  EXPECT_EQ(Kit().WeaponSlot().GetPrevWpnID(1), 41);
  Taken(1);
  EXPECT_EQ(InKit("we", "s1"), 42);

  ASSERT_TRUE(Await([&] { return !ended.empty(); }));
  EXPECT_THAT(ended, ElementsAre(42));
  EXPECT_FALSE(Weapon(42)->IsBuyed());
  EXPECT_THAT(IDs(Mine().Weapons()), ElementsAre(41, 31, 11));
  EXPECT_EQ(Kit().WeaponSlot()[1], Weapon(41));
  EXPECT_EQ(Kit().WeaponSlot().GetPrevWpnID(1), -1);
  // Taken counts from the start, not from its last call: one change for putting 42 in, one for the
  // return of 41.
  Taken(2);
  EXPECT_EQ(InKit("we", "s1"), 41);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(InventoryTest, AfterARentNoKitShowsTheWeaponAnyMore) {
  {
    const auto held = Server.Hold();
    for (server::Json& part : Me()["ukit"]) {
      // A copy, not a reference, because push_back may move the elements of the array.
      server::Json kit = part.at(0);
      kit["sid"] = 2;
      part.push_back(kit);
    }
  }
  Give("we", {{"id", 42}, {"eD", NOON + 30}});
  Load();
  DurationManager::Instance().Init();
  Kit(1).WeaponSlot().Set(Weapon(42), true);
  Kit(2).WeaponSlot().Set(Weapon(42), true);
  Taken(2);
  ASSERT_TRUE(Await([] { return !Weapon(42)->IsBuyed(); }));
  // Two changes put the rented weapon into the kits, and two more bring 41 back, one for each kit.
  Taken(4);
  for (const int kit : {1, 2}) {
    EXPECT_EQ(Kit(kit).WeaponSlot()[1], Weapon(41)) << kit;
    EXPECT_EQ(InKit("we", "s1", kit), 41) << kit;
  }
}

TEST_F(InventoryTest, TheWeaponBeforeComesBackAlsoAfterARentThatEndedMeanwhile) {
  Give("we", {{"id", 42}, {"eD", NOON + 1000}});
  Load();
  Weapon(42)->EquipToLocalUser();
  Taken(1);
  // The rent ends at NOON + 1000, while the game is not running. The saved kit still names 42, so
  // the return to 41 has to happen during Load.
  Server.SetTime(NOON + 2000);
  LocalUser::Clean();
  FillShop();
  Load();
  EXPECT_EQ(Kit().WeaponSlot()[1], Weapon(41));
  Taken(2);
  EXPECT_EQ(InKit("we", "s1"), 41);
}

TEST_F(InventoryTest, AfterARestartNothingOfTheOldRunIsLeft) {
  Load();
  // Holding the old object keeps its address from being used again, so the comparison below can't
  // be fooled by a new object at the same place.
  const std::shared_ptr<::Weapon> old = Weapon(41);
  LocalUser::Clean();
  FillShop();
  PutInKit("gr", "s1", 3);  // at the wrong place
  PutInKit("gr", "s2", 10);
  Load();
  EXPECT_EQ(Kit().WeaponSlot()[1], Weapon(41));
  EXPECT_NE(Kit().WeaponSlot()[1], old);
  // Both were put right, by one request that names both.
  Taken(1);
  EXPECT_THAT(Requests("ukit/"), ElementsAre("ukit/sgr/&sid=1&s1=10&s2=3&s3=0"));
}

TEST_F(InventoryTest, AReserveWaitsForAKitThatLacksWeapons) {
  Load();
  // The first restart finds a kit with all its weapons, so the reserve is neither used nor
  // dropped.
  DefaultUserKitReserveInitializer::Keep({.Weapons = {Weapon(41), Weapon(31), Weapon(11)}, .Wears = {Wear(11)}});
  LocalUser::Clean();
  FillShop();
  Load();
  EXPECT_NE(DefaultUserKitReserveInitializer::Backup, nullptr);
  EXPECT_THAT(Requests("ukit/"), IsEmpty());

  // Now a weapon and the hat are missing, and 0 stands for an empty place. The reserve fills both,
  // and is then dropped.
  PutInKit("we", "s1", 0);
  PutInKit("wr", "ha", 0);
  LocalUser::Clean();
  FillShop();
  Load();
  EXPECT_EQ(DefaultUserKitReserveInitializer::Backup, nullptr);
  EXPECT_EQ(Kit().WeaponSlot()[1], Weapon(41));
  Taken(2);
  EXPECT_EQ(InKit("we", "s1"), 41);
  EXPECT_EQ(InKit("wr", "ha"), 11);
  // The reserve has no such wear, so what the kit held here must survive.
  EXPECT_EQ(InKit("wr", "he"), 91);
}

TEST_F(InventoryTest, ANewItemIsMarkedUnlessItIsUsed) {
  Load();
  Mine().AddItem(Weapon(42), true);
  Mine().AddItem(Weapon(42), true);
  Mine().AddItem(Weapon(41), true);
  Mine().AddItem(nullptr, true);
  // Only 42 counts, and once although it was added twice: 41 is in the kit already, and null is
  // ignored.
  EXPECT_EQ(NewlyAddedItemsManager::GetNewItemsCount(JexItemType::WEAPON), 1);
  EXPECT_THAT(IDs(Mine().Weapons()), ElementsAre(41, 31, 11, 42));
  Mine().AddItem(Mine().WeaponParts()[0], true);
  EXPECT_THAT(IDs(Mine().WeaponParts()), ElementsAre(42));

  ShopManager& shop = ShopManager::Instance();
  shop.OnBuyWeaponRequestDone(Weapon(43), false);
  shop.OnBuyWeaponRequestDone(Weapon(44), true);
  EXPECT_EQ(Mine().Weapons().back(), Weapon(44));

  EXPECT_FALSE(Mine().AddBlueprint(9999, 1));
  const int before = Mine().Blueprint()[0]->CurrentCount();
  EXPECT_TRUE(Mine().AddBlueprint(Mine().Blueprint()[0]->ID(), 2));
  EXPECT_EQ(Mine().Blueprint()[0]->CurrentCount(), before + 2);
  EXPECT_EQ(Mine().Blueprint().size(), 2u);

  GameLogic::JSON::JSON_InventoryChest chest;
  chest.cT = 2;
  chest.cnt = 5;
  // Adds a single chest whatever cnt says: the count goes from 1 to 2, not to 6.
  Mine().AddChest(chest);
  EXPECT_EQ(Mine().Chests()[0]->Count(), 2u);
}

TEST_F(InventoryTest, WhoOwnsAnUpgradeOwnsNoneOfItsForms) {
  Give("we", {{"id", 1041}, {"eD", 0}});
  Load();
  // The server lists 41 as well, but the owned upgrade 1041 takes its place.
  EXPECT_FALSE(Weapon(41)->IsBuyed());
  EXPECT_TRUE(Weapon(1041)->IsBuyed());
}

TEST_F(InventoryTest, UsedUpGrenadesAreReplacedInTheKit) {
  Give("gr", {{"id", 2}, {"cnt", 3}});
  Load();
  // Asks for a spare: grenade 10 still has its ten here and is not the answer.
  EXPECT_EQ(Mine().GetNotEmptyGrenade(GrenadeSlotNumber::Explosive), Grenade(2));
  EXPECT_EQ(Mine().GetNotEmptyGrenade(GrenadeSlotNumber::Tactical), nullptr);
  Grenade(10)->ChangeCount(0, false);
  Grenade(3)->ChangeCount(0, false);
  // The first place changes from 10 to 2. For the second there is no spare, so 3 stays though it
  // is used up.
  LocalGrenadeSlot::EquipNotEmptyGrenades();
  EXPECT_EQ(Kit().GrenadeSlot().GetEquippedGrenade(1), Grenade(2));
  EXPECT_EQ(Kit().GrenadeSlot().GetEquippedGrenade(2), Grenade(3));
  Taken(1);
  EXPECT_EQ(InKit("gr", "s1"), 2);
  // What has no replacement keeps its place, for when the player buys more.
  EXPECT_EQ(InKit("gr", "s2"), 3);
  EXPECT_THAT(TakeErrors(), IsEmpty());

  // The server's word of it was lost, and he is read anew.
  {
    // The saved kit names grenade 2, which now has none left, while 10 has four again. Load itself
    // has to make the exchange.
    const auto held = Server.Hold();
    (*Me().Owned("gr", 2))["cnt"] = 0;
    (*Me().Owned("gr", 10))["cnt"] = 4;
  }
  Load();
  EXPECT_EQ(Kit().GrenadeSlot().GetEquippedGrenade(1), Grenade(10));
}

}  // namespace
