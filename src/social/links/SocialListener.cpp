/*
 * Packs the player's squad and friend actions into messages to the social server, and turns its
 * answers and events into typed events. An Operation method returns only whether the message was
 * sent; the outcome arrives later through OnOperationResponse, while OnEvent takes what the server
 * tells unasked. As a rule both build a record with Read, log it and raise the event that belongs
 * to the code. A message that can't be read ends in an error line and raises nothing.
 */
#include "social/links/SocialListener.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Unicode.h"

namespace Vexil::Network::Nexar {

using engine::Log;
using engine::Parameters;
using Social::Operations::ReturnCode;
using Key = Social::ParameterCode;
using enum Social::OperationCode;

namespace {

// How a player shows himself to a squad.
void AddPerson(Parameters& parameters, const std::string& name, const std::string& tag, std::optional<int> cardID,
               std::optional<int> logoID, std::optional<std::int16_t> level) {
  parameters[Key::Name] = name;
  // An empty tag leaves the key out, which fits JoinSquadEvent, where the tag is optional.
  if (!tag.empty()) {
    parameters[Key::Tag] = tag;
  }
  parameters.SetIfGiven(Key::CardId, cardID);
  parameters.SetIfGiven(Key::LogoId, logoID);
  parameters.SetIfGiven(Key::UserLevel, level);
}

void AddOptions(Parameters& parameters, int lobbyType, int mode, const std::string& map) {
  parameters[Key::LobbyType] = lobbyType;
  parameters[Key::Mode] = mode;
  parameters[Key::Map] = map;
}

}  // namespace

// ---- squads

bool SocialListener::OperationCreateSquad(Text name, int lobbyType, int mode, Text map, Text tag,
                                          std::optional<int> cardID, std::optional<int> logoID,
                                          std::optional<std::int16_t> level) {
  // A new squad has no number to send yet; it needs the options instead, which OperationJoinSquad
  // leaves out.
  Parameters parameters;
  AddPerson(parameters, name, tag, cardID, logoID, level);
  AddOptions(parameters, lobbyType, mode, map);
  return Peer().Send(CreateSquad, parameters);
}

bool SocialListener::OperationJoinSquad(int squadID, Text name, Text tag, std::optional<int> cardID,
                                        std::optional<int> logoID, std::optional<std::int16_t> level) {
  Parameters parameters{{Key::SquadId, squadID}};
  AddPerson(parameters, name, tag, cardID, logoID, level);
  return Peer().Send(JoinSquad, parameters);
}

bool SocialListener::OperationLeaveSquad() {
  return Peer().Send(LeaveSquad);
}

// The tag is sent even when it is empty, unlike in AddPerson.
bool SocialListener::OperationInvite2Squad(int userID, Text name, Text tag) {
  return Peer().Send(Invite2Squad, {{Key::UserId, userID}, {Key::Name, name}, {Key::Tag, tag}});
}

bool SocialListener::OperationKickSquad(int userID) {
  return Peer().Send(KickFromSquad, {{Key::UserId, userID}});
}

bool SocialListener::OperationChatMessage(Text msg) {
  return Peer().Send(ChatMessageSquad, {{Key::Message, msg}});
}

bool SocialListener::OperationSquadChangeTeam(int userID, int teamID) {
  return Peer().Send(ChangeTeamSquad, {{Key::UserId, userID}, {Key::Team, teamID}});
}

bool SocialListener::OperationChangeOptionSquad(int lobbyType, int mode, Text map) {
  Parameters parameters;
  AddOptions(parameters, lobbyType, mode, map);
  return Peer().Send(ChangeSquadOption, parameters);
}

// The Data key is always sent: without a table it holds a null value.
bool SocialListener::OperationSquadReady(Text serverID, int battleSquadID, const std::optional<engine::Table>& data) {
  return Peer().Send(ReadyBattleSquad, {{Key::ServerId, serverID},
                                        {Key::BattleSquadId, battleSquadID},
                                        {Key::Data, data ? engine::Value(*data) : engine::Value()}});
}

// ---- friends

bool SocialListener::OperationChangeState(int roomID, int ipv4) {
  // The only method here that checks the connection itself: without one nothing is logged or sent,
  // and the caller gets false.
  if (!IsPeerConnected()) {
    return false;
  }
  Log::Info(Format("[SocialListener.OperationChangeState] roomID={0}, ipv4={1}", roomID, ipv4));
  // Both numbers are zero outside a battle, as CommunityLink::CurrentBattlePlace gives them.
  return Peer().Send(ChangeState, {{Key::RoomId, roomID}, {Key::ServerIpV4, ipv4}});
}

bool SocialListener::OperationFriendlyList() {
  Log::Info("[SocialListener.OperationFriendlyList]");
  return Peer().Send(FriendList);
}

// Shared by the requests that name nothing but another user. The method name is passed in because
// __func__ in here would always say SendAbout: OperationAddFriendRequest for user 42 logs
// "[SocialListener.OperationAddFriendRequest] user_id=42".
bool SocialListener::SendAbout(int userID, Social::OperationCode code, const char* method) {
  Log::Info(Format("[SocialListener.{0}] user_id={1}", method, userID));
  return Peer().Send(code, {{Key::UserId, userID}});
}

bool SocialListener::OperationAcceptFriendRequest(int userID) {
  return SendAbout(userID, AcceptFriendRequest, __func__);
}
bool SocialListener::OperationDeclineFriendRequest(int userID) {
  return SendAbout(userID, DeclineFriendRequest, __func__);
}
bool SocialListener::OperationAddFriendRequest(int userID) {
  return SendAbout(userID, AddFriendRequest, __func__);
}
bool SocialListener::OperationRemoveFriendRequest(int userID) {
  return SendAbout(userID, RemoveFriend, __func__);
}
bool SocialListener::OperationRemoveOuboxRequest(int userID) {
  return SendAbout(userID, RemoveOutboxRequest, __func__);
}

bool SocialListener::OperationPrivateChatMsgRequest(int userID, Text message) {
  // The log gets the length and not the text, as in PrivateChatMsgEvent.
  Log::Info(Format("[SocialListener.OperationPrivateChatMsgRequest] user_id={0}, msg.Length={1}", userID,
                   engine::Length16(message)));
  return Peer().Send(PrivateChatMessage, {{Key::UserId, userID}, {Key::Message, message}});
}

// ---- what comes in

void SocialListener::OnOperationResponse(const engine::OperationResponse& response) {
  const auto operation = static_cast<Social::OperationCode>(response.OperationCode);
  const auto code = static_cast<ReturnCode>(response.ReturnCode);
  const auto log = [&](const auto& what) {
    Log::Info(Format("[SocialListener OpRes {0}] {1} ReturnCode:{2}", operation, what, code));
  };
  // The record type is deduced from the event, so choosing the event in the switch also chooses
  // what is read. The Code pack is empty or holds the type of the return code: an event declared
  // with the record alone gets just that, one declared with a second argument gets the code too.
  const auto raise = [&]<class Record, class... Code>(const engine::Event<const Record&, Code...>& event) {
    // An answer without parameters is read as an empty set. The return code isn't looked at, so a
    // failed operation raises its event as well if its record can be read, and telling the two
    // apart is left to the handlers.
    if (const std::optional<Record> record = Read<Record>(response.Parameters.value_or(Parameters()))) {
      // Logged before the handlers run, so the line stands ahead of what they log.
      log(*record);
      event(*record, Code{code}...);
    }
  };
  switch (operation) {
    case FriendList:
      return raise(OnFriendsListInitOpDone);
    case AcceptFriendRequest:
      return raise(OnFriendInboxRequestAcceptanceOpDone);
    case DeclineFriendRequest:
      return raise(OnFriendInboxRejectionOpDone);
    case AddFriendRequest:
      return raise(OnFriendOutboxRequestSendOpDone);
    case RemoveFriend:
      return raise(OnFriendRemovalOpDone);
    case RemoveOutboxRequest:
      return raise(OnOutboxFriendRequestCanceledOpDone);
    case PrivateChatMessage:
      return raise(OnFriendPrivateMsgSendOpDone);
    case ReadyBattleSquad:
      return raise(OnBattleSquadReadyOpDone);
    case CreateSquad:
      return raise(OnSquadCreatedOpDone);
    case JoinSquad:
      return raise(OnJoinedToSquadOpDone);
    case LeaveSquad:
      return raise(OnLeftSquadOpDone);
    case Invite2Squad:
      return raise(OnInviteToSquadOpDone);
    case KickFromSquad:
      return raise(OnKickFromSquadOpDone);
    case ChatMessageSquad:
      return raise(OnNewChatMessageOpDone);
    case ChangeTeamSquad:
      return raise(OnSquadMemberTeamChangedOpDone);
    case ChangeSquadOption:
      // This answer isn't read into a record: handlers get the code alone.
      log(operation);
      return OnSquadOptionChangingOpDone(code);
    case ChangeState:
      // Logged and nothing more: no event tells how the server took the new state.
      return log(operation);
    default:
      return Log::Info(Format("[SocialListener.OnOperationResponse(...)] Unprocessed operation={0}. fullData={1}",
                              response.OperationCode, FullText(response)));
  }
}

void SocialListener::OnEvent(const engine::EventData& event) {
  using Code = Social::EventCode;
  // Like raise in OnOperationResponse, but without a return code. When the constructor of the
  // record throws an engine::Error, Read returns none and the event is dropped.
  const auto raise = [&]<class Record>(const engine::Event<const Record&>& told) {
    if (const std::optional<Record> record = Read<Record>(event.Parameters)) {
      Log::Info(Format("[SocialListener.OnEvent] {0}", *record));
      told(*record);
    }
  };
  // The cast may give a value outside the enumeration. Each case returns, so a code that matches
  // none of them reaches the error line at the end.
  switch (static_cast<Code>(event.Code)) {
    case Code::ReadyBattleSquad:
      return raise(OnBattleSquadReadyEvent);
    case Code::JoinSquad:
      return raise(OnJoinedToSquadEvent);
    case Code::LeaveSquad:
      return raise(OnLeftSquadEvent);
    case Code::Invite2Squad:
      return raise(OnInviteToSquadEvent);
    case Code::KickFromSquad:
      return raise(OnKickFromSquadEvent);
    case Code::ChangeTeamSquad:
      return raise(OnSquadMemberTeamChangedEvent);
    case Code::ChatMessageSquad:
      return raise(OnNewSquadChatMessageEvent);
    case Code::ChangeOptionSquad:
      return raise(OnSquadOptionChangedEvent);
    // Seen from the other side than the answers: AddFriend from someone else lands in the player's
    // inbox, while AcceptFriend and DeclineFriend settle requests from his outbox.
    case Code::AddFriend:
      return raise(OnInboxFriendRequestReceivedEvent);
    case Code::AcceptFriend:
      return raise(OnOutboxFriendRequestAcceptedEvent);
    case Code::DeclineFriend:
      return raise(OnOutboxFriendRequestRejectedEvent);
    case Code::RemoveFriend:
      return raise(OnRemovedFromFriends);
    case Code::PrivateChat:
      return raise(OnPrivateChatMsgReceivedEvent);
    case Code::RemoveInbox:
      return raise(OnInboxFriendRequestCanceledEvent);
    case Code::ChangePlayerState:
      return raise(OnFriendOnlineStateChangedEvent);
  }
  Log::Error(Format("[SocialListener.OnEvent(...)] Unprocessed event={0}, fullData={1}", event.Code, FullText(event)));
}

}  // namespace Vexil::Network::Nexar
