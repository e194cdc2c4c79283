#pragma once

#include "network/realtime/ClanCodes.h"
#include "social/links/ClanEvents.h"
#include "social/links/CommunityListener.h"

namespace Vexil::Network::Nexar {

// The client's end of the link to the clan server. It sets the clan server's clock when a room is entered.
class ClanListener : public CommunityListener {
 public:
  engine::Event<const Clan::Event::EvJoin&> OnJoin;
  engine::Event<const Clan::Event::EvUnjoin&> OnUnjoin;
  engine::Event<const Clan::Event::EvAddInvite&> OnAddInvite;
  engine::Event<const Clan::Event::EvAcceptInvite&> OnAcceptInvite;
  engine::Event<const Clan::Event::EvDeclineInvite&> OnDeclineInvite;
  engine::Event<const Clan::Event::EvRemove&> OnRemove;
  engine::Event<const Clan::Event::EvChangeMemberLevel&> OnChangeMemberLevel;
  engine::Event<const Clan::Event::EvLeave&> OnLeave;
  engine::Event<const Clan::Event::EvChangeNameTag&> OnChangeNameTag;
  engine::Event<const Clan::Event::EvChangeDescription&> OnChangeDescription;
  engine::Event<const Clan::Event::EvBlueprintRequest&> OnBlueprintRequest;
  engine::Event<const Clan::Event::EvDonateBlueprint&> OnDonateBlueprint;
  engine::Event<const Clan::Event::EvChangeAccess&> OnChangeAccess;
  engine::Event<const Clan::Event::EvChangeState&> OnChangeState;
  engine::Event<const Clan::Event::EvChatMessage&> OnChatMessage;
  engine::Event<const Clan::Operations::GetStatesResponse&> OnGetStates;
  // Whatever its return code; also for who has accepted somebody else.
  engine::Event<const Clan::Operations::LocalUserJoinRequestAcceptedResponse&> OnLocalUserJoinRequestAcceptedEvent;

  // ---- operations; false when there is no connection to send them on
  // A change that the web server has signed.
  bool OperationRequest(Clan::OperationCode operation, int clanID, const std::string& sig);
  bool OperationChatMessage(const std::string& message);
  bool OperationChangeState(int roomID, int ipv4);
  bool OperationGetStates();

  void OnOperationResponse(const engine::OperationResponse& response) override;
  void OnEvent(const engine::EventData& event) override;

 private:
  template <class Record>
  void Raise(const engine::Event<const Record&>& event, const engine::Parameters& data) const;
  void SetClock(const engine::Parameters& data) const;
};

}  // namespace Vexil::Network::Nexar
