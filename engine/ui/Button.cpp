/*
 * Keeps a button's state, shows it by sprite and tint, and runs the click list. State changes meet
 * in SetState, which swaps the sprite at once and either sets the colour or starts a fade that
 * OnFrame carries on. The scale effect is a component of its own that shares nothing with the
 * button: Press sets its goal and its OnFrame moves towards it.
 */
#include "engine/ui/Button.h"

#include "engine/core/Time.h"
#include "engine/ui/TouchArea.h"

namespace engine {

REGISTER(Button)
REGISTER(ButtonScaleEffect)

namespace {

constexpr float FADE_SECONDS = 0.1f;
Ref<Button> current;

}  // namespace

// In the order of ButtonState, since StateColour uses the state as the index.
Button::Button() : _colours{Colour::White(), Colour(0.7f, 0.7f, 0.7f), Colour(0.5f, 0.5f, 0.5f, 0.6f)} {}

Ref<Button> Button::Current() {
  return current;
}

void Button::SetIsEnabled(bool enabled) {
  // A repeated call must not go on to SetState, or enabling a held button again would end its
  // pressed look.
  if (enabled == _isEnabled) {
    return;
  }
  _isEnabled = enabled;
  if (const Ref<TouchArea> area = HasOwner() ? Get<TouchArea>() : nullptr) {
    area->SetEnabled(enabled);
  }
  SetState(enabled ? ButtonState::Normal : ButtonState::Disabled);
}

void Button::SetState(ButtonState state, bool instantly) {
  _state = state;
  ShowSprite();
  if (_tintTarget) {
    if (instantly || !ActiveAndEnabled()) {
      _fade = 1;
      _tintTarget->SetColour(StateColour(state));
    } else if (!(_tintTarget->Colour() == StateColour(state))) {
      _fade = 0;
      // The fade starts from the colour now seen, so a press that interrupts another fade doesn't
      // jump.
      _from = _tintTarget->Colour();
    }
  }
}

Ref<SpriteWidget> Button::Picture() const {
  const Ref<SpriteWidget> tinted = _tintTarget.As<SpriteWidget>();
  return tinted || !HasOwner() ? tinted : Get<SpriteWidget>();
}

std::string Button::NormalSprite() const {
  const Ref<SpriteWidget> picture = Picture();
  return !_normalSprite.empty() || !picture ? _normalSprite : picture->SpriteName();
}

void Button::SetNormalSprite(std::string name) {
  _normalSprite = std::move(name);
  ShowSprite();
}

void Button::ShowSprite() {
  const Ref<SpriteWidget> picture = Picture();
  if (!picture || (_normalSprite.empty() && _pressedSprite.empty() && _disabledSprite.empty())) {
    return;
  }
  // The widget's first sprite is kept before another one replaces it. With only a pressed sprite
  // set, releasing the button could not bring the old picture back otherwise.
  if (_normalSprite.empty()) {
    _normalSprite = picture->SpriteName();
  }
  const std::string& own = _state == ButtonState::Pressed    ? _pressedSprite
                           : _state == ButtonState::Disabled ? _disabledSprite
                                                             : _normalSprite;
  picture->SetSpriteName(own.empty() ? _normalSprite : own);
}

void Button::OnPressed(bool pressed) {
  if (_isEnabled) {
    SetState(pressed ? ButtonState::Pressed : ButtonState::Normal);
  }
}

void Button::OnClicked() {
  if (!_isEnabled || !ActiveAndEnabled()) {
    return;
  }
  // A list may click another button. Putting the outer one back keeps Current() right for the rest
  // of the outer list.
  const Ref<Button> outer = current;
  current = Ref<Button>(this);
  OnClick();
  current = outer;
}

void Button::OnEnabled() {
  Component::OnEnabled();
  SetState(_isEnabled ? ButtonState::Normal : ButtonState::Disabled, true);
}

void Button::OnDisabled() {
  // It stays neither held nor half way between two colours.
  if (_state == ButtonState::Pressed || _fade < 1) {
    SetState(_state == ButtonState::Pressed ? ButtonState::Normal : _state, true);
  }
  Component::OnDisabled();
}

void Button::OnFieldsSet() {
  Component::OnFieldsSet();
  if (!_isEnabled) {
    if (const Ref<TouchArea> area = Get<TouchArea>()) {
      area->SetEnabled(false);
    }
    // Only the state is set here; OnEnabled then shows it through SetState.
    _state = ButtonState::Disabled;
  }
}

void Button::OnFrame() {
  if (_fade < 1 && _tintTarget) {
    // A frame of 0.025 s adds 0.25, so the fade takes four such frames.
    _fade = std::min(1.0f, _fade + Time::UnscaledFrame() / FADE_SECONDS);
    _tintTarget->SetColour(Lerp(_from, StateColour(_state), _fade));
  }
}

// ---- scale effect

Object& ButtonScaleEffect::Target() const {
  return _target ? *_target : Owner();
}

void ButtonScaleEffect::Press(bool pressed) {
  // The normal scale is read only at full rest. A new press during the way back would otherwise
  // take a half shrunk scale for the normal one.
  if (pressed && _factor <= 0) {
    _normal = Target().LocalScale();
  }
  _pressed = pressed;
}

void ButtonScaleEffect::OnFrame() {
  const float goal = _pressed ? 1.0f : 0.0f;
  if (_factor == goal) {
    return;
  }
  const float step = _duration > 0 ? Time::UnscaledFrame() / _duration : 1;
  _factor = _pressed ? std::min(1.0f, _factor + step) : std::max(0.0f, _factor - step);
  // With a pressed scale of 0.95 and a factor of 0.5 this gives 0.975 of the normal scale.
  Target().SetLocalScale(_normal * (1 + (_pressedScale - 1) * _factor));
}

void ButtonScaleEffect::OnDisabled() {
  // At a factor of 0 the scale is already normal, and _normal may not have been read yet.
  if (_factor > 0) {
    Target().SetLocalScale(_normal);
  }
  _factor = 0;
  _pressed = false;
  Component::OnDisabled();
}

}  // namespace engine
