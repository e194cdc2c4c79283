// Runs the local server alone, until it is interrupted.
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "server/LocalServer.h"

namespace {

constexpr const char* HELP =
    "The game's servers on this machine: web, game logic, battle, clan and social.\n"
    "  --port N       the web server's port; the next four are the others' (default: 17300)\n"
    "  --save FILE    where the players are kept (default: nowhere)\n"
    "  --content DIR  what is on offer (default: content/Server)\n"
    "  --terms        writes the names of what is on offer, for content/Localisation/Offers.json\n";

}  // namespace

int main(int count, char** arguments) {
  server::Options options;
  options.Port = 17300;
  for (int i = 1; i < count; i += 2) {
    const std::string name = arguments[i];
    if (name == "--terms") {
      std::fputs(server::Catalogue(options.Content).Terms().c_str(), stdout);
      return EXIT_SUCCESS;
    }
    if (name == "--help" || i + 1 == count) {
      std::fputs(HELP, stdout);
      return name == "--help" ? EXIT_SUCCESS : EXIT_FAILURE;
    }
    if (name == "--port") {
      options.Port = std::atoi(arguments[i + 1]);
    } else if (name == "--save") {
      options.SaveFile = arguments[i + 1];
    } else if (name == "--content") {
      options.Content = arguments[i + 1];
    }
  }

  // Before any thread starts, so that only this one hears them.
  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  try {
    const server::LocalServer local(options);
    std::printf("%s\n", local.Url().c_str());
    std::fflush(stdout);
    int signal = 0;
    sigwait(&ends, &signal);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The server can't start: %s\n", error.what());
    return EXIT_FAILURE;
  }
  return EXIT_SUCCESS;
}
