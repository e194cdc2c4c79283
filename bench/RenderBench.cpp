#include <benchmark/benchmark.h>

#include "client/Setup.h"
#include "engine/core/App.h"
#include "engine/core/Frame.h"
#include "engine/render/Camera.h"
#include "engine/render/Pipeline.h"
#include "engine/render/Screen.h"
#include "engine/scenes/Scenes.h"

// What a frame of a map costs. Without a graphics card the processor draws the pixels too: then the whole process
// counts.
namespace engine {

namespace {

// As a player sees the map who stands at one end of it.
class MapView {
 public:
  explicit MapView(int quality) {
    client::SetUp();
    App::SetQualityLevel(quality);
    Screen::Open(Screen::Kind::Offscreen, 1280, 720, "");
    Scenes::Load("Port");
    Frame::Run();
    Eyes = Object::Create("Eyes")->Add<Camera>();
    Eyes->Owner().SetPosition({4, 1.7f, -30});
    Frame::Run();
  }
  ~MapView() { Screen::Close(); }

  Ref<Camera> Eyes;
};

void DrawMap(benchmark::State& state) {
  const MapView view(static_cast<int>(state.range(0)));
  for (auto _ : state) {
    Pipeline::DrawFrame();
    Screen::Capture();  // waits until all is drawn
  }
  state.counters["draw calls"] = static_cast<double>(Pipeline::Gather(*view.Eyes).Items.size());
}
BENCHMARK(DrawMap)->DenseRange(0, 2)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

// The part that is left when a graphics card does the rest.
void GatherMap(benchmark::State& state) {
  const MapView view(2);
  for (auto _ : state) {
    benchmark::DoNotOptimize(Pipeline::Gather(*view.Eyes));
  }
}
BENCHMARK(GatherMap)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace engine
