// The engine's core beside the plain C++ that it stands for.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <functional>
#include <limits>
#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"

namespace {

using namespace engine;

constexpr int COUNT = 10'000;

// Runs the engine's way and the plain one in turns, since the speed of a shared machine changes all the time, and
// compares the best run of each.
template <class Engine, class Plain>
void Compare(benchmark::State& state, Engine&& engine, Plain&& plain, int batch = 1) {
  // Gives the seconds of one run, averaged over the batch, so that reading the clock weighs little
  // on short runs. ClobberMemory makes the compiler finish its writes to memory after each run, or
  // it could merge the increments of several runs.
  const auto measure = [batch](auto& run) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < batch; ++i) {
      run();
      benchmark::ClobberMemory();
    }
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / batch;
  };
  // Infinity loses to the first real time, so the first round needs no special case.
  double ours = std::numeric_limits<double>::infinity();
  double bare = ours;
  for (auto _ : state) {
    const double now = measure(engine);
    ours = std::min(ours, now);
    bare = std::min(bare, measure(plain));
    // Only the engine's time goes to the benchmark library, and for the whole batch: 2 us a run
    // with a batch of 1000 is reported as 2 ms. The counters below are per run. It takes effect
    // only with UseManualTime at the registration.
    state.SetIterationTime(now * batch);
  }
  state.counters["best ns"] = ours * 1e9;
  state.counters["plain ns"] = bare * 1e9;
  // 2 means that the engine takes twice as long as the plain code.
  state.counters["ratio"] = ours / bare;
}

// As far apart in memory as the engine's objects are.
template <class T>
class Scattered {
 public:
  template <class... Arguments>
  T& Add(Arguments&&... arguments) {
    // The gaps are kept as long as the items; freed at once, their memory could be handed to the
    // next item.
    _gaps.push_back(std::make_unique<char[]>(350));
    // Each item has its own allocation, so the returned reference stays valid when the vector
    // grows.
    return *_items.emplace_back(std::make_unique<T>(std::forward<Arguments>(arguments)...));
  }
  auto begin() const { return _items.begin(); }
  auto end() const { return _items.end(); }

 private:
  std::vector<std::unique_ptr<T>> _items;
  std::vector<std::unique_ptr<char[]>> _gaps;
};

// ---- components

class Counter : public Component {
 public:
  long Count = 0;

 protected:
  void OnFrame() override { ++Count; }

  COMPONENT(Counter, Component)
  FIELDS()
};
REGISTER(Counter)

struct Plain {
  virtual ~Plain() = default;
  // Else the compiler guesses the class, and no virtual call is left.
  [[gnu::noinline]] virtual void OnFrame() { ++Count; }
  long Count = 0;
};

void FrameOfComponents(benchmark::State& state) {
  Scattered<Plain> objects;
  for (int i = 0; i < COUNT; ++i) {
    Object::Create("x")->Add<Counter>();
    objects.Add();
  }
  Compare(
      state, [] { Time::Test::RunFrame(0.02f, 0); },
      [&] {
        for (const auto& object : objects) {
          object->OnFrame();
        }
      });
  // Otherwise the 10,000 counters would stay and weigh on the frames of later benchmarks.
  Scene::Close(Scene::Active());
  Time::Test::RunFrame();
}
BENCHMARK(FrameOfComponents)->UseManualTime();

// ---- routines

class Idle : public Component {
 public:
  Routine Wait() {
    for (;;) {
      co_await Seconds(1000);
    }
  }
  COMPONENT(Idle, Component)
  FIELDS()
};
REGISTER(Idle)

struct PlainWait {
  double Due;
  std::function<void()> Then;
};

void WaitingRoutines(benchmark::State& state) {
  const Ref<Idle> host = Object::Create("x")->Add<Idle>();
  Scattered<PlainWait> waits;
  for (int i = 0; i < COUNT; ++i) {
    host->StartRoutine(host->Wait());
    // Due after 1000 seconds, as in Idle. Frames of 0.0001 s need ten million rounds to get there,
    // so this measures the cost of waiting, not of resuming.
    waits.Add(PlainWait{1000, [] {}});
  }
  double now = 0;
  Compare(
      state, [] { Time::Test::RunFrame(0.0001f, 0); },
      [&] {
        now += 0.0001;
        for (const auto& wait : waits) {
          if (now >= wait->Due) {
            wait->Then();
          }
        }
      });
  DestroyNow(&host->Owner());
  Time::Test::RunFrame();
}
BENCHMARK(WaitingRoutines)->UseManualTime();

// ---- events

struct Listener : EventTarget {
  int Sum = 0;
  void Hear(int value) { Sum += value; }
};

void EventWithTenHandlers(benchmark::State& state) {
  Event<int> event;
  std::vector<std::function<void(int)>> functions;
  std::vector<std::unique_ptr<Listener>> listeners;
  for (int i = 0; i < 10; ++i) {
    // The event and the plain function both keep this pointer. It holds while the vector grows,
    // since the vector moves the unique_ptr and not the listener.
    Listener* listener = listeners.emplace_back(std::make_unique<Listener>()).get();
    event.Add(listener, &Listener::Hear);
    functions.emplace_back([listener](int value) { listener->Hear(value); });
  }
  // Ten short calls are too brief to time alone, hence the batch of 1000.
  Compare(
      state, [&] { event(1); },
      [&] {
        for (const auto& function : functions) {
          function(1);
        }
      },
      1000);
}
BENCHMARK(EventWithTenHandlers)->UseManualTime();

}  // namespace
