#pragma once

#include "engine/core/Layers.h"
#include "ui/social/notifications/TopHoverViews.h"

// Each shows its notices while it is enabled, and when it starts the last one that came before, as in a battle.
namespace GameUI::TopHoverNotifications {

// While an invitation is shown, the windows take no touches.
class SquadTopHoverNotificationsManager : public engine::Component {
 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);
  void OnInvitationReceived(const Squad::ReceivedInvitation& invite);
  void OnInvitationWithdrawn(int squadID);
  void WithdrawInvitation() { _notificationView->ResetView(); }

  engine::Ref<SquadInviteView> _notificationView;
  engine::LayerMask _topHoverLayerMask;

  COMPONENT(SquadTopHoverNotificationsManager, engine::Component)
  FIELDS(_notificationView, _topHoverLayerMask)
};

class ClanTopHoverNotificationsManager : public engine::Component {
 public:
  void OnSomeChangesOccurred(ClanNotificationsManager::EventType et, const ClansLogic::ClanPtr& clan);

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);

  engine::Ref<ClanNotificationView> _notificationView;

  COMPONENT(ClanTopHoverNotificationsManager, engine::Component)
  FIELDS(_notificationView)
};

class FriendsTopHoverNotificationsManager : public engine::Component {
 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);
  void ShowAnswer();

  engine::Ref<PrivateMessageView> _privateMsgNotification;
  engine::Ref<InboxFriendRequestAcceptedView> _inboxRequestNotification;

  COMPONENT(FriendsTopHoverNotificationsManager, engine::Component)
  FIELDS(_privateMsgNotification, _inboxRequestNotification)
};

}  // namespace GameUI::TopHoverNotifications
