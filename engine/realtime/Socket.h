#pragma once

#include <sys/socket.h>

#include <atomic>
#include <chrono>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/realtime/Messages.h"

namespace engine {

// An IPv4 or IPv6 address with its port.
class Endpoint {
 public:
  Endpoint() = default;
  Endpoint(const sockaddr* address, socklen_t length);

  const sockaddr* Raw() const { return reinterpret_cast<const sockaddr*>(&_address); }
  socklen_t Length() const { return _length; }
  int Port() const;
  std::string ToText() const;
  bool operator==(const Endpoint& other) const;

 private:
  sockaddr_storage _address{};
  socklen_t _length = 0;
};

// A look-up of a host's addresses. Names are resolved on a thread of their own, since that can take seconds.
class Resolution {
 public:
  // Who asks for the same within a minute shares it, unless it has failed: past a dead name server it takes longer than
  // an attempt to connect.
  static std::shared_ptr<Resolution> Begin(const std::string& host, const std::string& port);

  // None while it runs; empty when the host is unknown.
  const std::vector<Endpoint>* Result() const { return _isDone.load(std::memory_order_acquire) ? &_result : nullptr; }
  // After an address that led nowhere, so that nobody else begins with it.
  void PutLast(const Endpoint& address);

 private:
  std::vector<Endpoint> _result;
  std::chrono::steady_clock::time_point _begunAt = std::chrono::steady_clock::now();
  std::atomic<bool> _isDone = false;
};

// A socket that never waits. Calls give a count of bytes, or the negative error number.
class Socket {
 public:
  Socket() = default;
  explicit Socket(int handle) : _handle(handle) {}
  Socket(Socket&& other) noexcept : _handle(std::exchange(other._handle, -1)) {}
  Socket& operator=(Socket&& other) noexcept {
    std::swap(_handle, other._handle);
    return *this;
  }
  ~Socket();

  // Begins a connection. Error is 0 when it is under way.
  static Socket Connect(ConnectionProtocol protocol, const Endpoint& remote, int& error);
  // IPv6 and IPv4, on all addresses or on those that only this machine reaches.
  static Socket Listen(ConnectionProtocol protocol, int port, bool isLoopbackOnly = false);

  explicit operator bool() const { return _handle >= 0; }
  int Handle() const { return _handle; }
  int Port() const;

  ssize_t Send(std::span<const std::uint8_t> bytes) const;
  ssize_t SendTo(std::span<const std::uint8_t> bytes, const Endpoint& remote) const;
  ssize_t Receive(std::span<std::uint8_t> buffer) const;
  ssize_t ReceiveFrom(std::span<std::uint8_t> buffer, Endpoint& remote) const;
  std::optional<std::pair<Socket, Endpoint>> Accept() const;
  // The other end of a stream reads what was sent, and then its end.
  void EndSending() const;

  // Whether an error number only says that the call would have had to wait.
  static bool IsWait(ssize_t result);

 private:
  int _handle = -1;
};

}  // namespace engine
