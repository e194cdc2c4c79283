/*
 * Exercises code that moves objects or measures how they have moved: a tween, two followers, a
 * reader of deltas and a recorder of poses. The movers need frames to run before their result can
 * be seen, while the measuring classes are called directly after the object has been placed by
 * hand.
 */
#include "engine/assets/Assets.h"
#include "foundation/Follow.h"
#include "foundation/TransformDelta.h"
#include "foundation/TransformTracker.h"
#include "foundation/TransformTween.h"
#include "tests/support/Support.h"

namespace {

using engine::Object;
using engine::Vec3;
using ObjectRef = engine::Ref<Object>;

class MotionTest : public test::EngineTest {};

TEST_F(MotionTest, ATweenSlowsDownAndLandsOnItsEnd) {
  const ObjectRef object = Object::Create();
  const engine::Ref<TransformTween> tween = object->Add<TransformTween>();
  tween->Launch({1, 0, 0}, {1, 0, 0}, 1);
  // Start and end are the same, so the tween is done without a frame.
  EXPECT_TRUE(tween->Finished());

  tween->Launch({}, {10, 0, 0}, 2);
  EXPECT_FALSE(tween->Finished());
  Run();
  // Ten units in 2 seconds is a mean speed of 5, and the tween starts at one and a half times
  // that, 7.5, for a frame of 0.02 seconds.
  EXPECT_NEAR(object->LocalPosition().x, 7.5f * 0.02f, 1e-4f);
  float last = object->LocalPosition().x;
  int frames = 0;
  // The limit of 1000 frames makes a tween that never ends fail the check below instead of hanging
  // the test.
  for (; !tween->Finished() && frames < 1000; ++frames) {
    Run();
    // Never slower than a twentieth of its speed.
    EXPECT_TRUE(tween->Finished() || object->LocalPosition().x - last > 0.25f * 0.02f - 1e-4f);
    last = object->LocalPosition().x;
  }
  EXPECT_EQ(object->LocalPosition().x, 10);

  tween->Launch({}, {10, 0, 0}, 2, true);
  RunSeconds(1);
  // The extra argument keeps the speed even, so half the time gives half the way.
  EXPECT_NEAR(object->LocalPosition().x, 5, 0.01f);
}

TEST_F(MotionTest, MovementsAreReadAlongTheObjectsAxes) {
  const ObjectRef object = Object::Create();
  object->SetAngles({0, 90, 0});
  TransformDeltaAndDirection watch(object);
  object->SetPosition({2, 0, 0});
  const TransformDelta delta = watch.calculateDelta();
  // Turned by 90 degrees, the object's forward axis points along world x, so 2 along x is read as
  // 2 along its own z.
  EXPECT_EQ(delta.localDelta, Vec3(0, 0, 2));
  EXPECT_EQ(delta.WorldDelta, Vec3(2, 0, 0));
  EXPECT_NEAR(delta.angularDelta.y, 90, 1e-3f);
  object->SetPosition({2, 0, 1});
  // The last reading has become the new start, so only the step along world z counts, which is the
  // object's left.
  EXPECT_EQ(watch.calculateControllDirection().ToText(), "horizontal:none,vertical:left");

  TransformDelta moved;
  moved.localDelta = {0.05f, 0, 0.2f};
  // The axis with the larger movement gives the direction and the other reads none. Here 0.2 along
  // z beats 0.05 along x.
  EXPECT_EQ(TwoSideControllDirection(moved).ToText(), "horizontal:forward,vertical:none");
  moved.localDelta = {-0.3f, 0, -0.1f};
  EXPECT_EQ(TwoSideControllDirection(moved).ToText(), "horizontal:none,vertical:left");
  moved.WorldDelta = {0, 3, 4};
  EXPECT_EQ(moved.NormalizedWorldDelta(), Vec3(0, 0.6f, 0.8f));
  moved.WorldDelta = {0.2f, 0.3f, 0.4f};
  // This vector is about 0.54 long. Only longer ones, like the 5 above, are cut down to 1.
  EXPECT_EQ(moved.NormalizedWorldDelta(), moved.WorldDelta);

  // The flags choose position, rotation and scale in that order, so the list of rotations stays
  // empty.
  TransformTracker tracker(object, true, false, true);
  tracker.recordFrame();
  EXPECT_EQ(tracker.posDataList.at(0), Vec3(2, 0, 1));
  EXPECT_TRUE(tracker.rotDataList.empty());
  EXPECT_EQ(tracker.scaleDataList.at(0), Vec3::One());
}

TEST_F(MotionTest, AFollowerKeepsItsPlaceAtTheTarget) {
  const ObjectRef target = Object::Create();
  target->SetAngles({0, 90, 0});
  const engine::Ref<Follow> follow = Object::Create()->Add<Follow>();
  follow->SetTarget(target, {0, 0, 2});
  target->SetPosition({5, 0, 0});
  Run();
  // The shift is given in the target's axes: 2 forward becomes 2 along world x, added to 5.
  EXPECT_EQ(follow->Owner().Position(), Vec3(7, 0, 0));
  EXPECT_NEAR(follow->Owner().Angles().y, 90, 1e-3f);
  follow->Disable();
  target->SetPosition({});
  Run();
  EXPECT_EQ(follow->Owner().Position(), Vec3(7, 0, 0));
}

TEST_F(MotionTest, AFlatFollowerFindsItsTargetByName) {
  WriteAsset("Map.template", R"({"name": "Map", "children": [
    {"name": "Shadow", "position": [0, 1, 0],
     "components": [{"type": "Follow2D", "fields": {"FindTarget": "Car", "Shift": [0, 0, 1]}}]},
    {"name": "Garage", "children": [{"name": "Car", "active": false, "position": [3, 3, 3]}]},
    {"name": "Car"}]})");
  const ObjectRef map = engine::Clone(engine::Assets::Load<Object>("Map"));
  Run();
  // Of the two cars the one in the garage is found, though it is inactive. The follower takes x
  // and z with its shift and keeps its own height of 1.
  EXPECT_EQ(map->Child("Shadow")->Position(), Vec3(3, 1, 4));
  map->Child("Garage/Car")->SetName("Wreck");
  map->Child("Garage/Wreck")->SetPosition({5, 0, 5});
  Run();
  // The renamed car is still followed, so the name is not looked up again. Otherwise the shadow
  // would go to the other Car.
  EXPECT_EQ(map->Child("Shadow")->Position(), Vec3(5, 1, 6));
}

}  // namespace
