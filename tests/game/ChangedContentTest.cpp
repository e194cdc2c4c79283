/*
 * Checks that a save written under yesterday's content still opens after the content lists have
 * been changed. A server world on the full catalogue plays one rich account, with its clock a day
 * back, and writes it beside the edited lists; the game is then launched on those lists and that
 * save. Each case in the table is a set of edits, and one test runs for all of them: reach the
 * lobby, look at what the season left, and carry the chosen kit into battle. The save must exist
 * before the game's fixture is built, which the order of the base classes ensures.
 */
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/FirstLookWeaponController.h"
#include "data/catalogue/Weapon.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "server/Gifts.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/ChangedLists.h"

namespace {

using server::Json;
using test::ChangedLists;

// Ties the two halves together: the save registers its player under this id, and the launched game
// reports the same one.
constexpr const char* DEVICE = "a device of yesterday";
constexpr int DAY = 86400;
// The same number as the row that OneWeaponLess takes out, so in that case he owns a weapon that
// the content no longer has.
constexpr int HORNET = 176;

// Name becomes part of the test's name, so it must be unique and hold just letters, digits and
// underscores.
struct Change {
  const char* Name;
  std::vector<ChangedLists::Edit> Edits;
};
// googletest finds this through the namespace of Change, and names the case in a failure instead
// of printing its bytes.
void PrintTo(const Change& change, std::ostream* out) {
  *out << change.Name;
}

// A save of yesterday, of somebody who has played for long, and the content as it is today.
class OldSave {
 protected:
  // The lists are built in the initialiser, before Play() writes its save into their folder.
  explicit OldSave(const std::vector<ChangedLists::Edit>& edits) : _lists(edits) { Play(); }

  server::Options Options() const { return {.Content = _lists.Folder(), .SaveFile = SaveFile()}; }

 private:
  std::string SaveFile() const { return _lists.Folder() + "/players.json"; }
  void Play() const {
    server::World world(server::Catalogue("content/Server"), SaveFile());
    // Read before the clock is replaced and captured by value, so that the world's time stands
    // still at one day ago.
    const std::int64_t yesterday = world.Now() - DAY;
    world.Clock = [yesterday] { return yesterday; };
    server::Player& player = *world.Register(DEVICE).Player;
    // Level 27 lies among the rows 21 to 30 that FewerLevels removes.
    Equip(world, player,
          {.Level = 27,
           .Credits = 5000,
           .Gold = 500,
           .Weapons = {HORNET, 37},
           .Grenades = {2, 5},
           .Boosters = {2},
           .Killstreaks = {4, 5},
           .Wears = {27, 44, 54}});
    for (const auto& [shelf, id] :
         {std::pair("wep", 1), {"wep", 71}, {"en", 1}, {"en", 3}, {"bp", 2}, {"cd", 4}, {"md", 1}, {"ch", 3}}) {
      // The view makes this a comparison of text; two plain pointers would be compared by address.
      Give(world, player, shelf, id, shelf == std::string_view("en") ? 10 * DAY : 1);
    }
    // This moment is twelve hours after the save and twelve hours before today, while the one on
    // the next line is still a day ahead.
    player.Owned("we", HORNET)->update({{"s1", 1}, {"s7", 71}, {"eD", yesterday + DAY / 2}});
    player.Owned("ks", 1)->update({{"u_id", 1}, {"u_eD", yesterday + 2 * DAY}});
    for (Json& part : player["ukit"]) {
      // A copy, so that the first set keeps its own sid when the second gets 2.
      Json second = part[0];
      second["sid"] = 2;
      part.push_back(second);
    }
    player["pr"] = {{"cid", 4}, {"fid", 8}, {"mid1", 1}, {"mid2", 0}};
    player["info"].update({{"trop", 3000}, {"scur", 600}});
    // Three entries go in, and the test expects two to be left, with the "0" of the first one
    // replaced.
    player["sea"] = {{{"sid", 1}, {"st", 0}, {"s", 25}, {"d", "0"}},
                     {{"sid", 2}, {"st", 0}, {"s", 3}, {"d", ""}},
                     {{"sid", 3}, {"st", 0}, {"s", 2}, {"d", ""}}};
    player["seasonEnd"] = yesterday;
    player["achievements"] = {{{"i", 1}, {"v", 25}, {"c", true}, {"r", true}},
                              {{"i", 27}, {"v", 1}, {"c", true}, {"r", true}}};
    player["abilities"] = {{{"i", 1}, {"l", 2}}};
    player["weaponStatistics"] = {{{"wid", HORNET}, {"k", 90}, {"hs", 20}, {"hi", 400}, {"sh", 900}}};
    player["statistics"] = {{"k", 100}, {"d", 80}, {"w", 9}, {"l", 4}, {"pt", 60}};
    // The pattern in FewNamesAndNoCards covers 503 to 529, so it matches 526 and leaves 501.
    player["friends"] = {501, 526};
    player["packs"] = {1};
    world.SaveAtEnd();
  }

  ChangedLists _lists;
};

// Bases are built in this order and destroyed in reverse: OldSave writes its file before
// BattleGameTest gets the path from Options(), and its lists outlive the game.
class ChangedContentTest : public testing::WithParamInterface<Change>, OldSave, public test::BattleGameTest {
 protected:
  ChangedContentTest() : OldSave(GetParam().Edits), BattleGameTest(Options()) { engine::App::SetDeviceId(DEVICE); }
};

TEST_P(ChangedContentTest, ASaveOfYesterdayOpensAndItsPlayerFightsWithHisKit) {
  for (const char* passedOver : {"[Inventory", "WeaponPartSlot.FindInShopAndSet"}) {
    Allow(passedOver);
  }
  LaunchWithNews();
  Player.GoToLobby();
  const Json seasons = Saved("sea");
  EXPECT_NE(seasons[0]["d"], "0") << "He has taken the daily reward";
  EXPECT_EQ(seasons.size(), 2) << "The pass that he paid for has ended";
  EXPECT_EQ(Saved("info")["scur"], 0);
  // The names are taken from the kit in the lobby, not written down here, so the test holds in
  // each case whatever the content has put in place of a lost weapon.
  std::vector<std::string> kit;
  for (const int place : {1, 2, 3}) {
    kit.push_back(LocalUser::SelectedKit()->WeaponSlot()[place]->SystemName());
  }
  Player.Tap("Lobby/Battle");
  WaitForBattle();
  Spawn();
  std::vector<std::string> carried;
  for (const auto& weapon : Me().WeaponController()->Weapons()) {
    carried.push_back(weapon->SystemName());
  }
  // Vectors are compared, so the order and the number of the weapons count too.
  EXPECT_EQ(carried, kit);
}

// Most patterns start with the line break before a row and stop at its end, so the whole row goes
// and the next one still starts on its own line. Where a third text is given, it replaces the
// match. In "$012" the group has two digits: $01 is the first group and 2 is plain text, so
// "submachine gun 1" becomes "submachine gun 2", whereas "$12" would ask for group twelve.
const std::vector<Change> CHANGES = {
    {"OneWeaponLess", {{"Weapons.txt", R"(\n176 +SMG_Hornet.*)"}}},
    {"FewerLevels", {{"Career.txt", R"(\n(2[1-9]|30) +\d+(?=\n))"}}},
    {"AnotherFirstKnife",
     {{"Weapons.txt", R"(\n11 +KN_Fang.*)"}, {"NewPlayer.json", R"(\b11(?=, "s4"|, "eD"))", "12"}}},
    {"AWeaponInAnotherPlace", {{"Weapons.txt", R"((submachine gun +)1(?= +(shop|upgrade)))", "$012"}}},
    {"FewerDailyRewards", {{"Career.txt", R"(\n1 +[12]\d +(credits|gold|keys|chest|booster) .*)"}}},
    {"NoQuestForHim", {{"Career.txt", R"(\n\d\d? .* \d{15} .*)"}}},
    {"ASeasonThatIsNotSold", {{"Career.txt", "350 gold", "-"}}},
    {"FewNamesAndNoCards",
     {{"Career.txt", R"(\n5(0[3-9]|1\d|2\d) +\w+ .*)"},
      ChangedLists::Empty("Career.txt", "cards"),
      ChangedLists::Empty("Career.txt", "flags")}},
    {"NoneOfHisSupplies",
     {{"Supplies.txt", R"(\n2 +M61.*)"},
      {"Supplies.txt", R"(\n2 +BigMedkit.*)"},
      {"Supplies.txt", R"(\n5 +RCBombCar.*)"},
      {"Supplies.txt", R"(\n1 +1 +1 +12 .*)"},
      {"Supplies.txt", R"(\n1 +SteadyHands.*)"},
      {"Supplies.txt", R"(\n3 +RARE .*)"},
      {"Weapons.txt", R"(\n(1 +RedDot|71 +LuckyCoin).*)"},
      {"Wears.txt", R"(\n27 +RespiratorMask.*)"}}},
    {"NoneOfHisHonours",
     {{"Career.txt", R"(\n(1|27) +(Kills|Medal_Storm) .*)"},
      {"Career.txt", R"(\n1 +\d +Tough .*)"},
      {"Career.txt", R"(\n[1-9] +\w+_\d .*)"},
      {"Career.txt", R"(\nv[12] .*)"}}},
};

INSTANTIATE_TEST_SUITE_P(, ChangedContentTest, testing::ValuesIn(CHANGES),
                         [](const auto& test) { return test.param.Name; });

}  // namespace
