#pragma once

#include <functional>

class AjaxRequest;
namespace GameLogic::JSON {
struct JSON_LocalUserTotalInfo;
}

// When an answer got lost, the web client asks again, and the server may refuse what it has done already. Then only a
// look at what the player has tells the truth.
class PlayerReload {
 public:
  // Hears the player's new record; none when it couldn't be loaded.
  using Handler = std::function<void(const GameLogic::JSON::JSON_LocalUserTotalInfo* record)>;

  // For a change that was refused, or not answered at all. Does nothing when the first attempt was refused.
  static void AfterRefusal(const AjaxRequest& request);
  // The balances, quests and seasons, then the inventory and the abilities.
  static void Load(Handler onEnd);
};
