/*
 * Plays the game's client against a local server that each test starts anew, then compares the
 * answers, the players' stored state and the events on the links with what is expected. A test
 * usually calls LogIn first, because Fetch puts the session from it into each request, and the
 * links to "gm" and "battle" take their credentials from it too. Time stands where SetTime puts
 * it, so durations and ends can be checked to the second. Where a test reaches into the server's
 * world to change a player, it takes Hold for just that block and lets go before the next request.
 * The catalogue tests at the end need no server and read the content files directly.
 */
#include "server/LocalServer.h"

#include <fstream>

#include "engine/http/Http.h"
#include "server/GameLogic.h"
#include "server/Gifts.h"
#include "server/battle/Loadout.h"
#include "tests/server/Visitor.h"

namespace {

using engine::Parameters;
using engine::StatusCode;
using engine::Table;
using server::Fault;
using server::Json;
using testing::ElementsAre;

using test::Client;
using test::NOON;
using test::Pause;

// Gives each test its own server, save file and logged-in client. What a test buys or changes
// stays in effect until it ends, so later expectations in a test build on earlier ones.
class LocalServerTest : public test::EngineTest {
 protected:
  LocalServerTest() { Start(); }

  // Also serves as a restart in the middle of a test: the save file's path stays the same, so the
  // new server finds the players of the old one, while the client's session string is left as it
  // was. The clock goes back to NOON each time.
  void Start() {
    // The old server has to be gone before the new one is made. The assignment below alone would
    // build the second while the first still lived, with both on the same save file.
    _server.reset();
    _server = std::make_unique<server::LocalServer>(
        server::Options{.SaveFile = Folder() + "players.json", .Newcomer = {.Credits = 6000, .Gold = 120}});
    _server->SetTime(NOON);
  }

  // The whole answer; null when none came.
  Json Fetch(const std::string& path, const engine::HttpForm& form = {}, const std::string& key = {}) {
    // The session goes between the path and its own parameters: "pl/i/&v=1" becomes "pl/i/", then
    // "&jexid=..&jexkey=..", then "&v=1". Without an ampersand find gives npos, which min cuts to
    // the length, so the session lands at the end.
    const std::size_t parameters = std::min(path.find('&'), path.size());
    const std::string url = _server->Url() + path.substr(0, parameters) + _session + path.substr(parameters);
    // An empty form makes it a GET, anything else a POST. Logging in and setting a name send
    // forms; the other requests carry what they have to say in the path.
    const auto request = form.empty() ? engine::Http::Get(url) : engine::Http::PostForm(url, form);
    request->AddHeader("Idempotency-Key", key);
    request->Send();
    // Run has to be called over and over while waiting, or the request would never be seen to
    // finish.
    while (!request->IsDone()) {
      Pause();
      Run();
    }
    // Kept beside the answer, since a null answer alone doesn't tell what happened. Each Fetch
    // overwrites it, so a test must read it before the next request.
    _error = request->Error();
    return _error.empty() ? Json::parse(request->Body()) : Json();
  }
  // Without an id it registers the device, with one it logs in to that account. The answer
  // replaces session and link credentials even if the login was refused: user_id is then 0, and
  // requests after it fail. An answer without a key throws here, so a login that gets none ends
  // the test.
  Json LogIn(const std::string& id = {}, const std::string& token = {}) {
    const std::string path = id.empty() ? "auth/reg/&v=1.2&type=android" : "auth/au/&v=1.2&type=android";
    Json answer = Fetch(path, {{"data[did]", _device}, {"data[reguid]", id}, {"data[regtoken]", token}});
    _session = "&jexid=" + answer["user_id"].dump() + "&jexkey=" + answer["key"].get<std::string>();
    // The same id and key as in the session, under the numbers by which the links to "gm" and
    // "battle" expect them.
    _logInData = Parameters{{241, answer["user_id"].get<int>()}, {240, answer["key"].get<std::string>()}, {235, 102}};
    return answer;
  }
  // Asks the server for the credits rather than looking into its world, so it also shows that a
  // client would see the change.
  Json Purse() { return Fetch("pl/i/&v=1&w=1&t=1")["info"]["vcur"]; }

  std::unique_ptr<server::LocalServer> _server;
  // Sent with each login. A test changes it to become another player, or the same one on a foreign
  // device.
  std::string _device = "device";
  std::string _session;
  std::string _error;
  Parameters _logInData;
};

// Goes through the ways back into an account: the running session, the right token, a stale token
// from the known device, and the device alone. Each has to lead to the same user_id, also after a
// restart.
TEST_F(LocalServerTest, KnowsAPlayerAgainAlsoAfterItsOwnEnd) {
  const Json first = LogIn();
  EXPECT_TRUE(first["result"]);
  EXPECT_EQ(first["v"], "1.2");
  std::vector<int> kinds;
  for (const Json& server : first["srvs"]) {
    kinds.push_back(server["t"]);
    EXPECT_GT(server["udp"], 0);
  }
  EXPECT_THAT(kinds, ElementsAre(1, 2, 3, 5));
  EXPECT_TRUE(Fetch("pl/i/")["result"]);

  Start();
  EXPECT_TRUE(Fetch("pl/i/")["result"]) << "the session goes on";
  const Json again = LogIn(first["reguid"], first["regtoken"]);
  EXPECT_EQ(again["user_id"], first["user_id"]);
  // A login with the valid token brings no new one, whereas the next login, with a token that
  // doesn't match, is let in because of its device and gets a fresh token.
  EXPECT_FALSE(again.contains("regtoken"));
  const Json restored = LogIn(first["reguid"], "older");
  EXPECT_EQ(restored["user_id"], first["user_id"]) << "from his own device";
  EXPECT_TRUE(restored.contains("regtoken"));
  EXPECT_EQ(LogIn()["user_id"], first["user_id"]) << "a known device";
  // From here the device no longer vouches for the player, so the same kind of login that worked
  // above is refused with user_id 0, and registering makes a new player.
  _device = "other";
  EXPECT_EQ(LogIn(first["reguid"], "wrong")["user_id"], 0);
  EXPECT_FALSE(Fetch("pl/i/")["result"]);
  EXPECT_NE(LogIn()["user_id"], first["user_id"]);

  std::ifstream file(Folder() + "players.json");
  const std::string kept(std::istreambuf_iterator<char>(file), {});
  // The token must not stand in the save file in readable form, so a search for its text has to
  // find nothing.
  EXPECT_THAT(kept, testing::Not(testing::HasSubstr(first["regtoken"].get<std::string>())));
}

// A client sends the checksum of the list it has. With 0 it gets the whole list and its checksum;
// with that checksum it gets the checksum back and no list.
TEST_F(LocalServerTest, AnswersEachListOnceForItsChecksum) {
  LogIn();
  const std::map<std::string, std::vector<std::string>> lists = {
      {"shop/base/", {"ach", "abil", "dquest", "maps", "fl", "cd", "md", "nlvlr", "sea", "cnf", "ls"}},
      {"shop/items/", {"weap", "part", "wear", "enh", "bp", "ch", "gr", "bo", "ks", "upg"}},
      {"shop/assemb/", {"week", "assemblage"}},
      {"shop/bank/", {"prem", "bmon", "bpack"}}};
  for (const auto& [path, keys] : lists) {
    const Json list = Fetch(path + "&crc=0");
    ASSERT_TRUE(list["result"]) << path;
    for (const std::string& key : keys) {
      EXPECT_FALSE(list[key].empty()) << path << key;
    }
    const std::string checksum = list["crc"];
    // Compares the whole object, so a single list sent along in spite of the matching checksum
    // would fail here.
    EXPECT_EQ(Fetch(path + "&crc=" + checksum), (Json{{"result", true}, {"crc", checksum}}));
  }
  const Json items = Fetch("shop/items/&crc=0");
  EXPECT_GE(items["weap"]["items"].size(), 30);
  // Looks at one weapon in full, since the loop above only shows that the lists aren't empty, not
  // that columns end up under the right names.
  const Json badger = *_server->TheWorld().Goods.Find("weapons", "w_id", 41);
  EXPECT_EQ(badger["wt"], 4);
  EXPECT_EQ(badger["ammo_tot"], 120);
  EXPECT_EQ(badger["sc"], (Json{{"tPv", 0}}));
  EXPECT_EQ(Fetch("shop/base/&crc=0")["ls"]["v6"], (Json{0, 200}));
}

TEST_F(LocalServerTest, AnswersWhatThePlayerIsAndHas) {
  const Json me = LogIn()["user_id"];
  const Json info = Fetch("pl/i/&v=1&w=1&t=1");
  EXPECT_EQ(info["info"]["u_id"], me);
  EXPECT_EQ(info["info"]["exp"], (Json{{"cur", 0}, {"min", 0}, {"max", 400}}));
  for (const char* part : {"we", "wr", "gr", "bo", "ks"}) {
    EXPECT_EQ(info["ukit"][part][0]["sid"], 1) << part;
  }
  // The end of the day at NOON, that is the following midnight: 43200 seconds later, the same
  // distance that AClockThatWasAheadTakesNothingAway checks for the next day.
  EXPECT_EQ(info["dcon"]["eT"], 1'700'092'800);
  EXPECT_GT(info["dcon"]["c3"], 0);
  EXPECT_EQ(Fetch("pl/bd/")["bpa"], "");
  const Json inventory = Fetch("pl/inv/");
  EXPECT_EQ(inventory["st"], NOON);
  // All that the kit holds is owned.
  for (const char* place : {"s1", "s2", "s3"}) {
    EXPECT_NE(_server->TheWorld().Find(me)->Owned("we", info["ukit"]["we"][0][place]), nullptr);
  }

  _device = "other";
  LogIn();
  // With ui a player looks at someone else: he sees the info but no kit.
  const Json seen = Fetch("pl/i/&v=1&w=1&ui=" + me.dump());
  EXPECT_EQ(seen["info"]["u_id"], me);
  EXPECT_FALSE(seen.contains("ukit"));
}

// Follows a purchase through both servers. The web answer carries a signature in gmreq, which the
// client hands to the game logic server; that accepts it once, for the change it was made for, and
// answers with an event that holds the saved values.
TEST_F(LocalServerTest, SavesAPurchaseWhenItsSignatureComes) {
  const int me = LogIn()["user_id"];
  Client link;
  ASSERT_TRUE(link.Connect(_server->Address("gm"), "GM", _logInData));

  const int before = Purse();
  const Json bought = Fetch("buy/bweap/&id=42");
  EXPECT_EQ(Purse(), before - 1600);
  // No key goes with this request, and still the second one costs nothing: 6000 less 1600 stays
  // 4400.
  EXPECT_EQ(Fetch("buy/bweap/&id=42")["result"], true) << "asked again, since the answer was lost";
  EXPECT_EQ(Purse(), before - 1600);
  const Json set = Fetch("ukit/swe/&sid=1&s1=42&s2=31&s3=11&s4=0&s5=0&s6=0&s7=0");
  EXPECT_EQ(Fetch("pl/i/")["ukit"]["we"][0]["s1"], 42);

  const std::string signature = bought["gmreq"];
  // The refusal must not use up the signature, because the same one has to be accepted a few lines
  // below.
  EXPECT_NE(link.Ask(server::Change::UserKitSetWeapon, {{239, signature}}).ReturnCode, 0)
      << "signed for another change";
  {
    // Something owed to the player travels with the next save, whatever that save is for. Here 5
    // are owed before the purchase is confirmed, so they show up under 8 in its event and are 0 in
    // the event after it.
    const auto held = _server->Hold();
    _server->TheWorld().Owe(*_server->TheWorld().Find(me), server::SaveKey::MainStat_Trop, 5);
  }
  EXPECT_EQ(link.Ask(server::Change::BuyWeapon, {{239, signature}}).ReturnCode, 0);
  const engine::EventData& saved = link.NextEvent();
  EXPECT_EQ(saved.Code, 205);
  EXPECT_EQ(saved[241].Get<int>(), me);
  const auto stats = saved[213].Get<Table>().Get<Table>(std::uint8_t{52}).Get<Parameters>(std::uint8_t{1});
  EXPECT_EQ(stats, (Parameters{{3, 0}, {4, 0}, {8, 5}}));
  EXPECT_NE(link.Ask(server::Change::BuyWeapon, {{239, signature}}).ReturnCode, 0) << "only once";
  EXPECT_EQ(link.Ask(server::Change::UserKitSetWeapon, {{239, set["gmreq"].get<std::string>()}}).ReturnCode, 0);
  const Table next = link.NextEvent()[213].Get<Table>().Get<Table>(std::uint8_t{52});
  EXPECT_EQ(next.Get<Parameters>(std::uint8_t{1}), (Parameters{{3, 0}, {4, 0}, {8, 0}})) << "what is told isn't owed";
  using Taken = server::World::TakenChange;
  const auto held = _server->Hold();
  // Keeps the refused attempts as well, in the order they came: wrong change, accepted purchase,
  // the same signature again, accepted kit.
  EXPECT_THAT(
      _server->TheWorld().Taken,
      ElementsAre(Taken{me, server::Change::UserKitSetWeapon, false}, Taken{me, server::Change::BuyWeapon, true},
                  Taken{me, server::Change::BuyWeapon, false}, Taken{me, server::Change::UserKitSetWeapon, true}));
}

// Runs the cases on one player without resetting him, so the order counts and each row's purse is
// what the rows before have left. A refused row repeats the purse of the one above.
TEST_F(LocalServerTest, SellsForWhatThePlayerHas) {
  LogIn();
  struct Case {
    const char* Path;
    int Code;
    int Credits;
    int Gold;
  };
  const std::vector<Case> cases = {
      {"buy/bweap/&id=175", 118, 6000, 120},   // only for an achievement
      {"buy/bweap/&id=999", 118, 6000, 120},   // unknown
      {"buy/bweap/&id=47", 101, 6000, 120},    // 10000 credits
      {"buy/bgr/&id=10&d=2", 0, 5890, 120},    // 30 for 110 credits
      {"buy/bgr/&id=10&d=9", 100, 5890, 120},  // no such pack
      {"buy/bweapp/&id=71", 0, 5890, 105},     // 15 gold
      {"buy/benh/&id=1&dur=2", 0, 3690, 105},  // a week for 2200 credits
      {"buy/bwear/&id=22", 0, 2740, 105},      // 950 credits
      {"buy/bweapp/&id=1", 0, 1790, 105},      // 950 credits
      {"ukit/bkit/&sid=2", 0, 1790, 55},       // 50 gold
  };
  for (const Case& c : cases) {
    const Json answer = Fetch(c.Path);
    EXPECT_EQ(answer["result"], c.Code == 0) << c.Path;
    // An accepted purchase has no code in its answer, so the default of 0 stands for success.
    EXPECT_EQ(answer.value("code", 0), c.Code) << c.Path;
    const Json info = Fetch("pl/i/")["info"];
    EXPECT_EQ(info["vcur"], c.Credits) << c.Path;
    EXPECT_EQ(info["rcur"], c.Gold) << c.Path;
  }
  const Json owned = Fetch("pl/inv/")["data"];
  // The 30 bought come on top of 10 that a new player has; the refused pack added nothing.
  EXPECT_EQ(owned["gr"][0], (Json{{"id", 10}, {"cnt", 40}}));
  // A week is 604800 seconds, and the server adds 420 to it.
  EXPECT_EQ(owned["en"][0], (Json{{"id", 1}, {"eD", NOON + 605220}}));
}

// However the answer got lost: the server may have stood still, and find all attempts at once.
TEST_F(LocalServerTest, DoesOnceWhatItIsAskedAgainWithTheSameKey) {
  LogIn();
  const Json first = Fetch("buy/bgr/&id=10&d=1", {}, "a");
  EXPECT_EQ(Fetch("buy/bgr/&id=10&d=1", {}, "a"), first);
  EXPECT_EQ(Purse(), 5960);
  EXPECT_NE(Fetch("buy/bgr/&id=10&d=1", {}, "b"), first);
  EXPECT_EQ(Purse(), 5920);

  EXPECT_TRUE(Fetch("buy/bkillupg/&id=1&lvl=1")["result"]);
  const Json sooner = Fetch("upg/ads/&id=1&it=10", {}, "c")["u_eD"];
  // An advertisement brings the end of the upgrade nearer. Repeating it with the same key must
  // leave that end where the first request put it.
  EXPECT_EQ(Fetch("upg/ads/&id=1&it=10", {}, "c")["u_eD"], sooner);
}

TEST_F(LocalServerTest, ChestsGiveWhatTheyTellAndOnlyWhenTheyAreReady) {
  LogIn();
  // Picks the entry by its place in the list, so it works just for the two kinds asked for here: 2
  // comes first, 11 second.
  const auto owned = [this](int type) { return Fetch("pl/inv/")["data"]["ch"][type == 2 ? 0 : 1]; };
  const Json before = Fetch("pl/i/")["info"];
  _server->Set("chests/2/minutes=30");  // only those that are free take their time
  const Json opened = Fetch("ch/op/&cT=2");
  EXPECT_EQ(opened["items"].size(), 3);
  EXPECT_EQ(owned(2)["cnt"], 0);
  EXPECT_EQ(Fetch("ch/op/&cT=2")["code"], 200);
  int credits = 0;
  for (const Json& drop : opened["items"]) {
    // Drops of kind 1 are credits. Their sum has to match what the purse gained, or the client
    // would show something other than what was given.
    credits += drop["t"] == 1 ? drop["v"].get<int>() : 0;
  }
  EXPECT_EQ(Purse(), before["vcur"].get<int>() + credits);

  EXPECT_EQ(Fetch("ch/op/&cT=11")["code"], 202) << "takes four hours";
  EXPECT_EQ(Fetch("ch/un/&cT=11")["opTime"], NOON + 4 * 3600);
  EXPECT_EQ(Fetch("ch/op/&cT=11")["code"], 202);
  // Opening early costs more the longer there is to wait. With the full four hours left it is more
  // than the 120 gold of a new player; with 1000 seconds left it is 17, which he can pay.
  EXPECT_EQ(Fetch("ch/fun/&cT=11")["code"], 101) << "244 gold";
  _server->SetTime(NOON + 4 * 3600 - 1000);
  // The member is spelt with the Cyrillic letter that looks like a Latin c. Typed in Latin it
  // would be a different key and the comparison would fail.
  EXPECT_EQ(Fetch("ch/fun/&cT=11")["с"], 17);
  {
    const auto held = _server->Hold();
    // A second chest of the same kind shows that the payment opened one chest only: after the
    // first is taken, the other has to be unlocked from the start.
    Give(_server->TheWorld(), *_server->TheWorld().Find(before["u_id"]), "ch", 11, 1);
  }
  EXPECT_TRUE(Fetch("ch/op/&cT=11")["result"]);
  EXPECT_EQ(Fetch("ch/op/&cT=11")["code"], 202) << "the next one takes as long";

  const Json free = Fetch("ch/aop/&cT=14&ads=5");
  EXPECT_EQ(free["items"][0]["t"], 2);
  // The clock stands 1000 seconds before the four hours are over, and the free chest is ready
  // again after 1800, hence 800 seconds past them.
  EXPECT_EQ(free["opTime"], NOON + 4 * 3600 + 800);
  EXPECT_EQ(Fetch("ch/aop/&cT=14&ads=5")["code"], 202);
}

// Opens the same chest with four different stocks of weapons. Not owning 44, or having it only
// until eD, lets the chest lend it for a day; owning it, or its upgraded form 1044, turns the loan
// into credits.
TEST_F(LocalServerTest, AChestLendsNoWeaponThatThePlayerHasForGood) {
  const int id = LogIn()["user_id"];
  const auto held = _server->Hold();
  server::World& world = _server->TheWorld();
  server::Player& me = *world.Find(id);
  const Json inventory = me["inventory"];
  for (const auto& [owned, isLent] : {std::pair(Json{{"id", 11}}, true),
                                      {Json{{"id", 44}, {"eD", NOON + 60}}, true},
                                      {Json{{"id", 44}}, false},
                                      {Json{{"id", 1044}}, false}}) {
    // OpenChest changes the inventory, so each case starts from the copy taken before the loop.
    me["inventory"] = inventory;
    me["inventory"]["we"] = Json::array({owned});
    // As many as there are in the pool: each once. He gets credits instead, beside those of the pool.
    const Json drops = OpenChest(world, me, {{"pool", "middle"}, {"things", 12}});
    // Asking for as many things as the pool has takes chance out of it. The credits that replace
    // the loan are added to the credits drop at the front instead of making a drop of their own,
    // so 12 become 11.
    EXPECT_EQ(drops.size(), isLent ? 12 : 11) << owned;
    EXPECT_EQ(drops.back() == (Json{{"t", 25}, {"i", 44}, {"v", 86400}}), isLent) << owned;
    EXPECT_EQ(drops.front()["v"] > 400, !isLent) << owned;
  }
}

// A request for a free chest must not open one of another kind, nor an unknown one such as 99. The
// stock is compared as a whole, so that no count changes on the way to the refusal.
TEST_F(LocalServerTest, OnlyFreeChestsOpenForNothing) {
  LogIn();
  const Json before = Fetch("pl/inv/")["data"]["ch"];
  for (const int type : {2, 4, 5, 13, 99}) {
    EXPECT_EQ(Fetch("ch/aop/&cT=" + std::to_string(type))["code"], 200) << type;
  }
  EXPECT_EQ(Fetch("pl/inv/")["data"]["ch"], before);
}

TEST_F(LocalServerTest, AChestGivesNothingTwiceBeforeItHasGivenAll) {
  const server::Catalogue& goods = _server->TheWorld().Goods;
  // Left with its default seed, so each run draws the same.
  std::mt19937 dice;
  for (const Json& chest : goods.List("chests")) {
    const std::vector<const Json*> drawn = DrawFrom(goods, chest, dice);
    // The pointers lead to the entries of the pool, so equal pointers mean the same entry drawn
    // twice, and the set would be smaller than the number of things.
    EXPECT_EQ(std::set(drawn.begin(), drawn.end()).size(), chest["things"]) << chest;
  }
  const std::vector<const Json*> drawn = DrawFrom(goods, {{"pool", "small"}, {"things", 16}}, dice);
  // Sixteen from a pool of eight go through it twice: the first eight draws and the last eight
  // have to be the same entries, in whatever order.
  EXPECT_EQ(std::set(drawn.begin(), drawn.begin() + 8), std::set(drawn.begin() + 8, drawn.end()));
}

// A lent weapon may stay in the kit after its time. The loadout for a battle then has to take
// another one, and does the same for a place that is empty.
TEST_F(LocalServerTest, NobodyFightsWithAWeaponThatIsLentNoMore) {
  const int id = LogIn()["user_id"];
  const auto held = _server->Hold();
  server::World& world = _server->TheWorld();
  server::Player& me = *world.Find(id);
  me["inventory"]["we"].push_back({{"id", 44}, {"eD", NOON + 60}});
  me["ukit"]["we"][0]["s1"] = 44;
  // Builds the loadout anew with each call, because the kit and the clock change between the calls
  // and an older loadout would know neither.
  const auto mainWeapon = [&] {
    return server::Loadout(world.Goods, server::Kit::OfPlayer(world, me, 1)).Weapons.at(0).Id;
  };
  EXPECT_EQ(mainWeapon(), 44);
  // One second past the end of the loan. The stored kit still says 44 here; only what is made of
  // it changes.
  _server->SetTime(NOON + 61);
  EXPECT_EQ(mainWeapon(), 41);
  // So a client tells it that has taken it out of the kit.
  me["ukit"]["we"][0]["s1"] = 0;
  EXPECT_EQ(mainWeapon(), 41);
}

// Moves one player through three changes of season. At each, his points and steps start over, but
// what he had reached and not yet taken is given to him, and a pass that he has paid for stays as
// long as it is sold.
TEST_F(LocalServerTest, ASeasonEndsAndTheNextBeginsAtTheFirstStep) {
  const int id = LogIn()["user_id"];
  const auto endOfPass = [this] { return Fetch("shop/base/&crc=0")["sea"][1]["eD"]; };
  // Gives him points to reach steps with and gold to buy passes with. It has to be called again in
  // the new season, since the points are gone by then.
  const auto play = [&] {
    const auto held = _server->Hold();
    (*_server->TheWorld().Find(id))["info"].update({{"scur", 200}, {"rcur", 350}});
  };
  EXPECT_EQ(Fetch("pl/i/")["sea"].size(), 2);
  EXPECT_EQ(endOfPass(), "2024-01-25 00:00:00");
  play();
  EXPECT_TRUE(Fetch("sea/c/&sid=2&st=1")["result"]);
  EXPECT_EQ(Fetch("pl/i/")["sea"][1]["s"], 2) << "the season goes on";

  _server->SetTime(NOON + 80 * 86'400);
  EXPECT_EQ(endOfPass(), "2024-04-25 00:00:00");
  // Asked before his own loading, because that is the request that starts the season for him. A
  // look at a profile must leave this to it.
  EXPECT_EQ(Fetch("pl/i/&ui=" + std::to_string(id))["sea"].size(), 2) << "a look at his profile takes nothing from him";
  const Json info = Fetch("pl/i/");
  EXPECT_EQ(info["sea"].size(), 2) << "the daily reward, and the new season's free pass";
  EXPECT_EQ(info["sea"][1]["s"], 1);
  EXPECT_EQ(info["info"]["scur"], 0);
  play();
  EXPECT_TRUE(Fetch("sea/a/&id=2")["result"]);
  // The same step as before the change of season. That it can be taken again shows that the steps
  // have really begun anew.
  EXPECT_TRUE(Fetch("sea/c/&sid=2&st=1")["result"]);

  // The second step is boosters, and he has taken the first.
  const auto boosters = [&] { return Fetch("pl/inv/")["data"]["bo"][0]["cnt"].get<int>(); };
  // Read before the clock moves, as the season's end will hand over the second step by itself.
  const int before = boosters();
  _server->SetTime(NOON + 170 * 86'400);
  // The purchase is the first request that names a season after the change, with no loading before
  // it. So the server has to close the old season first and then sell, or the pass would be lost
  // with the old one.
  EXPECT_TRUE(Fetch("sea/a/&id=3")["result"]) << "by a client that still shows the last season";
  EXPECT_EQ(Fetch("pl/i/")["sea"].back()["sid"], 3) << "He keeps what he has paid for";
  EXPECT_EQ(boosters(), before + 5) << "and what he had reached";

  // A price of "-" takes the pass off sale. At the next change it is dropped instead of carried
  // over, and can't be bought again.
  _server->Set("seasons/3/price=-");
  _server->SetTime(NOON + 260 * 86'400);
  EXPECT_EQ(Fetch("pl/i/")["sea"].size(), 2) << "What isn't sold any more ends with its season, too";
  EXPECT_FALSE(Fetch("sea/a/&id=3")["result"]);
}

// Each case gives the player some of a pack's contents beforehand and buys it. What he has already
// comes back as credits; if he has all of it, the pack is refused and his gold stays.
TEST_F(LocalServerTest, APackPaysBackWhatThePlayerHasAlreadyButNoMoreThanItCosts) {
  struct Case {
    int Pack;
    std::vector<std::pair<const char*, int>> Owned;
    int PaidBack;
  };
  // Less than any refund, so it can't be mistaken for one.
  constexpr int NOT_SOLD = -1;
  const int id = LogIn()["user_id"];
  const Json inventory = Fetch("pl/inv/")["data"];
  for (const auto& [pack, owned, paidBack] :
       {Case{2, {}, 0}, Case{2, {{"we", 102}}, 3600}, Case{2, {{"wep", 3}}, 2000},
        Case{2, {{"we", 102}, {"wr", 23}}, 5000}, Case{2, {{"we", 102}, {"wr", 23}, {"wep", 3}}, NOT_SOLD},
        Case{1, {{"we", 32}}, 700}}) {
    {
      const auto held = _server->Hold();
      server::Player& me = *_server->TheWorld().Find(id);
      // Purchases and inventory of the case before would change the result of the next, so both
      // are put back. With 0 credits to begin with, the purse afterwards is just what the pack has
      // paid.
      me["packs"] = Json::array();
      me["inventory"] = inventory;
      me["info"].update({{"vcur", 0}, {"rcur", 100}});
      for (const auto& [shelf, thing] : owned) {
        me["inventory"][shelf].push_back({{"id", thing}});
      }
    }
    const Json answer = Fetch("buy/bpack/&id=" + std::to_string(pack));
    const Json purse = Fetch("pl/i/")["info"];
    if (paidBack == NOT_SOLD) {
      EXPECT_EQ(answer["code"], 118);
      EXPECT_EQ(purse["rcur"], 100);
    } else {
      EXPECT_EQ(answer["d"]["mon"]["vcur"], paidBack) << pack;
      // The answer tells the refund alone, while the purse also has the credits that belong to
      // pack 1: 700 paid back and 300 from the pack make 1000.
      EXPECT_EQ(purse["vcur"], paidBack + (pack == 1 ? 300 : 0)) << pack;
    }
  }
}

// Takes the same step twice, which gives weapon 36. The second time he owns it from the first, so
// he gets 4000 credits instead.
TEST_F(LocalServerTest, ASeasonPaysCreditsForWhatAnEarlierOneGave) {
  const int id = LogIn()["user_id"];
  const auto take = [&](bool isOwned) {
    {
      const auto held = _server->Hold();
      server::Player& me = *_server->TheWorld().Find(id);
      me["info"].update({{"vcur", 0}, {"scur", 11000}});
      // Puts the season back to just before step 30, with enough points for it. The inventory is
      // left alone on purpose, since the second call depends on the weapon from the first.
      me["sea"] = {{{"sid", 3}, {"st", 0}, {"s", 30}, {"d", ""}}};
    }
    EXPECT_TRUE(Fetch("sea/c/&sid=3&st=30")["result"]);
    const auto held = _server->Hold();
    server::Player& me = *_server->TheWorld().Find(id);
    EXPECT_NE(me.Owned("we", 36), nullptr);
    EXPECT_EQ(me["info"]["vcur"], isOwned ? 4000 : 0);
    EXPECT_EQ(me["owed"].size(), isOwned ? 1 : 0) << "The client hears of it in its next save";
  };
  // This order matters: the first call provides the weapon that the second one expects him to own.
  take(false);
  take(true);
}

// Fills everything that waits to be told to a client, then loads as a client does. Afterwards
// nothing may be left waiting, otherwise the next save would add it to values that the client has
// just read in full.
TEST_F(LocalServerTest, WhatTheLoadingTellsNoSaveTellsAgain) {
  const int id = LogIn()["user_id"];
  server::Player& me = *_server->TheWorld().Find(id);
  {
    const auto held = _server->Hold();
    me["untold"] = {{"gr", {{"10", 1}}}, {"bo", {{"1", 1}}}, {"statistics", {{"k", 1}}}, {"weapons", Json::array()}};
    Credit(_server->TheWorld(), me, {{"vcur", 50}, {"experience", 2500}});
  }
  Fetch("pl/i/");
  Fetch("pl/inv/");
  // Looking at his own profile comes last, to show that it doesn't bring back any of what the
  // loading has cleared.
  Fetch("pl/i/&ui=" + std::to_string(id));
  const auto held = _server->Hold();
  EXPECT_EQ(me["owed"], Json::object());
  EXPECT_EQ(me["untold"], Json::object());
  EXPECT_EQ(me["hasNews"], false);
}

// Takes the daily things at NOON, 400 days later, and then with the clock back at the second day.
// Times stored while the clock was ahead must not block them for the next 399 days.
TEST_F(LocalServerTest, AClockThatWasAheadTakesNothingAway) {
  const auto takeAll = [this] {
    // A braced list is evaluated from left to right, so the three requests go out in this order.
    return std::vector{Fetch("sea/dbc/")["result"], Fetch("ch/aop/&cT=14&ads=5")["result"],
                       Fetch("contract/cc/&ind=1")["result"]};
  };
  const auto today = [this] { return Fetch("pl/i/")["dcon"]; };
  LogIn();
  today();
  EXPECT_THAT(takeAll(), testing::Each(true));
  _server->SetTime(NOON + 400 * 86'400);
  LogIn();
  today();
  EXPECT_THAT(takeAll(), testing::Each(true));

  _server->SetTime(NOON + 86'400);
  LogIn();
  // The quests of the far day have to be replaced by those of the present one, which end at the
  // coming midnight: 86400 seconds to the second noon and 43200 from there.
  EXPECT_EQ(today()["eT"], NOON + 86'400 + 43'200);
  EXPECT_THAT(takeAll(), testing::Each(true));
  EXPECT_EQ(Fetch("sea/dbc/")["result"], false) << "once a day";
  // The season ends when it should.
  const int id = Fetch("pl/i/")["info"]["u_id"];
  const auto held = _server->Hold();
  // Midnight at the start of 25 January 2024, the same end that
  // ASeasonEndsAndTheNextBeginsAtTheFirstStep sees in the shop. The end that was set while the
  // clock was ahead must not stay.
  EXPECT_EQ((*_server->TheWorld().Find(id))["seasonEnd"], 1'706'140'800);
}

// Looks into the bank on 31 days in a row and notes each day that has an offer of this kind. NOON
// is on 15 November, so 16 days later is 1 December, and the offer has to end at the midnight
// after it.
TEST_F(LocalServerTest, WhatIsOnOfferOnlyTodayIsGoneTomorrow) {
  LogIn();
  constexpr int FIRST_OF_DECEMBER = 16;
  std::map<int, std::string> ends;
  for (int day = 0; day < 31; ++day) {
    _server->SetTime(NOON + day * 86'400);
    const Json bank = Fetch("shop/bank/&crc=0");
    for (const Json& pack : bank["bpack"]) {
      constexpr int ONLY_TODAY = 6;
      if (pack["p"] == ONLY_TODAY) {
        ends[day] = pack["eD"];
      }
    }
  }
  EXPECT_THAT(ends, ElementsAre(std::pair(FIRST_OF_DECEMBER, "2023-12-02 00:00:00")));
}

TEST_F(LocalServerTest, AllQuestsOfTheDayCanBeDoneAtThePlayersLevel) {
  LogIn();
  const auto levelOf = [this](const Json& quest) {
    // A quest without a level counts as 99, so it fails the comparison with 1 instead of passing
    // unnoticed.
    return _server->TheWorld().Goods.Get("quests", "i", quest).value("lvl", 99);
  };
  for (int day = 0; day < 8; ++day) {
    _server->SetTime(NOON + day * 86'400);
    const Json today = Fetch("pl/i/")["dcon"];
    // The set drops repeated quests, so its size of three says that they differ from each other.
    const std::set<Json> quests = {today["c1"], today["c2"], today["c3"]};
    EXPECT_EQ(quests.size(), 3u) << today;
    for (const Json& quest : quests) {
      EXPECT_EQ(levelOf(quest), 1) << quest;
    }
    // The quest that comes in exchange is chosen separately from the three of the day and has to
    // keep to the level as well.
    EXPECT_EQ(levelOf(Fetch("contract/chc/&ind=2&ads=3")["id"]), 1) << day;
  }
}

TEST_F(LocalServerTest, QuestsForAWeaponComeToWhoOwnsOne) {
  const int me = LogIn()["user_id"];
  constexpr int FIVE_WITH_A_SHOTGUN = 5;
  constexpr int BOAR = 71;
  const auto changeMe = [this, me](const char* part, const char* member, const Json& value) {
    const auto held = _server->Hold();
    (*_server->TheWorld().Find(me))[part][member] = value;
  };
  // Gathers the quests of 20 days. Three a day make up to 60 chances for the wanted one, enough to
  // tell whether it can come at all.
  const auto questsFrom = [this](int firstDay) {
    std::set<Json> quests;
    for (int day = firstDay; day < firstDay + 20; ++day) {
      _server->SetTime(NOON + day * 86'400);
      const Json today = Fetch("pl/i/")["dcon"];
      quests.insert({today["c1"], today["c2"], today["c3"]});
    }
    return quests;
  };
  changeMe("info", "lvl", 5);
  EXPECT_FALSE(questsFrom(1).contains(FIVE_WITH_A_SHOTGUN));
  changeMe("inventory", "we", {{{"id", BOAR}, {"eD", 0}}});
  // Days 30 to 49, none of which was asked for in the first round of days 1 to 20. Their quests
  // are therefore chosen with the new weapon in the inventory.
  EXPECT_TRUE(questsFrom(30).contains(FIVE_WITH_A_SHOTGUN));
}

// A weapon's upgrade takes effect at once: 1041 replaces 41 in the kit as well as in the
// inventory. That of a killstreak is under way for 1800 seconds, and only then, or for gold, takes
// its place in the kit.
TEST_F(LocalServerTest, UpgradesTakeThePlaceOfWhatTheyImprove) {
  const int me = LogIn()["user_id"];
  EXPECT_EQ(Fetch("buy/bweapupg/&id=1&lvl=2")["code"], 118) << "not yet";
  EXPECT_TRUE(Fetch("buy/bweapupg/&id=1&lvl=1")["result"]);
  // The first level costs 1750 of the 6000 credits. The refused second level cost nothing.
  EXPECT_EQ(Purse(), 4250);
  EXPECT_EQ(Fetch("pl/i/")["ukit"]["we"][0]["s1"], 1041);
  EXPECT_EQ(Fetch("pl/inv/")["data"]["we"][0]["id"], 1041);
  EXPECT_EQ(Fetch("pl/inv/")["data"]["we"][0]["s6"], 42) << "with its parts";

  {
    const auto held = _server->Hold();
    (*_server->TheWorld().Find(me))["info"]["vcur"] = 10000;
  }
  EXPECT_TRUE(Fetch("buy/bkillupg/&id=1&lvl=1")["result"]);
  EXPECT_EQ(Fetch("pl/inv/")["data"]["ks"][0]["u_eD"], NOON + 1800);
  EXPECT_FALSE(Fetch("buy/bkillupg/&id=1&lvl=1")["result"]) << "under way";
  EXPECT_FALSE(Fetch("upg/cks/&id=1")["result"]);
  // Without frc the request is refused as long as the time isn't over; with it the rest of the
  // wait is paid for.
  EXPECT_EQ(Fetch("upg/cks/&frc=1&id=1")["cst"], 6);
  EXPECT_EQ(Fetch("pl/i/")["ukit"]["ks"][0]["s1"], 12);
  EXPECT_TRUE(Fetch("buy/babil/&id=1")["result"]);
  EXPECT_EQ(Fetch("pl/bd/")["abi"], (Json{{{"i", 1}, {"l", 1}}}));
}

// Asks for each reward twice, or before it is earned, and follows the purse along. Amounts are
// counted from the purse before the daily reward, so each sum includes all those above it.
TEST_F(LocalServerTest, RewardsAreTakenOnce) {
  const int me = LogIn()["user_id"];
  const Json quest = *_server->TheWorld().Goods.Find("quests", "i", Fetch("pl/i/")["dcon"]["c1"]);
  const Json reward = Fetch("contract/cc/&ind=1");
  EXPECT_EQ(reward["rV"], quest["rV"]);
  EXPECT_FALSE(Fetch("contract/cc/&ind=1")["result"]);
  const Json other = Fetch("contract/chc/&ind=2&ads=3")["id"];
  EXPECT_EQ(Fetch("pl/i/")["dcon"]["c2"], other);

  const int before = Purse();
  EXPECT_TRUE(Fetch("sea/dbc/")["result"]);
  EXPECT_EQ(Purse(), before + 100);
  EXPECT_FALSE(Fetch("sea/dbc/")["result"]) << "tomorrow";
  EXPECT_TRUE(Fetch("sea/c/&sid=2&st=1")["result"]);
  EXPECT_FALSE(Fetch("sea/c/&sid=2&st=1")["result"]);
  EXPECT_FALSE(Fetch("sea/c/&sid=2&st=2")["result"]) << "too few points";
  // Refused because the achievement isn't there yet. The block below enters it as reached but not
  // rewarded, after which the same request succeeds.
  EXPECT_FALSE(Fetch("pl/ra/&id=1")["result"]);
  {
    const auto held = _server->Hold();
    server::World& world = _server->TheWorld();
    (*world.Find(me))["achievements"].push_back({{"i", 1}, {"v", 10}, {"c", true}, {"r", false}});
    server::GainExperience(world, *world.Find(me), 2500);
  }
  Client link;
  ASSERT_TRUE(link.Connect(_server->Address("gm"), "GM", _logInData));
  // Nothing is asked on this link: the event comes by itself after connecting, with what happened
  // while there was no link.
  EXPECT_TRUE(link.NextEvent()[213].Get<Table>().Get<Table>(std::uint8_t{52}).Has(server::SaveKey::Events))
      << "he reached a level while the link was down";
  EXPECT_EQ(Purse(), before + 600);
  EXPECT_TRUE(Fetch("pl/ra/&id=1")["result"]);
  EXPECT_EQ(Purse(), before + 650);

  const Json info = Fetch("pl/i/&ai=1");
  EXPECT_EQ(info["info"]["lvl"], 3);
  ASSERT_EQ(info["evs"].size(), 2);
  EXPECT_EQ(info["evs"][1]["d"], "{\"lvl\":3}");
  // Taking the reward of an event pays 100 and removes that event, so one of the two is left.
  EXPECT_TRUE(Fetch("pl/cev/&ei=1&et=10")["result"]);
  EXPECT_EQ(Purse(), before + 750);
  EXPECT_EQ(Fetch("pl/i/&ai=1")["evs"].size(), 1);
}

// Covers what a name may be, then how often it can be changed. The names go in a form, so an
// ampersand or letters of other scripts must come back just as they were sent.
TEST_F(LocalServerTest, NamesAreUniqueAndCount) {
  LogIn();
  const std::vector<std::pair<std::string, int>> refused = {
      {"ab", 301},
      {"Seventeen letters", 301},
      {"Hazel", 302},
      {"Zoë\nHazel", 300},
      {"\u00A0\u00A0\u00A0", 300},        // blanks that don't break
      {"\u3000\u200B\u202E\uFEFF", 300},  // a wide one, and what has no width
      {"\u3164\u2800\u115F", 300},        // letters and symbols that are empty
      {"\u0301\uFE0F\U000E0100", 300}};   // marks on nothing
  for (const auto& [name, code] : refused) {
    EXPECT_EQ(Fetch("pl/snamef/", {{"name", name}})["err"][0], code) << name;
  }
  EXPECT_TRUE(Fetch("pl/snamef/", {{"name", "Zoë & Co"}})["result"]);
  EXPECT_EQ(Fetch("pl/i/")["info"]["un"], "Zoë & Co");
  EXPECT_EQ(Fetch("pl/snamef/", {{"name", "Another"}})["err"][0], 300) << "only one is free";
  EXPECT_TRUE(Fetch("pl/snamep/", {{"name", "م 李 🦉"}})["result"]);
  EXPECT_TRUE(Fetch("pl/snamep/", {{"name", "Another"}})["result"]);
  // The 120 gold of a new player pay for two changes and not for a third, so the two before have
  // to be charged in full.
  EXPECT_EQ(Fetch("pl/snamep/", {{"name", "A third"}})["err"][0], 101) << "there is no gold left";
  EXPECT_EQ(Fetch("account/searcname/", {{"v", "Anoth"}})["names"].size(), 1);
  const Json leagues = Fetch("stats/league/");
  EXPECT_EQ(leagues["u"]["n"], "Another");
  EXPECT_EQ(leagues["c6"], leagues["l6"].size());
  EXPECT_FALSE(Fetch("stats/ybest/")["yb"].empty());
}

// Connects to one address under different application names, and each gets its own behaviour:
// "PING" needs no login, "ROOMS" sends a list and then its changes, and "BATTTLE" gives the
// configuration.
TEST_F(LocalServerTest, BattleServerTellsPingRoomsAndConfiguration) {
  LogIn();
  const std::string battle = _server->Address("battle");
  Client ping;
  ASSERT_TRUE(ping.Connect(battle, "PING"));
  EXPECT_TRUE(ping.Ask(230)[1].Get<bool>());

  Client stranger;
  ASSERT_TRUE(stranger.Connect(battle, "ROOMS", Parameters{{241, 1001}, {240, "guess"}}));
  EXPECT_EQ(stranger.Ask(230).ReturnCode, -2);

  int id = 0;
  {
    const auto held = _server->Hold();
    // Added before the link exists, so that the room arrives in the full list. Its removal comes
    // later and therefore as an update.
    id = _server->TheRooms().Add({.Map = "Port", .Users = 3});
  }
  Client rooms;
  ASSERT_TRUE(rooms.Connect(battle, "ROOMS", _logInData));
  EXPECT_TRUE(rooms.Ask(230)[1].Get<bool>());
  const engine::EventData list = rooms.NextEvent();
  EXPECT_EQ(list.Code, 252);
  const auto room = list[245].Get<Table>().Get<std::vector<engine::Value>>(std::int32_t{id});
  ASSERT_EQ(room.size(), 13);
  EXPECT_EQ(room[0].Get<std::string>(), "Port");
  EXPECT_EQ(room[6].Convert<int>(), 3);
  {
    const auto held = _server->Hold();
    _server->TheRooms().Remove(id);
  }
  const engine::EventData& update = rooms.NextEvent();
  EXPECT_EQ(update.Code, 251);
  EXPECT_TRUE(update[245].Get<Table>().Has(std::int32_t{id}));
  // A room that is gone is still in the update, with null as its value. A client that ignored
  // nulls would go on showing it.
  EXPECT_TRUE(update[245].Get<Table>().At(std::int32_t{id}).IsNull());

  Client player;
  // The name has three T's in the middle and has to be sent that way.
  ASSERT_TRUE(player.Connect(battle, "BATTTLE", _logInData));
  const engine::OperationResponse configuration = player.Ask(99);
  // Keys are looked up with their exact type: bytes for the members, a 32-bit number for the
  // league.
  const auto byte = [](int key) { return static_cast<std::uint8_t>(key); };
  const Table league = configuration[100].Get<Table>().Get<Table>(byte(2)).Get<Table>(std::int32_t{0});
  EXPECT_EQ(league.Get<Table>(byte(2)).Get<float>(byte(1)), 40) << "experience for a kill";
  const Table gunGame = configuration[102].Get<Table>().Get<Table>(byte(64));
  // The two lists belong together by position, so they need the same length.
  EXPECT_EQ(gunGame.Get<std::vector<std::int16_t>>(byte(2)).size(),
            gunGame.Get<std::vector<std::uint8_t>>(byte(3)).size());
  EXPECT_EQ(configuration[103].Get<Table>().At(byte(10)).Convert<int>(), 250);
}

// Sets up one fault after another and checks what a client notices of it, and whether the server
// has done its work all the same.
TEST_F(LocalServerTest, GoesWrongAsItIsTold) {
  LogIn();
  const int before = Purse();
  // The fault ends by itself after two requests, so the third gets a normal answer.
  _server->Break("pl/inv/", {.What = Fault::Kind::Refuse, .Code = 55, .Times = 2});
  EXPECT_EQ(Fetch("pl/inv/")["code"], 55);
  EXPECT_EQ(Fetch("pl/inv/")["result"], false);
  EXPECT_EQ(Fetch("pl/inv/")["result"], true);
  _server->Break("pl/inv/", {.What = Fault::Kind::Answer, .Text = "nonsense", .Status = 500});
  Fetch("pl/inv/");
  EXPECT_EQ(_error, "HTTP error 500");
  // An ignored purchase and a lost one look alike to the client, as both end in an error. The
  // purse shows the difference: ignoring leaves it alone, losing takes the 40 credits and drops
  // only the answer.
  _server->Break("buy/bgr/", {.What = Fault::Kind::Ignore});
  Fetch("buy/bgr/&id=10&d=1");
  EXPECT_NE(_error, "");
  EXPECT_EQ(Purse(), before);
  _server->Break("buy/bgr/", {.What = Fault::Kind::Lose});
  Fetch("buy/bgr/&id=10&d=1");
  EXPECT_NE(_error, "");
  EXPECT_EQ(Purse(), before - 40);
  _server->Break("pl/bd/", {.What = Fault::Kind::Delay, .Milliseconds = 50});
  const auto begin = std::chrono::steady_clock::now();
  EXPECT_EQ(Fetch("pl/bd/")["result"], true);
  EXPECT_GE(std::chrono::steady_clock::now() - begin, std::chrono::milliseconds(50));
  EXPECT_EQ(_server->TheWeb().Requests().back(), "pl/bd/");

  Client link;
  ASSERT_TRUE(link.Connect(_server->Address("battle"), "PING"));
  _server->Break("battle/230", {.What = Fault::Kind::Refuse, .Code = -20});
  EXPECT_EQ(link.Ask(230).ReturnCode, -20);
  _server->Break("battle/230", {.What = Fault::Kind::Delay, .Milliseconds = 20});
  // Sent without Ask, because this test has to call Run itself while it waits. The refused answer
  // from before is still in the list, so the late one is the second.
  link.Peer.Send(230, {});
  ASSERT_TRUE(link.Await([&] {
    Run();
    return link.Responses.size() == 2;
  }));
  EXPECT_EQ(link.Responses.back().ReturnCode, 0);
  _server->Drop("battle", StatusCode::DisconnectByServerUserLimit);
  EXPECT_TRUE(link.Await([&] { return link.Peer.State() == engine::PeerState::Disconnected; }));
  // The reason comes before the general disconnect, so a client can tell why before it starts to
  // clean up.
  EXPECT_THAT(link.Statuses,
              ElementsAre(StatusCode::Connect, StatusCode::DisconnectByServerUserLimit, StatusCode::Disconnect));
}

// A wrong key doesn't make the connection fail. The stranger gets in, receives a single event with
// code 31 and is then cut off, so the event has to arrive before the end of the link.
TEST_F(LocalServerTest, GameLogicServerSendsStrangersAway) {
  Client link;
  link.Peer.Connect(_server->Address("gm"), "GM", Parameters{{241, 5}, {240, "guess"}, {235, 1}});
  EXPECT_TRUE(link.Await([&] { return !link.Statuses.empty() && link.Statuses.back() == StatusCode::Disconnect; }));
  ASSERT_EQ(link.Events.size(), 1);
  EXPECT_EQ(link.Events[0][213].Get<Table>().Get<std::uint8_t>(std::uint8_t{53}), 31);
}

// Every number by which one list speaks of another has to lead somewhere.
TEST(CatalogueTest, HoldsTogether) {
  // The path is relative, so the tests must run from the folder that has content in it.
  const server::Catalogue goods("content/Server");
  struct Link {
    const char* From;
    const char* Key;
    const char* To;
    const char* Id;
  };
  for (const Link& link : std::vector<Link>{{"weapons", "bS6", "weapon parts", "id"},
                                            {"weapon upgrades", "w_id", "weapons", "w_id"},
                                            {"weapon upgrades", "rw_id", "weapons", "w_id"},
                                            {"weapon upgrades", "bid", "blueprints", "i"},
                                            {"wear upgrades", "w_id", "wears", "w_id"},
                                            {"wear upgrades", "rw_id", "wears", "w_id"},
                                            {"killstreak upgrades", "sid", "killstreaks", "i"},
                                            {"killstreak upgrades", "rid", "killstreaks", "i"},
                                            {"season steps", "season", "seasons", "i"},
                                            {"gun game", "w", "weapons", "w_id"}}) {
    for (const Json& row : goods.List(link.From)) {
      // Zero stands for no reference, and a row without this member counts as zero, so neither has
      // to be found.
      const int id = row.value(link.Key, 0);
      EXPECT_TRUE(id == 0 || goods.Find(link.To, link.Id, id) != nullptr) << link.From << " " << link.Key << " " << id;
    }
  }
  for (const Json& map : goods.List("maps")) {
    const std::string scene = "content/Scenes/" + map["n"].get<std::string>() + ".scene";
    // A map that is switched off may do without its scene.
    EXPECT_TRUE(map["ena"] == false || std::ifstream(scene).good()) << scene;
  }
  for (const Json& set : goods.List("sets")) {
    // The items of a set are JSON within a string, so they need parsing of their own. Kind 1
    // refers to a weapon, others to a wear.
    for (const Json& item : Json::parse(set["items"].get<std::string>())) {
      EXPECT_NE(goods.Find(item["it"] == 1 ? "weapons" : "wears", "w_id", item["id"]), nullptr) << item;
    }
  }
  for (const char* list : {"weapons", "weapon parts", "wears", "grenades", "boosters", "maps"}) {
    std::set<int> ids;
    for (const Json& row : goods.List(list)) {
      // The id has a different name from list to list, such as w_id for weapons and id for weapon
      // parts, so the first member is taken for it. It has to stay the first in these rows.
      EXPECT_TRUE(ids.insert(row.begin()->get<int>()).second) << list << row;
    }
  }
}

// Compares the file with the catalogue's terms byte for byte, so any change to them asks for the
// file to be written again. A missing file reads as empty and fails too.
TEST(CatalogueTest, ClientKnowsTheNamesOfWhatIsOnOffer) {
  std::ifstream file("content/Localisation/Offers.json");
  EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}), server::Catalogue("content/Server").Terms())
      << "write it anew: build/debug/server --terms content/Localisation/Offers.json";
}

// Each case is a header and one row that can't be read. The message has to give file, line and the
// cell itself. Cells are parted by two spaces, so "3 shells" with one space is a single cell.
TEST(CatalogueTest, NamesTheLineThatItCantRead) {
  const std::vector<std::pair<std::string, std::string>> cases = {
      {"id=i  type=t/weapon type\n1  spoon", "unknown weapon type \"spoon\""},
      {"id=i\none", "unknown number \"one\""},
      {"id=i\n1  2", "more cells than columns"},
      {"id=i  next=n\n1", "fewer cells than columns"},
      {"fits=f/ids\nhandgun", "unknown id or weapon type \"handgun\""},
      {"free=f/flag\nYes", "unknown flag \"Yes\""},
      {"price=sc/price\n3 shells", "unknown price \"3 shells\""},
      {"a=b/c\nd", "unknown kind of column \"c\""}};
  // An array rather than a pointer to the literal, because mkdtemp writes the final name over the
  // X's.
  char folder[] = "/tmp/catalogue-XXXXXX";
  ASSERT_NE(mkdtemp(folder), nullptr);
  const std::string file = std::string(folder) + "/Goods.txt";
  const std::string newPlayer = std::string(folder) + "/NewPlayer.json";
  std::ofstream(newPlayer) << "{}";
  for (const auto& [text, message] : cases) {
    // Three lines come before the text, its header is the fourth and its row the fifth, which is
    // why each message expects 5. The stream is a temporary, so the file is closed before the
    // catalogue reads it.
    std::ofstream(file) << "[names of weapon type]\nknife  1\n[things]\n" << text << "\n";
    try {
      server::Catalogue goods(folder);
      // Reached only if the catalogue took the text without complaint.
      ADD_FAILURE() << message;
    } catch (const std::runtime_error& error) {
      EXPECT_EQ(error.what(), file + ":5: " + message);
    }
  }
  // As other editors save it.
  std::ofstream(file) << "\xEF\xBB\xBF[things]\r\nid=i  free=f/flag\r\n \r\n-1.5e3  yes\r\n";
  // The byte order mark, the carriage returns and the line with just a space have to vanish, while
  // -1.5e3 becomes -1500 and yes becomes true.
  EXPECT_EQ(server::Catalogue(folder).List("things"), Json::parse(R"([{"i": -1500.0, "f": true}])"));
  std::remove(file.c_str());
  std::remove(newPlayer.c_str());
  // A folder can only be removed when it is empty, so both files go first.
  std::remove(folder);
}

}  // namespace
