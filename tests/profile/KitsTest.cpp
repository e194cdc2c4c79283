#include "data/json/BaseLists.h"
#include "data/json/Catalogue.h"
#include "profile/LocalUser.h"
#include "profile/MedalSlot.h"
#include "profile/UserKitsController.h"
#include "tests/support/Support.h"

namespace {

using GameLogic::JSON::JSON_LocalUserTotalInfo;
using testing::HasSubstr;

class KitsTest : public test::EngineTest {
 protected:
  template <class Item, class Record>
  static std::shared_ptr<Item> Own(Record record) {
    auto item = std::make_shared<Item>(record);
    item->SetBuyed(true);
    return item;
  }
};

TEST_F(KitsTest, AnItemIsUsedWhileTheSelectedKitHoldsIt) {
  GameLogic::JSON::JSON_Weapon weaponRecord;
  weaponRecord.w_id = 5;
  GameLogic::JSON::JSON_Wear wearRecord;
  wearRecord.w_id = 6;
  wearRecord.wt = 9;
  GameLogic::JSON::JSON_Grenade grenadeRecord;
  grenadeRecord.id = 7;
  grenadeRecord.ws = 2;
  grenadeRecord.sn = "M84";
  GameLogic::JSON::JSON_KillStreak killStreakRecord;
  killStreakRecord.i = 8;
  const auto weapon = Own<Weapon>(weaponRecord);
  const auto wear = Own<Wear>(wearRecord);
  const auto grenade = Own<Grenade>(grenadeRecord);
  const auto killStreak = Own<KillStreak>(killStreakRecord);
  const auto areUsed = [&] {
    return std::vector<bool>{weapon->IsUsedByLocalUser(), wear->IsUsedByLocalUser(), grenade->IsUsedByLocalUser(),
                             killStreak->IsUsedByLocalUser()};
  };
  EXPECT_EQ(areUsed(), std::vector<bool>(4, false));

  JSON_LocalUserTotalInfo::JSON_UserKits::JSON_Weapon weapons;
  weapons.s4 = 5;
  JSON_LocalUserTotalInfo::JSON_UserKits::JSON_Wear wears;
  wears.he = 6;
  JSON_LocalUserTotalInfo::JSON_UserKits::JSON_Grenade grenades;
  grenades.s2 = 7;
  JSON_LocalUserTotalInfo::JSON_UserKits::JSON_KillStreak killStreaks;
  killStreaks.s1 = 8;
  const auto kit = std::make_shared<UserKit>(1, weapons, wears, grenades,
                                             JSON_LocalUserTotalInfo::JSON_UserKits::JSON_Booster(), killStreaks);
  const auto kits = std::make_shared<UserKitsController>();
  kits->SetKit(1, kit);
  kits->SetKit(2, std::make_shared<UserKit>(2));
  LocalUser::SetKitsCtrl(kits);
  EXPECT_FALSE(weapon->IsUsedByLocalUser());  // only its id is known
  kit->WeaponSlot().SyncWithInventory({weapon});
  kit->View().SyncWithInventory({wear});
  kit->GrenadeSlot().SyncWithInventory({grenade});
  kit->KillStreakSlot().SyncWithInventory({killStreak});
  EXPECT_EQ(areUsed(), std::vector<bool>(4, true));
  EXPECT_EQ(kit->WeaponSlot().GetSlotID(4), 5);

  weapon->SetBuyed(false);
  EXPECT_FALSE(weapon->IsUsedByLocalUser());
  EXPECT_EQ(kit->WeaponSlot().GetSlotID(4), 0);
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("[BaseSlot<Weapon>.GetSlotID(slot=4)]")));
  EXPECT_EQ(kit->WeaponSlot()[8], nullptr);
  EXPECT_THAT(TakeErrors(), testing::ElementsAre("[BaseSlot<Weapon>.this_get] Have no slot '8'!"));

  kits->SelectKit(2);
  EXPECT_EQ(areUsed(), std::vector<bool>(4, false));
  kits->SelectKit(7);
  EXPECT_TRUE(wear->IsUsedByLocalUser());
}

TEST_F(KitsTest, AnEmptyPlaceShowsItsDefaultMedal) {
  std::vector<GameLogic::JSON::JSON_Medal> records(3);
  records[0].i = -1;
  records[2].i = 4;
  MedalsList::Instance().Init(records);
  const auto medal = [](int id) { return MedalsList::Instance().Medals()[id == -1 ? 0 : id == 0 ? 1 : 2]; };
  EXPECT_TRUE(medal(-1)->IsUsedByLocalUser() && medal(0)->IsUsedByLocalUser());
  LocalUser::MedalSlot() = MedalSlot(0, 4);
  LocalUser::MedalSlot().SyncWithInventory({medal(4)});
  EXPECT_TRUE(medal(-1)->IsUsedByLocalUser() && medal(4)->IsUsedByLocalUser());
  EXPECT_FALSE(medal(0)->IsUsedByLocalUser());
}

}  // namespace
