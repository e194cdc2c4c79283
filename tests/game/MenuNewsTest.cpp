/*
 * Drives the real client against a test server and checks what the player meets on his way to the
 * lobby and over it: rewards, levels, chests, offers and reminders. Each test first shapes the
 * server's catalogue or the stored newcomer, launches with news, then answers popups by taps or by
 * destroying them. Server faults and shifted clocks show that a missing answer or a new day
 * neither blocks the lobby nor repeats what was seen. Most checks read client singletons such as
 * the popup queue and the inventory, so they tell what the client believes, not what the server
 * stores.
 */
#include "boot/CustomSceneManager.h"
#include "data/catalogue/Supplies.h"
#include "economy/BankManager.h"
#include "engine/settings/Settings.h"
#include "foundation/UnixTime.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "progression/DailyQuestsManager.h"
#include "progression/GameEventsManager.h"
#include "server/Gifts.h"
#include "tests/support/GameTest.h"
#include "ui/framework/popups/GlobalUIFader.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/menu/MenuSceneManager.h"

namespace {

using namespace GameUI;
using server::Fault;
using enum Chests::ChestType;

// What comes before the lobby, and over it.
class MenuNewsTest : public test::GameTest {
 protected:
  MenuNewsTest() { KeepNewsAway(); }

  // Adds one entry of the given count to the stored newcomer, so it has to run before the launch
  // reads him. A count of 2 is one stack of two chests, not two entries.
  void GiveChests(Chests::ChestType type, int count) {
    ChangeNewcomer([=](server::Player& player) {
      player["inventory"]["ch"].push_back({{"cT", static_cast<int>(type)}, {"cnt", count}, {"opTime", 0}});
    });
  }
  // Asks the client's inventory. A type without an entry counts as 0, so a used-up stack reads the
  // same whether its entry is kept or removed.
  static int Owned(Chests::ChestType type) {
    const auto chest = Inventory::Instance().FindChest(type);
    return chest ? static_cast<int>(chest->Count()) : 0;
  }
  // Looks at the Low priority alone and may be null. Tests rely on the null to prove that nothing
  // is open, so check it before going further.
  static engine::Ref<PopupInfo> Top() { return PopupManager::Instance()->GetCurrentPopup(PopupPriority::Low); }
  void WaitFor(PopupType type, float seconds = client::AutoPlayer::PATIENCE) {
    // Top() is asked anew on each poll, because the popup may change or be missing between two
    // polls.
    Player.WaitUntil([&] { return Top() && Top()->CurrentType() == type; }, NameOf(type) + " is open", seconds);
    // A fresh popup does not take taps at once: the reminders in the first test are dead after 0.2
    // seconds and live after 0.5. Without this pause a caller's first tap could be lost.
    Player.Wait(0.5f);
  }
  void TakeChest() {
    Player.WaitFor("ChestOpening/Drops", 30);
    Player.Tap("ChestOpening/Take");
  }
};

TEST_F(MenuNewsTest, AllNewsComeInTheirOrderAndNoneTwice) {
  // Pack 5 and the rating question are both tied to level 3, which the 2400 experience given below
  // reaches, so both fall into this one launch.
  Server.Set(R"(item packs/5/trigger={"lvls":[3]})");
  Server.Set("settings/level at which the player is asked to rate=3");
  engine::Settings::SetInt("MaxUserLeague1001", 1);
  GiveChests(RARE, 1);
  ChangeNewcomer([this](server::Player& player) {
    const auto done = [](int id) { return server::Json{{"i", id}, {"v", 1000}, {"c", true}, {"r", false}}; };
    player["sea"] = server::Json::array({player["sea"][0]});
    player["sea"][0]["d"] = "0";
    player["info"]["trop"] = 700;
    player["achievements"] = {done(1), done(27)};
    // The time lies a minute in the past, so the upgrade is already over when the client starts.
    // The check after the loop finds that item 1 has been replaced.
    player["inventory"]["ks"][0].update({{"u_id", 1}, {"u_eD", Server.TheWorld().Now() - 60}});
    server::GainExperience(Server.TheWorld(), player, 2400);
  });
  LaunchWithNews();

  // The order of the rows is the order demanded. NewLevelPopup stands twice because two levels are
  // gained at once, while the video before it comes once for both.
  const std::pair<const char*, const char*> taps[] = {{"DailyRewardPopup", "Take"},
                                                      {"SeasonPassRewardPopup", "Continue"},
                                                      {"NewLeaguePopup", "Continue"},
                                                      {"NewLevelVideoPopup", "Close"},
                                                      {"NewLevelPopup", "Take"},
                                                      {"NewLevelPopup", "Take"},
                                                      {"NewAvailableEquipmentPopup", "Continue"},
                                                      {"RateUsPopup", "Later"},
                                                      {"NewMedalPopup", "Continue"},
                                                      {"ChestOpening", "Take"},
                                                      {"CompleteAchievmentsPopup", "Close"},
                                                      {"SpecialOfferPopup", "Close"},
                                                      {"SeasonLevelUpPopup", "Close"}};
  // Turns true at SpecialOfferPopup and stays so. The eleven screens before it must come while the
  // lobby is still hidden, the last two lie over it.
  bool isLobbyDue = false;
  for (const auto& [screen, button] : taps) {
    SCOPED_TRACE(screen);
    // ChestOpening names a window and no popup, so parsing yields nothing and the next line waits
    // for its drops by path. The empty optional also compares unequal to both popup types tested
    // below.
    const std::optional<PopupType> type = engine::Parse<PopupType>(screen);
    type ? WaitFor(*type) : Player.WaitFor("ChestOpening/Drops");
    Player.Wait(1);
    isLobbyDue |= type == PopupType::SpecialOfferPopup;
    if (type == PopupType::NewAvailableEquipmentPopup) {
      EXPECT_THAT(ReadAll("NewAvailableEquipmentPopup/Item"), testing::IsSupersetOf({"Pika", "Boar"}))
          << "of both levels";
    }
    EXPECT_EQ(Player.Sees("Lobby/Battle"), isLobbyDue);
    EXPECT_EQ(GlobalUIFader::Instance().Value(), 0);
    // The second tap must not fall through to the screen that follows. If it did, that screen
    // would be answered unseen and the next pass would wait for it in vain.
    TapTwice(Format("{0}/{1}", screen, button));
  }
  EXPECT_FALSE(Inventory::HaveItemWithID(Inventory::Instance().Killstreaks(), 1)) << "It has become a better one";
  Player.Wait(3);
  EXPECT_FALSE(Top());

  // The next menu only reminds him of what he can still get, and he reads it before he can answer.
  CustomSceneManager::Instance().LoadScene("Menu");
  // The achievements were left with Close and not with Take, so their reward can still be had and
  // the popup has a reason to return.
  for (const auto& [reminder, button] :
       {std::pair("CompleteAchievmentsPopup", "Take"), std::pair("SeasonLevelUpPopup", "Close")}) {
    // WaitFor can't be used here: its own half second would use up the very time in which the
    // button has to be dead. The two waits below look at 0.2 and at 0.2 + 0.3 = 0.5 seconds.
    Player.WaitUntil([] { return static_cast<bool>(Top()); }, reminder);
    EXPECT_EQ(NameOf(Top()->CurrentType()), reminder);
    Player.Wait(0.2f);
    EXPECT_FALSE(Player.CanTap(Format("{0}/{1}", reminder, button))) << reminder;
    Player.Wait(0.3f);
    EXPECT_TRUE(Player.CanTap(Format("{0}/{1}", reminder, button))) << reminder;
    Top()->Destroy();
  }
}

TEST_F(MenuNewsTest, ACalendarWithNothingForTodayIsNotShown) {
  ChangeNewcomer([](server::Player& player) { player["sea"][0]["d"] = "0"; });
  // Moves the step to season 9, so the running season has lost it and its calendar has nothing to
  // offer.
  Server.Set("season steps/1/season=9");
  LaunchWithNews();
  Player.WaitFor("Lobby/Battle");
  // Now the season itself takes the number 9 while the client still holds the old one. The restart
  // has to cope with that too.
  Server.Set("seasons/1/id=9");
  CustomSceneManager::Instance().RestartGame(false, "test");
  // The old lobby must be gone first, or the next wait would be met at once by the screen that is
  // about to close.
  Player.WaitUntilGone("Lobby/Battle");
  Player.WaitFor("Lobby/Battle", 30);
}

TEST_F(MenuNewsTest, NoLostAnswerKeepsHimFromTheLobby) {
  GiveChests(RARE, 1);
  ChangeNewcomer([this](server::Player& player) {
    player["sea"][0]["d"] = "0";
    player["inventory"]["ks"][0].update({{"u_id", 1}, {"u_eD", Server.TheWorld().Now() - 60}});
    server::GainExperience(Server.TheWorld(), player, 400);
  });
  LaunchWithNews();
  Allow("");
  // Comes after the launch, which still needs its answers. From here on the requests of the menu
  // are left without one.
  Server.Break("*", {.What = Fault::Kind::Ignore, .Times = -1});
  Player.Tap("DailyRewardPopup/Take");
  // Far longer than the usual wait, because the client has to give up on the unanswered reward by
  // itself before the next popup may come.
  WaitFor(PopupType::NewLevelVideoPopup, 60);
  Top()->Destroy();
  Player.Tap("NewLevelPopup/Take");
  WaitFor(PopupType::NewAvailableEquipmentPopup, 60);
  Top()->Destroy();
  // Leaves room for two full spans of the menu's patience, and two seconds more for the scene.
  Player.WaitFor("Lobby/Battle", 2 * MenuSceneManager::PATIENCE_SEC + 2);

  // The level is still to be confirmed, but it isn't shown each second.
  EXPECT_EQ(GameEventsManager::Instance().GetCount(GameEventType::NewLevel), 1);
  Player.Wait(3);
  EXPECT_FALSE(Player.Sees("NewLevelVideoPopup/Level"));
}

TEST_F(MenuNewsTest, ChestsAreOpenedOneByOneBeforeTheLobby) {
  GiveChests(RARE, 2);
  LaunchWithNews();
  EXPECT_FALSE(Player.Sees("Lobby") || Player.Sees("MainMenuHead"));
  // A chest leaves the count when it is opened, not when its drops are taken: 2 has become 1 while
  // the first is still on the screen, and it falls to 0 after TakeChest.
  EXPECT_EQ(Owned(RARE), 1);
  TakeChest();
  Player.WaitUntil([] { return Owned(RARE) == 0; }, "the second one is opened");
  Player.Wait(4);
  Screenshots("StuckChest");
  TakeChest();
  Player.WaitFor("Lobby/Battle");
  // A SUPPLY chest is still owned, so the way to the lobby does not open whatever he has.
  EXPECT_EQ(Owned(SUPPLY), 1);
  // No window may remain beneath the lobby, or going back would lead to a chest that is already
  // done.
  EXPECT_FALSE(WindowsManager::Instance()->PeekPrevWindow());
}

// After a lost link the player is read anew, also while he looks at a chest.
TEST_F(MenuNewsTest, ALostLinkLeavesNoChestThatHeHasOpened) {
  GiveChests(RARE, 3);
  Allow("[GMNetworkManager.");
  LaunchWithNews();
  Server.Vanish("gm");
  Player.WaitFor("ChestOpening/Take");
  // Time enough for the link to be noticed as lost and the player to be read again while the chest
  // is open.
  Player.Wait(25);
  Player.GoToLobby();
  // A stale count taken over from that reading would leave more than 0 here.
  EXPECT_EQ(Owned(RARE), 0);
}

TEST_F(MenuNewsTest, TheLobbyDoesNotWaitForALateAnswerWhichIsShownWhenItComes) {
  GiveChests(RARE, 1);
  Allow("ch/op/");
  // Five ignored requests hold the answer back beyond the menu's patience. The lobby therefore
  // appears while the chest is still counted as 1, and TakeChest later meets the delayed drops
  // over it.
  Server.Break("ch/op/", {.What = Fault::Kind::Ignore, .Times = 5});
  LaunchWithNews();
  Player.WaitFor("Lobby/Battle", MenuSceneManager::PATIENCE_SEC);
  EXPECT_EQ(Owned(RARE), 1);
  TakeChest();
  Player.WaitFor("Lobby/Battle");
  EXPECT_EQ(Owned(RARE), 0);
}

TEST_F(MenuNewsTest, ARefusedChestIsAskedForLessAndLessOften) {
  GiveChests(RARE, 3);
  // Three refusals against growing pauses: requests go out at about 0, 5 and 15 seconds, and the
  // fourth, which is granted, at 35. The 30 seconds waited below end between the last two, so all
  // 3 chests are still there.
  Server.Break("ch/op/", {.What = Fault::Kind::Refuse, .Times = 3});
  LaunchWithNews();
  Player.WaitFor("Lobby/Battle");
  Player.Wait(30);  // after 5 and 10 seconds, and then after 20
  EXPECT_EQ(Owned(RARE), 3);
  Player.WaitFor("ChestOpening/Drops");

  // Who leaves the window holds nothing up.
  Player.Wait(1);
  while (Player.Sees("GameErrorPopup")) {
    Player.Tap("GameErrorPopup/Ok");  // each refusal was told
    Player.Wait(0.5f);
  }
  // The button can't be pressed while the cards turn, and leaving is tried only after that.
  Player.WaitUntil([this] { return Player.CanTap("ChestOpening/Take"); }, "the cards are turned");
  // Leaves without Take. The first chest has brought the count from 3 to 2, so reaching 1 proves
  // that the next one was opened all the same.
  Player.Hold("escape");
  Player.WaitUntil([] { return Owned(RARE) == 1; }, "the next one is opened");
}

TEST_F(MenuNewsTest, ASpecialOfferLeadsToItsPackInTheShop) {
  // A newcomer already has level 1, so the offer is due without any experience.
  Server.Set(R"(item packs/5/trigger={"lvls":[1]})");
  LaunchWithNews();
  WaitFor(PopupType::SpecialOfferPopup);
  Screenshots("SpecialOffer");
  Player.Tap("Lobby/btnShowOffer");
  WaitFor(PopupType::BankSetsPopup);
  // This kind of offer changes the window to the shop, unlike the offers of the day, whose details
  // open over the lobby.
  EXPECT_EQ(WindowsManager::Instance()->ActiveWindow()->Type(), WindowType::Shop);
}

TEST_F(MenuNewsTest, ASpecialOfferThatEndsUnderAnotherPopupIsGone) {
  Server.Set(R"(item packs/5/trigger={"lvls":[1]})");
  LaunchWithNews();
  WaitFor(PopupType::SpecialOfferPopup);
  // Lies over the offer, which so can't be seen or closed while its time runs out.
  const auto cover = PopupManager::Instance()->ShowPopup(PopupType::PromptPopup);
  const auto pack = *std::ranges::find(BankManager::UniqueSetPacks(), 5, &Bank::BankSetPack::ItemID);
  pack->SetDuration(Duration(1));
  Player.WaitUntil([&pack] { return pack->Duration()->IsFinished(); }, "the offer is over");
  Player.Wait(1);
  cover->Destroy();
  Player.Wait(1);
  // Removing the cover must not bring back the offer beneath it, as its second has passed.
  EXPECT_FALSE(Top());
}

TEST_F(MenuNewsTest, OffersOfTheDayComeFromTheLastAndGoOnAfterAPurchase) {
  Server.Set("item packs/*/in lobby=1");
  Server.Set("item packs/4/day=-");
  Server.Equip({.Level = 3, .Gold = 1000});
  LaunchWithNews();
  const auto offered = [this](int pack) {
    WaitFor(PopupType::OnlyTodayBankSetPopup);
    return Player.Sees(Format("Bank/ShopSets_{0}", pack));
  };
  EXPECT_TRUE(offered(4));
  // Closing with the pack as data opens the details of that pack. Destroy() without it, as
  // closeOffer does in the last test, just ends the offer.
  Top()->Destroy(PopupInfo::DEFAULT_CLOSING_RESULT,
                 *std::ranges::find(BankManager::UniqueSetPacks(), 4, &Bank::BankSetPack::ItemID));
  WaitFor(PopupType::BankSetsPopup);
  Top()->Destroy();

  EXPECT_TRUE(offered(3));
  // Calls the handler of the button directly, so this test does not depend on where the button
  // lies.
  CallByName(Top()->Owner(), "OnBuyByCurBtnClicked");
  WaitFor(PopupType::PurchaseConfirmationPopup);
  CallByName(Top()->Owner(), "OnBuyBtnClicked");
  WaitFor(PopupType::BankSetPurchasedPopup);
  // Just the purchase popup itself is in the queue: the next offer is added only after it has
  // closed.
  EXPECT_EQ(PopupManager::Instance()->GetQueue(PopupPriority::Low).size(), 1u);
  Top()->Destroy();
  EXPECT_TRUE(offered(1));

  // Once in a run.
  CustomSceneManager::Instance().LoadScene("Menu");
  Player.Wait(3);
  EXPECT_FALSE(Top());
}

TEST_F(MenuNewsTest, AnOfferWaitsForWhoLeavesTheLobbyAndALateChestForTheOffer) {
  GiveChests(RARE, 1);
  Allow("ch/op/");
  Server.Set("item packs/*/in lobby=1");
  Server.Break("ch/op/", {.What = Fault::Kind::Ignore, .Times = 5});
  LaunchWithNews();
  Player.WaitFor("Lobby/Battle", MenuSceneManager::PATIENCE_SEC);
  // Short enough to leave the lobby before the offer has opened.
  Player.Wait(0.3f);
  Player.Tap("Lobby/Equipment");
  Player.Wait(1);
  EXPECT_FALSE(Top());
  Player.Tap("MainMenuHead/Back");
  WaitFor(PopupType::OnlyTodayBankSetPopup);
  // The late answer arrives while the offer is open: the count falls, yet the chest's window must
  // not come over the offer, whose Info button is tapped next.
  Player.WaitUntil([] { return Owned(RARE) == 0; }, "the chest is opened", 30);
  Player.Wait(2);
  Player.Tap("OnlyTodayBankSetPopup/Info");
  WaitFor(PopupType::BankSetsPopup);
  Player.Wait(1);
  // Still the lobby, so the chest goes on waiting while he reads the details.
  EXPECT_EQ(WindowsManager::Instance()->ActiveWindow()->Type(), WindowType::Lobby);
}

TEST_F(MenuNewsTest, TheNextOfferWaitsForTheAnswerWhetherHeBuysThisOne) {
  Server.Set("item packs/*/in lobby=1");
  Server.Set("item packs/4/day=-");
  Server.Equip({.Level = 3, .Gold = 1000});
  LaunchWithNews();
  // The value is both the popup expected next and the choice of the button: the first pass cancels
  // and gets another offer, the second buys and gets the receipt.
  for (const PopupType after : {PopupType::OnlyTodayBankSetPopup, PopupType::BankSetPurchasedPopup}) {
    WaitFor(PopupType::OnlyTodayBankSetPopup);
    Player.Tap("OnlyTodayBankSetPopup/Info");
    Player.Tap("BankSetsPopup/ForGold");
    WaitFor(PopupType::PurchaseConfirmationPopup);
    // Time in which a hasty next offer would cover the question.
    Player.Wait(2);
    EXPECT_EQ(Top()->CurrentType(), PopupType::PurchaseConfirmationPopup);
    Player.Tap(after == PopupType::BankSetPurchasedPopup ? "PurchaseConfirmationPopup/Buy"
                                                         : "PurchaseConfirmationPopup/Cancel");
    WaitFor(after);
  }
  Top()->Destroy();
  WaitFor(PopupType::OnlyTodayBankSetPopup);
}

TEST_F(MenuNewsTest, WhoStaysInTheMenuGetsTheNextDaysQuestsAndReward) {
  LaunchWithNews();
  Player.WaitFor("Lobby/Battle");
  const Quests::DailyQuestsManager& quests = Quests::DailyQuestsManager::Instance();
  const std::uint32_t end = quests.TimeWhenAllQuestsWillBeUpdated();
  const std::string first = quests.GetCurrentQuest()->Description();
  Player.Wait(3);
  EXPECT_FALSE(Top());

  constexpr int TWO_DAYS = 2 * 24 * 60 * 60;
  // The server's time is taken before the client's offset is moved, so that both end up the same
  // two days ahead.
  Server.SetTime(UnixTime::CurrentPHPTime() + TWO_DAYS);
  UnixTime::TimeDifferenceWithPHP += TWO_DAYS;
  Player.WaitFor("DailyRewardPopup/Take");
  // The quests change at a fixed time of day, so a jump of two days moves their end by exactly two
  // days.
  EXPECT_EQ(quests.TimeWhenAllQuestsWillBeUpdated(), end + TWO_DAYS);
  EXPECT_NE(quests.GetCurrentQuest()->Description(), first);
  Player.Tap("DailyRewardPopup/Take");
  WaitFor(PopupType::SeasonPassRewardPopup);
  Top()->Destroy();
  Player.Wait(3);
  EXPECT_FALSE(Top());
}

TEST_F(MenuNewsTest, ADayThatBeginsOutsideTheMenuBringsItsOffers) {
  LaunchWithNews();
  const Quests::DailyQuestsManager& quests = Quests::DailyQuestsManager::Instance();
  const std::uint32_t end = quests.TimeWhenAllQuestsWillBeUpdated();
  constexpr int DAY = 24 * 60 * 60;
  Server.SetTime(UnixTime::CurrentPHPTime() + DAY);
  Server.Set("item packs/1/in lobby=1");
  {
    // The player's record is changed while this is held, and the block releases it before the
    // client asks for him again.
    const auto held = Server.Hold();
    (*Server.TheWorld().Find(LocalUser::UserID()))["info"]["trop"] = 700;
  }
  UnixTime::TimeDifferenceWithPHP += DAY;
  LocalUser::RequestRefreshLite();
  // The quests already belong to the new day when the next menu loads, so it can't learn of the
  // day from seeing them change.
  Player.WaitUntil([&] { return quests.TimeWhenAllQuestsWillBeUpdated() != end; }, "its quests are there");
  CustomSceneManager::Instance().LoadScene("Menu");  // before the present one has looked
  Player.Tap("DailyRewardPopup/Take");
  WaitFor(PopupType::SeasonPassRewardPopup);
  Top()->Destroy();
  WaitFor(PopupType::NewLeaguePopup);
  Player.GoToLobby();
  CustomSceneManager::Instance().LoadScene("Menu");
  WaitFor(PopupType::OnlyTodayBankSetPopup);
}

// The game starts anew after a sleep.
TEST_F(MenuNewsTest, OffersComeOnceADayAlsoForWhoNeverClosesTheGame) {
  Allow("");  // the links end meanwhile
  Server.Set("item packs/1/in lobby=1");
  const auto closeOffer = [this] {
    WaitFor(PopupType::OnlyTodayBankSetPopup);
    Top()->Destroy();
  };
  // Moves only the client's clock. The two calls add up: 1 hour brings no second offer, 24 more
  // bring the next day's reward and then the offer.
  const auto sleep = [](int hours) {
    engine::Time::Test::SetUtcNow((engine::DateTime::UtcNow() + engine::TimeSpan::FromHours(hours)).Ticks());
  };
  LaunchWithNews();
  closeOffer();
  sleep(1);
  Player.Wait(10);
  EXPECT_FALSE(Top());
  sleep(24);
  WaitFor(PopupType::DailyRewardPopup, 60);
  Top()->Destroy();
  closeOffer();
}

}  // namespace
