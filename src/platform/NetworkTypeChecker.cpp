/*
 * Tries IPv4 first and IPv6 after it, and reports the first that connects. Init stores the
 * addresses and the handler, Try opens the first connection, and OnPhysicsStep then drives the
 * client and watches its state and the time. Failures lead to another attempt, to the other
 * address or to IPv4 as the fallback; OnCheckDone ends the check in each case.
 */
#include "platform/NetworkTypeChecker.h"

#include "engine/core/App.h"
#include "engine/core/Time.h"
#include "engine/realtime/Peer.h"
#include "engine/text/Format.h"

namespace NetworkTypeChecker {

REGISTER(Checker)

using engine::Log;
using Type = Checker::IPData::Type;

// One attempt to connect.
class Client : public engine::PeerListener {
 public:
  bool Connect(const std::string& address, const std::string& application) {
    Log::Info("[NetworkTypeChecker.Connect()] IP=" + address);
    return _peer.Connect(address, application);
  }
  engine::PeerState Service() {
    _peer.Service();
    return _peer.State();
  }

  void DebugReturn(engine::DebugLevel level, const std::string& message) override {
    if (level == engine::DebugLevel::Error) {
      Log::Error(message);
    } else if (level == engine::DebugLevel::Warning) {
      Log::Warning(message);
    } else if (level != engine::DebugLevel::Off) {
      Log::Info(message);
    }
  }
  // Replies and events don't matter here: the outcome is read from the peer's state in
  // OnPhysicsStep.
  void OnOperationResponse(const engine::OperationResponse&) override {}
  void OnEvent(const engine::EventData&) override {}
  void OnStatusChanged(engine::StatusCode statusCode) override {
    Log::Info(
        Format("[NetworkTypeChecker.OnStatusChanged(...)] statusCode={0}, ServerAddress={1}, PeerState={2}, Ping={3}",
               statusCode, _peer.ServerAddress(), _peer.State(), _peer.RoundTripTime()));
  }

 private:
  engine::Peer _peer{*this, engine::ConnectionProtocol::Udp};
};

// Constructor and destructor are defined here because the unique_ptr needs the complete Client,
// which the header just declares.
Checker::Checker() = default;
Checker::~Checker() = default;

void Checker::Init(std::string ipv4, std::string ipv6, const std::string& udpPort, std::string appID,
                   std::function<void(IPData::Type)> onCheckDoneHandler) {
  _client.reset();
  // The type becomes None, so the next TryIP sees a change of type and starts counting attempts
  // from zero.
  _currentAddress = {};
  _ipv4 = {std::move(ipv4), udpPort, Type::IPV4};
  _ipv6 = {std::move(ipv6), udpPort, Type::IPV6};
  _appID = std::move(appID);
  _onCheckDoneHandler = std::move(onCheckDoneHandler);
}

void Checker::Try() {
  if (TryIP(_ipv4)) {
    return;
  }
  if (engine::App::SupportsIpv6()) {
    Log::Info("System supports IPV6.");
    TryIPV6();
  } else {
    Log::Error("System does not support IPV6. Using IPV4 now.");
    OnCheckDone(Type::IPV4);
  }
}

bool Checker::TryIP(const IPData& ip) {
  // A repeated attempt on the same type keeps its count; a change from IPv4 to IPv6 gives the new
  // address its full number.
  if (ip.IPType != _currentAddress.IPType) {
    _attemptsCount = 0;
  }
  _currentAddress = ip;
  _time = 0;
  _client = std::make_unique<Client>();
  return _client->Connect(ip.FullAddress(), _appID);
}

void Checker::TryIPV6() {
  if (!TryIP(_ipv6)) {
    OnCheckDone(Type::IPV4);
  }
}

void Checker::OnPhysicsStep() {
  if (_client == nullptr) {
    return;
  }
  // Kept in a local, since the branches below may destroy or replace the client.
  const engine::PeerState state = _client->Service();
  _time += engine::Time::PhysicsStep();
  if (state == engine::PeerState::Connected) {
    OnCheckDone(_currentAddress.IPType);
  } else if (state == engine::PeerState::Disconnected || _time > TIMEOUT) {
    // A peer that isn't disconnected got here by running out of time.
    OnAttemptFailed(state != engine::PeerState::Disconnected);
  }
}

void Checker::OnAttemptFailed(bool isTimeout) {
  // A copy, because TryIP writes to _currentAddress while it reads its argument.
  const IPData address = _currentAddress;
  const char* name = address.IPType == Type::IPV4 ? "IPV4" : "IPV6";
  // With a maximum of 3, failures one and two reconnect and the third gives the address up. At 10
  // seconds each, two silent addresses take about 60 seconds.
  if (++_attemptsCount < MAX_ATTEMPTS_COUNT) {
    Log::Error(
        Format("Cant connect via {0} IP={1}. Reconnect!!!. isTimeout={2}", name, address.FullAddress(), isTimeout));
    TryIP(address);
  } else if (address.IPType == Type::IPV4) {
    Log::Error(
        Format("Cant connect via {0}{1}. Try to connect via IPV6.", name, isTimeout ? " because of timeout" : ""));
    TryIPV6();
  } else {
    Log::Error(Format("Cant connect via {0}. Force use IPV4.", name));
    OnCheckDone(Type::IPV4);
  }
}

void Checker::OnCheckDone(IPData::Type type) {
  SetAvailableIPType(type);
  // Taken out before Init clears it and called last, so that the handler may prepare and start a
  // new check.
  const auto handler = std::exchange(_onCheckDoneHandler, nullptr);
  Init({}, {}, {}, {}, nullptr);
  if (handler) {
    handler(type);
  }
}

void Checker::OnDestroyed() {
  _client.reset();
  ComponentSingleton::OnDestroyed();
}

}  // namespace NetworkTypeChecker
