/*
 * Checks where the contents of a chest go once they are known. Drop builds a result by hand and
 * gives it straight to AddItemsFromResult, so no chest has to be opened on the server. Ordinary
 * chests are checked through the player's currencies and inventory; the tutorial's chest also
 * equips the first two kits, and there the server's requests and kits are looked at too. The last
 * tests cover the grouping of drops, the names of chests and the price of a forced unlocking.
 */
#include "economy/ShopChestsManager.h"
#include "profile/DefaultUserKitReserveInitializer.h"
#include "profile/NewlyAddedItemsManager.h"
#include "tests/profile/EquipmentTest.h"

namespace {

using Chests::ChestResult;
using Chests::ChestType;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using enum Chests::ChestResult::DropType;
using Items = std::vector<ChestResult::Item>;

class ChestDropsTest : public test::EquipmentTest {
 protected:
  static void Drop(ChestType type, const Items& items) {
    // Made from an empty list and filled afterwards, so the drops don't pass through the reading
    // of JSON.
    const auto result = std::make_shared<ChestResult>(std::vector<GameLogic::JSON::JSON_ChestResult::JSON_Item>());
    result->Items = items;
    ShopManager::Instance().ChestsManager().AddItemsFromResult(type, result);
  }
  static std::shared_ptr<::Booster> Booster(int id) { return Find(ShopManager::Instance().Boosters(), id); }
  static std::shared_ptr<::Enhancer> Enhancer(int id) { return Find(ShopManager::Instance().Enhancers(), id); }
  static Inventory& Mine() { return Inventory::Instance(); }
};

TEST_F(ChestDropsTest, EachKindReachesItsPlace) {
  Load();
  int changes = 0;
  LocalUser::OnVCurAmountChangedEvent.Add(&Mine(), "test", [&] { ++changes; });
  const int credits = LocalUser::VCur();
  const int experience = LocalUser::Exp();
  const int boosters = Booster(1)->Count();
  const int blueprints = Mine().Blueprint()[0]->CurrentCount();
  Drop(ChestType::COMMON, {{VCUR, 0, 10},
                           {VCUR, 0, 5},
                           {EXP, 0, 7},
                           {ENHANCER, 2, 100},
                           {WEAPON_PART, 63, 1},
                           {WEAPON_PART, 63, 1},
                           {BOOSTER, 1, 3},
                           {BOOSTER, 1, 65536},
                           {GRENADE, 2, 4},
                           {CARD, 4, 1},
                           {BLUEPRINT_WEAPON, 1, 2},
                           {WEAR, 45, 1},
                           {KILLSTREAK, 5, 1}});
  // Two drops of credits, 10 and 5, give two notices and 15 in sum: they aren't merged beforehand.
  EXPECT_EQ(changes, 2);
  EXPECT_EQ(LocalUser::VCur(), credits + 15);
  EXPECT_EQ(LocalUser::Exp(), experience + 7);
  EXPECT_NEAR(Enhancer(2)->RentDurationLeft()->TotalSecLeft(), 101, 1);
  // The same part dropped twice is held once.
  EXPECT_EQ(std::ranges::count(Mine().WeaponParts(), 63, &JexItem::ItemID), 1);
  // Of the two booster drops only the 3 counts: 65536 is 2 to the 16th, and its low 16 bits are
  // zero.
  EXPECT_EQ(Booster(1)->Count(), boosters + 3);
  EXPECT_EQ(Grenade(2)->Count(), 4);
  EXPECT_EQ(Mine().Grenades().back(), Grenade(2));
  EXPECT_EQ(Mine().Cards().back()->ItemID(), 4);
  EXPECT_EQ(Mine().Blueprint()[0]->CurrentCount(), blueprints + 2);
  EXPECT_TRUE(Wear(45)->IsBuyed() && KillStreak(5)->IsBuyed());
  EXPECT_EQ(NewlyAddedItemsManager::GetNewItemsCount(JexItemType::WEAR), 1);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ChestDropsTest, WhatCannotBeAddedIsReportedAndCostsNothingElse) {
  Load();
  // A listener that throws must not keep the remaining drops from the player.
  LocalUser::OnRCurAmountChangedEvent.Add(&Mine(), "test", [] { throw engine::InvalidOperation("a window fails"); });
  const int keys = LocalUser::PVPCur();
  // The keys stand last on purpose of the check: they arrive only if each failure before them is
  // contained.
  Drop(ChestType::COMMON,
       {{RCUR, 0, 1}, {static_cast<ChestResult::DropType>(99), 0, 1}, {WEAPON, 41, 0}, {WEAR, 9999, 0}, {PCUR, 0, 2}});
  LocalUser::OnRCurAmountChangedEvent.Remove(&Mine(), "test");
  Run(20);
  const std::vector<std::string> log = TakeLog();
  EXPECT_TRUE(Contains(log, "a window fails"));
  EXPECT_TRUE(Contains(log, "Drop type 99 does not exist"));
  EXPECT_TRUE(Contains(log, "Already has some level of its item"));
  EXPECT_EQ(Mine().Weapons().size(), 3u);
  EXPECT_EQ(LocalUser::PVPCur(), keys + 2);
}

// A weapon that is owned for good never runs out.
TEST_F(ChestDropsTest, RentsAddUpAndEndWithOwnership) {
  Load();
  Drop(ChestType::COMMON, {{WEAPON_TEMPORAL, 44, 100}, {WEAPON_TEMPORAL, 44, 50}});
  // 100 and 50 seconds add up, with a little over for rounding up; the second rent doesn't replace
  // the first.
  EXPECT_NEAR(Weapon(44)->RentDurationLeft()->TotalSecLeft(), 152, 2);
  Drop(ChestType::COMMON, {{WEAPON, 44, 0}});
  // Owning the weapon removes the rent, and a rent dropped later must not bring an end date back.
  EXPECT_FALSE(Weapon(44)->RentDurationLeft());
  Drop(ChestType::COMMON, {{WEAPON_TEMPORAL, 44, 100}});
  EXPECT_FALSE(Weapon(44)->RentDurationLeft());
  EXPECT_TRUE(Weapon(44)->IsBuyed());
}

// ---- the tutorial's chest

class FirstChestTest : public ChestDropsTest {
 protected:
  // The first two kits are bought, and hold nothing but a knife.
  FirstChestTest() {
    const auto held = Server.Hold();
    for (auto& [name, part] : Me()["ukit"].items()) {
      for (auto& [place, id] : part[0].items()) {
        // Every place is emptied except sid, which is the number of the kit and must stay.
        if (place != "sid") {
          id = 0;
        }
      }
      // Copied after the clearing, so the second kit is just as empty. The lines below count on
      // there having been one kit before, as they take the copy to be at index 1.
      part.push_back(part[0]);
      part[1]["sid"] = 2;
      // Sets s3 in both kits, to weapon 11 in the weapons part and to 0 in the others.
      part[0]["s3"] = part[1]["s3"] = name == "we" ? 11 : 0;
    }
    Me()["inventory"]["we"] = server::Json::array({{{"id", 11}, {"eD", 0}}});
    Me()["inventory"]["gr"] = server::Json::array();
    Me()["inventory"]["ks"] = server::Json::array();
    Me()["inventory"]["wr"] = server::Json::array();
  }
};

TEST_F(FirstChestTest, FillsEachKitWithWhatIsMeantForIt) {
  Load();
  // A machine gun, a sniper rifle and a pistol.
  ASSERT_EQ(Weapon(42)->WeaponType(), WeaponType::MACHINE_GUN);
  ASSERT_EQ(Weapon(101)->WeaponType(), WeaponType::SNIPER_RIFLE);
  // The machine gun is meant for the first kit and the sniper rifle for the second; the pistol,
  // the wear, the killstreaks and the booster serve both.
  Drop(ChestType::TUTORIAL, {{WEAPON, 42, 0},
                             {WEAPON, 101, 0},
                             {WEAPON, 31, 0},
                             {WEAR, 12, 0},
                             {GRENADE, 10, 5},
                             {GRENADE, 3, 5},
                             {KILLSTREAK, 1, 0},
                             {KILLSTREAK, 2, 0},
                             {BOOSTER, 1, 5}});
  ASSERT_TRUE(Await(&Ajax::Complete));
  for (const int slot : {1, 2}) {
    SCOPED_TRACE(slot);
    EXPECT_EQ(Kit(slot).WeaponSlot()[1], Weapon(slot == 1 ? 42 : 101));
    EXPECT_EQ(InKit("we", "s1", slot), slot == 1 ? 42 : 101);
    EXPECT_EQ(InKit("we", "s2", slot), 31);
    EXPECT_EQ(InKit("wr", "ha", slot), 12);
    EXPECT_EQ(InKit("ks", "s2", slot), 2);
    EXPECT_EQ(InKit("bo", "s1", slot), 1);
  }
  EXPECT_EQ(InKit("gr", "s1"), 10);
  EXPECT_EQ(InKit("gr", "s2"), 3);
  // Weapons that were put on at once aren't counted as new.
  EXPECT_EQ(NewlyAddedItemsManager::GetNewItemsCount(JexItemType::WEAPON), 0);
  // One request for each kit, not one for each weapon.
  EXPECT_THAT(Requests("ukit/swe/").size(), 2u);
}

TEST_F(FirstChestTest, AKitWithoutWeaponsBorrowsThoseOfAFullOne) {
  Load();
  // No sniper rifle this time, so the second kit has nothing of its own and gets the weapons of
  // the first.
  Drop(ChestType::TUTORIAL, {{WEAPON, 42, 0}, {WEAPON, 31, 0}});
  ASSERT_TRUE(Await(&Ajax::Complete));
  EXPECT_EQ(InKit("we", "s1", 2), 42);
  EXPECT_EQ(InKit("we", "s2", 2), 31);
}

TEST_F(FirstChestTest, WithoutAFullKitTheInventoryHelps) {
  // Given before the loading, so it is in the inventory but not among the drops.
  Give("we", {{"id", 41}, {"eD", 0}});
  Load();
  // Without a weapon among the drops no kit becomes complete, so there is none to borrow from.
  // That is reported, and the first kit is filled with the owned weapon 41.
  Drop(ChestType::TUTORIAL, {{VCUR, 0, 10}});
  ASSERT_TRUE(Await(&Ajax::Complete));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("firstKitWithAllWpnsEquipped is null")));
  EXPECT_EQ(InKit("we", "s1"), 41);
  EXPECT_EQ(InKit("we", "s1", 2), 41) << "The server has filled that one when he came";
}

TEST_F(FirstChestTest, WithoutAKitTheItemsWait) {
  {
    const auto held = Server.Hold();
    for (auto& [name, part] : Me()["ukit"].items()) {
      // Leaves the player without any kit, so there is nothing to put the drops on.
      part = server::Json::array();
    }
  }
  Load();
  Drop(ChestType::TUTORIAL, {{WEAPON, 42, 0}, {WEAPON, 31, 0}, {GRENADE, 10, 5}});
  ASSERT_NE(DefaultUserKitReserveInitializer::Backup, nullptr);
  // The dropped weapons come first and the knife he already owned last. They are kept here, and no
  // kit request is sent.
  EXPECT_THAT(DefaultUserKitReserveInitializer::Backup->Weapons, ElementsAre(Weapon(42), Weapon(31), Weapon(11)));
  EXPECT_EQ(DefaultUserKitReserveInitializer::Backup->Grenade, Grenade(10));
  EXPECT_THAT(Requests("ukit/"), IsEmpty());
}

// ---- lists and records

TEST(ChestsTest, ListsOfDropsAreCutFilteredAndGrouped) {
  ChestResult result({{1, 0, 10, 0}, {22, 5, 0, 0}, {1, 0, 15, 0}});
  // A cut at the exact length takes nothing away.
  result.CutItemsArray(3);
  EXPECT_EQ(result.Items.size(), 3u);
  result.GroupIdenticalItems();
  // The two credit drops merge into 10 + 15 = 25 at the place of the first, although a weapon lay
  // between them.
  EXPECT_EQ(result.ToText(), "\n[Item] DType=VCUR, ItemID=0, Value=25\n[Item] DType=WEAPON, ItemID=5, Value=0\n");
  result.ApplyIDsFilter({5});
  EXPECT_EQ(result.Items.size(), 1u);
  result.ApplyDropTypesFilter({VCUR});
  EXPECT_THAT(result.Items, IsEmpty());
}

TEST(ChestsTest, NamesAndPrices) {
  using Chests::BaseChest;
  EXPECT_EQ(BaseChest::GetNameTerm(ChestType::COMMON_X3), "Chests/chest_COMMON_X3");
  EXPECT_EQ(BaseChest::GetPossibleDropTerm(static_cast<ChestType>(20)), "ChestsDrop/20");
  EXPECT_EQ(BaseChest::GetSpriteName(ChestType::COMMON_X3), "img_COMMON_X3");
  // This type has no picture under its own name and shows that of RARE.
  EXPECT_EQ(BaseChest::GetSpriteName(ChestType::LEVEL), "img_RARE");
  // Below 600 seconds the price is 5, even for a negative wait, and at 600 it jumps to 10. The
  // upper end is held at 32767, the largest signed 16-bit number, instead of overflowing.
  for (const auto& [seconds, price] : std::map<float, int>{
           {-1, 5}, {599, 5}, {600, 10}, {601, 10}, {1000, 17}, {3600, 61}, {86400, 1468}, {1e9, 32767}}) {
    EXPECT_EQ(ShopChestsManager::CalcForceUnlockGemPrice(seconds), price) << seconds;
  }
}

}  // namespace
