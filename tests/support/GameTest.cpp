/*
 * Plays the whole client in the test's process, frame by frame, against a local server, with
 * further clients as child processes. Everything that waits ends up in Run, which lets each other
 * client do a frame, then does its own, then turns complaints into failures. What new players own
 * is decided by wrapping the world's Welcome, so that has to happen before a launch creates the
 * player. TearDown checks the log and the complaints while the game still exists; the destructor
 * then ends the other clients and quits.
 */
#include "tests/support/GameTest.h"

#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "client/Setup.h"
#include "engine/assets/Missing.h"
#include "engine/core/LogOutput.h"
#include "engine/core/Scene.h"
#include "engine/localisation/Localisation.h"
#include "engine/scenes/Scenes.h"
#include "engine/text/Regex.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/menu/CustomLanguageManager.h"

namespace test {

namespace {

constexpr int OTHERS_SOCKET = 100;

std::string TestName() {
  const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
  std::string name = std::string(test.test_suite_name()) + "." + test.name();
  // Parameterised tests have slashes in their names, which would make folders of the paths built
  // from them: "All/Shop.Opens/0" becomes "All-Shop.Opens-0".
  std::ranges::replace(name, '/', '-');
  return name;
}

std::string SuiteName() {
  const std::string name = TestName();
  return name.substr(0, name.find('.'));
}

// LUCK=3 ./test lets chance fall otherwise, and some answers come late: it finds tests that count on either.
unsigned Luck() {
  const char* given = std::getenv("LUCK");
  return given != nullptr ? static_cast<unsigned>(std::atoi(given)) : 0;
}

server::Options WithLuck(server::Options options) {
  options.Seed += Luck();
  return options;
}

// ./screens finds by these names what no picture shows.
void NoteWhatIsShown() {
  // Appends, since each test adds its names to the same file.
  std::ofstream names("build/screenshots/shown", std::ios::app);
  if (const auto windows = GameUI::WindowsManager::Instance(); windows && windows->ActiveWindow()) {
    names << NameOf(windows->ActiveWindow()->Type()) << std::endl;
  }
  if (!GameUI::PopupManager::HasInstance()) {
    return;
  }
  using enum GameUI::PopupPriority;
  for (const auto layer : {Low, Normal, Critical}) {
    if (const auto popup = GameUI::PopupManager::Instance()->GetCurrentPopup(layer)) {
      names << NameOf(popup->CurrentType()) << std::endl;
    }
  }
}

}  // namespace

// The program of the tests holds the whole client, and becomes it when it is asked to.
OtherClient::OtherClient(const std::string& serverUrl, const std::string& folder, std::function<void()> runFrame)
    : _runFrame(std::move(runFrame)), _folder(folder) {
  // Both ends close on exec, so the child inherits neither of them. Only the copy that the spawn
  // makes at OTHERS_SOCKET stays open there, and its number is passed as an argument.
  int ends[2];
  if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) {
    throw client::StepFailed("No socket for another client");
  }
  _link.emplace(ends[0]);
  const std::string socket = std::to_string(OTHERS_SOCKET);
  const char* arguments[] = {"tests",  "--client",     "--lockstep", socket.c_str(), "--server", serverUrl.c_str(),
                             "--data", folder.c_str(), "--agreed",   "--strict",     nullptr};
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, ends[1], OTHERS_SOCKET);
  const int error = posix_spawn(&_process, "/proc/self/exe", &actions, nullptr, const_cast<char**>(arguments), environ);
  posix_spawn_file_actions_destroy(&actions);
  // The child has its own copy by now. If this one stayed open, the link would never report the
  // end of a child that dies, and Receive would wait forever.
  close(ends[1]);
  if (error != 0 || !_link->Receive()) {
    throw client::StepFailed("Another client doesn't start");
  }
}

OtherClient::~OtherClient() {
  // The link must go before the wait: nothing else tells the child to end, and waitpid blocks
  // until it has.
  _link.reset();
  int status = 0;
  waitpid(_process, &status, 0);
  EXPECT_EQ(status, 0) << "The other client didn't end well";
}

void OtherClient::Begin(const std::string& steps) {
  std::istringstream lines(steps);
  for (std::string line; _link && std::getline(lines, line);) {
    if (!line.empty()) {
      _link->Send(line);
      // Set here and not only by the next answer, or Do would return before a single frame has
      // run.
      _busy = true;
    }
  }
}

// The frame that it runs is the test's Run, which calls RunFrame of this client too, and that is
// where the busy flag falls. An exception from there ends the loop as well.
void OtherClient::Do(const std::string& steps) {
  for (Begin(steps); _busy;) {
    _runFrame();
  }
}

// An empty message asks for one frame, and the wait for the answer keeps both processes in step.
// An answer other than busy or idle is the text of an error. The link is dropped before the throw,
// so that later frames pass this client over instead of failing again.
void OtherClient::RunFrame() {
  if (!_link) {
    return;
  }
  _link->Send({});
  const std::string state = _link->Receive().value_or("It has ended");
  _busy = state == client::Lockstep::BUSY;
  if (!_busy && state != client::Lockstep::IDLE) {
    _link.reset();
    throw client::StepFailed("The other client: " + state);
  }
}

GameTest::GameTest(server::Options options) : Server(WithLuck(std::move(options))) {
  if (Luck() != 0) {
    engine::Random::Seed(Luck());
    _clock.DelayAnswers(Luck());
  }
  client::SetUp("content");
  engine::LogOutput::UseFile("build/logs/" + TestName() + ".log", false);
  WebUrls::UseServer(Server.Url());
  // For screenshots of other screens.
  const auto pixels = [](const char* variable, int usual) {
    const char* given = std::getenv(variable);
    return given != nullptr ? std::atoi(given) : usual;
  };
  engine::App::SetScreen(pixels("SCREEN_WIDTH", 1280), pixels("SCREEN_HEIGHT", 720));
  engine::App::SetLanguage("English", "en_US");
  engine::Localisation::Reload();
  _complaints.Take();  // the tables have a test of their own
}

GameTest::~GameTest() {
  // Each of these destructors waits for its process, and the server is still there for them
  // meanwhile.
  _others.clear();
  // Asks again before each frame, until the game has really quit.
  while (!engine::App::HasQuit()) {
    engine::App::Quit();
    _clock.RunFrame();
  }
}

void GameTest::TearDown() {
  // The server's keys, tokens and signatures all look like this.
  const engine::Regex secret("[0-9a-fA-F]{32}");
  for (const std::string& line : TakeLog()) {
    EXPECT_FALSE(secret.IsIn(line)) << "A secret is in the log: " << line;
  }
  FailOnComplaints();
  for (const std::string& part : _expected) {
    EXPECT_TRUE(_complaints.Heard(part)) << "No complaint said: " << part;
  }
  if (HasFailure() && !engine::App::HasQuit()) {
    const std::string picture = "build/screenshots/" + TestName() + ".png";
    std::cout << client::Sight::Describe() << "See " << picture << " and build/logs/" << TestName() << ".log"
              << std::endl;
    // A player of its own, which runs only the clock: Run would also serve the other clients and
    // could throw once more in the middle of the picture.
    client::AutoPlayer([this] { _clock.RunFrame(); }).Screenshot(picture);
  }
}

void GameTest::Launch() {
  KeepNewsAway();
  LaunchWithNews();
}

void GameTest::KeepNewsAway() {
  Server.Set("item packs/*/in lobby=0");
  Server.Set(R"(item packs/5/trigger={"lvls":[99]})");
  const auto held = Server.Hold();
  server::World& world = Server.TheWorld();
  // Wraps whatever Welcome is there and calls it last. So after ChangeNewcomer and then Launch,
  // the chests are thinned out first and the test's own change runs afterwards: a chest that it
  // gives is kept.
  world.Welcome = [&world, welcome = world.Welcome](server::Player& player) {
    constexpr int DAY = 24 * 60 * 60;
    constexpr int SUPPLY_CHEST = 11;
    player["sea"][0]["d"] = std::to_string(world.Now() + DAY);
    std::erase_if(player["inventory"]["ch"].get_ref<server::Json::array_t&>(),
                  [](const server::Json& chest) { return chest["cT"] != SUPPLY_CHEST; });
    welcome(player);
  };
}

void GameTest::LaunchWithNews() {
  client::AgreeToTerms();
  engine::Scenes::Load(client::FIRST_SCENE);
  Run();
  Player.WaitForScene("Menu");
  Player.Wait(1);
}

OtherClient& GameTest::LaunchOther() {
  // Counts the clients that are there: the first gets "other0", the second "other1". Relaunch
  // takes one away and adds one, so it doesn't disturb the count.
  return LaunchOtherIn(Folder() + "other" + std::to_string(_others.size()));
}

// The folder is what makes it the same player. Its name is copied because the erasure destroys the
// client, and with it the reference that the caller passed: only the returned one may be used
// afterwards. The old process has ended before the new one opens the folder.
OtherClient& GameTest::Relaunch(OtherClient& other) {
  const std::string folder = other._folder;
  _others.erase(std::ranges::find(_others, folder, &OtherClient::_folder));
  return LaunchOtherIn(folder);
}

OtherClient& GameTest::LaunchOtherIn(const std::string& folder) {
  // A list, unlike a vector, leaves references to the earlier clients valid when another is added.
  // The new one is already in it when Do starts, so Run serves it.
  OtherClient& other = _others.emplace_back(Server.Url(), folder, [this] { Run(); });
  other.Do("scene Menu\nwait 1");
  return other;
}

// The change comes after the usual welcome and so has the last word on what that has set.
void GameTest::ChangeNewcomer(std::function<void(server::Player&)> change) {
  const auto held = Server.Hold();
  server::World& world = Server.TheWorld();
  world.Welcome = [welcome = world.Welcome, change = std::move(change)](server::Player& player) {
    welcome(player);
    change(player);
  };
}

// Returns a copy made while the server is held, so it doesn't follow later changes. The player
// must already be known to the server.
server::Json GameTest::Saved(const std::string& part) {
  const auto held = Server.Hold();
  return (*Server.TheWorld().Find(LocalUser::UserID()))[part];
}

void GameTest::MendServer() {
  const auto held = Server.Hold();
  Server.TheWorld().Faults.Clear();
}

std::vector<std::string> GameTest::ReadAll(std::string_view what) {
  std::vector<std::string> texts;
  for (const engine::Ref<engine::Object>& object : client::Sight::Matches(what)) {
    if (object->ActiveInHierarchy()) {
      texts.push_back(client::Sight::TextOf(*object));
    }
  }
  return texts;
}

void GameTest::TapAt(const engine::Object& object) {
  const engine::Vec2 pixel = client::Sight::PixelOf(object).value();
  Player.Tap(Format("{0},{1}", static_cast<int>(pixel.x), static_cast<int>(pixel.y)));
}

void GameTest::TapTwice(std::string_view what, const engine::Vec2& way) {
  Player.WaitUntil([what] { return client::AutoPlayer::CanTap(what); }, what);
  // Located only once, before the first tap, so that the second one hits the same pixel even if
  // the thing has moved or gone.
  const engine::Vec2 pixel = client::Sight::Locate(what).value() + way;
  for (int tap = 0; tap < 2; ++tap) {
    Player.Tap(Format("{0},{1}", pixel.x, pixel.y));
    Player.Wait(0.1f);
  }
}

void GameTest::Run(int frames) {
  for (int i = 0; i < frames; ++i) {
    // Looked at before each frame, so a game that quits in the last frame asked for ends the test
    // only at the next Run.
    if (engine::App::HasQuit()) {
      throw client::StepFailed("The game has ended");
    }
    for (OtherClient& other : _others) {
      other.RunFrame();
    }
    _clock.RunFrame();
    if (engine::Time::FrameCount() % 15 == 0) {  // as often as a person could read it
      ReportUnfilledTexts();
    }
    FailOnComplaints();
  }
}

void GameTest::ReportUnfilledTexts() {
  static const engine::Regex PLACE(R"(\{\[\w+\]\})");
  for (const engine::Object* root : engine::AllRoots()) {
    for (const engine::Ref<engine::Label>& label : root->GetAllInDescendants<engine::Label>()) {
      // A cheap search comes first, as this goes through all labels of all roots. Only a text with
      // "{[" is then read as it is shown, and reported if a whole place such as "{[count]}" is
      // still in it.
      const bool isSuspect = label->Text().find("{[") != std::string::npos;
      if (const std::string shown = isSuspect ? client::Sight::TextOf(label->Owner()) : ""; PLACE.IsIn(shown)) {
        engine::Missing::Report("value", shown);
      }
    }
  }
}

void GameTest::FailOnComplaints() {
  for (const std::string& complaint : _complaints.Take()) {
    ADD_FAILURE() << "In frame " << engine::Time::FrameCount() << ": " << complaint;
  }
}

void GameTest::ExpectComplaint(const std::string& part) {
  Allow(part);
  _expected.push_back(part);
}

void GameTest::Screenshot(const std::string& name) {
  if (std::getenv("SCREENSHOTS") != nullptr) {
    Player.Screenshot(Format("build/screenshots/{0}x{1}/{2}/{3}.png", engine::App::ScreenWidth(),
                             engine::App::ScreenHeight(), SuiteName(), name));
  } else {
    Run();  // as that takes a frame too
  }
}

void GameTest::LookInBothLanguages(const std::string& name) {
  RunSeconds(0.6f);
  Screenshots(name);
  // English comes last, so that the test goes on in the language in which it began.
  for (const char* language : {"Russian", "English"}) {
    CustomLanguageManager::SetCurrentLanguage(language);
    Run();
  }
}

void GameTest::Screenshots(const std::string& name) {
  constexpr int FRAMES_OF_LAYOUT = 3;
  if (std::getenv("SCREENSHOTS") == nullptr) {
    return;
  }
  RunSeconds(0.6f);  // until all that slides and fades stands still
  // Other screen sizes lay the lists out anew, so their places are noted now and restored at the
  // end.
  std::vector<std::pair<engine::Ref<engine::ScrollView>, engine::Vec3>> lists;
  for (const engine::Object* root : engine::AllRoots()) {
    for (const auto& list : root->GetAllInDescendants<engine::ScrollView>()) {
      lists.emplace_back(list, list->Owner().LocalPosition());
    }
  }
  NoteWhatIsShown();
  const std::pair usual(engine::App::ScreenWidth(), engine::App::ScreenHeight());
  // Three sizes in two languages make six pictures, each after a few frames in which the layout
  // settles.
  for (const auto& [width, height] : {usual, {2340, 1080}, {1024, 768}}) {
    engine::App::SetScreen(width, height);
    for (const char* language : {"Russian", "English"}) {
      CustomLanguageManager::SetCurrentLanguage(language);
      Run(FRAMES_OF_LAYOUT);
      Screenshot(name + "." + language);
    }
  }
  engine::App::SetScreen(usual.first, usual.second);
  Run(FRAMES_OF_LAYOUT);
  for (const auto& [list, place] : lists) {
    // A list may have been destroyed during those frames. One that stood at 100 and now stands at
    // 40 is scrolled by 60.
    if (list) {
      list->ScrollBy(place - list->Owner().LocalPosition());
    }
  }
}

}  // namespace test
