#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Rectangle.h"

namespace engine {

// Scales everything below it from UI units to the world, so that the screen is ActiveHeight units high under an
// orthographic camera of half-height 1.
class UIRoot : public Component {
 public:
  // All that are shown, oldest first.
  static const std::vector<Ref<UIRoot>>& List();

  // At least the height and the width that screens are laid out for; grows on narrow displays.
  int ActiveHeight() const;
  float ActiveWidth() const;
  // The screen in units, around the root.
  Rectangle ScreenRect() const;
  // Units for one pixel.
  float PixelSize() const;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Fit();
  void OnScreenChanged();

  int _manualHeight = 720;
  int _minimumWidth = 1280;

  COMPONENT(UIRoot, Component)
  FIELDS(FIELD_AS(_manualHeight, "Height"), FIELD_AS(_minimumWidth, "MinimumWidth"))
};

}  // namespace engine
