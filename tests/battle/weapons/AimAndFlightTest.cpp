/*
 * Checks the pull of the view towards an enemy, the throwing of grenades and the paths that thrown
 * things follow. The aim tests place figures on a circle around the camera and read the correction
 * for one frame. The grenade tests build a grenade from a table, throw it over a flat floor at
 * height 0 and examine the points and times of its flight. Walls are boxes, so the place of each
 * bounce can be worked out by hand.
 */
#include "battle/presentation/item_views/BaseGrenadeViewController.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/aim/ShotAssistant.h"
#include "battle/weapons/flight/Trajectory.h"
#include "battle/weapons/flight/TrajectoryCalculator.h"
#include "data/config/Configuration.h"
#include "foundation/Utils.h"
#include "tests/support/RangeTest.h"

namespace {

using engine::Table;
using engine::Vec2;
using engine::Vec3;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using Key = GrenadesParametrKeys;

class AimAssistTest : public test::RangeTest {
 protected:
  // Yaw and pitch for a frame of 20 ms.
  std::optional<Vec2> Correction() {
    // A frame runs and the targets are refreshed before they are read, so that figures and walls
    // changed since the previous call are taken into account.
    Run();
    ShotAssistant::UpdateTargets(*this, nullptr, *this);
    Vec2 correction;
    const auto& targets = ShotAssistant::GetTargets(*this, nullptr, *this);
    const bool found =
        ShotAssistant::FindAutoCorrectionProjectable(correction, Limits, targets, *Camera).IsContainTarget();
    return found ? std::optional(correction) : std::nullopt;
  }
  engine::Ref<test::Figure> AddAtYaw(float degrees, std::int16_t team = ENEMIES) {
    return AddFigure(engine::Quat::FromAngles(0, degrees, 0) * Vec3(0, 0, 20), team);
  }

  // The speed is 9 up to 2 degrees and falls by 1 for each further degree, down to 1 at the limit
  // of 10 degrees. With zoom the top speed is 25.
  ShotAssistant::Configuration Limits{10, 45, 2, 1, 9, 25, 30, nullptr};
};

TEST_F(AimAssistTest, TheNearestVisibleEnemyDrawsTheViewTheShortWay) {
  AddAtYaw(3, OWN_TEAM);
  AddAtYaw(11);
  // The first figure is of the own team, and the second stands at 11 degrees, just outside the
  // limit of 10.
  EXPECT_FALSE(Correction());
  const auto next = AddAtYaw(8);
  const auto nearest = AddAtYaw(-6);
  // Speed at 6 degrees is 9 - (6 - 2) = 5, and the frame lasts 0.02 s: -6 * 5 * 0.02 = -0.6. The
  // minus sign shows that the view turns 6 degrees left and not 354 right.
  EXPECT_NEAR(Correction()->x, -6 * 5 * 0.02f, 0.01f);
  EXPECT_NEAR(Correction()->y, 0, 0.01f) << "the crosshair is at the height of his body";

  AddWall(nearest->Owner().Position() / 2, {1, 10, 1});
  // The wall hides the nearest enemy, so the one at 8 degrees is next, with speed 9 - (8 - 2) = 3
  // and a correction of 0.48.
  EXPECT_NEAR(Correction()->x, 8 * 3 * 0.02f, 0.01f);
  next->Die();
  EXPECT_FALSE(Correction());
}

TEST_F(AimAssistTest, ARootThatTheMapSharesHidesNothingLess) {
  const auto root = engine::Object::Create("Battle");
  AddAtYaw(0)->Owner().SetParent(root);
  EXPECT_TRUE(Correction());
  // The wall and the figure now have the same root. A check that compared only roots would take
  // the wall for a part of the figure and look through it.
  AddWall({0, 0, 10}, {5, 10, 1})->SetParent(root);
  EXPECT_FALSE(Correction());
}

TEST_F(AimAssistTest, SpeedAndAngleFollowTheirLimits) {
  EXPECT_EQ(Limits.CorrectSpeedByAngle(1), 9);
  EXPECT_EQ(Limits.CorrectSpeedByAngle(10), 1);
  Limits.SetZoom(true);
  EXPECT_EQ(Limits.CorrectSpeedByAngle(1), 25);
  Limits.CorrectAngleByDistance(15);
  // 15 is half of the distance 30, so the angle lies midway between 10 and 45: 27.5.
  EXPECT_EQ(Limits.ClampedAngle(), 27.5f);
}

class GrenadeTest : public test::RangeTest {
 protected:
  // The box is 1 high with its middle at -0.5, which puts the floor at height 0.
  GrenadeTest() { AddWall({0, -0.5f, 0}, {400, 1, 400}); }

  std::shared_ptr<BattleGrenade> MakeGrenade(const Table& changes = {}) {
    Table data{{Key::GrenadeID, 10},
               {Key::MaxGrenadesCountForSpawn, 2},
               {Key::TotalGrenadesCount, 5},
               {Key::BlowDelayMSec, 3000},
               {Key::FlightVelocity, 150},
               {Key::Cooldown, 2000},
               {Key::GrenadeType, std::uint8_t{1}}};
    for (const auto& [key, value] : changes) {
      data[key] = value;
    }
    const auto grenade = std::make_shared<BattleGrenade>(0, data, this);
    const auto view = engine::Clone(engine::Assets::Load<BaseGrenadeViewController>("Grenades/FirstLookPrefabs/M67"));
    view->SetShotTarget(Camera->Owner());
    grenade->SetWeaponView(view);
    return grenade;
  }
  template <class Data = BattleGrenadeUnitThrowingData>
  Data Throw(const Table& changes, const PlayerMotionState& motion = {}) {
    // The data are copied out before the grenade and the thrown object go at the end of the
    // statement. The cast to a reference throws if the flight data are of another kind.
    return dynamic_cast<Data&>(*MakeGrenade(changes)->ThrowAsBattleUnit(motion, *Camera, *Shooter));
  }
};

TEST_F(GrenadeTest, ItLeavesTheHandAfterItsSwingAndThenCoolsDown) {
  // The second time the clock wraps meanwhile.
  for (const int start : {1000, test::BattleClock::LAST - 1500}) {
    Clock.Set(start);
    const auto grenade = MakeGrenade();
    int throws = 0;
    const auto updateAfter = [&](int milliseconds) {
      Clock.SetAfter(start, milliseconds);
      // Update does not throw by itself. It calls back once when the swing is over, and the
      // callback makes the throw.
      grenade->Update(
          [&](BattleGrenade& thrown) { throws += thrown.ThrowAsBattleUnit({}, *Camera, *Shooter) ? 1 : 0; });
    };
    grenade->Launch();
    updateAfter(600);
    EXPECT_EQ(throws, 0);
    updateAfter(601);
    updateAfter(602);
    EXPECT_EQ(throws, 1);
    EXPECT_TRUE(grenade->IsInAction());
    grenade->OnThrown();
    // Tens hold the loaded grenades and ones the total: 2 and 5 have become 1 and 4.
    EXPECT_EQ(grenade->LoadedGrenadesCount() * 10 + grenade->TotalGrenadesCount(), 14);
    Clock.SetAfter(start, 1601);
    // 1000 of 2000 ms. The cooldown counts from the throw at 601 and not from OnThrown, which is
    // called at 602.
    EXPECT_EQ(grenade->GetCooldownProgress(), 0.5f);
    EXPECT_FALSE(grenade->CanLaunch());
    Clock.SetAfter(start, 2601);
    EXPECT_TRUE(grenade->CanLaunch());
  }
  // A cooldown below 50 ms is raised to 50.
  EXPECT_EQ(MakeGrenade({{Key::Cooldown, 30}})->CooldownMsec(), 50);
}

TEST_F(GrenadeTest, ItBouncesToRestAndBlowsByItsKind) {
  const auto flight = Throw({});
  const auto& points = flight.MoveTrajectory();
  EXPECT_NEAR(engine::AngleBetween(points[1].Position - points[0].Position, Vec3::Forward()), 8, 0.01f);
  EXPECT_LT(points.size(), 30u);
  EXPECT_NEAR(points.back().Position.y, 0, 0.01f);
  // Times start at 1000 and points are 100 ms apart, so the point with index 3 is at 1300. The
  // blow at 4000 is 1000 plus the delay of 3000, while type 3 blows when its path is used up.
  EXPECT_EQ(points[3].Timestamp, 1300);
  EXPECT_EQ(flight.TimeToBlow, 4000);
  EXPECT_EQ(Throw({{Key::GrenadeType, std::uint8_t{3}}}).TimeToBlow, 1000 + 100 * std::ssize(points));
  // Thrown by a dead player, the grenade drops where he is instead of flying forward.
  EXPECT_NEAR(Throw({}, {.Dead = true}).MoveTrajectory().back().Position.z, 0, 0.01f);

  // A delay of 50 ms is shorter than one step of 100 ms. The path still gets two points, the least
  // that gives a direction, and the log says so.
  EXPECT_EQ(Throw({{Key::BlowDelayMSec, 50}}).MoveTrajectory().size(), 2u);
  EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Making maxSteps = 2")));
  // A ratio of 0 does not collapse the times: points stay 100 ms apart.
  Configuration::SetGrenadePointsToFlightDurationRatio(0);
  EXPECT_EQ(Throw({}).MoveTrajectory()[3].Timestamp, 1300);
}

TEST_F(GrenadeTest, ABottleBouncesOffWallsAndBreaksOnTheFloor) {
  // The near face is at z = 4, so an end before 3.9 shows that the bottle came back from it.
  AddWall({0, 0, 4.5f}, {20, 20, 1});
  const auto flight =
      Throw<BattleGrenadeUnitThrowingDataWithRotation>({{Key::MovementType, 1}, {Key::BlowDelayMSec, 0}});
  const auto& points = flight.MoveTrajectory();
  EXPECT_LT(points.back().Position.z, 3.9f);
  // The flight stops at the first touch of the floor, so only one point lies there. The blow comes
  // at that moment, as the delay is 0.
  EXPECT_EQ(std::ranges::count_if(points, [](const auto& point) { return point.Position.y < 0.01f; }), 1);
  EXPECT_EQ(flight.TimeToBlow, flight.FlightFinishingMSec());
  const auto lastTurn = engine::Quat::FromAngles(Vexil::Utils::UnpackVector3(points.back().Rotation));
  EXPECT_LT(engine::AngleBetween(lastTurn, engine::Quat()), 1.5f);
}

TEST_F(GrenadeTest, AThrownThingRestsOnTheFloorAndItsWayTravels) {
  AddWall({0, 0, 1.5f}, {20, 20, 1});
  const TrajectoryInfo way = TrajectoryCalculator::BuildTrajectory({0, 0, 1}, {0, 1, 0}, 60, 0.4f, 0.1f, false);
  ASSERT_EQ(way.TrajectoryKeys().size(), 60u);
  EXPECT_EQ(way.Rebounds().front().direction, Vec3(0, 0, -1));
  EXPECT_NEAR(way.Final().y, 0, 0.01f);
  // The first of 60 steps covers 0.4, so half of it is 0.2 ahead. A position beyond 1, as in the
  // next check, gives the final point.
  EXPECT_EQ(way.SampleKeys(0.5f / 60), Vec3(0, 1, 0.2f));
  EXPECT_EQ(way.SampleKeys(2), way.Final());
  EXPECT_EQ(TrajectoryCalculator::BuildTrajectory({0, 0, 1}, {0, 1, 0}, 60, 0.4f, 0.1f, true).TrajectoryKeys().size(),
            4u);

  std::vector<Table> keys = way.ToHashtable();
  EXPECT_EQ(TrajectoryInfo(Table{{TarskTransformKeys::Trajectory, keys}}).Final(), way.Final());
  // One key without its Y spoils the whole path: it is read as empty rather than with a gap.
  keys[7].Remove(TarskTransformKeys::Y);
  // Throws away earlier errors, so that the list below holds only the one about the damaged keys.
  TakeErrors();
  EXPECT_TRUE(TrajectoryInfo(Table{{TarskTransformKeys::Trajectory, keys}}).TrajectoryKeys().empty());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("damaged")));
}

TEST_F(GrenadeTest, NothingSinksThroughAFloorThatItHasJustReached) {
  for (const float above : {0.0f, 0.00005f, 0.001f}) {
    // The start is one step of 0.4 plus a tiny gap over the floor, so the first step ends at or
    // just above it. This is where rounding could let the next step begin below the surface.
    const TrajectoryInfo way =
        TrajectoryCalculator::BuildTrajectory({0, -1, 0.1f}, {0, 0.4f + above, 0}, 60, 0.4f, 0.1f, false);
    EXPECT_NEAR(way.Final().y, 0, 0.01f) << above;
    EXPECT_TRUE(TrajectoryCalculator::FindObstacle({0, above, 0}, {1, -0.1f, 0}, 1)) << above;
    // From the same height a way that leads upwards must stay free, or a thing at rest could not
    // leave the floor.
    EXPECT_FALSE(TrajectoryCalculator::FindObstacle({0, above, 0}, {1, 0.1f, 0}, 1)) << above;
  }
}

TEST(TrajectoryTest, AClosedPathLeadsBackToItsStart) {
  Trajectory path;
  for (const Vec3& corner : {Vec3(0, 0, 0), Vec3(3, 0, 0), Vec3(3, 0, 4)}) {
    path.AddNode(corner);
  }
  path.FinalizeTrajectory();
  // Finalizing adds the side back to the start: 3 + 4 + 5 = 12.
  EXPECT_EQ(path.TrajectoryLength(), 12);
  EXPECT_EQ(path.GetPosition(5.0f / 12), Vec3(3, 0, 2));
  // 9.5 is 3 + 4 + 2.5, which is half of the closing side of 5.
  EXPECT_EQ(path.GetPosition(9.5f / 12), Vec3(1.5f, 0, 2));
  EXPECT_EQ(path.Move({2, 0, 0}, 1), Vec3(3, 0, 0));
  // A corner belongs to the side that leaves it, so the move goes on along z and does not stick
  // there.
  EXPECT_EQ(path.Move({3, 0, 0}, 1), Vec3(3, 0, 1));
}

}  // namespace
