#include "server/web/Web.h"

#include <sys/socket.h>

#include <charconv>
#include <condition_variable>
#include <list>

#include "server/web/HttpLibrary.h"

namespace server {
namespace {

constexpr std::size_t MAX_TARGET = 4000;
constexpr std::size_t MAX_BODY = 256 * 1024;
constexpr std::size_t MAX_REMEMBERED = 1000;
constexpr std::size_t MAX_CONNECTIONS = 256;
constexpr int PATIENCE = 3;  // seconds of silence that end a connection

constexpr int BAD_REQUEST = 400;
constexpr int FORBIDDEN = 403;
constexpr int NOT_FOUND = 404;
constexpr int BODY_TOO_LARGE = 413;
constexpr int TARGET_TOO_LONG = 414;
constexpr int UNAVAILABLE = 503;

// Each connection gets a thread, so that slow ones hold up no other.
class ThreadForEach : public httplib::TaskQueue {
 public:
  // Nothing, or with newer versions of the library whether there was room.
  using Taken = decltype(std::declval<httplib::TaskQueue&>().enqueue({}));

  Taken enqueue(std::function<void()> serve) override {
    std::unique_lock lock(_lock);
    AwaitFewerThan(MAX_CONNECTIONS, lock);
    Connection& connection = _connections.emplace_back();
    connection.Thread = std::thread([this, &connection, serve = std::move(serve)] {
      serve();
      // Told under the lock: once somebody else has that, this thread touches nothing here any more.
      const std::lock_guard ending(_lock);
      connection.HasEnded = true;
      _ended.notify_all();
    });
    return Taken(true);
  }
  void shutdown() override {
    std::unique_lock lock(_lock);
    AwaitFewerThan(1, lock);
  }

 private:
  struct Connection {
    std::thread Thread;
    bool HasEnded = false;
  };

  void AwaitFewerThan(std::size_t count, std::unique_lock<std::mutex>& lock) {
    _ended.wait(lock, [this, count] {
      std::erase_if(_connections, [](Connection& connection) {
        if (connection.HasEnded) {
          connection.Thread.join();
        }
        return connection.HasEnded;
      });
      return _connections.size() < count;
    });
  }

  std::mutex _lock;
  std::condition_variable _ended;
  std::list<Connection> _connections;
};

// The library lets five connections wait to be accepted, and loses the others of a crowd.
class Listener : public httplib::Server {
 public:
  void WidenQueue() { ::listen(svr_sock_, SOMAXCONN); }
};

// A page in a browser can reach this machine under a name of its own choice.
bool IsThisMachine(const std::string& host) {
  const std::string name = host.substr(0, host.rfind(':'));
  return name == "127.0.0.1" || name == "localhost";
}

// A page can't read the answers, but its requests would still be carried out. Browsers say what has asked for each: an
// address that somebody typed comes from nowhere.
bool IsFromPage(const httplib::Request& request) {
  const std::string site = request.get_header_value("Sec-Fetch-Site");
  return request.has_header("Origin") || (!site.empty() && site != "none");
}

// 0 for a request that may be read.
int Objection(const httplib::Request& request) {
  if (!IsThisMachine(request.get_header_value("Host")) || IsFromPage(request)) {
    return FORBIDDEN;
  }
  if (request.target.size() > MAX_TARGET) {
    return TARGET_TOO_LONG;
  }
  if (request.method != "GET" && request.method != "POST") {
    return BAD_REQUEST;
  }
  const std::string length = request.get_header_value("Content-Length");
  return std::strtoull(length.c_str(), nullptr, 10) > MAX_BODY ? BODY_TOO_LARGE : 0;
}

// What an advert has earned names its placement. The clients keep the limits; the counts let them do so after a
// restart.
void CountAdvert(const Call& call) {
  constexpr int PLACEMENTS = 10;
  constexpr int PERIOD = 80;  // the setting, in minutes
  constexpr int UPGRADE = 7;  // the one that its request doesn't name
  const int placement = call.Path == "upg/ads/" ? UPGRADE : call.Number("ads");
  if (call.Player == nullptr || placement < 1 || placement > PLACEMENTS) {
    return;
  }
  Json& counts = call.Me()["ads"];
  if (counts["t"] < call.World.Now()) {
    counts = {{"t", call.World.Now() + 60 * std::stoi(call.World.Goods.Setting(PERIOD))}};
  }
  Add(counts["u"], 1);
  Add(counts["t" + std::to_string(placement)], 1);
}

struct Entry {
  Endpoint Answer;
  Access For;
};
std::map<std::string, Entry>& AllEndpoints() {
  static std::map<std::string, Entry> all;
  return all;
}

// "a=1&b=2", where "+" and percent codes stand for other characters.
Fields ParseFields(const std::string& text) {
  Fields fields;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, '&');) {
    if (!part.empty()) {
      const std::size_t equals = std::min(part.find('='), part.size());
      const auto decode = [](const std::string& raw) { return httplib::detail::decode_url(raw, true); };
      fields.emplace_back(decode(part.substr(0, equals)), decode(part.substr(std::min(equals + 1, part.size()))));
    }
  }
  return fields;
}

std::string Find(const Fields& fields, const std::string& name) {
  const auto found = std::find_if(fields.begin(), fields.end(), [&](const auto& field) { return field.first == name; });
  return found == fields.end() ? std::string() : found->second;
}

bool AreTexts(const Fields& fields) {
  return std::ranges::all_of(fields, [](const auto& field) { return IsText(field.first) && IsText(field.second); });
}

int ToNumber(const std::string& text) {
  int number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

Json No(int code) {
  return {{"result", false}, {"code", code}};
}

}  // namespace

Endpoints::Endpoints(std::vector<std::pair<std::string, Endpoint>> list, Access access) {
  for (auto& [path, answer] : list) {
    AllEndpoints()[path] = Entry{std::move(answer), access};
  }
}

std::string Call::Text(const std::string& name) const {
  const std::string text = Find(Query, name);
  return text.empty() ? Find(Form, name) : text;
}

int Call::Number(const std::string& name) const {
  return ToNumber(Text(name));
}

std::vector<int> Call::Numbers(const std::string& name) const {
  std::vector<int> numbers;
  std::istringstream list(Text(name));
  for (std::string one; std::getline(list, one, ',');) {
    numbers.push_back(ToNumber(one));
  }
  return numbers;
}

void Call::PaySetting(int id) const {
  const Json price = Json::parse(World.Goods.Setting(id));
  World.Pay(Me(), {{"tPv", price["vcur"]}, {"tPr", price["rcur"]}});
}

Json Call::Signed(Change change, Json content) const {
  return {{"code", 0}, {"gmreq", World.Sign(Me(), static_cast<int>(change), std::move(content))}};
}

Duration ToDuration(int number) {
  static constexpr Duration ALL[] = {{"1", 10, 86460}, {"7", 30, 605220}, {"30", 50, 2593800}, {"P", 100, 0}};
  if (number < 1 || number > static_cast<int>(std::size(ALL))) {
    throw Refused{};
  }
  return ALL[number - 1];
}

Web::Web(World& world, Json servers, int port)
    : _world(world), _servers(std::move(servers)), _http(std::make_unique<Listener>()) {
  const auto answer = [this](const httplib::Request& request, httplib::Response& response, const std::string& form) {
    const Answer made = Serve(request.target, form, request.get_header_value("Idempotency-Key"));
    std::this_thread::sleep_for(std::chrono::milliseconds(made.DelayMilliseconds));
    response.status = made.Status;
    if (made.IsLost) {
      // The connection ends in the middle of the answer.
      response.set_content_provider(std::max<std::size_t>(made.Body.size(), 1), "application/json",
                                    [](std::size_t, std::size_t, httplib::DataSink&) { return false; });
    } else {
      response.set_content(made.Body, "application/json");
    }
  };
  _http->set_pre_routing_handler([answer](const httplib::Request& request, httplib::Response& response) {
    if (const int objection = Objection(request)) {
      response.status = objection;
    } else if (request.method == "GET") {
      answer(request, response, {});
    } else {
      return httplib::Server::HandlerResponse::Unhandled;
    }
    return httplib::Server::HandlerResponse::Handled;
  });
  _http->Post(".*", [answer](const httplib::Request& request, httplib::Response& response,
                             const httplib::ContentReader& reader) {
    std::string form;
    const bool isWhole = !request.is_multipart_form_data() && reader([&form](const char* bytes, std::size_t count) {
      form.append(bytes, count);
      return form.size() <= MAX_BODY;
    });
    if (isWhole) {
      answer(request, response, form);
    } else {
      response.status = form.size() > MAX_BODY ? BODY_TOO_LARGE : BAD_REQUEST;
    }
  });
  SetLimits();
  _port = port == 0 ? _http->bind_to_any_port("127.0.0.1") : port;
  if (_port <= 0 || (port != 0 && !_http->bind_to_port("127.0.0.1", port))) {
    throw std::runtime_error("the web server's port " + std::to_string(port) + " is taken");
  }
  static_cast<Listener&>(*_http).WidenQueue();
  _thread = std::thread([this] { _http->listen_after_bind(); });
  while (!_http->is_running()) {
    std::this_thread::yield();
  }
}

void Web::SetLimits() {
  _http->new_task_queue = [] { return std::make_unique<ThreadForEach>().release(); };
  _http->set_read_timeout(PATIENCE);
  _http->set_write_timeout(PATIENCE);
  _http->set_keep_alive_timeout(PATIENCE);
  // A connection kept open would hold a thread, and the server's end, for seconds.
  _http->set_keep_alive_max_count(1);
  // Answers are short, and each would wait for the one before to be confirmed.
  _http->set_tcp_nodelay(true);
}

Web::~Web() {
  _http->stop();
  _thread.join();
}

std::vector<std::string> Web::Requests() const {
  const std::lock_guard lock(_world.Lock);
  return _requests;
}

void Web::Remember(const std::string& path, const Fields& query) {
  std::string seen = path;
  for (const auto& [name, value] : query) {
    seen += name == "jexid" || name == "jexkey" ? "" : "&" + name + "=" + value;
  }
  if (_requests.size() == MAX_REMEMBERED) {
    _requests.erase(_requests.begin());
  }
  _requests.push_back(seen);
}

Web::Answer Web::Serve(const std::string& target, const std::string& form, const std::string& key) {
  const std::lock_guard lock(_world.Lock);
  const std::size_t end = std::min(target.find_first_of("&?"), target.size());
  const std::string path = target.substr(std::min<std::size_t>(1, end), end - std::min<std::size_t>(1, end));
  const Fields query = ParseFields(target.substr(std::min(end + 1, target.size())));
  Remember(path, query);

  Answer answer;
  const std::optional<Fault> fault = _world.Faults.Take(path);
  if (fault && fault->What == Fault::Kind::Refuse) {
    answer.Body = No(fault->Code).dump();
  } else if (fault && fault->What == Fault::Kind::Answer) {
    answer.Body = fault->Text;
    answer.Status = fault->Status;
  } else if (fault && fault->What == Fault::Kind::Ignore) {
    answer.IsLost = true;
  } else {
    answer = Carry(path, query, form, key.empty() ? "" : key + target + form);
    answer.IsLost = fault && fault->What == Fault::Kind::Lose;
  }
  answer.DelayMilliseconds = fault ? fault->Milliseconds : 0;
  return answer;
}

// Nothing is confirmed that isn't on the disk, and nothing more is changed while the disk lacks something.
Web::Answer Web::Carry(const std::string& path, const Fields& query, const std::string& form,
                       const std::string& request) {
  constexpr std::size_t MOST_KEPT = 200;
  if (!_world.Save()) {
    return {.Status = UNAVAILABLE};
  }
  const auto known = std::ranges::find(_answers, request, &std::pair<std::string, std::string>::first);
  if (known != _answers.end()) {
    return {.Body = known->second};
  }
  const Json answer = Ask(path, query, form);
  if (answer.is_null()) {
    return {.Status = NOT_FOUND};
  }
  // Who asks without a key wants to hear what is true now.
  if (!request.empty()) {
    _answers.emplace_back(request, answer.dump());
  }
  if (_answers.size() > MOST_KEPT) {
    _answers.pop_front();
  }
  _world.MarkChanged();
  return _world.Save() ? Answer{.Body = answer.dump()} : Answer{.Status = UNAVAILABLE};
}

// Null for an unknown path.
Json Web::Ask(const std::string& path, const Fields& query, const std::string& form) {
  const auto found = AllEndpoints().find(path);
  if (found == AllEndpoints().end()) {
    Complain("Nothing serves " + path);
    return nullptr;
  }
  Call call{_world, path, query, ParseFields(form), nullptr, _servers};
  call.Player = _world.FindSession(ToNumber(Find(query, "jexid")), Find(query, "jexkey"));
  const bool isAllowed = call.Player != nullptr || found->second.For == Access::Anybody;
  if (!isAllowed || !AreTexts(call.Query) || !AreTexts(call.Form)) {
    return No(static_cast<int>(Error::System));
  }
  try {
    Json answer = {{"result", true}};
    answer.update(found->second.Answer(call));
    CountAdvert(call);
    return answer;
  } catch (const Refused& refusal) {
    return No(static_cast<int>(refusal.Code));
  } catch (const std::exception& error) {
    Complain(path + " failed: " + error.what());
    return No(static_cast<int>(Error::System));
  }
}

}  // namespace server
