/*
 * Logs a device in against a test server, lets that server fail in various ways, and checks which
 * failures cost the player his registration. LogIn starts Auth::Check and waits until one of the
 * fixture's handlers notes the end. A device without a registration asks auth/reg/, one that has
 * it asks auth/au/, and the path of the last request tells the tests which it was. The second
 * fixture needs no server: it writes down the parameters that each platform's class hands over
 * when it is initialised.
 */
#include "boot/Auth.h"

#include "boot/AuthAndroidV2.h"
#include "boot/AuthEditorAndroid.h"
#include "boot/AuthEditorIos.h"
#include "boot/AuthHuawei.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "foundation/UnixTime.h"
#include "network/realtime/ServerConfigManager.h"
#include "tests/network/web/WebTest.h"

namespace {

using engine::Settings;
using server::Fault;
using testing::AnyOf;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;
using enum ErrorInfo::CODE;

class AuthTest : public test::WebTest, public engine::EventTarget {
 protected:
  AuthTest() {
    Auth::OnValid.Add(this, &AuthTest::NoteValid);
    Auth::OnError.Add(this, &AuthTest::NoteError);
    engine::Log::OnMessage().Add(this, &AuthTest::NoteLine);
  }
  ~AuthTest() override {
    // The destructor runs after each test, while the settings are still there, and looks for the
    // values current by then. An empty one is skipped, because find would report it at position 0.
    const std::string secrets[] = {Auth::Key(), Settings::GetText("reguid"), Settings::GetText("regtoken"),
                                   engine::App::DeviceId()};
    for (const std::string& secret : secrets) {
      EXPECT_TRUE(secret.empty() || _log.find(secret) == std::string::npos) << "A secret was logged";
    }
  }

  // How one log-in ends: "valid" or the error.
  std::string LogIn() {
    // Has to come before Check, or the end of the previous log-in would finish the wait at once.
    _end.clear();
    Auth::Check();
    EXPECT_TRUE(Await([this] { return !_end.empty(); }));
    return _end;
  }
  // As a new start of the program would.
  static void ReadAnew() {
    // Whatever its name says, ClearSavedData leaves the settings alone: Read finds the
    // registration there again, so the next log-in goes by auth/au/.
    AuthAndroidV2::Instance().ClearSavedData();
    AuthAndroidV2::Instance().Read();
  }
  std::string LastPath() const {
    const std::string last = Server.TheWeb().Requests().back();
    return last.substr(0, last.find('&'));
  }

  void NoteValid() { _end = "valid"; }
  void NoteError(ErrorInfo::CODE code) { _end = NameOf(code); }
  void NoteLine(const std::string& text, const std::string& stack, engine::LogType) { _log += text + stack + "\n"; }

  std::string _end;
  std::string _log;
};

TEST_F(AuthTest, ANewDeviceIsRegisteredAndKnownAgain) {
  constexpr std::int64_t SERVERS_NOW = 2'000'000'000;
  Server.SetTime(SERVERS_NOW);
  EXPECT_EQ(LogIn(), "valid");
  EXPECT_NEAR(UnixTime::CurrentPHPTime(), SERVERS_NOW, 1) << "The device's clock may be wrong";
  EXPECT_THAT(Server.TheWeb().Requests().back(),
              testing::AllOf(StartsWith("auth/reg/&v=" + engine::App::Version()), HasSubstr("&type=android")));
  const std::uint32_t player = Auth::UserID();
  EXPECT_NE(player, 0u);
  EXPECT_TRUE(Auth::IsGuest());
  EXPECT_EQ(WebUrls::SESSION_KEY(), "&jexid=" + std::to_string(player) + "&jexkey=" + Auth::Key());
  using namespace Vexil::Network::Config;
  EXPECT_NE(ServerConfigManager::Instance().GetServer(ServerNetworkType::GameLogic), nullptr);

  ReadAnew();
  EXPECT_EQ(LogIn(), "valid");
  EXPECT_EQ(LastPath(), "auth/au/");
  EXPECT_EQ(Auth::UserID(), player);
}

TEST_F(AuthTest, BadAnswersAreToldAndCostNothing) {
  ASSERT_EQ(LogIn(), "valid");
  const std::uint32_t player = Auth::UserID();
  const std::string token = Settings::GetText("regtoken");
  constexpr const char* SERVERS = R"("srvs":[{"i":1,"t":1,"h":"127.0.0.1","udp":1}])";
  // Each answer is used up by one log-in. With a result of true, a missing srvs ends in
  // SYSTEM_ERROR, while srvs without user_id and key end in SERVER_UNKNOWN_ERROR. A newer v is
  // noticed even without the list, and an error number counts even beside a result of true.
  const struct {
    std::string Answer;
    std::string End;
  } cases[] = {
      {"<html>Welcome</html>", "SERVER_UNKNOWN_ERROR"},
      {R"({"result":false,"error":100})", "SYSTEM_ERROR"},
      {R"({"result":true,"v":"999.0","user_id":1,"key":"k"})", "NEED_UPDATE"},
      {R"({"result":true,"user_id":1,"key":"k"})", "SYSTEM_ERROR"},
      {Format(R"({{"result":true,"error":302,{0}}})", SERVERS), "USER_NAME_EXISTS"},
      {Format(R"({{"result":true,{0}}})", SERVERS), "SERVER_UNKNOWN_ERROR"},
  };
  for (const auto& each : cases) {
    Answer("auth/au/", each.Answer);
    EXPECT_EQ(LogIn(), each.End) << each.Answer;
    EXPECT_EQ(Settings::GetText("regtoken"), token);
    EXPECT_EQ(Auth::UserID(), player);
  }
  EXPECT_EQ(LogIn(), "valid");
  EXPECT_EQ(Auth::UserID(), player);
}

TEST_F(AuthTest, ASessionsKeyReachesTheServerAsItWasGiven) {
  ASSERT_EQ(LogIn(), "valid");
  // The keys hold characters that mean something in a URL. Unescaped, k&jexid=2 would add a second
  // jexid to the request, and the %25 in the last one would arrive as a single %.
  for (const std::string key : {"Q+/w==", "two words", "k&jexid=2", "5%25?#"}) {
    {
      // The server gets the fingerprint of the new key, so the request for the user's data
      // succeeds only if the key arrives unchanged. The block ends the hold before LogIn needs the
      // server.
      const auto held = Server.Hold();
      (*Server.TheWorld().Find(static_cast<int>(Auth::UserID())))["session"] = server::Fingerprint(key);
    }
    Answer("auth/au/", Format(R"({{"result":true,"user_id":{0},"key":"{1}","srvs":[{{"i":1,"t":1,"h":"127.0.0.1"}}]}})",
                              Auth::UserID(), key));
    EXPECT_EQ(LogIn(), "valid") << key;
    EXPECT_EQ(Auth::Key(), key) << "for the realtime servers";
    std::string answer;
    Ajax::RequestAlone(WebUrls::USER_INFO_URL(), [&answer](const std::string& text) { answer = text; });
    EXPECT_TRUE(Await([&answer] { return !answer.empty(); }));
    EXPECT_THAT(answer, HasSubstr(R"("result":true)")) << key;
  }
}

TEST_F(AuthTest, AServerThatComesBackFindsThePlayerAgain) {
  ASSERT_EQ(LogIn(), "valid");
  const std::uint32_t player = Auth::UserID();
  const Fault troubles[] = {{.What = Fault::Kind::Ignore, .Times = 8},
                            {.What = Fault::Kind::Lose, .Times = 8},
                            {.What = Fault::Kind::Delay, .Milliseconds = 200},
                            {.What = Fault::Kind::Answer, .Text = "Bad gateway", .Status = 502, .Times = 8}};
  for (const Fault& trouble : troubles) {
    Server.Break("auth/au/", trouble);
    ReadAnew();
    EXPECT_EQ(LogIn(), "valid");
    EXPECT_EQ(Auth::UserID(), player);
    EXPECT_EQ(LastPath(), "auth/au/");
  }
  // The one registration is that of the first log-in: each trouble was sat out by asking auth/au/
  // again.
  EXPECT_EQ(Asked("auth/reg/&v=" + engine::App::Version() + "&type=android"), 1u);
}

// The answer to the registration itself gets lost: the device asks again and is the same player.
TEST_F(AuthTest, ALostRegistrationMakesNoSecondPlayer) {
  Server.Break("auth/reg/", {.What = Fault::Kind::Lose});
  ASSERT_EQ(LogIn(), "valid");
  const std::uint32_t player = Auth::UserID();
  // With the token gone the device has to register once more, and the server must know it by what
  // the registration itself sends.
  Auth::Clear();
  EXPECT_EQ(Settings::GetText("regtoken"), "");
  EXPECT_EQ(LogIn(), "valid");
  EXPECT_EQ(LastPath(), "auth/reg/");
  EXPECT_EQ(Auth::UserID(), player);
}

// A guest has nothing but his registration, and any gateway can say that something went wrong.
TEST_F(AuthTest, OnlyAServerThatDoesNotKnowTheRegistrationEndsIt) {
  ASSERT_EQ(LogIn(), "valid");
  const std::string token = Settings::GetText("regtoken");
  // Two whole rounds, if each is one try and ERROR_ATTEMPT repeats: a value of 3 would give 2 * (3
  // + 1) = 8 answers. The log-in has to outlast them and keep the old token.
  constexpr int TWICE = 2 * (Ajax::ERROR_ATTEMPT + 1);
  for (const int status : {400, 403, 404, 408, 429, 500, 503}) {
    Answer("auth/au/", "no", TWICE, status);
    EXPECT_EQ(LogIn(), "valid");
    EXPECT_EQ(Settings::GetText("regtoken"), token) << status;
  }
  Answer("auth/au/", R"({"result":false,"error":55})", TWICE);
  EXPECT_EQ(LogIn(), "valid");
  EXPECT_EQ(Settings::GetText("regtoken"), token);

  for (const int status : {401, 410}) {
    // Read afresh in each round, since the token gained after 401 is the one refused with 410. It
    // must be replaced, not just emptied.
    const std::string last = Settings::GetText("regtoken");
    Answer("auth/au/", "no", -1, status);
    EXPECT_EQ(LogIn(), "valid");
    EXPECT_EQ(LastPath(), "auth/reg/");
    EXPECT_THAT(Settings::GetText("regtoken"), Not(AnyOf("", last))) << status;
  }
}

// ---- what each platform sends

class PlatformTest : public test::EngineTest {
 protected:
  static std::string Sent(AuthBase& auth) {
    struct Ear : engine::EventTarget {
      void Hear(const std::string& url, const DeviceInfo& info) {
        // Text keeps the last parameter of the url, then the pairs in their order. It is read
        // right after Initialize, so OnInitialized has to be raised before that returns.
        Text = url.substr(url.rfind('&') + 1);
        for (const auto& [name, value] : info) {
          Text += " " + name + "=" + value;
        }
      }
      std::string Text;
    } ear;
    engine::App::SetDeviceId("me");
    auth.OnInitialized.Add(&ear, &Ear::Hear);
    auth.Initialize();
    return ear.Text;
  }
};

TEST_F(PlatformTest, EachSendsWhatItKnows) {
  AuthAndroidV2& google = AuthAndroidV2::Instance();
  EXPECT_EQ(Sent(google), "type=android did=me dui=me reguid= regtoken=");
  google.SetPlayerId("p");
  google.SetGoogleToken("t");
  google.SetRegistration("u", "r");
  // Neither the same player nor an empty id touches what is kept. A different id drops the
  // registration and the Google token, which belonged to the player before.
  google.SetPlayerId("p");
  google.SetPlayerId("");
  EXPECT_EQ(Sent(google), "type=android did=me dui=me reguid=u regtoken=r googleToken=t playerId=p");
  google.SetPlayerId("other");
  EXPECT_EQ(Sent(google), "type=android did=me dui=me reguid= regtoken= playerId=other");

  AuthHuawei::Instance().SetAccessToken("t");
  EXPECT_EQ(Sent(AuthHuawei::Instance()), "type=hw did=me dui=me reguid= regtoken= hwToken=t");

  AuthIos& apple = AuthIos::Instance();
  EXPECT_EQ(apple.UsedLoginType(), AuthIos::LoginType::Guest);
  apple.SetPlayerName("Ann");
  apple.SetGameCenterIdentity({"key", "0AFF", "00", "12"});
  EXPECT_EQ(Sent(apple), "type=ios did=me dui=me reguid= regtoken= pname=Ann pku=key sig=0AFF slt=00 tst=12");
  apple.ClearSavedData();
  EXPECT_EQ(Sent(apple), "type=ios did=me dui=me reguid= regtoken= pname=Ann");
}

// A developer plays as somebody else, and is himself again afterwards.
TEST_F(PlatformTest, ADevelopersDeviceKeepsItsOwnRegistration) {
  AuthAndroidV2::Instance().SetRegistration("mine", "secret");
  AuthAndroidV2::Instance().Save();
  const auto playAs = [](auto& auth) {
    EXPECT_EQ(auth.RegisterUID(), "");
    auth.Device() = {.EMULATE_DID = "d1", .EMULATE_DUI = "d2"};
    auth.SetRegistration("u", "r");
    auth.Save();
    auth.ClearSavedData();
    auth.Read();
    return Sent(auth);
  };
  EXPECT_EQ(playAs(AuthEditorAndroid::Instance()), "type=android did=d1 dui=d2 reguid=u regtoken=r");
  EXPECT_EQ(playAs(AuthEditorIos::Instance()), "type=ios did=d1 dui=d2 reguid=u regtoken=r");
  // Each editor class saves under keys of its own: aea_rtok gives the r and aei_ruid the u. That
  // is why the device's own reguid below is still the one saved first.
  EXPECT_EQ(Settings::GetText("aea_rtok") + Settings::GetText("aei_ruid"), "ru");
  EXPECT_EQ(Settings::GetText("reguid"), "mine");
}

}  // namespace
