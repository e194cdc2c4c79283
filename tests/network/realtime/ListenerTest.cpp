/*
 * Connects a bare Listener to a host in the same thread and checks its connection state, its clock
 * and what it writes to the log. Both sides move only when they are serviced in turn.
 */
#include "network/realtime/Listener.h"

#include "engine/realtime/ServerHost.h"
#include "tests/support/Support.h"

namespace {

using engine::DebugLevel;
using engine::PeerState;
using testing::ElementsAre;
using Vexil::Network::Nexar::Listener;

class ListenerTest : public test::EngineTest {};

// A session that accepts a client and ignores what it asks, as the host needs some session to let
// a client in.
class Silence : public engine::Session {
  void OnOperation(const engine::OperationRequest&) override {}
};

TEST_F(ListenerTest, ConnectsOnceAndTellsTheServersClock) {
  engine::Value logIn;
  engine::ServerHost host(engine::ConnectionProtocol::Udp, [&](const engine::LogIn& client) {
    logIn = client.Data;
    return std::make_shared<Silence>();
  });
  // The highest of the 32 bits is set. The client's clock is expected just past 5, so it must
  // leave that bit out.
  host.SetServerTime(0x80000005);
  const std::string address = "127.0.0.1:" + std::to_string(host.Port());

  Listener link(engine::ConnectionProtocol::Udp);
  EXPECT_FALSE(link.Connect("no port", "APP"));
  EXPECT_TRUE(link.Connect(address, "APP", engine::Parameters{{241, 7}}));
  EXPECT_FALSE(link.Connect(address, "APP")) << "connecting";
  // At most 5000 rounds, which end as soon as the link is up.
  for (int i = 0; i < 5000 && !link.IsPeerConnected(); ++i) {
    link.Service();
    host.Service(1);
  }
  ASSERT_TRUE(link.IsPeerConnected());
  // A refused second call must leave the existing link as it was.
  EXPECT_FALSE(link.Connect(address, "APP")) << "connected";
  EXPECT_TRUE(link.IsPeerConnected());
  EXPECT_EQ(logIn, engine::Value(engine::Parameters{{241, 7}}));
  EXPECT_GE(link.GetServerTimestamp(), 5);
  EXPECT_LT(link.GetServerTimestamp(), 60'000);
  EXPECT_TRUE(link.OperationPing());
}

TEST_F(ListenerTest, PassesOnWhatTheLibrarySays) {
  Listener link(engine::ConnectionProtocol::Udp);
  // Empties the log, so that the exact comparison at the end sees nothing older.
  TakeLog();
  link.DebugReturn(DebugLevel::Off, "off");
  // The braces must not be taken for a place to fill in.
  link.DebugReturn(DebugLevel::All, "all {0}");
  link.DebugReturn(DebugLevel::Warning, "warning");
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  link.DebugReturn(DebugLevel::Error, "error");
  link.Disconnect();
  EXPECT_THAT(TakeLog(), ElementsAre("error", "[Listener] Disconnect type:Listener"));
}

}  // namespace
