#include "server/LocalServer.h"

#include "server/Community.h"
#include "server/GameLogic.h"

namespace server {
namespace {

// Kinds in the log-in's list.
constexpr int GAME_LOGIC = 1;
constexpr int BATTLE = 2;
constexpr int CLAN = 3;
constexpr int SOCIAL = 5;

constexpr std::chrono::milliseconds STEP{1};
constexpr std::chrono::seconds SAVE_EVERY{1};

}  // namespace

LocalServer::LocalServer(Options options) : _world(options.Content, std::move(options.SaveFile)) {
  int port = options.Port;
  const auto next = [&port] { return port == 0 ? 0 : ++port; };
  Json list = Json::array();
  AddHost("gm", GAME_LOGIC, next(), list);
  AddHost("battle", BATTLE, next(), list);
  AddHost("clan", CLAN, next(), list);
  AddHost("social", SOCIAL, next(), list);
  _world.BattleClock = [this] { return Find("battle").Udp->ServerTime(); };
  _world.SendSave = [this](int player) {
    for (const std::shared_ptr<Link>& link : Links("gm")) {
      if (link->PlayerId() == player) {
        static_cast<GameLogicLink&>(*link).SendSave();
      }
    }
  };
  _web = std::make_unique<Web>(_world, std::move(list), options.Port);
  _thread = std::thread([this] { Run(); });
}

LocalServer::~LocalServer() {
  _quit = true;
  _thread.join();
  _web.reset();
  _world.Save();
}

void LocalServer::AddHost(const std::string& name, int kind, int port, Json& list) {
  const auto open = [&](engine::ConnectionProtocol protocol) {
    const auto door = [this, name](engine::LogIn& logIn) { return Enter(name, logIn); };
    return std::make_unique<engine::ServerHost>(protocol, door, port);
  };
  Host host{name, open(engine::ConnectionProtocol::Udp), open(engine::ConnectionProtocol::Tcp)};
  list.push_back({{"i", list.size() + 1},
                  {"t", kind},
                  {"h", "127.0.0.1"},
                  {"h6", "[::1]"},
                  {"tcp", host.Tcp->Port()},
                  {"udp", host.Udp->Port()}});
  _hosts.push_back(std::move(host));
}

std::shared_ptr<Link> LocalServer::Enter(const std::string& server, const engine::LogIn& logIn) {
  // The ports are open to the whole network.
  if (!logIn.Address.starts_with("127.") && !logIn.Address.starts_with("::1:")) {
    return nullptr;
  }
  std::shared_ptr<Link> link;
  if (server == "battle" || logIn.Application == "PING") {
    link = std::make_shared<BattleLink>(_world, _rooms, logIn);
  } else if (server == "gm") {
    link = std::make_shared<GameLogicLink>(_world, server, logIn);
  } else {
    link = std::make_shared<CommunityLink>(_world, server, logIn);
  }
  std::erase_if(_links, [](const std::weak_ptr<Link>& old) { return old.expired(); });
  _links.push_back(link);
  return link;
}

void LocalServer::ServeNow() {
  const auto held = Hold();
  for (const Host& host : _hosts) {
    host.Udp->Service();
    host.Tcp->Service();
  }
  _world.RunDue();
  _rooms.Update();
}

void LocalServer::Run() {
  auto nextSave = std::chrono::steady_clock::now();
  while (!_quit) {
    {
      const std::lock_guard lock(_world.Lock);
      ServeNow();
      if (std::chrono::steady_clock::now() >= nextSave) {
        nextSave += SAVE_EVERY;
        _world.Save();
      }
    }
    std::this_thread::sleep_for(STEP);
  }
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
  return "127.0.0.1:" + std::to_string(Find(server).Udp->Port());
}

void LocalServer::SetTime(std::int64_t seconds) {
  const auto held = Hold();
  _world.Clock = [seconds] { return seconds; };
}

void LocalServer::SetBattleTime(std::uint32_t milliseconds) {
  const auto held = Hold();
  Find("battle").Udp->SetServerTime(milliseconds);
  Find("battle").Tcp->SetServerTime(milliseconds);
}

std::vector<std::shared_ptr<Link>> LocalServer::Links(const std::string& server) {
  const auto held = Hold();
  std::vector<std::shared_ptr<Link>> links;
  for (const std::weak_ptr<Link>& weak : _links) {
    if (std::shared_ptr<Link> link = weak.lock(); link != nullptr && link->Server() == server && link->IsConnected()) {
      links.push_back(std::move(link));
    }
  }
  return links;
}

void LocalServer::Drop(const std::string& server, engine::StatusCode reason) {
  const auto held = Hold();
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
