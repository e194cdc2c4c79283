/*
 * Lends weapons to the player for a time, next to those that he owns, and checks that each kit
 * gets back a weapon of his own when a loan ends, on the client and on the server alike. A test
 * writes loans and possessions into the server's data, lets the client begin anew with Start,
 * equips, and waits until the client itself notices the end. Direct changes of the player's record
 * are made while Server.Hold is kept. The last fixture plays random lives from a seed and compares
 * both sides after each deed.
 */
#include "data/catalogue/Assemblage.h"
#include "data/json/Bank.h"
#include "economy/BankManager.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopUpgradesManager.h"
#include "foundation/UnixTime.h"
#include "profile/DurationManager.h"
#include "profile/NewlyAddedItemsManager.h"
#include "server/Gifts.h"
#include "tests/economy/ShopTest.h"
#include "tests/support/Dice.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using enum Chests::ChestResult::DropType;

// In Unix seconds. 1'700'049'600 leaves 43'200 when divided by 86'400, so it is twelve o'clock
// UTC. The ends of loans are written as NOON plus some seconds, so they move together with the
// server's clock.
constexpr std::int64_t NOON = 1'700'049'600;
// A chain; the player begins with the first in his kit.
constexpr int FIRST = 41;
// Each level adds 1000 to the id: 41, 1041, 2041. Weapons of one chain therefore have the same
// remainder by 1000, on which Watch relies.
constexpr int BETTER = 1041;

class LoansTest : public test::ShopTest {
 protected:
  LoansTest() {
    Server.SetTime(NOON);
    const auto held = Server.Hold();
    Me()["info"]["lvl"] = 20;
    Me()["info"]["vcur"] = 50'000;
    // Each part of the equipment is a list with one record for each kit. The copy gets sid 2, so
    // the tests begin with two kits of the same content.
    for (server::Json& part : Me()["ukit"]) {
      part.push_back(part[0]);
      part[1]["sid"] = 2;
    }
  }

  // The record's eD is the time at which the loan ends. Negative seconds make a loan that is over
  // already, and the 0 in Own means that there is no end.
  void Lend(int weapon, int seconds) { Give("we", {{"id", weapon}, {"eD", NOON + seconds}}); }
  void Own(int weapon) { Give("we", {{"id", weapon}, {"eD", 0}}); }
  // Plays a restart of the client on the server's present data. The order matters: the old
  // durations and the user are forgotten first, and DurationManager begins only when the shop is
  // filled and the loans have been read.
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
  // Looks at the first place of both kits on both sides: in the client's slot and, as s1, in the
  // server's record.
  void ExpectInAllKits(int weapon) {
    AwaitQuiet();
    for (const int kit : {1, 2}) {
      EXPECT_EQ(Kit(kit).WeaponSlot()[1], Weapon(weapon)) << kit;
      EXPECT_EQ(InKit("we", "s1", kit), weapon) << kit;
    }
  }
  // Hands the client an item as if it came out of a common chest. The result is made from an empty
  // list and filled by hand, so no chest has to be opened. Where both sides shall agree, the
  // server's record has to be written separately, with Lend or Give.
  static void Drop(const Chests::ChestResult::Item& item) {
    const auto result =
        std::make_shared<Chests::ChestResult>(std::vector<GameLogic::JSON::JSON_ChestResult::JSON_Item>());
    result->Items = {item};
    Shop().ChestsManager().AddItemsFromResult(Chests::ChestType::COMMON, result);
    AwaitAnswers();
  }
};

// A lent 1041 must not displace the 41 that he owns: 41 stays enabled and in both kits, and no
// request changes a kit by itself.
TEST_F(LoansTest, ABetterOneLeavesThePlayerHisOwn) {
  Lend(BETTER, 30);
  Start();
  EXPECT_TRUE(Weapon(FIRST)->IsBuyed() && Weapon(FIRST)->IsEnabled());
  ExpectInAllKits(FIRST);
  EXPECT_THAT(Requests("ukit/swe/"), IsEmpty());

  PutIntoAllKits(BETTER);
  // The restart lies between the equipping and the end of the loan, so what the kits held before
  // has to be known to a client that has just begun.
  Start();
  ExpectInAllKits(BETTER);
  ASSERT_TRUE(Await([] { return !Weapon(BETTER)->IsBuyed(); }));
  ExpectInAllKits(FIRST);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LoansTest, EachKitGetsBackItsOwnAlsoWhenOneEndsWhileTheGameIsClosed) {
  Own(42);
  Own(43);
  Lend(45, 1000);  // that one stands in the kits before the other, and isn't what they get back
  // In the first round the loan ends while the client runs. In the second the clock goes to NOON +
  // 60, past the end at NOON + 30, before the client starts again.
  for (const bool isClosed : {false, true}) {
    Server.SetTime(NOON);
    Lend(44, 30);
    Start();
    // The kits get different weapons of his own, then both loans on top. When 44 ends, the way
    // back has to pass over 45, which still runs, and lead kit 1 to 43 and kit 2 to 42.
    Kit(1).WeaponSlot().Set(Weapon(43), true);
    Kit(2).WeaponSlot().Set(Weapon(42), true);
    PutIntoAllKits(45);
    PutIntoAllKits(44);
    if (isClosed) {
      Server.SetTime(NOON + 60);
      Start();
    }
    ASSERT_TRUE(Await([] { return !Weapon(44)->IsBuyed(); }));
    AwaitQuiet();
    for (const auto& [kit, weapon] : {std::pair(1, 43), {2, 42}}) {
      EXPECT_EQ(Kit(kit).WeaponSlot()[1], Weapon(weapon)) << kit;
      EXPECT_EQ(InKit("we", "s1", kit), weapon) << kit;
    }
    const auto held = Server.Hold();
    // Takes away the record of 44, the last one added, so that the next round can lend it afresh.
    Me()["inventory"]["we"].erase(Me()["inventory"]["we"].size() - 1);
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// With so many answers lost.
class KitWithLoanTest : public LoansTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Answers, KitWithLoanTest, testing::Values(1, 6));

TEST_P(KitWithLoanTest, GetsBackWhatTheLastOneHeld) {
  SetBalance("rcur", 50'000);
  Own(42);
  Lend(44, 30);
  Start();
  Kit(2).WeaponSlot().Set(Weapon(42), true);
  PutIntoAllKits(44);
  // The server books the new kit, but its answer gets lost, as many times in a row as the
  // parameter says.
  Server.Break("ukit/bkit/", {.What = server::Fault::Kind::Lose, .Times = GetParam()});
  LocalUser::KitsCtrl()->BuyNewSlot(3, {});
  Agree();
  AwaitQuiet();
  // The new kit begins with what kit 2 holds at that moment, the loan. When it ends, the new kit
  // needs the history of kit 2 as well: 42, and not the 41 that stood in kit 1.
  ASSERT_EQ(InKit("we", "s1", 3), 44);
  ASSERT_TRUE(Await([] { return !Weapon(44)->IsBuyed(); }));
  AwaitQuiet();
  EXPECT_EQ(InKit("we", "s1", 3), 42);
}

// A loan that ends before he has looked at it must take its mark along, or the count of new items
// would stay at 1 for a weapon that he no longer has. The second round learns of the end from a
// new reading of the inventory instead of the running clock.
TEST_F(LoansTest, WhatHeHasNeverLookedAtIsNoNewsAfterwards) {
  for (const bool isClosed : {false, true}) {
    Server.SetTime(NOON);
    Start();
    Lend(BETTER, 30);
    Drop({WEAPON_TEMPORAL, BETTER, 30});
    EXPECT_EQ(NewlyAddedItemsManager::GetNewItemsCount(JexItemType::WEAPON), 1);
    if (isClosed) {
      Server.SetTime(NOON + 60);
      LoadInventory();
    }
    ASSERT_TRUE(Await([] { return !Weapon(BETTER)->IsBuyed(); }));
    EXPECT_EQ(NewlyAddedItemsManager::GetNewItemsCount(JexItemType::WEAPON), 0);
    const auto held = Server.Hold();
    Me()["inventory"]["we"].erase(Me()["inventory"]["we"].size() - 1);
  }
}

TEST_F(LoansTest, AKitWithALoanThatEndedLongAgoGetsAnotherWeapon) {
  // Over one second before NOON, while both kits on the server still name the weapon. Nothing else
  // was equipped in this test that could come back, so the kits get the weapon that he began with.
  Lend(42, -1);
  {
    const auto held = Server.Hold();
    for (server::Json& kit : Me()["ukit"]["we"]) {
      kit["s1"] = 42;
    }
  }
  Start();
  ExpectInAllKits(FIRST);
}

TEST_F(LoansTest, ThePlayerOfABetterOneKeepsItWhateverIsLent) {
  {
    // Turns the record of 41 into one of 1041, and the kits with it. Now the better form is his
    // own and the lower one will be the loan, the reverse of the other tests.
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
  // 42 gives way to 1041, although a loan of 41 was there too. A lower level never shows as his
  // while he owns the higher one.
  ExpectInAllKits(BETTER);
  EXPECT_TRUE(Weapon(BETTER)->IsBuyed());
  EXPECT_FALSE(Weapon(FIRST)->IsBuyed());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LoansTest, TheStepToWhatIsLentCanBeBought) {
  Lend(BETTER, 30);
  Start();
  PutIntoAllKits(BETTER);
  // One kit holds the loan and the other his own 41, so a single purchase has to put things right
  // in both.
  Kit(2).WeaponSlot().Set(Weapon(FIRST), true);
  auto& upgrades = Shop().UpgradesManager();
  // The last argument picks the step in the chain: 1 leads from 41 to 1041, and 2, as in the next
  // test, to 2041.
  EXPECT_TRUE(upgrades.BuyWeaponUpgrade(ShopUpgradesManager::GetUpgrade(upgrades.WeaponUpgrades(), 1, 1)));
  ExpectAgreement();
  ExpectTheSameWeapons();
  ExpectInAllKits(BETTER);
  // The loan of 30 seconds would be over by now. Since the step was paid for, 1041 has to stay.
  Server.SetTime(NOON + 60);
  Start();
  ExpectInAllKits(BETTER);
  EXPECT_FALSE(Weapon(FIRST)->IsBuyed());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// Kit 1 holds his own 41 and kit 2 the lent 1041. The step to 2041 replaces both, and a restart
// must not bring the loan back into a kit, though it still has most of its 1000 seconds.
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

// The kit held 41 when the loan went in, and 41 became 1041 in the meantime. So the weapon that
// was noted no longer exists for him, and its better form has to take the place.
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

// Loans of higher levels don't count as having the item. So 44 can still come out of a chest and
// 71 out of a set pack, and 1071 remains a mere loan afterwards.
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

// He owns 1044, so 44 for good is turned down as a lower level of the same chain. The refusal must
// leave the running rent of 44 as it was.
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

TEST_F(LoansTest, APartThatIsPaidForAfterTheEndOfOneIsFree) {
  constexpr int RED_DOT = 1;
  Lend(42, 30);
  Start();
  const std::shared_ptr<WeaponPart> part = ShopManager::Find(Shop().WeaponParts(), RED_DOT);
  {
    // With the answers held back, the loan of 42 ends while the purchase is under way. He still
    // gets the part that he paid for, but it sits on no weapon, since the one it was meant for is
    // gone.
    const auto held = Server.Hold();
    Shop().BuyWeaponPart(part, Weapon(42));
    Agree();
    ASSERT_TRUE(Await([] { return !Weapon(42)->IsBuyed(); }));
    EXPECT_FALSE(part->IsBuyed());
  }
  AwaitQuiet();
  EXPECT_TRUE(part->IsBuyed());
  EXPECT_FALSE(part->IsEquippedWithAnyWeapon());
}

// Also before the first save, and when an earlier count was higher.
TEST_F(LoansTest, NoneCountsAsAWeaponThatHeOwns) {
  constexpr int COLLECTOR = 22;
  // A player without this achievement yields an empty JSON value, which equals no number, so a
  // missing count can't pass for a right one.
  const auto counted = [this] {
    const server::Json data = server::Json::parse(Fetch(WebUrls::BASE_DATA_URL()));
    const auto found = std::ranges::find_if(data["uach"], [](const auto& each) { return each["i"] == COLLECTOR; });
    return found == data["uach"].end() ? server::Json() : (*found)["v"];
  };
  EXPECT_EQ(counted(), 3);
  Lend(42, 30);
  Lend(43, -1);
  EXPECT_EQ(counted(), 3);
  {
    const auto held = Server.Hold();
    // A saved count of 4 stands above the three weapons that he owns. It has to fall back to 3,
    // and reach 4 only when 44 is really his.
    Me()["achievements"] = {{{"i", COLLECTOR}, {"v", 4}, {"c", false}, {"r", false}}};
  }
  EXPECT_EQ(counted(), 3);
  Own(44);
  EXPECT_EQ(counted(), 4);
}

// Lives of players to whom weapons are lent again and again. Short here; a seed plays so many:
//   LIVES=100 build/debug/tests --gtest_filter='*LivesWithLoans*/0'
class LivesWithLoansTest : public LoansTest, public testing::WithParamInterface<int>, protected test::Dice {
 protected:
  // The copy is taken when the other constructors have set up level, money and two kits, so each
  // life begins from that state.
  LivesWithLoansTest() : Dice(GetParam()), _newcomer(Me().Parts) {}

  // Puts the player back to the saved state but keeps his present session. The kept choices of the
  // weapon slot, the bank and _own would otherwise carry over from the life before. Start comes
  // last because it reads all of this.
  void Begin() {
    {
      const auto held = Server.Hold();
      const server::Json session = Me()["session"];
      Me().Parts = _newcomer;
      Me()["session"] = session;
      Me()["info"]["rcur"] = 50'000;
      for (const server::Json& part : Server.TheWorld().Goods.List("weapon parts")) {
        if (Me().Owned("wep", part["id"]) == nullptr) {
          Me()["inventory"]["wep"].push_back({{"id", part["id"]}});
        }
      }
    }
    Kit().WeaponSlot().CleanPrefsData();
    BankManager::Instance().Clear();
    _own.clear();
    Start();
  }

  // The servers' clock goes on with the client's.
  void Pass(int seconds) {
    // Goes in single seconds, so that the server's clock is close to the client's whenever a loan
    // ends on the way.
    for (; seconds > 0; --seconds) {
      RunSeconds(1);
      Server.SetTime(UnixTime::CurrentPHPTime());
    }
  }
  void Lend() {
    const int weapon = OneOf({42, BETTER, 171});
    // Any(n) stays below n, so a loan lasts 10 to 69 seconds and a wait of up to 59 outlives some
    // of them.
    const int seconds = 10 + Any(60);
    {
      const auto held = Server.Hold();
      if (server::OwnsForGood(Server.TheWorld(), Me(), "we", weapon)) {
        return;
      }
      server::Give(Server.TheWorld(), Me(), "we", weapon, seconds);
    }
    // Comes after the block above, because Drop waits for answers and the server gives none while
    // it is held.
    Drop({WEAPON_TEMPORAL, weapon, seconds});
  }
  // More often one that is lent, and so comes last.
  std::shared_ptr<::Weapon> AnyWeapon() {
    // The list must not be empty after the filter. That holds because a player has weapons of his
    // own from the start, and these are replaced only by better ones.
    std::vector<std::shared_ptr<::Weapon>> weapons = Inventory::Instance().Weapons();
    std::erase_if(weapons, [](const auto& weapon) { return !weapon->IsBuyed(); });
    return Chance(0.5) ? weapons.back() : weapons[static_cast<std::size_t>(Any(weapons.size()))];
  }
  // The window offers those that are on no weapon.
  void FitPart() {
    const std::shared_ptr<::Weapon> weapon = AnyWeapon();
    std::vector<std::shared_ptr<WeaponPart>> parts = Inventory::Instance().WeaponParts();
    std::erase_if(parts, [&](const auto& part) {
      return !weapon->IsWeaponPartSuitable(part) || part->IsEquippedWithAnyWeapon();
    });
    if (!parts.empty()) {
      // Setting a part changes only the client. The server hears of it when the slot sends its
      // changes, as the window does when the player leaves it.
      Inventory::Instance().SetWeaponPart(weapon, parts[static_cast<std::size_t>(Any(parts.size()))]);
      weapon->PartSlot().SendChangesToAjax();
    }
  }
  void TakePartOff() {
    const std::shared_ptr<::Weapon> weapon = AnyWeapon();
    if (const auto parts = weapon->PartSlot().Parts(); !parts.empty()) {
      Inventory::Instance().UnsetWeaponPart(weapon, parts.front());
      weapon->PartSlot().SendChangesToAjax();
    }
  }
  // The window offers what he lacks.
  void Buy() {
    const std::shared_ptr<::Weapon> weapon = Weapon(OneOf({42, 171}));
    if (weapon->IsEnabled() && !weapon->IsBuyed()) {
      Shop().BuyWeapon(weapon);
    }
  }
  void Upgrade() {
    const std::shared_ptr<::Weapon> weapon = AnyWeapon();
    if (weapon->CanBeUpgradedToNextLevel()) {
      Shop().UpgradesManager().BuyWeaponUpgrade(std::dynamic_pointer_cast<WeaponUpgrade>(weapon->Upgrade()));
    }
  }
  void Restart() {
    // Waits first, so that no request is cut off by the restart. In half of the cases the server's
    // clock then jumps by up to 99 seconds, which stands for a closed game in which loans may end.
    AwaitQuiet();
    Server.SetTime(UnixTime::CurrentPHPTime() + (Chance(0.5) ? Any(100) : 0));
    Start();
  }
  // A rifle and a sight.
  void BuyPack() {
    const server::Json& pack = Server.TheWorld().Goods.Get("item packs", "i", 2);
    Shop().BuyPack(
        Bank::BankSetPack::Create(*engine::Json::Read<GameLogic::JSON::JSON_BankItemPackageBase>(pack.dump())));
  }
  // The client makes the new one like the last of those that he had.
  void BuyKit() {
    // The third kit can be bought once in a life. Its places inherit the entries of kit 2 in _own,
    // since its loans have to give way to the same weapons.
    if (Kit(3).IsEmpty()) {
      LocalUser::KitsCtrl()->BuyNewSlot(3, {});
      for (int place = 1; place <= 3; ++place) {
        _own[{3, place}] = _own[{2, place}];
      }
    }
  }

  // By kit and place.
  using Held = std::map<std::pair<int, int>, int>;
  static Held HeldNow() {
    // Kits that aren't bought yet are left out, and 0 stands for a place without a weapon.
    Held held;
    for (const std::shared_ptr<UserKit>& kit : LocalUser::KitsCtrl()->Kits()) {
      for (int place = 1; place <= 3 && !kit->IsEmpty(); ++place) {
        const std::shared_ptr<::Weapon> weapon = kit->WeaponSlot()[place];
        held[{kit->Slot(), place}] = weapon == nullptr ? 0 : weapon->ItemID();
      }
    }
    return held;
  }
  // For what equips nothing. Where a loan ends meanwhile, the last weapon of his own comes back, or its better form.
  void Watch(const std::function<void()>& act) {
    constexpr int LEVELS = 1000;
    const Held before = HeldNow();
    // Places that hold a loan keep their older entry, and that is the weapon which must come back
    // later.
    for (const auto& [at, weapon] : before) {
      if (ShopUpgradesManager::IsOwnedForGood(*Weapon(weapon))) {
        _own[at] = weapon;
      }
    }
    act();
    AwaitQuiet();
    for (const auto& [at, weapon] : HeldNow()) {
      // What he still has must stay in its place, and what is gone must have made room for the
      // entry in _own. The remainder lets better forms pass: 1041 % 1000 and 41 % 1000 are both
      // 41.
      const int wanted = Weapon(before.at(at))->IsBuyed() ? before.at(at) : _own[at];
      EXPECT_EQ(weapon % LEVELS, wanted % LEVELS) << "kit " << at.first << ", place " << at.second;
    }
  }
  void Act() {
    // Deeds that are listed more often happen more often: of 14 entries three fit a part, two lend
    // and two equip. Waiting and restarting equip nothing, so Watch goes around them.
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"is lent", [&] { Lend(); }},
        {"is lent", [&] { Lend(); }},
        {"fits", [&] { FitPart(); }},
        {"fits", [&] { FitPart(); }},
        {"fits", [&] { FitPart(); }},
        {"takes off", [&] { TakePartOff(); }},
        {"equips", [&] { Kit(1 + Any(2)).WeaponSlot().Set(AnyWeapon(), true); }},
        {"equips", [&] { Kit(1 + Any(2)).WeaponSlot().Set(AnyWeapon(), true); }},
        {"buys", [&] { Buy(); }},
        {"upgrades", [&] { Upgrade(); }},
        {"buys a kit", [&] { BuyKit(); }},
        {"buys a pack", [&] { BuyPack(); }},
        {"waits", [&] { Watch([&] { Pass(Any(60)); }); }},
        {"restarts", [&] { Watch([&] { Restart(); }); }}};
    const auto& [name, act] = deeds[Any(std::size(deeds))];
    _deeds += std::string(name) + ", ";
    act();
    Agree();
    AwaitQuiet();
    Server.SetTime(UnixTime::CurrentPHPTime());
  }

  // No end of a loan comes between the looks at both sides. The client counts each a second longer, also one that is
  // added to another.
  void LetEndsPass() {
    // A loan counts as near from 2 seconds before its end to 10 seconds after it. One that ends at
    // 100 is near from 98 to 110, when one side may still see it running and the other not.
    // Weapons without an end have an eD of 0 or none, which lies far in the past.
    const auto isNear = [this] {
      const auto held = Server.Hold();
      const std::int64_t now = Server.TheWorld().Now();
      return std::ranges::any_of(Me()["inventory"]["we"], [now](const server::Json& weapon) {
        const std::int64_t past = now - weapon.value("eD", std::int64_t{0});
        return past >= -2 && past <= 10;
      });
    };
    while (isNear()) {
      Pass(1);
    }
  }
  void ExpectWhatTheServerHas() {
    // The ends that are near have to pass before anything is compared. That happens inside Watch,
    // since kits may change meanwhile.
    Watch([&] { LetEndsPass(); });
    std::set<int> own;
    std::map<int, int> uses;
    for (const std::shared_ptr<::Weapon>& weapon : Shop().Weapons()) {
      if (weapon->IsBuyed()) {
        own.insert(weapon->ItemID());
      }
      for (const std::shared_ptr<WeaponPart>& part : weapon->PartSlot().Parts()) {
        EXPECT_TRUE(weapon->IsBuyed()) << part->ItemID() << " is on " << weapon->ItemID() << ", which he doesn't have";
        // A part that was already met on another weapon raises its count to 2 and fails here.
        EXPECT_EQ(++uses[part->ItemID()], 1) << part->ItemID() << " is on several weapons";
      }
    }
    ASSERT_EQ(own, WeaponsOnTheServer());
    ExpectTheSameLoansAndParts();
    for (const auto& [at, weapon] : HeldNow()) {
      const auto& [kit, place] = at;
      EXPECT_TRUE(weapon != 0 && Weapon(weapon)->IsBuyed()) << "kit " << kit << ", place " << place;
      EXPECT_EQ(weapon, InKit("we", "s" + std::to_string(place), kit)) << kit << " " << place;
    }
    for (const std::shared_ptr<JexItem>& item : NewlyAddedItemsManager::GetNewItemsOfType(JexItemType::WEAPON)) {
      EXPECT_TRUE(item->IsEnabled()) << item->ItemID() << " is new, and in no window";
    }
  }
  // Without those whose better form he has.
  std::set<int> WeaponsOnTheServer() {
    const auto held = Server.Hold();
    std::set<int> weapons;
    for (const server::Json& weapon : Me()["inventory"]["we"]) {
      const int id = weapon["id"];
      // The server's list can still hold loans that are over, and a 41 beside a 1041. The client
      // shows neither, so both are dropped before the comparison.
      if (!server::IsRentOver(Server.TheWorld(), weapon) && !ShopUpgradesManager::IsOutgrown(*Weapon(id))) {
        weapons.insert(id);
      }
    }
    return weapons;
  }

  std::string _deeds;

 private:
  // For each kit and place the last weapon of his own that was seen there. Watch and BuyKit write
  // it, and Watch reads it when a loan has ended.
  Held _own;
  const std::map<std::string, server::Json> _newcomer;
};
INSTANTIATE_TEST_SUITE_P(Seeds, LivesWithLoansTest, testing::Range(1, 4));

TEST_P(LivesWithLoansTest, LeaveEachPartOnOneWeaponThatHeHas) {
  constexpr int DEEDS = 40;
  const char* wanted = std::getenv("LIVES");
  const int lives = wanted == nullptr ? 1 : std::atoi(wanted);
  int failed = 0;
  for (int life = 0; life < lives; ++life) {
    Begin();
    _deeds = "Life " + std::to_string(life) + ": ";
    bool isSound = true;
    for (int deed = 0; deed < DEEDS && isSound; ++deed) {
      Act();
      SCOPED_TRACE(_deeds);
      // The number of recorded results grows with each failed expectation, so an unchanged number
      // means that this check went well. Asking whether the test has failed wouldn't do, as that
      // stays true after an earlier life. A life stops at its first failed check, and the next one
      // begins.
      const int before = testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
      ExpectWhatTheServerHas();
      isSound = testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count() == before;
    }
    failed += isSound ? 0 : 1;
  }
  EXPECT_EQ(failed, 0) << "of " << lives << " lives";
}

}  // namespace
