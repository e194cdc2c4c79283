/*
 * Picks one level of detail for each enabled group in every frame and hides the renderers of the
 * others. Enabling puts a group into the live list that the frame hook walks, and disabling takes
 * it out and unhides its renderers. Choose compares the object's size with the height of the view,
 * and Apply carries the result out and remembers it.
 */
#include "engine/render/LodGroup.h"

#include "engine/core/Frame.h"
#include "engine/math/Scalars.h"
#include "engine/render/Camera.h"
#include "engine/render/Live.h"

namespace engine {

REGISTER(LodGroup)

namespace {

const FrameHook HOOK(Frame::Stage::Effects, [] {
  for (LodGroup* group : LiveOf<LodGroup>()) {
    group->Choose();
  }
});

}  // namespace

void LodGroup::OnEnabled() {
  LiveOf<LodGroup>().push_back(this);
  Apply(_forced >= 0 ? _forced : _current);
}

void LodGroup::OnDisabled() {
  std::erase(LiveOf<LodGroup>(), this);
  for (const LodLevel& level : _levels) {
    for (const Ref<Renderer>& renderer : level.Renderers) {
      if (renderer) {
        renderer->SetHiddenByLevel(false);
      }
    }
  }
}

void LodGroup::SetLevels(std::vector<LodLevel> levels) {
  const bool live = ActiveAndEnabled();
  if (live) {
    // Must run while the old levels are still held, or renderers that are only in those would stay
    // hidden for good.
    OnDisabled();
  }
  _levels = std::move(levels);
  _current = 0;
  if (live) {
    OnEnabled();
  }
}

void LodGroup::ForceLevel(int level) {
  // Without levels the upper bound is -1, so nothing is forced.
  _forced = std::min(level, LevelCount() - 1);
  if (ActiveAndEnabled()) {
    Choose();
  }
}

void LodGroup::Choose() {
  const Ref<Camera> camera = Camera::Main();
  if (_forced >= 0) {
    return Apply(_forced);
  }
  if (!camera || _levels.empty()) {
    return;
  }
  // The size is taken from the finest level, even while a coarser one shows.
  bool found = false;
  Box bounds;
  for (const Ref<Renderer>& renderer : _levels.front().Renderers) {
    if (renderer && renderer->ActiveAndEnabled()) {
      const Box box = renderer->WorldBounds();
      found ? bounds.Grow(box) : void(bounds = box);
      found = true;
    }
  }
  if (!found) {
    return;
  }
  const float size = 2 * std::max({bounds.Extents.x, bounds.Extents.y, bounds.Extents.z});
  // The near distance as lower bound keeps the view height above zero when the camera stands in
  // the object's centre.
  const float distance = std::max(Distance(bounds.Centre, camera->Owner().Position()), camera->Near());
  const float viewHeight = camera->Orthographic() ? 2 * camera->OrthographicSize()
                                                  : 2 * distance * std::tan(camera->FieldOfView() * RADIANS / 2);
  // With a size of 2, a distance of 10 and a field of view of 60 degrees, the view is 11.5 high
  // and the share 0.17. Heights of 0.5 and 0.1 then give level 1; at distance 20 the share is
  // 0.09, which passes both and gives -1.
  int level = 0;
  while (level < LevelCount() && size / viewHeight < _levels[static_cast<std::size_t>(level)].ScreenHeight) {
    ++level;
  }
  Apply(level < LevelCount() ? level : -1);
}

void LodGroup::Apply(int level) {
  _current = level;
  const auto hide = [](const LodLevel& of, bool hidden) {
    for (const Ref<Renderer>& renderer : of.Renderers) {
      if (renderer) {
        renderer->SetHiddenByLevel(hidden);
      }
    }
  };
  for (const LodLevel& each : _levels) {
    hide(each, true);
  }
  // Last, since a renderer may serve several levels.
  if (level >= 0 && level < LevelCount()) {
    hide(_levels[static_cast<std::size_t>(level)], false);
  }
}

}  // namespace engine
