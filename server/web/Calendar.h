#pragma once

#include "server/World.h"

// What the web server has on offer for a time only: the quests of the day.
namespace server {

// Whether he may get it by the day. The tutorial's quest isn't for that.
bool IsQuestFor(const Player& player, const Json& quest);

}  // namespace server
