// The short keys that templates have for widgets. content/README.md tells them.

#include "engine/assets/FieldReader.h"
#include "engine/assets/TemplateKey.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dock.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Stack.h"
#include "engine/ui/Touch.h"

namespace engine {

namespace {

// What a widget shows decides its class, so these keys come first; a plain one is made only where none stands then.
enum Order { CONTENT, FRAME, TOUCH };

// The calls run from left to right, so a component that another one relies on has to stand before
// it in the list.
template <class... T>
void Need(Object& object) {
  (TemplateKey::Need<T>(object), ...);
}

void NeedRect(Object& object) {
  if (!object.Get<UIRect>()) {
    Need<Widget>(object);
  }
}

void NeedDock(Object& object) {
  NeedRect(object);
  Need<Dock>(object);
}

// A key that is one field of one component.
template <class T, class... Others>
TemplateKey FieldKey(Order order, std::string field) {
  // The Others are made before T: for "term" the Label comes first and the LocalisedLabel after
  // it. The field's name is captured by copy, because the key outlives this call.
  return {order, Need<Others..., T>, [field](Object& object, const JsonNode& value, FieldReader& fields) {
            fields.ReadField(*object.Get<T>(), field, value);
          }};
}

Vec2 ReadPair(const JsonNode& value) {
  if (value.Count() != 2) {
    throw BadCast("this needs two numbers");
  }
  return {value[0].ToFloat(), value[1].ToFloat()};
}

// One number for all sides, [x, y], or [left, top, right, bottom].
void ReadSides(const JsonNode& value, Vec2& low, Vec2& high) {
  // Low takes left and bottom, high takes right and top, so the four numbers change places: [1, 2,
  // 3, 4] gives low (1, 4) and high (3, 2). The pair [8, 2] gives (8, 2) to both.
  if (value.Count() == 4) {
    low = {value[0].ToFloat(), value[3].ToFloat()};
    high = {value[2].ToFloat(), value[1].ToFloat()};
  } else {
    low = high = value.IsNumber() ? Vec2(value.ToFloat(), value.ToFloat()) : ReadPair(value);
  }
}

// ---- size and place

void FitText(Label& label, int axis, bool fits, FieldReader& fields) {
  // The inner quotes are needed because JsonNode::Parse reads JSON, where a bare word is no text.
  const char* overflow = !fits ? "\"Shrink\"" : axis == 0 ? "\"Free\"" : "\"GrowHeight\"";
  const bool isFree = label.Overflow() == LabelOverflow::Free;
  // One Overflow value has to serve both axes. A fitting width makes the label Free, and the
  // height then leaves it so: "fit" for both ends as Free. With a width of 200 and the height
  // "fit", a label that wasn't Free keeps its value at the width and gets GrowHeight at the
  // height.
  if (axis == 0 ? fits || isFree : !isFree) {
    fields.ReadField(label, "Overflow", JsonNode::Parse(overflow));
  }
}

// Units, "fill", "40%" or "fit".
void ReadLength(Object& object, const JsonNode& value, int axis, FieldReader& fields) {
  const std::string word = value.IsText() ? value.ToText() : "";
  // A plain number or "fit" keeps OWN, which takes back a share that an earlier value gave to an
  // existing Dock.
  float share = Dock::OWN;
  if (word == "fill" || word.ends_with('%')) {
    // std::stof stops at the percent sign, so "40%" gives 40 and then a share of 0.4.
    share = word == "fill" ? Dock::FILL : std::stof(word) / 100;
    Need<Dock>(object);
  } else if (word != "fit") {
    fields.ReadField(*object.Get<Widget>(), axis == 0 ? "Width" : "Height", value);
  }
  if (const Ref<Dock> dock = object.Get<Dock>()) {
    OnAxis(dock->Share, axis) = share;
  }
  // A Stack is asked before a Label, so an object with both fits its children's arrangement and
  // its text mode stays as it was. The flag is also written when the word isn't "fit", which
  // clears an earlier one.
  if (const Ref<Stack> stack = object.Get<Stack>()) {
    (axis == 0 ? stack->FitsWidth : stack->FitsHeight) = word == "fit";
  } else if (const Ref<Label> label = object.Get<Label>()) {
    FitText(*label, axis, word == "fit", fields);
  } else if (word == "fit") {
    throw InvalidOperation("only texts, rows and columns fit their content");
  }
}

// One value serves both axes, an array gives one to each. Width goes first because FitText decides
// about the height by what the width has left in Overflow.
void ReadSize(Object& object, const JsonNode& value, FieldReader& fields) {
  ReadLength(object, value.IsArray() ? value[0] : value, 0, fields);
  ReadLength(object, value.IsArray() ? value[1] : value, 1, fields);
}

TemplateKey LengthKey(int axis) {
  return {FRAME, NeedRect, [axis](Object& object, const JsonNode& value, FieldReader& fields) {
            ReadLength(object, value, axis, fields);
          }};
}

void ReadDock(Object& object, const JsonNode& value, FieldReader& fields) {
  Dock& dock = *object.Get<Dock>();
  // "Fill" isn't a value for the Side field: it sets both shares and leaves Side alone, though
  // HasSide becomes true. "None" only clears HasSide.
  dock.HasSide = value.ToText() != "None";
  if (value.ToText() == "Fill") {
    dock.Share = {Dock::FILL, Dock::FILL};
  } else if (dock.HasSide) {
    fields.ReadField(dock, "Side", value);
  }
}

// This key has no Prepare step, so the Dock is made here. The same pair goes to the object's
// position and to the Dock's Offset.
void ReadAt(Object& object, const JsonNode& value, FieldReader&) {
  object.SetLocalPosition(Vec3(ReadPair(value)));
  TemplateKey::Need<Dock>(object).Offset = ReadPair(value);
}

void ReadMargin(Object& object, const JsonNode& value, FieldReader&) {
  ReadSides(value, object.Get<Dock>()->LowMargin, object.Get<Dock>()->HighMargin);
}

void ReadPadding(Object& object, const JsonNode& value, FieldReader&) {
  ReadSides(value, object.Get<Stack>()->LowPadding, object.Get<Stack>()->HighPadding);
}

// Both keys differ only in the direction; their value is the gap.
TemplateKey StackKey(GridDirection direction) {
  return {FRAME, Need<Widget, Stack>, [direction](Object& object, const JsonNode& gap, FieldReader&) {
            object.Get<Stack>()->Direction = direction;
            object.Get<Stack>()->Gap = gap.ToFloat();
          }};
}

// An Arranger on the object goes before its Widget, so the key then moves what is arranged and not
// the widget's own pivot.
void ReadAlign(Object& object, const JsonNode& value, FieldReader& fields) {
  if (const Ref<Arranger> arranger = object.Get<Arranger>()) {
    fields.ReadField(*arranger, "Pivot", value);
  } else {
    fields.ReadField(*object.Get<Widget>(), "Pivot", value);
  }
}

// ---- handlers

void NeedTouches(Object& object) {
  NeedRect(object);
  Need<TouchArea, TouchListener>(object);
}

// FieldKey would prepare only the TouchListener. Its Prepare is replaced so that a rectangle and a
// TouchArea stand there first.
TemplateKey TouchKey(std::string list) {
  TemplateKey key = FieldKey<TouchListener>(TOUCH, std::move(list));
  key.Prepare = NeedTouches;
  return key;
}

// Of whichever component has such a list.
TemplateKey HandlerKey(std::string list) {
  // Without a Prepare step the key makes no component. The first one in the object's order that
  // has the list gets the handler, and the search ends there.
  return {TOUCH, nullptr, [list](Object& object, const JsonNode& value, FieldReader& fields) {
            for (const std::unique_ptr<Component>& component : object.Components()) {
              if (FieldReader::FindField(*component, list) != nullptr) {
                return fields.ReadField(*component, list, value);
              }
            }
            throw KeyMissing("no component here has " + list);
          }};
}

TemplateKey ClickKey() {
  TemplateKey key = FieldKey<Button>(TOUCH, "OnClick");
  key.Prepare = [](Object& object) {
    NeedRect(object);
    Need<TouchArea, Button>(object);
  };
  return key;
}

// The initialiser is run for its effect, while the program's static objects are set up: it adds
// the keys to TemplateKey without a call from elsewhere. The value itself is not read here.
const bool ADDED = [] {
  const std::pair<const char*, TemplateKey> keys[] = {
      {"sprite", FieldKey<SpriteWidget>(CONTENT, "SpriteName")},
      {"texture", FieldKey<TextureWidget>(CONTENT, "Texture")},
      {"text", FieldKey<Label>(CONTENT, "Text")},
      {"term", FieldKey<LocalisedLabel, Label>(CONTENT, "Term")},
      {"colour", FieldKey<Widget>(FRAME, "Colour")},
      {"size", {FRAME, NeedRect, ReadSize}},
      {"width", LengthKey(0)},
      {"height", LengthKey(1)},
      {"dock", {FRAME, NeedDock, ReadDock}},
      {"at", {FRAME, nullptr, ReadAt}},
      {"margin", {FRAME, NeedDock, ReadMargin}},
      {"row", StackKey(GridDirection::Horizontal)},
      {"column", StackKey(GridDirection::Vertical)},
      {"padding", {FRAME, nullptr, ReadPadding}},
      {"align", {FRAME, nullptr, ReadAlign}},
      {"click", ClickKey()},
      {"doubleClick", TouchKey("OnDoubleClick")},
      {"press", TouchKey("OnPress")},
      {"release", TouchKey("OnRelease")},
      {"dragStart", TouchKey("OnDragStart")},
      {"drag", TouchKey("OnDrag")},
      {"dragEnd", TouchKey("OnDragEnd")},
      {"change", HandlerKey("OnChange")},
      {"submit", HandlerKey("OnSubmit")},
      {"finished", HandlerKey("OnFinished")},
  };
  for (const auto& [name, key] : keys) {
    TemplateKey::Add(name, key);
  }
  return true;
}();

}  // namespace

}  // namespace engine
