/*
 * Covers a pool that keeps idle objects by group and name, and the groups that load their
 * templates. The fixture writes two templates and a list, then sets up the shared pool. Tests put
 * copies in, take them out or destroy them behind the pool's back, and read the counts, the logged
 * errors and the order in which a pooled component's hooks were called.
 */
#include "foundation/PoolWrapper.h"

#include "engine/core/Scene.h"
#include "foundation/GameLayers.h"
#include "tests/support/Support.h"

namespace {

using engine::Object;
using testing::ElementsAre;
using testing::IsEmpty;
using ObjectRef = engine::Ref<Object>;

class PooledView : public engine::Component, public IPoolObject {
 public:
  // Shared by all views and not reset with the scene, so the fixture clears it before each test.
  inline static std::string Heard;
  void OnPop() override { Heard += "pop "; }
  void OnSendToPool() override { Heard += "send "; }
  void AddToPool() override { Heard += "add "; }
  COMPONENT(PooledView, engine::Component, IPoolObject)
  FIELDS()
};
REGISTER(PooledView)

class PoolWrapperTest : public test::EngineTest {
 protected:
  PoolWrapperTest() : Pool(PoolWrapper::Instance()) {
    WriteAsset("WeaponEffects/Spark.template", R"({"name": "Spark", "components": [{"type": "PooledView"}]})");
    WriteAsset("WeaponEffects/Smoke.template", R"({"name": "Smoke"})");
    // Mixed line ends and blank lines must be skipped, which leaves three names. The last has no
    // template, so loading the list also meets a failure.
    WriteAsset("WeaponEffects/_pool_wrapper.txt",
               "WeaponEffects/Spark\r\n\n  \nWeaponEffects/Smoke\nWeaponEffects/Gone\n");
    Pool.Init();
    PooledView::Heard.clear();
  }
  PoolWrapper& Pool;
  static constexpr GroupKey EFFECTS = GroupKey::WeaponEffects;
};

TEST_F(PoolWrapperTest, ACopyGoesInAndComesOutAgain) {
  const ObjectRef copy = Pool.GetObjectInstance(EFFECTS, "Spark");
  EXPECT_EQ(copy->Name(), "Spark");
  Pool.AddObjectToPool(EFFECTS, copy);
  // Idle copies hang under the group's root object, and a copy that is taken out again has no
  // parent.
  EXPECT_EQ(copy->Parent(), Pool[EFFECTS]->RootObject());
  EXPECT_EQ(Pool.CountInPool(EFFECTS), 1);
  Pool.AddObjectToPool(EFFECTS, copy);
  EXPECT_THAT(TakeErrors(), ElementsAre("[AddObjectToPool] Already exist. name=Spark, go=Spark"));

  // Idle and taken ones both outlive the scene.
  engine::Scene::Close(engine::Scene::Active());
  // An idle copy is given back before a new one would be made, so this is the same object.
  EXPECT_EQ(Pool.GetObjectInstance(EFFECTS, "Spark"), copy);
  EXPECT_FALSE(copy->Parent());
  // The refused second add has called no hook, so there is a single "send".
  EXPECT_EQ(PooledView::Heard, "send pop ");
  engine::Scene::Close(engine::Scene::Active());
  EXPECT_TRUE(copy);

  // The component's own AddToPool runs before OnSendToPool, and the copy is filed under the given
  // name, not under its own name Spark.
  Pool.AddComplexObjectToPool(EFFECTS, copy->Get<PooledView>(), "Other");
  EXPECT_EQ(PooledView::Heard, "send pop add send ");
  EXPECT_EQ(Pool.CountInPool(EFFECTS, "Other"), 1);
}

TEST_F(PoolWrapperTest, DestroyedCopiesAreSkipped) {
  Pool.PreloadToPool(EFFECTS, "Spark", 3);
  // The number is the stock to reach, not an amount to add: three are there already, so asking for
  // two changes nothing.
  Pool.PreloadToPool(EFFECTS, "Spark", 2);
  EXPECT_EQ(Pool.CountInPool(EFFECTS, "Spark"), 3);
  engine::Destroy(Pool[EFFECTS]->RootObject()->Child(0));
  EXPECT_TRUE(Pool.GetFromPool(EFFECTS, "Spark"));
  // Of three copies one is destroyed and one taken, and the dead one no longer counts.
  EXPECT_EQ(Pool.CountInPool(EFFECTS, "Spark"), 1);
  // No frame has run since the first Destroy, so that child is still in place and the last idle
  // copy is child 1.
  engine::Destroy(Pool[EFFECTS]->RootObject()->Child(1));
  // GetFromPool never makes a copy, unlike GetObjectInstance, and gives none once the stock is
  // gone.
  EXPECT_FALSE(Pool.GetFromPool(EFFECTS, "Spark"));

  Pool.PreloadToPool(EFFECTS, "Smoke", 2);
  const ObjectRef idle = Pool[EFFECTS]->RootObject()->Child("Smoke");
  Pool.CleanByGroup(EFFECTS);
  // No frame is run, so cleaning a group destroys its idle copies at once and does not merely
  // forget them.
  EXPECT_FALSE(idle);
  EXPECT_EQ(Pool.CountInPool(EFFECTS), 0);
}

TEST_F(PoolWrapperTest, AnUnknownTemplateIsLoggedAndNone) {
  EXPECT_FALSE(Pool.GetObjectInstance(EFFECTS, "Nothing"));
  EXPECT_THAT(TakeErrors(),
              ElementsAre("cant load resource - WeaponEffects/Nothing",
                          "[PoolWrapper.GetObjectInstantiate(...)] Have no resource object. groupKey=WeaponEffects, "
                          "name=Nothing"));
  Pool.PreloadToPool(EFFECTS, "Nothing", 5);
  // Five copies were asked for, but there is one pair of errors, as preloading stops at the first
  // failure.
  EXPECT_EQ(TakeErrors().size(), 2u);
  EXPECT_TRUE(Pool.GetObject<PooledView>(EFFECTS, "Spark"));
  // The Smoke template exists but has no PooledView, so there is nothing to return.
  EXPECT_FALSE(Pool.GetObject<PooledView>(EFFECTS, "Smoke"));
}

TEST_F(PoolWrapperTest, AGroupWithoutAFolderTakesWholePaths) {
  WriteAsset("Boosters/FirstLookPrefabs/Syringe.template", R"({"name": "Syringe"})");
  const std::string path = "Boosters/FirstLookPrefabs/Syringe";
  // The name is the whole asset path here, while names in the effects group get the group's folder
  // put in front.
  const ObjectRef first = Pool.GetObjectInstance(GroupKey::FirstLookBooster, path);
  const ObjectRef second = Pool.GetObjectInstance(GroupKey::FirstLookBooster, path);
  ASSERT_TRUE(first && second);
  EXPECT_NE(first, second);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(PoolWrapperTest, BeforeItsGroupsAreMadeItIsEmpty) {
  // Without Init this pool has no groups. Taking gives none, and adding drops the request without
  // failing.
  const engine::Ref<PoolWrapper> pool = Object::Create()->Add<PoolWrapper>();
  EXPECT_FALSE(pool->GetFromPool(EFFECTS, "Spark"));
  pool->AddObjectToPool(EFFECTS, Object::Create("Spark"));
  EXPECT_EQ(pool->CountInPool(EFFECTS), 0);
}

struct Listener : engine::EventTarget {
  std::vector<int> Progress;
  int All = 0;
  // The cast cuts off the fraction, so one and two of three names read as 33 and 66.
  void OnProgress(float percent) { Progress.push_back(static_cast<int>(percent)); }
  void OnAll() { ++All; }
};

TEST_F(PoolWrapperTest, AGroupLoadsItsList) {
  Listener listener;
  ResourceGroup& group = *Pool[EFFECTS];
  group.OnProgress.Add(&listener, &Listener::OnProgress);
  group.OnLoadAll.Add(&listener, &Listener::OnAll);
  group.InitializeContent();
  // Loading is spread over frames, so nothing can be complete inside the call itself.
  EXPECT_EQ(listener.All, 0);
  Run(5);
  // The missing asset counts as a step too, so the group still reaches 100 and reports its end.
  EXPECT_THAT(listener.Progress, ElementsAre(33, 66, 100));
  EXPECT_EQ(listener.All, 1);
  EXPECT_THAT(TakeErrors(),
              ElementsAre("Error: JXM-1099 [ResourceGroup] Cannot load WeaponEffects/Gone asset is null"));
  group.InitializeContent();
  // A group that is already loaded tells its listeners within the call, with no frame in between.
  EXPECT_EQ(listener.All, 2);
}

// Every group that the game loads at its start says when it is done.
TEST_F(PoolWrapperTest, TheGamesOwnListsLoad) {
  GameLayers::SetUp();
  for (const GroupKey key : {GroupKey::Characters, GroupKey::MapItems, GroupKey::Tutorials, GroupKey::ThirdLookWeapon,
                             GroupKey::FirstLookWeapon, GroupKey::WeaponParts, GroupKey::ThirdLookKillstreak,
                             GroupKey::FirstLookKillstreak, GroupKey::ThirdLookGrenade}) {
    Listener listener;
    Pool[key]->OnLoadAll.Add(&listener, &Listener::OnAll);
    Pool[key]->InitializeContent();
    // Waits for the group to finish, for 100 frames at most, so that one that never does fails
    // with its name.
    for (int frame = 0; listener.All == 0 && frame < 100; ++frame) {
      Run();
    }
    EXPECT_EQ(listener.All, 1) << NameOf(key);
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

}  // namespace
