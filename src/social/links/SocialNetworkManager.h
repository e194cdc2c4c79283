#pragma once

#include "social/friends/Friend.h"
#include "social/links/CommunityLink.h"
#include "social/links/SquadNews.h"

namespace Vexil::Network::Nexar {
class SocialListener;
}

// The link to the social server. What it says of squads is passed on to SquadController; what it says of friends goes
// into FriendsManager, and is raised here once that has taken it.
class SocialNetworkManager : public CommunityLink, public Vexil::Network::Nexar::Social::SquadNews {
  using ReturnCode = Vexil::Network::Nexar::Social::Operations::ReturnCode;
  using Text = const std::string&;

 public:
  SocialNetworkManager();

  engine::Event<> OnConnectedEvent;
  engine::Event<> OnDisconnectedEvent;

  // After each connection: all friends and requests are new objects then.
  engine::Event<> OnFriendsListInitedOpDone;
  // ---- what the player did
  engine::Event<const Friends::InboxRequestPtr&> OnFriendInboxRequestAcceptanceOpDone;
  engine::Event<const Friends::InboxRequestPtr&> OnFriendInboxRequestRejectionOpDone;
  engine::Event<const Friends::FriendPtr&> OnFriendRemovalOpDone;
  engine::Event<> OnFriendOutboxRequestSendOpDone;
  engine::Event<const Friends::FriendPtr&, const Friends::MessagePtr&> OnFriendPrivateMsgSendOpDone;
  engine::Event<const Friends::OutboxRequestPtr&> OnOutboxFriendRequestCanceledEvent;
  // ---- what others did
  engine::Event<const Friends::OutboxRequestPtr&, const Friends::FriendPtr&> OnOutboxFriendRequestAcceptedEvent;
  engine::Event<const Friends::OutboxRequestPtr&> OnOutboxFriendRequestRejectedEvent;
  engine::Event<const Friends::InboxRequestPtr&> OnInboxFriendRequestReceivedEvent;
  engine::Event<const Friends::InboxRequestPtr&> OnInboxFriendRequestCanceledEvent;
  engine::Event<const Friends::FriendPtr&> OnRemovedFromFriendsEvent;
  engine::Event<const Friends::FriendPtr&, const Friends::MessagePtr&> OnPrivateChatMsgReceivedEvent;
  engine::Event<const Friends::FriendPtr&> OnFriendOnlineStatusChangedEvent;

  void Restart() override;
  void Dispose() override;

  // All senders answer true when the operation went out. Nothing waits for a link that is down, and an answer that was
  // under way when the link was lost never comes.

  // ---- squads, for SquadController
  bool SendOpCreateSquad(Text userName, Text clanTag, std::optional<int> cardID, std::optional<int> logoID,
                         std::optional<std::int16_t> level, Squad::LobbyType type, GameModeType mode, Text mapName);
  bool SendOpJoinSquad(int squadID, Text name, Text clanTag, std::optional<int> cardID, std::optional<int> logoID,
                       std::optional<std::int16_t> level);
  bool SendOpLeaveSquad();
  bool SendOpKickFromSquad(int userID);
  bool SendOpChangeSquadMemberTeam(int userID, int team);
  bool SendOpInviteToSquad(int userID);
  bool SendOpSquadChatMessage(Text text);
  bool SendOpSquadReady(Text battleServerInfoJson, int battleSquadID, const std::optional<engine::Table>& data);
  bool SendOpChangeSquadOptions(Squad::LobbyType type, GameModeType mode, Text map);

  // ---- the player's battle; zeros for none
  bool SendMemberChangedState(int roomID, int serverIPV4);
  bool SendOpChangeState(int roomID, int ipv4);

  // ---- friends
  bool SendOpInitFriendlyList();
  bool SendOpAcceptFriendRequest(int userID);
  bool SendOpRejectFriendRequest(int userID);
  // Not to oneself, nor while a request is open in either direction.
  bool SendOpAddFriendRequest(int userID);
  // Ends a friendship.
  bool SendOpRemoveFriendRequest(int userID);
  bool SendOpCancelOutboxFriendRequest(int userID);
  // It stands in the conversation once the server has taken it. A text that is too long is cut.
  bool SendOpSendPrivateChatMessageRequest(int userID, Text text);

  // For an operation that the server refused. The subject is "Friends" or "Squad": a code can mean something else to
  // each.
  static void ShowErrorPopup(Text subject, ReturnCode code, Text errorDesc);

 protected:
  std::unique_ptr<Listener> MakeListener() const override;
  void Listen(bool listens) override;
  void OnConnected() override;
  void OnLost() override { OnDisconnectedEvent(); }

 private:
  Vexil::Network::Nexar::SocialListener& Link() const;
  void ListenToSquads(bool listens);
  void ListenToFriends(bool listens);

  // To whom, and what; the answers come in the same order.
  std::vector<std::pair<int, std::string>> _privateMessagesOnTheirWay;

  COMPONENT(SocialNetworkManager, engine::Component)
  FIELDS()
};
