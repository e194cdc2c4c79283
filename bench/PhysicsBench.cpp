// Queries and characters in a map of 600 blocks, beside the bare library with the same blocks.

#include <benchmark/benchmark.h>
#include <btBulletDynamicsCommon.h>

#include <memory>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"

using namespace engine;

namespace {

constexpr int BLOCKS = 600;
constexpr std::size_t WAYS = 512;

// Add is the one place that puts a block into both worlds. A block in only one of them would make
// the engine's times and the library's tell of different maps.
struct Map {
  struct Way {
    Vec3 From;
    Vec3 Direction;
  };

  Map() {
    Random::Generator random(3);
    const auto number = [&](double low, double high) {
      return static_cast<float>(low + (high - low) * random.Double());
    };
    Add({0, -0.5f, 0}, {100, 1, 100}, {});
    for (int i = 0; i < BLOCKS; ++i) {
      const Vec3 size(number(0.5, 4), number(0.5, 5), number(0.5, 4));
      // Half the height as y puts the block on the floor, whose top is at 0: one of height 3 is
      // centred at 1.5 and covers 0 to 3.
      Add({number(-45, 45), size.y / 2, number(-45, 45)}, size, Quat::FromAngles(0, number(0, 360), 0));
    }
    for (std::size_t i = 0; i < WAYS; ++i) {
      // Length one matters, since the queries multiply the direction by LENGTH to find the end of
      // the way.
      Ways.push_back({{number(-40, 40), number(0.5, 8), number(-40, 40)},
                      Vec3(number(-1, 1), number(-0.3, 0.1), number(-1, 1)).Normalised()});
    }
    // Brings the bounds of the blocks up to date in the broadphase once all are added, ahead of
    // the timed queries.
    Library.performDiscreteCollisionDetection();
  }
  void Add(const Vec3& place, const Vec3& size, const Quat& turn) {
    const Ref<Object> object = Object::Create("Block");
    object->KeepAcrossScenes();
    object->SetPose(place, turn);
    object->Add<BoxCollider>()->SetSize(size);

    // Bullet takes half extents where SetSize takes the full size, hence the division.
    Shapes.push_back(std::make_unique<btBoxShape>(btVector3(size.x, size.y, size.z) / 2));
    btCollisionObject& block = *Blocks.emplace_back(std::make_unique<btCollisionObject>());
    // The collision object keeps a bare pointer, and so does Library for the object. Shapes and
    // Blocks own them, and unique_ptr keeps their addresses fixed while the vectors grow.
    block.setCollisionShape(Shapes.back().get());
    block.setWorldTransform(
        btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w), btVector3(place.x, place.y, place.z)));
    Library.addCollisionObject(&block);
  }
  static Map& Shared() {
    // Left alive until the process ends, since the benchmarks share it.
    static Map* map = new Map;
    return *map;
  }

  std::vector<Way> Ways;
  // Members are built in the order written. The dispatcher needs the configuration, and Library
  // needs all three above it, so Library can't move up.
  btDefaultCollisionConfiguration Configuration;
  btCollisionDispatcher Dispatcher{&Configuration};
  btDbvtBroadphase Broadphase;
  btCollisionWorld Library{&Dispatcher, &Broadphase, &Configuration};
  std::vector<std::unique_ptr<btCollisionShape>> Shapes;
  std::vector<std::unique_ptr<btCollisionObject>> Blocks;
};

constexpr float LENGTH = 100;

void Rays(benchmark::State& state) {
  const Map& map = Map::Shared();
  std::size_t i = 0;
  for (auto _ : state) {
    // Goes round the 512 ways, so that no single ray, cheap or dear, decides the result.
    const Map::Way& way = map.Ways[i++ % WAYS];
    benchmark::DoNotOptimize(Physics::Raycast(way.From, way.Direction, LENGTH, ALL_LAYERS));
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(Rays);

void RaysOfTheLibrary(benchmark::State& state) {
  const Map& map = Map::Shared();
  std::size_t i = 0;
  for (auto _ : state) {
    const Map::Way& way = map.Ways[i++ % WAYS];
    // Bullet wants two end points, not a direction and a length. Working out the end and
    // converting it are part of the measured time.
    const Vec3 end = way.From + way.Direction * LENGTH;
    const btVector3 from(way.From.x, way.From.y, way.From.z);
    const btVector3 to(end.x, end.y, end.z);
    // Made anew for each ray, because it remembers the closest hit so far; a used one would turn
    // down farther hits of the next ray.
    btCollisionWorld::ClosestRayResultCallback hit(from, to);
    map.Library.rayTest(from, to, hit);
    benchmark::DoNotOptimize(hit);
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(RaysOfTheLibrary);

void Spheres(benchmark::State& state) {
  const Map& map = Map::Shared();
  std::size_t i = 0;
  for (auto _ : state) {
    const Map::Way& way = map.Ways[i++ % WAYS];
    benchmark::DoNotOptimize(Physics::SphereCast(way.From, 0.2f, way.Direction, LENGTH, ALL_LAYERS));
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(Spheres);

void SpheresOfTheLibrary(benchmark::State& state) {
  const Map& map = Map::Shared();
  // The same radius as in Spheres. The shape is made once, outside the timed loop.
  const btSphereShape sphere(0.2f);
  std::size_t i = 0;
  for (auto _ : state) {
    const Map::Way& way = map.Ways[i++ % WAYS];
    const Vec3 end = way.From + way.Direction * LENGTH;
    const btVector3 from(way.From.x, way.From.y, way.From.z);
    const btVector3 to(end.x, end.y, end.z);
    btCollisionWorld::ClosestConvexResultCallback hit(from, to);
    // The sphere doesn't turn on its way, so both ends have the identity rotation and differ only
    // in place.
    map.Library.convexSweepTest(&sphere, btTransform(btQuaternion::getIdentity(), from),
                                btTransform(btQuaternion::getIdentity(), to), hit);
    benchmark::DoNotOptimize(hit);
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(SpheresOfTheLibrary);

void ABatchOf512Rays(benchmark::State& state) {
  const Map& map = Map::Shared();
  for (auto _ : state) {
    // Moved into the batch below, so it has to be filled again each time, and the filling is timed
    // as well. An iteration covers 512 rays; divide by that to compare with Rays.
    std::vector<RayQuery> rays;
    for (const Map::Way& way : map.Ways) {
      rays.push_back({way.From, way.Direction, LENGTH, ALL_LAYERS});
    }
    RayBatch batch = Physics::RaycastBatch(std::move(rays));
    // Asking for the hits inside the loop makes the time cover the results and not only the
    // handing over.
    benchmark::DoNotOptimize(batch.Hits());
  }
}
BENCHMARK(ABatchOf512Rays)->Unit(benchmark::kMicrosecond);

// One frame of a full battle: each walks, is pressed to the ground and meets blocks.
void SixteenControllers(benchmark::State& state) {
  const Map& map = Map::Shared();
  std::vector<Ref<CharacterController>> walkers;
  for (std::size_t i = 0; i < 16; ++i) {
    const Ref<Object> object = Object::Create("Walker");
    // The way's own height is dropped, so that the walker starts at floor level.
    object->SetPosition(Vec3(map.Ways[i].From.x, 0, map.Ways[i].From.z));
    const Ref<CharacterController> walker = object->Add<CharacterController>();
    walker->SetHeight(1.8f);
    walker->SetRadius(0.3f);
    // Half of the height 1.8, so the capsule stands on the object's position and reaches from 0 to
    // 1.8.
    walker->SetCentre({0, 0.9f, 0});
    walkers.push_back(walker);
  }
  std::size_t frame = 0;
  for (auto _ : state) {
    ++frame;
    for (std::size_t i = 0; i < walkers.size(); ++i) {
      // Each walker changes its way every 60 frames: walker 0 takes way 0 up to frame 59 and way 1
      // from frame 60. The y of the way gives place to a steady -0.3 that presses down.
      const Vec3 way = map.Ways[(frame / 60 + i) % WAYS].Direction * 0.085f;
      benchmark::DoNotOptimize(walkers[i]->Move({way.x, -0.3f, way.z}));
    }
  }
  // Left behind, the walkers would stand in the way of later queries.
  for (const Ref<CharacterController>& walker : walkers) {
    DestroyNow(walker->Owner());
  }
}
BENCHMARK(SixteenControllers)->Unit(benchmark::kMicrosecond);

// Eight soldiers of 19 bones each have just fallen, or (1) have come to rest: one physics step.
void EightRagdolls(benchmark::State& state) {
  // Called only for its effect: it builds the floor and the blocks if no earlier benchmark has.
  Map::Shared();
  Time::Test::Use();
  Physics::SetCollides(10, 1);
  const Ref<Object> root = Object::Create("Fallen");
  std::vector<Ref<RigidBody>> bones;
  // Makes a bone under the parent and ties it to the parent's body. The root has no body, so the
  // hips get no joint and fall freely. Returning the object lets a limb hang each bone on the last
  // one.
  const auto bone = [&](const Ref<Object>& parent, const Vec3& place) {
    const Ref<Object> object = Object::CreateChild(parent, "Bone");
    // Has to be the layer named in SetCollides above, or that setting wouldn't concern the bones.
    object->SetLayer(10);
    object->SetPosition(place);
    const Ref<CapsuleCollider> capsule = object->Add<CapsuleCollider>();
    capsule->SetRadius(0.06f);
    capsule->SetHeight(0.24f);
    bones.push_back(object->Add<RigidBody>());
    if (const Ref<RigidBody> body = parent->Get<RigidBody>()) {
      const Ref<Joint> joint = object->Add<Joint>();
      joint->SetConnectedBody(body);
      // Half of the capsule's height of 0.24, so the joint sits at the upper end, towards the
      // parent.
      joint->SetAnchor({0, 0.12f, 0});
    }
    return object;
  };
  for (int i = 0; i < 8; ++i) {
    // The bodies lie 3 apart, from x = -12 to 9. z = 46 is outside the range of -45 to 45 for
    // block centres, yet still over the floor, which ends at 50.
    const Vec3 hips(static_cast<float>(i) * 3 - 12, 2, 46);
    const Ref<Object> body = bone(root, hips);
    for (int limb = 0; limb < 6; ++limb) {
      Ref<Object> last = body;
      for (int part = 1; part <= 3; ++part) {
        // Hips plus 6 limbs of 3 parts make the 19 bones. The parts are 0.25 apart, so the lowest
        // starts at 2 - 0.75 = 1.25.
        last = bone(last, hips + Vec3(0.15f * static_cast<float>(limb - 3), -0.25f * static_cast<float>(part), 0));
      }
    }
  }
  const bool atRest = state.range(0) == 1;
  const auto isAsleep = [](const Ref<RigidBody>& fallen) { return fallen->IsAsleep(); };
  int steps = 0;
  // Runs only for the argument 1. The limit of 3000 steps, a minute of simulated time, ends the
  // wait if some bone doesn't fall asleep.
  for (; atRest && steps < 3000 && !std::ranges::all_of(bones, isAsleep); ++steps) {
    Time::Test::RunFrame(0.02f, 1);
  }
  state.counters["steps to rest"] = steps;
  for (auto _ : state) {
    if (!atRest) {
      // Wakes them each step, or they would fall asleep during a long run and the argument 0 would
      // measure resting bodies. The waking is timed as well.
      std::ranges::for_each(bones, [](const auto& fallen) { fallen->WakeUp(); });
    }
    Time::Test::RunFrame(0.02f, 1);
  }
  // Out of 8 * 19 = 152 bones; it shows whether the run measured the state that it was meant to.
  state.counters["asleep"] = static_cast<double>(std::ranges::count_if(bones, isAsleep));
  DestroyNow(root);
}
BENCHMARK(EightRagdolls)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// The bones of 16 soldiers, all moved by an animation: what following them costs the next query.
void FollowingMovedColliders(benchmark::State& state) {
  std::vector<Ref<Object>> bones;
  const Ref<Object> root = Object::Create("Bones");
  for (int i = 0; i < 16 * 19; ++i) {
    const Ref<Object> bone = Object::CreateChild(root, "Bone");
    // Sixteen columns of 19 bones: number 35 goes to x = 9 and y = 1.2.
    bone->SetPosition({static_cast<float>(i % 16) * 3, 1 + static_cast<float>(i / 16) * 0.1f, 0});
    bone->Add<CapsuleCollider>()->SetRadius(0.1f);
    bones.push_back(bone);
  }
  float time = 0;
  for (auto _ : state) {
    time += 0.02f;
    for (const Ref<Object>& bone : bones) {
      // The angle grows by 2 in each round, so every bone has a new rotation before the query.
      bone->SetLocalRotation(Quat::FromAngles(time * 100, 0, 0));
    }
    // Starts at 50 and goes up, far above the bones, so the ray itself finds little to do and the
    // time is mainly that of following them.
    benchmark::DoNotOptimize(Physics::Raycast({0, 50, 0}, {0, 1, 0}));
  }
  DestroyNow(root);
}
BENCHMARK(FollowingMovedColliders)->Unit(benchmark::kMicrosecond);

}  // namespace
