/*
 * Turns the command line into Options and puts the help text together. Read goes through the
 * arguments once, from left to right; the name decides whether an option is a switch, takes a word
 * as it is, or has its value read in a way of its own. An unknown name, a lacking value or a
 * number out of range ends it with BadOption. Rules between several options are checked after the
 * last argument.
 */
#include "client/Options.h"

#include <charconv>
#include <filesystem>
#include <map>

#include "client/DeskControls.h"
#include "client/play/Script.h"

namespace client {

namespace {

// Written by hand beside the names in Read: a new option needs a place in both.
constexpr const char* HELP = R"(The client of the game.

  --server URL        the web server, in place of the one in content/Config/Deployment.data
  --scene NAME        enters this scene first
  --size WxH          the size of the window; 1280x720 without it
  --headless          without window and sound
  --screenshot FILE   saves what the screen shows as PNG, then ends: after the script, else
                      once nothing moves any more. Needs no display.
  --frames N          ends after N frames; with --screenshot the picture shows the last one
  --data FOLDER       for the settings and the log, client.log
  --content FOLDER    is searched for assets before the game's own
  --agreed            as a player who has given his consents
  --verbose           prints the whole log, not only warnings and errors
  --help              this text

  --script FILE       plays the steps in the file, one to a line; - is the standard input. The
                      first that fails ends it with a screenshot, failed.png without --screenshot
  --strict            a step also fails on complaints: errors, and terms, sprites, sounds, assets
                      and animator names that are missing
  --stepped           plays the script as fast as it can, as a new player on a server of its own,
                      and draws only for screenshots
  --set CHANGE        for that server: replaces a cell of its lists, such as "modes/team/limit=200"
  --outfit JSON       and what the player has there, such as {"level": 12, "killstreaks": [4, 6]};
                      with {"tutorial": true} he is offered the tutorial
  --lockstep SOCKET   takes its steps and frames from another process, as tests do

The steps. WHAT is a whole text on the screen (a star stands for any letters), a term, an object's
name (Shop/Gold: with names above it) or a pixel (640,360); with blanks it stands in quotes.

)";

// The whole text must be the number, from 1 up to and including the limit. "12a" stops before its
// end, an empty text or "+5" gives an error, and so does a number too large for an int; all of
// them are refused.
int ToNumber(std::string_view text, int most) {
  int value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size() || value < 1 || value > most) {
    throw BadOption("\"" + std::string(text) + "\" is no number from 1 to " + std::to_string(most));
  }
  return value;
}

// Splits at the first x: "1280x720" gives 1280 and 720. In "1280x720x2" the height would be
// "720x2", which ToNumber refuses, as it does an empty side.
void ReadSize(std::string_view size, Options& options) {
  const std::size_t middle = size.find('x');
  if (middle == std::string_view::npos) {
    throw BadOption("--size needs a width and a height, such as 1280x720");
  }
  options.Width = ToNumber(size.substr(0, middle), 8192);
  options.Height = ToNumber(size.substr(middle + 1), 8192);
}

}  // namespace

Options Options::Read(int count, char** texts) {
  // Pointers to members let one line in the loop set whichever field belongs to the name.
  const std::map<std::string, bool Options::*> switches = {
      {"--help", &Options::WantsHelp}, {"--headless", &Options::Headless}, {"--stepped", &Options::Stepped},
      {"--strict", &Options::Strict},  {"--agreed", &Options::Agreed},     {"--verbose", &Options::Verbose}};
  const std::map<std::string, std::string Options::*> words = {
      {"--server", &Options::Server}, {"--scene", &Options::Scene},     {"--screenshot", &Options::Screenshot},
      {"--script", &Options::Script}, {"--data", &Options::DataFolder}, {"--content", &Options::MoreContent},
      {"--outfit", &Options::Outfit}};
  Options options;
  // From 1, since texts[0] is the program's own name.
  for (int i = 1; i < count; ++i) {
    const std::string name = texts[i];
    // Moves i on, so that the loop doesn't take the value for an option. It must therefore be
    // called just once for each option. The value is taken whatever it looks like: after --scene,
    // even "--strict" is a name of a scene.
    const auto value = [&]() -> std::string {
      if (++i >= count) {
        throw BadOption(name + " needs a value");
      }
      return texts[i];
    };
    if (switches.contains(name)) {
      options.*switches.at(name) = true;
    } else if (words.contains(name)) {
      // Given twice, the later word replaces the earlier one, while --set below gathers all of its
      // values.
      options.*words.at(name) = value();
    } else if (name == "--set") {
      options.ServerChanges.push_back(value());
    } else if (name == "--frames") {
      options.Frames = ToNumber(value(), 1'000'000'000);
    } else if (name == "--lockstep") {
      options.LockstepSocket = ToNumber(value(), 1023);
    } else if (name == "--size") {
      ReadSize(value(), options);
    } else {
      throw BadOption("There is no option " + name);
    }
  }
  // Checked only after the loop, so the order of the options doesn't matter: --stepped may stand
  // before or after its --script.
  if (options.Stepped && options.Script.empty()) {
    throw BadOption("--stepped needs --script");
  }
  if (!options.Stepped && (!options.ServerChanges.empty() || !options.Outfit.empty())) {
    throw BadOption("--set and --outfit need --stepped; a server that runs by itself takes them when it is started");
  }
  // An empty text means that the option wasn't given, so only a named folder is looked for.
  if (!options.MoreContent.empty() && !std::filesystem::is_directory(options.MoreContent)) {
    throw BadOption("--content: there is no folder " + options.MoreContent);
  }
  return options;
}

std::string Options::Help() {
  // The text above ends with the introduction to the steps, so the list of them must follow
  // directly.
  return HELP + Script::Help() + "\n" + DeskControls::Help();
}

}  // namespace client
