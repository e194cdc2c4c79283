#pragma once

#include <optional>
#include <vector>

#include "engine/math/Vectors.h"
#include "engine/realtime/Values.h"

// What a battle server tells about its bots. A key that is missing, or holds another type, throws.
namespace Vexil::Network::Nexar::Battle::DataContract::AI {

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

// What bots do when nothing goes on: the tables of BehaviourConfig.
enum class BehaviourKeys : std::uint8_t { Idle = 1, SniperIdle = 2 };

enum class TarskAIPointKeys : std::uint8_t { Position = 1, Rotation = 2, Team = 3, Type = 4, Weight = 5 };

// The range through which a setting moves as the bots adapt to the players.
template <class T>
struct AIDegrateValueDataContract {
  explicit AIDegrateValueDataContract(const engine::Parameters& data)
      : Start(data.Get<T>(TarskAIKeys::DegradeStart)),
        Step(data.Get<T>(TarskAIKeys::DegradeStep)),
        Min(data.Get<T>(TarskAIKeys::DegradeMin)),
        Max(data.Get<T>(TarskAIKeys::DegradeMax)) {}

  T Start;
  T Step;
  T Min;
  T Max;
};

// A place where bots go.
struct AIPointDataContract {
  explicit AIPointDataContract(const engine::Parameters& data);
  static std::vector<AIPointDataContract> ToArray(const std::vector<engine::Parameters>& data);
  std::string ToText() const;

  engine::Vec3 Position;
  float Rotation;  // yaw in degrees
  std::uint8_t Team;
  std::uint8_t Type;
  std::optional<std::uint8_t> Weight;
};

struct AIMotorConfigDataContract {
  explicit AIMotorConfigDataContract(const engine::Parameters& data);

  std::optional<float> JumpHeight;
  std::optional<float> JumpDuration;
};

struct AIDataContract {
  explicit AIDataContract(const engine::Parameters& data);

  float Radar;
  float Chase;
  float Speed;
  float Spread;
  float Radius;
  bool BotToBotSkill;
  AIDegrateValueDataContract<std::uint8_t> Skill;
  AIDegrateValueDataContract<std::int32_t> DegradeShotDelay;
  AIDegrateValueDataContract<float> DegradeReaction;
  AIDegrateValueDataContract<float> DegradeMaxAngle;
  AIDegrateValueDataContract<float> DegradeMinPower;
  AIDegrateValueDataContract<float> DegradeMaxPower;
  std::optional<std::vector<AIPointDataContract>> AIPoints;
  // One dictionary for each behaviour.
  engine::Parameters BehaviourConfig;
  AIMotorConfigDataContract MotorConfig;
};

}  // namespace Vexil::Network::Nexar::Battle::DataContract::AI
