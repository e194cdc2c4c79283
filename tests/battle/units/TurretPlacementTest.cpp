/*
 * Checks where a turret may be placed and that each attempt gives one answer. Start opens a
 * placement for the player at the origin, and the controller then moves a ghost ahead of him and
 * judges the ground as frames run. The scenes are plain boxes, so surfaces follow from middle and
 * size. Ending the placement calls the callback, which stores its answer in Results.
 */
#include "battle/units/placement/MapWeaponController.h"
#include "battle/units/placement/PlacerObject.h"
#include "engine/physics/Collider.h"
#include "foundation/GameLayers.h"
#include "foundation/PoolWrapper.h"
#include "tests/support/Support.h"

namespace {

using engine::Vec3;

class TurretPlacementTest : public test::EngineTest {
 protected:
  struct Result {
    std::optional<Vec3> Position;
    std::optional<Vec3> Rotation;
    bool Success;
  };

  TurretPlacementTest() {
    GameLayers::SetUp();
    PoolWrapper::Instance().Init();
  }

  static engine::Ref<engine::Object> Block(const Vec3& middle, const Vec3& size, const Vec3& angles = {}) {
    const auto block = engine::Object::Create("Block");
    block->SetPose(middle, engine::Quat::FromAngles(angles));
    block->Add<engine::BoxCollider>()->SetSize(size);
    return block;
  }
  void Start() {
    Controller.StartPlaceTurret(Player, [this](auto position, auto rotation, bool success) {
      Results.push_back({position, rotation, success});
    });
    Run(2);
  }

  engine::Ref<engine::Object> Player = engine::Object::Create("Player");
  std::vector<Result> Results;
  MapWeaponController Controller;
};

TEST_F(TurretPlacementTest, TheTurretStandsOnTheGroundInFrontOfThePlayer) {
  // The top is at -0.8 + 0.5 = -0.3, the height expected for the turret. Facing 90 degrees turns
  // forward into +x, so it stands 3 units away at x = 3.
  Block({0, -0.8f, 0}, {20, 1, 20});
  Start();
  Player->SetAngles({0, 90, 0});
  Controller.Update(Player);
  Run();
  ASSERT_TRUE(Controller.CanPlaceTurret());

  EXPECT_TRUE(Controller.EndPlaceTurret(true));
  ASSERT_EQ(Results.size(), 1u);
  EXPECT_TRUE(Results[0].Success);
  EXPECT_LT(Distance(*Results[0].Position, Vec3(3, -0.3f, 0)), 0.01f);
  EXPECT_NEAR(Results[0].Rotation->y, 90, 0.1f);
  EXPECT_FALSE(engine::Object::FindFirst<PlacerObject>());
  // The ghost goes back to the pool and is not lost, so one Turret lies there after the end.
  EXPECT_EQ(PoolWrapper::Instance().CountInPool(GroupKey::ThirdLookKillstreak, "Turret"), 1);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(TurretPlacementTest, ItNeedsLevelGroundUnderEachFootAndAFreeWayThere) {
  const struct {
    const char* What;
    Vec3 Middle, Size, Angles;
    bool Fits;
  } cases[] = {
      {"a gentle slope", {0, 0, 3}, {3, 0.2f, 3}, {-8, 0, 0}, true},
      {"a steep slope", {0, 0, 3}, {3, 0.2f, 3}, {-25, 0, 0}, false},
      {"a low step", {0, 0, 4}, {3, 0.3f, 1}, {}, true},
      {"a high step", {0, 0, 4}, {3, 0.6f, 1}, {}, false},
      {"a wall between", {0, 1, 1.5f}, {3, 2, 0.1f}, {}, false},
  };
  const auto floor = Block({0, -0.5f, 0}, {20, 1, 20});
  Start();
  for (const auto& spot : cases) {
    const auto block = Block(spot.Middle, spot.Size, spot.Angles);
    Run();
    EXPECT_EQ(Controller.CanPlaceTurret(), spot.Fits) << spot.What;
    // Removed at once, so that the next spot is judged without this block.
    engine::DestroyNow(block);
  }
  // The near face is at 2.5 - 0.5 = 2, so the ghost has to stop short of z = 2.
  const auto wall = Block({0, 1, 2.5f}, {3, 2, 1});
  Run();
  EXPECT_LT(engine::Object::FindFirst<PlacerObject>()->Owner().Position().z, 2) << "the ghost is seen before the wall";
  engine::DestroyNow(wall);
  // The floor now ends at -6.7 + 10 = 3.3. The turret's middle at z = 3 still has ground, but its
  // front foot does not.
  floor->SetPosition({0, -0.5f, -6.7f});
  Run();
  EXPECT_FALSE(Controller.CanPlaceTurret()) << "the front foot over an edge";
}

TEST_F(TurretPlacementTest, EachPlacementEndsExactlyOnce) {
  Start();
  // A second start ends the first placement as failed, which gives the first of the two results
  // and leaves a single ghost.
  Start();
  EXPECT_EQ(engine::Object::FindAll<PlacerObject>().size(), 1u);
  Controller.EndPlaceTurret(false);
  // With no placement open, the call logs an error and returns false without a third result.
  EXPECT_FALSE(Controller.EndPlaceTurret(true));

  ASSERT_EQ(Results.size(), 2u);
  EXPECT_FALSE(Results[0].Success || Results[1].Success);
  EXPECT_THAT(TakeErrors(), testing::ElementsAre("Placer is missing"));
}

}  // namespace
