/*
 * Checks when the two kinds of singletons come into being and when they go. The component kind is
 * made by the first call of Instance, on an object that outlives the closing of its scene, and is
 * no longer made once the app quits. The plain kind is also made on first use.
 */
#include "engine/core/Scene.h"
#include "foundation/ComponentSingleton.h"
#include "foundation/Singleton.h"
#include "tests/support/Support.h"

namespace {

using testing::ElementsAre;

class Office : public ComponentSingleton<Office> {
 public:
  int Initialized = 0;
  bool Quits = false;
  void InitializeSingleton() override {
    ComponentSingleton::InitializeSingleton();
    ++Initialized;
    // Instance must already return this object while it is being initialized, otherwise the call
    // would make a second one.
    EXPECT_EQ(&Instance(), this);
  }
  COMPONENT(Office, ComponentSingleton<Office>)
  FIELDS()
};
REGISTER(Office)

class SingletonTest : public test::EngineTest {};

TEST_F(SingletonTest, TheFirstUseMakesItOnAnObjectThatSurvivesScenes) {
  EXPECT_FALSE(Office::HasInstance());
  Office& office = Office::Instance();
  EXPECT_EQ(&Office::Instance(), &office);
  EXPECT_EQ(office.Initialized, 1);
  EXPECT_EQ(engine::Object::FindAll<Office>().size(), 1u);
  EXPECT_THAT(TakeLog(), ElementsAre("[ComponentSingleton] Created new singleton! Office",
                                     "[ComponentSingleton.InitializeSingleton] Office"));
  engine::Scene::Close(engine::Scene::Active());
  EXPECT_TRUE(Office::HasInstance());

  // Destroying the owner also clears the stored instance, so the next use makes a new one.
  engine::Destroy(&office.Owner());
  EXPECT_FALSE(Office::HasInstance());
  EXPECT_NE(&Office::Instance(), &office);

  engine::App::Quit();
  Run();
  Office::Instance();
  EXPECT_FALSE(Office::HasInstance());
}

// Ready stays false after Instance, which shows that Init is left to the caller.
struct Desk : Singleton<Desk> {
  bool Ready = false;
  void Init() override { Ready = true; }
};

TEST_F(SingletonTest, PlainOnesAreMadeWithoutInit) {
  EXPECT_FALSE(Desk::HasInstance());
  EXPECT_FALSE(Desk::Instance().Ready);
  EXPECT_TRUE(Desk::HasInstance());
}

}  // namespace
