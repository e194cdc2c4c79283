#pragma once

#include <optional>

#include "engine/core/Random.h"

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
  // From now on some answers of the web server come a few frames late, as on a busy machine. A seed chooses which.
  void DelayAnswers(unsigned seed) { _delays.emplace(seed); }

 private:
  bool IsLate();

  server::LocalServer* _server;
  std::optional<engine::Random::Generator> _delays;
  bool _isAsking = false;
  int _lateFrames = 0;
};

}  // namespace client
