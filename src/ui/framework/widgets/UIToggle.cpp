/*
 * Shows an on or off state by switching two objects, and lets a group keep track of the chosen
 * toggle. A click goes through OnBtnClicked to Toggle, which sets the state and raises
 * OnStateToggled; the group hears that, turns the previous toggle off and reports both indices.
 * SetState and EnableByIndex change the look without raising these events.
 */
#include "ui/framework/widgets/UIToggle.h"

#include "engine/ui/Button.h"
#include "foundation/Utils.h"

using Vexil::Utils;

namespace GameUI::Additional {

REGISTER(UIToggle)
REGISTER(ComplexUIToggle)

void UIToggle::SetState(bool state) {
  _defaultState = state;
  Utils::ChangeGameObjectActiveState(_onObj, state);
  Utils::ChangeGameObjectActiveState(_offObj, !state);
  if (_disableBtnColliderOnActive && _btn) {
    _btn->SetIsEnabled(!state);
  }
}

void UIToggle::Toggle() {
  SetState(!_defaultState);
  OnStateToggled(*this, _defaultState);
}

void UIToggle::OnBtnClicked() {
  Toggle();
  _onClickedHandlers();
}

void UIToggle::OnAuthoring() {
  _btn = Get<engine::Button>();
  if (_btn) {
    // Bound by name, so the text must match the method listed in METHODS.
    _btn->OnClick.Add(engine::Ref<engine::Managed>(this), "OnBtnClicked");
  }
}

// ---- the group

engine::Ref<UIToggle> ComplexUIToggle::operator[](int index) const {
  return index >= 0 && index < static_cast<int>(_toggles.size()) ? _toggles[static_cast<std::size_t>(index)] : nullptr;
}

void ComplexUIToggle::EnableByIndex(int index) {
  const engine::Ref<UIToggle> chosen = (*this)[index];
  if (!chosen) {
    return;
  }
  // Off before on: when the index is the one already chosen, the toggle still ends up on.
  if (const engine::Ref<UIToggle> previous = (*this)[_prevIndex]) {
    previous->SetState(false);
  }
  chosen->SetState(true);
  _prevIndex = index;
}

void ComplexUIToggle::SetVisibleStateByIndex(int index, bool visible) {
  if (const engine::Ref<UIToggle> toggle = (*this)[index]) {
    Utils::ChangeGameObjectActiveState(toggle->Owner(), visible);
  }
}

void ComplexUIToggle::DisableAll() {
  for (const engine::Ref<UIToggle>& toggle : _toggles) {
    toggle->SetState(false);
  }
}

void ComplexUIToggle::OnStarted() {
  for (const engine::Ref<UIToggle>& toggle : _toggles) {
    toggle->OnStateToggled.Add(this, &ComplexUIToggle::OnToggled);
  }
}

void ComplexUIToggle::OnToggled(const engine::Ref<UIToggle>& toggle, bool /*state*/) {
  const auto found = std::ranges::find(_toggles, toggle);
  const int previous = _prevIndex;
  // With 0 chosen, a click on 2 stores 2, turns 0 off and reports (2, 0). SetState raises no
  // event, so this isn't entered again.
  _prevIndex = found == _toggles.end() ? -1 : static_cast<int>(found - _toggles.begin());
  if (const engine::Ref<UIToggle> other = (*this)[previous]) {
    other->SetState(false);
  }
  OnToggleIndexChanged(_prevIndex, previous);
}

}  // namespace GameUI::Additional
