/*
 * Checks how the league tables are built from one answer and how the player's own row follows his
 * battles without another request. Play sets his name and trophies at the server and loads them,
 * Visit refreshes the tables and expects exactly one OnLoad whatever the answer was, and Table
 * writes a league's rows as text. The manager is shared and keeps its tables between visits, so a
 * test that needs a fresh start calls Clean and then Init.
 */
#include "progression/LeagueManager.h"

#include "data/json/Progression.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "progression/UserRating.h"
#include "tests/progression/ProgressionTest.h"

namespace {

using engine::Parameters;
using GameLogic::JSON::JSON_LeaguesSpan;
using testing::ElementsAre;
using testing::Optional;

class LeagueManagerTest : public test::ProgressionTest {
 protected:
  LeagueManagerTest() {
    Manager.Init(Spans());
    Manager.OnLoad.Add(&_ear, "load", [this] { ++_loads; });
  }
  JSON_LeaguesSpan Spans() const {
    // The spans come from the server's own goods, so that client and server sort players into the
    // same leagues.
    server::Json spans;
    for (const server::Json& league : Server.TheWorld().Goods.List("leagues")) {
      spans[league["k"].get<std::string>()] = {league["from"], league["to"]};
    }
    return *engine::Json::Read<JSON_LeaguesSpan>(spans.dump());
  }
  void Play(const char* name, int trophies) {
    {
      const auto held = Server.Hold();
      Me()["info"]["un"] = name;
      Me()["info"]["trop"] = trophies;
    }
    Load();
  }
  void Visit() {
    // Loads from before don't count: this one visit has to report once, also when it fails or
    // needs no request.
    _loads = 0;
    Manager.RefreshLeaguesUsersInfo();
    EXPECT_TRUE(Await(&Ajax::Complete));
    EXPECT_EQ(_loads, 1) << "a window waits for it";
  }
  // "1 Juniper 1179"
  std::vector<std::string> Table(int league) const {
    std::vector<std::string> rows;
    for (const auto& user : Manager.GetLeagueByItsIndex(league)->Users()) {
      rows.push_back(Format("{0} {1} {2}", user->PlaceStr(), user->FilteredUserNameWithClanTag(), user->Trophies()));
    }
    return rows;
  }

  LeagueManager& Manager = LeagueManager::Instance();

 private:
  engine::EventTarget _ear;
  int _loads = 0;
};

TEST_F(LeagueManagerTest, EachLeagueHasItsTableAndThePlayerHisPlace) {
  Play("Me", 700);
  Visit();
  EXPECT_THAT(Table(3),
              ElementsAre("1 Juniper 1179", "2 KnitOne 981", "3 Lanterna 818", "4 Me 700", "5 MossyRock 682"));
  EXPECT_THAT(Table(6), ElementsAre("1 Anouk 6220", "2 BarnOwl 5166"));
  EXPECT_THAT(Table(5), ElementsAre("1 Cobalt 4291", "2 DeepFry 3565", "3 Evergreen 2962"));
  EXPECT_EQ(Manager.GetLeagueByItsIndex(3)->TotalUsersCount(), 5);
  // The row in the table and CurrentUser are one object, so a change to the player shows in both.
  EXPECT_EQ(Manager.GetLeagueByItsIndex(3)->Users()[3], Manager.CurrentUser());
  EXPECT_EQ(Manager.CurrentUser()->League()->Index(), 3);
  EXPECT_EQ(Manager.CurrentUser()->Delta(), std::nullopt) << "the first visit on this device";
  EXPECT_EQ(Asked("stats/league/"), 1);
}

TEST_F(LeagueManagerTest, ThePlayerMovesWithEachBattle) {
  Play("Me", 700);
  Visit();
  // Level, experience, kills, deaths, time and trophies.
  Save({{std::uint8_t{1}, Parameters{{8, 300}}},
        {std::uint8_t{30}, Parameters{{32, 1}, {33, 50}, {34, 6}, {35, 2}, {36, 10}, {8, 300}}}});
  ASSERT_TRUE(Await([this] { return Manager.CurrentUser()->Trophies() == 1000; }));
  Visit();
  EXPECT_EQ(Manager.CurrentUser()->Place(), 2);
  // With 1000 trophies he passes 981 but not 1179, so he goes from place 4 to place 2. A rise
  // gives a positive difference.
  EXPECT_THAT(Manager.CurrentUser()->Delta(), Optional(2));
  EXPECT_EQ(Manager.CurrentUser()->KD(), 3);

  // The text in place of a number must not keep the other values from being counted. Kills and
  // deaths add up over both battles: 6 and 6 against 2 and 4, or 12 / 6 = 2.
  Save({{std::uint8_t{1}, Parameters{{8, 300}}},
        {std::uint8_t{30}, Parameters{{34, 6}, {35, 4}, {8, 300}, {33, "much"}}}});
  ASSERT_TRUE(Await([this] { return Manager.CurrentUser()->Trophies() == 1300; }));
  LocalUser::SetName("Renamed");
  Visit();
  EXPECT_EQ(Manager.CurrentUser()->KD(), 2) << "kills and deaths of both";
  EXPECT_EQ(Table(4).back(), "5 Renamed 1300");
  EXPECT_EQ(Table(3).size(), 4) << "who leaves a league leaves its table";
  EXPECT_EQ(Manager.CurrentUser()->Delta(), std::nullopt) << "another league";

  // Trophies stop at zero: 1300 - 5000 would be -3700.
  Save({{std::uint8_t{30}, Parameters{{8, -5000}}}});
  ASSERT_TRUE(Await([this] { return Manager.CurrentUser()->Trophies() == 0; }));
  // All the moves above were worked out here from the first answer.
  EXPECT_EQ(Asked("stats/league/"), 1);
}

// A new level comes with its confirmation, and after a lost save his record is read anew.
TEST_F(LeagueManagerTest, HisOwnRowShowsWhatIsKnownOfHimSince) {
  Play("Me", 700);
  Visit();
  LocalUser::SetLevel(7);
  LocalUser::SetTrophies(900);
  // No battle was saved this time; the visit itself has to take over the new level and trophies.
  // 900 lies between 981 and 818, hence the third place.
  Visit();
  EXPECT_EQ(Manager.CurrentUser()->Level(), 7);
  EXPECT_EQ(Table(3)[2], "3 Me 900");
}

TEST_F(LeagueManagerTest, WithoutAnAnswerTheNextVisitAsksAgain) {
  Play("Me", 700);
  // Each round also shows that the failure before it left nothing behind that would keep the next
  // visit from asking.
  for (const server::Fault& fault : Missing()) {
    Server.Break("stats/league/", fault);
    Visit();
    EXPECT_EQ(Manager.CurrentUser(), nullptr) << static_cast<int>(fault.What);
    EXPECT_THAT(Table(3), testing::IsEmpty());
  }
  for (const server::Fault& fault : LateOrLost()) {
    Server.Break("stats/league/", fault);
    Manager.RefreshLeaguesUsersInfo();
    // The first refresh is still waiting when this one comes. Together they may report once, and
    // no row may appear twice.
    Visit();
    ASSERT_NE(Manager.CurrentUser(), nullptr) << static_cast<int>(fault.What);
    EXPECT_EQ(Table(3).size(), 5);
    EXPECT_EQ(Manager.CurrentUser()->Place(), 4);
    // As a restart does.
    Manager.Clean();
    EXPECT_EQ(Manager.GetLeagueCount(), 0);
    // Clean has dropped the leagues themselves, so the next round needs them set up again.
    Manager.Init(Spans());
  }
}

TEST_F(LeagueManagerTest, WhoIsNotRatedYetSeesTheOthers) {
  Play("Me", 0);
  for (int visit = 1; visit <= 2; ++visit) {
    // The keys count down from the top league, so l6 and c6 belong to index 1. The name is escaped
    // twice: reading the JSON leaves the letters' codes as text, which still have to be decoded.
    // Without a "u" there is no current user, and so the next visit asks again.
    Answer("stats/league/", R"({"result":true,"l6":[{"i":9,"n":"\\u0416\\u0443\\u043a","tr":20}],"c6":7})");
    Visit();
    EXPECT_EQ(Manager.CurrentUser(), nullptr);
    EXPECT_THAT(Table(1), ElementsAre("1 Жук 20"));
    EXPECT_EQ(Manager.GetLeagueByItsIndex(1)->TotalUsersCount(), 7);
    EXPECT_EQ(Asked("stats/league/"), visit);
  }
  Answer("stats/league/", R"({"result":false})");
  Visit();
  EXPECT_EQ(Table(1).size(), 1u) << "the last ones known";
}

// A table ends with the hundredth; who comes behind learns about where he stands.
TEST_F(LeagueManagerTest, PlacesBehindTheTableAreEstimated) {
  struct Case {
    int Min, Max, Trophies, Total, Place;
  };
  // The place is the total times the share of the span still above him: 5000 * (200 - 50) / 200 =
  // 3750, and 1000 * 200 / 300 gives 667. A span without an upper end offers no share, so he is
  // put right behind the table, at 101. Below the lowest span he has neither league nor place.
  const Case cases[] = {{0, 200, 0, 5000, 5000},
                        {0, 200, 50, 5000, 3750},
                        {0, 300, 100, 1000, 667},
                        {0, 0, 50, 5000, 101},
                        {60, 200, 50, 5000, 0}};
  for (const Case& each : cases) {
    Manager.Clean();
    // Nobody here reaches these spans, so only the last one, league 1, can take the player.
    const std::vector<int> away = {10'000, 10'001};
    Manager.Init({away, away, away, away, away, {each.Min, each.Max}});
    LocalUser::SetTrophies(each.Trophies);
    server::Json answer = {{"u", {{"i", LocalUser::UserID()}}}, {"c6", each.Total}};
    for (int i = 1; i <= 100; ++i) {
      // With 150 trophies each, these hundred fill the table and all stand above the player.
      answer["l6"].push_back({{"i", i}, {"n", "Other"}, {"tr", 150}});
    }
    Answer("stats/league/", answer.dump());
    Visit();
    EXPECT_EQ(Manager.CurrentUser()->Place(), each.Place) << each.Trophies;
    const bool hasLeague = each.Place != 0;
    EXPECT_EQ(Manager.CurrentUser()->League() != nullptr, hasLeague);
    // Having no league is stored too, as zeros.
    EXPECT_EQ(engine::Settings::GetText("LocalUserLeagueData"),
              Format("{{\"league\":{0},\"place\":{1}}}", hasLeague ? 1 : 0, each.Place));
  }
}

TEST_F(LeagueManagerTest, LeaguesAreFoundByTrophiesAndIndex) {
  // The list runs from league 6 down to league 1, and an upper end of 0 means none. The lower end
  // belongs to a span and the upper doesn't: 99 is in league 1, 100 in league 2. Where spans
  // overlap the higher league wins, so 150 gives 3. 300 falls into a gap.
  Manager.Init({{400, 0}, {350, 350}, {350, 350}, {150, 300}, {100, 200}, {10, 100}});
  const std::pair<int, int> cases[] = {{9, -1}, {10, 1}, {99, 1}, {100, 2}, {150, 3}, {299, 3}, {300, -1}, {9999, 6}};
  for (const auto& [trophies, index] : cases) {
    const std::shared_ptr<League> league = Manager.CalculateLeague(trophies);
    EXPECT_EQ(league == nullptr ? -1 : league->Index(), index) << trophies;
  }
  EXPECT_EQ(Manager.GetLeagueByItsIndex(0), nullptr);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  // Index 0 quietly gives null, while an index beyond the last league also reports an error.
  EXPECT_EQ(Manager.GetLeagueByItsIndex(7), nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre("Can`t find league with index 7"));
  EXPECT_EQ(Manager.GetLeagueByItsIndex(2)->NameTerm(), "Leagues/name_2");
}

}  // namespace
