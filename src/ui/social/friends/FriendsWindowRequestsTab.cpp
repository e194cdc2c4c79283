/*
 * Lists the requests of others and sends the player's answers to them. A click on a row only sends
 * the answer: the list changes when the link reports the outcome, and then Fill draws it again
 * from the FriendsManager. The tab listens while it is enabled and reads the requests anew when it
 * is opened.
 */
#include "ui/social/friends/FriendsWindowRequestsTab.h"

#include "engine/ui/Label.h"
#include "network/realtime/ConnectionManager.h"
#include "social/friends/FriendsManager.h"
#include "social/links/SocialNetworkManager.h"
#include "ui/framework/Redrawing.h"

namespace GameUI {

class FriendsWindowRequestsTabScrollItem : public engine::Component {
 public:
  void Fill(const Friends::InboxFriendRequest& request) {
    // The answers need nothing but the ID, so the request itself isn't kept.
    _userID = request.UserID();
    _nameLabel->SetText(request.Name());
    _lvlLabel->SetText(std::to_string(request.Level()));
  }
  void OnAcceptBtnClicked() { ConnectionManager::SocialNetworkManager().SendOpAcceptFriendRequest(_userID); }
  void OnRejectBtnClicked() { ConnectionManager::SocialNetworkManager().SendOpRejectFriendRequest(_userID); }

 private:
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::Label> _lvlLabel;
  int _userID = 0;

  COMPONENT(FriendsWindowRequestsTabScrollItem, engine::Component)
  FIELDS(_nameLabel, _lvlLabel)
  METHODS(OnAcceptBtnClicked, OnRejectBtnClicked)
};

REGISTER(FriendsWindowRequestsTabScrollItem)
REGISTER(FriendsWindowRequestsTab)

void FriendsWindowRequestsTab::OnEnabled() {
  TabView::OnEnabled();
  Listen(true);
  // If the friends haven't arrived yet, OnFriendsListInitedOpDone will call Fill.
  if (FriendsManager::Instance().IsInited()) {
    Fill();
    // Only opening the tab goes back to the start. Fill leaves the scrolling out, so an event
    // doesn't move the list under the player's finger.
    _list.View->ResetPosition();
  }
}

void FriendsWindowRequestsTab::OnDisabled() {
  TabView::OnDisabled();
  // No manager means no link to stop listening to.
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

void FriendsWindowRequestsTab::Listen(bool listens) {
  SocialNetworkManager& link = ConnectionManager::SocialNetworkManager();
  SetRedrawing(listens, this, &FriendsWindowRequestsTab::Fill, link.OnFriendsListInitedOpDone,
               link.OnFriendInboxRequestAcceptanceOpDone, link.OnFriendInboxRequestRejectionOpDone,
               link.OnInboxFriendRequestCanceledEvent, link.OnInboxFriendRequestReceivedEvent);
}

void FriendsWindowRequestsTab::Fill() {
  const std::vector<Friends::InboxRequestPtr>& requests = FriendsManager::Instance().InboxFriendRequests();
  _emptyState->SetActive(requests.empty());
  // Each entry is dereferenced, so the manager's list must hold no null.
  _list.Update<FriendsWindowRequestsTabScrollItem>(requests,
                                                   [](auto& row, const auto& request) { row.Fill(*request); });
}

}  // namespace GameUI
