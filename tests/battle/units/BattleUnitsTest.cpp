/*
 * Runs battle units in a simulated arena: a test adds them from a Description, lets the clock run
 * with Pass and compares the blows, shots, moves, self destructions, errors and effects that came
 * out. Units under local control report what they do, and the test then plays the server by
 * answering with ProcessBlowingData, ProcessShootingData, Destroy or Remove. Units of others stand
 * still or follow relayed data until they are taken under control. Several tests address their
 * first unit simply as 1, so a unit added ahead of it would break them. Expected positions and
 * counts follow from the distances and times written in each test.
 */
#include "battle/core/movement/NetworkTransformData.h"
#include "battle/units/kinds/HelicopterBattleUnit.h"
#include "battle/units/kinds/TurretBattleUnit.h"
#include "battle/units/targeting/TeamScaner.h"
#include "data/OptionsManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/navigation/NavigationSurface.h"
#include "foundation/PoolWrapper.h"
#include "foundation/Utils.h"
#include "tests/support/ArenaTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using enum BattleUnitType;

constexpr const char* FIRE = "ExploM14_BATTLEUNIT";

// ---- the manager

class BattleUnitsManagerTest : public test::ArenaTest {};

TEST_F(BattleUnitsManagerTest, AFaultyDescriptionLeavesNoTrace) {
  // Each fault is applied to a fresh, valid throw, and exactly one message is expected. The last
  // case lacks a blow normal as well as a weapon, so the weapon has to be checked first.
  const struct {
    std::function<void(Description&)> Spoil;
    const char* Complaint;
  } cases[] = {
      {[](Description& unit) { unit.Type = BombInBombGameMode; }, "Unknown battle unit type"},
      {[](Description& unit) { unit.Rotation.reset(); }, "no position or rotation"},
      {[](Description& unit) { unit.GrenadeSlotIndex = 0; }, "grnd is null"},
      {[](Description& unit) { unit.TimeToBlow.reset(); }, "no trajectory or time"},
      {[](Description& unit) { unit.MoveTrajectoryPoints->clear(); }, "no trajectory or time"},
      {[](Description& unit) { unit.Type = Rocket; }, "no trajectory or blow normal"},
      {[](Description& unit) { unit.Type = Rocket, unit.WeaponData.reset(); }, "doesn't have weapon"},
  };
  for (const auto& fault : cases) {
    Description unit = DescribeThrow(Shooter, GrenadeType::Explosive, {});
    fault.Spoil(unit);
    EXPECT_FALSE(Units->Add(Shooter, unit)) << fault.Complaint;
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(fault.Complaint)));
  }
  // A refused unit must not be counted in either list, whether it would have been controllable or
  // not.
  EXPECT_EQ(Units->AllBattleUnitsCount() + Units->ControllableBattleUnitsCount(), 0);
}

TEST_F(BattleUnitsManagerTest, AnIdIsGivenOnceAndWhatIsUnknownIsLogged) {
  const Description turret = Describe(Turret, {3, 0, 0});
  const UnitRef first = Units->Add(Shooter, turret);
  // The refused duplicate must not replace the unit that holds the id, as the next line checks.
  EXPECT_FALSE(Units->Add(Shooter, turret));
  EXPECT_EQ(Units->GetBattleUnit(1), first);
  Units->ProcessBlowingData(1, {}, {});
  Units->TakeUnitUnderControl(1);
  Units->TakeUnitUnderControl(9);
  EXPECT_FALSE(Units->Remove(9));
  // Five wrong calls leave four messages: of the two that name the unknown 9, only one logs.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("already exist"), HasSubstr("isn`t blowable"),
                                        HasSubstr("already under control"), HasSubstr("Can't find unit")));
}

TEST_F(BattleUnitsManagerTest, TheEndOfAUnitShowsWhatFitsItsReason) {
  const struct {
    BattleUnitType Type;
    DestroyReason Reason;
    const char* Effect;
  } cases[] = {{Turret, DestroyReason::Killed, "TurretBlow"},
               {Turret, DestroyReason::HasNoAmmo, "TurretHideEffect"},
               {RadioCar, DestroyReason::Killed, "RadioCarBlow"},
               {RadioCar, DestroyReason::Timeout, "RadioCarHideEffect"},
               {Copter, DestroyReason::Timeout, "RocketExplo"}};
  const auto enemy = AddFigure({0, 0, 20});
  for (const auto& end : cases) {
    // Plain removal is the counterpart to Destroy: it shows no effect, whatever the kind of unit.
    Units->Remove(Add(enemy, end.Type, {3, 0, 0})->UnitID());
    EXPECT_EQ(Showing(end.Effect), 0) << end.Effect;
    Units->Destroy(Add(enemy, end.Type, {3, 0, 0})->UnitID(), end.Reason);
    EXPECT_EQ(Showing(end.Effect), 1) << end.Effect;
  }
  // Ten units have come and gone, yet the group holds two views and not one for each unit.
  EXPECT_EQ(PoolWrapper::Instance().CountInPool(GroupKey::ThirdLookKillstreak), 2);
}

TEST_F(BattleUnitsManagerTest, DamageLowersHealthOrElseArmourAndOnlyMarksAUnitDead) {
  const auto enemy = AddFigure({0, 0, 20});
  Description plated = Describe(Turret, {});
  // Without maximum health the damage goes to the armour: 30 - 20 leaves 10 after the first hit,
  // while the health stays at 100.
  plated.MaxHealth = 0;
  plated.Armor = 30;
  const UnitRef car = Add(enemy, RadioCar, {});
  const UnitRef turret = Units->Add(enemy, plated);
  for (const UnitRef& unit : {car, turret}) {
    dynamic_cast<IDamageableBattleUnit&>(*unit).ApplyDamage(60, 20, nullptr);
    EXPECT_FALSE(unit->BattleUnitView()->IsDead());
  }
  EXPECT_EQ(car->BattleUnitView()->Health(), 40);
  EXPECT_EQ(turret->BattleUnitView()->Armor(), 10);
  for (const UnitRef& unit : {car, turret}) {
    // The same hit again: the car's 40 - 60 stops at 0 instead of going negative, and the turret's
    // armour of 10 is used up by 20.
    dynamic_cast<IDamageableBattleUnit&>(*unit).ApplyDamage(60, 20, nullptr);
    EXPECT_TRUE(unit->BattleUnitView()->IsDead());
  }
  EXPECT_EQ(car->BattleUnitView()->Health(), 0);
  EXPECT_EQ(turret->BattleUnitView()->Health(), 100);
  // Death only marks the view; the units stay in the manager until they are removed or destroyed.
  EXPECT_EQ(Units->AllBattleUnitsCount(), 2);
}

TEST_F(BattleUnitsManagerTest, OnlyTheRemoteFormFollowsRelayedMoves) {
  const UnitRef own = Add(Shooter, Turret, {3, 0, 0});
  // Belongs to a teammate, so the remote form depends on whose unit it is and not on the side.
  const UnitRef remote = Add(AddFigure({0, 0, -20}, OWN_TEAM), Copter, {3, 0, 0});
  for (const UnitRef& unit : {own, remote}) {
    Units->ProcessNewPositionAndRotation(unit->UnitID(), {Vec3(8, 0, 0), Vec3(), Clock.Now});
  }
  Pass(2000);
  EXPECT_EQ(own->CurrentPosition(), Vec3(3, 0, 0));
  EXPECT_NEAR(remote->CurrentPosition().x, 8, 0.01f);
}

TEST_F(BattleUnitsManagerTest, AMotorIsAsLoudAsThePlayerLikesEffects) {
  OptionsManager::SetSoundVolumeEffect(0.3f);
  const auto enemy = AddFigure({0, 0, 20});
  for (const BattleUnitType type : {Copter, RadioCar}) {
    const UnitRef unit = Add(enemy, type, {});
    Pass(40);
    // Exact equality: the option is the volume itself, not a factor on some other loudness.
    EXPECT_EQ(unit->BattleUnitView()->Get<engine::AudioSource>()->Volume(), 0.3f);
  }
}

// ---- grenades and rockets

class GrenadeUnitsTest : public test::ArenaTest {};

TEST_F(GrenadeUnitsTest, EachKindReachesItsOwnTargets) {
  const Vec3 spot(0, 0, 3);
  const auto enemy = AddFigure({2, 0, 3});
  const auto mate = AddFigure({-2, 0, 3}, OWN_TEAM);
  // Dead, so no grenade may list him although he stands right beside the spot.
  AddFigure({0, 0, 4})->Die();
  AddFigure({0, 0, 7.8f});  // in reach with his feet, not with his eyes
  Add(enemy, Turret, spot + Vec3(1, 0, 1));
  Add(enemy, Copter, spot + Vec3(0, 4, 0));
  // This is unit 3, which no grenade lists, while its owner, player 2, is hit by three kinds.
  Add(mate, RadioCar, spot);
  // This fire is unit 4, the one that smoke and toxic clouds reach.
  Throw(mate, GrenadeType::Fire, spot);

  const std::pair<GrenadeType, std::vector<std::string>> cases[] = {
      {GrenadeType::Explosive, {"player 1", "player 2", "unit 1", "unit 2"}},
      {GrenadeType::Fire, {"player 1", "player 2", "unit 1"}},
      {GrenadeType::Smoke, {"unit 4"}},
      {GrenadeType::Toxic, {"player 1", "player 2", "unit 4"}}};
  for (const auto& [type, targets] : cases) {
    const UnitRef grenade = Throw(Shooter, type, spot);
    Pass(600);
    // Together with the check after 200 more, this puts the blow between 600 and 800 after the
    // throw.
    EXPECT_THAT(Blows, IsEmpty());
    Pass(200);
    ASSERT_EQ(Blows.size(), 1u) << NameOf(type);
    EXPECT_LT(Distance(Blows[0].Point, spot), 0.1f);
    EXPECT_EQ(Blows[0].Targets, targets) << NameOf(type);
    Blows.clear();
    // Taken away so that this grenade is no longer in the arena when the next kind blows.
    Units->Remove(grenade->UnitID());
  }
}

TEST_F(GrenadeUnitsTest, AFlashBlindsThoseWhoSeeIt) {
  // The flash lies straight to his left, at 270 degrees, so it is 75 degrees off the direction he
  // looks in.
  AddFigure({3, 0, 3})->Owner().SetAngles({0, 345, 0});  // sees it from the corner of his eye
  AddFigure({0, 0, 5});                                  // has his back to it
  AddFigure({-3, 0, 3})->Owner().SetAngles({0, 90, 0});  // is behind the wall
  AddFigure({1, 0, 0}, OWN_TEAM);
  // Stands at x = -1.5, between the flash at 0 and the third figure at -3, who looks towards it
  // and still must not be listed.
  AddWall({-1.5f, 1, 3}, {0.2f, 4, 1});
  Throw(Shooter, GrenadeType::Flashbang, {0, 1, 3});
  Pass(700);
  ASSERT_EQ(Blows.size(), 1u);
  // Having his back to the flash halves the value, 16 against 32, but doesn't spare him. The
  // figure behind the wall and the teammate are missing altogether.
  EXPECT_THAT(Blows[0].Targets, ElementsAre("player 1 (32)", "player 2 (16)"));
}

TEST_F(GrenadeUnitsTest, AFireBlowsAsOftenAsTheServerSaysAndThenEndsItself) {
  Throw(Shooter, GrenadeType::Fire, {0, 0, 9});
  Pass(1500);
  ASSERT_EQ(Blows.size(), 1u);
  // Plays the server's answer: the next blow is due in 500. After exactly 500 there is none yet,
  // and one step of 20 later it comes.
  Units->ProcessBlowingData(1, Blows[0].Point, Clock.Now + 500);
  Pass(500);
  EXPECT_EQ(Blows.size(), 1u);
  Pass(20);
  ASSERT_EQ(Blows.size(), 2u);
  // No next time means that this blow was the last: no more follow, and the unit reports its own
  // end once.
  Units->ProcessBlowingData(1, Blows[1].Point, std::nullopt);
  Pass(1000);
  EXPECT_EQ(Blows.size(), 2u);
  EXPECT_EQ(SelfDestructions, 1);
  EXPECT_EQ(Showing(FIRE), 1);

  Units->Destroy(1, DestroyReason::Self);
  // The flames outlive the unit and fade by themselves; they are gone 5000 later.
  EXPECT_EQ(Showing(FIRE), 1);
  Pass(5000);
  EXPECT_EQ(Showing(FIRE), 0);
}

TEST_F(GrenadeUnitsTest, ALateCloudShowsAtOnceAndSurvivesAHandOverAsTheSameOne) {
  const auto bot = AddFigure({0, 0, 20});
  // Counts sources that both loop and play, so one-off sounds like a bang don't disturb the
  // numbers.
  const auto loopingSounds = [] {
    return std::ranges::count_if(engine::Object::FindAll<engine::AudioSource>(),
                                 [](const auto& source) { return source->Loop() && source->IsPlaying(); });
  };
  for (const auto& [type, effect] : {std::pair(GrenadeType::Fire, FIRE),
                                     {GrenadeType::Smoke, "ExploM18_BATTLEUNIT"},
                                     {GrenadeType::Toxic, "ExploM18Toxic_BATTLEUNIT"}}) {
    // Described before the clock moves on, so its flight is already over when the unit is added.
    const Description late = DescribeThrow(bot, type, {0, 0, 9});
    Pass(1000);
    Units->Add(bot, late);
    EXPECT_EQ(Showing(effect), 1);
    EXPECT_EQ(loopingSounds(), type == GrenadeType::Smoke ? 0 : 1);
    // Until here the unit is the bot's and only shows its cloud. Once taken over, it must blow
    // within 20, at the end of its flight.
    Units->TakeBotUnitsUnderControl(bot->ActorID());
    Pass(20);
    ASSERT_EQ(Blows.size(), 1u);
    EXPECT_EQ(Blows[0].Point, Vec3(0, 0, 9));
    Units->ProcessBlowingData(late.UnitID, Blows[0].Point, Clock.Now + 500);
    // Still one: the unit under control goes on with the cloud that is there instead of starting a
    // second.
    EXPECT_EQ(Showing(effect), 1);
    Units->Remove(late.UnitID);
    // Removal ends the cloud and its sound at once, with no fading as after a destruction by
    // itself.
    EXPECT_EQ(Showing(effect) + loopingSounds(), 0);
    Blows.clear();
  }
}

TEST_F(GrenadeUnitsTest, ACloudThatOutlastsItsPictureLeavesTheNextOneAlone) {
  constexpr const char* SMOKE = "ExploM18_BATTLEUNIT";
  const auto smoke = [this](const Vec3& spot) {
    const int id = Throw(Shooter, GrenadeType::Smoke, spot)->UnitID();
    Pass(700);
    // The next blow is a minute away, so the unit lives on long after its picture has ended.
    Units->ProcessBlowingData(id, spot, Clock.Now + 60'000);
    return id;
  };
  const int old = smoke({0, 0, 9});
  Pass(21'000);
  EXPECT_EQ(Showing(SMOKE), 0);
  smoke({9, 0, 9});
  // The old unit has no picture any more. Its end must not reach the effect that now shows for the
  // second cloud, and the 7000 that follow give a wrong stop time to become visible.
  Units->Destroy(old, DestroyReason::Self);
  Pass(7000);
  EXPECT_EQ(Showing(SMOKE), 1);
}

TEST_F(GrenadeUnitsTest, AFlightWithTurnsSpinsAnExplosiveAndCarriesAFire) {
  for (const GrenadeType type : {GrenadeType::Explosive, GrenadeType::Fire}) {
    Description thrown = DescribeThrow(Shooter, type, {}, type == GrenadeType::Explosive);
    thrown.MoveTrajectoryPoints.reset();
    thrown.MoveTrajectoryTransforms = {{{0, 1, 9}, 0, Clock.Now},
                                       {{8, 1, 9}, Vexil::Utils::PackRotation({80, 0, 0}), Clock.Now + 400}};
    const UnitRef grenade = Units->Add(Shooter, thrown);
    Pass(300);
    // Halfway, although 300 of the 400 have passed: the shown movement lags by 100, and (300 -
    // 100) / 400 is 0.5. That gives x = 4 out of 8, and a pitch of 40 out of 80 below.
    EXPECT_NEAR(grenade->CurrentPosition().x, 4, 0.01f);
    if (type == GrenadeType::Explosive) {
      // The owner faces along the flight, towards +x, while the spin goes to the Model child, so
      // the two rotations don't mix.
      EXPECT_NEAR(grenade->BattleUnitView()->Owner().Angles().y, 90, 0.1f);
      EXPECT_NEAR(grenade->BattleUnitView()->Owner().Child("Model")->LocalAngles().x, 40, 0.1f);
    }
  }
}

TEST_F(GrenadeUnitsTest, ARocketBlowsWhereItLandsOrBesideTheFirstEnemy) {
  const auto fire = [this] {
    Description rocket = Describe(Rocket, {0, 1, 1});
    // 24 units in 1200; the 1400 that pass below leave some time for the blow at the end.
    rocket.MoveTrajectoryPoints = {{{0, 1, 1}, Clock.Now}, {{0, 1, 25}, Clock.Now + 1200}};
    rocket.BlowNormal = Vec3(0, 0, -1);
    const UnitRef unit = Units->Add(Shooter, rocket);
    Pass(1400);
    Units->ProcessBlowingData(unit->UnitID(), Blows.back().Point, std::nullopt);
    Units->Destroy(unit->UnitID(), DestroyReason::Self);
  };
  // Stands beside the path, but as a teammate he must not set off the first rocket, which flies on
  // to its end.
  AddFigure({1, 0, 6}, OWN_TEAM);
  fire();
  AddFigure({1, 0, 15});
  fire();
  ASSERT_EQ(Blows.size(), 2u);
  EXPECT_EQ(Blows[0].Point, Vec3(0, 1, 25));
  EXPECT_THAT(Blows[0].Targets, IsEmpty());
  // The enemy at z = 15 stops the second rocket shortly before or beside him, well short of 25.
  EXPECT_NEAR(Blows[1].Point.z, 14.3f, 0.8f);
  EXPECT_THAT(Blows[1].Targets, ElementsAre("player 3"));
  EXPECT_EQ(SelfDestructions, 2);
}

TEST_F(GrenadeUnitsTest, ARocketThatGoesLateLeavesTheNextExplosionAlone) {
  constexpr const char* EXPLOSION = "RocketExplo_BATTLEUNIT";
  const auto fire = [this] {
    Description rocket = Describe(Rocket, {0, 1, 1});
    rocket.MoveTrajectoryPoints = {{{0, 1, 1}, Clock.Now}, {{0, 1, 25}, Clock.Now + 1200}};
    rocket.BlowNormal = Vec3(0, 0, -1);
    const int id = Units->Add(Shooter, rocket)->UnitID();
    // The answer comes before the rocket has flown at all, and the explosion has to show straight
    // away.
    Units->ProcessBlowingData(id, {0, 1, 9}, std::nullopt);
    return id;
  };
  const int old = fire();
  EXPECT_EQ(Showing(EXPLOSION), 1);
  Pass(10'000);
  EXPECT_EQ(Showing(EXPLOSION), 0);
  fire();
  // The first unit is still there though its explosion is over. Removing it must leave the
  // explosion of the second alone.
  Units->Remove(old);
  EXPECT_EQ(Showing(EXPLOSION), 1);
}

// ---- guns and cars

class GunUnitsTest : public test::ArenaTest {
 protected:
  // A set, so many shots at one player count once. Shots at anything but players are passed over.
  std::set<int> PlayersHit() const {
    std::set<int> players;
    for (const BattleUnitShotData& shot : Shots) {
      if (shot.ShotTarget.TargetType == ShotTargetType::PLAYER) {
        players.insert(shot.ShotTarget.TargetID);
      }
    }
    return players;
  }
};

TEST_F(GunUnitsTest, ATurretFiresAtItsRateAtAVisibleEnemyInRangeUntilItIsEmpty) {
  Add(Shooter, Turret, {0, 0, 2});
  AddFigure({-1, 0, 8}, OWN_TEAM);
  // About 26.9 away from the turret, which is out of its range; the later place at {4, 0, 10} is
  // about 8.9 away.
  const auto enemy = AddFigure({10, 0, 27});
  Pass(1000);
  EXPECT_EQ(Shots.size() + Moves, 0u) << "out of range";

  enemy->Owner().SetPosition({4, 0, 10});
  // Its centre is exactly halfway between the turret at {0, 0, 2} and the enemy at {4, 0, 10}.
  const auto wall = AddWall({2, 2, 6}, {2, 4, 0.2f});
  Pass(1000);
  EXPECT_THAT(Shots, IsEmpty()) << "behind a wall";

  engine::DestroyNow(wall);
  Pass(1000);
  // About ten shots in 1000, so one each 100.
  EXPECT_NEAR(Shots.size(), 10, 1);
  EXPECT_THAT(PlayersHit(), ElementsAre(enemy->ActorID()));
  EXPECT_GE(Moves, 1);

  for (int round = 0; round < 5; ++round) {
    // Ammunition goes down when a shot is processed, not when it is fired: about ten were fired,
    // but only these five answers empty the turret.
    Units->ProcessShootingData(1, Shots[round]);
  }
  Shots.clear();
  Pass(1000);
  EXPECT_THAT(Shots, IsEmpty());
}

TEST_F(GunUnitsTest, ATurretTurnsRoundToWhoHurtsIt) {
  const UnitRef turret = Add(Shooter, Turret, {4, 0, 2});
  const auto enemy = AddFigure({6, 0, -8});
  Pass(1000);
  EXPECT_THAT(Shots, IsEmpty());
  // A hit without damage must not make the turret turn; the later one with 10 does.
  dynamic_cast<IDamageableBattleUnit&>(*turret).ApplyDamage(0, 0, enemy);
  Pass(1500);
  EXPECT_THAT(Shots, IsEmpty()) << "that didn't hurt";
  dynamic_cast<IDamageableBattleUnit&>(*turret).ApplyDamage(10, 0, enemy);
  Pass(1500);
  EXPECT_THAT(PlayersHit(), ElementsAre(enemy->ActorID()));
}

TEST_F(GunUnitsTest, ATurretIsSeenToTurnEvenWhenTheClockHasWrapped) {
  Clock.Set(test::BattleClock::LAST - 500);
  Add(Shooter, Turret, {0, 0, 2});
  const auto enemy = AddFigure({-3, 0, 8});
  Pass(1000);
  // Makes sure that the clock really passed its last value: it started 500 before it and ran for
  // 1000.
  ASSERT_LT(Clock.Now, 1000);
  const int moves = Moves;
  enemy->Owner().SetPosition({0, 0, 8});
  Pass(500);
  EXPECT_GT(Moves, moves);
}

TEST_F(GunUnitsTest, TheTurretOfAHostileBotThatIsTakenOverFiresAtThisSide) {
  const auto bot = AddFigure({5, 0, 9});
  const auto mate = AddFigure({2, 0, 9}, OWN_TEAM);
  Add(bot, Turret, {5, 0, 2});
  Pass(500);
  EXPECT_THAT(Shots, IsEmpty());
  // Before this the turret is remote and holds its fire. Under control it has to shoot the mate
  // and not its former owner, although the bot stands in front of it.
  Units->TakeBotUnitsUnderControl(bot->ActorID());
  Pass(1000);
  EXPECT_THAT(PlayersHit(), ElementsAre(mate->ActorID()));
  // Counts both names the object may have, so a second turret left over from the change would
  // show.
  EXPECT_EQ(Showing("Turret(Clone)") + Showing("Turret"), 1);
}

TEST_F(GunUnitsTest, AHelicopterComesInThenCirclesAndFiresAtEnemies) {
  const auto enemy = AddFigure({2, 0, 2});
  const UnitRef helicopter = Add(Shooter, Copter, {0, 10, -40});
  Pass(8000);
  EXPECT_NEAR(helicopter->CurrentPosition().z, -25, 3);
  Pass(13000);
  EXPECT_GT(helicopter->CurrentPosition().x, 8);
  // One move for each step of 20, so 1050 in the 21000 that have passed, during the approach as
  // well as the circling.
  EXPECT_EQ(Moves, 21000 / 20);
  EXPECT_THAT(PlayersHit(), ElementsAre(enemy->ActorID()));
}

TEST_F(GunUnitsTest, AHelicopterThatIsTakenOverFliesOnFromWhereItIsEvenWithoutAGun) {
  const auto bot = AddFigure({5, 0, 9});
  Description unarmed = Describe(Copter, {0, 10, 10});
  unarmed.WeaponData.reset();
  Units->Add(bot, unarmed);
  // The missing weapon is reported, but unlike other faulty units this one is still added.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Helicopter doesn't have weapon")));
  Units->TakeUnitUnderControl(1);
  Pass(2000);
  // The check is on a place 7 units from where it was taken over, so a helicopter that stands
  // still or goes back to a far entry point fails.
  EXPECT_LT(Distance(Units->GetBattleUnit(1)->CurrentPosition(), Vec3(-5, 10, 5)), 1.5f);
}

TEST_F(GunUnitsTest, ACarDrivesRoundAWallToTheNearestEnemyThatItCanReach) {
  AddWall({0, 1, 6}, {6, 2, 0.5f});
  AddWall({-6, 1, 2}, {3, 2, 3});
  engine::Object::Create("Ground")->Add<engine::NavigationSurface>();
  AddFigure({-6, 2, 2});  // nearer, but on the roof
  const auto bot = AddFigure({0, 0, -20}, OWN_TEAM);
  const UnitRef standing = Add(bot, RadioCar, {0, 0, 2});
  Units->TakeUnitUnderControl(standing->UnitID());
  Pass(500);
  EXPECT_LT(Distance(standing->CurrentPosition(), Vec3(0, 0, 2)), 0.3f);
  // The car doesn't move, but still sends one report each 20: 500 / 20 = 25.
  EXPECT_EQ(Moves, 25);

  // At a distance of 10 he is farther than the one on the roof, who is 6 away, but he can be
  // reached round the wall.
  const auto enemy = AddFigure({0, 0, 12});
  Pass(100);
  const Vec3 start = standing->CurrentPosition();
  Pass(500);
  EXPECT_NEAR(Distance(standing->CurrentPosition(), start), 0.5f * 6, 0.2f) << "it has the speed of its level";
  Pass(3400);
  ASSERT_EQ(Blows.size(), 1u);
  EXPECT_LE(Distance(Blows[0].Point, enemy->Owner().Position()), 1);
  EXPECT_THAT(Blows[0].Targets, ElementsAre("player 4"));
}

TEST_F(GunUnitsTest, TheScanKnowsTeamsOfPlayersButNotOfUnits) {
  const auto mate = AddFigure({1, 0, 0}, OWN_TEAM);
  const auto enemy = AddFigure({9, 0, 0});
  const UnitRef own = Add(Shooter, Turret, {0, 0, 1});
  const UnitRef matesCar = Add(mate, RadioCar, {0, 0, 3});
  const TeamScaner teams(*this, *Units, GameModeType::TEAM_DEATHMATCH);
  const TeamScaner allAgainstAll(*this, *Units, GameModeType::DEATHMATCH);
  // The limit is compared with the squared distance, and has to be greater. The mate's car is 3
  // away, so its 9 is not below 9, but it is below 10. The result -1 means that nothing was found.
  EXPECT_EQ(teams.Scan({}, 9, Shooter, *own), -1);
  EXPECT_EQ(teams.Scan({}, 10, Shooter, *own), matesCar->UnitID());
  // The enemy's 9 * 9 = 81 now fits in as well, and a player is preferred to the nearer car.
  EXPECT_EQ(teams.Scan({}, 100, Shooter, *own), enemy->ActorID());
  EXPECT_TRUE(teams.GetClosestTargetForBattleUnit(*own->BattleUnitView()) == enemy);
  // The three are the mate, the enemy and the mate's car; the turret itself and its owner are left
  // out.
  EXPECT_EQ(allAgainstAll.GetDistanceSortedActiveTargetsForBattleUnit(*own->BattleUnitView()).size(), 3u);
  EXPECT_TRUE(allAgainstAll.GetClosestTargetForBattleUnit(*own->BattleUnitView()) == mate);
}

}  // namespace
