#pragma once

#include "server/battle/Match.h"

// What a battle leaves its players.
namespace server {

// The best first; who never came to life is behind all others.
std::vector<Fighter*> RankingOf(Match& match);
// At the end: each gets what his place and his team's result are worth.
void RewardPlaces(World& world, Match& match);
// Into his account; his client hears of it from the game-logic server.
void PayFighter(World& world, Match& match, Fighter& fighter);
// He loses what he has earned, and pays for leaving. His statistics stay.
void PayLeaver(World& world, Match& match, Fighter& fighter);

}  // namespace server
