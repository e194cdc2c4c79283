#pragma once

#include <deque>

#include "network/realtime/Listener.h"

namespace Vexil::Network::Nexar {

// A link whose operations are not lost while it is down. What the peer refuses waits, and so does what it would take
// while the server is silent, since a dead link loses that. Each operation goes out once, and none overtakes another.
class QueuedListener : public Listener {
 public:
  using Listener::Listener;

  // True when the peer took the operation. False when it waits: don't send it again.
  bool OpCustom(std::uint8_t customOpCode, engine::Parameters customOpParameters, bool sendReliable = true,
                std::uint8_t channelId = 0);
  // Then sends what waits: a server that refuses the player, or says good-bye, has been heard by now.
  void Service() override;
  // Sends what waits, in order, until something is refused. What another user left is dropped.
  void ProcessEnqueuedOperations();

 private:
  struct OpData {
    engine::OperationRequest Request;
    bool SendReliable;
    std::uint8_t ChannelId;
    std::uint32_t UserID;

    std::string ToText() const;
  };

  bool CanSend() const { return IsPeerConnected() && !Peer().IsSilent(); }
  bool Send(const OpData& operation);

  std::deque<OpData> _notSentOperationsQueue;
};

}  // namespace Vexil::Network::Nexar
