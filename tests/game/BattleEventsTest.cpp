/*
 * Feeds a running battle with events made by hand and checks what score, rewards, weapons,
 * grenades, zones and bomb make of them. Each test gets its battle from CreateBattle, which also
 * returns the first puppet, and JoinPuppet adds others. A test may then call the battle's managers
 * and its game mode directly, or have the test server spoil a request with Server.Break. Errors
 * that an event is meant to provoke are announced with ExpectComplaint before the call that causes
 * them.
 */
#include "battle/core/InGameConsumableItemsManager.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/core/modes/ControlPointGameMode.h"
#include "battle/core/movement/NetworkTransform.h"
#include "battle/units/BattleUnitsManager.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/catalogue/Supplies.h"
#include "engine/services/DesktopDevice.h"
#include "engine/ui/UI.h"
#include "network/realtime/battle/Keys.h"
#include "network/web/Ajax.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "profile/UserKit.h"
#include "tests/support/BattleGameTest.h"

namespace {

using engine::Table;
using GameLogic::GameMods::Bomb::BombGameMode;
using GameLogic::Reward::RewardType;
using test::Puppet;
using testing::ElementsAre;
using testing::IsEmpty;

// Narrows an enumerator or a number to the byte that events and tables hold. Anything above 255
// would wrap, so a killer's actor number given to KillOf has to stay below 256.
std::uint8_t Byte(auto value) {
  return static_cast<std::uint8_t>(value);
}

// What a real battle makes of things that servers say rarely, or shouldn't say at all.
class BattleEventsTest : public test::BattleGameTest, public engine::EventTarget {
 protected:
  BattleEventsTest() : BattleGameTest({.Changes = {"battle rules/warm-up=60"}}) { Launch(); }

  // The three reward lists tell the roles apart: the killer's comes from the test, the victim's is
  // DeathByKnife and the helper's KillAssist, whatever the weapon. So the rewards that the local
  // user receives show which part he was taken to have played. Who helped is left to the caller,
  // who sets AssistActorID.
  static BattleManager::KillPlayerEvent KillOf(int killer, int victim, std::vector<RewardType> rewards = {}) {
    auto kill = BattleManager::KillPlayerEvent::CreateForTutorial(Byte(killer), 50, 0, victim, KillerType::Weapon,
                                                                  Byte(WeaponType::MACHINE_GUN), 41);
    // The list has to exist before the inserter dereferences it. Without rewards it is present but
    // empty.
    kill.KillType.emplace();
    std::ranges::transform(rewards, std::back_inserter(*kill.KillType), Byte<RewardType>);
    kill.DeadType = {Byte(RewardType::DeathByKnife)};
    kill.AssistType = {Byte(RewardType::KillAssist)};
    return kill;
  }
  // Goes by the user's number, not the actor's, and dereferences the result at once, so the puppet
  // needs a line in the score.
  static const ScorePlayer& Line(const Puppet& puppet) { return *Battle().GameScore()->GetPlayer(puppet.UserID); }
};

// Four kills bring the local user five rewards: he helps in the first, makes the second and the
// fourth, and dies in the third. What ann earns for her kills and bob for his help must not turn
// up in his list.
TEST_F(BattleEventsTest, KillsMarkDominationsAndCreditTheLocalUserOnly) {
  const Puppet& ann = CreateBattle(GameModeType::DEATHMATCH);
  const Puppet& bob = JoinPuppet();
  Spawn();
  Spawn(Puppets[0]);
  Spawn(Puppets[1]);
  const int me = Me().ActorID();
  const auto lastFrag = [] { return Battle().GameScore()->Frags().back(); };

  auto helped = KillOf(ann.Actor, bob.Actor, {RewardType::KillDomination});
  helped.AssistActorID = me;
  Battle().KillPlayer(helped);
  EXPECT_TRUE(lastFrag()->IsAssistantALocalPlayer());
  EXPECT_FALSE(Line(ann).Nemesis());

  // Of the two rewards the domination decides the type of the frag, though the revenge stands
  // first in the list.
  auto dominated = KillOf(me, ann.Actor, {RewardType::KillRevenge, RewardType::KillDomination});
  dominated.AssistActorID = bob.Actor;
  Battle().KillPlayer(dominated);
  EXPECT_EQ(lastFrag()->FType(), FragType::Domination);
  EXPECT_TRUE(Line(ann).Victim());

  // A domination the other way round ends the earlier one: ann is no longer his victim but his
  // nemesis, and her body is marked as well as her line.
  Battle().KillPlayer(KillOf(ann.Actor, me, {RewardType::KillDomination}));
  EXPECT_EQ(std::tuple(Line(ann).Victim(), Line(ann).Nemesis(), Body(ann).IsDominator()),
            std::tuple(false, true, true));
  // The revenge has to clear both marks, the one in the score and the one on the body.
  Battle().KillPlayer(KillOf(me, ann.Actor, {RewardType::KillRevenge}));
  EXPECT_FALSE(Line(ann).Nemesis() || Body(ann).IsDominator());
  EXPECT_THAT(Battle().AllReceivedRewards(),
              ElementsAre(RewardType::KillAssist, RewardType::KillRevenge, RewardType::KillDomination,
                          RewardType::DeathByKnife, RewardType::KillRevenge));
}

// The kill is reported while only the puppets live, and its line is looked at after the local user
// has spawned. The three names must then stand side by side instead of on top of each other.
TEST_F(BattleEventsTest, WhoHelpedBeforeThePlayerLivedStandsBesideTheOthers) {
  const Puppet& ann = CreateBattle(GameModeType::DEATHMATCH);
  const Puppet& bob = JoinPuppet();
  const Puppet& carl = JoinPuppet();
  for (Puppet& puppet : Puppets) {
    Spawn(puppet);
  }
  auto helped = KillOf(ann.Actor, bob.Actor);
  helped.AssistActorID = carl.Actor;
  Battle().KillPlayer(helped);
  Spawn();
  Player.WaitFor("Kill/Helps");
  const auto shown = client::Sight::Matches("Kill/Helps");
  // Matches may include lines that are switched off, so the first active one is taken. The WaitFor
  // above is what lets the result be dereferenced unchecked.
  const auto line = std::ranges::find_if(shown, [](const auto& help) { return help->ActiveInHierarchy(); });
  // Measures each part relative to the same parent, which makes the x values of different parts
  // comparable.
  const auto place = [&](const char* part) {
    return engine::UI::RelativeBounds((*line)->Parent(), (*line)->Parent()->Child(part));
  };
  EXPECT_LT(place("Killer").Highest().x, place("Helps").Lowest().x);
  EXPECT_LT(place("Helps").Highest().x, place("Victim").Lowest().x);
}

TEST_F(BattleEventsTest, AKillerWhoHasLeftStillKills) {
  // The number is copied because the puppet itself is gone after Puppets.clear().
  const int gone = CreateBattle(GameModeType::TEAM_DEATHMATCH).Actor;
  Spawn();
  Spawn(Puppets[0]);
  Puppets.clear();
  // The battle must have noticed that he left, or the kill would still find its killer.
  Player.WaitUntil([] { return Battle().ThirdLookPlayersCount() == 0; }, "he has left");
  EXPECT_THAT(Battle().GameScore()->GetTeam(BattleTeam::Terror).Players(), IsEmpty());
  // The victim dies as usual and is offered the next fight, but without a killer there is neither
  // a frag nor a reward, not even the DeathByKnife that the event carries.
  Battle().KillPlayer(KillOf(gone, Me().ActorID()));
  EXPECT_TRUE(Me().IsDead());
  EXPECT_THAT(Battle().GameScore()->Frags(), IsEmpty());
  EXPECT_THAT(Battle().AllReceivedRewards(), IsEmpty());
  Player.WaitFor("Fight");
}

TEST_F(BattleEventsTest, RowsOfTheScoreThatMakeNoSenseAreSkipped) {
  const Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  ExpectComplaint("The score has no team 0");
  ExpectComplaint("The score has no team 255");
  ExpectComplaint("Can't find player with actorID '77'");
  BattleManager::ScoreData score;
  const Table kills{{TarskGameKeys::Team, std::int16_t{2}}, {TarskGameKeys::ScoreKill, std::int16_t{3}}};
  // The row that makes sense comes last, so its 3 kills show that the loop goes on after an
  // unknown actor and a null table. The team rows below are ordered the same way: 255 first, then
  // 2, which is Terror, with 9 points.
  score.PlayerScores = {{77, kills}, {int{Me().ActorID()}, nullptr}, {enemy.Actor, kills}};
  score.TeamScores = {{Byte(255), kills}, {Byte(2), Table{{TarskGameKeys::ScorePoint, 9}}}};
  Battle().UpdateScore(score, true);
  EXPECT_EQ(Line(enemy).Kills(), 3);
  EXPECT_EQ(Battle().GameScore()->GetTeamPoints(BattleTeam::Terror), 9);
}

TEST_F(BattleEventsTest, ARefusedSwitchLeavesTheWeaponInHand) {
  CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  const auto weapons = Me().WeaponController();
  Player.Tap("Weapon/Glass");
  RunSeconds(1.5f);
  ASSERT_EQ(weapons->CurrentWeaponIndex(), 1);
  ExpectComplaint("SwitchWeaponResponse");
  Allow("[FLWC.HardSwitchWeapon");
  // Spoils one switch request: the first tap on the knife is refused and the second goes through.
  Server.Break("battle/152", {});
  // The index alone isn't enough: the crosshairs and the aim button have to come back with the
  // sidearm, as the knife hides both.
  const auto expectSidearm = [&] {
    EXPECT_EQ(weapons->CurrentWeaponIndex(), 1);
    EXPECT_TRUE(Player.Sees("Crosshairs/Guns"));
    EXPECT_TRUE(Player.Sees("Aim/HudButton"));
  };
  Player.Tap("Knife/Glass");
  RunSeconds(1.5f);
  expectSidearm();
  Player.Tap("Knife/Glass");
  RunSeconds(1.5f);
  EXPECT_TRUE(weapons->CurrentWeapon()->IsColdWeapon());
  EXPECT_FALSE(Player.Sees("Crosshairs/Guns") || Player.Sees("Aim/HudButton"));
  // On a slow link he has drawn it by then, and may be aiming.
  Battle().HardSwitchWeapon(1, {});
  Run(2);
  expectSidearm();
  // A switch that the server forces must also end the aiming, or the zoom would outlive the weapon
  // it belongs to.
  Me().ShotController()->SetZoom(true);
  ASSERT_TRUE(Me().ShotController()->Zoom());
  Battle().HardSwitchWeapon(2, {});
  EXPECT_FALSE(Me().ShotController()->Zoom());
}

TEST_F(BattleEventsTest, GrenadesAreCountedAndBoughtOnePurchaseAtATime) {
  Server.Equip({.Credits = 1000});
  Puppet& enemy = CreateBattle(GameModeType::DEATHMATCH);
  const auto grenade = LocalUser::SelectedKit()->GrenadeSlot().GetEquippedGrenade(1);
  ASSERT_NE(grenade, nullptr);
  GameUI::Battle::InGameConsumableItemsManager& purchaser = *Battle().ConsumableItemsManager();
  // Returns as soon as the question is answered. The request may still be running then, so callers
  // wait for isIdle before they look at the stock.
  const auto buy = [&] {
    purchaser.BuyGrenadeBtnClicked(grenade);
    RunSeconds(0.5f);
    Screenshot("BuyGrenades");
    Player.Tap("Answers/Buy");
  };
  const auto isIdle = [&purchaser] { return !purchaser.IsRequestActive(); };
  const int stock = grenade->Count();
  // Empties only the purse that the client knows of, so the purchase has to stop before any
  // request is sent. Setting it back to 1000 matches what the server gave.
  LocalUser::SetVCur(0);
  buy();
  Player.WaitFor("Popups/txtNotEnoughVCur");
  EXPECT_FALSE(Player.Sees("Popups/btnBuy")) << "a battle has no shop";
  Player.Tap("Popups/btnClose");
  EXPECT_FALSE(purchaser.IsRequestActive());
  LocalUser::SetVCur(1000);
  buy();
  EXPECT_TRUE(purchaser.IsRequestActive());
  Player.WaitUntil(isIdle, "the battle server has the grenades", 3);
  EXPECT_GT(grenade->Count(), stock);

  // This purchase is refused, and the message about it has to be closed before the next one can be
  // tried.
  Server.Break("buy/bgr/", {});
  buy();
  Player.WaitUntil(isIdle, "the refusal has come", 3);
  Player.Tap("Gui/btnOk");

  // After a lost answer all that the player has is loaded anew, also in a battle.
  const int beforeTheLoss = grenade->Count();
  Server.Break("buy/bgr/", {.What = server::Fault::Kind::Lose});
  buy();
  // The request being over isn't enough, since the stock grows only with the profile loaded after
  // it. The purchase itself was made, as the higher count shows.
  Player.WaitUntil([&] { return Ajax::Complete() && isIdle(); }, "he has them");
  EXPECT_GT(grenade->Count(), beforeTheLoss);

  int hits = 0;
  Battle().OnLocalPlayerHitEnemy.Add(this, "", [&hits] { ++hits; });
  Spawn();
  Spawn(enemy);
  LookAt(THERE);
  Player.Tap("ExplosiveGrenade/Supply");
  const BattleUnitsManager& units = *Battle().BattleUnitsManager();
  Player.WaitUntil([&units] { return units.AllBattleUnitsCount() == 1; }, "it flies");
  const auto flying = units.Units().front();
  // The enemy is moved along, half a unit beside the grenade, until it has blown, so the blast
  // hits him wherever it ends.
  Player.WaitUntil(
      [&] {
        enemy.StandAt(flying->CurrentPosition() + engine::Vec3(0.5f, 0, 0));
        return units.AllBattleUnitsCount() == 0;
      },
      "it has blown");
  EXPECT_EQ(hits, 1);
  EXPECT_EQ(purchaser.GetUsedGrenadesCount(grenade), 1);
  // Neither a newly loaded profile nor the enemy's death may change the count of grenades used in
  // this battle.
  PlayerReload::Load([](const auto*) {});
  Player.WaitUntil(Ajax::Complete, "all is loaded");
  Kill(enemy);
  EXPECT_EQ(purchaser.GetUsedGrenadesCount(grenade), 1);
}

TEST_F(BattleEventsTest, AZoneKeepsItsOwnerWhileItIsBeingTaken) {
  CreateBattle(GameModeType::CONTROL_POINTS);
  auto& mode = dynamic_cast<ControlPointGameMode&>(*Battle().GameMode());
  std::vector<std::tuple<int, int, float>> told;
  mode.OnPointStateChangedEvent.Add(this, "", [&told](const auto& zone, int index, auto, int, float progress) {
    told.emplace_back(index, zone->GetTeam(), progress);
  });
  // Zones are numbered from 1 here but told from 0, and the progress goes from percent to a
  // fraction: zone 2 at 100 is told as index 1 at 1.0.
  mode.SetPointState(2, ControlPointState::Captured, 2, 100);
  // Team 1 has taken half of it, yet the zone still names team 2 as its owner, at 0.5.
  mode.SetPointState(2, ControlPointState::Capture, 1, 50);
  // There is no such zone, so nothing may be told: the list below has three entries for four
  // calls.
  mode.SetPointState(4, ControlPointState::Captured, 1, 100);
  // Only the index is given. What is missing counts as zero, which leaves the zone without an
  // owner and without progress.
  mode.UpdateGameModeData(
      {{TarskControlPointKeys::ControlPointData, Table{{TarskControlPointKeys::ControlPointIndex, std::int16_t{2}}}}});
  EXPECT_THAT(told, ElementsAre(std::tuple(1, 2, 1.0f), std::tuple(1, 2, 0.5f), std::tuple(1, 0, 0.0f)));
}

TEST_F(BattleEventsTest, TheBombFollowsTheServerWhateverIsMissing) {
  using Keys = TarskBombKeys;
  CreateBattle(GameModeType::BOMB);
  auto& mode = dynamic_cast<BombGameMode&>(*Battle().GameMode());
  // Puts the type into the event, so the tables passed in need hold only the rest.
  const auto tell = [&mode](BombEventType type, Table event) {
    event[Keys::BombEventType] = Byte(type);
    mode.UpdateGameModeData(event);
  };
  const auto by = [](int actorID) {
    return Table{{Keys::BombData, Table{{Keys::BombBearer, actorID},
                                        {Keys::BombTransform, NetworkTransform{{1, 2, 3}}.ToHashtable(false)}}}};
  };
  std::vector<BombErrorCode> refusals;
  mode.OnDeployError.Add(this, "", [&refusals](int, BombErrorCode error) { refusals.push_back(error); });
  Table refusal = by(Me().ActorID());
  // The code travels as a signed 16-bit number, and -4 has to arrive as IncorrectDistance.
  refusal[Keys::ErrorCode] = std::int16_t{-4};
  tell(BombEventType::DeploymentStart, refusal);
  EXPECT_THAT(refusals, ElementsAre(BombErrorCode::IncorrectDistance));

  ExpectComplaint("Unknown BombEventType=DropRequest");
  ExpectComplaint("[BombGameMode.CaptureBomb] Has no TarskBombKeys.BombData key!");
  ExpectComplaint("Can't find bearer with id '77'");
  // An unknown type, an event without data and a bearer whom nobody knows: each is complained
  // about and leaves the bomb's state at None.
  tell(BombEventType::DropRequest, by(Me().ActorID()));
  tell(BombEventType::Captured, {});
  tell(BombEventType::Captured, by(77));
  EXPECT_EQ(mode.Bomb().State(), BombState::None);

  // Here the unknown bearer doesn't matter: the bomb is activated and lies where the event's
  // transform puts it.
  tell(BombEventType::DeploymentFinish, by(77));
  EXPECT_EQ(mode.Bomb().State(), BombState::Activated);
  EXPECT_EQ(mode.Bomb().Transform()->Position(), engine::Vec3(1, 2, 3));
  // Lets the activated bomb run on for a while although it has no known bearer.
  RunSeconds(1);
}

}  // namespace
