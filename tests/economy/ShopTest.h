/*
 * Gives shop tests a loaded player and compares what the client shows with what the test server
 * has stored. A test acts through Shop(), confirms purchases with Agree and then calls
 * ExpectAgreement, which waits for traffic to end before it compares balances, shelves and kits.
 * ExpectTheSameWeapons goes deeper, into rents and fitted parts, and first sends the part changes
 * that are still pending. The shop, the popups and the inventory are singletons, so their state is
 * shared by everything a test calls.
 */
#pragma once

#include "boot/Auth.h"
#include "economy/ShopManager.h"
#include "foundation/GameLayers.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/WeaponPartSlot.h"
#include "tests/profile/EquipmentTest.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/shop/PurchaseConfirmationPopup.h"

namespace test {

// A player in front of the shop, at all the servers.
class ShopTest : public EquipmentTest {
 protected:
  ShopTest() {
    GameLayers::SetUp();
    Load();
  }
  // The manager is reached through a singleton, so popups left open could meet the next test. They
  // are destroyed first, while their manager still exists, and its owner after them.
  ~ShopTest() override {
    const engine::Ref<GameUI::PopupManager> popups = Popups();
    popups->DestroyAllPopupsInAllLayers();
    engine::DestroyNow(engine::Ref<engine::Managed>(popups->Owner()));
  }

  static ShopManager& Shop() { return ShopManager::Instance(); }
  static engine::Ref<GameUI::PopupManager> Popups() { return GameUI::PopupManager::Instance(); }
  static engine::Ref<GameUI::PopupInfo> Top(GameUI::PopupPriority layer) { return Popups()->GetCurrentPopup(layer); }

  // Changes the server's record alone; LocalUser keeps its old balance until the client hears of
  // the new one.
  void SetBalance(const std::string& purse, int amount) {
    const auto held = Server.Hold();
    Me()["info"][purse] = amount;
  }

  // The player says yes, if he is asked at all.
  static void Agree() {
    // Only the Low layer is looked at, and the cast gives nothing for a popup of another type,
    // which then stays open.
    if (const auto popup = Top(GameUI::PopupPriority::Low).As<GameUI::Popups::PurchaseConfirmationPopup>()) {
      popup->OnBuyBtnClicked();
    }
    Run(2);
  }
  static void AwaitAnswers() { EXPECT_TRUE(Await(&Ajax::Complete)); }
  // Also the game-logic server has told what it saved, and nothing follows from that.
  static void AwaitQuiet() {
    // One finished request may lead to the next, so ten idle frames in a row are needed. A request
    // that shows up after nine of them sets the count back to 0.
    int quietFrames = 0;
    EXPECT_TRUE(Await([&quietFrames] {
      quietFrames = Ajax::Complete() ? quietFrames + 1 : 0;
      return quietFrames >= 10;
    }));
  }

  // What the player sees is what the web server knows.
  void ExpectAgreement() {
    AwaitQuiet();
    AwaitSave();
    // Taken after both waits, so that the server can still answer during them and its data stays
    // put during the comparison.
    const auto held = Server.Hold();
    server::Json& info = Me()["info"];
    EXPECT_EQ(LocalUser::VCur(), info["vcur"]);
    EXPECT_EQ(LocalUser::RCur(), info["rcur"]);
    EXPECT_EQ(LocalUser::PVPCur(), info["pcur"]);
    EXPECT_EQ(LocalUser::BCur(), info["bcur"]);
    EXPECT_EQ(LocalUser::SeasonPoints(), info["scur"]);
    EXPECT_EQ(LocalUser::Level(), info["lvl"]);
    EXPECT_EQ(LocalUser::Exp(), Me()["experience"]);
    // The server stores the moment premium ends, the client the seconds left. An end at 1000 with
    // the clock at 400 gives 600; an end already past is negative and counts as 0. The tolerance
    // of 60 covers time that passes between the two readings.
    const std::int64_t premium = info["pE"].get<std::int64_t>() - Server.TheWorld().Now();
    EXPECT_NEAR(LocalUser::PremiumData()->RentTotalSecLeft(), static_cast<float>(std::max<std::int64_t>(premium, 0)),
                60);
    Inventory& mine = Inventory::Instance();
    ExpectShelf("we", mine.Weapons());
    ExpectShelf("wep", mine.WeaponParts());
    ExpectShelf("wr", mine.Wears());
    ExpectShelf("en", mine.Enhancers());
    ExpectShelf("ks", mine.Killstreaks());
    ExpectShelf("cd", mine.Cards());
    ExpectShelf("gr", mine.Grenades());
    ExpectShelf("bo", mine.Boosters());
    ExpectShelf("bp", mine.Blueprint());
    ExpectShelf("ch", mine.Chests());
    for (const std::shared_ptr<UserKit>& kit : LocalUser::KitsCtrl()->Kits()) {
      if (!kit->IsEmpty()) {
        ExpectKit(*kit);
      }
    }
  }

  // Once he has left the window of the parts.
  void ExpectTheSameWeapons() {
    // A weapon's slot can hold part changes the server has not been told of, so all are sent and
    // awaited before the comparison.
    for (const std::shared_ptr<::Weapon>& weapon : Inventory::Instance().Weapons()) {
      weapon->PartSlot().SendChangesToAjax();
    }
    AwaitQuiet();
    ExpectTheSameLoansAndParts();
  }
  // Sends nothing itself: part changes still pending in the client would show up here as
  // differences.
  void ExpectTheSameLoansAndParts() {
    const auto held = Server.Hold();
    for (const std::shared_ptr<::Weapon>& weapon : Inventory::Instance().Weapons()) {
      if (!weapon->IsBuyed()) {
        continue;  // he has a better form of it
      }
      const server::Json owned = *Me().Owned("we", weapon->ItemID());
      // A missing "eD" reads as 0, which means that no rent is running.
      EXPECT_EQ(weapon->IsRentActive(), owned.value("eD", 0) > 0) << weapon->ItemID();
      const WeaponPartSlot::IDs parts = weapon->PartSlot().PartIDs();
      for (std::size_t i = 0; i < parts.size(); ++i) {
        // Places count from 0 here and from 1 on the server, so parts[0] is compared with "s1". A
        // missing key stands for an empty place, 0.
        EXPECT_EQ(parts[i], owned.value("s" + std::to_string(i + 1), 0)) << weapon->ItemID() << ", place " << i + 1;
      }
    }
  }

 private:
  // Weapons and grenades are compared in places 1 to 3, the others in a single place: boosters in
  // "s1", killstreaks in "s2", and of the wears just the hat.
  void ExpectKit(const UserKit& kit) {
    const int number = kit.Slot();
    for (int place = 1; place <= 3; ++place) {
      const std::string key = "s" + std::to_string(place);
      EXPECT_EQ(kit.WeaponSlot().GetSlotID(place), InKit("we", key, number)) << number << key;
      EXPECT_EQ(kit.GrenadeSlot().GetSlotID(place), InKit("gr", key, number)) << number << key;
    }
    EXPECT_EQ(kit.BoosterSlot().GetSlotID(1), InKit("bo", "s1", number)) << number;
    EXPECT_EQ(kit.KillStreakSlot().GetSlotID(2), InKit("ks", "s2", number)) << number;
    EXPECT_EQ(kit.View().GetWearID(JexWearType::Hats), InKit("wr", "ha", number)) << number;
  }
  // Picks the number the server lists the item under, at compile time. The order of the tests
  // matters: a type with ItemID uses it even if it has State too, and one with State alone is
  // known by its type, as the chests are by "cT".
  template <class Item>
  static int IdOf(const Item& item) {
    if constexpr (requires { item.ItemID(); }) {
      return item.ItemID();
    } else if constexpr (requires { item.State(); }) {
      return static_cast<int>(item.Type());
    } else {
      return item.ID();
    }
  }
  // Items without a count give 0, the same value ExpectShelf assumes for server rows that lack
  // "cnt".
  template <class Item>
  static int CountOf(const Item& item) {
    if constexpr (requires { item.CurrentCount(); }) {
      return item.CurrentCount();
    } else if constexpr (requires { item.Count(); }) {
      return static_cast<int>(item.Count());
    } else {
      return 0;
    }
  }
  template <class Item>
  void ExpectShelf(const std::string& shelf, const std::vector<std::shared_ptr<Item>>& items) {
    std::map<int, int> seen;
    for (const std::shared_ptr<Item>& item : items) {
      // A map would swallow a second item with the same number, so the result of emplace is
      // checked.
      EXPECT_TRUE(seen.emplace(IdOf(*item), CountOf(*item)).second) << shelf << " " << IdOf(*item) << " twice";
    }
    std::map<int, int> known;
    for (const server::Json& thing : Me()["inventory"][shelf]) {
      // Blueprints that are used up stay on the server's shelf.
      if (shelf != "bp" || thing["cnt"] != 0) {
        known.emplace(thing[shelf == "ch" ? "cT" : "id"], thing.value("cnt", 0));
      }
    }
    // The client may keep used-up blueprints as well, so both sides drop them: a blueprint with
    // count 0 appears in neither map. On other shelves a count of 0 stays and has to match.
    if (shelf == "bp") {
      std::erase_if(seen, [](const auto& entry) { return entry.second == 0; });
    }
    EXPECT_EQ(seen, known) << shelf;
  }
};

}  // namespace test
