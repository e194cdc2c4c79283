#pragma once

#include "engine/math/Vectors.h"
#include "engine/reflect/Enum.h"

namespace engine {
struct XmlElement;
}
namespace Vexil::Network::Nexar::Battle::DataContract::AI {
struct AIPointDataContract;
}

namespace BattlePlayerAI {

NAMED_ENUM_OF(BattlePlayerAIDestinationType, std::uint8_t, Simple = 0, Sniper = 1, Terminal = 2, Forward = 3,
              BombModePlantDestination = 4, BombModeBombDestination = 5, CampingPoint = 6)

// A place where bots go.
struct BattlePlayerAIPoint {
  explicit BattlePlayerAIPoint(const Vexil::Network::Nexar::Battle::DataContract::AI::AIPointDataContract& data);
  // From an element "aipoint" of a map. Throws for an attribute that is missing or no number.
  explicit BattlePlayerAIPoint(const engine::XmlElement& element);
  // One that is made up on the way. It has no weight.
  explicit BattlePlayerAIPoint(const engine::Vec3& position, const engine::Vec3& direction = {},
                               BattlePlayerAIDestinationType type = BattlePlayerAIDestinationType::Simple,
                               std::uint8_t team = 0)
      : Team(team), Type(type), Position(position), Direction(direction) {}

  std::uint8_t Team = 0;
  BattlePlayerAIDestinationType Type = BattlePlayerAIDestinationType::Simple;
  engine::Vec3 Position;
  engine::Vec3 Direction;   // in which to look from there
  std::uint8_t Weight = 0;  // how far it lies on the way to the enemy's base
};

}  // namespace BattlePlayerAI
