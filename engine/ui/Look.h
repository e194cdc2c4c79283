#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/PopupList.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Theme.h"

namespace engine {

// Makes widgets by code, for the little that the engine shows by itself: the keyboard's line and an open choice. They
// take the atlas's "Plate", "Button" and "ButtonMain". Later siblings cover earlier ones.
// Places are rectangles in the parent's space.
class Look {
 public:
  static Ref<SpriteWidget> Box(const Ref<Object>& parent, std::string name, const Rectangle& place,
                               const Colour& colour);
  static Ref<SpriteWidget> Icon(const Ref<Object>& parent, std::string name, const Rectangle& place, std::string sprite,
                                const Colour& colour = Theme::TEXT);
  // In the middle of the height, at the side that the pivot says.
  static Ref<Label> Text(const Ref<Object>& parent, std::string name, const Rectangle& place, std::string text,
                         int size = Theme::TEXT_SIZE, WidgetPivot pivot = WidgetPivot::Left,
                         const Colour& colour = Theme::TEXT);
  // Its caption is the child "Caption".
  static Ref<Button> PushButton(const Ref<Object>& parent, std::string name, const Rectangle& place,
                                std::string caption, bool main = false);
  static Ref<Slider> Bar(const Ref<Object>& parent, std::string name, const Rectangle& place);
  static Ref<TextInput> Input(const Ref<Object>& parent, std::string name, const Rectangle& place,
                              std::string placeholder = {});
  static Ref<PopupList> Choice(const Ref<Object>& parent, std::string name, const Rectangle& place);
  // A list that scrolls up and down. Rows go below its child "Content".
  static Ref<ScrollView> List(const Ref<Object>& parent, std::string name, const Rectangle& place);

  // Puts a widget over a rectangle.
  static void Place(Widget& widget, const Rectangle& place);
};

}  // namespace engine
