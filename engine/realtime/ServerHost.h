#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/realtime/Messages.h"

namespace engine {

class HostLink;

// One logged-in client, as its server sees it. Derive it to serve operations. All calls come inside the host's Service.
class Session {
 public:
  virtual ~Session();

  // The client counts as connected; it can be sent to.
  virtual void OnConnected() {}
  virtual void OnOperation(const OperationRequest& request) = 0;
  // Once, whatever ended the connection: Disconnect for the client's own good-bye, else the more specific code.
  virtual void OnDisconnected(StatusCode /*reason*/) {}

  // All of them return false when the client is gone.
  bool Respond(const OperationResponse& response, bool reliable = true, std::uint8_t channel = 0);
  bool Raise(const EventData& event, bool reliable = true, std::uint8_t channel = 0);
  bool SendMessage(const Value& message, bool reliable = true, std::uint8_t channel = 0);
  // What was sent before still arrives; then the client hears this code and Disconnect.
  void Disconnect(StatusCode reason = StatusCode::DisconnectByServer);
  // Ends the session without a word, as if the network were cut: the client finds out by the silence.
  void Vanish();

  bool IsConnected() const;
  int RoundTripTime() const;
  const std::string& Address() const { return _address; }

 private:
  friend class HostLink;
  HostLink* _link = nullptr;
  std::string _address;
};

// A client that asks to be let in.
struct LogIn {
  std::string Application;
  Value Data;
  std::string Address;
  // What the client hears when it is refused.
  StatusCode Refusal = StatusCode::DisconnectByServerLogic;
};

// Who can come to a server.
enum class Reach { Network, ThisMachine };

// The server's end of the links: listens on one port and pumps all its clients, without threads of its own.
class ServerHost {
 public:
  // Makes the session of a client; none refuses it.
  using Door = std::function<std::shared_ptr<Session>(LogIn&)>;

  // Port 0 takes a free one. Throws InvalidOperation when the port can't be had.
  ServerHost(ConnectionProtocol protocol, Door door, int port = 0, Reach reach = Reach::Network);
  ServerHost(const ServerHost&) = delete;
  ServerHost& operator=(const ServerHost&) = delete;
  // The clients hear nothing, as if the process had died.
  ~ServerHost();

  // Speaks only encrypted from now on. Both are PEM files; the first also holds what is between the certificate and its
  // authority. Throws InvalidOperation when they don't serve. A newer certificate cuts no link.
  void SetCertificate(const std::string& certificate, const std::string& key);

  int Port() const;
  // Receives, serves and sends. Waits at most so many milliseconds for something to arrive.
  void Service(int wait = 0);
  std::size_t SessionCount() const;

  // The clock that clients see; it runs on from the given value.
  std::uint32_t ServerTime() const;
  void SetServerTime(std::uint32_t milliseconds);
  // Further clients are refused with DisconnectByServerUserLimit.
  void SetUserLimit(std::size_t users);
  // Milliseconds after which a client that doesn't log in, or falls silent, is dropped.
  void SetTimeouts(int logIn, int silence);

 private:
  class Implementation;
  std::shared_ptr<Implementation> _implementation;
};

}  // namespace engine
