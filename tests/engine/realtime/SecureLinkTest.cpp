/*
 * Runs a client and a server against each other over encrypted links, once per protocol, and
 * checks who gets connected and what arrives. The tests make certificates with test::Identity,
 * hand one to the server and choose with TrustAlone which one is believed, all before the client
 * connects. Try then connects the shared Client and returns the status codes it heard, which are
 * compared with the expected ones. The cookie test needs no running server and passes packets
 * between two LinkSecurity objects by hand. The last suite puts a BadNetwork between both ends,
 * over UDP alone.
 */
#include <unistd.h>

#include "engine/realtime/Link.h"
#include "engine/realtime/SecureLink.h"
#include "tests/engine/realtime/Harness.h"
#include "tests/engine/realtime/Mutator.h"
#include "tests/support/Identity.h"

namespace engine {
namespace {

using enum StatusCode;
using Codes = std::vector<StatusCode>;

// These lead to this machine, but none of them is known to stay on it.
const std::string ADDRESS = "0.0.0.0";
// In capitals, while the certificate below says "localhost": the comparison of names has to ignore
// case.
const std::string NAME = "LOCALHOST";

class SecureLinkTest : public RealtimeTest, public testing::WithParamInterface<ConnectionProtocol> {
 protected:
  // StartServer comes first because the certificate is given to the Server it sets up.
  void StartSecureServer(const test::Identity& identity) {
    StartServer(GetParam());
    Server->SetCertificate(identity.CertificateFile(), identity.KeyFile());
  }
  // What the client hears until it is connected, or has failed.
  Codes Try(const std::string& host) {
    // Tests call Try more than once. A Disconnect left over from the last attempt would end the
    // wait below at once.
    Heard = {};
    LastLogIn = {};
    EXPECT_TRUE(Client.Connect(Address(host), "game", Parameters{{240, "secret"}}));
    // The look-up of a name takes real time.
    EXPECT_TRUE(StepUntil(
        [&] { return usleep(100), Heard.Heard(StatusCode::Connect) || Heard.Heard(StatusCode::Disconnect); }));
    // After a refusal the wait ends at Disconnect, so the reason heard before it is in the list
    // too.
    return Heard.Codes;
  }
};

// The lambda makes the runs end in /Udp and /Tcp instead of /0 and /1.
INSTANTIATE_TEST_SUITE_P(Both, SecureLinkTest, testing::Values(ConnectionProtocol::Udp, ConnectionProtocol::Tcp),
                         [](const auto& info) { return info.param == ConnectionProtocol::Udp ? "Udp" : "Tcp"; });

TEST_P(SecureLinkTest, OnlyTheRightServerIsSpokenTo) {
  // Each row holds the host to connect to, the names in the server's certificate and the expected
  // complaint; an empty complaint means that the client gets in.
  for (const auto& [host, names, complaint] : std::vector<std::array<std::string, 3>>{
           {ADDRESS, "IP:" + ADDRESS, ""},
           {NAME, "DNS:other,DNS:localhost", ""},
           {ADDRESS, "IP:0.0.0.1", "IP address mismatch"},
           {NAME, "DNS:other", "hostname mismatch"},
           {ADDRESS, "IP:" + ADDRESS, "self-signed certificate"},  // of somebody else
       }) {
    SCOPED_TRACE(host + " " + names + " " + complaint);
    const test::Identity identity(names);
    // Another certificate with the same names. In the last row this one is trusted in place of the
    // server's, so the names fit and the refusal can come from the missing trust alone.
    const test::Identity trusted(names);
    (complaint.starts_with("self") ? trusted : identity).TrustAlone();
    StartSecureServer(identity);
    // Drops what was logged so far, so that a complaint found below belongs to this attempt.
    TakeLog();
    const Codes refusal{SecurityExceptionOnConnect, StatusCode::Disconnect};
    EXPECT_EQ(Try(host), complaint.empty() ? Codes{StatusCode::Connect} : refusal);
    // After a refusal the name of the application must not have reached the server: the client has
    // to check the certificate before it logs in.
    EXPECT_EQ(LastLogIn.Application, complaint.empty() ? "game" : "");
    if (!complaint.empty()) {
      EXPECT_THAT(TakeLog(), testing::Contains(testing::HasSubstr(host + " isn't safe: " + complaint)));
    }
    Client.Disconnect();
    // The next row connects the same Client again, so it has to be fully disconnected first.
    ASSERT_TRUE(StepUntil([&] { return Client.State() == PeerState::Disconnected; }));
  }
}

TEST_P(SecureLinkTest, WhoSpeaksPlainIsNotUnderstood) {
  const bool isStream = GetParam() == ConnectionProtocol::Tcp;
  StartServer(GetParam());
  EXPECT_EQ(Try(ADDRESS), (Codes{isStream ? SecurityExceptionOnConnect : TimeoutDisconnect, StatusCode::Disconnect}));
  StartSecureServer(test::Identity("IP:127.0.0.1"));
  EXPECT_EQ(Try("127.0.0.1"), (Codes{isStream ? ExceptionOnConnect : TimeoutDisconnect, StatusCode::Disconnect}));
  EXPECT_EQ(Guest, nullptr);
}

TEST_P(SecureLinkTest, ManyTalkAtOnceAndANewCertificateCutsNoLink) {
  const test::Identity identity("IP:" + ADDRESS);
  identity.TrustAlone();
  StartSecureServer(identity);
  // Each Peer is given a reference to its Ear. The pointers keep the ears in place while the
  // vector grows, and being declared first they are destroyed after the peers.
  std::vector<std::unique_ptr<Ear>> ears;
  std::vector<std::unique_ptr<Peer>> peers;
  for (int i = 0; i < 20; ++i) {
    peers.push_back(std::make_unique<Peer>(*ears.emplace_back(std::make_unique<Ear>()), GetParam()));
    ASSERT_TRUE(peers.back()->Connect(Address(ADDRESS), "game"));
  }
  // StepUntil knows nothing of the peers made here, so they are serviced in each round before the
  // ears are asked.
  const auto haveAll = [&](auto isDone) {
    return StepUntil([&] {
      std::ranges::for_each(peers, [](const auto& peer) { peer->Service(); });
      return std::ranges::all_of(ears, isDone);
    });
  };
  ASSERT_TRUE(haveAll([](const auto& ear) { return ear->Heard(StatusCode::Connect); }));

  Server->SetCertificate(identity.CertificateFile(), identity.KeyFile());
  const test::Identity other("IP:" + ADDRESS, EVP_RSA_gen(2048));
  // The first file doesn't exist, and the second key belongs to another certificate. Neither
  // failure may disturb the twenty open links, which have to carry the requests below.
  EXPECT_THROW(Server->SetCertificate(Folder() + "none", identity.KeyFile()), InvalidOperation);
  EXPECT_THROW(Server->SetCertificate(identity.CertificateFile(), other.KeyFile()), InvalidOperation);
  for (std::size_t i = 0; i < peers.size(); ++i) {
    EXPECT_TRUE(peers[i]->Send(1, {{1, static_cast<int>(i)}, {2, Bytes(100'000)}}, true, 0, true));
  }
  ASSERT_TRUE(haveAll([](const auto& ear) { return ear->Responses.size() == 1; }));
  // Peer 7 must get its 7 back; an answer that took the wrong link would bring another number.
  for (std::size_t i = 0; i < peers.size(); ++i) {
    EXPECT_EQ(ears[i]->Responses[0][1].template Get<int>(), i);
  }
}

TEST_P(SecureLinkTest, ASlowReaderGetsEverything) {
  const test::Identity identity("IP:" + ADDRESS);
  identity.TrustAlone();
  StartSecureServer(identity);
  ASSERT_EQ(Try(ADDRESS), Codes{StatusCode::Connect});
  for (int i = 0; i < 7; ++i) {
    EXPECT_TRUE(Guest->Raise({1, {{1, i}, {2, Bytes(1 << 20)}}}));
  }
  // Seven events of 1 MiB are waiting, and the client isn't serviced in these rounds, so the
  // server has to hold back what the network won't take.
  for (int i = 0; i < 20; ++i) {
    Server->Service();  // more than the network takes at once
  }
  ASSERT_TRUE(StepUntil([&] { return Heard.Events.size() == 7; }));
}

TEST(SecureLinkCookieTest, NobodyGetsInWithTheCookieOfAnother) {
  const test::Identity identity("IP:" + ADDRESS);
  const LinkSecurity client(ConnectionProtocol::Udp);
  const LinkSecurity server(ConnectionProtocol::Udp, identity.CertificateFile(), identity.KeyFile());
  const auto at = [](const char* port) { return Resolution::Begin("127.0.0.1", port)->Result()->front(); };
  Bytes last;
  const Link::Output keep = [&](std::span<const std::uint8_t> packet) {
    last.assign(packet.begin(), packet.end());
    return packet.size();
  };
  const std::unique_ptr<Link> link = client.LinkTo(ADDRESS, 0);
  link->Flush(0, keep);
  // The first greeting gets no link, just a reply that keep stores. Bytes(last) passes a copy
  // because keep overwrites last during this very call.
  EXPECT_EQ(server.LinkFrom(at("1"), Bytes(last), 0, keep), nullptr);
  link->Receive(Bytes(last), 0);
  link->Flush(0, keep);
  // Kept apart from last, which a reply to the next call may overwrite. The same bytes must fail
  // from port 2 and succeed from port 1, so the cookie is bound to the address.
  const Bytes greeting = last;
  EXPECT_EQ(server.LinkFrom(at("2"), greeting, 0, keep), nullptr);
  EXPECT_NE(server.LinkFrom(at("1"), greeting, 0, keep), nullptr);
}

// A fixture of its own, so that its test runs with UDP and doesn't inherit the TCP run.
class SecureBadNetworkTest : public SecureLinkTest {};

INSTANTIATE_TEST_SUITE_P(Udp, SecureBadNetworkTest, testing::Values(ConnectionProtocol::Udp));

TEST_P(SecureBadNetworkTest, LostAndDoubledPacketsOnlyTakeTime) {
  // Forty names of 32 or 33 characters add 1310 characters, so the certificate travels in several
  // packets that can be lost or doubled one by one.
  std::string names = "IP:" + ADDRESS;
  for (int i = 0; i < 40; ++i) {  // more than one packet holds
    names += ",DNS:a-rather-long-name-of-a-server-" + std::to_string(i);
  }
  const test::Identity identity(names);
  identity.TrustAlone();
  for (unsigned seed = 1; seed <= 3; ++seed) {
    StartSecureServer(identity);
    // Long enough that a run of lost packets isn't taken for a dead connection.
    Server->SetTimeouts(20000, 10000);
    Client.SetTimeouts(20000, 10000);
    Network = std::make_unique<BadNetwork>(Server->Port(), seed);
    Network->Loss = Network->Doubles = 0.2;
    Network->Delay = 20;
    Network->Jitter = 20;
    Heard = {};
    ASSERT_TRUE(Client.Connect(ADDRESS + ":" + std::to_string(Network->Port()), "game", Parameters{{240, "secret"}}));
    // OpenSSL asks the real clock when to send a part of the handshake again.
    ASSERT_TRUE(StepUntil([&] { return usleep(5000), Heard.Heard(StatusCode::Connect); }));
    EXPECT_TRUE(Client.Send(1, {{1, Bytes(100'000)}}, true, 0, true));
    ASSERT_TRUE(StepUntil([&] { return Heard.Responses.size() == 1; }));
    // The log-in carried "secret" as a parameter, so finding the word in a packet would mean that
    // it went out unencrypted.
    for (const Bytes& packet : Network->Seen) {
      EXPECT_LE(packet.size(), DatagramLink::LONGEST_PACKET);
      EXPECT_TRUE(std::ranges::search(packet, std::string_view("secret")).empty());
    }

    // Whoever knows the two addresses can send both ends what he likes: an alert that nobody has sealed, and what he
    // has heard, damaged or not.
    Network->Loss = Network->Jitter = 0;
    Network->Forge({21, 254, 253, 0, 1, 0, 0, 0, 0, 9, 9, 0, 2, 2, 40});
    Mutator random(seed);
    for (int i = 0; i < 200; ++i) {
      const Bytes heard = Network->Seen[random.Below(Network->Seen.size())];
      // About one packet in four is repeated as it was, the others are damaged first. The seed
      // makes a failing run repeatable.
      Network->Forge(random.OneIn(4) ? heard : random.Mutate(heard));
      Step();
    }
    // The link must have outlived all of the forged packets and still bring an answer.
    EXPECT_TRUE(Client.Send(2));
    ASSERT_TRUE(StepUntil([&] { return Heard.Responses.size() == 2; }));
    Client.Disconnect();
    ASSERT_TRUE(StepUntil([&] { return Client.State() == PeerState::Disconnected; }));
  }
}

}  // namespace
}  // namespace engine
