#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/services/Network.h"

namespace Vexil::Network {

// Asks several addresses at once whether anybody is there; one answer is enough.
class Ping {
 public:
  explicit Ping(const std::vector<std::string>& addresses) {
    for (const std::string& address : addresses) {
      _pings.push_back(engine::Network::Instance().StartPing(address));
    }
  }

  // Without addresses at once.
  bool IsDone() const { return _pings.empty() || Milliseconds() >= 0; }
  // Of the quickest answer; -1 without any.
  int Milliseconds() const {
    int quickest = -1;
    for (const std::shared_ptr<engine::Ping>& ping : _pings) {
      if (ping->IsDone() && (quickest < 0 || ping->Milliseconds() < quickest)) {
        quickest = ping->Milliseconds();
      }
    }
    return quickest;
  }

 private:
  std::vector<std::shared_ptr<engine::Ping>> _pings;
};

}  // namespace Vexil::Network
