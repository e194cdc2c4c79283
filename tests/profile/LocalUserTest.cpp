/*
 * Checks the static state of the player by three ways in: direct setters, the JSON text given to
 * Init, and web requests whose answers a test queues beforehand. The fixture builds one small
 * answer, and tests splice into it the fields they care about. A listener records change events by
 * name, and taking its record empties it, so a check sees only what happened since the last one.
 * Requests finish later than the call that makes them, so a test queues the answer, makes the call
 * and waits for Ajax before it reads the outcome.
 */
#include "profile/LocalUser.h"

#include "data/catalogue/ShopCost.h"
#include "data/json/BaseLists.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "foundation/UnixTime.h"
#include "profile/DurationManager.h"
#include "profile/MedalSlot.h"
#include "profile/UserKitsController.h"
#include "progression/GameEventsManager.h"
#include "progression/GroupedSeasonPass.h"
#include "progression/SeasonsManager.h"
#include "progression/UserSeason.h"
#include "social/clans/Clan.h"
#include "tests/network/web/WebTest.h"

namespace {

using engine::InvalidOperation;
using GameLogic::JSON::JSON_SeasonData;
using Seasons::SeasonsManager;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Notes the changes of the player, in order.
class Ear : public engine::EventTarget {
 public:
  Ear() {
    // The pairs hold references, so that the loop subscribes to LocalUser's own events and not to
    // copies of them.
    const std::pair<engine::Event<>&, const char*> events[] = {
        {LocalUser::OnVCurAmountChangedEvent, "VCur"},
        {LocalUser::OnRCurAmountChangedEvent, "RCur"},
        {LocalUser::OnPVPCurAmountChangedEvent, "PVPCur"},
        {LocalUser::OnBCurAmountChangedEvent, "BCur"},
        {LocalUser::OnSeasonPointsAmountChangedEvent, "SeasonPoints"},
        {LocalUser::OnExpChangedEvent, "Exp"},
        {LocalUser::OnLevelChangedEvent, "Level"},
        {LocalUser::OnTrophiesChangedEvent, "Trophies"},
        {LocalUser::OnNameChangedEvent, "Name"},
        {LocalUser::OnClanHasBeenSetEvent, "Clan"},
        {LocalUser::OnClanHasBeenRemovedEvent, "NoClan"}};
    for (const auto& [event, name] : events) {
      // The name is copied into the handler, because the loop's binding is gone when the event
      // fires. The copied pointer stays valid, as it points to a string literal.
      event.Add(this, name, [this, name = name] { _heard.push_back(name); });
    }
  }
  // Hands over the record and leaves an empty one. A test also calls it without a check, to drop
  // the events of its own preparation.
  std::vector<std::string> Take() { return std::exchange(_heard, {}); }

 private:
  std::vector<std::string> _heard;
};

class LocalUserTest : public test::WebTest {
 protected:
  // The least that the server tells of a player.
  static std::string Total(const std::string& more = "", const std::string& info = "") {
    // The text of info lands inside the "info" object and that of more after "ukit", at the top
    // level. Both follow a finished value, so each must start with a comma, as in ,"sea":[...].
    return R"({"result":true,"info":{"u_id":7,"un":"Ann","lvl":3,"trop":20,"exp":{"cur":50,"min":40,"max":90},)"
           R"("vcur":500,"rcur":30,"pcur":4,"scur":1,"bcur":2,"fcn":1)" +
           info + R"(},"conf":{"mdr":{}},"ukit":{"we":[{"sid":1}],"wr":[{"sid":1}],"gr":[{"sid":1}],)" +
           R"("bo":[{"sid":1}],"ks":[{"sid":1}]})" + more + "}";
  }
  // Each number in steps becomes one entry of il with that cV, so the default makes a season of
  // two entries. Seasons whose entry counts differ can't be paired, which the season test relies
  // on.
  static JSON_SeasonData Season(int id, int group, std::vector<int> steps = {100, 250}) {
    JSON_SeasonData season;
    season.i = id;
    season.gid = group;
    season.ena = true;
    // The list has to be created before the loop can push into it.
    season.il.emplace();
    for (const int points : steps) {
      season.il->push_back({.cV = points});
    }
    return season;
  }

  // Constructed before the body of each test, so it hears all that the body causes.
  Ear _ear;
};

TEST_F(LocalUserTest, BalancesTellOfEachSet) {
  LocalUser::SetVCur(500);
  LocalUser::SetVCur(500);
  EXPECT_THAT(_ear.Take(), ElementsAre("VCur", "VCur"));
  EXPECT_THAT(TakeLog(), testing::Contains("[LocalUser.VCur_set] 0:500").Times(1));

  LocalUser::SetTrophies(5);
  LocalUser::SetTrophies(-5);
  LocalUser::SetTrophies(0);
  EXPECT_EQ(LocalUser::Trophies(), 0);
  // Trophies differ from the balances: three calls give two events, and a negative number never
  // shows in the end value.
  EXPECT_THAT(_ear.Take(), ElementsAre("Trophies", "Trophies"));

  LocalUser::SetName("Ann");
  EXPECT_EQ(LocalUser::FreeChangeName(), 0);
}

TEST_F(LocalUserTest, PricesAreTakenFromTheBalances) {
  LocalUser::SetVCur(500);
  LocalUser::SetBCur(10);
  LocalUser::SetPVPCur(3);
  _ear.Take();
  LocalUser::SubShopCost(ShopCost(100, 0, 1, 1, 5));
  // VCur goes from 500 to 400 and BCur from 10 to 5, while PVPCur stays at 3. RCur fires although
  // its part of the price is 0.
  EXPECT_THAT(_ear.Take(), ElementsAre("VCur", "RCur", "BCur"));
  EXPECT_EQ(LocalUser::VCur(), 400);
  EXPECT_EQ(LocalUser::BCur(), 5);
  EXPECT_EQ(LocalUser::PVPCur(), 3);
  // With three plain numbers the third one is paid from PVPCur, 3 - 2 = 1, and VCur falls from 400
  // to 300.
  LocalUser::SubShopCost(100, 0, 2);
  EXPECT_THAT(_ear.Take(), ElementsAre("VCur", "RCur", "PVPCur"));
  EXPECT_EQ(LocalUser::PVPCur(), 1);
  // Giving adds to the balances: VCur 300 + 50 = 350, RCur 0 + 7 = 7.
  LocalUser::GaveShopCost(ShopCost(50, 7));
  EXPECT_EQ(LocalUser::VCur(), 350);
  EXPECT_EQ(LocalUser::RCur(), 7);

  _ear.Take();
  // Three billion is above 2,147,483,647, the largest signed 32-bit number. The price must be
  // refused before the first balance changes: the affordable 1 of VCur isn't taken either, so no
  // event is heard.
  EXPECT_THROW(LocalUser::SubShopCost(ShopCost(1, 3'000'000'000)), engine::Overflow);
  EXPECT_THAT(_ear.Take(), IsEmpty());
}

TEST_F(LocalUserTest, PremiumIsExtendedFromItsEnd) {
  EXPECT_FALSE(LocalUser::HavePremium());
  LocalUser::ExtendPremium(3600);
  // Extending gives one second more than asked: 0 + 3600 + 1 = 3601, and below 100 + 60 + 1 = 161.
  // The second case shows that the time left is kept and added to, not replaced.
  EXPECT_EQ(LocalUser::PremiumData()->RentTotalSecLeft(), 3601);
  LocalUser::PremiumData()->UpdateRentDuration(Duration(100));
  LocalUser::ExtendPremium(60);
  EXPECT_EQ(LocalUser::PremiumData()->RentTotalSecLeft(), 161);
  DurationManager::Instance().Init();
  // About 3 of the 161 seconds pass, which leaves 158.
  RunSeconds(3.1f);
  EXPECT_NEAR(LocalUser::PremiumData()->RentTotalSecLeft(), 158, 0.1);
}

TEST_F(LocalUserTest, IsFilledByTheServersAnswer) {
  Server.SetTime(1'000'000);
  UnixTime::SetTimeDifferenceWithPHP(1'000'000);
  // The end of the premium is an absolute time on the server's clock, so both clocks are set
  // before it is computed.
  const std::int64_t end = UnixTime::CurrentPHPTime() + 100;
  // The "d" section overrides "info": scur becomes 11 instead of 1, and bcur 12 instead of 2. The
  // data of each event is JSON inside a JSON string, hence the backslashes.
  LocalUser::Init(
      Total(R"(,"d":{"scur":11,"bcur":12},"pr":{"cid":3,"fid":5,"mid1":-1,"mid2":0},)"
            R"("evs":[{"i":1,"et":10,"d":"{\"lvl\":4}"},{"i":2,"et":16},{"i":3,"et":10,"d":"{\"lvl\":3}"}])",
            Format(R"(,"pE":{0})", end)));
  // A load sets the balances and the name without firing their events; only these three are heard,
  // in this order.
  EXPECT_THAT(_ear.Take(), ElementsAre("Level", "Exp", "Trophies"));
  EXPECT_EQ(LocalUser::UserID(), 7);
  EXPECT_EQ(LocalUser::Name(), "Ann");
  EXPECT_EQ(LocalUser::MaxExp(), 90);
  EXPECT_EQ(LocalUser::VCur(), 500);
  EXPECT_EQ(LocalUser::FreeChangeName(), 1);
  EXPECT_EQ(LocalUser::SeasonPoints(), 11);
  EXPECT_EQ(LocalUser::BCur(), 12);
  EXPECT_EQ(LocalUser::CardID(), 3);
  EXPECT_EQ(LocalUser::FlagID(), 5);
  // 100 seconds and the extra one make 101; the tolerance of 2 covers the time that the load
  // itself takes.
  EXPECT_NEAR(LocalUser::PremiumData()->RentTotalSecLeft(), 101, 2);
  EXPECT_NE(LocalUser::SelectedKit(), nullptr);
  const GameEventsManager& events = GameEventsManager::Instance();
  ASSERT_EQ(events.GetCount(GameEventType::NewLevel), 2);
  // Event 1 carries level 4 and event 3 carries level 3, so the order follows the level and not
  // the ID or the place in the answer.
  EXPECT_EQ(events.Get(GameEventType::NewLevel, 0)->EventID(), 3);  // the lowest level first
  EXPECT_EQ(events.GetCount(GameEventType::AddBattleChest), 0);
}

TEST_F(LocalUserTest, ARefusedOrIncompleteAnswerFailsTheLoad) {
  EXPECT_THROW(LocalUser::Init(""), InvalidOperation);
  EXPECT_THROW(LocalUser::Init("{"), InvalidOperation);
  EXPECT_THROW(LocalUser::Init(R"({"result":true,"info":{"u_id":9}})"), InvalidOperation);
  // The third answer names player 9, but it fails before the ID is stored.
  EXPECT_EQ(LocalUser::UserID(), 0);
  EXPECT_THAT([] { LocalUser::Init(R"({"result":false,"page":"pl","code":100})"); },
              testing::ThrowsMessage<InvalidOperation>(
                  "[LocalUser.Init(...)] jsonData.result is false! UserID=0, jsonData.page=pl, jsonData.code=100"));
  // With "exp" present the load gets further: the ID is already stored when the missing "ukit"
  // stops it, so the message says 9. A failed load can thus leave a part of the new state behind,
  // though no kits controller.
  EXPECT_THAT([] { LocalUser::Init(R"({"result":true,"info":{"u_id":9,"exp":{}}})"); },
              testing::ThrowsMessage<InvalidOperation>("[LocalUser.Init(...)] jsonData.ukit is null! UserID=9"));
  EXPECT_EQ(LocalUser::KitsCtrl(), nullptr);
}

TEST_F(LocalUserTest, RightsAreGrantedByExactlyOne) {
  const auto rights = [](const std::string& mdr) {
    std::string text = Total();
    // 8 is the length of "mdr":{} with its quotes. If Total stops containing exactly this text,
    // find returns npos and replace throws.
    text.replace(text.find(R"("mdr":{})"), 8, R"("mdr":)" + mdr);
    LocalUser::Init(text);
    return LocalUser::Permission().ToText();
  };
  // A right needs the value 1: "a":2 grants nothing, while "p":1 grants the password right. Below,
  // "a":1 brings all the other rights with it, and null grants none.
  EXPECT_EQ(rights(R"({"a":2,"p":1})"),
            "[Permission: Admin=False, Password=True, Kick=False, Guest=False Tester=False]");
  EXPECT_EQ(rights(R"({"a":1})"), "[Permission: Admin=True, Password=True, Kick=True, Guest=True Tester=True]");
  EXPECT_EQ(rights("null"), "[Permission: Admin=False, Password=False, Kick=False, Guest=False Tester=False]");
}

TEST_F(LocalUserTest, TheClanIsKeptWhileItIsTheSame) {
  LocalUser::Init(Total(R"(,"cl":{"cid":4,"n":"Old","t":"O"})"));
  const std::shared_ptr<ClansLogic::ClanExtended> clan = LocalUser::Clan();
  LocalUser::Init(Total(R"(,"cl":{"cid":4,"n":"New","t":"N"})"));
  // The same cid updates the existing object, so pointers that others hold stay current. Only the
  // first of the two loads counts as a clan being set.
  EXPECT_EQ(LocalUser::Clan(), clan);
  EXPECT_EQ(clan->Name(), "New");
  EXPECT_THAT(_ear.Take(), testing::Contains("Clan").Times(1));

  Answer("clan/gmreqsc/", R"({"result":true,"gmreq":"signed"})");
  // A cid of 0 means no clan: the clan is dropped, the time of the change is noted and a request
  // with cid=0 goes out. Its answer is queued first, because the load itself sends it.
  LocalUser::Init(Total(R"(,"cl":{"cid":0})"));
  EXPECT_EQ(LocalUser::Clan(), nullptr);
  EXPECT_NE(LocalUser::LastClanChangingTime(), 0);
  // A load without any clan data, when there is no clan already, must not fire NoClan or send the
  // request a second time.
  LocalUser::Init(Total());
  EXPECT_THAT(_ear.Take(), testing::Contains("NoClan").Times(1));
  ASSERT_TRUE(Await(&Ajax::Complete));
  EXPECT_EQ(Asked("clan/gmreqsc/&cid=0"), 1u);
}

TEST_F(LocalUserTest, TwoSeasonsOfAGroupMakeAPass) {
  // Season 1 has group 0 and is left alone without an error. Group 2 is a full pair, 5 and 6.
  // Group 3 has only season 7, and group 4 pairs one entry with two, so each of these two gives an
  // error and no pass.
  SeasonsManager::Instance().Init(
      {Season(1, 0), Season(5, 2), Season(6, 2), Season(7, 3), Season(8, 4, {100}), Season(9, 4)});
  const std::string seasons = R"(,"sea":[{"sid":1,"s":3,"d":"0"},{"sid":6,"s":2},{"sid":99,"s":1}])";
  LocalUser::Init(Total(seasons));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("SeasonsIDs=7"), HasSubstr("Lengths of two seasons")));
  ASSERT_EQ(LocalUser::GroupedSeasonPasses().size(), 1u);
  const std::shared_ptr<Seasons::GroupedSeasonPass> pass = LocalUser::CurrentSeasonPass();
  // The lower ID, 5, is the common half and 6 the legendary one. The player has progress only in
  // 6, so the common half has data but no pass of his.
  EXPECT_EQ(pass->Common().Data->ID(), 5);
  EXPECT_EQ(pass->Common().Pass, nullptr);
  EXPECT_EQ(pass->Legendary().Pass->StepNum(), 2);

  // What is told again replaces what was known.
  LocalUser::Init(Total(R"(,"sea":[{"sid":6,"s":4}])"));
  // Season 1 stays although the second answer leaves it out, and the unknown 99 was never stored,
  // so two remain.
  EXPECT_EQ(LocalUser::Seasons().size(), 2u);
  EXPECT_EQ(LocalUser::CurrentSeasonPass()->Legendary().Pass->StepNum(), 4);

  LocalUser::ProcessBoughtUserSeasonPass(std::make_shared<Seasons::UserSeasonPass>(5));
  EXPECT_EQ(LocalUser::CurrentSeasonPass()->Common().Pass->StepNum(), 1);
}

TEST_F(LocalUserTest, ACardIsShownAtOnceAndTakenBackWhenRefused) {
  LocalUser::Init(Total(R"(,"pr":{"cid":3})"));
  Answer("pr/scid/", R"({"result":false})");
  LocalUser::SetCardId(12);
  // The new card shows before the server has answered; the refusal then brings back 3.
  EXPECT_EQ(LocalUser::CardID(), 12);
  ASSERT_TRUE(Await(&Ajax::Complete));
  EXPECT_EQ(LocalUser::CardID(), 3);

  // A refusal doesn't touch what was chosen after it.
  Answer("pr/scid/", R"({"result":false})");
  LocalUser::SetCardId(12);
  // The count is 2 because the first part of the test asked for 12 once already. Waiting here lets
  // the request for 12 meet the refusal before an answer for 15 is queued on the same path.
  ASSERT_TRUE(Await([this] { return Asked("pr/scid/&cid=12") == 2; }));
  Answer("pr/scid/", R"({"result":true,"gmreq":"signed"})");
  LocalUser::SetCardId(15);
  ASSERT_TRUE(Await(&Ajax::Complete));
  EXPECT_EQ(LocalUser::CardID(), 15);
  EXPECT_TRUE(Contains(TakeLog(), "OperationRequest 106"));

  Answer("pr/sfid/", R"({"result":true,"gmreq":"signed"})");
  LocalUser::SetFlagId(2);
  ASSERT_TRUE(Await(&Ajax::Complete));
  EXPECT_EQ(LocalUser::FlagID(), 2);
  EXPECT_TRUE(Contains(TakeLog(), "OperationRequest 107"));
}

TEST_F(LocalUserTest, ALiteAnswerRefreshesButDoesntTouchTheEquipment) {
  LocalUser::Init(Total());
  const std::shared_ptr<UserKitsController> kits = LocalUser::KitsCtrl();
  // Refused, unreadable and without "info": a lite refresh swallows all three and keeps level 3,
  // where a full load would throw.
  for (const char* bad : {R"({"result":false})", "{", R"({"result":true})"}) {
    Answer("pl/i/", bad);
    LocalUser::RequestRefreshLite();
    ASSERT_TRUE(Await(&Ajax::Complete));
    EXPECT_EQ(LocalUser::Level(), 3);
  }
  Answer("pl/i/", R"({"result":true,"info":{"u_id":7,"lvl":4,"exp":{}},"conf":{}})");
  LocalUser::RequestRefreshLite();
  ASSERT_TRUE(Await(&Ajax::Complete));
  EXPECT_EQ(LocalUser::Level(), 4);
  // The lite answer has no "ukit", and the controller must remain the very same object, not an
  // equal new one.
  EXPECT_EQ(LocalUser::KitsCtrl(), kits);
}

TEST_F(LocalUserTest, ARestartForgetsThePlayer) {
  LocalUser::Init(Total(R"(,"cl":{"cid":4},"pr":{"cid":3,"mid1":-1})"));
  LocalUser::SetHaveUserCreatedClan(true);
  LocalUser::Permission().Admin = true;
  LocalUser::ExtendPremium(60);
  LocalUser::Clean();
  // A cleaned player has the ID -1, unlike the 0 from before any load.
  EXPECT_EQ(LocalUser::UserID(), -1);
  EXPECT_FALSE(LocalUser::Permission().Admin);
  EXPECT_FALSE(LocalUser::HavePremium());
  EXPECT_EQ(LocalUser::Clan(), nullptr);
  EXPECT_EQ(LocalUser::LastClanChangingTime(), 0);
  EXPECT_EQ(LocalUser::CardID(), 0);
  // After a restart the controller exists but is empty, so it can be asked without a null check
  // here.
  EXPECT_EQ(LocalUser::KitsCtrl()->KitsCount(), 0);
  // The key ends in the ID of the player who left, 7, which UserID no longer tells at this point.
  EXPECT_FALSE(engine::Settings::Has("HAVE_USER_CREATED_CLAN_KEY_7"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
  LocalUser::Init(Total());
  EXPECT_NE(LocalUser::SelectedKit(), nullptr);
}

}  // namespace
