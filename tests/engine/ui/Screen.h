#pragma once

#include "engine/render/Camera.h"
#include "engine/ui/EventCamera.h"
#include "engine/ui/Panel.h"
#include "engine/ui/UI.h"
#include "engine/ui/UIRoot.h"
#include "tests/support/Support.h"

namespace test {

// A screen of 1280 x 720 pixels and as many units, with a panel for all of it and a finger.
class ScreenTest : public EngineTest {
 protected:
  ScreenTest() {
    using namespace engine;
    App::SetScreen(1280, 720);
    const Ref<Object> root = Object::Create("UI Root");
    Root = root->Add<UIRoot>();
    const Ref<Object> eye = Object::CreateChild(root, "Camera");
    const Ref<Camera> camera = eye->Add<Camera>();
    camera->SetOrthographic(true);
    camera->SetOrthographicSize(1);
    camera->SetRange(-10, 10);
    Events = eye->Add<EventCamera>();
    Screen = Object::CreateChild(root, "Screen")->Add<Panel>();
  }

  template <class T>
  engine::Ref<T> Add(const std::string& name, float x, float y, int width, int height) {
    const engine::Ref<T> widget = engine::UI::AddWidget<T>(engine::Ref<engine::Object>(Screen->Owner()), name);
    widget->SetSize(width, height);
    widget->Owner().SetLocalPosition({x, y, 0});
    return widget;
  }

  // Units around the middle of the screen as its pixels.
  static engine::Vec2 Pixel(float x, float y) { return {640 + x, 360 + y}; }

  engine::Ref<engine::UIRoot> Root;
  engine::Ref<engine::EventCamera> Events;
  engine::Ref<engine::Panel> Screen;
};

}  // namespace test
