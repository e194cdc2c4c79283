/*
 * Checks how web requests are queued, repeated, dropped and given up, against a local server whose
 * answers each test prepares. Caller makes a request, hooks its three handlers and notes in Heard
 * what they are told, so the order of events can be compared. Ajax keeps its requests in static
 * state: AwaitEnd runs frames until none are left, and a question that is still open blocks an
 * identical one.
 */
#include "network/web/Ajax.h"

#include "boot/CustomSceneManager.h"
#include "engine/localisation/Localisation.h"
#include "engine/ui/Label.h"
#include "tests/network/web/WebTest.h"
#include "ui/framework/popups/PopupManager.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Notes what it hears, in order.
class Caller : public engine::EventTarget {
 public:
  AjaxRequestPtr Ask(const std::string& url, engine::HttpForm form = {}) {
    const AjaxRequestPtr request = Ajax::GetRequest(url, std::string("tag"), std::move(form));
    // The handlers are added before the request is handed over, so that no event can be missed.
    request->OnComplete.Add(this, &Caller::OnComplete);
    request->OnError.Add(this, &Caller::OnError);
    request->OnFail.Add(this, &Caller::OnFail);
    Ajax::Request(request);
    return request;
  }
  void OnComplete(const std::string& answer, AjaxRequest& request) {
    Heard.push_back(request.Tag<std::string>() + ": " + answer);
  }
  void OnError(const std::string&, AjaxRequest&) { Heard.push_back("error"); }
  void OnFail(const std::string& reason, AjaxRequest&) { Heard.push_back(reason); }

  std::vector<std::string> Heard;
};

class AjaxTest : public test::WebTest {
 protected:
  static bool AwaitEnd() { return Await(&Ajax::Complete); }
  static std::vector<std::string> TextsBelow(const engine::Object& object) {
    std::vector<std::string> texts;
    for (const engine::Ref<engine::Label>& label : object.GetAllInDescendants<engine::Label>()) {
      texts.push_back(label->Text());
    }
    return texts;
  }
  Caller _caller;
};

TEST_F(AjaxTest, AnswersReachTheCallerWhateverTheySay) {
  // The text around the dots takes 19 characters, which makes 500 in all. At this length error 50
  // is passed on like any answer, while the short one in the maintenance test never reaches the
  // caller.
  const std::string long50 = R"({"error":50,"x":")" + std::string(500 - 19, '.') + R"("})";
  ASSERT_EQ(long50.size(), 500u);
  for (const std::string& answer : {std::string(R"({"result":true,"error":0})"),
                                    std::string(R"({"result":false,"error":60})"), std::string(R"({"error":"many"})"),
                                    std::string("an error, but no JSON"), std::string(R"(["error"])"), long50}) {
    Answer("region/", answer);
    _caller.Heard.clear();
    _caller.Ask(WebUrls::GET_REGION_URL());
    ASSERT_TRUE(AwaitEnd());
    EXPECT_THAT(_caller.Heard, ElementsAre("tag: " + answer));
  }
}

TEST_F(AjaxTest, WhatFailsIsTriedAgain) {
  // The first attempt gets no answer at all and ends as an error.
  Server.Break("region/", {.What = server::Fault::Kind::Ignore});
  _caller.Ask(WebUrls::GET_REGION_URL());
  ASSERT_TRUE(Await([&] { return _caller.Heard.size() == 1; }));
  // The address stays taken between two attempts.
  _caller.Ask(WebUrls::GET_REGION_URL());
  const float failed = engine::Time::Now();
  // Error 55 counts as a failure and is repeated, unlike the 60 in the test above, which is
  // delivered.
  Answer("region/", R"({"result":false,"error":55})");
  ASSERT_TRUE(Await([&] { return _caller.Heard.size() == 2; }));
  EXPECT_GE(engine::Time::Now() - failed, Ajax::ERROR_WAIT_SEC);
  // An empty answer is the third failure. The fourth attempt gets the server's regular answer.
  Answer("region/", "");
  ASSERT_TRUE(AwaitEnd());
  EXPECT_THAT(_caller.Heard, ElementsAre("error", "error", "error", R"(tag: {"result":true,"region":"EU"})"));
  // Four attempts of the first request. The second Ask was dropped silently and added neither a
  // request nor an event.
  EXPECT_EQ(Asked("region/"), 4u);
}

TEST_F(AjaxTest, AnAnswerThatIsCutIsAskedForAgain) {
  const std::string whole = R"({"result":true,"region":"EU"})";
  // Each text lacks a closing bracket or quote. In the third, the braces and the escaped quote
  // inside the string must not be counted, or it would pass for complete.
  for (const char* cut :
       {R"({"result":true,"region":"E)", R"({"items":[{"id":1},{"id":2})", R"( {"text":"}\"}")", "[1,2", "{"}) {
    Answer("region/", cut);
    _caller.Heard.clear();
    _caller.Ask(WebUrls::GET_REGION_URL());
    ASSERT_TRUE(AwaitEnd());
    EXPECT_THAT(_caller.Heard, ElementsAre("error", "tag: " + whole)) << cut;
  }
  // Once the JSON is closed, whatever follows doesn't make it a cut answer, and the caller gets it
  // with the rest.
  for (const std::string& follows : {std::string("\r\n "), std::string(1, '\0'), std::string("<!-- 12 ms -->")}) {
    Answer("region/", whole + follows);
    _caller.Heard.clear();
    _caller.Ask(WebUrls::GET_REGION_URL());
    ASSERT_TRUE(AwaitEnd());
    EXPECT_THAT(_caller.Heard, ElementsAre("tag: " + whole + follows));
  }
}

TEST_F(AjaxTest, ItGivesUpAfterSixAttempts) {
  // The -1 keeps this answer in force for all attempts instead of one.
  Answer("region/", "sorry", -1, 500);
  const AjaxRequestPtr request = _caller.Ask(WebUrls::GET_REGION_URL());
  ASSERT_TRUE(AwaitEnd());
  // The sixth failure tells OnFail first and then OnError, hence seven notes for six requests.
  EXPECT_THAT(_caller.Heard, ElementsAre("error", "error", "error", "error", "error", "Max attemt", "error"));
  EXPECT_EQ(Asked("region/"), 6u);
  EXPECT_FALSE(request->IsAskerUnknown());
}

TEST_F(AjaxTest, OnlyTheSameQuestionIsDropped) {
  const std::string url = WebUrls::SEARCH_PLAYER_URL();
  // No frame runs between the three, so the first question about Ann is still open when the second
  // one comes. The form is part of the comparison, which lets Bob through at the same address.
  for (const char* name : {"Ann", "Bob", "Ann"}) {
    _caller.Ask(url, {{"v", name}});
  }
  ASSERT_TRUE(AwaitEnd());
  EXPECT_EQ(_caller.Heard.size(), 2u);
}

TEST_F(AjaxTest, AHandlerMayAskTheSameAgain) {
  int answers = 0;
  std::function<void(const std::string&, AjaxRequest&)> again = [&](const std::string&, AjaxRequest& request) {
    if (++answers < 3) {
      // Works only if the address is free again before the handler is called. Otherwise this
      // request would be dropped and the count would stay at 1.
      Ajax::Request(request.Url(), &_caller, again);
    }
  };
  Ajax::Request(WebUrls::GET_REGION_URL(), &_caller, again);
  EXPECT_TRUE(Await([&] { return answers == 3; }));
}

TEST_F(AjaxTest, MaintenanceIsToldToThePlayerAndThenClosesTheGame) {
  using namespace GameUI;
  // The check below looks for an English word in the popup.
  engine::Localisation::SetLanguage("English");
  Answer("region/", R"({"result":false,"error":50})", -1);
  _caller.Ask(WebUrls::GET_REGION_URL());
  const auto popup = [] { return PopupManager::Instance()->GetCurrentPopup(PopupPriority::Critical); };
  ASSERT_TRUE(Await([&popup] { return static_cast<bool>(popup()); }));
  // Leaves time to show that the popup waits for the player: the caller hears nothing and the game
  // goes on until the button is clicked.
  Run(500);
  EXPECT_TRUE(_caller.Heard.empty());
  EXPECT_FALSE(engine::App::HasQuit());
  EXPECT_THAT(TextsBelow(popup()->Owner()), testing::Contains(HasSubstr("maintained")));

  popup()->OnCloseBtnClicked();
  Run();
  EXPECT_TRUE(engine::App::HasQuit());
}

TEST_F(AjaxTest, ARestartedGameHearsNothingOfTheOldRun) {
  // One request waits for its next attempt, one for its answer, and one for the end of both.
  Answer("stats/league/", "", -1);
  _caller.Ask(WebUrls::TOP_RATING_LEAGUE_URL());
  ASSERT_TRUE(Await([&] { return _caller.Heard.size() == 1; }));
  Server.Break("region/", {.What = server::Fault::Kind::Delay, .Milliseconds = 50});
  _caller.Ask(WebUrls::GET_REGION_URL());
  // Waits for the other requests to finish, so its handler may not run at all once they are
  // cancelled.
  Ajax::RequestAlone(WebUrls::USER_INFO_URL(), [](const std::string&) { ADD_FAILURE() << "of the old run"; });
  CustomSceneManager::Instance().RestartGame(false, "test");
  // The restart empties the queue at once, without waiting for answers.
  EXPECT_TRUE(Ajax::Complete());
  _caller.Heard.clear();

  _caller.Ask(WebUrls::GET_REGION_URL());
  ASSERT_TRUE(AwaitEnd());
  // Gives the delayed answer of the old request time to arrive. It must not be heard as a second
  // one.
  Run(200);
  EXPECT_EQ(_caller.Heard.size(), 1u);
}

}  // namespace
