#pragma once

#include "network/realtime/ClanCodes.h"
#include "social/clans/Clan.h"
#include "social/clans/ClanNotificationsManager.h"
#include "social/links/CommunityLink.h"

namespace Vexil::Network::Nexar {
class ClanListener;
}

// The link to the clan server, from the level for clans on, with or without a clan. What the server tells goes into
// LocalUser::Clan, and is raised here once that has taken it.
class ClanNetworkManager : public CommunityLink {
  template <class Record>
  using Told = engine::Event<const std::shared_ptr<Record>&>;
  using ClanPtr = ClansLogic::ClanPtr;

 public:
  static constexpr int MAX_CHAT_MESSAGE_LENGTH = 500;

  ClanNetworkManager();

  engine::Event<> OnConnectedServerEvent;
  engine::Event<> OnDisconnectedFromServerEvent;
  // The clan was read anew: anything in it may have changed, without an event of its own.
  engine::Event<> OnClanRefreshedEvent;

  Told<ClansLogic::ClanChatMessage> OnMessageReceivedEvent;
  Told<ClansLogic::ClanBlueprintRequest> OnBlueprintRequestedEvent;
  engine::Event<const ClansLogic::ClanBlueprintDonation&, const ClansLogic::BlueprintRequestPtr&>
      OnBlueprintDonatedEvent;

  // ---- entrance requests
  Told<ClansLogic::ClanRequest> OnInviteAddedEvent;
  engine::Event<const ClansLogic::RequestPtr&, const ClansLogic::MemberPtr&> OnInviteAcceptedEvent;
  Told<ClansLogic::ClanRequest> OnInviteRejectedEvent;

  engine::Event<> OnNameAndTagChangedEvent;
  engine::Event<> OnDescChangedEvent;
  engine::Event<> OnClanAccessRulesChangedEvent;

  // ---- members. When the player himself has left or was removed, he has no clan any more in there.
  Told<ClansLogic::ClanMember> OnNewMemberJoinedEvent;
  Told<ClansLogic::ClanMember> OnMemberAccessLevelChangedEvent;
  Told<ClansLogic::ClanMember> OnClanMemberLeftEvent;
  Told<ClansLogic::ClanMember> OnClanMemberRemovedEvent;
  Told<ClansLogic::ClanMember> OnMemberStateChangedEvent;
  engine::Event<> OnMembersStatesUpdatedEvent;

  // ---- new lines of the clan's history, also when the change itself was known already
  Told<ClansLogic::ClanInvitationAcceptedEvent> OnAddedInviteAcceptedEvent;
  Told<ClansLogic::ClanInvitationAcceptedEvent> OnAddedNewMemberJoinedEvent;
  Told<ClansLogic::ClanMemberLeftEvent> OnAddedClanMemberLeftEvent;
  Told<ClansLogic::ClanMemberRemovedEvent> OnAddedClanMemberRemovedEvent;

  void Dispose() override;
  using CommunityLink::Connect;
  // False below the level for clans.
  bool Connect() override;
  bool IsConnected() const { return Connected(); }

  ClanNotificationsManager& NotificationManager() { return _notifications; }
  // None without one.
  static const ClanPtr& Clan();

  // Into the room of the player's clan, where the server tells of its changes.
  void EnterRoom();
  // Reads the clan anew: some of it no event tells, such as trophies.
  void Refresh();

  // ---- true when it went out
  // It enters the chat when the server sends it back. A text that is too long is cut.
  bool SendChatMessage(const std::string& message);
  // The player's last line, if it has got lost.
  std::string LostLine() const { return _isLineOnItsWay && Connected() ? std::string() : _unheardLine; }
  // Zeros for no battle.
  bool SendMemberChangedState(int roomID, int serverIPV4);
  // Where the player is now.
  void SendMemberChangedState();
  bool SendGetMembersStates();

  // ---- what the web server has signed
  void SendRequest(Vexil::Network::Nexar::Clan::OperationCode requestCode, int clanID, const std::string& req);
  // To the game-logic server.
  void SendSetClan(const std::string& sig);

 protected:
  std::unique_ptr<Listener> MakeListener() const override;
  void Listen(bool listens) override;
  void OnConnected() override;
  void OnLost() override;

 private:
  Vexil::Network::Nexar::ClanListener& Link() const;
  void LoadStock();
  void DoubtGifts();
  void CatchUp(const ClanPtr& fresh);
  void ListenToChanges(bool listens);
  void OnJoin(const ClansLogic::ClanEvent::EvJoin& data);
  void ApplyJoining(const ClansLogic::ClanEvent::EvJoin& data);
  void OnLocalUserAccepted(int clanID);
  void OnStates(const Vexil::Network::Nexar::Clan::Operations::GetStatesResponse& data);
  void OnMemberExcluded(const ClansLogic::MemberPtr& member);
  void OnMemberGone(const ClansLogic::MemberPtr& member, const Told<ClansLogic::ClanMember>& event);

  ClanNotificationsManager _notifications;
  bool _hasMissedEvents = false;
  bool _isReading = false;
  bool _hasHeardChange = false;  // since the last reading was asked for
  float _giftsInDoubtUntil = 0;
  std::string _unheardLine;
  bool _isLineOnItsWay = false;

  COMPONENT(ClanNetworkManager, engine::Component)
  FIELDS()
};
