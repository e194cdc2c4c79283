/*
 * Runs four realtime servers, each with a host for UDP and one for TCP, beside the web server and
 * around one world. Enter picks the kind of link for whoever logs in. From then on a thread of its
 * own serves the hosts, the tasks that are due and the rooms, step by step, under the world's
 * lock. ServeNow does the same step on the caller's thread, and the public calls that change
 * something take the same lock.
 */
#include "server/LocalServer.h"

#include "server/GameLogic.h"
#include "server/battle/BattleLink.h"
#include "server/battle/BattleSquads.h"
#include "server/community/ClanLink.h"
#include "server/community/Squads.h"

namespace server {
namespace {

// Kinds in the log-in's list.
constexpr int GAME_LOGIC = 1;
constexpr int BATTLE = 2;
constexpr int CLAN = 3;
constexpr int SOCIAL = 5;

constexpr std::chrono::milliseconds STEP{3};
constexpr std::chrono::milliseconds REST{30};
constexpr std::chrono::seconds SAVE_EVERY{1};  // what nobody was told of, and what couldn't be written

}  // namespace

LocalServer::LocalServer(Options options)
    : _options(std::move(options)),
      _world(Catalogue(_options.Content, _options.Changes), _options.SaveFile),
      _squads(std::make_unique<Squads>(_world)) {
  _world.Dice.seed(_options.Seed);
  int port = _options.Port;
  // With 17300 for the web, the calls below give 17301 to 17304; a 0 stays 0 each time.
  const auto next = [&port] { return port == 0 ? 0 : ++port; };
  Json list = Json::array();
  AddHost("gm", GAME_LOGIC, next(), list);
  AddHost("battle", BATTLE, next(), list);
  AddHost("clan", CLAN, next(), list);
  AddHost("social", SOCIAL, next(), list);
  _world.BattleClock = [this] { return Find("battle").Udp->ServerTime(); };
  _squads->OnGone = [this](int player) { _rooms.Squads().GiveUp(player); };
  _squads->OnCalled = std::bind_front(&BattleSquads::Call, &_rooms.Squads());
  // The outfit is read when somebody comes, so what Equip sets later counts for him as well.
  _world.Welcome = [this](Player& player) { server::Equip(_world, player, _options.Newcomer); };
  // Only after the four hosts, whose ports the list must hold.
  _web = std::make_unique<Web>(_world, std::move(list), _options.Port);
  // Last, because the thread uses the hosts and the hooks set above.
  _thread = std::thread([this] { Run(); });
}

LocalServer::~LocalServer() {
  // The thread ends first, then the web server, and only then comes the last save, so that it
  // holds what both have still changed.
  _quit = true;
  _thread.join();
  _web.reset();
  _world.SaveAtEnd();
}

void LocalServer::AddHost(const std::string& name, int kind, int port, Json& list) {
  const auto open = [&](engine::ConnectionProtocol protocol) {
    const auto door = [this, name](engine::LogIn& logIn) { return Enter(name, logIn); };
    auto host = std::make_unique<engine::ServerHost>(protocol, door, port, engine::Reach::ThisMachine);
    if (!_options.Certificate.empty()) {
      host->SetCertificate(_options.Certificate, _options.Key);
    }
    return host;
  };
  Host host{name, open(engine::ConnectionProtocol::Udp), open(engine::ConnectionProtocol::Tcp)};
  // The size is read before this entry is in, so the numbers run from 1.
  list.push_back({{"i", list.size() + 1},
                  {"t", kind},
                  {"h", IpAddress()},
                  {"h6", "[::1]"},
                  {"tcp", host.Tcp->Port()},
                  {"udp", host.Udp->Port()}});
  _hosts.push_back(std::move(host));
}

std::shared_ptr<Link> LocalServer::Enter(const std::string& server, const engine::LogIn& logIn) {
  std::shared_ptr<Link> link;
  // "PING" gets a battle link at whichever server it comes to.
  if (server == "battle" || logIn.Application == "PING") {
    link = std::make_shared<BattleLink>(_world, _rooms, logIn);
  } else if (server == "gm") {
    link = std::make_shared<GameLogicLink>(_world, server, logIn);
  } else if (server == "clan") {
    link = std::make_shared<ClanLink>(_world, logIn);
  } else {
    link = std::make_shared<SocialLink>(_world, *_squads, logIn);
  }
  _world.AddLink(link);
  return link;
}

void LocalServer::Run() {
  auto nextSave = std::chrono::steady_clock::now();
  while (!_quit) {
    // Reads and clears the mark in one go: one ServeNow earns one rest of 30 ms, and a pass that
    // finds no new mark steps again.
    const bool rests = _wasServed.exchange(false);
    if (!rests) {
      Serve();
    }
    // Outside the branch above, so that saving goes on while the thread rests.
    if (std::chrono::steady_clock::now() >= nextSave) {
      const auto held = Hold();
      nextSave = std::chrono::steady_clock::now() + SAVE_EVERY;
      _world.Save();
    }
    // The lock is free during the sleep; here the other threads get their turn.
    std::this_thread::sleep_for(rests ? REST : STEP);
  }
}

void LocalServer::ServeNow() {
  _wasServed = true;
  Serve();
}

void LocalServer::Serve() {
  const auto held = Hold();
  Attempt("A step", [this] { Step(); });
}

void LocalServer::Step() {
  for (const Host& host : _hosts) {
    host.Udp->Service();
    host.Tcp->Service();
  }
  _world.RunDue();
  _rooms.Update();
}

const LocalServer::Host& LocalServer::Find(const std::string& server) const {
  for (const Host& host : _hosts) {
    if (host.Name == server) {
      return host;
    }
  }
  throw std::out_of_range("no server " + server);
}

std::string LocalServer::Address(const std::string& server) const {
  return IpAddress() + ":" + std::to_string(Find(server).Udp->Port());
}

void LocalServer::Set(const std::string& change) {
  const auto held = Hold();
  std::vector<std::string> changes = _options.Changes;
  changes.push_back(change);
  // Built before the options take the change: if a change can't be read and this throws, goods and
  // options both stay as they were.
  _world.Goods = Catalogue(_options.Content, changes);
  _options.Changes = std::move(changes);
}

void LocalServer::Equip(const Outfit& outfit) {
  const auto held = Hold();
  _options.Newcomer = outfit;
  for (auto& [id, player] : _world.Players()) {
    server::Equip(_world, player, outfit);
  }
}

void LocalServer::SetTime(std::int64_t seconds) {
  const auto held = Hold();
  _world.Clock = [seconds] { return seconds; };
}

void LocalServer::SetBattleTime(std::uint32_t milliseconds) {
  const auto held = Hold();
  // Both hosts, so that links over UDP and TCP agree on the time.
  Find("battle").Udp->SetServerTime(milliseconds);
  Find("battle").Tcp->SetServerTime(milliseconds);
}

void LocalServer::SkipBattleTime(int milliseconds) {
  const auto held = Hold();
  // The lock is recursive, so SetBattleTime may take it again. At 5000, skipping 60000 sets the
  // clock to 65000, and the update makes the rooms notice before this returns.
  SetBattleTime(_world.BattleClock() + milliseconds);
  _rooms.Update();
}

std::vector<std::shared_ptr<Link>> LocalServer::Links(const std::string& server) {
  const auto held = Hold();
  return _world.Links(server);
}

void LocalServer::Drop(const std::string& server, engine::StatusCode reason) {
  const auto held = Hold();
  // Links gives a list of its own, so the loop doesn't depend on what ending a link does to the
  // world's.
  for (const std::shared_ptr<Link>& link : Links(server)) {
    link->Disconnect(reason);
  }
}

void LocalServer::Vanish(const std::string& server) {
  const auto held = Hold();
  for (const std::shared_ptr<Link>& link : Links(server)) {
    link->Vanish();
  }
}

void LocalServer::Break(const std::string& request, Fault fault) {
  const auto held = Hold();
  _world.Faults.Add(request, std::move(fault));
}

}  // namespace server
