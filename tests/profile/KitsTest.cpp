/*
 * Checks kits and medals on objects built from records in memory, without fetching any. A
 * UserKitsController made from JSON decides which kits exist, and a kit at first knows its items
 * only by id. Once the inventory lists are filled and Inventory::OnLoad is raised, the ids become
 * items, and an item counts as used while the selected kit holds it. The tests therefore fill the
 * lists first and raise OnLoad by hand.
 */
#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/json/BaseLists.h"
#include "data/json/Catalogue.h"
#include "data/json/UserInfo.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/MedalSlot.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "tests/support/Support.h"

namespace {

using GameLogic::JSON::JSON_LocalUserTotalInfo;
using testing::HasSubstr;

class KitsTest : public test::EngineTest {
 protected:
  // The record's type is deduced, so a caller names only the item. It is marked as bought because
  // a kit doesn't show what isn't owned.
  template <class Item, class Record>
  static std::shared_ptr<Item> Own(Record record) {
    auto item = std::make_shared<Item>(record);
    item->SetBuyed(true);
    return item;
  }
  // With these kits bought, and nothing in them.
  static std::shared_ptr<UserKitsController> MakeKits(const std::vector<int>& bought) {
    // All five lists have to be there, even if empty, because the controller throws when one is
    // missing.
    JSON_LocalUserTotalInfo json;
    auto& kits = json.ukit.emplace();
    kits.we.emplace();
    kits.wr.emplace();
    kits.gr.emplace();
    kits.bo.emplace();
    kits.ks.emplace();
    for (const int slot : bought) {
      // Sets the number of the kit alone and leaves its places at their defaults, so the kit is
      // bought but bare.
      kits.we->push_back({slot});
      kits.wr->push_back({slot});
      kits.gr->push_back({slot});
      kits.bo->push_back({slot});
      kits.ks->push_back({slot});
    }
    return std::make_shared<UserKitsController>(json);
  }
};

TEST_F(KitsTest, TheServerTellsWhichKitsAreBought) {
  // A player who is no admin has three kits, whatever more the server lists. An admin gets five
  // when all are bought, but with 1 and 5 alone it stays at three, and the fifth is not shown.
  const struct {
    bool IsAdmin;
    std::vector<int> Bought;
    std::vector<bool> AreBought;
  } cases[] = {{false, {1, 2}, {true, true, false}},
               {false, {1, 2, 3, 4, 5}, {true, true, true}},
               {true, {1, 2, 3, 4, 5}, {true, true, true, true, true}},
               {true, {1}, {true, false, false}},
               {true, {1, 5}, {true, false, false}}};
  for (const auto& each : cases) {
    // Has to be set before MakeKits, since the controller is built according to it.
    LocalUser::Permission().Admin = each.IsAdmin;
    std::vector<bool> areBought;
    const std::shared_ptr<UserKitsController> kits = MakeKits(each.Bought);
    for (const std::shared_ptr<UserKit>& kit : kits->Kits()) {
      // IsEmpty tells that a kit isn't bought, not that nothing is in it: the bought kits here are
      // bare and still not empty.
      areBought.push_back(!kit->IsEmpty());
    }
    EXPECT_EQ(areBought, each.AreBought);
  }

  // Without the first kit nothing is selected, and asking an unbought kit for its weapons throws.
  const auto unbought = MakeKits({2});
  EXPECT_EQ(unbought->SelectedKit(), nullptr);
  EXPECT_THROW((*unbought)[1]->WeaponSlot(), engine::NullReference);

  JSON_LocalUserTotalInfo json;
  EXPECT_THROW(UserKitsController{json}, engine::InvalidOperation);
  json.ukit.emplace().we.emplace();
  EXPECT_THROW(UserKitsController{json}, engine::InvalidOperation);
}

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

  const auto kits = MakeKits({1, 2});
  // Holds weapon 5 at the fourth place, wear 6 and grenade 7 at the second, and killstreak 8 at
  // the first.
  const auto kit = std::make_shared<UserKit>(
      1,
      UserKit::Items{
          .Weapons = {0, 0, 0, 5}, .Wears = {0, 6}, .Grenades = {0, 7, 0}, .Boosters = {}, .KillStreaks = {8, 0, 0}});
  kits->SetKit(1, kit);
  LocalUser::SetKitsCtrl(kits);
  EXPECT_FALSE(weapon->IsUsedByLocalUser());  // only its id is known
  Inventory& inventory = Inventory::Instance();
  inventory.Weapons() = {weapon};
  inventory.Wears() = {wear};
  inventory.Grenades() = {grenade};
  inventory.Killstreaks() = {killStreak};
  // Raised by hand, as no Init of the inventory does it here. The lists must be filled before, as
  // this is when the kit looks up its ids.
  Inventory::OnLoad();
  EXPECT_EQ(areUsed(), std::vector<bool>(4, true));
  EXPECT_EQ(kit->WeaponSlot().GetSlotID(4), 5);

  // The kit still has the weapon at its place, but one that is no longer owned reads as 0 and is
  // reported.
  weapon->SetBuyed(false);
  EXPECT_FALSE(weapon->IsUsedByLocalUser());
  EXPECT_EQ(kit->WeaponSlot().GetSlotID(4), 0);
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("[BaseSlot<Weapon>.GetSlotID(slot=4)]")));
  // A place that doesn't exist gives null and an error, not an exception.
  EXPECT_EQ(kit->WeaponSlot()[8], nullptr);
  EXPECT_THAT(TakeErrors(), testing::ElementsAre("[BaseSlot<Weapon>.this_get] Have no slot '8'!"));

  kits->SelectKit(2);
  EXPECT_EQ(areUsed(), std::vector<bool>(4, false));
  // There is no kit 7, so the choice falls back to the first, which holds the wear.
  kits->SelectKit(7);
  EXPECT_TRUE(wear->IsUsedByLocalUser());
}

TEST_F(KitsTest, AnEmptyPlaceShowsItsDefaultMedal) {
  std::vector<GameLogic::JSON::JSON_Medal> records(3);
  records[0].i = -1;
  records[2].i = 4;
  MedalsList::Instance().Init(records);
  // Turns an id into its position in the records: -1 is the first, 0 the second, and 4 the third.
  const auto medal = [](int id) { return MedalsList::Instance().Medals()[id == -1 ? 0 : id == 0 ? 1 : 2]; };
  EXPECT_TRUE(medal(-1)->IsUsedByLocalUser() && medal(0)->IsUsedByLocalUser());
  // The first place is empty and shows its default, -1. The second holds 4, so its default, 0, is
  // no longer in use.
  LocalUser::MedalSlot().Init(0, 4);
  Inventory::Instance().Medals() = {medal(4)};
  Inventory::OnLoad();
  EXPECT_TRUE(medal(-1)->IsUsedByLocalUser() && medal(4)->IsUsedByLocalUser());
  EXPECT_FALSE(medal(0)->IsUsedByLocalUser());
}

}  // namespace
