// Short here. Each of the three seeds plays so many runs:
//   RUNS=34 build/debug/tests --gtest_filter='*ShoppingSpree*/0'

#include "data/json/Bank.h"
#include "economy/BankManager.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopUpgradesManager.h"
#include "profile/DurationManager.h"
#include "profile/WeaponPartSlot.h"
#include "progression/GroupedSeasonPass.h"
#include "progression/SeasonsManager.h"
#include "progression/UserSeason.h"
#include "server/GameLogic.h"
#include "server/Gifts.h"
#include "tests/economy/ShopTest.h"
#include "tests/support/Dice.h"

namespace {

using server::Fault;
using testing::IsEmpty;

// Buys, equips, upgrades, takes rewards and comes back from battles at random, several things at once, while answers
// come late or get lost.
class ShoppingSpreeTest : public test::ShopTest, public testing::WithParamInterface<int>, protected test::Dice {
 protected:
  // The test parameter seeds the dice, so a seed repeats the same draws. What the constructor
  // reads from the catalogue serves all runs; the player is renewed by Begin.
  ShoppingSpreeTest() : Dice(GetParam()) {
    const auto lists = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_ShopBase>(Fetch(WebUrls::BASE_LISTS_URL()));
    Seasons::SeasonsManager::Instance().Init(*lists.sea);
    const server::Catalogue& goods = Server.TheWorld().Goods;
    // The packs go through text and the game's own JSON reader, so the shop gets them in the form
    // it would have from a real answer.
    for (const server::Json& row : goods.List("item packs")) {
      _packs.push_back(
          Bank::BankSetPack::Create(*engine::Json::Read<GameLogic::JSON::JSON_BankItemPackageBase>(row.dump())));
    }
    _premium = std::make_shared<Bank::BankPremium>(
        *engine::Json::Read<GameLogic::JSON::JSON_BankPremium>(goods.Get("premium", "i", 1).dump()));
    _credits = std::make_shared<Bank::BankVCurPack>(
        *engine::Json::Read<GameLogic::JSON::JSON_BankVCurPackageBase>(goods.Get("currency packs", "i", 1).dump()));
    // A copy of the player as loaded by the base class, taken before any run has changed him.
    _newcomer = Me().Parts;
  }

  // A rich player, as at the start of the game.
  void Begin() {
    {
      // Held only within this block, so the server is free again when the client loads below.
      const auto held = Server.Hold();
      // The copy in _newcomer has the session from its own time, so the current one is saved and
      // put back after the reset.
      const server::Json session = Me()["session"];
      Me().Parts = _newcomer;
      Me()["session"] = session;
      // Overwrites just these keys; the rest of the info comes from the newcomer.
      Me()["info"].update({{"lvl", 30}, {"vcur", 500'000}, {"rcur", 50'000}, {"pcur", 500}, {"scur", 500}});
      // Experience is set to the catalogue's figure for level 30, so that it agrees with the level
      // given above.
      Me()["experience"] = Server.TheWorld().Goods.Get("levels", "l", 30)["e"];
      Me()["inventory"]["bp"] = {{{"id", 1}, {"cnt", 200}}, {{"id", 3}, {"cnt", 200}}, {{"id", 5}, {"cnt", 200}}};
    }
    // What the client remembers of the last run goes first, then the shop and the player are
    // loaded afresh. The DurationManager is started last, once the new player is there.
    DurationManager::Instance().Clean();
    LocalUser::Clean();
    FillShop();
    Load();
    DurationManager::Instance().Init();
  }

  // Thrown when an action finds nothing to choose from. Act catches it, so the action is dropped
  // and the step goes on.
  struct NothingThere {};
  template <class List>
  auto AnyOf(const List& list) {
    // The element is returned as a copy, so the list may be a temporary. An empty list must not
    // reach the index, which has to lie below its size.
    return list.empty() ? throw NothingThere() : list[static_cast<std::size_t>(Any(list.size()))];
  }
  // Takes the list by value, because the filter erases from it and the shop's own list must stay
  // whole. Items without a price are left out like the disabled ones.
  template <class Item>
  std::shared_ptr<Item> AnyOnSale(std::vector<std::shared_ptr<Item>> list) {
    std::erase_if(list, [](const auto& item) { return !item->IsEnabled() || !item->ShopCost(); });
    return AnyOf(list);
  }
  const UserKit& AnyKit() {
    std::vector<std::shared_ptr<UserKit>> kits = LocalUser::KitsCtrl()->Kits();
    std::erase_if(kits, [](const auto& kit) { return kit->IsEmpty(); });
    // The local vector dies here, but the controller's list still shares the kit, so the reference
    // lasts as long as the controller keeps it.
    return *AnyOf(kits);
  }
  void BuyKit() {
    UserKitsController& kits = *LocalUser::KitsCtrl();
    // Takes the first empty kit and buys nothing when none is left. The iterator is compared with
    // the end from a second call, so Kits() has to return the same container each time.
    const auto empty = std::ranges::find_if(kits.Kits(), &UserKit::IsEmpty);
    if (empty != kits.Kits().end()) {
      kits.BuyNewSlot((*empty)->Slot(), {});
    }
  }
  // The windows offer the next level of what is owned.
  template <class Item>
  std::shared_ptr<BaseUpgrade> AnyLevel(std::vector<std::shared_ptr<Item>> owned) {
    std::erase_if(owned, [](const auto& item) { return !item->IsBuyed() || !item->CanBeUpgradedToNextLevel(); });
    // With nothing to upgrade the result is null, not NothingThere. The casts in Upgrade keep it
    // null, so the buying methods are also called without an upgrade and have to cope.
    return owned.empty() ? nullptr : AnyOf(owned)->Upgrade();
  }
  void Upgrade() {
    ShopUpgradesManager& upgrades = Shop().UpgradesManager();
    Inventory& mine = Inventory::Instance();
    // Weapons get 60 percent of the calls, wears half of the remaining 40, and killstreaks the
    // last 20. A killstreak upgrade that is still delayed is finished or shortened; only without
    // one is a new one bought.
    if (Chance(0.6)) {
      upgrades.BuyWeaponUpgrade(std::dynamic_pointer_cast<WeaponUpgrade>(AnyLevel(mine.Weapons())));
    } else if (Chance(0.5)) {
      upgrades.BuyWearUpgrade(std::dynamic_pointer_cast<WearUpgrade>(AnyLevel(mine.Wears())));
    } else if (const auto active =
                   std::dynamic_pointer_cast<KillStreakUpgrade>(upgrades.CurrentActiveDelayedUpgrade())) {
      Chance(0.5) ? upgrades.ForceFinishKillstreakUpgrade(active, KillStreakSlot::Slot::First, {})
                  : upgrades.ReduceUpgradeDelayByADS(active, {});
    } else {
      upgrades.BuyKillStreakUpgrade(std::dynamic_pointer_cast<KillStreakUpgrade>(AnyLevel(mine.Killstreaks())),
                                    KillStreakSlot::Slot::First);
    }
  }
  void Craft() {
    std::vector<std::shared_ptr<Blueprint>> blueprints = Inventory::Instance().Blueprint();
    // Erases from a copy of the inventory's list; if all are crafted, AnyOf throws and nothing is
    // sent.
    std::erase_if(blueprints, [](const auto& blueprint) { return blueprint->IsCrafted(); });
    Shop().CraftBlueprint(AnyOf(blueprints));
  }
  void ChangeParts() {
    const std::shared_ptr<::Weapon> weapon = AnyOf(Inventory::Instance().Weapons());
    std::vector<std::shared_ptr<WeaponPart>> parts = Inventory::Instance().WeaponParts();
    // Only parts that suit the chosen weapon remain. If there are none, the weapon keeps its
    // parts, but the window may still be left below.
    std::erase_if(parts, [&](const auto& part) { return !weapon->IsWeaponPartSuitable(part); });
    if (!parts.empty()) {
      Inventory::Instance().SetWeaponPart(weapon, AnyOf(parts));
    }
    // In the other half of the cases the change stays in the slot unsent, so later actions run
    // with parts the server does not know of yet.
    if (Chance(0.5)) {
      weapon->PartSlot().SendChangesToAjax();  // he leaves the window
    }
  }
  // Half the calls buy a chest, a quarter ask for the free gold one and a quarter open a common
  // chest, if the player has one.
  void OpenChest() {
    using enum Chests::ChestType;
    ShopChestsManager& chests = Shop().ChestsManager();
    if (Chance(0.5)) {
      const auto isOnSale = [](const auto& chest) {
        // Compares enumerators, so it relies on the order in which ChestType declares them.
        return Chests::ChestType::COMMON <= chest->Type() && chest->Type() <= LEGENDARY;
      };
      std::vector<std::shared_ptr<ShopChest>> onSale = Shop().Chests();
      std::erase_if(onSale, std::not_fn(isOnSale));
      chests.BuyChest(AnyOf(onSale));
    } else if (Chance(0.5)) {
      chests.OpenFreeGoldChest("5");
    } else if (const auto chest = Inventory::Instance().FindChest(COMMON)) {
      chests.OpenChest(chest, {});
    }
  }
  void TakeRewards() {
    Seasons::SeasonsManager& seasons = Seasons::SeasonsManager::Instance();
    const std::shared_ptr<Seasons::UserSeason> season = AnyOf(LocalUser::Seasons());
    // A failed cast means that the season is no pass but one with daily bonuses.
    if (const auto pass = std::dynamic_pointer_cast<Seasons::UserSeasonPass>(season); pass == nullptr) {
      seasons.TakeDailyBonusStepReward(season, {});
    } else if (LocalUser::CurrentSeasonPass()->Legendary().Pass == nullptr && Chance(0.5)) {
      seasons.ActivateSeasonPass(LocalUser::CurrentSeasonPass()->Legendary().Data, {});
    } else {
      // Asks for the step before the current one: at step 4 it is the reward of step 3. This also
      // happens while the legendary pass is not active.
      seasons.TakeSeasonPassStepReward(pass, pass->StepNum() - 1, {});
    }
  }
  void TakeQuest() {
    Quests::DailyQuestsManager& quests = Quests::DailyQuestsManager::Instance();
    if (const auto quest = quests.GetCurrentQuest()) {
      quests.CompleteAndTakeReward(quest);
    }
  }
  // Changes the server's record directly, so the client learns of the battle only through the save
  // that is sent at the end. That can fall between purchases still under way.
  void ComeBackFromBattle() {
    const auto held = Server.Hold();
    server::World& world = Server.TheWorld();
    Me()["untold"]["gr"]["10"] = 1;
    server::Json& grenades = (*Me().Owned("gr", 10))["cnt"];
    // With no grenade left, 0 - 1 would give -1; the count stays at 0.
    grenades = std::max(grenades.get<int>() - 1, 0);
    server::Credit(world, Me(), {{"experience", 40}, {"vcur", 200}, {"scur", 30}, {"trop", 5}});
    server::SendSave(world, Me());
  }

  // Draws one entry, each equally likely; "upgrade" and "chest" stand in the table twice and so
  // come up twice as often. The lambdas look into the inventory only when run, so they see what
  // earlier actions have changed.
  void Act() {
    Inventory& mine = Inventory::Instance();
    const std::pair<const char*, std::function<void()>> actions[] = {
        {"weapon", [&] { Shop().BuyWeapon(AnyOnSale(Shop().Weapons())); }},
        {"wear", [&] { Shop().BuyWear(AnyOnSale(Shop().Wears())); }},
        {"part", [&] { Shop().BuyWeaponPart(AnyOnSale(Shop().WeaponParts()), AnyOf(mine.Weapons())); }},
        {"killstreak", [&] { Shop().BuyKillStreak(AnyOnSale(Shop().KillStreaks()), KillStreakSlot::Slot::Second); }},
        {"enhancer", [&] { Shop().BuyEnhancer(AnyOnSale(Shop().Enhancers())); }},
        {"grenade", [&] { Shop().BuyGrenade(AnyOnSale(Shop().Grenades()), DurationType::DAY); }},
        {"booster", [&] { Shop().BuyBooster(AnyOnSale(Shop().Boosters()), DurationType::DAY); }},
        {"pack", [&] { Shop().BuyPack(AnyOf(_packs)); }},
        {"premium", [&] { Shop().BuyPremium(_premium); }},
        {"credits", [&] { Shop().BuyShopMoneyItem(_credits); }},
        {"blueprints", [&] { Shop().BuyBlueprints(AnyOf(mine.Blueprint()), DurationType::DAY); }},
        {"craft", [&] { Craft(); }},
        {"sell", [&] { Shop().SellBlueprints(AnyOf(mine.Blueprint()), 5, {}); }},
        {"kit", [&] { BuyKit(); }},
        {"select", [&] { LocalUser::KitsCtrl()->SelectKit(AnyKit().Slot()); }},
        {"equip weapon", [&] { AnyKit().WeaponSlot().Set(AnyOf(mine.Weapons()), true); }},
        {"equip wear", [&] { AnyKit().View().Dress(AnyOf(mine.Wears())); }},
        {"equip grenade", [&] { AnyKit().GrenadeSlot().Set(AnyOf(mine.Grenades()), true); }},
        {"equip booster", [&] { AnyKit().BoosterSlot().Set(AnyOf(mine.Boosters())); }},
        {"card", [&] { LocalUser::SetCardId(AnyOf(mine.Cards())->ItemID()); }},
        {"parts", [&] { ChangeParts(); }},
        {"upgrade", [&] { Upgrade(); }},
        {"upgrade", [&] { Upgrade(); }},
        {"chest", [&] { OpenChest(); }},
        {"chest", [&] { OpenChest(); }},
        {"rewards", [&] { TakeRewards(); }},
        {"quest", [&] { TakeQuest(); }},
        {"battle", [&] { ComeBackFromBattle(); }}};
    const auto& [name, act] = actions[Any(std::size(actions))];
    // Noted before the action runs, so the trace also names one that fails halfway.
    _deeds += std::string(name) + ", ";
    try {
      act();
    } catch (const NothingThere&) {
      _deeds += "not there, ";
    }
    Agree();
  }
  // Called before Act, so that the fault is in place when the requests of that action go out. The
  // number in brackets is the value of the Fault::Kind.
  void Hinder() {
    const Fault::Kind fault = OneOf({Fault::Kind::Lose, Fault::Kind::Ignore, Fault::Kind::Delay});
    _deeds += "(" + std::to_string(static_cast<int>(fault)) + ") ";
    Server.Break("*", {.What = fault, .Milliseconds = 10 + Any(150)});
  }

  // Passing EXPECTs add no part to the result, so a higher count than before means that a check
  // has failed in between.
  static int Failures() { return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count(); }

  // The story of the current step, begun anew at each one and shown with its failures.
  std::string _deeds;

 private:
  std::map<std::string, server::Json> _newcomer;
  std::vector<std::shared_ptr<Bank::BankSetPack>> _packs;
  std::shared_ptr<Bank::BankPremium> _premium;
  std::shared_ptr<Bank::BankVCurPack> _credits;
};
// The end of the range is excluded, so the seeds are 1, 2 and 3, and the test with index 0 plays
// seed 1.
INSTANTIATE_TEST_SUITE_P(Seeds, ShoppingSpreeTest, testing::Range(1, 4));

TEST_P(ShoppingSpreeTest, LeavesThePlayerWithWhatTheServerHas) {
  constexpr int MOST_AT_ONCE = 7;
  constexpr int STEPS = 15;
  const char* wanted = std::getenv("RUNS");
  const int runs = wanted == nullptr ? 1 : std::atoi(wanted);
  int failed = 0;
  for (int run = 0; run < runs; ++run) {
    Begin();
    // Failures are never taken back, so a run is judged by how far the count has risen since its
    // start. The first step that fails ends the run, as later steps would only repeat the
    // difference; the next run starts clean from Begin.
    const int failures = Failures();
    for (int step = 0; step < STEPS && Failures() == failures; ++step) {
      _deeds = "Run " + std::to_string(run) + ", step " + std::to_string(step) + ": ";
      // One to seven actions per step, with 0 to 3 frames between them, so a new request often
      // starts before the last is answered.
      for (int count = 1 + Any(MOST_AT_ONCE); count > 0; --count) {
        if (Chance(0.5)) {
          Hinder();
        }
        Act();
        Run(Any(4));
      }
      // Set after the actions, when the story is complete; it is attached to failures up to the
      // end of this step.
      SCOPED_TRACE(_deeds);
      ExpectAgreement();
      // Parts are compared only in the last step, because that sends all pending changes; done
      // earlier, it would end the unsent state which ChangeParts leaves on purpose.
      if (step == STEPS - 1) {
        ExpectTheSameWeapons();
      }
      // A popup still open would otherwise be found by Agree in the next step and confirmed for
      // the wrong action.
      Popups()->DestroyAllPopupsInAllLayers();
    }
    // Adds 1 for a failed run however many checks failed in it, so the total counts runs.
    failed += Failures() > failures;
  }
  EXPECT_EQ(failed, 0) << "of " << runs << " runs";
}

}  // namespace
