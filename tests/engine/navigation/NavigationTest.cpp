/*
 * Runs queries and agents on a small navigation mesh that the fixture builds from blocks and
 * links. The first tests ask the mesh directly for points, rays and paths; the later ones step the
 * engine and watch agents follow such paths, cross links, carry bodies and avoid one another.
 * Blocks or links added after the fixture's constructor take part once the surface is rebuilt. The
 * last test covers a mesh that is baked to an asset and compared with its scene.
 */
#include "engine/navigation/Navigation.h"

#include <fstream>

#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/navigation/Agent.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/RigidBody.h"
#include "engine/scenes/Scenes.h"
#include "tests/engine/physics/Blocks.h"
#include "tests/support/Support.h"

using namespace engine;
using test::Block;

// Two yards with a wall between them, whose only door stands at x = 6. A terrace two metres up beside the far yard is
// reached by links alone.
class NavigationTest : public test::EngineTest {
 protected:
  NavigationTest() {
    Block({0, -0.5f, 0}, {20, 1, 20});
    // This part of the wall covers x from -10 to 5 and the next one 7 to 10, which leaves a gap of
    // two metres around 6.
    Block({-2.5f, 1, 0}, {15, 2, 0.4f});
    Block({8.5f, 1, 0}, {3, 2, 0.4f});
    // Its top is at y = 2 and its near edge at z = 10, where the floor ends.
    Block({0, 1, 13}, {20, 2, 6});
    // One way each: down at x = -5, up at x = 5. Tests about the length of paths rely on these ten
    // metres between them.
    Link({-5, 2, 10.8f}, {-5, 0, 8.5f}, LinkType::DropDown, false);
    Link({5, 0, 8.5f}, {5, 2, 10.8f}, LinkType::Manual, false);
    // The surface comes after the blocks and links, since the tests use its mesh without a call to
    // Rebuild.
    _surface = Object::Create("Surface")->Add<NavigationSurface>();
  }
  static void Link(const Vec3& from, const Vec3& to, LinkType type, bool bothWays) {
    const Ref<Object> start = Object::Create("Link");
    start->SetPosition(from);
    const Ref<Object> end = Object::CreateChild(start, "End");
    // Placed after it was hung below the start, which already has its position, so that the end
    // lands on this place in the world.
    end->SetPosition(to);
    start->Add<NavigationLink>()->Set(end, type, bothWays);
  }
  static Ref<Agent> NewAgent(const Vec3& place) {
    const Ref<Object> object = Object::Create("Agent");
    // The position is set before the agent is added, so that it finds the mesh at its own place;
    // tests ask for IsOnMesh or set a destination right away.
    object->SetPosition(place);
    return object->Add<Agent>();
  }

  Ref<NavigationSurface> _surface;
};

TEST_F(NavigationTest, FindsTheNearestGround) {
  const NavigationHit above = Navigation::Sample({3, 0.8f, 3}, 1);
  ASSERT_TRUE(above);
  EXPECT_NEAR(Distance(above.Position, {3, 0, 3}), 0, 0.1f);
  EXPECT_NEAR(above.Distance, 0.8f, 0.1f);
  // The second argument is the reach: 0.8 above the ground lies within 1, but 1.4 does not.
  EXPECT_FALSE(Navigation::Sample({3, 1.4f, 3}, 1));
  EXPECT_FALSE(Navigation::Sample({30, 0, 3}, 5));
  // Nobody stands in a wall, but beside it.
  const NavigationHit beside = Navigation::Sample({-5, 0, 0.1f}, 1);
  ASSERT_TRUE(beside);
  // The wall's face is at 0.2. The mesh ends further out, which leaves room for the body of an
  // agent.
  EXPECT_GT(std::abs(beside.Position.z), 0.5f);
}

TEST_F(NavigationTest, RaysEndAtTheEdgesOfTheMesh) {
  const NavigationHit free = Navigation::Raycast({-8, 0, -8}, {8, 0, -8});
  EXPECT_FALSE(free);
  // A ray that meets nothing converts to false, yet still reports the length it covered.
  EXPECT_NEAR(free.Distance, 16, 0.1f);
  const NavigationHit wall = Navigation::Raycast({-5, 0, -5}, {-5, 0, 5});
  EXPECT_TRUE(wall);
  // From z = -5 to the edge of the mesh at about -0.6 makes the 4.4 below; the tolerance allows
  // for the coarseness of the mesh.
  EXPECT_NEAR(wall.Position.z, -0.6f, 0.25f);
  EXPECT_NEAR(wall.Distance, 4.4f, 0.25f);
  EXPECT_FALSE(Navigation::Raycast({6, 0, -5}, {6, 0, 5}));
  // A ray that starts off the mesh counts as blocked.
  EXPECT_TRUE(Navigation::Raycast({50, 0, 0}, {51, 0, 0}));
}

TEST_F(NavigationTest, PathsLeadThroughDoorsAndOverLinks) {
  NavigationPath path;
  ASSERT_TRUE(Navigation::FindPath({-5, 0, -5}, {-5, 0, 5}, path));
  EXPECT_EQ(path.Status(), PathStatus::Complete);
  EXPECT_NEAR(Distance(path.Corners().back(), {-5, 0, 5}), 0, 0.1f);
  // The straight line measures 10, but by the door it is about 12 to the wall and as much again
  // behind it.
  EXPECT_GT(path.Length(), 20);
  EXPECT_TRUE(std::ranges::any_of(path.Corners(), [](const Vec3& corner) { return corner.x > 5; }));
  // Up one way only, and down the other.
  ASSERT_TRUE(Navigation::FindPath({-5, 0, 8}, {-5, 2, 13}, path));
  EXPECT_EQ(path.Status(), PathStatus::Complete);
  // The only link up is at x = 5, so the way goes ten metres across and ten back. The drop at x =
  // -5 makes the return less than 8.
  EXPECT_GT(path.Length(), 20);
  ASSERT_TRUE(Navigation::FindPath({-5, 2, 13}, {-5, 0, 8}, path));
  EXPECT_LT(path.Length(), 8);

  // An island.
  Block({40, -0.5f, 0}, {10, 1, 10});
  _surface->Rebuild();
  // The goal lies on the mesh but cannot be reached: the call succeeds with a partial path. A goal
  // off the mesh fails instead and empties the path that was passed in.
  ASSERT_TRUE(Navigation::FindPath({0, 0, -5}, {40, 0, 0}, path));
  EXPECT_EQ(path.Status(), PathStatus::Partial);
  EXPECT_FALSE(Navigation::FindPath({0, 0, -5}, {90, 0, 0}, path));
  EXPECT_EQ(path.Status(), PathStatus::Invalid);
  EXPECT_TRUE(path.Corners().empty());
}

TEST_F(NavigationTest, AnAgentWalksThereAtItsPaceAndStops) {
  const Ref<Agent> agent = NewAgent({-5, 0.3f, -5});
  agent->SetBaseOffset(0.5f);
  agent->SetSpeed(4);
  ASSERT_TRUE(agent->IsOnMesh());
  EXPECT_EQ(agent->RemainingDistance(), 0);
  ASSERT_TRUE(agent->SetDestination({-5, 0, 5}));
  // Read before any frame runs: the path is there as soon as SetDestination returns.
  const float length = agent->RemainingDistance();
  EXPECT_GT(length, 20);
  float walked = 0;
  for (int i = 0; i < 50; ++i) {
    const Vec3 before = agent->Owner().Position();
    Run();
    walked += Distance(before, agent->Owner().Position());
  }
  // A step lasts 0.02 seconds, so 50 of them at speed 4 make 4 metres.
  EXPECT_NEAR(walked, 4, 0.6f);  // the first frame lifts it by its offset
  EXPECT_NEAR(agent->RemainingDistance(), length - 4, 0.3f);
  EXPECT_NEAR(agent->Owner().Position().y, 0.5f, 0.1f);
  EXPECT_LT(AngleBetween(agent->Owner().Forward(), agent->Velocity()), 5);
  agent->SetSpeed(0);
  const Vec3 place = agent->Owner().Position();
  Run(3);
  // Compared exactly: an agent without speed must not drift or jitter while it keeps its path.
  EXPECT_EQ(agent->Owner().Position(), place);
  agent->SetSpeed(4);
  // Four metres are already behind it, so this time includes a second to spare.
  RunSeconds(length / 4);
  EXPECT_LT(Distance(agent->Owner().Position(), {-5, 0.5f, 5}), 0.2f);
  EXPECT_LT(agent->RemainingDistance(), 0.05f);
}

TEST_F(NavigationTest, TheGameMayMoveAndTurnAnAgent) {
  const Ref<Agent> agent = NewAgent({-5, 0, -5});
  agent->SetDestination({5, 0, -5});
  RunSeconds(0.5f);
  agent->Owner().SetPosition({-5, 0, -8});
  agent->SetUpdateRotation(false);
  agent->Owner().SetAngles({0, 123, 0});
  Run();
  // The agent goes on from where the game put it instead of pulling the object back to its old
  // place, and its destination survives the move.
  EXPECT_NEAR(agent->Owner().Position().z, -8, 0.2f);
  EXPECT_NEAR(agent->Owner().Angles().y, 123, 0.01f);
  RunSeconds(6);
  EXPECT_LT(Distance(agent->Owner().Position(), {5, 0, -5}), 0.2f);
  EXPECT_TRUE(agent->Warp({0, 0, 5}));
  EXPECT_FALSE(agent->HasPath());
  // A warp to a place without mesh returns false but still moves the object there; the agent is
  // then off the mesh.
  EXPECT_FALSE(agent->Warp({0, 50, 5}));
  EXPECT_FALSE(agent->IsOnMesh());
  EXPECT_EQ(agent->Owner().Position(), Vec3(0, 50, 5));
}

// Cars are both. Their path is set anew in every step.
TEST_F(NavigationTest, ABodyGoesWithItsAgent) {
  for (const bool kinematic : {true, false}) {
    const Ref<Agent> agent = NewAgent({-5, 0, -5});
    agent->SetBaseOffset(0.6f);
    agent->SetSpeed(4);
    agent->Owner().Add<BoxCollider>();
    const Ref<RigidBody> body = agent->Owner().Add<RigidBody>();
    body->SetIsKinematic(kinematic);
    NavigationPath path;
    for (int i = 0; i < 100; ++i) {
      // Planned from the body's position in each step, so a body that lags behind its agent, or a
      // path that restarts the pace, would show in the distance covered.
      ASSERT_TRUE(Navigation::FindPath(body->Position(), {5, 0, -5}, path));
      ASSERT_TRUE(agent->SetPath(path));
      Run();
      ASSERT_NEAR(body->Position().y, 0.6f, 0.1f) << kinematic;
    }
    // 100 steps of 0.02 seconds at speed 4 are 8 metres: from -5 to 3.
    EXPECT_NEAR(body->Position().x, 3, 0.2f) << kinematic;
    // Removed at once, or the agent of the second round would start inside this one.
    DestroyNow(Ref<Object>(agent->Owner()));
  }
}

TEST_F(NavigationTest, TheGameLeadsAnAgentOverALink) {
  const Ref<Agent> agent = NewAgent({5, 0, 6});
  ASSERT_TRUE(agent->SetDestination({5, 2, 13}));
  for (int i = 0; i < 200 && !agent->OnLink(); ++i) {
    Run();
  }
  ASSERT_TRUE(agent->OnLink());
  EXPECT_EQ(agent->LinkData().Type, LinkType::Manual);
  EXPECT_NEAR(agent->LinkData().End.y, 2, 0.1f);
  // Being on the link does not lift it yet: it still stands at the lower end.
  EXPECT_LT(agent->Owner().Position().y, 0.1f);
  // From here on the agent stays on the link until CompleteLink, and the game sets its position.
  agent->SetAutoTraverse(false);
  RunSeconds(1);
  EXPECT_TRUE(agent->OnLink());
  agent->Owner().SetPosition({5, 3, 9.5f});
  Run();
  EXPECT_EQ(agent->Owner().Position(), Vec3(5, 3, 9.5f));
  EXPECT_TRUE(agent->SetDestination({0, 2, 13}));
  // A destination given on a link is accepted, but its path waits until the link is completed,
  // because it has to start from the link's end.
  EXPECT_TRUE(agent->PathPending());
  agent->CompleteLink();
  EXPECT_FALSE(agent->PathPending());
  // CompleteLink puts the agent at the end of the link, wherever the game had moved it.
  EXPECT_LT(Distance(agent->Owner().Position(), agent->LinkData().End), 0.1f);
  RunSeconds(3);
  EXPECT_LT(Distance(agent->Owner().Position(), {0, 2, 13}), 0.2f);

  // And by itself, down again.
  agent->SetAutoTraverse(true);
  agent->SetDestination({-5, 0, 6});
  RunSeconds(5);
  EXPECT_LT(Distance(agent->Owner().Position(), {-5, 0, 6}), 0.2f);
}

TEST_F(NavigationTest, AnAgentRestsWhereItGetsNearestToAPlaceOutOfReach) {
  // A link begins right below the place, and leads away from it.
  Block({3, 3, -5}, {3, 0.2f, 3});
  // An agent that rests on the start of this link must not be carried off by it, which is why the
  // goal is so close to x = 3.
  Link({3, 0, -5}, {6, 0, -5}, LinkType::JumpAcross, false);
  // Another one leads up towards it.
  Block({5, 5, 14}, {3, 0.2f, 3});
  _surface->Rebuild();
  const Ref<Agent> agent = NewAgent({8, 0, -8});
  // Each pair holds a goal on top of a floating block and the ground beneath it, first in the yard
  // and then on the terrace.
  for (const auto& [goal, below] : {std::pair(Vec3(3.5f, 3.1f, -5), Vec3(3.5f, 0, -5)), {{5, 5.1f, 14}, {5, 2, 14}}}) {
    ASSERT_TRUE(agent->SetDestination(goal));
    RunSeconds(10);
    const Vec3 place = agent->Owner().Position();
    EXPECT_LT(Distance(place, below), 0.2f);
    EXPECT_LT(agent->RemainingDistance(), 0.05f);
    Run();
    // One more frame must change nothing at all, or a resting agent would tremble.
    EXPECT_EQ(agent->Owner().Position(), place);
  }
}

// Many of these places lie above an edge between two polygons.
TEST_F(NavigationTest, AnAgentRestsBelowARoofWhereverItIsSent) {
  Block({0, 6, 0}, {20, 0.2f, 20});
  _surface->Rebuild();
  const Ref<Agent> agent = NewAgent({0, 0, 0});
  for (float x = -9; x <= 9; ++x) {
    for (float z = -9; z <= 9; z += 0.5f) {
      // Each place is approached from the same corner, so a failure does not depend on the place
      // before it.
      agent->Warp({-8, 0, 8});
      agent->SetDestination({x, 6.1f, z});
      // 600 steps are 12 seconds at most; the loop ends early once the agent has arrived.
      for (int i = 0; i < 600 && agent->RemainingDistance() > 0.01f; ++i) {
        Run();
      }
      EXPECT_LT(agent->RemainingDistance(), 0.01f) << x << ' ' << z;
    }
  }
}

TEST_F(NavigationTest, WhatCantBeDoneIsALogLine) {
  const Ref<Agent> agent = NewAgent({-5, 0, -5});
  // TakeLog also empties the log, so the counts below cover just the calls since the last one.
  TakeLog();
  EXPECT_FALSE(agent->SetDestination({90, 0, 0}));
  EXPECT_EQ(TakeLog().size(), 1u);
  agent->CompleteLink();
  EXPECT_EQ(TakeLog().size(), 1u);
  agent->SetEnabled(false);
  agent->ClearPath();
  agent->SetDestination({0, 0, 0});
  // One line for ClearPath and one for SetDestination, as the agent is disabled.
  EXPECT_EQ(TakeLog().size(), 2u);
  Run();
  agent->SetEnabled(true);
  EXPECT_TRUE(agent->IsOnMesh());
}

TEST_F(NavigationTest, AgentsPassEachOther) {
  std::vector<Ref<Agent>> agents;
  for (int i = 0; i < 8; ++i) {
    const float x = -3.5f + static_cast<float>(i);
    // Even agents start at z = -9 and odd ones at -2. They swap sides and mirror their x, so their
    // ways cross near the middle.
    agents.push_back(NewAgent({x, 0, i % 2 == 0 ? -9.0f : -2.0f}));
    agents.back()->SetRadius(0.4f);
    agents.back()->SetDestination({-x, 0, i % 2 == 0 ? -2.0f : -9.0f});
  }
  float nearest = 100;
  for (int i = 0; i < 400; ++i) {
    Run();
    for (std::size_t a = 0; a < agents.size(); ++a) {
      for (std::size_t b = 0; b < a; ++b) {
        nearest = std::min(nearest, Distance(agents[a]->Owner().Position(), agents[b]->Owner().Position()));
      }
    }
  }
  // Two radii add up to 0.8, so some overlap is tolerated in the crush, but not walking through
  // each other.
  EXPECT_GT(nearest, 0.45f);
  for (const Ref<Agent>& agent : agents) {
    EXPECT_LT(agent->RemainingDistance(), 0.5f);
  }
}

TEST_F(NavigationTest, AgentsThatCrowdAroundALinkAllGetOverIt) {
  // A second way up, at x = -8 in both directions, close to the agents that start between x = -9
  // and -3.
  Link({-8, 0, 9.35f}, {-8, 2, 10.8f}, LinkType::JumpAcross, true);
  _surface->Rebuild();
  std::vector<Ref<Agent>> agents;
  for (int i = 0; i < 7; ++i) {
    const float x = -9.0f + static_cast<float>(i);
    agents.push_back(NewAgent({x, 0, 4}));
    agents.back()->SetRadius(0.4f);
    agents.back()->SetDestination({x, 2, 15});
  }
  RunSeconds(20);
  for (const Ref<Agent>& agent : agents) {
    // The terrace is at 2, so whoever is still in the yard or on the way up fails here.
    EXPECT_GT(agent->Owner().Position().y, 1.9f);
  }
}

TEST_F(NavigationTest, ASkyIsNoGround) {
  TakeLog();
  Block({0, 50, 0}, {2000, 1, 2000});
  _surface->Rebuild();
  // The huge block is reported and left out, and the rest of the mesh is still built.
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Block is 2000 m wide")));
  EXPECT_TRUE(Navigation::Sample({3, 0, 3}, 1));

  // Small in itself, so its width is accepted; what makes the rebuild fail is how far it stretches
  // the area.
  Block({90000, 0, 0}, {1, 1, 1});
  EXPECT_THROW(_surface->Rebuild(), InvalidOperation);
}

TEST_F(NavigationTest, ASceneBringsItsMeshAndTellsWhenItIsOld) {
  const std::string scene = R"({"roots":[
      {"name":"Floor","components":[{"type":"BoxCollider","fields":{"Size":[20,1,20]}}]},
      {"name":"Surface","components":[{"type":"NavigationSurface"}]}]})";
  WriteAsset("Scenes/Yard.scene", scene);
  // Returns how many lines loading writes: one while the baked mesh is absent or old, none when it
  // fits the scene.
  const auto load = [this] {
    TakeLog();
    Scenes::Load("Yard");
    Run(2);
    EXPECT_TRUE(Navigation::Sample({0, 0.5f, 0}, 1));
    return TakeLog().size();
  };
  EXPECT_FALSE(NavigationSurface::IsCurrent("Yard"));
  EXPECT_EQ(load(), 1u);
  // Bakes the surface of the scene that was just loaded, so the load above has to come first.
  WriteAsset("Scenes/Yard.navigation", Object::FindFirst<NavigationSurface>()->Bake());
  EXPECT_TRUE(NavigationSurface::IsCurrent("Yard"));
  EXPECT_EQ(load(), 0u);
  // Cuts off the closing "]}" and puts it back after one more root.
  const std::string withSign = scene.substr(0, scene.size() - 2) + R"(,{"template":"Sign"}]})";
  WriteAsset("Scenes/Yard.scene", withSign);
  WriteAsset("Sign.template", R"({"children":[{"name":"Post"}]})");
  EXPECT_TRUE(NavigationSurface::IsCurrent("Yard")) << "what has no ground doesn't count";
  // The template now brings a collider, so the mesh is old although the scene's own text did not
  // change.
  WriteAsset("Sign.template", R"({"children":[{"name":"Post","position":[5,0,5],"BoxCollider":{}}]})");
  EXPECT_FALSE(NavigationSurface::IsCurrent("Yard"));
  EXPECT_EQ(load(), 1u);
}
