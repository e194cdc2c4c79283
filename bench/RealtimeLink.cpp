/*
 * Times round trips, one-way flow and a server with many clients. Everything happens in one
 * thread, so a benchmark has to call Service on both peer and host to move messages, and it learns
 * of progress from counters that the callbacks raise. Connecting comes first and stays out of the
 * measured time. The server's counter and its switch for answers are static, so they outlive a
 * benchmark: the counter is compared with an earlier value, and the switch is set back after use.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>

#include "engine/core/Time.h"
#include "engine/realtime/Peer.h"
#include "engine/realtime/ServerHost.h"
#include "engine/realtime/Socket.h"

// A peer and its server on the loopback, in one thread, beside bare sockets that carry the same bytes.
namespace engine {
namespace {

struct Counter : PeerListener {
  void DebugReturn(DebugLevel, const std::string&) override {}
  void OnOperationResponse(const OperationResponse&) override { ++Responses; }
  void OnStatusChanged(StatusCode) override {}
  void OnEvent(const EventData&) override {}
  long Responses = 0;
};

struct Answering : Session {
  void OnOperation(const OperationRequest& request) override {
    ++Operations;
    if (Answers) {
      // Sends the request's own parameters back, so the answer carries the same load as the
      // question.
      Respond({request.OperationCode, 0, std::nullopt, request.Parameters});
    }
  }
  // Static, because the host makes the sessions and the benchmarks hold none of them.
  static inline long Operations = 0;
  static inline bool Answers = true;
};

ServerHost Host(ConnectionProtocol protocol) {
  // Lets every log-in pass without looking at it, and gives each its own session.
  return ServerHost(protocol, [](LogIn&) { return std::make_shared<Answering>(); });
}

std::string AddressOf(const ServerHost& host) {
  // Host names no port, so the one in use has to be asked for.
  return "127.0.0.1:" + std::to_string(host.Port());
}

// Serves both sides in turn, since a wait on the peer alone would leave the host no chance to
// answer. It returns only once the peer is connected.
void Connect(Peer& peer, ServerHost& host) {
  peer.Connect(AddressOf(host), "game");
  while (peer.State() != PeerState::Connected) {
    peer.Service();
    host.Service();
  }
}

const Parameters MOVE{{11, Bytes(12)}, {12, 123456}, {27, 1000000}, {53, std::int16_t{12}}, {16, 999999}};

// From the call to the answer's callback.
void PeerLatency(benchmark::State& state, ConnectionProtocol protocol, bool reliable) {
  ServerHost host = Host(protocol);
  Counter counter;
  Peer peer(counter, protocol);
  Connect(peer, host);
  for (auto _ : state) {
    const long before = counter.Responses;
    peer.Send(1, MOVE, reliable);
    // One message is under way at a time, so any rise of the counter is the answer to it.
    while (counter.Responses == before) {
      peer.Service();
      host.Service();
    }
  }
}
BENCHMARK_CAPTURE(PeerLatency, UdpUnreliable, ConnectionProtocol::Udp, false);
BENCHMARK_CAPTURE(PeerLatency, UdpReliable, ConnectionProtocol::Udp, true);
BENCHMARK_CAPTURE(PeerLatency, Tcp, ConnectionProtocol::Tcp, true);

void SocketLatency(benchmark::State& state) {
  // Port 0 lets the system pick a free one, which the client then reads from the socket.
  const Socket server = Socket::Listen(ConnectionProtocol::Udp, 0);
  int error = 0;
  const Socket client = Socket::Connect(
      ConnectionProtocol::Udp, Resolution::Begin("127.0.0.1", std::to_string(server.Port()))->Result()->front(), error);
  Bytes buffer(2048);
  Endpoint remote;
  WireWriter message;
  // Encoded once ahead of the loop, so the loop times the sockets alone.
  Encode(message, MOVE);
  for (auto _ : state) {
    client.Send(message.Written());
    // Fills in the sender's address, which the reply on the next line needs.
    server.ReceiveFrom(buffer, remote);
    server.SendTo(message.Written(), remote);
    client.Receive(buffer);
  }
}
BENCHMARK(SocketLatency);

// Long messages, one way.
void PeerThroughput(benchmark::State& state, ConnectionProtocol protocol) {
  ServerHost host = Host(protocol);
  Counter counter;
  Peer peer(counter, protocol);
  Connect(peer, host);
  // With answers on, the server would send each long message back and the flow would no longer be
  // one way.
  Answering::Answers = false;
  // 64 << 10 is 65536 bytes; sixteen of them make the 1 << 20 bytes counted for each iteration.
  const Parameters parameters{{1, Bytes(64 << 10)}};
  for (auto _ : state) {
    const long before = Answering::Operations;
    for (int i = 0; i < 16; ++i) {
      peer.Send(1, parameters);
    }
    while (Answering::Operations < before + 16) {
      peer.Service();
      host.Service();
    }
  }
  // PeerLatency waits for answers and would wait forever if this stayed off.
  Answering::Answers = true;
  state.SetBytesProcessed(state.iterations() * (1 << 20));
}
BENCHMARK_CAPTURE(PeerThroughput, Udp, ConnectionProtocol::Udp);
BENCHMARK_CAPTURE(PeerThroughput, Tcp, ConnectionProtocol::Tcp);

// The same bytes in datagrams of the same length, read at once.
void SocketThroughput(benchmark::State& state) {
  const Socket server = Socket::Listen(ConnectionProtocol::Udp, 0);
  int error = 0;
  const Socket client = Socket::Connect(
      ConnectionProtocol::Udp, Resolution::Begin("127.0.0.1", std::to_string(server.Port()))->Result()->front(), error);
  Bytes buffer(2048);
  const Bytes message(1200);
  for (auto _ : state) {
    // Steps of 1200 up to 1048576 make 874 datagrams.
    for (int sent = 0; sent < 1 << 20; sent += 1200) {
      client.Send(message);
      // Read straight after sending, so that no more than one datagram waits in the socket's
      // buffer, which could otherwise overflow and drop some.
      server.Receive(buffer);
    }
  }
  state.SetBytesProcessed(state.iterations() * (1 << 20));
}
BENCHMARK(SocketThroughput);

// Processor time of the calling thread alone, so time in which it isn't running doesn't count.
double SecondsOfThread() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Many players who each send ten messages a second and get an answer to each, for five seconds of real time. The
// counter tells how much of a core the server takes; the clients' share isn't in it.
void CrowdedServer(benchmark::State& state, ConnectionProtocol protocol) {
  using Clock = std::chrono::steady_clock;
  const auto count = static_cast<std::size_t>(state.range(0));
  ServerHost host = Host(protocol);
  Counter counter;
  std::vector<std::unique_ptr<Peer>> peers;
  for (std::size_t i = 0; i < count; ++i) {
    peers.push_back(std::make_unique<Peer>(counter, protocol));
    Connect(*peers.back(), host);
  }
  double busy = 0;
  long sent = 0;
  for (auto _ : state) {
    counter.Responses = 0;
    const Clock::time_point begin = Clock::now();
    // Each millisecond a hundredth of the peers gets its turn, so that all send ten times a second.
    for (int turn = 0; turn < 5000; ++turn) {
      // Spins until the turn's own millisecond, counted from the start and not from the turn
      // before. A late turn therefore doesn't push back the later ones.
      while (Clock::now() < begin + std::chrono::milliseconds(turn)) {
      }
      // Turn 7 serves peers 7, 107, 207 and so on; with 1000 peers that is 10 in each millisecond.
      for (std::size_t i = static_cast<std::size_t>(turn) % 100; i < count; i += 100) {
        sent += peers[i]->Send(1, MOVE, false);
        peers[i]->Service();
      }
      // The clock is read on both sides of the host's Service alone, which keeps the peers' work
      // and the spinning out of the sum.
      const double before = SecondsOfThread();
      host.Service();
      busy += SecondsOfThread() - before;
    }
    // A peer otherwise takes in its answers only at its next turn, 100 ms later. This last pass
    // collects those that have come since.
    for (const std::unique_ptr<Peer>& peer : peers) {
      peer->Service();
    }
  }
  state.counters["server_core_share"] = busy / (5.0 * static_cast<double>(state.iterations()));
  // Five seconds is the length of one iteration, so this relies on the Iterations(1) given below.
  state.counters["sent_per_s"] = static_cast<double>(sent) / 5;
  state.counters["answered_per_s"] = static_cast<double>(counter.Responses) / 5;
  state.counters["connected"] = static_cast<double>(host.SessionCount());
}
// The argument is the number of peers. At ten messages a second each, 1000 peers aim at 10,000
// messages a second.
BENCHMARK_CAPTURE(CrowdedServer, Udp, ConnectionProtocol::Udp)->Arg(1000)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(CrowdedServer, Tcp, ConnectionProtocol::Tcp)->Arg(400)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace engine
