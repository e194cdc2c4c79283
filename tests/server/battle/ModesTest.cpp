/*
 * Plays the game modes through two clients, Ann and Bob, and checks what they are told of rungs,
 * points, bomb phases, rounds and scores. The first fixture brings a match into its first round
 * and turns the mode's updates into short lists of codes. Taking a message also removes it, so
 * what a check sees depends on what was taken or forgotten before it. The second fixture fills a
 * match with sixteen fighters, sends seeded random requests in their names and keeps its own tally
 * of what Ann hears. In the end that tally must agree with the server's results, accounts and team
 * scores.
 */
#include <random>

#include "battle/units/BattleUnitShotData.h"
#include "battle/weapons/BattleGrenadeUnitThrowingData.h"
#include "server/battle/Match.h"
#include "tests/server/battle/BattleTest.h"

namespace test::battle {
namespace {

using testing::ElementsAre;
using enum GameModeType;

constexpr auto KNIFE = WeaponType::ONE_HANDED_COLD_ARMS;
const Vec3 BOMB_SITE(-21, 0, -23);
const Vec3 CONTROL_POINT(-2, 0, -17);

// What the bomb's updates tell.
enum BombNews {
  // These are the numbers in the messages, so the gaps must stay. Counting on from PLANTING makes
  // PLANTING_STOPPED 7, PLANTED 8 and DEFUSING 9, and EXPLODED is 12, which News uses as its upper
  // bound.
  TAKEN = 1,
  DROPPED,
  PHASE = 4,
  PLANTING = 6,
  PLANTING_STOPPED,
  PLANTED,
  DEFUSING,
  DEFUSED = 11,
  EXPLODED
};

class ModesTest : public BattleTest {
 protected:
  // Decodes the newest score message and takes it away, so a second call needs another score
  // change in between.
  std::map<std::uint8_t, int> TeamScores() {
    return DataContract::TeamScoresDataContract(Ann.TakeLast<UpdateScoreEvent>().TeamScores).Scores;
  }

  // Past the warm-up and the choosing, both alive.
  void FirstRound(GameModeType mode) {
    // Ann plays on team 1 and Bob on team 2, which the score checks rely on. In BOMB he bears the
    // bomb and she defends.
    Gather({.Mode = mode});
    Pass(21'000);
    Revive(Ann, {0, 0, -25});
    Revive(Bob, {5, 0, -25});
  }
  // Sends the wish under key 2 beside an empty table under key 1, then waits for the server. A
  // refusal comes back as a mode update too, with its reason under key 36.
  void Ask(Guest& guest, BombNews wish) {
    guest.Link.SendRequest(EventCode::PlayerUpdateGameMode,
                           {{TarskParameterKeys::GameModeData, Table{{Byte(2), Byte(wish)}, {Byte(1), Table()}}}});
    Settle();
  }
  // Since the last time, without those of zones and refusals.
  std::vector<int> News() {
    std::vector<int> news;
    for (const ModeUpdate& update : Ann.Take<ModeUpdate>()) {
      // Key 36 marks a refusal, and codes above 12 are not the bomb's. What is skipped here has
      // been taken all the same, so later checks won't find it.
      if (const int one = update.Data.Get<std::uint8_t>(Byte(2)); one <= EXPLODED && !update.Data.Has(Byte(36))) {
        news.push_back(one);
      }
    }
    return news;
  }
  // Leaves a planted bomb, Bob alive beside it and no news waiting. A failed ASSERT in here ends
  // just this helper, and the calling test goes on.
  void Plant() {
    FirstRound(BOMB);
    Pass(2000);
    Move(Bob, BOMB_SITE);
    Ask(Bob, PLANTING);
    Pass(3000);
    ASSERT_THAT(News(), ElementsAre(PHASE, PHASE, PHASE, TAKEN, PLANTING, PLANTED, PHASE));
  }
};

TEST_F(ModesTest, KnivesLeaveNothingButBlades) {
  // With a limit of 1 the one knife kill below already ends the battle, which state 2 tells.
  Meet({.Mode = DEATHMATCH_KNIVES, .Limit = 1});
  Shoot(Ann, At(Bob));
  Ann.Link.SendLaunchGrenadeBattleUnit(0);
  Settle();
  EXPECT_FALSE(Bob.Has<ShotEvent>());
  EXPECT_FALSE(Ann.TakeLast<LaunchGrenadeBattleUnitResponse>().IsSuccessful);
  Kill(Ann, Bob, KNIFE);
  EXPECT_EQ(Bob.TakeLast<GameStateEvent>().GameState, 2);
}

TEST_F(ModesTest, GunGameClimbsByKillsFallsByBladesAndEndsAtTheTop) {
  // The wildcard comes first, so that 71 can then get a number of its own.
  Server.Set("gun game/*/kills=1");
  Server.Set("gun game/71/kills=2");
  Meet({.Mode = GUN_GAME});
  // Bob hears of Ann's weapons as well as his own, so this is the last one he was told of, whoever
  // got it.
  const auto handed = [this] { return *Bob.TakeLast<PickWeaponEvent>().WpnData; };
  Kill(Ann, Bob, WeaponType::HAND_GUN);
  EXPECT_EQ(handed().Get<int>(TarskWeaponKeys::WeaponID), 32);
  Revive(Bob, {1, 0, -25});
  // The slot in hand decides: a knife kill with slot 2 selected costs Ann a rung but lifts Bob by
  // none, while the same kill with slot 1 selected lifts him.
  Bob.Link.SendSwitchWeapon(2, Now());
  Kill(Bob, Ann, KNIFE);
  EXPECT_FALSE(Bob.Has<PickWeaponEvent>()) << "a blade doesn't help him up, and the dead are given nothing";
  Revive(Ann, {0, 0, -25});
  // She had climbed to 32 and the blade took her back to 31, but that is told when she lives
  // again.
  EXPECT_EQ(handed().Get<int>(TarskWeaponKeys::WeaponID), 31) << "hers";
  Bob.Link.SendSwitchWeapon(1, Now());
  Kill(Bob, Ann, KNIFE);
  EXPECT_EQ(handed().Get<int>(TarskWeaponKeys::WeaponID), 32) << "but with the gun in hand it does";
  Revive(Ann, {0, 0, -25});

  auto type = WeaponType::HAND_GUN;
  int kills = 1;
  // Ann kills with whatever she was handed last. Where a rung needs a second kill no weapon is
  // handed out, so the type stays as it was. The count begins at 1 for the kill in the loop's head
  // and thus equals her kills in this climb; 20 stops a game that wouldn't end.
  for (Kill(Ann, Bob, type); !Bob.Has<GameStateEvent>() && kills < 20; ++kills) {
    if (Bob.Has<PickWeaponEvent>()) {
      type = static_cast<WeaponType>(handed().Get<int>(TarskWeaponKeys::WeaponTypeID));
    }
    Revive(Bob, {1, 0, -25});
    Kill(Ann, Bob, type);
  }
  EXPECT_EQ(kills, 12);
}

TEST_F(ModesTest, WhoComesIntoAGunGameHearsOfTheRungsOfTheDeadWhenTheyLive) {
  Server.Set("gun game/*/kills=1");
  Meet({.Mode = GUN_GAME});
  Kill(Ann, Bob, WeaponType::HAND_GUN);
  Revive(Bob, {1, 0, -25});
  Kill(Bob, Ann, WeaponType::HAND_GUN);
  Guest& cy = Connect("Cy");
  Join(cy);
  Load(cy);
  // Ann is dead with her rung at 32 when Cy comes, so the single message is about Bob.
  EXPECT_EQ(cy.Take<PickWeaponEvent>().size(), 1) << "that of the living";
  // Messages Bob got earlier would otherwise fail the last check.
  Bob.Forget();
  Revive(Ann, {0, 0, -25});
  EXPECT_EQ(cy.TakeLast<PickWeaponEvent>().WpnData->Get<int>(TarskWeaponKeys::WeaponID), 32);
  EXPECT_FALSE(Bob.Has<PickWeaponEvent>()) << "who knows it would count her kills anew";
}

TEST_F(ModesTest, AControlPointIsTakenUndisturbedAndThenBringsPoints) {
  Meet({.Mode = CONTROL_POINTS, .Limit = 100});
  // Unpacks the newest update. As the checks show, key 4 is 0 for nobody's, 1 for being taken and
  // 2 for held, key 5 is the team and key 3 the percentage.
  const auto point = [this] {
    const Table data = Ann.TakeLast<ModeUpdate>().Data.Get<Table>(Byte(1));
    return std::tuple(data.Get<int>(Byte(4)), data.Get<std::int16_t>(Byte(5)), data.Get<std::uint8_t>(Byte(3)));
  };
  Move(Ann, CONTROL_POINT);
  // One player needs about six seconds for the whole point, so three make 49 or 50 percent.
  Pass(3000);
  EXPECT_THAT(point(), testing::FieldsAre(1, 1, testing::AllOf(testing::Ge(49), testing::Le(50))));
  // With both sides on the point nothing moves, and ten seconds bring no update. The half is kept
  // meanwhile: after Bob goes, 3 s and 3.5 s together are more than six, hence 100.
  Move(Bob, CONTROL_POINT);
  Pass(10'000);
  EXPECT_FALSE(Ann.Has<ModeUpdate>());
  Move(Bob, {5, 0, -25});
  Pass(3500);
  EXPECT_THAT(point(), testing::FieldsAre(2, 1, 100));
  const int held = TeamScores().at(1);
  Pass(10'000);
  // Ten seconds of holding at three points a second.
  EXPECT_EQ(TeamScores().at(1), held + 30);

  Move(Ann, {0, 0, -25});
  Move(Bob, CONTROL_POINT);
  // This is long enough for Bob to undo Ann's hold, yet the point doesn't become his in the same
  // stroke.
  Pass(6250);
  Move(Bob, {5, 0, -25});
  Pass(1000);
  EXPECT_THAT(point(), testing::FieldsAre(0, 0, 0)) << "first it is nobody's";
  Guest& cay = Connect("Cay");  // on Ann's side
  Join(cay);
  Load(cay);
  Revive(cay, CONTROL_POINT);
  Move(Ann, CONTROL_POINT);
  Pass(1500);
  EXPECT_THAT(point(), testing::FieldsAre(1, 1, testing::AllOf(testing::Ge(49), testing::Le(50))))
      << "two take it in half the time";
  // About 1.5 s go into the second half of the taking. The other 28.5 s at three points a second
  // make some 85, which with the 30 from before passes the limit of 100.
  Pass(30'000);
  EXPECT_EQ(Ann.TakeLast<GameStateEvent>().GameState, 2);
}

TEST_F(ModesTest, NoRoundBeginsWithWhatTheLastOneLeft) {
  using enum RewardType;
  Server.Set("killstreaks/*/cost=0");
  Gather({.Mode = BOMB});
  // Plays one round's worth: both revive, Ann uses her killstreak, Bob steps back to 15 and dies
  // by a headshot. Returns her rewards, which tell what the server still remembers of earlier
  // kills.
  const auto play = [this] {
    Revive(Ann, {0, 0, -25});
    Revive(Bob, {5, 0, -25});
    Ann.Link.SendLaunchKillstreak(0);
    Ann.Link.SendActivateKillstreak(0, {}, {});
    Settle();
    EXPECT_TRUE(Ann.TakeLast<ActivateKillstreakResponse>().IsSuccessful);
    Pass(2000);
    Move(Bob, {15, 0, -25});
    // The enumerator Kill, brought in by the using enum above, hides the fixture's method of that
    // name, so both must be written with their scope.
    return RewardsOf(BattleTest::Kill(Ann, Bob, WeaponType::MACHINE_GUN, PlayerHitZone::HEAD).KillType);
  };
  EXPECT_THAT(play(), ElementsAre(RewardType::Kill, KillCabine, KillFirstBlood));
  Ann.Link.SendLaunchGrenadeBattleUnit(0);
  // With the 2 seconds inside play this makes the 21 that FirstRound passes too. The grenade is
  // thus launched in the warm-up and thrown after it.
  Pass(19'000);
  EXPECT_TRUE(Ann.TakeLast<LaunchGrenadeBattleUnitResponse>().IsSuccessful);
  BattleGrenadeUnitThrowingData flight;
  flight.SetMoveTrajectory({{{0, 1, -25}, Now()}, {{5, 1, -25}, Now() + 500}});
  Ann.Link.SendThrowGrenadeBattleUnit(10, 0, flight);
  Settle();
  EXPECT_FALSE(Bob.Has<BattleUnitAddedEvent>()) << "the grenade in her hand ended with the warm-up";
  // Called to throw away the news so far, so that a TAKEN found later belongs to the new round.
  News();
  EXPECT_THAT(play(), ElementsAre(RewardType::Kill, KillCabine, KillFirstBlood)) << "the warm-up doesn't count";
  EXPECT_THAT(News(), testing::Contains(TAKEN));
  Pass(100);
  Pass(11'000);
  News();
  // First blood is given once in the battle and not in each round, so it is missing here. A reward
  // for a second kill in one life would show up in this list as well.
  EXPECT_THAT(play(), ElementsAre(RewardType::Kill, KillCabine)) << "she has a new life, though she didn't die";
  EXPECT_THAT(News(), testing::Contains(TAKEN)) << "the bomb doesn't lie where it fell";
}

TEST_F(ModesTest, TheBombIsPlantedOnlyAtASiteAndFallsWithItsBearer) {
  FirstRound(BOMB);
  Pass(2000);
  News();
  Ask(Bob, PLANTING);
  // Away from a site the wish is refused with -4. Taking the refusal here also keeps it out of the
  // next News.
  EXPECT_EQ(Bob.TakeLast<ModeUpdate>().Data.Get<std::int16_t>(Byte(36)), -4);
  Move(Bob, BOMB_SITE);
  Ask(Bob, PLANTING);
  // Two seconds are too short for planting, which Plant gives three. The two after he has left
  // show that it doesn't finish without him.
  Pass(2000);
  Move(Bob, {5, 0, -25});
  Pass(2000);
  EXPECT_THAT(News(), ElementsAre(PLANTING, PLANTING_STOPPED));
  Kill(Ann, Bob);
  EXPECT_TRUE(Spawn(Bob).ErrorData) << "one life in a round";
  Pass(100);
  // Bob was alone on his side, so his death drops the bomb and ends the round at once.
  EXPECT_THAT(News(), ElementsAre(DROPPED, PHASE));
  EXPECT_EQ(TeamScores().at(1), 1);
}

TEST_F(ModesTest, NoKillstreakIsSpentOnARoundThatIsWon) {
  Server.Set("killstreaks/*/cost=0");
  // Two different killstreaks, both free, so neither the price nor an earlier use can be why the
  // second is refused.
  Server.Equip({.Killstreaks = {1, 5}});
  FirstRound(BOMB);
  Ann.Link.SendLaunchKillstreak(0);
  Settle();
  EXPECT_TRUE(Ann.TakeLast<LaunchKillstreakResponse>().IsSuccessful);
  Kill(Ann, Bob);
  Pass(100);
  Ann.Link.SendLaunchKillstreak(1);
  Settle();
  EXPECT_FALSE(Ann.TakeLast<LaunchKillstreakResponse>().IsSuccessful);
}

TEST_F(ModesTest, NobodyIsHurtWhileTheResultOfAHalfCoversTheControls) {
  // Four rounds put the half after the second. Rounds of six seconds run out by themselves in the
  // two passes of 6000 below.
  Server.Set("battle rules/rounds=4");
  Server.Set("battle rules/round=6");
  FirstRound(BOMB);
  Pass(6000);
  Kill(Ann, Bob);  // the end of any other round leaves them their weapons
  Pass(11'000);
  Revive(Ann, {0, 0, -25});
  Revive(Bob, {5, 0, -25});
  Pass(6000);
  // Drops the kill made after the first round, which Ann has heard of and which would fail the
  // last check.
  Ann.Forget();
  Shoot(Ann, At(Bob), WeaponType::MACHINE_GUN, 20);
  EXPECT_TRUE(Bob.Has<ShotEvent>());
  EXPECT_FALSE(Ann.Has<KillPlayerEvent>());
}

TEST_F(ModesTest, APlantedBombOutlivesItsTeamUntilItIsDefused) {
  Plant();
  Move(Ann, BOMB_SITE);
  // Once the bomb is planted the death of its whole team doesn't end the round: the news below has
  // no PHASE before DEFUSED. Ann's side gets its one point for the defusing.
  Kill(Ann, Bob);
  Pass(1000);
  Ask(Ann, DEFUSING);
  Pass(5000);
  EXPECT_THAT(News(), ElementsAre(DEFUSING, DEFUSED, PHASE));
  EXPECT_EQ(TeamScores().at(1), 1);
}

TEST_F(ModesTest, OrExplodesAndKillsWhoIsNear) {
  Plant();
  // Far from the site, so that Bob, who still stands where he planted, is the one who dies.
  Move(Ann, {20, 0, 20});
  Pass(35'000);
  EXPECT_THAT(News(), ElementsAre(EXPLODED, PHASE));
  EXPECT_EQ(Ann.TakeLast<KillPlayerEvent>().TargetID, Bob.Actor);
  EXPECT_EQ(TeamScores().at(2), 1);
}

TEST_F(ModesTest, PickWeaponLaysOutEachRoundChangesSidesAndEndsWhenItIsWon) {
  FirstRound(PICK_WEAPON);
  EXPECT_EQ(Ann.TakeLast<PickWeaponModeWarmupEvent>().PlacedWeaponsData.Count(), 20);
  // Ann wins all four rounds. She does so as Swat in the first three and, after the change of
  // sides, as Terror in the fourth.
  for (int round = 1; round <= 4; ++round) {
    const Parameters weapons = Ann.TakeLast<PickWeaponModeRoundEvent>().PlacedWeaponsData;
    ASSERT_EQ(weapons.Count(), 20);
    // The first weapon of the list will do. Its place is under key 6, and Ann goes there before
    // she picks it up by its id.
    const auto& [id, drop] = *weapons.begin();
    Move(Ann, drop.Get<Parameters>().Get<DataContract::DirectionData>(6).Origin);
    Ann.Link.SendPickDroppedWeapon(id);
    Settle();
    const Parameters weapon = *Ann.TakeLast<PickDroppedWeaponResponse>().PickedWeaponData;
    Kill(Ann, Bob, static_cast<WeaponType>(weapon.Get<int>(TarskWeaponKeys::WeaponTypeID)), PlayerHitZone::HEAD);
    Pass(100);
    EXPECT_EQ(Ann.TakeLast<EndRoundEvent>().RoundWinnerTeam, round <= 3 ? BattleTeam::Swat : BattleTeam::Terror);
    // The change of sides after round 3 takes longer than the usual pause.
    Pass(round == 3 ? 17'000 : 11'000);
    // The bool counts as a number here: one swap after round 3 and none after the others.
    EXPECT_EQ(Ann.Take<TeamSwappingEvent>().size(), round == 3);
    if (round < 4) {
      Revive(Ann, {0, 0, -25});
      Revive(Bob, {5, 0, -25});
    }
  }
  // The wins moved along with the players: all four stand under team 2, where Ann is now.
  EXPECT_EQ(DataContract::TeamScoresDataContract(Ann.TakeLast<GameStateEvent>().TeamScores).Scores.at(2), 4);
  EXPECT_EQ(Account(Ann, "statistics")["w"], 1);
}

// ---- whole battles of sixteen who do whatever comes to their minds

class BrawlTest : public BattleTest, public testing::WithParamInterface<GameModeType> {
 protected:
  // Someone to act for. A bot has no connection, so Client is its owner's, and Bot holds its
  // number; for a player Bot is empty.
  struct Actor {
    Guest* Client;
    int Number;
    BattleListener::Bot Bot;
  };

  // Gives 0 to count - 1. The count must be above zero, as the remainder by zero is undefined.
  int Roll(int count) { return static_cast<int>(_dice() % count); }
  Vec3 Somewhere() {
    const Vec3 places[] = {BOMB_SITE, CONTROL_POINT, {0, 1, 0}, {-9, 0, -31}, {3, 0, 31}};
    return places[Roll(5)];
  }
  std::vector<Actor> Actors() {
    const auto held = Server.Hold();
    std::vector<Actor> actors;
    for (const auto& [number, fighter] : _match->Fighters()) {
      // The search must succeed, so whoever owns a fighter has to be in _players.
      Guest* client = *std::ranges::find(_players, fighter.Owner, &Guest::Actor);
      actors.push_back({client, number, fighter.IsBot() ? BattleListener::Bot(number) : std::nullopt});
    }
    return actors;
  }
  // Mostly what he has, so that the battle goes on.
  std::pair<std::uint8_t, int> WeaponOf(const Actor& actor) {
    const auto held = Server.Hold();
    const auto& weapons = _match->Find(actor.Number)->Carried.Weapons;
    // The product is 0 at least half the time, which favours the first weapon: with four of them
    // it is chosen in 5 of 8 cases. The list must not be empty.
    const server::Weapon& weapon = std::next(weapons.begin(), Roll(2) * Roll(static_cast<int>(weapons.size())))->second;
    return {Byte(weapon.Type), weapon.Id};
  }
  // Picks a value that is likely to be of the wrong type or out of range: extremes, not-a-number,
  // a byte that isn't UTF-8, empty containers. Flight is declared further down, which a method's
  // body may use.
  engine::Value Anything() {
    const float noNumber = std::numeric_limits<float>::quiet_NaN();
    const engine::Value values[] = {{},
                                    Byte(Roll(20)),
                                    Byte(Roll(256)),
                                    std::int16_t{-1},
                                    INT_MIN,
                                    INT_MAX,
                                    noNumber,
                                    true,
                                    "\xFF",
                                    Vec3(noNumber, 1e30f, 0),
                                    Table(),
                                    Parameters(),
                                    std::vector<ShotTarget>(2),
                                    Flight()};
    return values[Roll(std::size(values))];
  }

  using Flight = std::vector<DataContract::TrajectoryPointData>;
  using Deed = std::pair<OperationCode, Parameters>;

  // Builds all 21 requests and picks one, so repeating an entry is how it gets more weight: three
  // shots make 1 in 7, two spawns 2 in 21.
  Deed DeedOf(const Actor& actor, int target) {
    using enum OperationCode;
    const auto [type, weapon] = WeaponOf(actor);
    // Adds the bot's number when a bot acts. Its key differs from operation to operation, so each
    // entry names it.
    const auto by = [&actor](int key, Parameters parameters) {
      parameters.SetIfGiven(key, actor.Bot);
      return parameters;
    };
    using UnitKey = BattleUnitParametrKeys;
    const std::uint8_t slot = Roll(3);
    // One of the last four units. The subtraction wraps in the byte, so 1 - 3 becomes 254, a unit
    // that may well not exist.
    const std::uint8_t unit = _lastUnit - Roll(4);
    const Flight flight{{Somewhere(), Now()}};
    const BattleUnitShotTarget hit(target, Roll(4) == 0 ? ShotTargetType::BATTLE_UNIT : ShotTargetType::PLAYER, 0);
    const Parameters shot = by(24, {{11, Somewhere()},
                                    {27, Now()},
                                    {12, 0},
                                    {91, type},
                                    {86, std::vector{ShotTarget(target, hit.TargetType, 32)}}});
    // Codes 5 to 10, which include PLANTING and DEFUSING. The actor is named in the table itself,
    // for players as for bots.
    Table wish{{TarskParameterKeys::GameModeData, Table{{Byte(2), Byte(5 + Roll(6))}, {Byte(1), Table()}}},
               {TarskParameterKeys::ActorID, actor.Number}};
    const Deed deeds[] = {
        {Spawn, by(254, {{98, Byte(1)}})},
        {Spawn, by(254, {{98, Byte(1)}})},
        {Shot, shot},
        {Shot, shot},
        {Shot, shot},
        {Move, by(24, {{11, Somewhere()}, {12, 0}, {27, Now()}})},
        {SwitchWeapon, by(1, {{NetworkWeaponKey::WeaponSlotIndex, slot}})},
        {ReloadWeapon, by(0, {{1, weapon}})},
        {DropWeapon, by(0, {{1, DataContract::DirectionData{Somewhere()}}, {2, slot}})},
        {PickDroppedWeapon, by(0, {{1, Byte(Roll(256))}})},
        {ActivateBooster, by(11, {{TarskBoosterKeys::BoosterId, std::int16_t{1}}})},
        {SpecialShot, by(0, {{1, type}, {3, 0}, {4, flight}, {5, Vec3::Up()}})},
        {LaunchGrenadeBattleUnit, by(0, {{1, Byte(slot % 2)}})},
        {ThrowGrenadeBattleUnit, by(0, {{1, std::int16_t{2}}, {2, Byte(slot % 2)}, {4, Now()}, {6, flight}, {8, 0}})},
        {BattleUnitBlow,
         by(13,
            {{UnitKey::UnitID, unit}, {UnitKey::ShotHitPoint, Somewhere()}, {UnitKey::ShotTarget, std::vector{hit}}})},
        {BattleUnitShot, by(13, {{UnitKey::UnitID, unit},
                                 {UnitKey::ShotWeaponType, type},
                                 {UnitKey::ShotOrigin, Somewhere()},
                                 {UnitKey::ShotHitPoint, Somewhere()},
                                 {UnitKey::ShotHitNormal, Vec3::Up()},
                                 {UnitKey::ShotTarget, hit}})},
        {BattleUnitSelfDestroying, by(0, {{UnitKey::UnitID, unit}})},
        {LaunchKillstreak, by(14, {{NetworkKillstrikeKey::Index, slot}})},
        {ActivateKillstreak, by(14, {{NetworkKillstrikeKey::Index, slot}})},
        {FinishKillstreak, by(14, {{NetworkKillstrikeKey::KillstreakType, Byte(Roll(10))}})},
        {RaiseEvent, {{ParameterKey::Code, Byte(EventCode::PlayerUpdateGameMode)}, {ParameterKey::Data, wish}}}};
    return deeds[Roll(std::size(deeds))];
  }
  // One in eight has a wrong value, or is another operation than leaving.
  void Act(const Actor& actor, int target) {
    auto [code, parameters] = DeedOf(actor, target);
    // One in 16 gets a wrong value, and of the other 15 in 16 one in 15 gets another code, which
    // is again 1 in 16. Each deed has at least one parameter, so the roll for its key is valid.
    // Leave is passed over because each step counts on sixteen fighters.
    if (Roll(16) == 0) {
      parameters[std::next(parameters.begin(), Roll(parameters.Count()))->first] = Anything();
    } else if (const auto other = static_cast<OperationCode>(Roll(256));
               Roll(15) == 0 && other != OperationCode::Leave) {
      code = other;
    }
    actor.Client->Link.OperationRequest(code, parameters);
  }
  // What Ann hears.
  void Listen() {
    for (const auto& unit : Ann.Take<BattleUnitAddedEvent>()) {
      _lastUnit = unit.UnitID;
    }
    for (const auto& spawn : Ann.Take<SpawnEvent>()) {
      // A bot's spawn is counted under its own number and not its owner's. A refused one adds 0.
      _spawns[spawn.Data->BotActorNr.value_or(spawn.ActorNr)] += !spawn.Data->ErrorData;
    }
    for (const auto& kill : Ann.Take<KillPlayerEvent>()) {
      // Deaths caused by the mode itself end a life but don't count as a Death in the results, so
      // the two are kept apart.
      ++_ends[*kill.TargetID];
      if (kill.KillerType != KillerType::GameMode) {
        ++_heard[*kill.TargetID].Death;
        Count(kill.ActorNr, kill.KillType);
        // The dead can earn something by the same event, so his rewards are counted too.
        Count(*kill.TargetID, kill.DeadType);
        Count(kill.AssistActorID.value_or(0), kill.AssistType);
      }
    }
    // The end of the warm-up comes with a step of its own, in which nobody is killed.
    if (!Ann.Take<ResetPlayersScoresEvent>().empty()) {
      _heard.clear();
    }
  }
  void Count(int actor, const std::optional<engine::Bytes>& rewards) {
    for (const RewardType reward : RewardsOf(rewards.value_or(engine::Bytes()))) {
      _heard[actor].Kill += reward == RewardType::Kill;
      _heard[actor].KillAssist += reward == RewardType::KillAssist;
    }
  }

  // The seed is the mode, so each mode draws from the same sequence of numbers in each run.
  std::mt19937 _dice{static_cast<unsigned>(GetParam())};
  std::vector<Guest*> _players{&Ann, &Bob};
  std::shared_ptr<server::Match> _match;
  std::uint8_t _lastUnit = 0;
  // Lives begun and ended are counted over the whole battle, warm-up included, whereas _heard
  // starts again after it.
  std::map<int, int> _spawns;
  std::map<int, int> _ends;
  std::map<int, PlayerBattleResultsData> _heard;
};

TEST_P(BrawlTest, EndsAndItsScoresAddUp) {
  const bool hasBots = GetParam() != PICK_WEAPON;
  for (const char* change :
       {"killstreaks/*/cost=1", "battle rules/round=40", "battle rules/rounds=2", "modes/*/minutes=3"}) {
    Server.Set(change);
  }
  // Four guests leave the other places to bots; without bots it takes sixteen guests.
  while (_players.size() < (hasBots ? 4 : 16)) {
    _players.push_back(&Connect("Guest" + std::to_string(_players.size())));
  }
  Server.Equip({.Grenades = {2, 5}, .Killstreaks = {3, 4, 5}});
  Create(Ann, {.Mode = GetParam(), .Places = 16, .Bots = 2});
  std::ranges::for_each(_players.begin() + 1, _players.end(), [this](Guest* guest) { Join(*guest); });
  std::ranges::for_each(_players, [this](Guest* guest) { Load(*guest); });
  {
    const auto held = Server.Hold();
    // The shared pointer keeps the match, so its fighters can still be read after the end.
    _match = Server.TheRooms().Open(RoomId);
  }
  // Drops the states told on loading, as the loop takes the next one for the end.
  Ann.Take<GameStateEvent>();

  for (int step = 0; step < 100 && !Ann.Has<GameStateEvent>(); ++step) {
    if (step % 7 == 6) {
      // From index 1 on, so never Ann: the tally is made of what she hears, and an absence would
      // leave gaps in it.
      Guest& restless = *_players[1 + Roll(static_cast<int>(_players.size()) - 1)];
      restless.Link.SendLeaveRoom();
      Join(restless);
      Load(restless);
    }
    // Made anew in each step, since someone may have left and come back.
    const std::vector<Actor> actors = Actors();
    ASSERT_EQ(actors.size(), 16);
    for (int i = 0; i < 100; ++i) {
      Act(actors[Roll(16)], actors[Roll(16)].Number);
    }
    Settle();
    Listen();
    Pass(2000);
    Listen();
  }

  const auto end = Ann.TakeLast<GameStateEvent>();
  const auto results = DataContract::PlayersScoresDataContract(end.PlayerScores).Scores;
  EXPECT_TRUE(std::ranges::is_sorted(results, std::greater(), [](const auto& one) { return one.second.Point; }));
  const auto held = Server.Hold();
  for (const auto& [actor, fighter] : _match->Fighters()) {
    const PlayerBattleResultsData& result = results.at(fighter.UserId);
    EXPECT_EQ(std::tie(result.Kill, result.Death, result.KillAssist),
              std::tie(_heard[actor].Kill, _heard[actor].Death, _heard[actor].KillAssist));
    // 1 is for who is still alive at the end, 0 for who is dead.
    EXPECT_THAT(_spawns[actor] - _ends[actor], testing::AnyOf(0, 1)) << "each life ends once at most";
  }
  const server::Json totals = Account(Ann, "statistics");
  EXPECT_EQ(totals.value("k", 0), results.at(Ann.Id).Kill);
  EXPECT_EQ(totals.value("w", 0) + totals.value("l", 0), 1);
  for (const Guest* player : _players) {
    EXPECT_EQ(Account(*player, "experience"), results.at(player->Id).Expirience)
        << "what he had before he left is lost";
  }
  // Summed from what was heard and not from the results, which lack what players did before they
  // left.
  int kills = 0;
  for (const auto& [actor, heard] : _heard) {
    kills += heard.Kill;
  }
  if (GetParam() == TEAM_DEATHMATCH) {
    const auto teams = DataContract::TeamScoresDataContract(end.TeamScores).Scores;
    EXPECT_EQ(teams.at(1) + teams.at(2), 40 * kills);
  }
  // Without some kills the sums above could agree by all being zero.
  EXPECT_GT(kills, 5);
}

INSTANTIATE_TEST_SUITE_P(Modes, BrawlTest,
                         testing::Values(DEATHMATCH, TEAM_DEATHMATCH, CONTROL_POINTS, DEATHMATCH_KNIVES, BOMB, GUN_GAME,
                                         PICK_WEAPON),
                         [](const auto& one) { return NameOf(one.param); });

}  // namespace
}  // namespace test::battle
