#include "boot/WebUrls.h"
#include "data/json/Bank.h"
#include "economy/BankManager.h"
#include "engine/text/Format.h"
#include "profile/DurationManager.h"
#include "profile/WeaponPartSlot.h"
#include "tests/economy/ShopTest.h"
#include "ui/framework/popups/GameErrorPopup.h"

namespace {

using namespace GameLogic::JSON;
using server::Fault;

// Notes how purchases end: the kind and whether it succeeded.
class Ear : public engine::EventTarget {
 public:
  Ear() {
    ShopManager& shop = ShopManager::Instance();
    Listen(shop.OnBuyWeaponRequestDone, "weapon");
    Listen(shop.OnBuyWearRequestDone, "wear");
    Listen(shop.OnBuyWeaponPartRequestDone, "part");
    Listen(shop.OnBuyKillStreakRequestDone, "killstreak");
    Listen(shop.OnBuyEnhancerRequestDone, "enhancer");
    Listen(shop.OnBuyGrenadeRequestDone, "grenade");
    Listen(shop.OnBuyBoosterRequestDone, "booster");
    Listen(shop.OnBlueprintsPurchaseRequestDone, "blueprints");
    Listen(shop.OnBuyPackRequestDone, "pack");
    Listen(shop.OnBuyPremiumRequestDone, "premium");
    shop.OnBuyMoneyItemRequestDone.Add(this, "money", [this](const ShopCost&, bool isDone) { Note("money", isDone); });
    shop.OnBlueprintCraftRequestDone.Add(this, "craft", [this](const auto&) { Note("craft", true); });
    shop.OnSellBlueprintsRequestDone.Add(this, "sell", [this](const auto&, int, bool done) { Note("sell", done); });
  }
  std::vector<std::string> Take() { return std::exchange(_heard, {}); }

 private:
  template <class Item>
  void Listen(engine::Event<const std::shared_ptr<Item>&, bool>& event, const std::string& kind) {
    event.Add(this, kind, [this, kind](const std::shared_ptr<Item>&, bool isDone) { Note(kind, isDone); });
  }
  void Note(const std::string& kind, bool isDone) { _heard.push_back(kind + (isDone ? "" : " refused")); }

  std::vector<std::string> _heard;
};

// One of each kind that the player can buy.
struct Kind {
  std::string Name;
  std::string Path;
  // What the game-logic server hears of, with the changes that follow by themselves.
  std::vector<int> Changes;
  std::function<void()> Buy;
  std::string Event;

  friend void PrintTo(const Kind& kind, std::ostream* out) { *out << kind.Name; }
};

template <class T>
std::shared_ptr<T> Find(const std::vector<std::shared_ptr<T>>& list, int id) {
  return ShopManager::Find(list, id);
}
std::shared_ptr<Blueprint> FindBlueprint(int id) {
  return ShopManager::Instance().GetBlueprintByID(id);
}
template <class Record>
Record Offer(const std::string& list, int id) {
  static const server::Catalogue GOODS("content/Server");
  return *engine::Json::Read<Record>(GOODS.Find(list, "i", id)->dump());
}

const std::vector<Kind>& Kinds() {
  static ShopManager& shop = ShopManager::Instance();
  using namespace server;
  static const std::vector<Kind> KINDS = {
      {"Weapon", "buy/bweap/", {BUY_WEAPON, SET_WEAPON}, [] { shop.BuyWeapon(Find(shop.Weapons(), 42)); }, "weapon"},
      {"WeaponForGold",
       "buy/bweap/",
       {BUY_WEAPON, SET_WEAPON},
       [] { shop.BuyWeapon(Find(shop.Weapons(), 45)); },
       "weapon"},
      {"Wear", "buy/bwear/", {BUY_WEAR, SET_WEAR}, [] { shop.BuyWear(Find(shop.Wears(), 12)); }, "wear"},
      {"WeaponPart",
       "buy/bweapp/",
       {BUY_WEAPON_PART},
       [] { shop.BuyWeaponPart(Find(shop.WeaponParts(), 1), Find(shop.Weapons(), 41)); },
       "part"},
      {"KillStreak",
       "buy/bks/",
       {BUY_KILLSTREAK, SET_KILLSTREAK},
       [] { shop.BuyKillStreak(Find(shop.KillStreaks(), 2), KillStreakSlot::Slot::Second); },
       "killstreak"},
      {"Enhancer", "buy/benh/", {}, [] { shop.BuyEnhancer(Find(shop.Enhancers(), 1)); }, "enhancer"},
      {"Grenade",
       "buy/bgr/",
       {BUY_GRENADE, SET_GRENADE},
       [] { shop.BuyGrenade(Find(shop.Grenades(), 2), DurationType::WEEK); },
       "grenade"},
      {"Booster",
       "buy/bbo/",
       {BUY_BOOSTER, SET_BOOSTER},
       [] { shop.BuyBooster(Find(shop.Boosters(), 2), DurationType::DAY); },
       "booster"},
      {"Crafting", "buy/cbp/", {CRAFT_BLUEPRINT, SET_WEAPON}, [] { shop.CraftBlueprint(FindBlueprint(3)); }, "craft"},
      {"Selling", "pl/sebp/", {}, [] { shop.SellBlueprints(FindBlueprint(3), 20, nullptr); }, "sell"},
      {"Blueprints", "buy/bbp/", {}, [] { shop.BuyBlueprints(FindBlueprint(5), DurationType::WEEK); }, "blueprints"},
      {"SetPack",
       "buy/bpack/",
       {BUY_PACK, SET_WEAPON, SET_WEAR, SET_WEAPON_PART},
       [] {
         static const auto PACK = Bank::BankSetPack::Create(Offer<JSON_BankItemPackageBase>("item packs", 2));
         shop.BuyPack(PACK);
       },
       "pack"},
      {"Premium",
       "buy/bprem/",
       {},
       [] {
         static const auto OFFER = std::make_shared<Bank::BankPremium>(Offer<JSON_BankPremium>("premium", 1));
         shop.BuyPremium(OFFER);
       },
       "premium"},
      {"Credits",
       "buy/bmon/",
       {},
       [] {
         static const auto PACK =
             std::make_shared<Bank::BankVCurPack>(Offer<JSON_BankVCurPackageBase>("currency packs", 1));
         shop.BuyShopMoneyItem(PACK);
       },
       "money"},
  };
  return KINDS;
}

class PurchasesTest : public test::ShopTest {
 protected:
  PurchasesTest() {
    {
      const auto held = Server.Hold();
      Me()["info"]["vcur"] = 50'000;
      Me()["info"]["rcur"] = 5'000;
      Me()["inventory"]["bp"] = {{{"id", 3}, {"cnt", 20}}};
    }
    Load();
  }

  Ear _ear;
};

class EachPurchaseTest : public PurchasesTest, public testing::WithParamInterface<Kind> {
 protected:
  void Buy() {
    GetParam().Buy();
    Agree();
  }
  void ExpectOnePurchase() {
    ExpectAgreement();
    EXPECT_THAT(_ear.Take(), testing::Contains(GetParam().Event).Times(1));
    EXPECT_THAT(Taken(GetParam().Changes.size()), testing::UnorderedElementsAreArray(GetParam().Changes));
    EXPECT_FALSE(Popups()->IsAnyPopupOpen());
  }
};
INSTANTIATE_TEST_SUITE_P(Kinds, EachPurchaseTest, testing::ValuesIn(Kinds()),
                         [](const auto& info) { return info.param.Name; });

TEST_P(EachPurchaseTest, ChangesNothingBeforeTheServerAgrees) {
  Server.Break(GetParam().Path, {.Code = 101});
  Buy();
  ExpectAgreement();
  EXPECT_EQ(Requests(GetParam().Path).size(), 1u);
  EXPECT_THAT(_ear.Take(), testing::Each(GetParam().Event + " refused"));
  Popups()->DestroyAllPopupsInAllLayers();

  // Clicked twice while the answer is on its way.
  Server.Break(GetParam().Path, {.What = Fault::Kind::Delay, .Milliseconds = 100});
  Buy();
  Buy();
  ExpectOnePurchase();
}

TEST_P(EachPurchaseTest, SurvivesALostAnswer) {
  Server.Break(GetParam().Path, {.What = Fault::Kind::Lose});
  Buy();
  ExpectOnePurchase();
  EXPECT_EQ(Requests(GetParam().Path).size(), 2u);
}

}  // namespace
