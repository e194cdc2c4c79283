/*
 * Feeds randomly damaged messages to the value decoder, to a Peer and to a ServerHost, and expects
 * them to carry on. The fixture's constructor encodes sound samples into lists. The decoder test
 * mutates these directly, while the other two send them through Attack, which may damage both the
 * message and the packets that carry it. The peer and server tests play the other end by hand with
 * a link and a socket of their own. They move the engine's clock 1 ms a round, while GoesOn ends
 * the loops by real time.
 */
#include <chrono>
#include <cstdio>
#include <iostream>

#include "engine/math/Vectors.h"
#include "engine/realtime/CustomType.h"
#include "engine/realtime/Link.h"
#include "engine/realtime/Protocol.h"
#include "tests/engine/realtime/Harness.h"
#include "tests/engine/realtime/Mutator.h"

// Not among the compiler's headers.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, std::size_t),
                                                         void (*freed)(const volatile void*));

// What strangers may send: the sanitizers end the test when a damaged message does harm. Each test goes on for some
// seconds of real time; MUTATION_SECONDS makes it longer, MUTATION_SEED takes another way.
namespace engine {
namespace {

// The sum of all sizes asked for since the last reset. Frees don't lower it, so it is a total and
// no peak.
std::size_t allocated = 0;

// Runs inside the allocator, so it must not allocate anything itself.
void CountAllocation(const volatile void*, std::size_t size) {
  allocated += size;
}
void IgnoreFree(const volatile void*) {}

// Text that is no number reads as 0, which for MUTATION_SECONDS leaves just the fewest rounds.
int Setting(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text == nullptr ? otherwise : std::atoi(text);
}

// Drops what the log prints, for every damaged message is worth a line. The sanitizers don't print that way.
class Quiet {
 public:
  // Swaps the C library's stream pointer and leaves descriptor 2 as it was.
  Quiet() : _errors(std::exchange(stderr, std::fopen("/dev/null", "w"))) {}
  // Puts the old stream back first, then closes the one that the exchange hands out.
  ~Quiet() { std::fclose(std::exchange(stderr, _errors)); }

 private:
  std::FILE* _errors;
};

class MutationTest : public RealtimeTest, public testing::WithParamInterface<ConnectionProtocol> {
 protected:
  MutationTest() {
    // Custom types pass through the decoder too. The reader must take the fields in the order in
    // which the writer puts them.
    Register<Vec3>(
        255, [](WireWriter& out, const Vec3& v) { out.Write(v.x, v.y, v.z); },
        [](WireReader& in) {
          Vec3 v;
          in.Read(v.x, v.y, v.z);
          return v;
        });
    // Keys and values of many types, nested in each other, so that damage can reach many branches
    // of the decoder.
    const Table table{{std::uint8_t{1}, 2}, {"text", 2.5}, {3, std::vector<Vec3>{{1, 2, 3}, {}}}, {true, nullptr}};
    const Parameters parameters{{1, std::uint8_t{2}},
                                {11, Vec3(1, 2, 3)},
                                {12, 70000},
                                {245, table},
                                {2, std::vector<Value>{table, "a", std::int64_t{1}}},
                                {3, Dictionary<std::int32_t, Table>{{1, table}, {2, {}}}},
                                {4, Dictionary<std::int16_t, std::int16_t>{{1, 2}, {2, 3}}},
                                {5, std::vector<std::int32_t>{1, 2, 3}},
                                {6, Bytes(40, 7)},
                                {7, std::vector<std::string>{"ab", "c"}}};
    WireWriter out;
    // Ends one sample and empties the writer, so that the next sample starts at its own first
    // byte.
    const auto keep = [&out](std::vector<Bytes>& list) { list.push_back(out.Take()), out.Clear(); };
    Encode(out, Value(parameters)), keep(Values);
    Encode(out, Value(table)), keep(Values);
    Encode(out, Value(std::vector<Parameters>{parameters, {}})), keep(Values);

    Write(out, EventData{99, parameters}), keep(FromServer);
    Write(out, OperationResponse{5, -17, "text", parameters}), keep(FromServer);
    // The same message with both optional parts left out.
    Write(out, OperationResponse{5, 0, std::nullopt, std::nullopt}), keep(FromServer);
    WriteMessage(out, table), keep(FromServer);
    WriteNumber(out, MessageKind::ServerTime, 5), keep(FromServer);

    Write(out, OperationRequest{148, parameters}), keep(FromClient);
    Write(out, OperationRequest{1, {}}), keep(FromClient);
    // This must stay the last entry: ServerTakesAnything logs in with FromClient.back().
    Write(out, LogInMessage{"game", parameters}), keep(FromClient);
  }

  // Call it once a round, for it also counts. The call that brings Count to 2000 is the first to
  // look at the clock, so a slow machine runs past its time rather than stop early.
  bool GoesOn() {
    constexpr int FEWEST = 2000;  // also on a busy machine
    return ++Count < FEWEST || std::chrono::steady_clock::now() < _end;
  }
  void Tell(const char* what) { std::cout << Count << " " << what << " in " << _seconds << " s\n"; }

  // Sends a mostly damaged message over the link, in mostly sound packets.
  void Attack(Link& link, const std::vector<Bytes>& messages, const Link::Output& output) {
    const Bytes& sound = messages[Random.Below(messages.size())];
    // Of 100 messages about 10 stay whole, 9 are noise and 81 are mutated.
    const Bytes message = Random.OneIn(10) ? sound : Random.OneIn(10) ? Random.Noise(300) : Random.Mutate(sound);
    link.Send(message, !Random.OneIn(3), static_cast<std::uint8_t>(Random.Below(3)));
    // A byte lost or added in a stream shifts all that follows it, so damage is rarer there: one
    // write in 50, against one datagram in 4.
    const std::size_t rarity = GetParam() == ConnectionProtocol::Udp ? 4 : 50;
    link.Flush(Now(), [&](std::span<const std::uint8_t> bytes) {
      const Bytes packet(bytes.begin(), bytes.end());
      // A datagram keeps its first 8 bytes, even when Mutate cuts off the rest.
      output(Random.OneIn(rarity) ? Random.Mutate(packet, GetParam() == ConnectionProtocol::Udp ? 8 : 0) : packet);
      // The link is told that all went out, whatever the output returned, and so knows nothing of
      // the damage.
      return bytes.size();
    });
  }
  static std::uint32_t Now() { return static_cast<std::uint32_t>(Time::Ticks()); }

  Mutator Random{static_cast<unsigned>(Setting("MUTATION_SEED", 1))};
  std::vector<Bytes> Values;
  std::vector<Bytes> FromServer;
  std::vector<Bytes> FromClient;
  long Count = 0;

 private:
  int _seconds = Setting("MUTATION_SECONDS", 6);
  // Needs _seconds, which must therefore be declared before it.
  std::chrono::steady_clock::time_point _end = std::chrono::steady_clock::now() + std::chrono::seconds(_seconds);
};

INSTANTIATE_TEST_SUITE_P(Both, MutationTest, testing::Values(ConnectionProtocol::Udp, ConnectionProtocol::Tcp),
                         [](const auto& info) { return info.param == ConnectionProtocol::Udp ? "Udp" : "Tcp"; });

// A suite of its own, because decoding doesn't depend on the protocol and needn't run for both.
class DecoderMutationTest : public MutationTest {};
INSTANTIATE_TEST_SUITE_P(Once, DecoderMutationTest, testing::Values(ConnectionProtocol::Udp));

TEST_P(DecoderMutationTest, DecoderTakesAnything) {
  ASSERT_NE(__sanitizer_install_malloc_and_free_hooks(CountAllocation, IgnoreFree), 0);
  long readable = 0;
  while (GoesOn()) {
    const Bytes message = Random.OneIn(10) ? Random.Noise(200) : Random.Mutate(Values[Random.Below(Values.size())]);
    WireReader in(message);
    Value value;
    // Set to 0 after the message is made, so that the limit covers the decoding alone. A message
    // of 200 bytes may take less than 20000 + 250 * 200 = 70000 bytes.
    allocated = 0;
    try {
      value = Decode(in);
    } catch (const Error&) {
    }
    // An entry of a table takes about a hundred bytes for each of its own; the rest is the exception.
    ASSERT_LT(allocated, 20000 + 250 * message.size()) << Value(message).ToText();
    // After an Error the value is still null. Whatever could be read must survive being written
    // and read again. It is compared with the value and not with the message, which may have bytes
    // left over.
    if (!value.IsNull()) {
      ++readable;
      WireWriter out;
      Encode(out, value);
      WireReader again(out.Written());
      ASSERT_EQ(Decode(again), value);
      value.ToText();
    }
  }
  Tell("damaged values");
  // Of 2000 rounds more than 100 must give a value, or the second decoding would hardly be tested.
  EXPECT_GT(readable, Count / 20);
}

TEST_P(MutationTest, PeerTakesAnything) {
  const Quiet quiet;
  const Socket door = Socket::Listen(GetParam(), 0);
  const bool isUdp = GetParam() == ConnectionProtocol::Udp;
  Client.SetProtocol(GetParam());
  std::unique_ptr<Link> link;
  Endpoint remote;
  Socket stream;
  std::array<std::uint8_t, 16384> buffer;
  long connections = 0;
  while (GoesOn()) {
    Time::Test::SetTicks(Time::Ticks() + 1);
    if (Client.State() == PeerState::Disconnected) {
      ASSERT_TRUE(Client.Connect("127.0.0.1:" + std::to_string(door.Port()), "game"));
      // The new connection needs a link of its own, made from its first packet.
      link.reset();
      Heard = {};
      TakeLog();
      ++connections;
    }
    Client.Service();
    if (!isUdp && link == nullptr) {
      if (auto accepted = door.Accept()) {
        stream = std::move(accepted->first);
      }
    }
    // Over TCP there may be no stream yet; -1 then ends the loop at once.
    for (ssize_t count; (count = isUdp    ? door.ReceiveFrom(buffer, remote)
                                 : stream ? stream.Receive(buffer)
                                          : -1) > 0;) {
      const std::span<const std::uint8_t> packet = std::span(buffer).first(static_cast<std::size_t>(count));
      // Datagrams left over from an earlier connection are passed over until one opens a new link.
      // IdOf is asked after IsFirst has accepted the packet.
      if (link == nullptr && (!isUdp || DatagramLink::IsFirst(packet))) {
        link = MakeLink(GetParam(), isUdp ? *DatagramLink::IdOf(packet) : 0, Now());
        WireWriter welcome;
        WriteNumber(welcome, MessageKind::Welcome, 0);
        // Queued whole, ahead of the damaged messages, though its packets may still suffer in
        // Attack.
        link->Send(welcome.Written(), true, 0);
      }
      if (link != nullptr) {
        link->Receive(packet, Now());
      }
    }
    if (link != nullptr) {
      Attack(*link, FromServer, [&](std::span<const std::uint8_t> packet) {
        return static_cast<std::size_t>(isUdp ? door.SendTo(packet, remote) : stream.Send(packet));
      });
      // Now and then the client leaves by itself, in the midst of the damage.
      if (Random.OneIn(5000)) {
        Client.Disconnect();
      }
    }
  }
  Tell("damaged messages to a peer");
  // Connect is called just in the Disconnected state, so a second connection shows that the first
  // one ended and the peer could start again.
  EXPECT_GT(connections, 1);
}

TEST_P(MutationTest, ServerTakesAnything) {
  const Quiet quiet;
  StartServer(GetParam());
  const auto address = Resolution::Begin("127.0.0.1", std::to_string(Server->Port()));
  std::unique_ptr<Link> link;
  Socket socket;
  std::array<std::uint8_t, 16384> buffer;
  long sessions = 0;
  while (GoesOn()) {
    Time::Test::SetTicks(Time::Ticks() + 1);
    // About every 50 rounds another stranger comes, and the old link is dropped without a
    // good-bye.
    if (link == nullptr || Random.OneIn(50)) {
      int error = 0;
      socket = Socket::Connect(GetParam(), address->Result()->front(), error);
      ASSERT_EQ(error, 0);
      // Count grows each round, so no two links share an id.
      link = MakeLink(GetParam(), static_cast<std::uint64_t>(Count), Now());
      link->Send(FromClient.back(), true, 0);
      // Counts the last stranger if its log-in made a session. Clearing Guest afterwards keeps it
      // from being counted twice.
      sessions += Guest != nullptr;
      Guest = nullptr;
      TakeLog();
    }
    Attack(*link, FromClient,
           [&](std::span<const std::uint8_t> packet) { return static_cast<std::size_t>(socket.Send(packet)); });
    Server->Service();
    for (ssize_t count; (count = socket.Receive(buffer)) > 0;) {
      link->Receive(std::span(buffer).first(static_cast<std::size_t>(count)), Now());
    }
  }
  Tell("damaged messages to a server");
  // 2000 rounds bring about 40 strangers, of whom more than 10 must have got in. Otherwise the
  // damage would mostly have struck before any log-in.
  EXPECT_GT(sessions, Count / 200);

  // It still serves others.
  Connect();
  EXPECT_TRUE(Client.Send(1));
  EXPECT_TRUE(StepUntil([&] { return Heard.Responses.size() == 1; }));
}

}  // namespace
}  // namespace engine
