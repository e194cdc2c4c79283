/*
 * Checks how events for new levels and daily gifts are confirmed at the server and how the outcome
 * is reported. The fixture earns the player two level events, loads them, listens for outcomes and
 * starts the queue. Confirm hands events to that queue, which sends pl/cev/ requests only while it
 * is running; each outcome then lands in _heard, where Hear waits for it and takes it out. Tests
 * that compare the servers do so after the outcomes are in.
 */
#include "progression/GameEventsManager.h"

#include "data/json/Progression.h"
#include "server/Gifts.h"
#include "tests/progression/CareerTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using EventRef = GameEventsManager::EventRef;

class GameEventsManagerTest : public test::CareerTest {
 protected:
  GameEventsManagerTest() {
    // Levels 2 and 3.
    {
      const auto held = Server.Hold();
      server::GainExperience(Server.TheWorld(), Me(), 2400);
    }
    Load();
    Events().OnEventProcessingDoneEvent.Add(&_ear, "test",
                                            [this](bool isDone, const std::string&, const EventRef& event) {
                                              _heard.emplace_back(event->EventID(), isDone);
                                            });
    Events().StartProcessQueue();
  }
  static GameEventsManager& Events() { return GameEventsManager::Instance(); }
  static std::shared_ptr<GameNewLvlEvent> Level(int index) {
    // Gives null when there is no event at this index, as Get does, and also when the event is of
    // another class.
    return std::dynamic_pointer_cast<GameNewLvlEvent>(Events().Get(GameEventType::NewLevel, index));
  }
  std::vector<std::pair<int, bool>> Hear(std::size_t count) {
    // Waits for at least this many outcomes but hands over all that came, so that one too many
    // shows in the comparison.
    EXPECT_TRUE(Await([&] { return _heard.size() >= count; }));
    return std::exchange(_heard, {});
  }

 private:
  engine::EventTarget _ear;
  std::vector<std::pair<int, bool>> _heard;
};

TEST_P(GameEventsManagerTest, TheRewardOfALevelComesOnce) {
  ASSERT_EQ(Events().GetCount(GameEventType::NewLevel), 2);
  const auto second = Level(0);
  const auto third = Level(1);
  EXPECT_EQ(second->Level(), 2);
  EXPECT_EQ(third->Level(), 3);

  Break("pl/cev/");
  Events().Confirm(second);
  // The same event is confirmed again before an answer is in; just one outcome may follow.
  Events().Confirm(second);
  GoOn();
  EXPECT_THAT(Hear(1), ElementsAre(std::pair(second->EventID(), GetParam().IsGiven)));
  // The way on to the third level opens only when the second is confirmed.
  EXPECT_EQ(second->NextNewLvlEvent(), GetParam().IsGiven ? third : nullptr);
  // The level itself doesn't depend on the confirmation, which is about the reward.
  EXPECT_EQ(LocalUser::Level(), 3);
  {
    const auto held = Server.Hold();
    // A fault that wasn't used up would otherwise also hit the confirmations below.
    Server.TheWorld().Faults.Clear();
  }

  // What is left is told again, and can be confirmed.
  LocalUser::RequestRefreshLite();
  EXPECT_TRUE(Await(&Ajax::Complete));
  Run(5);
  // Confirms by type whatever is left: only the third level if the second went through, otherwise
  // both.
  Events().Confirm(GameEventType::NewLevel);
  EXPECT_TRUE(Await([] { return Events().GetCount(GameEventType::NewLevel) == 0; }));
  ExpectThatTheServersAgree();
  const auto held = Server.Hold();
  EXPECT_TRUE(Me()["events"].empty());
}

INSTANTIATE_TEST_SUITE_P(With, GameEventsManagerTest, testing::ValuesIn(test::TROUBLES), test::NameOfTrouble);

using GameEventsTest = GameEventsManagerTest;

TEST_F(GameEventsTest, TheServersHearOfALevelAndItsAdvert) {
  const auto event = Level(0);
  // This has to come before Confirm, as the request carries the mark as its ads parameter.
  event->SetShowedAds(true);
  Events().Confirm(event);
  EXPECT_THAT(Taken(1), ElementsAre(server::Change::ConfirmSEvent));
  EXPECT_THAT(Requests("pl/cev/"), ElementsAre(Format("pl/cev/&ads=9&ei={0}&et=10", event->EventID())));
}

TEST_F(GameEventsTest, EachChestOfALevelCounts) {
  std::vector<GameLogic::JSON::JSON_NewLvlReward> rewards;
  for (const int level : {2, 3}) {
    const std::string chests = R"([{"it":6,"v":2,"id":13}])";
    // The same rewards go to the server here and to the client below; with different tables the
    // two sides could not agree. Both levels give the same chest, so counting it once for its ID
    // would show as a difference.
    Server.Set(Format("level rewards/{0}/rewards={1}", level, chests));
    rewards.push_back({.l = level,
                       .rewardsData = engine::Json::Read<GameLogic::JSON::JSON_NewLvlEventRewardsData>(
                           Vexil::Utils::WrapJsonArray(chests))});
  }
  Events().NewLevelRewards().Init(rewards);
  Events().Confirm(GameEventType::NewLevel);
  EXPECT_EQ(Hear(2).size(), 2u);
  ExpectThatTheServersAgree();
}

TEST_F(GameEventsTest, ConfirmationsWaitWhileTheMenuIsAway) {
  Events().StopProcessQueue();
  Events().Confirm(GameEventType::NewLevel);
  Run(10);
  EXPECT_THAT(Requests("pl/cev/"), IsEmpty());
  Events().StartProcessQueue();
  // A second start must not set a second queue going, which could send a confirmation twice; two
  // events make exactly two requests.
  Events().StartProcessQueue();
  EXPECT_EQ(Hear(2).size(), 2u);
  EXPECT_EQ(Requests("pl/cev/").size(), 2u);
}

TEST_F(GameEventsTest, ARestartForgetsTheEventsEvenInTheMiddle) {
  Server.Break("pl/cev/", {.What = server::Fault::Kind::Ignore});
  Events().Confirm(GameEventType::NewLevel);
  // The restart must fall into the middle of a confirmation, so the test waits until the request
  // has reached the server, which leaves it unanswered.
  EXPECT_TRUE(Await([this] { return !Requests("pl/cev/").empty(); }));
  Ajax::CancelAll();
  Events().Dispose();
  EXPECT_EQ(Events().GetCount(GameEventType::NewLevel), 0);
  EXPECT_EQ(Events().Get(GameEventType::NewLevel, 0), nullptr);
  // The same events, told anew, go through.
  Load();
  // Confirming has to work again, although the first attempt never got its answer.
  Events().Confirm(GameEventType::NewLevel);
  EXPECT_TRUE(Await([] { return Events().GetCount(GameEventType::NewLevel) == 0; }));
  ExpectThatTheServersAgree();
}

TEST_F(GameEventsTest, ADailyGiftCanBeDoubled) {
  using Record = GameLogic::JSON::JSON_GameDailyBonusEvent;
  Record json;
  json.i = 8;
  json.d = Record::EventData{.vcur = 100, .rcur = 5, .d = 3};
  const auto gift = std::make_shared<GameDailyBonusEvent>(json);
  gift->SetDouble(true);
  const int credits = LocalUser::VCur();
  const int gold = LocalUser::RCur();
  // The gift was built by hand and isn't in the player's record, so its answer is laid out
  // beforehand.
  Answer("pl/cev/", R"({"result":true})");
  Events().Confirm(gift);
  EXPECT_THAT(Hear(1), ElementsAre(std::pair(8, true)));
  // Doubling applies to both currencies: 100 becomes 200 and 5 becomes 10.
  EXPECT_EQ(LocalUser::VCur(), credits + 200);
  EXPECT_EQ(LocalUser::RCur(), gold + 10);
  EXPECT_THAT(Requests("pl/cev/"), ElementsAre("pl/cev/&ei=8&et=0&x2=1"));
  EXPECT_THAT(gift->ToText(), HasSubstr("Day=3, VCur=100, RCur=5, IsX2=True, BonusMultyplier=2"));
}

}  // namespace
