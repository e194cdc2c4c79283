/*
 * Checks how a bot's skill is derived from server data and varied from bot to bot. The data arrive
 * as tables with numeric keys, from which AISettings takes starting values and ranges;
 * BattlePlayerAIBehaviour then takes settings and adds traits and weighted choices. The tests step
 * settings up and down, count traits over many bots, and feed in entries that are unusable or
 * absent. A last test follows the speed of a bot that starts to move.
 */
#include "battle/bots/BattlePlayerAIBehaviour.h"
#include "network/realtime/AIDataContract.h"
#include "tests/support/Support.h"

namespace {

using namespace BattlePlayerAI;
using Action = BattlePlayerAIActionType;
using engine::Parameters;

// Builds the table for one adjustable value. T has to be the type the field is read as, which is
// why the caller names std::uint8_t for the skill.
template <class T>
Parameters Range(T start, T step, T min, T max) {
  return {{40, start}, {41, step}, {42, min}, {43, max}};
}

// The optional table goes in under key 46 and holds the behaviour weights; without it the settings
// have ranges but no choices.
AISettings Settings(const Parameters& behaviours = {}) {
  return AISettings(
      Vexil::Network::Nexar::Battle::DataContract::AI::AIDataContract({{1, 1.f},
                                                                       {2, 2.f},
                                                                       {3, 3.f},
                                                                       {4, 4.f},
                                                                       {10, 10.f},
                                                                       {45, true},
                                                                       {22, Range<std::uint8_t>(8, 1, 2, 16)},
                                                                       {30, Range(500, 100, 250, 700)},
                                                                       {31, Range(0.3f, 0.1f, 0.25f, 0.35f)},
                                                                       {32, Range(30.f, 10.f, 25.f, 40.f)},
                                                                       {33, Range(5.f, 1.f, 4.f, 7.f)},
                                                                       {34, Range(200.f, 50.f, 100.f, 200.f)},
                                                                       {46, behaviours},
                                                                       {47, Parameters{{100, 2.f}}}}));
}

using BotSkillTest = test::EngineTest;

// A value still inside its bound takes a full step even if that overshoots. ShotDelay goes from
// 300 to 200 past its bound of 250 and then stays at 200, while Reaction drops from 0.3 to 0.2 and
// is put at its bound of 0.25 by the next step.
TEST_F(BotSkillTest, EachValueStepsUntilItHasPassedItsBound) {
  struct Step {
    void (AISettings::*Take)();
    int Skill, ShotDelay;
    float Reaction, MaxAngle, MinPower, MaxPower;
  };
  const auto down = &AISettings::Degrade;
  const auto up = &AISettings::Upgrade;
  // The rows build on each other, as all steps act on the same settings. Skill halves and doubles
  // between 2 and 16 where the others add or subtract, and ShotDelay grows on Degrade while the
  // others shrink.
  const Step steps[] = {
      {down, 4, 600, 0.2f, 20, 4, 150}, {down, 2, 700, 0.25f, 20, 4, 100}, {down, 2, 700, 0.25f, 20, 4, 100},
      {up, 4, 600, 0.35f, 30, 5, 150},  {up, 8, 500, 0.35f, 40, 6, 200},   {up, 16, 400, 0.35f, 40, 7, 200},
      {up, 16, 300, 0.35f, 40, 7, 200}, {up, 16, 200, 0.35f, 40, 7, 200},  {up, 16, 200, 0.35f, 40, 7, 200}};
  AISettings settings = Settings();
  for (const Step& step : steps) {
    SCOPED_TRACE(&step - steps);
    (settings.*step.Take)();
    EXPECT_EQ(std::tuple(static_cast<int>(settings.Skill), settings.ShotDelay), std::tuple(step.Skill, step.ShotDelay));
    EXPECT_FLOAT_EQ(settings.Reaction, step.Reaction);
    EXPECT_EQ(std::tuple(settings.MaxAngle, settings.MinPower, settings.MaxPower),
              std::tuple(step.MaxAngle, step.MinPower, step.MaxPower));
  }
  // The height comes from the nested table under key 47; the data carry no duration, so that one
  // is a default.
  EXPECT_EQ(settings.AIMotorConfig.JumpHeight, 2);
  EXPECT_EQ(settings.AIMotorConfig.JumpDuration, 0.5f);
}

TEST_F(BotSkillTest, HalfOfAllBotsHaveEachTraitAndNoneIsSlowerThanTheLeast) {
  const AISettings shared = Settings();
  int throwers = 0;
  int throwersWhoRetreat = 0;
  std::set<float> reactions;
  for (int i = 0; i < 1000; ++i) {
    // Every bot gets a clone, so that whatever is varied for one bot does not reach the next
    // through the shared settings.
    const BattlePlayerAIBehaviour bot(shared.Clone());
    throwers += bot.HasTrait(Action::ThrowGrenade);
    throwersWhoRetreat += bot.HasTrait(Action::ThrowGrenade) && bot.HasTrait(Action::Retreat);
    reactions.insert(bot.AISettings().Reaction);
  }
  // The spread of such a count is about 16, so 60 leaves ample room for chance. A quarter having
  // both traits shows that the two are drawn independently.
  EXPECT_NEAR(throwers, 500, 60);
  EXPECT_NEAR(throwersWhoRetreat, 250, 50);
  // The lowest reaction is exactly the lower bound of the range, whereas the highest goes well
  // beyond the upper bound of 0.35.
  EXPECT_EQ(*reactions.begin(), 0.25f);
  EXPECT_NEAR(*reactions.rbegin(), 0.5f, 0.01f);
}

// OrderWeightCollection changes the collection in place and returns the sum, and has to run before
// a draw. The order given is kept: the running sums 0.05, 0.75, 0.95, 1.25 and 1.35 become shares
// of about 0.04, 0.56, 0.70, 0.93 and 1.
TEST_F(BotSkillTest, WeightsBecomeRunningShares) {
  BattlePlayerAIBehaviour::WeightCollection weights{{Action::Idle, 0.05f},
                                                    {Action::RandomDestination, 0.7f},
                                                    {Action::Look, 0.2f},
                                                    {Action::Strafe, 0.3f},
                                                    {Action::Camper, 0.1f}};
  EXPECT_FLOAT_EQ(BattlePlayerAIBehaviour::OrderWeightCollection(weights), 1.35f);
  // 0.6 lies between 0.56 and 0.70 and so picks Look. A draw of 1 is not below the last share and
  // picks nothing, so draws have to stay under 1.
  for (const auto& [draw, action] : {std::pair(0.03f, Action::Idle), {0.6f, Action::Look}, {1, Action::None}}) {
    EXPECT_EQ(BattlePlayerAIBehaviour::GetWeightCollectionRandom(weights, draw), action);
  }
}

// A weight of 0 leaves the idle choice empty, and a text in place of a weight does not cost its
// neighbour Look. The plain 5 stands where a table belongs.
TEST_F(BotSkillTest, BadBehaviourDataCostOnlyTheirOwnEntries) {
  const BattlePlayerAIBehaviour bot(
      Settings({{1, Parameters{{7, 0.f}}}, {2, Parameters{{9, "much"}, {10, 1.f}}}, {3, 5}}));
  EXPECT_EQ(TakeErrors().size(), 3);
  EXPECT_EQ(bot.GetRandomIdleState(), Action::None);
  EXPECT_EQ(bot.GetRandomSniperIdleState(), Action::Look);

  // Settings without any data are accepted with a single message, and stepping them down and up
  // leaves the default reaction in place.
  BattlePlayerAIBehaviour withoutData{AISettings()};
  EXPECT_EQ(TakeErrors(), std::vector<std::string>{"OLD Behaviour Data"});
  withoutData.AISettings().Degrade();
  withoutData.AISettings().Upgrade();
  EXPECT_EQ(withoutData.AISettings().Reaction, AISettings().Reaction);
}

TEST_F(BotSkillTest, TheSpeedClimbsFromWalkingToRunning) {
  SpeedController speed(2, 3);
  EXPECT_EQ(speed.GetSpeed(), 0);
  speed.Reset(0.4f);
  // Before Reset the speed is 0, then it starts at 2 and grows by 0.4 per update. 3.2 overshoots
  // the 3 for one update before it is brought back.
  for (const float expected : {2.f, 2.4f, 2.8f, 3.2f, 3.f, 3.f}) {
    EXPECT_FLOAT_EQ(speed.GetSpeed(), expected);
    speed.Update();
  }
}

}  // namespace
