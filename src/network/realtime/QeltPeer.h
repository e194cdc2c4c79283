#pragma once

#include "engine/realtime/Peer.h"

namespace Vexil::Network::Nexar {

// The client's end of a link, with the clock in the form that battles count in.
class QeltPeer : public engine::Peer {
 public:
  using engine::Peer::Peer;

  // The server's clock in milliseconds, without its highest bit and so never negative.
  std::int32_t GetServerTime() const { return static_cast<std::int32_t>(ServerTime() & 0x7FFFFFFF); }
};

}  // namespace Vexil::Network::Nexar
