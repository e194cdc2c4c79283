/*
 * Builds rows of widgets below a UI root and times four things: filling a list and drawing it
 * first, scrolling it, measuring its bounds, and drawing again after some changes. A Stage holds
 * the objects of one benchmark and destroys them at its end. Where something is drawn, places are
 * set first and Panel::DrawAll follows; CountCalls then adds up the draw calls of the panels.
 */
#include <benchmark/benchmark.h>

#include "engine/core/App.h"
#include "engine/ui/Look.h"
#include "engine/ui/Panel.h"
#include "engine/ui/UI.h"
#include "engine/ui/UIRoot.h"

// What a frame of widgets costs without the graphics card: layout, and the triangles that cameras draw.
namespace engine {

namespace {

constexpr int ROWS = 500;

class Stage {
 public:
  // The size is set first, so whatever the root and the panel read of the screen is already
  // 1920x1080.
  Stage() {
    App::SetScreen(1920, 1080);
    _root = Object::Create("UI Root");
    _root->Add<UIRoot>();
    Screen = Object::CreateChild(_root, "Screen");
    Screen->Add<Panel>();
  }
  // CountCalls goes over Panel::All(), not over this stage's own panel: one that outlived its
  // stage would be counted in the next benchmark.
  ~Stage() { DestroyNow(_root); }

  // A row as lists have them: a box, a picture and two texts.
  static Ref<Object> AddRow(const Ref<Object>& parent) {
    // SetScore finds its text by the name "Score", and ChangeSome the picture by "Icon", so these
    // names must stay in step with them.
    const Ref<Object> row(Look::Box(parent, "Row", {0, 0, 400, 40}, Theme::SUB_PANEL)->Owner());
    Look::Icon(row, "Icon", {-195, -15, 30, 30}, "Star");
    Look::Text(row, "Name", {-150, -20, 200, 40}, "Player name");
    Look::Text(row, "Score", {60, -20, 130, 40}, "0", Theme::TEXT_SIZE, WidgetPivot::Right);
    return row;
  }
  static void SetScore(const Ref<Object>& row, int score) {
    row->Child("Score")->Get<Label>()->SetText(std::to_string(score));
  }
  static void CountCalls(benchmark::State& state) {
    std::size_t calls = 0;
    for (const Panel* panel : Panel::All()) {
      calls += panel->DrawCalls().size();
    }
    state.counters["draw calls"] = static_cast<double>(calls);
  }

  Ref<Object> Screen;

 private:
  Ref<Object> _root;
};

// A list of 500 rows is made from its first one, filled, laid out and drawn for the first time.
void FillList(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    {
      // The block ends before the clock runs again, so destroying the stage isn't timed either.
      Stage stage;
      const Ref<ScrollView> view = Look::List(stage.Screen, "List", {-220, -300, 440, 600});
      const Ref<Object> content = view->Owner().Child("Content");
      const Ref<TableLayout> table = content->Add<TableLayout>();
      const Ref<Object> first = Stage::AddRow(content);
      state.ResumeTiming();
      // From 1, since the first row is there already: 499 copies make 500 rows.
      for (int i = 1; i < ROWS; ++i) {
        Stage::SetScore(UI::AddChild(content, first), i);
      }
      table->Reposition();
      view->ResetPosition();
      Panel::DrawAll();
      state.PauseTiming();
      Stage::CountCalls(state);
    }
    // The library stops the clock itself when the loop ends, and expects it to be running then.
    state.ResumeTiming();
  }
}
BENCHMARK(FillList)->Unit(benchmark::kMillisecond);

void ScrollList(benchmark::State& state) {
  Stage stage;
  const Ref<ScrollView> view = Look::List(stage.Screen, "List", {-220, -300, 440, 600});
  const Ref<Object> content = view->Owner().Child("Content");
  for (int i = 0; i < ROWS; ++i) {
    Stage::AddRow(content);
  }
  content->Add<TableLayout>()->Reposition();
  view->ResetPosition();
  float way = 7;
  for (auto _ : state) {
    view->ScrollBy({0, way, 0});
    // Turns round at an end: when the view had to be brought back, 7 becomes -7, so there is
    // something to scroll however many rounds are run.
    way = view->RestrictWithinBounds(true) ? -way : way;
    Panel::DrawAll();
  }
  Stage::CountCalls(state);
}
BENCHMARK(ScrollList)->Unit(benchmark::kMicrosecond);

void Measure(benchmark::State& state) {
  Stage stage;
  const Ref<Object> content = Object::CreateChild(stage.Screen, "Content");
  for (int i = 0; i < ROWS; ++i) {
    Stage::AddRow(content);
  }
  for (auto _ : state) {
    benchmark::DoNotOptimize(UI::RelativeBounds(content));
  }
}
BENCHMARK(Measure)->Unit(benchmark::kMicrosecond);

// 2,000 widgets are seen, and so many of them change in each frame: a text and a place in turn.
void ChangeSome(benchmark::State& state) {
  Stage stage;
  std::vector<Ref<Object>> rows;
  for (int i = 0; i < ROWS; ++i) {
    rows.push_back(Stage::AddRow(stage.Screen));
    rows.back()->SetLocalPosition({static_cast<float>(i % 5 - 2) * 200, static_cast<float>(i / 5 - 50) * 7, 0});
  }
  // The first drawing of all rows stays out of the loop. With 0 changes, the loop then shows what
  // a frame costs in which nothing moves.
  Panel::DrawAll();
  const std::size_t changes = static_cast<std::size_t>(state.range(0));
  int frame = 0;
  for (auto _ : state) {
    ++frame;
    for (std::size_t i = 0; i < changes; ++i) {
      // 37 and 500 have no common factor, so the first 500 changes of a frame fall on different
      // rows, well apart: in frame 1 on rows 1, 38, 75. Each frame moves the pattern on by one
      // row.
      const Ref<Object>& row = rows[(i * 37 + static_cast<std::size_t>(frame)) % rows.size()];
      if (i % 2 == 0) {
        Stage::SetScore(row, frame);
      } else {
        const Ref<Object> icon = row->Child("Icon");
        icon->SetLocalPosition({-180, static_cast<float>(frame % 5), 0});
      }
    }
    Panel::DrawAll();
  }
  Stage::CountCalls(state);
}
BENCHMARK(ChangeSome)->Arg(0)->Arg(10)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace engine
