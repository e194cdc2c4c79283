/*
 * Checks when an advert may be shown, how it is counted and that its result reaches the right
 * handler. ADSManager::Show goes to a desktop service whose outcome the tests set through
 * _service, and the handler notes result and placement number in _heard. Two limits work together:
 * one for all adverts in a period and one for each placement, both reduced by what the server has
 * already counted. Show only begins an advert, so time has to run before its result is heard.
 */
#include "data/config/Configuration.h"
#include "engine/services/Adverts.h"
#include "foundation/UnixTime.h"
#include "platform/ads/ADSManager.h"
#include "platform/ads/ADSSetting.h"
#include "tests/support/Support.h"

namespace {

using engine::AdvertResult;
using testing::ElementsAre;
using testing::HasSubstr;
using namespace Vexil::ADS;

class AdvertsTest : public test::EngineTest {
 protected:
  AdvertsTest() { _service->Initialise("game", false, false); }

  bool Begin(ADSType type) {
    return ADSManager::Show(type, [this](ShowResult result, const std::string& placement) {
      _heard.push_back(Format("{0} {1}", result, placement));
    });
  }
  bool Watch(ADSType type) {
    const bool hasBegun = Begin(type);
    // Gives the advert time to end. Begin alone leaves it running.
    Run(2);
    return hasBegun;
  }
  // The server's period end is in whole seconds, as is the time it is compared with.
  static int InAMinute() { return static_cast<int>(UnixTime::CurrentPHPTime()) + 60; }

  std::shared_ptr<engine::DesktopAdverts> _service = engine::Adverts::Use<engine::DesktopAdverts>();
  std::vector<std::string> _heard;
};

TEST_F(AdvertsTest, EachEndsOnceAndCountsHoweverItEnds) {
  for (const AdvertResult result : {AdvertResult::Finished, AdvertResult::Skipped, AdvertResult::Failed}) {
    _service->Result = result;
    EXPECT_TRUE(Watch(ADSType::VideoChest));
  }
  _service->Failure = "no video";
  EXPECT_TRUE(Watch(ADSType::FreePvpCur));
  _service->Failure = "";
  _service->Result = AdvertResult::Finished;
  EXPECT_TRUE(Begin(ADSType::FreeGold));
  // Refused because FreeGold is still running. The wait inside Watch then lets FreeGold end, which
  // gives the last entry of _heard.
  EXPECT_FALSE(Watch(ADSType::LevelUp)) << "one at a time";
  EXPECT_THAT(_heard, ElementsAre("Finished 1", "Skipped 1", "Failed 1", "Failed 10", "Finished 5"));
  // Skipped and failed adverts count as well: 3 + 1 + 1 is the limit of five.
  EXPECT_FALSE(ADSManager::HaveAds(ADSType::LevelUp)) << "five in a period";
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no video"), "[ADSManager] ADS now is showed"));
}

TEST_F(AdvertsTest, TheServersCountsHoldUntilThePeriodEnds) {
  // The server reports 2 adverts in all, one of them for placement 4, whose limit of 1 is thereby
  // reached, and one for placement 6, which has one left. One more there and two of FreeGold make
  // 2 + 1 + 2 = 5.
  ADSSetting::UpdatePlayerSetting({.t = InAMinute(), .u = 2, .t4 = 1, .t6 = 1});
  EXPECT_FALSE(ADSManager::HaveAds(ADSType::LeaveBattle));
  EXPECT_TRUE(Watch(ADSType::BattleRewardX2));
  EXPECT_FALSE(Watch(ADSType::BattleRewardX2));
  EXPECT_TRUE(Watch(ADSType::FreeGold));
  EXPECT_TRUE(Watch(ADSType::FreeGold));
  EXPECT_FALSE(ADSManager::HaveAds(ADSType::FreeGold));

  // Steps past the end of the period, 60 seconds ahead, which resets the counts. The next advert
  // opens a period of an hour.
  engine::Time::Test::RunFrame(62);
  EXPECT_TRUE(Watch(ADSType::LeaveBattle));
  EXPECT_FALSE(ADSManager::HaveAds(ADSType::LeaveBattle));
  EXPECT_NEAR(ADSSetting::AdsTimeout(), UnixTime::CurrentPHPTime() + 3600, 1);
}

TEST_F(AdvertsTest, EachPlacementHasItsOwnLimitLessWhatTheServerHasCounted) {
  // High enough that only the limits of the placements can stop the loop.
  Configuration::SetAdsOrvelMaxCount(100);
  ADSSetting::UpdatePlayerSetting({.t = InAMinute(), .t1 = 2, .t7 = 4, .t9 = 9});
  std::vector<int> watched(10);
  for (int placement = 1; placement <= 10; ++placement) {
    while (ADSManager::HaveAds(ADSType(placement)) && Watch(ADSType(placement))) {
      ++watched[placement - 1];
    }
  }
  // Placement 1 allows 6 and the server has counted 2, which leaves 4. A count of 9 for placement
  // 9 leaves 0.
  EXPECT_THAT(watched, ElementsAre(6 - 2, 6, 3, 1, 6, 2, 5 - 4, 1, 0, 2));
}

TEST_F(AdvertsTest, WhatIsNotLoadedIsNotCounted) {
  _service->Now = engine::AdvertState::NoFill;
  EXPECT_FALSE(Watch(ADSType::LeaveBattle));
  _service->Now = engine::AdvertState::Ready;
  EXPECT_FALSE(ADSManager::HaveAds(ADSType::None));
  // This placement allows one advert in a period, so it succeeds only if the attempt without a
  // loaded advert was not counted.
  EXPECT_TRUE(Watch(ADSType::LeaveBattle));
  EXPECT_THAT(ADSManager::DebugStrng(), HasSubstr("[ADSOrvel] Limit:CurrentCount:1 MaxCount:5 Have:True"));
}

TEST_F(AdvertsTest, OneThatBeginsAtTheEndOfAnotherKeepsItsReward) {
  // The second advert begins inside the first one's handler. Its own handler must not be cleared
  // when the first returns.
  ADSManager::Show(ADSType::FreeGold, [this](ShowResult, const std::string&) { Begin(ADSType::LevelUp); });
  Run(4);
  EXPECT_THAT(_heard, ElementsAre("Finished 9"));
}

TEST_F(AdvertsTest, OneKeepsItsRewardWhenAnotherCantBeLoadedMeanwhile) {
  EXPECT_TRUE(Begin(ADSType::FreeGold));
  // An error about another placement must not end the advert that is running.
  _service->OnError("No advert for levelUp");
  Run(2);
  EXPECT_THAT(_heard, ElementsAre("Finished 5"));
}

TEST_F(AdvertsTest, TheConfigurationCanSwitchThemOff) {
  // A limit of 0 leaves no advert to show, so Show returns false and logs an error.
  Configuration::SetAdsOrvelMaxCount(0);
  EXPECT_FALSE(Watch(ADSType::VideoChest));
  EXPECT_THAT(TakeErrors(), ElementsAre("[ADSManager] ADS not have"));
}

}  // namespace
