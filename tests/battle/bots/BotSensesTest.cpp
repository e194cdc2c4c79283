/*
 * Checks what bots perceive of a scene and how they get about in it: lines of sight to points on a
 * unit, an eye that tracks a target, the spots a map offers them, and walking, jumping and probing
 * on a navigation mesh. Scenes are put together from plain objects and blocks, so the expected
 * values follow from their coordinates. Sight requests are gathered with Add, worked out together
 * by Calculate and read afterwards. The ground tests share one fixture, which walks an agent to a
 * link and then times the jump over it.
 */
#include "battle/bots/BattleAIPoints.h"
#include "battle/bots/BattleAIVisionManager.h"
#include "battle/bots/controllers/AINavigation.h"
#include "battle/bots/controllers/AITargetController.h"
#include "battle/bots/controllers/BattlePlayerAIDestination.h"
#include "battle/bots/controllers/BattlePlayerAIJumpController.h"
#include "battle/bots/controllers/BotSampleUtility.h"
#include "engine/json/Xml.h"
#include "engine/navigation/NavigationSurface.h"
#include "tests/engine/physics/Blocks.h"
#include "tests/support/Support.h"

namespace {

using namespace BattlePlayerAI;
using namespace engine;
using test::Block;
using Type = BattlePlayerAIDestinationType;

// The place is given in world coordinates even when there is a parent, so a child at z = 10 under
// a unit at z = 10 coincides with it.
Ref<Object> At(const Vec3& place, const Ref<Object>& parent = nullptr) {
  const Ref<Object> object = parent ? Object::CreateChild(parent) : Object::Create();
  object->SetPosition(place);
  return object;
}

// ---- sight

using BotSightTest = test::EngineTest;

TEST_F(BotSightTest, EachBotSeesItsFirstPointThatNothingHides) {
  const Ref<Object> root = At({});
  const Ref<Object> unit = At({0, 0, 10}, root);
  // This box encloses the chest point, so the unit's own collider must not count as cover;
  // otherwise no bot could ever see the chest.
  Block({0, 1, 10}, {1, 2, 1})->Owner().SetParent(unit);
  const Ref<Object> chest = At({0, 0.8f, 10}, unit);
  const Ref<Object> head = At({0, 1.9f, 10}, unit);
  // A low wall before him, and a turret beside him that hangs below the same root.
  Block({0, 0.6f, 8}, {4, 1.2f, 0.2f});
  // Sharing only the root with the unit is not enough to be ignored: the turret spans x 2.5 to 3.5
  // and hides both points from bot 3, who looks along x from 8.
  Block({3, 1, 10}, {1, 4, 4})->Owner().SetParent(root);

  BattleAIVisionManager vision;
  // The wall's top is at 1.2. Bot 1's line to the chest passes z = 8 at 1.6 - 0.8 * 0.8 = 0.96 and
  // is stopped, while the line to the head passes at 1.84. Bot 2 looks from behind, where no wall
  // stands. Bot 4 looks from the same side as bot 2, but from 502 units away.
  const std::pair<std::uint8_t, Vec3> eyes[] = {
      {1, {0, 1.6f, 0}}, {2, {0, 1.6f, 20}}, {3, {8, 1.6f, 10}}, {4, {0, 1.6f, 512}}};
  for (const auto& [bot, eye] : eyes) {
    // The order within the list is the order of preference: bot 2 can see both points and gets the
    // chest because it comes first.
    vision.Add({{bot, eye, chest->Position(), unit, chest}, {bot, eye, head->Position(), unit, head}});
  }
  vision.Calculate();
  ASSERT_TRUE(vision.HaveTarget(1) && vision.HaveTarget(2));
  EXPECT_EQ(vision.HaveTarget(1)->Point, head);
  EXPECT_EQ(vision.HaveTarget(2)->Point, chest);
  EXPECT_FALSE(vision.HaveTarget(3));
  EXPECT_FALSE(vision.HaveTarget(4));
  vision.Clear();
  EXPECT_FALSE(vision.HaveTarget(1));
}

// The angle is measured to either side of the eye's forward axis. At (10, 0, 10) the thief stands
// at 45 degrees, outside 40; at (5, 0, 10) he stands at atan(5 / 10) = 26.6 degrees, inside it.
TEST_F(BotSightTest, ATrackerFollowsWhatItSeesWithinItsCone) {
  WriteAsset("Post.template", R"({"children": [
    {"name": "Eye", "AITargetController": {"_target": "../Thief", "angle": 40, "_smoothRate": 0.3, "_maxAimSpeed": 90}},
    {"name": "Thief", "position": [10, 0, 10], "BoxCollider": {}}]})");
  const Ref<Object> post = Clone(Assets::Load<Object>("Post"));
  RunSeconds(1);
  EXPECT_EQ(post->Child("Eye")->Angles().y, 0);
  post->Child("Thief")->SetPosition({5, 0, 10});
  // Halfway between the eye and the thief, so only the blocked line can keep the eye still now
  // that the angle fits.
  const auto wall = Block({2.5f, 0, 5}, {2, 2, 0.2f});
  RunSeconds(1);
  EXPECT_EQ(post->Child("Eye")->Angles().y, 0);
  wall->SetEnabled(false);
  RunSeconds(1);
  EXPECT_NEAR(post->Child("Eye")->Angles().y, 26.6f, 1);
}

// ---- points

using BotPointsTest = test::EngineTest;

// Writes a mark as XML, reads it back and compares. The coordinates have at most two decimals, as
// the text does, so the position survives exactly.
TEST_F(BotPointsTest, AMarkOfTheMapComesBackAsAPoint) {
  const auto mark = At({0.5f, 0, -12.25f})->Add<BattlePlayerAIDestination>();
  mark->Owner().SetLocalAngles({0, 90, 0});
  mark->Team = 2;
  mark->Type = Type::Sniper;
  const std::string head = R"(<aipoint x=".50" y=".00" z="-12.25" rot="90.00" team="2" type="1" weight="10")";
  EXPECT_EQ(mark->ToXMLString(), head + "/>");
  // The empty helper slot must be skipped in the text, not written or followed.
  mark->HelperPoints = {At({1, 2, 3})->Add<BattlePlayerAIDestinationHelper>(), nullptr};
  EXPECT_EQ(mark->ToXMLString(), head + ">\n    <aihelper x=\"1.00\" y=\"2.00\" z=\"3.00\" rot=\".00\"/>\n</aipoint>");

  BattleAIPoints points;
  // The first element has an x that is no number. It costs one error and must not keep the good
  // element after it from being read.
  points.AddPoints(
      XmlElement::Parse(R"(<game><aipoint x="left" team="2" type="1"/>)" + mark->ToXMLString() + "</game>"));
  EXPECT_EQ(TakeErrors().size(), 1);
  const auto point = points.GetTeamRandomDestinationByType(2, Type::Sniper);
  ASSERT_TRUE(point);
  EXPECT_EQ(point->Position, mark->Owner().Position());
  // A rotation of 90 about the vertical axis turns forward into right.
  EXPECT_EQ(point->Direction, Vec3::Right());
  EXPECT_EQ(point->Weight, 10);
}

TEST_F(BotPointsTest, QueriesKeepToTeamTypeAndWeight) {
  BattleAIPoints points;
  EXPECT_FALSE(points.GetRandomDMDestination(Type::Sniper));
  for (const auto& [team, type, weight] : {std::tuple(1, Type::Simple, 20),
                                           {1, Type::Simple, 50},
                                           {1, Type::Simple, 80},
                                           {1, Type::Sniper, 100},
                                           {2, Type::Simple, 10}}) {
    // The weight also serves as the x coordinate, so one number identifies the point in the drawn
    // sets and gives its place for the distance query.
    BattlePlayerAIPoint point({static_cast<float>(weight), 0, 0}, {}, type, static_cast<std::uint8_t>(team));
    point.Weight = static_cast<std::uint8_t>(weight);
    points.AddPoint(point);
  }
  const auto drawn = [](const auto& draw) {
    std::set<int> weights;
    // Enough draws that each possible outcome turns up in practice, since the sets are compared
    // exactly. An empty result is recorded as -1.
    for (int i = 0; i < 200; ++i) {
      const BattleAIPoints::Point point = draw();
      weights.insert(point ? point->Weight : -1);
    }
    return weights;
  };
  // The least weight is inclusive: 50 itself is drawn and 20 is not.
  EXPECT_EQ(drawn([&] { return points.GetRandomWeightedPoint(Type::Simple, 50, 1); }), std::set({50, 80}));
  // The draw may come back empty although team 1 has a sniper point, so a caller has to check the
  // result.
  EXPECT_EQ(drawn([&] { return points.GetRandomDestinationByType(Type::Sniper); }), std::set({-1, 100}));
  // The type asked for does not narrow this draw: simple points of both teams come back for
  // Sniper.
  EXPECT_EQ(drawn([&] { return points.GetRandomDMDestination(Type::Sniper); }), std::set({10, 20, 50, 80, 100}));
  // Here the bound is exclusive: the heaviest simple point of team 1 weighs 80, which is above 79
  // but not above 80.
  EXPECT_TRUE(points.IsContainForwardPoints(79, Type::Simple, 1));
  EXPECT_FALSE(points.IsContainForwardPoints(80, Type::Simple, 1));
  EXPECT_EQ(points.GetClosestDestinationPoint({60, 0, 0}, Type::Simple, 1)->Weight, 50);
  EXPECT_FALSE(points.GetClosestDestinationPoint({}, Type::CampingPoint, 0));
}

// ---- the ground

// A yard, a terrace two metres above it at z > 10, and an island beyond a gap at x > 10.
class BotGroundTest : public test::EngineTest {
 protected:
  static constexpr Vec3 YARD{0, 0, 5};
  static constexpr Vec3 TERRACE{0, 2, 13};
  static constexpr Vec3 ISLAND{15, 0, 0};

  BotGroundTest() {
    Block({0, -0.5f, 0}, {20, 1, 20});
    Block({0, 1, 13}, {20, 2, 6});
    Block({15, -0.5f, 0}, {6, 1, 6});
    // Each link starts and ends a little inside the walkable areas, on either side of the edge at
    // z = 10 or of the gap from x = 10 to 12.
    for (const auto& [from, to, type] : {std::tuple(Vec3(0, 0, 8.5f), Vec3(0, 2, 10.8f), LinkType::Manual),
                                         {{3, 2, 10.8f}, {3, 0, 8.5f}, LinkType::DropDown},
                                         {{9.2f, 0, 0}, {12.8f, 0, 0}, LinkType::JumpAcross}}) {
      const Ref<Object> start = At(from);
      start->Add<NavigationLink>()->Set(At(to, start), type, false);
    }
    Object::Create()->Add<NavigationSurface>();
    Walker = At(YARD)->Add<Agent>();
    Jumps = Walker->Owner().Add<BattlePlayerAIJumpController>();
    Jumps->SetBotJump(1.1f, 0.5f);
  }
  // The frame limit ends the loop when no link is ever reached, so the test fails on its
  // expectations instead of hanging.
  void WalkToLink(const Vec3& goal) {
    Walker->SetDestination(goal);
    for (int frames = 0; frames < 500 && !Walker->OnLink(); ++frames) {
      Run();
    }
  }
  // Gives its seconds, and notes how high it has led.
  float Jump() {
    const float start = Time::Now();
    // Runs until the walker has left the link or five seconds are over. A walker that is not on a
    // link gives 0 for both results.
    for (Highest = 0; Walker->OnLink() && Time::Now() < start + 5; Run()) {
      Highest = std::max(Highest, Walker->Owner().Position().y);
    }
    return Time::Now() - start;
  }

  Ref<Agent> Walker;
  Ref<BattlePlayerAIJumpController> Jumps;
  float Highest = 0;
};

TEST_F(BotGroundTest, ItJumpsUpDownAndAcrossAlsoWithoutSpeed) {
  WalkToLink(TERRACE);
  EXPECT_TRUE(AINavigation::GetAgentJumpBehaviour(*Walker));
  EXPECT_NEAR(Jump(), 0.54f, 0.03f);
  EXPECT_NEAR(Highest, 2.35f, 0.1f);
  EXPECT_NEAR(Walker->Owner().Position().y, 2, 0.1f);

  WalkToLink(YARD);
  EXPECT_EQ(Jumps->GetCurrentState(), BotState::BotOffsetState);
  // 3.05 is the length of the drop link, the root of 2 * 2 + 2.3 * 2.3, so the time expected is
  // about 0.49 seconds.
  EXPECT_NEAR(Jump(), 3.05f / 7.8f + 0.1f, 0.07f);
  EXPECT_NEAR(Walker->Owner().Position().y, 0, 0.1f);

  WalkToLink(ISLAND);
  // The agent's own speed must not matter on a link: the 3.6 units from x 9.2 to 12.8 still take
  // about 1.38 seconds.
  Walker->SetSpeed(0);
  EXPECT_NEAR(Jump(), 3.6f / 2.6f, 0.1f);
  EXPECT_GT(Walker->Owner().Position().x, 12);
  EXPECT_TRUE(Walker->AutoTraverse());
}

// Abort comes in the middle of the jump and before the warp. If the jump went on, it would pull
// the walker away from the yard during the second that follows.
TEST_F(BotGroundTest, AJumpThatIsGivenUpDoesNotDragTheNextLifeAlong) {
  WalkToLink(TERRACE);
  Run(5);
  Jumps->Abort();
  Walker->Warp(YARD);
  RunSeconds(1);
  EXPECT_LT(Distance(Walker->Owner().Position(), YARD), 0.1f);
}

TEST_F(BotGroundTest, ProbesFindTheMeshAndItsFreestSide) {
  using namespace Utility::BotSampleUtility;
  Vec3 place(0, 3, 0);
  // The mesh lies 3 below the place, out of reach for 2 and within reach for 4. A failed probe
  // leaves the place as it was.
  EXPECT_FALSE(ModifyPositionByNavMesh(place, 2));
  EXPECT_EQ(place, Vec3(0, 3, 0));
  EXPECT_TRUE(ModifyPositionByNavMesh(place, 4));
  EXPECT_NEAR(place.y, 0, 0.1f);

  const Ref<Object> body = At({});
  body->SetAngles({0, 90, 0});
  // All four sides are equally free here, and forward wins the tie: the world's forward in World,
  // the body's own, turned to the right, in Self.
  EXPECT_EQ(GetFreestDirectionPoint4Sides(*body, 3, Utility::Space::World), Vec3(0, 0, 3));
  EXPECT_EQ(GetFreestDirectionPoint4Sides(*body, 3, Utility::Space::Self), Vec3(3, 0, 0));
  body->SetPosition({-9, 0, 9});
  // One unit from the left and front edges, the body has room to its right and behind it, and
  // right is preferred.
  EXPECT_EQ(GetFreestDirectionPoint4Sides(*body, 3, Utility::Space::World), Vec3(-6, 0, 9));
}

}  // namespace
