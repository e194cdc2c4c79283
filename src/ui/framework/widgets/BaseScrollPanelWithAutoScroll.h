#pragma once

#include <functional>

#include "engine/core/Component.h"

namespace engine {
class Panel;
class ScrollView;
class TableLayout;
class Widget;
}  // namespace engine

namespace GameUI {

// A chat that keeps new messages in view, unless the player has scrolled up to read older ones.
class BaseScrollPanelWithAutoScroll : public engine::Component {
 public:
  const engine::Ref<engine::ScrollView>& ScrollView() const { return _scrollView; }
  const engine::Ref<engine::Panel>& ScrollViewPanel() const { return _scrollViewPanel; }
  const engine::Ref<engine::TableLayout>& Table() const { return _table; }

  // Lays out the messages, or has that wait for the next enable while the panel is hidden.
  void Reposition(bool force);
  // Lays out the table with the messages that this adds. The last one before them stays where the player sees it,
  // though older ones may go. True when he was reading the newest, or there was none.
  bool LayOutWith(const std::function<void()>& addItems);
  // Right after a message was added to the table. The player's own messages are always shown.
  void ScrollItemToBottom(const engine::Ref<engine::Object>& addedItem, bool isLocalUserItem, bool restrict,
                          bool force);
  // Whether the lower edge of a message, moved down by an offset in the world, lies in the bottom zone of the view.
  bool DoesMatchesToBottom(const engine::Ref<engine::Object>& item, float offset) const;

 protected:
  // For derived panels, each time they are enabled.
  void ProcessRepositioningOnEnable();

 private:
  engine::Ref<engine::Object> PreviousVisible(const engine::Ref<engine::Object>& item) const;

  engine::Ref<engine::ScrollView> _scrollView;
  engine::Ref<engine::Panel> _scrollViewPanel;
  float _newMsgAutoScrollStrength = 15;
  engine::Ref<engine::TableLayout> _table;
  engine::Ref<engine::Widget> _bottomChatThresholdBounds;
  bool _needRepositionChatTableOnEnable = false;

  COMPONENT(BaseScrollPanelWithAutoScroll, engine::Component)
  FIELDS(_scrollView, _scrollViewPanel, _newMsgAutoScrollStrength, _table, _bottomChatThresholdBounds)
};

}  // namespace GameUI
