/*
 * Builds widgets that are already wired: a plate sprite, the control and its TouchArea share one
 * object, and captions, fills and arrows become children of it. New makes the child on its
 * parent's layer, and Place turns the wanted rectangle into a whole-unit size and a position for
 * the pivot. Children get their rectangles from Inner, which measures from the middle of the box
 * rather than from the parent's origin.
 */
#include "engine/ui/Look.h"

#include "engine/ui/TouchArea.h"

namespace engine {

namespace {

template <class T>
Ref<T> New(const Ref<Object>& parent, std::string name, const Rectangle& place) {
  const Ref<Object> object = Object::CreateChild(parent, std::move(name));
  object->SetLayer(parent->Layer());
  const Ref<T> widget = object->Add<T>();
  Look::Place(*widget, place);
  return widget;
}

// Holds for a box whose origin is its middle. A place of 100 by 40 with a margin of 10 gives {-40,
// -10, 80, 20}, wherever the place itself lies; a margin above half a side leaves a size of 0, not
// a negative one.
Rectangle Inner(const Rectangle& place, float margin) {
  return {-place.width / 2 + margin, -place.height / 2 + margin, std::max(0.0f, place.width - 2 * margin),
          std::max(0.0f, place.height - 2 * margin)};
}

}  // namespace

void Look::Place(Widget& widget, const Rectangle& place) {
  widget.SetSize(static_cast<int>(std::lround(place.width)), static_cast<int>(std::lround(place.height)));
  // Corner and size are rounded each for itself, so the position agrees with the whole size set
  // above: x 10.4 and width 99.6 with a pivot at 0.5 give 10 + 100 * 0.5 = 60. The depth stays as
  // it was.
  const Vec2 pivot = PivotPlace(widget.Pivot());
  widget.Owner().SetLocalPosition({std::round(place.x) + std::round(place.width) * pivot.x,
                                   std::round(place.y) + std::round(place.height) * pivot.y,
                                   widget.Owner().LocalPosition().z});
}

Ref<SpriteWidget> Look::Box(const Ref<Object>& parent, std::string name, const Rectangle& place, const Colour& colour) {
  const Ref<SpriteWidget> box = New<SpriteWidget>(parent, std::move(name), place);
  box->SetSpriteName("Plate");
  box->SetKind(PictureKind::Sliced);
  box->SetColour(colour);
  return box;
}

Ref<SpriteWidget> Look::Icon(const Ref<Object>& parent, std::string name, const Rectangle& place, std::string sprite,
                             const Colour& colour) {
  const Ref<SpriteWidget> icon = New<SpriteWidget>(parent, std::move(name), place);
  icon->SetSpriteName(std::move(sprite));
  icon->SetColour(colour);
  return icon;
}

Ref<Label> Look::Text(const Ref<Object>& parent, std::string name, const Rectangle& place, std::string text, int size,
                      WidgetPivot pivot, const Colour& colour) {
  const Ref<Label> label = New<Label>(parent, std::move(name), place);
  label->SetPivot(pivot);
  // New placed the label for the pivot it started with. The position depends on the pivot, so it
  // is worked out again.
  Place(*label, place);
  label->SetFontSize(size);
  label->SetText(std::move(text));
  label->SetColour(colour);
  return label;
}

Ref<Button> Look::PushButton(const Ref<Object>& parent, std::string name, const Rectangle& place, std::string caption,
                             bool main) {
  const Ref<SpriteWidget> box = Box(parent, std::move(name), place, Colour::White());
  box->SetSpriteName(main ? "ButtonMain" : "Button");
  const Ref<Object> object(box->Owner());
  const Ref<Button> button = object->Add<Button>();
  button->SetTintTarget(box);
  object->Add<TouchArea>();
  const Ref<Label> label = Text(object, "Caption", Inner(place, 0), std::move(caption), Theme::TEXT_SIZE,
                                WidgetPivot::Center, main ? Theme::FIELD : Theme::TEXT);
  label->SetMaxLines(1);
  label->AnchorTo(object, Theme::GAP / 2, 0, -Theme::GAP / 2);
  return button;
}

Ref<Slider> Look::Bar(const Ref<Object>& parent, std::string name, const Rectangle& place) {
  const Ref<SpriteWidget> track = Box(parent, std::move(name), place, Theme::FIELD);
  const Ref<Object> object(track->Owner());
  const Ref<Slider> slider = object->Add<Slider>();
  object->Add<TouchArea>();
  slider->SetBackground(track);
  slider->SetForeground(Box(object, "Fill", Inner(place, 0), Theme::ACCENT));
  return slider;
}

Ref<TextInput> Look::Input(const Ref<Object>& parent, std::string name, const Rectangle& place,
                           std::string placeholder) {
  const Ref<Object> object(Box(parent, std::move(name), place, Theme::FIELD)->Owner());
  const Ref<TextInput> input = object->Add<TextInput>();
  object->Add<TouchArea>();
  const Ref<Label> label = Text(object, "Text", Inner(place, 0), {});
  label->SetMaxLines(1);
  label->AnchorTo(object, Theme::GAP, 0, -Theme::GAP);
  input->SetTextColour(Theme::TEXT);
  input->SetLabel(label);
  input->SetPlaceholder(std::move(placeholder));
  return input;
}

Ref<PopupList> Look::Choice(const Ref<Object>& parent, std::string name, const Rectangle& place) {
  const Ref<Object> object(Box(parent, std::move(name), place, Theme::FIELD)->Owner());
  const Ref<PopupList> list = object->Add<PopupList>();
  object->Add<TouchArea>();
  constexpr int ARROW = Theme::ROW_HEIGHT / 2;
  const Ref<Label> label = Text(object, "Text", Inner(place, 0), {});
  label->SetMaxLines(1);
  // The text stops ARROW + GAP before the right side. The arrow is ARROW wide and stands half a
  // gap in, which leaves half a gap between the two.
  label->AnchorTo(object, Theme::GAP, 0, -ARROW - Theme::GAP);
  list->SetLabel(label);
  Icon(object, "Arrow", {-ARROW / 2, -ARROW / 2, ARROW, ARROW}, "ArrowDown", Theme::TEXT_DIM)
      ->SetAnchor(AnchorSide::Right, object, -Theme::GAP / 2);
  return list;
}

// The frame has two children: "View", with the clipping panel, the scroll view and "Content", and
// beside it "Bar", which therefore does not move with the content. The scroll view returned sits
// on "View", not on the object that bears the given name.
Ref<ScrollView> Look::List(const Ref<Object>& parent, std::string name, const Rectangle& place) {
  constexpr float BAR = 6;
  const Ref<Object> frame(Box(parent, std::move(name), place, Theme::FIELD)->Owner());
  const Rectangle inner = Inner(place, Theme::GAP / 2);
  const Ref<Object> view = Object::CreateChild(frame, "View");
  view->SetLayer(frame->Layer());
  const Ref<Panel> panel = view->Add<Panel>();
  panel->SetClips(true);
  // The region is a centre and a size. With an inner width of 200 it is 192 wide around -3, so it
  // runs from -99 to 93, and the bar begins at 94.
  panel->SetClipRegion({-BAR / 2, 0}, {inner.width - BAR - 2, inner.height});
  const Ref<ScrollView> scroll = view->Add<ScrollView>();
  view->Add<TouchArea>();
  const Ref<Object> content = Object::CreateChild(view, "Content");
  content->SetLayer(frame->Layer());
  // The origin of the content is the top left corner of the inner area, so rows run downwards from
  // y 0 into negative values.
  content->SetLocalPosition({inner.x, inner.Top(), 0});

  const Rectangle track{inner.Right() - BAR, inner.y, BAR, inner.height};
  const Ref<SpriteWidget> rail = Box(frame, "Bar", track, Theme::SUB_PANEL);
  const Ref<ScrollBar> bar = rail->Owner().Add<ScrollBar>();
  rail->Owner().Add<TouchArea>();
  bar->SetDirection(SliderDirection::TopToBottom);
  bar->SetBackground(rail);
  bar->SetForeground(Box(Ref<Object>(rail->Owner()), "Thumb", Inner(track, 0), Theme::LINE));
  scroll->SetScrollBars(nullptr, bar);
  return scroll;
}

}  // namespace engine
