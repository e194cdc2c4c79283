#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/core/Life.h"
#include "network/realtime/QeltPeer.h"

namespace Vexil::Network::Nexar {

// The base of every link to a realtime server. Its owner calls Service once in each physics step; whatever arrives is
// handled in there. Retries and the meaning of codes belong to the derived links and their owners.
class Listener : public engine::PeerListener, public engine::EventTarget {
 public:
  explicit Listener(engine::ConnectionProtocol protocol);

  engine::Event<> OnConnectedEvent;
  // With the reason.
  engine::Event<const std::string&> OnConnectionErrorEvent;
  engine::Event<const std::string&> OnDisconnectedEvent;

  // Begins a connection to "host:port"; its outcome comes as a status. False while connected or connecting. Null as
  // log-in data sends none.
  virtual bool Connect(const std::string& host, const std::string& appid, const engine::Value& custom = {});
  virtual void Disconnect();

  QeltPeer& Peer() { return _peer; }
  const QeltPeer& Peer() const { return _peer; }
  bool IsPeerConnected() const { return _peer.State() == engine::PeerState::Connected; }
  virtual void Service() { _peer.Service(); }
  bool OperationPing();
  // The server's clock in milliseconds, never negative.
  std::int32_t GetServerTimestamp() const { return _peer.GetServerTime(); }

  void DebugReturn(engine::DebugLevel level, const std::string& message) override;
  void OnEvent(const engine::EventData&) override {}
  void OnOperationResponse(const engine::OperationResponse&) override {}
  void OnStatusChanged(engine::StatusCode statusCode) override;

 protected:
  // The run-time class, for logs.
  std::string ClassName() const;

 private:
  QeltPeer _peer;
};

}  // namespace Vexil::Network::Nexar
