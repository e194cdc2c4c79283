/*
 * Runs the client's end of one connection at a time, from the look-up of the host to the last
 * status. Peer forwards to an Implementation, a state machine driven by Service: Connect and
 * Disconnect set the State, and Pump opens a socket, receives, handles messages, flushes and
 * checks the time limits. The usual way is Disconnected, Connecting, Initialising once bytes are
 * heard, Connected at the server's Welcome, and back through End. A callback may begin a new
 * connection or destroy the peer, so Pump compares State and _attempt after its callbacks before
 * it touches _link again.
 */
#include "engine/realtime/Peer.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <charconv>
#include <deque>
#include <random>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/realtime/Link.h"
#include "engine/realtime/Protocol.h"
#include "engine/realtime/SecureLink.h"
#include "engine/realtime/Socket.h"

namespace engine {
namespace {

constexpr std::uint32_t LONGEST_GOODBYE = 2000;  // ms that a good-bye may take to arrive
constexpr std::uint32_t LONGEST_PAUSE = 2000;    // even an idle link is heard every second

// Cut to 32 bits, so it wraps around. Only differences of two times may be compared: from
// 4294967290 to 5 the unsigned subtraction still gives 11.
std::uint32_t Now() {
  return static_cast<std::uint32_t>(Time::Ticks());
}

// Whether what is sent there never leaves this machine. HTTP has the same rule.
bool StaysHere(const std::string& host) {
  return host == "localhost" || host == "127.0.0.1" || host == "::1";
}

std::uint64_t DrawId() {
  std::random_device random;
  return std::uint64_t{random()} << 32 | random();
}

}  // namespace

// Lives on while it is pumped, even when the peer is destroyed by one of its callbacks.
class Peer::Implementation {
 public:
  Implementation(PeerListener& listener, ConnectionProtocol protocol) : _listener(&listener), Protocol(protocol) {}

  // Checks the address and prepares the attempt; the socket is opened by the first Pump that finds
  // the look-up done. A refusal leaves the state as it was.
  bool Connect(const std::string& address, const std::string& application, const Value& logInData) {
    if (State != PeerState::Disconnected) {
      Say(DebugLevel::Error, "Refused to connect to " + address + ": the peer is " + NameOf(State));
      return false;
    }
    // The last colon divides host and port, so that "[::1]:5055" gives "[::1]" and then, without
    // its brackets, "::1". With no colon the port is empty and from_chars fails. Its end is
    // compared too, or "80x" would pass as 80.
    const std::size_t colon = address.rfind(':');
    std::string host = address.substr(0, colon);
    if (host.size() > 2 && host.front() == '[' && host.back() == ']') {
      host = host.substr(1, host.size() - 2);
    }
    const std::string port = colon == std::string::npos ? "" : address.substr(colon + 1);
    int number = 0;
    const auto [end, error] = std::from_chars(port.data(), port.data() + port.size(), number);
    if (host.empty() || error != std::errc() || end != port.data() + port.size() || number < 1 || number > 65535) {
      Say(DebugLevel::Error, "Refused to connect: \"" + address + "\" is no host with a port");
      return false;
    }
    WireWriter logIn;
    Write(logIn, LogInMessage{application, logInData});

    // Kept for the whole attempt, because Open sends it anew to each address that it tries.
    _logIn = logIn.Take();
    // What a foreign look-up answers for this name may lie anywhere.
    _resolution = Resolution::Begin(host == "localhost" ? "127.0.0.1" : host, port);
    // The name as given, not the address found for it: StaysHere decides by it, and LinkTo checks
    // the certificate against it.
    _host = std::move(host);
    _tries = 0;
    _hasBegun = _portIsDead = _sendFails = _toldSendError = false;
    _usedProtocol = Protocol;
    Address = address;
    State = PeerState::Connecting;
    // Tells this connection from the one before. State alone can't: after a callback that connects
    // again it may be Connecting as before.
    ++_attempt;
    return true;
  }

  // Leaves in two steps: the good-bye goes out now, and CheckTime ends the connection once it has
  // arrived or LONGEST_GOODBYE is over. Inside a callback the flush is left to Pump.
  void Disconnect() {
    if (State == PeerState::Disconnected || State == PeerState::Disconnecting) {
      return;
    }
    State = PeerState::Disconnecting;
    _leftAt = Now();
    if (_link != nullptr) {
      SendNumber(MessageKind::GoodBye, static_cast<std::int32_t>(StatusCode::Disconnect));
      if (!_isPumping) {
        Flush(_leftAt);  // the next frame may load a scene first
      }
    }
    if (_link == nullptr || !_link->HasHeard()) {
      // Moves the start of the wait back, so that it is over at once: having left at 10000 it
      // becomes 8000, and the next CheckTime finds its 2000 ms gone.
      _leftAt -= LONGEST_GOODBYE;  // maybe nobody is there to confirm it
    }
  }

  // The peer is gone: no callback may come any more.
  void Abandon() {
    _listener = nullptr;
    if (_link != nullptr) {
      if (State != PeerState::Disconnecting) {
        SendNumber(MessageKind::GoodBye, static_cast<std::int32_t>(StatusCode::Disconnect));
      }
      Flush(Now());
    }
    Close();
  }

  // Needs a link, which Peer::Send ensures by asking for Connected first. The message is only
  // queued here; Flush sends it.
  bool Send(const WireWriter& message, bool reliable, std::uint8_t channel) {
    if (!_link->Send(message.Written(), reliable, channel)) {
      Say(DebugLevel::Error, "Refused to send: the message is too long, or too many are waiting");
      return false;
    }
    return true;
  }

  // A Service called from inside a callback returns at once, so Pump never runs within itself.
  void Service() {
    if (_isPumping) {
      return;
    }
    _isPumping = true;
    if (State != PeerState::Disconnected) {
      Guarded([&] { Pump(Now()); });
    }
    while (!_remarks.empty() && _listener != nullptr) {
      // Taken out of the queue before the call, since the listener may cause new remarks
      // meanwhile. Those are heard in this same loop.
      const auto [level, text] = std::move(_remarks.front());
      _remarks.pop_front();
      Guarded([&] { _listener->DebugReturn(level, text); });
    }
    _isPumping = false;
  }

  bool IsSilent() const { return _link != nullptr && _silence > LONGEST_PAUSE; }

  int RoundTripTime() const {
    return _link == nullptr ? 0 : IsSilent() ? static_cast<int>(_silence) : _link->Clock().RoundTripTime();
  }

  // Adds the server's offset to the link's estimate and keeps the result from stepping back a
  // little.
  std::uint32_t ServerTime() {
    if (State != PeerState::Connected || !_link->Clock().IsKnown()) {
      return 0;
    }
    const std::uint32_t time = _link->Clock().RemoteTime(Now()) + _serverOffset;
    // The estimate may come back by some milliseconds when it gets better; the game shall not see that.
    const std::uint32_t back = _shownTime - time;
    // The subtraction wraps when time has moved on. With 5000 shown, 5010 gives a huge number and
    // is taken; 4990 gives 10, so 5000 stays; 4800 gives 200, too much to hide, and is taken.
    if (back == 0 || back > 100) {
      _shownTime = time;
    }
    // 0 means that the time isn't known, so a true 0 is shown as 1.
    return std::max(_shownTime, 1u);
  }

  void FetchServerTime() {
    if (_link != nullptr) {
      _link->AskForTime();
    }
  }

  int ConnectionTime() const { return State == PeerState::Connected ? static_cast<int>(Now() - _connectedAt) : 0; }

  PeerState State = PeerState::Disconnected;
  DebugLevel Debug = DebugLevel::Error;
  std::string Address;
  std::uint32_t ConnectTimeout = 5000;
  std::uint32_t SilenceTimeout = 10000;

 private:
  bool IsConnecting() const { return State == PeerState::Connecting || State == PeerState::Initialising; }

  void Pump(std::uint32_t now) {
    // The limit for connecting counts from the first Service, not from Connect: a long frame
    // between them costs nothing.
    if (!_hasBegun) {
      _hasBegun = true;
      _begunAt = now;
    }
    const unsigned attempt = _attempt;
    if (_link == nullptr && State == PeerState::Connecting && !Open(now)) {
      return;
    }
    if (_link != nullptr) {
      // Receive comes first, so that an answer which already lies in the socket keeps IsDeaf from
      // giving up the address.
      const bool isLost = Receive(now) || IsDeaf(now);
      _silence = _link->SilentFor(now);
      // Messages that came before the loss are handled before Lose. A good-bye followed by the
      // stream's end thus gives the server's reason and not Exception.
      while (std::optional<Bytes> message = _link->Next()) {
        Guarded([&] { Handle(*message, now); });
        if (State == PeerState::Disconnected || _attempt != attempt) {
          return;
        }
      }
      if (isLost || _link->IsBroken()) {
        Lose(now);
        return;
      }
      Flush(now);
      // Flush sets this from inside the link's own call, and Lose may destroy that link, so it is
      // acted on only after Flush has returned.
      if (std::exchange(_portIsDead, false)) {
        Lose(now);
        return;
      }
      // A send that succeeds clears both flags in Flush, so one run of failures gives at most one
      // SendError.
      if (_sendFails && !std::exchange(_toldSendError, true) && State == PeerState::Connected) {
        Report(StatusCode::SendError);
        if (State == PeerState::Disconnected || _attempt != attempt) {
          return;
        }
      }
    }
    CheckTime(now);
  }

  // With the default 5000 ms an attempt ends after 5000 while Connecting and after 10000 once
  // Initialising, both counted from _begunAt over all addresses together. Any other state but
  // Disconnecting is judged by the link's silence and needs a link.
  void CheckTime(std::uint32_t now) {
    if (State == PeerState::Disconnecting) {
      // Over UDP the good-bye has arrived when the link is drained. A TCP link waits for the
      // server to close the stream, or for the time to run out.
      const bool hasArrived = _link != nullptr && _usedProtocol == ConnectionProtocol::Udp && _link->IsDrained();
      // A handler may have left since this step began.
      if (hasArrived || Now() - _leftAt >= LONGEST_GOODBYE) {
        End(StatusCode::Disconnect);
      }
    } else if (IsConnecting() ? now - _begunAt >= (State == PeerState::Initialising ? 2 : 1) * ConnectTimeout
                              : _link->SilentFor(now) >= SilenceTimeout) {
      End(StatusCode::TimeoutDisconnect);
    }
  }

  // The address has had its time without a sign of life, and there is another one. On some ways all that goes to an
  // IPv6 address vanishes.
  bool IsDeaf(std::uint32_t now) const {
    constexpr std::uint32_t LONGEST_TRY = 2500;  // ms: the farthest servers that one can play on answer in time
    return State == PeerState::Connecting && !_isReached && _tries < _resolution->Result()->size() &&
           now - _triedAt >= LONGEST_TRY;
  }

  // Goes through the host's addresses. False while there is no socket.
  bool Open(std::uint32_t now) {
    const std::vector<Endpoint>* endpoints = _resolution->Result();
    // The look-up is still running. Pump returns after this false, so the time limit has to be
    // checked here.
    if (endpoints == nullptr) {
      CheckTime(now);
      return false;
    }
    // Each failed address is put last, which brings another to the front. _tries isn't reset
    // between calls, so when Lose comes back here the count goes on and the loop ends after as
    // many tries as there are addresses.
    for (; _tries < endpoints->size(); _resolution->PutLast(_endpoint)) {
      ++_tries;
      _endpoint = endpoints->front();
      int error = 0;
      _socket = Socket::Connect(_usedProtocol, _endpoint, error);
      if (error == 0) {
        // The log-in holds the player's key: nobody on the way may read it.
        _link =
            StaysHere(_host) ? MakeLink(_usedProtocol, DrawId(), now) : LinkSecurity(_usedProtocol).LinkTo(_host, now);
        // Queued before anything else can be, as the log-in has to be the client's first message.
        _link->Send(_logIn, true, 0);
        _isReached = false;
        _triedAt = now;
        return true;
      }
      Say(DebugLevel::Warning, "Can't reach " + _endpoint.ToText());
    }
    End(StatusCode::ExceptionOnConnect);
    return false;
  }

  // True when the connection is lost.
  bool Receive(std::uint32_t now) {
    const bool isStream = _usedProtocol == ConnectionProtocol::Tcp;
    std::array<std::uint8_t, 16384> buffer;
    bool isLost = false;
    // The bound keeps a flood of packets from holding the caller's frame; the rest waits for the
    // next Service.
    for (int i = 0; i < 1000; ++i) {
      const ssize_t count = _socket.Receive(buffer);
      if (Socket::IsWait(count)) {
        return isLost;
      }
      // On a stream 0 means that the other end has closed it, while a datagram may well be empty.
      if (isStream && count <= 0) {
        return true;
      }
      if (count < 0) {
        // An established link survives the complaints of routers. Datagrams that came before may still lie there.
        isLost |= IsConnecting() || count == -ECONNREFUSED;
        continue;
      }
      // The first sign of life: it doubles the time for connecting and stops IsDeaf from changing
      // the address.
      if (State == PeerState::Connecting) {
        State = PeerState::Initialising;
      }
      _link->Receive(std::span(buffer).first(static_cast<std::size_t>(count)), now);
    }
    return isLost;
  }

  // A good-bye counts in every state, a Welcome only while connecting, and all else only when
  // Connected. What still comes in while Disconnecting is therefore dropped.
  void Handle(const Bytes& message, std::uint32_t now) {
    WireReader in(message);
    const auto kind = static_cast<MessageKind>(in.Read<std::uint8_t>());
    if (kind == MessageKind::GoodBye) {
      const auto reason = static_cast<StatusCode>(in.Read<std::int32_t>());
      Flush(now);  // so that the server knows it arrived
      End(State == PeerState::Disconnecting ? StatusCode::Disconnect : Known(reason));
      return;
    }
    if (IsConnecting() && kind == MessageKind::Welcome) {
      // A negative offset works through the wrap: -500 becomes 4294966796, and adding that in
      // ServerTime takes 500 away.
      _serverOffset = static_cast<std::uint32_t>(in.Read<std::int32_t>());
      _shownTime = 0;
      _connectedAt = now;
      // Set before the report, so that the listener can already send from within it.
      State = PeerState::Connected;
      Report(StatusCode::Connect);
      return;
    }
    if (State != PeerState::Connected) {
      return;
    }
    switch (kind) {
      case MessageKind::ServerTime:
        _serverOffset = static_cast<std::uint32_t>(in.Read<std::int32_t>());
        break;
      case MessageKind::Response: {
        const OperationResponse response = ReadResponse(in);
        _listener->OnOperationResponse(response);
        break;
      }
      case MessageKind::Event: {
        const EventData event = ReadEvent(in);
        _listener->OnEvent(event);
        break;
      }
      case MessageKind::Message: {
        const Value value = Decode(in);
        _listener->OnMessage(value);
        break;
      }
      default:
        throw ParseError("The server sent a message of an unknown kind");
    }
  }

  // The reasons that a server may give.
  static StatusCode Known(StatusCode reason) {
    switch (reason) {
      case StatusCode::SecurityExceptionOnConnect:
      case StatusCode::ExceptionOnConnect:
      case StatusCode::Disconnect:
      case StatusCode::Exception:
      case StatusCode::TimeoutDisconnect:
      case StatusCode::DisconnectByServerUserLimit:
      case StatusCode::DisconnectByServerLogic:
        return reason;
      // The number comes from the wire and may be anything. SendError, 1030, is no reason for a
      // server to give, so it becomes DisconnectByServer, 1041.
      default:
        return StatusCode::DisconnectByServer;
    }
  }

  // Hands the socket to the link as a function that tells how many bytes were taken; 0 stands for
  // none, whether the socket is full or failing. Needs a link.
  void Flush(std::uint32_t now) {
    const bool isStream = _usedProtocol == ConnectionProtocol::Tcp;
    _link->Flush(now, [&](std::span<const std::uint8_t> bytes) -> std::size_t {
      const ssize_t count = _socket.Send(bytes);
      if (count >= 0) {
        _sendFails = _toldSendError = false;
        _isReached |= isStream;  // it takes nothing before the other end has answered
        return static_cast<std::size_t>(count);
      }
      if (!isStream && !Socket::IsWait(count)) {
        (count == -ECONNREFUSED ? _portIsDead : _sendFails) = true;
      }
      return 0;  // a broken stream shows when it is read
    });
  }

  void SendNumber(MessageKind kind, std::int32_t number) {
    WireWriter out;
    WriteNumber(out, kind, number);
    _link->Send(out.Written(), true, 0);
  }

  // An established or leaving connection ends here. One that is still connecting goes on to the
  // next address, and Open ends it when none is left. _begunAt stays, so a new address brings no
  // new time.
  void Lose(std::uint32_t now) {
    if (!IsConnecting()) {
      End(State == PeerState::Disconnecting ? StatusCode::Disconnect : StatusCode::Exception);
    } else if (_link->IsBroken() && !_link->HasHeard()) {
      // No further address is tried after this.
      End(StatusCode::SecurityExceptionOnConnect);  // it broke before anything was said
    } else {
      _link.reset();
      _socket = {};
      State = PeerState::Connecting;
      _resolution->PutLast(_endpoint);
      Open(now);
    }
  }

  void Close() {
    _link.reset();
    _socket = {};
    _resolution.reset();
    State = PeerState::Disconnected;
  }

  // The one way out: the reason, then Disconnect, unless the listener has begun a new connection by then.
  void End(StatusCode reason) {
    // Closed before the first report, so that the listener finds the peer Disconnected and may
    // call Connect at once.
    Close();
    const unsigned ended = _attempt;
    if (reason != StatusCode::Disconnect) {
      Report(reason);
    }
    // If the listener connected again on hearing the reason, _attempt went from, say, 1 to 2. A
    // Disconnect now would seem to belong to the new connection, so it is left out.
    if (_attempt == ended) {
      Report(StatusCode::Disconnect);
    }
  }

  void Report(StatusCode status) {
    if (_listener != nullptr) {
      Guarded([&] { _listener->OnStatusChanged(status); });
    }
  }

  // The listener hears it at the end of this Service, or of the next.
  void Say(DebugLevel level, std::string text) {
    // Higher levels are less urgent: with Debug at Error, 1, a Warning, 2, is dropped. The limit
    // of 100 keeps the queue small when Service isn't called.
    if (level <= Debug && _remarks.size() < 100) {
      _remarks.emplace_back(level, std::move(text));
    }
  }

  PeerListener* _listener;

 public:
  ConnectionProtocol Protocol;

 private:
  ConnectionProtocol _usedProtocol = ConnectionProtocol::Udp;
  std::string _host;
  std::shared_ptr<Resolution> _resolution;
  std::size_t _tries = 0;
  Endpoint _endpoint;
  Socket _socket;
  // Null during the look-up and after Close; in Connected it is always there.
  std::unique_ptr<Link> _link;
  Bytes _logIn;
  std::deque<std::pair<DebugLevel, std::string>> _remarks;
  unsigned _attempt = 0;
  bool _isPumping = false;
  bool _hasBegun = false;
  bool _isReached = false;
  bool _portIsDead = false;
  bool _sendFails = false;
  bool _toldSendError = false;
  std::uint32_t _begunAt = 0;
  std::uint32_t _triedAt = 0;  // the present address
  std::uint32_t _connectedAt = 0;
  std::uint32_t _leftAt = 0;
  std::uint32_t _serverOffset = 0;
  std::uint32_t _shownTime = 0;
  std::uint32_t _silence = 0;  // when it last listened: a long frame is none
};

Peer::Peer(PeerListener& listener, ConnectionProtocol protocol)
    : _implementation(std::make_shared<Implementation>(listener, protocol)) {}

// Sends the good-bye, but waits for no confirmation. The Implementation itself may live on a
// little, held by a running Service.
Peer::~Peer() {
  _implementation->Abandon();
}

bool Peer::Connect(const std::string& address, const std::string& application) {
  return _implementation->Connect(address, application, {});
}

bool Peer::Connect(const std::string& address, const std::string& application, const Value& logInData) {
  return _implementation->Connect(address, application, logInData);
}

void Peer::Disconnect() {
  _implementation->Disconnect();
}

void Peer::Service() {
  // This copy keeps the Implementation alive until the call returns, even if a callback destroys
  // the Peer and its own pointer.
  const std::shared_ptr<Implementation> core = _implementation;
  core->Service();
}

// The last argument changes nothing: Open has chosen by the host whether the link is encrypted.
bool Peer::Send(ByteKey code, const Parameters& parameters, bool reliable, std::uint8_t channel, bool) {
  if (_implementation->State != PeerState::Connected) {
    return false;
  }
  WireWriter message;
  WriteOperation(message, code, parameters);
  return _implementation->Send(message, reliable, channel);
}

bool Peer::Send(const OperationRequest& request, bool reliable, std::uint8_t channel, bool encrypt) {
  return Send(request.OperationCode, request.Parameters, reliable, channel, encrypt);
}

PeerState Peer::State() const {
  return _implementation->State;
}

void Peer::SetProtocol(ConnectionProtocol protocol) {
  _implementation->Protocol = protocol;
}

ConnectionProtocol Peer::Protocol() const {
  return _implementation->Protocol;
}

int Peer::RoundTripTime() const {
  return _implementation->RoundTripTime();
}

bool Peer::IsSilent() const {
  return _implementation->IsSilent();
}

std::uint32_t Peer::ServerTime() const {
  return _implementation->ServerTime();
}

void Peer::FetchServerTime() {
  _implementation->FetchServerTime();
}

int Peer::ConnectionTime() const {
  return _implementation->ConnectionTime();
}

const std::string& Peer::ServerAddress() const {
  return _implementation->Address;
}

DebugLevel Peer::Debug() const {
  return _implementation->Debug;
}

void Peer::SetDebug(DebugLevel level) {
  _implementation->Debug = level;
}

// Both hold at once, also for a running attempt, since CheckTime reads them anew each time.
void Peer::SetTimeouts(int connect, int silence) {
  _implementation->ConnectTimeout = static_cast<std::uint32_t>(connect);
  _implementation->SilenceTimeout = static_cast<std::uint32_t>(silence);
}

}  // namespace engine
