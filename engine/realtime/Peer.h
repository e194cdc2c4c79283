#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/realtime/Messages.h"

namespace engine {

// Hears what a peer receives, always inside the peer's Service.
class PeerListener {
 public:
  virtual ~PeerListener() = default;
  virtual void DebugReturn(DebugLevel level, const std::string& message) = 0;
  virtual void OnOperationResponse(const OperationResponse& response) = 0;
  virtual void OnStatusChanged(StatusCode statusCode) = 0;
  virtual void OnEvent(const EventData& event) = 0;
  virtual void OnMessage(const Value& /*message*/) {}
};

// The client's end of a link to a realtime server. Nothing is sent or received outside Service, which never waits.
// The listener outlives the peer; inside its callbacks the peer may be used freely, and also destroyed.
class Peer {
 public:
  Peer(PeerListener& listener, ConnectionProtocol protocol);
  Peer(const Peer&) = delete;
  Peer& operator=(const Peer&) = delete;
  virtual ~Peer();

  // True when the attempt has begun: its outcome comes as a status. False while another connection exists, or when the
  // address isn't "host:port". The log-in data is for the server's application to judge.
  virtual bool Connect(const std::string& address, const std::string& application);
  virtual bool Connect(const std::string& address, const std::string& application, const Value& logInData);
  // Reliable messages already taken go out first; the status Disconnect comes in a later Service.
  void Disconnect();
  void Service();

  // False when the message is refused: always while not connected. The parameters can be changed right after the call.
  // Reliable messages arrive once and in order. Of the others some may be lost; one that is overtaken by a newer one of
  // its channel is dropped. Whatever leaves this machine is encrypted, asked for or not.
  bool Send(ByteKey code, const Parameters& parameters = {}, bool reliable = true, std::uint8_t channel = 0,
            bool encrypt = false);
  bool Send(const OperationRequest& request, bool reliable = true, std::uint8_t channel = 0, bool encrypt = false);

  PeerState State() const;
  // Used from the next Connect on.
  void SetProtocol(ConnectionProtocol protocol);
  ConnectionProtocol Protocol() const;
  // Milliseconds, as last measured; or for how long the link has been silent, once that is more than 2 s.
  int RoundTripTime() const;
  // Nothing was heard for so long that the link may be dead: then it still takes messages, but loses them.
  bool IsSilent() const;
  // The server's clock in milliseconds; 0 when it isn't known.
  virtual std::uint32_t ServerTime() const;
  // Asks for a fresh reading of the server's clock.
  void FetchServerTime();
  // Milliseconds since the log-in; 0 when not connected.
  int ConnectionTime() const;
  // Of the present or last connection, as given to Connect.
  const std::string& ServerAddress() const;
  DebugLevel Debug() const;
  void SetDebug(DebugLevel level);
  // Milliseconds after which an unanswered attempt and a silent link end with TimeoutDisconnect. An attempt that was
  // answered has twice as long, since an encrypted one goes back and forth four times.
  void SetTimeouts(int connect, int silence);

 private:
  class Implementation;
  std::shared_ptr<Implementation> _implementation;
};

}  // namespace engine
