#pragma once

#include <vector>

#include "engine/reflect/CallList.h"

namespace engine {
class Button;
}

namespace GameUI::Additional {

// A button that is on or off.
class UIToggle : public engine::Component {
 public:
  engine::Event<const engine::Ref<UIToggle>&, bool> OnStateToggled;

  bool State() const { return _defaultState; }
  // Shows it; nobody is told.
  void SetState(bool state);
  virtual void Toggle();
  virtual void OnBtnClicked();
  // Run after each click.
  engine::CallList& OnClickedHandlers() { return _onClickedHandlers; }

 protected:
  void OnAuthoring() override;

 private:
  engine::Ref<engine::Object> _onObj;
  engine::Ref<engine::Object> _offObj;
  engine::Ref<engine::Button> _btn;
  bool _disableBtnColliderOnActive = false;  // it can't be switched off by hand
  bool _defaultState = false;
  engine::CallList _onClickedHandlers;

  COMPONENT(UIToggle, engine::Component)
  FIELDS(_onObj, _offObj, _btn, _disableBtnColliderOnActive, _defaultState, _onClickedHandlers)
  METHODS(OnBtnClicked, Toggle)
};

// Toggles of which one is on.
class ComplexUIToggle : public engine::Component {
 public:
  // The new and the previous index, after the player chose.
  engine::Event<int, int> OnToggleIndexChanged;

  const std::vector<engine::Ref<UIToggle>>& Toggles() const { return _toggles; }
  // None when out of range, which the calls below ignore.
  engine::Ref<UIToggle> operator[](int index) const;
  void EnableByIndex(int index);
  void SetVisibleStateByIndex(int index, bool visible);
  void DisableAll();

 protected:
  void OnStarted() override;

 private:
  void OnToggled(const engine::Ref<UIToggle>& toggle, bool state);

  std::vector<engine::Ref<UIToggle>> _toggles;
  int _prevIndex = -1;

  COMPONENT(ComplexUIToggle, engine::Component)
  FIELDS(_toggles)
};

}  // namespace GameUI::Additional
