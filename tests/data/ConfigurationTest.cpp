/*
 * Checks the rules that decide what a player may use: the kind of build, the settings sent by the
 * server, and the levels at which modes and windows open. Configuration starts from defaults and
 * is overwritten by Update with numbered texts, while AccessLimiter compares a level with the one
 * needed and reports the latter through a reference. The version, the region and the user's
 * permissions are global state that the tests change as they go.
 */
#include "data/config/Configuration.h"

#include "data/catalogue/Map.h"
#include "data/config/AccessLimiter.h"
#include "data/json/BaseLists.h"
#include "engine/core/App.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "tests/support/Support.h"
#include "ui/framework/WindowType.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class ConfigurationTest : public test::EngineTest {};

TEST_F(ConfigurationTest, TheVersionTellsTheKindOfBuild) {
  using Type = Configuration::BuildType;
  // The digits are joined, so 1.2.3 gives 123, but a closing letter makes the number 0 and names
  // the type instead. Capital B counts like b.
  for (const auto& [version, number, type] : {std::tuple("1.2.3", 123, Type::Release),
                                              {"1.2.3b", 0, Type::Beta},
                                              {"1.2.3B", 0, Type::Beta},
                                              {"1.0a", 0, Type::Alpha},
                                              {"1.2.3d", 0, Type::Dev},
                                              {"", 0, Type::None}}) {
    engine::App::SetVersion(version);
    EXPECT_EQ(Configuration::ApplicationIntVersion(), number) << version;
    EXPECT_EQ(Configuration::GetBuildType(), type) << version;
  }
}

TEST_F(ConfigurationTest, TheServersListOverwritesTheDefaults) {
  EXPECT_EQ(Configuration::GAME_SRV_MAX_PING(), 1000);
  EXPECT_FALSE(Configuration::SecondUserKitSlotPrice());
  // Among the entries are broken JSON, a negative price, an empty text and a repeated number, to
  // show that one bad entry doesn't stop the rest.
  Configuration::Update({{50, "abc"},
                         {72, "2"},
                         {60, R"({"vcur":500})"},
                         {61, "{"},
                         {62, R"({"vcur":-1})"},
                         {110, ""},
                         {999, "1"},
                         {113, "6"},
                         {113, "7"},
                         {71, "0"}});
  EXPECT_EQ(Configuration::GAME_SRV_MAX_PING(), 0);
  EXPECT_FALSE(Configuration::EnableFirebase());
  // The price had no value before. vcur fills VCost, and the costs left out are 0.
  EXPECT_EQ(Configuration::SecondUserKitSlotPrice()->ToStringPermanentCost(),
            "[ShopCost P] VCost=500, RCost=0, PVPCost=0, SCost=0, BCost=0");
  EXPECT_FALSE(Configuration::ThirdUserKitSlotPrice() || Configuration::ClanCreationCost());
  // 113 comes twice, as 6 and then as 7; the later one counts.
  EXPECT_EQ(Configuration::MinLevelToUseSquads(), 7);
  EXPECT_FALSE(Configuration::EnabledRateUs());
  EXPECT_THAT(TakeLog(), testing::Contains(HasSubstr("MinLevelToEnterToClan=7,\n\tMinSecBetween")));
  Run(3);
  // Only the two unreadable prices are reported. "abc", the empty text and 999 pass without an
  // error.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("setting 61"), HasSubstr("setting 62")));
}

TEST_F(ConfigurationTest, SomeWeaponsAllowFewerPoses) {
  EXPECT_THAT(Configuration::GetAllowedMenuAnimationsByWeaponName("SG_BeneliNova"), ElementsAre(0, 2));
  // Names are compared with their case, so this one isn't recognised and keeps pose 1 too.
  EXPECT_THAT(Configuration::GetAllowedMenuAnimationsByWeaponName("sg_beneliNova"), ElementsAre(0, 1, 2));
}

TEST_F(ConfigurationTest, ModesOpenByLevel) {
  using enum GameModeType;
  // Needed is what the access check reports, Shown what GetGameModeNeededLvl returns. They can
  // differ: TEAM_DEATHMATCH is open from the start, yet shows 10.
  const struct {
    GameModeType Mode;
    int Level;  // from which it is open; -1 = never
    int Needed, Shown;
    bool IsUnderDevelopment;
  } cases[] = {{NONE, 0, 0, 1, false},
               {DEATHMATCH, 5, 5, 5, false},
               {TEAM_DEATHMATCH, 0, 0, 10, false},
               {CAPTURE_THE_FLAG, -1, 0, 0, true},
               {CONTROL_POINTS, 3, 3, 3, false},
               {DEATHMATCH_KNIVES, 7, 7, 7, false},
               {BOMB, 12, 12, 12, false},
               {GUN_GAME, 10, 10, 10, false},
               {PICK_WEAPON, 10, 10, 10, false},
               {TUTORIAL, -1, 0, 0, false},
               {BOMB_NEW, -1, 0, 0, true}};
  for (const auto& expected : cases) {
    // No case expects -1, so a check that left the reference alone would be noticed, even for a
    // mode that is refused.
    int needed = -1;
    // Level 100 is above each limit in the table, so a refusal here means the mode is closed at
    // that level for another reason.
    EXPECT_EQ(AccessLimiter::IsGameModeAccessible(expected.Mode, 100, needed), expected.Level >= 0);
    EXPECT_EQ(needed, expected.Needed) << NameOf(expected.Mode);
    // Tries both sides of the limit: BOMB is refused at 11 and open at 12. Limits of 0 and -1 have
    // no such edge.
    if (expected.Level > 0) {
      EXPECT_FALSE(AccessLimiter::IsGameModeAccessible(expected.Mode, expected.Level - 1));
      EXPECT_TRUE(AccessLimiter::IsGameModeAccessible(expected.Mode, expected.Level));
    }
    EXPECT_EQ(AccessLimiter::GetGameModeNeededLvl(expected.Mode), expected.Shown) << NameOf(expected.Mode);
    EXPECT_EQ(AccessLimiter::IsGameModeUnderDevelopment(expected.Mode), expected.IsUnderDevelopment);
  }

  LocalUser::Permission().Admin = true;
  // Being an admin isn't enough: PICK_WEAPON counts as under development only once the region is
  // DEV as well.
  EXPECT_FALSE(AccessLimiter::IsGameModeUnderDevelopment(PICK_WEAPON));
  WebUrls::ChangeRegion("DEV");
  EXPECT_TRUE(AccessLimiter::IsGameModeUnderDevelopment(PICK_WEAPON));
  WebUrls::ChangeRegion("MARS");
  // An unknown region is ignored and the previous one stays.
  EXPECT_EQ(WebUrls::CurrentRegion(), "DEV");
}

TEST_F(ConfigurationTest, WindowsOpenByLevel) {
  int needed = -5;
  EXPECT_TRUE(AccessLimiter::IsWindowAccessible(GameUI::WindowType::Lobby, 1, needed));
  // The lobby has no limit and leaves the reference untouched, unlike the mode check, which writes
  // 0. Callers have to set it beforehand.
  EXPECT_EQ(needed, -5);
  EXPECT_FALSE(AccessLimiter::IsWindowAccessible(GameUI::WindowType::Friends, 2, needed));
  EXPECT_EQ(needed, 3);
  EXPECT_TRUE(AccessLimiter::IsWindowAccessible(GameUI::WindowType::Friends, 3, needed));
}

TEST_F(ConfigurationTest, EachModeHasABitInTheMaskOfAMap) {
  // Small modes are their own bit, while the three from 131 to 138 fit 1 << (mode - 131): 135
  // gives 1 << 4 = 16. 0 and 254 are returned as they are.
  for (const auto& [mode, bit] :
       {std::pair(0, 0), {1, 1}, {32, 32}, {128, 128}, {131, 1}, {135, 16}, {138, 128}, {254, 254}}) {
    EXPECT_EQ(GameModeTypeUtils::ConvertToMask(static_cast<GameModeType>(mode)), bit) << mode;
  }
  // An unknown mode is reported but still gets a usable bit, 2.
  EXPECT_EQ(GameModeTypeUtils::ConvertToMask(static_cast<GameModeType>(3)), 2);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Unknown GameModeType=3!")));
  EXPECT_EQ(GameModeTypeUtils::GameModeLocaliaztionTerm(GameModeType::GUN_GAME), "Modes/title_GUN_GAME");
  // BOMB_NEW isn't counted as a team mode, nor DEATHMATCH_NEW as all against all, so these two
  // calls can't stand in for a check of the new modes.
  EXPECT_FALSE(GameModeTypeUtils::IsTeamMode(GameModeType::BOMB_NEW) ||
               GameModeTypeUtils::IsAllAgainstAllMode(GameModeType::DEATHMATCH_NEW));
}

}  // namespace
