#pragma once

#include "server/World.h"

// What the web server has on offer for a time only: the quests of the day, and the season.
namespace server {

// Whether he may get it by the day: at his level, and with a weapon of his own. The tutorial's quest isn't for that.
bool IsQuestFor(const Catalogue& goods, const Player& player, const Json& quest);

// Until he can have the next quest's reward, and the next free chest unless that has minutes of its own.
constexpr int QUEST_PAUSE = 3600;
constexpr int FREE_CHEST_PAUSE = 1800;

// Ends waits that last longer than any can: a clock that was ahead has begun them.
void EndImpossibleWaits(World& world, Player& player);

// When the season passes end, and the next ones begin.
std::int64_t SeasonEnd(std::int64_t now);
// Takes the passes and points of an earlier season from the player, once he has the rewards that he had reached.
void EnterSeason(World& world, Player& player);

}  // namespace server
