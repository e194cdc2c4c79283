#pragma once

#include "server/World.h"

namespace server {

// What the client's lists of rewards call a kind of thing, and where a player keeps it: a shelf of the inventory, a
// purse, "experience" or "premium".
using Kinds = std::map<int, const char*>;

// Whether it is his, as it is or as what it has been upgraded to. What is rented or used up isn't.
bool OwnsForGood(World& world, Player& player, const std::string& shelf, int id);

// A price in credits, with gold at the rate of the bank's smallest pack.
int InCredits(const Catalogue& goods, const Json& price);
// What the shop takes for a thing that is owned for good, in credits; 0 when no window sells it for money.
int PriceOf(const Catalogue& goods, const std::string& shelf, int id);

// Puts something on its shelf. The amount counts pieces or, of what is rented, seconds; what can only be owned once
// has none.
void Give(World& world, Player& player, const std::string& shelf, int id, int amount);

// Whether it was only lent to the player, until a moment that has passed. It stays on its shelf.
bool IsRentOver(const World& world, const Json& owned);

// What he carries where a kit names this weapon, at one of its places from 1 to 3. When he hasn't got it, or has it no
// more, that is the first of his that fits there; none when there is none.
const Json* WeaponAt(World& world, Player& player, int place, int id);

// Amounts by their purses, "experience" among them, of which the client hears in its next save. Trophies end at 0.
void Credit(World& world, Player& player, const Json& amounts);

// The parts that a weapon comes with, as far as the player lacks them.
void GiveBuiltInParts(World& world, Player& player, int weapon);
// A level reached on the way becomes an event that the client confirms.
void GainExperience(World& world, Player& player, int amount);

// The things of the pool that one chest gives. None comes twice before all have come.
std::vector<const Json*> DrawFrom(const Catalogue& goods, const Json& chest, std::mt19937& dice);
// Already given to the player, in the form of the client's list. What several chests in one all gave stands there once.
Json OpenChest(World& world, Player& player, const Json& chest);

}  // namespace server
