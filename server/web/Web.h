#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "server/World.h"

namespace httplib {
class Server;
}

namespace server {

using Fields = std::vector<std::pair<std::string, std::string>>;

// One request to the web server, as its endpoint sees it.
struct Call {
  server::World& World;
  std::string Path;
  Fields Query;
  Fields Form;
  // Who asks; endpoints for anybody may find none.
  server::Player* Player = nullptr;
  // The realtime servers, as the log-in lists them.
  const Json& Servers;

  server::Player& Me() const { return *Player; }
  // From the query or the form; 0 and "" when absent.
  std::string Text(const std::string& name) const;
  int Number(const std::string& name) const;
  // The answer of a change that the game-logic server has to hear of.
  Json Signed(Change change, Json content = Json::object()) const;
  // Takes the price that stands in a setting, or throws Refused.
  void PaySetting(int id) const;
  // Ids that are parted by commas.
  std::vector<int> Numbers(const std::string& name) const;
};

// How long something is rented, or how much of it is bought: the client numbers it from 1 to 4.
struct Duration {
  const char* Name;  // in prices
  int Pieces;
  int Seconds;
};
// Throws Refused for another number.
Duration ToDuration(int number);

// What answers a path. Throw Refused to say no. The answer gets "result": true by itself.
using Endpoint = std::function<Json(Call&)>;
enum class Access { Players, Anybody };

// Lists endpoints: a variable of this type in a .cpp file is all it takes.
struct Endpoints {
  explicit Endpoints(std::vector<std::pair<std::string, Endpoint>> list, Access access = Access::Players);
};

// The web server: one JSON object for each path.
class Web {
 public:
  // With the list of the realtime servers, for the log-in. Port 0 takes a free one.
  Web(World& world, Json servers, int port);
  ~Web();

  int Port() const { return _port; }
  // Ends with a slash; paths follow directly.
  std::string Url() const { return "http://127.0.0.1:" + std::to_string(_port) + "/"; }
  // The targets that were asked for, without the session in them.
  std::vector<std::string> Requests() const;

 private:
  struct Answer {
    std::string Body;
    int Status = 200;
    int DelayMilliseconds = 0;
    bool IsLost = false;
  };
  // The key is the same when a client asks once more, since no answer has come; it may be empty.
  Answer Serve(const std::string& target, const std::string& form, const std::string& key);
  // The request is what tells it from all others; empty without a key.
  Answer Carry(const std::string& path, const Fields& query, const std::string& form, const std::string& request);
  void Remember(const std::string& path, const Fields& query);
  void SetLimits();
  Json Ask(const std::string& path, const Fields& query, const std::string& form);

  World& _world;
  const Json _servers;
  std::vector<std::string> _requests;
  // The last ones to requests with a key. Who asks again gets the same answer: nothing is done, or paid, twice.
  std::deque<std::pair<std::string, std::string>> _answers;
  std::unique_ptr<httplib::Server> _http;
  int _port = 0;
  std::thread _thread;
};

}  // namespace server
