/*
 * Ties the link to the social server to the game's squad and friend models. Requests leave through
 * the senders, which hand them to SocialListener, and answers and pushed news return through the
 * handlers that Listen attaches. Squad news is raised again unchanged from this object, while
 * friend news is first applied to FriendsManager and raised only when the model took it. Private
 * messages also pass through a queue that pairs an answer with the text it belongs to, so sending
 * order and answering order have to match.
 */
#include "social/links/SocialNetworkManager.h"

#include "data/config/StaticAndConstItems.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/text/Unicode.h"
#include "profile/LocalUser.h"
#include "social/ChatText.h"
#include "social/clans/ClanUtils.h"
#include "social/friends/FriendsManager.h"
#include "social/links/SocialListener.h"
#include "social/squads/SquadController.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

REGISTER(SocialNetworkManager)

using engine::Localisation;
using engine::Log;
using Friends::FriendPtr;
using Vexil::Network::Nexar::SocialListener;
using Vexil::Network::Nexar::Social::Operations::ReturnCode;

namespace {

// Shows the player a refusal that concerns his friends.
template <class Response>
bool IsOk(const Response& data, ReturnCode code, const char* handler) {
  // A code other than Ok opens a popup as a side effect, so a handler should ask once for an
  // answer and keep the result.
  if (code != ReturnCode::Ok) {
    SocialNetworkManager::ShowErrorPopup("Friends", code, Format("[{0}] data={1}", handler, data));
  }
  return code == ReturnCode::Ok;
}

}  // namespace

SocialNetworkManager::SocialNetworkManager() : CommunityLink(Vexil::Network::Config::ServerNetworkType::Social) {}

auto SocialNetworkManager::MakeListener() const -> std::unique_ptr<Listener> {
  return std::make_unique<SocialListener>();
}

SocialListener& SocialNetworkManager::Link() const {
  // The cast is unchecked. It holds because MakeListener creates a SocialListener, so the two must
  // change together.
  return static_cast<SocialListener&>(BaseListener());
}

void SocialNetworkManager::Restart() {
  CommunityLink::Restart();
  // The controller subscribes to this manager's own squad events, not to the listener's;
  // ListenToSquads feeds the one from the other.
  SquadController::Instance().Subscribe(*this);
}

// Empties both models and detaches the squad controller before the base is disposed of, so that
// the controller keeps no handlers on a manager that has shut down.
void SocialNetworkManager::Dispose() {
  SquadController::Instance().Clean();
  SquadController::Instance().Unsubscribe(*this);
  FriendsManager::Instance().Clean();
  CommunityLink::Dispose();
}

void SocialNetworkManager::OnConnected() {
  // Answers to messages sent over the old link never come. Were an entry for user 7 left here, the
  // first answer on the new link, perhaps for user 9, would be paired with it, and later answers
  // would be off by one as well.
  _privateMessagesOnTheirWay.clear();
  // A failure is only logged: the rest of the connection work goes on and OnConnectedEvent is
  // still raised.
  if (!SendOpInitFriendlyList()) {
    Log::Error("[SocialNetworkManager] Can`t send op init friends list!");
  }
  // The server takes a new link for that of a player in the menu.
  if (const BattlePlace place = CurrentBattlePlace(); place.RoomID != 0) {
    SendMemberChangedState(place.RoomID, place.ServerIPV4);
  }
  // The friends list has only been asked for at this point. Whoever needs its contents waits for
  // OnFriendsListInitedOpDone.
  OnConnectedEvent();
}

// Goes from the particular text to the general one: for the subject "Squad" it tries Errors/Squad_
// followed by the code, then Errors/Social_ followed by the code. The first term that exists gives
// an ordinary popup and an information line in the log. With neither, a critical popup shows the
// raw code and the description.
void SocialNetworkManager::ShowErrorPopup(Text subject, ReturnCode code, Text errorDesc) {
  // Whom one speaks to, or a squad, may have gone a moment ago: that is no fault that anybody has to search for.
  for (const std::string& term : {Format("Errors/{0}_{1}", subject, code), Format("Errors/Social_{0}", code)}) {
    if (Localisation::HasTerm(term)) {
      Log::Info(Format("[SocialNetworkManager] ReturnCode={0}. {1}", code, errorDesc));
      return GameUI::PopupManager::Instance()->ShowErrorPopup()->FillWithLocalization("Errors/defaultTitle", term,
                                                                                      "Gui/btnOk", false);
    }
  }
  const auto popup = GameUI::PopupManager::Instance()->ShowPopup<GameUI::Popups::GameErrorPopup>(
      GameUI::PopupType::GameErrorPopup, GameUI::PopupPriority::Critical, true);
  if (popup) {
    popup->FilltWithText(Format("ReturnCode={0}", code), errorDesc, false);
    // The description holds handler names and record fields, which are easier to search for in
    // their own case.
    popup->DisableForceUpperCaseModifying();
  }
}

// ---- what comes in

void SocialNetworkManager::Listen(bool listens) {
  // The flag is handed down to each Hear call, so attaching and detaching run over the same list
  // of events and cannot drift apart.
  ListenToSquads(listens);
  ListenToFriends(listens);
}

void SocialNetworkManager::ListenToSquads(bool listens) {
  // The listener and this manager both derive from SquadNews, so one pointer to member picks the
  // source event there and the matching event here. The pointer is copied into the handler because
  // the handler outlives this call.
  const auto relay = [&](auto... events) {
    (Hear(listens, Link().*events, [this, event = events](const auto&... news) { (this->*event)(news...); }), ...);
  };
  relay(&SquadNews::OnSquadCreatedOpDone, &SquadNews::OnJoinedToSquadOpDone, &SquadNews::OnLeftSquadOpDone,
        &SquadNews::OnInviteToSquadOpDone, &SquadNews::OnKickFromSquadOpDone, &SquadNews::OnNewChatMessageOpDone,
        &SquadNews::OnBattleSquadReadyOpDone, &SquadNews::OnSquadMemberTeamChangedOpDone,
        &SquadNews::OnSquadOptionChangingOpDone, &SquadNews::OnJoinedToSquadEvent, &SquadNews::OnLeftSquadEvent,
        &SquadNews::OnKickFromSquadEvent, &SquadNews::OnInviteToSquadEvent, &SquadNews::OnNewSquadChatMessageEvent,
        &SquadNews::OnBattleSquadReadyEvent, &SquadNews::OnSquadMemberTeamChangedEvent,
        &SquadNews::OnSquadOptionChangedEvent);
}

void SocialNetworkManager::ListenToFriends(bool listens) {
  using Model = FriendsManager;
  // Below, a handler is put together from up to three parts: the model method that applies the
  // record, what to raise afterwards, and for answers a test whether the wished state already
  // holds.
  SocialListener& link = Link();
  // Applies a record to the model, and tells what that has taken.
  const auto applying = [](auto process, auto tell) {
    // Captures by value, since the handler is called long after this method has returned. Events
    // are therefore passed in as std::ref: the wrapper is copied, but it still points at the
    // member, with the subscribers it has when the news comes.
    return [=](const auto& data) {
      // The model returns the friend or request concerned, or something empty when the record
      // changed nothing. In that case nobody is told.
      if (const auto concerned = (Model::Instance().*process)(data)) {
        tell(concerned);
      }
    };
  };
  const auto event = [&](auto& source, auto process, auto tell) { Hear(listens, source, applying(process, tell)); };
  // A quick second tap asks for what is so by the time of its refusal; so do two players who ask each other at once.
  const auto answer = [&](auto& source, const char* handler, auto process, auto tell, auto isSo) {
    Hear(listens, source, [handler, isSo, apply = applying(process, tell)](const auto& data, ReturnCode code) {
      // Take two quick taps on accepting user 42. The first answer is Ok and makes him a friend;
      // the second is a refusal, but IsFriend(42) is true by now, so it is dropped without a
      // popup. A refusal with UserId 0 names nobody to compare with and is therefore shown.
      const bool isNews =
          code == ReturnCode::Ok || data.UserId == 0 || !std::invoke(isSo, Model::Instance(), data.UserId);
      // The order matters: IsOk opens the popup, so it must not run for a refusal that is no news.
      if (isNews && IsOk(data, code, handler)) {
        apply(data);
      }
    });
  };

  Hear(listens, link.OnFriendsListInitOpDone, [this](const auto& data, ReturnCode code) {
    if (IsOk(data, code, "Op_OnFriendsListInitOpDone")) {
      // The model is filled before the event is raised, because subscribers read the new objects
      // from it.
      Model::Instance().InitFriendsList(data);
      OnFriendsListInitedOpDone();
    }
  });
  Hear(listens, link.OnFriendPrivateMsgSendOpDone, [this](const auto& data, ReturnCode code) {
    // Asked before the queue is looked at, so a refusal is shown even when no message is waiting.
    const bool isOk = IsOk(data, code, "Op_OnFriendPrivateMsgSendOpDone");
    if (_privateMessagesOnTheirWay.empty()) {
      return;
    }
    // This is a copy, not a reference: the entry is erased on the next line while its text is
    // still needed.
    const auto [readerID, text] = _privateMessagesOnTheirWay.front();
    // Removed after a refusal too. With "a" to user 5 and "b" to user 6 under way, a refused "a"
    // has to leave, or the answer for "b" would put "a" into the conversation with user 5.
    _privateMessagesOnTheirWay.erase(_privateMessagesOnTheirWay.begin());
    // The friendship may have ended between sending and answer; then there is no conversation to
    // add to, and the text is dropped.
    const FriendPtr reader = Model::Instance().FindFriend(readerID);
    if (isOk && reader != nullptr && Model::Instance().AddLocalUserMessageToFriendConversation(readerID, text)) {
      OnFriendPrivateMsgSendOpDone(reader, reader->GetLastMessageFromLocalUser());
    }
  });
  // The last argument tells when a refusal is pointless to report: here, when the user is already
  // a friend.
  answer(link.OnFriendInboxRequestAcceptanceOpDone, "Op_OnFriendInboxRequestAcceptanceOpDone",
         &Model::ProcessInboxRequestAcceptance, std::ref(OnFriendInboxRequestAcceptanceOpDone), &Model::IsFriend);
  // For a rejection, and for the removal below, the aim was to have no tie left. That a new
  // request could be sent to the user serves as the sign that this is so.
  answer(link.OnFriendInboxRejectionOpDone, "Op_OnFriendInboxRejectionOpDone", &Model::ProcessInboxRequestRejection,
         std::ref(OnFriendInboxRequestRejectionOpDone), &Model::CanSendFriendRequest);
  answer(link.OnFriendRemovalOpDone, "Op_OnFriendRemovalOpDone", &Model::ProcessFriendRemoval,
         std::ref(OnFriendRemovalOpDone), &Model::CanSendFriendRequest);
  // The test is turned round here: if no request can be sent to the user any more, there is
  // already a tie between the two, and the refusal is passed over.
  answer(
      link.OnFriendOutboxRequestSendOpDone, "Op_OnFriendOutboxRequestSendOpDone", &Model::ProcessOutboxRequestSending,
      [this](const auto&) { OnFriendOutboxRequestSendOpDone(); }, std::not_fn(&Model::CanSendFriendRequest));

  event(link.OnOutboxFriendRequestCanceledOpDone, &Model::ProcessOutboxRequestCancellation,
        std::ref(OnOutboxFriendRequestCanceledEvent));
  // Subscribers get both the closed request and the new friend. The friend is looked up only after
  // the model has processed the acceptance, since before that he is not yet to be found.
  event(link.OnOutboxFriendRequestAcceptedEvent, &Model::ProcessOutboxRequestAcceptance, [this](const auto& request) {
    OnOutboxFriendRequestAcceptedEvent(request, Model::Instance().FindFriend(request->UserID()));
  });
  event(link.OnOutboxFriendRequestRejectedEvent, &Model::ProcessOutboxRequestRejection,
        std::ref(OnOutboxFriendRequestRejectedEvent));
  event(link.OnInboxFriendRequestReceivedEvent, &Model::ProcessInboxRequestReception,
        std::ref(OnInboxFriendRequestReceivedEvent));
  event(link.OnInboxFriendRequestCanceledEvent, &Model::ProcessInboxRequestCancellation,
        std::ref(OnInboxFriendRequestCanceledEvent));
  event(link.OnRemovedFromFriends, &Model::ProcessRemovingFromFriends, std::ref(OnRemovedFromFriendsEvent));
  event(link.OnPrivateChatMsgReceivedEvent, &Model::ProcessPrivateMessageReception, [this](const FriendPtr& writer) {
    // The newest message is the last one. This relies on the model adding the message before it
    // returns the writer: with 3 messages the index is 2, with none it would be -1.
    OnPrivateChatMsgReceivedEvent(writer, writer->GetMessage(writer->MessagesCount() - 1));
  });
  event(link.OnFriendOnlineStateChangedEvent, &Model::ProcessFriendOnlineStatusChanging,
        std::ref(OnFriendOnlineStatusChangedEvent));
}

// ---- squads

bool SocialNetworkManager::SendOpCreateSquad(Text userName, Text clanTag, std::optional<int> cardID,
                                             std::optional<int> logoID, std::optional<std::int16_t> level,
                                             Squad::LobbyType type, GameModeType mode, Text mapName) {
  Log::Info(
      Format("SocialNetworkManager [SendOpCreateSquad] user_name={0} clan_tag={1} card_id={2} logo_id={3} "
             "user_level={4} sType={5}, gMode={6}, mapName={7}",
             userName, clanTag, cardID, logoID, level, type, mode, mapName));
  // The listener takes the arguments in another order than this method. Name, map and tag are all
  // strings, and so are card and logo both optional ints, so a mix-up would compile without
  // complaint.
  return Link().OperationCreateSquad(userName, static_cast<int>(type), static_cast<int>(mode), mapName, clanTag, cardID,
                                     logoID, level);
}

bool SocialNetworkManager::SendOpJoinSquad(int squadID, Text name, Text clanTag, std::optional<int> cardID,
                                           std::optional<int> logoID, std::optional<std::int16_t> level) {
  Log::Info(Format(
      "SocialNetworkManager [SendOpJoinSquad] squadID={0} name={1} card_id:{2} logo_id:{3} clan_tag:{4} user_level:{5}",
      squadID, name, cardID, logoID, clanTag, level));
  return Link().OperationJoinSquad(squadID, name, clanTag, cardID, logoID, level);
}

bool SocialNetworkManager::SendOpLeaveSquad() {
  Log::Info("SocialNetworkManager [SendOpLeaveSquad]");
  return Link().OperationLeaveSquad();
}

bool SocialNetworkManager::SendOpKickFromSquad(int userID) {
  Log::Info(Format("SocialNetworkManager [SendOpKickFromSquad] userID={0}", userID));
  return Link().OperationKickSquad(userID);
}

bool SocialNetworkManager::SendOpChangeSquadMemberTeam(int userID, int team) {
  Log::Info(Format("SocialNetworkManager [SendOpChangeSquadMemberTeam] userID={0}, team={1}", userID, team));
  return Link().OperationSquadChangeTeam(userID, team);
}

bool SocialNetworkManager::SendOpInviteToSquad(int userID) {
  Log::Info(Format("SocialNetworkManager [SendOpInviteToSquad] userID={0}", userID));
  // The id is that of the invited player, but name and tag are the local player's, so that the
  // invitation can say whom it comes from.
  return Link().OperationInvite2Squad(userID, LocalUser::Name(), ClansLogic::ClanUtils::LocalUserTag());
}

bool SocialNetworkManager::SendOpSquadChatMessage(Text text) {
  // Logs the length instead of the text, which keeps what players write out of this log line.
  Log::Info(Format("SocialNetworkManager [SendOpSquadChatMessage] text.Length={0}", engine::Length16(text)));
  return Link().OperationChatMessage(text);
}

bool SocialNetworkManager::SendOpSquadReady(Text battleServerInfoJson, int battleSquadID,
                                            const std::optional<engine::Table>& data) {
  // The log shows 0 both for a missing table and for an empty one, although the listener is given
  // the optional itself and can tell them apart.
  Log::Info(
      Format("SocialNetworkManager [SendOpSquadReady] battleServerInfoJson={0}, battleSquadID={1}, data.Count={2}",
             battleServerInfoJson, battleSquadID, data ? data->Count() : 0));
  return Link().OperationSquadReady(battleServerInfoJson, battleSquadID, data);
}

bool SocialNetworkManager::SendOpChangeSquadOptions(Squad::LobbyType type, GameModeType mode, Text map) {
  Log::Info(Format("SocialNetworkManager [SendOpChangeSquadOptions] squadType={0}, gameMode={1}, map={2}",
                   static_cast<int>(type), static_cast<int>(mode), map));
  return Link().OperationChangeOptionSquad(static_cast<int>(type), static_cast<int>(mode), map);
}

// ---- the player's battle

bool SocialNetworkManager::SendMemberChangedState(int roomID, int serverIPV4) {
  Log::Info(
      Format("[SocialNetworkManager.SendMemberChangedState(...)] roomID={0}, serverIPV4={1}", roomID, serverIPV4));
  // Sends exactly what SendOpChangeState sends; this method adds only the log line.
  return SendOpChangeState(roomID, serverIPV4);
}

bool SocialNetworkManager::SendOpChangeState(int roomID, int ipv4) {
  return Link().OperationChangeState(roomID, ipv4);
}

// ---- friends

bool SocialNetworkManager::SendOpInitFriendlyList() {
  return Link().OperationFriendlyList();
}
// Neither this sender nor those below touch FriendsManager's data. The model changes when the
// server's answer comes in through ListenToFriends.
bool SocialNetworkManager::SendOpAcceptFriendRequest(int userID) {
  return Link().OperationAcceptFriendRequest(userID);
}
bool SocialNetworkManager::SendOpRejectFriendRequest(int userID) {
  return Link().OperationDeclineFriendRequest(userID);
}
bool SocialNetworkManager::SendOpRemoveFriendRequest(int userID) {
  return Link().OperationRemoveFriendRequest(userID);
}
bool SocialNetworkManager::SendOpCancelOutboxFriendRequest(int userID) {
  return Link().OperationRemoveOuboxRequest(userID);
}

bool SocialNetworkManager::SendOpAddFriendRequest(int userID) {
  const FriendsManager& friends = FriendsManager::Instance();
  // Takes the first reason that applies, in this order, and nullptr when the request may go out.
  // The caller gets the same false for these refusals as for a link that is down; only the log
  // tells which it was.
  const char* refusal = userID == LocalUser::UserID()       ? "You can`t add to friend yourself. userID={0}"
                        : friends.HaveOutboxRequest(userID) ? "The outbox request for user {0} already exist."
                        : friends.HaveInboxRequest(userID)  ? "The inbox request for user {0} already exist."
                                                            : nullptr;
  if (refusal != nullptr) {
    Log::Error("[SendOpAddFriendRequest] " + Format(refusal, userID));
    return false;
  }
  return Link().OperationAddFriendRequest(userID);
}

bool SocialNetworkManager::SendOpSendPrivateChatMessageRequest(int userID, Text text) {
  constexpr const char* SENDER = "SocialNetworkManager.SendOpSendPrivateChatMessageRequest";
  // Checked before the text is prepared, because a message can only be filed in the conversation
  // with a friend.
  if (!FriendsManager::Instance().IsFriend(userID)) {
    Log::Error(Format("[{0}] User={1} is not a friend.", SENDER, userID));
    return false;
  }
  const std::optional<std::string> message =
      ChatTextToSend(text, StaticAndConstItems::MAX_CHARS_LIMIT_FOR_SQUAD_OR_FRIEND_CHAT_MESSAGE, SENDER);
  // The prepared text is sent, not the one passed in, as it may have been shortened. An empty
  // result stops here before it is dereferenced.
  if (!message || !Link().OperationPrivateChatMsgRequest(userID, *message)) {
    return false;
  }
  // Queued only after the message went out, since an entry without an answer to come would shift
  // the pairing of those behind it. The prepared text is kept, so the conversation will show what
  // was really sent.
  _privateMessagesOnTheirWay.emplace_back(userID, *message);
  return true;
}
