/*
 * Holds the bodies behind a bot's speeds and jumps: a set of speeds as text, a ramp whose limits
 * and step can be changed, and jump settings that the server can override one by one.
 */
#include "battle/bots/controllers/BotMotion.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/AIDataContract.h"

namespace BattlePlayerAI {

std::string BotMotionParameters::ToText() const {
  return Format("MotionParameters: BotSpeed={0}, BotRunSpeed={1}, BotCrouchSpeed={2} BotSprintSpeed={3}", BotSpeed,
                BotRunSpeed, BotCouchSpeed, BotSprintSpeed);
}

// The present speed isn't touched, so a new minimum counts from the next Reset, a new maximum from
// the next Update.
void SpeedController::SetSpeed(float minSpeed, float maxSpeed) {
  _minSpeed = minSpeed;
  _maxSpeed = maxSpeed;
}

void SpeedController::Reset(float acceleration) {
  _speed = _minSpeed;
  _acceleration = acceleration;
}

void Setting::AIMotorConfig::Update(
    const Vexil::Network::Nexar::Battle::DataContract::AI::AIMotorConfigDataContract& data) {
  JumpHeight = data.JumpHeight.value_or(JumpHeight);
  JumpDuration = data.JumpDuration.value_or(JumpDuration);
  engine::Log::Info(Format("Update FROM SERVER JumpHeight:{0} JumpDuration:{1}", JumpHeight, JumpDuration));
}

}  // namespace BattlePlayerAI
