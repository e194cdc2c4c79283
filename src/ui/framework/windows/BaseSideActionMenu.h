#pragma once

#include "engine/core/Component.h"

namespace engine {
class PositionTween;
}

namespace GameUI::Additional {

// Slides in from the side with what can be done with one element, and out again at a tap beside it.
class BaseSideActionMenu : public engine::Component {
 public:
  void Show();
  void Hide();
  bool IsShown() const { return _isShown; }

  virtual void OnFullScreenCloseWidgetClicked() { Hide(); }
  virtual void OnCloseBtnClicked() { Hide(); }

 protected:
  void OnCreated() override;
  void OnDisabled() override;

 private:
  void Slide(bool in);

  engine::Ref<engine::PositionTween> _posTween;
  // Catches the taps beside the menu while it is shown.
  engine::Ref<engine::Object> _fullScreenCloseWidget;
  bool _isShown = false;

  COMPONENT(BaseSideActionMenu, engine::Component)
  FIELDS(_posTween, _fullScreenCloseWidget)
  METHODS(OnFullScreenCloseWidgetClicked, OnCloseBtnClicked, Show)
};

}  // namespace GameUI::Additional
