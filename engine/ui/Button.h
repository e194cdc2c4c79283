#pragma once

#include "engine/reflect/CallList.h"
#include "engine/ui/Pictures.h"

namespace engine {

NAMED_ENUM(ButtonState, Normal, Pressed, Disabled)

// Calls its list when its object is clicked. Disabling the component stops the clicks and leaves the look.
class Button : public Component {
 public:
  Button();
  CallList OnClick;

  // A button that isn't enabled takes no touches and looks it.
  bool IsEnabled() const { return _isEnabled; }
  void SetIsEnabled(bool enabled);
  ButtonState State() const { return _state; }
  // At once, or within a short fade.
  void SetState(ButtonState state, bool instantly = false);

  // Of the sprite that it tints, else of the one on its own object.
  std::string NormalSprite() const;
  void SetNormalSprite(std::string name);
  // The widget that shows the state by its colour. None: nothing changes its colour.
  const Ref<Widget>& TintTarget() const { return _tintTarget; }
  void SetTintTarget(const Ref<Widget>& target) { _tintTarget = target; }
  const Colour& StateColour(ButtonState state) const { return _colours[static_cast<std::size_t>(state)]; }

  // The button that was clicked, while its list runs.
  static Ref<Button> Current();

  virtual void OnPressed(bool pressed);
  virtual void OnClicked();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnFieldsSet() override;

 private:
  Ref<SpriteWidget> Picture() const;
  void ShowSprite();

  bool _isEnabled = true;
  ButtonState _state = ButtonState::Normal;
  Ref<Widget> _tintTarget;
  std::array<Colour, 3> _colours;
  std::string _normalSprite;
  std::string _pressedSprite;
  std::string _disabledSprite;
  Colour _from;
  float _fade = 1;

  COMPONENT(Button, Component)
  FIELDS(OnClick, FIELD_AS(_isEnabled, "IsEnabled"), FIELD_AS(_tintTarget, "TintTarget"),
         FIELD_AS(_colours[0], "NormalColour"), FIELD_AS(_colours[1], "PressedColour"),
         FIELD_AS(_colours[2], "DisabledColour"), FIELD_AS(_normalSprite, "NormalSprite"),
         FIELD_AS(_pressedSprite, "PressedSprite"), FIELD_AS(_disabledSprite, "DisabledSprite"))
  METHODS(FIELD_AS(OnPressed, "OnPress"), FIELD_AS(OnClicked, "OnClick"))
};

// Makes its object a little smaller while it is pressed.
class ButtonScaleEffect : public Component {
 public:
  void Press(bool pressed);

 protected:
  void OnDisabled() override;
  void OnFrame() override;

 private:
  Object& Target() const;

  Ref<Object> _target;  // none = its own object
  float _pressedScale = 0.95f;
  float _duration = 0.1f;
  Vec3 _normal;
  float _factor = 0;
  bool _pressed = false;

  COMPONENT(ButtonScaleEffect, Component)
  FIELDS(FIELD_AS(_target, "Target"), FIELD_AS(_pressedScale, "PressedScale"), FIELD_AS(_duration, "Duration"))
  METHODS(FIELD_AS(Press, "OnPress"))
};

}  // namespace engine
