/*
 * Proves with rays, paths and simulated walkers that the maps can be played: players stay inside
 * and don't get stuck, shots end, bombs can be reached and spawns are out of sight. The tests load
 * a real scene and then question its physics and its baked navigation, so the bake must match the
 * scene before the path checks mean anything. Two tests also keep generated files up to date: with
 * BAKE_MAPS set they write them, otherwise they compare. Several tests take ground as reachable
 * when a complete path leads to it from the map's start.
 */
#include <cmath>
#include <cstdlib>
#include <fstream>

#include "battle/weapons/flight/TrajectoryCalculator.h"
#include "engine/core/Random.h"
#include "engine/navigation/Agent.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scenes/Scenes.h"
#include "foundation/GameLayers.h"
#include "server/battle/Places.h"
#include "tests/server/battle/BattleTest.h"
#include "tests/support/Support.h"
#include "tests/support/Walker.h"

using namespace engine;

namespace {

// The limits serve twice: the random walk must stay strictly between them, and LookoutsOn scans
// the ground from one to the other, so widening them may also change the written list of lookouts.
struct Map {
  const char* Name;
  Vec3 Start;
  // Nobody gets beyond these.
  Vec3 Lowest;
  Vec3 Highest;
};
// Port has to stay first, because the tests of PortTest load it by name but take its start and
// limits from MAPS[0].
const Map MAPS[] = {
    {"Port", {0, 0.1f, -32}, {-28, -2.02f, -36}, {28, 30, 36}},
    {"Training_camp", {0, 0.2275f, 0}, {-16, -0.02f, -8}, {16, 30, 42}},
};

// Minutes of game time in a test; MAP_WALK sets another length for a thorough run.
float WalkMinutes() {
  const char* wanted = std::getenv("MAP_WALK");
  return wanted == nullptr ? 3 : std::strtof(wanted, nullptr);
}

// Goes depth first and appends a parent before its children. The object itself isn't looked at,
// which is why WithTag tests the roots on its own.
void AddWithTag(const Object& object, const std::string& tag, std::vector<Ref<Object>>& found) {
  for (const auto& child : object.Children()) {
    if (child->Tag() == tag) {
      found.emplace_back(child.get());
    }
    AddWithTag(*child, tag, found);
  }
}
std::vector<Ref<Object>> WithTag(const std::string& tag) {
  std::vector<Ref<Object>> found;
  for (Object* root : AllRoots()) {
    if (root->Tag() == tag) {
      found.emplace_back(root);
    }
    AddWithTag(*root, tag, found);
  }
  return found;
}

}  // namespace

class MapsTest : public test::EngineTest, public testing::WithParamInterface<Map> {
 protected:
  MapsTest() {
    GameLayers::SetUp();
    Load(GetParam().Name);
  }
  void Load(const std::string& name) {
    Scenes::Load(name);
    Run(2);
  }
};
INSTANTIATE_TEST_SUITE_P(Of, MapsTest, testing::ValuesIn(MAPS),
                         [](const auto& info) { return std::string(info.param.Name); });

// After a change of a map, BAKE_MAPS=1 writes its file anew.
TEST_P(MapsTest, TheGroundIsBakedFromThePresentScene) {
  const std::string name = GetParam().Name;
  // The mere presence of the variable counts, whatever its value. A run that writes checks
  // nothing, so a second run without it has to confirm the new file.
  if (std::getenv("BAKE_MAPS") != nullptr) {
    std::ofstream("content/Scenes/" + name + ".navigation", std::ios::binary)
        << Object::FindFirst<NavigationSurface>()->Bake();
  } else {
    EXPECT_TRUE(NavigationSurface::IsCurrent(name)) << "Run this test with BAKE_MAPS=1 and commit the file";
    EXPECT_THAT(TakeLog(), testing::IsEmpty());
    EXPECT_TRUE(Navigation::Sample(GetParam().Start, 1));
    EXPECT_THAT(TakeLog(), testing::IsEmpty());
  }
}

// A ray that meets nothing is no shot, and the trigger would be dead.
TEST_P(MapsTest, AShotEndsWhereverItGoesAndOutOfSight) {
  constexpr int SHOTS = 1 << GameLayers::DEFAULT | 1 << GameLayers::IGNORE_PHYSICS;
  // Cameras draw 500 m ahead, and half as far again towards the corners of a wide screen.
  constexpr float UNSEEN = 750;
  for (const float height : {1.7f, 12.0f}) {
    const Vec3 eye = GetParam().Start + Vec3(0, height, 0);
    for (int up = -90; up <= 90; up += 10) {
      for (int turn = 0; turn < 360; turn += 10) {
        const Vec3 way = Quat::FromAngles(static_cast<float>(-up), static_cast<float>(turn), 0) * Vec3::Forward();
        const Hit hit = Physics::Raycast(eye, way, UNLIMITED, SHOTS);
        ASSERT_TRUE(hit) << up << " degrees up, turned by " << turn;
        // What isn't on the default layer may end a shot only where no camera shows it: such a hit
        // at 800 m passes, one at 300 m fails.
        EXPECT_TRUE(hit.Distance > UNSEEN || hit.Collider->Owner().Layer() == GameLayers::DEFAULT) << hit.Distance;
      }
    }
  }
}

// The exit runs in a child process with the map still loaded, so a crash while static objects are
// destroyed shows as another exit code.
TEST_P(MapsTest, TheProgramMayEndInTheMiddleOfIt) {
  EXPECT_EXIT(std::exit(0), testing::ExitedWithCode(0), "");
}

TEST_P(MapsTest, ARandomWalkStaysInside) {
  const Map& map = GetParam();
  Random::Generator random(11);
  const auto number = [&](double low, double high) { return static_cast<float>(low + (high - low) * random.Double()); };
  test::Walker walker(map.Start);
  walker.Object->SetLayer(GameLayers::IGNORE_RAYCAST);
  Vec3 way;
  int moving = 0;
  float turnAt = 0;
  int frames = 0;
  for (float time = 0, frame = 0; time < WalkMinutes() * 60; time += frame, ++frames) {
    frame = number(1.0 / 60, 1.0 / 20);
    if (time >= turnAt) {
      turnAt = time + number(0.3, 4);
      way = Quat::FromAngles(0, number(0, 360), 0) * Vec3(0, 0, 5.2f);
    }
    if (walker.Grounded && random.Range(0, 60) == 0) {
      walker.Jump(1.1f);
    }
    const Vec3 before = walker.Feet();
    walker.Step(way, frame);
    const Vec3 feet = walker.Feet();
    // An unhindered frame covers at least 5.2 / 60 = 0.087 m, so less than 0.01 m means that
    // something holds him.
    moving += Distance(before, feet) > 0.01f ? 1 : 0;
    ASSERT_TRUE(feet.x > map.Lowest.x && feet.y > map.Lowest.y && feet.z > map.Lowest.z && feet.x < map.Highest.x &&
                feet.y < map.Highest.y && feet.z < map.Highest.z)
        << "after " << time << " s from " << before.x << " " << before.y << " " << before.z << " to " << feet.x << " "
        << feet.y << " " << feet.z;
  }
  // Staying inside would be easy for a walker that is stuck at the start, so he must have moved in
  // more than half of the frames.
  EXPECT_GT(moving, frames / 2);
}

class PortTest : public test::EngineTest {
 protected:
  PortTest() {
    GameLayers::SetUp();
    Scenes::Load("Port");
    Run(2);
  }
};

TEST_F(PortTest, EverySpawnReachesEveryPlace) {
  const std::vector<Ref<Object>> spawns = WithTag("Spawn");
  EXPECT_EQ(spawns.size(), 16u);
  EXPECT_EQ(WithTag("ControlPoint").size(), 3u);
  EXPECT_EQ(WithTag("BombPoint").size(), 4u);
  NavigationPath path;
  for (const char* tag : {"Spawn", "ControlPoint", "BombPoint", "CampingPoint", "WayPoint"}) {
    for (const Ref<Object>& place : WithTag(tag)) {
      // Spawns are also among the targets, so each one is joined to these two in both directions
      // and through them to all other places. That spares searching 16 paths to each place.
      for (const Ref<Object>& spawn : {spawns.front(), spawns.back()}) {
        Navigation::FindPath(spawn->Position(), place->Position(), path);
        ASSERT_EQ(path.Status(), PathStatus::Complete) << place->ScenePath();
        EXPECT_LT(Distance(path.Corners().back(), place->Position()), 0.6f) << place->ScenePath();
        Navigation::FindPath(place->Position(), spawn->Position(), path);
        EXPECT_EQ(path.Status(), PathStatus::Complete) << "back from " << place->ScenePath();
      }
    }
  }
}

TEST_F(PortTest, TheServersPlacesAreOnTheGroundAndItsFlightIsFree) {
  const server::Catalogue goods("content/Server");
  NavigationPath path;
  for (const std::string kind : {"base", "spawn", "way", "camp", "control", "bomb", "weapon"}) {
    for (const server::Place& place : server::PlacesOf(goods, "Port", kind)) {
      SCOPED_TRACE(testing::Message() << kind << " " << place.Position.x << " " << place.Position.z);
      const Vec3 ground = place.Position - Vec3(0, kind == "weapon" ? 0.6f : 0, 0);
      Navigation::FindPath(MAPS[0].Start, ground, path);
      ASSERT_EQ(path.Status(), PathStatus::Complete);
      EXPECT_LT(Distance(path.Corners().back(), ground), 0.4f);
      const Vec3 ahead = engine::Quat::FromAngles(0, place.Turn, 0) * Vec3::Forward();
      const float free = kind == "spawn" ? 4 : kind == "base" ? 6 : 0;
      EXPECT_FALSE(free > 0 && Navigation::Raycast(ground, ground + ahead * free)) << "he faces a wall or an edge";
    }
  }
  const std::vector<server::Place> circle = server::PlacesOf(goods, "Port", "flight");
  for (std::size_t i = 0; i < circle.size(); ++i) {
    EXPECT_FALSE(Physics::Linecast(circle[i].Position, circle[(i + 1) % circle.size()].Position));
  }
}

TEST_F(PortTest, AThrownBombStaysWhereSomebodyGetsTo) {
  // Also from the roof, from below a pier, and from a jump beside the dock.
  std::vector<Vec3> hands{{-23.5f, 5.8f, -29}, {-26.5f, 5.8f, -24}, {23.5f, -0.5f, -0.5f}, {12, 3.5f, -25}};
  for (const char* tag : {"Spawn", "CampingPoint", "WayPoint"}) {
    for (const Ref<Object>& place : WithTag(tag)) {
      hands.push_back(place->Position() + Vec3(0, 1.5f, 0));
    }
  }
  // He needn't stand on what it lies on: he reaches 1.5 m far, and up as far as he jumps.
  NavigationPath path;
  // Looks for standing room around the bomb at six depths, from 0 to 2.5 m below it. Ground counts
  // only if a path from the start gets there, so a floor shut inside a building doesn't help.
  const auto isWithinReach = [&path](const Vec3& bomb) {
    for (float below = 0; below < 3; below += 0.5f) {
      for (int step = 0; step < 24; ++step) {
        // Twelve directions on a wide ring, then the same twelve on a narrow one. With the
        // sampling radius the wide ring ends at 1.1 + 0.35 = 1.45 m, just within his reach of 1.5
        // m.
        const Vec3 aside =
            Quat::FromAngles(0, 30.0f * static_cast<float>(step), 0) * Vec3(0, 0, step < 12 ? 1.1f : 0.5f);
        const NavigationHit ground = Navigation::Sample(bomb + aside - Vec3(0, below, 0), 0.35f);
        if (ground && Navigation::FindPath(MAPS[0].Start, ground.Position, path) &&
            path.Status() == PathStatus::Complete) {
          return true;
        }
      }
    }
    return false;
  };
  for (const Vec3& hand : hands) {
    for (int turn = 0; turn < 360; turn += 20) {
      for (const float pitch : {-57.0f, -45.0f, -10.0f, 40.0f}) {
        const Vec3 way = Quat::FromAngles(pitch, static_cast<float>(turn), 0) * Vec3::Forward();
        const Vec3 end = TrajectoryCalculator::BuildTrajectory(way, hand, 60, 0.4f, 0.1f, false).Final();
        EXPECT_TRUE(isWithinReach(end)) << end.x << " " << end.y << " " << end.z;
      }
    }
  }
}

// As the server counts it: 1.5 m aside and 2 m up.
TEST_F(PortTest, WhoJumpsBesideAContainerReachesTheMiddleOfItsRoof) {
  for (const char* name : {"Blue", "White"}) {
    const Ref<Object> container = Object::FindByName("Containers")->Child(name);
    const Vec3 size = container->Get<MeshRenderer>()->Size();
    const Vec3 aside = size.x < size.z ? Vec3(1, 0, 0) : Vec3(0, 0, 1);
    const Vec3 middle = container->Position() + Vec3(0, size.y / 2, 0);
    for (const float side : {-1.0f, 1.0f}) {
      // The container's position is its centre, so a whole height below the middle of the roof
      // lies its foot, where he starts 2.5 m aside.
      test::Walker walker(middle - Vec3(0, size.y, 0) + aside * (2.5f * side), 1.8f, 0.35f);
      walker.Object->SetLayer(GameLayers::IGNORE_RAYCAST);
      float nearest = 10;
      for (int i = 0; i < 100; ++i) {
        // In 50 steps of 0.02 s at 4 m/s he could cover 4 m, more than the 2.5 m to the middle, so
        // by now he is pressed against the wall.
        if (i == 50) {
          walker.Jump(1.1f);
        }
        walker.Step(aside * (-4 * side), 0.02f);
        const Vec3 way = middle - walker.Feet();
        nearest = std::min(nearest, way.y < 2 ? std::hypot(way.x, way.z) : nearest);
      }
      EXPECT_LT(nearest, 1.5f) << name << " from side " << side;
    }
  }
}

// For a server that doesn't know the walls; the head of its list tells what the lines mean.
std::string LookoutsOn(const Map& map) {
  constexpr float SPACING = 3;
  constexpr Vec3 EYE(0, 1.6f, 0);
  constexpr Vec3 CHEST(0, 1.1f, 0);
  const std::vector<server::Place> spawns = server::PlacesOf(server::Catalogue("content/Server"), map.Name, "spawn");
  // To centimetres: the last digits of the baked ground differ from one kind of processor to another.
  const auto rounded = [](float length) { return std::round(length * 100) / 100; };
  std::vector<Vec3> ground;
  NavigationPath path;
  for (float x = std::round(map.Lowest.x); x < map.Highest.x; ++x) {
    for (float z = std::round(map.Lowest.z); z < map.Highest.z; ++z) {
      for (float y = std::round(map.Lowest.y); y < 8; y += 0.5f) {
        // Height is the innermost loop so that a floor found twice comes twice in a row: one at
        // 0.25 m is met from 0 and from 0.5. The second find lies within 0.5 m of the last kept
        // point and is dropped.
        const NavigationHit point = Navigation::Sample({x, y, z}, 0.3f);
        // Some ground lies inside of things.
        if (point && (ground.empty() || Distance(ground.back(), point.Position) > 0.5f) &&
            Navigation::FindPath(map.Start, point.Position, path) && path.Status() == PathStatus::Complete) {
          const Vec3& at = point.Position;
          ground.emplace_back(rounded(at.x), rounded(at.y), rounded(at.z));
        }
      }
    }
  }
  struct Lookout {
    Vec3 Position;
    // How many ground points have this lookout as their nearest. It is itself one of them, so this
    // ends at 1 or more and can be divided by.
    int Ground = 0;
    std::vector<int> Seen;
  };
  std::vector<Lookout> lookouts;
  const auto nearest = [&lookouts](const Vec3& place) {
    return std::ranges::min_element(lookouts, {}, [&](const Lookout& one) { return Distance(one.Position, place); });
  };
  for (const Vec3& point : ground) {
    // The outcome depends on the order of the points; in the end no point is more than 3 m from a
    // lookout.
    if (lookouts.empty() || Distance(nearest(point)->Position, point) > SPACING) {
      lookouts.push_back({point, 0, std::vector<int>(spawns.size())});
    }
  }
  // This waits until all lookouts are known, since a later one may be nearer to a point than the
  // one that covered it first.
  for (const Vec3& point : ground) {
    Lookout& lookout = *nearest(point);
    ++lookout.Ground;
    for (std::size_t i = 0; i < spawns.size(); ++i) {
      const auto isSeen = [&](const Vec3& part) {
        return !Physics::Linecast(point + EYE, spawns[i].Position + part, 1 << GameLayers::DEFAULT);
      };
      lookout.Seen[i] += isSeen(EYE) || isSeen(CHEST) ? 1 : 0;
    }
  }
  std::string text;
  for (const Lookout& lookout : lookouts) {
    const Vec3& at = lookout.Position;
    text += Format("{0}  {1:0.0}  {2:0.0}  {3:0.0}  ", map.Name, at.x, at.y, at.z);
    for (const int seen : lookout.Seen) {
      // One digit for each spawn, the share in ninths rounded up. With 20 ground points, 0 seen
      // gives 19 / 20 = 0, 1 gives 28 / 20 = 1, 10 gives 109 / 20 = 5 and 20 gives 199 / 20 = 9,
      // so 0 means never seen.
      text += std::to_string((9 * seen + lookout.Ground - 1) / lookout.Ground);
    }
    text += "\n";
  }
  return text;
}

TEST_F(PortTest, TheServerKnowsFromWhereItsSpawnsAreSeen) {
  const char* file = "content/Server/Lookouts.txt";
  std::ifstream stream(file);
  const std::string present(std::istreambuf_iterator<char>(stream), {});
  // Keeps the head of the file up to the end of its line that begins with map= and makes the rest
  // anew. Adding 1 steps past the line break in each search; if no such line is found, npos + 1
  // wraps to 0 and the first line alone is kept.
  const std::string made = present.substr(0, present.find('\n', present.find("\nmap=") + 1) + 1) + LookoutsOn(MAPS[0]);
  if (std::getenv("BAKE_MAPS") != nullptr) {
    std::ofstream(file) << made;
  } else {
    EXPECT_TRUE(present == made) << "Run this test with BAKE_MAPS=1 and commit the file";
  }
}

class SpawnsTest : public test::battle::BattleTest {};

TEST_F(SpawnsTest, WhoFightsForHimselfComesToLifeOutOfSight) {
  constexpr Vec3 EYE(0, 1.6f, 0);
  GameLayers::SetUp();
  Scenes::Load("Port");
  Run(2);
  Server.Set("battle rules/health=1");
  Server.Set("weapons/*/loaded=900");
  Meet({.Mode = GameModeType::DEATHMATCH});
  std::vector<test::battle::Guest*> enemies{&Ann};
  for (const char* name : {"Cy", "Di", "Ed", "Flo"}) {
    enemies.push_back(&Connect(name));
    Join(*enemies.back());
    Load(*enemies.back());
    Spawn(*enemies.back());
  }
  const std::vector<server::Place> posts = server::PlacesOf(server::Catalogue("content/Server"), "Port", "way");
  int seen = 0;
  for (std::size_t round = 0; round < posts.size(); ++round) {
    std::vector<Vec3> eyes;
    for (std::size_t i = 0; i < enemies.size(); ++i) {
      // Five enemies stand seven posts apart and move on by one each round: 0, 7, 14, 21, 28, then
      // 1, 8, 15 and so on, wrapping at the end. Over all rounds each enemy stands on each post
      // once.
      const Vec3 post = posts[(round + 7 * i) % posts.size()].Position;
      Move(*enemies[i], post);
      eyes.push_back(post + EYE);
    }
    Kill(Ann, Bob);
    const Vec3 place = server::PlaceIn(*Spawn(Bob).Transform) + EYE;
    const auto sees = [&](const Vec3& eye) { return !Physics::Linecast(eye, place, 1 << GameLayers::DEFAULT); };
    seen += std::ranges::any_of(eyes, sees) ? 1 : 0;
  }
  // What is known of the ground around a point isn't quite true for each place on it.
  EXPECT_LT(seen, static_cast<int>(posts.size()) / 5);
}

TEST_F(PortTest, NobodyIsSeenFromTheOtherSidesSpawns) {
  const Vec3 eye(0, 1.6f, 0);
  for (const Ref<Object>& spawn : WithTag("Spawn")) {
    for (const Ref<Object>& other : WithTag("Spawn")) {
      if (Distance(spawn->Position(), other->Position()) > 40) {
        EXPECT_TRUE(Physics::Linecast(spawn->Position() + eye, other->Position() + eye))
            << spawn->ScenePath() << " sees " << other->ScenePath();
      }
    }
  }
}

// Each of 16 goes to one place after the other, over stairs, the bridge and links.
TEST_F(PortTest, SixteenAgentsCrossTheMapAgainAndAgain) {
  Random::Generator random(5);
  std::vector<Ref<Object>> goals;
  for (const char* tag : {"Spawn", "ControlPoint", "BombPoint", "CampingPoint", "WayPoint"}) {
    const std::vector<Ref<Object>> more = WithTag(tag);
    goals.insert(goals.end(), more.begin(), more.end());
  }
  struct Runner {
    Ref<engine::Agent> Agent;
    Vec3 Place;
    // Seconds since Place was last changed.
    float Still = 0;
    int Arrivals = 0;
    int Links = 0;
    // The state after the previous step, by which stepping onto a link is counted once instead of
    // in each frame on it.
    bool OnLink = false;
  };
  std::vector<Runner> runners;
  for (const Ref<Object>& spawn : WithTag("Spawn")) {
    const Ref<Object> object = Object::Create("Runner");
    object->SetPosition(spawn->Position());
    runners.push_back({object->Add<Agent>(), spawn->Position()});
    runners.back().Agent->SetRadius(0.4f);
    runners.back().Agent->SetSpeed(5);
    runners.back().Agent->SetAngularSpeed(400);
  }
  int links = 0;
  const int frames = static_cast<int>(WalkMinutes() * 60 * 50);
  for (int i = 0; i < frames; ++i) {
    for (Runner& runner : runners) {
      if (runner.Agent->RemainingDistance() < 0.5f && !runner.Agent->OnLink()) {
        // Without a path he only waits for his first goal, which is no arrival.
        runner.Arrivals += runner.Agent->HasPath() ? 1 : 0;
        const int next = random.Range(0, static_cast<int>(goals.size()));
        ASSERT_TRUE(runner.Agent->SetDestination(goals[static_cast<std::size_t>(next)]->Position()));
      }
    }
    Run();
    for (Runner& runner : runners) {
      const Vec3 place = runner.Agent->Owner().Position();
      // Shaking on the spot doesn't save him: he has to get more than 1 m away within 5 s, which
      // is about 250 steps.
      if (Distance(place, runner.Place) > 1) {
        runner.Place = place;
        runner.Still = 0;
      }
      runner.Still += 0.02f;
      ASSERT_LT(runner.Still, 5) << "stuck at " << place.x << " " << place.y << " " << place.z << " after " << i;
      links += runner.Agent->OnLink() && !runner.OnLink ? 1 : 0;
      runner.OnLink = runner.Agent->OnLink();
    }
  }
  // With the 9000 steps of three minutes this asks for at least 10 links in all, and the loop
  // below for at least 7 arrivals of each runner.
  EXPECT_GT(links, frames / 1000);
  for (const Runner& runner : runners) {
    EXPECT_GT(runner.Arrivals, frames / 1500);
  }
}

class TrainingCampMapTest : public test::EngineTest {};

TEST_F(TrainingCampMapTest, TheWayAheadIsFree) {
  GameLayers::SetUp();
  Scenes::Load("Training_camp");
  Run(2);
  const Vec3 start(0, 0.2275f, 0);
  EXPECT_NEAR(Physics::Raycast(start, -Vec3::Up()).Distance, 0.2275f, 0.01f);
  for (const float x : {-2.5f, 0.0f, 2.5f}) {
    EXPECT_FALSE(Physics::SphereCast({x, 1, 0}, 0.5f, Vec3::Forward(), 32));
  }
  test::Walker walker(start);
  walker.Object->SetLayer(GameLayers::IGNORE_RAYCAST);
  for (int i = 0; i < 310; ++i) {
    walker.Step({0, 0, 5}, 0.02f);
  }
  // 310 steps of 0.02 s at 5 m/s make 31 m, so anything that slows him on the way shows here.
  EXPECT_NEAR(walker.Feet().z, 31, 0.1f);
}
