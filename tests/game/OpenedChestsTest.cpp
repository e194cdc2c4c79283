/*
 * Opens chests by purchase, gift, supply crate and level-up while the player walks about, fights
 * or is away, and compares what he has been shown with what he was due. A routine on an object
 * that outlives scene changes looks at the screen once a frame and adds to _seen the type of a
 * chest whose cards have turned. ExpectSeen takes that list and empties it, so several cases can
 * follow one another in one launched game. LaunchAndWatch has to come before the first chest, or
 * nobody notes it.
 */
#include "battle/core/GameGlobalRoutineHost.h"
#include "boot/CustomSceneManager.h"
#include "data/catalogue/Supplies.h"
#include "data/json/Inventory.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopManager.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "network/web/Ajax.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "tests/support/BattleGameTest.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/chests/ChestOpeningWindow.h"

namespace {

using namespace GameUI;
using Chests::ChestType;
using enum Chests::ChestType;
using server::Fault;

// Wherever the player is when an answer comes: he sees each chest that the server has opened for him, and sees it once.
// The parameter is how late the answers are, in milliseconds.
class OpenedChestsTest : public test::BattleGameTest, public testing::WithParamInterface<int> {
 protected:
  OpenedChestsTest() : BattleGameTest({.Newcomer = {.Level = 9, .Credits = 30'000, .Gold = 1'000}}) {
    // With the parameter 0 no delay is set, and the same tests run against prompt answers.
    for (const char* path : {"buy/bch/", "ch/aop/"}) {
      if (GetParam() > 0) {
        Server.Break(path, {.What = Fault::Kind::Delay, .Milliseconds = GetParam(), .Times = -1});
      }
    }
  }

  void LaunchAndWatch() {
    Launch();
    const auto eye = engine::Object::Create("Eye")->Add<GameGlobalRoutineHost>();
    // The tests go from the menu into a battle and back; a watcher that ended with its scene would
    // miss the chests shown later.
    eye->Owner().KeepAcrossScenes();
    eye->StartRoutine(Watch());
  }

  // Home, past the chests that are opened for him, until he can tap this in the lobby.
  void GoTo(const char* button) {
    // Looks every quarter of a second for up to 60 seconds. An open chest is put away before Home
    // is tried, and one tap a pass lets the screen change before the next look. When the time runs
    // out, the tap below is still attempted.
    for (const float end = engine::Time::Now() + 60; !Player.CanTap(button) && engine::Time::Now() < end;
         Player.Wait(0.25f)) {
      for (const char* way : {"ChestOpening/Take", "MainMenuHead/Home"}) {
        if (Player.CanTap(way)) {
          Player.Tap(way);
          break;
        }
      }
    }
    Player.Tap(button);
  }
  // In the order of the shelf.
  void BuyChest(std::size_t place) {
    Player.WaitFor("BlackMarket/Chests");
    Player.Wait(0.5f);
    std::vector<engine::Ref<engine::Object>> buttons = client::Sight::Matches("Chests/Buy");
    // Inactive buttons would shift the count. What is left is counted from 0: place 1 is the chest
    // the cases expect as COMMON, place 2 the RARE one. A place beyond the end makes at() throw.
    std::erase_if(buttons, [](const auto& button) { return !button->ActiveInHierarchy(); });
    TapAt(*buttons.at(place));
  }
  // As a quest does.
  void GiveChest(ChestType type) {
    const GameLogic::JSON::JSON_InventoryChest gift{.cT = static_cast<std::uint32_t>(type), .cnt = 1};
    {
      // The gift is written on both sides, here and in the client's own Inventory, so that the two
      // agree. The hold on the server ends with the braces, before the client is told.
      const auto held = Server.Hold();
      (*Server.TheWorld().Find(LocalUser::UserID()))["inventory"]["ch"].push_back(
          {{"cT", gift.cT}, {"cnt", gift.cnt}, {"opTime", 0}});
    }
    Inventory::Instance().AddChest(gift);
  }

  void ExpectSeen(const std::vector<ChestType>& opened) {
    Player.WaitUntil(Ajax::Complete, "all is answered", 60);
    // Two rounds, because a second chest may come up only after the first is put away. GoTo takes
    // open chests on its way to the lobby, and so brings the next one to light.
    for (int looks = 0; looks < 2; ++looks) {
      Player.Wait(2);
      GoTo("Lobby/Modes");
    }
    // Order does not count but number does: a chest shown twice is in the list twice and fails
    // here. The exchange leaves the list empty for the next case.
    EXPECT_THAT(std::exchange(_seen, {}), testing::UnorderedElementsAreArray(opened));
  }

  std::vector<ChestType> _seen;

 private:
  // Notes each chest whose cards have all turned before his eyes.
  engine::Routine Watch() {
    // Only the change from hidden to shown is noted, not each frame on which the button stays:
    // hidden, shown, shown, hidden, shown gives two entries.
    for (bool wasTurned = false;; co_await engine::NextFrame()) {
      const engine::Ref<engine::Object> take = client::Sight::Find("ChestOpening/Take");
      const engine::Ref<engine::Object> next = client::Sight::Find("ChestOpening/Next");
      const bool isTurned = take || next;
      if (isTurned && !wasTurned) {
        _seen.push_back(WindowsManager::Instance()->ActiveWindow().Cast<ChestOpeningWindow>()->ChestType());
      }
      wasTurned = isTurned;
    }
  }
};

TEST_P(OpenedChestsTest, AreSeenWhereverHeHasGone) {
  LaunchAndWatch();
  const struct {
    const char* Way;
    std::function<void()> Go;
    std::vector<ChestType> Opened;
  } cases[] = {{"he stays", [] {}, {COMMON}},
               {"back", [this] { Player.Tap("MainMenuHead/Back"); }, {COMMON}},
               {"home", [this] { Player.Tap("MainMenuHead/Home"); }, {COMMON}},
               {"another window", [this] { GoTo("Lobby/Equipment"); }, {COMMON}},
               {"the shop again", [this] { GoTo("Lobby/BlackMarket"); }, {COMMON}},
               {"a second purchase",
                [this] {
                  GoTo("Lobby/BlackMarket");
                  BuyChest(2);
                  Player.Tap("PurchaseConfirmationPopup/Buy");
                },
                {COMMON, RARE}},
               {"a gift", [this] { GiveChest(CONTRACT_1); }, {COMMON, CONTRACT_1}},
               {"a gift while the cards turn",
                [this] {
                  // The gift has to arrive while the first opening is on the screen; 20 seconds
                  // leave room for an answer that is six seconds late.
                  Player.WaitFor("ChestOpening/Drops", 20);
                  GiveChest(CONTRACT_2);
                },
                {COMMON, CONTRACT_2}}};
  for (const auto& [way, go, opened] : cases) {
    SCOPED_TRACE(way);
    GoTo("Lobby/BlackMarket");
    BuyChest(1);
    go();
    ExpectSeen(opened);
  }
}

TEST_P(OpenedChestsTest, SuppliesAreSeenWhereverHeHasGone) {
  LaunchAndWatch();
  for (const ChestType crate : {SUPPLY, SUPPLY_VIDEO}) {
    GoTo("Lobby/Supplies");
    GoTo("Lobby/Equipment");
    Player.WaitUntil(Ajax::Complete, "all is answered", 60);
    Player.Wait(2);
    // If the kit is not in sight, the crate has opened over the equipment screen and is taken
    // there.
    if (!Player.Sees("Kit/Booster")) {
      Player.WaitFor("ChestOpening/Take");
      Player.Wait(5);
      Screenshot("chest_over_equipment");
      Player.Tap("ChestOpening/Take");
      Player.Wait(1);
    }
    if (!Player.Sees("Kit/Booster")) {
      GoTo("Lobby/Equipment");  // the answer was faster than he
    }
    // The space after the count matters: with 5 boosters the text must start with "5 ", which "50
    // " does not.
    EXPECT_THAT(Player.Read("Kit/Booster"),
                testing::StartsWith(Format("{0} ", LocalUser::SelectedKit()->BoosterSlot()[1]->Count())));
    ExpectSeen({crate});
  }
}

TEST_P(OpenedChestsTest, NoneCoversAFight) {
  LaunchAndWatch();
  GoTo("Lobby/BlackMarket");
  BuyChest(1);
  CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  ShopManager::Instance().ChestsManager().OpenFreeGoldChest("5");
  Player.WaitUntil(Ajax::Complete, "all is answered", 60);
  Player.Wait(2);
  // The last answer is two seconds old by now, so a popup that was going to cover the fight would
  // have had time to open.
  EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());
  for (const char* button : {"Menu", "Battlescreens/btnLeave", "Popups/btnLeaveBattle"}) {
    Player.Tap(button);
  }
  Player.WaitForScene("Menu");
  GoTo("RewardPopup/Ok");
  ExpectSeen({COMMON});
}

// The game starts anew then, but not before he has seen them.
TEST_P(OpenedChestsTest, AreSeenAfterALongAbsence) {
  Allow("");  // the links end meanwhile
  constexpr int SECONDS = CustomSceneManager::TIME_TO_RESTART + 100;
  // Two kinds of absence: here the app is paused and one very long frame passes, while below there
  // is no pause and the UTC clock alone jumps ahead. Both go 100 seconds past the limit for a
  // restart.
  const auto leaveThePhone = [] {
    engine::App::SetPaused(true);
    engine::Time::Test::RunFrame(SECONDS);
    engine::App::SetPaused(false);
  };
  const auto closeTheLaptop = [] {
    engine::Time::Test::SetUtcNow((engine::DateTime::UtcNow() + engine::TimeSpan::FromSeconds(SECONDS)).Ticks());
  };
  LaunchAndWatch();
  // The two lambdas have different types, so the first is spelled out as a std::function to give
  // the list its element type.
  for (const std::function<void()>& leave : {std::function<void()>(leaveThePhone), {closeTheLaptop}}) {
    GoTo("Lobby/BlackMarket");
    BuyChest(1);
    // After one second a late answer is still on its way when he leaves, while a prompt one may
    // have come already.
    Player.Wait(1);
    TakeLog();
    leave();
    ExpectSeen({COMMON});
    EXPECT_THAT(TakeLog(), testing::Contains(testing::HasSubstr("[CustomSceneManager.RestartGame]")));
  }
}

// Their answer comes while the gift is on its way to the screen.
TEST_P(OpenedChestsTest, SuppliesThatOvertakeAGiftCanBothBeTaken) {
  LaunchAndWatch();
  GiveChest(CONTRACT_1);
  Player.WaitUntil([] { return WindowsManager::Instance()->IsChanging(); }, "the gift is on its way", 30);
  // Without this the late run would hold back the supplies too, and they could not overtake the
  // gift.
  MendServer();
  ShopManager::Instance().ChestsManager().OpenVideoChest(SUPPLY, "");
  ExpectSeen({SUPPLY, CONTRACT_1});
}

TEST_P(OpenedChestsTest, OneThatBringsALevelIsSeenBeforeAllThatThisBrings) {
  // With from equal to to, the chest brings exactly 2000 experience, whatever is drawn between
  // them.
  for (const char* cell : {"what=experience", "from=2000", "to=2000"}) {
    Server.Set(Format("chest pools/small/{0}", cell));
  }
  LaunchAndWatch();
  GoTo("Lobby/BlackMarket");
  BuyChest(1);
  // In the late run he is home before the answer comes and takes the chest by hand; in the prompt
  // run he stays and waits for the level popup at once.
  if (GetParam() > 0) {
    Player.Tap("MainMenuHead/Home");
    Player.WaitFor("ChestOpening/Take", 30);
    Player.Wait(5);
    Player.Tap("ChestOpening/Take");
  }
  Player.WaitFor("NewLevelVideoPopup/Close", 30);
  Player.Wait(0.5f);
  Screenshot("level_after_its_chest");
  // When the level popup is up, the bought chest must have been seen, and the LEVEL chest must not
  // yet have been. That one may show only after the three popups below, which are awaited in this
  // order.
  EXPECT_THAT(_seen, testing::ElementsAre(COMMON));
  for (const char* button : {"NewLevelVideoPopup/Close", "NewLevelPopup/Take", "NewAvailableEquipmentPopup/Continue"}) {
    Player.WaitFor(button);
    Player.Wait(1);
    Player.Tap(button);
  }
  ExpectSeen({COMMON, LEVEL});
}

INSTANTIATE_TEST_SUITE_P(Late, OpenedChestsTest, testing::Values(0, 6000));

}  // namespace
