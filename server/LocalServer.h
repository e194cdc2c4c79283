#pragma once

#include <atomic>
#include <string>
#include <thread>
#include <vector>

#include "server/Link.h"
#include "server/Outfit.h"
#include "server/battle/Rooms.h"
#include "server/web/Web.h"

namespace server {

class Squads;

struct Options {
  std::string Content = "content/Server";
  // Players are forgotten without one.
  std::string SaveFile;
  // 0 takes free ports. Else the web server has this one, the others the next four, each for UDP and TCP.
  int Port = 0;
  // Cells of the lists that differ from the files, such as "modes/team/limit=80": see Catalogue.
  std::vector<std::string> Changes;
  // PEM files. With them all realtime links are encrypted, and clients are sent to 0.0.0.0: that leads to this machine,
  // too, but counts as another.
  std::string Certificate;
  std::string Key;
  // What new players get.
  Outfit Newcomer;
  // With the same one, chests, bots and places of spawn are drawn alike in each run.
  unsigned Seed = 1;
};

// All the servers that a client needs, in one process: web, game logic, battle, clan and social. They serve this
// machine only. Tests run it beside the client; between Hold and the end of what it gives, nothing moves.
class LocalServer {
 public:
  explicit LocalServer(Options options = {});
  ~LocalServer();

  std::string Url() const { return _web->Url(); }
  // "gm", "battle", "clan" or "social".
  std::string Address(const std::string& server) const;

  [[nodiscard]] std::unique_lock<std::recursive_mutex> Hold() { return std::unique_lock(_world.Lock); }
  World& TheWorld() { return _world; }
  Rooms& TheRooms() { return _rooms; }
  Web& TheWeb() { return *_web; }

  // One more of the options' changes. It holds for the battles that begin and the lists that are loaded from now on.
  void Set(const std::string& change);
  // For the players that are there, who see it when they next load, and for those who come.
  void Equip(const Outfit& outfit);
  // Does what its thread would do within a few milliseconds, for those whose frames are shorter than that. The thread
  // rests for as long as these calls keep coming.
  void ServeNow();

  // Stops the web server's clock at a moment, in Unix seconds.
  void SetTime(std::int64_t seconds);
  // The clock of the battles runs on from here.
  void SetBattleTime(std::uint32_t milliseconds);
  // Lets time pass in all battles at once.
  void SkipBattleTime(int milliseconds);
  // Ends all links of a server with this code; Vanish ends them without a word.
  void Drop(const std::string& server, engine::StatusCode reason = engine::StatusCode::DisconnectByServer);
  void Vanish(const std::string& server);
  std::vector<std::shared_ptr<Link>> Links(const std::string& server);
  // Requests that go wrong, by name: see Faults.
  void Break(const std::string& request, Fault fault);

 private:
  struct Host {
    std::string Name;
    std::unique_ptr<engine::ServerHost> Udp;
    std::unique_ptr<engine::ServerHost> Tcp;
  };
  const Host& Find(const std::string& server) const;
  std::string IpAddress() const { return _options.Certificate.empty() ? "127.0.0.1" : "0.0.0.0"; }
  // Also in the log-in's list.
  void AddHost(const std::string& name, int kind, int port, Json& list);
  std::shared_ptr<Link> Enter(const std::string& server, const engine::LogIn& logIn);
  void Run();
  void Serve();
  void Step();

  Options _options;
  World _world;
  Rooms _rooms{_world};
  std::unique_ptr<Squads> _squads;
  std::vector<Host> _hosts;
  std::atomic<bool> _quit = false;
  std::atomic<bool> _wasServed = false;
  std::thread _thread;
  std::unique_ptr<Web> _web;
};

}  // namespace server
