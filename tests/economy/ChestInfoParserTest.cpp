/*
 * Feeds hand-written JSON to the parser of chest contents and checks what becomes of each entry:
 * name, rarity, count text and picture. Real items are compared with the loaded catalogue,
 * placeholders with the term of their name. The errors that the game reports meanwhile are
 * collected too, so the tests also settle which input is met with silence.
 */
#include "economy/ChestInfoParser.h"

#include "tests/profile/EquipmentTest.h"

namespace {

using testing::IsEmpty;
using enum ChestInfoParser::FakeChestDrop;

class ChestInfoParserTest : public test::EquipmentTest {
 protected:
  static std::vector<ChestInfoParser::ParsedItem> Parse(const char* json) { return ChestInfoParser().Parse(json); }
  std::vector<std::string> TakeReports() {
    Run(20);
    return TakeErrors();
  }
};

TEST_F(ChestInfoParserTest, ItemsShowThemselves) {
  const auto items =
      Parse(R"({"items":[{"t":22,"i":41,"r":0,"c":"x1"},{"t":21,"i":1},{"t":18,"i":1},{"t":23,"i":12}]})");
  ASSERT_EQ(items.size(), 4u);
  EXPECT_EQ(items[0].Name, Weapon(41)->Name());
  EXPECT_EQ(items[0].Rarity, Weapon(41)->RarityType());
  EXPECT_EQ(items[0].CountInfo, "x1");
  EXPECT_EQ(items[1].Name, Weapon(41)->Name());
  EXPECT_EQ(items[3].Name, Wear(12)->Name());
  EXPECT_EQ(items[0].ToText(), "t:WEAPON id:41 ");

  // An unknown weapon id and a type without items of its own still yield one entry each, so the
  // result stays as long as the input.
  const auto unknown = Parse(R"({"items":[{"t":22,"i":9999},{"t":27,"i":1}]})");
  ASSERT_EQ(unknown.size(), 2u);
  EXPECT_EQ(unknown[0].Name, "");
  EXPECT_FALSE(unknown[0].Texture);
  EXPECT_TRUE(Contains(TakeReports(), "Cant process FakeDropType=LOGO"));
}

TEST_F(ChestInfoParserTest, PlaceholdersHaveATermAndAPicture) {
  const struct {
    const char* Item;
    const char* Name;
  } cases[] = {{R"({"items":[{"t":100,"i":0,"r":1,"c":"x1"}]})", "ChestsDrop/name_FAKE_MASKS_Rare"},
               {R"({"items":[{"t":108,"r":2}]})", "ChestsDrop/name_FAKE_KILLSTRIKE"},
               {R"({"items":[{"t":1,"c":"x100"}]})", "ChestsDrop/name_VCUR"},
               {R"({"items":[{"t":7}]})", ""}};
  for (const auto& each : cases) {
    const auto items = Parse(each.Item);
    ASSERT_EQ(items.size(), 1u);
    EXPECT_EQ(items[0].Name, each.Name);
    EXPECT_TRUE(items[0].Texture) << each.Name;
  }
  TakeReports();
  // An object without items is a valid empty answer, while text that isn't JSON is reported once.
  // Neither throws.
  EXPECT_THAT(Parse("{}"), IsEmpty());
  EXPECT_THAT(TakeReports(), IsEmpty());
  EXPECT_THAT(Parse("no JSON"), IsEmpty());
  EXPECT_EQ(TakeReports().size(), 1u);
}

}  // namespace
