#pragma once

#include <string>

#include "engine/math/Colour.h"
#include "engine/math/Rectangle.h"
#include "engine/ui/Widget.h"

namespace engine {

struct GuiStyle {
  WidgetPivot Alignment = WidgetPivot::TopLeft;
  engine::Colour Colour{1, 1, 1, 1};
  int FontSize = 16;
  // A group stands on a box of its own.
  bool HasBox = false;
  FIELDS(Alignment, Colour, FontSize, HasBox)
};

// The styles that developer screens start from.
class GuiSkin : public DataAsset {
 public:
  GuiSkin() { Box.HasBox = true; }
  GuiStyle Label;
  GuiStyle Button;
  GuiStyle Box;

  COMPONENT(GuiSkin, DataAsset)
  FIELDS(Label, Button, Box)
};

// Plain boxes, texts and buttons for developers, laid out as they are called inside OnDebugGui. Pixels, from the top
// left.
class DebugGui {
 public:
  static void BeginArea(const Rectangle& area);
  static void EndArea();
  static void BeginHorizontal(const GuiStyle& style = {});
  static void EndHorizontal();
  static void BeginVertical(const GuiStyle& style = {});
  static void EndVertical();
  static void Space(float pixels);

  static void Box(const std::string& text);
  static void Label(const std::string& text, const GuiStyle& style = {});
  // True when it was pressed.
  static bool Button(const std::string& text, float width = 0, float height = 0);

  // Whether a button or the console lies there; then no widget below hears of the finger.
  static bool TakesTouch(const Vec2& pixel);
};

// As long as it lives, all that is drawn is larger and tinted.
class GuiLook {
 public:
  GuiLook(float scale, const Colour& tint);
  ~GuiLook();
  GuiLook(const GuiLook&) = delete;
  GuiLook& operator=(const GuiLook&) = delete;

 private:
  float _scaleBefore;
  Colour _tintBefore;
};

// The log on the device.
class DebugConsole {
 public:
  // It keeps the last lines from the first call on, also while it is hidden.
  static void Show(bool show);
  static bool IsShown();
};

}  // namespace engine
