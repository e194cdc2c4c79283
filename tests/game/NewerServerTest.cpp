/*
 * Runs this client against content it does not know: models, numbers and a game mode that a later
 * server might send. Unknown things must still be seen and used through a whole fight, and an
 * unknown mode must end in an error message and a lobby from which another battle can start.
 */
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <regex>

#include "battle/avatar/control/SoldierController.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/BattleUnitsManager.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "tests/support/BattleGameTest.h"

namespace {

using test::Puppet;

// The servers are renewed while players still have this client. What it doesn't know may cost nobody his battle.
class NewerThingsTest : public test::BattleGameTest {
 protected:
  NewerThingsTest()
      : BattleGameTest(
            {.Changes = {"weapons/41/model=MG_Unicorn", "weapons/31/model=HG_Unicorn", "weapons/11/model=KN_Unicorn",
                         "grenades/10/model=Unicorn", "grenades/10/spins=1", "boosters/1/model=Unicorn",
                         "wears/*/model=Unicorn", "room/1/smoothing=9", "room/1/prediction smoothing=0"}}) {
    Allow("Unicorn");  // its texts
    Launch();
  }
};

TEST_F(NewerThingsTest, LookLikeSimilarOnesAndServeAsWell) {
  Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  Spawn(enemy);
  EXPECT_TRUE(InHand().WeaponView()->Owner().ActiveInHierarchy());
  EXPECT_TRUE(InHand(Body(enemy)).WeaponView()->Owner().ActiveInHierarchy());
  LookAt(THERE + engine::Vec3::Up());
  Screenshot("NewerWeapons");
  Player.SetKeys("w", true);
  RunSeconds(0.5f);
  Player.SetKeys("w", false);
  // The smoothing numbers are unknown as well, so walking has to be proved: half a second must
  // carry him more than 1 from the start.
  EXPECT_GT(engine::Distance(Me().SoldierController()->Position(), HERE), 1);
  enemy.Shoot(Me().ActorID());
  Player.WaitUntil([] { return Me().Health() < Me().MaxHealth(); }, "he is hurt");
  Player.Tap("Booster/Pulse/Supply");
  Player.WaitUntil([] { return Me().Health() == Me().MaxHealth(); }, "he has healed himself");
  WaitForFreeHands();
  Player.Tap("ExplosiveGrenade/Supply");
  Player.WaitUntil([] { return !Battle().BattleUnitsManager()->Units().empty(); }, "his grenade flies");
  Kill(enemy);
  Screenshot("NewerWeaponInFeed");
  Spawn(enemy);
  DieBy(enemy);
  Player.WaitFor("KillerInfoPopup");
  Screenshot("NewerWeaponOfKiller");
  Spawn();
}

// The deathmatch has a number that names no mode here.
class NewerModeTest : public test::BattleGameTest {
 protected:
  // Renumber runs before the base is built, which is why it and Folder are static.
  NewerModeTest() : BattleGameTest({.Content = Renumber()}) { Launch(); }
  ~NewerModeTest() override { std::filesystem::remove_all(Folder()); }

 private:
  static std::filesystem::path Folder() {
    // The process number keeps test processes that run side by side out of each other's copy.
    return std::filesystem::temp_directory_path() / Format("newer-mode-{0}", getpid());
  }
  static std::filesystem::path Renumber() {
    std::filesystem::copy("content/Server", Folder());
    std::stringstream lists;
    lists << std::ifstream("content/Server/Battle.txt").rdbuf();
    // The group is written as $01 because $1131 would be read as group 11 followed by 31. So
    // "deathmatch 1" becomes "deathmatch 131", with its spaces kept. The stream is a temporary,
    // closed at the end of the statement, so the file is complete before the folder is returned.
    std::ofstream(Folder() / "Battle.txt")
        << std::regex_replace(lists.str(), std::regex("(\ndeathmatch +)1\n"), "$01131\n");
    return Folder();
  }
};

TEST_F(NewerModeTest, LeadsBackToTheLobby) {
  for (const char* part : {"Can't create game mode", "Unkown game type", "reCode=UnkownError", "LeaveRoomByError"}) {
    ExpectComplaint(part);
  }
  Allow("Modes/title");
  Allow("[SEH.ShowErrorPopup");
  CreateRoom(GameModeType::DEATHMATCH_NEW);
  JoinPuppet();
  Player.WaitFor(engine::Localisation::Translate("Errors/BattleReturnCode__UnkownError"), 20);
  Screenshot("NewerMode");
  Player.Tap("Gui/btnOk");
  WaitForMenu();
  // The puppet belongs to the room that failed, and the next battle needs a fresh one.
  Puppets.clear();
  CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
}

}  // namespace
