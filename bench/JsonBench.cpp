// A shop catalogue of 2 MB read into records, beside the library's own parse of the same text into a bare tree.
#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>

#include "engine/json/Json.h"

namespace {

struct Price {
  int vcur = 0;
  int rcur = 0;
  int pcur = 0;
  FIELDS(vcur, rcur, pcur)
};
struct Part {
  int id = 0;
  std::string name;
  float weight = 0;
  bool on = false;
  FIELDS(id, name, weight, on)
};
// Text fills this by position, so a member put in between would shift the values after it or stop
// the build.
struct Item {
  int id = 0;
  std::string sname;
  std::string term;
  float damage = 0;
  float rate = 0;
  float range = 0;
  int level = 0;
  // Takes 1'600'000'000'000 + id, far above the 2'147'483'647 that a 32-bit int can hold.
  std::int64_t until = 0;
  bool hidden = false;
  std::shared_ptr<Price> cost;
  std::vector<Part> parts;
  std::vector<int> modes;
  FIELDS(id, sname, term, damage, rate, range, level, until, hidden, cost, parts, modes)
};
struct Catalogue {
  bool result = false;
  std::vector<Item> items;
  FIELDS(result, items)
};

// Built at the first call and kept, so the benchmarks here work on the same text.
const std::string& Text() {
  static const std::string text = [] {
    Catalogue catalogue{true, {}};
    std::string written;
    // The size is that of the last write, which happens only after each 500th item. Writing the
    // whole catalogue for each new item would make the setup grow with the square of the count.
    // The result therefore holds a multiple of 500 items.
    for (int id = 0; written.size() < 2'000'000; ++id) {
      const std::string number = std::to_string(id);
      Item item{id,
                "weapon_" + number,
                "Weapons/name" + number,
                12.5f + static_cast<float>(id % 7),
                0.085f,
                150,
                id % 40,
                1'600'000'000'000 + id,
                id % 9 == 0,
                std::make_shared<Price>(Price{id * 10, id % 100, 0}),
                {},
                {1, 2, 4, 8, 16}};
      for (int part = 0; part < 4; ++part) {
        // The Cyrillic letters take two bytes each in UTF-8, so the parsers also meet text beyond
        // ASCII.
        item.parts.push_back({part, "Прицел " + number, 0.25f, true});
      }
      catalogue.items.push_back(std::move(item));
      if (id % 500 == 499) {
        written = engine::Json::Write(catalogue);
      }
    }
    return written;
  }();
  return text;
}

// Uses the size of the shared text for reading and writing alike, which puts the rates on one
// scale.
void Done(benchmark::State& state) {
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * Text().size()));
}

void ReadRecords(benchmark::State& state) {
  for (auto _ : state) {
    benchmark::DoNotOptimize(engine::Json::Read<Catalogue>(Text()));
  }
  Done(state);
}
BENCHMARK(ReadRecords)->Unit(benchmark::kMillisecond);

void ReadNodes(benchmark::State& state) {
  for (auto _ : state) {
    benchmark::DoNotOptimize(engine::JsonNode::Parse(Text()));
  }
  Done(state);
}
BENCHMARK(ReadNodes)->Unit(benchmark::kMillisecond);

template <class Tree>
void LibraryTree(benchmark::State& state) {
  for (auto _ : state) {
    benchmark::DoNotOptimize(Tree::parse(Text()));
  }
  Done(state);
}
BENCHMARK_TEMPLATE(LibraryTree, nlohmann::json)->Unit(benchmark::kMillisecond);
// The plain json type sorts its keys, while ordered_json keeps them in the order of the text, so
// the two build different trees.
BENCHMARK_TEMPLATE(LibraryTree, nlohmann::ordered_json)->Unit(benchmark::kMillisecond);

void WriteRecords(benchmark::State& state) {
  // Reading happens once, outside the loop; only the writing is timed.
  const auto catalogue = engine::Json::Read<Catalogue>(Text());
  for (auto _ : state) {
    benchmark::DoNotOptimize(engine::Json::Write(*catalogue));
  }
  Done(state);
}
BENCHMARK(WriteRecords)->Unit(benchmark::kMillisecond);

void LibraryDump(benchmark::State& state) {
  // Keeps the key order of the text, so the dump lists the fields in the order in which they were
  // read.
  const auto tree = nlohmann::ordered_json::parse(Text());
  for (auto _ : state) {
    benchmark::DoNotOptimize(tree.dump());
  }
  Done(state);
}
BENCHMARK(LibraryDump)->Unit(benchmark::kMillisecond);

}  // namespace
