#pragma once

#include "data/config/RewardType.h"
#include "server/Career.h"
#include "server/battle/Loadout.h"
#include "server/battle/Places.h"

namespace server {

using GameLogic::Reward::RewardType;

// What rewards are worth.
struct Worth {
  int Experience = 0;
  int Points = 0;
  int Trophies = 0;
  int Credits = 0;
  int Gold = 0;
  int Keys = 0;
  int SeasonPoints = 0;
};

// What a fighter has done in a battle.
struct Tally {
  BattleRecord Record;
  Worth Earned;
  // Those of which no event told him; they come with the results.
  engine::Bytes LateRewards;
  int KillstreakPoints = 0;
  // Kills in a row in this life: all, and those in the head or the groin.
  int Series = 0;
  int HeadSeries = 0;
  int GroinSeries = 0;
  // His kills of each actor since that one last killed him.
  std::map<int, int> Unanswered;

  int Count(const std::string& total) const { return Record.Totals.contains(total) ? Record.Totals.at(total) : 0; }
  int Kills() const { return Count("k"); }
};

// A player or a bot in a battle. Moments are on the battle's own clock.
struct Fighter {
  int Actor = 0;
  // The player whose client plays it: for a player he himself.
  int Owner = 0;
  int UserId = 0;
  std::string Name;
  int Level = 1;
  // His card, flag, medals, league and clan, as the clients read them.
  Table Looks;
  BattleTeam Team = BattleTeam::Swat;

  // ---- of a player
  std::weak_ptr<Link> Client;
  // He has got the state of the battle; what happened before that is in it.
  bool KnowsBattle = false;
  // ---- of a bot
  Kit BotKit;

  // ---- in this life
  Loadout Carried;
  Table SpawnedKit;
  int Slot = 0;  // in hand
  int Health = 0;
  int Armour = 0;
  int MaxHealth = 0;
  Vec3 Position;
  float Turn = 0;
  // Whether he crouches, walks or is in the air, in the bits of the clients.
  std::uint8_t Motion = 0;
  std::int64_t ShieldedUntil = 0;
  // The rounds that a reload under way has moved.
  struct Reloading {
    int WeaponId = 0;
    int Rounds = 0;
    std::int64_t Until = 0;
  } Reload;
  // The slot of the grenade whose pin is out.
  std::optional<int> Primed;
  // The damage that he took, by the actor who dealt it.
  std::map<int, int> Wounds;

  // ---- in the battle
  std::optional<std::int64_t> FirstSpawn;
  std::int64_t DiedAt = 0;
  int Lives = 0;
  Tally Score;

  bool IsBot() const { return Owner != Actor; }
  bool IsAlive() const { return Health > 0; }
  // None when he doesn't carry it. Of two of a type, the one in hand.
  Weapon* InHand();
  Weapon* Find(WeaponType type);
  Weapon* Find(int id);

  // ---- as the clients read it
  Table Profile(const Catalogue& goods) const;
  Table SpawnData() const;
  Table RunningScore() const;
  Table Results() const;
};

// What a player shows of himself.
Table LooksOf(World& world, Player& player);
// The number of the league that these trophies lead to.
int LeagueOf(const Catalogue& goods, int trophies);

}  // namespace server
