#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/Singleton.h"
#include "social/friends/Friend.h"
#include "social/friends/FriendsNotificationsManager.h"
#include "social/links/SocialEvents.h"
#include "social/links/SocialResponses.h"

// The player's friends, and the requests in both directions, as the social server last told them.
class FriendsManager : public Singleton<FriendsManager> {
  using FriendPtr = Friends::FriendPtr;
  using InboxPtr = Friends::InboxRequestPtr;
  using OutboxPtr = Friends::OutboxRequestPtr;
  using Response = Vexil::Network::Nexar::Social::Operations::OperationFriendResponse;

 public:
  static constexpr int MAX_FRIENDS_COUNT = 50;

  // The server has sent the lists.
  bool IsInited() const { return _isInited; }
  Friends::FriendsNotificationsManager& NotificationsManager() { return _notifications; }

  const std::vector<FriendPtr>& AllFriends() const { return _friends; }
  const std::vector<InboxPtr>& InboxFriendRequests() const { return _inbox; }
  const std::vector<OutboxPtr>& OutboxFriendRequests() const { return _outbox; }
  int FriendsCount() const { return static_cast<int>(_friends.size()); }
  int InboxFriendRequestsCount() const { return static_cast<int>(_inbox.size()); }
  int OutboxFriendRequestsCount() const { return static_cast<int>(_outbox.size()); }
  // None, with an error line, for a place that isn't there.
  FriendPtr operator[](int index) const;
  InboxPtr GetInboxFriendRequest(int index) const;
  OutboxPtr GetOutboxFriendRequest(int index) const;

  // None when he is no friend.
  FriendPtr FindFriend(int friendID) const;
  bool IsFriend(int userID) const { return FindFriend(userID) != nullptr; }
  bool HaveInboxRequest(int userID) const;
  bool HaveOutboxRequest(int userID) const;
  bool CanSendFriendRequest(int userID) const;
  bool CanAddOneMoreFriend() const { return FriendsCount() < MAX_FRIENDS_COUNT; }

  // ---- for the link. Each gives what was concerned; none, with an error line, for what doesn't fit the lists.
  void InitFriendsList(const Vexil::Network::Nexar::Social::Operations::FriendlyListResponse& data);
  bool AddLocalUserMessageToFriendConversation(int friendID, const std::string& localUserMsg);
  InboxPtr ProcessInboxRequestAcceptance(const Response& data);
  InboxPtr ProcessInboxRequestRejection(const Response& data);
  FriendPtr ProcessFriendRemoval(const Response& data);
  OutboxPtr ProcessOutboxRequestSending(
      const Vexil::Network::Nexar::Social::Operations::AddFriendRequestResponse& data);
  OutboxPtr ProcessOutboxRequestCancellation(const Response& data);
  OutboxPtr ProcessOutboxRequestAcceptance(const Vexil::Network::Nexar::Social::Event::AcceptFriendEvent& data);
  OutboxPtr ProcessOutboxRequestRejection(const Vexil::Network::Nexar::Social::Event::DeclineFriendEvent& data);
  InboxPtr ProcessInboxRequestReception(const Vexil::Network::Nexar::Social::Event::AddFriendEvent& data);
  InboxPtr ProcessInboxRequestCancellation(const Vexil::Network::Nexar::Social::Event::RemoveInboxEvent& data);
  FriendPtr ProcessRemovingFromFriends(const Vexil::Network::Nexar::Social::Event::RemoveFriendEvent& data);
  // The message is the last of his conversation.
  FriendPtr ProcessPrivateMessageReception(const Vexil::Network::Nexar::Social::Event::PrivateChatMsgEvent& data);
  // The status of somebody with an open request changes too, but gives none.
  FriendPtr ProcessFriendOnlineStatusChanging(const Vexil::Network::Nexar::Social::Event::ChangePlayerStateEvent& data);
  // For a restart of the game. The requests stay until the next list replaces them, and conversations go on with it if
  // the player is the same.
  void Clean();

  // The last answer to a request of the player's that no notice has told yet: only the menu has notices. Then it counts
  // as told.
  struct RequestAnswer {
    std::string Name;
    bool IsYes;
  };
  std::optional<RequestAnswer> TakeUntoldAnswer() { return std::exchange(_untoldAnswer, std::nullopt); }

 private:
  Friends::FriendPtr DropUnreadMessages(Friends::FriendPtr formerFriend);
  OutboxPtr Answered(OutboxPtr request, bool isYes);

  std::vector<FriendPtr> _friends;
  std::vector<FriendPtr> _friendsBeforeRestart;
  int _player = 0;  // whose friends they are
  std::vector<InboxPtr> _inbox;
  std::vector<OutboxPtr> _outbox;
  Friends::FriendsNotificationsManager _notifications;
  std::optional<RequestAnswer> _untoldAnswer;
  bool _isInited = false;
};
