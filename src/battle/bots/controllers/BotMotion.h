#pragma once

#include <string>

namespace Vexil::Network::Nexar::Battle::DataContract::AI {
struct AIMotorConfigDataContract;
}

// How fast bots move, and how near is near. Lengths are metres, speeds metres per second.
namespace BattlePlayerAI {

struct BotMotionParameters {
  float BotSpeed = 0;
  float BotRunSpeed = 0;
  float BotCouchSpeed = 0;
  float BotSprintSpeed = 0;

  std::string ToText() const;
};

// Takes a bot from walking to running, a step in each frame.
class SpeedController {
 public:
  SpeedController(float minSpeed, float maxSpeed) : _minSpeed(minSpeed), _maxSpeed(maxSpeed) {}

  float MinSpeed() const { return _minSpeed; }
  float MaxSpeed() const { return _maxSpeed; }
  void SetSpeed(float minSpeed, float maxSpeed);

  float GetSpeed() const { return _speed; }
  void Update() { _speed = _speed < _maxSpeed ? _speed + _acceleration : _maxSpeed; }
  void Reset(float acceleration);

 private:
  float _minSpeed;
  float _maxSpeed;
  float _acceleration = 0.1f;
  float _speed = 0;
};

namespace Setting {

struct AIMotorConfig {
  float JumpHeight = 1.1f;
  float JumpDuration = 0.5f;  // seconds

  // What the server leaves out stays.
  void Update(const Vexil::Network::Nexar::Battle::DataContract::AI::AIMotorConfigDataContract& data);
};

}  // namespace Setting

namespace Utility::BotStaticParams {

constexpr float DestinationCheckThreshold = 0.5f;
constexpr float MinTargetChaseDistance = 1.75f;
constexpr float MinGrenadeObstacleDistance = 10;
// Below this share of its health a bot heals.
constexpr float BoosterHealthLevelPerc = 0.8f;

}  // namespace Utility::BotStaticParams

}  // namespace BattlePlayerAI
