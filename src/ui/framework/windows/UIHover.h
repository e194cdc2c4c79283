#pragma once

#include <string>

#include "engine/core/Component.h"

namespace engine {
class Label;
class LocalisedLabel;
class LocalisedParams;
}  // namespace engine

namespace GameUI {

// A panel that explains what was tapped.
class UIHover : public engine::Component {
 public:
  void Enable();
  void Disable();
  // False when it is seen, or hidden, already.
  bool SetState(bool state);

 protected:
  virtual void OnHoverEnabled() {}
  virtual void OnHoverDisabled() {}

  COMPONENT(UIHover, engine::Component)
  FIELDS()
};

// The game itself doesn't use it.
class UIHoverWithOneLabel : public UIHover {
 public:
  void SetText(const std::string& text);

 private:
  engine::Ref<engine::Label> _label;

  COMPONENT(UIHoverWithOneLabel, UIHover)
  FIELDS(_label)
};

// Tells at which level something opens. The game itself doesn't use it.
class AccesLimiterUIHover : public UIHover {
 public:
  // -1: it isn't available to anybody yet.
  void SetLevel(int lvl);

 private:
  engine::Ref<engine::LocalisedLabel> _locLabel;
  engine::Ref<engine::LocalisedParams> _params;

  COMPONENT(AccesLimiterUIHover, UIHover)
  FIELDS(_locLabel, _params)
};

// Stands on the element that opens a hover by a tap. The next tap elsewhere, or a drag, closes it.
class UIHoverController : public engine::Component {
 public:
  virtual void ShowHover(const engine::Ref<engine::Object>& clickedGo);
  virtual void HideHover(const engine::Ref<engine::Object>& clickedGo);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  // Any click on the screen; the object is none for one on nothing.
  virtual void OnSomeObjectClicked(engine::Ref<engine::Object> go);
  const engine::Ref<UIHover>& Hover() const { return _hover; }

 private:
  void OnDragStarted(engine::Ref<engine::Object> go);

  engine::Ref<UIHover> _hover;

  COMPONENT(UIHoverController, engine::Component)
  FIELDS(_hover)
};

}  // namespace GameUI
