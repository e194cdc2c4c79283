/*
 * Drives the game on a clock set by hand. RunFrame runs a frame, waits for the foreign thread,
 * lets the local server work and then gives web requests a short real time to finish.
 */
#include "client/play/SteppedClock.h"

#include <thread>

#include "engine/core/Time.h"
#include "engine/http/Http.h"
#include "engine/services/ForeignThread.h"
#include "server/LocalServer.h"

namespace client {

namespace {

using engine::Time;

constexpr engine::Ticks100 SECOND = 10'000'000;
constexpr engine::Ticks100 UNIX_EPOCH = 621'355'968'000'000'000;
constexpr std::int64_t DAY = 24 * 60 * 60;
// An answer that is late on purpose doesn't stop the game.
constexpr std::chrono::milliseconds LONGEST_WAIT{40};

}  // namespace

SteppedClock::SteppedClock(server::LocalServer* server) : _server(server) {
  Time::Test::Use();
  // The division cuts off the time of day: 200000 s become 172800, and half a day more gives noon
  // at 216000.
  Time::Test::SetUtcNow(UNIX_EPOCH + (std::time(nullptr) / DAY * DAY + DAY / 2) * SECOND);
  if (_server != nullptr) {
    const auto held = _server->Hold();
    _server->TheWorld().Clock = [] { return (Time::UtcNow() - UNIX_EPOCH) / SECOND; };
  }
}

void SteppedClock::RunFrame() {
  Time::Test::RunFrame();
  engine::AwaitForeignThread();
  if (_server != nullptr) {
    _server->ServeNow();
  }
  const auto until = std::chrono::steady_clock::now() + (IsLate() ? std::chrono::milliseconds(0) : LONGEST_WAIT);
  while (engine::Http::IsBusy() && std::chrono::steady_clock::now() < until) {
    std::this_thread::sleep_for(std::chrono::microseconds(200));
  }
  _isAsking = engine::Http::IsBusy();
}

bool SteppedClock::IsLate() {
  // Drawn only when requests are out that weren't after the last frame, so one wait isn't delayed
  // twice.
  if (_delays && !_isAsking && engine::Http::IsBusy() && _delays->Range(0, 5) == 0) {
    _lateFrames = _delays->Range(1, 7);
  }
  return _lateFrames > 0 && _lateFrames-- > 0;
}

}  // namespace client
