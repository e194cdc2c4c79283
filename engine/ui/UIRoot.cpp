/*
 * Scales the root object so that the screen has a chosen height in UI units, and lists the enabled
 * roots. ActiveHeight is the source of the other measures and of Fit, which runs on creation, on
 * enabling and when the screen changes.
 */
#include "engine/ui/UIRoot.h"

#include "engine/core/App.h"
#include "engine/ui/Panel.h"

namespace engine {

REGISTER(UIRoot)

namespace {

std::vector<Ref<UIRoot>>& Roots() {
  static std::vector<Ref<UIRoot>> roots;
  return roots;
}

}  // namespace

const std::vector<Ref<UIRoot>>& UIRoot::List() {
  return Roots();
}

int UIRoot::ActiveHeight() const {
  const float aspect = static_cast<float>(App::ScreenWidth()) / static_cast<float>(std::max(1, App::ScreenHeight()));
  // The height at which the minimum width still fits: 1280 on a 1024 by 768 screen needs 960. The
  // 0.01 keeps a rounding error from adding a unit.
  const int forWidth = static_cast<int>(std::ceil(static_cast<float>(_minimumWidth) / std::max(aspect, 0.1f) - 0.01f));
  return std::max({_manualHeight, forWidth, 2});
}

float UIRoot::ActiveWidth() const {
  return static_cast<float>(ActiveHeight()) * static_cast<float>(App::ScreenWidth()) /
         static_cast<float>(std::max(1, App::ScreenHeight()));
}

Rectangle UIRoot::ScreenRect() const {
  const float width = ActiveWidth();
  const float height = static_cast<float>(ActiveHeight());
  return {-width / 2, -height / 2, width, height};
}

float UIRoot::PixelSize() const {
  return static_cast<float>(ActiveHeight()) / static_cast<float>(std::max(1, App::ScreenHeight()));
}

void UIRoot::Fit() {
  const float scale = 2 / static_cast<float>(ActiveHeight());
  Owner().SetLocalScale({scale, scale, scale});
}

void UIRoot::OnCreated() {
  Component::OnCreated();
  Fit();
}

void UIRoot::OnEnabled() {
  Component::OnEnabled();
  Fit();
  Roots().emplace_back(this);
  // Removed before it is added, so that it is never registered twice.
  App::OnScreenChanged().Remove(this, &UIRoot::OnScreenChanged);
  App::OnScreenChanged().Add(this, &UIRoot::OnScreenChanged);
}

void UIRoot::OnDisabled() {
  std::erase_if(Roots(), [this](const Ref<UIRoot>& root) { return !root || root == this; });
  App::OnScreenChanged().Remove(this, &UIRoot::OnScreenChanged);
  Component::OnDisabled();
}

void UIRoot::OnScreenChanged() {
  Fit();
  // Goes over a copy, as a panel may change the list meanwhile; the new scale is already set.
  for (Panel* panel : std::vector<Panel*>(Panel::All())) {
    panel->ScreenChanged();
  }
}

}  // namespace engine
