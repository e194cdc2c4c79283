/*
 * Keeps the lists of received and sent squad invitations in step with what happens around the
 * player. Listen ties both lists to the events of the squad, the friends and the clan; Restart
 * turns it on and Dispose off. Received invitations stay until the same inviter sends another or
 * the player enters a new squad. Sent ones go through RemoveSent, which announces each, when their
 * time is up, the invited user's situation changes or the squad goes to battle.
 */
#include "social/squads/SquadInvitationManager.h"

#include <algorithm>

#include "social/links/ClanNetworkManager.h"
#include "social/links/SocialNetworkManager.h"
#include "social/squads/SquadController.h"

REGISTER(SquadInvitationManager)

void SquadInvitationManager::Dispose() {
  // The timers stop first, so none of them wakes after the lists are emptied. This clearing raises
  // no events.
  StopAllRoutines();
  Listen(false);
  _received.clear();
  _sent.clear();
}

void SquadInvitationManager::Listen(bool listens) {
  const auto hear = [&](auto& event, auto handler) {
    // Removed before it is added, so repeated calls of Restart don't leave two handlers on one
    // event.
    event.Remove(this, "invitations");
    if (listens) {
      event.Add(this, "invitations", handler);
    }
  };
  const auto forgetAll = [this] { RemoveSent([](const Sent&) { return true; }); };
  // The trailing parameters let one handler serve events that pass more than the member.
  const auto forgetMember = [this](const auto& member, const auto&...) {
    RemoveSent([&](const Sent& sent) { return sent.Invitation.InvitedUserID == member->UserID(); });
  };
  const auto beginAnew = [this, forgetAll](bool isInNewSquad) {
    // False leaves both lists as they are.
    if (isInNewSquad) {
      _received.clear();
      OnReceivedInvitationsClearedEvent();
      forgetAll();
    }
  };

  SquadController& squads = SquadController::Instance();
  hear(squads.OnInvitationReceivedEvent, std::bind_front(&SquadInvitationManager::AddReceived, this));
  hear(squads.OnLocalUserSentInvitationEvent, [this](bool, int invitedUserID) { AddSent(invitedUserID); });
  hear(squads.OnLocalUserCreatedNewSquadEvent, beginAnew);
  hear(squads.OnLocalUserJoinedEvent, beginAnew);
  hear(squads.OnMemberHasBeenKickedEvent, forgetMember);
  hear(squads.OnMemberLeftEvent, forgetMember);
  hear(squads.OnBattleSquadReadyOpDoneEvent, [forgetAll](SquadController::ReturnCode code) {
    if (code == SquadController::ReturnCode::Ok) {
      forgetAll();
    }
  });
  // The social and clan managers may be absent; their events are then left out.
  if (const engine::Ref<SocialNetworkManager> social = Get<SocialNetworkManager>()) {
    hear(social->OnFriendOnlineStatusChangedEvent, [forgetMember](const Friends::FriendPtr& invited) {
      if (invited->OnlineStatus() == UserOnlineStatus::Offline) {  // it went with his link
        forgetMember(invited);
      }
    });
  }
  if (const engine::Ref<ClanNetworkManager> clan = Get<ClanNetworkManager>()) {
    hear(clan->OnMemberStateChangedEvent, forgetMember);
    // This event names no member, so all the sent invitations go.
    hear(clan->OnMembersStatesUpdatedEvent, forgetAll);
  }
}

void SquadInvitationManager::AddReceived(const Squad::ReceivedInvitation& invitation) {
  // The newer invitation goes to the end, which keeps the list in order of arrival.
  std::erase_if(_received, [&](const auto& older) { return older.InviterID == invitation.InviterID; });
  _received.push_back(invitation);
  OnReceivedInvitationAddedEvent(invitation);
}

// ---- the player's own

std::vector<Squad::SentInvitation> SquadInvitationManager::SentInvitation() const {
  std::vector<Squad::SentInvitation> invitations;
  std::ranges::transform(_sent, std::back_inserter(invitations), &Sent::Invitation);
  return invitations;
}

bool SquadInvitationManager::HaveSentInvitation(int squadID, int invitedUserID) const {
  return std::ranges::any_of(_sent, [&](const Sent& sent) {
    return sent.Invitation.SquadID == squadID && sent.Invitation.InvitedUserID == invitedUserID;
  });
}

void SquadInvitationManager::AddSent(int invitedUserID) {
  const std::shared_ptr<Squad>& squad = SquadController::Instance().CurrentSquad();
  // A repeated invitation to the same squad is ignored and doesn't prolong the first one.
  if (squad != nullptr && !HaveSentInvitation(squad->ID(), invitedUserID)) {
    // A copy, because a handler or a removal may move or erase the element in the vector.
    const Sent sent = _sent.emplace_back(Sent{{squad->ID(), invitedUserID}, ++_sentCount});
    StartRoutine(WaitAndDeleteSentInvitation(sent.Number));
    OnSentInvitationAddedEvent(sent.Invitation);
  }
}

// The last one first.
void SquadInvitationManager::RemoveSent(const std::function<bool(const Sent&)>& isMeant) {
  for (std::size_t place = _sent.size(); place-- > 0;) {
    // A handler of the removal event may itself shorten the list, so the place is checked again
    // before it is read.
    if (place < _sent.size() && isMeant(_sent[place])) {
      const Squad::SentInvitation invitation = _sent[place].Invitation;
      _sent.erase(_sent.begin() + static_cast<std::ptrdiff_t>(place));
      OnSentInvitationRemovedEvent(invitation);
    }
  }
}

engine::Routine SquadInvitationManager::WaitAndDeleteSentInvitation(int number) {
  co_await engine::Seconds(static_cast<float>(Configuration::SquadSentInvitationLifeTime()));
  // Looked up by number, not by user. If user 7's invitation number 1 is removed early and he is
  // invited again as number 2, the first timer finds nothing and leaves the second alone.
  RemoveSent([number](const Sent& sent) { return sent.Number == number; });
}
