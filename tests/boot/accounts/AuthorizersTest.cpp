/*
 * Binds a guest's game account to Google, Facebook or Game Center and checks what the player
 * hears, which account is kept and when the game restarts. An attempt first gets credentials from
 * the desktop platform or network, then sends them to an "account/..." path of the test's server,
 * whose answer is set beforehand with Answer(). Completion and errors arrive as events that Bind()
 * gathers in _heard, while a restart shows as the scene FirstLoadingMain. The fixture begins with
 * everything needed for success, and the failure tests take single pieces away.
 */
#include "boot/Auth.h"
#include "boot/AuthAndroidV2.h"
#include "boot/AuthIos.h"
#include "boot/CustomSceneManager.h"
#include "boot/SwitchAccountPopups.h"
#include "boot/accounts/AuthAndroidHelper.h"
#include "boot/accounts/AuthorizeFacebook.h"
#include "boot/accounts/AuthorizeGameCenter.h"
#include "boot/accounts/AuthorizeGoogle.h"
#include "boot/accounts/SocialConnectButton.h"
#include "engine/scenes/Scenes.h"
#include "engine/services/DesktopDevice.h"
#include "engine/services/ForeignThread.h"
#include "foundation/GameLayers.h"
#include "profile/LocalUser.h"
#include "tests/network/web/WebTest.h"
#include "ui/framework/popups/PopupManager.h"

namespace {

using namespace SocialPlatformAuthorizations;
using engine::Ref;
using GameUI::PopupManager;
using GameUI::PopupType;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

constexpr const char* BOUND = R"({"result":true})";
// The result is false, but the answer carries the registration of the account that already has
// this login. Its u_id of 7 is compared with the current player: the fixture's 5 leads to a
// question, 7 to no question.
constexpr const char* BOUND_TO_ANN =
    R"({"result":false,"reg":{"reguid":"ann","regtoken":"secret"},"uinfo":{"u_id":7,"un":"Ann","lvl":12}})";

class SilentPlatform : public engine::DesktopPlatform {
 public:
  // Drops the callback, so nothing but the authorizer's own timeout can end the attempt.
  void Authenticate(Done) override {}
};

class AuthorizersTest : public test::WebTest, public engine::EventTarget {
 protected:
  AuthorizersTest() {
    GameLayers::SetUp();
    // A restart loads FirstLoadingMain, so that scene has to exist beside Menu; both are empty.
    for (const char* scene : {"Menu", "FirstLoadingMain"}) {
      WriteAsset(std::string("Scenes/") + scene + ".scene", R"({"roots": []})");
    }
    engine::Scenes::Load("Menu");
    Run(3);
    // Has to differ from the u_id of 7 in BOUND_TO_ANN, or the question about another account
    // would not come up.
    LocalUser::SetUserID(5);
    Auth::SetIsGuest(true);
    _platform->Known = engine::PlatformUser{"p1", "Ann"};
    _platform->Code = "code";
    _platform->Identity = engine::IdentitySignature{"key", "\x0A\xFF", "s", 12};
    _network->Known = engine::SocialToken{"f1", "token"};
  }
  ~AuthorizersTest() override { engine::DestroyNow(Ref<engine::Managed>(PopupManager::Instance()->Owner())); }

  // What the player and the button hear of one attempt.
  std::vector<std::string> Bind(ISocialPlatformAuthorizer& authorizer) {
    _heard.clear();
    // The authorizers are singletons and keep their listeners between calls. Without the removal a
    // second attempt would be noted twice, and ElementsAre("bound") would fail.
    authorizer.OnCompletedEvent.Remove(this, &AuthorizersTest::NoteCompleted);
    authorizer.OnErrorEvent.Remove(this, &AuthorizersTest::NoteError);
    authorizer.OnCompletedEvent.Add(this, &AuthorizersTest::NoteCompleted);
    authorizer.OnErrorEvent.Add(this, &AuthorizersTest::NoteError);
    authorizer.StartAuthorize();
    // Switching accounts may restart the game without an event, so the scene ends the wait too and
    // the result can be empty. Once FirstLoadingMain is active, a further Bind() may return before
    // anything is heard.
    Await([this] { return !_heard.empty() || Scene() == "FirstLoadingMain"; });
    return _heard;
  }
  void NoteCompleted() { _heard.push_back("bound"); }
  void NoteError(const std::string& error) { _heard.push_back(error); }

  static std::string Scene() { return engine::Scenes::Active().Name(); }
  template <class T>
  static Ref<T> Open(PopupType type) {
    const Ref<GameUI::PopupInfo> popup = PopupManager::Instance()->GetCurrentPopup(GameUI::PopupPriority::Low);
    // The type is checked before the cast, so another popup on the Low layer gives null just as an
    // empty layer does.
    return popup && popup->CurrentType() == type ? popup.Cast<T>() : nullptr;
  }
  static Ref<GameUI::Popups::ConnectSwitchAccountPopup> Question() {
    return Open<GameUI::Popups::ConnectSwitchAccountPopup>(PopupType::ConnectSwitchAccountPopup);
  }

  // Member initialisers run before the constructor's body, so both services are in place when it
  // fills in their users.
  std::shared_ptr<engine::DesktopPlatform> _platform = engine::GamePlatform::Use<engine::DesktopPlatform>();
  std::shared_ptr<engine::DesktopNetwork> _network = engine::SocialNetwork::Use<engine::DesktopNetwork>();
  std::vector<std::string> _heard;
};

TEST_F(AuthorizersTest, EachPlatformBindsTheAccount) {
  const struct {
    ISocialPlatformAuthorizer& Authorizer;
    const char* Path;
  } cases[] = {{AuthorizeGoogle::Instance(), "account/cg/"},
               {AuthorizeFacebook::Instance(), "account/cfb/"},
               {AuthorizeGameCenter::Instance(), "account/cgc/"}};
  for (const auto& each : cases) {
    // The case before has turned the guest into a bound player, so IsGuest() would prove nothing
    // without this.
    Auth::SetIsGuest(true);
    Answer(each.Path, BOUND);
    EXPECT_THAT(Bind(each.Authorizer), ElementsAre("bound")) << each.Path;
    EXPECT_FALSE(Auth::IsGuest());
    EXPECT_TRUE(each.Authorizer.IsReadyToUse());

    // An answer to nothing ends the wait too.
    for (const char* bad : {"<html>", R"({"result":false})"}) {
      Answer(each.Path, bad);
      // The text of the error is left open; what matters is that the wait ends and that success is
      // not reported.
      EXPECT_THAT(Bind(each.Authorizer), testing::Not(ElementsAre("bound"))) << each.Path << bad;
    }
    Run(2);
    EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());
  }
  EXPECT_EQ(AuthIos::Identity::Of(*_platform->Identity).AuthSignature, "0AFF");
}

TEST_F(AuthorizersTest, ThePlayerDecidesAboutAnotherAccount) {
  AuthAndroidV2::Instance().SetRegistration("me", "mine");
  Answer("account/cg/", BOUND_TO_ANN);
  // The attempt counts as completed even though the server refused it, which ends the button's
  // wait; the choice is left to the popup.
  EXPECT_THAT(Bind(AuthorizeGoogle::Instance()), ElementsAre("bound"));
  ASSERT_TRUE(Question());
  Question()->OnCloseClicked();
  Run(3);
  EXPECT_EQ(AuthAndroidV2::Instance().RegisterUID(), "me");
  EXPECT_FALSE(AuthorizeGoogle::Instance().IsReadyToUse());
  // Closing the question is remembered as the player's refusal, and connecting below takes that
  // back.
  EXPECT_TRUE(AuthAndroidHelper::HasUserRejectedLoginWithGP());
  EXPECT_EQ(Scene(), "Menu");

  Answer("account/cg/", BOUND_TO_ANN);
  Bind(AuthorizeGoogle::Instance());
  ASSERT_TRUE(Question());
  Question()->OnConnectClicked();
  Run(3);
  // Despite its name this leaves the stored registration in place. Reading it back shows that the
  // switch was saved and not just held in memory.
  AuthAndroidV2::Instance().ClearSavedData();
  AuthAndroidV2::Instance().Read();
  EXPECT_EQ(AuthAndroidV2::Instance().RegisterUID(), "ann") << "also at the next start of the program";
  EXPECT_FALSE(AuthAndroidHelper::HasUserRejectedLoginWithGP());
  EXPECT_EQ(Scene(), "FirstLoadingMain");
}

TEST_F(AuthorizersTest, TheSameAccountIsLoadedAnew) {
  // The same number as in BOUND_TO_ANN, so there is no other account to ask about. Facebook
  // reports success and stays in the menu, while Google restarts without an event. Google comes
  // last because its restart leaves the Menu scene.
  LocalUser::SetUserID(7);
  Answer("account/cfb/", BOUND_TO_ANN);
  EXPECT_THAT(Bind(AuthorizeFacebook::Instance()), ElementsAre("bound"));
  EXPECT_EQ(Scene(), "Menu");
  Answer("account/cg/", BOUND_TO_ANN);
  EXPECT_THAT(Bind(AuthorizeGoogle::Instance()), IsEmpty());
  EXPECT_EQ(Scene(), "FirstLoadingMain");
}

TEST_F(AuthorizersTest, ARefusalAndASilentServerEndTheWait) {
  _platform->Known.reset();
  EXPECT_THAT(Bind(AuthorizeGoogle::Instance()), ElementsAre(EndsWith("S1|S2| Authentication failed")));
  // A failed sign-in alone is not a refusal; the mark is set only in the next attempt, where
  // PlayerRefuses is true.
  EXPECT_FALSE(AuthAndroidHelper::HasUserRejectedLoginWithGP());
  _platform->PlayerRefuses = true;
  // The step marks of the first attempt are still in front, so S1|S2| appears twice.
  EXPECT_THAT(Bind(AuthorizeGoogle::Instance()), ElementsAre(EndsWith("S1|S2|S1|S2| Authentication failed")));
  EXPECT_TRUE(AuthAndroidHelper::HasUserRejectedLoginWithGP());

  _platform->Known = engine::PlatformUser{"p1", "Ann"};
  // The path stays silent through every retry until the authorizer gives up. The error's spelling
  // is the game's own and has to match exactly.
  Server.Break("account/cg/", {.What = server::Fault::Kind::Ignore, .Times = -1});
  EXPECT_THAT(Bind(AuthorizeGoogle::Instance()), ElementsAre("Max attemt"));

  // Without a signature or a network user the attempt ends with its own local error instead of a
  // server's answer.
  _platform->Identity.reset();
  EXPECT_THAT(Bind(AuthorizeGameCenter::Instance()), ElementsAre("Cannot get signature"));
  _network->Known.reset();
  EXPECT_THAT(Bind(AuthorizeFacebook::Instance()),
              ElementsAre("[AuthorizeFacebook.LoginToFB login_callback] User cancelled login"));

  // Replaces the platform the game uses, while _platform still points to the old one. Changes
  // through _platform would have no effect from here on, so this case comes last.
  engine::GamePlatform::Use<SilentPlatform>();
  EXPECT_THAT(Bind(AuthorizeGoogle::Instance()), ElementsAre(EndsWith("S1|S2| Timeout")));
}

// The game starts anew while the player is still signing in.
TEST_F(AuthorizersTest, ARestartEndsTheAttempt) {
  AuthorizeGoogle::Instance().StartAuthorize();
  CustomSceneManager::Instance().RestartGame(false, "test");
  RunSeconds(2);
  // The attempt has to end before its binding request is sent, and without an error popup in the
  // restarted game.
  EXPECT_EQ(Asked("account/cg/"), 0u);
  EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());
}

TEST_F(AuthorizersTest, WithoutTheAppItsPageIsOffered) {
  const auto device = engine::NativeBridge::Use<engine::DesktopDevice>();
  device->MissingApps = {AuthorizeGoogle::GOOGLE_PLAY_GAMES_PACKAGE_NAME};
  AuthorizeGoogle::Instance().StartAuthorize();
  // The answer about the missing app comes from a foreign thread, and the following Run() lets the
  // game act on it.
  engine::AwaitForeignThread();
  Run();
  EXPECT_THAT(device->StorePages, ElementsAre(AuthorizeGoogle::GOOGLE_PLAY_GAMES_PACKAGE_NAME));
  EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());
}

TEST_F(AuthorizersTest, TheButtonConnectsAndDisconnects) {
  const Ref<engine::Object> object = engine::Object::Create("Button");
  const Ref<SocialConnectButton> button = object->Add<SocialConnectButton>();
  // Takes the user away for the first click, so that it fails, and keeps him for the second.
  const std::optional<engine::PlatformUser> known = std::exchange(_platform->Known, std::nullopt);
  button->OnChangeUserClicked();
  const auto failure = [] { return PopupManager::Instance()->GetPopupIfItContained(PopupType::GameErrorPopup); };
  Await([&] { return static_cast<bool>(failure()); });
  // The error popup has to go, or it would still be open when the button is used again.
  failure()->Destroy();
  _platform->Known = known;

  Answer("account/cg/", BOUND);
  button->OnChangeUserClicked();
  Await([] { return !Auth::IsGuest(); });
  // Gives the disconnect something to erase; the empty RegisterUID() at the end would otherwise
  // prove little.
  AuthAndroidV2::Instance().SetRegistration("me", "mine");
  button->OnChangeUserClicked();
  const auto question = Open<GameUI::Popups::DisconnectSwitchAccountPopup>(PopupType::DisconnectAccountPopup);
  ASSERT_TRUE(question);
  // The confirming button is called "connect" in this popup too, though here it disconnects: the
  // player is a guest again and the game restarts.
  question->OnConnectClicked();
  Run(3);
  EXPECT_TRUE(Auth::IsGuest());
  EXPECT_EQ(AuthAndroidV2::Instance().RegisterUID(), "");
  EXPECT_EQ(Scene(), "FirstLoadingMain");
}

}  // namespace
