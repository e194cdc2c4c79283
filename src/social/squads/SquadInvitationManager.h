#pragma once

#include <functional>
#include <vector>

#include "engine/core/Component.h"
#include "network/realtime/INetworkController.h"
#include "social/squads/Squad.h"

// Remembers who has invited the player into a squad, and for a short while whom he has invited.
class SquadInvitationManager : public engine::Component, public INetworkController {
 public:
  engine::Event<const Squad::SentInvitation&> OnSentInvitationAddedEvent;
  engine::Event<const Squad::SentInvitation&> OnSentInvitationRemovedEvent;
  engine::Event<const Squad::ReceivedInvitation&> OnReceivedInvitationAddedEvent;
  engine::Event<> OnReceivedInvitationsClearedEvent;

  void Init() override {}
  void Restart() override { Listen(true); }
  void Dispose() override;

  // The last one of each inviter, oldest first.
  const std::vector<Squad::ReceivedInvitation>& ReceivedInvitation() const { return _received; }
  std::vector<Squad::SentInvitation> SentInvitation() const;
  bool HaveSentInvitation(int squadID, int invitedUserID) const;

 private:
  struct Sent {
    Squad::SentInvitation Invitation;
    int Number = 0;  // tells it from a later one to the same user
  };

  void Listen(bool listens);
  void AddSent(int invitedUserID);
  void AddReceived(const Squad::ReceivedInvitation& invitation);
  void RemoveSent(const std::function<bool(const Sent&)>& isMeant);
  engine::Routine WaitAndDeleteSentInvitation(int number);

  std::vector<Squad::ReceivedInvitation> _received;
  std::vector<Sent> _sent;
  int _sentCount = 0;

  COMPONENT(SquadInvitationManager, engine::Component)
  FIELDS()
};
