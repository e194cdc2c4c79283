/*
 * Reads the lists the local server offers and holds them against the client's own types, assets
 * and texts. Rows are either turned into client records and items, so that the client's reader and
 * constructors judge them, or compared as raw JSON where one list refers to another. The tests
 * share one read-only catalogue, while the shop and the other lists they fill are global
 * instances. Tests that build items or load assets mostly end by running some frames and looking
 * for reported errors, since a bad row may be reported without failing a check.
 */
#include <fstream>
#include <set>

#include "battle/avatar/appearance/IFirstLookSkinManager.h"
#include "battle/avatar/appearance/PlayerAppearance.h"
#include "data/catalogue/Assemblage.h"
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Map.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/config/BattleRewardsConfig.h"
#include "data/config/Configuration.h"
#include "data/json/BaseLists.h"
#include "data/json/Catalogue.h"
#include "economy/ShopManager.h"
#include "engine/assets/Assets.h"
#include "engine/json/Json.h"
#include "engine/ui/Atlas.h"
#include "progression/AchievementManager.h"
#include "progression/Quest.h"
#include "server/Catalogue.h"
#include "tests/support/Support.h"
#include "ui/framework/windows/UIUtils.h"

namespace {

using namespace GameLogic::JSON;
using testing::IsEmpty;

// What the local server has on offer has to fill the client's catalogue without a complaint.
class CatalogueOfTheServerTest : public test::EngineTest {
 protected:
  // Each row is written out as text and read again by the engine's reader, so it passes through
  // the client's own parsing and not just the server's JSON type.
  template <class Record>
  std::vector<Record> Records(const std::string& list) {
    std::vector<Record> records;
    for (const server::Json& row : _goods.List(list)) {
      records.push_back(*engine::Json::Read<Record>(row.dump()));
    }
    // An empty or misspelt list would let the loops of the callers pass without checking a thing.
    EXPECT_THAT(records, testing::Not(IsEmpty())) << list;
    return records;
  }
  // The item type comes first and the record type second, and both must be named by the caller, as
  // neither can be deduced from the list's name.
  template <class Item, class Record>
  std::vector<std::shared_ptr<Item>> Items(const std::string& list) {
    std::vector<std::shared_ptr<Item>> items;
    for (const Record& record : Records<Record>(list)) {
      items.push_back(std::make_shared<Item>(record));
      // Fails only for an item whose state is Enable and which is still not enabled. Items in
      // other states, such as those found only in chests, may be disabled.
      EXPECT_TRUE(items.back()->IsEnabled() || items.back()->State() != ItemStateType::Enable);
      EXPECT_GT(items.back()->ItemID(), 0) << list;
    }
    return items;
  }
  // Belongs at the end of a test, as it can only find what was reported before it.
  void ExpectNoComplaint() {
    Run(50);  // reports wait for their frames
    EXPECT_THAT(TakeErrors(), IsEmpty());
  }

  // The path is relative, so the tests have to run from the directory that holds content. The same
  // goes for the text tables read further down.
  const server::Catalogue _goods{"content/Server"};
};

TEST_F(CatalogueOfTheServerTest, EveryWearThatShowsHasItsModel) {
  using engine::Assets;
  for (const auto& wear : Items<Wear, JSON_Wear>("wears")) {
    const std::string name = wear->SystemName();
    const JexWearType type = wear->WearType();
    // Wears that replace the skin need a body with bones for others to see and a second asset for
    // the first look. Hats, masks and heads need an accessory instead, and the remaining types are
    // not checked here.
    if (PlayerAppearance::IsJexWearTypeReservedForSkin(type)) {
      const auto skin = Assets::Load<PlayerSkinAsset>("CharacterSkins/" + name);
      EXPECT_TRUE(skin && skin->Skin().lod0 && !skin->Skin().lod0->BoneNames().empty()) << name;
      EXPECT_TRUE(Assets::Load<FirstLookSkinAsset>("CharacterSkins/FirstLook/" + name)) << name;
    } else if (type == JexWearType::Hats || type == JexWearType::Masks || type == JexWearType::Heads) {
      const auto accessory = Assets::Load<BaseAccessoryModel>("Accessories/" + name);
      // The model carries a wear type of its own, which has to agree with the one in the list.
      EXPECT_TRUE(accessory && accessory->WearType() == type) << name;
    }
  }
  ExpectNoComplaint();
}

TEST_F(CatalogueOfTheServerTest, WhatIsHeldHasItsModelsInAllHandsAndInTheShop) {
  // Folder and name are simply joined, so a folder must end with a slash. All folders are tried
  // even after one fails, which shows each gap in a single run.
  const auto expectModels = [](const std::string& name, const std::vector<std::string>& folders) {
    for (const std::string& folder : folders) {
      EXPECT_TRUE(engine::Assets::Load<engine::Object>(folder + name)) << folder + name;
    }
  };
  const auto expectPicture = [](const std::string& name) {
    // A name that is in no atlas still gives a sprite, one with the shape "Plate", so the shape is
    // compared and not the pointer.
    EXPECT_NE(engine::Atlas::Default()->Sprite(name)->Shape, "Plate") << "no atlas has " << name;
  };
  const std::vector<std::string> inHands{"Weapons/Prefabs/", "Weapons/FirstLookPrefabs/"};
  for (const auto& weapon : Items<Weapon, JSON_Weapon>("weapons")) {
    // The model's name can differ from the system name, so it is derived the way the game does it.
    // The menu models below go by the plain system name.
    expectModels(Weapon::GetModelNameBySystemName(weapon->SystemName()), inHands);
    if (weapon->WeaponType() == WeaponType::ONE_HANDED_COLD_ARMS) {
      expectModels(weapon->SystemName(), {"Gui/Prefabs/Menu3DModels/Weapons/"});
    }
  }
  // These are checked as raw rows, because only the type and the system name matter here.
  for (const server::Json& weapon : _goods.List("killstreak weapons")) {
    if (weapon["wt"] != static_cast<int>(WeaponType::TURRET_MACHINE_GUN)) {  // stands by itself
      expectModels(weapon["sname"], inHands);
    }
  }
  for (const auto& grenade : Items<Grenade, JSON_Grenade>("grenades")) {
    expectModels(grenade->SystemName(), {"Grenades/Prefabs/", "Grenades/FirstLookPrefabs/"});
    expectPicture("Btn_" + GameUI::UIUtils::GetGrenadeSystemNameForUI(grenade->SystemName()));
  }
  for (const auto& booster : Items<Booster, JSON_Booster>("boosters")) {
    expectModels(Weapon::GetModelNameBySystemName(booster->SystemName()),
                 {"Boosters/Prefabs/", "Boosters/FirstLookPrefabs/"});
    // The path from the booster is already complete and needs no folder in front.
    expectModels(booster->ResourceMenuModelPath(), {""});
    // The button has two pictures, the plain one and one whose name ends in _red, and both must be
    // in an atlas.
    for (const char* when : {"", "_red"}) {
      expectPicture("Btn_" + Weapon::GetModelNameBySystemName(booster->SystemName()) + when);
    }
  }
  for (const auto& killstreak : Items<KillStreak, JSON_KillStreak>("killstreaks")) {
    expectModels(killstreak->ResourceMenuModelPath(), {""});
  }
  ExpectNoComplaint();
}

TEST_F(CatalogueOfTheServerTest, EveryDeedHasItsPicture) {
  using GameLogic::Reward::RewardType;
  const GameLogic::Config::BattleRewardsConfig rewards;
  for (const server::Json& row : _goods.List("battle rewards")) {
    const auto type = static_cast<RewardType>(row["t"].get<int>());
    // KoefPremium is let through without a picture; any other type in the list must have a sprite
    // name.
    EXPECT_TRUE(type == RewardType::KoefPremium || !rewards.GetSpriteName(type).empty()) << NameOf(type);
  }
}

TEST_F(CatalogueOfTheServerTest, FillsTheShop) {
  ShopManager& shop = ShopManager::Instance();
  // The order counts: weapons and parts go on the shelves before the weapons look for their
  // included parts, and wears follow before blueprints and sets look for what they contain.
  shop.Weapons() = Items<Weapon, JSON_Weapon>("weapons");
  shop.WeaponParts() = Items<WeaponPart, JSON_WeaponPart>("weapon parts");
  for (const auto& part : shop.WeaponParts()) {
    EXPECT_THAT(part->AllowedWeapons(), testing::Not(IsEmpty())) << part->SystemName();
  }
  for (const auto& weapon : shop.Weapons()) {
    weapon->InitIncludedWeaponParts();
    EXPECT_NE(weapon->WeaponType(), WeaponType::NONE);
    EXPECT_GE(weapon->AmmoReserve(), 0) << weapon->SystemName();
  }
  shop.Wears() = Items<Wear, JSON_Wear>("wears");
  for (const JSON_Blueprint& record : Records<JSON_Blueprint>("blueprints")) {
    EXPECT_NE(Blueprint::Create(record)->ContainedItem(), nullptr);
  }
  // The results are dropped on purpose. Building the items runs the checks inside Items, and
  // ExpectNoComplaint catches what the constructors report.
  Items<Enhancer, JSON_Enhancer>("enhancers");
  Items<Grenade, JSON_Grenade>("grenades");
  Items<Booster, JSON_Booster>("boosters");
  Items<KillStreak, JSON_KillStreak>("killstreaks");
  for (const server::Json& row : _goods.List("sets")) {
    const auto set = std::make_shared<Assemblage>(engine::JsonNode::Parse(row.dump()));
    // The set finds its things in the shop, so it can only be asked for its items after this call.
    set->SyncWithShop();
    EXPECT_THAT(set->Items(), testing::Not(IsEmpty()));
  }
  ExpectNoComplaint();
}

// The shelves keep the order of the lists.
TEST_F(CatalogueOfTheServerTest, AnUpgradedThingTakesThePlaceOfThePlainOne) {
  // Each row holds the singular name of the list, the id key of the thing, and the keys in the
  // upgrade step for the thing before and after. "wear" thus leads to the lists "wears" and "wear
  // upgrades". The first row spells out the tuple so that the others can be plain braces.
  for (const auto& [list, id, from, to] : {std::tuple("weapon", "w_id", "w_id", "rw_id"),
                                           {"wear", "w_id", "w_id", "rw_id"},
                                           {"killstreak", "i", "sid", "rid"}}) {
    const std::vector<server::Json> things = _goods.List(Format("{0}s", list));
    for (const server::Json& step : _goods.List(Format("{0} upgrades", list))) {
      const auto isPlain = [&](const server::Json& thing) { return thing.at(id) == step.at(from); };
      const auto plain = std::ranges::find_if(things, isPlain);
      // The upgraded thing is read as the neighbour of the plain one, so there must be a row after
      // it. ASSERT leaves the test here, before plain[1] could reach past the end.
      ASSERT_TRUE(plain != things.end() && plain + 1 != things.end()) << step;
      // For a step from 5 to 6, the row with id 6 has to follow directly after the row with id 5.
      EXPECT_EQ(plain[1].at(id), step.at(to));
      EXPECT_EQ(plain[1].at("ena"), static_cast<int>(ItemStateType::Upgrade))
          << "stands beside the plain one: " << step;
    }
  }
}

TEST_F(CatalogueOfTheServerTest, SellsEveryKindOfGrenadeBoosterAndKillstreak) {
  // Kinds are gathered in a set, so ten grenades of one kind count once. An item counts only if it
  // is enabled and has a price. std::invoke lets the getter be passed as a member function pointer
  // and called through the shared pointer.
  const auto kindsForSale = [](const auto& items, auto kindOf) {
    std::set<int> kinds;
    for (const auto& item : items) {
      if (item->IsEnabled() && item->ShopCost()) {
        kinds.insert(static_cast<int>(std::invoke(kindOf, item)));
      }
    }
    return kinds;
  };
  // The sets are compared as a whole, so a kind that is missing fails, and so does a new one that
  // is not listed here.
  EXPECT_EQ(kindsForSale(Items<Grenade, JSON_Grenade>("grenades"), &Grenade::GrenadeType), std::set({1, 2, 3, 4, 5}));
  EXPECT_EQ(kindsForSale(Items<Booster, JSON_Booster>("boosters"), &Booster::BoosterType), std::set({1, 2}));
  EXPECT_EQ(kindsForSale(Items<KillStreak, JSON_KillStreak>("killstreaks"), &KillStreak::KType),
            std::set({1, 2, 3, 4, 5, 6, 7, 8, 9}));
}

TEST_F(CatalogueOfTheServerTest, FillsTheOtherLists) {
  AchievementManager::Instance().InitBaseList(Records<JSON_AchievementBase>("achievements"));
  CardList::Instance().Init(Records<JSON_Card>("cards"));
  FlagList::Instance().Init(Records<JSON_Flag>("flags"));
  MedalsList::Instance().Init(Records<JSON_Medal>("medals"));
  EXPECT_NE(MedalsList::Instance().GetDefaultMedal(MedalSlotNumber::First), nullptr);
  EXPECT_NE(MedalsList::Instance().GetDefaultMedal(MedalSlotNumber::Second), nullptr);
  // HaveAnySuitableMap looks in this list, so it must be filled first; the same holds for the
  // settings and the clan's cost below.
  MapList::Instance().InitBaseList(Records<JSON_MapBase>("maps"));
  EXPECT_TRUE(MapList::HaveAnySuitableMap(GameModeType::DEATHMATCH));
  Configuration::Update(Records<JSON_FrontConfig>("settings"));
  EXPECT_TRUE(Configuration::ClanCreationCost());
  ExpectNoComplaint();
}

// Who copies a line and forgets its id would replace the other thing.
TEST_F(CatalogueOfTheServerTest, EveryLineHasAnIdOfItsOwn) {
  // Groups the lists by the key that holds their id. A new list has to be entered here to be
  // checked.
  const std::pair<const char*, std::vector<const char*>> lists[] = {
      {"w_id", {"weapons", "wears"}},
      {"e_id", {"enhancers"}},
      {"id", {"weapon parts", "grenades", "boosters", "achievements", "sets"}},
      {"i",
       {"killstreaks", "blueprints", "chests", "quests", "medals", "cards", "flags", "maps", "settings", "item packs",
        "currency packs", "premium", "seasons"}}};
  for (const auto& [key, names] : lists) {
    for (const char* name : names) {
      // Starts anew for each list, so a weapon and a wear may share a number. It holds JSON values
      // because some lists write their ids as strings and others as numbers.
      std::set<server::Json> ids;
      for (const server::Json& row : _goods.List(name)) {
        EXPECT_TRUE(ids.insert(row.at(key)).second) << "[" << name << "] has two with the id " << row.at(key);
      }
    }
  }
}

TEST_F(CatalogueOfTheServerTest, EveryQuestCanBeDone) {
  using namespace Quests;
  // In two's complement -1 has all bits set, so a deed with this mask shares a bit with whatever
  // modes a quest names.
  constexpr int ANY_MODE = -1;
  // What the game counts.
  std::vector<QuestAction> deeds{
      {.QuestType = QuestType::GameMode, .GameModeMask = ANY_MODE, .GameType = QuestGameType::Win, .MaxPlaceInTeam = 1},
      {.QuestType = QuestType::Buy, .ItemType = JexItemType::WEAPON},
      {.QuestType = QuestType::Use, .GameModeMask = ANY_MODE, .ItemType = JexItemType::GRENADE}};
  // A quest that asks for some other game action fails this test until that action is added here.
  for (const auto action : {QuestGameActionType::PickDroppedWeapon, QuestGameActionType::ControllPoint}) {
    deeds.push_back({.QuestType = QuestType::GameAction, .GameModeMask = ANY_MODE, .GameActionType = action});
  }
  for (const auto& weapon : Items<Weapon, JSON_Weapon>("weapons")) {
    // Kill deeds are taken from the weapons in the list, so a quest for a weapon type that no
    // weapon has finds no deed to match.
    deeds.push_back({.QuestType = QuestType::Kill,
                     .GameModeMask = ANY_MODE,
                     .WeaponType = weapon->WeaponType(),
                     .EnemyBodyPart = PlayerHitZone::HEAD});
  }
  for (const JSON_QuestBase& record : Records<JSON_QuestBase>("quests")) {
    const Quest quest(record);
    EXPECT_TRUE(std::ranges::any_of(deeds, [&](const QuestAction& deed) { return quest.Accepts(deed); })) << quest.ID();
  }
}

// A new level announces all that stands on the shelves from there on.
TEST_F(CatalogueOfTheServerTest, WhatIsAnnouncedCanBeHad) {
  using server::Json;
  // The lists number the kinds of things differently, so one shelf carries a code for each of
  // them: a weapon is 1 in the bank's packs and blueprints, but 22 in chests and season steps.
  struct Shelf {
    const char* List;
    const char* Key;
    int Item;  // in the packs of the bank, and among what blueprints make
    int Drop;  // in chests
    int Step;  // among the rewards of a season
  };
  const auto isAny = [this](const char* list, const auto& fits) {
    return std::ranges::any_of(_goods.List(list), fits);
  };
  const auto isSold = [](const Json& chest) { return chest["iS"] == 1; };
  // A chest is earned if an achievement gives a reward of type 3, a chest, whose value r is the
  // type t of this chest.
  const auto isEarned = [&](const Json& chest) {
    constexpr int CHEST = 3;
    return isAny("achievements",
                 [&](const Json& achievement) { return achievement["rT"] == CHEST && achievement["r"] == chest["t"]; });
  };
  // Joins two lists over the pool: first a drop with the shelf's code and the id, then a chest
  // that draws from the same pool and passes isToBeHad. For weapon 102 that is a drop with t 22
  // and i 102, and a chest with that drop's pool.
  const auto isInChest = [&](const Shelf& shelf, int id, const auto& isToBeHad) {
    return isAny("chest pools", [&](const Json& drop) {
      return drop["t"] == shelf.Drop && drop["i"] == id &&
             isAny("chests", [&](const Json& chest) { return chest["pool"] == drop["pool"] && isToBeHad(chest); });
    });
  };
  // The state of an item names the one way to get it, and only that way is searched. A weapon
  // marked OnlyInChest fails even if a season step gives it. A row without "ena" is read as state
  // 1.
  const auto canBeHad = [&](const Shelf& shelf, const Json& item) {
    const int id = item[shelf.Key];
    switch (static_cast<ItemStateType>(item.value("ena", 1))) {
      case ItemStateType::Enable:
        // A price is enough; without one, some blueprint must make this very item.
        return item.contains("sc") || isAny("blueprints", [&](const Json& blueprint) {
                 return blueprint["it"] == shelf.Item && blueprint["iid"] == id;
               });
      case ItemStateType::OnlyInChest:
        return isInChest(shelf, id, isSold);
      case ItemStateType::OnlyInAchievement:
        return isInChest(shelf, id, isEarned);
      case ItemStateType::OnlyInSeason:
        return isAny("season steps", [&](const Json& step) { return step["vT"] == shelf.Step && step["v"] == id; });
      case ItemStateType::OnlyInBank:
        return isAny("item packs", [&](const Json& pack) {
          // The pack keeps its things as JSON text inside a string, so they need a second parse.
          const Json things = Json::parse(pack["il"].get<std::string>());
          return std::ranges::any_of(things,
                                     [&](const Json& thing) { return thing["it"] == shelf.Item && thing["id"] == id; });
        });
      // A state that gets no case of its own passes here unchecked.
      default:
        return true;  // hidden, or made from another
    }
  };
  for (const Shelf& shelf : {Shelf{"weapons", "w_id", 1, 22, 22},
                             {"wears", "w_id", 3, 23, 23},
                             {"grenades", "id", 7, 24, 0},
                             {"boosters", "id", 9, 18, 20},
                             {"killstreaks", "i", 10, 26, 26},
                             {"weapon parts", "id", 8, 12, 12}}) {
    for (const Json& item : _goods.List(shelf.List)) {
      EXPECT_TRUE(canBeHad(shelf, item)) << item;
    }
  }
  // No window sells them: no level announces an enhancer, and a card comes from elsewhere unless a player begins with
  // it.
  for (const Json& enhancer : _goods.List("enhancers")) {
    EXPECT_TRUE(isInChest({"enhancers", "e_id", 2, 10, 0}, enhancer["e_id"], isSold)) << enhancer;
    EXPECT_EQ(enhancer["nlvl"], 1) << enhancer;
  }
  for (const Json& card : _goods.List("cards")) {
    const Json& own = _goods.NewPlayer().at("inventory")["cd"];
    const bool isOwn = std::ranges::any_of(own, [&](const Json& each) { return each["id"] == card["i"]; });
    // State 1 is ruled out first, because canBeHad would accept such a card for having a price,
    // although no window sells it.
    EXPECT_TRUE(isOwn || (card["ena"] != 1 && canBeHad({"cards", "i", 11, 19, 19}, card))) << card;
  }
  // Only what stands in the shop can be crafted, and no screen tells what that costs.
  for (const Json& blueprint : _goods.List("blueprints")) {
    const bool isWeapon = blueprint["it"] == 1;
    // Blueprints make weapons (1) or wears, so whatever is not 1 is looked up among the wears.
    const Json& made = _goods.Get(isWeapon ? "weapons" : "wears", "w_id", blueprint["iid"]);
    EXPECT_EQ(made["ena"], static_cast<int>(ItemStateType::Enable)) << blueprint;
    EXPECT_TRUE(std::ranges::all_of(blueprint["csc"], [](const Json& amount) { return amount == 0; })) << blueprint;
  }
}

TEST_F(CatalogueOfTheServerTest, TextsTellTheFiguresOfTheLists) {
  // Every text of the term has to contain the figure with no digit on either side: 5 is found in
  // "Win 5 battles" but not in "Win 15 battles".
  const auto expectIn = [](const std::string& table, const std::string& term, const std::string& figure) {
    std::ifstream file(Format("content/Localisation/{0}.json", table));
    const server::Json terms = server::Json::parse(file)["terms"];
    // The constant JSON object must not be indexed with a key it lacks. ASSERT returns from the
    // lambda only, so the loops below go on and report the other terms, too.
    ASSERT_TRUE(terms.contains(term)) << table << ".json needs a line for " << term;
    const auto texts = terms[term].get<std::vector<std::string>>();
    EXPECT_THAT(texts, testing::Each(testing::ContainsRegex(Format("(^|[^0-9]){0}([^0-9]|$)", figure)))) << term;
  };
  for (const server::Json& achievement : _goods.List("achievements")) {
    const std::string term = Format("Achivements/ach{0}", achievement["i"].get<std::string>());
    expectIn("Goals", term + "name", "");
    // The colon belongs to the figure sought: a goal of 50 must appear as ": 50", not just
    // somewhere in the sentence.
    expectIn("Goals", term + "desc", Format(": {0}", achievement["v"].get<int>()));
  }
  for (const server::Json& quest : _goods.List("quests")) {
    const int goal = quest["v"];
    const std::string term = Format("DailyContract/DC{0}", quest["i"].get<int>());
    // A goal of 1 need not be written as a number, so only goals from 2 on are looked for in the
    // text.
    expectIn("Goals", term, goal > 1 ? std::to_string(goal) : "");
    expectIn("Goals", term + "_title", "");
  }
  for (const server::Json& booster : _goods.List("boosters")) {
    const std::string term = Format("Boosters/b_{0}_", booster["id"].get<int>());
    expectIn("Equipment", term + "desc", std::to_string(booster["bv"].get<int>()));
    // The list holds a thousand times what the text tells: 30000 must read as 30. The division
    // drops any remainder, so 1500 would be looked for as 1.
    expectIn("Equipment", term + "usageLimit", std::to_string(booster["bc"].get<int>() / 1000));
  }
}

}  // namespace
