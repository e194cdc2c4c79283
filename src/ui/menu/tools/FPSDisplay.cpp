/*
 * Measures frame time, heap use and ping, and draws them as an overlay. The frame methods and
 * AddPing turn the numbers into texts, and OnDebugGui only draws these, so drawing doesn't alter a
 * measurement. The statistics for the second row are gathered only while they are asked for, and
 * begin anew when that setting is set or the overlay is disabled.
 */
#include "ui/menu/tools/FPSDisplay.h"

#include <algorithm>

#include "engine/core/App.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "ui/menu/tools/GUISkinManager.h"

REGISTER(FPSDisplay)

using engine::App;
using engine::DebugGui;

namespace {
// Texts that are dear to make are kept for so long.
constexpr int FRAMES_BETWEEN_MEMORY_LINES = 25;
// With 4, the text is first made at the fifth ping, when all five places are filled, and then at
// every fourth.
constexpr std::size_t PINGS_BETWEEN_LINES = 4;
}  // namespace

void FPSDisplay::InitializeSingleton() {
  ComponentSingleton::InitializeSingleton();
  _strStatic =
      Format("VRAM: {0:0000} RAM:{1} DT: {2}", App::GraphicsMemoryMb(), App::SystemMemoryMb(), App::GraphicsName());
  Disable();
}

void FPSDisplay::SetNeedToCalculateAdditionalFPSData(bool need) {
  _needToCalculateAdditionalFPSData = need;
  Reset();
}

void FPSDisplay::Reset() {
  _statistics = {};
  _strFPSAdditionalInfo.clear();
  // Makes OnFrame take the next frame as it is, as a new start for the smoothing.
  _deltaTime = 0;
}

void FPSDisplay::AddPing(int ping) {
  std::shift_left(_pings.begin(), _pings.end(), 1);
  _pings.back() = ping;
  if (++_pingCounter > PINGS_BETWEEN_LINES) {
    _pingCounter = 1;
    _strPing = Format("Ping: {0} {1} {2} {3} {4}", _pings[0], _pings[1], _pings[2], _pings[3], _pings[4]);
  }
}

void FPSDisplay::OnFrame() {
  const float frame = engine::Time::UnscaledFrame();
  // Smoothing from 0 would begin with ten times the true rate.
  _deltaTime = _deltaTime == 0 ? frame : std::lerp(_deltaTime, frame, 0.1f);
  if (_deltaTime == 0) {
    return;
  }
  _strFps = Format("{0:0.0} ms ({1:0.} fps)", _deltaTime * 1000, 1 / _deltaTime);
  if (_needToCalculateAdditionalFPSData) {
    // Takes the smoothed rate, so one slow frame counts for less: after a steady 10 ms, a frame of
    // 110 ms gives 20 ms, which enters as 50 fps and not as 9.
    _statistics.Add(1 / _deltaTime);
    _strFPSAdditionalInfo = _statistics.ToText();
  }
}

void FPSDisplay::OnAfterFrame() {
  if (++_shownFrames > FRAMES_BETWEEN_MEMORY_LINES) {
    _shownFrames = 1;
    _strGCMemory = Format("GC: {0}", App::HeapBytes() / (1024 * 1024));
  }
}

void FPSDisplay::OnDebugGui() {
  const engine::GuiStyle text{.FontSize = App::ScreenHeight() / 40};
  const engine::GuiStyle& box = GUISkinManager::DebugSkin().Box;
  DebugGui::BeginHorizontal(box);
  for (const std::string& part : FirstRow()) {
    DebugGui::Label(part, text);
    DebugGui::Space(3);
  }
  DebugGui::EndHorizontal();
  if (_needToCalculateAdditionalFPSData) {
    DebugGui::BeginHorizontal(box);
    DebugGui::Label(_strFPSAdditionalInfo, text);
    DebugGui::EndHorizontal();
  }
}

void FPSDisplay::Statistics::Add(float fps) {
  _totalFps += fps;
  _minFps = std::min(_minFps, fps);
  // Grows by one with each frame up to MOST_FRAMES; from then on the index wraps round and the
  // newest rate replaces the oldest.
  _lastFrames.resize(std::min(_framesCount + 1, MOST_FRAMES));
  _lastFrames[_framesCount % MOST_FRAMES] = fps;
  // Happens every 121 frames, and until the first time the low rates show 0. A copy is sorted,
  // because the ring has to keep its order. With 121 rates the places read are 0, 1 and 6.
  if (++_framesCount % (FRAMES_TO_SKIP_BEFORE_UPDATE_LOW_FPS + 1) == 0) {
    std::vector<float> sorted = _lastFrames;
    std::ranges::sort(sorted);
    _lowFps = {sorted[sorted.size() / 1000], sorted[sorted.size() / 100], sorted[sorted.size() / 20]};
  }
}

std::string FPSDisplay::Statistics::ToText() const {
  // Needs an Add before it, as the mean divides by the count; OnFrame keeps to that order.
  return Format("({0:0.} ave fps) ({1:0.} min fps) ({2:0.0} 0.1% low fps) ({3:0.0} 1% low fps) ({4:0.0} 5% low fps)",
                _totalFps / static_cast<double>(_framesCount), _minFps, _lowFps[0], _lowFps[1], _lowFps[2]);
}
