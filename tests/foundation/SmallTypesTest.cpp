/*
 * Checks small helpers that share no state: timed deletion, positions that report changes, number
 * maps as JSON, vectors read from text and vectors sorted by distance. The deletion cases depend
 * on simulated seconds, the others on plain calls.
 */
#include "engine/assets/Assets.h"
#include "foundation/CustomJsonUtils.h"
#include "foundation/DeleteAfterSeconds.h"
#include "foundation/DistanceSortedVector3.h"
#include "foundation/LocalWorldPosition.h"
#include "foundation/StringToVector3.h"
#include "tests/support/Support.h"

namespace {

using engine::Vec3;
using testing::ElementsAre;

class SmallTypesTest : public test::EngineTest {};

TEST_F(SmallTypesTest, ObjectsEndAfterTheirTime) {
  WriteAsset("Timed.template",
             R"({"name": "Timed", "components": [{"type": "DeleteAfterSeconds", "fields": {"seconds": 0.5}}]})");
  const engine::Ref<engine::Object> timed = engine::Clone(engine::Assets::Load<engine::Object>("Timed"));
  const engine::Ref<engine::Object> idle = engine::Object::Create();
  idle->SetActive(false);
  // On an inactive object the countdown doesn't run, so the object is still there after more than
  // three seconds.
  idle->Add<DeleteAfterSeconds>();
  const engine::Ref<TriggerDeleteAfterSeconds> triggered = engine::Object::Create()->Add<TriggerDeleteAfterSeconds>();
  // The template sets 0.5 seconds: at 0.4 the object must exist, at 0.6 it must be gone.
  RunSeconds(0.4f);
  EXPECT_TRUE(timed);
  RunSeconds(0.2f);
  EXPECT_FALSE(timed);
  RunSeconds(3);
  EXPECT_TRUE(idle);

  EXPECT_TRUE(triggered);
  // The 3.6 seconds before this didn't count, since the countdown begins with Trigger. A second
  // Trigger halfway does no harm, and 1.1 seconds after the first the object is gone.
  engine::CallByName(triggered->Owner(), "Trigger");
  RunSeconds(0.5f);
  triggered->Trigger();
  RunSeconds(0.6f);
  EXPECT_FALSE(triggered);
}

TEST_F(SmallTypesTest, PositionsTellOfRealChanges) {
  LocalWorldPosition place;
  int heard = 0;
  place.OnChangePosition = [&](const Vec3& from, const Vec3& to) {
    ++heard;
    EXPECT_EQ(to - from, Vec3(1, 2, 3));
  };
  place.SetPosition({1, 2, 3});
  // Neither the same position nor one that differs by a millionth is reported, so the count stays
  // at 1.
  place.SetPosition({1, 2, 3});
  place.SetPosition({1.000001f, 2, 3});
  EXPECT_EQ(heard, 1);
}

TEST_F(SmallTypesTest, MapsOfNumbersAsJson) {
  CustomJsonUtils::Map map;
  EXPECT_EQ(CustomJsonUtils::ToJson(map), "{}");
  map[7] = 1500;
  EXPECT_EQ(CustomJsonUtils::ToJson(map), R"({"7":1500})");
  // Reading merges into the map and doesn't lower a number: 1000 leaves the 1500, while the 2000
  // below replaces it. The value for 8 is 2^53 + 1, which a double can't hold, so it must be read
  // as an integer.
  CustomJsonUtils::FromJson(map, R"({"7": 1000, "8": 9007199254740993})");
  EXPECT_THAT(map, ElementsAre(std::pair(7, 1500), std::pair(8, 9007199254740993)));
  // Entries before the bad key are already taken over when the error is thrown; nothing is rolled
  // back.
  EXPECT_THROW(CustomJsonUtils::FromJson(map, R"({"7": 2000, "x": 1})"), engine::ParseError);
  EXPECT_EQ(map.at(7), 2000);
  EXPECT_THROW(CustomJsonUtils::FromJson(map, "[1]"), engine::ParseError);
}

TEST_F(SmallTypesTest, VectorsFromTextsAndByDistance) {
  EXPECT_EQ(StringToVector3::GetVector3("(1, 2.5, -3)"), Vec3(1, 2.5f, -3));
  for (const char* text : {"", "(", "(1, 2)", "(1, 2, x)"}) {
    EXPECT_THROW(StringToVector3::GetVector3(text), engine::ParseError) << text;
  }
  const Vec3 goal(1, 0, 0);
  // The second value is the point to measure from. The distances to it are 4, 1 and 2, plain and
  // not squared, so the origin sorts first and (5, 0, 0) last.
  std::vector<DistanceSortedVector3> places{{{5, 0, 0}, goal}, {{0, 0, 0}, goal}, {{3, 0, 0}, goal}};
  std::sort(places.begin(), places.end());
  EXPECT_EQ(places.front().position, Vec3());
  EXPECT_EQ(places.back().sortDistance, 4);
}

}  // namespace
