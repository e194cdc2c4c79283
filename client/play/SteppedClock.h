#pragma once

namespace server {
class LocalServer;
}

namespace client {

// Time that passes frame by frame, as fast as the machine can and whatever its load: 20 ms with one physics step each.
class SteppedClock {
 public:
  // From noon of this day on. A server in this process follows it, in its battles and its calendar.
  explicit SteppedClock(server::LocalServer* server = nullptr);
  // The servers have answered what it sent before the next one begins.
  void RunFrame();

 private:
  server::LocalServer* _server;
};

}  // namespace client
