/*
 * Feeds the bank with offers as JSON and checks how they are sorted into lists, ordered, limited
 * by level or time and withdrawn once bought. Most tests build packs with Pack and hand them to
 * BankManager::Init through Offer, then look at the manager's lists. The second half covers packs
 * triggered by a level: their end is kept in engine::Settings, so it outlasts a restart, while the
 * running timers belong to DurationManager. Time is moved by hand with RunFrame and RunSeconds.
 */
#include "economy/BankManager.h"

#include "data/catalogue/Cards.h"
#include "data/json/Bank.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "foundation/TimeUtils.h"
#include "foundation/UnixTime.h"
#include "profile/DurationManager.h"
#include "tests/economy/ShopTest.h"

namespace {

using Bank::BankSetPack;
using engine::DateTime;
using engine::TimeSpan;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using PackType = BankSetPack::PackType;
using namespace GameLogic::JSON;

class BankManagerTest : public test::ShopTest {
 protected:
  BankManagerTest() {
    // The server's clock is set to the local one and the known difference to zero, so that end
    // dates computed from DateTime::Now mean the same on both sides.
    Server.SetTime(UnixTime::GetLocalUnixSeconds());
    Load();
    UnixTime::TimeDifferenceWithPHP = 0;
    DurationManager::Instance().Init();
  }

  static BankManager& Mine() { return BankManager::Instance(); }
  template <class T>
  static std::vector<int> IDs(const std::vector<std::shared_ptr<T>>& offers) {
    std::vector<int> ids;
    for (const auto& offer : offers) {
      ids.push_back(offer->ItemID());
    }
    return ids;
  }
  static JSON_BankItemPackageBase Pack(std::int16_t id, std::int16_t order, PackType type = PackType::Permanent) {
    JSON_BankItemPackageBase pack;
    pack.i = id;
    pack.ord = order;
    pack.t = static_cast<std::int16_t>(type);
    // The highest level at which the pack is sold. The lower limit is left unset, so the level
    // doesn't get in the way unless a test narrows it.
    pack.lM = 60;
    pack.il = "[]";
    return pack;
  }
  static std::shared_ptr<BankSetPack> Find(int id) { return ShopManager::Find(BankManager::AllSetPacks(), id); }
  // The ids in bought are of packs the player already has: they stay in AllSetPacks but are left
  // out of UniqueSetPacks.
  static void Offer(std::vector<JSON_BankItemPackageBase> packs, std::vector<int> bought = {}) {
    JSON_BankItems json;
    json.result = true;
    json.bpack = std::move(packs);
    Mine().Init(json, std::move(bought));
  }
};

TEST_F(BankManagerTest, ReadsTheOffersOfTheServer) {
  Server.Set("item packs/4/day=-");
  const auto answer = JSONHelper::ReadAnswer<JSON_BankItems>(Fetch(WebUrls::BANK_ITEMS_URL()));
  Mine().Init(answer, {3});
  EXPECT_THAT(IDs(BankManager::AllSetPacks()), ElementsAre(1, 2, 3, 4, 5));
  EXPECT_THAT(IDs(BankManager::UniqueSetPacks()), ElementsAre(1, 2, 4, 5));
  EXPECT_THAT(IDs(BankManager::VCurPacks()), ElementsAre(1, 2, 3, 4));
  EXPECT_THAT(IDs(BankManager::Premiums()), ElementsAre(1, 2, 3));
  EXPECT_TRUE(Find(4)->IsTemp());
  EXPECT_EQ(Find(1)->Items()[0].Item, Weapon(32));
  EXPECT_EQ(Weapon(32)->BankSetRel(), Find(1));
  EXPECT_THAT(TakeErrors(), IsEmpty());

  // An answer without a result throws, and the five packs of the last good one must still be there
  // afterwards.
  EXPECT_THROW(Mine().Init(JSON_BankItems(), {}), engine::InvalidOperation);
  EXPECT_EQ(BankManager::AllSetPacks().size(), 5u);
}

TEST_F(BankManagerTest, ABoughtPackIsNoLongerOnOffer) {
  // Packs are sorted by their order and not by id or arrival: orders 5, 1 and 3 for 7, 8 and 9
  // give 8, 9, 7.
  Offer({Pack(7, 5), Pack(8, 1), Pack(9, 3)}, {9});
  EXPECT_THAT(IDs(BankManager::AllSetPacks()), ElementsAre(8, 9, 7));
  EXPECT_THAT(IDs(BankManager::UniqueSetPacks()), ElementsAre(8, 7));
  std::vector<std::string> heard;
  Mine().OnUniqueSetPacksListChangedEvent.Add(&Mine(), "test", [&] { heard.push_back("list"); });
  Mine().OnBankSetPackHasBeenBoughtEvent.Add(
      &Mine(), "test", [&](const auto& pack) { heard.push_back("bought " + std::to_string(pack->ItemID())); });
  // The same purchase may be reported twice. The list changes only the first time, and that is
  // told before the purchase itself, but the purchase is told both times.
  for (int i = 0; i < 2; ++i) {
    Mine().OnSetPackBuyed(Find(8));
  }
  EXPECT_THAT(heard, ElementsAre("list", "bought 8", "bought 8"));
  EXPECT_THAT(IDs(BankManager::UniqueSetPacks()), ElementsAre(7));
  // The handlers hold references to a local of this test, so they must be gone before it returns.
  Mine().OnUniqueSetPacksListChangedEvent.Clear();
  Mine().OnBankSetPackHasBeenBoughtEvent.Clear();
}

TEST_F(BankManagerTest, APackTellsWhatIsInIt) {
  JSON_BankItemPackageBase json = Pack(42, 1);
  json.l = 10;
  json.lM = 20;
  // Four cases in one list: 9 is a booster, 20 is credits that need no item, 12 is an unknown kind
  // that becomes NONE with a count of 0, and weapon 999 keeps its kind and count but has no item.
  // None of them costs the others their place.
  json.il = R"([{"id":1,"it":9,"v":3},{"id":0,"it":20,"v":500},{"id":1,"it":12,"v":1},{"id":999,"it":1,"v":1}])";
  Offer({json, Pack(43, 2)});
  const BankSetPack& pack = *Find(42);
  EXPECT_EQ(pack.SystemName(), "42");
  std::vector<std::string> items;
  for (const auto& item : pack.Items()) {
    items.push_back(Format("{0} {1} {2}", item.BankItemType, item.Count, item.Item != nullptr));
  }
  EXPECT_THAT(items, ElementsAre("BOOSTER 3 True", "VCUR 500 False", "NONE 0 False", "WEAPON 1 False"));
  EXPECT_THAT(TakeErrors(), ElementsAre("[BankSetPack] Unkown ItemType: 12"));
  std::vector<bool> isOnSale;
  // Both limits are inclusive: with 10 and 20 the pack is on sale at exactly these levels, but not
  // at 9 or 21.
  for (const std::int16_t level : {9, 10, 20, 21}) {
    LocalUser::SetLevel(level);
    isOnSale.push_back(pack.IsOnSale());
  }
  EXPECT_THAT(isOnSale, ElementsAre(false, true, true, false));

  JSON_BankItemPackageBase broken = Pack(44, 1);
  broken.il = "[{";
  Offer({broken, Pack(45, 2)});
  // A pack whose items can't be read is still listed, and so is the one after it; the failure is
  // only reported.
  EXPECT_EQ(BankManager::AllSetPacks().size(), 2u);
  Run(5);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Some exception was cought")));
}

TEST_F(BankManagerTest, WhatTheStoreSellsGoesByItsKind) {
  JSON_BankItems json;
  json.result = true;
  json.bpack = {Pack(7, 1), Pack(8, 2)};
  // The last one's kind counts by its low 8 bits.
  for (const int kind : {1, 2, 3, 4, 5, 6, 7, 8, 9, 257}) {
    JSON_BankIAP product;
    product.sn = "p" + std::to_string(kind);
    product.t = kind;
    // The order runs against the kind: 257 gets 43 and 1 gets 299, so p257 stands before p1 among
    // the blueprints.
    product.o = static_cast<std::int16_t>(300 - kind);
    product.d = 15;
    // One text serves all kinds, and each takes what it needs: a currency pack its cost from v, a
    // season pack or set pack its target from id.
    product.da = R"({"id":7,"v":100,"pv":80})";
    json.iap.push_back(product);
  }
  Mine().Init(json, {});
  const auto names = [](const auto& offers) {
    std::vector<std::string> all;
    for (const auto& offer : offers) {
      all.push_back(offer->SystemName());
    }
    return all;
  };
  EXPECT_THAT(names(BankManager::Blueprints()), ElementsAre("p257", "p1"));
  EXPECT_THAT(names(BankManager::RCurPacks()), ElementsAre("p3"));
  EXPECT_THAT(names(BankManager::PVPCurrencyPacks()), ElementsAre("p4"));
  EXPECT_THAT(names(BankManager::SCurrencyPacks()), ElementsAre("p7"));
  EXPECT_THAT(names(BankManager::BankSeasonPacks()), ElementsAre("p8"));
  EXPECT_THAT(names(BankManager::Weapons()), ElementsAre("p9"));
  EXPECT_EQ(BankManager::Premiums()[0]->IAP()->SystemName(), "p2");
  EXPECT_EQ(BankManager::RCurPacks()[0]->ValueCost(), 100);
  EXPECT_EQ(BankManager::BankSeasonPacks()[0]->PackId(), 7);
  // That of a set pack decides how it is shown.
  EXPECT_EQ(Find(7)->IAP()->SystemName(), "p5");
  EXPECT_EQ(Find(7)->Discount(), 15);
  EXPECT_FALSE(Find(8)->IAP());
  // Pack 7 had order 1 and pack 8 order 2, but the product p5 brings order 300 - 5 = 295, which
  // moves 7 behind 8.
  EXPECT_THAT(IDs(BankManager::AllSetPacks()), ElementsAre(8, 7));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("ParseIAP currbItem is null")));
}

TEST_F(BankManagerTest, ATemporaryPackEndsByTheServersClock) {
  JSON_BankItemPackageBase running = Pack(7, 1, PackType::Temporary);
  running.eD = (DateTime::Now() + TimeSpan::FromSeconds(3600)).ToText();
  JSON_BankItemPackageBase over = Pack(8, 2, PackType::Temporary);
  over.eD = (DateTime::Now() - TimeSpan::FromSeconds(3600)).ToText();
  for (int i = 0; i < 2; ++i) {  // a load that is tried again
    // Pack 9 is temporary but has no end date, so it isn't listed at all. Loading the same packs
    // twice must not list them twice either.
    Offer({running, over, Pack(9, 3, PackType::Temporary)});
  }
  EXPECT_THAT(IDs(BankManager::AllSetPacks()), ElementsAre(7, 8));
  // The count runs one second past the end date, hence 3601 for an hour.
  EXPECT_NEAR(Find(7)->AvailabilitySecLeft(), 3601, 1);
  EXPECT_TRUE(Find(7)->IsOnSale());
  EXPECT_FALSE(Find(8)->IsOnSale());

  bool isChanged = false;
  Mine().OnUniqueSetPacksListChangedEvent.Add(&Mine(), "test", [&] { isChanged = true; });
  engine::Time::Test::RunFrame(3600);
  // At this moment the pack may be just over or not quite. What must not happen is that the change
  // is announced while the pack is still on sale.
  EXPECT_FALSE(isChanged && Find(7)->IsOnSale());
  RunSeconds(3);
  EXPECT_TRUE(isChanged);
  EXPECT_FALSE(Find(7)->IsOnSale());
  Mine().OnUniqueSetPacksListChangedEvent.Clear();
}

// ---- special offers

class SpecialOfferTest : public BankManagerTest {
 protected:
  // Runs after the base constructor has loaded the player, so the loading can't replace this
  // level.
  SpecialOfferTest() { LocalUser::SetLevel(6); }
  // As a start of the game does.
  void Restart(const std::string& trigger, std::vector<int> bought = {}) {
    // Timers don't survive a restart, but engine::Settings is left alone, as the stored end of an
    // offer has to be found again.
    DurationManager::Instance().Clean();
    JSON_BankItemPackageBase pack = Pack(7, 1, PackType::Trigger);
    // Far enough away that only the time of the trigger can end the offer.
    pack.eD = "2037-12-31 02:00:00";
    pack.tr = trigger;
    Offer({pack}, std::move(bought));
  }
  // The menu shows each due offer once.
  static std::vector<float> OpenMenu() {
    std::vector<float> left;
    for (const auto& pack : Mine().GetAndActivateSpecialOfferSetPack()) {
      // Read before the trigger is cleaned; a second menu in the same run then lists nothing,
      // though the pack stays on sale.
      left.push_back(pack->AvailabilitySecLeft());
      pack->CleanTrigger();
    }
    return left;
  }
  static bool IsOnSale() { return Find(7)->IsOnSale(); }
};

TEST_F(SpecialOfferTest, BeginsWithTheLevelAndLastsAcrossRestarts) {
  const char* atLevel7 = R"({"lvl": 7})";
  Restart(atLevel7);
  EXPECT_THAT(OpenMenu(), IsEmpty());
  EXPECT_FALSE(IsOnSale());

  LocalUser::SetLevel(7);
  // Two hours and the one extra second: 2 * 3600 + 1.
  EXPECT_THAT(OpenMenu(), ElementsAre(7201));
  EXPECT_THAT(OpenMenu(), IsEmpty());
  EXPECT_TRUE(IsOnSale());
  const std::string key = BankManager::GetSpecialOfferEndTimePrefsKey(*Find(7), 7);
  EXPECT_EQ(key, Format("SpecialOfferEndTime_USER_ID={0}_PACK_ID=7_TRIGGERED_LVL=7", LocalUser::UserID()));
  // What is stored is the end as text, not the time left, so time that passes between two runs
  // counts too.
  EXPECT_EQ(engine::Settings::GetText(key),
            TimeUtils::CustomDateTimeToString(DateTime::Now() + TimeSpan::FromSeconds(7201)));

  engine::Time::Test::RunFrame(1000);
  Restart(atLevel7);
  // After 1000 of the 7201 seconds about 6201 are left. The offer goes on instead of beginning
  // anew.
  EXPECT_THAT(OpenMenu(), ElementsAre(testing::FloatNear(6202, 1)));
  engine::Time::Test::RunFrame(6203);
  RunSeconds(2);
  EXPECT_FALSE(IsOnSale());
  // The stored end is in the past now. It has to stay there, as it is what keeps the offer from
  // beginning a second time at this level.
  Restart(atLevel7);
  EXPECT_THAT(OpenMenu(), IsEmpty());
  EXPECT_FALSE(IsOnSale());

  // What can't be read counts as never begun.
  engine::Settings::SetText(key, "");
  Restart(atLevel7);
  EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Can`t parse special offer time from prefs string")));
  EXPECT_THAT(OpenMenu(), ElementsAre(7201));
}

TEST_F(SpecialOfferTest, ComesAgainAtEachLevelOfAList) {
  const char* atLevels = R"({"lvls": [6, 10]})";
  Restart(atLevels);
  EXPECT_THAT(OpenMenu(), ElementsAre(7201));
  // Longer than the 7201 seconds, so the offer of level 6 is over. Level 10 has a key of its own
  // and gets the full time again.
  engine::Time::Test::RunFrame(8000);
  Restart(atLevels);
  EXPECT_THAT(OpenMenu(), IsEmpty());
  LocalUser::SetLevel(10);  // in the same run
  EXPECT_THAT(OpenMenu(), ElementsAre(7201));
  // Bought meanwhile: it doesn't come back although its time isn't up.
  Restart(atLevels, {7});
  EXPECT_THAT(OpenMenu(), IsEmpty());
}

TEST_F(SpecialOfferTest, GoesOnWhenHeHasLeftItsLevel) {
  for (const char* trigger : {R"({"lvls": [6, 10]})", R"({"lvl": 6})"}) {
    engine::Settings::DeleteAll();
    LocalUser::SetLevel(6);
    Restart(trigger);
    EXPECT_THAT(OpenMenu(), ElementsAre(7201));
    engine::Time::Test::RunFrame(3600);
    // Neither trigger names level 7. The end stored for level 6 still counts, so the pack remains
    // on sale, but the menu doesn't present it again.
    LocalUser::SetLevel(7);
    Restart(trigger);
    EXPECT_THAT(OpenMenu(), IsEmpty());
    EXPECT_TRUE(IsOnSale());
    engine::Time::Test::RunFrame(3700);
    RunSeconds(2);
    EXPECT_FALSE(IsOnSale());
    Restart(trigger);
    EXPECT_FALSE(IsOnSale());
  }

  // The later of two.
  engine::Settings::DeleteAll();
  for (const int level : {6, 7}) {
    LocalUser::SetLevel(level);
    Restart(R"({"lvls": [6, 7]})");
    EXPECT_THAT(OpenMenu(), ElementsAre(7201));
    engine::Time::Test::RunFrame(3000);
  }
  LocalUser::SetLevel(8);
  // Counted from the first menu, level 6 ends at 7201 and level 7, begun at 3000, at 10201. The
  // clock stands at 6000 here and reaches about 8002 below, so only the later end keeps the pack
  // on sale.
  Restart(R"({"lvls": [6, 7]})");
  engine::Time::Test::RunFrame(2000);
  RunSeconds(2);
  EXPECT_TRUE(IsOnSale());
}

TEST_F(SpecialOfferTest, LastsAsLongOnAPhoneWhoseClockIsWrong) {
  // Two hours either way, about as long as the offer itself: an uncorrected error would leave
  // about nothing or twice the time.
  for (const int error : {7200, -7200}) {
    UnixTime::TimeDifferenceWithPHP = error;
    Restart(R"({"lvl": 6})");
    EXPECT_THAT(OpenMenu(), ElementsAre(7201));
    // Otherwise the second round would find the end stored by the first.
    engine::Settings::DeleteAll();
  }
}

TEST_F(SpecialOfferTest, WithoutALevelItIsAPlainPack) {
  for (const char* trigger : {"", "null", "{", "{\"lvl\": 0}"}) {
    Restart(trigger);
    EXPECT_EQ(Find(7)->Trigger(), nullptr) << trigger;
    EXPECT_TRUE(IsOnSale()) << trigger;
  }
  Run(5);
  const std::vector<std::string> errors = TakeErrors();
  // All four triggers give a plain pack that is on sale at once, but only two of them are reported
  // as unreadable.
  EXPECT_EQ(errors.size(), 2u);
  EXPECT_THAT(errors, testing::Each(HasSubstr("Can`t parse trigger data")));
}

}  // namespace
