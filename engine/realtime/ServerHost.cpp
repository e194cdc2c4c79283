/*
 * Runs a server for many clients on the caller's thread. Each Service step reads what has arrived,
 * hands the bytes to the Wire of the client's HostLink, takes whole messages out of it, lets the
 * session handle them and flushes the answers. A HostLink owns its Session while that is
 * connected, and the Session points back with a raw pointer that End and the destructor clear.
 * Callbacks only mark a link as ended: the same walk over the links later tells the session and
 * erases what is over, so nothing vanishes under a running call.
 */
#include "engine/realtime/ServerHost.h"

#include <poll.h>

#include <array>
#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/realtime/Link.h"
#include "engine/realtime/Protocol.h"
#include "engine/realtime/SecureLink.h"
#include "engine/realtime/Socket.h"

namespace engine {
namespace {

constexpr std::uint32_t LONGEST_GOODBYE = 3000;  // ms during which the last messages are still sent and confirmed
constexpr std::size_t LONGEST_LOG_IN = 64 << 10;
constexpr std::size_t MOST_STRANGERS = 1000;  // clients that haven't logged in yet, beyond the user limit

// Wraps around at 32 bits, so times are compared by unsigned difference, never by size: from
// 4294967000 to 500 it is 500 - 4294967000 = 796 ms.
std::uint32_t Now() {
  return static_cast<std::uint32_t>(Time::Ticks());
}

}  // namespace

// A client from its first packet to its last.
class HostLink {
 public:
  // Stranger becomes Serving by a log-in. Leaving is still flushed, so that the good-bye gets
  // through. Silent is neither read nor flushed but keeps its place among the links. Gone is
  // erased in the walk that finds it.
  enum class Phase { Stranger, Serving, Leaving, Silent, Gone };

  HostLink(std::unique_ptr<Link> wire, Endpoint remote, std::uint32_t now)
      : Wire(std::move(wire)), Remote(std::move(remote)), Since(now) {
    // Until the log-in is accepted a client may send only small messages; Welcome raises the
    // limit.
    Wire->LimitIncoming(LONGEST_LOG_IN);
  }
  // Somebody else may still hold the session, so its pointer back must not outlive this link.
  ~HostLink() {
    if (Client != nullptr) {
      Client->_link = nullptr;
    }
  }

  bool Send(const WireWriter& message, bool reliable = true, std::uint8_t channel = 0) {
    return Wire->Send(message.Written(), reliable, channel);
  }
  void SendNumber(MessageKind kind, std::int32_t number) {
    WireWriter out;
    WriteNumber(out, kind, number);
    Send(out);
  }
  // The last word to the client; its session hears of it in the next Service.
  void Leave(StatusCode reason) {
    SendNumber(MessageKind::GoodBye, static_cast<std::int32_t>(reason));
    End(reason, Phase::Leaving);
  }
  // Cuts the session off at once, so that its sends return false from here on, but keeps Client:
  // TellEnd still needs it to report the end. Since starts anew because IsOver measures the rest
  // of the link's life from here.
  void End(StatusCode reason, Phase phase) {
    Reason = reason;
    Current = phase;
    Since = Now();
    if (Client != nullptr) {
      Client->_link = nullptr;
    }
  }
  void Welcome(std::shared_ptr<Session> client) {
    Client = std::move(client);
    Client->_link = this;
    Wire->LimitIncoming(Link::LONGEST_MESSAGE);
    Client->_address = Remote.ToText();
    Current = Phase::Serving;
  }

  std::unique_ptr<Link> Wire;
  Endpoint Remote;
  Socket Stream;  // only of TCP
  bool IsLost = false;
  Phase Current = Phase::Stranger;
  // The time of creation, then of the last End. Welcome leaves it alone, since nothing measures
  // the Serving phase by it.
  std::uint32_t Since;
  StatusCode Reason = StatusCode::Disconnect;
  // Null until Welcome, and again once TellEnd has taken it out.
  std::shared_ptr<Session> Client;
};

Session::~Session() = default;

bool Session::Respond(const OperationResponse& response, bool reliable, std::uint8_t channel) {
  WireWriter message;
  Write(message, response);
  // The pointer is null before Welcome and after End, so a session that is kept beyond its
  // connection can still be called.
  return _link != nullptr && _link->Send(message, reliable, channel);
}

bool Session::Raise(const EventData& event, bool reliable, std::uint8_t channel) {
  WireWriter message;
  Write(message, event);
  return _link != nullptr && _link->Send(message, reliable, channel);
}

bool Session::SendMessage(const Value& value, bool reliable, std::uint8_t channel) {
  WireWriter message;
  WriteMessage(message, value);
  return _link != nullptr && _link->Send(message, reliable, channel);
}

// End clears the pointer, so a second call does nothing and the first reason stands.
void Session::Disconnect(StatusCode reason) {
  if (_link != nullptr) {
    _link->Leave(reason);
  }
}

// No good-bye is written, and Pump passes over Silent links, so even what was queued isn't flushed
// any more. The session itself still gets OnDisconnected from TellEnd.
void Session::Vanish() {
  if (_link != nullptr) {
    _link->End(StatusCode::Disconnect, HostLink::Phase::Silent);
  }
}

bool Session::IsConnected() const {
  return _link != nullptr;
}

int Session::RoundTripTime() const {
  return _link == nullptr ? 0 : _link->Wire->Clock().RoundTripTime();
}

// Lives on while it is pumped, even when a session destroys the host.
class ServerHost::Implementation {
 public:
  Implementation(ConnectionProtocol protocol, Door door, int port, Reach reach)
      : _protocol(protocol),
        _door(std::move(door)),
        _socket(Socket::Listen(protocol, port, reach == Reach::ThisMachine)) {}

  void SetCertificate(const std::string& certificate, const std::string& key) {
    _security = LinkSecurity(_protocol, certificate, key);  // a damaged file changes nothing
  }

  int Port() const { return _socket.Port(); }

  void Service(int wait) {
    // A callback may call Service again. A nested walk could erase the link that the outer one is
    // working on, so the inner call returns at once.
    if (_isPumping) {
      return;
    }
    _isPumping = true;
    Guarded([&] { Pump(wait); });
    _isPumping = false;
  }

  // During a pump the links must stay, because Pump and Serve hold references to them. The flag
  // makes Pump clear them as soon as the current link is done.
  void Close() {
    _isClosed = true;
    _socket = {};
    if (!_isPumping) {
      _links.clear();
    }
  }

  std::size_t SessionCount() const { return _sessions; }

  std::uint32_t ServerTime() const { return Now() + _clockOffset; }
  void SetServerTime(std::uint32_t milliseconds) {
    // Unsigned wrap-around is meant: set to 1000 when Now is 5000, the offset is 4294963296, and
    // at 5200 the sum comes round to 1200. Clients are sent this offset, here as -4000, not the
    // time itself.
    _clockOffset = milliseconds - Now();
    for (const auto& [id, link] : _links) {
      if (link->Current == HostLink::Phase::Serving) {
        link->SendNumber(MessageKind::ServerTime, static_cast<std::int32_t>(_clockOffset));
      }
    }
  }

  std::size_t UserLimit = SIZE_MAX;
  std::uint32_t LogInTimeout = 5000;
  std::uint32_t SilenceTimeout = 10000;

 private:
  using Phase = HostLink::Phase;
  using Links = std::unordered_map<std::uint64_t, std::unique_ptr<HostLink>>;

  void Pump(int wait) {
    if (_protocol == ConnectionProtocol::Udp) {
      ReceivePackets(wait);
    } else {
      ReceiveStreams(wait);
    }
    // Taken after receiving, which may have waited.
    const std::uint32_t now = Now();
    for (auto at = _links.begin(); at != _links.end();) {
      HostLink& link = *at->second;
      if (link.Current != Phase::Silent && link.Current != Phase::Gone) {
        Serve(link, now);
      }
      // Also for Silent links, as a session may have vanished during the Serve just above or in
      // another client's callback.
      TellEnd(link);
      if (_isClosed) {
        _links.clear();
        return;
      }
      // The walk adds no links: those come only from the receiving above. So erasing this one
      // leaves the next iterator valid.
      at = IsOver(link) ? _links.erase(at) : std::next(at);
    }
  }

  void ReceivePackets(int wait) {
    if (wait > 0) {
      pollfd entry{_socket.Handle(), POLLIN, 0};
      poll(&entry, 1, wait);
    }
    const std::uint32_t now = Now();
    std::array<std::uint8_t, 2048> buffer;
    Endpoint remote;
    // Bounded, so that a steady flood of packets can't keep the links from being served.
    for (int i = 0; i < 10000; ++i) {
      const ssize_t count = _socket.ReceiveFrom(buffer, remote);
      if (Socket::IsWait(count)) {
        return;
      }
      if (count <= 0) {
        continue;  // an earlier answer found a closed port
      }
      const std::span<const std::uint8_t> packet = std::span(buffer).first(static_cast<std::size_t>(count));
      // With encryption a link is found by the client's address, without it by an id in the
      // packet. Links made one way aren't found the other way, so the first certificate has to be
      // set before datagram clients come.
      const std::optional<std::uint64_t> id = _security ? _security->IdOf(remote) : DatagramLink::IdOf(packet);
      if (!id) {
        continue;
      }
      const auto found = _links.find(*id);
      if (found == _links.end()) {
        // A known id from another address is dropped, and so are packets for a Silent link.
        // Leaving links still receive, since the client may have to confirm the last messages.
        Greet(*id, remote, packet, now);
      } else if (found->second->Remote == remote && found->second->Current != Phase::Silent) {
        found->second->Wire->Receive(packet, now);
      }
    }
  }

  // Opens a link if a client begins one with this packet.
  void Greet(std::uint64_t id, const Endpoint& remote, std::span<const std::uint8_t> packet, std::uint32_t now) {
    if (!HasRoom()) {
      return;
    }
    if (_security) {
      // Lets the client be answered while there is no link yet. LinkFrom returns null until he has
      // proved his address, and it has had the packet itself, so it isn't fed to the new link as
      // it is below.
      const auto answer = [&](std::span<const std::uint8_t> bytes) { return Taken(_socket.SendTo(bytes, remote)); };
      if (std::unique_ptr<Link> wire = _security->LinkFrom(remote, packet, now, answer)) {
        Add(id, std::move(wire), remote, now);
      }
    } else if (DatagramLink::IsFirst(packet)) {
      Add(id, MakeLink(_protocol, id, now), remote, now).Wire->Receive(packet, now);
    }
  }

  void ReceiveStreams(int wait) {
    // Both lists run in parallel. Entry 0 is the listening socket and has no link, so the clients
    // start at 1.
    _polled.assign(1, {_socket.Handle(), POLLIN, 0});
    _polledLinks.assign(1, nullptr);
    for (const auto& [id, link] : _links) {
      if (link->Current != Phase::Silent) {
        _polled.push_back({link->Stream.Handle(), POLLIN, 0});
        _polledLinks.push_back(link.get());
      }
    }
    if (poll(_polled.data(), _polled.size(), wait) <= 0) {
      return;
    }
    const std::uint32_t now = Now();
    for (std::size_t i = 1; i < _polled.size(); ++i) {
      // Hang-ups and errors are reported without being asked for; reading then shows the loss.
      if (_polled[i].revents != 0) {
        ReceiveStream(*_polledLinks[i], now);
      }
    }
    // Without room, new connections stay in the system's queue until strangers have logged in or
    // gone.
    while (HasRoom()) {
      std::optional<std::pair<Socket, Endpoint>> client = _socket.Accept();
      if (!client) {
        return;
      }
      const Endpoint& remote = client->second;
      // The number only has to be unique among the links. The stream is attached before the first
      // read, which picks up what the client has sent already.
      HostLink& link =
          Add(++_lastStream, _security ? _security->LinkFrom(remote, now) : MakeLink(_protocol, 0, now), remote, now);
      link.Stream = std::move(client->first);
      ReceiveStream(link, now);
    }
  }

  void ReceiveStream(HostLink& link, std::uint32_t now) {
    std::array<std::uint8_t, 16384> buffer;
    // At most 64 * 16384 bytes, that is 1 MiB, from one client in a step.
    for (int i = 0; i < 64; ++i) {  // one client must not hold up the others
      const ssize_t count = link.Stream.Receive(buffer);
      if (Socket::IsWait(count)) {
        return;
      }
      if (count <= 0) {
        // Only noted here: Serve first handles the messages that came before the end of the
        // stream.
        link.IsLost = true;
        return;
      }
      link.Wire->Receive(std::span(buffer).first(static_cast<std::size_t>(count)), now);
    }
  }

  // Counts all links without a session, so also those that linger after their end. With 300
  // sessions, 1299 links leave room for one more and 1300 don't.
  bool HasRoom() const { return _links.size() - _sessions < MOST_STRANGERS; }

  // An existing id would keep its old link, so callers pass only ids that aren't in use.
  HostLink& Add(std::uint64_t id, std::unique_ptr<Link> wire, const Endpoint& remote, std::uint32_t now) {
    return *_links.emplace(id, std::make_unique<HostLink>(std::move(wire), remote, now)).first->second;
  }

  void Serve(HostLink& link, std::uint32_t now) {
    while (std::optional<Bytes> message = link.Wire->Next()) {
      Guarded([&] { Handle(link, *message); });
      // Returns before the flush: a vanished session must not send anything more.
      if (_isClosed || link.Current == Phase::Silent) {
        return;
      }
    }
    // Asked after the messages, which may have changed the phase.
    const bool isServing = link.Current == Phase::Serving;
    // The order matters. A lost stream can't carry a good-bye, so it goes first, and a link that
    // was already leaving keeps its reason. A broken link that is Leaving is left out, or each
    // step would start its good-bye anew.
    if (link.IsLost) {
      link.End(isServing ? StatusCode::Exception : link.Reason, Phase::Gone);
    } else if (link.Wire->IsBroken() && link.Current != Phase::Leaving) {
      link.Leave(StatusCode::Exception);
    } else if (isServing && link.Wire->SilentFor(now) >= SilenceTimeout) {
      link.Leave(StatusCode::TimeoutDisconnect);
    } else if (link.Current == Phase::Stranger && now - link.Since >= LogInTimeout) {
      link.End(StatusCode::TimeoutDisconnect, Phase::Gone);
    }
    if (link.Current != Phase::Gone) {
      Flush(link, now);
    }
    // Once the client closes its side too, the stream counts as lost and the link needn't wait out
    // LONGEST_GOODBYE.
    if (link.Current == Phase::Leaving && link.Stream && link.Wire->IsDrained()) {
      // Closing it at once could cost the client what it hasn't read yet.
      link.Stream.EndSending();
    }
  }

  void Handle(HostLink& link, const Bytes& message) {
    WireReader in(message);
    const auto kind = static_cast<MessageKind>(in.Read<std::uint8_t>());
    // The first message must be a log-in; anything else ends the link without an answer.
    if (link.Current == Phase::Stranger) {
      if (kind == MessageKind::LogIn) {
        LetIn(link, in);
      } else {
        link.End(StatusCode::Disconnect, Phase::Gone);
      }
    } else if (link.Current == Phase::Serving && kind == MessageKind::Operation) {
      OperationRequest request;
      // Only the reading is inside, so an error thrown by OnOperation isn't taken for a damaged
      // message.
      try {
        request = ReadOperation(in);
      } catch (const Error& error) {
        // One line for each connection: nobody shall fill the log from outside.
        Log::Warning("[ServerHost] " + link.Remote.ToText() + " sent a damaged message: " + error.Message());
        link.Leave(StatusCode::Exception);
        return;
      }
      const std::shared_ptr<Session> client = link.Client;
      client->OnOperation(request);
    } else if (link.Current == Phase::Serving && kind == MessageKind::GoodBye) {
      link.End(StatusCode::Disconnect, Phase::Leaving);
    }
  }

  void LetIn(HostLink& link, WireReader& in) {
    // Stands outside the guarded part, so that Refusal is there even after a failure. The door
    // gets it by reference and can set its own code.
    LogIn logIn;
    std::shared_ptr<Session> client;
    // Whatever fails here refuses the client: it must not wait for an answer that never comes.
    Guarded([&] {
      LogInMessage message = ReadLogIn(in);
      logIn.Application = std::move(message.Application);
      logIn.Data = std::move(message.Data);
      logIn.Address = link.Remote.ToText();
      // Asked before the door, so no session is made in vain. With a limit of 2 the third client
      // is refused.
      if (_sessions >= UserLimit) {
        logIn.Refusal = StatusCode::DisconnectByServerUserLimit;
      } else {
        client = _door(logIn);
      }
    });
    if (client == nullptr) {
      link.Leave(logIn.Refusal);
      return;
    }
    ++_sessions;
    // Queued before OnConnected runs, so that it goes ahead of whatever the session sends there.
    link.SendNumber(MessageKind::Welcome, static_cast<std::int32_t>(_clockOffset));
    link.Welcome(client);
    client->OnConnected();
  }

  // Tells the session once that its client is gone.
  void TellEnd(HostLink& link) {
    if (link.Client != nullptr && link.Current != Phase::Serving) {
      // Taken out and discounted before the callback, which therefore sees a SessionCount without
      // this client.
      const std::shared_ptr<Session> client = std::move(link.Client);
      link.Client = nullptr;
      --_sessions;
      Guarded([&] { client->OnDisconnected(link.Reason); });
    }
  }

  void Flush(HostLink& link, std::uint32_t now) {
    link.Wire->Flush(now, [&](std::span<const std::uint8_t> bytes) {
      return Taken(link.Stream ? link.Stream.Send(bytes) : _socket.SendTo(bytes, link.Remote));
    });
  }

  // Errors are negative and count as nothing taken.
  static std::size_t Taken(ssize_t count) { return static_cast<std::size_t>(std::max<ssize_t>(count, 0)); }

  bool IsOver(const HostLink& link) const {
    // With the step's older time the difference could wrap: 10000 - 10005 would give 4294967291,
    // and a fresh good-bye would be over at once.
    const std::uint32_t passed = Now() - link.Since;  // it may have ended since this step began
    if (link.Current == Phase::Leaving) {
      return passed >= LONGEST_GOODBYE;  // until then the client may ask again for what got lost
    }
    // A cut link stays known for a while, or its next packets would look like a new client's.
    return link.Current == Phase::Gone || (link.Current == Phase::Silent && passed >= 6 * SilenceTimeout);
  }

  ConnectionProtocol _protocol;
  // Empty as long as the host speaks unencrypted.
  std::optional<LinkSecurity> _security;
  Door _door;
  // Listens for TCP clients, or carries the datagrams of all clients.
  Socket _socket;
  Links _links;
  // How many links hold a Client; LetIn adds and TellEnd subtracts.
  std::size_t _sessions = 0;
  std::vector<pollfd> _polled;
  std::vector<HostLink*> _polledLinks;
  std::uint64_t _lastStream = 0;
  std::uint32_t _clockOffset = 0;
  bool _isPumping = false;
  bool _isClosed = false;
};

ServerHost::ServerHost(ConnectionProtocol protocol, Door door, int port, Reach reach)
    : _implementation(std::make_shared<Implementation>(protocol, std::move(door), port, reach)) {}

ServerHost::~ServerHost() {
  _implementation->Close();
}

void ServerHost::SetCertificate(const std::string& certificate, const std::string& key) {
  _implementation->SetCertificate(certificate, key);
}

int ServerHost::Port() const {
  return _implementation->Port();
}

void ServerHost::Service(int wait) {
  // A callback may destroy this ServerHost. Without the copy, the object whose Pump is running
  // would go with it.
  const std::shared_ptr<Implementation> core = _implementation;
  core->Service(wait);
}

std::size_t ServerHost::SessionCount() const {
  return _implementation->SessionCount();
}

std::uint32_t ServerHost::ServerTime() const {
  return _implementation->ServerTime();
}

void ServerHost::SetServerTime(std::uint32_t milliseconds) {
  _implementation->SetServerTime(milliseconds);
}

// Read only when somebody logs in, so lowering it throws nobody out.
void ServerHost::SetUserLimit(std::size_t users) {
  _implementation->UserLimit = users;
}

// Negative values turn into huge ones: -1 means 4294967295 ms, some 49 days.
void ServerHost::SetTimeouts(int logIn, int silence) {
  _implementation->LogInTimeout = static_cast<std::uint32_t>(logIn);
  _implementation->SilenceTimeout = static_cast<std::uint32_t>(silence);
}

}  // namespace engine
