/*
 * Puts chests through their actions, from opening and unlocking to buying and the free, video and
 * promo ones, and checks that client and server agree afterwards. Each test starts with Begin,
 * which writes the player on the server, loads him and forgets earlier events. The handlers added
 * in the constructor write what they hear into Heard, and TakeHeard waits for the requests to
 * finish before handing it over. Faults are set on a path with Server.Break before the action that
 * is to meet them.
 */
#include "economy/ShopChestsManager.h"
#include "engine/scenes/Scenes.h"
#include "profile/DurationManager.h"
#include "tests/economy/ShopTest.h"

namespace {

using Chests::ChestType;
using server::Fault;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using enum Chests::ChestType;

// Seconds since 1970: 19676 whole days and 43200 seconds, which is noon in UTC.
constexpr std::int64_t NOON = 1'700'049'600;

class ChestActionsTest : public test::ShopTest {
 protected:
  ChestActionsTest() {
    Server.SetTime(NOON);
    const auto note = [this](const char* event) {
      return [this, event](const auto&, const auto& drops, bool isAgreed) {
        // The events differ in their second argument. Where it can be compared with nullptr, drops
        // must be there exactly when the server agreed; for the other events this check isn't
        // compiled.
        if constexpr (requires { drops == nullptr; }) {
          EXPECT_EQ(drops != nullptr, isAgreed) << event;
        }
        Heard.push_back(std::string(event) + (isAgreed ? " yes" : " no"));
      };
    };
    Chests().OnChestOpenedEvent.Add(&Chests(), "test", note("open"));
    Chests().OnChestBoughtEvent.Add(&Chests(), "test", note("buy"));
    Chests().OnChestForceUnlockedEvent.Add(&Chests(), "test", note("force"));
    Chests().OnFreeGoldChestOpenedEvent.Add(&Chests(), "test", note("gold"));
    Chests().OnFreePvpCurChestOpenedEvent.Add(&Chests(), "test", note("keys"));
    Chests().OnVideoChestOpenedEvent.Add(&Chests(), "test", note("video"));
    Chests().OnIapPromoOpenedEvent.Add(&Chests(), "test", note("promo"));
    Chests().OnSubscriptionChestOpenedEvent.Add(&Chests(), "test", note("subscription"));
    // This event passes two arguments and not three, so the shared handler doesn't fit it.
    Chests().OnChestUnlockedEvent.Add(&Chests(), "test", [this](const auto&, bool isAgreed) {
      Heard.push_back(isAgreed ? "unlock yes" : "unlock no");
    });
  }

  static ShopChestsManager& Chests() { return ShopManager::Instance().ChestsManager(); }
  static std::shared_ptr<InventoryChest> Mine(ChestType type) { return Inventory::Instance().FindChest(type); }
  static std::shared_ptr<ShopChest> OnSale(ChestType type) {
    // The type must be on sale, as the result of the search is used without a check.
    return *std::ranges::find(ShopManager::Instance().Chests(), type, &ShopChest::Type);
  }
  // A rich player with so many chests of a type, and nothing else of them.
  void Begin(ChestType type, int count, std::int64_t opensAt) {
    {
      const auto held = Server.Hold();
      Me()["info"]["vcur"] = 50'000;
      Me()["info"]["rcur"] = 5'000;
      Me()["info"]["pcur"] = 500;
      // Replaces the whole list, so chests of an earlier round can't count in this one.
      Me()["inventory"]["ch"] = server::Json::array({{{"cT", type}, {"cnt", count}, {"opTime", opensAt}}});
    }
    Load();
    // Comes after the loading, so that only events of the action under test are left.
    Heard.clear();
  }
  std::vector<std::string> TakeHeard() {
    EXPECT_TRUE(Await(&Ajax::Complete));
    // Empties the list as it returns it: each call gives just what was heard since the last.
    return std::exchange(Heard, {});
  }

  std::vector<std::string> Heard;
};

// Whatever becomes of the answer: it is told once, and then both sides know the same.
TEST_F(ChestActionsTest, TheServerAndThePlayerAgreeAfterEachAction) {
  // Path is where the fault is set, Type and OpensAt describe the chests the player starts with.
  // Only the forced unlocking needs an opening time ahead of the server's clock, since it has to
  // find a wait to cut short.
  const struct {
    const char* Path;
    ChestType Type;
    std::int64_t OpensAt;
    const char* Event;
    std::function<void()> Act;
  } actions[] = {{"ch/op/", COMMON, 0, "open", [this] { Chests().OpenChest(Mine(COMMON), {}); }},
                 {"ch/un/", SUPPLY, 0, "unlock", [this] { Chests().UnlockChest(Mine(SUPPLY)); }},
                 {"ch/fun/", SUPPLY, NOON + 14'000, "force", [this] { Chests().ForceUnlockChest(Mine(SUPPLY)); }},
                 {"buy/bch/", ELITE, 0, "buy", [this] { Chests().BuyChest(OnSale(ELITE)); }},
                 {"ch/aop/", COMMON, 0, "gold", [this] { Chests().OpenFreeGoldChest("5"); }},
                 {"ads/t10/", CHEST_TYPE_ADS_T10, 0, "keys", [this] { Chests().OpenFreePvpCurChest("10"); }},
                 {"ch/aop/", VIDEO, 0, "video", [this] { Chests().OpenVideoChest(VIDEO, "1"); }},
                 {"ads/iapP/", COMMON, 0, "promo", [this] { Chests().OpenIapPromo("8"); }}};
  // A request that is ignored or whose answer is lost once is asked again and ends well. A refusal
  // or an unreadable answer ends the action with a no.
  const std::pair<Fault, bool> faults[] = {{{.What = Fault::Kind::Delay, .Milliseconds = 30}, true},
                                           {{.What = Fault::Kind::Ignore}, true},
                                           {{.What = Fault::Kind::Lose}, true},
                                           {{.What = Fault::Kind::Refuse}, false},
                                           {{.What = Fault::Kind::Answer, .Text = "no JSON"}, false}};
  for (const auto& action : actions) {
    for (const auto& [fault, isDone] : faults) {
      SCOPED_TRACE(std::string(action.Event) + " " + std::to_string(static_cast<int>(fault.What)));
      // Nine chests, so that a second touch on opening isn't stopped by an empty stock but by the
      // request that is still on its way.
      Begin(action.Type, 9, action.OpensAt);
      Server.Break(action.Path, fault);
      action.Act();
      action.Act();  // a second touch
      Agree();
      EXPECT_THAT(TakeHeard(), ElementsAre(action.Event + std::string(isDone ? " yes" : " no")));
      ExpectAgreement();
    }
  }
}

// It happened, the answer got lost, and asked again the server says no.
TEST_F(ChestActionsTest, ARefusalAfterALostAnswerIsLookedInto) {
  Begin(COMMON, 1, 0);
  Server.Break("ch/op/", {.What = Fault::Kind::Lose});
  Chests().OpenChest(Mine(COMMON), {});
  // The refusal may be set only when the first request has arrived; set earlier, it would meet
  // that one and nothing would have happened on the server.
  ASSERT_TRUE(Await([this] { return Requests("ch/op/").size() == 1; }));
  Server.Break("ch/op/", {.What = Fault::Kind::Refuse});
  EXPECT_THAT(TakeHeard(), ElementsAre("open no"));
  // The player is told no, yet the chest is gone, as the server did open it the first time.
  EXPECT_EQ(Mine(COMMON)->Count(), 0u);
  ExpectAgreement();
}

TEST_F(ChestActionsTest, AnOpenedChestIsTakenByBothServers) {
  Begin(COMMON, 1, 0);
  std::vector<bool> answers;
  const auto handler = [&](const auto&, const auto&, bool isAgreed) { answers.push_back(isAgreed); };
  const std::shared_ptr<InventoryChest> chest = Mine(COMMON);
  EXPECT_TRUE(Chests().OpenChest(chest, handler));
  EXPECT_FALSE(Chests().OpenChest(chest, handler));  // it is on its way
  EXPECT_THAT(TakeHeard(), ElementsAre("open yes"));
  EXPECT_THAT(answers, ElementsAre(true));
  EXPECT_THAT(Taken(1), ElementsAre(server::Change::OpenChest));
  // An empty chest remains in the inventory as the same object, so a pointer held by a window
  // stays good.
  EXPECT_EQ(Mine(COMMON), chest);
  EXPECT_EQ(chest->Count(), 0u);
  // With none left it is turned down on the spot, which the unchanged number of requests confirms.
  EXPECT_FALSE(Chests().OpenChest(chest, handler));
  EXPECT_EQ(Requests("ch/op/").size(), 1u);
}

TEST_F(ChestActionsTest, AWaitCanBeBoughtOff) {
  Begin(SUPPLY, 1, 0);
  DurationManager::Instance().Init();
  const std::shared_ptr<InventoryChest> chest = Mine(SUPPLY);
  Chests().UnlockChest(chest);
  EXPECT_THAT(TakeHeard(), ElementsAre("unlock yes"));
  EXPECT_EQ(chest->State(), Chests::ChestState::Unlocking);
  EXPECT_EQ(chest->ForceUnlockPrice(), 244);  // for four hours and a second

  // One short of the price of 244. The call returns false and raises no event, so the later list
  // holds only one "force yes".
  LocalUser::SetRCur(243);
  EXPECT_FALSE(Chests().ForceUnlockChest(chest));
  LocalUser::SetRCur(5'000);
  EXPECT_TRUE(Chests().ForceUnlockChest(chest));
  EXPECT_THAT(TakeHeard(), ElementsAre("force yes"));
  EXPECT_FALSE(chest->IsUnlockingInProgress());
  EXPECT_TRUE(Chests().OpenChest(chest, {}));
  EXPECT_THAT(TakeHeard(), ElementsAre("open yes"));
  ExpectAgreement();
  // Lets some time pass after the wait was bought off and the chest opened; no timer may then
  // complain of a missing duration.
  RunSeconds(3);
  EXPECT_FALSE(Contains(TakeErrors(), "duration is null"));
}

TEST_F(ChestActionsTest, FreeGoldComesAfterItsWaitAndIsShown) {
  Begin(COMMON, 1, 0);
  WriteAsset("Scenes/Menu.scene", R"({"roots": []})");
  engine::Scenes::Load("Menu");
  Run(2);
  LocalUser::SetRCur(0);
  // The chest opens again 1700051400 - 1700049600 = 1800 seconds after the server's noon, so it is
  // waiting right after this. Kind 2 raises RCur from 0 to 50.
  Answer("ch/aop/", R"({"result":true,"opTime":1700051400,"items":[{"t":2,"i":0,"v":50},{"t":1,"i":0,"v":1000}]})");
  EXPECT_TRUE(Chests().OpenFreeGoldChest("5#1"));
  EXPECT_THAT(TakeHeard(), ElementsAre("gold yes"));
  EXPECT_THAT(Requests("ch/aop/"), ElementsAre("ch/aop/&cT=14&ads=5#1"));
  EXPECT_EQ(LocalUser::RCur(), 50);
  const auto popup = Top(GameUI::PopupPriority::Low);
  ASSERT_TRUE(popup);
  EXPECT_EQ(popup->CurrentType(), GameUI::PopupType::RewardPopup);
  // Two items came, but they share one popup.
  EXPECT_EQ(Popups()->GetQueue(GameUI::PopupPriority::Low).size(), 1u);

  EXPECT_TRUE(Mine(FREE_GOLD)->IsUnlockingInProgress());
  EXPECT_FALSE(Chests().OpenFreeGoldChest("5"));
  // The promo is held back by the wait for free gold as well, while the video chest isn't.
  EXPECT_FALSE(Chests().OpenIapPromo("8"));
  EXPECT_TRUE(Chests().OpenVideoChest(VIDEO, "1"));
  EXPECT_THAT(TakeHeard(), ElementsAre("video yes"));
}

TEST_F(ChestActionsTest, WhatCannotBeDoneIsNotAsked) {
  Begin(COMMON, 1, 0);
  TakeErrors();
  LocalUser::SetVCur(199);
  Chests().BuyChest(OnSale(COMMON));
  // Too little money raises no event at all, not even a no, and no request leaves.
  EXPECT_THAT(TakeHeard(), IsEmpty());
  EXPECT_THAT(Requests("buy/"), IsEmpty());
  TakeErrors();
  Chests().BuyChest(nullptr);
  EXPECT_FALSE(Chests().OpenSubscriptionChest(COMMON));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("chest is null"), HasSubstr("'COMMON' is not a subscription")));
  EXPECT_TRUE(ShopChestsManager::IsSubscriptionChest(SUBSCRIBE_LUCKY));
}

// The reports of a failed request name it, but not the session.
TEST_F(ChestActionsTest, FailuresAreReportedWithoutTheSession) {
  Begin(COMMON, 1, 0);
  // Six ignored requests outlast the repeated attempts, whereas a single one, as in the test of
  // all actions, still ends with a yes.
  Server.Break("ch/op/", {.What = Fault::Kind::Ignore, .Times = 6});
  Chests().OpenChest(Mine(COMMON), {});
  EXPECT_THAT(TakeHeard(), ElementsAre("open no"));
  Run(20);
  const std::vector<std::string> log = TakeLog();
  EXPECT_TRUE(Contains(log, "ProcessErrorResponse"));
  EXPECT_TRUE(Contains(log, "ProcessAjaxFailedError"));
  EXPECT_TRUE(Contains(log, "ch/op/&cT=2"));
  EXPECT_FALSE(Contains(log, "jexkey"));
  // The server never acted on the request, so the chest must still be there.
  EXPECT_EQ(Mine(COMMON)->Count(), 1u);
}

}  // namespace
