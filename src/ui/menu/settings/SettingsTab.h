#pragma once

#include <functional>

#include "engine/ui/ScrollView.h"
#include "ui/framework/windows/TabView.h"

namespace engine {
class Slider;
}  // namespace engine

namespace GameUI {

namespace Additional {
class ComplexUIToggle;
class UIToggle;
}  // namespace Additional

// A page of the settings. It is shown from its top.
class SettingsTab : public TabView {
 protected:
  using Toggle = engine::Ref<Additional::UIToggle>;
  using Choice = engine::Ref<Additional::ComplexUIToggle>;
  using Slider = engine::Ref<engine::Slider>;
  using Label = engine::Ref<engine::Label>;

  void OnEnabled() override;
  // The handlers hear the player's taps for as long as the tab lives.
  void Listen(const Toggle& toggle, std::function<void(bool)> handler);
  void Listen(const Choice& choice, std::function<void(int)> handler);

 private:
  engine::Ref<engine::ScrollView> _scrollView;

  COMPONENT(SettingsTab, TabView)
  FIELDS(_scrollView)
};

}  // namespace GameUI
