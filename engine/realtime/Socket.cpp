/*
 * Wraps the system's non-blocking sockets for TCP and UDP, over IPv6 and IPv4 alike. A Socket owns
 * its handle and closes it; sending and receiving return a count or a negative errno, which IsWait
 * sorts into passing states and real failures. Endpoint carries an address as the system's raw
 * bytes. Resolution turns a host name into Endpoints on a thread of its own, so that the caller
 * never waits for the name service.
 */
#include "engine/realtime/Socket.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <map>
#include <thread>

#include "engine/core/Error.h"

namespace engine {
namespace {

// Failure is ignored. Where it matters, as for the device in Listen, setsockopt is called
// directly.
void Set(int handle, int level, int option, int value) {
  setsockopt(handle, level, option, &value, sizeof value);
}

// Returns a negative handle on failure and leaves errno to the caller.
int Open(int family, ConnectionProtocol protocol) {
  const bool isStream = protocol == ConnectionProtocol::Tcp;
  const int handle = socket(family, (isStream ? SOCK_STREAM : SOCK_DGRAM) | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  if (handle >= 0) {
    if (isStream) {
      // Small messages leave at once instead of being held back to be joined.
      Set(handle, IPPROTO_TCP, TCP_NODELAY, 1);
    } else {
      // Asks for 1 MiB, since packets pile up here between two reads; the system may grant less.
      Set(handle, SOL_SOCKET, SO_RCVBUF, 1 << 20);
    }
  }
  return handle;
}

// Must wrap the system call directly, before anything else can change errno.
ssize_t Checked(ssize_t result) {
  return result < 0 ? -errno : result;
}

// Empty on failure. Blocks while it asks the name service, unless the flags demand a numeric host.
std::vector<Endpoint> LookUp(const std::string& host, const std::string& port, int flags) {
  addrinfo hints{};
  hints.ai_socktype = SOCK_DGRAM;  // one entry for each address
  hints.ai_flags = flags | AI_NUMERICSERV;
  addrinfo* found = nullptr;
  std::vector<Endpoint> result;
  if (getaddrinfo(host.c_str(), port.c_str(), &hints, &found) == 0) {
    for (const addrinfo* entry = found; entry != nullptr; entry = entry->ai_next) {
      result.emplace_back(entry->ai_addr, entry->ai_addrlen);
    }
    freeaddrinfo(found);
  }
  return result;
}

}  // namespace

Endpoint::Endpoint(const sockaddr* address, socklen_t length) : _length(length) {
  // The length must not exceed the storage.
  std::memcpy(&_address, address, length);
}

int Endpoint::Port() const {
  return ntohs(_address.ss_family == AF_INET6 ? reinterpret_cast<const sockaddr_in6&>(_address).sin6_port
                                              : reinterpret_cast<const sockaddr_in&>(_address).sin_port);
}

std::string Endpoint::ToText() const {
  char host[NI_MAXHOST] = "";
  getnameinfo(Raw(), _length, host, sizeof host, nullptr, 0, NI_NUMERICHOST);
  // An IPv4 client of a socket for both looks like this.
  constexpr std::string_view MAPPED = "::ffff:";
  const std::string_view text(host);
  return std::string(text.starts_with(MAPPED) ? text.substr(MAPPED.size()) : text) + ":" + std::to_string(Port());
}

// Compares raw bytes, so an IPv4 address and its mapped IPv6 form count as different.
bool Endpoint::operator==(const Endpoint& other) const {
  return _length == other._length && std::memcmp(&_address, &other._address, _length) == 0;
}

std::shared_ptr<Resolution> Resolution::Begin(const std::string& host, const std::string& port) {
  auto resolution = std::make_shared<Resolution>();
  // An address in digits needs no name service, so it is done before Begin returns.
  resolution->_result = LookUp(host, port, AI_NUMERICHOST);
  if (!resolution->_result.empty()) {
    resolution->_isDone = true;
    return resolution;
  }
  // No lock guards this map, so Begin must be called from one thread only.
  static std::map<std::pair<std::string, std::string>, std::shared_ptr<Resolution>> known;
  std::shared_ptr<Resolution>& last = known[{host, port}];
  const bool hasFailed = last != nullptr && last->Result() != nullptr && last->Result()->empty();
  // A lookup begun 40 seconds ago is shared, even if it is still running. One that failed, or
  // began 70 seconds ago, is replaced.
  if (last != nullptr && !hasFailed && resolution->_begunAt - last->_begunAt < std::chrono::minutes(1)) {
    return last;
  }
  last = resolution;
  // The thread owns what it writes to, so an attempt that is given up needn't wait for it.
  std::thread([resolution, host, port] {
    resolution->_result = LookUp(host, port, AI_ADDRCONFIG);
    // Written last, with release order: who sees the flag by an acquiring read also sees the
    // finished result.
    resolution->_isDone.store(true, std::memory_order_release);
  }).detach();
  return resolution;
}

void Resolution::PutLast(const Endpoint& address) {
  // Needs a result that isn't empty. [A, B, C] becomes [B, C, A] when A is reported; a second
  // report of A changes nothing.
  if (_result.front() == address) {  // else another link has done it
    std::ranges::rotate(_result, _result.begin() + 1);
  }
}

Socket::~Socket() {
  if (_handle >= 0) {
    close(_handle);
  }
}

Socket Socket::Connect(ConnectionProtocol protocol, const Endpoint& remote, int& error) {
  Socket result(Open(remote.Raw()->sa_family, protocol));
  const bool isBegun = result && connect(result._handle, remote.Raw(), remote.Length()) == 0;
  // A stream that doesn't block usually reports EINPROGRESS and connects later, which is no error.
  // If Open failed, errno is still the one it left.
  error = isBegun || errno == EINPROGRESS ? 0 : errno;
  return result;
}

Socket Socket::Listen(ConnectionProtocol protocol, int port, bool isLoopbackOnly) {
  sockaddr_in6 six{};
  six.sin6_family = AF_INET6;
  six.sin6_port = htons(static_cast<std::uint16_t>(port));
  sockaddr_in four{};
  four.sin_family = AF_INET;
  four.sin_port = six.sin6_port;

  Endpoint local(reinterpret_cast<const sockaddr*>(&six), sizeof six);
  Socket result(Open(AF_INET6, protocol));
  if (result) {
    // Lets the IPv6 socket take IPv4 clients too; they show up with mapped addresses.
    Set(result._handle, IPPROTO_IPV6, IPV6_V6ONLY, 0);
  } else {  // a machine without IPv6
    local = Endpoint(reinterpret_cast<const sockaddr*>(&four), sizeof four);
    result = Socket(Open(AF_INET, protocol));
  }
  const bool isStream = protocol == ConnectionProtocol::Tcp;
  if (result && isStream) {
    // Allows a restart while old connections on the port still fade out. Datagram sockets don't
    // get it, because there it could let two of them share the port.
    Set(result._handle, SOL_SOCKET, SO_REUSEADDR, 1);
  }
  // One socket can't have two addresses, but it can have the device of both.
  constexpr std::string_view LOOPBACK = "lo";
  // Stops at the first step that fails, so errno below belongs to that step. The device must be
  // set before listening begins.
  if (!result ||
      (isLoopbackOnly &&
       setsockopt(result._handle, SOL_SOCKET, SO_BINDTODEVICE, LOOPBACK.data(), LOOPBACK.size()) != 0) ||
      bind(result._handle, local.Raw(), local.Length()) != 0 || (isStream && listen(result._handle, SOMAXCONN) != 0)) {
    throw InvalidOperation("Can't listen on port " + std::to_string(port) + ": " + std::strerror(errno));
  }
  return result;
}

// Asks the system, because port 0 lets it choose one.
int Socket::Port() const {
  sockaddr_storage address{};
  socklen_t length = sizeof address;
  getsockname(_handle, reinterpret_cast<sockaddr*>(&address), &length);
  return Endpoint(reinterpret_cast<const sockaddr*>(&address), length).Port();
}

ssize_t Socket::Send(std::span<const std::uint8_t> bytes) const {
  // Without the flag, writing to a closed connection would raise a signal that ends the process by
  // default. A stream may take only part of the bytes.
  return Checked(send(_handle, bytes.data(), bytes.size(), MSG_NOSIGNAL));
}

ssize_t Socket::SendTo(std::span<const std::uint8_t> bytes, const Endpoint& remote) const {
  return Checked(sendto(_handle, bytes.data(), bytes.size(), MSG_NOSIGNAL, remote.Raw(), remote.Length()));
}

ssize_t Socket::Receive(std::span<std::uint8_t> buffer) const {
  return Checked(recv(_handle, buffer.data(), buffer.size(), 0));
}

ssize_t Socket::ReceiveFrom(std::span<std::uint8_t> buffer, Endpoint& remote) const {
  sockaddr_storage address{};
  socklen_t length = sizeof address;
  const ssize_t count =
      Checked(recvfrom(_handle, buffer.data(), buffer.size(), 0, reinterpret_cast<sockaddr*>(&address), &length));
  // On failure the caller's endpoint stays as it was.
  if (count >= 0) {
    remote = Endpoint(reinterpret_cast<const sockaddr*>(&address), length);
  }
  return count;
}

std::optional<std::pair<Socket, Endpoint>> Socket::Accept() const {
  sockaddr_storage address{};
  socklen_t length = sizeof address;
  // The flags are given again because Linux doesn't pass them on from the listening socket. No
  // waiting client and a failed accept look the same to the caller.
  Socket client(accept4(_handle, reinterpret_cast<sockaddr*>(&address), &length, SOCK_NONBLOCK | SOCK_CLOEXEC));
  if (!client) {
    return std::nullopt;
  }
  Set(client._handle, IPPROTO_TCP, TCP_NODELAY, 1);
  return std::pair(std::move(client), Endpoint(reinterpret_cast<const sockaddr*>(&address), length));
}

// Closes one direction only: what is queued still goes out, and receiving goes on.
void Socket::EndSending() const {
  shutdown(_handle, SHUT_WR);
}

// States that pass by themselves, so the caller can try again later. Other negative results are
// failures.
bool Socket::IsWait(ssize_t result) {
  return result == -EAGAIN || result == -EWOULDBLOCK || result == -EINTR || result == -ENOBUFS;
}

}  // namespace engine
