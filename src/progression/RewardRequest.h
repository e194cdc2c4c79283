#pragma once

#include <functional>
#include <memory>
#include <string>

namespace GameLogic::JSON {
struct JSON_LocalUserTotalInfo;
}

// Asks the web server for something that the player earned. It gives that once: when the answer gets lost, the next
// attempt is refused although the player has it. The player's record and inventory are then loaded anew, and tell.
class RewardRequest {
 public:
  // The answer, which is empty when none came; and the new record, if it was loaded and the answer isn't a yes.
  using Handler = std::function<void(const std::string& text, const GameLogic::JSON::JSON_LocalUserTotalInfo* record)>;

  // The handler hears one answer; what this gives exists until then. None when the same request is still waiting for
  // its own answer: the handler then hears nothing.
  static std::weak_ptr<void> Send(const std::string& url, Handler onAnswer);
};
