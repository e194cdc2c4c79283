/*
 * Keeps the enabled event cameras in a list and one chosen as current beside it; the static
 * methods share both. Components enter the list when enabled and leave it when disabled. FromTop
 * filters and sorts a copy at each call, and Topmost takes the first of that, while Current
 * doesn't look at depth at all.
 */
#include "engine/ui/EventCamera.h"

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/DebugGui.h"
#include "engine/ui/Touch.h"

namespace engine {

REGISTER(EventCamera)

namespace {
std::vector<Ref<EventCamera>> cameras;
Ref<EventCamera> currentCamera;
}  // namespace

std::vector<Ref<EventCamera>> EventCamera::FromTop() {
  std::vector<Ref<EventCamera>> result;
  for (const Ref<EventCamera>& camera : cameras) {
    const Ref<engine::Camera> seen = camera ? camera->Camera() : nullptr;
    if (seen && seen->ActiveAndEnabled()) {
      result.push_back(camera);
    }
  }
  // Greater depth comes first, and equal depths keep the order of enabling. Camera() needs no
  // check here, since the loop let in only entries that have one.
  std::stable_sort(result.begin(), result.end(), [](const Ref<EventCamera>& a, const Ref<EventCamera>& b) {
    return a->Camera()->Depth() > b->Camera()->Depth();
  });
  return result;
}

Ref<EventCamera> EventCamera::Topmost() {
  const std::vector<Ref<EventCamera>> all = FromTop();
  return all.empty() ? nullptr : all.front();
}

Ref<EventCamera> EventCamera::Current() {
  if (!currentCamera) {
    // Empty references go first, so that front() is a camera.
    std::erase_if(cameras, [](const Ref<EventCamera>& camera) { return !camera; });
    return cameras.empty() ? nullptr : cameras.front();
  }
  return currentCamera;
}

void EventCamera::SetCurrent(const Ref<EventCamera>& camera) {
  currentCamera = camera;
}

Ref<engine::Camera> EventCamera::Camera() const {
  return Get<engine::Camera>();
}

void EventCamera::OnEnabled() {
  Component::OnEnabled();
  cameras.emplace_back(this);
}

void EventCamera::OnDisabled() {
  std::erase_if(cameras, [this](const Ref<EventCamera>& camera) { return !camera || camera == this; });
  Component::OnDisabled();
}

void EventCamera::OnDebugGui() {
  if (_debug) {
    const Ref<Object> object = Touches::ObjectAt(Input::PointerPosition());
    DebugGui::Box(object ? object->ScenePath() : "nothing");
  }
}

}  // namespace engine
