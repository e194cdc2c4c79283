/*
 * Talks to a local server in three ways: Client over a realtime peer, Connection over a plain TCP
 * socket, and Visitor as a registered player of the web server. Visitor opens a new Connection for
 * each request, and its registration yields the id and key that LogIn passes on to a realtime
 * link. Client throws when a response or event stays away, while Connection leaves IsOpen false or
 * returns an empty text.
 */
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "engine/realtime/Peer.h"
#include "server/LocalServer.h"
#include "tests/support/Support.h"

// Those who come to the local server without the game.
namespace test {

using engine::Parameters;
using engine::StatusCode;

// Noon in UTC, so a test can go almost twelve hours either way and stay on the same day.
constexpr std::int64_t NOON = 1'700'049'600;  // 15 November 2023

inline void Pause() {
  std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

// A realtime link that keeps what it hears.
class Client : public engine::PeerListener {
 public:
  void DebugReturn(engine::DebugLevel, const std::string&) override {}
  void OnOperationResponse(const engine::OperationResponse& response) override { Responses.push_back(response); }
  void OnStatusChanged(StatusCode status) override { Statuses.push_back(status); }
  void OnEvent(const engine::EventData& event) override { Events.push_back(event); }

  template <class Test>
  bool Await(Test test) {
    for (int i = 0; i < 5000 && !test(); ++i) {
      Peer.Service();
      Pause();
    }
    return test();
  }
  bool Connect(const std::string& address, const std::string& application, const engine::Value& data = {}) {
    Peer.Connect(address, application, data);
    return Await([this] { return Peer.State() == engine::PeerState::Connected; });
  }
  // Waits for one response more than there were, so no earlier request may still be open. The
  // reference leads into Responses and may dangle once another response is added.
  const engine::OperationResponse& Ask(engine::ByteKey operation, const Parameters& parameters = {}) {
    const std::size_t before = Responses.size();
    Peer.Send(operation, parameters);
    if (!Await([&] { return Responses.size() > before; })) {
      throw std::runtime_error("no response");
    }
    return Responses.back();
  }
  // Hands out each event once, in order of arrival; Read counts those already handed out.
  const engine::EventData& NextEvent() {
    if (!Await([this] { return Read < Events.size(); })) {
      throw std::runtime_error("no event");
    }
    return Events[Read++];
  }

  std::vector<engine::OperationResponse> Responses;
  std::vector<StatusCode> Statuses;
  std::vector<engine::EventData> Events;
  std::size_t Read = 0;
  engine::Peer Peer{*this, engine::ConnectionProtocol::Udp};
};

// A connection that says whatever it is told to.
class Connection {
 public:
  // The host must be a numeric address, since inet_addr looks up no names.
  explicit Connection(int port, const char* host = "127.0.0.1") : _socket(socket(AF_INET, SOCK_STREAM, 0)) {
    const sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {inet_addr(host)}};
    IsOpen = connect(_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
  }
  // A copy would close the same socket a second time.
  Connection(const Connection&) = delete;
  ~Connection() { close(_socket); }

  // Without MSG_NOSIGNAL, writing to a connection that the other side has closed would end the
  // test program with SIGPIPE.
  void Say(const std::string& text) const { send(_socket, text.data(), text.size(), MSG_NOSIGNAL); }
  // All that comes until the other side closes it.
  std::string Ask(const std::string& text) const {
    Say(text);
    std::string answer;
    char part[4096];
    for (ssize_t count = 0; (count = read(_socket, part, sizeof part)) > 0;) {
      answer.append(part, count);
    }
    return answer;
  }

  bool IsOpen = false;

 private:
  int _socket;
};

// A player at the web server.
struct Visitor {
  Visitor(int port, const std::string& device) : Port(port) {
    // Id and Key aren't known yet, so their initial values go along with this first request.
    const server::Json answer = Get("auth/reg/&data[did]=" + device);
    Id = answer["user_id"];
    Key = answer["key"];
  }

  // Null when no whole answer came. All attempts of a request have one name.
  server::Json Get(const std::string& target, const std::string& name = {}) const {
    const std::string answer = Connection(Port).Ask("GET /" + target + "&jexid=" + std::to_string(Id) +
                                                    "&jexkey=" + Key + " HTTP/1.1\r\nHost: localhost\r\n" +
                                                    (name.empty() ? "" : "Idempotency-Key: " + name + "\r\n") + "\r\n");
    // Without the end of the headers, min turns npos into the length, so substr gives an empty
    // text instead of throwing. Parsing without exceptions then gives a discarded value, which
    // becomes null. The blank line kept in front of a body is mere white space to the parser.
    const server::Json body =
        server::Json::parse(answer.substr(std::min(answer.find("\r\n\r\n"), answer.size())), nullptr, false);
    return body.is_discarded() ? server::Json() : body;
  }
  Parameters LogIn() const { return {{241, Id}, {240, Key}, {235, 102}}; }

  int Port;
  int Id = 0;
  std::string Key;
};

}  // namespace test
