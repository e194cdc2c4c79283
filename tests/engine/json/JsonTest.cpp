/*
 * Checks reading JSON into records, writing them back, the free JsonNode tree and the step-by-step
 * JsonWriter. Records list their members through the FIELDS macros, and Json::Read and Json::Write
 * go by these lists. Two kinds of failure are kept apart: a text that can't be parsed throws
 * ParseError, while a value of the wrong type inside a good text leaves the member at its default
 * and is logged. A type can also replace the member list with a form of its own.
 */
#include "engine/json/Json.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Error.h"
#include "engine/json/Writer.h"
#include "engine/math/Vectors.h"
#include "tests/support/Support.h"

namespace engine {
namespace {

// Blue follows Red and is 2, which is the number that the tests read it from.
NAMED_ENUM(Side, Red = 1, Blue)

struct Cost {
  int vcur = 0;
  // A default other than zero shows whether a member was left alone or overwritten with 0.
  int rcur = 7;
  FIELDS(vcur, rcur)
};
// Has a member of each kind that the tests read. Several defaults differ from zero for the same
// reason as rcur, and lvl is narrow so that 40000 doesn't fit.
struct Item : Cost {
  std::int16_t lvl = 3;
  std::uint32_t mask = 0;
  std::int64_t big = 0;
  float rate = 0;
  bool on = false;
  std::string name = "none";
  std::optional<std::string> note;
  std::shared_ptr<Cost> cost;
  std::vector<int> ids;
  std::vector<std::shared_ptr<Cost>> costs;
  std::array<int, 2> pair{1, 2};
  OrderedMap<int, std::string> byLevel;
  OrderedMap<std::string, Cost> byName;
  Vec3 place;
  Side side = Side::Red;
  int odd = 0;
  // The members of Cost are read from the same object as those of Item. The key of odd starts with
  // a Cyrillic letter that looks like a Latin c, so retyping it would make it an unknown key.
  FIELDS_WITH(Cost, lvl, mask, big, rate, on, name, note, cost, ids, costs, pair, byLevel, byName, place, side,
              FIELD_AS(odd, "сid"))
};

class JsonLog : public test::EngineTest {};

TEST(Json, ReadsRecordsOfAllTypes) {
  const auto item =
      Json::Read<Item>(R"({"vcur":5,"lvl":-4,"mask":4294967295,"big":9007199254740993,"rate":0.1,"on":true,
    "name":"М \"4\"\n","note":"","cost":{"vcur":1},"ids":[1,null,3],"costs":[null,{"rcur":2}],"pair":[8,9,10],
    "byLevel":{"10":"ten","9":"nine"},"byName":{"b":{},"a":{"vcur":4}},"place":{"x":1,"z":-2.5},"side":2,"сid":6,
    "unknown":{"deep":[1,{}]},"LVL":9})");
  ASSERT_TRUE(item);
  EXPECT_EQ(item->vcur, 5);
  EXPECT_EQ(item->rcur, 7);
  // The later "LVL":9 differs in case, so it is an unknown key and is skipped like "unknown".
  EXPECT_EQ(item->lvl, -4);
  EXPECT_EQ(item->mask, 4294967295u);
  // This is 2^53 + 1, which a double can't hold, so the number must not pass through one.
  EXPECT_EQ(item->big, 9007199254740993);
  EXPECT_EQ(item->rate, 0.1f);
  EXPECT_TRUE(item->on);
  EXPECT_EQ(item->name, "М \"4\"\n");
  EXPECT_EQ(item->note, "");
  EXPECT_EQ(item->cost->vcur, 1);
  EXPECT_EQ(item->cost->rcur, 7);
  // A null in a list keeps its place: it becomes 0 among numbers and a null pointer among records.
  EXPECT_EQ(item->ids, (std::vector<int>{1, 0, 3}));
  ASSERT_EQ(item->costs.size(), 2u);
  EXPECT_EQ(item->costs[0], nullptr);
  EXPECT_EQ(item->costs[1]->rcur, 2);
  // The array has a fixed size, so the third value of the text is dropped.
  EXPECT_EQ(item->pair, (std::array<int, 2>{8, 9}));
  // Maps keep the order of the text and aren't sorted: "10" comes before "9", and "b" before "a".
  EXPECT_EQ(item->byLevel.begin()->second, "ten");
  EXPECT_EQ(item->byName.begin()->first, "b");
  EXPECT_EQ(item->byName.at("a").vcur, 4);
  EXPECT_EQ(item->place, Vec3(1, 0, -2.5f));
  EXPECT_EQ(item->side, Side::Blue);
  EXPECT_EQ(item->odd, 6);

  const std::optional<Item> again = Json::Read<Item>(Json::Write(*item));
  EXPECT_EQ(Json::Write(*again), Json::Write(*item));
  // Digits lost in writing would be missing from both texts alike, so comparing the texts wouldn't
  // show it.
  EXPECT_EQ(again->big, item->big);
}

TEST(Json, AbsentAndNullKeepTheConstructorsValue) {
  const auto item = Json::Read<Item>(R"({"name":null,"note":null,"lvl":null})");
  EXPECT_EQ(item->name, "none");
  // An optional stays empty on null, whereas "" in the test above gives it an empty text.
  EXPECT_FALSE(item->note);
  EXPECT_EQ(item->lvl, 3);
  EXPECT_EQ(item->cost, nullptr);
  // An empty text gives no record instead of throwing.
  EXPECT_FALSE(Json::Read<Item>(""));
}

TEST_F(JsonLog, WrongTypesKeepTheDefaultAndAreLoggedByPath) {
  // Seven values don't fit, and each gives one line in the order of the text: lvl, mask, name,
  // costs[1].vcur, cost, side and the key of byLevel. That puts the nested one at index 3. The
  // good rcur after them is still read.
  const auto item = Json::Read<Item>(
      R"({"lvl":40000,"mask":-1,"name":5,"costs":[{},{"vcur":"x"}],"cost":[],"side":"Green","byLevel":{"a":"b"},"rcur":2})");
  EXPECT_EQ(item->lvl, 3);
  EXPECT_EQ(item->mask, 0u);
  EXPECT_EQ(item->name, "none");
  EXPECT_EQ(item->cost, nullptr);
  EXPECT_EQ(item->side, Side::Red);
  EXPECT_EQ(item->rcur, 2);
  const std::vector<std::string> lines = TakeLog();
  ASSERT_EQ(lines.size(), 7u);
  EXPECT_EQ(lines[0], "JSON: lvl can't be read from a number");
  EXPECT_EQ(lines[3], "JSON: costs[1].vcur can't be read from a text");
}

TEST(Json, BadTextsThrowWithThePlaceAndWithoutTheText) {
  // Reading this by plain recursion could use up the stack, so depth must have a limit.
  const std::string deep(100'000, '[');
  std::string members = "{";
  for (int i = 0; i < 200'001; ++i) {
    members += "\"" + std::to_string(i) + "\":0,";
  }
  // The last comma becomes the closing brace, so the text is well formed and only the number of
  // members can be refused.
  members.back() = '}';
  // Each text comes with a part of the message it must cause. In the first, the second line is a
  // space, "a" in quotes and another space, so the stray word starts at column 6.
  const std::vector<std::pair<std::string, std::string>> cases = {
      {"{\"regtoken\":\"secret\",\n \"a\" secret}", "line 2, column 6"},
      {"{\"regtoken\":\"secret", "ends too early"},
      {"[1]", "object"},
      {"{\"a\":1} secret", "line 1"},
      {deep, "nested"},
      {"{\"a\":" + deep, "nested"},
      {members, "members"},
      {"{\"a\":\"\xff\"}", "line 1"},
  };
  for (const auto& [text, expected] : cases) {
    try {
      Json::Read<Item>(text);
      ADD_FAILURE() << expected;
    } catch (const ParseError& error) {
      EXPECT_NE(error.Message().find(expected), std::string::npos) << error.Message();
      // A message may end up in a log, so it must not quote what it failed to read.
      EXPECT_EQ(error.Message().find("secret"), std::string::npos) << error.Message();
    }
  }
}

TEST(Json, ALargeObjectIsReadInGoodTime) {
  std::string text = "{";
  for (int i = 0; i < 150'000; ++i) {
    text += "\"" + std::to_string(i) + "\":" + std::to_string(i) + ",";
  }
  text.back() = '}';
  const std::clock_t start = std::clock();
  const JsonNode node = JsonNode::Parse(text);
  EXPECT_EQ(node["149999"].ToInt(), 149'999);
  EXPECT_EQ((Json::Read<OrderedMap<int, int>>(node).at(77'777)), 77'777);
  // The limit is generous and counts processor time. It is there to notice a lookup or parse whose
  // cost grows with the square of the member count.
  EXPECT_LT(std::clock() - start, 10 * CLOCKS_PER_SEC);
}

TEST(JsonNode, ConvertsNumbersAndRefusesTheRest) {
  const JsonNode node = JsonNode::Parse(
      R"(["2.5", 3.5, -2.5, "12", "x", 1e300, -1, 9007199254740993, true, null, {"b":1,"a":2,"b":3}, 4294967296])");
  // Halves go to the even neighbour: 2.5 becomes 2, 3.5 becomes 4 and -2.5 becomes -2. Texts that
  // hold a number are converted too.
  EXPECT_EQ(node[0].ToInt(), 2);
  EXPECT_EQ(node[1].ToInt(), 4);
  EXPECT_EQ(node[2].ToInt(), -2);
  EXPECT_EQ(node[3].ToInt(), 12);
  EXPECT_THROW(node[4].ToInt(), BadCast);
  EXPECT_THROW(node[5].ToInt64(), Overflow);
  EXPECT_THROW(node[6].ToUnsigned(), Overflow);
  EXPECT_EQ(node[7].ToInt64(), 9007199254740993);
  EXPECT_THROW(node[7].ToText(), BadCast);
  EXPECT_TRUE(node[8].ToBool());
  EXPECT_THROW(node[6].ToBool(), BadCast);
  EXPECT_TRUE(node[9].IsNull());
  // Of two equal keys the last value counts, but it stands at the place of the first, so "a" is
  // still the second member.
  EXPECT_EQ(node[10]["b"].ToInt(), 3);
  EXPECT_EQ(node[10].Members()[1].first, "a");
  // 2^32 must be refused, as cutting it to 32 bits would quietly give 0.
  EXPECT_THROW(node[11].ToInt(), Overflow);
  // An index or key that isn't there gives a null node instead of throwing. Only converting that
  // node throws.
  EXPECT_TRUE(node[99].IsNull());
  EXPECT_FALSE(node[10].Has("c"));
  EXPECT_THROW(node[10]["c"].ToInt(), BadCast);
  EXPECT_EQ(JsonNode().Count(), 0u);
}

TEST(JsonWriter, WritesFreeForms) {
  JsonWriter writer;
  // Each End closes what was opened last: the first one the empty inner array, the second "items".
  // The object stays open for the next line.
  writer.Object().Member("id", 5).Key("items").Array().Value(1.5f).Value("a\"b").Null().Array().End().End();
  writer.Member("cost", Cost{1, 2}).Member("node", JsonNode::Parse("[ {} , \"я\" ]")).End();
  EXPECT_EQ(writer.Text(), R"({"id":5,"items":[1.5,"a\"b",null,[]],"cost":{"vcur":1,"rcur":2},"node":[{},"я"]})");
  // A byte that isn't valid UTF-8 becomes the replacement character U+FFFD, and a control
  // character is escaped.
  EXPECT_EQ(Json::Quote("\xff\x01"), "\"\xEF\xBF\xBD\\u0001\"");
}

struct Money {
  int amount = 0;
  FIELDS(amount)
};

TEST(Json, ATypeCanHaveAFormOfItsOwn) {
  // The form belongs to the type, so it also applies to each Money inside a vector. Both functions
  // get a bare pointer and may cast it because the form is set for TypeOf<Money>. The text "$$$"
  // reads as amount 3 and is written back as three signs.
  Json::SetForm(
      TypeOf<Money>(),
      [](const JsonNode& node, void* value) {
        if (!node.IsText()) {
          return false;
        }
        static_cast<Money*>(value)->amount = static_cast<int>(node.ToText().size());
        return true;
      },
      [](const void* value) {
        return Json::Quote(std::string(static_cast<std::size_t>(static_cast<const Money*>(value)->amount), '$'));
      });
  const auto prices = Json::Read<std::vector<Money>>(JsonNode::Parse(R"(["$$$", "$"])"));
  EXPECT_EQ(prices[0].amount, 3);
  EXPECT_EQ(Json::Write(prices), R"(["$$$","$"])");
}

}  // namespace
}  // namespace engine
