/*
 * Drives the report form, the help button, the score totals, the pause notifications and the popup
 * that leads to the store as a player would, then reads what reached the desktop services. Reports
 * end up as files in a folder, notifications and store pages in lists on the device, and scores in
 * a list on the platform. The fixture installs the report and device services when it is
 * constructed, so they are in place before a test body calls Launch; the score test puts in its
 * own platform.
 */
#include <fstream>

#include "economy/Chests.h"
#include "engine/core/App.h"
#include "engine/render/Screen.h"
#include "engine/scenes/Scenes.h"
#include "engine/services/DesktopDevice.h"
#include "engine/services/GamePlatform.h"
#include "engine/ui/DebugGui.h"
#include "foundation/UnixTime.h"
#include "platform/ads/AdsDebugShow.h"
#include "platform/reports/UserReportingPopup.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "progression/LeaderboardsHelper.h"
#include "tests/support/GameTest.h"
#include "ui/framework/popups/PopupManager.h"

namespace {

using GameUI::PopupManager;
using GameUI::PopupType;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::Pair;

class PlatformServicesTest : public test::GameTest {
 protected:
  void OpenReport() {
    PopupManager::Instance()->ShowPopup(PopupType::UserReportingPopup, GameUI::PopupPriority::Critical);
  }
  // The tap gives the field focus, and clearing it first lets a second call for the same field
  // replace the earlier text. Focus is given up at the end so that the next tap doesn't land while
  // a line is being edited.
  void Write(const std::string& input, const std::string& text) {
    Player.Tap("Form/" + input);
    engine::TextInput::Focused()->SetValue("");
    Player.Type(text);
    engine::TextInput::Focused()->RemoveFocus();
  }
  // The error popup is closed again here, so the form is free for the next Write.
  void ExpectRefusal(const std::string& text) {
    Player.Tap("Form/Send");
    EXPECT_THAT(Player.Read("GameErrorPopup"), HasSubstr(text));
    Player.Tap("Gui/btnOk");
  }
  // A file that isn't there reads as an empty string. A check that some text is absent would then
  // pass by itself, so pair it with one for text that must be present.
  std::string Sent(const std::string& name) {
    std::ifstream file(_reports->LastFolder + "/" + name);
    return {std::istreambuf_iterator<char>(file), {}};
  }

  std::shared_ptr<engine::ReportFiles> _reports = engine::UserReports::Use<engine::ReportFiles>();
  std::shared_ptr<engine::DesktopDevice> _device = engine::NativeBridge::Use<engine::DesktopDevice>();
};

TEST_F(PlatformServicesTest, AReportIsCheckedAndWrittenWithItsScreenshotAndWithoutASecret) {
  engine::UserReports::SetCamera(&engine::Screen::Thumbnail);
  Launch();
  engine::Log::Info("Known only later: s3cr3t-of-the-player");
  // The secret is hidden only after it has been logged, so the report has to blank it in lines
  // that were already kept.
  engine::Log::HideText("s3cr3t-of-the-player");
  OpenReport();
  // Nine characters, one below the least allowed.
  Write("Summary", "Too short");
  ExpectRefusal("10 TO 100");
  Write("Summary", "The crane falls");
  // Eleven characters are within 5 to 60, so it is the form of the address that is refused, with
  // the same message.
  Write("Email", "ann@example");
  ExpectRefusal("5 TO 60");
  Write("Email", "ann@example.org");
  Write("Description", std::string(49, 'a'));
  ExpectRefusal("50 TO 1000");
  // Exactly 50 characters, the lower limit, where the 49 before were refused.
  Write("Description", "It falls on me whenever I jump beside it, at Port.");
  EXPECT_EQ(Player.Read("Description/Length"), "50");
  Player.Tap("Form/Kind");
  Screenshots("UserReport");
  Player.Tap("A complaint");
  Player.Tap("Form/Send");
  Player.WaitFor("UserReporting/txtSent");
  Screenshots("UserReportSent");

  // The first letter of the category is the Cyrillic Es, which looks like a Latin C; a Latin one
  // here would not match. The description gets the user's ID in front of the typed text.
  EXPECT_THAT(Sent("report.txt"),
              HasSubstr(Format("Summary: The crane falls\nCategory: \u0421omplaint\nDescription: ID: {0} It falls",
                               LocalUser::UserID())));
  EXPECT_THAT(Sent("DebugLogs.txt"), testing::AllOf(HasSubstr("Known only later"), Not(HasSubstr("s3cr3t"))));
  EXPECT_EQ(engine::Texture::FromBytes(Sent("screen.png"))->Width(), engine::App::ScreenWidth() / 2);
  Player.Tap("UserReportingPopup/Close");
  Player.WaitUntilGone("UserReportingPopup");
}

TEST_F(PlatformServicesTest, AReportCanBeGivenUpAtAnyMoment) {
  Launch();
  // Each round destroys the popup one frame later than the last, from 0 to 5 frames after it was
  // asked for, so that its opening is cut off at different stages.
  for (int frames = 0; frames < 6; ++frames) {
    OpenReport();
    Run(frames);
    PopupManager::Instance()->DestroyAllPopupsInAllLayers();
  }
  _reports->Reachable = false;
  OpenReport();
  Player.WaitFor("UserReporting/txtFailed");
  EXPECT_TRUE(engine::DebugConsole::IsShown());
}

TEST_F(PlatformServicesTest, WhoWaitsLongIsOfferedHelp) {
  const auto screen = engine::Clone(engine::Assets::Load<engine::Object>("Gui/Parts/StartScreen"));
  const auto button =
      engine::Clone(engine::Assets::Load<engine::Object>("Gui/Parts/HelpButton"), screen->Child("Screen"));
  button->SetLayer(screen->Layer());
  button->Child("Caption")->SetLayer(screen->Layer());
  // After 39 seconds the button must still be hidden. The tap that follows can succeed only once
  // it has come up.
  RunSeconds(39);
  EXPECT_FALSE(Player.Sees("UserReporting/btnHelp"));
  Player.Tap("UserReporting/btnHelp");
  Player.WaitFor("Form/Summary");
}

TEST_F(PlatformServicesTest, TotalsArePostedWhenTheyChangeAndOnlyThen) {
  Launch();
  LocalUser::SetTrophies(30);
  const auto platform = engine::GamePlatform::Use<engine::DesktopPlatform>();
  platform->Known = {"id", "Ann"};
  platform->Initialise(false, nullptr);
  platform->Authenticate(nullptr);
  LeaderboardsHelper::Init();
  // The second Init must add nothing: were the helper to listen twice, the change to 25 would be
  // posted twice below.
  LeaderboardsHelper::Init();
  LocalUser::SetTrophies(25);
  LeaderboardsHelper::SubmitKillsScore(7);
  StatisticManager::Instance().Refresh();
  RunSeconds(1);
  // Experience is left out of the comparison, which is exact in both order and number for the
  // rest.
  std::erase_if(platform->Scores, [](const auto& score) { return score.first == "play.exp"; });
  EXPECT_THAT(platform->Scores,
              ElementsAre(Pair("play.cups", 30), Pair("play.cups", 25), Pair("play.kills", 7), Pair("play.kills", 0)));
}

TEST_F(PlatformServicesTest, TheSupplyCrateIsAnnouncedAndTheStoreIsOffered) {
  Launch();
  const int inTenMinutes = static_cast<int>(UnixTime::CurrentPHPTime()) + 600;
  const auto& chests = Inventory::Instance().Chests();
  const auto supply = std::ranges::find(chests, Chests::ChestType::SUPPLY, &InventoryChest::Type);
  ASSERT_NE(supply, chests.end());
  (*supply)->Unlock(inTenMinutes);
  // Pausing hands the notifications to the device. The count is asserted, not just expected,
  // because the next line reads the first entry.
  engine::App::SetPaused(true);
  ASSERT_EQ(_device->Notifications.size(), 8u);
  EXPECT_EQ(_device->Notifications[0].Title, "Supplies have arrived");
  engine::App::SetPaused(false);

  for (const char* button : {"RateUsPopup/Later", "RateUsPopup/Rate"}) {
    // Checked at the start of both rounds, so the second one shows that Later opened no store
    // page. After Rate there must be exactly one.
    EXPECT_THAT(_device->StorePages, testing::IsEmpty());
    PopupManager::Instance()->ShowPopup(PopupType::RateUsPopup);
    RunSeconds(0.5f);
    Screenshots("RateUs");
    Player.Tap(button);
    Player.WaitUntilGone("RateUsPopup");
  }
  EXPECT_THAT(_device->StorePages, ElementsAre(engine::App::PackageId()));

  engine::App::SetCursorLocked(true);
  const auto overlay = engine::Object::Create("ADSDebugShow");
  overlay->Add<AdsDebugShow>();
  Run(2);
  Screenshots("AdvertsOverlay");
  EXPECT_FALSE(engine::App::CursorLocked());
  engine::Destroy(overlay);
  // The cursor is locked again only after the overlay is gone, and that takes a frame.
  Run();
  EXPECT_TRUE(engine::App::CursorLocked());
}

}  // namespace
