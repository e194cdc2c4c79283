/*
 * Drives GMNetworkManager against a server that runs within the test, and looks at both ends of
 * the link. The fixture logs a device in over HTTP, hands the returned servers to
 * ServerConfigManager and records what the manager tells through its events. Changes go out with a
 * signature from the server's world and are found again in its list of taken changes, while raised
 * events travel the other way. Frames have to be run by hand, so the tests wait with Await or Idle
 * and hold the server while they touch its state.
 */
#include "boot/Auth.h"
#include "data/catalogue/Supplies.h"
#include "data/config/Configuration.h"
#include "data/json/Auth.h"
#include "data/json/Catalogue.h"
#include "data/json/Inventory.h"
#include "engine/http/Http.h"
#include "engine/json/Json.h"
#include "engine/services/Push.h"
#include "engine/text/Format.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/realtime/ServerConfigManager.h"
#include "network/web/WebUrls.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "server/GameLogic.h"
#include "server/LocalServer.h"
#include "tests/support/Support.h"

namespace {

using engine::Parameters;
using engine::StatusCode;
using engine::Table;
using GameLogic::JSON::JSON_Auth;
using GameLogic::JSON::JSON_SrvItem;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using Vexil::Network::Config::ServerConfigManager;
using Vexil::Network::Nexar::GM::GameLogicErrorType;

// Value of the second field of a server entry, which sorts it into the list that this link reads.
constexpr int GAME_LOGIC = 1;

// The manager of the link, against the local server.
class GMLinkTest : public test::EngineTest {
 protected:
  // The log-in comes first because it fills the session, the user's number and the server list.
  // The tests call Connect themselves, so they can still change these before the first try.
  GMLinkTest() {
    LogIn("device");
    _gm->Init();
    _gm->Restart();
    // Writes down the current server at each change of state, not at each try. One connection can
    // therefore leave the same number more than once.
    _gm->OnChangeConnectionState.Add(&_ear, "state", [this] { _visited.push_back(_gm->CurrentServerInfo()->ID()); });
    _gm->OnConnectionFailed.Add(&_ear, "failed", [this] { ++_failures; });
    _gm->OnErrorEvent.Add(&_ear, "error", [this](GameLogicErrorType type, const std::string& message) {
      _errors.push_back(NameOf(type) + " " + message);
    });
    _gm->OnBuyGrenadeDoneEvent.Add(&_ear, "grenade", [this] { ++_grenades; });
  }

  // Frames go by much faster than the clock, so that the waits between two tries are short.
  template <class Test>
  bool Await(Test test) {
    // At most 20,000 frames with a pause of a millisecond, so a failing wait lasts at least twenty
    // seconds. The condition is asked once more at the end, and the caller has to check the
    // result.
    for (int i = 0; i < 20'000 && !test(); ++i) {
      Run();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return test();
  }
  bool AwaitConnection() {
    return Await([this] { return _gm->Connected(); });
  }

  // Long enough for a try that shouldn't happen, also for the server.
  void Idle() {
    // Runs 400 frames, at least 0.4 seconds, without looking for anything. It precedes checks that
    // something did not happen.
    for (int i = 0; i < 400; ++i) {
      Run();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  // Also used in the middle of a test to change the user. A failed ASSERT leaves only this method,
  // not the test that called it.
  void LogIn(const std::string& device) {
    const auto request =
        engine::Http::PostForm(_server.Url() + "auth/reg/&v=1.2&type=android", {{"data[did]", device}});
    request->Send();
    ASSERT_TRUE(Await([&] { return request->IsDone(); }));
    const JSON_Auth answer = *engine::Json::Read<JSON_Auth>(request->Body());
    Auth::SetSession(answer.user_id, answer.key);
    LocalUser::SetUserID(static_cast<int>(answer.user_id));
    // Takes away a server that an earlier test may have pinned, so that the list from this log-in
    // counts.
    ServerConfigManager::Instance().SetGameLogicServerForTest(nullptr);
    ServerConfigManager::Instance().Update(answer.srvs, "EU");
    _servers = answer.srvs;
  }

  // Signs for whoever is the current user at the time of the call. That user must be known to the
  // server's world, because the result of Find is dereferenced.
  std::string Sign(server::Change change) {
    const auto held = _server.Hold();
    server::World& world = _server.TheWorld();
    return world.Sign(*world.Find(LocalUser::UserID()), static_cast<int>(change));
  }
  // The changes that the server took, each as the player's number and the operation.
  std::vector<std::pair<int, int>> Taken() {
    const auto held = _server.Hold();
    std::vector<std::pair<int, int>> taken;
    for (const server::World::TakenChange& change : _server.TheWorld().Taken) {
      // A refused change fails the test here, so callers need to compare only the player and the
      // number of the operation.
      EXPECT_TRUE(change.IsAccepted) << NameOf(change.Operation);
      taken.emplace_back(change.Player, static_cast<int>(change.Operation));
    }
    return taken;
  }
  // Sends to the first "gm" link. There must be one, so a test waits for the connection before it
  // calls this.
  void Raise(const engine::EventData& event) {
    const auto held = _server.Hold();
    _server.Links("gm").front()->Raise(event);
  }
  // An event of a save.
  engine::EventData Save(const Table& saved, int user = LocalUser::UserID()) {
    // The saved values lie two tables deep, under 213 and then under the byte key 52. The default
    // user is read anew at each call, so it follows a later log-in.
    return {205, {{241, user}, {213, Table{{std::uint8_t{52}, saved}}}}};
  }

  // Declared first, so that it is up before the constructor's body logs in and is destroyed after
  // the other members.
  server::LocalServer _server;
  std::vector<JSON_SrvItem> _servers;
  engine::Ref<GMNetworkManager> _gm = engine::Object::Create("links")->Add<GMNetworkManager>();
  engine::EventTarget _ear;
  std::vector<int> _visited;
  std::vector<std::string> _errors;
  int _failures = 0;
  int _grenades = 0;
};

TEST_F(GMLinkTest, LogsInWithTheSessionOverTcpOrUdp) {
  for (const bool hasTcp : {true, false}) {
    JSON_SrvItem server = _servers.front();
    // Multiplying by the bool keeps the port or makes it 0. In the second pass only the UDP port
    // is left to connect to.
    server.tcp *= hasTcp;
    ServerConfigManager::Instance().Update({server}, "EU");
    _gm->Connect();
    ASSERT_TRUE(AwaitConnection());
    const auto links = _server.Links("gm");
    ASSERT_EQ(links.size(), 1);
    EXPECT_EQ(links.front()->Application(), "GM");
    EXPECT_NE(links.front()->Me(), nullptr) << "the key was right";
    EXPECT_EQ(links.front()->PlayerId(), LocalUser::UserID());
    _gm->Dispose();
    // The server notices the end of the link a little later. Without this wait the next pass could
    // count the old link as well and find two.
    ASSERT_TRUE(Await([this] { return _server.Links("gm").empty(); }));
    _gm->Restart();
  }
}

TEST_F(GMLinkTest, ChangesGoOutOnceAndInOrderWhateverTheLinkDoes) {
  const int me = LocalUser::UserID();
  // False means that the change did not go out at once. It is kept all the same, and turns up
  // first in the list at the end.
  EXPECT_FALSE(_gm->BuyWeapon(Sign(server::Change::BuyWeapon))) << "not connected yet";
  EXPECT_FALSE(_gm->SetWeapon(Sign(server::Change::UserKitSetWeapon)));
  // An empty signature is not kept, so SetWear has no entry among the six that are expected.
  EXPECT_FALSE(_gm->SetWear("")) << "nothing to send";
  _gm->Connect();
  ASSERT_TRUE(AwaitConnection());
  EXPECT_TRUE(_gm->BuyGrenade(Sign(server::Change::BuyGrenade)));
  // The link ends between two changes.
  _gm->Disconnect();
  EXPECT_FALSE(_gm->SetGrenade(Sign(server::Change::UserKitSetGrenade)));
  ASSERT_TRUE(Await([this] { return !_gm->Connected(); }));
  EXPECT_FALSE(_gm->OpenChest(Sign(server::Change::OpenChest)));
  // Five are due by now: two from before the connection, one sent over it and two from around its
  // end. Nobody called Connect again, so the manager came back by itself.
  ASSERT_TRUE(Await([&] { return Taken().size() == 5; }));
  // It ends after they arrived.
  _server.Drop("gm");
  ASSERT_TRUE(Await([this] { return !_gm->Connected(); }));
  ASSERT_TRUE(AwaitConnection());
  EXPECT_TRUE(_gm->SetFlagRequest(Sign(server::Change::SetFlag)));
  ASSERT_TRUE(Await([&] { return Taken().size() == 6; }));
  // A change that was sent twice would arrive during this pause and make the list longer than six.
  Idle();
  // The numbers stand in the order of the calls: BuyWeapon, SetWeapon, BuyGrenade, SetGrenade,
  // OpenChest, SetFlagRequest.
  EXPECT_THAT(Taken(), ElementsAre(std::pair(me, 102), std::pair(me, 99), std::pair(me, 108), std::pair(me, 97),
                                   std::pair(me, 101), std::pair(me, 107)));
  for (const std::string& line : TakeLog()) {
    EXPECT_THAT(line, testing::Not(HasSubstr(Auth::Key())));
  }
}

// A link that dies without a word is noticed after ten seconds, and has lost what it took meanwhile.
TEST_F(GMLinkTest, ChangesWaitWhileTheServerIsSilent) {
  _gm->Connect();
  ASSERT_TRUE(AwaitConnection());
  const int me = LocalUser::UserID();
  // What the first word from the server brings about comes after what waits.
  std::string card;
  // The handler sends a change from within an event. It takes the signature by reference, because
  // a new one is made in each pass.
  _gm->OnErrorEvent.Add(&_ear, "first word", [&](const auto&...) { _gm->SetCardRequest(card); });
  // In the first pass the server merely pauses and the link survives. In the second it is dropped
  // before the server speaks again.
  for (const bool dies : {false, true}) {
    {
      // The server stands still until this goes out of scope at the end of the block. Sign and
      // Raise take their own hold meanwhile, so holds of one thread must nest.
      const auto held = _server.Hold();
      _server.TheWorld().Taken.clear();
      // Past this ping the link still counts as connected, but changes are kept back. That is why
      // the next two calls return false.
      ASSERT_TRUE(Await([this] { return _gm->Ping() > 2000; }));
      EXPECT_FALSE(_gm->BattleRewardX2(Sign(server::Change::BattleRewardX2)));
      EXPECT_FALSE(_gm->SetFlagRequest(Sign(server::Change::SetFlag)));
      card = Sign(server::Change::SetCard);
      Raise({204, {{241, 0}, {213, Table{{std::uint8_t{53}, std::uint8_t{32}}}}}});
      if (dies) {
        _server.Drop("gm");
      }
    }
    ASSERT_TRUE(Await([&] { return Taken().size() == 3; }));
    Idle();
    // SetCard (106) comes last although it was triggered by the first event. Sent ahead of the
    // kept changes, it would stand before 117 and 107.
    EXPECT_THAT(Taken(), ElementsAre(std::pair(me, 117), std::pair(me, 107), std::pair(me, 106)));
  }
}

TEST_F(GMLinkTest, ChangesOutliveAServerThatRefusesThePlayer) {
  const std::string key = Auth::Key();
  EXPECT_FALSE(_gm->BuyWeapon(Sign(server::Change::BuyWeapon)));
  // The wrong key makes the server refuse the log-in, while the change from above is still
  // waiting.
  Auth::SetSession(Auth::UserID(), "over");
  _gm->Connect();
  ASSERT_TRUE(Await([this] { return !_errors.empty(); }));
  Auth::SetSession(Auth::UserID(), key);
  // No second Connect is needed: with the right key back, the manager's next try gets in and
  // delivers the change.
  EXPECT_TRUE(Await([this] { return Taken().size() == 1; }));
}

TEST_F(GMLinkTest, NothingGoesOutUnderAnotherUser) {
  const std::string signature = Sign(server::Change::BuyWeapon);
  EXPECT_FALSE(_gm->BuyWeapon(signature));
  // From here on there is another user, and the purchase signed for the first one must be dropped
  // instead of sent.
  LogIn("another device");
  EXPECT_FALSE(_gm->SetFlagRequest(Sign(server::Change::SetFlag)));
  _gm->Connect();
  ASSERT_TRUE(AwaitConnection());
  EXPECT_TRUE(_gm->SetCardRequest(Sign(server::Change::SetCard)));
  // The flag waited for the connection and the card went out over it. A third entry would be the
  // purchase of the first user.
  ASSERT_TRUE(Await([&] { return Taken().size() == 2; }));
  EXPECT_THAT(Taken(), ElementsAre(std::pair(LocalUser::UserID(), 107), std::pair(LocalUser::UserID(), 106)));
  for (const std::string& line : TakeLog()) {
    EXPECT_THAT(line, testing::Not(HasSubstr(signature)));
  }
}

TEST_F(GMLinkTest, AChangeWithoutASignatureIsLogged) {
  EXPECT_FALSE(_gm->BuyWeaponUpgrade(""));
  Run();
  EXPECT_THAT(TakeLog(), Contains(HasSubstr("BuyWeaponUpgrade without a signature")));
  // This one returns false as well, so only the log tells a missing signature from a change that
  // waits.
  EXPECT_FALSE(_gm->BuyWeaponUpgrade(Sign(server::Change::BuyWeaponUpgrade)));
  Run();
  EXPECT_THAT(TakeLog(), testing::Not(Contains(HasSubstr("without a signature")))) << "It goes out later";
}

TEST_F(GMLinkTest, SavesReachThePlayerAndHisThings) {
  const auto grenade = std::make_shared<Grenade>(GameLogic::JSON::JSON_Grenade{.id = 5});
  // Two pieces are owned, just as many as the save below takes away.
  grenade->ChangeCount(2, false);
  Inventory::Instance().Grenades() = {grenade};
  LocalUser::SetVCur(100);
  LocalUser::SetTrophies(20);
  _gm->Connect();
  ASSERT_TRUE(AwaitConnection());
  const int level = LocalUser::Level();

  using Counts = engine::Dictionary<std::int16_t, std::int16_t>;
  // Key 4 adds 50 to the 100 credits, and key 2 raises the level by one. Key 8 takes 30 from 20
  // trophies, which ends at 0 and not at -10. Of the counts, grenade 5 loses its two pieces, and 6
  // is not in the inventory and gives an error.
  Raise(Save({{std::uint8_t{1}, Parameters{{8, -30}, {4, 50}, {2, std::uint8_t{1}}}},
              {std::uint8_t{81}, Counts{{5, 2}, {6, 1}}}}));
  ASSERT_TRUE(Await([] { return LocalUser::VCur() == 150; }));
  EXPECT_EQ(LocalUser::Trophies(), 0);
  EXPECT_EQ(LocalUser::Level(), level + 1);
  EXPECT_EQ(grenade->Count(), 0);
  EXPECT_FALSE(grenade->IsBuyed());
  EXPECT_THAT(TakeErrors(), Contains("Grenade with id: 6 not found"));

  // None of these changes anything, nor ends the link.
  Raise(Save({{std::uint8_t{1}, Parameters{{4, 1000}}}}, LocalUser::UserID() + 1));
  Raise(Save({{std::uint8_t{1}, 7}}));
  Raise({205, {{241, LocalUser::UserID()}}});
  Raise({205, {}});
  Raise({99, {{241, LocalUser::UserID()}}});
  // One more credit serves as a marker. Once 150 has become 151, the faulty saves before it have
  // been read, and the 1000 of the other user was not added.
  Raise(Save({{std::uint8_t{1}, Parameters{{4, 1}}}}));
  ASSERT_TRUE(Await([] { return LocalUser::VCur() != 150; }));
  EXPECT_EQ(LocalUser::VCur(), 151);
  EXPECT_TRUE(_gm->Connected());

  // The kills of the day are a score.
  Configuration::SetEnableFirebaseAnalytic(true);
  const auto cloud = engine::Push::Use<engine::DesktopPush>();
  // Two values come in under key 20, yet a single event is expected in the analytics.
  Raise(Save({{std::uint8_t{20}, Parameters{{21, 5}}}}));
  Raise(Save({{std::uint8_t{20}, Parameters{{22, 7}}}}));
  ASSERT_TRUE(Await([&cloud] { return !cloud->Events.Events.empty(); }));
  ASSERT_EQ(cloud->Events.Events.size(), 1);
  EXPECT_EQ(cloud->Events.Events.front().Name, "post_score");

  // The web server knows more.
  WebUrls::UseServer(_server.Url());
  WebUrls::SetSessionKey(Format("jexid={0}&jexkey={1}", LocalUser::UserID(), Auth::Key()));
  // This save brings no number itself. The maximum of experience becomes positive once the user's
  // record has been fetched from the web server.
  Raise(Save({{std::uint8_t{70}, true}}));
  EXPECT_TRUE(Await([] { return LocalUser::MaxExp() > 0; }));
}

// After a lost link, while his record is read anew, each save is also asked whether it tells something.
TEST_F(GMLinkTest, OneOddValueCostsNoneOfTheOthersInASave) {
  const auto booster = std::make_shared<Booster>(GameLogic::JSON::JSON_Booster{.id = 5});
  booster->ChangeCount(9, false);
  Inventory::Instance().Boosters() = {booster};
  LocalUser::SetVCur(100);
  LocalUser::SetTrophies(20);
  _gm->Connect();
  ASSERT_TRUE(AwaitConnection());
  using Counts = engine::Dictionary<std::int16_t, std::int16_t>;
  // The second pass sends the same save after the link has been lost and found again.
  for (const bool wasLost : {false, true}) {
    if (wasLost) {
      _server.Vanish("gm");
      ASSERT_TRUE(Await([this] { return !_gm->Connected(); }));
      ASSERT_TRUE(AwaitConnection());
    }
    // The first save changes these values, so they are read anew for the second. The first pass
    // goes from 100 to 150 credits, from 20 to 50 trophies and from 9 to 7 boosters.
    const int credits = LocalUser::VCur();
    const int trophies = LocalUser::Trophies();
    const int count = booster->Count();
    // Two texts and 70,000, which is too large for 16 bits, stand before the good keys 4 and 8. A
    // reader that stopped at the first odd value would miss those and the boosters.
    Raise(Save({{std::uint8_t{1}, Parameters{{7, "Port"}, {3, "much"}, {2, 70'000}, {4, 50}, {8, 30}}},
                {std::uint8_t{82}, Counts{{5, 2}}}}));
    EXPECT_TRUE(Await([&] { return booster->Count() == count - 2; })) << wasLost;
    EXPECT_EQ(LocalUser::VCur(), credits + 50);
    EXPECT_EQ(LocalUser::Trophies(), trophies + 30);
  }
}

TEST_F(GMLinkTest, ErrorsAndPurchasesReachTheirReaders) {
  _gm->Connect();
  ASSERT_TRUE(AwaitConnection());
  // Key 53 holds the kind of error and 54 its words. Without words the recorded text ends in a
  // blank, as in "DataReadError ".
  Raise({204, {{241, 0}, {213, Table{{std::uint8_t{53}, std::uint8_t{35}}, {std::uint8_t{54}, "twice"}}}}});
  Raise({204, {{241, 0}, {213, Table{{std::uint8_t{53}, std::uint8_t{32}}}}}});
  // That of a save and its words may stand in two tables.
  const Table error{{std::uint8_t{53}, std::uint8_t{34}}};
  Raise(Save(error));
  Raise({205, {{241, LocalUser::UserID()}, {213, Table{{std::uint8_t{52}, error}, {std::uint8_t{54}, "full"}}}}});
  ASSERT_TRUE(Await([this] { return _errors.size() == 4; }));
  EXPECT_THAT(_errors, ElementsAre("MultijoinError twice", "DataReadError ", "SaveError ", "SaveError full"));

  // True tells only that the request went out. The server decides about the signature, so just the
  // second purchase raises the done event.
  EXPECT_TRUE(_gm->BuyGrenade("forged"));
  EXPECT_TRUE(_gm->BuyGrenade(Sign(server::Change::BuyGrenade)));
  ASSERT_TRUE(Await([this] { return _grenades > 0; }));
  EXPECT_EQ(_grenades, 1);
}

TEST_F(GMLinkTest, WalksOverTheServersWhileNoneAnswers) {
  // Nobody listens on port 1, and the last one can't even be tried.
  ServerConfigManager::Instance().Update(
      {{1, GAME_LOGIC, "127.0.0.1", "", 1, 0}, {2, GAME_LOGIC, "127.0.0.1", "", 0, 0}}, "EU");
  LocalUser::SetUserID(-1);
  _gm->Connect();
  // Nine entries reach from the first try past the point where the walk starts over. The failure
  // is reported once on the way, not at each lost try.
  ASSERT_TRUE(Await([this] { return _visited.size() == 9; }));
  EXPECT_THAT(_visited, ElementsAre(1, 1, 2, 1, 2, 1, 2, 1, 1)) << "the seventh loss begins anew";
  EXPECT_EQ(_failures, 1);

  // The server comes back, and a loss that it causes counts once: the same one is tried first.
  _servers.front().i = 3;
  // The manager is still trying, so the new list is enough and Connect isn't called again. Server
  // 3 answers, while 4 points to a dead port.
  ServerConfigManager::Instance().Update({_servers.front(), {4, GAME_LOGIC, "127.0.0.1", "", 1, 0}}, "EU");
  ASSERT_TRUE(AwaitConnection());
  _visited.clear();
  for (const StatusCode reason : {StatusCode::DisconnectByServer, StatusCode::DisconnectByServerLogic}) {
    _server.Drop("gm", reason);
    ASSERT_TRUE(Await([this] { return !_gm->Connected(); }));
    ASSERT_TRUE(AwaitConnection());
  }
  // Each of the two drops leaves two entries, one for the loss and one for the return. A 4 among
  // them would mean that the manager had moved on.
  EXPECT_THAT(_visited, ElementsAre(3, 3, 3, 3));
}

TEST_F(GMLinkTest, TriesTheNextServerFirstWhenItSwitches) {
  // Pinned and Dead are server numbers counted from 1, and 0 stands for none. Expected is the
  // server that holds the link after the switch.
  struct Case {
    int Servers, Pinned, Dead, Expected;
  };
  // The walk wraps around: from 3 of 3 it goes to 1, and if 1 is dead, on to 2. With two servers
  // and a dead 1 it ends at 2, where it began. A pinned server stays.
  for (const auto& [count, pinned, dead, expected] :
       {Case{1, 0, 0, 1}, {2, 0, 0, 1}, {3, 0, 0, 1}, {2, 0, 1, 2}, {3, 0, 1, 2}, {3, 3, 0, 3}}) {
    std::vector<JSON_SrvItem> servers(static_cast<std::size_t>(count), _servers.front());
    for (int i = 0; i < count; ++i) {
      servers[i].i = i + 1;
      if (servers[i].i == dead) {
        servers[i].tcp = 1;  // nobody listens there
      }
    }
    auto& lists = ServerConfigManager::Instance();
    lists.Update(servers, "EU");
    lists.SetGameLogicServerForTest(pinned == 0 ? nullptr : lists.GetAllGameLogicServers()[pinned - 1]);
    // With this number the link starts at the last server of each list, which fits 5 % 1 + 1 = 1,
    // 5 % 2 + 1 = 2 and 5 % 3 + 1 = 3.
    LocalUser::SetUserID(5);
    for (const bool isDown : {false, true}) {
      SCOPED_TRACE(testing::Message() << count << " servers, pinned " << pinned << ", dead " << dead
                                      << (isDown ? ", while the link is down" : ""));
      _gm->Connect();
      ASSERT_TRUE(AwaitConnection());
      EXPECT_EQ(_gm->CurrentServerInfo()->ID(), count);
      if (isDown) {
        _server.Drop("gm");
        ASSERT_TRUE(Await([this] { return !_gm->Connected(); }));
      }
      _visited.clear();
      _gm->SwitchServer();
      // The switch ends the old link first. Without this wait the next line could be satisfied by
      // the connection that is about to close.
      ASSERT_TRUE(Await([this] { return !_gm->Connected(); }));
      ASSERT_TRUE(AwaitConnection());
      EXPECT_EQ(_gm->CurrentServerInfo()->ID(), expected);
      // The dead server must have been tried and passed over. Number 0 belongs to no server, so
      // without a dead one the count is zero.
      EXPECT_EQ(std::ranges::count(_visited, dead) > 0, dead != 0);
      _gm->Dispose();
      ASSERT_TRUE(Await([this] { return _server.Links("gm").empty(); }));
      _gm->Restart();
    }
  }
}

TEST_F(GMLinkTest, StaysDownBetweenDisposeAndRestart) {
  _gm->Connect();
  ASSERT_TRUE(AwaitConnection());
  _server.Drop("gm");
  ASSERT_TRUE(Await([this] { return !_gm->Connected(); }));
  // The loss before it has already set the manager on the way to a new try, and Dispose has to
  // stop that too.
  _gm->Dispose();
  Idle();
  EXPECT_TRUE(_server.Links("gm").empty());
}

TEST_F(GMLinkTest, TheGameConnectsOnceForEachRestart) {
  const auto connected = [] { return ConnectionManager::GMNetworkManager().Connected(); };
  ConnectionManager& links = ConnectionManager::Instance();
  links.Restart();
  ASSERT_TRUE(Await(connected));
  // The second call has no effect, or the error for an existing connection would show up two lines
  // below. SetRestart then allows one more.
  links.Restart();
  links.SetRestart();
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  links.Restart();
  // Now that a restart is allowed again, it gets as far as noticing the live connection.
  EXPECT_THAT(TakeErrors(), testing::Contains("[ConnectionManager] StartWork. GMNetworkManager is already Connected"));
  // At once: the old connection is still ending.
  links.Disponse();
  links.SetRestart();
  links.Restart();
  EXPECT_FALSE(connected());
  EXPECT_TRUE(Await(connected));
  // Ends the link while the fixture's server is still there.
  links.Disponse();
}

}  // namespace
