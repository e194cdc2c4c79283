#pragma once

#include <map>

#include "battle/bots/controllers/BotMotion.h"
#include "engine/realtime/Values.h"
#include "engine/reflect/Enum.h"

namespace Vexil::Network::Nexar::Battle::DataContract::AI {
struct AIDataContract;
}

namespace BattlePlayerAI {

// From which level on bots use what. Each level includes those below it.
NAMED_ENUM_OF(AISkillLevel, std::uint8_t, None = 0, Radar = 1, Booster = 2, Grenade = 4, KillStreak = 8,
              KillStreakAdvanced = 16)

// How a value adapts. A step is taken until it has passed the bound, so it may end one step beyond.
template <class T>
struct DegradeRange {
  T Step{};
  T Min{};
  T Max{};
};

// How good bots are. The battle has one set; each bot has a copy, which drifts with its kills and deaths.
struct AISettings {
  // For a server that sends none: they shoot, use nothing else, and never adapt.
  AISettings() = default;
  explicit AISettings(const Vexil::Network::Nexar::Battle::DataContract::AI::AIDataContract& data);

  AISettings Clone() const { return *this; }
  void Degrade();
  void Upgrade();
  // Once for each bot, so that no two are alike.
  void Randomize();

  AISkillLevel Skill = AISkillLevel::None;
  int ShotDelay = 600;  // milliseconds on the target before the first shot
  float Reaction = 4;   // how fast it turns to what it doesn't see: shares of the angle in a second
  float MaxAngle = 60;
  float MinPower = 5;  // the same to what it sees
  float MaxPower = 8;
  float Spread = 1;  // multiplies what each shot of a burst adds to the spread
  std::optional<float> ManualBottomToTop = 1;
  float LookRunDirection = 1;  // above 0 it looks along its path
  float RunAcceleration = 0.1f;
  bool BotToBotSkill = false;  // kills among this client's bots count too
  Setting::AIMotorConfig AIMotorConfig;

  // The server sends them; no rule reads them.
  float Radar = 0;
  float Chase = 0;
  float Speed = 0;
  float Radius = 0;

  // Weights of actions, by the number of their collection.
  std::optional<std::map<std::uint8_t, engine::Parameters>> BehaviourData;

  DegradeRange<std::uint8_t> DegradeSkill;  // its step is in bits
  DegradeRange<int> DegradeShotDelay;
  DegradeRange<float> DegradeReaction{0, Reaction, Reaction};
  DegradeRange<float> DegradeMaxAngle;
  DegradeRange<float> DegradeMinPower;
  DegradeRange<float> DegradeMaxPower;
};

}  // namespace BattlePlayerAI
