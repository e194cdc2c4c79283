#pragma once

#include <memory>
#include <string>

#include "engine/core/Event.h"

namespace engine {
class Ping;
}

// Pings one host with the device's own ping, until it answers or the attempts are spent.
// The game itself doesn't use it: BaseServerInfoListener does the job.
class OrvelPingListener {
 public:
  static constexpr float PING_TIMEOUT = 3;  // seconds
  static constexpr std::int16_t PING_ATTEMPTS = 3;

  explicit OrvelPingListener(std::string host) : _host(std::move(host)) {}

  // Milliseconds and true, or -1 and false.
  engine::Event<int, bool> OnPingResult;

  void Start();
  // Once in each frame.
  void Update();
  void Stop() { _ping = nullptr; }
  // -1 while there is no answer.
  int PingTime() const { return _pingTime; }
  void SetPing(int value);
  std::string ToText() const;

 private:
  void Attempt();
  void Finish(int milliseconds, bool success);

  std::string _host;
  int _pingTime = 0;
  float _lastPingTime = 0;
  std::int16_t _pingAttemptCounter = 0;
  std::shared_ptr<engine::Ping> _ping;
};
