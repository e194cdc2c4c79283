// The local server loses nothing, and no request ends it.
#include <sys/wait.h>

#include <deque>
#include <filesystem>
#include <fstream>
#include <random>

#include "tests/server/Visitor.h"

namespace test {
namespace {

using server::Json;
using testing::HasSubstr;
using testing::StartsWith;
using testing::ThrowsMessage;

constexpr const char* BUY_GRENADES = "buy/bgr/&id=10&d=1";
constexpr int THEIR_PRICE = 40;

// The server lives in an optional, so that a test can end it and start another on the same file.
// What counts is mostly the purse that the server tells after a restart, since that has to come
// from the file.
class HardshipsTest : public EngineTest {
 protected:
  static constexpr const char* PLAYERS = "new folder/players.json";

  // Enough for 2,500,000 purchases at 40, so that none is refused for lack of money.
  server::Options WithFile() const { return {.SaveFile = Folder() + PLAYERS, .Newcomer = {.Credits = 100'000'000}}; }
  // Emplace ends a former server before it starts the new one. The port may change, so a visitor
  // who stays has to be given the new one.
  int Start() { return _server.emplace(WithFile()).TheWeb().Port(); }
  static int Purse(const Visitor& visitor) { return visitor.Get("pl/i/")["info"]["vcur"]; }

  // In a process of its own; gives that and its port.
  std::pair<pid_t, int> StartApart() const {
    int ends[2];
    int port = 0;
    EXPECT_EQ(pipe(ends), 0);
    // The child has only the thread that calls fork, so the caller ends its own server first and
    // the child builds another.
    const pid_t process = fork();
    if (process == 0) {
      server::LocalServer apart(WithFile());
      port = apart.TheWeb().Port();
      std::ignore = write(ends[1], &port, sizeof port);
      // An end in case nobody kills it. _exit skips the destructors and exit handlers that the
      // child has inherited from the test process.
      sleep(60);
      _exit(EXIT_FAILURE);
    }
    // With its own writing end closed, the parent's read returns if the child dies before it
    // writes, instead of waiting forever.
    close(ends[1]);
    EXPECT_EQ(read(ends[0], &port, sizeof port), sizeof port);
    close(ends[0]);
    return {process, port};
  }

  std::optional<server::LocalServer> _server;
};

TEST_F(HardshipsTest, KilledAtAnyMomentItHasAllThatItConfirmed) {
  Visitor ann(Start(), "Ann");
  int left = Purse(ann);
  _server.reset();
  std::random_device dice;
  int bought = 0;
  for (int round = 0; round < 10; ++round) {
    const auto [process, port] = StartApart();
    ann.Port = port;
    EXPECT_THAT(left - Purse(ann), testing::AnyOf(0, THEIR_PRICE)) << "one may have been done, and not confirmed";
    // Taken from the server anew, so that an unconfirmed purchase of one round doesn't count in
    // the next.
    left = Purse(ann);
    std::jthread killer([process, pause = dice() % 200'000] {
      usleep(pause);
      kill(process, SIGKILL);
    });
    // Ends with the first purchase that isn't confirmed. A confirmed one that got lost would leave
    // the purse too full: with 3 confirmed and 2 saved, the next difference is -40, which is
    // neither 0 nor the price.
    for (; ann.Get(BUY_GRENADES)["result"] == true; ++bought) {
      left -= THEIR_PRICE;
    }
    // Makes sure that the process is gone before the next round opens the same file.
    waitpid(process, nullptr, 0);
  }
  ann.Port = Start();
  EXPECT_THAT(left - Purse(ann), testing::AnyOf(0, THEIR_PRICE));
  EXPECT_GT(bought, 0);
  RecordProperty("purchases", bought);
}

TEST_F(HardshipsTest, WhatCantBeWrittenIsNotConfirmedAndNotPaidTwice) {
  Visitor ann(Start(), "Ann");
  const int before = Purse(ann);
  const std::string obstacle = Folder() + PLAYERS + ".new";
  // A folder in the place of the .new file keeps the server from writing players.json, which is
  // removed so that it has to be written as a whole.
  std::filesystem::create_directory(obstacle);
  std::filesystem::remove(Folder() + PLAYERS);
  testing::internal::CaptureStderr();
  EXPECT_TRUE(ann.Get(BUY_GRENADES, "purchase").is_null());
  // The same second argument marks this as a repetition of one purchase, so three attempts cost 40
  // once.
  EXPECT_TRUE(ann.Get(BUY_GRENADES, "purchase").is_null());
  std::filesystem::remove(obstacle);
  EXPECT_EQ(ann.Get(BUY_GRENADES, "purchase")["result"], true);
  EXPECT_THAT(testing::internal::GetCapturedStderr(),
              testing::ContainsRegex("players.json can't be written.*is written again"));
  // The purse is read after a restart, so the payment has to be in the file and not just in
  // memory.
  _server.reset();
  ann.Port = Start();
  EXPECT_EQ(Purse(ann), before - THEIR_PRICE);
}

TEST_F(HardshipsTest, AReadingTellsWhatIsTrueAlsoWhenTheFirstAttemptGotLost) {
  constexpr int DAY = 86400;
  Visitor ann(Start(), "Ann");
  const int before = Purse(ann);
  const std::string obstacle = Folder() + PLAYERS + ".new";
  std::filesystem::create_directory(obstacle);
  std::filesystem::remove(Folder() + PLAYERS);
  _server->SetTime(time(nullptr) + DAY);  // it deals him new quests
  testing::internal::CaptureStderr();
  // Even a reading gets no answer while the change it brings, here the new quests, can't be saved.
  EXPECT_TRUE(ann.Get("pl/i/").is_null());
  std::filesystem::remove(obstacle);
  EXPECT_EQ(ann.Get(BUY_GRENADES)["result"], true);
  testing::internal::GetCapturedStderr();
  EXPECT_EQ(Purse(ann), before - THEIR_PRICE);
}

TEST_F(HardshipsTest, AChangeCostsNothingForThoseWhoDoNothing) {
  Visitor ann(Start(), "Ann");
  for (int i = 0; i < 50; ++i) {
    Visitor(ann.Port, "idle" + std::to_string(i));
  }
  const std::string file = Folder() + PLAYERS;
  ASSERT_EQ(ann.Get(BUY_GRENADES)["result"], true);
  const auto before = std::filesystem::file_size(file);
  ASSERT_EQ(ann.Get(BUY_GRENADES)["result"], true);
  EXPECT_LT(std::filesystem::file_size(file) - before, 4000) << "only what changed of her";

  // The machine may stop in the middle of a line. What came before it counts.
  const int left = Purse(ann);
  // Copied while the server runs, because its orderly end rewrites the file as one piece. The copy
  // goes back after the reset, or that end would overwrite it.
  std::filesystem::copy(file, file + ".copy");
  std::ofstream(file + ".copy", std::ios::app) << "{\"players\":[{\"info\":{\"u_id\":1001,\"vcur\":";
  _server.reset();
  EXPECT_TRUE(Json::accept(std::ifstream(file))) << "an orderly end leaves one piece";
  std::filesystem::rename(file + ".copy", file);
  ann.Port = Start();
  EXPECT_EQ(Purse(ann), left);
}

TEST_F(HardshipsTest, AFileHasOneServerAndADamagedOneIsNamedAndLeftAlone) {
  Start();
  EXPECT_THROW(server::LocalServer{WithFile()}, server::SaveFile::InUse);
  _server.reset();
  WriteFile(PLAYERS, "{\"players\": [\n{},\n{oops");
  EXPECT_THAT([this] { Start(); },
              ThrowsMessage<std::runtime_error>(HasSubstr("players.json is damaged in line 3. Mend it")));
  WriteFile(PLAYERS, "{\"players\": [1]}");
  EXPECT_THAT([this] { Start(); }, ThrowsMessage<std::runtime_error>(HasSubstr("something else than players")));
  // The refused file still has its 16 bytes, so the server has written nothing to it.
  EXPECT_EQ(std::filesystem::file_size(Folder() + PLAYERS), 16);
  std::filesystem::remove(Folder() + PLAYERS);
  std::filesystem::create_directory(Folder() + PLAYERS);
  EXPECT_THAT([this] { Start(); }, ThrowsMessage<std::runtime_error>(HasSubstr("players.json is a folder")));
}

TEST_F(HardshipsTest, OddRequestsAreRefusedAndHoldNobodyUp) {
  const int port = Start();
  std::deque<Connection> slow;
  for (int i = 0; i < 40; ++i) {
    slow.emplace_back(port).Say("GET /region/ HT");
  }
  const auto begin = std::chrono::steady_clock::now();
  EXPECT_THAT(Connection(port).Ask("GET /region/ HTTP/1.1\r\nHost: localhost:1\r\n\r\n"), StartsWith("HTTP/1.1 200"));
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(2));
  slow.clear();

  testing::internal::CaptureStderr();
  // The size is judged by the head alone: the 100,000,000 bytes are announced but not sent. %ff is
  // no valid UTF-8 and gets an answer with result false.
  const std::pair<std::string, const char*> cases[] = {
      {"GET /region/ HTTP/1.1\r\nHost: elsewhere.example\r\n\r\n", " 403 "},
      {"GET /auth/reg/ HTTP/1.1\r\nHost: localhost\r\nSec-Fetch-Site: cross-site\r\n\r\n", " 403 "},
      {"POST /auth/reg/ HTTP/1.1\r\nHost: localhost\r\nOrigin: null\r\nContent-Length: 0\r\n\r\n", " 403 "},
      {"GET /region/ HTTP/1.1\r\nHost: localhost\r\nSec-Fetch-Site: none\r\n\r\n", " 200 "},
      {"POST /auth/reg/ HTTP/1.1\r\nHost: localhost\r\nContent-Length: 100000000\r\n\r\n", " 413 "},
      {"GET /region/&" + std::string(5000, 'a') + " HTTP/1.1\r\nHost: localhost\r\n\r\n", " 414 "},
      {"GET /auth/reg/&data[did]=%ff HTTP/1.1\r\nHost: localhost\r\n\r\n", "\"result\":false"},
      {"GET /\x1B[2J/ HTTP/1.1\r\nHost: localhost\r\n\r\n", " 404 "}};
  for (const auto& [request, answer] : cases) {
    EXPECT_THAT(Connection(port).Ask(request), HasSubstr(answer));
  }
  // The log has to show the odd path without its escape byte, which a terminal would obey.
  EXPECT_THAT(testing::internal::GetCapturedStderr(),
              testing::AllOf(HasSubstr("[2J"), testing::Not(HasSubstr("\x1B"))));
  // The first player gets 1001, so this id shows that none of the requests above has registered
  // anybody.
  EXPECT_EQ(Visitor(port, "Ann").Id, 1001);
}

TEST_F(HardshipsTest, AnEmptyCellOfTheListsEndsOneRequestAndIsNamed) {
  // A dash empties the cell. The lists still load, and the gap shows when a request needs the
  // value.
  _server.emplace(server::Options{.Changes = {"premium/1/price=-", "places/Port/x=-"}});
  const Visitor ann(_server->TheWeb().Port(), "Ann");
  testing::internal::CaptureStderr();
  EXPECT_EQ(ann.Get("buy/bprem/&id=1&dur=1")["result"], false);
  EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr("\"sc\" is missing"));

  Client link;
  ASSERT_TRUE(link.Connect(_server->Address("battle"), "BATTTLE", ann.LogIn()));
  const Parameters controlPoints{{2, std::uint8_t{0}}, {4, std::int16_t{25}}, {5, false},
                                 {8, std::uint8_t{8}}, {9, "Port"},           {10, std::int16_t{8}}};
  EXPECT_THAT(link.Ask(228, controlPoints).DebugMessage, testing::Optional(HasSubstr("\"x\" is missing")));
  EXPECT_EQ(ann.Get("pl/i/")["result"], true);
}

TEST_F(HardshipsTest, ARegularMayHaveNoKills) {
  _server.emplace(server::Options{.Changes = {"regulars/501/kills=0", "regulars/502/ratio=0"}});
  const Visitor ann(_server->TheWeb().Port(), "Ann");
  for (const char* regular : {"501", "502"}) {
    EXPECT_EQ(ann.Get("pl/i/&ui=" + std::string(regular))["result"], true);
  }
}

// A page in a browser can send a request to any port of this machine, with what it likes in the body.
TEST_F(HardshipsTest, ARequestToARealtimeServerEndsAtItsHead) {
  const Visitor ann(Start(), "Ann");
  const std::string head = "POST / HTTP/1.1\r\nHost: localhost\r\n\r\n";
  // The first byte reads as the length of a frame: 'P' is 80, so the frame takes 81 bytes with it.
  // The head has 36, which leaves 45 blanks, and the messages that follow begin exactly where the
  // next frame would.
  std::string request = head + std::string(1 + head[0] - head.size(), ' ');  // up to the end of what reads as a frame
  for (int i = 0; i < 1000; ++i) {
    // A list and not a string literal, which would end at the zero byte.
    request += {'\1', '\0'};  // an empty message
  }
  const Json logIn = ann.Get("auth/reg/&data[did]=Ann");
  testing::internal::CaptureStderr();
  for (const Json& server : logIn["srvs"]) {
    Connection(server["tcp"]).Ask(request);
  }
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}

TEST_F(HardshipsTest, ProbesAndStrangersCanDoNothing) {
  Visitor ann(Start(), "Ann");
  const Parameters room{{4, std::int16_t{25}}, {8, std::uint8_t{2}}, {9, "Port"}, {10, std::int16_t{8}}};
  const Parameters wrong{{241, ann.Id}, {240, "guessed"}};
  const std::tuple<const char*, const char*, Parameters, int> cases[] = {
      {"battle", "PING", ann.LogIn(), 228}, {"battle", "BATTTLE", wrong, 228}, {"social", "Social", wrong, 255},
      {"social", "Social", ann.LogIn(), 7}, {"clan", "Clan", wrong, 202},      {"clan", "Clan", ann.LogIn(), 7}};
  for (const auto& [name, application, logIn, operation] : cases) {
    Client link;
    ASSERT_TRUE(link.Connect(_server->Address(name), application, logIn));
    EXPECT_NE(link.Ask(operation, room).ReturnCode, 0) << application;
  }
  const auto held = _server->Hold();
  // A refusal alone isn't enough: no room may have been left behind.
  EXPECT_TRUE(_server->TheRooms().All().empty());
}

TEST_F(HardshipsTest, DelayedStepsGoOnWhenTheClockBeginsAnew) {
  // The ticks start below zero and pass it. The steps are due at -100 + 50 = -50 and -100 + 200 =
  // 100, so -60 runs none, -40 the first and 110 the second.
  engine::Time::Test::SetTicks(-100);
  server::World world(server::Catalogue("content/Server"), "");
  std::string done;
  world.Later(50, [&done] { done += "a"; });
  world.Later(200, [&done] { done += "b"; });
  for (const auto& [ticks, expected] : {std::pair(-60, ""), {-40, "a"}, {90, "a"}, {110, "ab"}}) {
    engine::Time::Test::SetTicks(ticks);
    world.RunDue();
    EXPECT_EQ(done, expected) << ticks;
  }
}

TEST(CatalogueTest, ChangesReplaceCellsAndWrongOnesAreNamed) {
  // A star stands for all rows of a list.
  const server::Catalogue goods("content/Server", {"battle rules/bots=3", "modes/*/minutes=1", "modes/team/limit=80"});
  EXPECT_EQ(goods.Rule("bots"), 3);
  EXPECT_EQ(goods.Get("modes", "mode", 1)["minutes"], 1);
  EXPECT_EQ(goods.Get("modes", "mode", 2)["limit"], 80);
  EXPECT_THAT([] { server::Catalogue("content/Server", {"modes/teem/limit=80"}); },
              ThrowsMessage<std::runtime_error>(HasSubstr("teem")));
  EXPECT_THAT([] { server::Catalogue("content/Server", {"movement/*/jump=-"}); },
              ThrowsMessage<std::runtime_error>(HasSubstr("\"jump\" must not be empty")));
  // A map of the kind base needs the flight cell; one of the kind way doesn't, as the last check
  // shows.
  EXPECT_THAT([] { server::Catalogue("content/Server", {"places/*/kind=base"}); },
              ThrowsMessage<std::runtime_error>(HasSubstr("\"flight\" for the map Port")));
  EXPECT_NO_THROW(server::Catalogue("content/Server", {"places/*/kind=way"})) << "a map that isn't finished";
}

}  // namespace
}  // namespace test
