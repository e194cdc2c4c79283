// The engine's core beside the plain C++ that it stands for.
#include <benchmark/benchmark.h>

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"

namespace {

using namespace engine;

constexpr int COMPONENTS = 10'000;

class Counter : public Component {
 public:
  long Count = 0;
  Routine Wait() {
    for (;;) {
      co_await Seconds(1000);
    }
  }

 protected:
  void OnFrame() override { ++Count; }

  COMPONENT(Counter, Component)
  FIELDS()
};
REGISTER(Counter)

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

struct Plain {
  virtual ~Plain() = default;
  virtual void OnFrame() { ++Count; }
  long Count = 0;
};

void FrameOfComponents(benchmark::State& state) {
  Scene::Close(Scene::Active());
  for (int i = 0; i < COMPONENTS; ++i) {
    Object::Create("x")->Add<Counter>();
  }
  for (auto _ : state) {
    Time::Test::RunFrame(0.02f, 0);
  }
  Scene::Close(Scene::Active());
  Time::Test::RunFrame();
}
BENCHMARK(FrameOfComponents);

void PlainVirtualCalls(benchmark::State& state) {
  std::vector<std::unique_ptr<Plain>> objects;
  for (int i = 0; i < COMPONENTS; ++i) {
    // As far apart in memory as those of the engine.
    objects.push_back(std::make_unique<Plain>());
    benchmark::DoNotOptimize(new char[400]);
  }
  for (auto _ : state) {
    for (const auto& object : objects) {
      object->OnFrame();
    }
    benchmark::ClobberMemory();
  }
}
BENCHMARK(PlainVirtualCalls);

void WaitingRoutines(benchmark::State& state) {
  const Ref<Idle> host = Object::Create("x")->Add<Idle>();
  for (int i = 0; i < COMPONENTS; ++i) {
    host->StartRoutine(host->Wait());
  }
  for (auto _ : state) {
    Time::Test::RunFrame(0.0001f, 0);
  }
  DestroyNow(&host->Owner());
  Time::Test::RunFrame();
}
BENCHMARK(WaitingRoutines);

void PlainWaits(benchmark::State& state) {
  struct Wait {
    double Due;
    std::function<void()> Then;
  };
  std::vector<std::unique_ptr<Wait>> waits;
  for (int i = 0; i < COMPONENTS; ++i) {
    waits.push_back(std::make_unique<Wait>(Wait{1000, [] {}}));
    benchmark::DoNotOptimize(new char[400]);
  }
  double now = 0;
  for (auto _ : state) {
    now += 0.0001;
    for (const auto& wait : waits) {
      if (now >= wait->Due) {
        wait->Then();
      }
    }
    benchmark::ClobberMemory();
  }
}
BENCHMARK(PlainWaits);

struct Listener : EventTarget {
  int Sum = 0;
  void Hear(int value) { Sum += value; }
};

void EventWithTenHandlers(benchmark::State& state) {
  Event<int> event;
  std::vector<std::unique_ptr<Listener>> listeners;
  for (int i = 0; i < 10; ++i) {
    event.Add(listeners.emplace_back(std::make_unique<Listener>()).get(), &Listener::Hear);
  }
  for (auto _ : state) {
    event(1);
    benchmark::ClobberMemory();
  }
}
BENCHMARK(EventWithTenHandlers);

void PlainFunctions(benchmark::State& state) {
  std::vector<std::function<void(int)>> functions;
  std::vector<std::unique_ptr<Listener>> listeners;
  for (int i = 0; i < 10; ++i) {
    Listener* listener = listeners.emplace_back(std::make_unique<Listener>()).get();
    functions.emplace_back([listener](int value) { listener->Hear(value); });
  }
  for (auto _ : state) {
    for (const auto& function : functions) {
      function(1);
    }
    benchmark::ClobberMemory();
  }
}
BENCHMARK(PlainFunctions);

}  // namespace
