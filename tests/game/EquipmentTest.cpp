/*
 * Plays the game against a test server by tapping through the equipment, weapon, wear, grenade and
 * killstreak windows, and checks what is shown, paid and worn. A test first shapes the server's
 * player if it needs to, then launches, taps, and compares the screen with the client's own
 * objects such as the selected kit and the currencies. Many tests then have the player read from
 * the server again, so that the same checks tell what was really stored, and some go on into a
 * battle to see what is carried there. Faults set on the server delay, refuse or lose answers, and
 * those tests tap without waiting, so the order of tap, fault and wait is what they are about.
 */
#include <filesystem>

#include "battle/units/boosters/BoosterController.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/FirstLookWeaponController.h"
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Wear.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/localisation/Localisation.h"
#include "engine/settings/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/Ajax.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/PlayerReload.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "profile/WeaponPartSlot.h"
#include "tests/support/BattleGameTest.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/viewer3d/CharacterView3DContainer.h"
#include "ui/shop/viewer3d/Viewer3DController.h"
#include "ui/shop/weapons/WeaponPicture.h"
#include "ui/shop/weapons/WeaponsWindow.h"

namespace {

using namespace GameUI;
using server::Fault;
using testing::HasSubstr;
using testing::Not;
using Part = WeaponPart::Type;

// Tests that count money subtract prices from these two, so a changed price on the server shows up
// as a wrong balance. VCur() is compared with the credits and RCur() with the gold.
constexpr int CREDITS = 90000;
constexpr int GOLD = 2000;

// The kits and the windows that change them, by taps alone.
class EquipmentTest : public test::BattleGameTest {
 protected:
  // Level 9 matters to the tests as much as the money: a weapon that unlocks at level 14 has to be
  // locked. Tests that need another level call Server.Equip before they open the window.
  EquipmentTest() : BattleGameTest({.Newcomer = {.Level = 9, .Credits = CREDITS, .Gold = GOLD}}) {}

  void OpenEquipment() {
    Launch();
    Tap("Lobby/Equipment");
  }
  static WindowType Shown() { return WindowsManager::Instance()->ActiveWindow()->Type(); }
  // Waits until the last tap has had its whole effect. The steps go from cause to effect: first
  // the requests, then the waiting popup, then the window, and last the weapon in the weapons
  // window. A test that wants to act while an answer is still out must not come through here,
  // since this waits for the answer.
  void Settle() {
    // A tap needs a moment to send its request. Without this pause nothing might be under way yet,
    // and Ajax::Complete would be true too early.
    Player.Wait(0.1f);
    Player.WaitUntil(Ajax::Complete, "all is answered", 120);
    Player.WaitUntilGone("WaitingPopup");
    // An open popup ends this wait as well, for it may be just what the tap was meant to bring,
    // and the test has to deal with it before anything else goes on.
    Player.WaitUntil(
        [] { return PopupManager::Instance()->IsAnyPopupOpen() || !client::Sight::Find("Blocker/Catcher"); },
        "the window has come");
    const auto weapons = WindowsManager::Instance()->GetWindowBase(WindowType::Weapons).As<WeaponsWindow>();
    Player.WaitUntil([weapons] { return !weapons->IsChangingWeapon(); }, "the weapon has come");
  }
  // Hides nothing of Player.Tap but adds the wait. Where a test calls Player.Tap directly, it does
  // so to go on before the answer has come; changing one into the other changes what is tested.
  void Tap(const std::string& what) {
    Player.Tap(what);
    Settle();
  }
  // An item may lie outside the visible part of the shelf, so the list is scrolled to it first.
  // Picking selects the item and shows its details; it is neither bought nor equipped by that.
  void Pick(const std::string& item) {
    Player.ScrollTo("Shelf/" + item);
    Tap("Shelf/" + item);
  }
  void Back() { Tap("MainMenuHead/Back"); }
  // The kind is the end of the popup's name, so "Weapon" taps UpgradePopup_Weapon/Buy. It upgrades
  // whatever is selected in the window at that time.
  void Upgrade(const std::string& kind) {
    Tap("Actions/Upgrade");
    Tap("UpgradePopup_" + kind + "/Buy");
  }
  // What the server has takes the place of all that the client believes.
  void AskTheServer() {
    // The callback is empty because Settle does the waiting. After this, a check of the kit or of
    // the money speaks of the server's data, no longer of what the client assumed after a
    // purchase.
    PlayerReload::Load([](const auto*) {});
    Settle();
  }
  void Look(const std::string& name) { Screenshots("equipment_" + name); }

  // Asks for the selected kit at every call, since buying or tapping another kit changes which one
  // that is. A reference kept over such a change would still mean the former kit.
  static UserKit& Kit() { return *LocalUser::SelectedKit(); }
  template <class Item>
  static std::string NameOf(const std::shared_ptr<Item>& item) {
    // An empty slot becomes the text "none", so that it can be compared like an item and a failure
    // prints something readable instead of reading through a null pointer.
    return item ? item->SystemName() : "none";
  }
  // Reads what the 3D figure wears, which can differ from the kit: a wear that is merely picked is
  // on the figure while the kit still has the old one.
  static std::string OnTheSoldier(JexWearType type) {
    return NameOf((*Viewer3DController::Instance()->Character()->PlayerView())[type]);
  }
};

TEST_F(EquipmentTest, AWeaponIsBoughtFittedUpgradedAndCarriedIntoABattle) {
  OpenEquipment();
  Look("kit");
  Tap("Kit/Main");
  EXPECT_EQ(Player.Read("MainMenuHead/Title"), "MAIN WEAPON");
  EXPECT_EQ(Player.Read("About/Name"), "BADGER");
  EXPECT_EQ(Player.Read("About/Ammo"), "Ammo 30/90");
  EXPECT_FALSE(Player.Sees("About/Comparison"));
  Look("weapon_owned");

  Pick("MG_Otter");
  // The text holds the difference first and then the value. Power 174 with +14 means that the
  // Badger, which is in the kit, has 160; range 44 with -4 means that it has 48.
  EXPECT_EQ(Player.Read("About/Power"), "Power +14 174");
  EXPECT_EQ(Player.Read("About/Range"), "Range -4 44");
  EXPECT_EQ(Player.Read("About/Comparison"), "Compared with Badger");
  EXPECT_FALSE(Player.Sees("Info/Parts"));
  Look("weapon_for_sale");
  Tap("Actions/Buy");
  EXPECT_EQ(LocalUser::VCur(), CREDITS - 1600);
  // Buying also puts the weapon into the kit. The Badger, in use until now, falls back to being
  // merely owned.
  EXPECT_TRUE(Player.Sees("MG_Otter/InUse"));
  EXPECT_TRUE(Player.Sees("MG_Badger/Owned"));

  Tap("Parts/Optic");
  EXPECT_EQ(Player.Read("About/Name"), "NO SIGHT");
  Pick("RedDot");
  Tap("Actions/Buy");
  Look("parts");
  Tap("Tabs/Skin");
  Pick("Moss");
  Tap("Actions/Buy");
  // Dunes is picked but not bought. The check for Moss after the reload, and again in the battle,
  // shows that looking at a skin leaves the bought one on the weapon.
  Pick("Dunes");
  Look("skins");
  Tap("Tabs/Magazine");
  Pick("BigMag");
  Tap("Actions/Buy");
  Back();
  ASSERT_EQ(Shown(), WindowType::Weapons);
  EXPECT_EQ(Player.Read("About/Accuracy"), "Accuracy 64");
  EXPECT_EQ(Player.Read("About/Ammo"), "Ammo 36/144");

  Tap("Actions/Upgrade");
  // The popup shows the values after the upgrade and what they gain: 36/144 with the big magazine
  // becomes 38/154, which is +2 and +10. The magazine has to stay on the weapon for this to come
  // out.
  EXPECT_EQ(Player.Read("Changes/Ammo"), "Ammo 38/154 +2/10");
  Tap("UpgradePopup_Weapon/Buy");
  EXPECT_EQ(Player.Read("About/Name"), "OTTER II");
  EXPECT_TRUE(Player.Sees("MG_Otter_Sup/Selected"));
  EXPECT_TRUE(Player.Sees("Gui/txtMaxRank"));
  EXPECT_EQ(Player.Read("About/Ammo"), "Ammo 38/154");
  Look("weapon_upgraded");
  Tap("MainMenuHead/Home");

  AskTheServer();
  // Fetched after the reload and not before, so that this is the weapon which the server's data
  // put there. Slot 1 is the one that Kit/Main opens.
  const std::shared_ptr<Weapon> weapon = Kit().WeaponSlot()[1];
  EXPECT_EQ(NameOf(weapon), "MG_Otter_Sup");
  EXPECT_EQ(NameOf(weapon->PartSlot()[Part::OPTIC]), "RedDot");
  EXPECT_EQ(NameOf(weapon->PartSlot()[Part::SKIN]), "Moss");
  // Five purchases in all: the weapon for 1600, then the sight, the skin, the magazine and the
  // upgrade. Together they cost 8400, which leaves 81600 of the 90000.
  EXPECT_EQ(LocalUser::VCur(), CREDITS - 1600 - 950 - 1200 - 1850 - 2800);

  CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  const auto carried = Me().WeaponController()->GetWeaponByType(WeaponType::MACHINE_GUN);
  EXPECT_EQ(carried->SystemName(), "MG_Otter_Sup");
  for (const auto& [type, name] : {std::pair(Part::OPTIC, "RedDot"), std::pair(Part::SKIN, "Moss")}) {
    ASSERT_NE(carried->WeaponParts().Find(type), nullptr);
    EXPECT_EQ(carried->WeaponParts().Find(type)->SystemName(), name);
  }
  // The battle has to give out the same numbers that the shop promised, 38 loaded and 154 in
  // reserve, so the magazine and the upgrade both count there.
  EXPECT_EQ(carried->LoadedAmmo(), 38);
  EXPECT_EQ(carried->AmmoReserve(), 154);
  Look("battle");
}

TEST_F(EquipmentTest, WhoLooksThroughTheWeaponsQuicklyLosesNoTap) {
  OpenEquipment();
  Tap("Kit/Main");
  // The first element is written as std::pair to give the list its type; the ones in braces then
  // take it over. Coming back to the Otter at the end makes a tap follow a change that may still
  // be running.
  for (const auto& [weapon, name] : {std::pair("MG_Otter", "OTTER"), {"MG_Badger", "BADGER"}, {"MG_Otter", "OTTER"}}) {
    // Taps without settling, because Settle waits until the weapon has changed. With a fixed 0.4
    // seconds the next tap comes whether or not the change is done, and the name must still follow
    // each tap.
    Player.Tap(std::string("Shelf/") + weapon);
    Player.Wait(0.4f);
    EXPECT_EQ(Player.Read("About/Name"), name);
  }
}

TEST_F(EquipmentTest, EachWeaponTellsHowItCanBeHad) {
  OpenEquipment();
  // One short of the 15 that the window names, set before the weapons are opened. The shelf then
  // has to offer the way to the chests instead of crafting.
  ShopManager::Instance().GetBlueprintByID(3)->SetCurrentCount(14);
  Tap("Kit/Main");
  Pick("MG_Stag");
  // Reading a parent joins the texts of what lies in it. An exact comparison with "Actions"
  // therefore also proves that no other button with a text stands there.
  EXPECT_EQ(Player.Read("Actions"), "Unlocks at level 14");
  EXPECT_EQ(Player.Read("MG_Stag/Locked"), "Level 14");
  Look("weapon_locked");
  Tap("Tabs/Snipers");
  EXPECT_THAT(Player.Read("Actions"), HasSubstr("Blueprints: 14/15 Find in chests"));
  EXPECT_FALSE(Player.Sees("About/Difference")) << "Only weapons of one type are compared";
  Look("weapon_blueprints");
  Tap("Tabs/SMGs");
  Pick("SMG_Mantis");
  Tap("Actions/Buy");
  Tap("PurchaseConfirmationPopup/Cancel");
  // The cancelled purchase must not have cost anything, so the gold is compared before the second
  // try; only that one takes the 50.
  EXPECT_EQ(LocalUser::RCur(), GOLD);
  Tap("Actions/Buy");
  Tap("PurchaseConfirmationPopup/Buy");
  EXPECT_EQ(LocalUser::RCur(), GOLD - 50);
  Back();
  EXPECT_THAT(Player.Read("Kit/Main"), HasSubstr("MANTIS"));
  Tap("Kit/Main");
  EXPECT_EQ(Player.Read("About/Name"), "MANTIS") << "It opens on the weapon of the kit";

  Back();
  Tap("Kit/Third");
  EXPECT_FALSE(Player.Sees("Tabs/Rifles"));
  Pick("KN_Thorn");
  EXPECT_EQ(Player.Read("About"), "THORN Common Power +14 124 Movement speed +2 18");
  Look("knife");
  Back();
  Tap("Kit/Sidearm");
  EXPECT_EQ(Player.Read("About/Name"), "SPARROW");
  Look("sidearm");
}

TEST_F(EquipmentTest, WhatIsNewCraftedOrRentedShowsInItsCell) {
  OpenEquipment();
  ShopManager& shop = ShopManager::Instance();
  const std::shared_ptr<Weapon> rented = ShopManager::Find(shop.Weapons(), 172);
  // The rent of 12 seconds runs from here, and the steps up to the reading of Actions/Rent have to
  // fit into it. The later wait of 14 seconds for the Buy button is longer than the whole rent.
  ShopManager::PrepareItemWithDurationForUsing(rented, 12);
  NewlyAddedItemsManager::OnNewItemAdded(rented);
  NewlyAddedItemsManager::OnNewItemAdded(ShopManager::Find(shop.Grenades(), 2));
  // The window is left and opened again so that its cells are filled after the news came in. The
  // counts are then expected on the slots, on the tab and at last in the cell, until the item is
  // picked.
  Back();
  Tap("Lobby/Equipment");
  EXPECT_EQ(Player.Read("Kit/Main/New"), "1");
  EXPECT_EQ(Player.Read("Kit/Explosive/New"), "1");
  EXPECT_FALSE(Player.Sees("Kit/Tactical/New"));
  Tap("Kit/Main");
  EXPECT_EQ(Player.Read("Tabs/SMGs/New"), "1");
  Look("news_on_tab");
  Tap("Tabs/SMGs");
  EXPECT_TRUE(Player.Sees("SMG_Wasp/New"));
  Look("news_in_cell");
  Pick("SMG_Wasp");
  EXPECT_FALSE(Player.Sees("SMG_Wasp/New"));
  EXPECT_THAT(Player.Read("Actions/Rent"), HasSubstr("sec"));
  EXPECT_EQ(Player.Read("SMG_Wasp/Owned"), "Lent to you");
  Look("rented");
  Player.WaitFor("Actions/Buy", 14);
  EXPECT_TRUE(Player.Sees("SMG_Wasp/Selected"));

  // A skin for all rifles is news only for those that he owns.
  const auto moss = ShopManager::Find(shop.WeaponParts(), 61);
  NewlyAddedItemsManager::OnNewItemAdded(moss);
  Tap("Tabs/Rifles");
  Pick("MG_Otter");
  EXPECT_TRUE(Player.Sees("MG_Badger/New"));
  EXPECT_FALSE(Player.Sees("MG_Pika/New"));
  // Takes the news of the skin away again. The Wasp's own news went when it was picked, so after
  // this the tab of the SMGs must show no count.
  NewlyAddedItemsManager::OnNewItemInspected(moss);

  shop.BuyBlueprints(shop.GetBlueprintByID(3), DurationType::WEEK);
  Tap("Tabs/Snipers");
  EXPECT_FALSE(Player.Sees("Tabs/SMGs/New"));
  Tap("Actions/Craft");
  EXPECT_TRUE(Player.Sees("SR_Osprey/InUse"));
  EXPECT_THAT(Player.Read("Actions/SellBlueprints"), HasSubstr("37"));
  Look("crafted");
  Tap("Actions/SellBlueprints");
  Tap("Side/Sell");
  Back();
  EXPECT_FALSE(Player.Sees("Actions/SellBlueprints"));

  // The rent ends while the kit is looked at.
  ShopManager::PrepareItemWithDurationForUsing(rented, 60);
  Tap("Tabs/SMGs");
  Pick("SMG_Wasp");
  Tap("Actions/Equip");
  Back();
  EXPECT_THAT(Player.Read("Kit/Main"), HasSubstr("WASP"));
  Player.WaitUntil([&rented] { return !rented->IsBuyed(); }, "the rent is over", 70);
  EXPECT_THAT(Player.Read("Kit/Main"), HasSubstr("OSPREY"));
}

TEST_F(EquipmentTest, NoKitLacksAWeaponAfterItsRent) {
  ChangeNewcomer([](server::Player& player) {
    // The end time 1 is long past, while 0 stands for a weapon without an end in the other tests.
    // The player thus logs in with a rent that has already run out.
    player["inventory"]["we"].push_back({{"id", 172}, {"eD", 1}});
    // Each part of "ukit" is an array with one entry per kit. A copy of the first entry under
    // "sid" 2 in each of them gives the player a complete second kit; if one part were left out,
    // that kit would have a gap.
    for (server::Json& part : player["ukit"]) {
      server::Json second = part[0];
      second["sid"] = 2;
      part.push_back(second);
    }
    // Both kits hold the expired weapon in their main slot, so both must be filled with something
    // else at login, the unselected one too.
    for (server::Json& weapons : player["ukit"]["we"]) {
      weapons["s1"] = 172;
    }
  });
  Launch();
  const auto expectFullKits = [] {
    for (const int slot : {1, 2}) {
      EXPECT_TRUE((*LocalUser::KitsCtrl())[slot]->WeaponSlot().AreAllWeaponEquipped()) << slot;
    }
  };
  expectFullKits();

  // The next one ends while he plays, and what it replaced isn't known any more.
  const std::shared_ptr<Weapon> rented = ShopManager::Find(ShopManager::Instance().Weapons(), 172);
  ShopManager::PrepareItemWithDurationForUsing(rented, 5);
  rented->EquipToLocalUser();
  // Forgets which weapon was there before the rented one. The kit can then not simply put it back
  // and has to find another to fill the slot.
  LocalUser::SelectedKit()->WeaponSlot().CleanPrefsData();
  Player.WaitUntil([&rented] { return !rented->IsBuyed(); }, "the rent is over", 10);
  expectFullKits();

  // It stood in the first kit, while he plays with the second.
  LocalUser::KitsCtrl()->SelectKit(2);
  Settle();
  {
    // Changes the server's data directly, so it is held meanwhile. The block ends the hold before
    // the reload is asked for; a server still held would give no answer to that.
    const auto held = Server.Hold();
    (*Server.TheWorld().Find(LocalUser::UserID()))["ukit"]["we"][0]["s1"] = 172;
  }
  AskTheServer();
  expectFullKits();
  Player.Tap("Lobby/Battle");
  Player.Wait(0.5f);
  EXPECT_FALSE(Player.Sees("GameErrorPopup"));
}

TEST_F(EquipmentTest, AfterARentTheKitAtHandGetsBackWhatStoodThere) {
  constexpr int FIRST = 41;
  constexpr int OWN = 42;
  ChangeNewcomer([=](server::Player& player) {
    player["inventory"]["we"].push_back({{"id", OWN}, {"eD", 0}});
    for (server::Json& part : player["ukit"]) {
      server::Json second = part[0];
      second["sid"] = 2;
      part.push_back(second);
    }
    // The second kit starts with weapon 42 and the first keeps 41. With different weapons the test
    // can tell whether a kit got back its own or that of the other.
    player["ukit"]["we"][1]["s1"] = OWN;
  });
  Launch();
  UserKitsController& kits = *LocalUser::KitsCtrl();
  const std::shared_ptr<Weapon> rented = ShopManager::Find(ShopManager::Instance().Weapons(), 172);
  ShopManager::PrepareItemWithDurationForUsing(rented, 5);
  for (const int slot : {1, 2}) {
    // Equipping works on the selected kit, so each is selected before the rented weapon goes in.
    // The second stays selected, and the first has to be restored while it is not at hand.
    kits.SelectKit(slot);
    rented->EquipToLocalUser();
  }
  Player.WaitUntil([&rented] { return !rented->IsBuyed(); }, "the rent is over", 10);
  EXPECT_EQ(kits[2]->WeaponSlot()[1]->ItemID(), OWN);
  EXPECT_EQ(kits[1]->WeaponSlot()[1]->ItemID(), FIRST);
}

TEST_F(EquipmentTest, ABetterWeaponThatIsLentStandsBesideHisOwn) {
  ChangeNewcomer([this](server::Player& player) {
    // Weapon 1041 is MG_Badger_Sup, the next step of the Badger that he owns. The loan ends 100
    // seconds after the server's present time, and the wait for its end allows 110.
    player["inventory"]["we"].push_back({{"id", 1041}, {"eD", Server.TheWorld().Now() + 100}});
  });
  OpenEquipment();
  EXPECT_THAT(Player.Read("Kit/Main"), HasSubstr("BADGER"));
  Tap("Kit/Main");
  EXPECT_TRUE(Player.Sees("MG_Badger/InUse"));
  Look("own_beside_lent");
  Pick("MG_Badger_Sup");
  EXPECT_EQ(Player.Read("MG_Badger_Sup/Owned"), "Lent to you");
  Tap("Actions/Equip");
  EXPECT_TRUE(Player.Sees("MG_Badger_Sup/InUse"));
  EXPECT_TRUE(Player.Sees("MG_Badger_Sup/Selected"));
  EXPECT_TRUE(Player.Sees("MG_Badger/Owned"));
  Look("lent_beside_own");
  Pick("MG_Badger");
  Tap("Actions/Upgrade");
  Look("upgrade_to_lent");
  Tap("UpgradePopup_Weapon/Close");
  // With the loan over, the kit falls back to his own Badger and the cell of the better one leaves
  // the shelf, as he can reach that again by upgrading.
  Player.WaitUntil([] { return NameOf(Kit().WeaponSlot()[1]) == "MG_Badger"; }, "his own is back", 110);
  Settle();
  Look("own_after_lent");
  EXPECT_TRUE(Player.Sees("MG_Badger/InUse"));
  EXPECT_FALSE(Player.Sees("MG_Badger_Sup"));
}

TEST_F(EquipmentTest, WhoBuysTheStepToWhatHeIsLentIsNotSoldTheOldOneAgain) {
  ChangeNewcomer([this](server::Player& player) {
    player["inventory"]["we"].push_back({{"id", 1041}, {"eD", Server.TheWorld().Now() + 1000}});
  });
  OpenEquipment();
  Tap("Kit/Main");
  // The kit holds his own Badger, so the window opens on it and the upgrade starts there. Its
  // result is the very weapon that he has on loan, and from then on the first step must not be
  // offered on the shelf any more.
  Upgrade("Weapon");
  EXPECT_EQ(Player.Read("About/Name"), "BADGER II");
  EXPECT_FALSE(Player.Sees("MG_Badger"));
}

TEST_F(EquipmentTest, WhoIsLentAWeaponCanStillGetTheOthersOfItsChain) {
  ChangeNewcomer([this](server::Player& player) {
    // 1044 is the second step of the Lynx and 101 is the Osprey. Of neither does he own anything,
    // so a loan must not count as owning the first step, nor as having crafted the weapon from its
    // blueprints.
    for (const int lent : {1044, 101}) {
      player["inventory"]["we"].push_back({{"id", lent}, {"eD", Server.TheWorld().Now() + 1000}});
    }
    player["inventory"]["bp"].push_back({{"id", 3}, {"cnt", 5}});
  });
  OpenEquipment();
  Tap("Kit/Main");
  Pick("MG_Lynx");
  EXPECT_FALSE(Player.Sees("MG_Lynx/Owned"));
  Look("first_of_a_lent_one");
  Tap("Actions/Buy");
  EXPECT_TRUE(Player.Sees("MG_Lynx/InUse"));
  EXPECT_EQ(Player.Read("MG_Lynx_Sup/Owned"), "Lent to you");
  AskTheServer();
  EXPECT_EQ(NameOf(Kit().WeaponSlot()[1]), "MG_Lynx");

  Tap("Tabs/Snipers");
  EXPECT_EQ(Player.Read("SR_Osprey/Owned"), "Lent to you");
  EXPECT_FALSE(Player.Sees("Actions/SellBlueprints")) << "He needs them to craft it";
}

TEST_F(EquipmentTest, ALoanThatEndsInABattleLastsForThatLife) {
  ChangeNewcomer([this](server::Player& player) {
    // The 60 seconds have to outlast the launch, the making of the battle and the first spawn, or
    // he would come in with the Badger and the first check would fail.
    player["inventory"]["we"].push_back({{"id", 1041}, {"eD", Server.TheWorld().Now() + 60}});
    player["ukit"]["we"][0]["s1"] = 1041;
  });
  Launch();
  test::Puppet& enemy = CreateBattle(GameModeType::DEATHMATCH);
  Spawn(enemy);
  Spawn();
  EXPECT_EQ(InHand().SystemName(), "MG_Badger_Sup");
  // The kit changes at once when the loan ends, but the weapon in his hands stays. It is the next
  // spawn that takes what the kit holds by then, which is why he has to die in between.
  Player.WaitUntil([] { return NameOf(Kit().WeaponSlot()[1]) == "MG_Badger"; }, "the loan is over", 70);
  EXPECT_EQ(InHand().SystemName(), "MG_Badger_Sup");
  DieBy(enemy);
  Spawn();
  EXPECT_EQ(InHand().SystemName(), "MG_Badger");
}

TEST_F(EquipmentTest, APurchaseThatGoesWrongLeavesWhatTheServerHas) {
  OpenEquipment();
  Allow("");
  Tap("Kit/Main");
  Pick("MG_Pika");
  Server.Break("buy/bweap/", {.What = Fault::Kind::Refuse});
  Player.Tap("Actions/Buy");
  Tap("GameErrorPopup/Ok");
  EXPECT_EQ(LocalUser::VCur(), CREDITS);

  // Tapped twice, while the answer is late.
  Server.Break("buy/bweap/", {.What = Fault::Kind::Delay, .Milliseconds = 500});
  // The first tap doesn't wait, so the second one falls into the 500 milliseconds before the
  // answer. The credits further down include 1500 for the Pika once, which shows that it was not
  // sold twice.
  Player.Tap("Actions/Buy");
  Tap("Actions/Buy");
  EXPECT_TRUE(Player.Sees("MG_Pika/InUse"));
  EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());

  Pick("MG_Otter");
  // The purchase reaches the server and its answers are lost, once more often than ERROR_ATTEMPT,
  // so that repeating does not help. The weapon is paid for and his, yet not in the kit: Equip is
  // offered instead of Buy, and 90000 - 1500 - 1600 credits remain.
  Server.Break("buy/bweap/", {.What = Fault::Kind::Lose, .Times = Ajax::ERROR_ATTEMPT + 1});
  Tap("Actions/Buy");
  PopupManager::Instance()->DestroyAllPopupsInAllLayers();
  EXPECT_TRUE(Player.Sees("Actions/Equip"));
  EXPECT_EQ(Player.Read("About/Name"), "OTTER");
  EXPECT_EQ(LocalUser::VCur(), CREDITS - 1500 - 1600);

  Server.Equip({.Credits = 10});
  // The client must learn of the 10 credits first. Knowing that the price is too high, it leads to
  // the shop instead of buying.
  AskTheServer();
  Pick("MG_Marten");
  Tap("Actions/Buy");
  EXPECT_EQ(Shown(), WindowType::Shop);
}

TEST_F(EquipmentTest, WhatIsBoughtShowsInTheKitHoweverLateTheAnswer) {
  OpenEquipment();
  // Buys with an answer that comes 3 seconds late and leaves the window before that. The delay is
  // set after the item is picked, just ahead of the purchase, and the last two taps don't settle,
  // since that would wait for the answer.
  const auto buy = [this](const char* slot, const char* item, const char* path, const char* wayOut) {
    Tap(slot);
    Pick(item);
    Server.Break(path, {.What = Fault::Kind::Delay, .Milliseconds = 3000});
    if (Player.Sees("Actions/BuyPack")) {
      Tap("Actions/BuyPack");
      Player.Tap("BuyConsumableJexItemPopup/Buy");
    } else {
      Player.Tap("Actions/Buy");
    }
    Player.Tap(wayOut);
  };
  const auto awaitAnswer = [this](const std::function<bool()>& isThere) {
    Player.WaitUntil([] { return Shown() == WindowType::Equipment; }, "the kit is shown");
    // Shows that the answer is really still out when the kit appears. Without this check a fast
    // answer would let the test pass although nothing had to be refreshed in the open window.
    EXPECT_FALSE(isThere());
    Player.WaitUntil(isThere, "he sees what he has bought");
  };
  const auto reads = [this](const char* slot, const char* text) {
    // Copies the two pointers into the returned function, because the parameters are gone once
    // this one has returned. The text is read anew at each call, as the wait needs it.
    return [=, this] { return Player.Read(slot).find(text) != std::string::npos; };
  };
  constexpr const char* BACK = "MainMenuHead/Back";
  buy("Kit/Main", "MG_Otter", "buy/bweap/", BACK);
  awaitAnswer(reads("Kit/Main", "OTTER"));
  buy("Kit/Tactical", "M18", "buy/bgr/", BACK);
  awaitAnswer(reads("Kit/Tactical", "10"));
  // A second pack of the same grenade: the cell reads 10 from the first one, so the wait is for 20
  // and cannot be met by the old count.
  buy("Kit/Tactical", "M18", "buy/bgr/", BACK);
  awaitAnswer(reads("Kit/Tactical", "20"));
  buy("Kit/Booster", "Medkit", "buy/bbo/", BACK);
  awaitAnswer(reads("Kit/Booster", "20"));
  buy("Kit/Mask", "HarbourMask", "buy/bwear/", BACK);
  awaitAnswer([] { return OnTheSoldier(JexWearType::Masks) == "HarbourMask"; });

  buy("Kit/Main", "MG_Pika", "buy/bweap/", "MainMenuHead/Home");
  Player.WaitFor("Lobby/Battle");
  const auto picture = client::Sight::Find("Lobby/Equipment/Weapon")->Get<engine::SpriteWidget>();
  // The lobby still has the Otter from the first purchase when it opens. The picture itself is
  // then asked again and again, so it must change in the lobby that is already open.
  EXPECT_EQ(picture->SpriteName(), "MG_Otter");
  Player.WaitUntil([&picture] { return picture->SpriteName() == "MG_Pika"; }, "the lobby shows it, too");
}

TEST_F(EquipmentTest, ASightThatHeDoesNotWaitForStaysOnTheWeapon) {
  OpenEquipment();
  Tap("Kit/Main");
  Tap("Parts/Optic");
  Pick("RedDot");
  Server.Break("buy/bweapp/", {.What = Fault::Kind::Delay, .Milliseconds = 3000});
  Player.Tap("Actions/Buy");
  Player.Tap("MainMenuHead/Back");
  const std::shared_ptr<Weapon> weapon = Kit().WeaponSlot()[1];
  Player.WaitUntil([&weapon] { return weapon->PartSlot().IsSet(Part::OPTIC); }, "the sight is on it");
  Settle();
  const auto held = Server.Hold();
  // Looks into the server's own data while it is held. The value 1 is the ID of RedDot, so the
  // sight is stored on the weapon there and not merely shown by the client.
  EXPECT_EQ((*Server.TheWorld().Find(LocalUser::UserID())->Owned("we", weapon->ItemID()))["s1"], 1);
}

TEST_F(EquipmentTest, WhatIsAnsweredInTheNextWindowIsWhatThatOneChanges) {
  const auto delay = [this](const char* path) {
    Server.Break(path, {.What = Fault::Kind::Delay, .Milliseconds = 3000});
  };
  // Goes through kit and weapon anew at each call. The test changes both the selected kit and, by
  // the upgrade, the weapon in it, so a pointer taken once would go stale.
  const auto sight = [] { return NameOf(Kit().WeaponSlot()[1]->PartSlot()[Part::OPTIC]); };
  OpenEquipment();
  delay("ukit/bkit/");
  Player.Tap("Kits/Locked");
  Player.Tap("PurchaseConfirmationPopup/Buy");
  // He enters the weapons while the second kit is not yet his. When the answer comes the selected
  // kit changes beneath the open window, and the Otter bought next has to count for the new one.
  Player.Tap("Kit/Main");
  Player.WaitUntil([] { return Kit().Slot() == 2; }, "the second kit is his");
  Settle();
  Pick("MG_Otter");
  Tap("Actions/Buy");
  EXPECT_TRUE(Player.Sees("MG_Otter/InUse"));

  delay("buy/bweapupg/");
  Player.Tap("Actions/Upgrade");
  Player.Tap("UpgradePopup_Weapon/Buy");
  // Opens the parts of a weapon whose upgrade is still unanswered. Once it has become MG_Otter_Sup
  // the window must still be there and work on that weapon, or the sight would go onto the old
  // one.
  Player.Tap("Parts/Optic");
  Player.WaitUntil([] { return NameOf(Kit().WeaponSlot()[1]) == "MG_Otter_Sup"; }, "the weapon is upgraded");
  Settle();
  ASSERT_EQ(Shown(), WindowType::WeaponParts);
  Pick("RedDot");
  delay("buy/bweapp/");
  Player.Tap("Actions/Buy");
  Player.Tap("MainMenuHead/Back");
  Player.WaitUntil([&] { return sight() == "RedDot"; }, "the sight is on it");
  AskTheServer();
  EXPECT_EQ(sight(), "RedDot");
}

TEST_F(EquipmentTest, ALateAnswerLeavesWhatHeHasChosenSince) {
  const auto buyLate = [this](const char* item, const char* path) {
    Pick(item);
    Server.Break(path, {.What = Fault::Kind::Delay, .Milliseconds = 3000});
    Player.Tap("Actions/Buy");
  };
  const auto choose = [this](const char* item) {
    Player.Tap(std::string("Shelf/") + item);
    Player.Tap("Actions/Equip");
    // The purchase must still be unanswered when he equips something else, otherwise there would
    // be no late answer to test. After settling, his own choice has to be both selected and in
    // use, not the item that was bought.
    EXPECT_FALSE(Ajax::Complete());
    Settle();
    EXPECT_TRUE(Player.Sees(std::string(item) + "/Selected"));
    EXPECT_TRUE(Player.Sees(std::string(item) + "/InUse"));
  };
  ChangeNewcomer([](server::Player& player) {
    player["inventory"]["we"].push_back({{"id", 42}, {"eD", 0}});
    player["inventory"]["wep"].push_back({{"id", 2}});
    for (server::Json& part : player["ukit"]) {
      part.push_back(part[0]);
      part[1]["sid"] = 2;
    }
  });
  OpenEquipment();
  Tap("Kit/Main");
  buyLate("MG_Pika", "buy/bweap/");
  choose("MG_Otter");
  Tap("Parts/Optic");
  buyLate("RedDot", "buy/bweapp/");
  choose("HoloSight");
  Back();

  // It goes into the kit for which he bought it.
  buyLate("MG_Marten", "buy/bweap/");
  Player.Tap("MainMenuHead/Back");
  // Waits for the cell and not for the answers, because the next tap has to choose the second kit
  // while the Marten is still being bought.
  Player.WaitUntil([this] { return Player.CanTap("Kit/Main"); }, "the kits are there");
  TapAt(*client::Sight::Matches("Content/KitCell").at(1));
  EXPECT_FALSE(Ajax::Complete());
  Settle();
  EXPECT_EQ(Kit().Slot(), 2);
  AskTheServer();
  // He ends up with the second kit, which must keep its Badger. The Marten belongs in the first,
  // where he was when he bought it, and the reload proves that the server sees it in the same way.
  EXPECT_EQ(NameOf(Kit().WeaponSlot()[1]), "MG_Badger");
  EXPECT_EQ(NameOf((*LocalUser::KitsCtrl())[1]->WeaponSlot()[1]), "MG_Marten");
}

TEST_F(EquipmentTest, APartThatIsBoughtWhileTheWeaponIsUpgradedGoesOnTheBetterOne) {
  OpenEquipment();
  Tap("Kit/Main");
  Tap("Actions/Upgrade");
  Server.Break("buy/bweapupg/", {.What = Fault::Kind::Delay, .Milliseconds = 5000});
  Player.Tap("UpgradePopup_Weapon/Buy");
  Player.Tap("Parts/Optic");
  Player.ScrollTo("Shelf/RedDot");
  // Scrolls and taps by hand instead of calling Pick, which would settle and so wait out the 5
  // seconds of the upgrade. Only the upgrade is delayed; the sight is answered first and goes on
  // the old weapon.
  Player.Tap("Shelf/RedDot");
  Player.Tap("Actions/Buy");
  Player.WaitFor("RedDot/InUse");
  Player.Tap("MainMenuHead/Back");
  // Still the old weapon, so the sight was indeed bought before the upgrade was answered.
  // Afterwards the better one has to carry it over.
  EXPECT_EQ(NameOf(Kit().WeaponSlot()[1]), "MG_Badger");
  Settle();
  AskTheServer();
  EXPECT_EQ(NameOf(Kit().WeaponSlot()[1]), "MG_Badger_Sup");
  EXPECT_EQ(NameOf(Kit().WeaponSlot()[1]->PartSlot()[Part::OPTIC]), "RedDot");
}

TEST_F(EquipmentTest, NothingThatTheShopAnswersCoversAFight) {
  Launch();
  Allow("");
  CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  ShopManager& shop = ShopManager::Instance();
  const int gold = LocalUser::RCur();
  // Waits for the answers without Settle, since no window of the menu is to be looked for in a
  // battle, and then requires that no popup has opened over the fight.
  const auto expectFreeSight = [this](const char* answer) {
    Player.Wait(0.1f);
    Player.WaitUntil(Ajax::Complete, "all is answered", 60);
    EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen()) << answer;
  };
  shop.ChestsManager().OpenFreeGoldChest("5");
  expectFreeSight("free gold");
  EXPECT_GT(LocalUser::RCur(), gold);
  const std::shared_ptr<Weapon> weapon = ShopManager::Find(shop.Weapons(), 42);
  for (const Fault& fault : {Fault{}, Fault{.What = Fault::Kind::Ignore, .Times = Ajax::ERROR_ATTEMPT + 1}}) {
    Server.Break("buy/bweap/", fault);
    shop.BuyWeapon(weapon);
    expectFreeSight("a purchase that failed");
  }
}

TEST_F(EquipmentTest, NoPartGoesOnAWeaponWhoseLoanHasEnded) {
  ChangeNewcomer([this](server::Player& player) {
    player["inventory"]["we"].push_back({{"id", 42}, {"eD", Server.TheWorld().Now() + 30}});
    // Both loans run from the start, not one after the other. The Marten's 60 seconds therefore
    // have to cover the whole turn with the Otter, 30 seconds long, and then its own.
    player["inventory"]["we"].push_back({{"id", 43}, {"eD", Server.TheWorld().Now() + 60}});
    player["inventory"]["wep"].push_back({{"id", 1}});
  });
  OpenEquipment();
  Tap("Kit/Main");
  for (const auto& [weapon, isInBank] : {std::pair("MG_Otter", false), {"MG_Marten", true}}) {
    Pick(weapon);
    Tap("Actions/Equip");
    Tap("Parts/Optic");
    Pick("RedDot");
    Tap("Actions/Equip");
    // In the second turn the loan ends while the bank lies over the parts window. Going back from
    // there must lead to the weapons, for the window beneath it belongs to a weapon that he no
    // longer has.
    if (isInBank) {
      Tap("MainMenuHead/Gold");
    }
    Player.WaitUntil([] { return NameOf(Kit().WeaponSlot()[1]) == "MG_Badger"; }, "the loan is over", 60);
    if (isInBank) {
      Back();
    }
    Settle();
    Screenshot(weapon);
    EXPECT_EQ(Shown(), WindowType::Weapons);
    // RedDot was equipped on a weapon that has gone. It must not count as used by it any more, nor
    // have moved on to the Badger that took its place.
    EXPECT_FALSE(ShopManager::Find(ShopManager::Instance().WeaponParts(), 1)->IsEquippedWithAnyWeapon());
  }
  Back();
  EXPECT_EQ(Shown(), WindowType::Equipment);
}

TEST_F(EquipmentTest, PartsReachTheServerHoweverThePlayerLeaves) {
  OpenEquipment();
  Allow("");
  // A reference to the Badger's own slots, read again after each reload below. This works while
  // the reload fills the same weapon object, and because the weapon isn't upgraded here.
  const WeaponPartSlot& parts = Kit().WeaponSlot()[1]->PartSlot();
  Tap("Kit/Main");
  Tap("Parts/Optic");
  Pick("RedDot");
  Tap("Actions/Buy");
  // Leaves by the button for credits instead of Back. The reload right after it shows whether the
  // sight was sent on this way out, too.
  Tap("MainMenuHead/Credits/Plus");
  AskTheServer();
  EXPECT_EQ(NameOf(parts[Part::OPTIC]), "RedDot");
  Back();
  ASSERT_EQ(Shown(), WindowType::WeaponParts) << "In another window the button only leads back";

  Tap("Shelf/NoPart");
  Tap("Actions/TakeOff");
  EXPECT_TRUE(Player.Sees("NoPart/InUse"));
  // Set just before he leaves, since the change of parts is sent on the way out. The refusal has
  // to undo the removal on the client, so the wait is for the sight to be on again.
  Server.Break("ukit/swep/", {.What = Fault::Kind::Refuse});
  Player.Tap("MainMenuHead/Back");
  Player.WaitUntil([&] { return parts.IsSet(Part::OPTIC); }, "the part is back on");
  PopupManager::Instance()->DestroyAllPopupsInAllLayers();
  Settle();
  ASSERT_EQ(Shown(), WindowType::Weapons);

  // An answer that comes after the wait has ended leads nowhere, and the button still sends.
  Tap("Parts/Optic");
  Tap("Shelf/NoPart");
  Tap("Actions/TakeOff");
  {
    // The held server answers nothing, so Back brings up the waiting popup. One long frame of 19
    // takes the clock close to the end of the wait with the popup still up, and then it must go
    // within 1.5 seconds. The end of the block lets the answer come late.
    const auto silence = Server.Hold();
    Player.Tap("MainMenuHead/Back");
    Player.WaitFor("WaitingPopup");
    engine::Time::Test::RunFrame(19);
    EXPECT_TRUE(Player.Sees("WaitingPopup"));
    Player.WaitUntilGone("WaitingPopup", 1.5f);
  }
  Settle();
  // The late answer must not close the window from which he is no longer trying to leave. That the
  // next Back sends again is seen from the sight, which is on the weapon after the reload.
  ASSERT_EQ(Shown(), WindowType::WeaponParts);
  Pick("RedDot");
  Tap("Actions/Equip");
  Back();
  EXPECT_EQ(Shown(), WindowType::Weapons);
  AskTheServer();
  EXPECT_EQ(NameOf(parts[Part::OPTIC]), "RedDot");
}

// After a lost link he is read anew, wherever he is.
TEST_F(EquipmentTest, WhoIsReadAnewGoesOnWithWhatHeWasDoing) {
  OpenEquipment();
  Tap("Kit/Main");
  Pick("MG_Otter");
  Tap("Actions/Buy");
  // The horizontal position of the content in the list. It is compared before and after the reload
  // with a tolerance of 1, so the list may be filled anew but must not jump back to its start.
  const auto placeOfList = [] { return client::Sight::Find("Weapons/Shelf/List/View")->LocalPosition().x; };
  Player.Drag("Shelf/MG_Otter", {-400, 0});
  Player.Wait(2);
  const float place = placeOfList();
  AskTheServer();
  Player.Wait(1);
  EXPECT_NEAR(placeOfList(), place, 1);

  Tap("Parts/Optic");
  Pick("RedDot");
  Tap("Actions/Buy");
  // He selects the empty entry and is read anew before he acts. The sight stays in use, and
  // Actions/TakeOff can be tapped afterwards only if the selection has outlived the reload.
  Tap("Shelf/NoPart");
  AskTheServer();
  EXPECT_TRUE(Player.Sees("RedDot/InUse"));
  Tap("Actions/TakeOff");
  EXPECT_TRUE(Player.Sees("NoPart/InUse"));
}

TEST_F(EquipmentTest, WhoHasWaitedInVainLeavesTheNextTime) {
  OpenEquipment();
  Allow("TimeoutDisconnect");
  Tap("Kit/Main");
  Tap("Parts/Optic");
  Pick("RedDot");
  Tap("Actions/Buy");
  Tap("Shelf/NoPart");
  Tap("Actions/TakeOff");
  {
    const auto silence = Server.Hold();
    Player.Tap("MainMenuHead/Back");
    Player.WaitFor("WaitingPopup");
    engine::Time::Test::RunFrame(19);
    Player.WaitUntilGone("WaitingPopup", 1.5f);
    ASSERT_EQ(Shown(), WindowType::WeaponParts);
    // The second try, with the server still silent. He has waited the full time once, so now the
    // window closes at once and no waiting popup appears.
    Player.Tap("MainMenuHead/Back");
    Player.Wait(1);
    EXPECT_FALSE(Player.Sees("WaitingPopup"));
    EXPECT_EQ(Shown(), WindowType::Weapons);
  }
  AskTheServer();
  // Leaving without an answer must not lose the change: when the server is free again, the removed
  // sight is off there as well.
  EXPECT_FALSE(Kit().WeaponSlot()[1]->PartSlot().IsSet(Part::OPTIC));
}

TEST_F(EquipmentTest, APartTellsThatItIsOnAnotherWeapon) {
  OpenEquipment();
  Tap("Kit/Main");
  Tap("Parts/Optic");
  Pick("RedDot");
  Tap("Actions/Buy");
  EXPECT_EQ(Player.Read("Actions/InUse"), "Equipped");
  Back();
  Back();
  Tap("Kit/Sidearm");
  Tap("Parts/Optic");
  Pick("RedDot");
  EXPECT_EQ(Player.Read("Actions/InUse"), "On another weapon");
  Look("part_elsewhere");
}

TEST_F(EquipmentTest, WearsAreTriedOnWithoutTouchingTheKit) {
  OpenEquipment();
  Tap("Kit/Mask");
  Pick("StormMask");
  EXPECT_EQ(OnTheSoldier(JexWearType::Masks), "StormMask");
  EXPECT_EQ(NameOf(Kit().View()[JexWearType::Masks]), "none");
  Look("masks");
  Pick("HarbourMask");
  Tap("Actions/Buy");
  // Tried on but not bought. On changing to the uniforms the figure has to go back to the
  // HarbourMask, which he bought and wears.
  Pick("ForesterMask");

  Tap("Tabs/Skins");
  Player.Wait(1);
  EXPECT_TRUE(Player.Sees("RecruitTerror/Selected")) << "The list has scrolled to what is worn";
  EXPECT_EQ(OnTheSoldier(JexWearType::Masks), "HarbourMask");
  Pick("Harbour");
  // Picking a uniform also turns the figure to the side that it belongs to, Swat for this one and
  // Terror for the plain one below. Otherwise he would see it on the wrong soldier.
  EXPECT_EQ(Viewer3DController::Instance()->Character()->CurrentTeam(), BattleTeam::Swat);
  EXPECT_THAT(Player.Read("About"), HasSubstr("Armour 10 Health 2 Seen when you fight for the Defenders."));
  Tap("Actions/Buy");
  Look("uniforms");
  Tap("Shelf/PlainTerror");
  EXPECT_EQ(Viewer3DController::Instance()->Character()->CurrentTeam(), BattleTeam::Terror);
  Tap("Actions/Equip");
  EXPECT_TRUE(Player.Sees("PlainTerror/InUse"));
  EXPECT_TRUE(Player.Sees("Actions/InUse"));
  Look("plain_uniform");

  Tap("Tabs/Armour");
  EXPECT_EQ(Player.Read("MainMenuHead/Title"), "ARMOUR");
  Tap("Actions/Buy");
  Look("armour");
  Upgrade("Wear");
  EXPECT_EQ(Player.Read("About/Name"), "PADDED VEST");
  Back();
  EXPECT_THAT(Player.Read("Kit/Skin"), HasSubstr("Plain clothes"));
  NewlyAddedItemsManager::OnNewItemAdded(ShopManager::Find(ShopManager::Instance().Wears(), 24));
  Tap("Kit/Skin");
  EXPECT_TRUE(Player.Sees("PlainTerror/Selected"));
  EXPECT_EQ(Player.Read("Tabs/Masks/New"), "1");
  Back();
  Tap("Equipment/Terror");
  EXPECT_THAT(Player.Read("Kit/Skin"), HasSubstr("Striped Shirt"));

  AskTheServer();
  EXPECT_EQ(NameOf(Kit().View()[JexWearType::Masks]), "HarbourMask");
  EXPECT_EQ(NameOf(Kit().View()[JexWearType::Shirts]), "Harbour");
  EXPECT_EQ(NameOf(Kit().View()[JexWearType::Pants]), "none");
  EXPECT_EQ(NameOf(Kit().View()[JexWearType::Others]), "LightVest_Sup");
  Look("kit_dressed");
  Back();

  CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  // That of the cap, the shirt and the vest.
  EXPECT_EQ(Me().MaxArmor(), 1 + 10 + 16);
}

TEST_F(EquipmentTest, SuppliesAndKillstreaksGoIntoTheirSlots) {
  OpenEquipment();
  Tap("Kit/Tactical");
  EXPECT_EQ(Player.Read("About/Name"), "FLASH");
  EXPECT_FALSE(Player.Sees("Shelf/M67"));
  Pick("M18");
  EXPECT_TRUE(Player.Sees("Actions/NoneLeft"));
  Look("grenades");
  Tap("Actions/BuyPack");
  Tap("BuyConsumableJexItemPopup/Buy");
  EXPECT_EQ(Player.Read("M18/Count"), "10");
  EXPECT_TRUE(Player.Sees("M18/InUse"));
  EXPECT_EQ(Player.Read("Actions/BuyPack"), "Buy 10 for 30") << "More can be bought";
  Tap("Tabs/Boosters");
  EXPECT_EQ(Player.Read("MainMenuHead/Title"), "BOOSTERS");
  Pick("BigMedkit");
  Tap("Actions/BuyPack");
  Tap("BuyConsumableJexItemPopup/Buy");
  // Picked without being bought or equipped. BigMedkit therefore has to be in the slot after the
  // reload and in the battle.
  Pick("Medkit");
  Look("boosters");
  Back();

  Tap("Kit/SecondKillstreak");
  EXPECT_EQ(Player.Read("MainMenuHead/Title"), "KILLSTREAK 2");
  // The second slot is empty at first, and the window shows the killstreak of the first one with a
  // hint where it stands.
  EXPECT_EQ(Player.Read("Actions"), "Equipped in slot 1");
  Pick("RCBombCar");
  Look("killstreaks");
  Tap("Actions/Buy");
  EXPECT_EQ(Player.Read("RCBombCar/Slot"), "2");
  Tap("Tabs/First");
  Upgrade("Killstreak");
  PopupManager::Instance()->DestroyAllPopupsInAllLayers();
  EXPECT_EQ(Player.Read("About/Name"), "RADAR");
  const std::string left = Player.Read("Actions/Countdown");
  Player.Wait(2);
  // Compares the two countdowns as texts. That gives the right order as long as both have the same
  // number of digits, as in 00:29:58 and 00:29:56.
  EXPECT_LT(Player.Read("Actions/Countdown"), left);
  Look("killstreak_waiting");

  AskTheServer();
  EXPECT_EQ(NameOf(Kit().GrenadeSlot()[GrenadeSlotNumber::Tactical]), "M18");
  EXPECT_EQ(NameOf(Kit().BoosterSlot()[1]), "BigMedkit");
  EXPECT_EQ(NameOf(Kit().KillStreakSlot()[2]), "RCBombCar");
  Tap("MainMenuHead/Home");

  // Holds while between 29 and 30 minutes are left, so the steps since the upgrade was started
  // must not take long. A slow step added before this one could break it.
  EXPECT_THAT(Player.Read("Lobby/KillstreakUpgrade"), testing::StartsWith("Radar 00:29:"));
  Look("lobby");
  Tap("Lobby/KillstreakUpgrade");
  Tap("UpgradePopup_Killstreak/Finish");
  Tap("PurchaseConfirmationPopup/Buy");
  EXPECT_TRUE(Player.Sees("Radar_Sup/InUse"));
  Back();
  EXPECT_FALSE(Player.Sees("Lobby/KillstreakUpgrade"));

  CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  EXPECT_EQ(Me().GrenadesCtrl()->Grenades().at(GrenadeSlotNumber::Tactical)->SystemName(), "M18");
  EXPECT_EQ(Me().BoosterController()->CurrentBooster()->SystemName(), "BigMedkit");
  EXPECT_NE(Me().BattleKillstreakCtrl()->GetKillstreak(KillStreakType::RCBombCar), nullptr);
}

TEST_F(EquipmentTest, TheLobbyRecommendsUpgradingTheArmour) {
  OpenEquipment();
  Tap("Kit/Armour");
  Tap("Actions/Buy");
  Tap("MainMenuHead/Home");
  EXPECT_EQ(Player.Read("Lobby/UpgradeRecommendation"), "Light Vest Can reach rank 2 2");
  Look("recommendation");
  Tap("Lobby/UpgradeRecommendation");
  // Closing the popup without buying must leave the recommendation in the lobby, for it is tapped
  // once more. It goes away when the upgrade has been bought.
  Tap("UpgradePopup_Wear/Close");
  Tap("Lobby/UpgradeRecommendation");
  Tap("UpgradePopup_Wear/Buy");
  EXPECT_EQ(NameOf(Kit().View()[JexWearType::Others]), "LightVest_Sup");
  EXPECT_FALSE(Player.Sees("Lobby/UpgradeRecommendation"));
}

TEST_F(EquipmentTest, AKitIsBoughtOnceHoweverOftenHeAgrees) {
  OpenEquipment();
  for (const int slot : {2, 3}) {
    Server.Break("ukit/bkit/", {.What = Fault::Kind::Delay, .Milliseconds = 3000});
    Player.Tap("Kits/Locked");
    Player.Wait(0.5f);  // the second tap must reach the button before the answer comes
    Player.Tap("PurchaseConfirmationPopup/Buy");
    Player.Tap("Kits/Locked");
    Player.WaitFor("PurchaseConfirmationPopup");
    // Covers both orders. For the second kit the popup is open while the first answer comes, and
    // he agrees after it; for the third he agrees again while the first purchase is still out.
    if (slot == 2) {
      Player.WaitUntil([] { return Kit().Slot() == 2; }, "the first answer");
    }
    Player.Tap("PurchaseConfirmationPopup/Buy");
    Settle();
    // A second sale after the first would have taken him past this kit, and the gold would differ
    // from what the server has saved.
    EXPECT_EQ(Kit().Slot(), slot);
    EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());
    EXPECT_EQ(LocalUser::RCur(), Saved("info")["rcur"]);
  }
}

TEST_F(EquipmentTest, ASecondKitIsBoughtAndUsed) {
  OpenEquipment();
  Player.Tap("Kits/Locked");
  if (Player.Wait(0.5f); Player.Sees("PurchaseConfirmationPopup")) {
    Player.Tap("PurchaseConfirmationPopup/Buy");
  }
  Settle();
  // Everything below needs the second kit, so the test stops here if it was not bought.
  ASSERT_EQ(Kit().Slot(), 2);
  Tap("Kit/Main");
  Pick("MG_Pika");
  Tap("Actions/Buy");
  Back();
  Tap("Kit 1");
  EXPECT_THAT(Player.Read("Kit/Main"), HasSubstr("BADGER"));
  EXPECT_EQ(NameOf(Viewer3DController::Instance()->Character()->WeaponInHands()), "MG_Badger");
  Tap("Kit 2");
  EXPECT_EQ(NameOf(Viewer3DController::Instance()->Character()->WeaponInHands()), "MG_Pika");
  Look("second_kit");

  // The kits have the same killstreak in different slots, and both get the better one.
  Tap("Kit/FirstKillstreak");
  Pick("RCBombCar");
  Tap("Actions/Buy");
  Tap("Tabs/Second");
  Pick("Radar");
  Tap("Actions/Equip");
  Upgrade("Killstreak");
  PopupManager::Instance()->DestroyAllPopupsInAllLayers();
  Tap("Actions/Finish");
  Tap("UpgradePopup_Killstreak/Finish");
  Tap("PurchaseConfirmationPopup/Buy");
  Back();
  EXPECT_EQ(NameOf(Kit().KillStreakSlot()[2]), "Radar_Sup");
  Tap("Kit 1");
  EXPECT_EQ(NameOf(Kit().KillStreakSlot()[1]), "Radar_Sup");
  Back();

  CreateBattle(GameModeType::DEATHMATCH);
  // The battle is entered with the first kit selected. Choosing the other one before the spawn has
  // to be enough to come in with the Pika.
  Player.Tap("Kit 2");
  Spawn();
  EXPECT_EQ(Me().WeaponController()->GetWeaponByType(WeaponType::MACHINE_GUN)->SystemName(), "MG_Pika");
}

TEST_F(EquipmentTest, WhatWasBoughtAndPutOnIsThereWhenTheGameIsStartedAgain) {
  OpenEquipment();
  const auto buy = [this](const std::string& slot, const std::string& item) {
    Tap(slot);
    Pick(item);
    Tap("Actions/Buy");
  };
  buy("Kit/Main", "MG_Otter");
  buy("Parts/Optic", "RedDot");
  Back();
  // Done after the sight was put on, so the other process must find both the upgraded weapon and
  // the sight on it.
  Upgrade("Weapon");
  Back();
  for (const auto& [slot, item] : {std::pair("Kit/Mask", "HarbourMask"), {"Kit/SecondKillstreak", "RCBombCar"}}) {
    buy(slot, item);
    Back();
  }
  Tap("Kit/Tactical");
  Pick("M18");
  Tap("Actions/BuyPack");
  Tap("BuyConsumableJexItemPopup/Buy");
  Back();
  Tap("Kits/Locked");
  Tap("PurchaseConfirmationPopup/Buy");
  buy("Kit/Main", "MG_Pika");
  // Taken after the last purchase and in the form in which money is shown, because the script of
  // the other process looks for exactly this text.
  const std::string credits = Vexil::Utils::GetMoneyFormattedStr(LocalUser::VCur());

  // A new process, which has nothing of this one but its settings.
  engine::Settings::Save();
  // The folder has to exist before the copying. Without it, std::filesystem::copy would make a
  // plain file called other0 out of the first file, and the second copy would fail because that
  // name is taken.
  std::filesystem::create_directory(Folder() + "other0");
  for (const char* file : {"settings.json", "settings.json.key"}) {
    std::filesystem::copy(Folder() + file, Folder() + "other0");
  }
  Allow("");                                        // this one loses its session
  ConnectionManager::GMNetworkManager().Dispose();  // and would end, if it heard of that
  LaunchOther().Do(R"(
    lobby
    see ")" + credits +
                   R"("
    tap Lobby/Equipment
    tap "Kit 2"
    tap Kit/Main
    see MG_Pika/InUse
    wait 1
    tap MainMenuHead/Back
    tap "Kit 1"
    tap Kit/Main
    see MG_Otter_Sup/InUse
    tap Parts/Optic
    see RedDot/InUse
    tap MainMenuHead/Home
    tap Lobby/Equipment
    tap Kit/Mask
    see HarbourMask/InUse
    tap MainMenuHead/Back
    tap Kit/Tactical
    see M18/InUse
    tap MainMenuHead/Back
    tap Kit/SecondKillstreak
    see RCBombCar/InUse)");
}

TEST_F(EquipmentTest, WhatIsNotSoldLeadsToWhereItIsGot) {
  Server.Set("weapons/43/offer=bank");
  Server.Set("weapons/48/offer=chest");
  Server.Set("weapons/101/price=400 fragments");
  Server.Set("wears/42/offer=chest");
  Server.Set("wears/43/offer=bank");
  // At level 9 some of these items could be locked by their level, and the button that leads to
  // them would not be there. The offers are set before the launch as well, so that the client
  // reads them from the start.
  Server.Equip({.Level = 20});
  OpenEquipment();
  struct Case {
    // Tab may be null for a slot whose window already opens on the right shelf. Button is the name
    // of the object, which need not be its text: those that lead to the BlackMarket all read "Find
    // in chests".
    const char *Slot, *Tab, *Item, *Button;
    WindowType Leads;
  };
  for (const Case& c : {Case{"Main", "Rifles", "MG_Aurora", "InChests", WindowType::BlackMarket},
                        {"Main", "Rifles", "MG_Marten", "InBank", WindowType::Shop},
                        {"Main", "Snipers", "SR_Osprey", "FindBlueprints", WindowType::BlackMarket},
                        {"Main", "Snipers", "SR_Osprey", "ForFragments", WindowType::SellBlueprints},
                        {"Sidearm", nullptr, "HG_Nightjar", "InSeason", WindowType::SeasonPass},
                        {"Skin", nullptr, "Storm", "Craft", WindowType::BlackMarket},
                        {"Skin", nullptr, "Harbour", "InChests", WindowType::BlackMarket},
                        {"Skin", nullptr, "Forester", "InBank", WindowType::Shop}}) {
    SCOPED_TRACE(c.Button);
    Tap(Format("Kit/{0}", c.Slot));
    if (c.Tab != nullptr) {
      Tap(Format("Tabs/{0}", c.Tab));
    }
    Pick(c.Item);
    Look(c.Button);
    if (c.Leads == WindowType::BlackMarket) {
      EXPECT_EQ(Player.Read(Format("Actions/{0}", c.Button)), "Find in chests");
    }
    Tap(Format("Actions/{0}", c.Button));
    EXPECT_EQ(Shown(), c.Leads);
    Back();
    // Coming back from the shop or the chests, the item must still be selected. The second Back
    // then returns to the kit, where the next case starts.
    Player.WaitFor(Format("{0}/Selected", c.Item));
    Back();
  }
  Tap("Equipment/ToBattle");
  EXPECT_EQ(Shown(), WindowType::BattleModes);
}

TEST_F(EquipmentTest, ANewcomerGoesFromHisKitStraightIntoABattle) {
  Server.Equip({.Level = 4});
  OpenEquipment();
  // Taps without settling, as this leaves the menu altogether. At level 20 the same button opens
  // the choice of battle modes; at level 4 it must skip that.
  Player.Tap("Equipment/ToBattle");
  Player.WaitUntil([] { return !client::Sight::Find("MainMenuHead"); }, "the menu is left", 60);
}

TEST_F(EquipmentTest, AllThatALevelAnnouncesLiesOnAShelf) {
  Server.Equip({.Level = 20, .Credits = CREDITS});
  OpenEquipment();
  // Holds the items themselves, compared by their address. That works because a cell refers to the
  // same object that the shop lists, so it shows whether this very item lies on a shelf.
  std::set<std::shared_ptr<JexItem>> shelved;
  const std::map<std::string, std::vector<std::string>> slots = {
      {"Main", {"Rifles", "SMGs", "Shotguns", "Snipers", "Heavy"}},
      {"Sidearm", {}},
      {"Third", {}},
      {"Mask", {"Skins", "Armour"}},
      {"Explosive", {"Tactical", "Boosters"}},
      {"FirstKillstreak", {}}};
  // Collects the items of the shelf that is now shown. It is called once on opening the slot and
  // once for each tab, so the tab on which a window opens needs no entry in the map above.
  const auto look = [&shelved] {
    for (const auto& cell :
         WindowsManager::Instance()->ActiveWindow()->Owner().GetAllInDescendants<ShopJexItemViewItem>()) {
      shelved.insert(cell->ItemModel());
    }
  };
  for (const auto& [slot, tabs] : slots) {
    Tap("Kit/" + slot);
    look();
    for (const std::string& tab : tabs) {
      Tap("Tabs/" + tab);
      look();
    }
    Back();
  }
  const auto check = [&shelved](const auto& items) {
    for (const auto& item : items) {
      // Items from level 1 are left out, and so are disabled ones and further steps of an upgrade,
      // which need no cell of their own. For the others, having no cell means that a level would
      // announce something he can't find.
      const bool isAnnounced =
          item->NeedLvl() > 1 && item->State() != ItemStateType::Disable && item->State() != ItemStateType::Upgrade;
      EXPECT_TRUE(!isAnnounced || shelved.contains(item)) << item->SystemName();
    }
  };
  ShopManager& shop = ShopManager::Instance();
  check(shop.Weapons());
  check(shop.Wears());
  check(shop.Grenades());
  check(shop.Boosters());
  check(shop.KillStreaks());

  // The third slot has two types and no tabs.
  Tap("Kit/Third");
  Pick("TH_Boathook");
  Tap("Actions/Buy");
  EXPECT_FALSE(Player.Sees("About/Ammo"));
  Look("two_handed");
  Back();
  Tap("Kit/Third");
  Pick("KN_Fang");
  Tap("Actions/Equip");
  EXPECT_EQ(NameOf(Kit().WeaponSlot()[3]), "KN_Fang");
}

// Taps anything in these windows and their popups, without waiting for fades or answers.
TEST_F(EquipmentTest, AnImpatientPlayerBreaksNothing) {
  OpenEquipment();
  // The fixed seed gives the same sequence of random numbers in each run, which helps to repeat a
  // failure. The order of the draws is part of that, so another call of random changes what is
  // tapped afterwards.
  engine::Random::Generator random(1);
  const std::set<WindowType> windows = {WindowType::Equipment,   WindowType::Weapons,
                                        WindowType::WeaponParts, WindowType::WearsWindow,
                                        WindowType::KillStreaks, WindowType::GrenadesAndBoostersWindow};
  for (int tap = 0; tap < 160; ++tap) {
    const bool hasPopup = PopupManager::Instance()->IsAnyPopupOpen();
    // Goes back when a tap has led out of these windows, and otherwise in one of twenty rounds, so
    // that he doesn't stay in one window for long. In the kit itself he doesn't go back, as that
    // would leave for the lobby.
    if (!hasPopup && (!windows.contains(Shown()) || (Shown() != WindowType::Equipment && random.Range(0, 20) == 0))) {
      Settle();
      PopupManager::Instance()->DestroyAllPopupsInAllLayers();
      Tap("MainMenuHead/Back");
    }
    // With a popup open, the buttons are taken from it alone, since it lies above the window.
    const engine::Object& screen =
        hasPopup ? PopupManager::Instance()->Owner() : WindowsManager::Instance()->ActiveWindow()->Owner();
    std::vector<engine::Ref<engine::Button>> buttons = screen.GetAllInDescendants<engine::Button>();
    // This button would take him out of the equipment towards a battle.
    std::erase_if(buttons, [](const auto& button) { return button->Name() == "ToBattle"; });
    if (!buttons.empty()) {
      const engine::Vec2 pixel =
          *client::Sight::PixelOf(buttons[random.Range(0, static_cast<int>(buttons.size()))]->Owner());
      engine::InputQueue::FingerDown(1, pixel);
      Run();
      engine::InputQueue::FingerUp(1, pixel);
    }
    // Between 1 and 11 frames, the upper bound being left out, as it is for the index above. The
    // next tap may therefore fall into a fade or come before an answer.
    Run(random.Range(1, 12));
  }
  Settle();
  PopupManager::Instance()->DestroyAllPopupsInAllLayers();
  Tap("MainMenuHead/Home");
  EXPECT_EQ(Shown(), WindowType::Lobby);
  const std::string kit = Kit().ToText();
  const int credits = LocalUser::VCur();
  // Makes sure that the random taps bought something. If he had spent nothing, the comparison with
  // the server below would say little.
  EXPECT_LT(credits, CREDITS);
  AskTheServer();
  EXPECT_EQ(Kit().ToText(), kit);
  EXPECT_EQ(LocalUser::VCur(), credits);
}

TEST_F(EquipmentTest, EveryItemHasAPictureAndItsTexts) {
  Launch();
  const auto check = [](const engine::Ref<engine::Texture>& picture, const std::string& name) {
    // ASSERT leaves just this function, so the loop goes on with the next item, and one run names
    // all items that still have the stub picture.
    ASSERT_FALSE(Vexil::Utils::IsStubTexture(picture)) << name;
    const std::vector<std::uint8_t>& bytes = picture->Pixels()->Pixels;
    std::size_t covered = 0;
    // Each pixel has four bytes with alpha as the last, so the search starts at 3. More than a
    // fiftieth of the pixels must be opaque: a picture of 100 by 100 has 40000 bytes and 10000
    // pixels, and needs more than 200.
    for (std::size_t alpha = 3; alpha < bytes.size(); alpha += 4) {
      covered += bytes[alpha] == 255;
    }
    EXPECT_GT(covered, bytes.size() / 4 / 50) << name;
  };
  const auto checkAll = [&check](const auto& items) {
    for (const auto& item : items) {
      check(item->Ico(), item->SystemName());
    }
  };
  ShopManager& shop = ShopManager::Instance();
  checkAll(shop.Weapons());
  checkAll(shop.WeaponParts());
  checkAll(shop.Wears());
  checkAll(shop.Grenades());
  checkAll(shop.Boosters());
  checkAll(shop.KillStreaks());
  const auto hasTerm = [](const std::string& term) { EXPECT_TRUE(engine::Localisation::HasTerm(term)) << term; };
  for (const auto& wear : shop.Wears()) {
    hasTerm(wear->SubTypeDesc());
  }
  for (const auto& killstreak : shop.KillStreaks()) {
    hasTerm(killstreak->SubTypeDesc());
  }
  for (const auto& booster : shop.Boosters()) {
    hasTerm(booster->SubTypeDesc());
    hasTerm(booster->Desc());
  }
  const Weapon& lynx = *ShopManager::Find(shop.Weapons(), 44);
  // The skin with ID 61 has to change the picture of the weapon. Equal pixels would mean that the
  // shop shows every skin alike.
  EXPECT_NE(PictureOf(lynx, *ShopManager::Find(shop.WeaponParts(), 61))->Pixels()->Pixels,
            lynx.Ico()->Pixels()->Pixels);
}

TEST_F(EquipmentTest, WhoHasLookedCloselyAtAnArmourStillReadsAboutTheMasks) {
  using engine::InputQueue;
  OpenEquipment();
  Tap("Kit/Armour");
  // Two fingers start 40 apart and are drawn to 400 apart, which zooms in on the figure. The
  // frames in between let both touches be noticed before they move.
  InputQueue::FingerDown(1, {620, 360});
  InputQueue::FingerDown(2, {660, 360});
  Run(2);
  InputQueue::FingerMoved(1, {440, 360});
  InputQueue::FingerMoved(2, {840, 360});
  Player.WaitUntilGone("About/Name");
  Player.Wait(1);
  InputQueue::FingerUp(1, {440, 360});
  InputQueue::FingerUp(2, {840, 360});
  Player.Wait(1);
  // Lifting the fingers doesn't bring the description back, as the view stays close. Changing to
  // another tab has to, or he would see no text about the masks at all.
  EXPECT_FALSE(Player.Sees("About/Name"));
  Tap("Tabs/Masks");
  EXPECT_TRUE(Player.Sees("About/Name"));
}

}  // namespace
