/*
 * Runs a Peer, mostly against a ServerHost in the same thread, over both protocols, and checks
 * which status codes it reports and in which order. When the server or a failure ends the
 * connection, the peer reports the cause and then Disconnect; when the client leaves, just
 * Disconnect. Step moves the test's clock, so timeouts of many seconds pass quickly, and real
 * sleeps stand where the system needs time to deliver or to look up a name. Guest is the session
 * of the newest accepted log-in, so it can be used only once the server has handled one.
 */
#include "engine/realtime/Peer.h"

#include <unistd.h>

#include "engine/core/Error.h"
#include "tests/engine/realtime/Harness.h"

namespace engine {
namespace {

using enum StatusCode;
using Codes = std::vector<StatusCode>;

// In its tests Connect means the fixture's method, which is why the status code is written
// StatusCode::Connect.
class PeerTest : public RealtimeTest, public testing::WithParamInterface<ConnectionProtocol> {
 protected:
  bool IsUdp() const { return GetParam() == ConnectionProtocol::Udp; }
  // Looks at all codes heard so far, so Heard must be cleared before another connection, or this
  // returns at once.
  bool StepUntilEnd() {
    return StepUntil([&] { return Heard.Heard(StatusCode::Disconnect); });
  }
};

INSTANTIATE_TEST_SUITE_P(Both, PeerTest, testing::Values(ConnectionProtocol::Udp, ConnectionProtocol::Tcp),
                         [](const auto& info) { return info.param == ConnectionProtocol::Udp ? "Udp" : "Tcp"; });

TEST_P(PeerTest, LogsInAndTalks) {
  StartServer(GetParam());
  // Just beyond what a signed 32-bit number holds, so a mistaken sign on the way would show in the
  // client's ServerTime.
  Server->SetServerTime(0x80000005);
  EXPECT_FALSE(Client.Send(1));
  // IPv6 addresses work with and without brackets: in the bare form the last colon divides the
  // host from the port.
  for (const char* host : {"127.0.0.1", "::1", "[::1]", "localhost"}) {
    SCOPED_TRACE(host);
    Heard = {};
    ASSERT_TRUE(Client.Connect(Address(host), "BATTTLE", Parameters{{241, 77}}));
    EXPECT_EQ(Client.State(), PeerState::Connecting);
    // A second call is refused while the first is under way, and must not disturb it.
    EXPECT_FALSE(Client.Connect(Address(host), "BATTTLE"));
    // The look-up of a name takes real time.
    ASSERT_TRUE(StepUntil([&] { return usleep(100), Heard.Heard(StatusCode::Connect); }, 4900));
    EXPECT_EQ(Client.State(), PeerState::Connected);
    EXPECT_EQ(LastLogIn.Application, "BATTTLE");
    EXPECT_EQ(LastLogIn.Data.Get<Parameters>().Get<int>(241), 77);
    EXPECT_NEAR(static_cast<double>(Client.ServerTime()), static_cast<double>(Server->ServerTime()), 10);
    EXPECT_EQ(Client.ServerAddress(), Address(host));

    Parameters parameters{{1, 2}};
    EXPECT_TRUE(Client.Send(200, parameters));
    parameters[1] = 3;  // the first is written already
    EXPECT_TRUE(Client.Send({201, parameters}, false, 1, true));
    // The wait below asks for the message but not for this event. The event was raised first, so
    // it must have come by then.
    Guest->Raise({9, {{245, Table{{std::uint8_t{1}, "payload"}}}}});
    Guest->SendMessage("plain");
    ASSERT_TRUE(StepUntil([&] { return Heard.Responses.size() == 2 && Heard.Messages.size() == 1; }));
    EXPECT_EQ(Heard.Responses[0][1].Get<int>(), 2);
    EXPECT_EQ(Heard.Responses[1].Parameters->Get<int>(1), 3);
    EXPECT_EQ(Heard.Events.at(0)[245].Get<Table>().Get<std::string>(std::uint8_t{1}), "payload");

    // This only begins the end. The state must reach Disconnected before the next host can be
    // tried.
    Client.Disconnect();
    EXPECT_EQ(Client.State(), PeerState::Disconnecting);
    ASSERT_TRUE(StepUntilEnd());
  }
}

TEST_P(PeerTest, TheGoodByeLeavesAtOnce) {
  StartServer(GetParam());
  Connect();
  // The client isn't served after this, so the good-bye has to leave inside the call. The test's
  // clock stands still as well, so the server can't have ended the session for silence.
  Client.Disconnect();
  // The game loads a scene now, and serves nobody meanwhile.
  for (int i = 0; i < 100 && Guest->Ends.empty(); ++i) {
    usleep(1000);
    Server->Service();
  }
  EXPECT_EQ(Guest->Ends, Codes{StatusCode::Disconnect});
}

TEST_P(PeerTest, TheServerHearsOfWhoLeavesBeforeItHasAnswered) {
  StartServer(GetParam());
  ASSERT_TRUE(Client.Connect(Address(), "game"));
  // The server isn't served here, so the client is still connecting when it leaves.
  for (int i = 0; i < 3; ++i) {
    Client.Service();
  }
  Client.Disconnect();
  // With no connection to wind up, a single call is enough to report the end.
  Client.Service();
  EXPECT_EQ(Heard.Codes, Codes{StatusCode::Disconnect});
  // Guest is null until the server reads the log-in that was already sent. It then makes a session
  // for a client that has gone, and must end it exactly once.
  for (int i = 0; i < 100 && (Guest == nullptr || Guest->Ends.empty()); ++i) {
    usleep(1000);
    Server->Service();
  }
  ASSERT_NE(Guest, nullptr);
  EXPECT_EQ(Guest->Ends.size(), 1);
}

TEST_P(PeerTest, ClientLeavesAfterItsLastWord) {
  StartServer(GetParam());
  Connect();
  // Too big for one datagram, and still it must arrive whole before the good-bye takes effect.
  EXPECT_TRUE(Client.Send(1, {{1, Bytes(100000)}}));
  Client.Disconnect();
  Client.Disconnect();
  EXPECT_FALSE(Client.Send(2));
  EXPECT_EQ(Heard.Codes, Codes{StatusCode::Connect});  // nothing comes inside the call
  ASSERT_TRUE(StepUntilEnd());
  // 5 s more, in which neither the second Disconnect nor a late packet may bring another code.
  for (int i = 0; i < 1000; ++i) {
    Step();
  }
  EXPECT_EQ(Heard.Codes, (Codes{StatusCode::Connect, StatusCode::Disconnect}));
  EXPECT_EQ(Guest->Requests.size(), 1u);
  EXPECT_EQ(Guest->Ends, Codes{StatusCode::Disconnect});
  EXPECT_EQ(Server->SessionCount(), 0u);
}

TEST_P(PeerTest, ServerEndsWithEachCode) {
  for (const StatusCode code : {SecurityExceptionOnConnect, ExceptionOnConnect, Exception, TimeoutDisconnect,
                                DisconnectByServer, DisconnectByServerUserLimit, DisconnectByServerLogic}) {
    SCOPED_TRACE(NameOf(code));
    // A new server for each code takes the place of the last one.
    StartServer(GetParam());
    Heard = {};
    Connect();
    Guest->Raise({1, {}});
    Guest->Disconnect(code);
    // After Disconnect the session takes nothing more, so the client hears one event, the one
    // raised before.
    EXPECT_FALSE(Guest->Raise({2, {}}));
    ASSERT_TRUE(StepUntilEnd());
    Step(100);
    EXPECT_EQ(Heard.Codes, (Codes{StatusCode::Connect, code, StatusCode::Disconnect}));
    EXPECT_EQ(Heard.Events.size(), 1u);
    EXPECT_EQ(Guest->Ends, Codes{code});

    Heard = {};
    // The same code now refuses the log-in: the client hears it without a Connect before it.
    Refusal = code;
    ASSERT_TRUE(Client.Connect(Address(), "game"));
    ASSERT_TRUE(StepUntilEnd());
    EXPECT_EQ(Heard.Codes, (Codes{code, StatusCode::Disconnect}));
    // Otherwise the next round's Connect would be refused too.
    Refusal = StatusCode::Connect;
  }
}

TEST_P(PeerTest, ServerEndsABusyClient) {
  StartServer(GetParam());
  Connect();
  // 30 * 100000 bytes, so about 3 MB are handed to the link before the server ends it.
  for (int i = 0; i < 30; ++i) {
    EXPECT_TRUE(Client.Send(1, {{1, Bytes(100000)}}));
    Client.Service();
  }
  // This large event must still come through whole, ahead of the last word.
  Guest->Raise({1, {{1, Bytes(500000)}}});
  Guest->Disconnect(DisconnectByServerLogic);
  // The client goes on sending until it hears the last word, and hears all before it.
  ASSERT_TRUE(StepUntil([&] { return Client.Send(2, {{1, Bytes(10000)}}), Heard.Heard(StatusCode::Disconnect); }));
  EXPECT_EQ(Heard.Codes, (Codes{StatusCode::Connect, DisconnectByServerLogic, StatusCode::Disconnect}));
  EXPECT_EQ(Heard.Events.size(), 1u);
}

TEST_P(PeerTest, SilenceTimesOut) {
  StartServer(GetParam());
  Connect();
  Step();
  // An idle link is no silent one.
  for (int i = 0; i < 300; ++i) {
    Step(100);
  }
  ASSERT_EQ(Heard.Codes, Codes{StatusCode::Connect});
  // Moves the clock and serves the client alone.
  const auto silenceAfter = [this](int milliseconds) {
    Time::Test::SetTicks(Time::Ticks() + milliseconds);
    Client.Service();
    return Client.RoundTripTime();
  };
  Guest->Vanish();
  const std::int32_t before = Time::Ticks();
  EXPECT_LT(silenceAfter(900), 500);
  // After 900 + 3000 ms of silence the round trip time has grown along with it, to between 2800
  // and 5000, without waiting for an answer.
  EXPECT_NEAR(silenceAfter(3000), 3900, 1100);
  ASSERT_TRUE(StepUntilEnd());
  EXPECT_NEAR(Time::Ticks() - before, 10000, 1100);
  EXPECT_EQ(Heard.Codes, (Codes{StatusCode::Connect, TimeoutDisconnect, StatusCode::Disconnect}));
}

TEST_P(PeerTest, ServerNoticesASilentClient) {
  StartServer(GetParam());
  Connect();
  // Serves the server alone, so the client falls silent. 220 * 50 ms are 11 s, a little more than
  // the 10 s after which a link counts as dead.
  for (int i = 0; i < 220 && Guest->Ends.empty(); ++i) {
    Time::Test::SetTicks(Time::Ticks() + 50);
    Server->Service();
  }
  EXPECT_EQ(Guest->Ends, Codes{TimeoutDisconnect});
}

TEST_P(PeerTest, NobodyAnswers) {
  // A socket that takes packets or connections, and never says a word.
  const Socket deaf = Socket::Listen(GetParam(), 0);
  Client.SetProtocol(GetParam());
  const std::int32_t before = Time::Ticks();
  // Over TCP the system completes the connection by itself, so what runs out here is the wait for
  // an answer to the log-in.
  ASSERT_TRUE(Client.Connect("127.0.0.1:" + std::to_string(deaf.Port()), "game"));
  ASSERT_TRUE(StepUntilEnd());
  // An attempt gets 5 s, half of what an established link may stay silent.
  EXPECT_NEAR(Time::Ticks() - before, 5000, 20);
  EXPECT_EQ(Heard.Codes, (Codes{TimeoutDisconnect, StatusCode::Disconnect}));
}

TEST_P(PeerTest, DeadPortsAndHosts) {
  int port = 0;
  {
    // Closed at the end of the block, which leaves a port number where nobody listens.
    const Socket gone = Socket::Listen(GetParam(), 0);
    port = gone.Port();
  }
  Client.SetProtocol(GetParam());
  const std::string dead = ":" + std::to_string(port);
  // Nobody listens; the machine can't send there; there is no such name.
  for (const std::string& address :
       std::vector<std::string>{"127.0.0.1" + dead, "::1" + dead, "255.255.255.255" + dead, "no.such.invalid:1"}) {
    SCOPED_TRACE(address);
    Heard = {};
    ASSERT_TRUE(Client.Connect(address, "game"));
    // Even a failure that is known at once waits for Service to report it.
    EXPECT_TRUE(Heard.Codes.empty());
    for (int i = 0; i < 20000 && !Heard.Heard(StatusCode::Disconnect); ++i) {
      usleep(500);  // the name server takes real time
      // The clock stands still, so no timeout can be the cause: the code must come from the error
      // itself.
      Step(0);
    }
    EXPECT_EQ(Heard.Codes, (Codes{ExceptionOnConnect, StatusCode::Disconnect}));
    EXPECT_EQ(Client.State(), PeerState::Disconnected);
  }
  // These fail on their form alone. 70000, for one, is above 65535, the highest port.
  for (const char* address : {"", "host", "host:", ":5055", "host:0", "host:70000", "host:5055x"}) {
    EXPECT_FALSE(Client.Connect(address, "game")) << address;
  }
  EXPECT_TRUE(Heard.Debug.empty());  // no callback comes outside Service
  Client.Service();
  // One line for each of the seven refused addresses.
  EXPECT_EQ(Heard.Debug.size(), 7u);
  EXPECT_EQ(Client.State(), PeerState::Disconnected);
}

TEST_P(PeerTest, ServerProcessDies) {
  StartServer(GetParam());
  Connect();
  Server.reset();
  ASSERT_TRUE(StepUntilEnd());
  // Exception and not TimeoutDisconnect: the loss is noticed, not waited out.
  EXPECT_EQ(Heard.Codes, (Codes{StatusCode::Connect, Exception, StatusCode::Disconnect}));
}

TEST_P(PeerTest, ReconnectsInsideTheCallbacks) {
  StartServer(GetParam());
  // Two codes come at the end: the cause, then Disconnect. Whoever reconnects at the cause no
  // longer hears the old connection's Disconnect.
  for (const StatusCode when : {DisconnectByServerLogic, StatusCode::Disconnect}) {
    SCOPED_TRACE(NameOf(when));
    Connect();
    Heard = {};
    Heard.OnStatus = [&](StatusCode code) {
      if (code == when) {
        // The old connection is already gone when the first of its codes is reported, so Connect
        // is allowed here.
        EXPECT_EQ(Client.State(), PeerState::Disconnected);
        EXPECT_TRUE(Client.Connect(Address(), "again"));
        Heard.OnStatus = nullptr;
      }
    };
    Guest->Disconnect(DisconnectByServerLogic);
    ASSERT_TRUE(StepUntil([&] { return Heard.Heard(StatusCode::Connect); }));
    // The end of the old connection is never taken for that of the new one.
    EXPECT_EQ(Heard.Codes, when == StatusCode::Disconnect
                               ? (Codes{DisconnectByServerLogic, StatusCode::Disconnect, StatusCode::Connect})
                               : (Codes{DisconnectByServerLogic, StatusCode::Connect}));
    Client.Disconnect();
    ASSERT_TRUE(StepUntil([&] { return Client.State() == PeerState::Disconnected; }));
    Heard = {};
  }
}

TEST_P(PeerTest, PeerIsDestroyedInsideItsCallbacks) {
  StartServer(GetParam());
  for (const StatusCode when : {StatusCode::Connect, DisconnectByServer, StatusCode::Disconnect}) {
    SCOPED_TRACE(NameOf(when));
    Ear ear;
    auto peer = std::make_unique<Peer>(ear, GetParam());
    ear.OnStatus = [&](StatusCode code) {
      if (code == when) {
        // Service is still running on this peer, so it must not touch its members once the
        // callback returns.
        peer.reset();
      }
    };
    ASSERT_TRUE(peer->Connect(Address(), "game"));
    for (int i = 0; i < 100 && peer != nullptr; ++i) {
      peer->Service();
      Step();
      if (when != StatusCode::Connect && ear.Heard(StatusCode::Connect)) {
        // Runs again each round until the peer is gone, so a session must bear being ended more
        // than once.
        Guest->Disconnect();
      }
    }
    EXPECT_EQ(peer, nullptr);
    // Nothing may be reported after the callback in which the peer died.
    EXPECT_EQ(ear.Codes.back(), when);
    // 1 s is far below the 10 s of silence, so the server must learn of the end in another way
    // than by timeout.
    ASSERT_TRUE(StepUntil([&] { return Server->SessionCount() == 0; }, 1000));
  }
}

TEST_P(PeerTest, HostIsDestroyedInsideItsHandlers) {
  struct Last : EchoSession {
    // Refers to the fixture's own pointer, so that the reset destroys the host which is just
    // calling this session.
    explicit Last(std::unique_ptr<ServerHost>& host) : Host(host) {}
    void OnOperation(const OperationRequest&) override { Host.reset(); }
    std::unique_ptr<ServerHost>& Host;
  };
  Server = std::make_unique<ServerHost>(GetParam(), [this](LogIn&) { return std::make_shared<Last>(Server); });
  Client.SetProtocol(GetParam());
  Connect();
  Client.Send(1);
  // May already wait behind the first request when the host goes, and must then not be handed out.
  Client.Send(2);
  ASSERT_TRUE(StepUntilEnd());
  EXPECT_EQ(Server, nullptr);
  EXPECT_EQ(Heard.Codes, (Codes{StatusCode::Connect, Exception, StatusCode::Disconnect}));
}

TEST_P(PeerTest, AFailingHandlerLosesOnlyItsMessage) {
  StartServer(GetParam());
  Connect();
  // The events carry no parameters, so this Get throws each time. Ear stores an event before it
  // calls the handler, so all three still count.
  Heard.OnAnyEvent = [](const EventData& event) { event.Parameters.Get<int>(1); };
  for (int i = 0; i < 3; ++i) {
    Guest->Raise({static_cast<std::uint8_t>(i), {}});
  }
  ASSERT_TRUE(StepUntil([&] { return Heard.Events.size() == 3; }));
  // Each failure is logged once, and the connection stays up.
  EXPECT_EQ(TakeErrors().size(), 3u);
  EXPECT_EQ(Client.State(), PeerState::Connected);
}

TEST_P(PeerTest, StrangersCantSendMuch) {
  StartServer(GetParam());
  // 1 MiB of log-in data is too much from someone not yet let in, while a connected client may
  // send megabytes.
  ASSERT_TRUE(Client.Connect(Address(), "game", Bytes(1 << 20)));
  ASSERT_TRUE(StepUntilEnd());
  EXPECT_EQ(Heard.Codes, (Codes{Exception, StatusCode::Disconnect}));
  // No session was made, so the refusal came before the log-in was accepted.
  EXPECT_EQ(Guest, nullptr);
}

TEST_P(PeerTest, FullServersRefuse) {
  StartServer(GetParam());
  // With a limit of 0 even the first client is one too many.
  Server->SetUserLimit(0);
  ASSERT_TRUE(Client.Connect(Address(), "game"));
  ASSERT_TRUE(StepUntilEnd());
  EXPECT_EQ(Heard.Codes, (Codes{DisconnectByServerUserLimit, StatusCode::Disconnect}));
}

}  // namespace
}  // namespace engine
