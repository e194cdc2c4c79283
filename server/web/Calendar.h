#pragma once

#include "server/World.h"

// What the web server has on offer for a time only: the quests of the day, and the season.
namespace server {

// Whether he may get it by the day. The tutorial's quest isn't for that.
bool IsQuestFor(const Player& player, const Json& quest);

// When the season passes end, and the next ones begin.
std::int64_t SeasonEnd(std::int64_t now);
// Takes the passes and points of an earlier season from the player, once he has the rewards that he had reached.
void EnterSeason(World& world, Player& player);

}  // namespace server
