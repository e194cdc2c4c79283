/*
 * Counts down an item with a duration on a TimerPanel and turns the hand of a TimerClockView, both
 * built from JSON. The items go into the DurationManager, frames are run by hand, and the label
 * and the end callback are then compared with the time that has passed. A frame lasts 0.02 seconds
 * here, so Run(60) means 1.2 seconds.
 */
#include "ui/framework/widgets/TimerPanel.h"

#include "engine/ui/LocalisedLabel.h"
#include "profile/DurationManager.h"
#include "tests/ui/framework/widgets/Live.h"

namespace {

using engine::Ref;
using GameUI::Additional::TimerClockView;
using GameUI::Additional::TimerPanel;

class Rent : public IItemWithDuration {
 public:
  Rent(int id, float seconds) : _id(id) { SetDuration(::Duration(seconds)); }
  int HashForDurationManager() const override { return _id; }

 private:
  int _id;
};

class TimerPanelTest : public test::WidgetTest {
 protected:
  TimerPanelTest()
      : Timer(Make<TimerPanel>(R"({"components": [{"type": "Label"}, {"type": "LocalisedLabel"},
          {"type": "LocalisedParams"}, {"type": "GameUI.Additional.TimerPanel", "fields": {
            "_timerLocLabel": {"ref": ""}, "_timerParams": {"ref": ""}}}]})")) {
    DurationManager::Instance().Init();
  }
  std::string Text() const { return Timer->Get<engine::Label>()->Text(); }
  Ref<TimerPanel> Timer;
};

TEST_F(TimerPanelTest, CountsDownItsOwnItem) {
  const auto rent = std::make_shared<Rent>(1, 5.0f);
  const auto other = std::make_shared<Rent>(2, 2.0f);
  DurationManager::Instance().Add(rent);
  DurationManager::Instance().Add(other);
  int ends = 0;
  Timer->InitCallbacks([&ends] { ++ends; });
  Run(60);
  EXPECT_EQ(Text(), "");  // nothing to show yet

  Timer->Init(rent);
  // Of the 5 seconds 1.2 have passed, and the 3.8 that are left read as 4.
  Timer->UpdateTimer();
  EXPECT_EQ(Text(), "4 sec");
  RunSeconds(2);  // the other one ends
  EXPECT_EQ(Text(), "2 sec");
  EXPECT_EQ(ends, 0);

  Timer->Owner().SetActive(false);
  // A hidden panel leaves its label alone while the item runs on. With 0.8 seconds left, switching
  // it on writes "1 sec" without waiting for a frame.
  RunSeconds(1);
  EXPECT_EQ(Text(), "2 sec");
  Timer->Owner().SetActive(true);
  EXPECT_EQ(Text(), "1 sec");
  RunSeconds(2);
  EXPECT_EQ(ends, 1);
}

TEST_F(TimerPanelTest, TheHandOfAClockTurnsByDegreesInASecond) {
  const Ref<TimerClockView> clock = Make<TimerClockView>(
      R"({"components": [{"type": "GameUI.Additional.TimerClockView", "fields": {
        "_arrowTr": {"ref": "Hand"}, "_rotSpeed": -90}}], "children": [{"name": "Hand"}]})");
  RunSeconds(1);
  // One second at -90 degrees a second ends at -90, which the angles give as 270.
  EXPECT_NEAR(clock->Owner().Child("Hand")->LocalAngles().z, 270, 0.1f);
  clock->SetState(false);
  EXPECT_FALSE(clock->Owner().ActiveSelf());
}

}  // namespace
