#pragma once

#include <algorithm>
#include <functional>
#include <random>
#include <vector>

#include "engine/realtime/Peer.h"
#include "engine/realtime/ServerHost.h"
#include "engine/realtime/Socket.h"
#include "tests/support/Support.h"

namespace engine {

inline void PrintTo(StatusCode code, std::ostream* out) {
  *out << NameOf(code);
}

// Keeps what a peer reports.
class Ear : public PeerListener {
 public:
  void DebugReturn(DebugLevel, const std::string& message) override { Debug.push_back(message); }
  void OnOperationResponse(const OperationResponse& response) override { Responses.push_back(response); }
  void OnStatusChanged(StatusCode statusCode) override {
    Codes.push_back(statusCode);
    if (OnStatus) {
      OnStatus(statusCode);
    }
  }
  void OnEvent(const EventData& event) override {
    Events.push_back(event);
    if (OnAnyEvent) {
      OnAnyEvent(event);
    }
  }
  void OnMessage(const Value& message) override { Messages.push_back(message); }

  bool Heard(StatusCode code) const { return std::ranges::count(Codes, code) > 0; }

  std::vector<StatusCode> Codes;
  std::vector<std::string> Debug;
  std::vector<OperationResponse> Responses;
  std::vector<EventData> Events;
  std::vector<Value> Messages;
  std::function<void(StatusCode)> OnStatus;
  std::function<void(const EventData&)> OnAnyEvent;
};

// Answers each operation with its own parameters, and keeps it.
class EchoSession : public Session {
 public:
  void OnOperation(const OperationRequest& request) override {
    Requests.push_back(request);
    Respond({request.OperationCode, 0, std::nullopt, request.Parameters});
  }
  void OnDisconnected(StatusCode reason) override { Ends.push_back(reason); }

  std::vector<OperationRequest> Requests;
  std::vector<StatusCode> Ends;
};

// A network between clients and a server: what passes it is late, lost, doubled or out of order.
class BadNetwork {
 public:
  BadNetwork(int serverPort, unsigned seed)
      : _random(seed), _server(Resolution::Begin("::1", std::to_string(serverPort))->Result()->front()) {}

  int Port() const { return _door.Port(); }

  // Carries what has waited long enough.
  void Pump() {
    std::array<std::uint8_t, 2048> buffer;
    Endpoint client;
    for (ssize_t count; (count = _door.ReceiveFrom(buffer, client)) > 0;) {
      Take({buffer.begin(), buffer.begin() + count}, WayOf(client), true);
    }
    for (const std::shared_ptr<Way>& way : _ways) {
      for (ssize_t count; (count = way->Server.Receive(buffer)) > 0;) {
        Take({buffer.begin(), buffer.begin() + count}, way, false);
      }
    }
    const std::int32_t now = Time::Ticks();
    std::vector<Packet> due;
    std::erase_if(_packets, [&](Packet& packet) {
      const bool isDue = packet.Due <= now;
      if (isDue) {
        due.push_back(std::move(packet));
      }
      return isDue;
    });
    std::ranges::stable_sort(due, {}, &Packet::Due);
    for (const Packet& packet : due) {
      packet.ToServer ? packet.By->Server.Send(packet.Content) : _door.SendTo(packet.Content, packet.By->Client);
    }
  }

  double Loss = 0;
  double Doubles = 0;
  int Delay = 0;   // ms, one way
  int Jitter = 0;  // ms, at most so much more
  int Carried = 0;
  std::string Lost;         // clients whose address begins so are never heard
  std::vector<Bytes> Seen;  // by a listener on the way
  // Sends both ends of the newest link what seems to come from the other.
  void Forge(const Bytes& packet) {
    Take(packet, _ways.back(), true);
    Take(packet, _ways.back(), false);
  }

 private:
  // The server sees each client at an address of its own.
  struct Way {
    Endpoint Client;
    Socket Server;
  };
  struct Packet {
    Bytes Content;
    std::shared_ptr<Way> By;
    std::int32_t Due;
    bool ToServer;
  };

  bool Happens(double chance) { return std::uniform_real_distribution<>()(_random) < chance; }

  const std::shared_ptr<Way>& WayOf(const Endpoint& client) {
    const auto found = std::ranges::find(_ways, client, [](const auto& way) { return way->Client; });
    if (found != _ways.end()) {
      return *found;
    }
    int error = 0;
    return _ways.emplace_back(std::make_shared<Way>(client, Socket::Connect(ConnectionProtocol::Udp, _server, error)));
  }

  void Take(const Bytes& content, const std::shared_ptr<Way>& way, bool toServer) {
    Seen.push_back(content);
    if (Happens(Loss) || (!Lost.empty() && way->Client.ToText().starts_with(Lost))) {
      return;
    }
    for (int copies = Happens(Doubles) ? 2 : 1; copies > 0; --copies) {
      const int more = Jitter == 0 ? 0 : std::uniform_int_distribution<>(0, Jitter)(_random);
      _packets.push_back({content, way, Time::Ticks() + Delay + more, toServer});
      ++Carried;
    }
  }

  std::mt19937 _random;
  Socket _door = Socket::Listen(ConnectionProtocol::Udp, 0);
  Endpoint _server;
  std::vector<std::shared_ptr<Way>> _ways;
  std::vector<Packet> _packets;
};

// A server and a client in one thread, with a clock that only the test moves.
class RealtimeTest : public test::EngineTest {
 protected:
  void StartServer(ConnectionProtocol protocol = ConnectionProtocol::Udp) {
    Server = std::make_unique<ServerHost>(protocol, [this](LogIn& logIn) -> std::shared_ptr<Session> {
      LastLogIn = logIn;
      if (Refusal != StatusCode::Connect) {
        logIn.Refusal = Refusal;
        return nullptr;
      }
      return Guest = std::make_shared<EchoSession>();
    });
    Client.SetProtocol(protocol);
  }
  std::string Address(const std::string& host = "127.0.0.1") const {
    return host + ":" + std::to_string(Server->Port());
  }

  void Step(int milliseconds = 5) {
    Time::Test::SetTicks(Time::Ticks() + milliseconds);
    Client.Service();
    if (Network != nullptr) {
      Network->Pump();
    }
    if (Server != nullptr) {
      Server->Service();
    }
  }
  // False when it doesn't happen in time.
  bool StepUntil(const std::function<bool()>& isDone, int milliseconds = 20000) {
    for (int passed = 0; !isDone(); passed += 5) {
      if (passed > milliseconds) {
        return false;
      }
      Step();
    }
    return true;
  }
  void Connect() {
    ASSERT_TRUE(Client.Connect(Address(), "game", Parameters{{240, "key"}}));
    ASSERT_TRUE(StepUntil([&] { return Client.State() == PeerState::Connected; }));
  }

  Ear Heard;
  Peer Client{Heard, ConnectionProtocol::Udp};
  std::unique_ptr<ServerHost> Server;
  std::unique_ptr<BadNetwork> Network;
  std::shared_ptr<EchoSession> Guest;
  LogIn LastLogIn;
  StatusCode Refusal = StatusCode::Connect;  // of the next log-in, unless it is Connect
};

}  // namespace engine
