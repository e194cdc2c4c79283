#pragma once

#include <chrono>
#include <thread>

#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "server/LocalServer.h"
#include "tests/support/Support.h"

namespace test {

// The client beside a web server of its own. A frame takes 20 ms of the game's time, and hardly any of the test's.
class WebTest : public EngineTest {
 protected:
  WebTest() { WebUrls::UseServer(Server.Url()); }
  ~WebTest() override { Ajax::CancelAll(); }

  template <class Test>
  static bool Await(Test test) {
    for (int i = 0; i < 10'000 && !test(); ++i) {
      Run();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return test();
  }

  void Answer(const std::string& path, const std::string& text, int times = 1, int status = 200) {
    Server.Break(path, {.What = server::Fault::Kind::Answer, .Text = text, .Status = status, .Times = times});
  }
  static bool Contains(const std::vector<std::string>& lines, const std::string& part) {
    return std::ranges::any_of(lines, [&part](const std::string& line) { return line.find(part) != line.npos; });
  }
  // How often the server was asked for this.
  std::size_t Asked(const std::string& target) const {
    const std::vector<std::string> all = Server.TheWeb().Requests();
    return static_cast<std::size_t>(std::ranges::count(all, target));
  }

  mutable server::LocalServer Server;
};

}  // namespace test
