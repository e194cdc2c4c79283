/*
 * Compares helpers for texts and colours with fixed values, and then checks two components that
 * deal with locked parts of the interface. The helpers are called directly, while the components
 * are cloned from templates and so need the engine fixture.
 */
#include "ui/framework/windows/UIUtils.h"

#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "tests/support/Support.h"
#include "tests/support/Templates.h"
#include "ui/framework/windows/ButtonWithLimitedAccess.h"
#include "ui/framework/windows/UIHover.h"

namespace GameUI {

namespace {

TEST(UIUtilsTest, Texts) {
  // Both edges are covered: 1 and 10 turn into Roman numerals, 0 and 11 stay digits.
  for (const auto& [number, text] : {std::pair(1, "I"), std::pair(4, "IV"), std::pair(10, "X"), std::pair(0, "0"),
                                     std::pair(11, "11"), std::pair(-3, "-3")}) {
    EXPECT_EQ(UIUtils::ToRoman(number), text);
  }
  // Only numbers above zero gain a sign, as a negative one brings its own.
  for (const auto& [number, text] :
       {std::pair(3.0f, "+3"), std::pair(0.0f, "0"), std::pair(-1.0f, "-1"), std::pair(0.5f, "+0.5")}) {
    EXPECT_EQ(UIUtils::AddSign(number), text);
  }
  EXPECT_EQ(UIUtils::GetLocalizationTerm(ItemRarityType::Rare), "Gui/txtSubTypeRarity_Rare");
  // A rarity cast from a plain number ends up in the name as that number.
  EXPECT_EQ(UIUtils::GetRarityIconSpriteName(static_cast<ItemRarityType>(9)), "BgWeaponFlag9");
}

TEST(UIUtilsTest, Colours) {
  // The highest byte is red and the lowest is alpha, here 80.
  EXPECT_EQ(UIUtils::ParseColorFromHEX(0xFF000080).HexRgba(), "FF000080");
  EXPECT_EQ(UIUtils::GetColorByRarityType(ItemRarityType::None), UIUtils::COMMON_NAME_COLOR);
  EXPECT_EQ(UIUtils::GetFogRarityTexColor(ItemRarityType::None), engine::Colour::White());
  // A null quest gets a colour of its own instead of a failure.
  EXPECT_EQ(UIUtils::GetQuestRarityColor(nullptr).HexRgb(), "FF00FF");
}

class AccessTest : public test::EngineTest {};

TEST_F(AccessTest, ALockedButtonTakesNoTouches) {
  using AccessLimition::ButtonWithLimitedAccess;
  const auto button = engine::Clone(test::BuildTemplate<ButtonWithLimitedAccess>());
  const auto inner = button->GetInDescendants<engine::Button>(true);
  ASSERT_TRUE(inner);
  // Locking twice in a row shows that the state is set and not toggled.
  for (const bool isLocked : {true, true, false}) {
    button->SetLockState(isLocked);
    EXPECT_EQ(inner->IsEnabled(), !isLocked);
  }
}

TEST_F(AccessTest, AHoverTellsTheLevel) {
  const auto hover = engine::Clone(test::BuildTemplate<AccesLimiterUIHover>());
  const auto label = hover->GetInDescendants<engine::LocalisedLabel>(true);
  const auto shown = [&label] { return label->Get<engine::Label>()->Text(); };
  hover->SetLevel(5);
  EXPECT_EQ(shown(), "Opens at level 5");
  // With -1 the text names no level.
  hover->SetLevel(-1);
  EXPECT_EQ(shown(), "Coming soon");
}

}  // namespace

}  // namespace GameUI
