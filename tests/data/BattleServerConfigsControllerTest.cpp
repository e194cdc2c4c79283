/*
 * Hands the controller the tables a battle server would send and checks what can be read back.
 * AddConfig stores an answer under a server's name, with 100 for rewards, 102 for game modes and
 * 103 for autoshot delays; Switch then selects which server the static getters speak for. Some
 * gaps are filled with defaults and logged, while others make the whole answer fail. The later
 * tests use BattleRewardsConfig directly, where a league has to be selected before rewards can be
 * read.
 */
#include "data/config/BattleServerConfigsController.h"

#include "tests/support/Support.h"

namespace {

using namespace GameLogic::Config;
using engine::Parameters;
using engine::Table;
using GameLogic::Reward::RewardData;
using GameLogic::Reward::RewardHelper;
using GameLogic::Reward::RewardType;
using testing::ElementsAre;
using testing::HasSubstr;
using Servers = BattleServerConfigsController;

std::uint8_t Byte(int value) {
  // The explicit type matters in the tables below: a plain literal would go in as an int.
  return static_cast<std::uint8_t>(value);
}

// A kill is worth this many points in the given league of deathmatch.
Table Rewards(int league, float points) {
  // From the outside in: mode 1, the league, reward 2 (a kill) and its field 2, the points. The
  // league is an int, the other keys are bytes.
  return {{Byte(1), Table{{league, Table{{Byte(2), Table{{Byte(2), points}}}}}}}};
}

class BattleServerConfigsControllerTest : public test::EngineTest {};

using Modes = GameLogic::Config::GameModeConfigs;
// Asks the server selected at the moment, so the same call can answer differently after AddConfig
// or Switch.
template <class Config>
const std::optional<Config>& ConfigOf() {
  return Servers::GameModeConfigs().GetConfig<Config>();
}

TEST_F(BattleServerConfigsControllerTest, KeepsTheSettingsOfEachServer) {
  EXPECT_FALSE(ConfigOf<Modes::KnivesDMModeConfig>());
  EXPECT_EQ(Servers::AutoshotDelayConfig().GetDelay(WeaponType::HAND_GUN), 0);
  TakeLog();

  Servers::AddConfig("a",
                     {{100, Rewards(0, 5.0f)},
                      {102, Table{{Byte(16), Table{{Byte(2), Byte(0)}}},
                                  {Byte(64), Table{{Byte(2), std::vector<std::int16_t>{7, 8}}}},
                                  {Byte(128), Table{{Byte(0), Byte(3)}}},
                                  {Byte(2), nullptr}}},
                      {103, Table{{Byte(0), 40}, {Byte(3), std::string("70")}, {Byte(4), 2.5}}}},
                     true);
  // Table 16 lacks the second grenade setting, which becomes true; table 64 lacks the kills, which
  // stay empty. The null under key 2 isn't reported.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Can't parse AllowedToUseSecondSlotGrenades! True is default!"),
                                        HasSubstr("Can't parse KillsToChangeWeapon!")));
  EXPECT_FALSE(ConfigOf<Modes::KnivesDMModeConfig>()->AllowedToUseFirstSlotGrenades);
  EXPECT_TRUE(ConfigOf<Modes::KnivesDMModeConfig>()->AllowedToUseSecondSlotGrenades);
  EXPECT_THAT(*ConfigOf<Modes::GunGameModeConfig>()->WeaponsIDs, ElementsAre(7, 8));
  EXPECT_FALSE(ConfigOf<Modes::GunGameModeConfig>()->KillsToChangeWeapon);
  EXPECT_EQ(ConfigOf<Modes::PickWeaponModeConfig>()->PlayRoundsForOneTeam, 3);
  // Delays arrive in different types: the text "70" is read as 70, and 2.5 below becomes 2.
  EXPECT_EQ(Servers::AutoshotDelayConfig().GetDelay(WeaponType::HAND_GUN), 70);
  EXPECT_EQ(Servers::AutoshotDelayConfig().GetDelay(WeaponType::MACHINE_GUN), 2);
  // The table has no delay for this weapon, so the 40 under key 0 applies.
  EXPECT_EQ(Servers::AutoshotDelayConfig().GetDelay(WeaponType::FLAMER), 40);

  Servers::AddConfig("b", {{100, Rewards(0, 1.0f)}, {102, Table{}}, {103, Table{}}}, true);
  // Passing true made b the current server, and its empty mode table holds no knives config.
  EXPECT_FALSE(ConfigOf<Modes::KnivesDMModeConfig>());
  EXPECT_TRUE(Servers::Switch("a"));
  EXPECT_TRUE(ConfigOf<Modes::KnivesDMModeConfig>());

  // What an answer leaves out stays.
  Servers::AddConfig("a", {{100, Rewards(0, 1.0f)}, {102, Table{}}}, false);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("There is no AutoshotDelay for server 'a'!")));
  // Empty isn't the same as left out: 102 came as an empty table and cleared the modes, while 103
  // didn't come, so the delay remains 70.
  EXPECT_FALSE(ConfigOf<Modes::KnivesDMModeConfig>());
  EXPECT_EQ(Servers::AutoshotDelayConfig().GetDelay(WeaponType::HAND_GUN), 70);
}

TEST_F(BattleServerConfigsControllerTest, AnAnswerThatCantBeReadIsAskedForAgain) {
  // In turn: a number in place of the mode table, a pick weapon table without its rounds, weapon
  // ids as int instead of int16, a number in place of a mode's leagues, and a delay of 40000,
  // beyond the 32767 an int16 can hold.
  for (const Parameters& broken : {Parameters{{102, 5}}, Parameters{{102, Table{{Byte(128), Table{}}}}},
                                   Parameters{{102, Table{{Byte(64), Table{{Byte(2), std::vector<int>{1}}}}}}},
                                   Parameters{{102, Table{}}, {100, Table{{Byte(1), 3}}}},
                                   Parameters{{102, Table{}}, {100, Table{}}, {103, Table{{Byte(1), 40000}}}}}) {
    EXPECT_THROW(Servers::AddConfig("a", broken, true), engine::Error);
    // The answer failed as a whole, so no server "a" was kept to switch to.
    EXPECT_FALSE(Servers::Switch("a"));
  }
}

TEST_F(BattleServerConfigsControllerTest, RewardsDependOnTheLeague) {
  BattleRewardsConfig rewards;
  EXPECT_EQ(rewards.AtlassName(), "BattleRewards");
  EXPECT_EQ(rewards.GetSpriteName(RewardType::KillX2), "RewardKillX2");
  EXPECT_EQ(rewards.GetSpriteName(RewardType::KoefPremium), "");

  rewards.Initialize({{Byte(1), Table{{0, Table{{Byte(2), Table{{Byte(2), 5.0f}}}}}, {5, Table{{Byte(2), nullptr}}}}},
                      {Byte(2), Table{{1, Table{}}}}});
  // Initialize alone selects no league, so there is nothing to look in yet.
  EXPECT_EQ(rewards.GetReward(RewardType::Kill), nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre("[RewardManager.GetReward] _currentConfig is null. rd=Kill"));

  rewards.SwitchLeague(GameModeType::DEATHMATCH, 3);
  // Deathmatch has leagues 0 and 5 here; league 3 falls back to 0, where a kill gives 5 points.
  EXPECT_EQ(rewards.GetReward(RewardType::Kill)->Point, 5);
  EXPECT_TRUE(rewards.GetReward(RewardType::Kill)->Enable());
  rewards.SwitchLeague(GameModeType::DEATHMATCH, 5);
  // A null entry makes a reward that exists but is disabled. A reward with no entry, like Dead
  // below, is a null pointer and an error.
  EXPECT_FALSE(rewards.GetReward(RewardType::Kill)->Enable());
  EXPECT_EQ(rewards.GetReward(RewardType::Dead), nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre("[RewardManager.GetReward] RewardType:Dead not exist!"));

  rewards.SwitchLeague(GameModeType::TEAM_DEATHMATCH, 3);
  rewards.GetReward(RewardType::Kill);
  // This mode has only league 1, neither 3 nor the default 0. The switch also drops the deathmatch
  // league, so the following GetReward finds nothing.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("default league for TEAM_DEATHMATCH"), HasSubstr("is null")));
  rewards.SwitchLeague(GameModeType::TUTORIAL, 0);
  rewards.SwitchLeague(GameModeType::BOMB, 2);
  // One error for two switches: TUTORIAL may lack rewards silently, BOMB may not.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Can't find league 2 for game mode BOMB!")));

  EXPECT_EQ(RewardHelper::GetDescLocalizationTerm(RewardType::KillX2), "Battlescreens/TarskRewardType.KillX2_desc");
}

TEST_F(BattleServerConfigsControllerTest, WithoutTheirFileRewardsHaveNoSprites) {
  engine::Assets::SetRoots({Folder()});
  const BattleRewardsConfig rewards;
  EXPECT_EQ(rewards.GetSpriteName(RewardType::Kill), "");
  // The missing file costs one error and the sprite names; the config can still be built and
  // asked.
  EXPECT_EQ(TakeErrors().size(), 1u);
}

}  // namespace
