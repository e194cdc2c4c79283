/*
 * Checks how weapons behave over time and in space: when a shot, a bolt or a reload ends, whom a
 * ray, a pellet, a flame or a knife names, and how a sniper's delay fills. At moves the shared
 * Clock, in milliseconds, and returns the weapon's state; Clock.Set alone leaves the weapon still
 * to be updated. The expected times count from a Clock that starts at 1000. Figures are numbered
 * from 2 in the order they are added, and the lists of victims rely on that.
 */
#include "battle/presentation/first_look/WeaponViewController.h"
#include "battle/presentation/third_look/ThirdLookWeaponViewController.h"
#include "battle/weapons/kinds/ColdWeapon.h"
#include "battle/weapons/kinds/RocketLauncherWeapon.h"
#include "data/OptionsManager.h"
#include "engine/core/Random.h"
#include "tests/support/RangeTest.h"

namespace {

using enum TarskWeaponKeys;
using enum WeaponState;
using enum WeaponType;
using engine::Table;
using engine::Vec3;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class WeaponCalculatorsTest : public test::RangeTest {
 protected:
  // A reload begins only with a model.
  std::shared_ptr<BattleWeapon> MakeWithView(WeaponType type, const Table& changes = {}) {
    const auto weapon = Make(type, changes);
    weapon->SetWeaponView(engine::Clone(engine::Assets::Load<BaseWeaponViewController>("Weapons/Prefabs/MG_Badger")));
    return weapon;
  }
  // The delay is the span in which GetTargetTime climbs from 0 to 1: with 500 each frame of 20 ms
  // adds 0.04, with 0 there is nothing to wait for.
  std::shared_ptr<BattleWeapon> MakeSniper(float delayMSec) {
    return Make(SNIPER_RIFLE, {{WeaponAdditionalValues,
                                std::vector{Bonus(AdditionalValues::ValueType::WeaponAutoShotDelay, delayMSec)}}});
  }
  // As the shot controller does it, for frames of 20 ms.
  void Hold(BattleWeapon& weapon, int frames) {
    // The weapon is updated before it looks, so what Aims finds counts from the next frame on. The
    // Clock moves by 20 ms a frame, 200 ms for ten.
    for (int i = 0; i < frames; ++i) {
      Run();
      At(Clock.Now + 20, weapon);
      Aims(weapon);
    }
  }
  // Keeps order and repeats, so eight pellets in one figure give its number eight times. Without a
  // shot value() throws, which fails the test instead of passing for an empty list.
  static std::vector<int> Victims(const std::optional<Shot>& shot) {
    std::vector<int> ids;
    for (const ShotTarget& target : shot.value().GetTargets()) {
      ids.push_back(target.TargetID);
    }
    return ids;
  }
};

TEST_F(WeaponCalculatorsTest, AShotLastsItsDurationAlsoIntoTheSky) {
  const auto rifle = Make(MACHINE_GUN);
  EXPECT_FALSE(Fire(*rifle));
  EXPECT_EQ(At(1100, *rifle), Shooting);
  int changes = 0;
  Clock.Set(1101);
  for (int i = 0; i < 2; ++i) {
    rifle->UpdateWeapon([&](BattleWeapon&, WeaponState from, WeaponState to) {
      // The right change adds 1 and a wrong one 100, so a sum of 1 after two updates proves that
      // it was told once and nothing else was.
      changes += from == Shooting && to == ReadyToShooting ? 1 : 100;
    });
  }
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(rifle->ShotCount(), 1);
  rifle->StopFire();
  EXPECT_EQ(rifle->ShotCount(), 0);

  // So near the largest int the end of a 100 ms shot no longer fits. A wrapped sum would be
  // negative, and the shot would look finished at once.
  Clock.Set(INT32_MAX - 10);
  Fire(*rifle);
  EXPECT_EQ(At(INT32_MAX, *rifle), Shooting) << "the end of the clock";
}

TEST_F(WeaponCalculatorsTest, NoShotComesSoonerThanItsWeaponAllowsWhateverTheFramesAndTheTrigger) {
  const auto rifle = Make(MACHINE_GUN);
  // Gives Fire something to hit, since the loop reads the Moment of its result without asking
  // whether there is one.
  AddWall({0, 0, 20}, {50, 50, 1});
  engine::Random::Generator dice(1);
  bool isPulled = false;
  int last = 0;
  int shots = 0;
  for (int i = 0; i < 3000; ++i) {
    const int frame = dice.Range(0, 20) == 0 ? 330 : dice.Range(5, 70);
    engine::Time::Test::RunFrame(static_cast<float>(frame) / 1000, 0);
    At(Clock.Now + frame, *rifle);
    isPulled ^= dice.Range(0, 8) == 0;
    if (!isPulled) {
      rifle->StopFire();
    } else if (rifle->CanFire()) {
      // Moment is the time the shot claims, and it may lie inside the frame that has just passed.
      // The checks hold it from both sides: more than 100 ms after the last one and at most one
      // frame old, so time lost in a hitch of 330 ms is not made up later.
      const int begin = Fire(*rifle)->Moment.value();
      EXPECT_GT(begin - last, 100) << "as the server is told";
      EXPECT_LE(Clock.Now - begin, frame) << "a hitch would bring a salvo";
      last = begin;
      ++shots;
    }
  }
  EXPECT_GT(shots, 300);
}

TEST_F(WeaponCalculatorsTest, OnlyAnEmptyRifleWorksItsBoltAfterAReload) {
  // Type, system name, rounds loaded at the start, and whether a bolt follows. The first two rows
  // differ only by the one round left.
  const std::tuple<WeaponType, const char*, int, bool> cases[] = {{MACHINE_GUN, "MG_Test", 0, true},
                                                                  {MACHINE_GUN, "MG_Test", 1, false},
                                                                  {HAND_GUN, "HG_Test", 0, false},
                                                                  {ROCKET_LAUNCHER, "RL", 0, false},
                                                                  {SNIPER_RIFLE, "SR_Crossbow2", 0, false}};
  for (const auto& [type, name, loaded, bolts] : cases) {
    SCOPED_TRACE(name);
    const auto weapon = MakeWithView(type, {{WeaponSystemName, name}});
    weapon->SetBoltDurMSec(600);
    weapon->SetLoadedAmmo(loaded);
    Clock.Set(3000);
    weapon->StartReloading();
    EXPECT_EQ(weapon->GetReloadTime(), 0);
    EXPECT_EQ(At(3500, *weapon), Reloading);
    EXPECT_EQ(weapon->GetReloadTime(), 0.25f);
    weapon->ProcessReloadingData(5000, 30, 60);
    EXPECT_EQ(At(4700, *weapon), Reloading);
    // The bolt takes over 300 ms before the reload ends at 5000, and its 600 ms are over by 5302.
    // Without a bolt the weapon is ready at 5001.
    EXPECT_EQ(At(4701, *weapon), bolts ? Bolt : Reloading);
    EXPECT_EQ(At(5001, *weapon), bolts ? Bolt : ReadyToShooting);
    // Reloading is over by now, so the call is refused and its numbers must not replace the 30
    // rounds.
    EXPECT_FALSE(weapon->InterruptReloading(1, 1));
    EXPECT_EQ(At(5302, *weapon), ReadyToShooting);
    EXPECT_EQ(weapon->LoadedAmmo(), 30);
  }
}

TEST_F(WeaponCalculatorsTest, ARayNamesTheBodyPartOrTheWall) {
  const auto rifle = Make(MACHINE_GUN);
  const auto enemy = AddFigure({0, 0, 10});
  AddWall({0, 0, 20.5f}, {50, 50, 1});
  EXPECT_EQ(Fire(*rifle)->GetTarget()->TargetTypeDescriptor(), 1);
  // The view stays raised for the rest of the test: the ray that names the figure here goes
  // through to the wall once the figure is switched off.
  Camera->Owner().LookAt({0, 2, 10});
  EXPECT_EQ(Fire(*rifle)->GetTarget()->TargetTypeDescriptor(), 33);

  enemy->SetTeam(OWN_TEAM);
  EXPECT_THAT(Victims(Fire(*rifle)), IsEmpty());
  EXPECT_FALSE(Aims(*rifle));

  enemy->Owner().SetActive(false);
  const Shot wall = Fire(*rifle).value();
  EXPECT_EQ(wall.Direction, Vec3(0, 0, -1));
  EXPECT_NEAR(wall.HitPoint.z, 20, 0.01f);
  EXPECT_EQ(wall.GetTarget()->TargetTypeDescriptor(), 32 | 5);
}

TEST_F(WeaponCalculatorsTest, ATargetCountsForAMomentAndANearMissOnlyForSomeWeapons) {
  const auto enemy = AddFigure({0.33f, 0, 10});
  EXPECT_FALSE(Aims(*Make(SNIPER_RIFLE)));
  const auto rifle = Make(MACHINE_GUN);
  EXPECT_TRUE(Aims(*rifle));
  enemy->Die();
  Clock.Set(1149);
  // The figure was last really seen at 1000. This look must not renew that moment, or the one at
  // 1150 would succeed as well.
  EXPECT_TRUE(Aims(*rifle));
  Clock.Set(1150);
  EXPECT_FALSE(Aims(*rifle));
}

TEST_F(WeaponCalculatorsTest, AShotgunHasEightPelletsAReachAndABolt) {
  const auto shotgun = Make(SHOT_GUN, {{WeaponRapidity, 900}, {WeaponBoltAction, true}});
  shotgun->SetBoltDurMSec(400);
  const auto enemy = AddFigure({});
  for (const auto& [distance, isTarget, isTooFar] :
       {std::tuple{13.0f, false, true}, {12.0f, false, false}, {11.0f, true, false}}) {
    enemy->Owner().SetPosition({0, 0, distance});
    EXPECT_EQ(Aims(*shotgun), isTarget) << distance;
    EXPECT_EQ(shotgun->HasInvalidTarget(), isTooFar) << distance;
  }
  // Round brackets make eight copies of 2, one for each pellet; braces would make a list of 8 and
  // 2.
  EXPECT_EQ(Victims(Fire(*shotgun)), std::vector(8, 2));
  shotgun->OnShot();
  EXPECT_EQ(At(1499, *shotgun), Shooting);
  EXPECT_EQ(At(1500, *shotgun), Bolt);
  EXPECT_FALSE(shotgun->CanReload()) << "his hand is at the bolt";
  EXPECT_EQ(At(1901, *shotgun), ReadyToShooting);
  EXPECT_TRUE(shotgun->CanReload());
}

TEST_F(WeaponCalculatorsTest, ShellsGoInOneByOneUntilItIsFullOrTheServerIsSilent) {
  const auto shotgun = Make(SHOT_GUN, {{ReloadingType, std::uint8_t{2}}, {WeaponMaxLoadedAmmo, 4}});
  const auto hands = engine::Clone(engine::Assets::Load<WeaponViewController>("Weapons/FirstLookPrefabs/SG_Boar"));
  shotgun->SetWeaponView(hands);
  hands->ShowWeaponImmidiate();
  shotgun->UpdateAmmo(2, 10);
  shotgun->StartReloading();
  EXPECT_EQ(At(1499, *shotgun), Reloading);
  EXPECT_TRUE(hands->Animator()->GetBool("ReloadIdle"));
  // The answer comes ahead of its time: the third shell counts only after 1500, so at 1499 the
  // shot is still refused.
  shotgun->ProcessReloadingData(1500, 3, 9);
  EXPECT_FALSE(shotgun->CanFire());
  EXPECT_EQ(At(1501, *shotgun), PartiallyReloadedAndCanMadeShot);
  EXPECT_TRUE(shotgun->CanFire());
  EXPECT_EQ(At(1602, *shotgun), WaitingForPartialReloadingContinuing);
  EXPECT_FALSE(shotgun->CanFire());
  EXPECT_EQ(At(4000, *shotgun), ReadyToShooting) << "no answer came";
  EXPECT_FALSE(hands->Animator()->GetBool("ReloadIdle")) << "his hands have stopped, too";
  shotgun->ProcessReloadingData(4500, 4, 8);
  EXPECT_EQ(At(4501, *shotgun), ReadyToShooting);
}

TEST_F(WeaponCalculatorsTest, WithAutomaticFireASniperAimsWhileTheSightIsOnATarget) {
  OptionsManager::SetEnableAutoshot(true);
  const auto sniper = MakeSniper(500);
  const auto enemy = AddFigure({0, 0, 30});
  Hold(*sniper, 10);
  EXPECT_EQ(sniper->GetTargetTime(), 0) << "from the hip";
  sniper->SetZoom(true);
  Hold(*sniper, 7);
  enemy->Owner().SetActive(false);
  Hold(*sniper, 8);  // the target still counts
  // Seven frames on the target and eight in which it still counts make 15 * 20 = 300 ms, which is
  // 0.6 of 500.
  EXPECT_NEAR(sniper->GetTargetTime(), 0.6f, 0.001f);
  Hold(*sniper, 15);
  // Off the target the value falls half as fast as it rises: 15 frames take away 0.3 where they
  // had added 0.6.
  EXPECT_NEAR(sniper->GetTargetTime(), 0.3f, 0.001f);
  EXPECT_FALSE(sniper->CanFire());
  enemy->Owner().SetActive(true);
  Hold(*sniper, 20);
  EXPECT_TRUE(sniper->CanFire());
}

TEST_F(WeaponCalculatorsTest, ByHandASniperAimsFromThePullOfTheTrigger) {
  OptionsManager::SetEnableAutoshot(false);
  const auto sniper = MakeSniper(500);
  EXPECT_FALSE(sniper->CanFire());
  // These 400 ms from the hip must not count. Together with the 400 after zooming they would pass
  // the 500, and the delay would be over too early.
  Hold(*sniper, 20);
  sniper->SetZoom(true);
  Hold(*sniper, 20);
  EXPECT_EQ(sniper->CurrentState(), ReadyShotDelay);
  Hold(*sniper, 6);
  EXPECT_TRUE(sniper->CanFire());

  OptionsManager::SetEnableAutoshot(true);
  const auto quick = MakeSniper(0);
  float progress = -1;
  quick->OnTargetDelayUpdate.Add(quick.get(), "test", [&](float value) { progress = value; });
  Hold(*quick, 3);
  EXPECT_EQ(progress, 0);
  EXPECT_TRUE(quick->CanFire());
}

TEST_F(WeaponCalculatorsTest, WhatIsDrawnAgainServesLikeANewOne) {
  OptionsManager::SetEnableAutoshot(false);
  AddFigure({0, 0, 8});
  // What is seen of it while it is drawn, fires once and is reloaded, with the server's answer still to come.
  const auto serve = [this](BattleWeapon& weapon) {
    std::vector<std::tuple<WeaponState, int, float>> seen;
    weapon.UpdateAmmo(5, 60);
    weapon.SwitchToThis(Clock.Now + 200);
    for (int frame = 0; frame < 200; ++frame) {
      Hold(weapon, 1);
      if (frame == 20) {
        Fire(weapon);
      } else if (frame == 60) {
        weapon.StartReloading();
      }
      // Absolute times are left out: the Clock runs on between the two servings, so only values
      // that do not depend on it can be equal.
      seen.emplace_back(weapon.CurrentState(), weapon.ShotCount(), weapon.GetTargetTime());
    }
    return seen;
  };
  for (const WeaponType type : {MACHINE_GUN, SHOT_GUN, SNIPER_RIFLE, ONE_HANDED_COLD_ARMS}) {
    SCOPED_TRACE(NameOf(type));
    const Table data{
        {WeaponAdditionalValues, std::vector{Bonus(AdditionalValues::ValueType::WeaponAutoShotDelay, 500)}}};
    const auto used = MakeWithView(type, data);
    // From here on the weapon collects traces of use: an interrupted reload, two shots, the zoom
    // and a delay already begun. None of them may show in what serve sees.
    used->SetLoadedAmmo(0);
    used->StartReloading();
    At(Clock.Now + 500, *used);
    used->ProcessReloadingData(Clock.Now + 1500, 30, 90);
    used->InterruptReloading(0, 120);
    used->UpdateAmmo(5, 60);
    Fire(*used);
    Fire(*used);
    At(Clock.Now + 1000, *used);
    used->SetZoom(true);
    used->CanFire();
    Hold(*used, 30);
    used->CanFire();
    EXPECT_EQ(serve(*used), serve(*MakeWithView(type, data)));
  }
}

TEST_F(WeaponCalculatorsTest, AKnifeWindsUpStrikesAndRecovers) {
  const auto knife = std::dynamic_pointer_cast<ColdWeapon>(Make(ONE_HANDED_COLD_ARMS, {{WeaponRapidity, 2500}}));
  knife->ResetAmmo();
  // Asking is what starts the strike, though the answer is no. The wind-up takes 200 ms and the
  // action 1500, until 2700; the knife is ready at 3500, which is 1000 plus the 2500 of
  // WeaponRapidity.
  EXPECT_FALSE(knife->CanFire());
  EXPECT_EQ(At(1000, *knife), LaunchingKnife);
  EXPECT_EQ(At(1199, *knife), LaunchingKnife);
  EXPECT_EQ(At(1200, *knife), KnifeIsInAction);
  EXPECT_FALSE(Fire(*knife));
  EXPECT_EQ(At(2699, *knife), KnifeIsInAction);
  EXPECT_EQ(At(2700, *knife), KnifeIsShooting);
  EXPECT_FALSE(knife->IsInAction());
  EXPECT_EQ(At(3500, *knife), ReadyToShooting);
  // The question at 3500 is refused and not remembered, so it has to be asked anew at 3700.
  knife->CanFire();
  EXPECT_EQ(At(3700, *knife), ReadyToShooting) << "too soon after the strike";
  knife->CanFire();
  EXPECT_EQ(At(3700, *knife), LaunchingKnife);
}

TEST_F(WeaponCalculatorsTest, AKnifeStrikesAllInReachInFrontAndInTheOpen) {
  const auto knife = Make(ONE_HANDED_COLD_ARMS);
  // Each of the first three fails by one rule: 2 is out of reach, 3 is slightly behind, 4 is on
  // the own team. Later 5 is near enough but behind the wall, which leaves 6 at the side.
  AddFigure({0, 0, 2});
  AddFigure({-1.5f, 0, -0.1f});
  AddFigure({-1, 0, 1}, OWN_TEAM);
  EXPECT_FALSE(Aims(*knife));
  AddFigure({0, 0, 1.5f});
  AddWall({0, 1, 0.8f}, {0.4f, 2, 0.1f});
  AddFigure({1.5f, 0, 0});
  EXPECT_TRUE(Aims(*knife));
  const std::optional<Shot> strike = Fire(*knife);
  EXPECT_THAT(Victims(strike), ElementsAre(6));
  EXPECT_EQ(strike->HitPoint, Vec3(0, 1.35f, 1.5f));
}

TEST_F(WeaponCalculatorsTest, FlamesTakeInTheEnemiesNearTheTarget) {
  const auto flamer = Make(FLAMER, {{WeaponSpreadMaxCrouch, 1.0f}});
  AddFigure({0, 0, 8});
  AddFigure({3, 0, 10});
  AddFigure({1, 0, 13});
  AddFigure({2, 0, 9}, OWN_TEAM);
  AddFigure({0, 0, -5});
  AddFigure({-4, 0, 10});
  EXPECT_THAT(Victims(Fire(*flamer)), ElementsAre(2)) << "before the target test";
  Aims(*flamer);
  const auto wall = AddWall({-3, 3, 7.5f}, {1, 6, 0.2f});
  EXPECT_THAT(Victims(Fire(*flamer)), ElementsAre(2, 3, 7));
  // Both places of the wall lie on the line from the shooter to figure 7, first at x -3 and z 7.5,
  // now at x -1 and z 2.5. Only the nearer one keeps the flames from it.
  wall->SetPosition({-1, 3, 2.5f});
  EXPECT_THAT(Victims(Fire(*flamer)), ElementsAre(2, 3));
}

TEST_F(WeaponCalculatorsTest, ARocketLandsByItsWayAndItsVelocity) {
  const auto fly = [this](int velocity) {
    const auto weapon = Make(ROCKET_LAUNCHER, {{WeaponLongRange, 100.0f}, {WeaponVelocity, velocity}});
    return dynamic_cast<RocketLauncherWeapon&>(*weapon).RocketShot({}, *Camera);
  };
  AddFigure({0, 0, 10});
  EXPECT_EQ(fly(2000).LandingTime, 1000 + 200 + 1000);
  // A velocity of 0 must add no flight time at all; the first two terms are the same for each
  // rocket.
  EXPECT_EQ(fly(0).LandingTime, 1000 + 200);
  AddWall({0, 0, 40.65f}, {20, 20, 1});
  const RocketFlight flight = fly(2000);
  // The figure at 10 stands nearer in both flights, yet adding the wall changes the flight from
  // 1000 to 200, so it is not the figure that stops the rocket.
  EXPECT_EQ(flight.LandingTime, 1000 + 200 + 200);
  EXPECT_EQ(flight.HitNormal, Vec3(0, 0, -1));
  EXPECT_FALSE(Fire(*Make(ROCKET_LAUNCHER)));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("use RocketShot instead")));
}

}  // namespace
