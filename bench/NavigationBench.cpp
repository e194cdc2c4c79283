// Paths over a yard of 200 blocks, beside the bare library on the same mesh, and a frame of 16 agents.

#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>
#include <benchmark/benchmark.h>

#include <array>
#include <memory>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/navigation/Agent.h"
#include "engine/navigation/Ground.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/Collider.h"

using namespace engine;

namespace {

constexpr std::size_t WAYS = 256;
// The limit of polygons in a path, and of corners too.
constexpr int LONGEST = 512;

struct Yard {
  Yard() {
    // A fixed seed gives the same sequence of numbers in each run, so results can be compared.
    Random::Generator random(9);
    const auto number = [&](double low, double high) {
      return static_cast<float>(low + (high - low) * random.Double());
    };
    // Far from what other benchmarks build.
    const Vec3 middle(1000, 0, 0);
    const auto add = [&](const Vec3& place, const Vec3& size, float yaw) {
      const Ref<Object> block = Object::Create("Block");
      // The yard is shared by several benchmarks, so it has to outlast a scene that one of them
      // closes.
      block->KeepAcrossScenes();
      block->SetLayer(1);
      block->SetPose(middle + place, Quat::FromAngles(0, yaw, 0));
      block->Add<BoxCollider>()->SetSize(size);
    };
    // One unit high and centred at -0.5, so its top lies at 0. The blocks are two high and centred
    // at 1, so they stand on it.
    add({0, -0.5f, 0}, {80, 1, 80}, 0);
    for (int i = 0; i < 200; ++i) {
      add({number(-38, 38), 1, number(-38, 38)}, {number(0.5, 5), 2, number(0.5, 5)}, number(0, 90));
    }
    const Ref<Object> object = Object::Create("Surface");
    object->KeepAcrossScenes();
    const Ref<NavigationSurface> surface = object->Add<NavigationSurface>();
    // A mask, not an index: 1 << 1 = 2 picks layer 1, which add gives to the blocks.
    surface->SetLayers(2);
    surface->Rebuild();
    // Draws until there are WAYS hits rather than for WAYS tries, since a place without walkable
    // ground nearby is dropped.
    while (Ends.size() < WAYS) {
      if (const NavigationHit hit = Navigation::Sample(middle + Vec3(number(-38, 38), 0, number(-38, 38)), 1)) {
        Ends.push_back(hit.Position);
      }
    }
  }
  static const Yard& Shared() {
    // Built at first use and left alive until the process ends, so no destructor runs during the
    // shutdown of other statics.
    static const Yard* yard = new Yard;
    return *yard;
  }
  // Wraps around, so i + 1 is fine for the last one: End(256) is End(0).
  const Vec3& End(std::size_t i) const { return Ends[i % WAYS]; }

  std::vector<Vec3> Ends;
};

void Paths(benchmark::State& state) {
  const Yard& yard = Yard::Shared();
  NavigationPath path;
  std::size_t i = 0;
  for (auto _ : state) {
    benchmark::DoNotOptimize(Navigation::FindPath(yard.End(i), yard.End(i + 1), path));
    ++i;
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(Paths)->Unit(benchmark::kMicrosecond);

void PathsOfTheLibrary(benchmark::State& state) {
  const Yard& yard = Yard::Shared();
  // The query keeps only a pointer to the mesh, so this share in the ground has to live as long as
  // the query.
  const std::shared_ptr<Ground> ground = Ground::Active();
  dtNavMeshQuery query;
  query.init(&ground->Mesh(), 2048);
  const dtQueryFilter filter;
  // Half the size of the search box around a point, so it reaches 1 to each side and 2 up and
  // down.
  const Vec3 reach(1, 2, 1);
  std::array<dtPolyRef, LONGEST> polygons;
  std::array<float, 3 * LONGEST> corners;
  std::size_t i = 0;
  for (auto _ : state) {
    Vec3 start;
    Vec3 end;
    dtPolyRef first = 0;
    dtPolyRef last = 0;
    // Detour reads and writes three floats from the address of x, which relies on x, y and z lying
    // side by side in Vec3.
    query.findNearestPoly(&yard.End(i).x, &reach.x, &filter, &first, &start.x);
    query.findNearestPoly(&yard.End(i + 1).x, &reach.x, &filter, &last, &end.x);
    int count = 0;
    // Gives only the chain of polygons; findStraightPath then pulls it into corners, three floats
    // each.
    query.findPath(first, last, &start.x, &end.x, &filter, polygons.data(), &count, LONGEST);
    int length = 0;
    query.findStraightPath(&start.x, &end.x, polygons.data(), count, corners.data(), nullptr, nullptr, &length,
                           LONGEST);
    benchmark::DoNotOptimize(corners);
    ++i;
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(PathsOfTheLibrary)->Unit(benchmark::kMicrosecond);

void AFrameOf16Agents(benchmark::State& state) {
  const Yard& yard = Yard::Shared();
  Time::Test::Use();
  std::vector<Ref<Agent>> agents;
  for (std::size_t i = 0; i < 16; ++i) {
    const Ref<Object> object = Object::Create("Agent");
    object->SetPosition(yard.End(i));
    agents.push_back(object->Add<Agent>());
  }
  std::size_t next = 0;
  for (auto _ : state) {
    for (const Ref<Agent>& agent : agents) {
      if (agent->RemainingDistance() < 0.5f) {
        // All agents draw from one counter, raised before use: the first to ask gets End(1), the
        // next End(2). A new goal on nearing the old one keeps them walking.
        agent->SetDestination(yard.End(++next));
      }
    }
    Time::Test::RunFrame(0.02f, 1);
  }
  for (const Ref<Agent>& agent : agents) {
    DestroyNow(agent->Owner());
  }
}
BENCHMARK(AFrameOf16Agents)->Unit(benchmark::kMicrosecond);

}  // namespace
