/*
 * Lays out a table of messages and judges by geometry whether the player is reading the newest:
 * the lower edge of the last message before the new ones must lie in the bottom zone. LayOutWith
 * measures this before it adds items, then shifts the view itself. ScrollItemToBottom comes after
 * the item is in the table, so it looks for the visible message before it.
 */
#include "ui/framework/widgets/BaseScrollPanelWithAutoScroll.h"

#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UI.h"
#include "ui/framework/widgets/GUIHelper.h"

namespace GameUI {

REGISTER(BaseScrollPanelWithAutoScroll)

void BaseScrollPanelWithAutoScroll::Reposition(bool force) {
  if (force || Owner().ActiveInHierarchy()) {
    _table->Reposition();
  } else {
    _needRepositionChatTableOnEnable = true;
  }
}

void BaseScrollPanelWithAutoScroll::ProcessRepositioningOnEnable() {
  // Once asked for, it is done at every enable: messages may have come while nobody saw the panel.
  if (_needRepositionChatTableOnEnable) {
    _table->Reposition();
  }
}

bool BaseScrollPanelWithAutoScroll::LayOutWith(const std::function<void()>& addItems) {
  const std::vector<engine::Ref<engine::Object>> before = _table->Children();
  const engine::Ref<engine::Object> last = before.empty() ? nullptr : before.back();
  // Place and zone must be read before addItems, because the layout that follows can move this
  // message.
  const engine::Vec3 place = last ? last->LocalPosition() : engine::Vec3();
  const bool readsNewest = !last || DoesMatchesToBottom(last, 0);
  addItems();
  Reposition(true);
  if (last && last->LocalPosition() != place) {
    // If the message went from y -300 to -260, the view gets -40, the way back.
    _scrollView->KeepSight(place - last->LocalPosition());
  }
  return readsNewest;
}

void BaseScrollPanelWithAutoScroll::ScrollItemToBottom(const engine::Ref<engine::Object>& addedItem,
                                                       bool isLocalUserItem, bool restrict, bool force) {
  const auto readsNewest = [&] {
    const engine::Ref<engine::Object> previous = PreviousVisible(addedItem);
    return previous && DoesMatchesToBottom(previous, 0);
  };
  // The zone is measured only when neither flag has decided. With no visible message before the
  // new one, the flags alone count.
  if (isLocalUserItem || force || readsNewest()) {
    GUIHelper::ScrollItemToBottom(_scrollView, _scrollViewPanel, addedItem, _newMsgAutoScrollStrength, restrict);
  }
}

engine::Ref<engine::Object> BaseScrollPanelWithAutoScroll::PreviousVisible(
    const engine::Ref<engine::Object>& item) const {
  // Inactive children are passed over. The result is null when no visible child comes before the
  // item, or when the item isn't in the table.
  engine::Ref<engine::Object> previous;
  for (const engine::Ref<engine::Object>& child : _table->Children()) {
    if (child == item) {
      return previous;
    }
    if (child->ActiveSelf()) {
      previous = child;
    }
  }
  return nullptr;
}

bool BaseScrollPanelWithAutoScroll::DoesMatchesToBottom(const engine::Ref<engine::Object>& item, float offset) const {
  const engine::Box message = engine::UI::AbsoluteBounds(item);
  const engine::Box zone = engine::UI::AbsoluteBounds(_bottomChatThresholdBounds->Owner());
  // Both are flat: a depth that differs by a rounding error must not count.
  return zone.Contains({message.Centre.x, message.Lowest().y - offset, zone.Centre.z});
}

}  // namespace GameUI
