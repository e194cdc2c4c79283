#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <functional>
#include <iostream>
#include <random>
#include <thread>

#include "client/Setup.h"
#include "engine/audio/Audio.h"
#include "engine/core/App.h"
#include "engine/core/Frame.h"
#include "engine/core/Random.h"
#include "engine/render/Screen.h"
#include "engine/scenes/Scenes.h"
#include "network/web/WebUrls.h"

namespace {

constexpr const char* FIRST_SCENE = "FirstLoadingPerfomance";
// A screenshot waits until nothing moves any more, but not longer than this.
constexpr int LONGEST_WAIT = 300;
constexpr int STILL_FRAMES = 20;

constexpr const char* HELP = R"(The client of the game.

  --server URL        the web server, in place of the one in content/Config/Deployment.data
  --scene NAME        enters this scene first
  --size WxH          the size of the window; 1280x720 without it
  --headless          without window and sound
  --screenshot FILE   saves what the screen shows as PNG once nothing moves any more, then
                      ends. Needs no display.
  --frames N          ends after N frames; with --screenshot the picture shows the last one
  --help              this text
)";

struct Options {
  std::string Server;
  std::string Scene = FIRST_SCENE;
  std::string Screenshot;
  int Width = 1280;
  int Height = 720;
  int Frames = 0;  // 0 = until the player leaves
  bool Headless = false;
  bool Help = false;
};

struct BadOption : engine::Error {
  using Error::Error;
};

int ToNumber(std::string_view text, int most) {
  int value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size() || value < 1 || value > most) {
    throw BadOption("\"" + std::string(text) + "\" is no number from 1 to " + std::to_string(most));
  }
  return value;
}

Options Read(int count, char** texts) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string_view name = texts[i];
    const auto value = [&]() -> std::string_view {
      if (++i >= count) {
        throw BadOption(std::string(name) + " needs a value");
      }
      return texts[i];
    };
    if (name == "--help") {
      options.Help = true;
    } else if (name == "--headless") {
      options.Headless = true;
    } else if (name == "--server") {
      options.Server = value();
    } else if (name == "--scene") {
      options.Scene = value();
    } else if (name == "--screenshot") {
      options.Screenshot = value();
    } else if (name == "--frames") {
      options.Frames = ToNumber(value(), 1'000'000'000);
    } else if (name == "--size") {
      const std::string_view size = value();
      const std::size_t middle = size.find('x');
      if (middle == std::string_view::npos) {
        throw BadOption("--size needs a width and a height, such as 1280x720");
      }
      options.Width = ToNumber(size.substr(0, middle), 8192);
      options.Height = ToNumber(size.substr(middle + 1), 8192);
    } else {
      throw BadOption("There is no option " + std::string(name));
    }
  }
  return options;
}

engine::Screen::Kind Wanted(const Options& options) {
  using Kind = engine::Screen::Kind;
  const bool hasDisplay = std::getenv("DISPLAY") != nullptr || std::getenv("WAYLAND_DISPLAY") != nullptr;
  if (!options.Screenshot.empty() && (options.Headless || !hasDisplay)) {
    return Kind::Offscreen;
  }
  return options.Headless ? Kind::None : Kind::Window;
}

// Frames at the rate that the game asks for, until it ends or the test says so after one of them.
void Loop(const std::function<bool(int frame)>& isOver) {
  using Clock = std::chrono::steady_clock;
  Clock::time_point next = Clock::now();
  for (int frame = 1; !engine::App::HasQuit(); ++frame) {
    engine::Frame::Run();
    if (isOver(frame)) {
      return;
    }
    const int rate = engine::App::TargetFrameRate();
    if (rate > 0) {
      next = std::max(next + std::chrono::nanoseconds(1'000'000'000 / rate), Clock::now());
      std::this_thread::sleep_until(next);
    }
  }
}

std::shared_ptr<engine::Image> WaitForStillPicture() {
  std::shared_ptr<engine::Image> picture;
  Loop([&](int frame) {
    if (frame % STILL_FRAMES != 0) {
      return false;
    }
    const std::shared_ptr<engine::Image> before = std::exchange(picture, engine::Screen::Capture());
    return frame >= LONGEST_WAIT || (before != nullptr && before->Pixels == picture->Pixels);
  });
  return picture != nullptr ? picture : engine::Screen::Capture();  // asked to end before the first look
}

int Run(const Options& options) {
  client::SetUp();
  engine::Random::Seed(std::random_device()());
  WebUrls::UseServer(options.Server);
  // A desktop starts with all that there is; the player's own choice comes with the options.
  engine::App::SetQualityLevel(2);
  const engine::Screen::Kind screen = engine::Screen::Open(Wanted(options), options.Width, options.Height, "Shooter");
  if (screen == engine::Screen::Kind::Window) {
    engine::Audio::Open();
  }
  // Asked to end from outside, the game still saves and says goodbye.
  for (const int signal : {SIGINT, SIGTERM}) {
    std::signal(signal, [](int) { engine::App::Quit(); });
  }

  engine::Scenes::Load(options.Scene);
  std::shared_ptr<engine::Image> picture;
  if (!options.Screenshot.empty() && options.Frames == 0) {
    picture = WaitForStillPicture();
  } else {
    Loop([&](int frame) { return frame == options.Frames; });
    picture = engine::Screen::Capture();
  }
  if (!options.Screenshot.empty() && screen != engine::Screen::Kind::None) {
    engine::Screen::SavePng(*picture, options.Screenshot);
  }
  while (!engine::App::HasQuit()) {
    engine::App::Quit();
    engine::Frame::Run();
  }
  engine::Audio::Close();
  engine::Screen::Close();
  return options.Screenshot.empty() || screen != engine::Screen::Kind::None ? 0 : 1;
}

}  // namespace

int main(int count, char** texts) {
  try {
    const Options options = Read(count, texts);
    if (options.Help) {
      std::cout << HELP;
      return 0;
    }
    return Run(options);
  } catch (const BadOption& error) {
    std::cerr << error.Message() << "\n\n" << HELP;
    return 2;
  } catch (const std::exception& error) {
    std::cerr << error.what() << std::endl;
    return 1;
  }
}
