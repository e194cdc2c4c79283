/*
 * Draws a panel with one row for each placement that has a limit of its own, and buttons to load
 * an advert, initialize the service or close the panel. The whole panel is laid out anew on every
 * draw, and a button's action runs right where the button is drawn. The cursor is freed while the
 * panel lives and gets its earlier state back at the end.
 */
#include "platform/ads/AdsDebugShow.h"

#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/services/Adverts.h"
#include "engine/text/Format.h"
#include "engine/ui/DebugGui.h"
#include "platform/ads/ADSManager.h"
#include "platform/ads/ADSOrvel.h"

using engine::App;
using engine::DebugGui;
using Vexil::ADS::ADSOrvel;

REGISTER(AdsDebugShow)

void AdsDebugShow::OnStarted() {
  // Must be read before the cursor is freed, or OnDestroyed would restore the wrong state.
  _wasCursorLocked = App::CursorLocked();
  App::SetCursorLocked(false);
}

void AdsDebugShow::OnDestroyed() {
  App::SetCursorLocked(_wasCursorLocked);
}

void AdsDebugShow::OnDebugGui() {
  // Repeated on each draw, so that a lock set elsewhere in the meantime doesn't keep the buttons
  // out of reach.
  App::SetCursorLocked(false);
  // Laid out as on a screen of 1280 x 720, so that the long lines fit every screen.
  const float scale =
      std::min(static_cast<float>(App::ScreenWidth()) / 1280, static_cast<float>(App::ScreenHeight()) / 720);
  const engine::GuiLook look(scale, engine::Colour::White());
  // From here on sizes are in scaled units: a screen of 2560 x 1440 has scale 2 and measures 1280
  // x 720, which makes a button 36 high.
  const float width = static_cast<float>(App::ScreenWidth()) / scale;
  const float height = static_cast<float>(App::ScreenHeight()) / scale;
  const float buttonHeight = height / 20;  // there are twelve rows
  const engine::GuiStyle style{.FontSize = 16};
  const engine::GuiStyle bgStyle{.HasBox = true};
  engine::Adverts& adverts = engine::Adverts::Instance();

  DebugGui::BeginArea({100, buttonHeight, width - 200, height - 50});
  DebugGui::BeginVertical(bgStyle);
  for (const auto& source : ADSManager::Instance().AllSources()) {
    for (const auto& [type, limit] : source->ZoneLimit()) {
      const std::string id = ADSOrvel::PlacementID(type);
      DebugGui::Space(3);
      DebugGui::BeginHorizontal(bgStyle);
      DebugGui::Label(Format("{0} => {1} PlacementID = {2} State={3} IsReady = {4} HaveAds = {5}\n", type, limit, id,
                             adverts.State(id), adverts.IsReady(id), source->HaveAds(type)),
                      style);
      if (DebugGui::Button("Load", 0, buttonHeight)) {
        engine::Log::Info("Load = " + id);
        adverts.Load(id);
      }
      DebugGui::EndHorizontal();
    }
  }
  DebugGui::Space(5);
  if (DebugGui::Button("ADS Initialize", 0, buttonHeight)) {
    engine::Log::Info("Ads initialize");
    ADSOrvel::Initialize();
  }
  DebugGui::Space(5);
  if (DebugGui::Button("Close", 125, buttonHeight)) {
    // Takes away the owner of this component, and the component with it; OnDestroyed then gives
    // the cursor back.
    engine::Destroy(engine::Ref<engine::Object>(Owner()));
  }
  DebugGui::EndVertical();
  DebugGui::EndArea();
}
