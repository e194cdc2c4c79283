/*
 * Keeps the one squad the player is in, in step with the social server. A request goes out through
 * the link and parks its handler in one of three slots, for creating, joining or leaving; the
 * answer comes back to an Op_ method, which empties that slot. Ev_ methods bring what the server
 * tells about members, invitations and chat; they change the squad and raise the controller's own
 * events. A squad can exist before the player is among its members, so most requests first pass
 * IsReady. Every road out of a squad ends in Drop.
 */
#include "social/squads/SquadController.h"

#include "boot/CustomSceneManager.h"
#include "data/catalogue/Map.h"
#include "data/config/StaticAndConstItems.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Listening.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "social/ChatText.h"
#include "social/clans/ClanUtils.h"
#include "social/links/SocialNetworkManager.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"

using namespace Vexil::Network::Nexar::Social::Event;
using namespace Vexil::Network::Nexar::Social::Operations;
using ClansLogic::ClanUtils;
using engine::Log;
using Key = Vexil::Network::Nexar::Social::ParameterCode;
using DoneHandler = SquadController::DoneHandler;

namespace {

SocialNetworkManager& Link() {
  return ConnectionManager::SocialNetworkManager();
}

// The slot is free again while the handler runs.
void Finish(DoneHandler& slot, bool success) {
  // Were the slot cleared after the call, a new handler stored by the running one would be lost. A
  // second Finish on an emptied slot does nothing, so a handler is called once.
  if (const DoneHandler handler = std::exchange(slot, nullptr)) {
    handler(success);
  }
}

// An unsent request gets no answer, so its handler hears false right here, before the caller has
// its return value, and the slot stays as it was.
bool AwaitAnswer(bool wasSent, DoneHandler& slot, DoneHandler handler) {
  if (wasSent) {
    slot = std::move(handler);
  } else {
    Finish(handler, false);
  }
  return wasSent;
}

void ShowLobby() {
  // Does nothing during a battle, so callers needn't check the scene themselves.
  if (const auto windows = GameUI::WindowsManager::Instance(); windows && CustomSceneManager::IsCurrentSceneIsMenu()) {
    windows->Show(GameUI::WindowType::Lobby);
  }
}

// None, with an error line, when it lacks what every member has.
Squad::MemberPtr MemberFrom(const engine::Parameters& record) {
  // The id is checked before the other keys because their error line names the user by it.
  if (!record.Has(Key::UserId)) {
    Log::Error(Format("SquadController [OnJoinedToSquadOpDoneHandler] data.Players does not contain {0} key!",
                      static_cast<int>(Key::UserId)));
    return nullptr;
  }
  const int userID = record.Get<int>(Key::UserId);
  // Name and team are required. Tag, card, logo and level are not checked, and go in with a
  // starting value below.
  for (const Key key : {Key::Name, Key::Team}) {
    if (!record.Has(key)) {
      Log::Error(Format("ERROR! [SquadController.Op_OnJoinedToSquad] Key {0}({1}) does not exist for user {2}", key,
                        static_cast<int>(key), userID));
      return nullptr;
    }
  }
  const auto read = [&record]<class T>(Key key, T value) {
    record.Read(key, value);
    return value;
  };
  // The second argument also fixes the type that is read: the level needs std::int16_t(), as a
  // plain 0 would read an int.
  return std::make_shared<Squad::Member>(userID, read(Key::Name, std::string()), read(Key::Tag, std::string()),
                                         read(Key::CardId, 0), read(Key::LogoId, 0),
                                         read(Key::UserLevel, std::int16_t()), read(Key::Team, 0));
}

}  // namespace

// ---- the link

void SquadController::Subscribe(SocialNetworkManager& link) {
  if (_isSubscribed) {
    return Log::Error("[SquadController.Subscribe] Already subscribed!");
  }
  Listen(link, true);
}

// One list serves both directions, so whatever Subscribe adds, Unsubscribe takes away. A new link
// event needs its line here only.
void SquadController::Listen(SocialNetworkManager& link, bool listens) {
  _isSubscribed = listens;
  const auto hear = [&](auto& event, auto handler) { SetListening(listens, event, this, handler); };
  hear(link.OnSquadCreatedOpDone, &SquadController::Op_OnSquadCreated);
  hear(link.OnJoinedToSquadOpDone, &SquadController::Op_OnJoinedToSquad);
  hear(link.OnLeftSquadOpDone, &SquadController::Op_OnLeftSquad);
  hear(link.OnJoinedToSquadEvent, &SquadController::Ev_OnJoinedToSquad);
  hear(link.OnLeftSquadEvent, &SquadController::Ev_OnLeftSquad);
  hear(link.OnKickFromSquadEvent, &SquadController::Ev_OnKickFromSquad);
  hear(link.OnInviteToSquadEvent, &SquadController::Ev_OnInviteToSquad);
  hear(link.OnNewSquadChatMessageEvent, &SquadController::Ev_OnNewChatMessage);
  hear(link.OnBattleSquadReadyEvent, &SquadController::Ev_OnBattleSquadReady);
  hear(link.OnSquadMemberTeamChangedEvent, &SquadController::Ev_OnSquadMemberTeamChangedEvent);
  hear(link.OnSquadOptionChangedEvent, &SquadController::Ev_OnSquadOptionChangedEvent);
  hear(link.OnDisconnectedEvent, &SquadController::OnDisconnected);

  // Of these answers only a refusal is news; an event tells what succeeds.
  const auto showRefusals = [&](auto& event, const char* text) {
    // Removing first, whatever the direction, keeps a repeated call from leaving two popups for
    // one refusal. The name "refusal" sets this listener apart from the controller's own handler
    // on the same event.
    event.Remove(this, "refusal");
    if (listens) {
      event.Add(this, "refusal", [text](const auto&... answer) {
        // The code is picked out of the arguments by its type, not its place, so the lambda fits
        // events of different shapes. An event with no ReturnCode, or with two, would not compile.
        if (const ReturnCode code = std::get<const ReturnCode&>(std::tie(answer...)); code != ReturnCode::Ok) {
          SocialNetworkManager::ShowErrorPopup("Squad", code, Format(text, answer...));
        }
      });
    }
  };
  showRefusals(link.OnKickFromSquadOpDone, "[Op_OnKickFromSquadHandler] data={0}");
  showRefusals(link.OnInviteToSquadOpDone, "[Op_OnInviteToSquadHandler] data={0}");
  showRefusals(link.OnNewChatMessageOpDone, "[Op_OnNewChatMessageHander] data={0}");
  showRefusals(link.OnSquadMemberTeamChangedOpDone, "[Op_OnSquadMemberTeamChangedOpDone] data={0}");
  showRefusals(link.OnSquadOptionChangingOpDone, "[Op_OnSquadOptionChangingOpDone] rc={0}");
  showRefusals(link.OnBattleSquadReadyOpDone, "[Op_OnBattleSquadReadyOpDone] data={0}");
  // These three answers have a handler besides the popup. Op_OnInviteToSquad acts on Ok alone, so
  // a refused invitation is not reported twice.
  hear(link.OnInviteToSquadOpDone, &SquadController::Op_OnInviteToSquad);
  hear(link.OnSquadMemberTeamChangedOpDone, &SquadController::Op_OnSquadMemberTeamChangedOpDone);
  hear(link.OnBattleSquadReadyOpDone, &SquadController::Op_OnBattleSquadReady);
}

// Whom the player wanted in this squad he may not want in the next one.
void SquadController::Drop() {
  // The three done handlers are left alone on purpose: Op_OnLeftSquad and OnDisconnected drop the
  // squad first and finish the handlers afterwards.
  _currentSquad = nullptr;
  _inviteFriendOnSquadCreated = nullptr;
  _awaitedTeams.clear();
}

void SquadController::TellEnd(const char* term) {
  // During a battle the term just waits for TellMissedEnd. A later end overwrites it, so the
  // player hears the last reason only.
  _missedEnd = term;
  if (CustomSceneManager::IsCurrentSceneIsMenu()) {
    TellMissedEnd();
  }
}

void SquadController::TellMissedEnd() {
  // Taking the term out before showing it means that it is shown once; an empty one means that
  // there is nothing to tell.
  if (const std::string term = std::exchange(_missedEnd, {}); !term.empty()) {
    GameUI::PopupManager::Instance()->ShowErrorPopup()->FillWithLocalization("GuiWindows/txtWindowName_SquadWindow",
                                                                             term, "Gui/btnOk", false);
  }
}

// Unlike OnDisconnected, this throws waiting handlers away uncalled and raises no event. The
// subscription to the link stays.
void SquadController::Clean() {
  Drop();
  _missedEnd.clear();
  _unseenInvitation.reset();
  _onSquadCreationDoneHandler = _onJoiningDoneHandler = _onSquadLeavingDoneHandler = nullptr;
}

// The server takes who has lost his link out of his squad, and forgets his invitations.
void SquadController::OnDisconnected() {
  _unseenInvitation.reset();
  if (_currentSquad != nullptr) {
    // Losing the link does take him out, so a waiting leave succeeds. When it came from JoinSquad,
    // this call tries to send the join; should that be parked, the loop below finishes it with
    // false.
    Finish(_onSquadLeavingDoneHandler, true);
    OnLocalUserLeftEvent(true);
    ShowLobby();
    TellEnd("Errors/Squad_LinkLost");
  }
  // Only after OnLocalUserLeftEvent, whose listeners may still read the squad, and before the
  // loop, so that JoinSquad's handler finds no squad and shows the lobby.
  Drop();
  for (DoneHandler* unanswered : {&_onSquadCreationDoneHandler, &_onJoiningDoneHandler, &_onSquadLeavingDoneHandler}) {
    Finish(*unanswered, false);
  }
}

bool SquadController::IsReady(const char* method) const {
  // This is the state between Op_OnSquadCreated and the arrival of the player's own member: the
  // squad is there, but nothing may be asked of it yet.
  if (_currentSquad != nullptr && !_currentSquad->IsInited()) {
    Log::Error(Format("[SquadController.{0}] Squad is not inited yet!", method));
    return false;
  }
  return _currentSquad != nullptr;
}

// IsReady has logged its own reason, so a refusal gives one error line at most, and past it the
// squad is surely there.
bool SquadController::IsOwned(const char* method) const {
  if (!IsReady(method)) {
    return false;
  }
  if (!_currentSquad->IsLocalUserSquadOwner()) {
    Log::Error(Format("[SquadController.{0}] LocalUser is not an admin of squad!", method));
    return false;
  }
  return true;
}

// Doesn't ask for IsInited, as IsReady does: the event that brings the player's own member must
// get through while the squad is not inited yet.
bool SquadController::HasSquadFor(const Vexil::Network::Nexar::Social::EventBase& event, const char* handler) const {
  if (_currentSquad == nullptr) {
    Log::Error(Format("SquadController [{0}] Squad is null! data={1}", handler, event));
  }
  return _currentSquad != nullptr;
}

// ---- the player comes and goes

bool SquadController::CreateSquad(Squad::LobbyType type, GameModeType mode, const std::string& mapName,
                                  DoneHandler onDoneHandler) {
  // The squad is checked first, so with one present nothing is sent.
  return _currentSquad == nullptr &&
         AwaitAnswer(Link().SendOpCreateSquad(LocalUser::Name(), ClanUtils::LocalUserTag(), LocalUser::CardID(), {}, {},
                                              type, mode, mapName),
                     _onSquadCreationDoneHandler, std::move(onDoneHandler));
}

void SquadController::Op_OnSquadCreated(const OperationSquadResponse& data, ReturnCode code) {
  if (code != ReturnCode::Ok) {
    // A quick second tap asks for a squad that is there by now.
    if (code != ReturnCode::SquadAlreadyExist || _currentSquad == nullptr) {
      // SquadAlreadyExist stays quiet only while the controller holds a squad. Without one the
      // player would see nothing happen, so he gets the popup.
      SocialNetworkManager::ShowErrorPopup("Squad", code, Format("[Op_OnSquadCreatedHandler] data={0}", data));
    }
    return Finish(_onSquadCreationDoneHandler, false);
  }
  // Type, mode and map come from the answer, not from what was asked. The squad is set before the
  // handler and the event, so both can read it.
  _currentSquad = std::make_shared<Squad>(data.SquadID, LocalUser::UserID(), data.SquadType, data.GameMode,
                                          MapList::GetMap(data.MapName));
  Finish(_onSquadCreationDoneHandler, true);
  OnLocalUserCreatedNewSquadEvent(true);
}

bool SquadController::JoinSquad(int squadID, DoneHandler onDoneHandler) {
  if (_currentSquad == nullptr) {
    return SendJoin(squadID, std::move(onDoneHandler));
  }
  // Wraps the caller's handler for both steps, leaving and joining. If the leave could not even be
  // sent, the old squad is still there and the lobby is not forced on him. If he has left and the
  // join fails, there is none, and it is.
  const auto finish = [this, handler = std::move(onDoneHandler)](bool hasJoined) {
    if (_currentSquad == nullptr) {
      ShowLobby();  // he has lost the one and not got the other
    }
    if (handler) {
      handler(hasJoined);
    }
  };
  // The join waits for the answer to the leave. The returned value therefore tells only that the
  // leave went out, not that a join will follow.
  return LeaveCurrentSquad(
      [this, squadID, finish](bool hasLeft) { hasLeft ? void(SendJoin(squadID, finish)) : finish(false); });
}

bool SquadController::SendJoin(int squadID, DoneHandler onDoneHandler) {
  return AwaitAnswer(
      Link().SendOpJoinSquad(squadID, LocalUser::Name(), ClanUtils::LocalUserTag(), LocalUser::CardID(), {}, {}),
      _onJoiningDoneHandler, std::move(onDoneHandler));
}

void SquadController::Op_OnJoinedToSquad(const JoinSquadResponse& data, ReturnCode code) {
  // A full squad gets a text of its own; other refusals show their code. Either way the handler
  // hears false below and no squad is built.
  if (code == ReturnCode::SquadMemberLimit) {
    GameUI::PopupManager::Instance()->ShowErrorPopup()->FillWithLocalization(
        "Errors/Squad_SquadMemberLimit_title", "Errors/Squad_SquadMemberLimit_desc", "Gui/btnOk", false);
  } else if (code != ReturnCode::Ok) {
    SocialNetworkManager::ShowErrorPopup("Squad", code,
                                         Format("[Op_OnJoinedToSquadHandler] SquadId={0}", data.SquadId));
  }
  if (code != ReturnCode::Ok) {
    return Finish(_onJoiningDoneHandler, false);
  }
  // A squad with the same id is kept with its members and chat. Members in the answer who are
  // there already are refused by AddMember, so nobody is doubled.
  if (_currentSquad == nullptr || _currentSquad->ID() != data.SquadId) {
    _currentSquad =
        std::make_shared<Squad>(data.SquadId, data.SquadOwnerID, static_cast<Squad::LobbyType>(data.LobbyType),
                                static_cast<GameModeType>(data.Mode), MapList::GetMap(data.Map));
  }
  // A record that lacks a key is skipped alone, but an exception ends the loop. Those added before
  // it stay, and the join still counts as done, since the server has let him in.
  try {
    for (const engine::Parameters& record : data.Players.value_or(std::vector<engine::Parameters>())) {
      if (const MemberPtr member = MemberFrom(record)) {
        _currentSquad->AddMember(member);
      }
    }
  } catch (const engine::Error& error) {
    Log::Error(Format("SquadController [OnJoinedToSquadOpDoneHandler] Exception! Message={0}, Stacktrace={1}",
                      error.Message(), error.StackTrace()));
  }
  Finish(_onJoiningDoneHandler, true);
  OnLocalUserJoinedEvent(true);
}

bool SquadController::LeaveCurrentSquad(DoneHandler onDoneHandler) {
  // The squad stays until Op_OnLeftSquad drops it. One that is not inited is refused here, which
  // is why LeaveForLobby treats that case itself.
  return IsReady(__func__) &&
         AwaitAnswer(Link().SendOpLeaveSquad(), _onSquadLeavingDoneHandler, std::move(onDoneHandler));
}

// Who still waits for his place in the squad may go, too. The server must forget the squad, or it refuses him the next.
bool SquadController::LeaveForLobby() {
  if (_currentSquad != nullptr && !_currentSquad->IsInited()) {
    Link().SendOpLeaveSquad();
    Drop();
    ShowLobby();
    return true;
  }
  // The lambda ignores its argument: the lobby comes up after a refusal too, and at once if the
  // request can't be sent. Without a squad it is not called.
  return LeaveCurrentSquad([](bool) { ShowLobby(); });
}

void SquadController::Op_OnLeftSquad(const LeaveSquadResponse& data, ReturnCode code) {
  // SquadNotExist is no error line, as he is out of it anyway, but the handler and the event still
  // hear false.
  if (code != ReturnCode::Ok && code != ReturnCode::SquadNotExist) {
    Log::Error(Format("ERROR! [SquadController.Op_OnLeftSquadHandler] rc={0}, data={1}", code, data));
  }
  // Goes whatever the code, and before Finish: JoinSquad's handler sends the next join from there,
  // and must not find the old squad.
  Drop();
  Finish(_onSquadLeavingDoneHandler, code == ReturnCode::Ok);
  OnLocalUserLeftEvent(code == ReturnCode::Ok);
}

// ---- others come and go

bool SquadController::InviteMember(int userID) {
  if (!IsReady(__func__)) {
    return false;
  }
  // Counts present members only, so invited players who have not come yet take up no room here.
  if (_currentSquad->IsFull()) {
    Log::Error("[SquadController.InviteMember] You can`t invite member because squad is full!");
    return false;
  }
  return Link().SendOpInviteToSquad(userID);
}

void SquadController::Op_OnInviteToSquad(const Invite2SquadResponse& data, ReturnCode code) {
  if (code == ReturnCode::Ok) {
    OnLocalUserSentInvitationEvent(true, data.UserId);
  }
}

void SquadController::Ev_OnInviteToSquad(const Invite2SquadEvent& event) {
  const Squad::ReceivedInvitation invitation{event.SquadId, event.InviterId, event.Name, event.Tag};
  // Stored before the event, so that a listener who shows it can take it during the call. The
  // other order would keep a shown invitation as unseen. A newer one replaces an older.
  _unseenInvitation = invitation;
  OnInvitationReceivedEvent(invitation);
}

void SquadController::Ev_OnJoinedToSquad(const JoinSquadEvent& event) {
  const auto member = std::make_shared<Squad::Member>(event.UserID, event.Name, event.ClanTag, event.CardId,
                                                      event.LogoId, event.UserLevel, event.TeamId);
  // A member who is there already, or finds no room, is passed over: no team is asked for and no
  // event is raised.
  if (HasSquadFor(event, "OnJoinedToSquadEventHandler") && _currentSquad->AddMember(member)) {
    // Every member's client gets this event; only the owner's picks a team, or several would ask
    // for the same change.
    if (_currentSquad->IsLocalUserSquadOwner()) {
      SetAutoTeamForMember(member);
    }
    OnNewMemberJoinedEvent(member);
  }
}

void SquadController::Ev_OnLeftSquad(const LeaveSquadEvent& event) {
  // Whom a squad has invited hears that its owner has left it.
  if (_currentSquad == nullptr || event.SquadId != _currentSquad->ID()) {
    // Only an invitation to this very squad is forgotten; one from another squad stays.
    if (_unseenInvitation && _unseenInvitation->SquadID == event.SquadId) {
      _unseenInvitation.reset();
    }
    return OnInvitationWithdrawnEvent(event.SquadId);
  }
  const bool wasOwner = event.UserID == _currentSquad->OwnerID();
  // Must be fetched before RemoveMember, as listeners of OnMemberLeftEvent need the member and he
  // can't be looked up afterwards.
  const MemberPtr member = _currentSquad->GetMember(event.UserID);
  if (_currentSquad->RemoveMember(event.UserID)) {
    OnMemberLeftEvent(member);
    // A filled slot means that a leave is under way. LeaveForLobby would put its own handler
    // there, and a join waiting for that leave would never be sent.
    if (wasOwner && !_onSquadLeavingDoneHandler) {  // else he is on his way out, maybe into another squad
      LeaveForLobby();
      TellEnd("Errors/Squad_OwnerLeft");
    }
  }
}

bool SquadController::KickMember(int userID) {
  return IsOwned(__func__) && Link().SendOpKickFromSquad(userID);
}

void SquadController::Ev_OnKickFromSquad(const KickSquadEvent& event) {
  if (!HasSquadFor(event, "OnKickFromSquadEventHandler")) {
    return;
  }
  // Both are looked up while they are still members. These pointers keep them alive for the event;
  // the kicker may be none.
  const MemberPtr kicked = _currentSquad->GetMember(event.UserID);
  const MemberPtr kicker = _currentSquad->GetMember(event.FromUserId);
  if (kicked != nullptr && event.UserID == LocalUser::UserID()) {
    OnMemberHasBeenKickedEvent(kicked, kicker);
    Drop();
    // The same id on both sides means that he removed himself, so there is nothing to explain to
    // him.
    if (event.FromUserId != event.UserID) {
      TellEnd("Errors/Squad_Kicked");
    }
  } else if (_currentSquad->RemoveMember(event.UserID)) {
    OnMemberHasBeenKickedEvent(kicked, kicker);
  }
}

// ---- chat

bool SquadController::SendChatMessage(const std::string& text) {
  // Not IsReady, because here a missing squad is logged as well.
  if (_currentSquad == nullptr || !_currentSquad->IsInited()) {
    Log::Error("[SquadController.SendChatMessage] Squad is not inited yet!");
    return false;
  }
  const std::optional<std::string> message =
      ChatTextToSend(text, StaticAndConstItems::MAX_CHARS_LIMIT_FOR_SQUAD_OR_FRIEND_CHAT_MESSAGE,
                     "SquadController.SendOpSquadChatMessage");
  // No message from ChatTextToSend means that nothing is sent. The text isn't added to the squad's
  // chat here; Ev_OnNewChatMessage does that.
  return message && Link().SendOpSquadChatMessage(*message);
}

void SquadController::Ev_OnNewChatMessage(const ChatSquadEvent& event) {
  if (HasSquadFor(event, "OnNewChatMessageEventHandler")) {
    // The values fill ChatMessage's fields in the order of their declaration, so reordering that
    // struct breaks this call. A writer who is not in the squad gives an empty Sender.
    const auto message =
        std::make_shared<Squad::ChatMessage>(_currentSquad->GetMember(event.UserID), event.Message, event.Time);
    // A message that comes twice is neither stored nor announced again.
    if (_currentSquad->AddChatMessage(message)) {
      OnNewChatMessageReceivedEvent(message);
    }
  }
}
