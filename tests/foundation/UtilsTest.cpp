/*
 * Checks the shared helpers for object trees, geometry, cameras, texts, lists, files and UI
 * widgets. The tests build small trees or values and compare exact results, mostly at the edges:
 * dead references, empty input, ranges that wrap and numbers too large. Several helpers change
 * what they are given, such as a list or an atlas, and the checks fix that too. Callers rely on
 * these results, including the unusual ones, so a change here reaches far.
 */
#include "foundation/Utils.h"

#include "engine/math/Scalars.h"
#include "engine/realtime/Values.h"
#include "engine/render/Camera.h"
#include "engine/render/LodGroup.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/UIRoot.h"
#include "tests/support/Support.h"

namespace {

using engine::Object;
using engine::Vec3;
using testing::ElementsAre;
using testing::IsEmpty;
using Vexil::Utils;
using ObjectRef = engine::Ref<Object>;

class UtilsTest : public test::EngineTest {
 protected:
  static ObjectRef Child(const ObjectRef& parent, const char* name) { return Object::CreateChild(parent, name); }
  // Names make lists of objects comparable and readable when a check fails.
  static std::vector<std::string> Names(const std::vector<ObjectRef>& objects) {
    std::vector<std::string> names;
    for (const ObjectRef& object : objects) {
      names.push_back(object->Name());
    }
    return names;
  }
};

TEST_F(UtilsTest, SwitchesOnlyWhatIsInTheOtherState) {
  const ObjectRef parent = Object::Create("parent");
  const ObjectRef child = Child(parent, "child");
  const engine::Ref<engine::Component> camera = child->Add<engine::Camera>();
  // The inactive parent hides the child, but the child's own flag is still true. Switching it on
  // is therefore no change and returns false.
  parent->SetActive(false);
  EXPECT_FALSE(Utils::ChangeGameObjectActiveState(child, true));
  EXPECT_TRUE(Utils::ChangeGameObjectActiveState(child, false));
  EXPECT_FALSE(child->ActiveSelf());
  EXPECT_FALSE(Utils::ChangeComponentEnableState(camera, true));
  EXPECT_TRUE(Utils::ChangeComponentEnableState(camera, false));

  EXPECT_TRUE(Utils::IsComponentAlive(camera));
  // References to destroyed things, and null, give false instead of an error, so callers needn't
  // check them first.
  engine::Destroy(child);
  EXPECT_FALSE(Utils::IsComponentAlive(camera));
  EXPECT_FALSE(Utils::ChangeComponentEnableState(camera, true));
  EXPECT_FALSE(Utils::ChangeGameObjectActiveState(child, true));
  EXPECT_FALSE(Utils::ChangeGameObjectActiveState(nullptr, true));
}

TEST_F(UtilsTest, FindsByNameDepthFirst) {
  const ObjectRef a = Object::Create("A");
  const ObjectRef b = Child(a, "B");
  const ObjectRef deep = Child(b, "Dummy_optical_1");
  Child(a, "Dummy_optical_2");
  // A part of the name is enough. The search goes down into B before it looks at A's second child,
  // so the deeper object wins.
  EXPECT_EQ(Utils::FindTransformRecursively(a, "Dummy_optical"), deep);
  // The object where the search begins is tried as well. Upper and lower case matter, as the next
  // check shows.
  EXPECT_EQ(Utils::FindTransformRecursively(deep, "Dummy"), deep);
  EXPECT_FALSE(Utils::FindTransformRecursively(a, "dummy"));
  const auto all = [](const std::string&) { return true; };
  // Unlike the search above, this list leaves out the object it starts from.
  EXPECT_THAT(Names(Utils::FindTransformChilds(a, all)), ElementsAre("B", "Dummy_optical_1", "Dummy_optical_2"));
  EXPECT_TRUE(Utils::isTransformContainChildWithName(a, "B"));
  // Only direct children count here, not those further down.
  EXPECT_FALSE(Utils::isTransformContainChildWithName(a, "Dummy_optical_1"));
  // Climbs through the parents up to the named one; when the top is passed without a match, the
  // result is empty.
  EXPECT_EQ(Utils::MoveUpWhile(deep, "A"), a);
  EXPECT_FALSE(Utils::MoveUpWhile(deep, "C"));

  // GetTransformPath ends with a slash, GetFullPath doesn't. Code that joins paths must know which
  // one it has.
  EXPECT_EQ(Utils::GetTransformPath(a), "A/");
  EXPECT_EQ(Utils::GetTransformPath(deep), "A/B/Dummy_optical_1/");
  EXPECT_EQ(Utils::GetFullPath(deep), "A/B/Dummy_optical_1");
  EXPECT_EQ(Utils::GetFullPath(nullptr), "");
  // The condition is false for A, so the path begins below it.
  EXPECT_EQ(Utils::BuildTransformPath(deep, [](const std::string& name) { return name != "A"; }), "B/Dummy_optical_1/");

  Child(a, "with blank");
  // Names may have Latin letters, digits and underscores. A blank, a dot or Cyrillic letters make
  // them invalid.
  EXPECT_THAT(Utils::getInvalidNames(a), ElementsAre("with blank"));
  EXPECT_TRUE(Utils::LatinStringValidation("Body_LOD0"));
  EXPECT_FALSE(Utils::LatinStringValidation("Body.LOD0"));
  EXPECT_FALSE(Utils::LatinStringValidation("Тело"));
}

TEST_F(UtilsTest, ChangesWholeTrees) {
  const ObjectRef root = Object::Create("root");
  const ObjectRef kept = Child(root, "kept");
  const ObjectRef inner = Child(kept, "old_inner");
  Child(root, "old_1");
  Child(root, "old_2");
  Utils::SetLayerRecursively(root, 8);
  EXPECT_EQ(inner->Layer(), 8);

  root->Add<engine::Camera>();
  inner->Add<engine::Camera>()->SetDepth(3);
  // The condition spares the root's camera, whose depth isn't above 0. Without a condition the
  // call below also removes that one, so the root itself is included.
  Utils::DestroyComponents<engine::Camera>(root, [](const auto& camera) { return camera->Depth() > 0; });
  EXPECT_TRUE(root->Get<engine::Camera>());
  EXPECT_FALSE(inner->Get<engine::Camera>());
  Utils::DestroyComponents<engine::Camera>(root);
  EXPECT_FALSE(root->Get<engine::Camera>());

  // Two neighbours and a grandchild match. Deleting one child must not make the walk skip the
  // next, and it must go on below children that are kept.
  Utils::DeleteChildsWithNameContainRecursive(root, "old");
  EXPECT_THAT(Names(Utils::FindTransformChilds(root, [](const auto&) { return true; })), ElementsAre("kept"));
  // The other form gets the object itself instead of a text to look for.
  Utils::DeleteChildsWithNameContainRecursive(root, [&](const ObjectRef& object) { return object == kept; });
  EXPECT_EQ(root->ChildCount(), 0);
}

TEST_F(UtilsTest, BuildsLevelsOfDetailFromNames) {
  // The number after lod counts, not the 3 before it. A name without that part gives -1, and a
  // number too large for an int gives 0.
  EXPECT_EQ(Utils::ParseNameIntoLODIndex("mesh3_lod2"), 2);
  EXPECT_EQ(Utils::ParseNameIntoLODIndex("mesh3"), -1);
  EXPECT_EQ(Utils::ParseNameIntoLODIndex(""), -1);
  EXPECT_EQ(Utils::ParseNameIntoLODIndex("lod99999999999"), 0);

  const ObjectRef root = Object::Create("model");
  // No child names a level yet, so there is no group to return.
  EXPECT_FALSE(Utils::CreateLODGroup(root, {1, 0.5f}));
  for (const char* name : {"Body_LOD1", "Body_LOD0", "Head_lod0", "Shadow"}) {
    Child(root, name)->Add<engine::MeshRenderer>();
  }
  // Level 0 gets Body_LOD0 and Head_lod0, whatever their case, and level 1 gets Body_LOD1. Shadow
  // has no level and stays out.
  const engine::Ref<engine::LodGroup> group = Utils::CreateLODGroup(root, {1, 0.8f});
  ASSERT_EQ(group->LevelCount(), 2);
  EXPECT_EQ(group->Levels()[0].Renderers.size(), 2u);
  EXPECT_EQ(group->Levels()[1].ScreenHeight, 0.8f);
  // The children need two levels but only one height is given; this throws.
  EXPECT_THROW(Utils::CreateLODGroup(root, {1}), engine::OutOfRange);
  EXPECT_EQ(Utils::FindRenderers(root, "Body").size(), 2u);
}

TEST_F(UtilsTest, PacksRotationsIntoNineBitsEach) {
  // Degrees lose their fraction and take nine bits each: x from bit 0, y from bit 9, z from bit
  // 18. So 359.9 becomes 359, 0.5 becomes 0 and 180 is shifted by 18.
  EXPECT_EQ(Utils::PackRotation({359.9f, 0.5f, 180}), 359 | 180 << 18);
  EXPECT_EQ(Utils::UnpackVector3(359 | 180 << 18), Vec3(359, 0, 180));
  // All bits set give 511 in each part, which shows that the sign doesn't spill into z.
  EXPECT_EQ(Utils::UnpackVector3(-1), Vec3(511, 511, 511));
  // The byte keys 1, 2 and 3 hold x, y and z. The values must be floats: the int 3 set below isn't
  // converted but throws.
  engine::Table table{{std::uint8_t{1}, 1.5f}, {std::uint8_t{2}, 2.0f}, {std::uint8_t{3}, -3.0f}};
  EXPECT_EQ(Utils::FromHashtable(table), Vec3(1.5f, 2, -3));
  table[std::uint8_t{3}] = 3;
  EXPECT_THROW(Utils::FromHashtable(table), engine::BadCast);
}

TEST_F(UtilsTest, MeasuresBoxes) {
  // The second vector of a box is half its size, so the corners lie at -1 and 1, and at -2 and 2.
  // They go round the rectangle in order.
  EXPECT_THAT(Utils::GetBoundsVertices({{}, {1, 2, 0}}),
              ElementsAre(Vec3(-1, -2, 0), Vec3(-1, 2, 0), Vec3(1, 2, 0), Vec3(1, -2, 0)));
  EXPECT_THAT(Utils::GetWorldDirectionsForBoundsSides({{}, {1, 1, 1}}, false),
              ElementsAre(Vec3(1, 0, 0), Vec3(0, 0, 1), Vec3(1, 0, 0)));
  // With half sizes of 2, 5 and 3 the axes come out from the longest to the shortest: y, z, x.
  EXPECT_THAT(Utils::GetWorldDirectionsForBoundsSides({{}, {2, 5, 3}}, true),
              ElementsAre(Vec3(0, 1, 0), Vec3(0, 0, 1), Vec3(1, 0, 0)));

  const ObjectRef space = Object::Create();
  space->SetPosition({10, 0, 0});
  space->SetLocalScale({2, 2, 2});
  // The box is 8 by 4 by 12 in the world. Moving by 10 and halving gives the centre 0 and the size
  // 4 by 2; the depth is set to 0.
  const engine::Box local = Utils::ConvertFromWorldToLocalBounds({{10, 0, 0}, {4, 2, 6}}, space);
  EXPECT_EQ(local.Centre, Vec3());
  EXPECT_EQ(local.Size(), Vec3(4, 2, 0));
}

TEST_F(UtilsTest, ProjectsAndSortsPoints) {
  const Vec3 from(0, 0, 0);
  const Vec3 to(10, 10, 0);
  // The nearest point on the line: (10, 0, 5) lies halfway along it, at (5, 5, 0). Points before
  // the start are held at the start.
  EXPECT_EQ(Utils::HeightCalpmedProject({10, 0, 5}, from, to), Vec3(5, 5, 0));
  EXPECT_EQ(Utils::HeightCalpmedProject({-3, 0, 0}, from, to), from);
  // Start and end are the same, so there is no direction to project on; the start is returned.
  EXPECT_EQ(Utils::HeightCalpmedProject({1, 2, 3}, from, from), from);
  // Here height alone decides: the result is the point of the line at height 3. From height 10
  // upwards it is the end.
  EXPECT_EQ(Utils::HorizontalProject({0, 3, 0}, from, to), Vec3(3, 3, 0));
  EXPECT_EQ(Utils::HorizontalProject({0, 10, 0}, from, to), to);
  EXPECT_EQ(Utils::HorizontalProject({0, 11, 0}, from, to), to);
  EXPECT_EQ(Utils::ClampVectorByHeight({1, 9, 2}, 0, 5), Vec3(1, 5, 2));

  std::vector<Vec3> points{{0, 5, 0}, {0, 1, 0}, {0, 3, 0}};
  // Finding the highest point sorts the caller's own list by height, as the check below shows.
  // Don't pass a list whose order matters.
  EXPECT_EQ(Utils::GetHeightUpperVector(points), Vec3(0, 5, 0));
  EXPECT_THAT(points, ElementsAre(Vec3(0, 1, 0), Vec3(0, 3, 0), Vec3(0, 5, 0)));
  EXPECT_EQ(Utils::GetHeightLowerVector(points), Vec3(0, 1, 0));
  // Only heights are compared: 3.4 is 0.4 away from 3 and 1.6 from 5, and the nines play no part.
  EXPECT_EQ(Utils::GetHeightMatchingVector(points, {9, 3.4f, 9}), Vec3(0, 3, 0));
}

TEST_F(UtilsTest, KeepsAnglesInTheirRange) {
  // 270 degrees are the same as -90, which is below the range and becomes -45. Without that step
  // it would wrongly end at 45.
  EXPECT_EQ(Utils::ClampEulerAngle(270, -45, 45), -45);
  EXPECT_EQ(Utils::ClampEulerAngle(30, -45, 45), 30);
  // A range of 45 degrees to both sides of 0.
  EXPECT_EQ(Utils::ClampEulerRotation({10, 60, 350}, 45, 45, 45), Vec3(10, 45, 350));
  EXPECT_EQ(Utils::ClampEulerRotation({300, 370, 0}, 45, 45, 45), Vec3(315, 10, 0));

  Vec3 velocity;
  // From 350 to 20 the way leads over 0. The velocity must live outside the loop, because each
  // call continues with what the last one left in it.
  engine::Quat rotation = engine::Quat::FromAngles(0, 350, 0);
  for (int i = 0; i < 100; ++i) {
    Run();
    rotation = Utils::SmoothDampQuaternionRotation(rotation, engine::Quat::FromAngles(0, 20, 0), velocity, 0.1f);
  }
  EXPECT_NEAR(rotation.Angles().y, 20, 0.1f);

  // The angle depends on the current time, so the expected value is worked out from the same
  // clock, with no frame in between.
  const float start = engine::PingPong(engine::Time::Now(), 1);
  EXPECT_NEAR(Utils::pingPongSwingAngle(10, 20, 1), 10 + 10 * start, 1e-4f);
}

TEST_F(UtilsTest, LooksThroughCameras) {
  const engine::Ref<engine::Camera> camera = Object::Create()->Add<engine::Camera>();
  camera->SetFieldOfView(90);
  camera->SetAspect(2);
  // At 90 degrees half the height equals the distance, so 3 away the view is 6 high and, with an
  // aspect of 2, 12 wide.
  const engine::Vec2 size = Utils::ScreenSizeInWorld(camera, 3);
  EXPECT_NEAR(size.x, 12, 1e-4f);
  EXPECT_NEAR(size.y, 6, 1e-4f);
  const engine::Ref<engine::Texture> picture = Utils::ScreenshotByCamera(32, 16, camera);
  EXPECT_EQ(picture->Width(), 32);
  // The camera had no target before the picture and must have none afterwards, or it would go on
  // drawing into the texture.
  EXPECT_FALSE(camera->Target());

  const engine::Ray ray{{0, 1, 0}, {0, 0, 1}};
  const ObjectRef caster = Object::Create();
  // A point ahead moves the origin to its distance plus the last argument: 4 + 0.25 = 4.25. Its
  // height of 7 has no influence. A point to the side, as in the next check, leaves the ray as it
  // was.
  EXPECT_EQ(Utils::RefineRayOrigin(ray, caster, {0, 7, 4}, 0.5f, 0.25f).Origin, Vec3(0, 0, 4.25f));
  EXPECT_EQ(Utils::RefineRayOrigin(ray, caster, {4, 7, 0}, 0.5f, 0.25f).Origin, ray.Origin);
}

TEST_F(UtilsTest, WritesMoneyAndComparesVersions) {
  // Blanks are set before the last three and the last six digits, and inner groups keep their
  // zeros, as in 1 000 005. Whatever lies above a million stays in one piece.
  const std::pair<int, const char*> amounts[] = {{0, "0"},
                                                 {999, "999"},
                                                 {1000, "1 000"},
                                                 {999999, "999 999"},
                                                 {1000005, "1 000 005"},
                                                 {1234567, "1 234 567"},
                                                 {2147483647, "2147 483 647"},
                                                 {-5000, "-5000"}};
  for (const auto& [money, text] : amounts) {
    EXPECT_EQ(Utils::GetMoneyFormattedStr(money), text);
  }
  // Parts are compared as numbers, so 10 is more than 9, which a comparison of texts would get
  // wrong.
  EXPECT_EQ(Utils::CompareVersion("1.10.0", "1.9.5"), 1);
  EXPECT_EQ(Utils::CompareVersion("1.9", "1.10"), -1);
  // Only parts that both versions have are compared, and letters are ignored, so 0 doesn't mean
  // that the texts are equal.
  EXPECT_EQ(Utils::CompareVersion("2.0", "2.0.1"), 0);
  EXPECT_EQ(Utils::CompareVersion("1.2b", "1.2a"), 0);
  EXPECT_EQ(Utils::CompareVersion("", "1"), 0);
  EXPECT_THROW(Utils::CompareVersion("99999999999", "1"), engine::Overflow);
}

TEST_F(UtilsTest, CleansTexts) {
  EXPECT_EQ(Utils::WrapJsonArray("[1,2]"), R"({"items":[1,2]})");
  EXPECT_EQ(Utils::StripBBCode("[FF0000]word[-]"), "word");
  // A bracket that is never closed isn't a code and stays in the text.
  EXPECT_EQ(Utils::StripBBCode("a [b"), "a [b");
  EXPECT_EQ(Utils::Truncate("abc", 3), "abc");
  // The length counts characters, not bytes: these letters take two bytes each in UTF-8, and a cut
  // by bytes would leave only the first.
  EXPECT_EQ(Utils::Truncate("щит", 2), "щи");
  EXPECT_FALSE(Utils::DoesStringContainAnyCharacterExceptOfSpaces("  "));
  // A tab is not a space here and counts as content.
  EXPECT_TRUE(Utils::DoesStringContainAnyCharacterExceptOfSpaces(" \t"));
  EXPECT_EQ(Utils::ReplacePathSlashes("a\\b/c"), "a/b/c");
  EXPECT_EQ(Utils::Vector3ToStringPrecisely({1, 2.5f, -3}), "(1, 2.5, -3)");
  EXPECT_EQ(Utils::ArrayToString(std::vector<std::string>{"a", "b", "c"}), "[a, b, c]");
  EXPECT_EQ(Utils::ArrayToString(std::vector{7}), "[7]");
  // An empty list gives an empty text, without the brackets.
  EXPECT_EQ(Utils::ArrayToString(std::vector<int>()), "");
  EXPECT_EQ(Utils::GetInfo(nullptr), "null");
  EXPECT_EQ(Utils::GetRelatedLanguage("Ukrainian"), "Russian");
  EXPECT_EQ(Utils::GetRelatedLanguage("German"), "German");
}

TEST_F(UtilsTest, LogsLongTextsInRows) {
  Utils::CutAndLog("123456789", 3);
  // Chunks count from 0, while the second number is the length divided by the chunk size, 9 / 3 =
  // 3. So the last full chunk is 2/3.
  EXPECT_THAT(TakeLog(), ElementsAre("[CutAndLog] START! Lenght=9", "chunk 0/3:\n123", "chunk 1/3:\n456",
                                     "chunk 2/3:\n789", "[CutAndLog] END! Lenght=9"));
  Utils::CutAndLog("1234567890", 3);
  // Ten characters leave one over, which makes a fourth chunk with the number 3. It comes after
  // the start line and three chunks, at index 4.
  EXPECT_EQ(TakeLog().at(4), "chunk 3/3:\n0");
  Utils::CutAndLog("123", 3);
  // A text that fits into one chunk is numbered 1/1 instead.
  EXPECT_EQ(TakeLog().at(1), "chunk 1/1:\n123");
  Utils::CutAndLog("", 3);
  EXPECT_THAT(TakeErrors(), ElementsAre("[CutAndLog] 'str' is null or empty"));
  Utils::CutAndLog("\U0001F600\U0001F600", 1);
  // Each of these characters takes four bytes but must stay whole: two chunks plus the start and
  // end lines make four.
  EXPECT_EQ(TakeLog().size(), 4u);
}

TEST_F(UtilsTest, TheLogNeverShowsTheWholeDeviceId) {
  Utils::PrintDeviceIDsInfo();
  const std::string line = TakeLog().back();
  // The first four characters are enough to recognise a device. The second check makes sure that
  // the full id appears nowhere in the line.
  EXPECT_THAT(line, testing::StartsWith("[DeviceInfo] Utils.GetDeviceID()=" + Utils::GetDeviceID().substr(0, 4)));
  EXPECT_THAT(line, testing::Not(testing::HasSubstr(Utils::GetDeviceID())));
}

TEST_F(UtilsTest, ReordersListsAndListsFiles) {
  std::vector<int> list{10, 20, 30, 40};
  Utils::ReorderList<int>(list, [](int) { return 0; });
  EXPECT_THAT(list, ElementsAre(10, 20, 30, 40));
  // The function gives the wished index: 40 moves to 1. An index beyond the end, such as 9, leaves
  // the others in their order.
  Utils::ReorderList<int>(list, [](int item) { return item == 40 ? 1 : 9; });
  EXPECT_THAT(list, ElementsAre(10, 40, 20, 30));
  EXPECT_THAT(Utils::ConvertDictValuesToArray(std::map<int, std::string>{{2, "b"}, {1, "a"}}), ElementsAre("a", "b"));

  for (const char* file : {"files/a.jpg", "files/sub/b.jpeg", "files/c.png"}) {
    WriteFile(file, "");
  }
  // The names come back without the folder and the extension, and subfolders are searched too.
  EXPECT_THAT(Utils::GetFilenamesFromDirectory(Folder() + "files/", "jpg"), ElementsAre("a"));
  // The extension also matches as the beginning of a longer one, and just that part is cut out:
  // sub/b.jpeg without .jpe is sub/bg.
  EXPECT_THAT(Utils::GetFilenamesFromDirectory(Folder() + "files/", "jpe"), ElementsAre("sub/bg"));
  EXPECT_THAT(Utils::GetFilenamesFromDirectory(Folder() + "none/", "jpg"), IsEmpty());
}

TEST_F(UtilsTest, NamesTheSpritesOfTheKillFeed) {
  // The ending B07 is dropped, so variants of a weapon share one sprite.
  EXPECT_EQ(Utils::GetFragSpriteName("MG_AK47B07"), "kill_MG_AK47");
  EXPECT_EQ(Utils::GetFragSpriteName("MG_AK47"), "kill_MG_AK47");
  EXPECT_EQ(Utils::GetFragSpriteName("Halloween"), "kill_Grenade");
  EXPECT_EQ(Utils::GetFragSpriteName("KN_Knife"), "kill_KN_Knife");
}

TEST_F(UtilsTest, FitsSpritesIntoBoxes) {
  auto made = std::make_unique<engine::Atlas>();
  made->Sprites()["wide"] = {.Name = "wide", .Width = 200, .Height = 100, .BorderLeft = 5};
  made->Sprites()["high"] = {.Name = "high", .Width = 100, .Height = 200};
  // Keep takes over the ownership, so the sprites are filled in before it and made is empty
  // afterwards.
  const engine::Ref<engine::Atlas> atlas = engine::Keep(std::move(made));
  const engine::Ref<engine::SpriteWidget> sprite = Object::Create()->Add<engine::SpriteWidget>();
  sprite->SetAtlas(atlas);
  sprite->SetSpriteName("wide");
  // The larger side decides: 200 by 100 is halved to 100 by 50, which keeps the proportions.
  Utils::FitSprite(sprite, {100, 100});
  EXPECT_EQ(sprite->LocalSize(), engine::Vec2(100, 50));
  sprite->SetSpriteName("high");
  Utils::FitSprite(sprite, {100, 100});
  EXPECT_EQ(sprite->LocalSize(), engine::Vec2(50, 100));
  sprite->SetSpriteName("none");
  Utils::FitSprite(sprite, {10, 10});
  // An unknown sprite logs an error and leaves the size of the last fit.
  EXPECT_EQ(sprite->Height(), 100);
  EXPECT_THAT(TakeErrors(), ElementsAre("[FitSprite] spriteData is null. SpriteName=none"));
  Utils::RemoveAllSpriteBorders(atlas);
  EXPECT_EQ(atlas->Sprite("wide")->BorderLeft, 0);
}

TEST_F(UtilsTest, StretchesBackgroundsOnWideScreensOnly) {
  const ObjectRef root = Object::Create("UI Root");
  root->Add<engine::UIRoot>();
  const engine::Ref<engine::TextureWidget> texture = Child(root, "Background")->Add<engine::TextureWidget>();
  texture->SetSize(1280, 720);
  // 1920 by 1080 has the proportions of the texture, 16 to 9, so nothing is anchored.
  engine::App::SetScreen(1920, 1080);
  Utils::StretchMainBackgroundTex(texture);
  EXPECT_FALSE(texture->IsAnchored());
  engine::App::SetScreen(2160, 1080);
  Utils::StretchMainBackgroundTex(texture);
  // The wide screen is 1440 units across at a height of 720. The texture reaches 4 units beyond it
  // on both sides, hence 1448.
  EXPECT_EQ(texture->Anchor(engine::AnchorSide::Left).Offset, -4);
  // The top stays free so that the height can follow the width in the picture's proportions, about
  // 814.
  EXPECT_FALSE(texture->Anchor(engine::AnchorSide::Top).Target);
  EXPECT_EQ(texture->Width(), 1440 + 8);
  EXPECT_NEAR(texture->Height(), 1448 * 720 / 1280, 1);
}

}  // namespace
