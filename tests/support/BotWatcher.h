#pragma once

#include <map>
#include <set>

#include "battle/bots/BattleManagerAI.h"
#include "engine/navigation/Agent.h"

namespace BattlePlayerAI {
class BattlePlayerAIController;
}

namespace test {

// Counts what the bots of this client do in a battle, as long as it is told of each frame.
class BotWatcher : public engine::EventTarget {
 public:
  struct Deeds {
    float Metres = 0;
    int Lives = 0;
    int Sightings = 0;  // frames
    int Shots = 0;
    int Kills = 0;
    int Deaths = 0;
  };

  explicit BotWatcher(BattlePlayerAI::BattleManagerAI& battle);
  void Watch();

  int Sum(int Deeds::* deed) const;
  // Of the bot that has done it least.
  int Least(int Deeds::* deed) const;
  std::string ToText() const;

  std::map<int, Deeds> ByActor;
  // Such as "Booster", "Pick-up", "Unit Grenade", "Killstreak Turret", "Link DropDown".
  std::map<std::string, int> Events;
  std::map<std::string, float> SecondsInState;
  // Squares of the map in which one has stood.
  static constexpr float SQUARE = 9;
  std::set<std::pair<int, int>> Squares;
  // Seconds without a step, outside of the states in which bots hold a place.
  float LongestStand = 0;
  std::string LongestStandWhere;
  // Frames in which one saw somebody behind a wall.
  int SightingsThroughWalls = 0;
  // And in which one took itself for an enemy.
  int SightingsOfItself = 0;

 private:
  struct Trail {
    engine::Vec3 Place;
    engine::Vec3 StandPlace;
    float StandsSince = 0;
    bool WasAlive = false;
    bool WasOnLink = false;
    bool HeldDrop = false;
  };

  void Watch(BattlePlayerAI::BattlePlayerAIController& bot, Deeds& deeds, Trail& trail);

  BattlePlayerAI::BattleManagerAI& _battle;
  std::map<int, Trail> _trails;
};

}  // namespace test
