/*
 * Sends texts over a socket as single lines: a line break inside a text travels as a vertical tab
 * and is turned back on arrival.
 */
#include "client/play/Lockstep.h"

#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>

namespace client {

Lockstep::~Lockstep() {
  close(_socket);
}

void Lockstep::Send(std::string line) const {
  std::ranges::replace(line, '\n', '\v');
  line += '\n';
  send(_socket, line.data(), line.size(), MSG_NOSIGNAL);
}

std::optional<std::string> Lockstep::Receive() {
  while (_received.find('\n') == std::string::npos) {
    char bytes[4096];
    const ssize_t count = read(_socket, bytes, sizeof bytes);
    if (count <= 0) {
      return {};
    }
    _received.append(bytes, static_cast<std::size_t>(count));
  }
  std::string line = _received.substr(0, _received.find('\n'));
  // Bytes of later lines stay for the next call; the one more is the line break.
  _received.erase(0, line.size() + 1);
  std::ranges::replace(line, '\v', '\n');
  return line;
}

}  // namespace client
