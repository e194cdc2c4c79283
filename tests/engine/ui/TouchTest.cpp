/*
 * Checks which object a touch belongs to and what that object hears of it. A thing that writes
 * down its calls stands in for real widgets, and the tests compare its words with the order in
 * which press, drag, release and click must come. Fingers are moved through Touches, which answers
 * at once, so frames are run just where time matters, as for double taps or a button's change of
 * look. Buttons, drag items, listeners and the focus of a text field are tried on the same path.
 */
#include "engine/ui/Button.h"
#include "engine/ui/Look.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Touch.h"
#include "tests/engine/ui/Screen.h"

namespace engine {

// Writes down what it hears.
class TouchedThing : public Component {
 public:
  void OnPress(bool pressed) { Heard.push_back(pressed ? "press" : "release"); }
  void OnClick() { Heard.push_back("click"); }
  void OnDoubleClick() { Heard.push_back("double"); }
  void OnDragStart() { Heard.push_back("start"); }
  // Only the sideways part is noted, rounded to a whole number, so that words can be compared
  // exactly.
  void OnDrag(Vec2 delta) { Heard.push_back("drag " + std::to_string(std::lround(delta.x))); }
  void OnDragEnd() { Heard.push_back("end"); }
  // A touch does not call this by itself as it does the ones above; it is heard when a listener is
  // bound to it.
  void OnBound(bool pressed) { Heard.push_back(pressed ? "bound true" : "bound false"); }
  std::vector<std::string> Heard;

  COMPONENT(TouchedThing, Component)
  FIELDS()
  METHODS(OnPress, OnClick, OnDoubleClick, OnDragStart, OnDrag, OnDragEnd, OnBound)
};
REGISTER(TouchedThing)

class DroppedItem : public DragItem {
 public:
  // Holds what lay under the item when it was dropped.
  Ref<Object> Surface;

 protected:
  void OnItemDropped(const Ref<Object>& surface) override { Surface = surface; }

  COMPONENT(DroppedItem, DragItem)
  FIELDS()
};
REGISTER(DroppedItem)

namespace {

using Words = std::vector<std::string>;

class TouchTest : public test::ScreenTest {
 protected:
  // Makes a square in the middle row of the screen. Things added later lie above earlier ones of
  // the same depth.
  Ref<TouchedThing> AddThing(const std::string& name, float x, int size) {
    const Ref<Widget> widget = Add<Widget>(name, x, 0, size, size);
    widget->Owner().Add<TouchArea>();
    return widget->Owner().Add<TouchedThing>();
  }
  // No time passes between down and up, nor between two calls, so a second call close by is a
  // double click.
  static void Click(float x, float y) {
    Touches::Down(0, Pixel(x, y));
    Touches::Up(0, Pixel(x, y));
  }
};

// The object is null for a click on nothing, so the handler has to check it before asking for the
// name.
TEST_F(TouchTest, ATouchBelongsToTheObjectOnWhichItBegan) {
  const Ref<TouchedThing> thing = AddThing("Thing", 0, 100);
  Words anywhere;
  Touches::OnAnyClick().Add(&*thing, "test",
                            [&](Ref<Object> object) { anywhere.push_back(object ? object->Name() : "nothing"); });
  Click(0, 0);
  EXPECT_EQ(thing->Heard, (Words{"press", "release", "click"}));
  Click(10, 0);
  EXPECT_EQ(thing->Heard.back(), "double");
  Click(300, 0);
  EXPECT_EQ(anywhere, (Words{"Thing", "Thing", "nothing"}));

  thing->Heard.clear();
  Touches::Down(3, Pixel(0, 0));
  Touches::Move(3, Pixel(4, 0));  // too little for a drag
  // The drag starts here and brings all 200 units, with the 4 that were held back before. A touch
  // that became a drag ends without a click.
  Touches::Move(3, Pixel(200, 0));
  EXPECT_EQ(Touches::TouchPosition(), Pixel(200, 0));
  Touches::Up(3, Pixel(200, 0));
  EXPECT_EQ(thing->Heard, (Words{"press", "start", "drag 200", "end", "release"}));
}

// 62 units are 6 mm on a phone.
TEST_F(TouchTest, AFingerMayMissASmallButton) {
  // A small button is met within 31 units of its middle, half of 62. Plus reaches only 15 by
  // itself, so 29 still finds it and 35 falls through to the ground.
  const auto addButton = [this](const std::string& name, float x, int size) {
    AddThing(name, x, size)->Owner().Add<Button>();
  };
  AddThing("Ground", 0, 600);
  addButton("Plus", 0, 30);
  addButton("Minus", 40, 30);
  addButton("Buy", -110, 100);
  const auto touched = [](float x, float y) { return Touches::ObjectAt(Pixel(x, y))->Name(); };
  EXPECT_EQ(touched(0, 29), "Plus");
  EXPECT_EQ(touched(0, 35), "Ground");
  // At 18 the edge of Plus is 3 units away and that of Minus 7; at 22 it is the other way round.
  EXPECT_EQ(touched(18, 0), "Plus") << "the nearer one";
  EXPECT_EQ(touched(22, 0), "Minus");
  // Buy ends at -60, so this misses it by 2 units, but at 100 wide it gets no margin.
  EXPECT_EQ(touched(-58, 0), "Ground") << "Buy is large enough by itself";

  AddThing("Cover", 0, 40);
  EXPECT_EQ(touched(0, 29), "Ground") << "what can't be seen isn't meant";
}

TEST_F(TouchTest, TheTopmostOneIsTouched) {
  const Ref<TouchedThing> low = AddThing("Low", 0, 100);
  const Ref<TouchedThing> high = AddThing("High", 20, 100);  // later in the hierarchy
  EXPECT_EQ(Touches::ObjectAt(Pixel(0, 0))->Name(), "High");
  // Depth beats the order in the hierarchy, which had put High on top.
  low->Get<Widget>()->SetDepth(1);
  EXPECT_EQ(Touches::ObjectAt(Pixel(0, 0))->Name(), "Low");
  // The depth of the panel counts first, and what can't be seen can't be touched.
  const Ref<Panel> front = UI::AddWidget<Panel>(Ref<Object>(Screen->Owner()), "Front");
  high->Owner().SetParent(Ref<Object>(front->Owner()));
  EXPECT_EQ(Touches::ObjectAt(Pixel(0, 0))->Name(), "High");
  front->SetAlpha(0);
  EXPECT_EQ(Touches::ObjectAt(Pixel(0, 0))->Name(), "Low");
  front->SetAlpha(1);
  front->SetClips(true);
  // The region covers 20 to 40 across, so High is cut away at 0 and can still be touched at 30.
  front->SetClipRegion({30, 0}, {20, 20});
  EXPECT_EQ(Touches::ObjectAt(Pixel(0, 0))->Name(), "Low");
  EXPECT_EQ(Touches::ObjectAt(Pixel(30, 0))->Name(), "High");

  // A camera whose mask is empty finds nothing at all.
  Events->SetMask(0);
  EXPECT_FALSE(Touches::ObjectAt(Pixel(0, 0)));
}

TEST_F(TouchTest, ACircleHasNoCorners) {
  const Ref<TouchedThing> thing = AddThing("Thing", 0, 100);
  const Ref<TouchArea> area = thing->Get<TouchArea>();
  area->SetRadius(50);
  EXPECT_TRUE(Touches::ObjectAt(Pixel(0, 48)));
  // This point is inside the square of 100 but about 64 units from the middle, beyond the radius
  // of 50.
  EXPECT_FALSE(Touches::ObjectAt(Pixel(45, 45)));
  // The camera shows 2 world units over 720 pixels, which gives the factor from units to world
  // size.
  EXPECT_NEAR(area->WorldBounds().Size().x, 100 * 2.0f / 720, 1e-5f);
}

// Switching off the parent must finish the touch at once, with the drag ended before the release
// and no click. The later lifting of the finger then adds nothing to the five words.
TEST_F(TouchTest, WhatIsSwitchedOffWhileItIsHeldGetsItsRelease) {
  const Ref<TouchedThing> thing = AddThing("Thing", 0, 100);
  Touches::Down(0, Pixel(0, 0));
  Touches::Move(0, Pixel(40, 0));
  Screen->Owner().SetActive(false);
  EXPECT_EQ(thing->Heard, (Words{"press", "start", "drag 40", "end", "release"}));
  Screen->Owner().SetActive(true);
  Touches::Up(0, Pixel(0, 0));
  EXPECT_EQ(thing->Heard.size(), 5u);
}

// An object has one listener, and asking again returns the same. The object's own methods are
// called before the bound ones, so "press" comes before "bound true".
TEST_F(TouchTest, ListenersInCodeAndInTemplates) {
  const Ref<TouchedThing> thing = AddThing("Thing", 0, 100);
  TouchListener& listener = Listener(Ref<Object>(thing->Owner()));
  EXPECT_EQ(&Listener(Ref<Object>(thing->Owner())), &listener);
  listener.OnClick.Add(thing, &TouchedThing::OnDoubleClick);
  listener.OnPress.Set(thing, &TouchedThing::OnBound);
  Click(0, 0);
  EXPECT_EQ(thing->Heard, (Words{"press", "bound true", "release", "bound false", "click", "double"}));
  listener.Clear();
  thing->Heard.clear();
  // A disabled component hears nothing of its own either, though its object can still be touched.
  thing->SetEnabled(false);
  Click(0, 0);
  EXPECT_TRUE(thing->Heard.empty());
}

TEST_F(TouchTest, Buttons) {
  const Ref<Object> parent(Screen->Owner());
  const Ref<Button> button = Look::PushButton(parent, "Button", {-50, -20, 100, 40}, "Press");
  int clicks = 0;
  button->OnClick.Add(&*button, "count", [&] { ++clicks; });

  Touches::Down(0, Pixel(0, 0));
  EXPECT_EQ(button->State(), ButtonState::Pressed);
  Touches::Move(0, Pixel(30, 10));  // a finger that wanders on a button still means it
  Touches::Up(0, Pixel(30, 10));
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(button->State(), ButtonState::Normal);
  Touches::Down(0, Pixel(0, 0));
  Touches::Up(0, Pixel(200, 0));
  EXPECT_EQ(clicks, 1);

  // SetIsEnabled shows the disabled look, while SetEnabled below only switches the component off.
  button->SetIsEnabled(false);
  Click(0, 0);
  EXPECT_EQ(button->State(), ButtonState::Disabled);
  button->SetIsEnabled(true);
  button->SetEnabled(false);  // no clicks, the look stays
  EXPECT_EQ(button->State(), ButtonState::Normal);
  Click(0, 0);
  EXPECT_EQ(clicks, 1);
  button->SetEnabled(true);

  button->SetNormalSprite("NobodyDrewThis");
  EXPECT_EQ(button->Get<SpriteWidget>()->SpriteName(), "NobodyDrewThis");
  button->Owner().Add<ButtonScaleEffect>();
  // The button vanishes inside its own click. It must be back at full scale and normal colour by
  // then, or it would look held when it is shown again.
  button->OnClick.Add(&*button, "hide", [&] { button->Owner().SetActive(false); });
  Touches::Down(0, Pixel(0, 0));
  Run(3);
  EXPECT_LT(button->Owner().LocalScale().x, 1);
  Touches::Up(0, Pixel(0, 0));
  EXPECT_EQ(clicks, 2);
  EXPECT_EQ(button->Owner().LocalScale().x, 1);
  EXPECT_EQ(button->Get<SpriteWidget>()->Colour(), button->StateColour(ButtonState::Normal));

  // One that is disabled by its own click doesn't keep the look of a held one.
  const Ref<Button> once = Look::PushButton(parent, "Once", {-50, -20, 100, 40}, "Once");
  once->OnClick.Add(&*once, "disable", [&] { once->SetEnabled(false); });
  Touches::Down(0, Pixel(0, 0));
  // The colour changes over some frames, so it needs time to arrive at the pressed one.
  Run(20);
  EXPECT_EQ(once->Get<SpriteWidget>()->Colour(), once->StateColour(ButtonState::Pressed));
  Touches::Up(0, Pixel(0, 0));
  EXPECT_FALSE(once->Enabled());
  EXPECT_EQ(once->Get<SpriteWidget>()->Colour(), once->StateColour(ButtonState::Normal));
}

// As rows are of the first one.
TEST_F(TouchTest, ACopyOfADisabledButtonLooksEnabledWhenItIs) {
  WriteAsset("Button.template",
             R"({"SpriteWidget": {"SpriteName": "On"}, "TouchArea": {}, "Button": {"DisabledSprite": "Off"}})");
  const Ref<Object> parent(Screen->Owner());
  const Ref<Button> first = UI::AddChild(parent, Assets::Load<Button>("Button"));
  first->SetIsEnabled(false);
  // The copy is made while the first button shows "Off". It has to take over "On" as its normal
  // sprite, and not the one that is seen at that moment.
  const Ref<Button> copy = UI::AddChild(parent, first);
  copy->SetIsEnabled(true);
  EXPECT_EQ(copy->Get<SpriteWidget>()->SpriteName(), "On");
}

// What a tap brings up stands under the same finger.
TEST_F(TouchTest, WhatIsNewHearsNoSecondTap) {
  // The question appears under the finger during the click. A tap near the first is dropped, one
  // 150 units away counts at once, and after 0.4 seconds the old place counts again.
  const Ref<TouchedThing> first = AddThing("First", 0, 100);
  Ref<TouchedThing> question;
  Listener(Ref<Object>(first->Owner())).OnClick.Add(&*first, "ask", [&] {
    question = AddThing("Question", 0, 400);
    Touches::IgnoreSecondTap();
  });
  Click(0, 0);
  Click(10, 0);
  EXPECT_TRUE(question->Heard.empty());
  Click(150, 0);
  EXPECT_EQ(question->Heard, (Words{"press", "release", "click"})) << "who knows what he wants needn't wait";
  RunSeconds(0.4f);
  question->Heard.clear();
  Click(10, 0);
  EXPECT_EQ(question->Heard, (Words{"press", "release", "click"}));

  Touches::IgnoreSecondTap();
  question->Heard.clear();
  // Taps 0.2 seconds apart are dropped for 0.8 seconds, longer than the 0.4 that were enough
  // without tapping. By the sixth, at 1.2 seconds, one must have come through, so that impatient
  // tapping cannot lock the screen.
  const auto tapOn = [&](int times) {
    for (int taps = 0; taps < times; ++taps) {
      RunSeconds(0.2f);
      Click(10, 0);
    }
  };
  tapOn(4);
  EXPECT_TRUE(question->Heard.empty());
  tapOn(2);
  EXPECT_FALSE(question->Heard.empty()) << "he means it";
  question->Heard.clear();

  Touches::IgnoreSecondTap();
  // One long frame of 0.5 seconds does not count as time to look, although it is longer than 0.4.
  Time::Test::RunFrame(0.5f);  // so long it took to load it
  Click(10, 0);
  EXPECT_TRUE(question->Heard.empty()) << "he has tapped before he saw it";
  RunSeconds(0.4f);

  Touches::Down(0, Pixel(10, 0));
  Touches::IgnoreSecondTap();  // it changes while it is held
  Touches::Up(0, Pixel(10, 0));
  EXPECT_EQ(question->Heard, (Words{"press", "release"}));
}

// The finger takes the item 5 units right of its middle and keeps that distance, so 105 puts the
// item at 100. The item lies under the finger too, yet the surface it reports is the slot beneath.
TEST_F(TouchTest, ADragItemFollowsTheFingerAndTellsWhereItFell) {
  AddThing("Slot", 100, 60);
  const Ref<Widget> widget = Add<Widget>("Item", 0, 0, 40, 40);
  widget->Owner().Add<TouchArea>();
  const Ref<DroppedItem> item = widget->Owner().Add<DroppedItem>();
  Touches::Down(0, Pixel(5, 0));
  Touches::Move(0, Pixel(105, 10));
  EXPECT_NEAR(widget->Owner().LocalPosition().x, 100, 0.01f);
  EXPECT_NEAR(widget->Owner().LocalPosition().y, 10, 0.01f);
  Touches::Up(0, Pixel(105, 10));
  EXPECT_EQ(item->Surface->Name(), "Slot");
  item->SetInteractable(false);
  Touches::Down(0, Pixel(105, 10));
  Touches::Move(0, Pixel(0, 0));
  Touches::Up(0, Pixel(0, 0));
  EXPECT_NEAR(widget->Owner().LocalPosition().x, 100, 0.01f);
}

// Two fingers make one press, and the release and the click wait for the second to go.
TEST_F(TouchTest, AThingIsHeldUntilItsLastFingerLeaves) {
  const Ref<TouchedThing> thing = AddThing("Thing", 0, 100);
  Touches::Down(1, Pixel(-20, 0));
  Touches::Down(2, Pixel(20, 0));
  Touches::Up(1, Pixel(-20, 0));
  EXPECT_EQ(thing->Heard, (Words{"press"}));
  Touches::Up(2, Pixel(20, 0));
  EXPECT_EQ(thing->Heard, (Words{"press", "release", "click"}));
}

// The button lies outside the field, so its click would take the focus away if that came after the
// handler. A click on nothing does take it.
TEST_F(TouchTest, TheClickThatGivesTheFocusDoesNotTakeItAway) {
  const Ref<TouchedThing> button = AddThing("Write", 0, 100);
  const Ref<TextInput> input = Object::Create("Input")->Add<TextInput>();
  Listener(Ref<Object>(button->Owner())).OnClick.Add(input, &TextInput::Focus);
  Click(0, 0);
  EXPECT_TRUE(input->HasFocus());
  Click(300, 0);
  EXPECT_FALSE(input->HasFocus());
}

}  // namespace

}  // namespace engine
