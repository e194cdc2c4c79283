/*
 * Follows the news about items that can be upgraded: a rise in level adds them by kind, inspecting
 * one or the end of its loan takes it away, and Clean ends the reporting. The tests load the
 * inventory, call Init and only then change the level, as the news come from level changes that
 * happen after Init.
 */
#include "economy/UpgradesNotificationsManager.h"

#include "economy/BaseUpgrade.h"
#include "profile/DurationManager.h"
#include "tests/profile/EquipmentTest.h"

namespace {

using News = UpgradesNotificationsManager;
using testing::ElementsAre;
using testing::IsEmpty;

class UpgradesNotificationsManagerTest : public test::EquipmentTest {};

TEST_F(UpgradesNotificationsManagerTest, ANewLevelTellsWhatCanBeUpgradedNow) {
  Give("we", {{"id", 42}, {"eD", 0}});
  Load();
  News::Init();
  // A second Init must not double the entries: the matches below allow one each.
  News::Init();
  EXPECT_THAT(News::GetWeaponUpgrade(), IsEmpty());

  LocalUser::SetLevel(3);
  EXPECT_THAT(News::GetWeaponUpgrade(), ElementsAre(Weapon(41)));
  EXPECT_TRUE(Weapon(41)->Upgrade()->IsNewlyAvailable());
  EXPECT_EQ(News::GetCountWeaponUpgrade(Weapon(41)->WeaponType()), 1);
  EXPECT_EQ(News::GetCountWeaponUpgrade(Weapon(11)->WeaponType()), 0);
  News::RemoveInspectedWpnUpgrade(Weapon(42));
  EXPECT_TRUE(News::ExistWeaponUpgrade(Weapon(41)));
  News::RemoveInspectedWpnUpgrade(Weapon(41));
  LocalUser::SetLevel(3);  // nothing new
  EXPECT_FALSE(News::ExistWeaponUpgrade(Weapon(41)));

  LocalUser::SetLevel(4);
  EXPECT_THAT(News::GetWearUpgrade(), ElementsAre(Wear(41)));
  EXPECT_THAT(News::GetWeaponUpgrade(), IsEmpty());
  // What takes its time already is no news.
  KillStreak(1)->Upgrade()->SetDuration(Duration(100));
  LocalUser::SetLevel(5);
  EXPECT_THAT(News::GetKillStreakUpgrades(), IsEmpty());
  KillStreak(1)->Upgrade()->SetDuration({});
  // Level 5 was reached already, so the level falls to 4 first to make 5 a rise again.
  LocalUser::SetLevel(4);
  LocalUser::SetLevel(5);
  EXPECT_TRUE(News::ExistKillstreakUpgrade(KillStreak(1)));

  News::Clean();
  EXPECT_THAT(News::GetKillStreakUpgrades(), IsEmpty());
  LocalUser::SetLevel(3);
  EXPECT_THAT(News::GetWeaponUpgrade(), IsEmpty());
}

TEST_F(UpgradesNotificationsManagerTest, ALoanTakesItsMarkAlong) {
  Give("we", {{"id", 171}, {"eD", Server.TheWorld().Now() + 1000}});
  Load();
  News::Init();
  LocalUser::SetLevel(5);
  EXPECT_TRUE(News::ExistWeaponUpgrade(Weapon(171)));
  // Ends the loan by hand, without the 1000 seconds passing.
  DurationManager::Instance().OnEnd(Weapon(171));
  EXPECT_FALSE(News::ExistWeaponUpgrade(Weapon(171)));
}

}  // namespace
