/*
 * Declares the typed senders that put operations on the social connection, and the events through
 * which decoded answers and pushed news come back. A sender's result tells only whether the
 * operation went out; what the server made of it arrives later, through an event. Squad news comes
 * in through the inherited SquadNews members and friend news through those declared here.
 * SocialNetworkManager subscribes to both.
 */
#pragma once

#include "social/links/CommunityListener.h"
#include "social/links/SquadNews.h"

namespace Vexil::Network::Nexar {

// The client's end of the link to the social server: squads, friends, private messages and who is online.
class SocialListener : public CommunityListener, public Social::SquadNews {
  using FriendResponse = Social::Operations::OperationFriendResponse;
  using Text = const std::string&;

 public:
  // A refusal arrives through the same event as a success, so a subscriber has to look at the
  // return code before it uses the record.
  Answer<Social::Operations::FriendlyListResponse> OnFriendsListInitOpDone;
  Answer<FriendResponse> OnFriendInboxRequestAcceptanceOpDone;
  Answer<FriendResponse> OnFriendInboxRejectionOpDone;
  Answer<Social::Operations::AddFriendRequestResponse> OnFriendOutboxRequestSendOpDone;
  Answer<FriendResponse> OnFriendRemovalOpDone;
  Answer<FriendResponse> OnFriendPrivateMsgSendOpDone;
  // Also when the server knew of no such request.
  engine::Event<const FriendResponse&> OnOutboxFriendRequestCanceledOpDone;

  // These come unasked when somebody else acts, so they carry a record but no return code.
  engine::Event<const Social::Event::AddFriendEvent&> OnInboxFriendRequestReceivedEvent;
  engine::Event<const Social::Event::AcceptFriendEvent&> OnOutboxFriendRequestAcceptedEvent;
  engine::Event<const Social::Event::DeclineFriendEvent&> OnOutboxFriendRequestRejectedEvent;
  engine::Event<const Social::Event::RemoveFriendEvent&> OnRemovedFromFriends;
  engine::Event<const Social::Event::PrivateChatMsgEvent&> OnPrivateChatMsgReceivedEvent;
  engine::Event<const Social::Event::RemoveInboxEvent&> OnInboxFriendRequestCanceledEvent;
  engine::Event<const Social::Event::ChangePlayerStateEvent&> OnFriendOnlineStateChangedEvent;

  // ---- operations; false when there is no connection to send them on
  bool OperationCreateSquad(Text name, int lobbyType, int mode, Text map, Text tag, std::optional<int> cardID,
                            std::optional<int> logoID, std::optional<std::int16_t> level);
  bool OperationJoinSquad(int squadID, Text name, Text tag, std::optional<int> cardID, std::optional<int> logoID,
                          std::optional<std::int16_t> level);
  bool OperationLeaveSquad();
  bool OperationInvite2Squad(int userID, Text name, Text tag);
  bool OperationKickSquad(int userID);
  bool OperationChatMessage(Text msg);
  bool OperationSquadChangeTeam(int userID, int teamID);
  // Lobby type and mode travel as plain numbers; SocialNetworkManager casts its enums before it
  // calls.
  bool OperationChangeOptionSquad(int lobbyType, int mode, Text map);
  bool OperationSquadReady(Text serverID, int battleSquadID, const std::optional<engine::Table>& data);
  bool OperationChangeState(int roomID, int ipv4);
  bool OperationFriendlyList();
  bool OperationAcceptFriendRequest(int userID);
  bool OperationDeclineFriendRequest(int userID);
  bool OperationAddFriendRequest(int userID);
  // Ends an existing friendship, whatever the name suggests. A request that was sent and is still
  // open is withdrawn with OperationRemoveOuboxRequest.
  bool OperationRemoveFriendRequest(int userID);
  bool OperationRemoveOuboxRequest(int userID);
  // The answer has no field for the text, so the caller must remember what it sent to whom.
  bool OperationPrivateChatMsgRequest(int userID, Text message);

  void OnOperationResponse(const engine::OperationResponse& response) override;
  void OnEvent(const engine::EventData& event) override;

 private:
  bool SendAbout(int userID, Social::OperationCode code, const char* method);
};

}  // namespace Vexil::Network::Nexar
