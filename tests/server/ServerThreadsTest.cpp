/*
 * Ends a local server under load and runs one while the test moves the clock; both tests expect
 * only that everything comes to an end.
 */
#include "tests/server/Visitor.h"

namespace test {
namespace {

class ServerThreadsTest : public EngineTest {};

TEST_F(ServerThreadsTest, EndsWhileManyAsk) {
  for (int round = 0; round < 5; ++round) {
    auto server = std::make_unique<server::LocalServer>(server::Options{.SaveFile = Folder() + "players.json"});
    std::vector<std::jthread> guests;
    for (int i = 0; i < 8; ++i) {
      // The port is copied because the server is gone before the guests are. A guest asks until a
      // connection fails or brings no answer.
      guests.emplace_back([port = server->TheWeb().Port(), device = std::to_string(i)] {
        const std::string request = "GET /auth/reg/&data[did]=" + device + " HTTP/1.1\r\nHost: localhost\r\n\r\n";
        for (bool isThere = true; isThere;) {
          const Connection connection(port);
          isThere = connection.IsOpen && !connection.Ask(request).empty();
        }
      });
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    // Must return amid the requests; the guests are joined after it.
    server.reset();
  }
}

// As played tests do.
TEST_F(ServerThreadsTest, RunsOnTheClockThatATestMoves) {
  const server::LocalServer server;
  for (int tick = 0; tick < 50; ++tick) {
    engine::Time::Test::SetTicks(tick);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

}  // namespace
}  // namespace test
