/*
 * Runs a client and a server against each other through a relay that loses, doubles and delays
 * packets, and checks what still has to hold: order, completeness, clocks and goodbyes. The
 * fixture starts the server, puts the relay before it and lets the client connect to the relay's
 * port. From then on nothing happens by itself: the tests drive both ends by stepping, and read
 * what arrived from the records of the guest and of the client's listener.
 */
#include "tests/engine/realtime/Harness.h"

namespace engine {
namespace {

class BadNetworkTest : public RealtimeTest, public testing::WithParamInterface<unsigned> {
 protected:
  BadNetworkTest() {
    // The server comes first, as the relay needs its port.
    StartServer();
    Network = std::make_unique<BadNetwork>(Server->Port(), GetParam());
    // Shares of the packets, one in ten lost and one in ten sent twice. The times below are
    // milliseconds.
    Network->Loss = 0.1;
    Network->Doubles = 0.1;
    Network->Delay = 100;
    Network->Jitter = 40;
  }
  void ConnectThrough() {
    ASSERT_TRUE(Client.Connect("127.0.0.1:" + std::to_string(Network->Port()), "game"));
    ASSERT_TRUE(StepUntil([&] { return Heard.Heard(StatusCode::Connect); }, 5000));
  }
};

// The end is left out, so the seeds are 1 to 5.
INSTANTIATE_TEST_SUITE_P(Seeds, BadNetworkTest, testing::Range(1u, 6u));

TEST_P(BadNetworkTest, ReliableOnceInOrderAndUnreliableNeverBack) {
  ConnectThrough();
  constexpr int COUNT = 1000;
  for (int i = 0; i < COUNT; ++i) {
    ASSERT_TRUE(Client.Send(1, {{1, i}}));
    ASSERT_TRUE(Client.Send(2, {{1, i}}, false, 1));
    // Too long for one packet, so that it is sent in pieces, and still no later than its successors.
    ASSERT_TRUE(Client.Send(3, {{1, i}, {2, Bytes(i % 50 == 0 ? 5000 : 1)}}, false, 2));
    Guest->Raise({1, {{1, i}}});
    Guest->Raise({2, {{1, i}}}, false, 1);
    Step(10);
  }
  const auto isReliable = [](const EventData& event) { return event.Code == 1; };
  // Waiting for the reliable ones is enough to know that both directions are through. The
  // unreliable ones may stay incomplete.
  ASSERT_TRUE(StepUntil([&] {
    return std::ranges::count(Guest->Requests, 1, &OperationRequest::OperationCode) >= COUNT &&
           std::ranges::count_if(Heard.Events, isReliable) >= COUNT;
  }));
  // Goes on after the last one has arrived, so that late doubles would still be recorded and spoil
  // the counts.
  for (int i = 0; i < 200; ++i) {
    Step();
  }

  // The numbers by code, in the order of arrival: up holds what the server got, down what the
  // client got.
  std::map<int, std::vector<int>> up;
  std::map<int, std::vector<int>> down;
  for (const OperationRequest& request : Guest->Requests) {
    up[request.OperationCode].push_back(request.Parameters.Get<int>(1));
  }
  for (const EventData& event : Heard.Events) {
    down[event.Code].push_back(event[1].Get<int>());
  }
  for (const std::vector<int>& reliable : {up[1], down[1]}) {
    // An exact count: a double makes the list too long, and the loop then finds any number out of
    // place.
    ASSERT_EQ(reliable.size(), static_cast<std::size_t>(COUNT));
    for (int i = 0; i < COUNT; ++i) {
      ASSERT_EQ(reliable[static_cast<std::size_t>(i)], i);
    }
  }
  for (const std::vector<int>& unreliable : {up[2], up[3], down[2]}) {
    EXPECT_GT(unreliable.size(), COUNT / 3u);
    // Some must be missing, or the relay lost nothing and the test proved little.
    EXPECT_LT(unreliable.size(), static_cast<std::size_t>(COUNT));
    // Finds the first number that is not smaller than the one after it, such as 4, 4 or 5, 3.
    // Finding none means no doubles and no steps back, while gaps are allowed.
    EXPECT_EQ(std::ranges::adjacent_find(unreliable, std::greater_equal<>()), unreliable.end());
  }
}

TEST_P(BadNetworkTest, LongMessagesArrive) {
  ConnectThrough();
  // One MiB of random bytes, so that pieces put together in the wrong order cannot go unnoticed.
  Bytes content(1 << 20);
  std::mt19937 random(GetParam());
  std::ranges::generate(content, [&] { return static_cast<std::uint8_t>(random()); });
  ASSERT_TRUE(Client.Send(1, {{1, content}}));
  const std::int32_t before = Time::Ticks();
  ASSERT_TRUE(StepUntil([&] { return Heard.Responses.size() == 1; }, 60000));
  EXPECT_EQ(Heard.Responses[0][1].Get<Bytes>(), content);
  RecordProperty("Milliseconds", Time::Ticks() - before);
  EXPECT_EQ(Client.State(), PeerState::Connected);
  // Three MiB are refused when sent, and the caller learns it from the result.
  EXPECT_FALSE(Client.Send(1, {{1, Bytes(3 << 20)}}));
}

TEST_P(BadNetworkTest, ClocksAgreeAndRunSmoothly) {
  Network->Jitter = 100;
  Server->SetServerTime(5000000);
  ConnectThrough();
  std::uint32_t last = Client.ServerTime();
  ASSERT_NE(last, 0u);
  for (int i = 0; i < 2000; ++i) {
    Client.Send(2, {}, false);
    Step(20);
    const std::uint32_t time = Client.ServerTime();
    // The client's clock may not run backwards, nor leap by more than 25 ms in a step of 20,
    // although the delays of the packets it is set by vary widely.
    ASSERT_GE(time, last);
    ASSERT_LE(time - last, 25u);
    last = time;
  }
  // The ways there and back differ by up to 100 ms.
  EXPECT_NEAR(last, static_cast<double>(Server->ServerTime()), 50);
  // Two delays of 100 ms make 200, and the jitter of both ways comes on top.
  EXPECT_NEAR(Client.RoundTripTime(), 300, 100);

  // Far back from over 5000000. Small corrections must be smooth, but here the client has to
  // follow the jump, even though its time decreases.
  Server->SetServerTime(1000);
  EXPECT_TRUE(StepUntil([&] { return Client.ServerTime() < 10000; }, 5000));
  EXPECT_NEAR(Client.ServerTime(), static_cast<double>(Server->ServerTime()), 50);
}

TEST_P(BadNetworkTest, EachEndHearsOneEnd) {
  ConnectThrough();
  // Even seeds let the client leave, odd ones the server, so both cases meet several patterns of
  // loss.
  const bool isClient = GetParam() % 2 == 0;
  if (isClient) {
    Client.Disconnect();
  } else {
    Guest->Disconnect(StatusCode::DisconnectByServerLogic);
  }
  // Long enough for repeated or doubled goodbyes to arrive, which must not be reported again.
  for (int i = 0; i < 3000; ++i) {
    Step();
  }
  using enum StatusCode;
  // The end that leaves hears a plain Disconnect. A client sent away by the server first hears the
  // reason and then the Disconnect.
  EXPECT_EQ(Heard.Codes, isClient ? (std::vector{StatusCode::Connect, Disconnect})
                                  : (std::vector{StatusCode::Connect, DisconnectByServerLogic, Disconnect}));
  EXPECT_EQ(Guest->Ends, std::vector{isClient ? Disconnect : DisconnectByServerLogic});
}

// The clock goes on while a handler works.
TEST_P(BadNetworkTest, AGoodbyeInAHandlerIsRepeatedUntilItIsHeard) {
  struct Guard : EchoSession {
    std::function<void()> Work;
    void OnOperation(const OperationRequest&) override {
      Work();
      Disconnect(StatusCode::DisconnectByServerLogic);
    }
  };
  // Called within a handler, just before it says goodbye: time moves on by 1 ms, and from then on
  // the relay drops every packet, so the first goodbye is lost.
  const auto loseTheNext = [this] {
    Time::Test::SetTicks(Time::Ticks() + 1);
    Network->Loss = 1;
  };
  const auto guard = std::make_shared<Guard>();
  guard->Work = loseTheNext;
  Heard.OnAnyEvent = [&](const EventData&) {
    loseTheNext();
    Client.Disconnect();
  };
  // Takes the place of the fixture's server, as each login must get the guard as its session. The
  // new server has another port, hence the new relay, which no longer has the losses and delays
  // set by the fixture.
  Server = std::make_unique<ServerHost>(ConnectionProtocol::Udp, [&](LogIn&) { return guard; });
  Network = std::make_unique<BadNetwork>(Server->Port(), GetParam());
  ConnectThrough();
  const bool isClient = GetParam() % 2 == 0;
  // Sets off the handler of the end that is to leave: an event for the client, an operation for
  // the guard.
  isClient ? guard->Raise({1, {}}) : Client.Send(1);
  // A loss of 1 shows that the handler has run.
  ASSERT_TRUE(StepUntil([&] { return Network->Loss == 1; }));
  // Lets the relay take in and drop what was sent so far, before the loss is lifted. What the
  // other end hears afterwards must be a goodbye sent again.
  Network->Pump();
  Network->Loss = 0;
  EXPECT_TRUE(StepUntil(
      [&] { return isClient ? !guard->Ends.empty() : Heard.Heard(StatusCode::DisconnectByServerLogic); }, 3000));
}

}  // namespace
}  // namespace engine
