/*
 * Plays the chest shop and the window that opens chests by taps, against a test server whose log
 * of web requests tells how many chests were bought. Some tests buy through the shop, with
 * purchase requests delayed, lost or refused on the way; others put drops straight into the
 * window. Much depends on time: taps are placed before, during and after the turning of the cards,
 * to show that none buys or closes by mistake. The last test needs no taps and compares the drops
 * and rates promised to the player with what the server's catalogue draws.
 */
#include <set>

#include "data/catalogue/Blueprint.h"
#include "data/json/Inventory.h"
#include "economy/ChestInfoParser.h"
#include "engine/localisation/Localisation.h"
#include "foundation/Utils.h"
#include "network/web/Ajax.h"
#include "profile/Inventory.h"
#include "server/Gifts.h"
#include "tests/game/ShopScreensTest.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/chests/ChestInfoPopup.h"
#include "ui/shop/chests/ChestOpeningWindow.h"
#include "ui/shop/chests/ChestOpeningWindowDropItemView.h"

namespace {

using namespace GameUI;
using Chests::ChestResult;
using Chests::ChestType;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

class ChestScreensTest : public test::ShopScreensTest {
 protected:
  // Shows the window without a purchase, so a test chooses the drops itself. With isCancellable
  // false a tap doesn't turn all cards at once; they come one by one.
  static engine::Ref<ChestOpeningWindow> ShowDrops(
      ChestType type, const std::vector<GameLogic::JSON::JSON_ChestResult::JSON_Item>& drops, bool isCancellable) {
    const auto window = WindowsManager::Instance()->Show(WindowType::ChestOpening).Cast<ChestOpeningWindow>();
    window->Fill(type, std::make_shared<ChestResult>(drops), false, isCancellable);
    return window;
  }
  // A card counts as turned once its name can be read, so an empty list means that all lie face
  // down.
  static std::vector<std::string> TurnedCards() { return ReadAll("Drops/Content/Content/Name"); }
  // Counts over the whole test and is never reset, which is why the expected numbers below grow
  // from step to step.
  int Purchases() {
    return static_cast<int>(std::ranges::count_if(
        Server.TheWeb().Requests(), [](const std::string& target) { return target.find("buy/bch/") != target.npos; }));
  }
};

// One long visit: purses, purchases and the wait for the advert carry over from step to step, so a
// step can't be moved without changing the numbers after it.
TEST_F(ChestScreensTest, AChestIsLookedIntoBoughtOpenedAndBoughtAgain) {
  Launch();
  Player.Tap("Lobby/BlackMarket");
  Player.WaitFor("BlackMarket/Chests");
  EXPECT_THAT(ReadAll("BlackMarket/Chests/Name"),
              ElementsAre("WRAPPED CHEST", "WOODEN CHEST", "IRON CHEST", "GILDED CHEST", "CAPTAIN'S CHEST"));
  EXPECT_THAT(ReadAll("Chests/Watch"), SizeIs(1));
  Screenshots("chests");

  TapNth("Chests/Info", 2);
  EXPECT_THAT(Player.Read("ChestInfoPopup/Drops"), HasSubstr("Night Sky"));
  Screenshots("chest_info");
  Player.Tap("ShowRates");
  Player.WaitFor("Rates/Side/Rare");
  Screenshots("chest_rates");
  Player.Wait(0.5f);
  Player.Tap("Rates/Side/Hide");
  Player.Wait(0.5f);
  Player.Tap("ChestInfoPopup/Open");
  Player.Tap("PurchaseConfirmationPopup/Cancel");
  // Neither looking at the rates nor cancelling the confirmation may send a purchase.
  EXPECT_EQ(Purchases(), 0);

  TapNth("Chests/Info", 2);
  Player.Tap("ChestInfoPopup/Gold/Plus");
  Player.WaitFor("Not sold on this device");
  Player.Tap("MainMenuHead/Back");

  // An impatient finger, and a slow server.
  Server.Break("buy/bch/", {.What = server::Fault::Kind::Delay, .Milliseconds = 1500});
  // The answer takes 1.5 seconds, so the second tap falls into the wait for the first and must not
  // become a purchase of its own.
  TapNth("Chests/Buy", 1);
  TapNth("Chests/Buy", 1);
  Player.WaitFor("ChestOpening/Drops");
  EXPECT_EQ(Purchases(), 1);
  Player.WaitFor("ChestOpening/Bought/Next");
  Player.Wait(1);
  EXPECT_THAT(TurnedCards(), SizeIs(3));
  Screenshots("chest_opened");

  Player.Tap("ChestOpening/Bought/Next");
  // The three names of the first chest would pass the next check by themselves, so the test waits
  // until they are gone.
  Player.WaitUntil([] { return TurnedCards().empty(); }, "the cards shuffle again");
  Player.Tap("640,360");
  EXPECT_THAT(TurnedCards(), SizeIs(3));
  EXPECT_EQ(Purchases(), 2);
  // The second number is the gold: the two chests so far were paid from the other purse.
  ExpectPurses(Saved("info")["vcur"], GOLD);

  Server.Break("buy/bch/", {});
  Player.Tap("ChestOpening/Bought/Next");
  CloseError();
  // When the purchase fails, the cards of the chest before it stay turned behind the error.
  EXPECT_THAT(TurnedCards(), SizeIs(3));

  // The chest for an advert, and the wait after it.
  Player.Tap("MainMenuHead/Back");
  Player.Tap("Chests/Watch");
  Player.WaitFor("ChestOpening/Drops");
  EXPECT_THAT(TurnedCards(), SizeIs(0));
  Player.Wait(0.3f);  // until the window is free
  // Leaving is answered by turning the cards over, and the window stays.
  Player.Hold("escape");
  EXPECT_THAT(TurnedCards(), SizeIs(testing::Gt(0))) << "nobody leaves without having seen them";
  Player.WaitFor("ChestOpening/Bought/Next");
  EXPECT_THAT(Player.Read("ChestOpening/Bought/Next"), HasSubstr("200"));
  Player.Tap("MainMenuHead/Back");
  // The wait begins at thirty minutes, and by the time it is read some seconds have gone, as in
  // 29:58; so just the minutes are compared.
  const auto isLeft = [](const std::string& time) { return time.starts_with("29:"); };
  Player.WaitUntil([&] { return std::ranges::any_of(ReadAll("Chests/Timer"), isLeft); }, "the wait for the next one");
  EXPECT_FALSE(Player.Sees("Chests/Watch"));

  // The first answer is lost: it is paid once.
  Allow("buy/bch/");
  Server.Break("buy/bch/", {.What = server::Fault::Kind::Lose});
  TapNth("Chests/Buy", 3);
  Player.Tap("PurchaseConfirmationPopup/Buy");
  // Twenty seconds leave room for the request to be sent again after its answer was lost.
  Player.WaitFor("ChestOpening/Bought/Next", 20);
  // A lower bound, because a drop may add gold. Paying twice would take 230 instead of 115.
  EXPECT_GE(LocalUser::RCur(), GOLD - 115);
  ExpectPurses(LocalUser::VCur(), LocalUser::RCur());
  Player.Tap("MainMenuHead/Back");

  // Keys are short.
  const int purchases = Purchases();
  TapNth("Chests/Buy", 4);
  // Gives a wrong request the time to reach the log before the count is compared.
  Player.Wait(1);
  EXPECT_EQ(Purchases(), purchases);
  Screenshots("chest_no_keys");
  const int keys = LocalUser::PVPCur();
  Player.Tap("Bank/titleFreeKeys");
  Player.Tap("FreeCurPopup/Watch");
  Player.Tap("RewardPopup/Ok");
  EXPECT_GT(LocalUser::PVPCur(), keys);

  // The next ones come later.
  TapNth("Chests/Buy", 4);
  // The free keys have been used up, so the second attempt ends in a plain message without that
  // offer.
  Player.WaitFor("Popups/txtNotEnoughPVPCur");
  EXPECT_FALSE(Player.Sees("Bank/titleFreeKeys"));
}

TEST_F(ChestScreensTest, ATapThatWasMeantForTheCardsBuysNoOtherChest) {
  Launch();
  Player.Tap("Lobby/BlackMarket");
  TapNth("Chests/Buy", 1);
  Player.WaitFor("ChestOpening/Drops");
  Player.Wait(1);
  // The button itself is kept, because the taps go on at its place while it is hidden and could
  // not be found by name.
  const engine::Ref<engine::Object> next = client::Sight::Matches("Bought/Next").front();
  // Taps a quarter of a second apart, then three seconds in which a purchase that should not
  // happen would show up in the log.
  const auto tap = [&](int times) {
    for (int taps = 0; taps < times; ++taps) {
      TapAt(*next);
      Player.Wait(0.25f);
    }
    Player.Wait(3);
  };
  tap(3);  // the first one turns all cards over
  EXPECT_EQ(Purchases(), 1);

  Player.Tap("Bought/Next");
  Player.WaitUntilGone("Bought/Next");
  Player.WaitFor("Bought/Next");  // the last card has turned by itself
  // The cards have turned without a tap, so the button has just come back under the finger. Taps
  // that were meant for the cards must not buy.
  tap(2);
  EXPECT_EQ(Purchases(), 2);

  Player.Tap("Bought/Next");
  Player.WaitUntilGone("Bought/Next");
  Player.Wait(1);
  // This tap turns the cards and the next two hit the button at once, so the count stays at the
  // three purchases that were asked for.
  Player.Tap("ChestOpening/Drops");
  tap(2);  // with the other thumb
  EXPECT_EQ(Purchases(), 3);
}

TEST_F(ChestScreensTest, WhoTapsOnSeesWhatAGiftHolds) {
  Launch();
  ShowDrops(ChestType::SUPPLY, {{1, 0, 100}}, true);
  Player.WaitFor("ChestOpening/Drops");
  Player.Wait(1);
  const engine::Ref<engine::Object> take = client::Sight::Matches("Gift/Take").front();
  TapAt(*take);  // turns the card over
  Player.Wait(0.5f);
  // Half a second after the card was turned, a second tap on the same place must not take the gift
  // away unseen.
  TapAt(*take);
  Player.Wait(0.5f);
  EXPECT_THAT(TurnedCards(), SizeIs(1));
}

TEST_F(ChestScreensTest, WhoLeavesWhileTheCardsTurnSeesThemFirst) {
  Launch();
  Player.Tap("Lobby/BlackMarket");
  Player.WaitFor("BlackMarket/Chests");
  TapNth("Chests/Buy", 1);
  // Both ways out are tried on a chest of their own: the tap on Next at the end of a round buys
  // the one for the next round.
  for (const char* button : {"MainMenuHead/Back", "MainMenuHead/Home"}) {
    Player.WaitFor("ChestOpening/Drops");
    Player.WaitUntil([] { return TurnedCards().empty(); }, "the cards shuffle");
    Player.Tap(button);
    Player.Wait(1);
    EXPECT_THAT(TurnedCards(), SizeIs(3)) << button;
    Player.Tap("ChestOpening/Bought/Next");
  }
}

TEST_F(ChestScreensTest, ATapOnAMessageTurnsNoCardsBelowIt) {
  Launch();
  Player.Tap("Lobby/BlackMarket");
  Player.WaitFor("BlackMarket/Chests");
  TapNth("Chests/Buy", 1);
  Player.WaitFor("ChestOpening/Drops");
  PopupManager::Instance()->ShowErrorPopup()->FilltWithText("Link", "lost for a moment", false);
  Player.Tap("GameErrorPopup/Ok");
  EXPECT_THAT(TurnedCards(), SizeIs(0));
  // The same tap would turn the cards if it fell through the message, as this one shows once the
  // message is closed.
  Player.Tap("640,360");
  EXPECT_THAT(TurnedCards(), SizeIs(3));
}

// The gift is opened while a purchase is on its way. The purchase is answered behind it, must not
// replace it, and is shown once the gift is taken.
TEST_F(ChestScreensTest, ABoughtChestThatComesWhileAGiftIsOpenIsShownAfterIt) {
  Launch();
  Player.Tap("Lobby/BlackMarket");
  Player.WaitFor("BlackMarket/Chests");
  // Only the one that he asks for in that window takes the place of another.
  TapNth("Chests/Buy", 1);
  Player.Tap("ChestOpening/Bought/Next");
  // Both are needed: the request has been sent, and no answer is outstanding. The chest asked for
  // inside the window may then take the place of the old one.
  Player.WaitUntil([this] { return Purchases() == 2 && Ajax::Complete(); }, "the next one is there");
  Player.Tap("640,360");
  Player.Tap("MainMenuHead/Back");
  Server.Break("buy/bch/", {.What = server::Fault::Kind::Delay, .Milliseconds = 8000});
  TapNth("Chests/Buy", 1);
  Player.Tap("MainMenuHead/Home");
  Player.WaitFor("Lobby/Battle");
  const GameLogic::JSON::JSON_InventoryChest gift{.cT = static_cast<std::uint32_t>(ChestType::CONTRACT_1), .cnt = 1};
  {
    // The gift is entered on the server as well as in the client's inventory, so that opening it
    // finds it there. The hold ends with the block, and the server can answer again.
    const auto held = Server.Hold();
    (*Server.TheWorld().Find(LocalUser::UserID()))["inventory"]["ch"].push_back(
        {{"cT", gift.cT}, {"cnt", gift.cnt}, {"opTime", 0}});
  }
  Inventory::Instance().AddChest(gift);
  Player.WaitFor("ChestOpening/Drops");
  // Proves that the gift came up before the delayed purchase; otherwise the rest would show
  // nothing.
  EXPECT_FALSE(Ajax::Complete());
  Player.WaitUntil(Ajax::Complete, "the bought chest is answered", 20);
  EXPECT_EQ(Player.Read("ChestOpening/Head"), "SMALL REWARD");
  Player.Tap("Gift/Take");
  Player.WaitForText("ChestOpening/Head", "WOODEN CHEST");
  Player.Tap("Gift/Take");
  Player.WaitFor("Lobby/Battle");
}

TEST_F(ChestScreensTest, TheSupplyChestUnlocksWhenItsTimeIsOver) {
  Server.Set("chests/10/minutes=1");
  Launch();
  // Opens the supply chest when the given mark appears and returns how many cards it had. The 65
  // seconds cover the lock, which was set to one minute.
  const auto open = [this](const char* mark) {
    Player.WaitFor(mark, 65);
    Player.Tap("Lobby/Supplies");
    Player.WaitFor("ChestOpening/Take");
    const std::size_t cards = TurnedCards().size();
    Player.Tap("ChestOpening/Take");
    return cards;
  };
  EXPECT_EQ(open("Supplies/Take"), 3u);
  // The chest that is unlocked early by an advert holds two cards, the one that is waited for
  // three.
  EXPECT_EQ(open("Supplies/Watch"), 2u);
  Player.Tap("Lobby/Supplies");
  Player.Wait(1);
  EXPECT_THAT(Player.Read("Supplies/Timer"), testing::StartsWith("00:00:")) << "It is still locked";
  EXPECT_EQ(open("Supplies/Take"), 3u);
  ExpectPurses(LocalUser::VCur(), GOLD);
}

TEST_F(ChestScreensTest, CardsTurnOneAfterTheOtherAndAGiftIsTaken) {
  Launch();
  // The cards show the stock as it is and don't add the drop: 45 reads as "45/60", although four
  // more are in the list.
  Shop().GetBlueprintByID(2)->SetCurrentCount(45);
  Shop().GetBlueprintByID(5)->SetCurrentCount(25);
  ExpectComplaint("Unknown drop type = 77");
  // Seven drops give five cards: type 77 is unknown and causes the complaint, and the item 9999 is
  // left out. The 600 of the first drop is shown as "10 min".
  const auto window =
      ShowDrops(ChestType::TUTORIAL,
                {{25, 44, 600}, {21, 2, 4}, {77, 1, 1}, {22, 9999, 1}, {2, 0, 15}, {20, 5, 2}, {12, 63, 1}}, false);
  int taken = 0;
  // Takes the place of what the button does by itself, so the window stays open after the tap and
  // its cards can still be read.
  window->OverrideOnGetSupplyChestRewardBtnClicked([&taken] { ++taken; });
  Player.WaitUntil([&] { return window->ActiveAndEnabled(); }, "the window is shown");
  EXPECT_FALSE(Player.Sees("MainMenuHead"));
  Player.Wait(1.2f);
  Player.Tap("640,360");
  // After the first 0.6 seconds the checks are one second apart, at about 0.6, 1.6, 2.6 and so on.
  // They fall between two cards and not on the moment when one turns.
  for (std::size_t turned = 0; turned <= 5; ++turned) {
    EXPECT_THAT(ReadAll("Drops/Content/Content"), SizeIs(turned));
    EXPECT_FALSE(Player.Sees("Gift/Take"));
    if (turned == 3) {
      Screenshot("chest_turning");
    }
    Player.Wait(turned == 0 ? 0.6f : 1);
  }
  Player.Tap("Gift/Take");
  EXPECT_EQ(taken, 1);
  Player.Wait(1);
  EXPECT_THAT(TurnedCards(), ElementsAre("Gold", "Night Sky", "Storm Vest", "Aurora", "Lynx"));
  EXPECT_THAT(ReadAll("Drops/Blueprints"), ElementsAre("25/25", "45/60"));
  EXPECT_EQ(ReadAll("Drops/Value").back(), "10 min");
  EXPECT_EQ(Player.Read("ChestOpening/Head"), "SUPPLIES HAVE ARRIVED");
  Screenshots("chest_gift");

  // The next opener doesn't inherit the handler.
  WindowsManager::Instance()->ShowInstantly(WindowType::Lobby);
  ShowDrops(ChestType::SUPPLY, {{1, 0, 100}}, true);
  Player.Tap("Gift/Take");
  Player.WaitFor("Lobby/Battle");
  EXPECT_EQ(taken, 1);
}

TEST_F(ChestScreensTest, WhatAChestPromisesIsWhatTheServerDrops) {
  Launch();
  // Held to the end of the test, because the references into the catalogue are used all the way
  // through.
  const auto held = Server.Hold();
  const server::Catalogue& goods = Server.TheWorld().Goods;
  for (const server::Json& drop : goods.List("chest pools")) {
    const auto card = GetDropItemData({static_cast<ChestResult::DropType>(drop["t"].get<int>()), drop["i"], 1});
    ASSERT_TRUE(card) << drop;
    EXPECT_TRUE(card->Texture && !Vexil::Utils::IsStubTexture(card->Texture)) << drop;
    EXPECT_TRUE(engine::Localisation::HasTerm(card->NameTerm)) << card->NameTerm;
  }
  // Those that quests give show no rates.
  for (const ChestType type :
       {ChestType::CONTRACT_1, ChestType::CONTRACT_2, ChestType::CONTRACT_3, ChestType::TUTORIAL}) {
    // Sets, so neither the order nor a repeated row matters for these chests.
    std::set<std::pair<int, int>> promised;
    for (const ChestInfoParser::ParsedItem& item :
         ChestInfoParser().Parse(engine::Localisation::Translate(Chests::BaseChest::GetPossibleDropTerm(type)))) {
      promised.emplace(static_cast<int>(item.DropType), item.ID);
    }
    std::set<std::pair<int, int>> dropped;
    for (const server::Json& drop : goods.List("chest pools")) {
      if (drop["pool"] == goods.Get("chests", "t", static_cast<int>(type))["pool"]) {
        dropped.emplace(drop["t"], drop["i"]);
      }
    }
    EXPECT_EQ(promised, dropped) << NameOf(type);
  }
  for (const ChestType type : ShopManager::ChestsToBuy()) {
    const auto promised =
        ChestInfoParser().Parse(engine::Localisation::Translate(Chests::BaseChest::GetPossibleDropTerm(type)));
    const server::Json& chest = goods.Get("chests", "t", static_cast<int>(type));
    std::size_t row = 0;
    std::map<const server::Json*, ItemRarityType> rarities;
    for (const server::Json& drop : goods.List("chest pools")) {
      if (drop["pool"] == chest["pool"]) {
        // Here the order counts: row n of the promise must be row n of the pool. at() throws when
        // the server has more rows, and the check after the loop finds it when there are fewer.
        const ChestInfoParser::ParsedItem& item = promised.at(row++);
        EXPECT_EQ(drop["t"], static_cast<int>(item.DropType));
        EXPECT_EQ(drop["i"], item.ID);
        // The last of the four rates stands for all above it, too.
        rarities[&drop] = std::min(item.Rarity, ItemRarityType::Supreme);
      }
    }
    EXPECT_EQ(row, promised.size());
    std::map<ItemRarityType, float> found;
    // Left with its default seed, so each run draws the same chests and the result doesn't vary.
    std::mt19937 dice;
    constexpr int OPENED = 5000;
    for (int i = 0; i < OPENED; ++i) {
      for (const server::Json* drop : server::DrawFrom(goods, chest, dice)) {
        // Each drop adds its part of one hundred percent. With three things in a chest, 5000
        // openings make 15,000 drops of 1/150 percent each.
        found[rarities.at(drop)] += 100 / (OPENED * chest["things"].get<float>());
      }
    }
    int sum = 0;
    for (const auto& [rarity, share] : found) {
      // stoi reads the leading number and ignores what follows it in the text.
      const int percent = std::stoi(Popups::ChestInfoPopupDropRatesPanel::GetDropRateTerm(type, rarity));
      EXPECT_NEAR(percent, share, 1) << NameOf(type) << " " << NameOf(rarity);
      sum += percent;
    }
    // The rates are whole numbers that must still add up to 100. A rarity that was never drawn is
    // not in the sum, which would make it fall short.
    EXPECT_EQ(sum, 100) << NameOf(type);
  }
}

}  // namespace
