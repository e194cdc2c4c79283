/*
 * Puts the client before a server whose lists have moved on: a mode, a rifle, a booster and model
 * names it has no entry for. The lists come from a news.txt that TomorrowsLists writes before the
 * game fixture is built, and the derived fixtures add an outfit or a mode to play. The tests then
 * fight, shop and join with these things, and end by showing that the client can still go on.
 * Complaints that such data must cause are announced beforehand.
 */
#include <fstream>

#include "battle/avatar/control/SoldierController.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/BattleUnitsManager.h"
#include "battle/weapons/BattleWeapon.h"
#include "client/play/Beginner.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "profile/LocalUser.h"
#include "server/battle/Combat.h"
#include "server/battle/Match.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/ChangedLists.h"

namespace {

using namespace Vexil::Network::Nexar::Battle;

// These ids tie the tests to the rows of NEWS: 4001 stands in [weapons] and in each of the [bot
// kits], 9 in [boosters] and in the kits, and 200 under [names of mode]. Change them together.
constexpr int RIFLE = 4001;
constexpr int SYRINGE = 9;
constexpr GameModeType SIEGE{200};
// NEWS has no row for this state. IsFoughtToItsEnd sends it to the client by hand.
constexpr GameStateType OVERTIME{4};

// Besides all that is there today.
constexpr const char* NEWS = R"(
[names of mode]
siege  200

[modes]
mode=mode/mode  minutes=minutes  limit=limit  points=points  team=team  bot damage=bots
siege           5                -            1              1          1

[maps]
id=i  scene=n/text  name      open=ena/flag  modes=m  players=p/text  first=dp  level=nlvl
9     Tomorrow      Tomorrow  yes            511      4,8,10,16       2         1

[weapons]
id=w_id  model=sname/text  name      type=wt/weapon type  slot=ws  offer=ena/offer  rarity=rar/rarity  level=nlvl  price=sc/price  loaded=ammo  rounds=ammo_tot  rate=stRa  range=stDi  damage=stDa  aim=stDe  power=stPo  reload=stRt  speed=stSp  crit=krit  skin=bS6  =ord:#
4001     MG_Tomorrow       Tomorrow  machine gun          1        shop             common             1           500 credits     30           120              600        50          26           60        170         2.2          93          10         0

[boosters]
id=id  model=sname/text  name      type=bt/booster type  offer=ena/offer  rarity=rar/rarity  level=nlvl  price=sc/price      value=bv  cooldown=bc  slot=bs  =ord:#
9      Tomorrow          Tomorrow  first aid             shop             common             1           100 credits for 10  60        20000        1

[bot kits]
level=level  weapons=we/numbers  grenades=gr/numbers  booster=bo/numbers  killstreaks=ks/numbers  wears=wr/numbers
18           4001, 31, 11        10, 3                9                   1, 5                    12, 32, 42, 52, 62, 81, 91
18           4001, 31, 11        10, 3                9                   1, 5                    12, 32, 42, 52, 62, 81, 91
18           4001, 31, 11        10, 3                9                   1, 5                    12, 32, 42, 52, 62, 81, 91
18           4001, 31, 11        10, 3                9                   1, 5                    12, 32, 42, 52, 62, 81, 91
18           4001, 31, 11        10, 3                9                   1, 5                    12, 32, 42, 52, 62, 81, 91
)";

// The stream is a temporary, so it is flushed and closed at the end of its statement. The file is
// therefore complete before the constructor returns and anybody reads the folder.
struct TomorrowsLists : test::ChangedLists {
  TomorrowsLists() : ChangedLists({}) { std::ofstream(Folder() + "/news.txt") << NEWS; }
};

// The servers have gone on, and he still plays with this client. What it doesn't know may cost him nothing.
class TomorrowTest : TomorrowsLists, public test::BattleGameTest {
 protected:
  // Bases are built in the order in which the class lists them, so TomorrowsLists has its folder
  // and its file before Folder() is handed on as the content. With the bases swapped, Folder()
  // would be called on an object that isn't built yet.
  explicit TomorrowTest(server::Outfit outfit = {})
      : BattleGameTest({.Content = TomorrowsLists::Folder(),
                        .Changes = {"battle rules/warm-up=3", "battle rules/choosing=2", "battle rules/round end=2",
                                    "battle rules/round=15"},
                        .Newcomer = std::move(outfit)}) {
    // What things are called, and what the puppet asks for.
    for (const char* unknown : {"term Weapons/w_", "term Boosters/b_9_", "GameModeType=200"}) {
      // The ids of NEWS appear in these fragments: b_9_ belongs to booster 9, and 200 is SIEGE.
      Allow(unknown);
    }
  }
};

// Here the things themselves are familiar, such as weapon 41 or grenade 10, and just their models
// or settings are strange. That separates a missing look from a missing kind, which the other
// tests cover.
TEST_F(TomorrowTest, NewerThingsLookLikeSimilarOnesAndServeAsWell) {
  for (const char* change :
       {"weapons/41/model=MG_Tomorrow", "weapons/31/model=HG_Tomorrow", "weapons/11/model=KN_Tomorrow",
        "grenades/10/model=Tomorrow", "grenades/10/spins=1", "boosters/1/model=Tomorrow", "wears/*/model=Tomorrow",
        "room/1/smoothing=9", "room/1/prediction smoothing=0"}) {
    // Set before Launch(), so that the client meets the changed values from its start.
    Server.Set(change);
  }
  Allow("Tomorrow");  // the grenade's kind, and clothes that nobody sees
  Launch();
  test::Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  Spawn(enemy);
  EXPECT_TRUE(InHand().WeaponView()->Owner().ActiveInHierarchy());
  EXPECT_TRUE(InHand(Body(enemy)).WeaponView()->Owner().ActiveInHierarchy());
  LookAt(THERE + engine::Vec3::Up());
  Screenshot("NewerWeapons");
  Player.SetKeys("w", true);
  RunSeconds(0.5f);
  Player.SetKeys("w", false);
  // Half a second of walking must carry him more than one unit from where he spawned, whatever the
  // room says about smoothing.
  EXPECT_GT(engine::Distance(Me().SoldierController()->Position(), HERE), 1);
  enemy.Shoot(Me().ActorID());
  // He has to be hurt first, or the wait for full health below would be satisfied at once and
  // prove nothing about the booster.
  Player.WaitUntil([] { return Me().Health() < Me().MaxHealth(); }, "he is hurt");
  Player.Tap("Booster/Pulse/Supply");
  Player.WaitUntil([] { return Me().Health() == Me().MaxHealth(); }, "he has healed himself");
  // Full health doesn't mean that the booster has left his hands, and the grenade needs them.
  WaitForFreeHands();
  Player.Tap("ExplosiveGrenade/Supply");
  Player.WaitUntil([] { return !Battle().BattleUnitsManager()->Units().empty(); }, "his grenade flies");
  Kill(enemy);
  Screenshot("NewerWeaponInFeed");
  // The killer must be alive again to shoot him. His death then brings up the popup that has to
  // draw the killer's weapon.
  Spawn(enemy);
  DieBy(enemy);
  Player.WaitFor("KillerInfoPopup");
  Screenshot("NewerWeaponOfKiller");
  Spawn();
}

TEST_F(TomorrowTest, ANewerModeLeadsBackToTheLobby) {
  Launch();
  // Entering mode 200 fails on purpose, and these are the parts of the messages that the failure
  // has to leave in the log.
  for (const char* part : {"Can't create game mode", "Unkown game type", "reCode=UnkownError", "LeaveRoomByError"}) {
    ExpectComplaint(part);
  }
  Allow("Modes/title");
  Allow("[SEH.ShowErrorPopup");
  CreateRoom(SIEGE);
  JoinPuppet();
  Player.WaitFor(engine::Localisation::Translate("Errors/BattleReturnCode__UnkownError"), 20);
  Screenshot("NewerMode");
  Player.Tap("Gui/btnOk");
  WaitForMenu();
  // The puppet of the failed room goes first, so that Puppets holds just those of the battle
  // created next. That battle shows that the failure left the client usable.
  Puppets.clear();
  CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
}

class TomorrowsMenuTest : public TomorrowTest {
 protected:
  TomorrowsMenuTest() : TomorrowTest({.Level = 20, .Credits = 5000, .Gold = 500}) {}
};

TEST_F(TomorrowsMenuTest, EveryPlaceOpensAndWhatIsNewCanBeBought) {
  Launch();
  for (const char* place :
       {"Shop", "BlackMarket", "Modes", "Ratings", "Achievements", "SeasonPass", "Friends", "Clans"}) {
    // The place also names the picture, so "Shop" taps Lobby/Shop and is kept as TomorrowShop.
    Player.Tap(Format("Lobby/{0}", place));
    Player.Wait(1);
    Screenshot(Format("Tomorrow{0}", place));
    Player.Tap("MainMenuHead/Home");
    Player.GoToLobby();
  }
  Player.Tap("Lobby/Equipment");
  Player.Tap("Kit/Main");
  Player.ScrollTo("Shelf/MG_Tomorrow");
  Player.Tap("Shelf/MG_Tomorrow");
  Player.Wait(1);
  Screenshot("TomorrowForSale");
  Player.Tap("Actions/Buy");
  Player.WaitFor("MG_Tomorrow/InUse");
  Player.Tap("MainMenuHead/Back");
  Player.Tap("Kit/Booster");
  Player.Tap("Shelf/Tomorrow");
  Player.Tap("Actions/BuyPack");
  Player.Tap("BuyConsumableJexItemPopup/Buy");
  // The pack is sold as "100 credits for 10", so one purchase must show a count of 10.
  Player.WaitForText("Tomorrow/Count", "10");
  Player.WaitForText("Tomorrow/Name", "Tomorrow");
  Screenshot("TomorrowBought");
  // Prices come from NEWS: 500 for the rifle and 100 for the pack, which leaves 4400 of the 5000
  // he started with.
  EXPECT_EQ(LocalUser::VCur(), 5000 - 500 - 100);
}

class TomorrowsBattleTest : public TomorrowTest, public testing::WithParamInterface<GameModeType> {
 protected:
  TomorrowsBattleTest() : TomorrowTest({.Level = 20, .Weapons = {RIFLE}, .Boosters = {SYRINGE}}) {}
};

TEST_P(TomorrowsBattleTest, IsFoughtToItsEnd) {
  Launch();
  // A room in mode 200 already stands open when he looks for a battle, so the search has to cope
  // with it for each of the modes.
  AddPuppet().CreateRoom(SIEGE);
  if (GetParam() == GameModeType::PICK_WEAPON) {
    AddPuppet().CreateRoom(GetParam());  // no bot plays it
  }
  RoomConnectorsFactory::FastJoinRoom(GetParam());
  WaitForBattle();
  Spawn();
  const auto isArmed = [](const Battle::IBattlePlayer& player) {
    return !player.IsDead() && InHand(player).WeaponView()->Owner().ActiveInHierarchy();
  };
  EXPECT_TRUE(isArmed(Me()));
  // A mode may put something else in his hand, as the one with knives suggests. The bots are
  // looked at just when he holds the rifle himself.
  if (InHand().WeaponID() == RIFLE) {
    Player.WaitUntil(
        [&] {
          return std::ranges::any_of(Battle().ThirdLookPlayers(), [&](const auto& one) {
            return isArmed(*one.second) && InHand(*one.second).WeaponID() == RIFLE;
          });
        },
        "a bot has it too");
  }
  Screenshot(Format("Tomorrow{0}", GetParam()));
  {
    // The hold lasts for this block, while the test works inside the server's own match. It ends
    // before the wait below, which needs the server to run and report the death.
    const auto held = Server.Hold();
    const auto match = Server.TheRooms().Open(Server.TheRooms().All().rbegin()->first);
    // An unknown state arrives in the middle of the match, with the present server time as its
    // start. The client has to carry on through the death, the respawn and the end that follow.
    match->Tell(
        EventCode::GameState,
        {{TarskEventKey::Data, engine::Table{{TarskParameterKeys::GameState, static_cast<std::uint8_t>(OVERTIME)},
                                             {TarskParameterKeys::StartTime, match->ServerTime()}}}});
    server::Fighter& me = *match->Find(Me().ActorID());
    me.Health = 0;
    // The killer must be somebody else: if he is actor 1 it is actor 2, otherwise actor 1.
    match->Combat().Kill(me, {.Attacker = me.Actor == 1 ? 2 : 1}, PlayerHitZone::BASE);
  }
  Player.WaitUntil([] { return Me().IsDead(); }, "he dies");
  Spawn();
  client::Beginner(Player).PlayFor(5);
  // In milliseconds, 20 * 60'000 is 1,200,000, or twenty minutes, to take the match past its end
  // without waiting for it.
  Server.SkipBattleTime(20 * 60'000);
  WaitForEnd();
  WaitForMenu();
}

// The last argument names each case after its mode. Without it GoogleTest would number them, and a
// failure would show just an index.
INSTANTIATE_TEST_SUITE_P(, TomorrowsBattleTest,
                         testing::Values(GameModeType::NONE, GameModeType::DEATHMATCH, GameModeType::TEAM_DEATHMATCH,
                                         GameModeType::CONTROL_POINTS, GameModeType::DEATHMATCH_KNIVES,
                                         GameModeType::BOMB, GameModeType::GUN_GAME, GameModeType::PICK_WEAPON),
                         [](const auto& test) { return std::string(NameOf(test.param)); });

}  // namespace
