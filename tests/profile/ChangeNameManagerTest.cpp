/*
 * Tests the change of a player's name against a web server whose answers are written by the tests.
 * The player starts as Old with 500 of vcur and one free change. Change prepares an answer, sends
 * the request and returns what the callback heard. The callback also notes the name and money of
 * that moment, which shows whether the player is told before or after the change is made.
 */
#include "profile/ChangeNameManager.h"

#include "data/catalogue/ShopCost.h"
#include "data/config/Configuration.h"
#include "data/json/BaseLists.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "profile/LocalUser.h"
#include "tests/network/web/WebTest.h"

namespace {

using NameState = ChangeNameManager::NameState;

class ChangeNameManagerTest : public test::WebTest {
 protected:
  ChangeNameManagerTest() {
    LocalUser::Init(R"({"result":true,"info":{"un":"Old","vcur":500,"fcn":1,"exp":{}},"conf":{},)"
                    R"("ukit":{"we":[],"wr":[],"gr":[],"bo":[],"ks":[]}})");
    Manager.OnCheckCallback.Add(
        &_ear, "check", [this](NameState state, const std::string& name, const std::vector<std::string>& proposals) {
          _heard = Format("{0} {1} [{2}], is {3} with {4}", state == NameState::Valid, name,
                          engine::Join(proposals, ","), LocalUser::Name(), LocalUser::VCur());
        });
  }
  std::string Change(const std::string& name, bool isPaid, const std::string& answer) {
    // Paid and free changes go to different addresses, and the answer has to be ready before the
    // request leaves.
    Answer(isPaid ? "pl/snamep/" : "pl/snamef/", answer);
    ChangeNameManager::ChangeName(name, isPaid);
    EXPECT_EQ(Manager.CurrentNameState(), NameState::Checking);
    EXPECT_TRUE(Await(&Ajax::Complete));
    return std::exchange(_heard, "");
  }

  // Without a link the change waits, and the log tells its code.
  bool HasToldGameLogic() { return Contains(TakeLog(), "OperationRequest 113"); }

  ChangeNameManager& Manager = ChangeNameManager::Instance();
  engine::EventTarget _ear;
  std::string _heard;
};

TEST_F(ChangeNameManagerTest, AFreeChangeIsToldFirst) {
  // The callback still sees Old, and the new name is in place afterwards. The spaces around Ann
  // are cut off before the name is told.
  EXPECT_EQ(Change("  Ann ", false, R"({"result":true})"), "True Ann [], is Old with 500");
  EXPECT_EQ(LocalUser::Name(), "Ann");
  EXPECT_EQ(LocalUser::FreeChangeName(), 0);
  EXPECT_EQ(Manager.CurrentCheckingName(), "Ann");
}

TEST_F(ChangeNameManagerTest, APaidChangeIsPaidFirst) {
  // The price of 120 turns 500 into 380. Unlike with a free change, the callback already sees the
  // new name and the reduced sum.
  GameLogic::JSON::JSON_FrontConfig price{20, R"({"vcur":120})"};
  Configuration::Update({price});
  EXPECT_EQ(Change("Ann", true, R"({"result":true,"gmreq":"signed"})"), "True Ann [], is Ann with 380");
  EXPECT_TRUE(HasToldGameLogic());
}

TEST_F(ChangeNameManagerTest, ARefusalChangesNothingButProposes) {
  // The escaped letter is decoded and the null is left out, so two proposals remain. Game logic is
  // told when the answer carries gmreq, even if the change was refused.
  EXPECT_EQ(Change("Ann", false, R"({"result":false,"names":["An\u006e1",null,"Ann2"],"err":[302]})"),
            "False Ann [Ann1,Ann2], is Old with 500");
  EXPECT_EQ(Manager.CurrentLastError(), ErrorInfo::CODE::USER_NAME_EXISTS);
  EXPECT_FALSE(HasToldGameLogic());
  Change("Ann", false, R"({"result":false,"gmreq":"signed"})");
  EXPECT_TRUE(HasToldGameLogic());
  // A result that is a number, missing, cut short or outside an object counts as a refusal without
  // an error code, and no money is taken.
  for (const char* answer : {R"({"result":1})", R"({})", "{", R"(["result"])"}) {
    EXPECT_EQ(Change("Ann", true, answer), "False Ann [], is Old with 500") << answer;
    EXPECT_EQ(Manager.CurrentLastError(), ErrorInfo::CODE::NONE);
  }
}

TEST_F(ChangeNameManagerTest, ABlankNameIsNotSent) {
  ChangeNameManager::ChangeName(" \t", false);
  EXPECT_EQ(Manager.CurrentNameState(), NameState::NotValid);
  EXPECT_TRUE(Ajax::Complete());
}

}  // namespace
