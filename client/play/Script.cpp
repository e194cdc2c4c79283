/*
 * Runs one line of text as one step: the first word picks an entry of a table, whose function
 * reads its arguments from the rest of the line and passes them on, mostly to the AutoPlayer. The
 * same table gives the help, so a new kind of step is one new entry. After the step has run, Do
 * checks that no words are left over and then deals with the complaints.
 */
#include "client/play/Script.h"

#include <iomanip>
#include <iostream>

#include "client/play/Aiming.h"
#include "client/play/Beginner.h"
#include "client/play/Sight.h"
#include "engine/text/Texts.h"

namespace client {

namespace {

// The rest of a step's line, and who carries it out.
struct Step {
  AutoPlayer& Player;
  client::Complaints& Complaints;
  std::istringstream Rest;

  std::string Word() {
    std::string word;
    // With a null character as the escape, backslashes stay as they are, which the type step
    // relies on for its \n. A text in quotes is one word: "w shift" gives both keys at once.
    if (!(Rest >> std::quoted(word, '"', '\0'))) {
      throw StepFailed("The step lacks a word");
    }
    return word;
  }
  float Number() {
    float number = 0;
    if (!(Rest >> number)) {
      throw StepFailed("The step lacks a number");
    }
    return number;
  }
  // Skips blanks first, so blanks at the end of a line don't count as more words.
  bool IsOver() { return (Rest >> std::ws).eof(); }
  float NumberOr(float otherwise) { return IsOver() ? otherwise : Number(); }
  // Braces are evaluated from left to right, so X is read before Y.
  engine::Vec2 Way() { return {Number(), Number()}; }

  // Arguments of a call have no order, so these read theirs first.
  void Move(void (AutoPlayer::*move)(std::string_view, const engine::Vec2&, float)) {
    const std::string what = Word();
    const engine::Vec2 way = Way();
    (Player.*move)(what, way, NumberOr(0.3f));
  }
  // The seconds are the step's own default: "see Accept" waits for PATIENCE, "see Accept 3" for
  // three seconds.
  void Timed(void (AutoPlayer::*timed)(std::string_view, float), float seconds) {
    const std::string what = Word();
    (Player.*timed)(what, NumberOr(seconds));
  }
};

struct Kind {
  const char* Usage;  // begins with the name
  const char* Meaning;
  void (*Do)(Step&);
};

constexpr Kind KINDS[] = {
    {"tap WHAT", "fails on what stays hidden, covered or disabled", [](Step& s) { s.Player.Tap(s.Word()); }},
    {"drag WHAT X Y [SECONDS]", "by pixels, right and up", [](Step& s) { s.Move(&AutoPlayer::Drag); }},
    {"press WHAT", "a finger stays there", [](Step& s) { s.Player.Press(s.Word()); }},
    {"slide WHAT X Y [SECONDS]", "moves that finger", [](Step& s) { s.Move(&AutoPlayer::Slide); }},
    {"lift WHAT", "lifts it", [](Step& s) { s.Player.Lift(s.Word()); }},
    {"scroll WHAT", "drags its list until it is in view", [](Step& s) { s.Player.ScrollTo(s.Word()); }},
    {"type TEXT", "\\n is the return key", [](Step& s) { s.Player.Type(engine::ReplaceAll(s.Word(), "\\n", "\n")); }},
    {"key KEYS [SECONDS]", "w, space, escape, mouse0, \"w shift\"...", [](Step& s) { s.Timed(&AutoPlayer::Hold, 0); }},
    {"keydown KEYS", "they stay held", [](Step& s) { s.Player.SetKeys(s.Word(), true); }},
    {"keyup KEYS", "until this", [](Step& s) { s.Player.SetKeys(s.Word(), false); }},
    {"mouse X Y [SECONDS]", "moves it by pixels",
     [](Step& s) {
       const engine::Vec2 way = s.Way();
       s.Player.MoveMouse(way, s.NumberOr(0.2f));
     }},
    {"aim NAME [WHAT]", "with the mouse at an object of the battle; follows it until WHAT is seen",
     [](Step& s) {
       // Read before IsOver is asked, which would otherwise find the name and take it for the
       // WHAT.
       const std::string name = s.Word();
       Aiming::WithMouse(s.Player, name, s.IsOver() ? "" : s.Word());
     }},
    {"wait SECONDS", "", [](Step& s) { s.Player.Wait(s.Number()); }},
    {"see WHAT [SECONDS]", "waits until it is seen",
     [](Step& s) { s.Timed(&AutoPlayer::WaitFor, AutoPlayer::PATIENCE); }},
    {"read WHAT TEXT", "waits until it shows this text",
     [](Step& s) {
       const std::string what = s.Word();
       s.Player.WaitForText(what, s.Word());
     }},
    {"gone WHAT [SECONDS]", "waits until it isn't",
     [](Step& s) { s.Timed(&AutoPlayer::WaitUntilGone, AutoPlayer::PATIENCE); }},
    {"scene NAME [SECONDS]", "waits for it",
     [](Step& s) { s.Timed(&AutoPlayer::WaitForScene, 6 * AutoPlayer::PATIENCE); }},
    {"lobby", "taps through results, news and offers", [](Step& s) { s.Player.GoToLobby(); }},
    {"fight [SECONDS]", "for so long, or to the battle's end; then it fails without a kill and a death",
     [](Step& s) { s.IsOver() ? Beginner(s.Player).PlayBattle() : Beginner(s.Player).PlayFor(s.Number()); }},
    {"list", "prints what is on the screen", [](Step&) { std::cout << Sight::Describe() << std::flush; }},
    {"screenshot FILE", "", [](Step& s) { s.Player.Screenshot(s.Word()); }},
    {"allow TEXT", "complaints that hold it don't count", [](Step& s) { s.Complaints.Allow(s.Word()); }},
};

const Kind& KindOf(const std::string& name) {
  for (const Kind& kind : KINDS) {
    // The blanks make the whole name count: "key" finds "key KEYS" but not "keydown KEYS". The one
    // after the usage lets "lobby" match, which has no arguments.
    if ((std::string(kind.Usage) + " ").starts_with(name + " ")) {
      return kind;
    }
  }
  throw StepFailed("There is no step \"" + name + "\"");
}

}  // namespace

void Script::Do(const std::string& line) {
  Step step{_player, _complaints, std::istringstream(line)};
  // IsOver has skipped the blanks in front, so an indented "#" is found too.
  if (step.IsOver() || step.Rest.peek() == '#') {
    return;
  }
  KindOf(step.Word()).Do(step);
  // Known only once the step has taken its words, so by now it has been carried out.
  if (!step.IsOver()) {
    throw StepFailed("The step has more words than it takes; a text with blanks stands in quotes");
  }
  // Take empties the list, so a complaint isn't told again after the next step.
  for (const std::string& complaint : _complaints.Take()) {
    if (_strict) {
      throw StepFailed(complaint);
    }
    std::cerr << "Complaint: " << complaint << std::endl;
  }
}

std::string Script::Help() {
  std::ostringstream help;
  for (const Kind& kind : KINDS) {
    // Must stay wider than the longest usage, that of slide with 24 characters, or the meaning
    // would follow without a gap.
    help << "  " << std::left << std::setw(26) << kind.Usage << kind.Meaning << "\n";
  }
  return help.str();
}

}  // namespace client
