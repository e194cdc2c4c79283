/*
 * Checks the limits on boosters and killstreaks: cost, running time, cooldown, uses and the number
 * a team may have at once. Both kinds are built from keyed tables whose value types matter as much
 * as the values, and the tests swap single entries to get broken or extreme data. Time comes from
 * a clock set by hand, so limits are checked to the millisecond. Killstreaks are driven through
 * the player's own controller or, for other players, through the manager, and the counts per team
 * are read from the manager's limiter.
 */
#include "battle/units/boosters/ThirdLookBoosterController.h"
#include "battle/units/killstreaks/BattleKillstreaksManager.h"
#include "battle/units/killstreaks/ThirdLookBattleKillstreaksController.h"
#include "tests/support/RangeTest.h"

namespace {

using namespace Battle::Killstreaks;
using engine::Parameters;
using engine::Table;
using testing::ElementsAre;
using testing::HasSubstr;
using enum KillStreakType;

// ---- boosters

class BoostersTest : public test::RangeTest {
 protected:
  // Three uses, one in each life, with 10 s between them.
  static Table Medkit(std::int16_t id) {
    using enum TarskBoosterKeys;
    // The C++ type of each literal is part of the data: a BoosterValue of int 50 instead of 50.0f
    // makes the booster unreadable in a test below.
    return {{BoosterId, id},
            {BosterSlot, std::int16_t{0}},
            {BoosterCount, std::int16_t{3}},
            {BoosterAmmo, std::int16_t{1}},
            {BoosterValue, 50.0f},
            {BoosterType, std::uint8_t{2}},
            {BoosterCooldownTime, 10}};
  }
};

TEST_F(BoostersTest, ABoosterIsUsedOnceALifeUntilNoneIsLeft) {
  int finished = 0;
  BattleBooster booster(Medkit(1), [&](BattleBooster&) { ++finished; });
  EXPECT_EQ(booster.SystemName(), "BT_Syringe");
  EXPECT_FALSE(booster.IsInAction());
  for (int life = 0; life < 3; ++life) {
    // The clock is not turned back between lives, so every time is taken relative to this launch.
    const int start = Clock.Now;
    ASSERT_TRUE(booster.Launch());
    Clock.Set(start + 1333);
    EXPECT_TRUE(booster.IsInAction());
    Clock.Set(start + 1334);
    EXPECT_FALSE(booster.IsInAction());
    Clock.Set(start + 2500);
    booster.CustomUpdate();
    // 2500 ms of the 10 s cooldown have passed, which is a quarter.
    EXPECT_FLOAT_EQ(booster.CurrentProgress(), 0.25f);
    Clock.Set(start + 10000);
    booster.CustomUpdate();
    // The cooldown is over here, but the single use of this life is spent. Reload opens the next
    // one, until the count of three runs out; after the third life it no longer helps.
    EXPECT_FALSE(booster.CanLaunch());
    booster.Reload();
  }
  EXPECT_EQ(finished, 3);
  EXPECT_FALSE(booster.CanLaunch());
}

TEST_F(BoostersTest, OneThatCannotBeReadIsLeftOutAndTheServerNamesTheOneToUse) {
  Table broken = Medkit(2);
  broken[TarskBoosterKeys::BoosterValue] = 50;
  const auto boosters = Shooter->Owner().Add<ThirdLookBoosterController>();
  boosters->Init(Shooter, engine::Dictionary<std::int32_t, Table>{{0, Medkit(1)}, {1, broken}, {2, Medkit(3)}});
  // The error names the dictionary key 1, not the booster's own ID, which is 2.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("BoosterData id:1")));
  // After Init the current booster is the last one that could be read, until SelectBooster picks
  // another by its ID.
  EXPECT_EQ(boosters->CurrentBooster()->ID(), 3);

  EXPECT_FALSE(boosters->SelectBooster(2));
  ASSERT_TRUE(boosters->SelectBooster(1));
  boosters->LaunchBooster();
  EXPECT_TRUE(boosters->GetBoosterByID(1)->IsActive());
  EXPECT_FALSE(boosters->GetBoosterByID(3)->IsActive());
}

// ---- killstreaks

class KillstreaksTest : public test::RangeTest {
 protected:
  KillstreaksTest() { Equip(Shooter); }

  // It costs 5, runs for 15 s, and comes back after 60 s; a team has one at a time.
  static Parameters Described(KillStreakType type, const Parameters& changes = {}) {
    using enum KillstrikeDataKey;
    // Cost and Limit have to be 16-bit values. A Cost given as a plain int is one of the
    // unreadable cases below.
    Parameters data{
        {Type, static_cast<std::uint8_t>(type)}, {CoolDown, 60000}, {Cost, std::int16_t{5}}, {Limit, std::int16_t{1}},
        {InterruptOnOwnersDeath, false},         {Duration, 15000}};
    // Changes replace single entries, so a test names only what differs from the usual killstreak.
    for (const auto& [key, value] : changes) {
      data[key] = value;
    }
    return data;
  }
  // Without tablets, so each launch is over at once. There is no ground for the car.
  BattleKillstreaksController& Equip(const engine::Ref<test::Figure>& player) {
    const auto controller = std::make_shared<ThirdLookBattleKillstreaksController>(*this, *this, *this);
    controller->InitUserKillstreaksData(
        Parameters{{0, Described(Radar)}, {1, Described(AntiRadar)}, {2, Described(RCBombCar)}}, player);
    // The local pointer ends with this function, so the returned reference relies on the player
    // holding the controller that he is given here.
    player->Carry(controller);
    return *controller;
  }
  BattleKillstreaksController& Own() { return *Shooter->BattleKillstreakCtrl(); }
  // Counts for the whole team of Shooter, so launches by his mate show up here too.
  int Count(KillStreakType type) { return Manager.Limiter().GetActiveKillstreaksCount(Shooter, type); }

  BattleKillstreaksManager Manager;
};

TEST_F(KillstreaksTest, OneIsBoughtRunsItsTimeAndCoolsDownFromItsActivation) {
  Own().SetKillstreakScores(4);
  EXPECT_FALSE(Own().CanLaunch(0));
  // 4 + 11 = 15 points, and the launch takes 5, which leaves the 10 checked below.
  Own().IncreaseKillstreakScoreByTime(11);
  ASSERT_TRUE(Own().CanLaunch(0));
  const KillstreakRef radar = Own().Launch(0, nullptr);
  EXPECT_EQ(Own().KillstreakScores(), 10);
  EXPECT_TRUE(Own().IsBusyByKillstreak());

  const int start = Clock.Now;
  // The second argument is the moment at which the killstreak ends, not its duration. Activation
  // also frees the owner's hands: slot 1 can be launched while the radar still runs.
  Own().Activate(0, start + 15000);
  EXPECT_FLOAT_EQ(radar->CooldownProgress(), 0);
  EXPECT_TRUE(Own().CanLaunch(1));
  EXPECT_FALSE(Own().CanLaunch(2)) << "no car beside a radar";
  Clock.Set(start + 15000);
  // The final millisecond still belongs to the running time; the state changes only at 15001.
  EXPECT_TRUE(radar->Update());
  Clock.Set(start + 15001);
  Own().Update();
  EXPECT_EQ(radar->CurrentState(), KillstreakState::Finishing);

  Own().Finish(Radar);
  // The new kit has the radar in slot 2, where the car was. The cooldown is therefore remembered
  // by type and not by slot, and it runs from the activation: 60000 ms after start, not after
  // Finish.
  Own().InitUserKillstreaksData(Parameters{{2, Described(Radar)}}, Shooter);
  Clock.Set(start + 59999);
  EXPECT_FALSE(Own().CanLaunch(2)) << "a new kit keeps the cooldown";
  Clock.Set(start + 60000);
  EXPECT_TRUE(Own().CanLaunch(2));
}

TEST_F(KillstreaksTest, ItRunsAndCoolsDownAcrossTheWrapOfTheClock) {
  // The end, start + 15000, is exactly the last value of the clock, so one millisecond later the
  // time has wrapped. A plain comparison of the two numbers would then put the end far in the
  // future.
  const int start = test::BattleClock::LAST - 15000;
  Clock.Set(start);
  Own().SetKillstreakScores(10);
  Own().Launch(0, nullptr);
  Own().Activate(0, start + 15000);
  Clock.SetAfter(start, 15001);
  Own().Update();
  EXPECT_EQ(Own().GetKillstreak(0)->CurrentState(), KillstreakState::Finishing);
  Own().Finish(Radar);
  Clock.SetAfter(start, 59999);
  EXPECT_FALSE(Own().CanLaunch(0));
  Clock.SetAfter(start, 60000);
  EXPECT_TRUE(Own().CanLaunch(0));
}

TEST_F(KillstreaksTest, DataThatCannotBeReadIsLeftOutAndZerosDivideNothing) {
  using enum KillstrikeDataKey;
  Own().ResetController();
  Own().InitUserKillstreaksData(
      Parameters{{0, Described(GrenadeLauncher)},
                 {1, Described(Turret, {{Cost, 5}})},
                 {2, Described(Flamer)},
                 {3, "radar"},
                 {4, Described(Radar, {{Cost, std::int16_t{0}}, {CoolDown, 0}, {Limit, std::int16_t{0}}})}},
      Shooter);
  // One error for each of slots 0 to 3. The data of the GrenadeLauncher and the Flamer are well
  // formed, yet these types are left out as well.
  EXPECT_EQ(TakeErrors().size(), 4u);
  ASSERT_EQ(Own().KitKillstreaks().size(), 1u);
  const KillstreakRef radar = Own().GetKillstreak(4);
  // A Limit of 0 means no limit and becomes the largest 16-bit value. A cooldown or a cost of 0
  // counts as complete, progress 1, instead of being divided by.
  EXPECT_EQ(radar->Limit(), 32767);
  EXPECT_EQ(radar->CooldownProgress(), 1);
  EXPECT_EQ(Own().GetKillstreakScoreProgress(radar), 1);
}

TEST_F(KillstreaksTest, ACarWithoutGroundFailsAndLeavesItsOwnerFree) {
  // Stays empty if the callback is not called, so the comparison with false also proves that the
  // answer came before Launch returned.
  std::optional<bool> result;
  const KillstreakRef car = Own().Launch(2, [&](auto&, bool success, auto&, auto&) { result = success; });
  EXPECT_EQ(result, false);
  EXPECT_EQ(car->CurrentState(), KillstreakState::None);
  EXPECT_FALSE(Own().IsBusyByKillstreak());
}

TEST_F(KillstreaksTest, ATeamSharesItsCountWhichOnlyWhatRunsKeepsBeyondADeath) {
  const auto mate = AddFigure({}, OWN_TEAM);
  const auto enemy = AddFigure({});
  Equip(mate);
  Equip(enemy);
  Manager.LaunchForThirdPerson(mate, 0);
  Manager.LaunchForThirdPerson(mate, 0);  // his first launch has failed
  // The second launch replaces the one that was not activated, so the team's count stays at 1.
  EXPECT_EQ(Count(Radar), 1);
  EXPECT_TRUE(Manager.IsKillstreakCountLimitReached(Shooter, Own().GetKillstreak(0)));
  EXPECT_FALSE(Manager.IsKillstreakCountLimitReached(enemy, Own().GetKillstreak(0)));

  Manager.ActivateForThirdPerson(mate, 0, Clock.Now + 15000);
  // The anti-radar is launched but not activated. The death therefore takes it out of the count,
  // while the activated radar stays until its owner leaves.
  Manager.LaunchForThirdPerson(mate, 1);
  Manager.ProcessPlayersDeath(mate);
  EXPECT_EQ(Count(Radar), 1);
  EXPECT_EQ(Count(AntiRadar), 0);
  Manager.ProcessPlayersLeaving(mate);
  EXPECT_EQ(Count(Radar), 0);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(KillstreaksTest, WhatRanBeforeThisClientJoinedIsCountedToo) {
  const Parameters running =
      Described(HelicopterTurret, {{NetworkKillstrikeKey::TimeOfFinishingMSec, Clock.Now + 4000}});
  // The outer key is the player's number and the inner one the type of the killstreak. Its
  // remaining 4 s come from the finishing time in the data, since no launch was seen here.
  Manager.SetupPlayersActivatedKillstreaksData(Parameters{{1, Parameters{{HelicopterTurret, running}}}}, *this);
  EXPECT_EQ(Count(HelicopterTurret), 1);
  EXPECT_EQ(Manager.GetKillstreaksWereActiveOnGameState().at(1).at(0)->CurrentState(), KillstreakState::Activated);
  Manager.FinishForThirdPerson(Shooter, HelicopterTurret);
  EXPECT_EQ(Count(HelicopterTurret), 0);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  // The manager counts for others without being initialised, but a launch of one's own is refused
  // with an error.
  EXPECT_FALSE(Manager.TryLaunch(0));
  EXPECT_THAT(TakeErrors(), ElementsAre("[BattleKillstreaksManager.TryLaunch] Isn't inited!"));
}

}  // namespace
