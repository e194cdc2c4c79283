/*
 * Presses toggles, a group of toggles and a selector of numbers, and notes what each of them
 * reports. The events write words into Heard, and Take returns and clears them, so a check covers
 * what happened since the last one. The tests tell apart changes made by code and those made
 * through the button: a toggle and its group report only the second kind, while the selector also
 * reports a value set by Init.
 */
#include "ui/framework/widgets/UIToggle.h"

#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "tests/ui/framework/widgets/Live.h"
#include "ui/framework/widgets/ValueSelectorWithButtons.h"

namespace {

using engine::Ref;
using GameUI::Additional::ComplexUIToggle;
using GameUI::Additional::UIToggle;
using GameUI::Additional::ValueSelectorWithButtons;
using testing::ElementsAre;
using testing::IsEmpty;

// The fixture is an EventTarget so that it can be given as the owner of the handlers it adds.
class UIToggleTest : public test::WidgetTest, public engine::EventTarget {
 protected:
  std::vector<std::string> Take() { return std::exchange(Heard, {}); }
  std::vector<std::string> Heard;
};

// The inside of an object without its opening brace, so that a name can be put before it. Whoever
// uses it writes the brace; the closing one is part of the text.
const std::string TOGGLE = R"("components": [
  {"type": "Button", "fields": {"OnClick": [{"ref": "", "method": "OnBtnClicked"}]}},
  {"type": "GameUI.Additional.UIToggle", "fields": {
    "_onObj": {"ref": "On"}, "_offObj": {"ref": "Off"}, "_btn": {"ref": ""}, "_disableBtnColliderOnActive": true}}],
  "children": [{"name": "On"}, {"name": "Off"}]})";

TEST_F(UIToggleTest, OnlyThePlayersTouchIsTold) {
  const Ref<UIToggle> toggle = Make<UIToggle>("{" + TOGGLE);
  const Ref<engine::Button> button = toggle->Get<engine::Button>();
  toggle->OnStateToggled.Add(this, "log", [this](const Ref<UIToggle>& sender, bool state) {
    EXPECT_EQ(sender->State(), state);
    Heard.push_back(state ? "on" : "off");
  });
  toggle->OnClickedHandlers().Add(this, "log", [this] { Heard.push_back("clicked"); });

  // Set by code, the state changes what is seen and switches the button off, but no handler hears
  // of it.
  toggle->SetState(true);
  EXPECT_THAT(Take(), IsEmpty());
  EXPECT_TRUE(toggle->Owner().Child("On")->ActiveSelf());
  EXPECT_FALSE(toggle->Owner().Child("Off")->ActiveSelf());
  EXPECT_FALSE(button->IsEnabled());

  toggle->SetState(false);
  EXPECT_TRUE(toggle->Owner().Child("Off")->ActiveSelf());
  EXPECT_TRUE(button->IsEnabled());
  // The button's OnClick calls OnBtnClicked on the toggle. The new state is told first, then the
  // click.
  button->OnClicked();
  EXPECT_THAT(Take(), ElementsAre("on", "clicked"));
}

TEST_F(UIToggleTest, AGroupHasOneThatIsOn) {
  const Ref<ComplexUIToggle> group = Make<ComplexUIToggle>(
      R"({"components": [{"type": "GameUI.Additional.ComplexUIToggle", "fields": {
        "_toggles": [{"ref": "A"}, {"ref": "B"}, {"ref": "C"}]}}],
        "children": [{"name": "A", )" +
      TOGGLE + R"(, {"name": "B", )" + TOGGLE + R"(, {"name": "C", )" + TOGGLE + "]}");
  group->OnToggleIndexChanged.Add(
      this, "log", [this](int now, int before) { Heard.push_back(Format("{0} after {1}", now, before)); });
  // One digit for each toggle in the order of _toggles, so "001" means that only C is on.
  const auto states = [&group] {
    std::string text;
    for (const Ref<UIToggle>& toggle : group->Toggles()) {
      text += toggle->State() ? '1' : '0';
    }
    return text;
  };
  Run();

  group->EnableByIndex(0);
  EXPECT_EQ(states(), "100");
  EXPECT_THAT(Take(), IsEmpty());
  (*group)[2]->Get<engine::Button>()->OnClicked();
  EXPECT_EQ(states(), "001");
  EXPECT_THAT(Take(), ElementsAre("2 after 0"));
  // An index outside 0 to 2 changes nothing, so C stays on, and the operator below gives an empty
  // Ref for it.
  group->EnableByIndex(5);
  group->EnableByIndex(-1);
  EXPECT_EQ(states(), "001");
  EXPECT_FALSE((*group)[3]);

  // Switching all off doesn't clear the index remembered last. The next click therefore reports "1
  // after 2", not a change from nothing.
  group->DisableAll();
  EXPECT_EQ(states(), "000");
  (*group)[1]->OnBtnClicked();
  EXPECT_THAT(Take(), ElementsAre("1 after 2"));

  group->SetVisibleStateByIndex(1, false);
  // There is no toggle 7; the call has to pass without effect.
  group->SetVisibleStateByIndex(7, false);
  EXPECT_FALSE((*group)[1]->Owner().ActiveSelf());
}

TEST_F(UIToggleTest, AValueGoesRoundFromOneEndToTheOther) {
  const Ref<ValueSelectorWithButtons> selector = Make<ValueSelectorWithButtons>(
      R"({"components": [{"type": "GameUI.Additional.ValueSelectorWithButtons", "fields": {
        "_leftBtn": {"ref": "Left"}, "_rightBtn": {"ref": "Right"}, "_valueLabel": {"ref": "Value"}}}],
        "children": [{"name": "Left", "components": [{"type": "Button"}]},
                     {"name": "Right", "components": [{"type": "Button"}]},
                     {"name": "Value", "components": [{"type": "Label"}]}]})");
  const Ref<engine::Label> label = selector->Owner().Child("Value")->Get<engine::Label>();
  selector->OnValueChangedEvent.Add(this, "log", [this](int value) { Heard.push_back(std::to_string(value)); });
  const auto text = [](int value) { return "No " + std::to_string(value); };

  // The arguments are the value, the lowest, the highest, the step and the function that makes the
  // text. Init reports the 4 as well, which is the first of the three values heard below.
  selector->Init(4, 0, 4, 1, text);
  EXPECT_EQ(label->Text(), "No 4");
  selector->OnRightBtnClicked();
  EXPECT_EQ(label->Text(), "No 0");
  selector->OnLeftBtnClicked();
  EXPECT_THAT(Take(), ElementsAre("4", "0", "4"));
  selector->Init(3, 0, 4, 3, text);
  // 3 + 3 goes beyond 4 and lands on the lowest value, 0. What is left over isn't carried on.
  selector->OnRightBtnClicked();
  EXPECT_THAT(Take(), ElementsAre("3", "0"));
  // The value is 0 already, so Init neither reports it nor writes the label anew. The text of the
  // new function would show only after a change.
  selector->Init(0, 0, 9, 1, [](int) { return "another text"; });
  EXPECT_EQ(label->Text(), "No 0");
  EXPECT_THAT(Take(), IsEmpty());

  selector->SetButtonsStates(false);
  EXPECT_FALSE(selector->Owner().Child("Left")->ActiveSelf() || selector->Owner().Child("Right")->ActiveSelf());
}

}  // namespace
