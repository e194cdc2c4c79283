/*
 * Checks when a chat-like list follows new messages and when it leaves the reader alone. The
 * fixture builds a panel with five messages and scrolls it to the end; the tests then add
 * messages, call ScrollItemToBottom, let the glide finish with Run and compare the lower edge of
 * the view in content coordinates. Messages are 40 high, so the n-th one ends at -40 * n.
 */
#include "ui/framework/widgets/BaseScrollPanelWithAutoScroll.h"

#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "tests/ui/framework/widgets/Live.h"

namespace {

using engine::Object;
using engine::Ref;

class Chat : public GameUI::BaseScrollPanelWithAutoScroll {
 protected:
  // Lays out on enabling what was added while the panel was hidden; the last test depends on this.
  void OnEnabled() override { ProcessRepositioningOnEnable(); }
  COMPONENT(Chat, GameUI::BaseScrollPanelWithAutoScroll)
  FIELDS()
};
REGISTER(Chat)

// A view of 200 x 100 with messages of 40; its lowest 20 units are the bottom zone.
class AutoScrollTest : public test::WidgetTest {
 protected:
  AutoScrollTest()
      : Panel(Make<Chat>(R"({"components": [{"type": "Chat", "fields": {
          "_scrollView": {"ref": "View"}, "_scrollViewPanel": {"ref": "View"}, "_table": {"ref": "View/Table"},
          "_bottomChatThresholdBounds": {"ref": "Zone"}}}],
        "children": [
          {"name": "Zone", "position": [0, -40, 0], "components": [{"type": "Widget", "fields": {"Width": 200, "Height": 20}}]},
          {"name": "View", "components": [
            {"type": "Panel", "fields": {"Clips": true, "ClipSize": [200, 100]}}, {"type": "ScrollView"}],
           "children": [{"name": "Table", "components": [{"type": "TableLayout"}]}]}]})")) {
    for (int i = 0; i < 5; ++i) {
      AddMessage();
    }
    // The bottom pivot is needed just for this reset, which puts the view at the end of the
    // content. The pivot then goes back to the top left.
    Panel->ScrollView()->SetContentPivot(engine::WidgetPivot::Bottom);
    Panel->ScrollView()->ResetPosition();
    Panel->ScrollView()->SetContentPivot(engine::WidgetPivot::TopLeft);
  }
  Ref<Object> AddMessage() {
    const Ref<engine::Widget> message = engine::UI::AddWidget<engine::Widget>(Panel->Table()->Owner(), "Message");
    // With the pivot at the top, the local y of a message is its upper edge: 0, -40, -80 and so
    // on.
    message->SetPivot(engine::WidgetPivot::Top);
    message->SetSize(180, 40);
    message->Owner().SetLocalPosition({});
    Panel->Reposition(false);
    return message->Owner();
  }
  // Which part of the content is seen last; the first message begins at 0.
  float Bottom() const { return Panel->ScrollViewPanel()->LocalRect().y; }

  Ref<Chat> Panel;
};

TEST_F(AutoScrollTest, NewMessagesAreFollowedByThoseWhoReadTheNewest) {
  // Five messages of 40 end at -200, and the view ends there too.
  EXPECT_NEAR(Bottom(), -200, 0.01f);
  Panel->ScrollItemToBottom(AddMessage(), false, true, false);
  Run(100);
  EXPECT_NEAR(Bottom(), -240, 0.01f);

  // The last message seen ends 20 units below the view: the player reads older ones.
  Panel->ScrollView()->ScrollBy({0, -20, 0});
  // The previous message ends at -240, below the view's edge at -220, so the view stays.
  Panel->ScrollItemToBottom(AddMessage(), false, true, false);
  Run(100);
  EXPECT_NEAR(Bottom(), -220, 0.01f);
  Panel->ScrollItemToBottom(AddMessage(), true, true, false);  // the player's own
  Run(100);
  EXPECT_NEAR(Bottom(), -320, 0.01f);
  // Moves the view past the end, to -420. The previous message ends at -320, above the zone from
  // -420 to -400, yet with the last argument true the list still goes to the new end at -360.
  Panel->ScrollView()->ScrollBy({0, 100, 0});
  Panel->ScrollItemToBottom(AddMessage(), false, true, true);
  Run(100);
  EXPECT_NEAR(Bottom(), -360, 0.01f);
}

TEST_F(AutoScrollTest, HiddenMessagesBeforeTheNewOneDoNotCount) {
  const Ref<Object> table(Panel->Table()->Owner());
  table->Child(4)->SetActive(false);  // that before it ends at -160, above the zone
  Panel->ScrollItemToBottom(AddMessage(), false, true, false);
  Run(100);
  EXPECT_NEAR(Bottom(), -200, 0.01f);

  // This message ends at -160, 20 units above the zone's upper edge at -180. The second argument
  // widens the match: 30 / 360 is enough to bridge that gap, 0 isn't.
  EXPECT_TRUE(Panel->DoesMatchesToBottom(table->Child(3), 30 / 360.0f));
  EXPECT_FALSE(Panel->DoesMatchesToBottom(table->Child(3), 0));
}

TEST_F(AutoScrollTest, AHiddenPanelIsLaidOutWhenItIsShown) {
  Panel->Owner().SetActive(false);
  const Ref<Object> message = AddMessage();
  // The new message stays where AddMessage put it, as an inactive panel isn't laid out. Once
  // shown, it goes below the five others, at -200.
  EXPECT_NEAR(message->LocalPosition().y, 0, 0.01f);
  Panel->Owner().SetActive(true);
  EXPECT_NEAR(message->LocalPosition().y, -200, 0.01f);
}

}  // namespace
