/*
 * Drives a GameScore by hand through joins, spawns, server results and kills, then checks the
 * ranking, the teams and the kill feed that come out. The fixture subscribes to the score's events
 * and writes each as a short line into one log, so a test compares both what was raised and in
 * which order. That log grows until Heard() takes it, so a test that cares about a single step
 * empties it just before. Time comes from a test clock that the tests set themselves.
 */
#include "battle/core/score/GameScore.h"

#include "battle/core/score/BattleChat.h"
#include "network/realtime/battle/BattleUnitType.h"
#include "profile/LocalUser.h"
#include "tests/battle/core/BattleClock.h"
#include "tests/support/Support.h"

namespace {

using enum BattleTeam;
using testing::ElementsAre;
using testing::IsEmpty;

class GameScoreTest : public test::EngineTest, public engine::EventTarget {
 protected:
  GameScoreTest() {
    _score.OnAddFragEvent.Add(this, "test", [this](const auto& frags) { Hear("add " + std::to_string(frags.size())); });
    // The handler reads the feed again while an entry is being removed. That call must neither
    // start the removal over nor report an entry twice, so the tests expect one "delete" for each
    // victim.
    _score.OnDeleteFragEvent.Add(this, "test", [this](const auto& frag) {
      Hear("delete " + std::to_string(frag->VictimUserID()));
      _score.Frags();
    });
    _score.OnLocalPlayerDeathFragAddedEvent.Add(this, "test", [this](const auto&) { Hear("died"); });
    _score.OnLocalPlayerKillFragAddedEvent.Add(this, "test", [this](const auto&) { Hear("killed"); });
  }

  static PlayerIdentity Who(int userID, BattleTeam team = Swat) { return {.UserID = userID, .Team = team}; }
  // Gives the user ids from the first place down and checks on the way that the positions count 1,
  // 2, 3 without gaps or shared places.
  static std::vector<int> Ranking(const ScoreTeam& team) {
    std::vector<int> users;
    for (const auto& entry : team.Players()) {
      users.push_back(entry->UserID());
      EXPECT_EQ(entry->Position(), std::ssize(users));
    }
    return users;
  }
  GameScore::Frag Frag(int killer, int victim, int assistant = -1, FragKill::Blow blow = {}) const {
    const auto frag = std::make_shared<FragKill>(Who(killer), Who(victim), blow, FragType::None, _me);
    frag->SetAssistant(Who(assistant));
    return frag;
  }
  void Hear(std::string what) { _heard.push_back(std::move(what)); }
  std::vector<std::string> Heard() { return std::exchange(_heard, {}); }

  // Must stay above _score, whose initialiser uses it: members are initialised in the order of
  // their declaration.
  const int _me = LocalUser::UserID();
  test::BattleClock _clock;
  GameScore _score{GameModeType::TEAM_DEATHMATCH, _me, Swat};
  std::vector<std::string> _heard;
};

TEST_F(GameScoreTest, RanksByPointsAndKeepsTheOrderOfEquals) {
  for (const auto& [user, points] : {std::pair{11, 10}, {12, 30}, {_me, 10}}) {
    _score.AddPlayer(Who(user));
    // Users 11 and _me tie at 10 points, and 11 stays ahead as the one added first. The ratio is 7
    // / 2 = 3.5 for user 12 and plain 7 for user 11, whose zero deaths must not divide.
    _score.UpdatePlayerGameScore(user, {.Kills = 7, .Deaths = user == 12 ? 2 : 0, .Points = points, .Assists = 4});
  }
  EXPECT_THAT(Ranking(_score.GetTeam(Swat)), ElementsAre(12, 11, _me));
  EXPECT_EQ(_score.GetLocalPlayerPlaceInTeam(Swat), 3);
  EXPECT_EQ(_score.GetLocalPlayerPlaceInTeam(Terror), -1);
  EXPECT_EQ(_score.GetPlayer(11)->KD(), 7);
  EXPECT_EQ(_score.GetPlayer(12)->KD(), 3.5f);
  EXPECT_EQ(_score.AddPlayer(Who(11)), nullptr);

  _score.UpdatePlayerGameScore(_me, {.Points = 55, .Assists = 4});
  // The same result sent twice must not shift the previous value: it stays at 10, from before the
  // 55.
  _score.UpdatePlayerGameScore(_me, {.Points = 55, .Assists = 4});
  EXPECT_EQ(_score.GetPlayer(_me)->PrevPointValue(), 10);

  _score.GetPlayer(11)->SetNemesis(true);
  _score.GetPlayer(12)->SetVictim(true);
  _score.ResetPlayersScores();
  EXPECT_FALSE(_score.GetPlayer(11)->Nemesis() || _score.GetPlayer(12)->Victim());
  // With the points back at 0 there is nothing to sort by, so the order from before the reset
  // remains: 55, 30, 10.
  EXPECT_THAT(Ranking(_score.GetTeam(Swat)), ElementsAre(_me, 12, 11));
  EXPECT_EQ(_score.GetPlayer(12)->Kills() + _score.GetPlayer(12)->Points(), 0);
  EXPECT_EQ(_score.GetPlayer(12)->Assists(), 4);
}

TEST_F(GameScoreTest, ASpawnInTheOtherTeamMovesThePlayersLine) {
  _score.OnRemovePlayerEvent.Add(this, "test",
                                 [this](int, const auto&, bool moves) { Hear(moves ? "moves" : "goes"); });
  const auto line = _score.AddPlayer({.UserID = 5, .Name = "Bob", .ClanTag = "ABC", .Team = Swat});
  EXPECT_EQ(line->UserName(), "[ABC] Bob");
  EXPECT_TRUE(line->IsDead());
  _score.OnPlayerSpawned(Who(5, Terror));
  EXPECT_THAT(Heard(), ElementsAre("moves"));
  EXPECT_EQ(_score.GetTeam(Terror).GetPlayer(5), line);
  EXPECT_FALSE(line->IsDead());
  EXPECT_THAT(_score.GetTeam(Swat).Players(), IsEmpty());

  // The refusal must not cost the player his line: he is still in the score afterwards.
  EXPECT_THROW(_score.UpdatePlayerTeam(5, None), engine::OutOfRange);
  EXPECT_TRUE(_score.ContainsPlayer(5));
  _score.OnPlayerHasLeftTheBattle(5);
  EXPECT_THAT(BattleChat::Instance().Messages().back().message, testing::EndsWith("[ABC] Bob has fled out the battle"));
  EXPECT_THAT(BattleChat::Instance().Messages().front().message, testing::HasSubstr("Red Squad"));
}

TEST_F(GameScoreTest, AllAgainstAllIsOneTeamWhateverThePlayersAreTold) {
  GameScore score(GameModeType::DEATHMATCH, _me, Terror);
  score.AddPlayer(Who(_me, Terror));
  score.AddPlayer(Who(5, Swat));
  score.AddPlayer(Who(6, None));
  score.OnPlayerSpawned(Who(5, Terror));
  score.OnPlayerHasLeftTheBattle(6);
  EXPECT_THAT(Ranking(*score.Teams().at(0)), ElementsAre(_me, 5));
  EXPECT_EQ(score.GetLocalPlayerPlaceInTeam(Swat), 1);
  EXPECT_THROW(score.GetTeamModeWinnerTeam(), engine::InvalidOperation);
  EXPECT_THROW(GameScore(GameModeType::BOMB_NEW, _me, Swat), engine::InvalidOperation);
}

TEST_F(GameScoreTest, OnlyTheBombModeSwapsItsPoints) {
  GameScore bomb(GameModeType::BOMB, _me, Swat);
  EXPECT_EQ(bomb.GetTeamModeWinnerTeam(), None);
  for (GameScore* score : {&_score, &bomb}) {
    score->SetTeamPoints(Swat, 3);
    score->SetTeamPoints(Terror, 5);
    // In the bomb mode 3:5 turns into 5:3 and Swat leads; the team match answers false and stays
    // at 3:5.
    EXPECT_EQ(score->SwapTeamPoints(), score == &bomb);
    EXPECT_EQ(score->GetTeamModeWinnerTeam(), score == &bomb ? Swat : Terror);
  }
}

TEST_F(GameScoreTest, TheServersResultsDecideWhoStaysAndWhere) {
  for (const int user : {1, 2, 3}) {
    _score.AddPlayer(Who(user));
  }
  _score.ApplyServerBattleResultsData();
  EXPECT_THAT(Ranking(_score.GetTeam(Swat)), ElementsAre(1, 2, 3));
  const auto apply = [this](std::initializer_list<std::pair<int, float>> results) {
    for (const auto& [user, points] : results) {
      PlayerBattleResultsData result;
      result.UserID = user;
      result.Point = points;
      _score.AddPlayerBattleResultsData(result);
    }
    _score.ApplyServerBattleResultsData();
  };
  // User 2 is absent from the results and is dropped. The second entry for user 1 replaces his 500
  // with 20, and 99.9 is cut to 99, so 3 leads 1.
  apply({{1, 500}, {3, 99.9f}, {1, 20}});
  EXPECT_THAT(Ranking(_score.GetTeam(Swat)), ElementsAre(3, 1));
  EXPECT_EQ(_score.GetPlayer(3)->Points(), 99);
  // Results of the earlier call are kept: user 1 isn't named here, yet he stays with his 20.
  apply({{3, 20}});
  EXPECT_THAT(Ranking(_score.GetTeam(Swat)), ElementsAre(1, 3)) << "with equal points as the server lists them";
}

TEST_F(GameScoreTest, OwnKillsStayLongerInTheFeed) {
  _clock.Set(100'000);
  _score.AddFrag(Frag(_me, 21));
  _score.AddFrag(Frag(7, 22));
  _score.AddFrag(Frag(7, 23));
  Heard();
  // The others' entries are gone after 11,999 ms, while the own kill goes at exactly 12,000.
  // Removal runs from the newest to the oldest, hence 23 before 22.
  _clock.Set(111'999);
  EXPECT_EQ(_score.Frags().size(), 1u);
  EXPECT_THAT(Heard(), ElementsAre("delete 23", "delete 22"));
  _clock.Set(112'000);
  EXPECT_THAT(_score.Frags(), IsEmpty());

  _clock.Set(0x7FFFFFFF);
  _score.AddFrag(Frag(7, 24));
  // The clock begins again at 0 after 0x7FFFFFFF, so the entry is 5,001 ms old here and 11,001 ms
  // at the next step. A plain subtraction would give a negative age.
  _clock.Set(5'000);
  EXPECT_EQ(_score.Frags().size(), 1u);
  _clock.Set(11'000);
  EXPECT_THAT(_score.Frags(), IsEmpty());
}

TEST_F(GameScoreTest, AFullFeedDropsWhatWouldLeaveFirst) {
  _clock.Set(100'000);
  for (const auto& frag : {Frag(_me, 21), Frag(7, 22), Frag(7, 23), Frag(7, 24)}) {
    _score.AddFrag(frag);
  }
  Heard();
  // An assistant takes a second line, so this kill needs two of the four places. The own kill is
  // the oldest but has the longest to stay, so 22 and 23 go instead.
  _score.AddFrag(Frag(7, 25, 8));
  EXPECT_THAT(Heard(), ElementsAre("delete 22", "delete 23", "add 2"));
  EXPECT_EQ(_score.Frags()[2]->FType(), FragType::None);
  EXPECT_EQ(_score.Frags()[2]->AssistantID(), -1);
  EXPECT_EQ(_score.Frags()[3]->AssistantID(), 8);
}

TEST_F(GameScoreTest, EachKindOfFragTellsAndCountsOnce) {
  _score.AddPlayer(Who(_me));
  const FragKill::Blow bomb{KillerType::BattleUnit, static_cast<std::uint8_t>(BattleUnitType::BombInBombGameMode)};
  // Killing oneself raises neither "died" nor "killed", and an assistant then gets no line. The
  // bomb's kills add nothing to the feed but raise "died", for victim 8 too.
  const std::pair<GameScore::Frag, std::vector<std::string>> cases[] = {
      {Frag(7, _me), {"died", "add 1"}}, {Frag(7, _me, 8), {"died", "add 2"}}, {Frag(_me, 7, 8), {"killed", "add 2"}},
      {Frag(8, 7, _me), {"add 2"}},      {Frag(_me, _me), {"add 1"}},          {Frag(7, 7, 8), {"add 1"}},
      {Frag(7, 8, -1, bomb), {"died"}},  {Frag(7, _me, -1, bomb), {"died"}}};
  for (const auto& [frag, expected] : cases) {
    _clock.Set(_clock.Now + 20'000);
    _score.ClearFrags();
    Heard();
    _score.AddFrag(frag);
    EXPECT_EQ(Heard(), expected) << frag->ToText();
  }
  // User 7 kills the local player three times, but the bomb's kill isn't counted. User 8 stays at
  // 0, as an assist is no kill.
  EXPECT_EQ(_score.PersonalScores().GetScore(7).OpponentFragsCount, 2);
  EXPECT_EQ(_score.PersonalScores().GetScore(7).LocalPlayerFragsCount, 1);
  EXPECT_EQ(_score.PersonalScores().GetScore(8).OpponentFragsCount, 0);
}

}  // namespace
