#pragma once

#include <functional>

class AjaxRequest;
namespace GameLogic::JSON {
struct JSON_LocalUserTotalInfo;
}

// When an answer got lost, the web client asks again, and the server may refuse what it has done already, or do it once
// more. Then only a look at what the player has tells the truth.
class PlayerReload {
 public:
  // Hears the player's new record; none when it couldn't be loaded.
  using Handler = std::function<void(const GameLogic::JSON::JSON_LocalUserTotalInfo* record)>;

  // For a change whose answer came after the first attempt, or not at all: the server may have made it before, or
  // twice. When the first attempt was answered nothing is in doubt: the handler, which may be empty, then hears none at
  // once.
  static void IfRepeated(const AjaxRequest& request, Handler onEnd = nullptr);
  // All that the player has and has chosen. It goes into the objects that are there, and their events tell of it. When
  // it can't be loaded now the handler hears none, and it comes later.
  static void Load(Handler onEnd = nullptr);
  // It couldn't be loaded, and comes later.
  static bool IsDue();
  // Only how many blueprints he has.
  static void LoadBlueprints();
};
