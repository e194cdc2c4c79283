/*
 * Gathers the squad events in a base that the listener and its manager share, so that one pointer
 * to member names the same event on both sides and news can be forwarded with its arguments
 * unchanged. The first group answers the player's own operations, the second brings what the
 * server reports unasked.
 */
#pragma once

#include "engine/core/Event.h"
#include "social/links/SocialEvents.h"
#include "social/links/SocialResponses.h"

namespace Vexil::Network::Nexar::Social {

// All that the social server says of squads: the listener raises it, and its manager passes it on as it is.
struct SquadNews {
  // Raised whatever the code.
  template <class Response>
  using Answer = engine::Event<const Response&, Operations::ReturnCode>;

  // After a refusal the record may hold nothing but defaults, so the code comes first.
  Answer<Operations::OperationSquadResponse> OnSquadCreatedOpDone;
  Answer<Operations::JoinSquadResponse> OnJoinedToSquadOpDone;
  Answer<Operations::LeaveSquadResponse> OnLeftSquadOpDone;
  Answer<Operations::Invite2SquadResponse> OnInviteToSquadOpDone;
  Answer<Operations::KickFromSquadResponse> OnKickFromSquadOpDone;
  Answer<Operations::OperationSquadResponse> OnNewChatMessageOpDone;
  Answer<Operations::OperationSquadResponse> OnBattleSquadReadyOpDone;
  Answer<Operations::OperationChangeTeamSquadResponse> OnSquadMemberTeamChangedOpDone;
  // Carries the code alone, so a subscriber learns whether the change was taken but not which
  // options were asked for.
  engine::Event<Operations::ReturnCode> OnSquadOptionChangingOpDone;

  // An event added to this struct must also be listed in SocialNetworkManager::ListenToSquads, or
  // it ends at the listener.
  engine::Event<const Event::JoinSquadEvent&> OnJoinedToSquadEvent;
  engine::Event<const Event::LeaveSquadEvent&> OnLeftSquadEvent;
  engine::Event<const Event::KickSquadEvent&> OnKickFromSquadEvent;
  engine::Event<const Event::Invite2SquadEvent&> OnInviteToSquadEvent;
  engine::Event<const Event::ChatSquadEvent&> OnNewSquadChatMessageEvent;
  engine::Event<const Event::BattleSquadReadyEvent&> OnBattleSquadReadyEvent;
  engine::Event<const Event::ChangeTeamSquadEvent&> OnSquadMemberTeamChangedEvent;
  engine::Event<const Event::ChangeOptionSquadEvent&> OnSquadOptionChangedEvent;
};

}  // namespace Vexil::Network::Nexar::Social
