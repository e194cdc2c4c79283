/*
 * Tests the choice between an IPv4 and an IPv6 address by really connecting to a local server.
 * Check sets up the shared Checker, starts it and runs frames until its callback brings a type.
 * Since the Checker is a single instance, a new Init takes the place of a check still under way.
 */
#include "platform/NetworkTypeChecker.h"

#include <thread>

#include "server/LocalServer.h"
#include "tests/support/Support.h"

namespace NetworkTypeChecker {

namespace {

using Type = Checker::IPData::Type;

class NetworkTypeCheckerTest : public test::EngineTest {
 protected:
  Type Check(const std::string& ipv4, const std::string& ipv6, const std::string& port) {
    std::vector<Type> results;
    Checker::Instance().Init(ipv4, ipv6, port, "PING", [&results](Type type) { results.push_back(type); });
    Checker::Instance().Try();
    // Up to 10,000 turns of at least a millisecond give the network real time to answer. The five
    // frames after the loop would catch a callback that comes twice.
    for (int i = 0; i < 10'000 && results.empty(); ++i) {
      Run();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    Run(5);
    EXPECT_EQ(results.size(), 1u);
    EXPECT_EQ(results.front(), Checker::AvailableIPType());
    return results.front();
  }
};

TEST_F(NetworkTypeCheckerTest, TakesWhatConnects) {
  server::LocalServer server;
  const std::string address = server.Address("gm");
  const std::string port = address.substr(address.rfind(':') + 1);
  const std::string nobody = "203.0.113.1";  // for documentation
  EXPECT_EQ(Check("127.0.0.1", "[::1]", port), Type::IPV4);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());

  EXPECT_EQ(Check(nobody, "[::1]", port), Type::IPV6);
  // The address where nobody answers costs three logged errors before the other one is taken.
  EXPECT_THAT(TakeErrors(), testing::SizeIs(3));

  // With no second address, or with nothing usable at all, the answer falls back to IPV4 rather
  // than None.
  EXPECT_EQ(Check(nobody, "", port), Type::IPV4);
  EXPECT_EQ(Check("", "", "no port"), Type::IPV4);
}

TEST_F(NetworkTypeCheckerTest, AfterASilentAddressTheOtherHasItsTimeToo) {
  server::LocalServer server;
  const std::string address = server.Address("gm");
  Type result = Type::None;
  Checker::Instance().Init("127.0.0.1", "[::1]", address.substr(address.rfind(':') + 1), "PING",
                           [&result](Type type) { result = type; });
  Checker::Instance().Try();
  {
    // The server stays silent while this guard lives. Errors count as failed attempts until the
    // first address has used up its share; the further second of silence then falls to IPv6, which
    // must still be waiting when the server is let go.
    const auto held = server.Hold();
    for (std::size_t failures = 0; failures < Checker::MAX_ATTEMPTS_COUNT; failures += TakeErrors().size()) {
      Run();
    }
    RunSeconds(1);
  }
  for (int i = 0; i < 10'000 && result == Type::None; ++i) {
    Run();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(result, Type::IPV6);
}

TEST_F(NetworkTypeCheckerTest, ANewCheckReplacesTheOldOne) {
  server::LocalServer server;
  const std::string address = server.Address("gm");
  bool isOldAnswered = false;
  Checker::Instance().Init("203.0.113.1", "", "1", "PING", [&](Type) { isOldAnswered = true; });
  Checker::Instance().Try();
  EXPECT_EQ(Check("127.0.0.1", "", address.substr(address.rfind(':') + 1)), Type::IPV4);
  EXPECT_FALSE(isOldAnswered);
}

}  // namespace

}  // namespace NetworkTypeChecker
