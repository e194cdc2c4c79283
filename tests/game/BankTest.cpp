/*
 * Plays through the bank as a player would, by taps on the running client against a test server:
 * credits, gold, premium time, packs, offers of the day, a new name and spare blueprints. Most
 * tests prepare the player or the server, launch, buy something and compare the purses with
 * CREDITS and GOLD, the sums he starts with, less what has been spent so far. Server.Break makes
 * chosen requests fail, lag or lose their answer, to show that nothing is paid twice or lost.
 * Break and ChangeNewcomer come before the step they are meant to affect.
 */
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Weapon.h"
#include "economy/BankManager.h"
#include "economy/ShopCostHelper.h"
#include "engine/assets/Assets.h"
#include "engine/localisation/Localisation.h"
#include "engine/services/Adverts.h"
#include "engine/ui/Grid.h"
#include "engine/ui/UI.h"
#include "foundation/Utils.h"
#include "network/web/Ajax.h"
#include "profile/DurationManager.h"
#include "profile/Inventory.h"
#include "profile/PlayerReload.h"
#include "tests/game/ShopScreensTest.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/bank/OnlyTodayBankSetPopup.h"
#include "ui/shop/bank/SellBlueprintsWindow.h"

namespace {

using namespace GameUI;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class BankTest : public test::ShopScreensTest {
 protected:
  // The pack of a single day is there on any.
  BankTest() : ShopScreensTest({"item packs/4/day=-"}) {}

  // Looks the pack up by its id on each call, whether or not the shop shows it at that moment.
  static std::shared_ptr<Bank::BankSetPack> Pack(int id) { return ShopManager::Find(BankManager::AllSetPacks(), id); }
  void Confirm() { Player.Tap("PurchaseConfirmationPopup/Buy"); }
};

TEST_F(BankTest, CreditsGoldAndPremiumTimeAreGot) {
  Launch();
  Player.Tap("MainMenuHead/Credits/Plus");
  Player.WaitFor("Shop/Credits/Offers");
  EXPECT_THAT(ReadAll("Credits/Offers/Plain"), ElementsAre("500", "2 500", "10 000"));
  EXPECT_THAT(ReadAll("Credits/Offers/Sale"), ElementsAre("42 000 29 400"));
  Screenshots("bank_credits");
  // Positions count from 0, so this is the second offer: 2 500 credits for 45 gold.
  TapNth("Credits/Offers/Buy", 1);
  Screenshots("bank_confirmation");
  // A second finger on another pack.
  Shop().BuyShopMoneyItem(BankManager::VCurPacks()[0]);
  // The first choice has to stand: the reward is 2 500, and the purse loses 45 only once.
  Confirm();
  EXPECT_THAT(Player.Read("RewardPopup/Count"), HasSubstr("2 500"));
  Screenshots("bank_reward");
  Player.Tap("RewardPopup/Ok");
  EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());
  ExpectPurses(CREDITS + 2500, GOLD - 45);

  // The default fault strikes one request and then is gone. The failed purchase must leave both
  // purses as they were.
  Server.Break("buy/bmon/", {});
  TapNth("Credits/Offers/Buy", 0);
  Confirm();
  CloseError();
  ExpectPurses(CREDITS + 2500, GOLD - 45);

  Player.Tap("Tabs/Premium");
  Player.WaitFor("Bank/txtNoPremium");
  TapNth("Premium/Offers/Buy", 1);
  Confirm();
  EXPECT_THAT(Player.Read("Premium/Left"), HasSubstr("7 d"));
  EXPECT_FALSE(Player.Sees("Bank/txtNoPremium"));
  Screenshots("bank_premium");
  // The time costs 100 gold, on top of the 45 from before.
  ExpectPurses(CREDITS + 2500, GOLD - 145);

  Player.Tap("Tabs/Gold");
  EXPECT_THAT(ReadAll("Gold/Offers/Amount"), ElementsAre("100", "550", "1 200"));
  EXPECT_THAT(ReadAll("Gold/Offers/Sale"), ElementsAre("1 000 +200"));
  Screenshots("bank_gold");
  // The desktop's adverts end however Result says, so both endings can be tried. Being a cast to a
  // reference, it throws if other adverts are in use.
  auto& adverts = dynamic_cast<engine::DesktopAdverts&>(engine::Adverts::Instance());
  adverts.Result = engine::AdvertResult::Skipped;
  Player.Tap("Free/Watch");
  // A skipped advert shows nothing to wait for, so some time has to pass before the unchanged gold
  // proves anything.
  Player.Wait(1);
  EXPECT_EQ(LocalUser::RCur(), GOLD - 145);
  adverts.Result = engine::AdvertResult::Finished;
  Player.Tap("Free/Watch");
  Player.Tap("RewardPopup/Ok");
  EXPECT_GT(LocalUser::RCur(), GOLD - 145);
  EXPECT_THAT(Player.Read("Free/Timer"), testing::StartsWith("00:"));
  EXPECT_FALSE(Player.Sees("Free/Watch"));

  // Who lacks credits is offered keys, once.
  const auto lackCredits = [this] {
    ShopCostHelper::CanBuyCheck(ShopCost(999999), ShopCostHelper::NotEnoughMoneyBehaviourType::ShowAppropriateShopTab);
    Player.Wait(1);
  };
  const int keys = LocalUser::PVPCur();
  lackCredits();
  Screenshots("bank_free_keys");
  Player.Tap("FreeCurPopup/Watch");
  Player.Tap("RewardPopup/Ok");
  EXPECT_GT(LocalUser::PVPCur(), keys);
  // The offer of keys has been used up, so the second lack of credits leads straight to the shop's
  // credits, with no popup.
  lackCredits();
  EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());
  EXPECT_TRUE(Player.Sees("Shop/Credits/Offers"));
}

TEST_F(BankTest, WhoHasLeftTheShopIsToldWhatHeGotThere) {
  Launch();
  // Confirms and walks off to the equipment at once, so the answer finds him on another screen.
  const auto leave = [this] {
    Confirm();
    Player.Tap("MainMenuHead/Home");
    Player.Tap("Lobby/Equipment");
    Player.WaitFor("Kit/Main");
  };
  // Six seconds are meant to outlast the way from the shop to the equipment. Each of the three
  // requests gets its own delay, as each is used for a purchase or an advert below.
  for (const char* path : {"buy/bpack/", "buy/bmon/", "ads/iapP/"}) {
    Server.Break(path, {.What = server::Fault::Kind::Delay, .Milliseconds = 6000});
  }
  Player.Tap("Lobby/Shop");
  TapNth("Packs/Offers/ForGold", 0);
  leave();
  Player.Tap("BankSetPurchasedPopup/Ok");
  Player.Tap("MainMenuHead/Credits/Plus");
  TapNth("Credits/Offers/Buy", 1);
  leave();
  EXPECT_THAT(Player.Read("RewardPopup/Count"), HasSubstr("2 500"));
  Player.Tap("RewardPopup/Ok");

  // The lobby's bonus and the shop's gold share their wait.
  Player.Tap("MainMenuHead/Home");
  Player.Tap("Lobby/Promo");
  Player.Tap("Lobby/Shop");
  Player.Tap("Tabs/Gold");
  // The lobby's advert is still unanswered here, so the shop offers its own. Once the reward has
  // come, the wait begins for both and the button has to go.
  Player.WaitFor("Free/Watch");
  Player.Tap("RewardPopup/Ok");
  EXPECT_FALSE(Player.Sees("Free/Watch"));
}

TEST_F(BankTest, APackIsLookedIntoAndBoughtAlsoWhenTheAnswerIsLost) {
  Launch();
  Player.Tap("Lobby/Shop");
  Player.WaitFor("Shop/Packs/Offers");
  // Not the one for beginners, nor the one that a level triggers.
  EXPECT_THAT(ReadAll("Packs/Offers/Name"), ElementsAre("MARKSMAN", "WELL STOCKED", "ANNIVERSARY"));
  EXPECT_THAT(Player.Read("Packs/Offers/Timer"), testing::ContainsRegex("^1[12]:")) << "It is noon";
  Screenshots("bank_packs");
  Player.Tap("Marksman");
  EXPECT_THAT(ReadAll("BankSetsPopup/Kind"), ElementsAre("Weapon", "Sight", "Gear"));
  Screenshots("bank_pack");
  Player.Tap("BankSetsPopup/Close");

  Player.Tap("Anniversary");
  Player.Tap("BankSetsPopup/ForGold");
  Confirm();
  EXPECT_THAT(Player.Read("BankSetPurchasedPopup/Items"), HasSubstr("x2 500 Credits"));
  Screenshots("bank_pack_bought");
  Player.Tap("BankSetPurchasedPopup/Ok");
  // A pack that has been bought leaves the list, which also moves the places used by TapNth below.
  EXPECT_THAT(ReadAll("Packs/Offers/Name"), ElementsAre("MARKSMAN", "WELL STOCKED"));
  EXPECT_TRUE(ShopManager::Find(Shop().Weapons(), 48)->IsBuyed());
  // The pack cost 180 gold and brought 2 500 credits besides the weapon.
  ExpectPurses(CREDITS + 2500, GOLD - 180);

  Allow("buy/bpack/");
  // The server sells the pack but its answer goes missing once. Place 1 is now WELL STOCKED at 20
  // gold; 180 + 20 = 200 shows that asking again did not charge twice.
  Server.Break("buy/bpack/", {.What = server::Fault::Kind::Lose});
  TapNth("Packs/Offers/ForGold", 1);
  Confirm();
  Player.Tap("BankSetPurchasedPopup/Ok");
  ExpectPurses(CREDITS + 2500, GOLD - 200);

  // No answer ever comes, but the server has sold it.
  Server.Break("buy/bpack/", {.What = server::Fault::Kind::Lose, .Times = -1});
  TapNth("Packs/Offers/ForGold", 0);
  Confirm();
  // The last pack cost 100, which makes 300. With all three gone the list is empty, though no
  // answer to the purchase has arrived; the client has to learn of the sale in another way, hence
  // the long wait.
  Player.WaitFor("Packs/EmptyNote", 60);
  EXPECT_TRUE(Player.Sees("Bank/txtNoAnswer"));
  Screenshots("bank_no_answer");
  ExpectPurses(CREDITS + 2500, GOLD - 300);

  // Goes through all packs, also those that the shop did not show above.
  for (const auto& pack : BankManager::AllSetPacks()) {
    EXPECT_TRUE(pack->Ico() && pack->IcoBig() && engine::Localisation::HasTerm(pack->BankPackNameTerm()));
    for (const Bank::BankSetPack::BankSetItem& item : pack->Items()) {
      // Entries may come without an item. The message reads the item's name only when the check
      // fails, which needs an item, so the null is not touched.
      EXPECT_FALSE(item.Item && Vexil::Utils::IsStubTexture(item.Item->Ico())) << item.Item->SystemName();
    }
  }
}

TEST_F(BankTest, WhoHasPartOfAPackReadsWhatHeGetsInItsPlace) {
  // Weapon 102 is the one in the Marksman pack, put among his things before he first enters.
  ChangeNewcomer([](server::Player& player) { player["inventory"]["we"].push_back({{"id", 102}}); });
  Launch();
  Player.Tap("Lobby/Shop");
  Player.Tap("Marksman");
  EXPECT_THAT(ReadAll("BankSetsPopup/Kind"), ElementsAre("Yours already: paid back", "Sight", "Gear"));
  Screenshots("bank_pack_partly_owned");
  Player.Tap("BankSetsPopup/ForGold");
  Confirm();
  EXPECT_THAT(Player.Read("BankSetPurchasedPopup/Items"),
              testing::AllOf(HasSubstr("x3 600 Credits"), Not(HasSubstr("Harrier"))));
  Screenshots("bank_pack_paid_back");
  Player.Tap("BankSetPurchasedPopup/Ok");
  // The price stays at 100 gold; the weapon he already had comes back as 3 600 credits.
  ExpectPurses(CREDITS + 3600, GOLD - 100);
}

TEST_F(BankTest, APackIsNotOfferedToWhoHasAllOfIt) {
  // The weapon, the sight and the gear of the Marksman pack. Owning only the first, as in the test
  // before, still leaves it on offer.
  ChangeNewcomer([](server::Player& player) {
    player["inventory"]["we"].push_back({{"id", 102}});
    player["inventory"]["wep"].push_back({{"id", 3}});
    player["inventory"]["wr"].push_back({{"id", 23}});
  });
  Launch();
  Player.Tap("Lobby/Shop");
  Player.WaitFor("Shop/Packs/Offers");
  EXPECT_THAT(ReadAll("Packs/Offers/Name"), ElementsAre("WELL STOCKED", "ANNIVERSARY"));
}

TEST_F(BankTest, EachPackShowsItsOwnPriceInAnyCurrency) {
  // Pack 3 is WELL STOCKED. The two that keep their gold price must not take over the keys, nor
  // the other way round.
  Server.Set("item packs/3/price=40 keys");
  Launch();
  Player.Tap("Lobby/Shop");
  Player.WaitFor("Shop/Packs/Offers");
  EXPECT_THAT(ReadAll("Packs/Offers/ForGold"), ElementsAre("100", "180"));
  EXPECT_THAT(ReadAll("Packs/Offers/ForCredits"), ElementsAre("40"));
  Screenshots("bank_keys");
}

TEST_F(BankTest, BannersTakeTurnsByPriorityAndLeadToTheirPack) {
  Launch();
  // Waits a second before reading, and that second counts towards the turns below.
  const auto shown = [this] {
    Player.Wait(1);
    return Player.Read("Sale/Banner/Name");
  };
  EXPECT_EQ(shown(), "ANNIVERSARY");
  Screenshots("banner");
  Player.Wait(20);
  // Over 20 seconds have passed, yet the banner has not changed: while a pack of higher priority
  // is there, the others get no turn.
  EXPECT_EQ(shown(), "ANNIVERSARY");

  Pack(4)->SetDuration(Duration(2));
  // Registered so that the new two seconds really run out; after them the pack gives way to the
  // other two.
  DurationManager::Instance().Add(Pack(4));
  Player.Wait(3);
  EXPECT_EQ(shown(), "MARKSMAN");
  // 19 seconds and the one inside shown() make 20, enough for the next of two equal packs to take
  // its turn.
  Player.Wait(19);
  EXPECT_EQ(shown(), "WELL STOCKED");

  Player.Tap("Lobby/Sale");
  EXPECT_EQ(Player.Read("BankSetsPopup/Title"), "WELL STOCKED");
  Player.Tap("BankSetsPopup/ForGold");
  Confirm();
  Player.Tap("BankSetPurchasedPopup/Ok");
  Player.Tap("MainMenuHead/Back");
  Player.WaitFor("Lobby/Battle");
  // The bought pack has dropped out, which leaves a single one to show.
  EXPECT_EQ(shown(), "MARKSMAN");
}

TEST_F(BankTest, TheOfferOfTheDayTellsItsOpenerHowToGoOn) {
  Launch();
  std::vector<std::string> results;
  // Notes how each popup ends, and whether it hands over its pack, when it is destroyed. The
  // results thus stand in the order of closing.
  const auto open = [&](int id) {
    const auto popup =
        PopupManager::Instance()->ShowPopup<Popups::OnlyTodayBankSetPopup>(PopupType::OnlyTodayBankSetPopup);
    popup->Fill(Pack(id));
    popup->AddDestroyEventListener([&](const std::string& result, const std::any& data) {
      results.push_back(result + (data.has_value() ? " with the pack" : ""));
    });
  };
  open(2);
  EXPECT_FALSE(Player.Sees("OnlyTodayBankSetPopup/Timer"));
  Player.Tap("OnlyTodayBankSetPopup/Info");

  // 26 hours and a minute, 93 660 seconds: the hours run on past 24 instead of turning into days,
  // and the spare minute keeps the display from falling to 25:59 before it is read.
  Pack(4)->SetDuration(Duration(26 * 3600 + 60));
  open(4);
  EXPECT_THAT(Player.Read("OnlyTodayBankSetPopup/Time"), testing::StartsWith("26:0"));
  Screenshots("only_today");
  Player.Tap("OnlyTodayBankSetPopup/Buy");
  // Backing out of the confirmation leaves the offer open, so Buy can be tapped again without
  // opening it anew.
  Player.Tap("PurchaseConfirmationPopup/Cancel");
  Server.Break("buy/bpack/", {});
  Player.Tap("OnlyTodayBankSetPopup/Buy");
  Confirm();
  CloseError();

  // One gold is too little, so Buy leads to the gold on sale instead of a confirmation.
  LocalUser::SetRCur(1);
  open(4);
  Player.Tap("OnlyTodayBankSetPopup/Buy");
  Player.WaitFor("Shop/Gold/Offers");

  LocalUser::SetRCur(GOLD);
  open(4);
  Player.Tap("OnlyTodayBankSetPopup/Buy");
  Confirm();
  Player.WaitUntil([&] { return results.size() == 4; }, "it is bought");
  // In order: Info passes the pack on, a failed purchase ends with "None", and both the way to the
  // gold and the purchase itself end with "Imterruption".
  EXPECT_THAT(results, ElementsAre("None with the pack", "None", "Imterruption", "Imterruption"));
}

TEST_F(BankTest, AnOfferOfTheDayClosesWhenItIsOver) {
  Launch();
  // Once the offer lies open when its time ends, and once under the confirmation. In the second
  // case the confirmation is cancelled first, and then the offer has to be gone too.
  for (const bool isCovered : {false, true}) {
    Pack(4)->SetDuration(Duration(4));
    DurationManager::Instance().Add(Pack(4));
    const auto popup =
        PopupManager::Instance()->ShowPopup<Popups::OnlyTodayBankSetPopup>(PopupType::OnlyTodayBankSetPopup);
    popup->Fill(Pack(4));
    if (isCovered) {
      Player.Tap("OnlyTodayBankSetPopup/Buy");
      Player.WaitFor("PurchaseConfirmationPopup");
    }
    Player.WaitUntil([] { return Pack(4)->Duration()->IsFinished(); }, "the offer is over");
    Player.Wait(1);
    if (isCovered) {
      Player.Tap("PurchaseConfirmationPopup/Cancel");
    }
    Player.Wait(1);
    EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());
  }
}

TEST_F(BankTest, ANewNameIsPaidOnceHoweverSlowTheAnswerIs) {
  // With "fcn" at 0 the test goes by the paid button, at 50 gold a change.
  ChangeNewcomer([](server::Player& player) { player["info"]["fcn"] = 0; });
  Launch();
  PopupManager::Instance()->ShowPopup(PopupType::ChangeNamePopup);
  const auto order = [this](const char* name) {
    Player.Tap("ChangeNamePopup/Name");
    Player.Type(name);
    Player.Tap("ChangeNamePopup/Paid");
    Player.Wait(0.5f);
  };
  Allow("pl/snamep/");
  // The delay of 1.5 seconds outlasts the half second that order() waits, so the two checks below
  // fall while the answer is still due.
  Server.Break("pl/snamep/", {.What = server::Fault::Kind::Delay, .Milliseconds = 1500});
  order("Walnut");
  EXPECT_FALSE(Player.CanTap("ChangeNamePopup/Paid"));
  EXPECT_FALSE(Player.CanTap("ChangeNamePopup/Name"));
  Player.WaitUntil([] { return LocalUser::Name() == "Walnut"; }, "the new name");
  ExpectPurses(CREDITS, GOLD - 50);
  EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());

  // Without an answer he can try again.
  PopupManager::Instance()->ShowPopup(PopupType::ChangeNamePopup);
  Server.Break("pl/snamep/", {.What = server::Fault::Kind::Ignore, .Times = -1});
  order("Chestnut");
  Player.WaitFor("Bank/txtNoAnswer", 60);
  MendServer();
  Player.Tap("GameErrorPopup/Ok");
  // The name he typed is still in the field, so he only has to pay again.
  Player.Tap("ChangeNamePopup/Paid");
  Player.WaitUntil([] { return LocalUser::Name() == "Chestnut"; }, "the new name");
  // Two changes at 50 each; the attempt that went unanswered cost nothing.
  ExpectPurses(CREDITS, GOLD - 100);
}

TEST_F(BankTest, TheListOfBlueprintsStaysWhereHeHasScrolledTo) {
  // He owns the things that the blueprints belong to, since spare ones can be sold only then.
  Server.Equip({.Weapons = {14, 41, 48, 101}, .Wears = {26, 44}});
  ChangeNewcomer([](server::Player& player) {
    server::Json& blueprints = player["inventory"]["bp"] = server::Json::array();
    for (int id = 1; id <= 6; ++id) {
      blueprints.push_back({{"id", id}, {"cnt", 2}});
    }
  });
  Launch();
  Player.Tap("CompleteAchievmentsPopup/Close");
  WindowsManager::Instance()->Show(WindowType::SellBlueprints);
  Player.WaitFor("Blueprints/Cell");
  const auto cells = client::Sight::Find("Blueprints/Cell")->Parent()->Get<engine::Grid>();
  cells->SetCellSize({600, 300});  // as long a list as that of somebody who has many
  cells->Reposition();
  const engine::Object& list = *client::Sight::Find("SellBlueprints/Blueprints/View");
  Player.Drag("Blueprints/Cell", {0, 150});
  Player.Wait(2);
  const float place = list.LocalPosition().y;
  // Stops the test if the list has not moved: at its start, staying in place would prove nothing.
  ASSERT_GT(place, 50);
  // Reading the player anew brings fresh data for the list, which must not send it back to the
  // top.
  PlayerReload::Load([](const auto*) {});
  Player.WaitUntil(Ajax::Complete, "he is read anew");
  Player.Wait(1);
  EXPECT_NEAR(list.LocalPosition().y, place, 1);
  TapNth("Blueprints/Cell", 3);
  Player.Tap("Side/Sell");
  // One kind of the six is sold whole, so the list gets shorter but has to keep its place.
  Player.WaitUntil([] { return Inventory::Instance().Blueprint().size() == 5; }, "they are sold");
  Player.Wait(1);
  EXPECT_NEAR(list.LocalPosition().y, place, 1);
}

TEST_F(BankTest, SpareBlueprintsAreSold) {
  Launch();
  const int fragments = LocalUser::BCur();
  // Puts the button on the open window by hand, so that it can be filled with any weapon.
  const auto button = engine::UI::AddChild(WindowsManager::Instance()->ActiveWindow()->Owner(),
                                           engine::Assets::Load<SellBlueprintsBtn>("Gui/Parts/SellBlueprintsBtn"));
  button->Fill(ShopManager::Find(Shop().Weapons(), 101));
  EXPECT_FALSE(button->Owner().ActiveSelf()) << "He has its blueprints, but not the weapon";
  button->Fill(ShopManager::Find(Shop().Weapons(), 1041));
  Player.Tap("Bank/btnSellBlueprints");

  EXPECT_EQ(Player.Read("Sale/Side/Total/Amount"), "30");
  EXPECT_THAT(ReadAll("SellBlueprints/Blueprints/Name"), ElementsAre("Badger"));
  Screenshots("blueprints");
  Player.Wait(1);
  // A tap beside the list drops the choice with which the window opened. Reading the player anew
  // must not bring that choice back.
  Player.Tap("300,200");
  Player.Wait(0.5f);
  EXPECT_FALSE(Player.Sees("Blueprints/Selected"));
  PlayerReload::Load([](const auto*) {});
  Player.WaitUntil(Ajax::Complete, "he is read anew");
  Player.Wait(0.5f);
  EXPECT_FALSE(Player.Sees("Blueprints/Selected"));
  Player.Tap("Blueprints/Cell");
  Player.Wait(0.5f);

  // Fails once. The choice outlives the error, so the second tap sells without choosing again.
  Server.Break("pl/sebp/", {});
  Player.Tap("Side/Sell");
  CloseError();
  Player.Tap("Side/Sell");
  Player.WaitFor("Gui/txtNoBlueprints");
  EXPECT_EQ(LocalUser::BCur(), fragments + 30);
  // The server's copy has to agree with the client's sum.
  EXPECT_EQ(Saved("info")["bcur"], fragments + 30);
  EXPECT_FALSE(button->Owner().ActiveSelf());
}

TEST_F(BankTest, WhatComesOrGoesWhileHeSellsIsNotSold) {
  Launch();
  const auto badger = Shop().GetBlueprintByID(1);
  const int fragments = LocalUser::BCur();
  const int count = badger->CurrentCount();
  // Changes the client's count and the server's alike, as if both had heard of it. The server is
  // held until the lambda ends, so it does not work on the list meanwhile; other blueprints keep
  // their count.
  const auto change = [&](int by) {
    Inventory::Instance().AddBlueprint(badger->ID(), by);
    const auto held = Server.Hold();
    for (server::Json& mine : (*Server.TheWorld().Find(LocalUser::UserID()))["inventory"]["bp"]) {
      mine["cnt"] = mine["id"] == badger->ID() ? badger->CurrentCount() : mine["cnt"].get<int>();
    }
  };
  WindowsManager::Instance()->Show(WindowType::SellBlueprints);
  Player.Tap("Blueprints/Cell");
  Player.Wait(0.5f);
  change(2);
  // Two quick taps must sell once, and only as many as were there when he chose: the two that came
  // later stay.
  TapTwice("Side/Sell");
  Player.Wait(1);
  EXPECT_EQ(badger->CurrentCount(), 2);
  // Each is worth 5 fragments. If he starts with 6, the first sale brings 30.
  EXPECT_EQ(LocalUser::BCur(), fragments + 5 * count);
  EXPECT_FALSE(Player.Sees("Blueprints/Selected"));

  Player.Tap("Blueprints/Cell");
  Player.Wait(0.5f);
  // He has chosen two, but one goes away before the sale. Only the one left is paid, so from 6 the
  // total is 5 * 7 = 35, not 40.
  change(-1);
  Player.Tap("Side/Sell");
  Player.WaitFor("Gui/txtNoBlueprints");
  EXPECT_EQ(LocalUser::BCur(), fragments + 5 * (count + 1));
}

}  // namespace
