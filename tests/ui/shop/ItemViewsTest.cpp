/*
 * Loads ready-made shop parts, fills them with offers, prices, durations, characteristics or
 * levels, and compares what they show as plain text. Make clones a part and takes the view from
 * the clone's root, and TextOf joins its shown labels into one string. Each test fills the same
 * view several times, so the order of the cases matters: a later one also proves that nothing
 * stays from the one before.
 */
#include "client/Setup.h"
#include "data/Duration.h"
#include "data/catalogue/Supplies.h"
#include "data/json/Catalogue.h"
#include "engine/assets/Assets.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Slider.h"
#include "tests/support/Support.h"
#include "ui/shop/bank/OfferViews.h"
#include "ui/shop/items/CharacteristicList.h"
#include "ui/shop/items/ItemStateViews.h"
#include "ui/shop/items/LevelStars.h"
#include "ui/shop/prices/OfferBadges.h"
#include "ui/shop/prices/PriceViews.h"

namespace {

using namespace GameUI;
using enum Additional::TextFormat;
using engine::Ref;

// The small views, made of the parts that the windows use.
class ItemViewsTest : public test::EngineTest {
 protected:
  ItemViewsTest() { client::SetUp("content"); }

  template <class View>
  static Ref<View> Make(const std::string& part) {
    return engine::Clone(engine::Assets::Load<engine::Object>(part))->Get<View>();
  }
  // Of all its labels that are shown; "hidden" when it isn't.
  static std::string TextOf(const engine::Component& view) {
    std::string text;
    for (const Ref<engine::Label>& label : view.GetAllInDescendants<engine::Label>()) {
      // An empty label adds no space, so the expected strings have no doubled or trailing ones.
      text += (text.empty() || label->Text().empty() ? "" : " ") + label->PrintedText();
    }
    // Only the view's own switch is looked at, not those of its parents.
    return view.Owner().ActiveSelf() ? text : "hidden";
  }
};

TEST_F(ItemViewsTest, ABadgeShowsNothingOfTheOfferBefore) {
  // Being doubled replaces "HOT" with "x2", a hit and a discount are shown together, and an owned
  // or locked offer hides the badge whatever else is set.
  const struct {
    int Discount;
    bool IsHit, IsOwned, IsLocked, IsDoubled;
    const char* Text;
  } cases[] = {{25, false, false, false, false, "-25%"},    {0, true, false, false, false, "HOT"},
               {10, true, false, false, false, "HOT -10%"}, {0, true, false, false, true, "x2"},
               {0, false, false, true, true, "hidden"},     {0, true, true, false, false, "hidden"},
               {0, false, false, false, false, "hidden"}};
  const auto badge = Make<DiscountOrHitView>("Gui/Parts/OfferBadge");
  for (const auto& offer : cases) {
    badge->Fill(offer.Discount, offer.IsHit, offer.IsOwned, offer.IsLocked, offer.IsDoubled);
    EXPECT_EQ(TextOf(*badge), offer.Text);
  }
}

TEST_F(ItemViewsTest, APackShowsItsOldPriceOnlyBesideTheNewOne) {
  const auto price = Make<BankSetPriceView>("Gui/Parts/PackPrice");
  const auto shown = [&price] {
    std::vector<std::string> views;
    for (const Ref<BigPriceView>& view : price->GetAllInDescendants<BigPriceView>()) {
      // The object's name goes in front, since the old and the new price are views of the same
      // type.
      views.push_back(view->Owner().Name() + " " + TextOf(*view));
    }
    return views;
  };
  // The second argument is the gold; the first, left at zero here, is the money.
  const ShopCost gold(0, 20);
  const ShopCost before(0, 35);
  price->FillAsInGameCurrencyPurchase(&gold, &before);
  EXPECT_THAT(shown(), testing::ElementsAre("OldGold 35", "ForGold 20"));
  // The platform's store sells it, or his level isn't the right one.
  price->FillAsInGameCurrencyPurchase(nullptr, &before);
  // The old price is still passed, but without a new one it must not be left standing alone.
  EXPECT_THAT(shown(), testing::IsEmpty());
}

TEST_F(ItemViewsTest, PricesOfNothingAreHiddenUnlessWanted) {
  const auto price = Make<SmallPriceView>("Gui/Parts/SmallPrice");
  // Taken while it is shown and kept, so that it can still be asked about once it is hidden.
  const auto icon = price->GetInDescendants<engine::SpriteWidget>();
  EXPECT_TRUE(price->Fill(ShopCost(1234567), false, false));
  EXPECT_EQ(TextOf(*price), "1 234 567");
  EXPECT_EQ(icon->SpriteName(), "IconMoney");
  price->Fill(ShopCost(0, 5), true, false);
  EXPECT_EQ(icon->SpriteName(), "IconGemWhiteMood");
  // Fill returns whether there is a price to show. A zero counts only if the last argument is
  // true, and a missing price doesn't count even then.
  EXPECT_FALSE(price->Fill(ShopCost(0), false, false));
  EXPECT_FALSE(price->Fill(std::nullopt, false, true));
  price->FillReal("$0.99");
  EXPECT_EQ(TextOf(*price), "$0.99");
  EXPECT_FALSE(icon->Owner().ActiveSelf());
  // The real price has just hidden the icon, so this fill has to bring it back.
  EXPECT_TRUE(price->Fill(ShopCost(0), false, true));
  EXPECT_TRUE(icon->Owner().ActiveSelf());

  const auto old = Make<SaleOldPriceView>("Gui/Parts/OldPrice");
  old->Fill(ShopCost(12500));
  EXPECT_EQ(TextOf(*old), "12 500");
  old->Fill(ShopCost(0));
  EXPECT_EQ(TextOf(*old), "hidden");
}

// Also behind its button, where it would shine through while both fade.
TEST_F(ItemViewsTest, WhatIsForSaleNamesNoOtherWayToGetIt) {
  const auto view = Make<ItemNotBuyedStateView>("Gui/Windows/Parts/NotBoughtState");
  view->SetState(true);
  // Zero stands between two prices to show that the text changes both ways. Only the first element
  // names std::pair; the braced ones take their type from it.
  for (const auto& [price, text] : {std::pair(1600u, "Buy 1 600"), {0u, "For an achievement"}, {20u, "Buy 20"}}) {
    GameLogic::JSON::JSON_Booster json;
    json.sc = GameLogic::JSON::JSON_ShopCost{.tPv = price};
    view->Fill(std::make_shared<Booster>(json));
    EXPECT_EQ(TextOf(*view), text);
  }
}

TEST_F(ItemViewsTest, AChestTimerCountsHoursBeyondADay) {
  struct Chest : IItemWithDuration {
    // A constant is enough, as the test has a single chest.
    int HashForDurationManager() const override { return 1; }
  };
  const auto chest = std::make_shared<Chest>();
  const auto timer = Make<ChestTimerPanel>("Gui/Parts/ChestTimer");
  timer->Init(chest);
  // 90061 seconds are 25 hours, a minute and a second, and the hours don't wrap at 24. A negative
  // time stays at zero.
  for (const auto& [seconds, text] : {std::pair(90061.0f, "25:01:01"), {59.0f, "00:00:59"}, {-1.0f, "00:00:00"}}) {
    // The timer was given the chest before this, so UpdateTimer has to read the new duration from
    // it.
    chest->SetDuration(Duration(seconds));
    timer->UpdateTimer();
    EXPECT_EQ(TextOf(*timer), text);
  }
}

TEST_F(ItemViewsTest, CharacteristicsHaveTheirUnitsAndSigns) {
  const auto list = Make<CharacteristicList>("Gui/Windows/Parts/Characteristics");
  // The accuracy of zero is left out. With true as the last argument the range gets a plus, and
  // the radar line, having no format, shows its name without the 1.
  EXPECT_TRUE(list->Fill({{"Gui/txtStatDamage", -5, Percent},
                          {"Gui/txtStatAccuracy", 0, Percent},
                          {"Gui/txtStatZoom", 1.5f, MultiplyingFactor},
                          {"Gui/txtStatRange", 4, Meters},
                          {"Gui/txtStatAntiRadar", 1, std::nullopt}},
                         true));
  EXPECT_EQ(TextOf(*list), "Damage -5% Zoom X1.5 Range +4m Hides shots from the radar");
  list->Fill({{"Gui/txtStatArmor", 3}}, false);
  EXPECT_EQ(TextOf(*list), "Armour 3");
  // With its only value zero the list has nothing to show, and Fill says so.
  EXPECT_FALSE(list->Fill({{"Gui/txtStatArmor", 0}}, false));

  const auto bar = Make<ItemCharacteristicSlider>("Gui/Parts/CharacteristicBar");
  bar->Fill(12.3456f, 50);
  EXPECT_EQ(TextOf(*bar), "12.35");
  // 12.3456 of 50 is about 0.247; the text is rounded to two decimals, the slider isn't.
  EXPECT_NEAR(bar->GetInDescendants<engine::Slider>()->Value(), 0.247f, 0.001f);
  // With a maximum of zero there is no share to show, so the bar hides.
  bar->Fill(12, 0);
  EXPECT_EQ(TextOf(*bar), "hidden");
}

TEST_F(ItemViewsTest, TheFirstStarsAreLitAndAWholeChainIsOneStar) {
  const auto stars = Make<LevelStars>("Gui/Parts/LevelStars");
  const auto look = [&stars] {
    std::string text;
    float line = 0;
    for (const Ref<engine::SpriteWidget>& star : stars->GetAllInDescendants<engine::SpriteWidget>()) {
      const float height = star->Owner().LocalPosition().y;
      // A star lower than the one before it starts a new row, marked by a slash. Lit stars are
      // told from unlit ones by their red.
      text += !text.empty() && height < line ? "/" : "";
      line = height;
      text += star->SpriteName() == "IconTopRank" ? "big" : star->Colour().r > 0.9f ? "*" : "-";
    }
    return text;
  };
  stars->FillActiveLevel(2, 5);
  EXPECT_EQ(look(), "**---");
  // All three of three are reached, so one big star replaces the row.
  stars->FillActiveLevel(3, 3);
  EXPECT_EQ(look(), "big");
  // Coming after the big star, this needs the small ones back: seven fit in the first row and the
  // eighth goes below.
  stars->FillActiveLevel(3, 8);
  EXPECT_EQ(look(), "***----/-");
  // Going from eight to two, the six spare stars must disappear.
  stars->FillActiveLevel(1, 2);
  EXPECT_EQ(look(), "*-");
}

}  // namespace
