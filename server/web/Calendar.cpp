#include "server/web/Calendar.h"

namespace server {

bool IsQuestFor(const Player& player, const Json& quest) {
  return quest.contains("lvl") && quest["lvl"] <= player.Level();
}

}  // namespace server
