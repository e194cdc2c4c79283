// Runs the local server alone, until it is interrupted or nobody needs it any more.
#include <fcntl.h>
#include <sys/file.h>

#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "server/LocalServer.h"

namespace {

constexpr const char* HELP =
    R"(The game's servers on this machine: web, game logic, battle, clan and social. Prints its address.

  --port N        the web server's port, up to 65531; the next four are the others'. 0 takes free ones (default: 17300)
  --save FILE     where the players are kept (default: nowhere). When a running server has this file,
                  its address is printed in place of a new one.
  --while FILE    ends as soon as nobody holds a shared lock on this file
  --content DIR   what is on offer (default: content/Server)
  --set CHANGE    replaces a cell of the lists there, such as "modes/team/limit=200" or "battle rules/bots=3"
  --outfit JSON   what new players get, such as {"level": 12, "gold": 900, "weapons": [71], "killstreaks": [4, 6]};
                  with it they are offered the tutorial only if it says "tutorial": true
  --terms FILE    writes the names of what is on offer to a file, content/Localisation/Offers.json;
                  when one lacks its Russian, that is told and the file stays as it is
)";

struct Arguments {
  // Unlike the plain options, these draw a new seed for each run. An --outfit replaces the
  // newcomer's outfit as a whole, and the tutorial set here with it.
  server::Options Options{.Port = 17300, .Newcomer = {.Tutorial = true}, .Seed = std::random_device()()};
  std::string Users;
  std::string Terms;
  bool WantsHelp = false;
};

int PortFrom(const std::string& text) {
  // Leaves room for the four ports after it: 65531 + 4 is 65535, the highest there is.
  constexpr int HIGHEST = 65531;
  int port = -1;
  const char* end = text.data() + text.size();
  const auto read = std::from_chars(text.data(), end, port);
  // The end must be reached, or "80x" would pass as 80. Empty text and numbers too large for an
  // int show in the error code.
  return read.ec == std::errc() && read.ptr == end && port >= 0 && port <= HIGHEST
             ? port
             : throw std::runtime_error("--port takes a whole number from 0 to " + std::to_string(HIGHEST));
}

Arguments Parse(const std::vector<std::string>& words) {
  Arguments arguments;
  server::Options& options = arguments.Options;
  for (std::size_t i = 0; i < words.size(); ++i) {
    const std::string& name = words[i];
    // Moves the loop's own index on, so the word after an option is never read as an option
    // itself: "--save --help" names a file "--help".
    const auto value = [&] {
      return ++i < words.size() ? words[i] : throw std::runtime_error(name + " needs a value");
    };
    if (name == "--help") {
      arguments.WantsHelp = true;
    } else if (name == "--terms") {
      arguments.Terms = value();
    } else if (name == "--port") {
      options.Port = PortFrom(value());
    } else if (name == "--save") {
      options.SaveFile = value();
    } else if (name == "--while") {
      arguments.Users = value();
    } else if (name == "--content") {
      options.Content = value();
    } else if (name == "--set") {
      options.Changes.push_back(value());
    } else if (name == "--outfit") {
      options.Newcomer = server::Outfit::Parse(value());
    } else {
      throw std::runtime_error("there is no option " + name + "; --help tells them");
    }
  }
  return arguments;
}

// Whatever fails, the old file stays.
void WriteTerms(const std::string& path, const std::string& terms) {
  // Written beside the old file and then renamed over it, so that a half-written one never takes
  // its place.
  const std::string fresh = path + ".new";
  std::ofstream file(fresh);
  file << terms;
  // Closed before it is tested, since buffered text may fail to reach the disk only now.
  file.close();
  if (!file || std::rename(fresh.c_str(), path.c_str()) != 0) {
    throw std::runtime_error(path + " can't be written");
  }
}

void PrintAddress(const std::string& url) {
  std::printf("%s\n", url.c_str());
  // Into a pipe the output is buffered, and whoever waits there for the address wouldn't get it
  // while the server runs.
  std::fflush(stdout);
}

// Stands in the lock of the save file, where a second server finds it.
std::string RunningAddress(const std::string& saveFile) {
  constexpr int ATTEMPTS = 100;
  std::string url;
  // The file is opened anew at each attempt, 100 times with 100 ms between them, so a starting
  // server has about ten seconds to write its line.
  for (int i = 0; i < ATTEMPTS && !std::getline(std::ifstream(server::SaveFile::LockOf(saveFile)), url); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(100));  // it is still starting
  }
  return url.empty() ? throw std::runtime_error("another server has " + saveFile + ", and tells no address") : url;
}

// The lock, once it is won, is kept to the end: who comes now waits, and then starts a server of his own.
void AwaitEnd(const sigset_t& ends, const std::string& users) {
  // One wait does two jobs: it catches a signal at once, and its end every 0.2 seconds is the
  // moment to try the lock.
  constexpr timespec PAUSE{.tv_nsec = 200'000'000};
  const int lock = users.empty() ? -1 : open(users.c_str(), O_RDONLY | O_CLOEXEC);
  // While somebody holds a shared lock, the exclusive one fails and the loop goes on. Without a
  // lock file only a signal ends it.
  while (sigtimedwait(&ends, nullptr, &PAUSE) < 0 && (lock < 0 || flock(lock, LOCK_EX | LOCK_NB) != 0)) {
  }
}

// Who starts it in the background isn't told by his shell. The sanitizers tell more than this.
void TellOwnFaults() {
  struct sigaction telling{};
  telling.sa_handler = [](int fault) { psignal(fault, "Server"); };
  telling.sa_flags = SA_RESETHAND;  // then it ends as ever
  for (const int fault : {SIGFPE, SIGSEGV}) {
    // A handler that is already there is kept; only the default one is replaced.
    struct sigaction known{};
    if (sigaction(fault, nullptr, &known) == 0 && known.sa_handler == SIG_DFL) {
      sigaction(fault, &telling, nullptr);
    }
  }
}

void Serve(const Arguments& arguments) {
  TellOwnFaults();
  // Before any thread starts, so that only this one hears them.
  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN) {  // started by nohup, it outlives its terminal
    sigaddset(&ends, SIGHUP);
  }
  // Blocked signals wait for sigtimedwait instead of ending the process, so AwaitEnd returns and
  // the server's destructor can save.
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  // Writing to a closed connection, or past the limit on a file's size, then fails with an error
  // instead of ending the process.
  std::signal(SIGPIPE, SIG_IGN);
  std::signal(SIGXFSZ, SIG_IGN);

  const std::string& saveFile = arguments.Options.SaveFile;
  try {
    // Lives until AwaitEnd returns; its destructor then stops the threads and saves.
    const server::LocalServer local(arguments.Options);
    if (!saveFile.empty()) {
      // Only now is the port known, also when a free one was taken. This line is what
      // RunningAddress waits for in a second process.
      std::ofstream(server::SaveFile::LockOf(saveFile)) << local.Url() << '\n';
    }
    PrintAddress(local.Url());
    AwaitEnd(ends, arguments.Users);
  } catch (const server::SaveFile::InUse&) {
    // Not a failure: the caller gets an address in the same form, and the process ends with
    // success.
    PrintAddress(RunningAddress(saveFile));
  }
}

}  // namespace

int main(int count, char** words) {
  try {
    const Arguments arguments = Parse({words + 1, words + count});
    if (arguments.WantsHelp) {
      std::fputs(HELP, stdout);
    } else if (!arguments.Terms.empty()) {
      // The terms are complete before WriteTerms opens anything, so when making them throws, the
      // file hasn't been touched.
      WriteTerms(arguments.Terms, server::Catalogue(arguments.Options.Content).Terms());
    } else {
      Serve(arguments);
    }
  } catch (const std::exception& error) {
    // Goes to the error stream, so that the standard output holds nothing but an address or the
    // help.
    std::fprintf(stderr, "Server: %s\n", error.what());
    return EXIT_FAILURE;
  }
  return EXIT_SUCCESS;
}
