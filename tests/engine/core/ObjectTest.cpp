/*
 * Checks small trees of objects: how pose, activity and the change mark come down from a parent,
 * how siblings are ordered and looked up, and what outlives a scene. The cases change one object
 * and read another, as a child's world state derives from its parent. A refused call is recognised
 * by the unchanged state and by the error line that TakeErrors hands over.
 */
#include "engine/core/Object.h"

#include "engine/core/Constraints.h"
#include "engine/core/Scene.h"
#include "tests/support/Support.h"

namespace {

using namespace engine;
using testing::ElementsAre;

class ObjectTest : public test::EngineTest {};

TEST_F(ObjectTest, PosesFollowTheParent) {
  const Ref<Object> parent = Object::Create("parent");
  const Ref<Object> child = Object::CreateChild(parent, "child");
  child->SetLocalPosition({0, 0, 2});
  // The quarter turn about y takes the child's local z to the world's x, and the scale doubles its
  // distance: 2 along z becomes 10 + 2 * 2 = 14 along x.
  parent->SetPose({10, 0, 0}, Quat::FromAngles(0, 90, 0));
  parent->SetLocalScale({2, 2, 2});
  EXPECT_EQ(child->Position(), Vec3(14, 0, 0));
  EXPECT_EQ(child->Forward(), Vec3(1, 0, 0));
  EXPECT_EQ(child->PointToWorld({0, 1, 0}), Vec3(14, 2, 0));
  EXPECT_EQ(child->PointToLocal({14, 2, 0}), Vec3(0, 1, 0));
  EXPECT_EQ(child->DirectionToWorld({0, 0, 1}), Vec3(1, 0, 0));

  child->SetPosition({1, 2, 3});
  EXPECT_EQ(child->Position(), Vec3(1, 2, 3));
  child->SetParent(nullptr);
  EXPECT_EQ(child->Position(), Vec3(1, 2, 3));
  EXPECT_EQ(child->WorldScale(), Vec3(2, 2, 2));
  // SetParent(nullptr) above kept the world pose; false keeps the local numbers instead, so the
  // same (1, 2, 3) now counts from the parent.
  child->SetParent(parent, false);
  EXPECT_EQ(child->LocalPosition(), Vec3(1, 2, 3));

  child->RotateAbout(parent->Position(), Vec3::Up(), 180);
  child->LookAt(parent);
  EXPECT_EQ(child->Forward(), (parent->Position() - child->Position()).Normalised());
}

TEST_F(ObjectTest, WrittenAnglesReadBackTheSame) {
  const Ref<Object> parent = Object::Create("parent");
  parent->SetAngles({0, 30, 0});
  const Ref<Object> child = Object::CreateChild(parent, "child");
  // The hard cases: 100 lies past the pole, where another triple describes the same turn; 400 must
  // come back as 40; at 90 yaw and roll share one axis; and -1e-7f + 360 rounds to 360 in float,
  // just outside the range.
  for (const Vec3& written : {Vec3(100, 20, 0), Vec3(-30, 400, 5), Vec3(90, 10, 20), Vec3(0, -1e-7f, 0)}) {
    child->SetAngles(written);
    const Vec3 read = child->Angles();
    for (const auto& [in, out] :
         {std::pair(written.x, read.x), std::pair(written.y, read.y), std::pair(written.z, read.z)}) {
      EXPECT_GE(out, 0);
      EXPECT_LT(out, 360);
      EXPECT_NEAR(std::remainder(in - out, 360), 0, 1e-3);
    }
  }
}

TEST_F(ObjectTest, ChangedIsSetFromAboveAndClearedByTheReader) {
  const Ref<Object> parent = Object::Create("parent");
  const Ref<Object> child = Object::CreateChild(parent, "child");
  child->ClearChanged();
  EXPECT_FALSE(child->Changed());
  parent->SetPosition({1, 0, 0});
  EXPECT_TRUE(child->Changed());
  child->ClearChanged();
  parent->SetPosition({2, 0, 0});
  EXPECT_TRUE(child->Changed());
}

TEST_F(ObjectTest, SiblingsPathsAndLookUps) {
  const Ref<Object> parent = Object::Create("parent");
  for (const char* name : {"a", "b", "c"}) {
    Object::CreateChild(parent, name);
  }
  const auto names = [&] {
    std::string text;
    for (int i = 0; i < parent->ChildCount(); ++i) {
      text += parent->Child(i)->Name();
    }
    return text;
  };
  // From abc, c to the front gives cab, c to index 1 gives acb, and a to the end gives cba.
  parent->Child("c")->MoveToFirst();
  EXPECT_EQ(names(), "cab");
  parent->Child("c")->SetSiblingIndex(1);
  EXPECT_EQ(names(), "acb");
  parent->Child("a")->MoveToLast();
  EXPECT_EQ(names(), "cba");
  EXPECT_EQ(parent->Child("a")->SiblingIndex(), 2);

  const Ref<Object> deep = Object::CreateChild(parent->Child("b"), "deep");
  EXPECT_EQ(parent->Child("b/deep"), deep);
  EXPECT_TRUE(deep->IsChildOf(parent));
  EXPECT_TRUE(deep->IsChildOf(deep));
  EXPECT_EQ(deep->Root(), parent);
  EXPECT_THROW(parent->Child(3), OutOfRange);

  deep->SetTag("Respawn");
  EXPECT_EQ(Object::FindWithTag("Respawn"), deep);
  EXPECT_EQ(Object::FindByName("deep"), deep);
  // Switching off the grandparent is enough to hide deep from FindByName.
  parent->SetActive(false);
  EXPECT_FALSE(Object::FindByName("deep"));

  // A loop is refused.
  parent->SetParent(deep);
  EXPECT_FALSE(parent->Parent());
  EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
}

TEST_F(ObjectTest, KeptObjectsOutliveTheirScene) {
  const Ref<Object> kept = Object::Create("kept");
  const Ref<Object> other = Object::Create("other");
  kept->KeepAcrossScenes();
  // Made after the call, yet it stays as well, since it hangs below the kept root.
  const Ref<Object> later = Object::CreateChild(kept, "later");
  Scene::Close(Scene::Active());
  EXPECT_TRUE(kept);
  EXPECT_TRUE(later);
  EXPECT_FALSE(other);
  EXPECT_EQ(Object::FindByName("later"), later);
}

TEST_F(ObjectTest, AnInactiveObjectFindsItsOwnComponentsButIsNotFound) {
  const Ref<Object> parked = Object::Create("Parked");
  const Ref<PositionConstraint> own = parked->Add<PositionConstraint>();
  Object::CreateChild(parked, "Below")->Add<PositionConstraint>();
  parked->SetActive(false);
  // The search covers the object it is called on even when that is inactive, but leaves out the
  // constraint on the inactive child.
  EXPECT_THAT(parked->GetAllInDescendants<PositionConstraint>(), testing::ElementsAre(own));
  EXPECT_FALSE(Object::FindFirst<PositionConstraint>());
  EXPECT_THAT(Object::FindAll<PositionConstraint>(), testing::IsEmpty());
}

}  // namespace
