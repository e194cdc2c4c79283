#include "client/Program.h"

#include <poll.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <deque>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <random>
#include <thread>

#include "client/DeskControls.h"
#include "client/Options.h"
#include "client/play/Lockstep.h"
#include "client/play/Script.h"
#include "client/play/Sight.h"
#include "client/play/SteppedClock.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Missing.h"
#include "engine/audio/Audio.h"
#include "engine/core/App.h"
#include "engine/core/Frame.h"
#include "engine/core/LogOutput.h"
#include "engine/core/Random.h"
#include "engine/render/Screen.h"
#include "engine/scenes/Scenes.h"
#include "engine/services/UserReports.h"
#include "network/web/WebUrls.h"
#include "server/LocalServer.h"

namespace client {

namespace {

using engine::App;
using engine::Screen;

// A screenshot waits until nothing moves any more, but not longer than this.
constexpr int LONGEST_WAIT = 300;
constexpr int STILL_FRAMES = 20;

constexpr const char* LOG = "client.log";

// Until the player chooses a language, the game speaks the desktop's.
void UseLanguageOfDesktop() {
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    if (const char* locale = std::getenv(variable); locale != nullptr && *locale != '\0') {
      if (std::string_view(locale).starts_with("ru")) {
        App::SetLanguage("Russian", "ru_RU");
      }
      return;
    }
  }
}

// Who played before the game had a name finds his account again. It lies in "game", as another program's files may;
// ours are those with the log.
void TakeOverOldFolder() {
  namespace fs = std::filesystem;
  const fs::path folder = fs::path(App::DataFolder()).parent_path();
  const fs::path old = folder.parent_path() / "game";
  std::error_code ignored;
  if (!fs::exists(folder / LOG, ignored) && fs::exists(old / LOG, ignored)) {
    fs::rename(old, folder, ignored);  // the new one is still empty
    if (fs::exists(old / LOG, ignored)) {
      App::SetFolders(old / "", old / "");  // it can't be moved
    }
  }
}

// Chance in a stepped game: the same script plays the same game each time, and any other script plays another one, be
// it only for a longer wait. Who and how good the bots are is drawn before the first shot.
unsigned LuckOf(const std::string& script) {
  std::ifstream file(std::filesystem::is_regular_file(script) ? script : "");  // a pipe can be read only once
  const std::string steps(std::istreambuf_iterator<char>(file), {});
  return static_cast<unsigned>(std::hash<std::string>()(steps));
}

// One run of the client. Its frames follow the real clock at the rate that the game asks for, or a stepped one.
class Program {
 public:
  explicit Program(Options options) : _options(std::move(options)) {}
  ~Program();
  int Run();

 private:
  void UseFolders();
  void StartServer();
  Screen::Kind WantedScreen() const;
  void RunFrame();
  void WaitUntilStill();
  bool Play();
  bool PlayInLockstep();

  Options _options;
  std::string _temporaryFolder;
  std::unique_ptr<server::LocalServer> _server;
  std::optional<SteppedClock> _stepped;
  std::chrono::steady_clock::time_point _nextFrame;
  AutoPlayer _player{[this] { RunFrame(); }};
};

Program::~Program() {
  if (std::error_code ignored; !_temporaryFolder.empty()) {
    std::filesystem::remove_all(_temporaryFolder, ignored);
  }
}

// A server that forgets its players gets a client that does so too.
void Program::UseFolders() {
  std::string folder = _options.DataFolder;
  if (folder.empty() && _options.Stepped) {
    folder = (std::filesystem::temp_directory_path() / "shooter-XXXXXX").string();
    if (mkdtemp(folder.data()) == nullptr) {
      throw engine::Error("There is no temporary folder");
    }
    _temporaryFolder = folder;
  }
  if (!folder.empty()) {
    std::filesystem::create_directories(folder);
    App::SetFolders(folder + "/", folder + "/");
  } else {
    TakeOverOldFolder();
  }
  engine::LogOutput::UseFile(App::DataFolder() + LOG, _options.Verbose);
}

void Program::StartServer() {
  server::Options options;
  options.Content = ContentFolder() + "/Server";
  options.Changes = _options.ServerChanges;
  options.Seed = LuckOf(_options.Script);
  if (!_options.Outfit.empty()) {
    options.Newcomer = server::Outfit::Parse(_options.Outfit);
  }
  _server = std::make_unique<server::LocalServer>(std::move(options));
}

Screen::Kind Program::WantedScreen() const {
  const bool hasDisplay = std::getenv("DISPLAY") != nullptr || std::getenv("WAYLAND_DISPLAY") != nullptr;
  if (_stepped || (!_options.Script.empty() && (_options.Headless || !hasDisplay))) {
    return Screen::Kind::None;
  }
  if (!_options.Screenshot.empty() && (_options.Headless || !hasDisplay)) {
    return Screen::Kind::Offscreen;
  }
  return _options.Headless ? Screen::Kind::None : Screen::Kind::Window;
}

void Program::RunFrame() {
  if (_stepped) {
    _stepped->RunFrame();
    return;
  }
  engine::Frame::Run();
  if (const int rate = App::TargetFrameRate(); rate > 0) {
    _nextFrame =
        std::max(_nextFrame + std::chrono::nanoseconds(1'000'000'000 / rate), std::chrono::steady_clock::now());
    std::this_thread::sleep_until(_nextFrame);
  }
}

void Program::WaitUntilStill() {
  std::shared_ptr<engine::Image> picture;
  for (int frame = 1; frame < LONGEST_WAIT && !App::HasQuit(); ++frame) {
    RunFrame();
    if (frame % STILL_FRAMES == 0) {
      const std::shared_ptr<engine::Image> before = std::exchange(picture, Screen::Capture());
      if (before != nullptr && before->Pixels == picture->Pixels) {
        return;
      }
    }
  }
}

bool Program::Play() {
  const bool isTyped = _options.Script == "-";
  std::ifstream file(isTyped ? "" : _options.Script);
  if (!isTyped && !file) {
    throw engine::Error("The script can't be read: " + _options.Script);
  }
  // On the real clock the game goes on while somebody thinks about the next step.
  const auto awaitTyping = [this] {
    for (pollfd input{STDIN_FILENO, POLLIN, 0}; !_stepped && !App::HasQuit() && poll(&input, 1, 0) == 0;) {
      RunFrame();
    }
    return !App::HasQuit();
  };
  std::setvbuf(stdin, nullptr, _IONBF, 0);
  Complaints complaints;
  Script script(_player, complaints, _options.Strict);
  std::string line;
  for (int number = 1; (!isTyped || awaitTyping()) && std::getline(isTyped ? std::cin : file, line); ++number) {
    try {
      script.Do(line);
    } catch (const StepFailed& failure) {
      _options.Screenshot = _options.Screenshot.empty() ? "failed.png" : _options.Screenshot;
      std::cerr << Sight::Describe() << "Line " << number << " failed: " << line << "\n"
                << failure.Message() << "\nThe screen: " << _options.Screenshot << std::endl;
      return false;
    }
  }
  return true;
}

// Until the leader hangs up.
bool Program::PlayInLockstep() {
  Lockstep leader(_options.LockstepSocket);
  std::deque<std::string> steps;
  bool isLed = true;
  const auto runFrame = [&] {
    leader.Send(steps.empty() ? Lockstep::IDLE : Lockstep::BUSY);
    std::optional<std::string> line;
    while ((line = leader.Receive()) && !line->empty()) {
      steps.push_back(*line);
    }
    if (isLed = line.has_value(); !isLed) {
      throw StepFailed("The leader is gone");
    }
    RunFrame();
  };
  AutoPlayer player(runFrame);
  Complaints complaints;
  Script script(player, complaints, _options.Strict);
  try {
    while (!App::HasQuit()) {
      const bool isIdle = steps.empty();
      script.Do(isIdle ? "wait 0.02" : std::string(steps.front()));
      if (!isIdle) {
        steps.pop_front();
      }
    }
  } catch (const StepFailed& failure) {
    leader.Send((steps.empty() ? "" : steps.front() + ": ") + failure.Message() + "\n" + Sight::Describe());
    return !isLed;
  }
  return true;
}

int Program::Run() {
  std::signal(SIGPIPE, SIG_IGN);  // who reads the log may end first, as when Ctrl+C ends a whole pipe
  App::SetPackageId("shooter");
  App::SetVersion("1.0.0");
  UseFolders();
  SetUp();
  if (!_options.MoreContent.empty()) {
    engine::Assets::SetRoots({_options.MoreContent, ContentFolder()});
  }
  engine::Missing::TellLog();
  DeskControls::SetDefaultOptions();
  if (_options.Agreed) {
    AgreeToTerms();
  }
  if (_options.Stepped) {
    StartServer();
  }
  if (_options.Stepped || _options.LockstepSocket != 0) {
    _stepped.emplace(_server.get());
  }
  if (!_stepped) {
    UseLanguageOfDesktop();
  }
  // The second client of a test differs from the first.
  engine::Random::Seed(_options.Stepped ? LuckOf(_options.Script)
                       : _stepped       ? static_cast<unsigned>(_options.LockstepSocket)
                                        : std::random_device()());
  WebUrls::UseServer(_server ? _server->Url() : _options.Server);
  // A desktop starts with all that there is; the player's own choice comes with the options.
  App::SetQualityLevel(2);
  const Screen::Kind wanted = WantedScreen();
  if (Screen::Open(wanted, _options.Width, _options.Height, "Shooter") == Screen::Kind::Window) {
    engine::Audio::Open();
  } else if (wanted == Screen::Kind::Window && _options.Script.empty() && _options.Screenshot.empty()) {
    throw engine::Error("The game can't open its window. --headless, --script and --screenshot do without it.");
  }
  engine::UserReports::SetCamera(&Screen::Thumbnail);
  // Asked to end from outside, also by a terminal that is closed, the game still saves and says goodbye. That is done
  // between two frames; one that hangs is cut off.
  const auto end = [](int signal) {
    std::signal(signal, SIG_IGN);  // who asks again and again would put off the alarm
    App::Quit();
    alarm(10);
  };
  std::signal(SIGINT, end);
  std::signal(SIGTERM, end);
  if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN) {  // started by nohup, it outlives its terminal
    std::signal(SIGHUP, end);
  }

  engine::Scenes::Load(_options.Scene);
  bool isWell = true;
  if (_options.LockstepSocket != 0) {
    isWell = PlayInLockstep();
  } else if (!_options.Script.empty()) {
    isWell = Play();
  } else if (!_options.Screenshot.empty() && _options.Frames == 0) {
    WaitUntilStill();
  } else {
    // The screenshot takes the last frame itself.
    const int frames = _options.Frames - (_options.Screenshot.empty() ? 0 : 1);
    for (int frame = 0; (_options.Frames == 0 || frame < frames) && !App::HasQuit(); ++frame) {
      RunFrame();
    }
  }
  if (!_options.Screenshot.empty()) {
    isWell = engine::Guarded([this] { _player.Screenshot(_options.Screenshot); }) && isWell;
  }
  while (!App::HasQuit()) {
    App::Quit();
    RunFrame();
  }
  engine::Audio::Close();
  Screen::Close();
  return isWell ? 0 : 1;
}

}  // namespace

int RunProgram(int count, char** texts) {
  try {
    const Options options = Options::Read(count, texts);
    if (options.WantsHelp) {
      std::cout << Options::Help();
      return 0;
    }
    return Program(options).Run();
  } catch (const BadOption& error) {
    std::cerr << error.Message() << "; --help tells the options" << std::endl;
    return 2;
  } catch (const std::exception& error) {
    std::cerr << error.what() << std::endl;
    return 1;
  }
}

}  // namespace client
