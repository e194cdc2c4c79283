/*
 * Makes a form for a component whose reference fields are still empty: it creates widgets that
 * suit the type and name of each field, writes them into the fields and lays them out. Fill is
 * handed to TemplateReader and runs a Form, whose Build collects the empty fields, makes buttons,
 * then everything else, ties methods to buttons and ends with Arrange. The makers only note what
 * they made and how high it should be in shared lists; Arrange sorts these and gives out the
 * places. A field for another component leads to an inner Form, and the stack of classes under way
 * ends that recursion.
 */
#include "engine/ui/Form.h"

#include "engine/assets/Template.h"
#include "engine/render/Camera.h"
#include "engine/text/Unicode.h"
#include "engine/ui/Anchor.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/TouchArea.h"
#include "engine/ui/Tween.h"

namespace engine {

namespace {

constexpr float COLUMN = 380;
constexpr float HIGHEST = 660;  // a form fits on the screen
constexpr float WIDEST = 1220;
constexpr float LIST_HEIGHT = 240;
// The outermost form counts too, so three can stand within it, one in the other.
constexpr std::size_t DEEPEST = 4;  // forms in forms

// The classes whose forms are being made, outer ones first.
std::vector<const ClassInfo*> filling;
// Holds a class on the stack for the time of one Build and takes it off even when an exception
// leaves it. FillOther reads the stack to see what it is already inside of.
struct Filling {
  explicit Filling(const ClassInfo& info) { filling.push_back(&info); }
  ~Filling() { filling.pop_back(); }
};

// The map is made at the first call, so a class registered after that isn't found. An unknown type
// gives null, and Collect then leaves its field alone.
const ClassInfo* FindClass(const std::type_info& type) {
  static const std::map<std::type_index, const ClassInfo*> classes = [] {
    std::map<std::type_index, const ClassInfo*> result;
    for (const ClassInfo* info : ClassInfo::All()) {
      result.emplace(info->Type(), info);
    }
    return result;
  }();
  const auto found = classes.find(type);
  return found == classes.end() ? nullptr : found->second;
}

// Null matches no class, so slots for plain objects pass all these tests and end in FillList or
// FillObject.
template <class T>
bool Wants(const ClassInfo* wanted) {
  return wanted != nullptr && wanted->IsA(T::StaticClass());
}

// "_yesBtn" as "yesBtn".
std::string Bare(std::string_view name) {
  // Underscores go before "m_" is looked for, so "__m_name" gives "name".
  while (name.starts_with('_')) {
    name.remove_prefix(1);
  }
  if (name.starts_with("m_")) {
    name.remove_prefix(2);
  }
  return std::string(name);
}

// Goes round until no ending is left, whatever their order: "titleTextLabel" loses "Label", then
// "Text", and gives "title". A name made of endings alone becomes empty. No ending may be an empty
// string, or the loop wouldn't finish.
std::string Without(std::string name, std::initializer_list<std::string_view> endings) {
  for (bool again = true; again;) {
    again = false;
    for (const std::string_view ending : endings) {
      if (name.size() >= ending.size() &&
          EqualsIgnoreCase(std::string_view(name).substr(name.size() - ending.size()), ending)) {
        name.resize(name.size() - ending.size());
        again = true;
      }
    }
  }
  return name;
}

// Fields with the same stem share one label: "titleLabel" and "titleLoc" both give "title". Case
// is kept, unlike in ButtonStem.
std::string TextStem(std::string_view name) {
  return Without(Bare(name), {"Label", "Lbl", "Localised", "Loc", "Params", "Param", "Text"});
}
std::string ButtonStem(std::string_view name) {
  return ToLower(Without(Bare(name), {"Btn", "Button"}));
}

// The words must be in lower case, as only the name is lowered. They match anywhere, also inside
// longer words.
bool Has(std::string_view name, std::initializer_list<std::string_view> words) {
  const std::string lower = ToLower(name);
  return std::any_of(words.begin(), words.end(),
                     [&lower](std::string_view word) { return lower.find(word) != std::string::npos; });
}

// A default icon that the name speaks of.
std::string IconFor(std::string_view name) {
  static const std::pair<std::string_view, std::string_view> words[] = {
      {"loading", "Spinner"}, {"spinner", "Spinner"}, {"gold", "Gold"},       {"money", "Coin"},
      {"coin", "Coin"},       {"credit", "Coin"},     {"lock", "Lock"},       {"star", "Star"},
      {"clan", "Shield"},     {"avatar", "Person"},   {"player", "Person"},   {"user", "Person"},
      {"friend", "People"},   {"squad", "People"},    {"time", "Clock"},      {"weapon", "Rifle"},
      {"grenade", "Grenade"}, {"knife", "Knife"},     {"bomb", "Bomb"},       {"medal", "Medal"},
      {"league", "Trophy"},   {"trophy", "Trophy"},   {"flag", "Flag"},       {"heal", "Heart"},
      {"kill", "Skull"},      {"check", "Tick"},      {"done", "Tick"},       {"select", "Tick"},
      {"sound", "Sound"},     {"settings", "Gear"},   {"chat", "Chat"},       {"message", "Mail"},
      {"card", "Medal"},      {"aim", "Target"},      {"arrow", "ArrowRight"}};
  // The first match wins, so the order of the table counts: "goldMedal" gives the icon for gold.
  // Callers take an empty result as no icon.
  for (const auto& [word, icon] : words) {
    if (Has(name, {word})) {
      return std::string(icon);
    }
  }
  return {};
}

std::string MethodButton(const std::string& method) {
  if (!method.starts_with("On")) {
    return {};
  }
  const std::string name = Without(method.substr(2), {"Clicked", "Click", "Pressed", "Tapped"});
  // Only a name that lost an ending counts: "OnBuyClicked" gives "Buy". "OnEnabled" keeps its
  // length and gives nothing, and so does "OnClick", of which nothing is left.
  return name.size() + 2 == method.size() || name.empty() ? std::string() : name;
}

// Several slots can share one object, so what an earlier one added is used again.
template <class T>
Ref<T> Need(const Ref<Object>& object) {
  const Ref<T> found = object->Get<T>();
  return found ? found : object->Add<T>();
}

// The variable is there for its initialiser, which hands over Fill when the statics are set up,
// without a call from elsewhere.
[[maybe_unused]] const bool installed = [] {
  TemplateReader::SetFiller(&Form::Fill);
  return true;
}();

}  // namespace

void Form::Fill(Component& component) {
  const Ref<Object> object(component.Owner());
  // The forms of several components of one object stand below each other.
  float below = 0;
  // Each form found overwrites the value, so the last one decides. Without one it stays 0, which
  // puts the new form in the centre.
  for (const std::unique_ptr<Object>& child : object->Children()) {
    if (child->Name() == "Form") {
      below = child->LocalPosition().y - static_cast<float>(child->Get<Widget>()->Height()) / 2 - Theme::GAP;
    }
  }
  const Ref<SpriteWidget> box = Look::Box(object, "Form", {}, Theme::PANEL);
  const Ref<Object> body(box->Owner());
  Form form(component, body, COLUMN, Look::Readable(component.Class().Name()));
  const Vec2 size = form.Build();
  // The box stays as an empty child, because objects made for the fields may hang below it even
  // when none of them shows.
  if (size.x == 0) {  // nothing to see
    box->SetSpriteName({});
    box->SetSize(0, 0);
    return;
  }
  // Touches don't fall through to what stands behind.
  body->Add<TouchArea>();
  // The tighter limit decides, and nothing is enlarged: a form 1320 high and 800 wide gets 0.5.
  const float scale = std::min({1.0f, HIGHEST / size.y, WIDEST / size.x});
  box->SetSize(static_cast<int>(size.x), static_cast<int>(size.y));
  body->SetLocalScale({scale, scale, 1});
  // The position is that of the centre, so a further form goes down by half its scaled height:
  // below -100, one 200 high stands at -200.
  body->SetLocalPosition({0, below == 0 ? 0 : below - size.y * scale / 2, 0});
}

// ---- which fields there are

void Form::Collect(const std::vector<FieldInfo>& fields, void* memory, const std::string& prefix) {
  // Takes itself as an argument, since a lambda can't call itself by name. Names grow on the way
  // down: field "label" of the second record in "rows" becomes "rows2label".
  const auto collect = [this](const auto& self, const TypeInfo& type, void* place, const std::string& name) -> void {
    if (type.Is == TypeInfo::Kind::Record) {
      for (const FieldInfo& field : type.Fields(place)) {
        self(self, *field.Type, field.Of(place), name + field.Name);
      }
    } else if (type.Is == TypeInfo::Kind::List) {  // only arrays have places that nobody has filled
      for (std::size_t i = 0; i < type.Count(place); ++i) {
        self(self, *type.Element(), type.At(place, i), name + std::to_string(i + 1));
      }
    } else if (type.Is == TypeInfo::Kind::Reference && type.GetTarget(place) == nullptr) {
      // A plain object has no component class, so Wanted stays null and marks such a slot from
      // here on. References to things that are neither objects nor components are passed over.
      const bool object = *type.Target == typeid(Object);
      const ClassInfo* wanted = object ? nullptr : FindClass(*type.Target);
      if (object || Wants<Component>(wanted)) {
        // The slot points into the component's own memory, so its lists must not grow or shrink
        // before the form is built.
        _slots.push_back({name, &type, place, wanted});
      }
    }
  };
  for (const FieldInfo& field : fields) {
    collect(collect, *field.Type, field.Of(memory), prefix + field.Name);
  }
}

Vec2 Form::Build() {
  const Filling now(_component.Class());
  Collect(_component.Class().Fields(_component), _component.Class().Memory(_component), {});
  // Buttons come first, because FillText looks among them for the one whose caption a label field
  // means.
  for (const Slot& slot : _slots) {
    if (Wants<Button>(slot.Wanted)) {
      AddButton(slot.Name, &slot);
    }
  }
  for (const Slot& slot : _slots) {
    // Each filler tells whether it took the slot. FillText has to come before FillWidget, which
    // takes widgets of every kind and would give a label no text partner and no row.
    if (!Wants<Button>(slot.Wanted) && !FillText(slot) && !FillList(slot) && !FillWidget(slot)) {
      slot.Wanted == nullptr ? FillObject(slot) : FillOther(slot);
    }
  }
  // Only now are all buttons for fields there, so that just the missing ones are added for
  // methods.
  BindMethods();
  return Arrange();
}

// ---- buttons

void Form::AddButton(const std::string& name, const Slot* slot) {
  const std::string stem = ButtonStem(name);
  const Rectangle place{0, 0, Theme::BUTTON_MIN_WIDTH, Theme::BUTTON_HEIGHT};
  // The first "close" becomes the cross in the corner, without a caption; a later one is a button
  // like the others.
  const bool closes = stem == "close" && !_close;
  const std::string caption = Look::Readable(Without(Bare(name), {"Btn", "Button"}));
  const Ref<Button> button = Look::PushButton(_body, name, place, closes ? "" : caption,
                                              Has(stem, {"yes", "ok", "buy", "accept", "play", "main"}));
  if (closes) {
    _close = button;
  } else {
    _buttons.emplace_back(stem, button);
  }
  // A button made for a method has no field to be written to.
  if (slot != nullptr) {
    slot->Type->SetTarget(slot->Place, button.Get());
  }
}

void Form::BindMethods() {
  std::vector<std::string> bound;
  // Goes from the class up through its bases. A name met before is skipped, so an overridden
  // method is bound once and one click doesn't call it twice.
  for (const ClassInfo* info = &_component.Class(); info != nullptr; info = info->Super()) {
    for (const MethodInfo& method : info->OwnMethods()) {
      const std::string name = MethodButton(method.Name);
      if (name.empty() || std::find(bound.begin(), bound.end(), method.Name) != bound.end()) {
        continue;
      }
      bound.push_back(method.Name);
      const std::string stem = ButtonStem(name);
      const auto find = [&]() -> Ref<Button> {
        if (stem == "close" && _close) {
          return _close;
        }
        const auto found = std::find_if(_buttons.begin(), _buttons.end(),
                                        [&stem](const auto& button) { return button.first == stem; });
        return found == _buttons.end() ? nullptr : found->second;
      };
      // AddButton files the new button under the same stem, so the second search below finds it.
      if (!find()) {
        AddButton(name, nullptr);
      }
      find()->OnClick.Add(Ref<Managed>(_component), method.Name);
    }
  }
}

// ---- texts

bool Form::FillText(const Slot& slot) {
  if (!Wants<Label>(slot.Wanted) && !Wants<LocalisedLabel>(slot.Wanted) && !Wants<LocalisedParams>(slot.Wanted)) {
    return false;
  }
  const std::string stem = TextStem(slot.Name);
  // A reference into the map: the label assigned below is what the next slot with this stem finds.
  Ref<Label>& label = _texts[stem];
  if (!label) {
    // "yesBtnLabel" has the text stem "yesBtn" and from that the button stem "yes", which leads to
    // the caption of that button instead of a new label.
    const bool onButton = Has(stem, {"btn", "button"});
    for (const auto& [name, button] : _buttons) {
      if (onButton && name == ButtonStem(stem)) {
        label = button->Owner().Child("Caption")->Get<Label>();
      }
    }
  }
  if (!label) {
    // There is one heading. A further "title" becomes a block of text, as the word stands in both
    // lists, while a further "header" becomes a row with a value.
    const bool title = !_titled && Has(stem, {"title", "header", "caption"});
    const bool text = Has(stem, {"msg", "message", "desc", "info", "text", "title", "tip"});
    if (title) {
      label = Look::Text(_body, slot.Name, {}, _title, Theme::TITLE_SIZE, WidgetPivot::Center);
      label->SetFont(Font::Bold());
      // The width is 0 because Arrange sets it; only the height counts for entries of this kind.
      _entries.push_back({Entry::Part::Title, label, {0, Theme::TITLE_SIZE + Theme::GAP}, {}});
      _titled = true;
    } else if (text) {
      label = Look::Text(_body, slot.Name, {}, {}, Theme::TEXT_SIZE, WidgetPivot::Center);
      _entries.push_back({Entry::Part::Text, label, {0, Theme::TEXT_SIZE * 4}, {}});
    } else {
      label = Look::Text(_body, slot.Name, {}, {}, Theme::TEXT_SIZE, WidgetPivot::Right);
      AddValue(label, stem);
    }
  }
  const Ref<Object> object(label->Owner());
  Component* target = label.Get();
  if (!Wants<Label>(slot.Wanted)) {
    // The parameters stand beside a localised label, so that one is made even when the field asks
    // only for them.
    Need<LocalisedLabel>(object);
    target = Wants<LocalisedParams>(slot.Wanted) ? static_cast<Component*>(Need<LocalisedParams>(object).Get())
                                                 : Need<LocalisedLabel>(object).Get();
  }
  return slot.Type->SetTarget(slot.Place, target);
}

// A row: what it is on the left, the value on the right.
void Form::AddValue(const Ref<Widget>& frame, const std::string& name) {
  // The caption hangs below the value's own object and moves with it, which is why Put has to
  // convert its place.
  const Ref<Label> caption = Look::Text(Ref<Object>(frame->Owner()), "Name", {}, Look::Readable(name),
                                        Theme::SMALL_SIZE, WidgetPivot::Left, Theme::TEXT_DIM);
  caption->SetMaxLines(1);
  _entries.push_back({Entry::Part::Value, frame, {0, Theme::ROW_HEIGHT}, caption});
}

// ---- lists: scroll view, panel, grid and container are parts of one

Ref<ScrollView> Form::List(const std::string& name) {
  // Whichever field comes first makes the list, and the others get parts of the same one. The
  // entry holds the parent of the scroll view's object, so the whole is placed and not just the
  // inner part.
  if (!_list) {
    _list = Look::List(_body, name, {0, 0, _width, LIST_HEIGHT});
    _entries.push_back({Entry::Part::List, _list->Owner().Parent()->Get<Widget>(), {0, LIST_HEIGHT}, {}});
  }
  return _list;
}

bool Form::FillList(const Slot& slot) {
  const ClassInfo* wanted = slot.Wanted;
  if (Wants<ScrollView>(wanted)) {
    // A panel or grid field may have made the list already, and the first scroll view field then
    // joins it. Only when an earlier slot wanted a scroll view too does a new list begin.
    // Addresses tell which slot is earlier, as both lie in _slots.
    if (_list && std::any_of(_slots.begin(), _slots.end(),
                             [&](const Slot& other) { return &other < &slot && Wants<ScrollView>(other.Wanted); })) {
      _list = nullptr;  // a second list
    }
    return slot.Type->SetTarget(slot.Place, List(slot.Name).Get());
  }
  if (Wants<Panel>(wanted) && Has(slot.Name, {"scroll", "list", "clip"})) {
    return slot.Type->SetTarget(slot.Place, List(slot.Name)->Panel().Get());
  }
  if (Wants<Arranger>(wanted)) {
    const Ref<Object> content = List(slot.Name)->Owner().Child("Content");
    // Content takes one arranger. If it has one, the list is let go and the slot tried again with
    // a new one; this needs Look::List to make content without an arranger, or it would repeat
    // without end.
    if (const Ref<Arranger> other = content->Get<Arranger>()) {
      _list = nullptr;
      return FillList(slot);
    }
    const Ref<Component> arranger = content->Add(*wanted);
    if (const Ref<Grid> grid = arranger.As<Grid>()) {
      // One cell per line, as wide as the column and two rows high.
      grid->SetMaxPerLine(1);
      grid->SetCellSize({_width, Theme::ROW_HEIGHT * 2});
    }
    return slot.Type->SetTarget(slot.Place, arranger.Get());
  }
  if (wanted == nullptr && Has(slot.Name, {"container", "content", "items", "list"})) {
    return slot.Type->SetTarget(slot.Place, List(slot.Name)->Owner().Child("Content").Get());
  }
  return false;
}

// ---- other widgets

bool Form::FillWidget(const Slot& slot) {
  const ClassInfo* wanted = slot.Wanted;
  // Only a first size: Put sets the final one once the columns are known.
  const Rectangle row{0, 0, _width / 2, Theme::ROW_HEIGHT};
  Ref<Component> made;
  if (Wants<Slider>(wanted)) {
    made = Look::Bar(_body, slot.Name, row);
  } else if (Wants<TextInput>(wanted)) {
    made = Look::Input(_body, slot.Name, row);
  } else if (Wants<PopupList>(wanted)) {
    made = Look::Choice(_body, slot.Name, row);
  }
  if (made) {
    AddValue(made->Get<Widget>(), Without(Bare(slot.Name), {"Slider", "Input", "Field", "List"}));
    return slot.Type->SetTarget(slot.Place, made.Get());
  }
  if (!Wants<Widget>(wanted)) {
    return false;
  }
  const Ref<Object> object = Object::CreateChild(_body, slot.Name);
  object->SetLayer(_body->Layer());
  const Ref<Widget> widget = object->Add(*wanted).As<Widget>();
  if (!widget) {
    return false;
  }
  const Ref<SpriteWidget> sprite = widget.As<SpriteWidget>();
  const Ref<PictureWidget> picture = widget.As<PictureWidget>();
  // A background follows the body's size and gets no entry, so Arrange neither places it nor
  // counts it.
  if (picture && Has(slot.Name, {"background", "back", "bg", "frame"})) {
    widget->AnchorTo(_body);
    object->MoveToFirst();
    if (sprite) {
      sprite->SetSpriteName("RoundedFrame");
      sprite->SetKind(PictureKind::Sliced);
      sprite->SetColour(Theme::LINE);
    }
  } else if (sprite && Has(slot.Name, {"progress", "fill", "bar"})) {
    sprite->SetSpriteName("Rounded");
    sprite->SetKind(PictureKind::Filled);
    sprite->SetColour(Theme::ACCENT);
    AddValue(widget, Without(Bare(slot.Name), {"Sprite"}));
  } else if (picture) {
    if (sprite) {
      const std::string icon = IconFor(slot.Name);
      // Without a fitting icon a circle in the colour of lines marks the spot.
      sprite->SetSpriteName(icon.empty() ? "Circle" : icon);
      sprite->SetColour(icon.empty() ? Theme::LINE : Theme::TEXT);
    } else if (const Ref<TextureWidget> texture = widget.As<TextureWidget>()) {
      texture->SetFixedAspect(true);
    }
    _entries.push_back({Entry::Part::Picture, widget, {Theme::ICON_SIZE, Theme::ICON_SIZE}, {}});
  }
  // A widget that is neither a sprite nor a picture reaches this without an entry: its field is
  // filled, but Arrange gives it no place.
  return slot.Type->SetTarget(slot.Place, widget.Get());
}

// An object is switched on and off to tell something: a mark with its name, unless it only holds others.
void Form::FillObject(const Slot& slot) {
  const std::string icon = IconFor(slot.Name);
  // "readyObj" gets its name as a mark, "mainObj" doesn't. An icon goes before both, so this
  // counts only for names without one.
  const bool marks = Has(slot.Name, {"obj", "mark", "indicator"}) && !Has(slot.Name, {"main", "root", "parent"});
  Ref<Object> object;
  if (!icon.empty()) {
    const Ref<SpriteWidget> sprite = Look::Icon(_body, slot.Name, {0, 0, Theme::ICON_SIZE, Theme::ICON_SIZE}, icon);
    _entries.push_back({Entry::Part::Picture, sprite, {Theme::ICON_SIZE, Theme::ICON_SIZE}, {}});
    object = Ref<Object>(sprite->Owner());
  } else if (marks) {
    const Ref<Label> label =
        Look::Text(_body, slot.Name, {}, Look::Readable(Without(Bare(slot.Name), {"Object", "Obj", "GO"})),
                   Theme::SMALL_SIZE, WidgetPivot::Center, Theme::ACCENT);
    _entries.push_back({Entry::Part::Picture, label, {Theme::ICON_SIZE, Theme::ICON_SIZE}, {}});
    object = Ref<Object>(label->Owner());
  } else {
    // Has no entry and shows nothing by itself; it is there so that the field isn't empty.
    object = Object::CreateChild(_body, slot.Name);
    object->SetLayer(_body->Layer());
  }
  slot.Type->SetTarget(slot.Place, object.Get());
}

// A component of the game gets a form within this one, all others just exist.
void Form::FillOther(const Slot& slot) {
  // A class that holds itself, directly or through others, would lead to forms without end. Its
  // field stays empty, and so do fields for components in the deepest form.
  const bool again = std::find(filling.begin(), filling.end(), slot.Wanted) != filling.end();
  if (again || filling.size() >= DEEPEST) {
    return;
  }
  const Ref<SpriteWidget> box = Look::Box(_body, slot.Name, {}, Theme::SUB_PANEL);
  const Ref<Object> object(box->Owner());
  Ref<Component> component;
  // The box must exist before the component can be added to it, so it is destroyed again when that
  // fails, and the field stays empty.
  try {
    component = object->Add(*slot.Wanted);
  } catch (const InvalidOperation&) {  // abstract: nobody can say which one it should be
    DestroyNow(object, true);
    return;
  }
  if (Wants<Tween>(slot.Wanted) || Wants<Anchor>(slot.Wanted) || Wants<Camera>(slot.Wanted)) {
    component->SetEnabled(false);  // until somebody starts it
  }
  // The box itself turns into the picture here. Without a fitting icon it shows nothing but still
  // takes up a place.
  if (Wants<Anchor>(slot.Wanted)) {
    box->SetKind(PictureKind::Simple);
    box->SetSpriteName(IconFor(slot.Name));
    box->SetColour(Theme::TEXT);
    _entries.push_back({Entry::Part::Picture, box, {Theme::ICON_SIZE, Theme::ICON_SIZE}, {}});
  } else {
    // Narrower by the two margins that the inner form adds again in Arrange, so that it comes out
    // as wide as the column around it.
    Form form(*component, object, _width - 2 * Theme::GAP, Look::Readable(Bare(slot.Name)));
    form._isInner = true;
    const Vec2 size = form.Build();
    if (size.x > 0) {
      _entries.push_back({Entry::Part::Form, box, size, {}});
    } else {
      box->SetSpriteName({});
      box->SetSize(0, 0);
    }
  }
  slot.Type->SetTarget(slot.Place, component.Get());
}

// ---- places

namespace {

// Rows of equal parts, centred below each other.
struct Flow {
  float Width;
  float Gap;
  // n parts have n - 1 gaps, so one gap is added to the width: 380 wide with parts of 120 and gaps
  // of 10 is 390 / 130, which is 3. At least 1, as the result serves as a divisor.
  int PerLine(float part) const { return std::max(1, static_cast<int>((Width + Gap) / (part + Gap))); }
  float Height(std::size_t count, const Vec2& part) const {
    const std::size_t line = static_cast<std::size_t>(PerLine(part.x));
    // Rounded up: 7 parts at 3 per line take 3 lines with 2 gaps. No parts must give 0, since the
    // formula would come to minus one gap.
    const float lines = static_cast<float>((count + line - 1) / line);
    return count == 0 ? 0 : lines * part.y + (lines - 1) * Gap;
  }
  // From the top left corner of the whole.
  Rectangle At(std::size_t i, std::size_t count, const Vec2& part, const Vec2& corner) const {
    const std::size_t line = static_cast<std::size_t>(PerLine(part.x));
    const std::size_t row = i / line;
    // A last row that isn't full is centred by its own number: of 7 parts at 3 per line, the
    // seventh stands alone in the middle.
    const float inRow = static_cast<float>(std::min(line, count - row * line));
    const float start = corner.x + (Width - inRow * part.x - (inRow - 1) * Gap) / 2;
    // Heights grow upwards, so rows are subtracted, and the part's own height leads down to its
    // lower left corner.
    return {start + static_cast<float>(i % line) * (part.x + Gap),
            corner.y - static_cast<float>(row) * (part.y + Gap) - part.y, part.x, part.y};
  }
};

}  // namespace

void Form::Put(const Entry& entry, const Rectangle& place) const {
  if (!entry.Caption) {
    Look::Place(*entry.Frame, place);
    return;
  }
  const float name = std::round(place.width * 0.45f);
  // Of a row 380 wide, 171 go to the name and 209 to the value, which also keeps 3 free above and
  // below.
  Look::Place(*entry.Frame, {place.x + name, place.y + 3, place.width - name, place.height - 6});
  // Read only after the frame was placed: the caption's place is counted from the frame, so the
  // old position would put it elsewhere.
  const Vec3 at = entry.Frame->Owner().LocalPosition();
  Look::Place(*entry.Caption, {place.x - at.x, place.y - at.y, name - Theme::GAP / 2, place.height});
}

Vec2 Form::Arrange() {
  if (_entries.empty() && _buttons.empty() && !_close) {
    return {};
  }
  // An inner form without a title gets one in any case, an outer one only with more than two
  // parts.
  if (!_titled && (_isInner || _entries.size() + _buttons.size() > 2)) {
    const int size = _isInner ? Theme::SMALL_SIZE : Theme::TITLE_SIZE;
    const Ref<Label> label =
        Look::Text(_body, "Title", {}, _title, size, WidgetPivot::Center, _isInner ? Theme::TEXT_DIM : Theme::TEXT);
    _entries.push_back({Entry::Part::Title, label, {0, static_cast<float>(size + Theme::GAP)}, {}});
  }
  // The indexes below need titles first, then pictures, then the rest, so the order of the values
  // in Part matters. Being stable, the sort keeps the fields' order within each part.
  std::stable_sort(_entries.begin(), _entries.end(), [](const Entry& a, const Entry& b) { return a.Is < b.Is; });

  const float gap = Theme::GAP;
  const float margin = _isInner ? Theme::GAP : Theme::MARGIN;
  const auto count = [this](Entry::Part part) {
    return static_cast<std::size_t>(
        std::count_if(_entries.begin(), _entries.end(), [part](const Entry& entry) { return entry.Is == part; }));
  };
  const std::size_t titles = count(Entry::Part::Title);
  const std::size_t pictures = count(Entry::Part::Picture);
  float head = 0;
  for (std::size_t i = 0; i < titles; ++i) {
    head += _entries[i].Size.y + gap;
  }

  // Everything else stands in columns of about the same height.
  const auto spaceBelow = [gap](const Entry& entry) { return entry.Is == Entry::Part::Value ? gap / 3 : gap; };
  // Called again after the rows were made lower, since the number of columns and the breaks
  // between them depend on the sum.
  const auto measure = [&] {
    float whole = 0;
    for (std::size_t i = titles + pictures; i < _entries.size(); ++i) {
      whole += _entries[i].Size.y + spaceBelow(_entries[i]);
    }
    return whole;
  };
  float whole = measure();
  const Vec2 icon(Theme::ICON_SIZE, Theme::ICON_SIZE);
  // How high a column may be before the form passes HIGHEST, with one row of buttons and one of
  // pictures set aside.
  const float room = HIGHEST - head - 2 * margin - Theme::BUTTON_HEIGHT - 2 * gap - (pictures > 0 ? icon.y : 0);
  constexpr float MOST_COLUMNS = 3;
  // If three columns can't hold everything, the value rows give up a fifth of their height. What
  // is still too high gets scaled down in Fill.
  if (whole > MOST_COLUMNS * room) {
    for (Entry& entry : _entries) {
      entry.Size.y = entry.Is == Entry::Part::Value ? Theme::ROW_HEIGHT * 0.8f : entry.Size.y;
    }
    whole = measure();
  }
  // 900 in all with room for 400 gives 3 columns. An inner form keeps to one, as it has to fit
  // into a column itself.
  const float columns = _isInner ? 1 : std::clamp(std::ceil(whole / room), 1.0f, MOST_COLUMNS);
  const float width = columns * (_width + gap) - gap;
  const Flow flow{width, gap};
  const float picturesHeight = flow.Height(pictures, icon);

  std::vector<Vec2> places;  // top left corners, from that of the columns
  Vec2 corner;
  float lowest = 0;
  for (std::size_t i = titles + pictures; i < _entries.size(); ++i) {
    const float height = _entries[i].Size.y;
    // Breaks when more than half of the entry would pass the column's share, but not before a
    // column's first entry nor after the last column. For 600 in 2 columns the share is 300: at
    // 250, an entry 120 high would have its middle at 310 and begins the next one.
    if (corner.y > 0 && corner.y + height / 2 > whole / columns && corner.x + _width + gap < width) {
      corner = {corner.x + _width + gap, 0};
    }
    places.push_back(corner);
    corner.y += height + spaceBelow(_entries[i]);
    // The entry's own space is swapped for a full gap, so the buttons keep their distance even
    // below a value row.
    lowest = std::max(lowest, corner.y - spaceBelow(_entries[i]) + gap);
  }

  std::size_t longest = 0;
  for (const auto& [stem, button] : _buttons) {
    longest = std::max(longest, Length16(button->Owner().Child("Caption")->Get<Label>()->Text()));
  }
  // All buttons are equally wide, by an estimate of 11 for each unit of the longest caption's
  // length and not by measuring: 12 units ask for 132 and two gaps.
  const Vec2 push(std::clamp(static_cast<float>(longest) * 11 + 2 * gap, static_cast<float>(Theme::BUTTON_MIN_WIDTH),
                             std::min(260.0f, width)),
                  _isInner ? Theme::ROW_HEIGHT + 4 : Theme::BUTTON_HEIGHT);
  const float buttonsHeight = flow.Height(_buttons.size(), push);

  // Title, pictures and columns each bring the gap below them. Without buttons nothing follows,
  // and the last gap is taken off again.
  const Vec2 size(width + 2 * margin, 2 * margin + head + picturesHeight + (pictures > 0 ? gap : 0) + lowest +
                                          buttonsHeight - (buttonsHeight > 0 ? 0 : gap));
  float top = size.y / 2 - margin;
  const float left = -width / 2;
  // Kept free on both sides and not just at the cross, so that the title stays in the middle.
  const float cross = _close ? Theme::BUTTON_HEIGHT : 0;
  for (std::size_t i = 0; i < titles; ++i) {
    const float height = _entries[i].Size.y;
    Put(_entries[i], {left + cross, top - height, width - 2 * cross, height});
    top -= height + gap;
  }
  for (std::size_t i = 0; i < pictures; ++i) {
    Put(_entries[titles + i], flow.At(i, pictures, icon, {left, top}));
  }
  // The steps down repeat the sums in size, so a change to one needs the same change in the other,
  // or the parts leave the box.
  top -= picturesHeight + (pictures > 0 ? gap : 0);
  for (std::size_t i = 0; i < places.size(); ++i) {
    const Entry& entry = _entries[titles + pictures + i];
    // The places count downwards from the top left of the columns, hence the subtraction.
    Put(entry, {left + places[i].x, top - places[i].y - entry.Size.y, _width, entry.Size.y});
  }
  top -= lowest;
  for (std::size_t i = 0; i < _buttons.size(); ++i) {
    Look::Place(*_buttons[i].second->Get<Widget>(), flow.At(i, _buttons.size(), push, {left, top}));
  }
  if (_close) {
    const float side = Theme::ROW_HEIGHT;
    // Placed from the form's outer corner, apart from the flow, so it takes no room from the
    // buttons.
    Look::Place(*_close->Get<Widget>(), {size.x / 2 - side - gap, size.y / 2 - side - gap, side, side});
    // Counted from the middle of the button, a quarter of its side each way, so the cross is half
    // as large.
    Look::Icon(Ref<Object>(_close->Owner()), "Cross", {-side / 4, -side / 4, side / 2, side / 2}, "Cross");
  }
  return size;
}

}  // namespace engine
