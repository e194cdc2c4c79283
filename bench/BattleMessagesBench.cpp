/*
 * Builds a fixed list of encoded messages once, then times two ways through it. One benchmark only
 * decodes each message; the other also hands the decoded event to a listener whose handlers keep
 * the records from being optimised away. Both walk the same bytes, so the gap between their times
 * is what the listener adds.
 */
#include <benchmark/benchmark.h>

#include "engine/realtime/Protocol.h"
#include "network/realtime/battle/BattleListener.h"
#include "network/realtime/battle/CombatEvents.h"
#include "network/realtime/battle/StateEvents.h"

// One second of a battle of 16 players, as one client receives it: told as records, beside the bare decoding of the
// same bytes.
namespace {

using engine::Parameters;
using engine::Table;
using engine::Vec3;
using namespace Vexil::Network::Nexar::Battle;

constexpr int PLAYERS = 16;
constexpr int MOVES = 20;  // each, in a second
constexpr int SHOTS = 5;

// Fixes the type as well as the value: a bare 69 would go into the table as an int, not as a byte.
std::uint8_t Byte(int value) {
  return static_cast<std::uint8_t>(value);
}

Parameters Scores() {
  Table players;
  for (int actor = 1; actor <= PLAYERS; ++actor) {
    players[actor] = Table{{Byte(69), std::int16_t{5}},
                           {Byte(68), std::int16_t{3}},
                           {Byte(67), 120},
                           {Byte(32), 1},
                           {Byte(102), 400},
                           {Byte(33), std::int16_t{2}},
                           {Byte(115), 7}};
  }
  const Table teams{{Byte(1), Table{{Byte(67), 55}}}, {Byte(2), Table{{Byte(67), 60}}}};
  return {{245, Table{{Byte(88), players}, {Byte(87), teams}}}};
}

// The loop over actors stops at 15, so the sixteenth player sends nothing. That gives 20 * 15 =
// 300 moves, 75 shots, 75 energy updates and one score, 451 messages in all.
std::vector<engine::Bytes> Traffic() {
  std::vector<engine::Bytes> messages;
  const auto add = [&messages](EventCode code, const Parameters& parameters) {
    engine::WireWriter out;
    Write(out, engine::EventData{Byte(static_cast<int>(code)), parameters});
    messages.push_back(out.Take());
  };
  for (int turn = 0; turn < MOVES; ++turn) {
    for (int actor = 1; actor < PLAYERS; ++actor) {
      const Vec3 place(static_cast<float>(actor), 0, static_cast<float>(turn));
      add(EventCode::Move,
          {{254, Byte(actor)}, {11, place}, {27, 1000 + 50 * turn}, {12, 90 << 9}, {81, std::int16_t{60}}});
      // 20 / 5 = 4, so shots fall on turns 0, 4, 8, 12 and 16. MOVES has to be a multiple of SHOTS
      // for the count to come out right.
      if (turn % (MOVES / SHOTS) == 0) {
        // Aims at the next player: actor 1 at 2, actor 15 at 16. Nobody is their own target.
        const ShotTarget target(actor % PLAYERS + 1, ShotTargetType::PLAYER, 32);
        add(EventCode::Shot,
            {{254, Byte(actor)}, {11, place}, {12, 0x7FFE7F}, {91, Byte(4)}, {86, std::vector{target}}});
        add(EventCode::UpdatePlayerEnergy, {{254, actor}, {100, 60}, {99, 10}});
      }
    }
  }
  add(EventCode::UpdateScore, Scores());
  return messages;
}

engine::EventData Read(const engine::Bytes& message) {
  engine::WireReader in(message);
  // Steps over the leading byte of the message, since ReadEvent starts at the one after it.
  in.Read<std::uint8_t>();
  return engine::ReadEvent(in);
}

void DecodeBattleSecond(benchmark::State& state) {
  // Comes before Traffic, which already writes ShotTarget values.
  RegisterSerialize();
  const std::vector<engine::Bytes> traffic = Traffic();
  for (auto _ : state) {
    for (const engine::Bytes& message : traffic) {
      benchmark::DoNotOptimize(Read(message));
    }
  }
  // Counts messages, not seconds of battle, so the rate reads as messages per second.
  state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(traffic.size()));
}
BENCHMARK(DecodeBattleSecond)->Unit(benchmark::kMicrosecond);

template <class Record>
void Take(const Record& record) {
  // Handing over the address makes the compiler treat the record as used, so the work of filling
  // it stays.
  benchmark::DoNotOptimize(&record);
}

void TellBattleSecond(benchmark::State& state) {
  BattleListener listener(engine::ConnectionProtocol::Udp);
  listener.OnMoveEvent.Add(&Take<Event::MoveEvent>);
  listener.OnShotEvent.Add(&Take<Event::ShotEvent>);
  listener.OnUpdatedPlayerHealthEvent.Add(&Take<Event::UpdatePlayerHealthEvent>);
  listener.OnUpdateScoreEvent.Add(&Take<Event::UpdateScoreEvent>);
  const std::vector<engine::Bytes> traffic = Traffic();
  for (auto _ : state) {
    for (const engine::Bytes& message : traffic) {
      // Decoding is part of this time too; take off the result of DecodeBattleSecond to see the
      // listener's share.
      listener.OnEvent(Read(message));
    }
  }
  state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(traffic.size()));
}
BENCHMARK(TellBattleSecond)->Unit(benchmark::kMicrosecond);

}  // namespace
