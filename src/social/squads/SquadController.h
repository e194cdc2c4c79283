#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>

#include "engine/core/Event.h"
#include "foundation/Singleton.h"
#include "network/realtime/ServerConfig.h"
#include "social/Player.h"
#include "social/links/SocialEvents.h"
#include "social/links/SocialResponses.h"
#include "social/squads/Squad.h"

class SocialNetworkManager;

// Holds the squad that the player is in. A request only asks the social server, and answers true when it went out; the
// squad changes when the server tells all members. What the server refuses shows in a popup.
class SquadController : public Singleton<SquadController>, public engine::EventTarget {
 public:
  using ReturnCode = Vexil::Network::Nexar::Social::Operations::ReturnCode;
  using DoneHandler = std::function<void(bool success)>;
  using MemberPtr = Squad::MemberPtr;

  // The new squad has no members yet: the player's own comes as OnNewMemberJoinedEvent.
  engine::Event<bool> OnLocalUserCreatedNewSquadEvent;
  engine::Event<bool> OnLocalUserJoinedEvent;
  // Also when the link is lost; only then the squad is still there during the call.
  engine::Event<bool> OnLocalUserLeftEvent;
  // With the one who was invited.
  engine::Event<bool, int> OnLocalUserSentInvitationEvent;
  engine::Event<ReturnCode> OnBattleSquadReadyOpDoneEvent;
  engine::Event<const MemberPtr&> OnNewMemberJoinedEvent;
  engine::Event<const MemberPtr&> OnMemberLeftEvent;
  // Who was kicked, and by whom, if that is known. When it is the player, the squad goes after the call.
  engine::Event<const MemberPtr&, const MemberPtr&> OnMemberHasBeenKickedEvent;
  engine::Event<const Squad::ReceivedInvitation&> OnInvitationReceivedEvent;
  // With the id of a squad that has ended. It may have invited the player.
  engine::Event<int> OnInvitationWithdrawnEvent;
  engine::Event<const Squad::ChatMessagePtr&> OnNewChatMessageReceivedEvent;
  // The owner has called to battle: the squad's id, its id on the battle server, and that server.
  engine::Event<int, int, const Vexil::Network::Config::ServerConfigPtr&> OnBattleSquadReadyEvent;
  engine::Event<const MemberPtr&> OnMemberTeamChangedEvent;
  // All three after each change of any.
  engine::Event<> OnSquadTypeHasBeenChangedEvent;
  engine::Event<> OnSquadGameModeHasBeenChangedEvent;
  engine::Event<> OnSquadMapHasBeenChangedEvent;

  // For the social link.
  void Subscribe(SocialNetworkManager& link);
  void Unsubscribe(SocialNetworkManager& link) { Listen(link, false); }
  // Drops the squad, and tells nobody.
  void Clean();

  // None without a squad.
  const std::shared_ptr<Squad>& CurrentSquad() const { return _currentSquad; }
  // Kept for the screens: whom to invite when the new squad stands.
  const std::shared_ptr<Player>& InviteFriendOnSquadCreated() const { return _inviteFriendOnSquadCreated; }
  void SetInviteFriendOnSquadCreated(std::shared_ptr<Player> player) {
    _inviteFriendOnSquadCreated = std::move(player);
  }

  // The last invitation that nobody has shown: none can be during a battle, and while the player reads his results.
  // Whoever shows it takes it.
  std::optional<Squad::ReceivedInvitation> TakeUnseenInvitation() {
    return std::exchange(_unseenInvitation, std::nullopt);
  }

  // Why he is in no squad any more, if that happened during a battle. Who is in the menu hears it at once.
  void TellMissedEnd();

  // ---- coming and going. A handler may be empty. It hears false when the link is down or lost, and nothing when the
  // request makes no sense: to create with a squad, to leave without one.
  bool CreateSquad(Squad::LobbyType type, GameModeType mode, const std::string& mapName, DoneHandler onDoneHandler);
  // Leaves the present one first.
  bool JoinSquad(int squadID, DoneHandler onDoneHandler);
  bool LeaveCurrentSquad(DoneHandler onDoneHandler);
  // Then shows the lobby, if the player is in the menu.
  bool LeaveForLobby();

  // ---- for every member
  bool InviteMember(int userID);
  // A text that is too long is cut.
  bool SendChatMessage(const std::string& text);

  // ---- for the owner
  bool KickMember(int userID);
  void KickExcessPlayersFromEndOfList(int excessMembersCount);
  // A squad that becomes open loses all its guests; he is asked first.
  void SetSquadType(Squad::LobbyType type);
  // Shows a popup instead when the mode has no room for all members.
  void SetGameMode(GameModeType mode);
  void SetMap(const std::shared_ptr<Map>& map);
  bool SendSquadOptionsChanging(Squad::LobbyType type, GameModeType mode, const std::shared_ptr<Map>& map);
  bool ChangeMemberTeam(int userID, int team);
  bool ToggleMemberTeam(const MemberPtr& member);
  // Into the team that is smaller, or soon will be.
  bool SetAutoTeamForMember(const MemberPtr& member);

  // ---- the owner's way into a battle
  // Asks the web server for the signature. The handler hears an empty one for every failure, maybe inside the call.
  void SendMakeBattleSquadOnAjax(std::function<void(const std::string& signature)> onRequestDoneHandler);
  bool SendSquadReady(const std::string& battleServerInfoJson, int battleSquadID,
                      const std::optional<engine::Table>& data);

 private:
  // These two log why not, in the name of the method; there being no squad is no error.
  bool IsReady(const char* method) const;
  bool IsOwned(const char* method) const;
  // Logs an event that has come without a squad.
  bool HasSquadFor(const Vexil::Network::Nexar::Social::EventBase& event, const char* handler) const;

  void Drop();
  void TellEnd(const char* term);
  void Listen(SocialNetworkManager& link, bool listens);
  bool SendJoin(int squadID, DoneHandler onDoneHandler);
  void Op_OnSquadCreated(const Vexil::Network::Nexar::Social::Operations::OperationSquadResponse& data,
                         ReturnCode code);
  void Op_OnJoinedToSquad(const Vexil::Network::Nexar::Social::Operations::JoinSquadResponse& data, ReturnCode code);
  void Op_OnLeftSquad(const Vexil::Network::Nexar::Social::Operations::LeaveSquadResponse& data, ReturnCode code);
  void Op_OnInviteToSquad(const Vexil::Network::Nexar::Social::Operations::Invite2SquadResponse& data, ReturnCode code);
  void Op_OnBattleSquadReady(const Vexil::Network::Nexar::Social::Operations::OperationSquadResponse& data,
                             ReturnCode code);
  void Op_OnSquadMemberTeamChangedOpDone(
      const Vexil::Network::Nexar::Social::Operations::OperationChangeTeamSquadResponse& data, ReturnCode code);
  void OnDisconnected();
  void Ev_OnJoinedToSquad(const Vexil::Network::Nexar::Social::Event::JoinSquadEvent& event);
  void Ev_OnLeftSquad(const Vexil::Network::Nexar::Social::Event::LeaveSquadEvent& event);
  void Ev_OnKickFromSquad(const Vexil::Network::Nexar::Social::Event::KickSquadEvent& event);
  void Ev_OnInviteToSquad(const Vexil::Network::Nexar::Social::Event::Invite2SquadEvent& event);
  void Ev_OnNewChatMessage(const Vexil::Network::Nexar::Social::Event::ChatSquadEvent& event);
  void Ev_OnSquadMemberTeamChangedEvent(const Vexil::Network::Nexar::Social::Event::ChangeTeamSquadEvent& event);
  void Ev_OnSquadOptionChangedEvent(const Vexil::Network::Nexar::Social::Event::ChangeOptionSquadEvent& event);
  void Ev_OnBattleSquadReady(const Vexil::Network::Nexar::Social::Event::BattleSquadReadyEvent& event);

  void BecomeOpen();
  void SetAutoTeamForEachMember();
  // Empty, with an error line, when there is nothing to ask.
  std::string BattleSquadUrl() const;
  std::string GetJoinedSquadMembersIDs() const;

  std::shared_ptr<Squad> _currentSquad;
  std::shared_ptr<Player> _inviteFriendOnSquadCreated;
  std::optional<Squad::ReceivedInvitation> _unseenInvitation;
  std::string _missedEnd;  // a term
  // By user id, those that the server has still to confirm.
  std::map<int, int> _awaitedTeams;
  bool _isSubscribed = false;
  DoneHandler _onSquadCreationDoneHandler;
  DoneHandler _onJoiningDoneHandler;
  DoneHandler _onSquadLeavingDoneHandler;
};
