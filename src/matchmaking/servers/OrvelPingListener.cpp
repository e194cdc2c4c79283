/*
 * Sends a ping and polls it from Update until it is done or has timed out too often. Start resets
 * the state and sends the first one; Finish stores the result, stops and raises the event.
 */
#include "matchmaking/servers/OrvelPingListener.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/services/Network.h"
#include "engine/text/Format.h"

using engine::Time;

void OrvelPingListener::Start() {
  SetPing(-1);
  Attempt();
}

void OrvelPingListener::Update() {
  if (_ping == nullptr) {
    return;
  }
  if (_ping->IsDone()) {
    return Finish(_ping->Milliseconds(), true);
  }
  // Each attempt has its own 3 seconds. The counter goes to 1 and 2 with a new ping each time, and
  // to 3 with the failure, so silence is reported after a little over 9 seconds.
  if (Time::Now() > _lastPingTime + PING_TIMEOUT) {
    engine::Log::Error(Format("[PingListener] Ping Attempt Failed! {0}", *this));
    if (++_pingAttemptCounter < PING_ATTEMPTS) {
      return Attempt();
    }
    engine::Log::Error(Format("[PingListener] Ping Failed! {0}", *this));
    Finish(-1, false);
  }
}

void OrvelPingListener::SetPing(int value) {
  _pingTime = value;
  _pingAttemptCounter = 0;
  _lastPingTime = Time::Now();
}

void OrvelPingListener::Attempt() {
  _lastPingTime = Time::Now();
  // Replaces the earlier ping, so a late answer to that one is no longer seen.
  _ping = engine::Network::Instance().StartPing(_host);
}

void OrvelPingListener::Finish(int milliseconds, bool success) {
  _pingTime = milliseconds;
  Stop();  // first, since a handler may start it again
  OnPingResult(milliseconds, success);
}

std::string OrvelPingListener::ToText() const {
  return Format(
      "[PingListener] lastPingTime={0}, pingAttemptCounter={1}, host={2}, PingTime={3}, PingTimeout={4}, "
      "PingAttempts={5}, Time.time={6}, ping={7}",
      _lastPingTime, _pingAttemptCounter, _host, _pingTime, PING_TIMEOUT, PING_ATTEMPTS, Time::Now(),
      _ping != nullptr ? _ping->Address() : "");
}
