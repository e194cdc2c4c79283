/*
 * Buys better weapons, wear and killstreaks from a simulated server and checks how chains are
 * built, what a step costs, how the new item replaces the old one, and how a delayed upgrade is
 * waited for, hastened or shortened. The fixture writes the account on the server before Load and
 * then listens to the purchase events, which gather as short strings in _heard. A test starts a
 * purchase through ShopUpgradesManager, lets the answers arrive, and then compares the game with
 * the server and reads the events. The parameterized tests send six kinds of purchase through the
 * same refusals and lost answers.
 */
#include "economy/ShopUpgradesManager.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"
#include "foundation/UnixTime.h"
#include "profile/DurationManager.h"
#include "profile/WeaponPartSlot.h"
#include "tests/economy/ShopTest.h"

namespace {

using GameLogic::JSON::JSON_Upgrades;
using server::Fault;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using enum KillStreakSlot::Slot;

constexpr std::int64_t NOON = 1'700'049'600;

class UpgradesTest : public test::ShopTest {
 protected:
  UpgradesTest() {
    GameLayers::SetUp();
    Server.SetTime(NOON);
    {
      // The account is edited while the server is held; the inner scope ends the hold before Give
      // and Load need the server again.
      const auto held = Server.Hold();
      Me()["info"]["lvl"] = 20;
      Me()["info"]["vcur"] = 50'000;
      Me()["info"]["rcur"] = 5'000;
      Me()["inventory"]["bp"] = {{{"id", 1}, {"cnt", 20}}};
    }
    Give("we", {{"id", 44}, {"eD", 0}});
    Give("ks", {{"id", 2}});
    // Killstreak 2 is owned and also placed in the kit, so an upgrade bought for the slot Second
    // has something there to replace.
    PutInKit("ks", "s2", 2);
    Load();
    DurationManager::Instance().Init();
    Listen(Upgrades().OnBuyWeaponUpgradeRequestDone);
    Listen(Upgrades().OnBuyWearUpgradeRequestDone);
    // This event has two more arguments than the others, so it can't go through Listen. Note has
    // to run first, because the slot is then appended to the entry it has just added, as in "done
    // 1 0 in First forced".
    Upgrades().OnBuyKillStreakUpgradeRequestDone.Add(
        &Upgrades(), "test",
        [this](bool isDone, const auto& level, const auto& before, KillStreakSlot::Slot slot, bool isForced) {
          Note(isDone, level, before);
          _heard.back() += Format(" in {0}{1}", slot, isForced ? " forced" : "");
        });
  }

  static ShopUpgradesManager& Upgrades() { return Shop().UpgradesManager(); }
  static std::shared_ptr<WeaponUpgrade> OfWeapon(int chain, int rank) {
    return ShopUpgradesManager::GetUpgrade(Upgrades().WeaponUpgrades(), chain, rank);
  }
  static std::shared_ptr<WearUpgrade> OfWear() {
    return ShopUpgradesManager::GetUpgrade(Upgrades().WearUpgrades(), 1, 1);
  }
  // Chain 1 takes half an hour.
  static std::shared_ptr<KillStreakUpgrade> OfKillstreak(int chain) {
    return ShopUpgradesManager::GetUpgrade(Upgrades().KillStreakUpgrades(), chain, 1);
  }

  // Leaves "done 1 - in First" in _heard; a test that looks for later events has to take it out
  // first.
  void StartWait() {
    EXPECT_TRUE(Upgrades().BuyKillStreakUpgrade(OfKillstreak(1), First));
    AwaitAnswers();
  }
  // The game is started anew.
  void Restart() {
    // Drops what the game knows and loads it again from the server. The server's records and the
    // subscriptions to the events stay, so what happens after a restart is still heard.
    DurationManager::Instance().Clean();
    LocalUser::Clean();
    FillShop();
    Load();
  }
  // Moves the server's clock and the game's difference to it together, so that the end of a loan
  // is judged by the new time.
  void SetServerTime(std::int64_t seconds) {
    Server.SetTime(seconds);
    UnixTime::SetTimeDifferenceWithPHP(seconds);
  }
  // What the events told: the ranks of the level and of the one before.
  std::vector<std::string> TakeHeard() { return std::exchange(_heard, {}); }

 private:
  template <class Event>
  void Listen(Event& event) {
    event.Add(&Upgrades(), "test",
              [this](bool isDone, const auto& level, const auto& before) { Note(isDone, level, before); });
  }
  void Note(bool isDone, const std::shared_ptr<BaseUpgrade>& level, const std::shared_ptr<BaseUpgrade>& before) {
    // A missing level is written as "-". That tells the start of a wait, "done 1 -", from an
    // upgrade that has replaced its source, "done 1 0".
    const auto rank = [](const auto& each) { return each == nullptr ? "-" : std::to_string(each->Rank()); };
    _heard.push_back((isDone ? "done " : "refused ") + rank(level) + " " + rank(before));
  }

  std::vector<std::string> _heard;
};

// ---- chains

TEST_F(UpgradesTest, ChainsAreOrderedAndMayHaveGaps) {
  // Blueprints grow with the rank, 10 for rank 1 and 40 for rank 4, so a count shows which step it
  // was taken from.
  const auto level = [](int chain, int rank, int source, int reward) {
    JSON_Upgrades::JSON_KillStreakUpgrade json;
    json.u_id = chain;
    json.lvl = rank;
    json.sid = source;
    json.rid = reward;
    json.ena = true;
    json.bcn = 10 * rank;
    return json;
  };
  FillShop();
  // The shop must be filled, because levels are matched with its killstreaks, but its own chains
  // have to go before the test's are loaded.
  Upgrades().Clean();
  // Some have no source, some come twice.
  Upgrades().LoadKillStreakUpgrades({level(5, 4, 6, 7), level(5, 1, 4, 5), level(5, 2, 99, 6), level(5, 1, 8, 9),
                                     level(6, 1, 98, 3), level(5, 3, 5, 6)},
                                    Shop().KillStreaks());
  std::vector<std::string> chain;
  for (const auto& each : Upgrades().KillStreakUpgrades().at(5)) {
    chain.push_back(Format("{0}: {1}>{2}", each->Rank(), each->SourceShopItemID(), each->RewardShopItemID()));
  }
  // A rank 0 is put in front whose reward is the first step's source, 4. Of the two entries for
  // rank 1 the one given first stays. Rank 2 falls out because the shop has no killstreak 99, and
  // the gap between 1 and 3 remains.
  EXPECT_THAT(chain, ElementsAre("0: 0>4", "1: 4>5", "3: 5>6", "4: 6>7"));
  // The result is the rank 4, not the position 3 that the last level has in the list.
  EXPECT_EQ(Upgrades().GetLastUpgradeLevel(JexItemType::KILLSTREAK, 5)->GetLastRankIndex(true), 4);
  EXPECT_EQ(Upgrades().GetLastUpgradeLevel(JexItemType::KILLSTREAK, 5)->GetLastRankIndex(false), 4);
  // The one level of chain 6 has an unknown source, so nothing is left of that chain. Chain
  // numbers also count separately for each kind of item, hence no weapon chain 5.
  EXPECT_EQ(Upgrades().GetLastUpgradeLevel(JexItemType::KILLSTREAK, 6), nullptr);
  EXPECT_EQ(Upgrades().GetLastUpgradeLevel(JexItemType::WEAPON, 5), nullptr);
  EXPECT_EQ(Upgrades().GetUpgrade(JexItemType::KILLSTREAK, 5, 2), nullptr);
  std::vector<int> ranks;
  for (const int id : {4, 5, 6, 7, 8}) {
    ranks.push_back(Upgrades().GetUpgradeRank(*KillStreak(id)));
  }
  // An item has the rank of the step that leads on from it: 5 is the source of rank 3 and gets 3.
  // Item 7 has no step after it and gets 5, one more than the last rank. Item 8 stood only in the
  // dropped duplicate and gets -1.
  EXPECT_THAT(ranks, ElementsAre(1, 3, 4, 5, -1));
  Run(10);
  // Just the two unknown sources are reported; the repeated rank 1 is dropped without an error.
  EXPECT_THAT(TakeErrors(), testing::UnorderedElementsAre(HasSubstr("Cant find killstreak in shop! KillstreakID=99"),
                                                          HasSubstr("Cant find killstreak in shop! KillstreakID=98")));

  // Who owns one owns none of those before.
  for (const int id : {4, 5, 6}) {
    KillStreak(id)->SetBuyed(true);
  }
  // Positions aren't ranks here: because of the gap, levels[2] has rank 3 and levels[3] has rank
  // 4.
  const auto& levels = Upgrades().KillStreakUpgrades().at(5);
  EXPECT_EQ(levels[0]->GetLastBuyedLevel()->Rank(), 3);
  // A level counts itself: levels[2] gives item 6, which is owned, while item 7 from levels[3]
  // isn't.
  EXPECT_TRUE(levels[2]->IsAnyUpLevelAlreadyBought());
  EXPECT_FALSE(levels[3]->IsAnyUpLevelAlreadyBought());
  // Ranks up to 3 are owned, so the next step is rank 4 with its 10 * 4 blueprints.
  EXPECT_EQ(levels[0]->NeededBlueprintsToNextNotBuyedUpgrade(), 40);
  ShopUpgradesManager::DisablePassedUpgradeItems(levels);
  EXPECT_FALSE(KillStreak(4)->IsBuyed() || KillStreak(5)->IsBuyed());
  EXPECT_TRUE(KillStreak(6)->IsBuyed());
  KillStreak(7)->SetBuyed(true);
  EXPECT_EQ(levels[0]->NeededBlueprintsToNextNotBuyedUpgrade(), 0) << "it was the last one";
}

TEST(BaseUpgradeTest, HasteCostsGoldForTheTimeThatIsLeft) {
  JSON_Upgrades::JSON_KillStreakUpgrade json;
  // While no duration is set the cost follows from tm: 1 gives the lowest price of one gold, and
  // 0, at the end of the test, gives none.
  json.tm = 1;
  KillStreakUpgrade upgrade(json, nullptr, nullptr);
  EXPECT_EQ(upgrade.ForceFinishUpgradeCost().SelectedRCost(), 1u);
  // The pairs lie on three straight lines: 12 gold for the first hour, then 6 for each hour up to
  // a day (12 + 23 * 6 = 150), then 75 for the second day. Fractions are rounded up: 1860 s gives
  // 6.2 and costs 7, 4500 s gives 13.5 and costs 14.
  const std::pair<float, std::uint32_t> cases[] = {{30, 1},    {61, 1},      {1800, 6},    {1860, 7},
                                                   {3600, 12}, {4200, 13},   {4500, 14},   {5100, 15},
                                                   {7200, 18}, {86400, 150}, {87552, 151}, {172800, 225}};
  for (const auto& [left, gold] : cases) {
    upgrade.SetDuration(Duration(left));
    EXPECT_EQ(upgrade.ForceFinishUpgradeCost().SelectedRCost(), gold) << left;
  }
  json.tm = 0;
  EXPECT_EQ(KillStreakUpgrade(json, nullptr, nullptr).ForceFinishUpgradeCost().SelectedRCost(), 0u);
}

// ---- purchases

TEST_F(UpgradesTest, TheBetterWeaponTakesThePlaceOfTheOld) {
  EXPECT_TRUE(Upgrades().BuyWeaponUpgrade(OfWeapon(1, 1)));
  // A true result means that the purchase was started. The weapon is owned only when the answer
  // has come.
  EXPECT_FALSE(Weapon(1041)->IsBuyed());
  ExpectAgreement();
  EXPECT_THAT(TakeHeard(), ElementsAre("done 1 0"));
  EXPECT_FALSE(Weapon(41)->IsBuyed() || Weapon(41)->IsEnabled());
  EXPECT_TRUE(Weapon(1041)->IsBuyed() && Weapon(1041)->IsEnabled());
  EXPECT_EQ(Kit().WeaponSlot()[1], Weapon(1041));
  // The parts move to the new weapon and are not copied, so the old one ends with none.
  EXPECT_TRUE(Weapon(1041)->PartSlot().IsSet(WeaponPart::Type::SKIN));
  EXPECT_THAT(Weapon(41)->PartSlot().Parts(), IsEmpty());
  // The first step costs 1'750 of the 50'000 credits, and the second costs 3'200 more.
  EXPECT_EQ(LocalUser::VCur(), 48'250);

  EXPECT_TRUE(Upgrades().BuyWeaponUpgrade(OfWeapon(1, 2)));
  ExpectAgreement();
  EXPECT_THAT(TakeHeard(), ElementsAre("done 2 1"));
  EXPECT_EQ(Kit().WeaponSlot()[1], Weapon(2041));
  EXPECT_EQ(LocalUser::VCur(), 45'050);
  // Weapon 41 was in the kit, so each purchase is followed by a change of the kit, in this order.
  EXPECT_THAT(Taken(4), ElementsAre(server::Change::BuyWeaponUpgrade, server::Change::UserKitSetWeapon,
                                    server::Change::BuyWeaponUpgrade, server::Change::UserKitSetWeapon));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(UpgradesTest, WhoPaysForALentWeaponHasItForGood) {
  {
    const auto held = Server.Hold();
    (*Me().Owned("we", 44))["eD"] = NOON + 1000;
  }
  // The changed end of the loan stands only on the server until the game loads again.
  Restart();
  EXPECT_TRUE(Weapon(44)->IsRentActive());
  EXPECT_TRUE(Upgrades().BuyWeaponUpgrade(OfWeapon(3, 1)));
  Agree();
  ExpectAgreement();
  ExpectTheSameWeapons();
  // This is 1000 seconds after the loan would have ended. Had the new weapon taken over that end,
  // it would show after this restart.
  SetServerTime(NOON + 2000);
  Restart();
  EXPECT_TRUE(Weapon(1044)->IsBuyed() && !Weapon(1044)->IsRentActive());
}

TEST_F(UpgradesTest, PartsThatTheServerDoesntKnowYetGoWithTheWeapon) {
  Give("wep", {{"id", 1}});
  Load();
  // The part is fitted and the upgrade bought with no wait between them, so the purchase can't
  // count on an answer about the part.
  Inventory::Instance().SetWeaponPart(Weapon(41), Find(Shop().WeaponParts(), 1));
  EXPECT_TRUE(Upgrades().BuyWeaponUpgrade(OfWeapon(1, 1)));
  ExpectAgreement();
  ExpectTheSameWeapons();
  EXPECT_TRUE(Weapon(1041)->PartSlot().IsSet(WeaponPart::Type::OPTIC));
}

TEST_F(UpgradesTest, NothingIsAskedThatCantBeBought) {
  EXPECT_FALSE(Upgrades().BuyWeaponUpgrade(nullptr));
  LocalUser::SetLevel(2);
  EXPECT_FALSE(Upgrades().BuyWeaponUpgrade(OfWeapon(1, 1)));
  // The level is restored so that the next refusal can come from the money alone: 1749 is one
  // credit less than the step costs.
  LocalUser::SetLevel(20);
  LocalUser::SetVCur(1749);
  EXPECT_FALSE(Upgrades().BuyWeaponUpgrade(OfWeapon(1, 1)));
  // No request may be under way, as a refusal by the game itself must not reach the server.
  EXPECT_TRUE(Ajax::Complete());
}

TEST_F(UpgradesTest, AStepTakesItsBlueprintsAndItsPrice) {
  Server.Set("weapon upgrades/5/price=-");
  Server.Set("weapon upgrades/5/blueprint=1");
  Server.Set("weapon upgrades/5/blueprints=15");
  Server.Set("weapon upgrades/4/price=300 credits, 20 fragments");
  Server.Set("weapon upgrades/4/blueprint=1");
  Server.Set("weapon upgrades/4/blueprints=5");
  Give("we", {{"id", 101}, {"eD", 0}});
  Give("we", {{"id", 71}, {"eD", 0}});
  // Prices are read when the shop is filled, so the settings above take effect with this restart.
  Restart();
  const auto blueprint = Shop().GetBlueprintByID(1);
  // Only the game's count is lowered, to one less than the 15 needed; the server still has 20. The
  // call returns true all the same, yet sends nothing.
  blueprint->SetCurrentCount(14);
  EXPECT_TRUE(Upgrades().BuyWeaponUpgrade(OfWeapon(5, 1)));
  EXPECT_TRUE(Ajax::Complete()) << "One is missing";
  blueprint->SetCurrentCount(20);
  EXPECT_TRUE(Upgrades().BuyWeaponUpgrade(OfWeapon(5, 1)));
  ExpectAgreement();
  EXPECT_TRUE(Weapon(1101)->IsBuyed());
  // The price "-" takes no credits. The step leaves 5 of the 20 blueprints, just what the next one
  // needs, and that one also takes 300 credits.
  EXPECT_EQ(LocalUser::VCur(), 50'000);

  EXPECT_TRUE(Upgrades().BuyWeaponUpgrade(OfWeapon(4, 1)));
  ExpectAgreement();
  EXPECT_TRUE(Weapon(1071)->IsBuyed());
  EXPECT_EQ(LocalUser::VCur(), 49'700);
  EXPECT_EQ(Shop().GetBlueprintByID(1)->CurrentCount(), 0);
}

// Each way to a better item: what has to be done before, and what the game-logic server hears of it.
struct Way {
  std::string Name;
  std::string Path;
  // The changes the server must have made at the end, in order; empty where only a wait begins.
  std::vector<server::Change> Changes;
  // Whether a wait for chain 1 must be running before Go is called.
  bool IsWaiting;
  std::function<bool(ShopUpgradesManager&)> Go;
  std::string Event;
  // Found by GoogleTest through the argument type, so that a failure shows the name and not the
  // bytes of the struct.
  friend void PrintTo(const Way& way, std::ostream* out) { *out << way.Name; }
};

class EachUpgradeTest : public UpgradesTest, public testing::WithParamInterface<Way> {
 protected:
  EachUpgradeTest() {
    if (GetParam().IsWaiting) {
      StartWait();
      // The start of the wait is prepared here and not tested, so its event is dropped.
      TakeHeard();
    }
  }
  void Go() {
    EXPECT_TRUE(GetParam().Go(Upgrades()));
    Agree();
  }
  void ExpectAgreementInAll() {
    ExpectAgreement();
    EXPECT_EQ(Kit().KillStreakSlot().GetSlotID(1), InKit("ks", "s1"));
    EXPECT_EQ(Kit().View().GetWearID(JexWearType::Shirts), InKit("wr", "sh"));
    // The pointer below leads into the server's own records, so the server is held while it is
    // read.
    const auto held = Server.Hold();
    const server::Json* waiting = Me().Owned("ks", 1);
    // Once the upgrade is complete the server may have no killstreak 1 any more, hence the null
    // check. A u_id other than 0 marks an upgrade that is still waited for.
    EXPECT_EQ(Upgrades().HasActiveDelayedUpgrade(), waiting != nullptr && waiting->value("u_id", 0) != 0);
  }

 public:
  // Public, as the instantiation outside the class reads it. The lambdas are written inside a
  // member so that they may use the protected helpers of the fixture.
  static const std::vector<Way>& Ways() {
    using server::Change;
    static const std::vector<Way> WAYS = {
        {"WeaponForCredits",
         "buy/bweapupg/",
         {Change::BuyWeaponUpgrade, Change::UserKitSetWeapon},
         false,
         [](auto& upgrades) { return upgrades.BuyWeaponUpgrade(OfWeapon(1, 1)); },
         "done 1 0"},
        {"WeaponForGold",
         "buy/bweapupg/",
         {Change::BuyWeaponUpgrade},
         false,
         [](auto& upgrades) { return upgrades.BuyWeaponUpgrade(OfWeapon(3, 1)); },
         "done 1 0"},
        {"Wear",
         "buy/bwearupg/",
         {Change::BuyWearUpgrade, Change::UserKitSetWear},
         false,
         [](auto& upgrades) { return upgrades.BuyWearUpgrade(OfWear()); },
         "done 1 0"},
        {"KillstreakAtOnce",
         "buy/bkillupg/",
         {Change::BuyKillstrikeUpgrade, Change::UserKitSetKillstrike},
         false,
         [](auto& upgrades) { return upgrades.BuyKillStreakUpgrade(OfKillstreak(2), Second); },
         "done 1 0 in Second"},
        {"KillstreakWithAWait",
         "buy/bkillupg/",
         {},
         false,
         [](auto& upgrades) { return upgrades.BuyKillStreakUpgrade(OfKillstreak(1), First); },
         "done 1 - in First"},
        {"WithHaste",
         "upg/cks/",
         {Change::UpgradeItemComplete, Change::UserKitSetKillstrike},
         true,
         [](auto& upgrades) { return upgrades.ForceFinishKillstreakUpgrade(OfKillstreak(1), First, {}); },
         "done 1 0 in First forced"}};
    return WAYS;
  }
};
// The names become part of the test names, so they have to be unique and hold no spaces or signs.
INSTANTIATE_TEST_SUITE_P(Ways, EachUpgradeTest, testing::ValuesIn(EachUpgradeTest::Ways()),
                         [](const auto& info) { return info.param.Name; });

TEST_P(EachUpgradeTest, HappensOnceWhenTheServerAgrees) {
  // The fault strikes once: the second attempt below succeeds without anything being reset.
  Server.Break(GetParam().Path, {.Code = 101});
  Go();
  ExpectAgreementInAll();
  EXPECT_THAT(TakeHeard(), ElementsAre(testing::StartsWith("refused")));
  // The refusal may have left a popup, which would spoil the last check, that a success leaves
  // none open.
  Popups()->DestroyAllPopupsInAllLayers();

  {
    // With the server held, the second Go comes while the first is still unanswered. One event and
    // one set of changes must result.
    const auto noAnswerYet = Server.Hold();
    Go();
    Go();
  }
  ExpectAgreementInAll();
  EXPECT_THAT(TakeHeard(), ElementsAre(GetParam().Event));
  EXPECT_THAT(Taken(GetParam().Changes.size()), testing::ElementsAreArray(GetParam().Changes));
  EXPECT_FALSE(Popups()->IsAnyPopupOpen());
}

TEST_P(EachUpgradeTest, SurvivesLostAnswers) {
  Server.Break(GetParam().Path, {.What = Fault::Kind::Lose});
  Go();
  // The server did it, and can't be reached any more.
  ASSERT_TRUE(Await([this] { return !Requests(GetParam().Path).empty(); }));
  // Set only after the first request has arrived; otherwise the server would have ignored that one
  // too and nothing would have been bought. A count of -1 keeps the fault for the rest of the
  // test.
  Server.Break(GetParam().Path, {.What = Fault::Kind::Ignore, .Times = -1});
  ExpectAgreementInAll();
  // The first request and at least two repeats.
  EXPECT_GT(Requests(GetParam().Path).size(), 2u);
  EXPECT_TRUE(Top(GameUI::PopupPriority::Critical)) << "The player is told that no answer came";
}

// ---- waits

TEST_F(UpgradesTest, AWaitGoesOnAfterARestart) {
  StartWait();
  // The wait is half an hour, 1800 s, and one second more. The same second is in the 11 s left at
  // NOON + 1790 and in the end at NOON + 1801.
  EXPECT_EQ(OfKillstreak(1)->UpgradeDelaySecLeft(), 1801);
  EXPECT_EQ(Upgrades().CurrentActiveDelayedUpgrade(), OfKillstreak(1));
  EXPECT_EQ(LocalUser::VCur(), 48'000);
  EXPECT_THAT(TakeErrors(), IsEmpty());
  EXPECT_FALSE(Upgrades().BuyKillStreakUpgrade(OfKillstreak(1), First));
  EXPECT_THAT(TakeErrors(),
              ElementsAre("[ShopUpgradesManager.BuyKillStreakUpgrade] Some delayed upgrade is already active!"));
  EXPECT_FALSE(Upgrades().ApproveKillstreakUpgradingFinishing(OfKillstreak(1), {}));
  ExpectAgreement();
  EXPECT_THAT(TakeHeard(), ElementsAre("done 1 - in First"));

  Server.SetTime(NOON + 1790);
  Restart();
  EXPECT_EQ(Upgrades().CurrentActiveDelayedUpgrade(), OfKillstreak(1));
  EXPECT_FLOAT_EQ(OfKillstreak(1)->UpgradeDelaySecLeft(), 11);
  // The haste is asked for but not yet agreed to when the time runs out, so the wait completes in
  // the ordinary way first.
  EXPECT_TRUE(Upgrades().ForceFinishKillstreakUpgrade(OfKillstreak(1), First, {}));
  Server.SetTime(NOON + 1801);
  ASSERT_TRUE(Await([] { return KillStreak(12)->IsBuyed(); }));
  Agree();  // to a haste that is needed no more
  ExpectAgreement();
  // One request in all: the late agreement sends no second one, and the event below lacks
  // "forced".
  EXPECT_THAT(Requests("upg/cks/"), ElementsAre("upg/cks/&id=1"));
  EXPECT_FALSE(Upgrades().HasActiveDelayedUpgrade());
  EXPECT_EQ(Kit().KillStreakSlot()[First], KillStreak(12));
  EXPECT_THAT(TakeHeard(), ElementsAre("done 1 0 in First"));
  EXPECT_THAT(Taken(2), ElementsAre(server::Change::UpgradeItemComplete, server::Change::UserKitSetKillstrike));
}

TEST_F(UpgradesTest, AWaitThatEndedMeanwhileIsCompletedOnceForAllWhoAsk) {
  StartWait();
  Server.SetTime(NOON + 5000);
  Restart();
  EXPECT_TRUE(OfKillstreak(1)->IsDelayPassed());
  // A wait whose time has passed no longer counts as active, even though it still has to be
  // completed.
  EXPECT_FALSE(Upgrades().HasActiveDelayedUpgrade());
  std::vector<bool> answers;
  const auto hear = [&answers](bool isDone) { answers.push_back(isDone); };
  // The first completion fails, so the first round answers false twice. The second round succeeds.
  // Both callers of a round share one request, which makes two requests for four calls.
  Server.Break("upg/cks/", {});
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(Upgrades().ApproveKillstreakUpgradingFinishing(OfKillstreak(1), hear));
    EXPECT_TRUE(Upgrades().ApproveKillstreakUpgradingFinishing(OfKillstreak(1), hear));
    AwaitAnswers();
  }
  EXPECT_THAT(answers, ElementsAre(false, false, true, true));
  EXPECT_THAT(Requests("upg/cks/"), ElementsAre("upg/cks/&id=1", "upg/cks/&id=1"));
  ExpectAgreement();
}

TEST_F(UpgradesTest, AnAdvertShortensTheWait) {
  StartWait();
  std::vector<bool> answers;
  const auto ask = [&] {
    EXPECT_TRUE(Upgrades().ReduceUpgradeDelayByADS(OfKillstreak(1), [&](bool isDone) { answers.push_back(isDone); }));
    AwaitAnswers();
  };
  // Chain 2 has no wait running that could be shortened.
  EXPECT_FALSE(Upgrades().ReduceUpgradeDelayByADS(OfKillstreak(2), {}));
  Server.Break("upg/ads/", {});
  ask();
  // Scripts one answer that puts the end 600 s from now; with the extra second 601 s are left.
  Answer("upg/ads/", R"({"result":true,"u_eD":)" + std::to_string(UnixTime::CurrentPHPTime() + 600) + "}");
  ask();
  EXPECT_NEAR(OfKillstreak(1)->UpgradeDelaySecLeft(), 601, 1);
  EXPECT_TRUE(Upgrades().HasActiveDelayedUpgrade());
  ask();  // that was the rest of it
  EXPECT_THAT(answers, ElementsAre(false, true, true));
  EXPECT_THAT(Requests("upg/ads/").back(), "upg/ads/&id=1&it=10");
  Popups()->DestroyAllPopupsInAllLayers();
  // With the rest taken off, one second more is enough for the game to complete the upgrade by
  // itself.
  Server.SetTime(NOON + 1);
  ASSERT_TRUE(Await([] { return KillStreak(12)->IsBuyed(); }));
  ExpectAgreement();
}

}  // namespace
