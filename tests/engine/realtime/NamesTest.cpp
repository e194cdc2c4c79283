#include <dlfcn.h>
#include <netdb.h>
#include <unistd.h>

#include "engine/http/Http.h"
#include "tests/engine/realtime/Harness.h"
#include "tests/support/Identity.h"

namespace {

// The only name of a name server that takes its time.
const std::string NAME = "far.test";
std::atomic<int> delay = 0;  // ms; who sets it to 0 ends the waits
std::atomic<int> asked = 0;
std::vector<std::string> addresses;  // none while it doesn't know the name

}  // namespace

// Takes the place of the system's, also for the library that carries HTTP.
extern "C" int getaddrinfo(const char* host, const char* port, const addrinfo* hints, addrinfo** result) {
  static const auto original = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (host != NAME || (hints->ai_flags & AI_NUMERICHOST) != 0) {
    return original(host, port, hints, result);
  }
  ++asked;
  for (int passed = 0; passed < delay; ++passed) {
    usleep(1000);
  }
  for (const std::string& address : addresses) {
    if (original(address.c_str(), port, hints, result) != 0) {
      return EAI_NONAME;
    }
    result = &(*result)->ai_next;
  }
  return addresses.empty() ? EAI_NONAME : 0;
}

namespace engine {
namespace {

using enum StatusCode;
using Codes = std::vector<StatusCode>;

class NamesTest : public RealtimeTest {
 protected:
  NamesTest() {
    Identity.TrustAlone();
    StartServer();
    Server->SetCertificate(Identity.CertificateFile(), Identity.KeyFile());
    Network = std::make_unique<BadNetwork>(Server->Port(), 1);
  }
  // What the client hears until it is connected, or has failed. The clock goes on as fast as the real one.
  Codes Try() {
    Heard = {};
    EXPECT_TRUE(Client.Connect(NAME + ":" + std::to_string(Network->Port()), "game"));
    StepUntil([&] { return usleep(5000), Heard.Heard(StatusCode::Connect) || Heard.Heard(StatusCode::Disconnect); });
    return Heard.Codes;
  }
  void HangUp() {
    Client.Disconnect();
    ASSERT_TRUE(StepUntil([&] { return Client.State() == PeerState::Disconnected; }));
  }

  const test::Identity Identity{"DNS:" + NAME};
};

TEST_F(NamesTest, ALookUpMayOutlastTheAttempts) {
  Client.SetTimeouts(500, 10000);
  addresses = {"::1"};
  delay = 60'000;
  EXPECT_EQ(Try(), (Codes{TimeoutDisconnect, StatusCode::Disconnect}));
  delay = 0;
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(Try(), Codes{StatusCode::Connect});
    HangUp();
  }
  EXPECT_EQ(asked, 1);
}

TEST_F(NamesTest, ANameThatWasUnknownIsLookedUpAgain) {
  EXPECT_EQ(Try(), (Codes{ExceptionOnConnect, StatusCode::Disconnect}));
  addresses = {"::1"};
  EXPECT_EQ(Try(), Codes{StatusCode::Connect});
}

TEST_F(NamesTest, ASilentAddressKeepsNobodyOut) {
  addresses = {"::1", "127.0.0.1"};
  Network->Lost = "::1";
  Network->Delay = 500;
  const std::int32_t begin = Time::Ticks();
  EXPECT_EQ(Try(), Codes{StatusCode::Connect});
  EXPECT_NEAR(Time::Ticks() - begin, 2500 + 4000, 200);
  HangUp();
  // The next link begins with the address that answers.
  Ear ear;
  Peer next(ear, ConnectionProtocol::Udp);
  const std::int32_t again = Time::Ticks();
  ASSERT_TRUE(next.Connect(Client.ServerAddress(), "game"));
  EXPECT_TRUE(StepUntil([&] { return next.Service(), ear.Heard(StatusCode::Connect); }));
  EXPECT_NEAR(Time::Ticks() - again, 4000, 200);
}

TEST_F(NamesTest, WhoGivesUpARequestHoldsUpNoOther) {
  delay = 3000;
  const auto given = Http::Get("https://" + NAME + "/");
  given->Send();
  usleep(100'000);
  given->Release();
  const auto next = Http::Get("http://127.0.0.1:1/");
  next->Send();
  const auto begin = std::chrono::steady_clock::now();
  while (!next->IsDone()) {
    usleep(1000);
    Run();
  }
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(2));
}

}  // namespace
}  // namespace engine
