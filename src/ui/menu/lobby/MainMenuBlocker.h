#pragma once

#include <functional>

#include "engine/core/Component.h"

namespace GameUI {

// Takes the taps while the windows are blocked.
class MainMenuBlocker : public engine::Component {
 public:
  const std::function<void()>& ClickOnBlocker() const { return _clickOnBlocker; }
  void SetClickOnBlocker(std::function<void()> action) { _clickOnBlocker = std::move(action); }
  void OnClick();

 private:
  std::function<void()> _clickOnBlocker;

  COMPONENT(MainMenuBlocker, engine::Component)
  FIELDS()
  METHODS(OnClick)
};

}  // namespace GameUI
