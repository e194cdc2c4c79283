/*
 * Checks which deeds in battle and in the shop raise the count of a quest, as its numeric code
 * demands. Ask gives the player a single quest with such a code, Enter makes a TestBattle, has the
 * quest manager observe it and begins it, and Count reads the progress. The tests then feed the
 * battle with kills, grenades, points and endings, with no battle server behind it. The quest
 * manager is shared, and progress lasts as long as the renewal time stays the same, which matters
 * wherever one test asks several quests.
 */
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/modes/TeamDeathmatchMode.h"
#include "battle/weapons/BattleGrenade.h"
#include "data/json/Quests.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/settings/Settings.h"
#include "engine/text/Numbers.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "network/realtime/battle/Keys.h"
#include "tests/progression/CareerTest.h"

namespace {

using GameLogic::JSON::JSON_QuestBase;
using GameLogic::Reward::RewardType;
using Quests::DailyQuestsManager;
using Quests::Quest;
using Quests::QuestAction;
using Quests::QuestType;

TEST(QuestTest, TheCodeSaysWhatCounts) {
  // From the left, 1 is a kill, 16 a grenade and 0012 the weapon's ID. From the right, 01 is the
  // rule of one round and 02 the mask of game modes. Zeros ask for nothing in particular.
  const Quest grenades({.i = 7, .c = "116001200000201", .v = 3});
  EXPECT_EQ(grenades.Action().QuestType, QuestType::Kill);
  EXPECT_EQ(grenades.Action().WeaponType, WeaponType::GRENADE);
  EXPECT_EQ(grenades.Action().WeaponID, 12);
  EXPECT_EQ(grenades.Action().GameModeMask, 2);
  EXPECT_TRUE(grenades.HasRule(Quests::QuestExecutionRulesMask::WithinOneRound));
  EXPECT_FALSE(grenades.HasRule(Quests::QuestExecutionRulesMask::Straight));
  EXPECT_EQ(grenades.Title() + grenades.Description(), "DailyContract/DC7_titleDailyContract/DC7");
  // Nothing, a word, a negative number and one too large: the last would give an action of 256,
  // one more than fits into a byte.
  for (const char* code : {"", "kill", "-100000000000000", "25600000000000000"}) {
    EXPECT_THROW(Quest({.i = 1, .c = code}), engine::ParseError) << code;
  }
}

// A battle that the test plays.
class TestBattle : public BattleManager {
 public:
  explicit TestBattle(GameModeType mode)
      : BattleManager(nullptr, nullptr, std::make_shared<RoomSettingsResponse>(mode, MapList::GetMap("Default")),
                      nullptr) {
    // The object is a TeamDeathmatchMode whatever mode is asked for; the requested mode goes into
    // the room's settings and the parameters.
    _gameMode = std::make_shared<TeamDeathmatchMode>(this, nullptr);
    _gameMode->InitializationData({{TarskParameterKeys::GameMode, static_cast<std::uint8_t>(mode)},
                                   {TarskParameterKeys::GameState, static_cast<std::uint8_t>(GameStateType::Play)},
                                   {TarskParameterKeys::StartTime, 0}});
  }
  // Score and player exist only from here on. Until then an observer sees a battle that isn't
  // initialised.
  void Begin() {
    _gameScore = std::make_shared<::GameScore>(RoomSettings()->GameMode(), LocalUser::UserID(), BattleTeam::Swat);
    _localPlayer = engine::Object::Create("Player")->Add<FirstLookBattlePlayer>();
    _isInit = true;
    GameScore()->AddPlayer({.UserID = LocalUser::UserID(), .Team = BattleTeam::Swat});
    GameScore()->AddPlayer({.UserID = ENEMY, .Team = BattleTeam::Terror});
  }
  void End(int points, int enemyPoints) {
    GameScore()->SetTeamPoints(BattleTeam::Swat, points);
    GameScore()->SetTeamPoints(BattleTeam::Terror, enemyPoints);
    // The points have to be set before this, as the change to Pause is the moment when a win or a
    // defeat is counted.
    OnGameStateChangedEvent(GameStateType::Pause);
  }
  // Each of these kills is a hit to the head, which the cases about hit zones rely on.
  void Kill(KillerType by, std::optional<std::uint8_t> type, std::optional<int> id, int killer = LocalUser::UserID(),
            int victim = ENEMY) {
    GameScore()->AddFrag(std::make_shared<FragKill>(PlayerIdentity{.UserID = killer}, PlayerIdentity{.UserID = victim},
                                                    FragKill::Blow{by, type, id, PlayerHitZone::HEAD}, FragType::None,
                                                    LocalUser::UserID()));
  }
  // A mate had hurt the enemy before.
  void KillWithHelp() {
    const auto frag = std::make_shared<FragKill>(
        PlayerIdentity{.UserID = LocalUser::UserID()}, PlayerIdentity{.UserID = ENEMY},
        FragKill::Blow{KillerType::Weapon, 3, 11, PlayerHitZone::HEAD}, FragType::None, LocalUser::UserID());
    // The assistant isn't one of the two players in the score.
    frag->SetAssistant({.UserID = ENEMY + 1});
    GameScore()->AddFrag(frag);
  }
  static constexpr int ENEMY = 77;
};

class QuestCountingTest : public test::CareerTest {
 protected:
  static DailyQuestsManager& Quests() { return DailyQuestsManager::Instance(); }
  // The player has this one quest.
  static void Ask(const std::string& code, std::int16_t target = 10) {
    Quests().InitBaseList({{.i = 1, .c = code, .v = target}});
    // The renewal time is the same in each call, so asking for a quest again doesn't by itself
    // reset its progress.
    Quests().InitTodayQuests({.c1 = 1, .eT = 5});
    Quests().ProcessQuestsByType({}, 0);
  }
  // A battle that was entered.
  std::unique_ptr<TestBattle> Enter(GameModeType mode = GameModeType::TEAM_DEATHMATCH) {
    auto battle = std::make_unique<TestBattle>(mode);
    // The observer comes before Begin, so it has to bear a battle without score and player for a
    // while. The run after Begin gives it time to find them.
    Quests().CreateQuestGameEventsObserver(*battle);
    Run(2);
    battle->Begin();
    Run();
    return battle;
  }
  static int Count() { return Quests().GetCurrentQuest()->CurrentValue(); }
};

TEST_F(QuestCountingTest, OnlyThePlayersOwnKillsWithTheRightThingCount) {
  const auto kill = [](KillerType by, std::optional<int> type, std::optional<int> id) {
    return [=](TestBattle& battle) { battle.Kill(by, type, id); };
  };
  const auto weapon = [&](WeaponType type, int id) { return kill(KillerType::Weapon, static_cast<int>(type), id); };
  // A case is a quest's code, what happens in the battle and the count expected afterwards. Kills
  // by the enemy and of oneself give nothing, while a kill that a mate helped with is still the
  // player's own.
  const std::tuple<const char*, std::function<void(TestBattle&)>, int> cases[] = {
      {"100000000000000", weapon(WeaponType::HAND_GUN, 11), 1},
      {"100000000000000", [](TestBattle& battle) { battle.Kill(KillerType::Weapon, 3, 11, TestBattle::ENEMY); }, 0},
      {"100000000000000",
       [](TestBattle& battle) { battle.Kill(KillerType::Weapon, 3, 11, LocalUser::UserID(), LocalUser::UserID()); }, 0},
      {"100000000000000", [](TestBattle& battle) { battle.KillWithHelp(); }, 1},
      {"103000000000000", weapon(WeaponType::HAND_GUN, 11), 1},
      {"103000000000000", weapon(WeaponType::SHOT_GUN, 11), 0},
      {"100000000320000", weapon(WeaponType::HAND_GUN, 11), 1},  // to the head
      {"100000000160000", weapon(WeaponType::HAND_GUN, 11), 0},
      {"100000000000200", weapon(WeaponType::HAND_GUN, 11), 1},  // team battles
      {"100000000000100", weapon(WeaponType::HAND_GUN, 11), 0},  // all against all
      {"116000000000000", kill(KillerType::Grenade_OLD, {}, 1), 1},
      {"116000000000000", kill(KillerType::BattleUnit, 4, 1), 1},  // a grenade
      {"116000000000000", kill(KillerType::BattleUnit, 1, 1), 0},  // a turret
      {"100000000000000", kill(KillerType::BattleUnit, {}, 1), 0},
      {"100000000000000", kill(KillerType::FallingDown, {}, {}), 0},
      {"507000000000000",
       [](TestBattle& battle) {
         // A quest without a grenade's ID counts the throw as the local player reports it.
         battle.LocalPlayer()->OnLaunchGrenade(BattleGrenade(0, {{GrenadesParametrKeys::GrenadeID, 3}}, nullptr));
       },
       1},
      {"507000300000000",
       [](TestBattle& battle) {
         // With an ID in the code, the count comes by the battle's response instead. The grenade
         // thrown is number 3, so 0003 fits here and 0004 in the next case doesn't.
         battle.OnLaunchGrenadeResponse(BattleGrenade(0, {{GrenadesParametrKeys::GrenadeID, 3}}, nullptr));
       },
       1},
      {"507000400000000",
       [](TestBattle& battle) {
         battle.OnLaunchGrenadeResponse(BattleGrenade(0, {{GrenadesParametrKeys::GrenadeID, 3}}, nullptr));
       },
       0},
      {"602000006000000", [](TestBattle& battle) { battle.OnLocalUserGotMedalReward(RewardType::KillFirstBlood); }, 1},
      {"602000006000000", [](TestBattle& battle) { battle.OnLocalUserGotMedalReward(RewardType::Kill); }, 0}};
  int number = 100;  // another renewal than that of the quest
  for (const auto& [code, play, expected] : cases) {
    Ask(code);
    const auto battle = Enter();
    play(*battle);
    EXPECT_EQ(Count(), expected) << "case " << number - 100 << ", " << code;
    // An empty list with another renewal time wipes the progress. Without it, the count of 1 from
    // one case would carry over into the next, as the quest's ID is the same in all of them.
    Quests().InitTodayQuests({.eT = static_cast<std::uint32_t>(++number)});
  }
}

TEST_F(QuestCountingTest, AWeaponCountsForThoseThatItWasUpgradedFrom) {
  const auto& chains = ShopManager::Instance().UpgradesManager().WeaponUpgrades();
  // With more than two upgrades in the chain, the one at index 1 has another before it and another
  // after it.
  const auto chain = std::ranges::find_if(chains, [](const auto& each) { return each.second.size() > 2; });
  ASSERT_NE(chain, chains.end());
  const auto& level = chain->second[1];
  // The ID takes the four digits before the last eight: 12 gives 100001200000000.
  const auto code = [](int id) { return std::to_string(100'000'000'000'000 + id * 100'000'000LL); };
  const Quest first({.i = 1, .c = code(level->SourceShopItemID())});
  const Quest second({.i = 2, .c = code(level->RewardShopItemID())});
  const auto with = [](int id) {
    return QuestAction{.QuestType = QuestType::Kill, .WeaponID = static_cast<std::int16_t>(id)};
  };
  // The first quest asks for the weapon before the upgrade, the second for the one after it. A
  // kill with the upgraded weapon has to count for both.
  EXPECT_TRUE(first.Accepts(with(level->SourceShopItemID())));
  EXPECT_TRUE(first.Accepts(with(level->RewardShopItemID())));
  EXPECT_TRUE(second.Accepts(with(level->RewardShopItemID())));
  for (const auto& [id, other] : chains) {
    // Chains without upgrades are left out because back() needs at least one element.
    if (id != chain->first && !other.empty()) {
      EXPECT_FALSE(first.Accepts(with(other.back()->RewardShopItemID())));
    }
  }
  EXPECT_FALSE(first.Accepts(with(9999)));
}

TEST_F(QuestCountingTest, PointsCountOnce) {
  Ask("604000000000000", 100);
  const auto battle = Enter(GameModeType::CONTROL_POINTS);
  battle->GameScore()->UpdatePlayerGameScore(LocalUser::UserID(), {.Points = 40});
  // The score reports running totals, so just the difference may be added: 40 and then 15 make 55,
  // not 95.
  battle->GameScore()->UpdatePlayerGameScore(LocalUser::UserID(), {.Points = 55});
  EXPECT_EQ(Count(), 55);
  // He died; his points are what they were.
  battle->GameScore()->UpdatePlayerGameScore(LocalUser::UserID(), {.Points = 55});
  battle->GameScore()->UpdatePlayerGameScore(TestBattle::ENEMY, {.Points = 90});
  EXPECT_EQ(Count(), 55);
}

TEST_F(QuestCountingTest, SomeQuestsMustBeDoneInOneBattle) {
  // The final 01 asks for all three kills within one battle.
  Ask("100000000000001", 3);
  auto battle = Enter();
  battle->Kill(KillerType::Weapon, 3, 11);
  // One kill of three isn't enough, so even a battle that was won leaves nothing behind.
  battle->End(1, 0);
  EXPECT_EQ(Count(), 0);
  battle->Kill(KillerType::Weapon, 3, 11);
  // Leaving has to drop the kill just as a regular end does.
  BattleServerConnectionController::OnBattleLeftByUserEvent();
  EXPECT_EQ(Count(), 0);
  // The next battle counts, and the one before doesn't any more.
  const auto next = Enter();
  // This kill happens in the battle that was left, whose observer must no longer add to the quest.
  battle->Kill(KillerType::Weapon, 3, 11);
  for (int i = 0; i < 3; ++i) {
    next->Kill(KillerType::Weapon, 3, 11);
  }
  EXPECT_EQ(Quests().GetNewNotificationsCount(), 1);
  // All three kills came in this battle, so the quest stays done, even though the battle is lost.
  next->End(0, 1);
  EXPECT_EQ(Count(), 3);
}

TEST_F(QuestCountingTest, WhoLeavesABattleKeepsNothingOfItAlsoWhenHisClientIsLostThen) {
  const std::string file = Folder() + "settings.json";
  engine::Settings::UseFile(file);
  Ask("100000000000001", 3);
  const auto battle = Enter();
  battle->Kill(KillerType::Weapon, 3, 11);
  // The settings are written while the kill is still part of a running battle, so whatever is
  // stored of it must be recognisable as unfinished.
  engine::Settings::Save();
  BattleServerConnectionController::OnBattleLeftByUserEvent();
  // Taking up the file again brings back the state from before he left, as after a lost client.
  engine::Settings::UseFile(file);
  // The renewal time is unchanged, so lasting progress would come back here; the unfinished
  // battle's kill must not.
  Quests().InitTodayQuests({.c1 = 1, .eT = 5});
  EXPECT_EQ(Count(), 0);
}

TEST_F(QuestCountingTest, ASeriesOfWinsEndsWithADefeat) {
  // The final 02 asks for wins in a row.
  Ask("200000100000002", 3);
  const auto battle = Enter();
  std::vector<int> counts;
  // Against 0 points, 1 is a win and -1 a defeat: the count goes 1, 2, falls to 0 and begins again
  // at 1.
  for (const int points : {1, 1, -1, 1}) {
    battle->End(points, 0);
    counts.push_back(Count());
  }
  EXPECT_THAT(counts, testing::ElementsAre(1, 2, 0, 1));
  // The start of another round is not a result and must leave the count alone.
  battle->OnGameStateChangedEvent(GameStateType::Play);
  EXPECT_EQ(Count(), 1);
}

TEST_F(QuestCountingTest, WhoIsFirstWinsABattleOfAllAgainstAll) {
  Ask("200000100000000", 3);
  const auto battle = Enter(GameModeType::DEATHMATCH);
  battle->GameScore()->UpdatePlayerGameScore(TestBattle::ENEMY, {.Points = 5});
  // The team's points say he won, but in this mode places decide, and the enemy leads with 5
  // points to none.
  battle->End(1, 0);
  EXPECT_EQ(Count(), 0);
  // 6 points against 5 put him first, so the next ending counts although his team's points are
  // lower.
  battle->GameScore()->UpdatePlayerGameScore(LocalUser::UserID(), {.Points = 6});
  battle->End(0, 1);
  EXPECT_EQ(Count(), 1);
}

TEST_F(QuestCountingTest, ABetterPlaceCountsToo) {
  Ask("200000002000000", 3);  // end as one of the first two
  const auto battle = Enter(GameModeType::DEATHMATCH);
  battle->GameScore()->AddPlayer({.UserID = 78, .Team = BattleTeam::Terror});
  battle->GameScore()->UpdatePlayerGameScore(77, {.Points = 5});
  // Only 77 is ahead of him. He shares 0 points with 78 and still comes second.
  battle->End(0, 0);
  EXPECT_EQ(Count(), 1);
  battle->GameScore()->UpdatePlayerGameScore(78, {.Points = 5});
  // Now both others have 5 points, which makes him third, so the count stays where it was.
  battle->End(0, 0);
  EXPECT_EQ(Count(), 1);
}

TEST_F(QuestCountingTest, PurchasesCountOnce) {
  Load();
  // Asking twice must not tie the quest to the shop's events twice, or one purchase would count as
  // two.
  Ask("301000000000000");
  // The lists may be loaded again.
  Ask("301000000000000");
  ShopManager& shop = ShopManager::Instance();
  // Only the first of these three counts: the second purchase failed, and the third is a wear,
  // while the quest asks for a weapon.
  shop.OnBuyWeaponRequestDone(shop.Weapons().front(), true);
  shop.OnBuyWeaponRequestDone(shop.Weapons().front(), false);
  shop.OnBuyWearRequestDone(shop.Wears().front(), true);
  EXPECT_EQ(Count(), 1);
}

}  // namespace
