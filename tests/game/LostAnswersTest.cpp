/*
 * Breaks the traffic between client and server and checks that the client still ends up with the
 * server's state. A request can be lost, meaning that it is carried out but its answer never
 * comes, or ignored, meaning that it is not carried out at all. The usual path is to launch, set
 * the fault, act, let all requests settle and only then compare. Other tests write to the server's
 * record directly or load the player again, and the last ones cover restarts and the choice of
 * quality.
 */
#include "boot/CustomSceneManager.h"
#include "data/OptionsManager.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Weapon.h"
#include "economy/BankManager.h"
#include "economy/BankSetPack.h"
#include "economy/ShopManager.h"
#include "engine/settings/Settings.h"
#include "engine/ui/Pictures.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "profile/UserKit.h"
#include "progression/SeasonsManager.h"
#include "progression/StatisticManager.h"
#include "progression/UserSeason.h"
#include "tests/support/GameTest.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/PromptPopup.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/viewer3d/CharacterView3DContainer.h"
#include "ui/shop/viewer3d/Viewer3DController.h"

namespace {

using server::Fault;

// What the player sees after requests that went wrong is what the server has.
class LostAnswersTest : public test::GameTest {
 protected:
  // The player is rich and at level 30, so neither price nor level stands in the way of a
  // purchase. WeaponForSale relies on the same 30.
  LostAnswersTest() : GameTest(server::Options{.Newcomer = {.Level = 30, .Credits = 900000, .Gold = 90000}}) {}

  // Retries go on long after the tap or call that began them, so a check made before this would
  // see a state that is still changing.
  void Settle() { Player.WaitUntil(Ajax::Complete, "all is answered", 120); }
  // The server does it, and is then heard of no more on that path.
  void LoseForGood(const std::string& path) { Server.Break(path, {.What = Fault::Kind::Lose, .Times = -1}); }
  // The outcome handed to the callback is dropped; callers judge the load by the state it leaves
  // once everything is answered.
  void Reload() {
    PlayerReload::Load([](const auto*) {});
    Settle();
  }
  // The day is reset in the server's record only after the launch, so the client needs the reload
  // to see that a reward is due.
  void LaunchWithTodaysRewardDue() {
    Launch();
    {
      const auto held = Server.Hold();
      (*Server.TheWorld().Find(LocalUser::UserID()))["sea"][0]["d"] = "0";
    }
    Reload();
  }
  // Needs a loaded shop, hence a launch first, and a catalogue with at least one match, because
  // the search result is dereferenced directly. A positive price leaves out weapons that would
  // cost no credits.
  static std::shared_ptr<Weapon> WeaponForSale() {
    return *std::ranges::find_if(ShopManager::Instance().Weapons(), [](const auto& weapon) {
      return weapon->Slot() == 1 && !weapon->IsBuyed() && weapon->IsEnabled() && weapon->NeedLvl() <= 30 &&
             weapon->ShopCost() && weapon->ShopCost()->SelectedVCost() > 0;
    });
  }
};

TEST_F(LostAnswersTest, AKitShowsWhatTheServerHasWhetherItTookTheChangeOrNot) {
  Launch();
  Allow("");
  // A reference to the kit's own slots, so the checks below see each later change.
  LocalWeaponSlot& weapons = LocalUser::SelectedKit()->WeaponSlot();
  const std::shared_ptr<Weapon> first = weapons[1];
  const std::shared_ptr<Weapon> second = WeaponForSale();
  LoseForGood("ukit/swe/");
  ShopManager::Instance().BuyWeapon(second);
  Settle();
  EXPECT_EQ(weapons[1], second);

  // The same path now fails the other way: the server never equips the first weapon. The client
  // must go back to the second in the kit, in the soldier's hands and on the lobby's button.
  Server.Break("ukit/swe/", {.What = Fault::Kind::Ignore, .Times = -1});
  first->EquipToLocalUser();
  Settle();
  EXPECT_EQ(weapons[1], second);
  EXPECT_EQ(GameUI::Viewer3DController::Instance()->Character()->WeaponInHands(), second);
  EXPECT_EQ(client::Sight::Find("Lobby/Equipment/Weapon")->Get<engine::SpriteWidget>()->SpriteName(),
            second->ModelName());
}

TEST_F(LostAnswersTest, AFlagThatTheServerTookStays) {
  Launch();
  Allow("");
  const int other = FlagList::Instance().AllFlags().back()->ID();
  // If the player already had this flag, the test would pass without anything being sent.
  ASSERT_NE(LocalUser::FlagID(), other);
  // All tries of the request are lost although the server took the flag; the fault then runs out,
  // and the client can ask what became of it.
  Server.Break("*", {.What = Fault::Kind::Lose, .Times = Ajax::ERROR_ATTEMPT + 1});
  LocalUser::SetFlagId(other);
  Settle();
  EXPECT_EQ(LocalUser::FlagID(), other);
}

TEST_F(LostAnswersTest, AGiftThatWasTakenIsNotOfferedOnceMore) {
  Launch();
  Allow("");
  LoseForGood("ch/aop/");
  // The requests settle while the error popup is still open, so the offer is judged after the
  // client has had its chance to learn that the gift is gone.
  const auto take = [this](const char* gift) {
    Player.Tap(gift);
    Player.WaitFor("GameErrorPopup/Ok", 60);
    Settle();
    Player.Tap("GameErrorPopup/Ok");
  };
  take("Lobby/Supplies");
  EXPECT_FALSE(Player.Sees("Supplies/Take"));
  Player.Tap("Lobby/BuyGold");
  take("Free/Watch");
  EXPECT_FALSE(Player.Sees("Free/Watch"));
}

TEST_F(LostAnswersTest, PremiumTimeThatWasBoughtIsSeenWhereItIsSold) {
  Launch();
  Allow("");
  LoseForGood("buy/bprem/");
  Player.Tap("Lobby/Premium");
  // Seen before the purchase, so its absence at the end is a real change.
  Player.WaitFor("Bank/txtNoPremium");
  Player.Tap("Premium/Offers/Buy");
  Player.Tap("PurchaseConfirmationPopup/Buy");
  Player.WaitFor("GameErrorPopup/Ok", 60);
  Settle();
  Player.Tap("GameErrorPopup/Ok");
  EXPECT_FALSE(Player.Sees("Bank/txtNoPremium"));
}

TEST_F(LostAnswersTest, APackThatWasBoughtLeavesTheOffer) {
  Launch();
  const auto pack = *std::ranges::find_if(BankManager::UniqueSetPacks(), [](const auto& offer) {
    return offer->Type() == Bank::BankSetPack::PackType::Permanent;
  });
  const int gold = LocalUser::RCur();
  // Sent directly and without a listener, so nothing on the client handles the purchase. Only the
  // reload can change the gold and withdraw the offer.
  Ajax::Request(Ajax::GetRequest(WebUrls::BUY_BANK_PACKAGE_URL() + "&id=" + std::to_string(pack->ItemID())));
  Reload();
  EXPECT_NE(LocalUser::RCur(), gold);
  EXPECT_THAT(BankManager::UniqueSetPacks(), testing::Not(testing::Contains(pack)));
}

TEST_F(LostAnswersTest, WhoHoldsASeasonSeesItsNextStep) {
  LaunchWithTodaysRewardDue();
  Allow("");
  const std::shared_ptr<Seasons::UserSeason> daily = LocalUser::Seasons().front();
  ASSERT_TRUE(daily->CanTakeReward());
  Server.Break("*", {.What = Fault::Kind::Lose, .Times = Ajax::ERROR_ATTEMPT + 1});
  // Empty until the callback runs, which tells "never called" from "called with false"; the check
  // for true rules out both.
  std::optional<bool> taken;
  Seasons::SeasonsManager::Instance().TakeDailyBonusStepReward(daily, [&](bool isDone) { taken = isDone; });
  Settle();
  EXPECT_EQ(taken, true);
  // It must be the very same object, updated in place, or whoever holds the pointer would go on
  // showing the old step.
  EXPECT_EQ(LocalUser::Seasons().front(), daily);
  EXPECT_FALSE(daily->CanTakeReward());
}

TEST_F(LostAnswersTest, ARewardOfTodayStaysTakenThroughARecordFromBeforeIt) {
  LaunchWithTodaysRewardDue();
  const std::shared_ptr<Seasons::UserSeason> daily = LocalUser::Seasons().front();
  // Marks the step on the client alone. The server's record still says that the reward is due, and
  // the reload that brings it must not undo what was taken today.
  daily->DoneStep();
  Reload();
  EXPECT_FALSE(LocalUser::Seasons().front()->CanTakeReward());
}

TEST_F(LostAnswersTest, WhatIsGivenForGoodOutlivesItsRent) {
  Launch();
  const std::shared_ptr<Weapon> given = WeaponForSale();
  // Both orders are tried: this weapon is rented and then given for good, while the one in the kit
  // is already owned when a rent of 5 is put on it. The wait of 8 outlasts both rents.
  ShopManager::PrepareItemWithDurationForUsing(given, 5);
  ShopManager::PrepareItemForUsing(given);
  const std::shared_ptr<Weapon> loaded = LocalUser::SelectedKit()->WeaponSlot()[1];
  ShopManager::PrepareItemWithDurationForUsing(loaded, 5);
  Reload();
  Player.Wait(8);
  EXPECT_TRUE(given->IsBuyed());
  EXPECT_TRUE(Inventory::Instance().HaveItemWithID(loaded));
}

TEST_F(LostAnswersTest, WhatIsReadAgainIsWhatThePlayerHasNow) {
  Launch();
  Settle();
  // Counted once all is quiet, so the next request to appear is the refresh itself.
  const std::size_t asked = Server.TheWeb().Requests().size();
  Server.Break("pl/i/", {.What = Fault::Kind::Lose});
  LocalUser::RequestRefreshLite();
  Player.WaitUntil([&] { return Server.TheWeb().Requests().size() > asked; }, "the answer is on its way, and is lost");
  {
    // The record changes between the lost answer and the retry. The retry must bring 777, not a
    // repeat of the answer that was lost.
    const auto held = Server.Hold();
    (*Server.TheWorld().Find(LocalUser::UserID()))["info"]["vcur"] = 777;
  }
  Settle();
  EXPECT_EQ(LocalUser::VCur(), 777);
}

TEST_F(LostAnswersTest, AFailedRefreshLeavesThePlayerHisStatistics) {
  Launch();
  Server.Break("*", {.What = Fault::Kind::Ignore, .Times = -1});
  // No request gets through from here on, so the statistics found afterwards are those from before
  // the refresh.
  StatisticManager::Instance().Refresh();
  Settle();
  EXPECT_NE(StatisticManager::Instance().LocalUserAdvanced(), nullptr);
}

TEST_F(LostAnswersTest, AListThatIsRefusedAgainAndAgainLeadsToANewLogIn) {
  Allow("");
  Server.Break("shop/items/", {.Times = 18});
  // Taken before the launch, so the limit of 60 covers the refusals as well as the restart they
  // lead to.
  const float start = engine::Time::Now();
  Launch();
  EXPECT_THAT(TakeLog(), testing::Contains(testing::HasSubstr("[CustomSceneManager.RestartGame]")));
  EXPECT_LT(engine::Time::Now() - start, 60);
}

TEST_F(LostAnswersTest, NothingThatAPopupSendsAtARestartIsAnsweredInTheNewRun) {
  Launch();
  bool answered = false;
  // Lives as long as the test, so the request's listener is not silenced merely because its target
  // is gone.
  const engine::EventTarget asker;
  std::vector<std::string> results;
  const auto popup = GameUI::PopupManager::Instance()->ShowPopup(GameUI::PopupType::PromptPopup);
  popup->AddDestroyEventListener([&](const std::string& result, const std::any&) {
    // Changing the result during closing must not reach the second listener. Two times "None"
    // shows that, and also that each listener ran just once.
    popup->SetClosingResult("Another");
    results.push_back(result);
    const AjaxRequestPtr request = Ajax::GetRequest(WebUrls::USER_INVENTORY() + "&old=1");
    request->OnComplete.Add(&asker, "test", [&](const std::string&, AjaxRequest&) { answered = true; });
    Ajax::Request(request);
  });
  popup->AddDestroyEventListener([&](const std::string& result, const std::any&) { results.push_back(result); });
  CustomSceneManager::Instance().RestartGame(false, "test");
  // Gives the restart a moment to begin before the menu scene is awaited.
  Player.Wait(0.1f);
  Player.WaitForScene("Menu");
  EXPECT_FALSE(answered);
  EXPECT_THAT(results, testing::ElementsAre("None", "None"));
}

TEST_F(LostAnswersTest, TheResetLeadsBackToTheQualityThatFitsTheDevice) {
  engine::App::SetMemory(2500, 512, "");
  // Level 1 is set beforehand and differs from the expected 2, so the stored value cannot simply
  // be a copy of it.
  engine::App::SetQualityLevel(1);
  Launch();
  EXPECT_EQ(engine::Settings::GetInt("dqli"), 2);
}

}  // namespace
