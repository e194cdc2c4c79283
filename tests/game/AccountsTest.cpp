/*
 * Plays two accounts in turn within one running game and checks that the client carries nothing
 * from one to the other. PlayAs swaps the device id, clears the sign-in and restarts the game
 * while the process lives on, so singletons and statics could keep old data. LookAround turns the
 * menu into a map from window to text; tests compare such maps, counts of handlers or badges
 * around a swap. Companions act as other people on the same test server.
 */
#include "boot/AuthAndroidV2.h"
#include "boot/CustomSceneManager.h"
#include "client/play/Sight.h"
#include "data/catalogue/Weapon.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopManager.h"
#include "engine/text/Regex.h"
#include "network/web/Ajax.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "progression/GameEventsManager.h"
#include "server/Gifts.h"
#include "social/clans/ClanManagerWrapper.h"
#include "social/clans/ClansAjaxManager.h"
#include "tests/support/Companion.h"
#include "tests/support/GameTest.h"
#include "tests/support/SubscriptionWatch.h"

namespace test {
namespace {

using Social::OperationCode;

// Two accounts are played on one device.
class AccountsTest : public GameTest {
 protected:
  AccountsTest() : GameTest({.Newcomer = {.Level = 6, .Credits = 50'000, .Gold = 2000}}) {
    Allow("StatusCode: DisconnectByServer");
    Allow("RestartGame");
  }

  // As after a sign-in that belongs to another player.
  void PlayAs(const std::string& device) {
    // The id and the sign-in change before the restart, so that the new run finds them already in
    // place.
    engine::App::SetDeviceId(device);
    AuthAndroidV2::Instance().Clear();
    CustomSceneManager::Instance().RestartGame(false, "Another account");
    // The loading scene is awaited first, since the old run's lobby could satisfy the second wait
    // at once.
    Player.WaitForScene("FirstLoadingMain");
    Player.WaitFor("Lobby/Battle", 60);
  }
  // What the menu's windows show, but for what changes by itself.
  std::map<std::string, std::string> LookAround() {
    // Masks clocks and two changing lines: "1:05:09" becomes "...", and a sale or advice line is
    // masked from its name up to its end.
    static const engine::Regex CHANGING(R"([0-9]+:[0-9:]+|(Offers/Sale|Row/Advice) [^\n]*)");
    std::map<std::string, std::string> seen;
    const auto look = [&](const std::string& window) {
      RunSeconds(0.5f);
      Player.WaitUntil(Ajax::Complete, "all is answered");
      RunSeconds(0.5f);
      seen[window] = CHANGING.Replace(client::Sight::Describe(), "...");
    };
    for (const char* window :
         {"Lobby/Equipment", "Lobby/Shop", "Lobby/BlackMarket", "Lobby/Achievements", "Lobby/Friends", "Lobby/Clans",
          "Lobby/Ratings", "Lobby/SeasonPass", "Lobby/Modes", "MainMenuHead/Player", "MainMenuHead/Settings"}) {
      Player.Tap(window);
      look(window);
      Player.Tap("MainMenuHead/Home");
    }
    look("Lobby");
    return seen;
  }
};

TEST_F(AccountsTest, NothingOfTheOneIsSeenInTheOther) {
  const std::string device = engine::App::DeviceId();
  Launch();
  Companion cay(Server, "Cay");
  cay.FoundClan();
  ChangeNewcomer([this](server::Player& player) {
    server::Equip(Server.TheWorld(), player, {.Level = 20, .Killstreaks = {4, 6}});
    player["info"]["pE"] = Server.TheWorld().Now() + 100'000;
  });
  // An optional lets his companion be destroyed by the reset below, before the game itself signs
  // in as bob. His number is copied because it is needed after that.
  std::optional<Companion> bob(std::in_place, Server, "bob");
  const int bobID = bob->Id;
  bob->Change("joinm/", Clan::OperationCode::Join);
  bob->TryAbout(cay.Id, OperationCode::AddFriendRequest);
  cay.TryAbout(bobID, OperationCode::AcceptFriendRequest);
  bob.reset();
  const auto own = LookAround();

  PlayAs("bob");
  // The result is dropped: opening the windows is the point, as it brings bob's data into whatever
  // the client keeps.
  LookAround();
  cay.TryAbout(bobID, OperationCode::PrivateChatMessage, {{Social::ParameterCode::Message, "Hello"}});
  cay.Clan->Peer.Send(Clan::OperationCode::ChatMsg, {{Clan::ParameterCode::Message, "Hello"}});
  Player.WaitFor("Lobby/Friends/Badge");
  Player.WaitFor("Lobby/Clans/Badge");
  Inventory::Instance().AddItem(ShopManager::Find(ShopManager::Instance().Weapons(), 32), true);
  {
    const auto held = Server.Hold();
    server::GainExperience(Server.TheWorld(), *Server.TheWorld().Find(bobID), 100'000);
  }
  Player.Tap("Lobby/Supplies");
  Player.WaitFor("ChestOpening/Drops");
  // The experience was given on the server, so the client learns of the new level only by asking.
  LocalUser::RequestRefreshLite();
  Player.WaitUntil([] { return GameEventsManager::Instance().GetCount(GameEventType::NewLevel) > 0; }, "a new level");
  EXPECT_FALSE(ShopManager::Instance().ChestsManager().Unseen().empty());

  PlayAs(device);
  // Both looks visit the same twelve windows, so at() finds each key.
  for (const auto& [window, texts] : LookAround()) {
    EXPECT_EQ(texts, own.at(window)) << window;
  }
}

// The watch begins before the game does.
class AccountsListenersTest : protected SubscriptionWatch, public AccountsTest {};

TEST_F(AccountsListenersTest, NeitherAnotherLookNorAnotherAccountAddsAny) {
  Launch();
  LookAround();
  // Counted after a first look, because windows may add handlers when first opened; from then on
  // the numbers must stand still.
  const auto listeners = ByHandler();
  LookAround();
  EXPECT_THAT(ByHandler(), testing::ContainerEq(listeners));
  PlayAs("bob");
  LookAround();
  EXPECT_THAT(ByHandler(), testing::ContainerEq(listeners));
}

TEST_F(AccountsTest, WhatTheOneHasReadInTheClanIsNewToTheOther) {
  Launch();
  Companion cay(Server, "Cay");
  cay.FoundClan();
  // A temporary: it joins the clan and is gone when the statement ends, so bob is a member but not
  // online.
  Companion(Server, "bob").Change("joinm/", Clan::OperationCode::Join);
  ClansAjaxManager::Instance().SearchClan("wol", 0, ClansLogic::ClanAccessType::Any, [](const auto& clans) {
    ClanManagerWrapper::SendEntranceRequest(clans->at(0), nullptr);
  });
  // The two are Cay and the player.
  Player.WaitUntil([] { return LocalUser::Clan() && LocalUser::Clan()->GetOnlineMembersCount() == 2; }, "he is in it");
  RunSeconds(3);  // what came before doesn't count
  cay.Clan->Peer.Send(Clan::OperationCode::ChatMsg, {{Clan::ParameterCode::Message, "Hello"}});
  Player.WaitFor("Lobby/Clans/Badge");
  Player.Tap("Lobby/Clans");
  Player.Tap("Clan/Tabs/Chat");
  Player.WaitFor("ChatPage");
  PlayAs("bob");
  Player.WaitFor("Lobby/Clans/Badge");
}

}  // namespace
}  // namespace test
