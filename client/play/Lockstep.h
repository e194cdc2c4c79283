#pragma once

#include <optional>
#include <string>

namespace client {

// Lines between two processes that take turns, so that a second client runs on the clock of the first. The leader
// sends any steps and then an empty line; the other runs one frame and answers with its state.
class Lockstep {
 public:
  static constexpr const char* IDLE = "idle";
  static constexpr const char* BUSY = "busy";  // any other answer tells why a step failed

  // Of a connected socket, which it closes at its end.
  explicit Lockstep(int socket) : _socket(socket) {}
  Lockstep(const Lockstep&) = delete;
  ~Lockstep();

  void Send(std::string line) const;
  // Waits for it. None when the other process is gone.
  std::optional<std::string> Receive();

 private:
  int _socket;
  std::string _received;
};

}  // namespace client
