#pragma once

#include <deque>

#include "network/realtime/Listener.h"

namespace Vexil::Network::Nexar {

// A link whose operations are not lost while it is down: what the peer refuses waits for ProcessEnqueuedOperations.
class QueuedListener : public Listener {
 public:
  using Listener::Listener;

  // True when the peer took the operation. False when it waits: don't send it again.
  bool OpCustom(std::uint8_t customOpCode, engine::Parameters customOpParameters, bool sendReliable = true,
                std::uint8_t channelId = 0);
  // Sends what waits, in order. What is refused again waits for the next time, and what another user left is dropped.
  void ProcessEnqueuedOperations();

 private:
  struct OpData {
    engine::OperationRequest Request;
    bool SendReliable;
    std::uint8_t ChannelId;
    std::uint32_t UserID;

    std::string ToText() const;
  };

  bool SendOrEnqueue(OpData operation);

  std::deque<OpData> _notSentOperationsQueue;
};

}  // namespace Vexil::Network::Nexar
