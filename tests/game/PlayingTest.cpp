/*
 * Tests the player that the other tests steer the game with: its steps, the messages when one
 * fails, and the collecting of complaints. Most tests write a small scene, load it and then act on
 * it by name, either through Player or as a line of script. A step that can't be done throws
 * StepFailed, whose message says why.
 */
#include "client/play/Script.h"
#include "engine/assets/Template.h"
#include "engine/core/Frame.h"
#include "engine/localisation/Localisation.h"
#include "engine/scenes/Scenes.h"
#include "engine/ui/TextInput.h"
#include "tests/support/GameTest.h"

namespace {

using engine::Object;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

class PlayingTest : public test::GameTest {
 protected:
  // The children are pasted into the JSON as they are, so they must be valid and separated by
  // commas. The frames afterwards let the new scene settle before it is touched.
  void Show(const std::string& children) {
    WriteAsset("Scenes/Test.scene", R"({"roots": [{"part": "Screen", "children": [)" + children + "]}]}");
    engine::Scenes::Load("Test");
    Run(3);
  }
  // An empty result means that the step was done. With strict set, an error logged during the step
  // makes it fail as well.
  std::string FailureOf(const std::string& step, bool strict = false) {
    try {
      client::Complaints complaints;
      client::Script(Player, complaints, strict).Do(step);
    } catch (const client::StepFailed& failure) {
      return failure.Message();
    }
    return "";
  }
};

TEST_F(PlayingTest, TwoPlayersWalkThroughTheirMenus) {
  Launch();
  test::OtherClient& other = LaunchOther();
  Player.Tap("MainMenuHead/Settings");
  other.Do("tap MainMenuHead/Player\nsee MainMenuHead/Back");
  EXPECT_EQ(Player.Read("MainMenuHead/Title"), "SETTINGS");
  // Both clients are connected to the same server, one link each.
  EXPECT_EQ(Server.Links("gm").size(), 2u);
  Player.Wait(1);
  Screenshot("Settings");
  Player.Hold("escape");
  Player.WaitUntilGone("MainMenuHead/Back");
}

TEST_F(PlayingTest, AStepSaysWhyItCantBeDone) {
  // The Lid and the button beneath it share the middle of the screen, and the Lid comes later, so
  // it lies on top and takes the touch. The others are moved 100 or 200 away to stay clear of it.
  Show(R"({"part": "Button", "text": "Free", "at": [0, 200]},
          {"part": "Button", "text": "Hidden", "active": false},
          {"part": "Button", "text": "Off", "Button.IsEnabled": false, "at": [0, 100]},
          {"part": "Button", "text": "Beneath it"}, {"name": "Lid", "size": 80, "TouchArea": {}},
          {"part": "Label", "text": "Words", "at": [0, -200]})");
  // The names also show how things are found: "off" matches Off in spite of its case, quotes hold
  // a name with spaces together, and a star stands for the rest of a word.
  const std::pair<const char*, const char*> cases[] = {{"tap Hidden", "is hidden"},
                                                       {"tap off", "is disabled"},
                                                       {"tap \"Beneath it\"", "covered by UI Root/Screen/Lid"},
                                                       {"tap Wor*", "takes no touches"},
                                                       {"tap Nothing", "is nowhere"},
                                                       {"gone Free 1", "in vain"},
                                                       {"lift Free", "No finger"},
                                                       {"jump", "no step"},
                                                       {"see Free 1 2", "more words"},
                                                       {"key hyper", "no key"}};
  for (const auto& [step, failure] : cases) {
    EXPECT_THAT(FailureOf(step), HasSubstr(failure)) << step;
  }
  // The same button can be tapped, so the failures above come from the steps and not from the
  // scene.
  EXPECT_EQ(FailureOf("tap Free"), "");
}

TEST_F(PlayingTest, ListsAreScrolledAndLinesTyped) {
  std::string rows;
  for (int i = 0; i < 20; ++i) {
    rows += (i == 0 ? "" : ",") + (R"({"part": "Cell", "name": "Row)" + std::to_string(i) + "\"}");
  }
  Show(R"({"part": "Input", "dock": "Top"}, {"part": "List", "size": [400, 300], "children": [)" + rows + "]}");
  EXPECT_FALSE(Player.Sees("Row17"));
  Player.ScrollTo("Row17");
  Player.Tap("Row17");
  // Scrolling down to Row17 must have moved the first row out of view.
  EXPECT_FALSE(Player.Sees("Row0"));
  Player.Tap("Input");
  // The line break ends the entry and must not become part of the value.
  Player.Type("Привет\n");
  EXPECT_EQ(Object::FindFirst<engine::TextInput>()->Value(), "Привет");
}

TEST_F(PlayingTest, WhatIsMissingIsAComplaint) {
  Allow("");
  // Has to exist before the scene is shown, since it gathers what is reported from then on.
  client::Complaints complaints;
  Show(R"({"part": "Label", "term": "Gui/nowhere"}, {"part": "Label", "term": "A clan's name"}, {"sprite": "NoSuch"})");
  engine::Assets::Load<Object>("Sounds/Silence");
  engine::Guarded([] { throw engine::InvalidOperation("Thrown"); });
  engine::Log::Warning("Only a warning");
  // The list must match exactly. So neither the plain words "A clan's name", which are no known
  // term, nor the warning may count as complaints.
  EXPECT_THAT(complaints.Take(), UnorderedElementsAre("Missing term Gui/nowhere", "Missing sprite NoSuch",
                                                      "Missing asset Sounds/Silence", HasSubstr("Thrown")));
  // The error is logged only when the main thread gets to it, during the wait, and the strict step
  // must still fail with its text.
  engine::PostToMainThread([] { engine::Log::Error("Meanwhile"); });
  EXPECT_EQ(FailureOf("wait 0.1", true), "Meanwhile");
}

}  // namespace
