/*
 * Feeds the shop manager answers in the form of the server's catalogue and checks three things:
 * what a good answer fills in, how a broken one is refused, and which prices the player's balances
 * can meet. The first test takes its answer from the test server and compares list sizes with the
 * catalogue there, while the refusals use short handwritten JSON. Reported errors pile up until
 * TakeErrors fetches and clears them, so each test empties that list before the step whose
 * messages it compares.
 */
#include "data/json/BaseLists.h"
#include "economy/ShopCostHelper.h"
#include "engine/core/Error.h"
#include "engine/text/Texts.h"
#include "tests/economy/ShopTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ShopManagerTest : public test::ShopTest {
 protected:
  std::string Answer() { return Fetch(WebUrls::SHOP_ITEMS_URL()); }
};

TEST_F(ShopManagerTest, LoadsTheServersCatalogue) {
  const std::string answer = Answer();
  std::vector<float> progress;
  int loads = 0;
  // Both handlers capture progress and loads by reference, so neither may be called after this
  // test body has ended.
  const engine::EventTarget ear;
  Shop().OnProgressChanged.Add(&ear, "test", [&](float percent) { progress.push_back(percent); });
  Shop().LoadComplete.Add(&ear, "test", [&] { ++loads; });
  TakeErrors();
  // The second round proves that Init replaces the lists: if it appended, every size below would
  // be twice the catalogue's.
  for (int i = 1; i <= 2; ++i) {
    Shop().Init(answer);
    EXPECT_EQ(loads, i);
    // The exchange leaves an empty vector behind, so the second round is not compared with the
    // percentages of the first. The sequence goes from 30 straight to 50.
    EXPECT_THAT(std::exchange(progress, {}), ElementsAre(10, 20, 30, 50, 60, 70, 80, 90, 100));
    const server::Catalogue& goods = Server.TheWorld().Goods;
    EXPECT_EQ(Shop().Weapons().size(), goods.List("weapons").size());
    EXPECT_EQ(Shop().WeaponParts().size(), goods.List("weapon parts").size());
    EXPECT_EQ(Shop().Wears().size(), goods.List("wears").size());
    EXPECT_EQ(Shop().Enhancers().size(), goods.List("enhancers").size());
    EXPECT_EQ(Shop().Blueprint().size(), goods.List("blueprints").size());
    EXPECT_EQ(Shop().Chests().size(), goods.List("chests").size());
    EXPECT_EQ(Shop().KillStreaks().size(), goods.List("killstreaks").size());
  }
  // The errors are read only after these frames, so that one reported later than Init itself would
  // count as well.
  Run(10);
  EXPECT_THAT(TakeErrors(), IsEmpty());

  EXPECT_EQ(Shop().WpnSlotToTypeBindDict().at(WeaponType::HAND_GUN), 2);
  EXPECT_GT(Shop().MaxItemsCharacteristics().MaxWeaponPowerPoints(), 0);
  const auto* hats = Shop().GetWearsListByType(JexWearType::Hats);
  // A type without a list gives null, so the test stops here rather than dereference it below.
  ASSERT_NE(hats, nullptr);
  EXPECT_THAT(*hats, testing::Contains(Wear(11)));
  EXPECT_THAT(*hats, testing::Not(testing::Contains(Wear(31))));
  EXPECT_EQ(Shop().GetWearsListByType(JexWearType::None), nullptr);
  EXPECT_EQ(ShopManagerUtils::GetGrenadeSystemName(3), "M84");
  EXPECT_EQ(ShopManagerUtils::GetGrenadeSystemName(99), "");
  EXPECT_EQ(ShopManager::GetItemByID(Shop().Weapons(), 999), nullptr);
  // Only the three failed lookups report, in the order they were made: type None, grenade 99, item
  // 999. The lookups that succeeded must add nothing.
  EXPECT_THAT(TakeErrors(),
              ElementsAre("List with type None does not exist",
                          "[ShopManagerUtils.GetGrenadeSystemName] Can't find grenade with id '99' in shop!",
                          "[ShopManager.GetItemByID<Weapon>(...)] Cant find item with ID 999"));

  Weapon(42)->SetEnabled(false);
  const auto onOffer = ShopManager::SortAndRemoveDisabledItems(Shop().Weapons());
  EXPECT_THAT(onOffer, testing::Not(testing::Contains(Weapon(42))));
  // Weapons with equal Order may stand either way round, as is_sorted accepts ties.
  EXPECT_TRUE(std::ranges::is_sorted(onOffer, {}, [](const auto& weapon) { return weapon->Order(); }));
}

TEST_F(ShopManagerTest, AnAnswerWithoutItsListsFails) {
  // Left without its closing brace on purpose: the rows below append further keys and close the
  // object themselves.
  const std::string head = R"({"result":true,"weap":{"items":[{"w_id":1}]},"wear":{"items":[{"w_id":1}]},)"
                           R"("enh":{"items":[{"e_id":1}]})";
  // Each row gets one check further than the one before, which pins the order of the checks. The
  // row with one weapon and an empty "wear", for example, passes the weapons and stops at the
  // wears.
  const std::pair<std::string, std::string> bad[] = {
      {"", "OnLoadItems result is null"},
      {R"({"result":false})", "OnLoadItems result is false"},
      {R"({"result":true})", "OnLoadItems Weapon has empty"},
      {R"({"result":true,"weap":{"items":[]}})", "OnLoadingWeapons items is null or empty"},
      {R"({"result":true,"weap":{"items":[{"w_id":1}]},"wear":{}})", "OnLoadingWears items is null or empty"},
      {head + "}", "OnLoadItems Blueprints has empty"},
      {head + R"(,"bp":{},"ch":{}})", "OnLoadItems Grenades has empty"},
      {head + R"(,"bp":{},"ch":{},"gr":{}})", "OnLoadItems Upgrades has empty"},
  };
  for (const auto& [answer, message] : bad) {
    try {
      Shop().Init(answer);
      // Reached only when Init accepts the answer; without it a missing exception would go
      // unnoticed.
      ADD_FAILURE() << message;
    } catch (const engine::InvalidOperation& error) {
      EXPECT_EQ(error.Message(), "[ShopManager] " + message);
    }
  }
  // Text that cannot be parsed gives another exception type than the empty answer in the first
  // row.
  EXPECT_THROW(Shop().Init("no JSON"), engine::ParseError);
  TakeErrors();
  // Boosters and killstreaks may be absent: Init returns normally and merely reports them, weapons
  // first having been cleared of earlier errors by TakeErrors.
  Shop().Init(head + R"(,"bp":{},"ch":{},"gr":{},"upg":{}})");
  EXPECT_THAT(TakeErrors(), ElementsAre("[ShopManager] OnLoadItems Boosters is empty",
                                        "[ShopManager] OnLoadItems Killstrikes is empty"));
}

TEST_F(ShopManagerTest, OneCurrencyDecidesWhetherAPriceCanBePaid) {
  using enum ShopCostHelper::NotEnoughMoneyBehaviourType;
  LocalUser::SetVCur(100);
  LocalUser::SetRCur(10);
  LocalUser::SetPVPCur(0);
  LocalUser::SetSeasonPoints(5);
  LocalUser::SetBCur(3);
  // The first currency that has a price decides and the rest are ignored: with 100 held,
  // ShopCost(100, 999) can be paid although 999 is far above the 10 held. Season points come
  // before PVP currency, so (0, 0, 9, 5) passes with 5 points and no PVP currency. Three billion
  // does not fit a signed 32-bit integer; wrapped to a negative number it would look affordable.
  const std::pair<ShopCost, bool> prices[] = {
      {ShopCost(100), true},           {ShopCost(101), false},           {ShopCost(100, 999), true},
      {ShopCost(0, 10), true},         {ShopCost(0, 11, 0, 1), false},   {ShopCost(0, 0, 1), false},
      {ShopCost(0, 0, 9, 5), true},    {ShopCost(0, 0, 0, 0, 4), false}, {ShopCost(0), true},
      {ShopCost(3'000'000'000), false}};
  for (const auto& [price, canPay] : prices) {
    EXPECT_EQ(ShopCostHelper::CanBuyCheck(price, None), canPay) << price.ToText();
  }
  // Compared as unsigned, a balance of -1 would turn into a huge number and seem to cover the
  // price of 1.
  LocalUser::SetVCur(-1);
  EXPECT_FALSE(ShopCostHelper::CanBuyCheck(ShopCost(1), None));
  // With None, all the refusals above must have stayed silent; the next call differs in its
  // behaviour argument and has to open a popup.
  EXPECT_FALSE(Popups()->IsAnyPopupOpen());
  EXPECT_FALSE(ShopCostHelper::CanBuyCheck(ShopCost(0, 0, 1), ShowAppropriateShopTab));
  EXPECT_TRUE(Popups()->IsAnyPopupOpen());

  EXPECT_EQ(ShopCostHelper::GetCurrencyRarity(ShopCost::Currency::RCur), ItemRarityType::Legendary);
  const ShopCost& grenades = *Grenade(10)->ShopCost();
  EXPECT_EQ(ShopCostHelper::GetShopPriceByDurationType(grenades, DurationType::WEEK, true), 110u);
  // A duration that has no price gives 0 rather than an error.
  EXPECT_EQ(ShopCostHelper::GetShopPriceByDurationType(grenades, DurationType::NONE, true), 0u);
}

}  // namespace
