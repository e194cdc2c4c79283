/*
 * Turns the server's data into the skill values of bots and shifts them step by step. Each value
 * starts at the server's Start and keeps its own step and bounds, which Degrade and Upgrade use to
 * make a bot weaker or stronger. Randomize spreads some values around their current ones.
 */
#include "battle/bots/AISettings.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "network/realtime/AIDataContract.h"

namespace BattlePlayerAI {

namespace Wire = Vexil::Network::Nexar::Battle::DataContract::AI;
using engine::Random;

namespace {

// Shifting a 32-bit number by 32 or more is undefined in C++, so the step is taken modulo this; %
// binds tighter than the shifts.
constexpr int SHIFT_BITS = 32;

template <class T>
DegradeRange<T> RangeOf(const Wire::AIDegrateValueDataContract<T>& data) {
  return {data.Step, data.Min, data.Max};
}

// With a step of 2 and a minimum of 5, 6 becomes 4 and then stays there.
void Lower(float& value, const DegradeRange<float>& range) {
  value -= value > range.Min ? range.Step : 0;
}

void Raise(float& value, const DegradeRange<float>& range) {
  value += value < range.Max ? range.Step : 0;
}

void Scatter(float& value, const DegradeRange<float>& range) {
  // With a step of 0.5, a value of 4 lands between 3 and 5. Only the lower bound is enforced.
  value = std::max(Random::Range(value - 2 * range.Step, value + 2 * range.Step), range.Min);
}

}  // namespace

AISettings::AISettings(const Wire::AIDataContract& data)
    : Skill(static_cast<AISkillLevel>(data.Skill.Start)),
      ShotDelay(data.DegradeShotDelay.Start),
      Reaction(data.DegradeReaction.Start),
      MaxAngle(data.DegradeMaxAngle.Start),
      MinPower(data.DegradeMinPower.Start),
      MaxPower(data.DegradeMaxPower.Start),
      Spread(data.Spread),
      BotToBotSkill(data.BotToBotSkill),
      Radar(data.Radar),
      Chase(data.Chase),
      Speed(data.Speed),
      Radius(data.Radius),
      BehaviourData(std::in_place),
      DegradeSkill(RangeOf(data.Skill)),
      DegradeShotDelay(RangeOf(data.DegradeShotDelay)),
      DegradeReaction(RangeOf(data.DegradeReaction)),
      DegradeMaxAngle(RangeOf(data.DegradeMaxAngle)),
      DegradeMinPower(RangeOf(data.DegradeMinPower)),
      DegradeMaxPower(RangeOf(data.DegradeMaxPower)) {
  for (const auto& [number, weights] : data.BehaviourConfig) {
    // A malformed entry is logged and left out; the others still count.
    if (weights.Is<engine::Parameters>()) {
      (*BehaviourData)[number] = weights.Get<engine::Parameters>();
    } else {
      engine::Log::Error(Format("[AISettings.ctor] The behaviour {0} is no table of weights", number));
    }
  }
  AIMotorConfig.Update(data.MotorConfig);
}

void AISettings::Degrade() {
  // The delay runs against the other values: a weaker bot waits longer. The sum is made in double,
  // so it can't overflow int before the conversion.
  if (ShotDelay < DegradeShotDelay.Max) {
    ShotDelay = engine::ToInt(static_cast<double>(ShotDelay) + DegradeShotDelay.Step);
  }
  Reaction = Reaction > DegradeReaction.Min ? Reaction - DegradeReaction.Step : DegradeReaction.Min;
  Lower(MaxAngle, DegradeMaxAngle);
  Lower(MinPower, DegradeMinPower);
  Lower(MaxPower, DegradeMaxPower);
  // Levels are powers of two, so a shift by one bit moves one level: 8 becomes 4 here, and 4
  // becomes 8 in Upgrade.
  if (const auto level = static_cast<unsigned>(Skill); level > DegradeSkill.Min) {
    Skill = static_cast<AISkillLevel>(level >> DegradeSkill.Step % SHIFT_BITS);
  }
}

void AISettings::Upgrade() {
  if (ShotDelay > DegradeShotDelay.Min) {
    ShotDelay = engine::ToInt(static_cast<double>(ShotDelay) - DegradeShotDelay.Step);
  }
  Reaction = Reaction < DegradeReaction.Max ? Reaction + DegradeReaction.Step : DegradeReaction.Max;
  Raise(MaxAngle, DegradeMaxAngle);
  Raise(MinPower, DegradeMinPower);
  Raise(MaxPower, DegradeMaxPower);
  if (const auto level = static_cast<unsigned>(Skill); level < DegradeSkill.Max) {
    Skill = static_cast<AISkillLevel>(static_cast<std::uint8_t>(level << DegradeSkill.Step % SHIFT_BITS));
  }
}

void AISettings::Randomize() {
  Scatter(Reaction, DegradeReaction);
  Scatter(MinPower, DegradeMinPower);
  Scatter(MaxPower, DegradeMaxPower);
  RunAcceleration = Random::Range(0.1f, 0.5f);
  // The current value is the upper limit, so repeated calls could only shrink it.
  LookRunDirection = Random::Range(0.0f, LookRunDirection);
}

}  // namespace BattlePlayerAI
