#pragma once

#include <list>

#include "client/play/AutoPlayer.h"
#include "client/play/Complaints.h"
#include "client/play/Lockstep.h"
#include "client/play/Sight.h"
#include "client/play/SteppedClock.h"
#include "server/LocalServer.h"
#include "tests/support/Support.h"

namespace test {

// Another real client in a process of its own. It runs a frame for each frame of the test.
class OtherClient {
 public:
  OtherClient(const std::string& serverUrl, const std::string& folder, std::function<void()> runFrame);
  ~OtherClient();

  // Steps as in a script, one to a line. Do lets the game run until they are done, Begin returns at once.
  void Do(const std::string& steps);
  void Begin(const std::string& steps);
  bool IsBusy() const { return _busy; }

 private:
  friend class GameTest;
  // Throws StepFailed when one of its steps has failed.
  void RunFrame();

  std::function<void()> _runFrame;
  std::string _folder;
  int _process = 0;
  std::optional<client::Lockstep> _link;
  bool _busy = false;
};

// The whole game with its real content beside a local server, on a stepped clock:
//
//   Launch();
//   Player.Tap("Shop");
//   EXPECT_EQ(Player.Read("MainMenuHead/Title"), "SHOP");
//
// Every complaint that the test hasn't allowed fails it. A step that can't be done ends it, and leaves a screenshot.
class GameTest : public EngineTest {
 protected:
  explicit GameTest(server::Options options = {});
  ~GameTest() override;
  void TearDown() override;

  // From the first scene into the lobby, as somebody who has given his consents, and for whom no news wait.
  void Launch();
  // Its two halves. After the first, new players have taken today's reward, own no chest that opens by itself, and get
  // no offer in a popup; the second ends in the menu, before whatever it shows first.
  void KeepNewsAway();
  void LaunchWithNews();
  // As Launch, in another process and as another player.
  OtherClient& LaunchOther();
  // Ends its process and starts another one for the same player.
  OtherClient& Relaunch(OtherClient& other);

  // Before the launch: what else new players have.
  void ChangeNewcomer(std::function<void(server::Player&)> change);
  // A part of the player as the server keeps him, and as a restart would show him.
  server::Json Saved(const std::string& part);
  // No request goes wrong any more.
  void MendServer();
  // The texts of all that are shown with this name, in the order of the hierarchy: for a list that on the screen.
  static std::vector<std::string> ReadAll(std::string_view what);
  // For things that no name tells apart.
  void TapAt(const engine::Object& object);
  // As somebody in a hurry: the second tap falls on whatever stands there by then. The way leads from its middle.
  void TapTwice(std::string_view what, const engine::Vec2& way = {});

  // These also serve the server and the other clients.
  void Run(int frames = 1);
  void RunSeconds(float seconds) { Player.Wait(seconds); }
  // Complaints that hold this text don't fail the test; the second also fails it when none has come by its end.
  void Allow(const std::string& part) { _complaints.Allow(part); }
  void ExpectComplaint(const std::string& part);
  // For looking at: a file in build/screenshots/. Only while the variable SCREENSHOTS is set, since drawing is slow.
  void Screenshot(const std::string& name);
  // In both languages and on three screens, for the sheets that ./screens makes. Texts that code has put together stay
  // in the first language. Without that variable it takes no time.
  void Screenshots(const std::string& name);
  // The same, but the languages change in any case, which also finds a text that one of them lacks.
  void LookInBothLanguages(const std::string& name);

  server::LocalServer Server;
  client::AutoPlayer Player{[this] { Run(); }};

 private:
  OtherClient& LaunchOtherIn(const std::string& folder);
  void FailOnComplaints();
  void ReportUnfilledTexts();

  client::SteppedClock _clock{&Server};
  client::Complaints _complaints;
  std::vector<std::string> _expected;
  std::list<OtherClient> _others;
};

}  // namespace test
