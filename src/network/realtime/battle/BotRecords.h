/*
 * Holds the bot settings of a room as plain values, with the numeric keys under which they arrive.
 * AIDataContract is the root and owns its ranges, points and motor settings by value, so a copy of
 * it stands alone. Each record can be made empty, with its defaults, or from a table.
 */
#pragma once

#include <optional>
#include <vector>

#include "engine/math/Vectors.h"
#include "engine/realtime/Values.h"

// How bots behave in a room, as the battle server says.
namespace Vexil::Network::Nexar::Battle::DataContract::AI {

// One numbering serves three kinds of table: the root, the ranges inside it (DegradeStart to
// DegradeMax) and the motor settings (JumpHeight and JumpDuration). The numbers are what is looked
// up in the tables, so renumbering a key makes its value unreachable.
enum class TarskAIKeys : std::uint8_t {
  Radar = 1,
  Chase = 2,
  Speed = 3,
  Spread = 4,
  Radius = 10,
  AIPoints = 11,
  Skill = 22,
  DegradeShotDelay = 30,
  DegradeReaction = 31,
  DegradeMaxAngle = 32,
  DegradeMinPower = 33,
  DegradeMaxPower = 34,
  DegradeStart = 40,
  DegradeStep = 41,
  DegradeMin = 42,
  DegradeMax = 43,
  FollowDirection = 44,
  BotToBotSkill = 45,
  BehaviourConfig = 46,
  MotorConfig = 47,
  JumpHeight = 100,
  JumpDuration = 101,
};

// Points are numbered on their own and overlap with TarskAIKeys: 1 is Position here but Radar
// there. A point's table must therefore be read with these keys only.
enum class TarskAIPointKeys : std::uint8_t { Position = 1, Rotation = 2, Team = 3, Type = 4, Weight = 5 };

// The range through which a setting changes while the bots adapt their skill.
template <class T>
struct AIDegrateValueDataContract {
  AIDegrateValueDataContract() = default;
  explicit AIDegrateValueDataContract(const engine::Parameters& table);

  T Start = 0;
  T Step = 0;
  T Min = 0;
  T Max = 0;
};

// A place that bots go to.
struct AIPointDataContract {
  AIPointDataContract() = default;
  explicit AIPointDataContract(const engine::Parameters& table);
  static std::vector<AIPointDataContract> ToArray(const std::vector<engine::Parameters>& tables);

  engine::Vec3 Position;
  float Rotation = 0;  // yaw in degrees
  std::uint8_t Team = 0;
  std::uint8_t Type = 0;
  // Unset when the point came without a weight, which is not the same as a weight of 0.
  std::optional<std::uint8_t> Weight;

  std::string ToText() const;
};

struct AIMotorConfigDataContract {
  AIMotorConfigDataContract() = default;
  explicit AIMotorConfigDataContract(const engine::Parameters& table);

  // Both jump values may be missing, so check each one before use.
  std::optional<float> JumpHeight;
  std::optional<float> JumpDuration;
};

struct AIDataContract {
  AIDataContract() = default;
  explicit AIDataContract(const engine::Parameters& table);

  float Radar = 0;
  float Chase = 0;
  float Speed = 0;
  float Spread = 0;
  float Radius = 0;
  bool BotToBotSkill = false;
  // The type argument of a range is also the type read from its table, so it has to match what is
  // sent.
  AIDegrateValueDataContract<std::uint8_t> Skill;
  AIDegrateValueDataContract<std::int32_t> DegradeShotDelay;
  AIDegrateValueDataContract<float> DegradeReaction;
  AIDegrateValueDataContract<float> DegradeMaxAngle;
  AIDegrateValueDataContract<float> DegradeMinPower;
  AIDegrateValueDataContract<float> DegradeMaxPower;
  std::optional<std::vector<AIPointDataContract>> AIPoints;
  // Kept as the raw table: nothing inside it is parsed or checked when the record is built.
  std::optional<engine::Parameters> BehaviourConfig;  // a table for each behaviour
  AIMotorConfigDataContract MotorConfig;
};

}  // namespace Vexil::Network::Nexar::Battle::DataContract::AI
