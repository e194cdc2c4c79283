/*
 * Each message is built by its own function, and three timed loops take such a function as their
 * argument: one encodes the request, one decodes it, one only copies the encoded bytes. What a
 * loop works on is made before it starts, so building the request isn't timed. All three go
 * through Written first, which also registers the battle types; Encode's own loop relies on that.
 */
#include <benchmark/benchmark.h>

#include "engine/realtime/Protocol.h"
#include "network/realtime/battle/ShotTarget.h"
#include "network/realtime/battle/WireTypes.h"

// Typical messages of a battle, written and read again, beside a plain copy of the same bytes.
namespace engine {
namespace {

// The braces fix the type of a value: std::int16_t{12} is handed over as a short, where a bare 12
// would be an int.
OperationRequest Move() {
  return {149,
          {{11, Vec3(10.5f, 0, -3)},
           {12, 123456},
           {27, 1000000},
           {53, std::int16_t{12}},
           {81, std::int16_t{60}},
           {16, 999999}}};
}

OperationRequest Shot() {
  return {148,
          {{11, Vec3(10.5f, 0, -3)},
           {12, 123456},
           {14, Vec3(10.5f, 1.7f, -3)},
           {91, std::uint8_t{4}},
           {27, 1000000},
           {15, std::vector<Vec3>{{1, 2, 3}, {4, 5, 6}}},
           {86, std::vector<ShotTarget>{{3, ShotTargetType::PLAYER, 32}, {5, ShotTargetType::PLAYER, 16}}}}};
}

// All tallies of twelve players and two teams.
OperationRequest Score() {
  // The inner keys are bytes, while the actors 1 to 12 stay ints as keys of the outer table.
  const auto key = [](int number) { return static_cast<std::uint8_t>(number); };
  Table players;
  for (int actor = 1; actor <= 12; ++actor) {
    players[actor] = Table{{key(69), std::int16_t{5}},
                           {key(68), std::int16_t{3}},
                           {key(67), 120},
                           {key(32), 1},
                           {key(102), 400},
                           {key(33), std::int16_t{2}},
                           {key(115), 7}};
  }
  const Table teams{{key(1), Table{{key(67), 55}}}, {key(2), Table{{key(67), 60}}}};
  return {90, {{245, Table{{key(88), players}, {key(87), teams}}}}};
}

Bytes Written(const OperationRequest& request) {
  Vexil::Network::Nexar::Battle::RegisterSerialize();
  WireWriter out;
  Write(out, request);
  return out.Take();
}

void Encode(benchmark::State& state, OperationRequest (*make)()) {
  const OperationRequest request = make();
  // Encoded once ahead of the loop: for the counter, and for the registration.
  const std::size_t size = Written(request).size();
  for (auto _ : state) {
    WireWriter out;
    Write(out, request);
    benchmark::DoNotOptimize(out.Written().data());
  }
  state.SetItemsProcessed(state.iterations());
  state.counters["bytes"] = static_cast<double>(size);
}

void Decode(benchmark::State& state, OperationRequest (*make)()) {
  const Bytes bytes = Written(make());
  for (auto _ : state) {
    WireReader in(bytes);
    // ReadOperation starts at the second byte. Without this read it would be one byte out of step.
    in.Read<std::uint8_t>();
    OperationRequest request = ReadOperation(in);
    benchmark::DoNotOptimize(request);
  }
  state.SetItemsProcessed(state.iterations());
}

void Copy(benchmark::State& state, OperationRequest (*make)()) {
  const Bytes bytes = Written(make());
  for (auto _ : state) {
    Bytes copy = bytes;
    benchmark::DoNotOptimize(copy.data());
  }
  state.SetItemsProcessed(state.iterations());
}

// The name serves twice, as label and as function: MESSAGE(Move) gives Encode/Move, Decode/Move
// and Copy/Move.
#define MESSAGE(Name)                    \
  BENCHMARK_CAPTURE(Encode, Name, Name); \
  BENCHMARK_CAPTURE(Decode, Name, Name); \
  BENCHMARK_CAPTURE(Copy, Name, Name)
MESSAGE(Move);
MESSAGE(Shot);
MESSAGE(Score);

}  // namespace
}  // namespace engine
