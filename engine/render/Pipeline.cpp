/*
 * Builds one frame: for each camera that has to be drawn, it collects lights, air and draw items
 * into a View and a DrawList and passes them to the current device. Enabled lights and
 * environments put themselves on live lists and take themselves off again; SetLights and SetAir
 * read from there. A hook at the render stage calls DrawFrame, which picks the cameras, draws them
 * in order and then presents the result.
 */
#include "engine/render/Pipeline.h"

#include "engine/core/App.h"
#include "engine/core/Frame.h"
#include "engine/render/Batch.h"
#include "engine/render/Light.h"
#include "engine/render/Live.h"
#include "engine/render/Renderer.h"

namespace engine {

REGISTER(Light)
REGISTER(Environment)

void Light::OnEnabled() {
  LiveOf<Light>().push_back(this);
}
void Light::OnDisabled() {
  std::erase(LiveOf<Light>(), this);
}
void Environment::OnEnabled() {
  LiveOf<Environment>().push_back(this);
}
void Environment::OnDisabled() {
  std::erase(LiveOf<Environment>(), this);
}

namespace {

const FrameHook HOOK(Frame::Stage::Render, Pipeline::DrawFrame);

// Needs view.Eye to be set, since lamps are ranked by their distance from it. If there are more
// than view.Lamps has room for, the furthest are left out.
void SetLights(View& view) {
  view.SunDirection = Vec3(-0.45f, -0.8f, 0.4f).Normalised();
  view.SunShine = Colour(0.64f, 0.59f, 0.50f);
  bool sun = false;
  std::vector<LampLight> lamps;
  for (const Light* light : LiveOf<Light>()) {
    const Colour shine = light->Colour() * light->Intensity();
    if (light->Kind() == LightKind::Point) {
      lamps.push_back({light->Owner().Position(), shine, light->Range()});
    } else if (!sun) {
      sun = true;
      view.SunDirection = light->Owner().Forward();
      // The default shine is multiplied, not replaced, so a white sun of intensity 1 keeps 0.64,
      // 0.59, 0.50. Later lights that aren't points have no effect.
      view.SunShine = view.SunShine * shine;
    }
  }
  const auto nearer = [&view](const LampLight& a, const LampLight& b) {
    return Distance(a.Position, view.Eye.Origin) < Distance(b.Position, view.Eye.Origin);
  };
  std::stable_sort(lamps.begin(), lamps.end(), nearer);
  std::copy_n(lamps.begin(), std::min(lamps.size(), view.Lamps.size()), view.Lamps.begin());
}

void SetAir(View& view) {
  static const auto& clearDay = *new Environment();
  // The environment enabled last wins, and when it goes the one before it is in force again.
  // Without one, the defaults of a fresh Environment apply.
  const Environment& air = LiveOf<Environment>().empty() ? clearDay : *LiveOf<Environment>().back();
  view.SkyTop = air.SkyTop;
  view.SkyHorizon = air.SkyHorizon;
  view.Ground = air.Ground;
  view.AmbientTop = air.AmbientTop;
  view.AmbientBottom = air.AmbientBottom;
  view.FogStart = air.FogStart;
  view.FogEnd = air.FogEnd;
}

}  // namespace

DrawList Pipeline::Gather(const Camera& camera) {
  DrawList list;
  const Vec3 eye = camera.Owner().Position();
  const Vec3 forward = camera.Owner().Forward();
  // By index: a decal asks the game which surfaces take it, and that may bring or hide others.
  for (std::size_t at = 0; at < Renderer::All().size(); ++at) {
    Renderer* renderer = Renderer::All()[at];
    if (!camera.Mask().Has(renderer->Owner().Layer()) || renderer->IsHiddenByLevel()) {
      continue;
    }
    const Box bounds = renderer->WorldBounds();
    // What lies behind the camera may still throw a shadow into the view.
    const bool seen = camera.Sees(bounds);
    // Measured to the near side of a sphere around the box: if its extents are 5 long, it is
    // dropped beyond 65.
    if (!seen && Distance(bounds.Centre, eye) > 60 + bounds.Extents.Length()) {
      continue;
    }
    const std::size_t first = list.Items.size();
    renderer->Draw(camera, list);
    for (std::size_t i = first; i < list.Items.size(); ++i) {
      // Depth along the view direction, taken at the centre of the bounds, so all items that this
      // renderer added share one value.
      list.Items[i].Distance = Dot(bounds.Centre - eye, forward);
      list.Items[i].Seen = seen;
    }
  }
  const auto solid = [](const DrawItem& item) { return !item.Transparent; };
  const auto transparent = std::stable_partition(list.Items.begin(), list.Items.end(), solid);
  // The nearest first, since they hide much of the others.
  std::stable_sort(list.Items.begin(), transparent,
                   [](const DrawItem& a, const DrawItem& b) { return a.Distance < b.Distance; });
  // The furthest first, so that nearer ones blend over what lies behind them.
  std::stable_sort(transparent, list.Items.end(),
                   [](const DrawItem& a, const DrawItem& b) { return a.Distance > b.Distance; });

  std::vector<std::shared_ptr<Batch>> batches;
  for (const std::shared_ptr<Batch>& batch : Batches::All()) {
    if (camera.Mask().Has(batch->Layer) && !batch->Indices.empty()) {
      batches.push_back(batch);
    }
  }
  std::stable_sort(batches.begin(), batches.end(), [](const auto& a, const auto& b) { return a->Order < b->Order; });
  // Batches go after the sorted items, so among them Order decides and distance doesn't. Paint is
  // read before the move, which empties the pointer.
  for (std::shared_ptr<Batch>& batch : batches) {
    DrawItem& item = list.Items.emplace_back();
    item.Paint = batch->Paint.Get();
    item.Triangles = std::move(batch);
    item.Transparent = true;
  }
  return list;
}

void Pipeline::Draw(const Camera& camera) {
  if (!Device::Current().Draws()) {
    return;
  }
  View view;
  view.Eye = camera.CameraToWorld();
  view.Lens = camera.ProjectionMatrix();
  view.Clear = camera.Clears();
  view.Background = camera.Background();
  view.Target = camera.Target() ? camera.Target()->Pixels() : nullptr;
  const Ref<BlurEffect> blur = camera.Get<BlurEffect>();
  view.Blur = blur && blur->Enabled() ? blur->Strength() : 0;
  SetLights(view);
  SetAir(view);
  Device::Current().Draw(view, Gather(camera));
}

void Pipeline::DrawFrame() {
  // Nobody sees a game in the background.
  if (!Device::Current().Draws() || App::IsPaused()) {
    return;
  }
  const std::vector<Ref<Camera>> cameras = Camera::All();
  // Each fills the screen, so nothing is seen of those before the last one that paints its background.
  const auto covers = [](const Ref<Camera>& camera) {
    return !camera->Target() && (camera->Clears() == ClearMode::Sky || camera->Clears() == ClearMode::Colour);
  };
  const auto last = std::find_if(cameras.rbegin(), cameras.rend(), covers);
  // base() lies one past the camera that was found, hence the - 1. If three screen cameras clear
  // to sky, to a colour and not at all, the second is found: the first is skipped, the other two
  // are drawn. If none covers, all are drawn.
  const auto seen = last == cameras.rend() ? cameras.begin() : last.base() - 1;
  for (auto camera = cameras.begin(); camera != cameras.end(); ++camera) {
    if (camera >= seen || (*camera)->Target()) {
      Draw(**camera);
    }
  }
  Device::Current().Present();
}

}  // namespace engine
